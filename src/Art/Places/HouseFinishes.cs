namespace Lorvex.Art;

/// <summary>
/// What houses are finished with. Pictures repeat every two metres, so that bricks and boards have their size everywhere.
/// </summary>
static class HouseFinishes
{
    /// <summary>Metres that one repeat covers.</summary>
    public const float Repeat = 2;

    const int Size = 512;

    /// <summary>Across and along boards.</summary>
    public static readonly Vector4 WoodGrain = new(1.4f, 0.12f, 0, 0);

    /// <param name="Under">What shows where it came off: another picture, or a colour alone.</param>
    /// <param name="Wear">How easily it comes off.</param>
    sealed record Surface(string Picture, string? Under = null, uint Bare = 0xFFFFFF, float Wear = 1, float Gloss = 0.12f,
        float Dirt = 0.8f);

    static readonly Dictionary<string, Surface> surfaces = new()
    {
        ["brick"] = new("brick", Bare: 0x6E4A3A, Wear: 0.7f), ["silicate"] = new("silicate", Bare: 0xB0AA9C, Wear: 0.7f),
            ["plaster"] = new("plaster", "brick"), ["clay"] = new("plaster", "daub"),
        ["planks"] = new("planks", Bare: 0x857B6C, Wear: 1.1f, Gloss: 0.15f), ["slate"] = new("slate", Bare: 0x6D7060, Wear: 0.9f),
            ["tin"] = new("tin", Bare: 0x74482F, Gloss: 0.36f),
        ["tiles"] = new("tiles", Bare: 0x6E4434, Wear: 0.8f), ["concrete"] = new("concrete", Bare: 0x7A7468),
        ["carpet"] = new("carpet", Bare: 0x5C4A3C, Wear: 0.6f, Gloss: 0.04f), ["panel"] = new("panel", Bare: 0x8A8478, Wear: 0.75f),
        ["iron"] = new("iron", Bare: 0x6A4029, Wear: 0.95f, Gloss: 0.34f), ["paper"] = new("paper", "plaster", 0x9C958A, 0.95f, 0.08f),
            ["rubble"] = new("rubble", Bare: 0x8A8276, Wear: 0.4f, Gloss: 0.06f),
    };

    /// <summary>Surfaces in their colours. What differs in nothing else is drawn together.</summary>
    static readonly Dictionary<string, (string Surface, uint Color)> all = new()
    {
        ["brick"] = ("brick", 0xFFFFFF), ["silicate"] = ("silicate", 0xFFFFFF), ["concrete"] = ("concrete", 0x8F8A80),
        ["plaster"] = ("plaster", 0xB8AE98), ["yellow"] = ("plaster", 0xAE9F7A), ["blue"] = ("plaster", 0x949F9E),
            ["room"] = ("plaster", 0xC2C4AE), ["whitewash"] = ("clay", 0xD2CEC2),
        ["slate"] = ("slate", 0x9A9A94), ["tiles"] = ("tiles", 0xFFFFFF), ["tin"] = ("tin", 0x80857F), ["green tin"] = ("tin", 0x626E62),
            ["grey sheet"] = ("tin", 0x5A5E5C), ["red tin"] = ("tin", 0x6C4A40),
        ["green planks"] = ("planks", 0x6F7866), ["grey planks"] = ("planks", 0x8E8577), ["timber"] = ("planks", 0x877B69),
            ["charred"] = ("planks", 0x2A2623),
        ["floor"] = ("planks", 0x80603F), ["ceiling"] = ("planks", 0xCFCABA), ["trim"] = ("planks", 0x7B7264),
            ["white trim"] = ("planks", 0xCFCCC2), ["blue trim"] = ("planks", 0x5A7A8C),
        ["panel"] = ("panel", 0xA9A59B), ["joint"] = ("panel", 0x55524C), ["dark iron"] = ("iron", 0x33322F),
            ["tar"] = ("concrete", 0x4A4845), ["rust"] = ("iron", 0x6A4632), ["rubble"] = ("rubble", 0xFFFFFF),
        ["blue accent"] = ("iron", 0x66809A), ["ochre accent"] = ("iron", 0xB08A52), ["brick accent"] = ("iron", 0x7E8C76),
            ["blue accent panel"] = ("panel", 0x8D9BA6), ["ochre accent panel"] = ("panel", 0xB59C74),
            ["ceiling paint"] = ("concrete", 0xC2C0B6), ["oil paint"] = ("plaster", 0x6D8878),
        ["beige paper"] = ("paper", 0xC0AC8A), ["green paper"] = ("paper", 0x9FAA90), ["rose paper"] = ("paper", 0xB8958A),
            ["iron"] = ("iron", 0x6F7270), ["red iron"] = ("iron", 0x8A3B2E), ["yellow iron"] = ("iron", 0xA88A3C),
            ["blue iron"] = ("iron", 0x45647C),
        ["green iron"] = ("iron", 0x4B5B42), ["white iron"] = ("iron", 0xC2C1BA),
            ["rubber"] = ("iron", 0x201F1E),
        ["brown trim"] = ("planks", 0x5E3E2C), ["carpet"] = ("carpet", 0xFFFFFF), ["linen"] = ("concrete", 0xC2BBAA),
            ["sand"] = ("concrete", 0x9C8A64),
    };

    /// <summary>The surface of a finish, and the colour as meshes carry it.</summary>
    public static (string Surface, Vector4 Color) Of(string finish) => finish == "glass" ? (finish, Vector4.One)
        : (all[finish].Surface, Color.Hex(all[finish].Color).ToLinear());

    public static Material MaterialOf(string name, Work work, Texture wear, bool burnt)
    {
        if (name == "glass") return Glass();
        var surface = surfaces[name];
        var material = new Material("Worn") { Name = name };
        material.Set("_MainTex", work.Texture("Lorvex/Surfaces/" + surface.Picture));
        material.Set("_BumpMap", work.Texture($"Lorvex/Surfaces/{surface.Picture}_normal"));
        if (surface.Under is { } under) material.Set("_BareMap", work.Texture("Lorvex/Surfaces/" + under));
        material.Set("_WearMap", wear);
        material.Set("_Glossiness", surface.Gloss);
        material.Set("_Bare", Color.Hex(surface.Bare));
        material.Set("_BareMetallic", 0);
        material.Set("_BareGlossiness", 0.08f);
        material.Set("_Wear", surface.Wear);
        material.Set("_Dirt", burnt ? Color.Hex(0x1B1815) : Color.Hex(0x4F4334));
        material.Set("_Dirtiness", burnt ? 0.97f : surface.Dirt);
        material.Set("_Outdoors", 1);
        material.Set("_Daylight", HouseWear.Daylight);
        if (surface.Picture == "planks") material.Set("_Grain", WoodGrain);
        return material;
    }

    /// <summary>Dusty panes that show the sky more than the room.</summary>
    static Material Glass()
    {
        var material = new Material("Standard") { Name = "glass pane", Color = new Color(0.22f, 0.25f, 0.26f, 0.5f), Blend = Blend.Fade,
            TwoSided = true };
        material.Set("_Glossiness", 0.93f);
        return material;
    }

    // ---- surfaces: colour around middle grey with the grain in alpha; bumps ----

    [Recipes]
    static IEnumerable<Recipe> Pictures()
    {
        foreach (var (name, depth, paint) in new (string, float, Func<float, float, (Vector3 Shade, float Height)>)[]
        {
            ("brick", 0.008f, (u, v) => Bricks(u, v, Paints.Hex(0x85594A), Paints.Hex(0x684236), Paints.Hex(0x9C948A))),
                ("silicate", 0.007f, (u, v) => Bricks(u, v, Paints.Hex(0xB9B4A8), Paints.Hex(0xA39C90), Paints.Hex(0x8A8478))),
            ("plaster", 0.006f, Plaster), ("daub", 0.01f, (u, v) => Endless(u, v, Daub)), ("planks", 0.009f, Planks),
            ("slate", 0.026f, Slate), ("tin", 0.01f, Tin),
                ("tiles", 0.02f, Tiles), ("concrete", 0.006f, Concrete), ("carpet", 0.003f, Carpet), ("panel", 0.003f, Panel),
                ("iron", 0.003f, Iron),
            ("paper", 0.001f, Paper), ("rubble", 0.014f, Rubble),
            ("sacking", 0.005f, BunkerFinishes.Sacking),
        })
            yield return new Recipe("Lorvex/Surfaces/" + name, work => work.SaveSurface(Size, paint, depth), 0.8f);
    }

    /// <summary>Shades for a colour that is multiplied on: 1 leaves it as it is.</summary>
    static Vector3 Shade(float light) => new(0.735f * light);

    /// <summary>Eight to a course, 26 courses, each half a brick further.</summary>
    static (Vector3, float) Bricks(float u, float v, Vector3 light, Vector3 dark, Vector3 mortar)
    {
        var course = (int)(v * 26);
        var (x, y) = (u * 8 + course % 2 * 0.5f, v * 26 - course);
        var number = ((int)MathF.Floor(x) % 8 + 8) % 8;
        var inX = x - MathF.Floor(x);
        var inY = y;
        var ragged = Noise.Hills(u * 64, v * 64, 64, 3) * 0.025f;
        var joint = MathF.Min(MathF.Min(inX, 1 - inX) * 0.25f, MathF.Min(inY, 1 - inY) * 0.077f) + ragged * 0.1f;
        var brick = Paints.Smooth(0.004f, 0.009f, joint);
        var chance = Noise.At(number, course, 5);
        var grain = Noise.Rough(u * 60, v * 60, 3, 60, 8);
        var color = Paints.Mix(light, dark, chance * 0.9f + grain * 0.5f) * (0.92f + 0.2f * Noise.At(number, course, 9));
        return (Paints.Mix(mortar * (0.85f + grain * 0.4f), color, brick) * 0.735f,
            0.25f + brick * (0.45f + chance * 0.12f) + grain * 0.12f);
    }

    static (Vector3, float) Plaster(float u, float v)
    {
        var cloud = Noise.Rough(u * 4, v * 4, 4, 4, 3);
        var grain = Noise.Rough(u * 80, v * 80, 3, 80, 5);
        var trowel = Noise.Hills(u * 14, v * 7, 7, 9);
        return (Shade(1 + cloud * 0.3f + grain * 0.14f), 0.5f + cloud * 0.5f + trowel * 0.12f + grain * 0.22f);
    }

    /// <summary>Clay and straw under old whitewash.</summary>
    static (Vector3, float) Daub(float u, float v)
    {
        var cloud = Noise.Rough(u * 7, v * 7, 4, 7, 13);
        var straw = Paints.Smooth(0.3f, 0.5f,
            Noise.Hills(u * 24 + Noise.Hills(u * 9, v * 9, 9, 2), v * 96, 0, 4));
        return (Paints.Mix(Paints.Mix(Paints.Hex(0x7E6548), Paints.Hex(0xA08560), 0.5f + cloud), Paints.Hex(0xB9A06C),
            straw * 0.5f) * 0.735f, 0.45f + cloud * 0.6f + straw * 0.2f);
    }

    /// <summary>What grows along v has no end there: near the upper edge the lower one shows through.</summary>
    static (Vector3 Shade, float Height) Endless(float u, float v, Func<float, float, (Vector3 Shade, float Height)> paint)
    {
        var here = paint(u, v);
        var share = Paints.Smooth(0.88f, 1, v);
        if (share <= 0) return here;
        var there = paint(u, v - 1);
        return (Paints.Mix(here.Shade, there.Shade, share), float.Lerp(here.Height, there.Height, share));
    }

    /// <summary>Boards that run up, 14 in two metres, with knots.</summary>
    public static (Vector3 Shade, float Height) Planks(float u, float v) => Endless(u, v, Boards);

    static (Vector3 Shade, float Height) Boards(float u, float v)
    {
        var board = (int)(u * 14);
        var x = u * 14 - board;
        var gap = Paints.Smooth(0.02f, 0.07f, MathF.Min(x, 1 - x));
        var knot = Noise.Cells(u * 14, v * 3, 0, 6);
        var ring = MathF.Sin((x * 3 + Noise.Hills(x * 2 + board * 5, v * 6, 0, board) * 1.4f + MathF.Max(0, 0.25f - knot.Nearest) * 9) * 7);
        var grain = Noise.Hills(u * 220, v * 9, 0, 7);
        var light = 0.86f + Noise.At(board, 3) * 0.24f + ring * 0.055f + grain * 0.16f - Paints.Smooth(0.1f, 0.03f, knot.Nearest) * 0.35f;
        return (Shade(light * (0.3f + 0.7f * gap)),
            (0.5f + ring * 0.05f + grain * 0.2f + Noise.At(board, 8) * 0.12f) * (0.25f + 0.75f * gap));
    }

    /// <summary>Corrugated sheets of grey fibre, a wave every 13 cm, with moss in the valleys.</summary>
    static (Vector3, float) Slate(float u, float v)
    {
        var wave = 0.5f + 0.5f * MathF.Cos(u * 15 * MathF.Tau);
        var grain = Noise.Rough(u * 50, v * 50, 3, 50, 4);
        var moss = Paints.Smooth(0.02f, 0.3f, Noise.Rough(u * 6, v * 6, 4, 6, 9) + (1 - wave) * 0.12f);
        return (Paints.Mix(Shade(0.82f + wave * 0.2f + grain * 0.2f), new Vector3(0.48f, 0.5f, 0.33f), moss * 0.75f),
            wave * 0.85f + grain * 0.06f + moss * 0.06f);
    }

    /// <summary>Sheets with standing seams every half metre, dented.</summary>
    static (Vector3, float) Tin(float u, float v)
    {
        var x = u * 4 - MathF.Floor(u * 4);
        var seam = Paints.Smooth(0.03f, 0.012f, MathF.Min(x, 1 - x));
        var dent = Noise.Rough(u * 5, v * 5, 2, 5, 3);
        var rust = Noise.Rough(u * 9, v * 9, 5, 9, 7);
        return (Shade(0.96f + dent * 0.12f + rust * 0.25f - Paints.Smooth(0.07f, 0.02f, MathF.Min(x, 1 - x)) * 0.18f),
            0.35f + dent * 0.22f + seam * 0.5f + rust * 0.24f);
    }

    /// <summary>Clay tiles in rows, each course on the one below.</summary>
    static (Vector3, float) Tiles(float u, float v)
    {
        var row = (int)(v * 6);
        var y = v * 6 - row;
        var x = u * 10 + row % 2 * 0.5f;
        var number = ((int)MathF.Floor(x) % 10 + 10) % 10;
        var inX = x - MathF.Floor(x);
        var round = MathF.Sin(inX * MathF.PI);
        var grain = Noise.Rough(u * 60, v * 60, 3, 60, 2);
        var chance = Noise.At(number, row, 4);
        var moss = Paints.Smooth(0.12f, 0.4f, Noise.Rough(u * 5, v * 5, 4, 5, 9) + (1 - y) * 0.08f);
        var color = Paints.Mix(Paints.Hex(0x825A49), Paints.Hex(0x634236), chance + grain * 0.5f)
            * (0.55f + 0.45f * Paints.Smooth(0, 0.16f, y)) * (0.72f + 0.3f * round);
        return (Paints.Mix(color, Paints.Hex(0x66664A), moss * 0.6f) * 0.735f, round * 0.4f + (1 - y) * 0.45f + grain * 0.05f);
    }

    /// <summary>Bubbles stayed in it here and there, none like the next.</summary>
    static (Vector3, float) Concrete(float u, float v)
    {
        var cloud = Noise.Rough(u * 5, v * 5, 5, 5, 5);
        var grain = Noise.Rough(u * 90, v * 90, 2, 90, 6);
        var bubble = Noise.Cells(u * 60, v * 60, 60, 7);
        var pore = Paints.Smooth(0.2f * bubble.Chance, 0.05f, bubble.Nearest) * Paints.Smooth(0.6f, 0.8f, bubble.Chance);
        return (Shade(1 + cloud * 0.35f + grain * 0.14f - pore * 0.25f), 0.5f + cloud * 0.3f + grain * 0.12f - pore * 0.3f);
    }

    /// <summary>Fine cement, from which rain has washed gravel here and there: stones of all sizes, none like the next.</summary>
    static (Vector3, float) Panel(float u, float v)
    {
        var cloud = Noise.Rough(u * 4, v * 4, 5, 4, 15);
        var sand = Noise.Rough(u * 64, v * 64, 3, 64, 11);
        var washed = Paints.Smooth(-0.12f, 0.3f, Noise.Rough(u * 5, v * 5, 4, 5, 19));
        var light = 0.9f + cloud * 0.3f + sand * 0.16f;
        var height = 0.45f + cloud * 0.3f + sand * 0.16f;
        foreach (var (size, seed) in new[] { (150, 3), (84, 8) })
        {
            var stone = Noise.Cells(u * size, v * size, size, seed);
            var pebble = Paints.Smooth(0.16f + 0.26f * stone.Chance, 0.05f, stone.Nearest)
                * Paints.Smooth(0.55f, 0.75f, stone.Chance + 0.45f * washed - 0.2f);
            light += pebble * (stone.Chance * 5 % 1 - 0.45f) * 0.3f;
            height += pebble * 0.14f;
        }
        return (Shade(light), height);
    }

    /// <summary>Sheet iron under thick paint, with blisters of rust.</summary>
    public static (Vector3 Shade, float Height) Iron(float u, float v)
    {
        var dent = Noise.Rough(u * 6, v * 6, 3, 6, 21);
        var rust = Noise.Rough(u * 22, v * 22, 5, 22, 7);
        var grain = Noise.Rough(u * 90, v * 90, 2, 90, 2);
        return (Shade(0.95f + dent * 0.15f + grain * 0.06f), 0.42f + dent * 0.25f + rust * 0.55f);
    }

    /// <summary>Wallpaper: stripes with small flowers between them.</summary>
    static (Vector3, float) Paper(float u, float v)
    {
        var (x, y) = (u * 14 - MathF.Floor(u * 14) - 0.5f, v * 14 + MathF.Floor(u * 14) % 2 * 0.5f);
        y -= MathF.Floor(y) + 0.5f;
        var away = MathF.Sqrt(x * x + y * y);
        var angle = MathF.Atan2(y, x);
        var stripe = Paints.Smooth(0.47f, 0.5f, MathF.Abs(x));
        var flower = Paints.Smooth(0.03f, -0.02f, away - 0.13f - 0.06f * MathF.Cos(angle * 5));
        var stain = Noise.Rough(u * 5, v * 5, 5, 5, 31);
        return (Shade(1 + stain * 0.3f - stripe * 0.16f - flower * 0.2f), 0.5f + stain * 0.5f);
    }

    /// <summary>
    /// A square piece with corners knocked off, in each cell that has one: how far inside it a place lies (in cells), what it is of, and
    /// how its
    /// face leans there.
    /// </summary>
    static (float Inside, float Kind, float Tilt) Broken(float x, float y, int period, int seed, float share)
    {
        var best = (Inside: -1f, Kind: 0f, Tilt: 0f);
        var cx = (int)MathF.Floor(x);
        var cy = (int)MathF.Floor(y);
        for (var j = -1; j <= 1; j++)
            for (var i = -1; i <= 1; i++)
            {
                var hx = Noise.Wrap(cx + i, period);
                var hy = Noise.Wrap(cy + j, period);
                if (Noise.At(hx, hy, seed + 13) > share) continue;
                var px = x - cx - i - 0.3f - 0.4f * Noise.At(hx, hy, seed);
                var py = y - cy - j - 0.3f - 0.4f * Noise.At(hx, hy, seed + 71);
                var (sin, cos) = MathF.SinCos(Noise.At(hx, hy, seed + 5) * MathF.PI);
                var along = px * cos + py * sin;
                var across = py * cos - px * sin;
                var kind = Noise.At(hx, hy, seed + 29);
                var long_ = 0.34f + 0.16f * Noise.At(hx, hy, seed + 7);
                var wide = 0.16f + 0.16f * Noise.At(hx, hy, seed + 9);
                // one corner is gone
                var inside = MathF.Min(MathF.Min(long_ - MathF.Abs(along), wide - MathF.Abs(across)),
                    (long_ + wide * (0.25f + 0.7f * kind) - along - across) * 0.7f);
                if (inside > best.Inside) best = (inside, kind, (along * (kind - 0.5f) + across * (0.5f - Noise.At(hx, hy, seed + 3)))
                    * 1.2f);
            }
        return best;
    }

    /// <summary>Lumps of concrete and bricks, half buried in crumbs and their own dust.</summary>
    static (Vector3, float) Rubble(float u, float v)
    {
        var warp = Noise.Rough(u * 12, v * 12, 2, 12, 6) * 0.5f;
        var dust = Noise.Rough(u * 40, v * 40, 3, 40, 2);
        var wide = Noise.Rough(u * 5, v * 5, 3, 5, 4);
        var crumb = Noise.Cells(u * 72, v * 72, 72, 31);
        var crumbs = Paints.Smooth(0.5f, 0.2f, crumb.Nearest);
        var color = Paints.Hex(0x69635A) * (0.92f + dust * 0.5f + wide * 0.3f + crumbs * (crumb.Chance - 0.35f) * 0.5f);
        var height = 0.2f + dust * 0.12f + wide * 0.3f + crumbs * 0.12f;
        // small ones first, larger ones lie on them
        foreach (var (size, seed, share) in new[] { (46, 8, 0.75f), (27, 5, 0.62f), (15, 3, 0.4f) })
        {
            var (inside, kind, tilt) = Broken(u * size + warp * 0.12f, v * size - warp * 0.12f, size, seed, share);
            // no edge is sharper than the picture's dots
            var edge = 1.6f * size / Size;
            var lump = Paints.Smooth(-0.3f * edge, edge, inside + dust * 0.09f - 0.03f);
            if (lump <= 0) continue;
            // some of it is brick, the rest concrete and mortar; dust lies on all of it, and broken faces are paler than old ones
            var look = kind > 0.66f && size > 20 ? Paints.Mix(Paints.Hex(0x5F4238), Paints.Hex(0x7C5546), kind * 2 % 1)
                : Paints.Mix(Paints.Hex(0x605C56), Paints.Hex(0x8F897F), kind * 1.5f);
            var dusty = Paints.Smooth(-0.15f, 0.4f, dust + wide * 0.6f) * 0.7f;
            color = Paints.Mix(color * (1 - 0.25f * Paints.Smooth(0, 0.5f, lump) * Paints.Smooth(1, 0.5f, lump)),
                Paints.Mix(look * (0.82f + dust * 0.5f + tilt * 0.5f), Paints.Hex(0x756E64), dusty), lump);
            height = MathF.Max(height, lump * (0.36f + 0.2f * kind + tilt * 0.6f + 2.2f / size + 0.1f * dust));
        }
        return (color * 0.735f, height);
    }

    /// <summary>Woven diamonds, dark red, with a border around each.</summary>
    static (Vector3, float) Carpet(float u, float v)
    {
        // knots are square
        var (x, y) = (MathF.Floor(u * 192) / 192 * 4 % 1 - 0.5f, MathF.Floor(v * 192) / 192 * 4 % 1 - 0.5f);
        var diamond = MathF.Abs(x) + MathF.Abs(y);
        var edge = MathF.Max(MathF.Abs(x), MathF.Abs(y));
        var color = edge > 0.46f ? 0x2B2320u : edge > 0.42f ? 0x857458u : diamond < 0.07f ? 0x95835Fu : diamond < 0.17f ? 0x2F3A3Cu
            : diamond < 0.21f ? 0x857458u : diamond < 0.36f ? 0x5C302Au : diamond < 0.39f ? 0x2B2320u : 0x4B2924u;
        return (Paints.Hex(color) * (0.95f + 0.12f * Noise.Rough(u * 40, v * 40, 3, 40, 4)),
            0.5f + 0.3f * Noise.Hills(u * 128, v * 128, 128, 6));
    }
}
