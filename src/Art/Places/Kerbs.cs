namespace Lorvex.Art;

/// <summary>What lies along and in streets by the hundred: each is one mesh of one stuff, drawn in many places at once.</summary>
static class Kerbs
{
    /// <summary>Metres that a repeat of the pictures covers.</summary>
    const float Repeat = HouseFinishes.Repeat;

    static readonly Vector3 Stone = Paints.Hex(0xA09A8E), Crust = Paints.Hex(0x4C4A46), Below = Paints.Hex(0x6E6252);

    [Recipes]
    static IEnumerable<Recipe> All() => [Piece("kerb", Kerb), Piece("asphalt_rim", random => Rim(random, Crust, 0.07f)),
        Piece("concrete_rim", random => Rim(random, Stone, 0.14f).Add(Filled(random)).Add(OnEdge(random))), Piece("litter", Litter),
        new("Lorvex/Private/soot", Soot)];

    static Recipe Piece(string name, Func<Random, Shape> make) => new("Lorvex/Private/" + name, work =>
    {
        var material = new Material("Standard") { Name = "concrete " + name, Texture = work.Texture("Lorvex/Surfaces/concrete") };
        material.Set("_BumpMap", work.Texture("Lorvex/Surfaces/concrete_normal"));
        material.Set("_Glossiness", 0.08f);
        material.Set("_Outdoors", 1);
        work.Save(new Model { Parts = [new() { Name = name, Mesh = make(new Random(name.Length)).ToMesh(name), Materials = [material] }] });
    });

    /// <summary>Painted all over with one colour, by its measures.</summary>
    static Shape Of(this Shape shape, Vector3 color, Random random)
    {
        var grey = 0.85f + 0.3f * random.NextSingle();
        var start = random.NextSingle();
        return shape.Of("concrete").Change(corner => corner with
        {
            Uv = new Vector2(corner.Position.X + corner.Position.Y, corner.Position.Z + corner.Position.Y * 0.6f) / Repeat
                + new Vector2(start),
            Color = new(color * grey, 1),
        });
    }

    /// <summary>Three stones; frost and tracks have pushed them about.</summary>
    static Shape Kerb(Random random)
    {
        var kerb = new Shape();
        foreach (var (at, size, sink, lean, yaw) in new[] { (-1f, 0.97f, 0f, 2f, 0.6f), (0, 0.98f, -0.025f, -4, -1.2f),
            (1, 0.95f, -0.01f, 5, 1.5f) })
            kerb.Add(Solids.Box(size, 0.34f, 0.15f, 0.02f).Turn(lean, yaw, 0).Move(at, sink - 0.03f, 0).Of(Stone * 0.8f, random));
        // mud from the street has dried on them, higher up in some places
        return kerb.Change(corner =>
        {
            var clean = Paints.Smooth(0.02f, 0.12f, corner.Position.Y + 0.05f * Noise.Rough(corner.Position * 2.3f, 3));
            return corner with { Color = new(Paints.Mix(Below * 0.55f, corner.Color.AsVector3(), 0.15f + 0.75f * clean), 1) };
        });
    }

    /// <summary>Two steps across: bricks, lumps of plaster and concrete, splinters of frames and boards, a sheet of iron.</summary>
    static Shape Litter(Random random)
    {
        float Chance(float from = 0, float to = 1) => from + random.NextSingle() * (to - from);
        var litter = new Shape();
        var brick = Paints.Hex(0x77493B);
        var board = Paints.Hex(0x75664F);
        for (var i = 0; i < 46; i++)
        {
            var away = 2.1f * MathF.Sqrt(Chance()) * Chance(0.4f, 1);
            var size = Chance(0.04f, 0.2f);
            var (shape, color) = (i % 8) switch
            {
                0 or 1 => (new Vector3(0.25f * Chance(0.5f, 1), 0.065f, 0.12f), brick),
                2 => (new Vector3(Chance(0.5f, 1.4f), 0.025f, Chance(0.05f, 0.12f)), board),
                3 when i < 8 => (new Vector3(0.7f, 0.012f, 0.5f), Paints.Hex(0x6A6D6A)),
                4 => (new Vector3(size, size * 0.5f, size * 0.8f), brick * 0.8f),
                _ => (new Vector3(size, size * 0.4f, size * 0.7f), Stone),
            };
            litter.Add(Solids.Box(shape, 0).Turn(Chance(-9, 9), Chance(0, 360), Chance(-9, 9))
                .Move(Rotations.Euler(0, Chance(0, 360), 0) * new Vector3(0, shape.Y * 0.35f, away)).Of(color, random));
        }
        return litter;
    }

    /// <summary>What a shell lifted out of the crust: plates on end around a hole of one metre, and crumbs as far as they flew.</summary>
    static Shape Rim(Random random, Vector3 color, float thick)
    {
        float Chance(float from = 0, float to = 1) => from + random.NextSingle() * (to - from);
        var rim = new Shape();
        // most still lean on the edge they broke from, some were thrown
        for (var i = 0; i < 24; i++)
        {
            var lies = i % 4 == 3;
            var wide = Chance(0.14f, 0.5f);
            var deep = Chance(0.14f, 0.4f);
            var turn = Rotations.Euler(0, i * 15 + Chance(-14, 14), 0);
            var rise = lies ? Chance(-5, 5) : Chance(4, 32);
            if (Chance() < 0.25f) continue;
            rim.Add(Solids.Extrude([new(-wide / 2, -deep * Chance(0.2f, 0.5f)), new(wide * Chance(0.1f, 0.4f), -deep / 2),
                new(wide / 2, deep * Chance(0.1f, 0.4f)), new(0.1f * wide, deep / 2), new(-wide * 0.4f, deep * 0.3f)],
                thick * Chance(0.6f, 1), 0.01f).Turn(90 + rise, Chance(-25, 25), 0).Turn(turn)
                .Move(turn * new Vector3(0, 0.02f + 0.004f * MathF.Max(rise, 0), lies ? Chance(1.3f, 2) : Chance(0.9f, 1.2f)))
                .Of(color, random));
        }
        for (var i = 0; i < 70; i++)
        {
            var size = Chance(0.03f, 0.14f);
            var away = 0.85f + 1.3f * Chance() * Chance();
            rim.Add(Solids.Box(size, size * 0.5f, size * 0.8f, 0).Turn(Chance(-30, 30), Chance(0, 360), Chance(-30, 30))
                .Move(Rotations.Euler(0, Chance(0, 360), 0) * new Vector3(0, 0.03f, away)).Of(i % 3 == 0 ? Below : color, random));
        }
        return rim;
    }

    /// <summary>Whole corners of a plate that were thrown up and stuck, aslant.</summary>
    static Shape OnEdge(Random random)
    {
        var plates = new Shape();
        for (var i = 0; i < 5; i++)
        {
            var wide = 0.45f + 0.4f * random.NextSingle();
            var turn = Rotations.Euler(0, i * 72 + 50 * random.NextSingle(), 0);
            plates.Add(Solids.Extrude([new(-wide / 2, -0.2f), new(wide * 0.42f, -0.24f), new(wide / 2, 0.12f), new(wide * 0.1f, 0.34f),
                new(-wide * 0.38f, 0.2f)], 0.15f, 0.012f).Turn(random.Next(12, 50), random.Next(-30, 30), random.Next(-25, 25)).Turn(turn)
                .Move(turn * new Vector3(0, 0.14f, 0.95f + 0.35f * random.NextSingle())).Of(Stone, random));
        }
        return plates;
    }

    /// <summary>Where something burnt on a hard ground: nearly black in the middle, in tongues at its edge. One metre all round.</summary>
    static void Soot(Work work)
    {
        const int around = 48;
        const int rings = 7;
        var soot = new Shape().Use("soot");
        for (var ring = 0; ring <= rings; ring++)
            for (var i = 0; i < around; i++)
            {
                var (sin, cos) = MathF.SinCos(i * MathF.Tau / around);
                var away = (float)ring / rings;
                var tongue = 0.6f * Noise.Hills(new(2.4f * sin, 2.4f * cos, 5)) + 0.25f * Noise.Hills(new(7 * sin, 7 * cos, 4 * away));
                soot.Corner(new(sin * away, 0, cos * away));
                soot.Corners[^1] = soot.Corners[^1] with { Color = new(0.012f, 0.011f, 0.01f,
                    ring == rings ? 0 : 0.9f * Paints.Smooth(0.95f, 0.25f, away - 0.5f * tongue)) };
            }
        for (var ring = 0; ring < rings; ring++)
            for (var i = 0; i < around; i++)
            {
                var (a, b) = (ring * around + i, ring * around + (i + 1) % around);
                soot.Quad(a, a + around, b + around, b);
            }
        var material = new Material("Standard") { Name = "soot", Blend = Blend.Fade };
        material.Set("_Glossiness", 0.04f);
        work.Save(new Model { Parts = [new() { Name = "soot", Mesh = soot.Smooth(180).ToMesh("soot"), Materials = [material] }] });
    }

    /// <summary>What lies in a hole that rain has filled up with crumbs since.</summary>
    static Shape Filled(Random random)
    {
        const int around = 22;
        var fill = new Shape().Use("concrete");
        var middle = fill.Corner(new(0, 0.012f, 0));
        for (var i = 0; i < around; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / around);
            fill.Corner(new Vector3(sin, 0, cos) * (0.95f + 0.35f * random.NextSingle()) + new Vector3(0, 0.015f, 0));
        }
        for (var i = 0; i < around; i++) fill.Triangle(middle, middle + 1 + i, middle + 1 + (i + 1) % around);
        return fill.Smooth(60).Change(corner => corner with
        {
            Uv = new Vector2(corner.Position.X, corner.Position.Z) / Repeat,
            Color = new(Below * (corner.Position.Y < 0.0125f ? 0.12f : 0.5f), 1),
        });
    }
}
