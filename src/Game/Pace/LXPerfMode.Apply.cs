namespace Lorvex;

/// <summary>Hands the row that acts now to the engine. Nobody else in the game writes <see cref="Quality"/>.</summary>
public sealed partial class LXPerfMode
{
    static LXPerfMode? inst;

    /// <summary>The tier that the engine has, -1: something was changed since.</summary>
    int applied = -1;

    /// <summary>It was applied for the bunker.</summary>
    bool below;

    int logged = -1;

    /// <summary>Frames a second that were asked for.</summary>
    int target;

    /// <summary>When what the machine is asked for last changed.</summary>
    double changedAt;

    double nextSecond, nextHeat, lastFrame;

    /// <summary>The post effect is part of what acts now.</summary>
    public static bool PostWanted { get; private set; }

    /// <summary>Share of the screen's pixels that a phone draws.</summary>
    public static float RenderScaleNow { get; private set; } = 1;

    protected override void Wake()
    {
        inst = this;
        Log.Info($"[LX] performance : profil {GfxNames[Gfx]}, palier {TierNames[Tier]} (détecté {TierNames[DetectCached]})");
    }

    protected override void Destroyed()
    {
        if (inst == this) inst = null;
    }

    protected override void Frame() => Watch();

    internal void Watch()
    {
        var real = Time.Real;
        Sample(LXOverrides.Now.TestFrame is > 0 and var held ? held : (float)(real - lastFrame));
        lastFrame = real;
        if (Time.Unscaled >= nextSecond)
        {
            nextSecond = Time.Unscaled + 1;
            Stats();
            Adapt();
            // the window has gone to another display
            if (TargetFps() != target) applied = -1;
        }
        if (Time.Unscaled >= nextHeat)
        {
            nextHeat = Time.Unscaled + HeatSeconds;
            WatchHeat();
        }
        if (applied < 0 || below != LXScene.Bunker) Apply();
    }

    // ---- the picture ----

    static readonly int[] shadowSizes = [1024, 1536, 2048, 3072], anisotropies = [1, 4, 8];

    /// <summary>Fewer lamps on each thing would leave edges in the light of a room.</summary>
    const int LeastBelowEarth = 20;

    /// <summary>With it things are seen as they are meant to be. Their triangles grow with the square of the engine's detail.</summary>
    const float UsualLod = 2;

    /// <summary>That a processor's core draws in time where it plays GPU: eight of them fill 960 x 540.</summary>
    const int PixelsPerCore = 64_800;

    /// <summary>Dead soldiers left on the ground, with this quality.</summary>
    public static int BodiesKept => bodies > 0 ? bodies : LXPrefs.BodiesKept;

    static int bodies;

    void Apply()
    {
        applied = Tier;
        below = LXScene.Bunker;
        // where a processor plays GPU, smooth edges take half of all frames: only who chooses his quality gets them
        var smooth = Gfx != Auto || !Window.GpuName.Contains("llvmpipe");
        Quality.Plain = !smooth && !LXOverrides.Now.ForPictures;
        var now = Effective();
        Quality.Shadows = (ShadowQuality)now.Shadows;
        Quality.ShadowDistance = now.ShadowDist;
        if (now.Shadows > 0)
        {
            Quality.ShadowSize = shadowSizes[now.ShadowRes];
            Quality.Cascades = now.Cascades;
        }
        Quality.Detail = MathF.Sqrt(now.Lod / UsualLod);
        Quality.WithoutFinest = now.MaxLod > 0;
        Quality.FinestPeople = LXPotato.On ? LXPotato.NearSoldiers : 0;
        Quality.TextureHalvings = now.Mip;
        // below the earth there is neither sun nor grass: what they cost is there for its lamps
        Quality.LampsPerPixel = below ? Math.Max(now.Lights, LeastBelowEarth) : now.Lights;
        if (!smooth) Quality.ShadowSize = Math.Min(Quality.ShadowSize, shadowSizes[0]);
        Quality.Samples = smooth ? Math.Max(now.Aa, 1) : 1;
        Quality.Anisotropy = Quality.Plain ? 1 : anisotropies[now.Aniso];
        Quality.SoftParticles = now.SoftParticles;
        Quality.BonesPerCorner = now.Skin4 ? 4 : 2;
        Quality.DarkCorners = applied > 0 && !Quality.Plain && !Boost && !LXPotato.On;
        Quality.ViewDistance = now.Far;
        Quality.GrassDistance = LXCapture.Runs ? 0 : now.Grass;
        PostWanted = now.Post;
        bodies = Device.Mobile || Custom ? now.Bodies : 0;
        Quality.MostPixels = Quality.Plain ? PixelsPerCore * Environment.ProcessorCount : 0;
        var scale = Device.Mobile && FilmFps == 0 ? PhoneScale(now) : 1;
        if (scale != RenderScaleNow)
            Log.Info($"[LX] performance : rendu {scale * Window.Width:0}x{scale * Window.Height:0} ({scale * 100:0} % de "
                + $"{Window.Width}x{Window.Height})");
        Quality.Resolution = RenderScaleNow = scale;

        // choosing how many frames there are is the player's, not the display's
        Window.VerticalSync = false;
        target = TargetFps();
        Time.FrameCap = Engine.Headless ? 60 : target;
        Time.LongestFrame = Device.Mobile ? longestFrames[Level] : 0.1f;

        var key = (applied * 100) + (Boost ? 10 : 0) + (LXPotato.On ? 1000 : 0) + HeatLevel;
        if (key == logged) return;
        logged = key;
        Log.Info($"[LX] performance : palier {TierNames[applied]} "
            + $"({GfxNames[Gfx]}){(Boost ? " + FPS BOOST" : "")}"
            + $"{(LXPotato.On ? " + POTATO" : "")}{(HeatLevel > 0 ? $" chaleur {HeatLevel}" : "")}");
    }

    /// <summary>Seconds: a slow phone sees the game slow down rather than leap.</summary>
    static readonly float[] longestFrames = [0.067f, 0.08f, 0.1f];

    static float ResFor(G row) => row.Lines <= 0 ? 1 : MathF.Min((float)row.Lines / Math.Max(Math.Min(Window.Width, Window.Height), 1), 1);

    internal static float PhoneScale(G row)
    {
        const float leastLines = 360;
        var scale = row.Lines < 0 ? Math.Clamp(Adv("res", 0.75f), 0.35f, 1) : ResFor(row);
        scale *= (DynamicRes ? dynK : 1) * (Boost ? 0.8f : 1) * (BatterySaver ? 0.85f : 1) * HeatLevel switch { 0 => 1, 1 => 0.9f,
            _ => 0.8f };
        return Math.Clamp(MathF.Max(scale, MathF.Min(leastLines / Math.Max(Math.Min(Window.Width, Window.Height), 1), 1)), 0.25f, 1);
    }

    // ---- frames a second ----

    public static int ScreenHz => (int)MathF.Round(Window.Display.Rate) is >= 30 and var rate ? rate : 60;

    /// <summary>Of the films that are made in this run, in place of what the player wants; 0 where none are.</summary>
    internal static int FilmFps;

    /// <summary>What the player wants at most, 0 without a wish.</summary>
    static int Limit => FilmFps > 0 ? FilmFps : LXPrefs.FrameLimit;

    public static int TargetFps() => Device.Mobile ? PhoneFps(ScreenHz) : Limit > 0 ? Math.Clamp(Limit, 60, 240)
        : Math.Clamp(ScreenHz, 120, 240);

    static int PhoneFps(int screen)
    {
        var quick = screen >= 85 && Tier == 3 && !highHzFailed && !Boost;
        var most = Limit > 0 ? Math.Clamp(Limit, 30, 120) : quick ? Math.Min(screen, 120) : 60;
        if (Limit <= 0 && capFps > 0) most = Math.Min(most, capFps);
        return Math.Min(most, BatterySaver || HeatLevel == 3 ? 30 : HeatLevel > 0 ? 60 : most);
    }
}
