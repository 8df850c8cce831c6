/*
 * Holds one table of finishes and turns a name from it into what the model, the light and the game
 * need. Brightness, GlowOf and MaterialOf each look up a row by name; Bunker.Add cuts that name
 * out of a part's key and asks MaterialOf once for each finish in a room. The recipes write the
 * table as text and paint the pictures, point by point, with functions that return a shade and a
 * height. The painters here give only greys, as the hue comes from the row's colour, so several
 * finishes can share a picture: "limewash" also serves oil paint, line and sand.
 */
namespace Lorvex.Art;

/// <summary>
/// What the bunker is made of. The table that the game reads says how each material looks, so that it can be changed without building the
/// model anew; pictures repeat every two metres.
/// </summary>
static class BunkerFinishes
{
    const string Folder = "Lorvex/Bunker/Tex/";

    /// <param name="Picture">None: plain.</param>
    /// <param name="Bare">What shows where hands and boots took the finish off.</param>
    /// <param name="Wear">How easily it comes off.</param>
    /// <param name="Glow">Shines by itself, as bright as this.</param>
    sealed record Finish(string Picture, uint Color, float Gloss, float Metal = 0, uint Bare = 0x8A8478, float Wear = 0.8f,
        float Dirt = 0.6f, float Glow = 0);

    /// <summary>
    /// The keys are the words by which rooms name a finish, and a word without a row throws in each
    /// lookup. No key may hold a "|": Bunker.Add splits part names at it, and the written table
    /// parts its fields with it. A row that leaves out Wear gets 0.8, which is why cloth says Wear:
    /// 0 outright.
    /// </summary>
    static readonly Dictionary<string, Finish> all = new()
    {
        ["concrete"] = new("concrete", 0x8F8B82, 0.18f, Wear: 0.5f), ["limewash"] = new("limewash", 0xCFC8B4, 0.12f, Bare: 0x8C867A),
        ["oil paint"] = new("limewash", 0x66755F, 0.42f, Bare: 0xA8A292, Wear: 0.75f), ["line"] = new("limewash", 0x4A3A2C, 0.3f),
        ["screed"] = new("screed", 0x77726A, 0.26f, Bare: 0x8E897F, Wear: 0.9f, Dirt: 0.75f),
        ["duckboards"] = new("planks", 0x7A6145, 0.2f, Bare: 0xA08C6E, Wear: 1, Dirt: 0.8f),
        ["planks"] = new("planks", 0x9C805C, 0.16f, Bare: 0xAE9468, Wear: 0.7f),
            ["timber"] = new("timber", 0x80664A, 0.18f, Bare: 0xA38B66),
        ["pale wood"] = new("planks", 0xB89A70, 0.2f, Bare: 0xC9B189), ["table wood"] = new("wood_table", 0x8C6540, 0.4f, Bare: 0xB0906A),
        ["green steel"] = new("steel", 0x4C5740, 0.38f, Bare: 0x8C8C88, Wear: 0.85f),
            ["grey steel"] = new("steel", 0x7C8078, 0.4f, Bare: 0x8C8C88),
            ["black iron"] = new("steel", 0x2B2927, 0.34f, 0.3f, 0x5A5450), ["zinc"] = new("steel", 0x9DA09C, 0.52f, 0.7f),
        ["red steel"] = new("steel", 0x8E3328, 0.45f), ["green wood"] = new("timber", 0x586045, 0.24f, Bare: 0x9A8562, Wear: 0.9f),
            ["green enamel"] = new("steel", 0x2F4B3C, 0.7f, Bare: 0x2E2B29, Wear: 0.6f, Dirt: 0.3f),
        ["brass"] = new("steel", 0xB08D4A, 0.6f, 0.85f, 0xC8A866),
        ["enamel"] = new("steel", 0xD5D2C4, 0.72f, Bare: 0x3A3532, Wear: 0.7f, Dirt: 0.3f),
        ["blue enamel"] = new("steel", 0x3D5E7C, 0.72f, Bare: 0x2E2B29, Wear: 0.7f, Dirt: 0.3f),
            ["rubber"] = new("", 0x201F1E, 0.3f, Dirt: 0.5f),
        ["grey wool"] = new("cloth", 0x77756C, 0.05f, Wear: 0), ["green wool"] = new("cloth", 0x545A3F, 0.05f, Wear: 0),
        ["brown wool"] = new("cloth", 0x6E5540, 0.05f, Wear: 0), ["red wool"] = new("cloth", 0x7A3B32, 0.05f, Wear: 0),
        ["linen"] = new("cloth", 0xBFB8A4, 0.06f, Wear: 0), ["canvas"] = new("cloth", 0x69694C, 0.08f, Wear: 0),
        ["leather"] = new("", 0x3B2A1E, 0.42f, Bare: 0x6A5038), ["sacking"] = new("sacking", 0xA08E68, 0.05f, Wear: 0, Dirt: 0.75f),
        ["sand"] = new("limewash", 0x8E7A56, 0.04f, Wear: 0), ["prints"] = new("prints", 0xFFFFFF, 0.14f, Wear: 0, Dirt: 0.35f),
        ["back card"] = new("", 0x35507C, 0.3f, Wear: 0),
        ["ginger fur"] = new("cloth", 0xB07840, 0.1f, Wear: 0, Dirt: 0),
        ["glass"] = new("", 0x6E7E76, 0.9f, Wear: 0, Dirt: 0.1f), ["bread"] = new("cloth", 0x9A6A38, 0.2f, Wear: 0),
        ["bulb"] = new("", 0xFFD9A0, 0.6f, Glow: 3.2f), ["ember"] = new("", 0xFF7A2A, 0.1f, Glow: 2.2f),
            ["day"] = new("", 0xC4D4E6, 0.1f, Glow: 1.1f),
        ["green light"] = new("", 0x7CFF8A, 0.5f, Glow: 2),
    };

    /// <summary>How much of the light that falls on it comes back.</summary>
    public static float Brightness(string name)
    {
        // The mean is taken of linear values, as light adds up in those and not in the stored
        // ones: concrete, 0x8F8B82, looks more than half bright but gives back only about a
        // quarter.
        var c = Color.Hex(all[name].Color).ToLinear();
        return (c.X + c.Y + c.Z) / 3;
    }

    /// <summary>
    /// Zero for a finish that doesn't shine, and MaterialOf uses the same number to choose between
    /// its two kinds of material.
    /// </summary>
    public static float GlowOf(string name) => all[name].Glow;

    /// <param name="wear">The room's own; none for what is put into any room.</param>
    public static Material MaterialOf(string name, Texture? wear)
    {
        var finish = all[name];
        var color = Color.Hex(finish.Color);
        // What shines gets a plain material without wear or dirt, so the room's wear picture is
        // ignored here.
        if (finish.Glow > 0)
        {
            var shining = new Material("Standard") { Name = name, Color = color };
            // Only red, green and blue are multiplied by the glow; the 1 leaves alpha as it was. A
            // bulb at 3.2 so goes well above 1 in red.
            shining.Set("_EmissionColor", color.ToVector() * new Vector4(new Vector3(finish.Glow), 1));
            return shining;
        }
        var material = new Material("Worn") { Name = name, Color = color };
        // Without a picture of wear the property stays unset, as for the tools, which Bunker
        // builds with null.
        if (wear != null) material.Set("_WearMap", wear);
        material.Set("_Glossiness", finish.Gloss);
        material.Set("_Metallic", finish.Metal);
        material.Set("_Bare", Color.Hex(finish.Bare));
        // Steel rubbed bare turns to metal with one fixed gloss, whatever the paint on it was.
        // Under other finishes the bare spot stays without metal and is a fifth duller than the
        // finish: oil paint falls from 0.42 to about 0.34.
        material.Set("_BareMetallic", finish.Picture == "steel" ? 0.6f : 0);
        material.Set("_BareGlossiness", finish.Picture == "steel" ? 0.5f : finish.Gloss * 0.8f);
        material.Set("_Wear", finish.Wear);
        material.Set("_Dirt", Color.Hex(0x3E362B));
        material.Set("_Dirtiness", finish.Dirt);
        // These three pictures have boards or beams in them. A new wooden picture must be added
        // here too, or its finishes go without grain.
        if (finish.Picture is "planks" or "wood_table" or "timber") material.Set("_Grain", HouseFinishes.WoodGrain);
        return material;
    }

    [Recipes]
    static IEnumerable<Recipe> All()
    {
        // One line for each finish: name, picture, colour, metal, gloss. Metal comes before gloss,
        // the other way round than in the record: "brass|steel|0.69,0.553,0.29|0.85|0.6". The
        // invariant format keeps the decimal point on machines that write a comma, which would run
        // into the commas between the colour's parts.
        yield return new("Lorvex/Bunker/bunker_mats", work => work.Save(string.Join('\n', all.Select(row =>
        {
            var color = Color.Hex(row.Value.Color).ToVector();
            return FormattableString.Invariant(
                $"{row.Key}|{row.Value.Picture}|{color.X:0.###},{color.Y:0.###},{color.Z:0.###}|{row.Value.Metal}|{row.Value.Gloss}");
        })) + "\n"));
        // Each row is a picture's name, its side in pixels, the depth of its relief and its
        // painter. The loop's variables are new on each turn, so a recipe that runs later still
        // has its own.
        foreach (var (name, size, depth, paint) in new (string, int, float, Func<float, float, (Vector3 Shade, float Height)>)[]
        {
            ("concrete", 1024, 0.006f, Concrete), ("limewash", 1024, 0.004f, Limewash), ("screed", 1024, 0.003f, Screed),
            ("planks", 1024, 0.007f, HouseFinishes.Planks), ("wood_table", 512, 0.002f, TableWood),
            ("timber", 512, 0.006f, Sawn), ("steel", 512, 0.003f, HouseFinishes.Iron),
            ("cloth", 512, 0.004f, Wool), ("sacking", 512, 0.007f, Sacking),
        })
            yield return new(Folder + name, work => work.SaveSurface(size, paint, depth), size / 350f);
    }

    /// <summary>
    /// Equal in red, green and blue. A light of 1 gives 0.735, which leaves room above: white is
    /// reached only at about 1.36.
    /// </summary>
    static Vector3 Shade(float light) => new(0.735f * light);

    /// <summary>
    /// Poured between boards: their grain and the fins between them stand in it, lying, 12 in two metres, with pores and the holes of the
    /// ties.
    /// </summary>
    static (Vector3, float) Concrete(float u, float v)
    {
        // Twelve boards lie across v; y runs from 0 to 1 within one, and end is the place along u
        // where that board stops and the next begins. The joint is strongest at a board's long
        // edges and, thinner, at its end.
        var board = (int)(v * 12);
        var (y, end) = (v * 12 - board, Noise.At(board, 3));
        var joint = Paints.Smooth(0.035f, 0.012f, MathF.Min(y, 1 - y)) + Paints.Smooth(0.0025f, 0.0008f, MathF.Abs(u - end)) * 0.8f;
        var cloud = Noise.Rough(u * 4, v * 4, 5, 4, 5);
        var grain = Noise.Hills(u * 10, v * 240, 0, board);
        // what grows along u has no end there
        grain *= Paints.Smooth(0, 0.06f, MathF.Min(u, 1 - u));
        // In the calls of Rough and Cells the scale of u and v comes again as a whole number
        // further on. Change both together, so that the pattern still fits the picture when it
        // repeats.
        var fine = Noise.Rough(u * 120, v * 120, 2, 120, 6);
        var pore = Noise.Cells(u * 44, v * 44, 44, 7);
        // Only cells whose chance is under 0.16 get a hole, full within 0.08 of the cell's point
        // and gone at 0.16.
        var hole = pore.Chance < 0.16f ? Paints.Smooth(0.16f, 0.08f, pore.Nearest) : 0;
        var light = 0.98f + cloud * 0.16f + grain * 0.09f + fine * 0.1f + (Noise.At(board, 8) - 0.5f) * 0.13f - hole * 0.2f - joint * 0.16f;
        return (Shade(light), 0.45f + cloud * 0.14f + grain * 0.1f + fine * 0.06f + joint * 0.25f - hole * 0.4f);
    }

    /// <summary>Brushed on for years, coat over coat, over the same walls.</summary>
    static (Vector3, float) Limewash(float u, float v)
    {
        var cloud = Noise.Rough(u * 3, v * 3, 5, 3, 3);
        var brush = Noise.Hills(u * 40, v * 9, 0, 9);
        var grain = Noise.Rough(u * 90, v * 90, 2, 90, 5);
        // The strokes don't meet at opposite edges, so they fade to nothing at all four before
        // they are used.
        brush *= Paints.Smooth(0, 0.08f, MathF.Min(u, 1 - u)) * Paints.Smooth(0, 0.08f, MathF.Min(v, 1 - v));
        // The concrete's height shows through the paint. Its base of 0.45 is taken off again
        // below, so that only bumps and hollows change the shade and level ground leaves it alone.
        var under = Concrete(u, v).Item2;
        return (Shade(1 + cloud * 0.2f + brush * 0.045f + grain * 0.06f + (under - 0.45f) * 0.12f),
            0.35f + under * 0.35f + cloud * 0.3f + brush * 0.05f + grain * 0.08f);
    }

    /// <summary>A floor that was smoothed by hand and cracked later.</summary>
    static (Vector3, float) Screed(float u, float v)
    {
        var cloud = Noise.Rough(u * 4, v * 4, 5, 4, 15);
        var grain = Noise.Rough(u * 110, v * 110, 3, 110, 6);
        var warp = Noise.Rough(u * 6, v * 6, 3, 6, 4) * 0.5f;
        // Cracks run where two large cells meet, bent by the warp. The second factor lets them
        // through only where a slow noise is above 0, fully from 0.25 on, so they begin and end
        // instead of closing into a net.
        var crack = Paints.Smooth(0.02f, 0.004f, Noise.Cells(u * 2 + warp, v * 2 - warp, 2, 5).Gap)
            * Paints.Smooth(0, 0.25f, Noise.Rough(u * 3, v * 3, 2, 3, 8));
        var stone = Noise.Cells(u * 60, v * 60, 60, 9);
        // Pebbles change the shade but not the height, as the floor is worn level. By chance they
        // come out darker or lighter: 0.7 gives about -0.14, 1 gives about +0.22.
        var pebble = stone.Chance > 0.7f ? Paints.Smooth(0.3f, 0.2f, stone.Nearest) : 0;
        return (Shade(1 + cloud * 0.2f + grain * 0.12f + pebble * (stone.Chance - 0.82f) * 1.2f - crack * 0.2f),
            0.5f + cloud * 0.4f + grain * 0.1f - crack * 0.25f);
    }

    /// <summary>Wide planed boards with the rings of many mugs.</summary>
    static (Vector3, float) TableWood(float u, float v)
    {
        var board = (int)(u * 12);
        var x = u * 12 - board;
        // Here 0 is the joint and 1 the board, so it can be multiplied in: at a joint 0.35 of the
        // light and 0.3 of the height are left.
        var gap = Paints.Smooth(0.01f, 0.03f, MathF.Min(x, 1 - x));
        var shift = Noise.Hills(x * 1.5f + board * 7, v * 4, 0, board) * Paints.Smooth(0, 0.1f, MathF.Min(v, 1 - v));
        var ring = MathF.Sin((x * 2.4f + shift * 1.1f) * 11);
        var fine = Noise.Hills(u * 300, v * 12, 0, 7);
        var mug = Noise.Cells(u * 5, v * 5, 5, 12);
        // A stain is a ring and not a disc, since it is measured from a distance of 0.2 around the
        // cell's point; cells with a chance of 0.55 or less have none.
        var stain = mug.Chance > 0.55f ? Paints.Smooth(0.035f, 0.015f, MathF.Abs(mug.Nearest - 0.2f)) : 0;
        return (Shade((0.95f + Noise.At(board, 4) * 0.2f + ring * 0.07f + fine * 0.14f - stain * 0.22f) * (0.35f + 0.65f * gap)),
            (0.5f + ring * 0.06f + fine * 0.15f) * (0.3f + 0.7f * gap));
    }

    /// <summary>Beams: the saw went across them, and they cracked as they dried.</summary>
    static (Vector3, float) Sawn(float u, float v)
    {
        var end = Paints.Smooth(0, 0.1f, MathF.Min(v, 1 - v));
        var drift = Noise.Hills(u * 6, v * 3, 6, 3) * end;
        // Multiplying v by the fade brings it back to 0 at both ends (at v = 1 it is 2 * 0), so
        // the grain meets itself there without being thinned out.
        var grain = Noise.Hills(u * 26 + drift, v * 2 * end, 0, 7);
        var fine = Noise.Hills(u * 180, v * 14, 0, 4);
        var saw = Noise.Hills(u * 3, v * 130, 0, 9);
        // Cracks follow the lines where the noise passes through zero, which makes them long and
        // narrow; the second factor leaves them only in some stretches.
        var crack = Paints.Smooth(0.05f, 0.01f, MathF.Abs(Noise.Hills(u * 9 + drift * 0.5f, v * 1.3f, 0, 12)))
            * Paints.Smooth(0.05f, 0.3f, Noise.Hills(u * 4, v * 3, 4, 5));
        return (Shade(0.98f + grain * 0.28f + fine * 0.2f + saw * 0.06f - crack * 0.5f), 0.5f + grain * 0.15f + fine * 0.12f
            + saw * 0.1f - crack * 0.4f);
    }

    /// <summary>Twill, felted by use.</summary>
    static (Vector3, float) Wool(float u, float v)
    {
        // Both factors are whole numbers, so the slanting ribs go on unbroken across the picture's
        // edges.
        var twill = 0.5f + 0.5f * MathF.Sin((u * 160 + v * 160) * MathF.Tau);
        var felt = Noise.Rough(u * 70, v * 70, 3, 70, 4);
        var fold = Noise.Rough(u * 5, v * 5, 3, 5, 8);
        return (Shade(0.94f + twill * 0.1f + felt * 0.24f + fold * 0.2f), 0.4f + twill * 0.12f + felt * 0.24f + fold * 0.35f);
    }

    /// <summary>Coarse threads over and under each other.</summary>
    public static (Vector3 Shade, float Height) Sacking(float u, float v)
    {
        var (x, y) = (u * 180, v * 180);
        // Like a chessboard, the cells take turns at showing the thread that arches across x or
        // across y. The number of threads must stay even: cell 179 is odd and its neighbour over
        // the edge, 0, is even, so the weave goes on.
        var over = ((int)x + (int)y) % 2 == 0;
        var thread = over ? MathF.Sin((x - MathF.Floor(x)) * MathF.PI) : MathF.Sin((y - MathF.Floor(y)) * MathF.PI);
        var uneven = Noise.Rough(u * 30, v * 30, 3, 30, 3);
        var dust = Noise.Rough(u * 4, v * 4, 4, 4, 6);
        return (Shade(0.72f + thread * 0.3f + uneven * 0.2f + dust * 0.3f), 0.2f + thread * 0.3f + uneven * 0.2f + dust * 0.4f);
    }
}
