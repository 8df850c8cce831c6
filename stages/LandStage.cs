using System.Collections;

namespace Lorvex.Stages;

/// <summary>The edge of a village in March: a track, a meadow, a line of trees, a house.</summary>
public sealed class LandStage : Stage
{
    const float Half = 80;
    const float Cell = 0.5f;

    static readonly Hour Dusk = new("dusk", 4, 24, new(1, 0.6f, 0.36f), 0.9f, new(0.24f, 0.27f, 0.35f), new(0.25f, 0.24f, 0.26f),
        new(0.1f, 0.09f, 0.09f), new(0.36f, 0.33f, 0.35f), 0.004f,
        0.8f, new(0.13f, 0.17f, 0.26f), new(0.5f, 0.38f, 0.32f), Cloud: new(0.45f, 0.38f, 0.37f), CloudShade: new(0.17f, 0.18f, 0.23f));

    /// <summary>Metres that houses are sunk into the ground by the game.</summary>
    const float Sunk = 0.7f;

    static readonly (string Name, float X, float Z, float Heading)[] houses = [("house_clay_a", -13, -8, 128),
        ("house_brick_b", -17, 16, 96), ("house_wood_a", -32, -6, 30)];

    Node eye = null!;
    Light sun = null!;

    public override string Shows =>
        "a house, a line of trees, the edge of a meadow and a muddy track, by day and at dusk; -lxshow name: one thing from all sides";

    public override void Build()
    {
        eye = new Node("eye");
        eye.Add<Onlooker>().Camera.FieldOfView = 55;
        sun = Hour.Sky();
        Ground();
        Sow();
        Plant();
        foreach (var (name, x, z, heading) in houses)
            Resources.Need<Model>("Lorvex/Models/Village/" + name).Spawn()
                .SetPose(new Vector3(x, Height(x, z) + LXMeasures.Foundation - Sunk, z), Rotations.Euler(0, heading, 0));
        Look(Hour.All[1], new Vector3(0, 1.7f, -30), 0, 4);
    }

    // ---- the land ----

    static float TrackAt(float z) => 2 + MathF.Sin(z * 0.035f) * 6;

    static float Height(float x, float z)
    {
        var beside = MathF.Abs(x - TrackAt(z));
        var land = (Perlin.Noise(x * 0.013f + 31.3f, z * 0.013f + 17.7f) - 0.5f) * 5
            + (Perlin.Noise(x * 0.11f + 3, z * 0.11f) - 0.5f) * 0.3f * Smooth.Step((beside - 1) / 4);
        // wheels sank in on both sides of a ridge
        var rut = MathF.Exp(-MathF.Pow((beside - 0.85f) / 0.3f, 2)) * (0.13f + 0.1f * Perlin.Noise(z * 0.07f, 7));
        return land - rut - 0.08f * Smooth.Step(1.6f - beside * 0.5f);
    }

    static void Ground()
    {
        var across = (int)(Half * 2 / Cell) + 1;
        var mesh = new Mesh { Positions = new Vector3[across * across], Colors = new Vector4[across * across],
            Uv = new Vector2[across * across], Uv2 = new Vector2[across * across] };
        var corners = new List<int>();
        for (var j = 0; j < across; j++)
            for (var i = 0; i < across; i++)
            {
                // rows follow the track, so that ruts don't become steps
                var z = j * Cell - Half;
                var at = j * across + i;
                var x = i * Cell - Half + TrackAt(z);
                mesh.Positions[at] = new Vector3(x, Height(x, z), z);
                mesh.Uv[at] = new Vector2(x, z) / 4;
                (mesh.Colors[at], mesh.Uv2[at]) = Cover(x, z);
                if (i > 0 && j > 0) corners.AddRange([at - across - 1, at - 1, at - across, at - across, at - 1, at]);
            }
        mesh.Parts = [[.. corners]];
        mesh.RecalculateNormals();
        mesh.RecalculateTangents();
        mesh.Changed();
        new Node("ground").Add(new MeshRenderer { Mesh = mesh, Material = StandIns.Ground(), Shadows = ShadowMode.Off });
    }

    /// <summary>Mud on the track, ploughed earth to the right of it, meadow to the left.</summary>
    static (Vector4 Soil, Vector2 Growth) Cover(float x, float z)
    {
        var soft = Perlin.Noise(x * 0.05f + 7.1f, z * 0.05f + 2.3f);
        var fine = Perlin.Noise(x * 0.23f + 1.7f, z * 0.23f + 9.4f);
        var beside = x - TrackAt(z);
        var track = Smooth.Step((2.6f - MathF.Abs(beside) + fine) / 1.5f);
        var field = Smooth.Step((beside - 6 + fine * 2) / 2);
        var rut = MathF.Exp(-MathF.Pow((MathF.Abs(beside) - 0.85f) / 0.32f, 2));
        var grow = (1 - track) * (1 - field * 0.95f) * Smooth.Step((soft + fine - 0.55f) * 3);
        return (new Vector4(0.3f + track, 0.2f + field, track * 0.5f * fine + 0.3f * Smooth.Step((soft - 0.6f) * 6),
            1 - rut * 0.9f - field * 0.12f), new Vector2(grow * 0.35f, grow * 0.75f));
    }

    static void Sow()
    {
        var random = new Random(6);
        var places = new List<Matrix4x4>();
        while (places.Count < 16_000)
        {
            var (x, z) = ((random.NextSingle() * 2 - 1) * Half, (random.NextSingle() * 2 - 1) * Half);
            var growth = Cover(x, z).Growth;
            if (growth.X + growth.Y > 0.25f + random.NextSingle() * 0.5f && !Built(x, z))
                places.Add(Place(x, z, random, 0.04f, 0.65f + random.NextSingle() * 0.6f));
        }
        StandIns.Grass(places);
    }

    /// <summary>A line of poplars between meadow and field, a wood behind it, and what the shells left of both.</summary>
    static void Plant()
    {
        var random = new Random(12);
        var places = LXMeasures.Nature.ToDictionary(plant => plant.Name, _ => new List<Matrix4x4>());
        for (var z = -60f; z < Half - 3; z += 4.5f + random.NextSingle() * 2)
            Stands(random.Next(9) == 0 ? "lx_tree_torn_pk10" : random.Next(2) == 0 ? "lx_tree_poplar_pk10" : "lx_tree_poplar_pk4",
                TrackAt(z) + 7 + random.NextSingle(), z);
        string[] wood = ["birch_pk1", "birch_pk4", "birch_pk4", "oak_pk10", "oak_pk3", "pine_pk1", "pine_pk4", "willow_pk1",
            "snapped_pk1", "torn_pk3"];
        for (var i = 0; i < 150; i++)
        {
            var (x, z) = (-Half + random.NextSingle() * Half * 2, 30 + random.NextSingle() * (Half - 34));
            if (MathF.Abs(x - TrackAt(z)) > 5 && x < TrackAt(z) + 5) Stands("lx_tree_" + wood[random.Next(wood.Length)], x, z);
        }
        Stands("lx_tree_birch_pk4", -19, -12);
        Stands("lx_tree_oak_pk3", -7, 2);
        Stands("lx_tree_birch_pk1", -21, 5);
        Stands("lx_tree_snapped_pk1", -8, -19);
        var lying = places.Keys.Where(name => name.Contains("_log_") || name.Contains("_stump_") || name.Contains("_branch_")).ToArray();
        for (var i = 0; i < 60; i++)
        {
            var z = random.NextSingle() * 2 * Half - Half;
            if (z is > -30 and < 26) continue;
            Stands(lying[random.Next(lying.Length)], TrackAt(z)
                + (random.Next(2) == 0 ? 4 + random.NextSingle() * 6 : -4 - random.NextSingle() * 40), z);
        }
        foreach (var (name, stand) in places) StandIns.Plant(stand, name);

        void Stands(string name, float x, float z) => places[name].Add(Place(x, z, random, 0.1f, 0.85f + random.NextSingle() * 0.35f));
    }

    static bool Built(float x, float z) => Array.Exists(houses, house => new Vector2(x - house.X, z - house.Z).Length() < 6);

    static Matrix4x4 Place(float x, float z, Random random, float sunk, float scale) =>
        Matrix4x4.CreateScale(scale) * Matrix4x4.CreateRotationY(random.NextSingle() * MathF.Tau)
            * Matrix4x4.CreateTranslation(x, Height(x, z) - sunk, z);

    // ---- looking ----

    void Look(Hour hour, Vector3 place, float heading, float pitch)
    {
        hour.Comes(sun);
        var from = place + new Vector3(0, Height(place.X, place.Z), 0);
        eye.Get<Onlooker>()!.Look(from, from + Rotations.Euler(pitch, heading, 0).Forward, 55);
    }

    /// <summary>High above the land: level earth for what is looked at by itself.</summary>
    static Node Floor(Node? parent = null)
    {
        var floor = new Node("floor", parent) { Position = new Vector3(0, 59.5f, 0), LocalScale = new Vector3(200, 1, 200) }
            .Add<MeshRenderer>();
        floor.Mesh = Shapes.Cube;
        floor.Material = new Material("Standard") { Texture = Resources.Get<Texture>("Lorvex/Ground/ground_b"),
                TextureScale = new Vector2(200 / 3.5f) };
        floor.Material.Set("_Glossiness", 0.1f);
        return floor.Node;
    }

    /// <summary>Those asked for in a row, from the front and from the side, and each one as one who stands before it sees it.</summary>
    IEnumerator Closely(string asked)
    {
        var shown = LXMeasures.Nature.Where(plant => plant.Name.Contains(asked)).ToList();
        foreach (var turn in new[] { 0, 90 })
        {
            var row = new Node("row");
            Floor(row);
            var x = 0f;
            foreach (var plant in shown)
            {
                var one = new Node(plant.Name, row).Add(new MeshRenderer
                {
                    Mesh = LXMeasures.ModelOf(plant).Parts[0].Mesh,
                    Materials = LXMeasures.ModelOf(plant).Parts[0].Materials,
                });
                one.Node.SetPose(new Vector3(x + plant.Size.X / 2, 60, 0), Rotations.Euler(0, turn, 0));
                x += plant.Size.X + 0.3f;
            }
            var tall = shown.Max(plant => plant.Size.Y);
            eye.Get<Camera>()!.FieldOfView = 20;
            Hour.All[1].Comes(sun);
            var away = MathF.Max(x / 16 * 9, tall) / 2 / MathF.Tan(9.5f * Angles.ToRadians);
            eye.SetPose(new Vector3(x / 2, 60 + tall * 0.5f, -away), Quaternion.Identity);
            yield return Wait.Seconds(0.1);
            yield return Picture($"row{turn}");
            if (turn == 0)
                foreach (var one in row.Children.ToArray().Skip(1))
                {
                    var size = one.Get<MeshRenderer>()!.Mesh!.Bounds.Size;
                    eye.Get<Camera>()!.FieldOfView = 55;
                    eye.SetPose(one.Position + new Vector3(0.3f, 1.65f, size.Y > 3 ? -5 : -2.4f),
                        Rotations.Euler(size.Y > 3 ? -16 : 28, -4, 0));
                    yield return Picture(one.Name);
                }
            row.Destroy();
        }
    }

    /// <summary>A house from all four sides, from five metres, and from inside.</summary>
    IEnumerator Around(string name)
    {
        var house = Resources.Get<Model>("Lorvex/Models/Village/" + name)!.Spawn();
        house.Position = new Vector3(0, 60.3f, 0);
        var floor = Floor();
        Hour.All[1].Comes(sun);
        for (var side = 0; side < 4; side++)
        {
            var (sin, cos) = MathF.SinCos((side * 90 + 28) * Angles.ToRadians);
            eye.SetPose(new Vector3(sin * 15, 64.5f, cos * 15), Rotations.Euler(9, side * 90 + 208, 0));
            yield return Wait.Seconds(0.04);
            yield return Picture($"{name}-{side}");
        }
        eye.SetPose(new Vector3(2.5f, 61.7f, 9), Rotations.Euler(1, 196, 0));
        yield return Picture(name + "-near");
        eye.SetPose(new Vector3(3.2f, 61.9f, -0.8f), Rotations.Euler(3, -52, 0));
        yield return Picture(name + "-inside");
        eye.SetPose(new Vector3(-1.9f, 61.9f, 2), Rotations.Euler(12, 202, 0));
        yield return Picture(name + "-bedroom");
        house.Destroy();
        floor.Destroy();
    }

    public override IEnumerator Play()
    {
        if (Switches.Text("-lxshow") is { } asked)
        {
            foreach (var house in LXMeasures.Village.Where(house => house.Name.Contains(asked))) yield return Around(house.Name);
            if (asked.StartsWith("house")) yield break;
            yield return Closely(asked);
            yield break;
        }
        foreach (var (name, hour) in new[] { ("day", Hour.All[1]), ("dusk", Dusk) })
        {
            Look(hour, new Vector3(-1.5f, 1.7f, -25), -9, 3);
            yield return Wait.Seconds(0.1);
            yield return Picture(name);
            Result = $"{Counters.Draws} draws, {Counters.Triangles / 1000:n0},000 triangles";
        }
        Look(Hour.All[0], new Vector3(-9, 1.2f, -12), 60, 14);
        yield return Picture("meadow");
        Look(Hour.All[1], new Vector3(4, 1.7f, -4), 0, 38);
        yield return Picture("track");
        Surroundings.Scene.Set("_LXWinter", 1);
        Surroundings.Scene.Set("_LXSnow", 1);
        Look(Hour.All[3], new Vector3(-1.5f, 1.7f, -25), -9, 3);
        yield return Picture("snow");
    }
}
