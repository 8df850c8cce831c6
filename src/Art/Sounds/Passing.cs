namespace Lorvex.Art;

/// <summary>Bullets that miss.</summary>
static class Passing
{
    [Recipes]
    internal static IEnumerable<Recipe> All() =>
        [.. Sounds.Variants("Bullets/crack", 1, 6, Crack), .. Sounds.Variants("Bullets/whirr", 1, 4, Whirr)];

    /// <summary>Faster than sound: a whip beside the ear, and the air that closes behind it.</summary>
    static Track Crack(Random random)
    {
        var crack = new Track(0.5);
        crack.Crack(0.0002, random.Between(0.00018, 0.0003), 1);
        crack.Add(Track.Noise(0.05, random).Burst(0.00005, random.Between(0.002, 0.004)).Band(1800, 9000), 0.0002, 0.9f);
        // the ground below it answers
        crack.Add(crack.Copy().LowPass(5000), random.Between(0.004, 0.009), 0.4f);
        var (from, to) = (random.Between(3200, 4800), random.Between(900, 1400));
        return crack.Add(Air(random, from, to, 0.05), 0.001, 0.35f).Finish(-10);
    }

    /// <summary>Slower than sound it only hums past.</summary>
    static Track Whirr(Random random) => new Track(0.5).Add(Air(random, random.Between(2200, 3000), random.Between(500, 800), 0.09), 0.001)
        .Finish(-18);

    static Track Air(Random random, float from, float to, double fall) => Track.Noise(0.45, random).HighPass(to * 0.8f)
        .LowPass(t => to + (from - to) * Math.Exp(-t / fall)).Shape(t => Math.Min(t / 0.008, 1) * Math.Exp(-t / fall));
}
