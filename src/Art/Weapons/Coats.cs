/*
 * Gives weapon parts their look, from a table of named finishes down to the textures these are
 * drawn with. MaterialOf turns a name into a material: it looks the finish up, copies its numbers
 * into shader properties and loads the two textures of its surface. Those textures come from the
 * recipes in Surfaces, which run one painter (Steel, Polymer, Bakelite or Wood) per texel and save
 * a colour map and a normal map. The surface names in the table, in the recipes and in the load
 * paths have to agree. Instead works on the table alone and gives a tint that turns one finish
 * into another.
 */
namespace Lorvex.Art;

/// <summary>
/// How a part of a weapon is finished: which repeating surface, what colour, and what shows where the finish is rubbed off.
/// </summary>
public sealed record Coat(string Surface, uint Color, float Gloss, float Metal = 0, uint Bare = 0x9C9891, float BareMetal = 1,
    float BareGloss = 0.62f, float Wear = 1, float Dirt = 0.5f);

/// <summary>The finishes by name, and the few surfaces they share.</summary>
public static class Coats
{
    /// <summary>Metres that one repeat covers: 512 texels on a quarter of a metre.</summary>
    public const float Repeat = 0.25f;

    /// <summary>
    /// An entry that leaves out BareMetal gets 1 from the record, so bare metal shows where it is
    /// rubbed; plastics and woods therefore have to set 0 and a Bare colour of their own. The first
    /// argument must be a surface that Surfaces paints.
    /// </summary>
    static readonly Dictionary<string, Coat> all = new()
    {
        // steel: browned, phosphated, stove-enamelled, white where it runs
        ["blued"] = new("steel", 0x37393D, 0.44f, 0.55f, Wear: 0.75f),
        ["phosphate"] = new("steel", 0x3C3E40, 0.36f, 0.35f, Wear: 0.7f),
        ["enamel"] = new("steel", 0x343639, 0.42f, 0.15f, Wear: 0.7f),
        ["bright"] = new("steel", 0x6C6E72, 0.56f, 0.9f, Wear: 0.4f, Dirt: 0.4f),
        ["parts"] = new("steel", 0x4A4A4B, 0.5f, 0.8f, Wear: 0.8f),
        ["brass"] = new("steel", 0xB08A4A, 0.62f, 0.9f, Bare: 0xC9A765, Wear: 0.5f, Dirt: 0.3f),
        ["copper"] = new("steel", 0xA8663F, 0.6f, 0.9f, Bare: 0xC07F55, Wear: 0.5f, Dirt: 0.3f),
        ["digging steel"] = new("steel", 0x3C4034, 0.34f, 0.1f, Wear: 1.25f, Dirt: 0.95f),
        // light alloy
        ["anodised"] = new("steel", 0x3A3E44, 0.42f, 0.25f, Bare: 0x8C8D8E, Wear: 0.56f, Dirt: 0.35f),
        ["grey"] = new("steel", 0x474A4D, 0.42f, 0.25f, Bare: 0xA9AAAB, Wear: 0.8f),
        ["tan"] = new("steel", 0x6A6051, 0.34f, 0.05f, Bare: 0x8F8C86, Wear: 0.9f),
        ["green"] = new("steel", 0x43473A, 0.34f, 0.02f, Bare: 0x7D7A72, Wear: 0.9f),
        // polymer
        ["polymer"] = new("polymer", 0x2E2F30, 0.36f, Bare: 0x454544, BareMetal: 0, BareGloss: 0.5f, Wear: 0.7f, Dirt: 0.42f),
        ["plum"] = new("polymer", 0x3A2428, 0.5f, Bare: 0x5C4044, BareMetal: 0, BareGloss: 0.55f, Wear: 0.7f),
        ["brown"] = new("polymer", 0x5A3D28, 0.44f, Bare: 0x7A5B42, BareMetal: 0, BareGloss: 0.55f, Wear: 0.7f),
        ["olive"] = new("polymer", 0x43453A, 0.32f, Bare: 0x686A55, BareMetal: 0, BareGloss: 0.4f, Wear: 0.7f),
        ["earth"] = new("polymer", 0x675D4D, 0.32f, Bare: 0xA08E6C, BareMetal: 0, BareGloss: 0.4f, Wear: 0.7f),
        ["bakelite"] = new("bakelite", 0x593325, 0.58f, Bare: 0x8E6040, BareMetal: 0, BareGloss: 0.4f, Wear: 0.8f, Dirt: 0.45f),
        ["rubber"] = new("polymer", 0x1E1E1E, 0.16f, Bare: 0x3A3835, BareMetal: 0, BareGloss: 0.2f, Wear: 0.6f, Dirt: 0.8f),
        ["webbing"] = new("polymer", 0x55553D, 0.1f, Bare: 0x77755B, BareMetal: 0, BareGloss: 0.1f, Wear: 0.8f, Dirt: 0.8f),
        // wood: the lacquer goes first, then it greys
        ["wood"] = new("wood", 0x4B3425, 0.48f, Bare: 0x846748, BareMetal: 0, BareGloss: 0.22f, Wear: 0.95f),
        ["pale wood"] = new("wood", 0x856545, 0.44f, Bare: 0xA98D68, BareMetal: 0, BareGloss: 0.2f, Wear: 0.95f),
        ["walnut"] = new("wood", 0x5A3820, 0.36f, Bare: 0x7C6147, BareMetal: 0, BareGloss: 0.2f, Wear: 0.95f),
        ["shell red"] = new("polymer", 0x8E2A20, 0.45f, Bare: 0x9C4A3E, BareMetal: 0, Wear: 0.4f, Dirt: 0.3f),
        ["smoked"] = new("polymer", 0x4A3F33, 0.72f, Bare: 0x5C5145, BareMetal: 0, Wear: 0.5f, Dirt: 0.3f),
        ["pale grey"] = new("polymer", 0x85888A, 0.4f, Bare: 0xA4A6A7, BareMetal: 0, Wear: 0.5f, Dirt: 0.25f),
        ["white"] = new("polymer", 0xC9C7BE, 0.3f, Bare: 0xC9C7BE, BareMetal: 0, Wear: 0.1f, Dirt: 0.2f),
        // paint on what flies
        ["shell green"] = new("steel", 0x434A30, 0.34f, 0.02f, Bare: 0x7C7A70, Wear: 0.75f),
    };

    /// <summary>Lenses have none: they look black.</summary>
    public static Coat Of(string name) => all.GetValueOrDefault(name) ?? all["rubber"];

    /// <summary>What one finish must be multiplied with to look like another.</summary>
    public static Vector4 Instead(string name, string other)
    {
        // Both names go through Of, so an unknown one counts as rubber here. The ratio is taken in
        // linear light: from wood (Metal 0) to bright (Metal 0.9) the colour ratio is scaled by 1
        // - 0.9 * 0.6 = 0.46.
        var (from, to) = (Light(Of(name)), Light(Of(other)));
        // Light scales alpha along with the colour, so W is put back to 1 to keep the tint from
        // changing opacity.
        return (to / from) with { W = 1 };

        // metal gives back less of its colour
        static Vector4 Light(Coat coat) => Color.Hex(coat.Color).ToLinear() * (1 - coat.Metal * 0.6f);
    }

    /// <summary>
    /// Unlike Of, this has no fallback: apart from the two lens names, a name missing from the
    /// table throws at the lookup. Lenses return early and ignore the wear map.
    /// </summary>
    public static Material MaterialOf(string name, Work work, Texture? wear)
    {
        if (name == "glass") return Glass(new Color(0.03f, 0.035f, 0.05f));
        // to aim through
        if (name == "clear") return Glass(new Color(0.2f, 0.26f, 0.3f, 0.16f));
        var finish = all[name];
        var material = new Material("Worn") { Name = name, Color = Color.Hex(finish.Color) };
        material.Set("_Metallic", finish.Metal);
        material.Set("_Glossiness", finish.Gloss);
        material.Set("_Bare", Color.Hex(finish.Bare));
        material.Set("_BareMetallic", finish.BareMetal);
        material.Set("_BareGlossiness", finish.BareGloss);
        material.Set("_Wear", finish.Wear);
        material.Set("_Dirtiness", finish.Dirt);
        material.Set("_MainTex", work.Texture("Lorvex/Surfaces/" + finish.Surface));
        material.Set("_BumpMap", work.Texture($"Lorvex/Surfaces/{finish.Surface}_normal"));
        // Without a wear map the property is left unset, and the shader's own default applies.
        if (wear != null) material.Set("_WearMap", wear);
        return material;
    }

    static Material Glass(Color color)
    {
        // Alpha alone decides both name and blending: 0.16 gives a faded "clear", while full alpha
        // gives an opaque "glass".
        var material = new Material("Standard") { Name = color.A < 1 ? "clear" : "glass", Color = color,
            Blend = color.A < 1 ? Blend.Fade : Blend.Opaque };
        material.Set("_Glossiness", 0.96f);
        material.Set("_Metallic", 0.3f);
        return material;
    }

    // ---- the surfaces: red, green and blue lighten or darken the colour around 0.73; alpha is the grain that wears last ----

    const int Size = 512;

    [Recipes]
    static IEnumerable<Recipe> Surfaces()
    {
        foreach (var (name, depth, paint) in new (string, float, Func<float, float, (Vector3 Shade, float Height, float Gloss)>)[]
        {
            ("steel", 0.0011f, Steel), ("polymer", 0.0018f, Polymer), ("bakelite", 0.0006f, Bakelite), ("wood", 0.0012f, Wood),
        })
        {
            // Each pass of the loop has its own name, depth and paint, so a recipe that runs later
            // still uses the right painter.
            yield return new Recipe("Lorvex/Surfaces/" + name, work =>
            {
                var gloss = new Painting(Size);
                // Painting the surface also fills gloss as a side effect, so this must finish
                // before gloss is read for the normal map.
                var surface = Painting.Paint(Size, (u, v) =>
                {
                    var (shade, height, shine) = paint(u, v);
                    // Needs u and v from 0 up to but not including 1; at 1 the index would be 512,
                    // one past the last texel.
                    gloss[(int)(u * Size), (int)(v * Size)].W = shine;
                    // A neutral shade of 1 is stored as 0.73, which leaves room to brighten up to
                    // about 1.37 before a channel passes 1. The height travels in alpha.
                    return new Vector4(shade * 0.73f, height);
                });
                work.Save(surface);
                // The height is copied into all four channels before the normals are derived, so
                // that colour has no part in the relief.
                var bumps = surface.Change(static (pixel, _, _) => new Vector4(pixel.W)).Normals(depth);
                // Gloss rides in the alpha of the normal map. The suffix must match the one
                // MaterialOf loads as _BumpMap.
                work.Save(bumps.Change((pixel, x, y) => pixel with { W = gloss[x, y].W }), work.Path + "_normal");
            }, 0.8f);
        }
    }

    /// <summary>Fine tooth from blasting, cloudy oil, a few scratches along the bore.</summary>
    static (Vector3, float, float) Steel(float u, float v)
    {
        // The period handed to the noise equals its frequency, so the pattern meets itself at the
        // edges of the repeat. At 256 cells on 512 texels the finer layer has two texels per cell,
        // so a higher frequency would hardly survive.
        var tooth = Noise.Hills(u * 128, v * 128, 128) * 0.5f + Noise.Hills(u * 256, v * 256, 256, 3) * 0.4f;
        var cloud = Noise.Rough(u * 8, v * 8, 4, 8, 5);
        var scratch = Scratches(u, v);
        return (new Vector3(1 + cloud * 0.22f + tooth * 0.1f + scratch * 0.2f), 0.5f + tooth * 0.42f + cloud * 0.34f + scratch * 0.2f,
            0.5f + cloud * 0.45f - tooth * 0.1f);
    }

    /// <summary>
    /// Gives 0 for no scratch up to 1. Three layers are added, each with its own seed, shift and
    /// slant.
    /// </summary>
    static float Scratches(float u, float v)
    {
        var sum = 0f;
        for (var i = 0; i < 3; i++)
        {
            // long thin cells: the thin ones that stand out are scratches
            var lean = (i - 1) * 2;
            // Cells are 8 along u and 90 across v, about 31 by 2.8 mm on a 250 mm repeat. The
            // slant moves the outer layers by 16 of the 90 rows from one end to the other; the
            // middle one runs straight.
            var line = Noise.Hills(u * 8 + i * 0.37f, (v * 90 + u * lean * 8) % 90, 0, i + 11);
            sum += Paints.Smooth(0.52f, 0.62f, line);
        }
        // This noise is given no period and would break at the seams, so scratches fade out over
        // the outer 6% on all four sides: at u = 0.03 they have half their strength.
        return MathF.Min(sum, 1) * Paints.Smooth(0.0f, 0.06f, MathF.Min(MathF.Min(v, 1 - v), MathF.Min(u, 1 - u)));
    }

    /// <summary>Spark-eroded moulds leave an even pebble.</summary>
    static (Vector3, float, float) Polymer(float u, float v)
    {
        // Height falls with the distance to the nearest cell point, so each cell rises in its
        // middle: 0.62 at the point, 0.48 at a distance of 0.4, before the cloud is added. At 0.4
        // the pebble's share in shade and gloss is zero.
        var pebble = Noise.Cells(u * 150, v * 150, 150).Nearest;
        var cloud = Noise.Rough(u * 6, v * 6, 4, 6, 9);
        return (new Vector3(1 + cloud * 0.16f - (pebble - 0.4f) * 0.12f), 0.62f - pebble * 0.35f + cloud * 0.35f,
            0.5f + cloud * 0.4f + (pebble - 0.4f) * 0.3f);
    }

    /// <summary>Pressed from chips of glass cloth: darker and lighter flakes swim in it.</summary>
    static (Vector3, float, float) Bakelite(float u, float v)
    {
        // Noise shifts the lookup so that flakes get ragged outlines. The cells have no period,
        // which is why their brightness is multiplied by edge below.
        var flake = Noise.Cells(u * 46 + Noise.Hills(u * 12, v * 12, 12) * 2, v * 30 + Noise.Hills(u * 12, v * 12, 12, 4) * 2, 0, 2);
        var edge = Paints.Smooth(0.0f, 0.05f, MathF.Min(MathF.Min(v, 1 - v), MathF.Min(u, 1 - u)));
        var cloud = Noise.Rough(u * 7, v * 7, 3, 7, 21);
        var light = (flake.Chance - 0.5f) * 0.2f * edge + cloud * 0.34f + Noise.Hills(u * 90, v * 90, 90) * 0.14f;
        // Green and blue swing further than red, so dark spots turn redder: light = -0.1 gives
        // 0.9, 0.875 and 0.87.
        return (new Vector3(1 + light, 1 + light * 1.25f, 1 + light * 1.3f), 0.5f + cloud * 0.5f + light * 0.1f, 0.5f + cloud * 0.35f);
    }

    /// <summary>Grain runs along u: rings cut lengthwise, with dark pores.</summary>
    static (Vector3, float, float) Wood(float u, float v)
    {
        // ends meet: what changes along the grain fades out there
        var inner = MathF.Min(1, 12 * MathF.Min(u, 1 - u));
        var wander = (Noise.Hills(u * 3, v * 4, 0, 2) * 0.12f + Noise.Hills(u * 2, v * 9, 0, 7) * 0.05f) * inner;
        // Both sets of rings bend together because 9/23 and 24/61 are nearly the same ratio;
        // change one factor alone and they drift apart. The rings need no fade of their own, since
        // wander is already zero at both ends.
        var ring = MathF.Sin((v * 23 + wander * 9) * MathF.Tau) * 0.6f + MathF.Sin((v * 61 + wander * 24) * MathF.Tau) * 0.4f;
        var fibre = (Noise.Hills(u * 5, v * 250, 0, 3) * 0.6f + Noise.Hills(u * 2, v * 90, 0, 13) * 0.7f) * inner;
        var pore = Paints.Smooth(0.3f, 0.5f, Noise.Hills(u * 22, v * 230, 0, 5)) * inner;
        // Pores darken here and also lower height and gloss below, so they read as pits. The last
        // noise has a period and needs no fade.
        var light = ring * 0.075f + fibre * 0.17f - pore * 0.14f + Noise.Hills(u * 2, v * 2, 2, 31) * 0.12f;
        return (new Vector3(1 + light, 1 + light * 1.15f, 1 + light * 1.25f), 0.5f + ring * 0.06f + fibre * 0.2f - pore * 0.25f,
            0.5f + fibre * 0.1f - pore * 0.2f);
    }
}
