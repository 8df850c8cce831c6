namespace Lorvex.Art;

/// <summary>What the recipes of all sounds share.</summary>
static class Sounds
{
    public const string Folder = "Lorvex/Sounds/";

    /// <summary>Chance that falls the same way every time for one file, and differently for each.</summary>
    public static Random Chance(string path)
    {
        var seed = 17;
        foreach (var letter in path) seed = unchecked(seed * 31 + letter);
        return new Random(seed);
    }

    public static Recipe Recipe(string path, Func<Random, Track> make, float seconds = 0.1f) =>
        new(path, work => work.Save(".wav", make(Chance(path)).ToWav()), seconds);

    /// <summary>Several of a kind: "ak_1", "ak_2" ...</summary>
    public static IEnumerable<Recipe> Variants(string name, int first, int count, Func<Random, Track> make) =>
        Enumerable.Range(first, count).Select(number => Recipe($"{Folder}{name}_{number}", make));

    public static float Between(this Random random, double from, double to) => (float)(from + (to - from) * random.NextDouble());

    /// <summary>Many small things one after the other, most of them at the beginning.</summary>
    public static Track Scatter(this Track track, int count, double from, double spread, Random random, Action<double> one)
    {
        for (var i = 0; i < count; i++) one(from + spread * Math.Pow(random.NextDouble(), 1.7));
        return track;
    }

    /// <summary>A short rush of noise between two corners: cloth, stalks, grit, spray.</summary>
    public static Track Rush(this Track track, double at, double rise, double fall, float low, float high, float level, Random random) =>
        track.Add(Track.Noise(Math.Min(rise * 2 + fall * 7, track.Seconds - at + 0.001), random).Burst(rise, fall)
            .Band(low, high), at, level);

    /// <summary>Air caught in water: it rings higher as it rises and shrinks.</summary>
    public static Track Bubble(this Track track, double at, float tone, float level)
    {
        var phase = 0.0;
        var fall = 9.0 / tone;
        var start = (int)(at * Track.Rate);
        for (var i = start; i < track.Samples.Length; i++)
        {
            var t = (double)(i - start) / Track.Rate;
            if (t > fall * 6) break;
            phase += tone * (1 + t / fall * 0.12) / Track.Rate;
            track.Samples[i] += level * (float)(Math.Sin(phase * Math.Tau) * Math.Exp(-t / fall) * Math.Min(t * 1500, 1));
        }
        return track;
    }
}
