namespace Lorvex.Art;

/// <summary>What men carry into trenches: boards against the earth, logs over their heads, wire in front.</summary>
static class Trenches
{
    /// <summary>Boards side by side on the picture of planks.</summary>
    const int Boards = 14;

    [Recipes]
    static IEnumerable<Recipe> All()
    {
        for (var kind = 1; kind <= 3; kind++)
        {
            var seed = kind;
            yield return new Recipe($"Lorvex/Models/Trench/kit_Wooden_side_planks_0{kind}", work => Save(work, Panel(seed)));
        }
        yield return new Recipe("Lorvex/Models/Trench/roof", work => Save(work, Roof()));
        yield return new Recipe("Lorvex/Private/barb_long", work => Save(work, Wire()));
    }

    static void Save(Work work, Shape shape)
    {
        Material[] materials = [.. shape.Parts.Keys.Select(name => MaterialOf(work, name))];
        work.Save(new Model { Parts = [new() { Mesh = shape.ToMesh(), Materials = materials }] });
    }

    static Material MaterialOf(Work work, string name)
    {
        var material = new Material("Standard") { Name = name };
        if (name == "wire")
        {
            (material.Color, material.TwoSided) = (new Color(0.2f, 0.15f, 0.12f), true);
            material.Set("_Glossiness", 0.3f);
            return material;
        }
        var picture = name switch { "earth" => "Lorvex/Ground/ground_b", "cloth" => "Lorvex/Surfaces/concrete", _ => "Lorvex/Surfaces/planks" };
        material.Texture = work.Texture(picture);
        material.Set("_Glossiness", 0.12f);
        return material;
    }

    /// <summary>Old boards on two stakes, as long as a man; they face +z and stand on y = 0.</summary>
    static Shape Panel(int seed)
    {
        const float length = 1.76f, tall = 1.5f;
        var random = new Random(seed);
        var panel = new Shape();
        const int boards = 8;
        for (var i = 0; i < boards; i++)
        {
            var board = Board(length + 0.08f * random.NextSingle(), tall / boards - 0.008f, 0.032f, random);
            panel.Add(board.Turn(0, 0, 1.6f * random.NextSingle() - 0.8f).Move(0.05f * random.NextSingle(), (i + 0.5f) * tall / boards, 0.012f * random.NextSingle()));
        }
        foreach (var x in (float[])[-0.58f, 0.56f])
            panel.Add(Board(tall + 0.35f, 0.075f, 0.07f, random).Turn(0, 0, 90).Move(x, tall / 2 - 0.02f, 0.06f));
        return panel;
    }

    /// <summary>Along x, in the colour of wood that has been wet for a winter.</summary>
    static Shape Board(float length, float wide, float thick, Random random)
    {
        var (column, along, grey) = (random.Next(Boards), random.NextSingle(), 0.75f + 0.4f * random.NextSingle());
        var color = new Vector4(0.2f * grey, 0.145f * grey, 0.095f * grey, 1);
        return new Shape().Use("wood").Add(Solids.Box(length, wide, thick, 0.004f).Of("wood")).Change(corner => corner with
        {
            Uv = new((column + 0.5f + 0.8f * Math.Clamp(corner.Position.Y / wide, -0.5f, 0.5f)) / Boards, along + corner.Position.X / 2), Color = color,
        });
    }

    /// <summary>Logs from bank to bank with earth on them, bags at the edge, a cloth that is drawn aside. y = 0 is the ground, +z the way out.</summary>
    static Shape Roof()
    {
        const float wide = 3.9f, deep = 3.5f, log = 0.11f;
        var random = new Random(12);
        var roof = new Shape();
        for (var z = -deep / 2; z <= deep / 2; z += 2 * log)
            roof.Add(Solids.Cylinder(log, wide + 0.3f * random.NextSingle(), 9).Of("wood").Turn(0, 90, 0).Change(corner => corner with
            {
                Uv = new(0.5f + corner.Position.Y, corner.Position.X / 2 + random.Next(2)), Color = new(0.17f, 0.125f, 0.085f, 1),
            }).Move(0.1f * random.NextSingle() - 0.05f, log + 0.12f, z));

        var earth = Solids.Cushion(new(wide + 0.7f, 0.75f, deep + 0.1f), 0.34f, 0.2f, 4).Of("earth").Move(0, 0.62f, -0.1f);
        roof.Add(earth.Change(corner => corner with
        {
            // a heap, not a box
            Position = corner.Position + Vector3.UnitY * (0.3f * (Perlin.Noise(corner.Position.X * 1.7f + 9, corner.Position.Z * 1.7f) - 0.5f)
                - 0.09f * corner.Position.X * corner.Position.X / 2 - 0.05f * MathF.Pow(MathF.Min(corner.Position.Z, 0), 2)),
            Uv = new(corner.Position.X / 2, (corner.Position.Z + corner.Position.Y) / 2), Color = new(1.1f, 1.02f, 0.95f, 1),
        }));

        // bags hold the earth back above the way in
        for (var row = 0; row < 3; row++)
            for (var x = -wide / 2 + 0.25f + row % 2 * 0.28f; x < wide / 2; x += 0.56f)
                roof.Add(Solids.Cushion(new(0.56f, 0.2f, 0.34f), 0.08f, 0.03f).Of("cloth").Change(corner => corner with
                {
                    Uv = new(corner.Position.X, corner.Position.Y + corner.Position.Z), Color = new(0.2f, 0.17f, 0.11f, 1),
                }).Turn(0, 8 * random.NextSingle() - 4, 0).Move(x, 0.4f + row * 0.17f, deep / 2 + 0.02f));

        // a blanket against the cold, and posts that carry the first log
        var cloth = Solids.Cushion(new(0.55f, 1.75f, 0.05f), 0.02f, 0.02f, 3).Of("cloth").Change(corner => corner with
        {
            Position = corner.Position + Vector3.UnitZ * 0.05f * MathF.Sin(corner.Position.X * 22), Uv = new(corner.Position.X, corner.Position.Y), Color = new(0.05f, 0.053f, 0.038f, 1),
        });
        roof.Add(cloth, new Vector3(-0.72f, -0.76f, deep / 2 - 0.12f));
        foreach (var x in (float[])[-1.02f, 1.02f]) roof.Add(Board(2.1f, 0.14f, 0.14f, random).Turn(0, 0, 90).Move(x, -0.9f, deep / 2 - 0.2f));
        return roof;
    }

    /// <summary>A roll of barbed wire along z, twice as large as it is laid out.</summary>
    static Shape Wire()
    {
        const float length = 8, radius = 0.72f, turns = 15;
        const int around = 14;
        var random = new Random(7);
        var path = new List<Vector3>();
        for (var i = 0; i <= turns * around; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / around);
            var loose = radius * (0.92f + 0.12f * Perlin.Noise(i * 0.21f, 3));
            path.Add(new(cos * loose, radius + sin * loose, (i / (turns * around) - 0.5f) * length));
        }
        var wire = Solids.Tube(path, 0.011f, 3, false).Of("wire");
        for (var i = 2; i < path.Count; i += 3)
        {
            var barb = Solids.Box(0.1f, 0.014f, 0.014f, 0.001f).Of("wire").Turn(random.Next(360), random.Next(360), random.Next(360));
            wire.Add(barb, path[i]);
        }
        // crossed stakes hold it
        foreach (var z in (float[])[-length / 2 + 0.3f, 0.2f])
            foreach (var lean in (float[])[-25, 25])
                wire.Add(Solids.Box(0.09f, 2.5f, 0.09f, 0.005f).Of("wire").Turn(0, 0, lean).Move(0, 0.85f, z));
        return wire;
    }
}
