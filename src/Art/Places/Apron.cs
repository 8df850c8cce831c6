namespace Lorvex.Art;

/// <summary>What an airport has beside its planes: steps to climb aboard, freight under nets, lamps on tall masts.</summary>
static class Apron
{
    const string Frame = "metal frame|iron";
    const string White = "metal frame|white iron";
    const string Yellow = "metal frame|yellow iron";
    const string Tread = "metal steps|iron";

    /// <summary>Up to the door of a plane, from the front to the back; whoever holds the apron has a man up there.</summary>
    public static void Stairs(House apron)
    {
        const float wide = 1.5f;
        const float tall = 3.4f;
        const float foot = 3.2f;
        const float top = -1.7f;
        const int steps = 15;
        for (var i = 0; i < steps; i++)
        {
            var share = (i + 0.5f) / steps;
            apron.Beam(Tread, new(-wide / 2, 0.25f + (tall - 0.25f) * share, float.Lerp(foot, top, share)),
                new(wide / 2, 0.25f + (tall - 0.25f) * share, float.Lerp(foot, top, share)), 0.31f, 0.04f);
        }
        apron.Block(Tread, new(-wide / 2, tall - 0.06f, top - 1.5f), new(wide / 2, tall, top), solid: true);
        var (low, high) = (new Vector3(0, 0.05f, foot + 0.2f), new Vector3(0, tall, top));
        var slope = Rotations.Look(high - low);
        apron.Stop(Tread, (low + high) / 2 - slope.Up * 0.06f, new(wide, 0.12f, Vector3.Distance(low, high)), slope);
        foreach (var side in new[] { -1, 1 })
        {
            var x = new Vector3(side * (wide / 2 + 0.03f), 0, 0);
            apron.Beam(White, x + low, x + high, 0.05f, 0.3f);
            apron.Beam(White, x + high, x + high + new Vector3(0, 0, -1.5f), 0.05f, 0.2f);
            foreach (var up in new[] { 0.5f, 1f })
            {
                apron.Rod(Yellow, x + low + new Vector3(0, up, 0), x + high + new Vector3(0, up, 0), 0.022f, 6);
                apron.Rod(Yellow, x + high + new Vector3(0, up, 0), x + high + new Vector3(0, up, -1.5f), 0.022f, 6);
            }
            for (var i = 0; i <= 5; i++) apron.Rod(Yellow, x + Vector3.Lerp(low, high, i / 5f),
                x + Vector3.Lerp(low, high, i / 5f) + new Vector3(0, 1, 0), 0.022f, 6);
            apron.Rod(Yellow, x + high + new Vector3(0, 0, -1.5f), x + high + new Vector3(0, 1, -1.5f), 0.022f, 6);
            apron.Stop(White, x + high + new Vector3(0, 0.5f, -0.75f), new(0.05f, 1, 1.5f));
            // legs, braced, on a frame with four wheels
            foreach (var z in new[] { top - 1.4f, top, 0.6f })
            {
                var height = z > top ? float.Lerp(tall, 0.05f, (z - top) / (foot + 0.2f - top)) : tall;
                apron.Beam(White, x + new Vector3(0, 0.35f, z), x + new Vector3(0, height - 0.1f, z), 0.08f, 0.08f);
                apron.Stop(White, x + new Vector3(0, height / 2, z), new(0.1f, height, 0.1f));
            }
            apron.Beam(White, x + new Vector3(0, 0.4f, top - 1.4f), x + new Vector3(0, tall - 0.2f, top), 0.05f, 0.05f);
            apron.Beam(White, x + new Vector3(0, 0.4f, 0.6f), x + new Vector3(0, tall - 0.3f, top), 0.05f, 0.05f);
            apron.Beam(Frame, x + new Vector3(0, 0.35f, top - 1.6f), x + new Vector3(0, 0.35f, foot), 0.1f, 0.12f);
            foreach (var z in new[] { top - 0.9f, foot - 1.1f }) apron.Put("metal wheels|rubber", Solids.Lathe(16, (0, -0.08f),
                (0.24f, -0.09f), (0.28f, -0.05f), (0.28f, 0.05f), (0.24f, 0.09f), (0, 0.08f)).Turn(0, 90, 0)
                .Move(side * (wide / 2 + 0.17f), 0.28f, z));
        }
        apron.Beam(Frame, new(0, 0.3f, foot), new(0.3f, 0.08f, foot + 1.3f), 0.07f, 0.07f);
    }

    /// <summary>Two pallets that nobody loaded any more, with crates under nets. High enough to kneel behind.</summary>
    public static void Cargo(House apron)
    {
        foreach (var (x, z, yaw, rows) in new[] { (-1.65f, 0f, 4f, 2), (1.7f, 0.25f, -7, 1) })
        {
            var turn = Rotations.Euler(0, yaw, 0);
            Vector3 At(float right, float up, float ahead) => new Vector3(x, up, z) + turn * new Vector3(right, 0, ahead);
            apron.Put("metal pallet|white iron", Solids.Box(2.9f, 0.08f, 2.2f, 0.02f).Turn(turn).Move(At(0, 0.06f, 0)), loose: false);
            for (var row = 0; row < rows; row++)
                for (var i = 0; i < 6; i++)
                {
                    if (row == 1 && i is 2 or 5 && row == 1) continue;
                    var wide = 0.88f;
                    var tall = 0.72f;
                    var deep = 0.96f;
                    var at = At((i % 3 - 1) * 0.93f, 0.1f + row * tall + tall / 2, (i / 3 - 0.5f) * 1.02f);
                    var skew = turn * Rotations.Euler(0, apron.Chance(-4, 4), 0);
                    var paint = i % 3 == 1 ? "wood crates|green planks" : "wood crates|timber";
                    apron.Put(paint, Solids.Box(wide, tall - 0.02f, deep, 0.01f).Turn(skew).Move(at), loose: false);
                    foreach (var end in new[] { -0.3f, 0.3f }) apron.Beam("wood crates|grey planks",
                        at + skew * new Vector3(end, -tall * 0.46f, deep / 2 + 0.012f),
                        at + skew * new Vector3(end, tall * 0.46f, deep / 2 + 0.012f),
                        0.09f, 0.024f, skew.Forward);
                }
            var top = 0.1f + rows * 0.72f;
            apron.Stop("wood crates", At(0, top / 2, 0), new(2.8f, top, 2.05f), turn);
            // straps that were pulled tight once
            for (var i = -3; i <= 3; i++)
            {
                var side = i * 0.42f;
                apron.Beam("fabric straps|sack", At(side, 0.1f, 1.06f), At(side, 0.82f, 1.05f), 0.035f, 0.012f, turn.Forward);
                apron.Beam("fabric straps|sack", At(side, 0.1f, -1.06f), At(side, 0.82f, -1.05f), 0.035f, 0.012f, turn.Forward);
            }
        }
        apron.Rubble(new(3.6f, 0, -0.6f), 0.8f, 10, "wood crates|timber");
    }

    /// <summary>They lit the whole apron at night, from as high as a block of flats.</summary>
    public static void Lights(House apron)
    {
        const float tall = 21;
        static float Half(float y) => float.Lerp(0.75f, 0.28f, y / tall);
        apron.Block("concrete base|concrete", new(-1.1f, -0.8f, -1.1f), new(1.1f, 0.35f, 1.1f), solid: true);
        apron.Stop(Frame, new(0, tall / 2, 0), new(0.9f, tall, 0.9f));
        Vector3 At(int corner, float y) => new(Half(y) * (corner is 0 or 3 ? -1 : 1), y, Half(y) * (corner < 2 ? -1 : 1));
        for (var corner = 0; corner < 4; corner++)
        {
            apron.Beam(Frame, At(corner, 0.3f), At(corner, tall), 0.09f, 0.09f);
            for (var y = 0.4f; y < tall - 1; y += 1.7f)
            {
                var next = (corner + 1) % 4;
                apron.Beam(Frame, At(corner, y), At(next, y + 1.7f), 0.04f, 0.04f);
                apron.Beam(Frame, At(next, y), At(corner, y + 1.7f), 0.04f, 0.04f);
            }
        }
        apron.Block(Frame, new(-1.7f, tall, -0.7f), new(1.7f, tall + 0.06f, 0.7f));
        foreach (var y in new[] { 0.55f, 1.1f }) foreach (var z in new[] { -0.7f, 0.7f })
            apron.Rod(Frame, new(-1.7f, tall + y, z), new(1.7f, tall + y, z), 0.025f, 5);
        // some were shot out, some hang
        for (var i = 0; i < 8; i++)
        {
            if (i is 2 or 7) continue;
            var at = new Vector3(-1.45f + i % 4 * 0.95f, tall + 0.35f + i / 4 * 0.65f, 0.85f);
            var down = i == 5 ? 75 : 28f;
            var turn = Rotations.Euler(down, 0, 0);
            apron.Put("metal lamps|white iron", Solids.Box(0.62f, 0.5f, 0.24f, 0.04f).Turn(turn).Move(at), loose: false);
            apron.Put("metal lamps|dark iron", Solids.Box(0.52f, 0.4f, 0.03f, 0.01f).Turn(turn).Move(at + turn * new Vector3(0, 0, 0.125f)),
                loose: false);
        }
    }

    // ---- beside the runway ----

    const string Red = "metal frame|red iron";
    const string Bricks = "brick walls|silicate";
    const string Stone = "concrete base|concrete";

    /// <summary>Pilots see from it where the wind comes from; splinters have torn it.</summary>
    public static void Windsock(House apron)
    {
        const float tall = 6.2f;
        const float length = 2.7f;
        const int rings = 5;
        apron.Rod(White, new(0, -0.4f, 0), new(0, tall, 0), 0.05f, 8);
        apron.Stop(White, new(0, tall / 2, 0), new(0.14f, tall, 0.14f));
        // a weak wind: it droops
        Vector3 At(float share) => new(0, tall - 0.1f - 1.3f * share * share, 0.1f + length * (share - 0.22f * share * share));
        for (var ring = 0; ring < rings; ring++)
        {
            var (from, to) = (At((float)ring / rings), At((ring + 1f) / rings));
            var wide = 0.36f - 0.045f * ring;
            var next = 0.36f - 0.045f * (ring + 1);
            var turn = Rotations.Look(to - from);
            for (var side = 0; side < 8; side++)
            {
                if (ring == 3 && side is 2 or 3) continue;
                var (a, b) = (Edge(from, wide, side), Edge(from, wide, side + 1));
                var (c, d) = (Edge(to, next, side + 1), Edge(to, next, side));
                var cloth = ring % 2 == 0 ? "fabric sock|ochre accent" : "fabric sock|linen";
                var outward = (a + c) / 2 - (from + to) / 2;
                apron.Quad(cloth, a, b, c, d, outward);
                apron.Quad(cloth, a, b, c, d, -outward);
            }

            Vector3 Edge(Vector3 at, float radius, int k)
            {
                var (sin, cos) = MathF.SinCos(k * MathF.Tau / 8);
                return at + turn * new Vector3(cos * radius, sin * radius, 0);
            }
        }
    }

    /// <summary>It led planes down through fog: a row of aerials before the end of the runway.</summary>
    public static void Beacon(House apron)
    {
        const int aerials = 9;
        const float apart = 1.6f;
        const float tall = 2.7f;
        for (var i = 0; i < aerials; i++)
        {
            var x = (i - (aerials - 1) / 2f) * apart;
            // one was run over
            var lean = i == 6 ? 38 : 0f;
            var turn = Rotations.Euler(lean, 0, 0);
            Vector3 At(float right, float up, float ahead) => new Vector3(x, 0, 0) + turn * new Vector3(right, up, ahead);
            foreach (var side in new[] { -0.22f, 0.22f })
                for (var piece = 0; piece < 3; piece++)
                    apron.Beam(piece % 2 == 0 ? Red : White, At(side, tall * piece / 3, 0), At(side, tall * (piece + 1) / 3, 0),
                        0.06f, 0.06f);
            apron.Beam(White, At(-0.5f, tall, 0), At(0.5f, tall, 0), 0.05f, 0.05f);
            apron.Beam(White, At(0, tall, -0.9f), At(0, tall, 0.9f), 0.04f, 0.04f);
            for (var rod = -2; rod <= 2; rod++) apron.Rod(White, At(-0.42f, tall, rod * 0.4f), At(0.42f, tall, rod * 0.4f), 0.012f, 5);
            apron.Block(Stone, new(x - 0.5f, -0.6f, -0.3f), new(x + 0.5f, 0.1f, 0.3f));
            apron.Stop(Red, At(0, tall / 2, 0), new(0.5f, tall, 0.08f), turn);
        }
    }

    /// <summary>Brick, with a red and white edge that planes see: what switched the lamps of the runway.</summary>
    public static void Hut(House apron)
    {
        const float wide = 2.1f;
        const float deep = 1.7f;
        const float tall = 2.7f;
        const float thick = 0.25f;
        Wall(new(-wide, -deep), new(wide, -deep));
        Wall(new(wide, -deep + thick / 2), new(wide, deep - thick / 2), new Opening(1.7f, 1.5f, 0.7f, 0.7f));
        Wall(new(-wide, deep - thick / 2), new(-wide, -deep + thick / 2));
        Wall(new(wide, deep), new(-wide, deep), new Opening(1.5f, 0.08f, 0.95f, 2));
        apron.Block(Stone, new(-wide - 0.2f, -0.8f, -deep - 0.2f), new(wide + 0.2f, 0.08f, deep + 0.2f), solid: true);
        apron.Block("concrete roof|tar", new(-wide - 0.35f, tall, -deep - 0.35f), new(wide + 0.35f, tall + 0.16f, deep + 0.35f),
            solid: true);
        for (var i = 0; i < 10; i++)
            foreach (var side in new[] { -1, 1 })
            {
                var step = (2 * wide + 0.72f) / 10;
                var edge = new Vector3(-wide - 0.36f, tall + 0.08f, side * (deep + 0.365f));
                var (from, to) = (edge + Vector3.UnitX * step * i, edge + Vector3.UnitX * step * (i + 1));
                apron.Beam(i % 2 == 0 ? Red : White, from, to, 0.03f, 0.3f);
            }
        apron.Block("metal cabinets|green iron", new(-wide + 0.3f, 0.08f, -deep + 0.2f), new(wide - 0.7f, 1.9f, -deep + 0.65f),
            solid: true);
        // the door hangs in one hinge
        apron.Put("metal door|green iron", Solids.Box(0.93f, 1.96f, 0.04f, 0.01f).Turn(Rotations.Euler(0, 62, 4))
            .Move(1, 1.02f, deep + 0.42f), loose: false);
        apron.Rubble(new(-1.4f, 0, deep + 0.9f), 0.7f, 12, "brick pieces|silicate");

        void Wall(Vector2 from, Vector2 to, params Opening[] openings) =>
            apron.Wall(from, to, 0, tall, thick, Bricks, "plaster|room", Bricks, openings);
    }
}
