namespace Lorvex;

/// <summary>Burnt, broken pines, made anew for each build; and a bare tree for a game without tree models.</summary>
sealed partial class Planting
{
    const int Sides = 9;

    internal const string SnagName = "lx_snag";

    static Material? snagMat;

    static List<Model> SnagTemplates(int count)
    {
        var random = new Random(8123);
        if (!snagMat) snagMat = SnagMaterial();
        var snags = new List<Model>();
        for (var i = 0; i < count; i++)
        {
            var broken = i % 3 == 2;
            var height = broken ? 4.5f + 4 * Draw(random) : 10 + 9 * Draw(random);
            var radius = 0.13f + 0.11f * Draw(random);
            snags.Add(new Model
            {
                Name = $"{SnagName}_pk{i}",
                Parts = [new()
                {
                    Mesh = SnagMesh(height, radius, broken, random), Materials = [snagMat],
                    Solids = [new(Model.SolidShape.Capsule, new Vector3(0, height / 2, 0), Quaternion.Identity,
                        new Vector3(2.1f * radius, height, 2.1f * radius))],
                }],
            });
        }
        return snags;
    }

    /// <summary>A trunk that leans and wobbles up to a jagged top, with what is left of its branches.</summary>
    static Mesh SnagMesh(float h, float a, bool broken, Random random)
    {
        var (positions, uvs, corners) = (new List<Vector3>(), new List<Vector2>(), new List<int>());
        // how thick the wood is at each corner
        var thickness = new List<Vector4>();
        var n = Math.Clamp((int)MathF.Ceiling(h / 1.2f), 5, 16);
        var (leanX, leanZ, wobble) = (0.05f * (Draw(random) - 0.5f), 0.05f * (Draw(random) - 0.5f), 0.4f * (Draw(random) - 0.5f));
        var (top, jag) = broken ? (0.62f, 0.55f) : (0.18f, 0.25f);
        var spine = new Vector3[n + 1];
        for (var i = 0; i <= n; i++)
        {
            var t = (float)i / n;
            var y = t * h;
            // it leans the more the higher up: at the height of a man it stands where its collider does
            var lean = y * (1 + 3.5f * t);
            spine[i] = new Vector3(leanX * lean + wobble * DetMath.Sin(2.2f * t), y, leanZ * lean + 0.6f * wobble * DetMath.Cos(1.7f * t));
            var radius = a * (1 + (top - 1) * t) * (i == 0 ? 1.35f : 1);
            for (var j = 0; j <= Sides; j++)
            {
                var angle = 2 * MathF.PI * j / Sides;
                var outward = radius * (0.92f + 0.12f * Perlin.Noise(0.7f * (j % Sides), 0.9f * i));
                var place = spine[i] + new Vector3(outward * DetMath.Cos(angle), 0, outward * DetMath.Sin(angle));
                if (i == n) place.Y += jag * (0.9f * Draw(random) - 0.5f);
                positions.Add(place);
                uvs.Add(new Vector2(2f * j / Sides, 0.45f * y));
                thickness.Add(new Vector4(outward, 0, 0, 1));
                if (i == n || j == Sides) continue;
                var b = 10 * i + j;
                corners.AddRange([b, b + 10, b + 1, b + 1, b + 10, b + 11]);
            }
        }

        for (var branches = broken ? 2 + random.Next(3) : 4 + random.Next(6); branches > 0; branches--)
        {
            var along = (broken ? 0.3f : 0.4f) + 0.55f * Draw(random);
            var from = spine[Math.Clamp((int)MathF.Round(along * n), 1, n - 1)];
            var angle = 2 * MathF.PI * Draw(random);
            var whole = !broken && Draw(random) < 0.45f;
            var length = whole ? 1.2f + 1.8f * Draw(random) : 0.25f + 0.5f * Draw(random);
            var rise = whole ? 0.35f + 0.5f * Draw(random) : -0.1f + 0.3f * Draw(random);
            var thick = MathF.Max((1 - 0.6f * along) * (whole ? 0.22f : 0.3f) * a, 0.018f);
            Branch(from, new DetVec3(DetMath.Cos(angle), rise, DetMath.Sin(angle)).Normalised, length, thick);
        }
        var mesh = new Mesh { Name = "LX burnt pine", Positions = [.. positions], Colors = [.. thickness], Uv = [.. uvs],
            Parts = [[.. corners]] };
        mesh.RecalculateNormals();
        mesh.RecalculateTangents();
        mesh.Changed();
        return mesh;

        // a tube that sags under its weight
        void Branch(DetVec3 from, DetVec3 way, float length, float thick)
        {
            var side = DetVec3.Cross(way, DetVec3.Up);
            side = (DetVec3.Dot(side, side) < 0.0001f ? new DetVec3(1, 0, 0) : side).Normalised;
            var other = DetVec3.Cross(side, way).Normalised;
            var first = positions.Count;
            for (var ring = 0; ring <= 2; ring++)
            {
                var s = ring * 0.5f;
                var centre = from + way * (length * s) - DetVec3.Up * (0.04f * length * length * s * s);
                for (var j = 0; j <= 5; j++)
                {
                    var angle = 2 * MathF.PI * j / 5;
                    var outward = thick * (1 - 0.85f * s);
                    positions.Add(centre + (side * DetMath.Cos(angle) + other * DetMath.Sin(angle)) * outward);
                    thickness.Add(new Vector4(outward, 0, 0, 1));
                    uvs.Add(new Vector2(j / 5f, 0.45f * s * length));
                    if (ring == 2 || j == 5) continue;
                    var c = first + 6 * ring + j;
                    corners.AddRange([c, c + 6, c + 1, c + 1, c + 6, c + 7]);
                }
            }
        }
    }

    /// <summary>
    /// Charcoal breaks into plates: light catches on their edges. Ash lies in the folds, and bare wood shows where it split.
    /// </summary>
    static Material SnagMaterial()
    {
        const int wide = 128, high = 256;
        var bark = new Texture(wide, high) { Name = "lx_burnt_bark" };
        for (var y = 0; y < high; y++)
            for (var x = 0; x < wide; x++)
            {
                // it is wound around the trunk: its two sides meet
                var around = MathF.Abs(x - wide / 2f);
                var (furrow, split) = (MathF.Abs(Perlin.Noise(0.17f * around, 0.03f * y) - 0.5f),
                    MathF.Abs(Perlin.Noise(0.05f * around + 9, 0.14f * y) - 0.5f));
                var plate = Clamp01(9 * MathF.Min(furrow, 1.3f * split));
                var color = Vector3.Lerp(new(0.07f, 0.063f, 0.058f), new(0.27f, 0.258f, 0.245f),
                    plate * (0.55f + 0.6f * Perlin.Noise(0.4f * around, 0.2f * y)));
                var ash = Perlin.Noise(0.045f * around + 3, 0.045f * y + 7);
                color = Vector3.Lerp(color, new Vector3(0.46f, 0.44f, 0.42f), Clamp01(2.4f * (ash - 0.6f)) * plate);
                if (Perlin.Noise(0.5f * around, 0.012f * y) > 0.74f) color = Vector3.Lerp(color, new Vector3(0.4f, 0.31f, 0.22f), 0.6f);
                var at = (y * wide + x) * 4;
                (bark.Pixels[at], bark.Pixels[at + 1]) = ((byte)(color.X * 255), (byte)(color.Y * 255));
                (bark.Pixels[at + 2], bark.Pixels[at + 3]) = ((byte)(color.Z * 255), 255);
            }
        bark.Keep();
        return (Material)new Material("Lorvex/Trunk") { Name = "lx_burnt_bark", Texture = bark }.Keep();
    }

    /// <summary>Of trees without a model of their own.</summary>
    public Material Wood = null!;

    void DeadTree(Node parent, Vector3 at, float yaw)
    {
        var (height, radius) = (4 + 5 * Draw(), 0.12f + 0.12f * Draw());
        var (a, b) = (Draw(), Draw());
        var mesh = new Mesh { Name = "LX dead tree" };
        Stick(new(0, height / 2, 0), Rotations.Euler(6 * a - 3, 0, 6 * b - 3), new(2 * radius, height / 2, 2 * radius));
        for (var branches = 3 + Field.rng.Next(4); branches > 0; branches--)
        {
            var (foot, length) = (height * (0.4f + 0.5f * Draw()), 0.8f + 1.6f * Draw());
            var around = 360 * Draw();
            var turn = Rotations.Euler(0, around, 0) * Rotations.Euler(0, 0, 35 + 40 * Draw());
            Stick(new Vector3(0, foot, 0) + Vector3.Transform(Vector3.UnitY, turn) * length / 2, turn,
                new(0.7f * radius, length / 2, 0.7f * radius));
        }
        mesh.Changed();

        var node = new Node("LX dead tree", parent) { Static = true };
        node.SetLocalPose(at, Rotations.Euler(0, yaw, 0));
        var trunk = node.Add<CapsuleCollider>();
        (trunk.Center, trunk.Radius, trunk.Height) = (new Vector3(0, height / 2, 0), radius, height);
        var renderer = node.Add<MeshRenderer>();
        (renderer.Mesh, renderer.Material) = (mesh, Wood);

        void Stick(Vector3 middle, Quaternion turn, Vector3 size)
        {
            var (stick, first) = (Shapes.Cylinder, mesh.Positions.Length);
            var place = Matrix4x4.CreateScale(size) * Matrix4x4.CreateFromQuaternion(turn) * Matrix4x4.CreateTranslation(middle);
            mesh.Positions = [.. mesh.Positions, .. stick.Positions.Select(point => Vector3.Transform(point, place))];
            mesh.Normals = [.. mesh.Normals, .. stick.Normals.Select(normal => Vector3.Transform(normal, turn))];
            mesh.Uv = [.. mesh.Uv, .. stick.Uv];
            mesh.Parts = [[.. mesh.Parts[0], .. stick.Parts[0].Select(corner => first + corner)]];
        }
    }
}
