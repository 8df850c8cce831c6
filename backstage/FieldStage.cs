using System.Collections;

namespace Lorvex.Backstage;

/// <summary>A square kilometre of late autumn: the hardest thing that drawing has to carry.</summary>
public sealed class FieldStage : Stage
{
    const int Cells = 512;
    const float Cell = 2;
    const float Half = Cells * Cell / 2;
    const float RoadAt = -30;
    const float RunwayAt = 170;

    public override string Shows => "1 km of ground, 5,000 trees, 100,000 tufts, a road and a runway in every light";

    /// <summary>At the edge of the road, where a photographer would wait for the patrol.</summary>
    static readonly Vector3 stand = new(-96, 1.7f, RoadAt - 3.4f);

    Light sun = null!;
    Node eye = null!;
    Node fires = null!;

    public override void Build()
    {
        eye = new Node("eye");
        eye.Add<Camera>().FieldOfView = 46;
        sun = Hour.Sky();
        BuildGround();
        BuildWays();
        BuildTrees();
        BuildGrass();
        BuildHamlet();
        BuildPatrol();
        BuildFires();
        Look(0, stand, 74, 1);
    }

    // ---- the land ----

    static float Raw(float x, float z) =>
        (Perlin.Noise(x * 0.0042f + 31.3f, z * 0.0042f + 17.7f) - 0.5f) * 34
            + (Perlin.Noise(x * 0.017f + 5.1f, z * 0.017f + 3.7f) - 0.5f) * 5;

    /// <summary>The road follows the land gently, the runway is level; the ground is shaped to carry both.</summary>
    static float Height(float x, float z)
    {
        var land = Raw(x, z) + (Perlin.Noise(x * 0.21f, z * 0.21f) - 0.5f) * 0.5f;
        land = float.Lerp(Raw(x * 0.97f, RoadAt), land, Smooth.Step((MathF.Abs(z - RoadAt) - 5) / 14));
        return float.Lerp(6, land, Smooth.Step(MathF.Max((MathF.Abs(z - RunwayAt) - 26) / 60, (MathF.Abs(x - 60) - 330) / 60)));
    }

    static void BuildGround()
    {
        const int chunk = 64;
        var material = StandIns.Ground();
        for (var left = 0; left < Cells; left += chunk)
            for (var near = 0; near < Cells; near += chunk)
            {
                const int across = chunk + 1;
                const int nodes = across * across;
                var mesh = new Mesh
                {
                    Positions = new Vector3[nodes],
                    Colors = new Vector4[nodes],
                    Uv = new Vector2[nodes],
                    Uv2 = new Vector2[nodes],
                };
                var corners = new List<int>();
                for (var j = 0; j <= chunk; j++)
                    for (var i = 0; i <= chunk; i++)
                    {
                        var (x, z) = ((left + i) * Cell - Half, (near + j) * Cell - Half);
                        var at = j * across + i;
                        mesh.Positions[at] = new Vector3(x, Height(x, z), z);
                        mesh.Uv[at] = new Vector2(x, z) / 4;
                        (mesh.Colors[at], mesh.Uv2[at]) = Cover(x, z);
                        if (i < chunk && j < chunk) corners.AddRange([at, at + across, at + 1, at + 1, at + across, at + across + 1]);
                    }
                mesh.Parts = [[.. corners]];
                mesh.RecalculateNormals();
                mesh.RecalculateTangents();
                mesh.Changed();
                new Node("ground").Add(new MeshRenderer { Mesh = mesh, Material = material, Shadows = ShadowMode.Off });
            }
    }

    /// <summary>Mud along the road, ploughed strips, meadow and straw beyond.</summary>
    static (Vector4 Soil, Vector2 Growth) Cover(float x, float z)
    {
        var soft = Perlin.Noise(x * 0.03f + 7.1f, z * 0.03f + 2.3f);
        var fine = Perlin.Noise(x * 0.11f + 1.7f, z * 0.11f + 9.4f);
        var way = 1 - Smooth.Step((MathF.Abs(z - RoadAt) - 4) / 9);
        var field = Perlin.Noise(x * 0.006f + 40, z * 0.006f + 11);
        var plough = Smooth.Step((field - 0.53f) * 14) * (1 - way);
        var grow = (1 - plough) * (1 - way * 0.85f) * Smooth.Step((soft + fine * 0.5f - 0.42f) * 4);
        var hollow = Smooth.Step((0.3f - fine) * 7) * (0.4f + 0.6f * way);
        return (new Vector4(0.35f + way + plough * 0.4f, 0.35f + plough * 0.7f + soft * 0.3f,
            Smooth.Step((fine - 0.66f) * 5) * 0.9f + way * 0.25f, 1 - hollow * 0.8f),
            new Vector2(grow * (1 - field), grow * (0.35f + field * 0.7f)));
    }

    static void BuildWays()
    {
        var asphalt = Resources.Get<Texture>("Lorvex/Surfaces/concrete");
        Way("road", new Material("Standard") { Texture = asphalt, Color = new Color(0.52f, 0.51f, 0.49f) }, -Half,
            Half, RoadAt, 3.2f, 0.04f);
        Way("runway", new Material("Standard") { Texture = asphalt, Color = new Color(0.62f, 0.61f, 0.58f) }, -240,
            360, RunwayAt, 21, 0.03f);
        for (var x = -220f; x < 340; x += 30)
            Way("stripe", new Material("Standard") { Color = new Color(0.75f, 0.74f, 0.7f) }, x, x + 16, RunwayAt, 0.45f, 0.055f);
        Way("edge", new Material("Standard") { Color = new Color(0.75f, 0.74f, 0.7f) }, -240, 360, RunwayAt - 19, 0.25f, 0.055f);
        Way("edge", new Material("Standard") { Color = new Color(0.75f, 0.74f, 0.7f) }, -240, 360, RunwayAt + 19, 0.25f, 0.055f);

        static void Way(string name, Material material, float from, float to, float z, float half, float lift)
        {
            var pieces = (int)((to - from) / Cell);
            // mud and grass creep over the rim of the wide ones
            var worn = half > 1 ? 0.8f : 0;
            var mesh = new Mesh { Positions = new Vector3[pieces * 4 + 4], Uv = new Vector2[pieces * 4 + 4],
                Colors = new Vector4[pieces * 4 + 4] };
            var corners = new List<int>();
            for (var i = 0; i <= pieces; i++)
            {
                var x = from + i * Cell;
                for (var side = 0; side < 4; side++)
                {
                    var rim = half - worn * (side is 0 or 3 ? -0.4f : Perlin.Noise(x * 0.3f, side * 7.7f + z) * 1.6f);
                    var across = side < 2 ? -rim : rim;
                    mesh.Positions[i * 4 + side] = new Vector3(x, Height(x, z) + lift, z + across);
                    mesh.Uv[i * 4 + side] = new Vector2(x, z + across) / 4;
                    mesh.Colors[i * 4 + side] = new Vector4(1, 1, 1, side is 0 or 3 && worn > 0 ? 0 : 1);
                    var at = i * 4 + side;
                    if (i < pieces && side < 3) corners.AddRange([at, at + 1, at + 4, at + 4, at + 1, at + 5]);
                }
            }
            mesh.Parts = [[.. corners]];
            mesh.RecalculateNormals();
            mesh.Changed();
            material.Set("_Glossiness", 0.2f);
            // the higher layer is drawn later
            material.Blend = Blend.Fade;
            material.Queue = 2000 + (int)(lift * 1000);
            new Node(name).Add(new MeshRenderer { Mesh = mesh, Material = material, Shadows = ShadowMode.Off });
        }
    }

    // ---- what grows on it ----

    static void BuildTrees()
    {
        // poplars stand in lines along the road and between fields, birches in small woods
        var random = new Random(5);
        var poplars = new List<Matrix4x4>();
        var birches = new List<Matrix4x4>();
        var oaks = new List<Matrix4x4>();
        for (var x = -Half + 5; x < Half - 5; x += 7.5f)
            foreach (var side in new[] { -11f, 12 })
                if (random.NextSingle() > 0.22f)
                    Plant(poplars, x + random.NextSingle() * 2, RoadAt + side, 0.75f);
        while (poplars.Count + birches.Count + oaks.Count < 5000)
        {
            var (x, z) = ((random.NextSingle() * 2 - 1) * (Half - 4), (random.NextSingle() * 2 - 1) * (Half - 4));
            var wood = Perlin.Noise(x * 0.011f + 71, z * 0.011f + 23);
            if (wood + random.NextSingle() * 0.12f < 0.66f || MathF.Abs(z - RoadAt) < 16 || MathF.Abs(z - RunwayAt) < 60) continue;
            Plant(random.NextSingle() < 0.6f ? birches : oaks, x, z, 0.6f);
        }
        StandIns.Plant(poplars, "lx_tree_poplar");
        StandIns.Plant(birches, "lx_tree_birch");
        StandIns.Plant(oaks, "lx_tree_oak");

        void Plant(List<Matrix4x4> trees, float x, float z, float least) => trees.Add(
            Matrix4x4.CreateScale(least + random.NextSingle() * 0.55f) * Matrix4x4.CreateRotationY(random.NextSingle() * MathF.Tau)
            * Matrix4x4.CreateTranslation(x, Height(x, z) - 0.15f, z));
    }

    static void BuildGrass()
    {
        var random = new Random(8);
        var tufts = new List<Matrix4x4>();
        while (tufts.Count < 100_000)
        {
            var (x, z) = ((random.NextSingle() * 2 - 1) * Half, (random.NextSingle() * 2 - 1) * Half);
            var growth = Cover(x, z).Growth;
            if (growth.X + growth.Y < 0.35f + random.NextSingle() * 0.3f || MathF.Abs(z - RunwayAt) < 24) continue;
            tufts.Add(Matrix4x4.CreateScale(0.6f + random.NextSingle() * 0.9f) * Matrix4x4.CreateRotationY(random.NextSingle() * MathF.Tau)
                * Matrix4x4.CreateTranslation(x, Height(x, z) - 0.04f, z));
        }
        StandIns.Grass(tufts);
    }

    // ---- people ----

    static void BuildHamlet()
    {
        foreach (var (name, x, z, heading) in new[]
        {
            ("house_brick_a", -38f, RoadAt + 17, 184f), ("house_wood_a", -16, RoadAt + 21, 170), ("house_plaster_b", 8, RoadAt + 18, 178),
            ("house_clay_a", -22, RoadAt - 20, 5), ("house_plaster_c", 40, RoadAt - 19, -8),
        })
        {
            var (sin, cos) = MathF.SinCos(heading * Angles.ToRadians);
            // on a slope its lowest corner decides
            var low = new[] { (4f, 5f), (4, -5), (-4, 5), (-4, -5) }.Min(corner =>
                Height(x + corner.Item1 * cos + corner.Item2 * sin, z - corner.Item1 * sin + corner.Item2 * cos));
            Resources.Need<Model>("Lorvex/Models/Village/" + name).Spawn()
                .SetPose(new Vector3(x, low + LXMeasures.Foundation * 0.5f, z), Rotations.Euler(0, heading, 0));
        }
    }

    static void BuildPatrol()
    {
        var walk = Recruits.Move("walk_forward", onTheSpot: true);
        for (var i = 0; i < 14; i++)
        {
            var (x, z) = (-84 + i * 5.3f, RoadAt + (i % 2 == 0 ? 2.3f : -1.9f) + i % 3 * 0.3f);
            var soldier = LXWardrobe.Make(0, i);
            soldier.SetPose(new Vector3(x, Height(x, z) + 0.04f, z), Rotations.Euler(0, 268 + i * 17 % 9, 0));
            new Rig(soldier).Pose(walk, i * 0.37f);
        }
    }

    void BuildFires()
    {
        fires = new Node("fires", active: false);
        var burning = new Material("Particle") { Texture = Resources.Get<Texture>("LXVfx/Textures/fire") };
        burning.Set("_Lit", 0);
        burning.Set("_Glow", 0.5f);
        var random = new Random(4);
        for (var i = 0; i < 20; i++)
        {
            var (x, z) = (-60 + random.NextSingle() * 170, -25 + random.NextSingle() * 120);
            if (i < 3) (x, z) = (-58 + i * 14, -36 + i * 9);
            var fire = new Node("fire", fires) { Position = new Vector3(x, Height(x, z) + 0.9f, z) };
            fire.Add(new Light { Color = new Color(1, 0.56f, 0.22f), Intensity = 5, Range = 16 });
            new Node("flame", fire) { LocalPosition = new Vector3(0, -0.75f, 0) }.Add(new Particles
            {
                Material = burning,
                Columns = 4,
                Rows = 4,
                Shape = EmitShape.Circle,
                ShapeSize = new(0.35f),
                Rate = 30,
                Life = (0.6f, 1),
                Speed = 0.1f,
                Size = (0.5f, 0.8f),
                Warm = true,
                Turn = (0, 360),
                Spin = (-60, 60),
                Drift = new Vector3(0.25f, 1.5f, 0.1f),
                SizeOverLife = new((0, 0.7f), (0.3f, 1), (1, 0.35f)),
                ColorOverLife = new((0, new Color(1, 1, 1, 0)), (0.15f, Color.White), (0.6f, Color.White), (1, new Color(1, 1, 1, 0))),
            });
        }
    }

    // ---- the light ----

    void Look(int at, Vector3 place, float heading, float pitch)
    {
        var hour = Hour.All[at];
        hour.Comes(sun);
        fires.Active = hour.Stars > 0;
        eye.Position = place + new Vector3(0, Height(place.X, place.Z), 0);
        eye.Rotation = Rotations.Euler(pitch, heading, 0);
    }

    public override IEnumerator Play()
    {
        for (var i = 0; i < Hour.All.Length; i++)
        {
            Look(i, stand, 74, 1);
            yield return Wait.Seconds(0.1);
            yield return Picture($"{i + 1}-{Hour.All[i].Name}");
        }
        Look(0, new Vector3(-140, 34, 60), 70, 12);
        yield return Wait.Seconds(0.1);
        yield return Picture("6-from-above");
        Result = $"{Counters.Draws} draws, {Counters.Triangles / 1000:n0},000 triangles, own work {Counters.OwnMilliseconds:0.0} ms";
    }
}
