namespace Lorvex.Art;

/// <summary>The war beyond the horizon: guns that thud, now and then a machine gun, wind over open land. It loops without a seam.</summary>
static class FrontAmbience
{
    const double Seconds = 34;

    [Recipes]
    internal static IEnumerable<Recipe> All() => [Sounds.Recipe(Sounds.Folder + "ambience_front", Make, 2)];

    static Track Make(Random random)
    {
        var front = new Track(Seconds);

        // guns: a few batteries, each with its own distance, several rounds one after the other
        const int batteries = 8, fights = 10;
        for (var battery = 0; battery < batteries; battery++)
        {
            var far = random.Between(0.4, 1);
            var boom = Blasts.Charge(random, 2.6f, 4).LowPass(520 - 330 * far).LowPass(700 - 400 * far);
            var at = (battery + random.NextDouble()) / batteries * Seconds;
            for (var round = random.Next(2, 6); round > 0; round--)
            {
                Around(front, boom, at, random.Between(0.5, 1) * (1.1f - 0.7f * far));
                at += random.Between(0.7, 3.2);
            }
        }

        // small arms: bursts and single shots, with nothing left above the tone of speech
        for (var fight = 0; fight < fights; fight++)
        {
            var machineGun = fight % 3 != 2;
            var shot = Gunshots.Shot(machineGun ? "vask_mgx5" : "ak", random).LowPass(random.Between(650, 1300)).LowPass(1500);
            var (at, level) = ((fight + random.NextDouble()) / fights * Seconds, random.Between(0.12, 0.34));
            for (var burst = random.Next(1, 4); burst > 0; burst--)
            {
                for (var round = machineGun ? random.Next(4, 13) : random.Next(1, 4); round > 0; round--)
                {
                    Around(front, shot, at, level * random.Between(0.85, 1));
                    at += machineGun ? 0.092 + random.NextDouble() * 0.003 : random.Between(0.2, 0.7);
                }
                at += random.Between(0.5, 1.8);
            }
        }

        // the wind swells and falls a whole number of times, so the end meets the beginning
        var wind = Track.Noise(Seconds + 1, random).Band(60, 380);
        wind.Shape(t => 0.012 * (1 + 0.5 * Math.Sin(t / Seconds * 3 * Math.Tau) + 0.3 * Math.Sin(t / Seconds * 7 * Math.Tau)));
        var seam = new Track(Seconds);
        for (var i = 0; i < seam.Samples.Length; i++)
        {
            var into = Math.Min((float)i / Track.Rate, 1);
            seam.Samples[i] = wind.Samples[i] * MathF.Sqrt(into)
                + (into < 1 ? wind.Samples[i + seam.Samples.Length] * MathF.Sqrt(1 - into) : 0);
        }
        return front.Add(seam).Drive(2.5f).Times(0.7f);
    }

    /// <summary>What runs over the end goes on at the beginning.</summary>
    static void Around(Track loop, Track sound, double at, float level)
    {
        at %= loop.Seconds;
        loop.Add(sound, at, level).Add(sound, at - loop.Seconds, level);
    }
}
