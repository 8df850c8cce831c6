namespace Lorvex.Art;

/// <summary>
/// What vehicles are painted and made of. Colours lie in the corners, so that all painted steel is drawn in one go; light and dirt are
/// looked
/// up in one small picture that all vehicles share.
/// </summary>
static class Paintwork
{
    /// <param name="Dirt">More or less than what lies around it.</param>
    /// <param name="Along">Its grain runs along the vehicle.</param>
    public sealed record Coat(string Surface, uint Color, float Dirt = 0, bool Along = false)
    {
        public Vector4 Light => Platform.Color.Hex(Color).ToLinear();
    }

    /// <param name="Repeat">Metres that the picture covers.</param>
    /// <param name="Snow">How much of it stays on what is driven and used: some on a roof.</param>
    sealed record Surface(string Picture, float Repeat, float Gloss, uint Bare, float Wear = 1, float Dirtiness = 0.9f, float BareMetal = 0,
        float Snow = 0);

    static readonly Dictionary<string, Surface> surfaces = new()
    {
        ["paint"] = new("paintwork", 2, 0.3f, 0x4E4238, Snow: 0.5f),
        ["metal"] = new("steel", 0.5f, 0.42f, 0x6E6A64, 0.6f, 0.7f, 0.7f),
        ["rubber"] = new("polymer", 0.4f, 0.16f, 0x2C2A28, 0.4f, 0.95f),
        ["interior cloth"] = new("polymer", 0.5f, 0.08f, 0x5C5648, 0.4f, 0.6f),
        ["lens"] = new("steel", 0.5f, 0.9f, 0xFFFFFF, 0, 0.5f),
    };

    static readonly Dictionary<string, Coat> coats = new()
    {
        ["green"] = new("paint", 0x4A4D39), ["dark green"] = new("paint", 0x3A3F2D), ["sand"] = new("paint", 0x857960),
        ["olive"] = new("paint", 0x55553E), ["white"] = new("paint", 0xB9B8B0), ["sign"] = new("paint", 0xB4B2A8, -0.12f), ["inside tan"] =
            new("paint", 0x85795F, -0.5f), ["grey"] = new("paint", 0x6E7270),
        ["inside"] = new("paint", 0x8B9584, -0.5f), ["inside dark"] = new("paint", 0x3A3B38, -0.4f), ["red"] = new("paint", 0x7C2F24),
        ["black"] = new("paint", 0x1F2020), ["burnt"] = new("paint", 0x2A2622), ["timber"] = new("paint", 0x7A664C, 0, true), ["bark"] =
            new("paint", 0x4B4136, 0.1f, true),
        ["iron"] = new("metal", 0x3A3B3C), ["bright"] = new("metal", 0x8A8C8D, -0.2f), ["brass"] = new("metal", 0x9C7C45, -0.2f),
        ["rubber"] = new("rubber", 0x222120), ["plastic"] = new("rubber", 0x262726, -0.25f), ["whip"] = new("rubber", 0x262726, -0.25f),
        ["mirror"] = new("lens", 0x8F9492, -0.2f),
        ["canvas"] = new("interior cloth", 0x5E5B43), ["seat"] = new("interior cloth", 0x3C3D34, -0.2f),
        ["sack"] = new("interior cloth", 0x857858), ["lamp"] = new("lens", 0x8F9492, -0.2f), ["red eye"] = new("lens", 0x48120E, -0.2f),
            ["amber"] = new("lens", 0xB4661C, -0.3f),
        ["tail lamp"] = new("lens", 0x7A1712, -0.3f), ["periscope"] = new("lens", 0x10181A, -0.3f),
        ["glass"] = new("glass", 0xFFFFFF), ["track"] = new("track", 0xFFFFFF), ["dial"] = new("dial", 0xFFFFFF),
            ["rubber skirt"] = new("rubber", 0x2B2B28, 0.1f),
    };

    public static Coat Of(string finish) => coats[finish];

    /// <summary>Belts and dials are drawn: their corners bring the place on their picture along.</summary>
    public static bool HasPicture(string surface) => surface is "track" or "dial";

    public static float Repeat(string surface) => surfaces.TryGetValue(surface, out var known) ? known.Repeat : 1;

    /// <summary>Pixels along a side of the picture of light and dirt.</summary>
    const int Steps = 64;

    /// <summary>How light it is below a roof, and how much each share of the sky adds.</summary>
    static readonly Vector4 daylight = new(0.55f, 0.6f, 1, 0);

    /// <summary>No lighter than this, and no snow lies there: the shader takes it for a room.</summary>
    public const float Dry = 0.27f;

    /// <summary>Where a corner looks up how light and how dirty it is; whether it is an edge that gets rubbed.</summary>
    public static Vector2 Place(float light, float dirt, int edge) =>
        new((0.5f + Math.Clamp(light, 0, 1) * (Steps / 2 - 2) + (edge != 0 ? Steps / 2 : 0) + 0.5f) / Steps,
            (1 + Math.Clamp(dirt, 0, 1) * (Steps - 3)) / Steps);

    public static Material MaterialOf(string name, Work work)
    {
        if (name == "glass") return Glass();
        if (name == "track") return Belt(work);
        if (name == "dial") return Dials(work);
        var surface = surfaces[name];
        var material = new Material("Worn") { Name = name };
        material.Set("_MainTex", work.Texture("Lorvex/Surfaces/" + surface.Picture));
        material.Set("_BumpMap", work.Texture($"Lorvex/Surfaces/{surface.Picture}_normal"));
        material.Set("_WearMap", work.Texture("Lorvex/Surfaces/paintwork_data"));
        material.Set("_Glossiness", surface.Gloss);
        material.Set("_Bare", Color.Hex(surface.Bare));
        material.Set("_BareMetallic", surface.BareMetal);
        material.Set("_BareGlossiness", 0.2f);
        material.Set("_Wear", surface.Wear);
        material.Set("_Dirt", Color.Hex(0x5A4C3A));
        material.Set("_Dirtiness", surface.Dirtiness);
        material.Set("_Outdoors", 1);
        material.Set("_Snow", surface.Snow);
        material.Set("_Daylight", daylight);
        if (name is "paint" or "metal") material.Set("_Grain", new Vector4(1, 1, 0.8f, 0));
        return material;
    }

    /// <summary>As thick as a hand: greenish, dusty, and one still sees who sits behind it.</summary>
    static Material Glass()
    {
        var material = new Material("Standard") { Name = "glass", Color = new Color(0.16f, 0.2f, 0.18f, 0.38f), Blend = Blend.Fade,
            TwoSided = true };
        material.Set("_Glossiness", 0.92f);
        return material;
    }

    static Material Dials(Work work)
    {
        var material = new Material("Standard") { Name = "dial" };
        material.Set("_MainTex", work.Texture("Lorvex/Surfaces/dials"));
        material.Set("_Glossiness", 0.55f);
        // lit from behind, a little
        material.Set("_EmissionMap", work.Texture("Lorvex/Surfaces/dials"));
        material.Set("_EmissionColor", new Color(0.12f, 0.13f, 0.11f));
        return material;
    }

    static Material Belt(Work work)
    {
        var material = new Material("Standard") { Name = "track" };
        material.Set("_MainTex", work.Texture("Lorvex/Surfaces/belt"));
        material.Set("_BumpMap", work.Texture("Lorvex/Surfaces/belt_normal"));
        material.Set("_Glossiness", 0.38f);
        material.Set("_Metallic", 0.25f);
        return material;
    }

    /// <summary>Eight links of cast steel, with earth between their ribs: outside, edge and inside lie side by side.</summary>
    static (Vector3 Color, float Height) Link(float u, float v)
    {
        var y = v * 8 - MathF.Floor(v * 8) - 0.5f;
        var mud = Noise.Rough(u * 7, v * 9, 4, 9, 4);
        var grain = Noise.Rough(u * 60, v * 60, 3, 60, 2);
        var gap = Paints.Smooth(0.44f, 0.49f, MathF.Abs(y));
        float height;
        if (u < 0.7f)
        {
            // two cleats across, broken in the middle, where the teeth of the sprocket come through
            var x = u / 0.7f;
            var cleat = Paints.Smooth(0.15f, 0.1f, MathF.Abs(MathF.Abs(y + 0.05f * MathF.Sign(x - 0.5f)) - 0.2f))
                * Paints.Smooth(0.02f, 0.05f, MathF.Min(x, 1 - x));
            var hole = Paints.Smooth(0.035f, 0.02f, MathF.Abs(MathF.Abs(x - 0.5f) - 0.24f)) * Paints.Smooth(0.2f, 0.14f, MathF.Abs(y));
            height = 0.35f + 0.5f * cleat - 0.35f * hole - 0.3f * gap;
        }
        else height = 0.55f - 0.45f * gap - 0.25f * Paints.Smooth(0.16f, 0.1f, MathF.Abs(MathF.Abs(y) - 0.3f))
            * Paints.Smooth(0.8f, 0.78f, u);
        var steel = Paints.Mix(Paints.Hex(0x4A4540), Paints.Hex(0x8C8880), Paints.Smooth(0.6f, 0.85f, height));
        var earth = Paints.Smooth(0.1f, -0.25f, height - 0.55f - mud * 0.6f);
        return (Paints.Mix(steel, Paints.Hex(0x4A3D2E), earth) * (0.9f + grain * 0.3f), height + mud * 0.05f + grain * 0.05f);
    }

    [Recipes]
    static IEnumerable<Recipe> Pictures() =>
    [
        new("Lorvex/Surfaces/belt", work => work.Save(Painting.Paint(512, (u, v) => Link(u, v).Color)), 0.6f),
        new("Lorvex/Surfaces/belt_normal", work => work.SaveBumps(Painting.Paint(512, (u, v) => Link(u, v).Height), 0.035f), 0.8f),
        new("Lorvex/Surfaces/paintwork", work => work.Save(Painting.Paint(512, (u, v) =>
        {
            var (shade, height, _) = Paint(u, v);
            return new Vector4(shade, height);
        })), 0.6f),
        new("Lorvex/Surfaces/paintwork_normal", work => work.SaveBumps(Painting.Paint(512, (u, v) => Paint(u, v).Relief), 0.0022f), 0.8f),
        // along it the light, up it the dirt; the right half is for edges
        new("Lorvex/Surfaces/paintwork_data", work => work.Save(Painting.Paint(Steps, (u, v) =>
        {
            var light = Math.Clamp((u % 0.5f * Steps - 1) / (Steps / 2 - 2), 0, 1);
            var dirt = Math.Clamp((v * Steps - 1) / (Steps - 3), 0, 1);
            return new Vector3(u < 0.5f ? 0.22f : 0.5f, light, dirt);
        })), 0.05f),
    ];

    /// <summary>Rolled plate under thick paint: runs, chips that go last, streaks that rain has left.</summary>
    static (Vector3 Shade, float Height, float Relief) Paint(float u, float v)
    {
        var cloud = Noise.Rough(u * 5, v * 5, 3, 5, 21);
        var grain = Noise.Rough(u * 128, v * 128, 1, 128, 2);
        var streak =
            Noise.Hills(u * 60, v * 3, 0, 5) * Paints.Smooth(0, 0.12f, MathF.Min(v, 1 - v)) * Paints.Smooth(0, 0.03f, MathF.Min(u, 1 - u));
        var chip = Noise.Rough(u * 26, v * 26, 4, 26, 7);
        // smooth to the hand: where a coat ends one sees it, and not in the middle of a plate
        var light = 0.735f * (0.985f + cloud * 0.07f + grain * 0.03f + streak * 0.09f);
        return (new Vector3(light, light * (1 + cloud * 0.03f), light * (1 - cloud * 0.04f)),
            Math.Clamp(0.46f + chip * 0.6f + grain * 0.14f + streak * 0.2f, 0, 1), 0.5f + cloud * 0.06f + grain * 0.06f);
    }
}
