namespace Lorvex;

/// <summary>Burnt, broken pines, made anew for each build; and a bare tree for a game without tree models.</summary>
sealed partial class Planting
{
    internal const string SnagName = "lx_snag";

    static Material? snagMat, singedNeedles;

    /// <param name="living">Pines that the fire spared, for the needles.</param>
    static List<Model> SnagTemplates(int count, Model? living)
    {
        var random = new Random(8123);
        if (!snagMat) snagMat = SnagMaterial();
        if (!singedNeedles && living?.Parts[0].Materials is [_, { } green, ..])
        {
            singedNeedles = (Material)green.Copy().Keep();
            singedNeedles.Name = "lx_burnt_needles";
            singedNeedles.Texture = Resources.Get<Texture>("Lorvex/Nature/twigs_singed") ?? green.Texture;
        }
        var snags = new List<Model>();
        for (var i = 0; i < count; i++)
        {
            // every third broke off low, every third kept some needles
            var broken = i % 3 == 2;
            var singed = i % 3 == 1;
            var height = broken ? 4.5f + 4 * LXField.Draw(random) : 10 + 9 * LXField.Draw(random);
            var radius = 0.13f + 0.11f * LXField.Draw(random);
            var (top, crown) = broken ? (0.72f, 1) : singed ? (0.2f, 0.5f) : (0.34f, 0.3f + 0.35f * LXField.Draw(random));
            snags.Add(new Model
            {
                Name = $"{SnagName}_pk{i}",
                // the ground looks only for the foot of the trunk
                Numbers = { ["SizeX"] = 2, ["SizeY"] = height, ["SizeZ"] = 2 },
                Parts = [new()
                {
                    Mesh = new BurntPine(height, radius, top, crown, singed, random).Shape(), Materials = [snagMat, singedNeedles],
                    Solids = [new(Model.SolidShape.Capsule, new Vector3(0, height / 2, 0), Quaternion.Identity,
                        new Vector3(2.1f * radius, height, 2.1f * radius))],
                }],
            });
        }
        return snags;
    }

    /// <summary>
    /// Charcoal breaks into plates: light catches on their edges. Ash lies in the folds, and bare wood shows where it split.
    /// </summary>
    static Material SnagMaterial()
    {
        const int wide = 128;
        const int high = 256;
        var bark = new Texture(wide, high) { Name = "lx_burnt_bark" };
        for (var y = 0; y < high; y++)
            for (var x = 0; x < wide; x++)
            {
                // it is wound around the trunk: its two sides meet
                var around = MathF.Abs(x - wide / 2f);
                var furrow = MathF.Abs(Perlin.Noise(0.17f * around, 0.03f * y) - 0.5f);
                var split = MathF.Abs(Perlin.Noise(0.05f * around + 9, 0.14f * y) - 0.5f);
                var plate = Clamp01(9 * MathF.Min(furrow, 1.3f * split));
                var color = Vector3.Lerp(new(0.07f, 0.063f, 0.058f), new(0.27f, 0.258f, 0.245f),
                    plate * (0.55f + 0.6f * Perlin.Noise(0.4f * around, 0.2f * y)));
                var ash = Perlin.Noise(0.045f * around + 3, 0.045f * y + 7);
                color = Vector3.Lerp(color, new Vector3(0.46f, 0.44f, 0.42f), Clamp01(2.4f * (ash - 0.6f)) * plate);
                if (Perlin.Noise(0.5f * around, 0.012f * y) > 0.74f) color = Vector3.Lerp(color, new Vector3(0.4f, 0.31f, 0.22f), 0.6f);
                var at = (y * wide + x) * 4;
                bark.Pixels[at] = (byte)(color.X * 255);
                bark.Pixels[at + 1] = (byte)(color.Y * 255);
                bark.Pixels[at + 2] = (byte)(color.Z * 255);
                bark.Pixels[at + 3] = 255;
            }
        bark.Keep();
        return (Material)new Material("Lorvex/Trunk") { Name = "lx_burnt_bark", Texture = bark }.Keep();
    }

    /// <summary>Of trees without a model of their own.</summary>
    public Material Wood = null!;

    void DeadTree(Node parent, Vector3 at, float yaw)
    {
        var height = 4 + 5 * Draw();
        var radius = 0.12f + 0.12f * Draw();
        var (a, b) = (Draw(), Draw());
        var mesh = new Mesh { Name = "LX dead tree" };
        Stick(new(0, height / 2, 0), Rotations.Euler(6 * a - 3, 0, 6 * b - 3), new(2 * radius, height / 2, 2 * radius));
        for (var branches = 3 + Field.rng.Next(4); branches > 0; branches--)
        {
            var foot = height * (0.4f + 0.5f * Draw());
            var length = 0.8f + 1.6f * Draw();
            var around = 360 * Draw();
            var turn = Rotations.Euler(0, around, 0) * Rotations.Euler(0, 0, 35 + 40 * Draw());
            Stick(new Vector3(0, foot, 0) + Vector3.Transform(Vector3.UnitY, turn) * length / 2, turn,
                new(0.7f * radius, length / 2, 0.7f * radius));
        }
        mesh.Changed();

        var node = new Node("LX dead tree", parent) { Static = true };
        node.SetLocalPose(at, Rotations.Euler(0, yaw, 0));
        node.Add(new CapsuleCollider { Center = new(0, height / 2, 0), Radius = radius, Height = height });
        node.Add(new MeshRenderer { Mesh = mesh, Material = Wood });

        void Stick(Vector3 middle, Quaternion turn, Vector3 size)
        {
            var stick = Shapes.Cylinder;
            var first = mesh.Positions.Length;
            var place = Matrix4x4.CreateScale(size) * Matrix4x4.CreateFromQuaternion(turn) * Matrix4x4.CreateTranslation(middle);
            mesh.Positions = [.. mesh.Positions, .. stick.Positions.Select(point => Vector3.Transform(point, place))];
            mesh.Normals = [.. mesh.Normals, .. stick.Normals.Select(normal => Vector3.Transform(normal, turn))];
            mesh.Uv = [.. mesh.Uv, .. stick.Uv];
            mesh.Parts = [[.. mesh.Parts[0], .. stick.Parts[0].Select(corner => first + corner)]];
        }
    }
}
