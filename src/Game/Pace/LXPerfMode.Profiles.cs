namespace Lorvex;

public sealed partial class LXPerfMode
{
    /// <summary>Everything that a tier decides.</summary>
    /// <param name="Lines">Height of the picture in pixels, on phones; 0: the screen's own.</param>
    /// <param name="Shadows">0 none, 1 hard, 2 soft.</param>
    /// <param name="ShadowDist">Metres.</param>
    /// <param name="ShadowRes">A place in <see cref="shadowSizes"/>.</param>
    /// <param name="Lod">2 is how things are meant to be seen.</param>
    /// <param name="MaxLod">1 leaves out the finest shape.</param>
    /// <param name="Mip">How often textures are halved.</param>
    /// <param name="Lights">On each thing.</param>
    /// <param name="Aa">Samples for each pixel.</param>
    /// <param name="Aniso">A place in <see cref="anisotropies"/>.</param>
    /// <param name="Skin4">Four bones pull at one corner, not two.</param>
    /// <param name="Grass">Metres; 0 all of it, <see cref="NoGrass"/> none.</param>
    /// <param name="Far">Metres; 0 as far as the scene reaches.</param>
    /// <param name="Fx">Share of effects.</param>
    /// <param name="Bodies">That stay on the ground; 0 as stored.</param>
    public sealed record G(
        int Lines, int Shadows, float ShadowDist, int ShadowRes, int Cascades, float Lod, int MaxLod, int Mip, int Lights,
        int Aa, int Aniso, bool Skin4, bool SoftParticles, bool Post, float Grass, float Far, float Fx, int Bodies);

    public const float NoGrass = -2;

    /// <summary>The longest view that can be set, in metres: from there on it is the scene's own.</summary>
    public const float MaxView = 800;

    public static readonly G[] PhoneP =
    [
        //  Lines Shadows, metres, size, cascades  Lod   MaxLod Mip Lights Aa Aniso  Skin4  Soft   Post   Grass Far  Fx     Bodies
        new(540,  0, 0,  0, 1,                     0.45f, 1,    1,  1,     0, 0,     false, false, false, 18,   190, 0.35f, 6),
        new(720,  1, 18, 0, 1,                     0.75f, 0,    0,  1,     0, 0,     false, false, false, 40,   330, 0.65f, 10),
        new(900,  1, 30, 1, 1,                     1,     0,    0,  2,     0, 1,     false, false, false, 70,   500, 0.85f, 14),
        new(1080, 1, 40, 1, 1,                     1.5f,  0,    0,  2,     2, 1,     true,  false, false, 110,  800, 1,     16),
    ];

    public static readonly G[] PcP =
    [
        new(0, 1, 25,  0, 1,                       0.8f,  0,    0,  1,     0, 0,     false, false, false, 35,   600, 0.6f,  0),
        new(0, 1, 45,  1, 2,                       1.2f,  0,    0,  2,     0, 1,     true,  false, false, 60,   0,   0.85f, 0),
        new(0, 2, 70,  2, 2,                       2,     0,    0,  4,     2, 2,     true,  true,  false, 0,    0,   1,     0),
        new(0, 2, 140, 3, 4,                       3,     0,    0,  8,     4, 2,     true,  true,  true,  0,    0,   1,     0),
    ];

    public static G Profile(int tier) => (Device.Mobile ? PhoneP : PcP)[Math.Clamp(tier, 0, 3)];

    // ---- the player's own values ----

    /// <summary>Custom begins with what the tier before it gave.</summary>
    static void CopyToCustom()
    {
        var now = Profile(BaseTier());
        foreach (var (key, value) in (ReadOnlySpan<(string, float)>)
        [
            ("view", now.Far <= 0 ? MaxView : now.Far),
            ("res", Device.Mobile ? Math.Clamp(ResFor(now), 0.35f, 1) : 1),
            ("grass", now.Grass <= NoGrass ? 0 : now.Grass <= 0 ? 100 : now.Grass),
            ("shadow", now.Shadows > 0 ? now.ShadowDist : 0),
            ("shadowq", now.Shadows == 2 ? 1 : 0),
            ("lod", now.Lod),
            ("tex", now.Mip),
            ("fx", now.Fx),
            ("bodies", now.Bodies > 0 ? now.Bodies : LXPrefs.BodiesKept),
            ("aa", now.Aa),
            ("aniso", MathF.Min(now.Aniso, 1)),
            ("chars", now.Skin4 ? 1 : 0),
            ("lights", now.Lights),
            ("post", now.Post ? 1 : 0),
        ])
            Prefs.SetFloat("lx.adv." + key, value);
    }

    static G CustomProfile(G tier)
    {
        var view = Adv("view", 300);
        var grass = Adv("grass", 30);
        var shadow = Adv("shadow", 15);
        var detail = Math.Clamp(Adv("lod", 0.7f), 0.3f, 3);
        var shadows = shadow >= 1;
        return tier with
        {
            Lines = -1,
            Far = view >= MaxView - 1 ? 0 : view,
            Grass = grass < 1 ? NoGrass : grass >= 99 ? 0 : grass,
            Shadows = !shadows ? 0 : Adv("shadowq", 0) >= 0.5f ? 2 : 1,
            ShadowDist = shadows ? shadow : 0,
            ShadowRes = shadow > 80 ? 3 : shadow > 40 ? 2 : 1,
            Cascades = shadow > 60 ? Device.Mobile ? 2 : 4 : shadow > 25 ? 2 : 1,
            Lod = detail,
            MaxLod = detail < 0.6f ? 1 : 0,
            Mip = Math.Clamp((int)MathF.Round(Adv("tex", 0)), 0, 2),
            Aa = Adv("aa", 0) switch { >= 3 => 4, >= 1 => 2, _ => 0 },
            Aniso = Adv("aniso", Device.Mobile ? 0 : 1) >= 0.5f ? Device.Mobile ? 1 : 2 : 0,
            Skin4 = Adv("chars", Device.Mobile ? 0 : 1) >= 0.5f,
            Lights = Math.Clamp((int)MathF.Round(Adv("lights", Device.Mobile ? 1 : 4)), 1, 8),
            Fx = CustomFx,
            Bodies = (int)MathF.Round(Adv("bodies", 12)),
            Post = !Device.Mobile && Adv("post", 0) >= 0.5f,
        };
    }

    // ---- the row that acts now ----

    /// <summary>A phone with less memory than this keeps its textures small, in megabytes.</summary>
    const int LittleMemory = 3500;

    public static G Effective()
    {
        // a processor that plays GPU never holds more than the second row: it would be taken back after some seconds, for all to see
        var now = Profile(Quality.Plain ? Math.Min(Tier, 1) : Tier);
        // its picture is enlarged, and gets less detail for that already: with still less, sandbags become boards
        if (Quality.Plain) now = now with { Lod = UsualLod };
        if (Custom) now = CustomProfile(now);
        else if (Device.Mobile && Device.MemoryMegabytes is >= 1 and < LittleMemory) now = now with { Mip = Math.Max(now.Mip, 1) };
        if (Boost) now = Boosted(now);
        if (LXPotato.On) now = Simplest(now);
        if (BatterySaver) now = now with { Shadows = 0, ShadowDist = 0, Lights = 1, Aa = 0 };
        if (Device.Mobile && HeatLevel >= 1)
        {
            var reach = HeatLevel >= 2 || now.ShadowDist / 2 < 8 ? 0 : now.ShadowDist / 2;
            now = now with { Shadows = reach > 0 ? now.Shadows : 0, ShadowDist = reach, Aa = 0 };
        }
        return now;
    }

    static G Boosted(G now)
    {
        var detail = now.Lod * 0.6f;
        var grass = Device.Mobile ? 15 : 40;
        now = now with
        {
            Aa = 0,
            SoftParticles = false,
            Post = false,
            Lod = detail,
            MaxLod = detail < 0.6f ? 1 : now.MaxLod,
            Grass = now.Grass <= NoGrass ? NoGrass : now.Grass <= 0 ? 40 : MathF.Min(now.Grass, grass),
            Fx = now.Fx * 0.6f,
            Bodies = Math.Min(now.Bodies, 6),
        };
        return Device.Mobile ? now with { Shadows = 0, ShadowDist = 0, Lights = 1 } : now with
        {
            ShadowDist = MathF.Min(now.ShadowDist, 40),
            ShadowRes = now.Shadows == 2 ? 1 : now.ShadowRes,
            Cascades = Math.Min(now.Cascades, 2),
            Lights = Math.Min(now.Lights, 2),
        };
    }

    static G Simplest(G now) => now with
    {
        Lines = now.Lines > 0 ? Math.Max(now.Lines, 600) : now.Lines,
        Shadows = 0,
        ShadowDist = 0,
        Lod = MathF.Min(now.Lod, 0.6f),
        MaxLod = 1,
        Mip = Device.Mobile ? Math.Max(now.Mip, 1) : now.Mip,
        Lights = 1,
        Aa = 0,
        Skin4 = false,
        SoftParticles = false,
        Post = false,
        Grass = now.Grass <= NoGrass ? NoGrass : now.Grass is > 0 and < 12 ? now.Grass : 12,
        Far = now.Far is > 0 and < 170 ? now.Far : 170,
        Fx = now.Fx * 0.55f,
        Bodies = now.Bodies is >= 1 and <= 3 ? now.Bodies : 4,
    };
}
