namespace Lorvex;

/// <summary>
/// Time of day and weather of a battle. Both follow from the host's clock, which he tells once: a day lasts 40 minutes, a kind of weather
/// 8, and from then on everyone sees the same without another word.
/// </summary>
public sealed partial class LXWeather : Component
{
    public enum Sky { Clear, Cloudy, Fog, Rain }

    /// <param name="Cover">How much of the sky is cloud, 0..1.</param>
    /// <param name="Fog">How many times as thick as the scene's own haze.</param>
    /// <param name="Sun">Share of the sunlight that comes through.</param>
    /// <param name="Snow">What falls in winter, 0..1; there is no rain then.</param>
    public readonly record struct Air(float Cover, float Fog, float Rain, float Sun, float Snow)
    {
        public static Air Mix(Air a, Air b, float t) =>
            new(float.Lerp(a.Cover, b.Cover, t), float.Lerp(a.Fog, b.Fog, t), float.Lerp(a.Rain, b.Rain, t), float.Lerp(a.Sun, b.Sun, t),
                float.Lerp(a.Snow, b.Snow, t));
    }

    static readonly Air[] airs =
    [
        new(0.32f, 1.45f, 0, 1, 0.12f),
        new(0.7f, 2, 0, 0.78f, 0.35f),
        new(0.95f, 5.5f, 0, 0.6f, 0.6f),
        new(0.98f, 2.8f, 1, 0.5f, 1),
    ];

    public static readonly string[] SkyNames = ["Clear", "Cloudy", "Fog", "Rain"];

    public static Air Params(Sky state) => airs[(int)state is > 0 and < 4 and var row ? row : 0];

    // ---- the clock ----

    const double DayLength = 2400;
    const double WeatherPeriod = 480;

    /// <summary>The last seconds of a kind of weather, in which the next one comes.</summary>
    const double ChangeSeconds = 90;

    /// <summary>From 06:00 to 20:00; the short rest is the night.</summary>
    const float DayShare = 0.82f;

    static readonly DateTime epoch = new(2026, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    public static double Now => Here + LXNet.Session.Own<Host>().Ahead + LXOverrides.Now.TestShift;

    static double Here => (DateTime.UtcNow - epoch).TotalSeconds;

    sealed class Host
    {
        /// <summary>Seconds from this machine's clock to his: one of them may never have been set.</summary>
        public double Ahead;
    }

    internal static void Tell(BinaryWriter body) => body.Write(Now);

    internal static void Hear(double now) => LXNet.Session.Own<Host>().Ahead += now - Now;

    /// <summary>Moves the clock so that it is this time of day now, and goes on from there.</summary>
    public static void TestAt(double time)
    {
        LXOverrides.Now.TestShift = 0;
        LXOverrides.Now.TestShift = (time - DayOf(Now) + 1) % 1 * DayLength;
    }

    public static void TestNoon() => TestAt(0.33);

    /// <summary>0..1, also for a machine whose clock was never set.</summary>
    static float DayOf(double now) => (float)(now / DayLength - Math.Floor(now / DayLength));

    internal static uint Hash(long number)
    {
        unchecked
        {
            var h = (uint)number * 0x9E3779B1 ^ 0x9E3779B9;
            h = (h ^ h >> 15) * 0x85EBCA6B;
            h = (h ^ h >> 13) * 0xC2B2AE35;
            return h ^ h >> 16;
        }
    }

    /// <summary>The weather of one period on the current map.</summary>
    public static Sky SkyAt(long period)
    {
        if (LXOverrides.Now.TestSky is >= 0 and var held) return (Sky)held;
        var (clear, cloudy, fog) = MapPlan.Of(LXScenes.CurrentMap).Skies;
        var chance = (Hash(period) & 0xFFFF) / 65535f;
        return chance < clear ? Sky.Clear : chance < cloudy ? Sky.Cloudy : chance < fog ? Sky.Fog : Sky.Rain;
    }

    /// <summary>What the air is like at a moment of the clock, and which weather players call it.</summary>
    internal static (Air Air, Sky Called) At(double now)
    {
        var period = (long)Math.Floor(now / WeatherPeriod);
        var one = SkyAt(period);
        var next = SkyAt(period + 1);
        var change = Smooth.Step((float)((now - period * WeatherPeriod - WeatherPeriod + ChangeSeconds) / ChangeSeconds));
        return (Air.Mix(Params(one), Params(next), change), change < 0.5f ? one : next);
    }

    sealed class Memory
    {
        public float TimeOfDay;
        public Sky Sky;
        public float Rain;
    }

    static Memory Seen => Scenes.Own<Memory>();

    // ---- what others read ----

    /// <summary>0..1, and back to 0 at six in the morning.</summary>
    public static float TimeOfDay => Seen.TimeOfDay;

    public static Sky Current => Seen.Sky;
    public static float RainAmount => Seen.Rain;

    public static string Clock() => Clock(TimeOfDay);

    /// <summary>For the server's status: the shared clock, whatever time a tool shows here.</summary>
    public static string ClockNow(out string sky)
    {
        sky = SkyNames[(int)SkyAt((long)Math.Floor(Now / WeatherPeriod))];
        return Clock(DayOf(Now));
    }

    internal static string Clock(float time)
    {
        var hours = (time < DayShare ? 6 + 14 * time / DayShare : 20 + 10 * (time - DayShare) / (1 - DayShare)) % 24;
        return $"{(int)hours:00}:{(int)(hours % 1 * 60):00}";
    }

    // ---- the service ----

    static LXWeather? instance;

    LXBattle? litFor;
    double nextCapture;

    protected override void Wake() => instance = this;

    protected override void Frame()
    {
        var battle = LXBattle.Instance;
        // below the earth there is no weather
        if (!battle || LXScene.Bunker)
        {
            if (!battle)
            {
                litFor = null;
                sun = null;
            }
            StopRain();
            LXWinter.Stop();
            Surroundings.Scene.Set("_LXWinter", 0);
            return;
        }
        if (litFor != battle || !sun)
        {
            if (Time.Unscaled < nextCapture) return;
            nextCapture = Time.Unscaled + 1;
            if (!Capture()) return;
            litFor = battle;
        }
        Apply();
    }
}
