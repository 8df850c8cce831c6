namespace Lorvex;

/// <summary>Some maps can be fought in winter: the ground lies under snow, frost is on everything that grows, and it snows.</summary>
public static partial class LXWinter
{
    public static bool HasWinter(string map) => MapPlan.Of(map).Snow > 0;
    public static string PrefKey(string map) => "lx.off.winter." + map;

    /// <summary>What the player chose for battles of his own.</summary>
    public static bool OfflineChoice(string map) => Prefs.GetInt(PrefKey(map), 1) == 1;

    sealed class Memory
    {
        public bool Told = true;
    }

    /// <summary>On a guest's machine: his host says it.</summary>
    internal static bool Told
    {
        get => LXNet.Session.Own<Memory>().Told;
        set => LXNet.Session.Own<Memory>().Told = value;
    }

    public static bool On() => On(LXScenes.CurrentMap);

    /// <summary>
    /// Servers play in winter wherever there is one, and who hosts as he likes it. All in a battle see the same: they wear white, or green.
    /// </summary>
    internal static bool On(string map) => HasWinter(map)
        && (LXNet.IsClient ? Told : !LXNet.Session.AmongFriends || OfflineChoice(map));

    // ---- snowfall ----

    /// <summary>Seconds that a flake is in the air on average.</summary>
    const float FlakeSeconds = 8.5f;

    static readonly Falling flakes = new("LX snow", 9, 5, 2500, [500, 900, 1500, 2200], 250, static snow =>
    {
        snow.ShapeSize = new(34, 1, 34);
        snow.Size = new(0.03f, 0.075f);
        // a flake right before the eye would be a disc
        snow.Material!.Set("_Soft", 3);
        snow.Life = new(7, 10);
        snow.Duration = FlakeSeconds;
        snow.Drift = new(0.15f, -1.35f, 0.15f);
        snow.DriftVaries = new(0.75f, 0.35f, 0.45f);
        snow.Noise = 0.45f;
        snow.NoiseDensity = 0.35f;
        snow.NoisePace = 0.2f;
    });

    public static void Snowfall(float amount, float night)
    {
        night = Math.Clamp(night, 0, 1);
        if (amount < 0.02f || !flakes.Fall(flakes.Budget() / FlakeSeconds * amount,
            new(1 - 0.55f * night, 1 - 0.5f * night, 1 - 0.4f * night, 0.85f - 0.25f * night))) Stop();
    }

    public static void Stop() => flakes.Stop();

    /// <summary>A soft white dot; drawn out it is a drop of rain.</summary>
    internal static Texture Flake()
    {
        const int size = 32;
        var flake = new Texture(size, size) { Name = "LX flake", MipMaps = false, Repeats = false };
        for (var y = 0; y < size; y++)
            for (var x = 0; x < size; x++)
            {
                var fromMiddle = new Vector2(x + 0.5f, y + 0.5f) * 2 / size - Vector2.One;
                flake.Pixels.AsSpan((y * size + x) * 4, 3).Fill(255);
                flake.Pixels[(y * size + x) * 4 + 3] = (byte)(255 * Smooth.Step(1 - fromMiddle.Length()));
            }
        flake.Keep();
        return flake;
    }
}
