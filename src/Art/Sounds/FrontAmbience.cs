namespace Lorvex.Art;

/// <summary>
/// The war beyond the horizon, without a seam. It is heard from four sides, a quarter of the loop apart, so each quarter is a
/// sector of the front with something else going on: what thudded in the north comes from the east next time.
/// </summary>
static class FrontAmbience
{
    const double Quarter = 30;
    const double Seconds = 4 * Quarter;

    /// <summary>
    /// Nothing out there is higher than 8,000 Hz, so every third sample is enough. Until it is written, all of it runs three times as
    /// fast: seconds are divided, corners multiplied.
    /// </summary>
    const int Thin = 3;

    [Recipes]
    internal static IEnumerable<Recipe> All() => [new(Sounds.Folder + "ambience_front",
        work => work.Save(".wav", Make(Sounds.Chance("ambience_front")).ToWav(Track.Rate / Thin)), 0.8f)];

    /// <summary>How often guns fire there, machine guns and rifles, and how near they are (0..1).</summary>
    static readonly (int Salvos, int Bursts, int Shots, float Near)[] sectors =
        [(5, 1, 1, 0.5f), (1, 7, 3, 0.9f), (0, 0, 5, 0.3f), (2, 3, 2, 0.6f)];

    static Track Make(Random random)
    {
        var front = new Track(Seconds / Thin);
        Track[] guns = [.. Enumerable.Range(0, 3).Select(far =>
            Blasts.Charge(random, 2.6f, 4).LowPass(560 - 130 * far).LowPass(900 - 200 * far).Thin(Thin))];
        // what lies nearer has kept some of its crack
        Track[] machineGuns = [Far("vask_mgx5", 700), Far("vask_mgx5", 2200)], rifles = [Far("ak", 900), Far("m4", 2600)];

        foreach (var (number, (salvos, bursts, shots, near)) in sectors.Index())
        {
            double Sometime() => (number + random.NextDouble()) * Quarter;

            for (var salvo = 0; salvo < salvos; salvo++)
            {
                var gun = guns[random.Next(guns.Length)];
                var at = Sometime();
                var level = random.Between(0.4, 1.1);
                for (var round = random.Next(2, 7); round > 0; round--)
                {
                    Around(front, gun, at, level * random.Between(0.6, 1));
                    at += random.Between(0.5, 3.4);
                }
            }
            for (var burst = 0; burst < bursts; burst++)
            {
                var gun = machineGuns[random.NextSingle() < near ? 1 : 0];
                var at = Sometime();
                var level = near * random.Between(0.15, 0.4);
                var pace = random.Between(0.075, 0.105);
                for (var round = random.Next(3, 15); round > 0; round--)
                {
                    Around(front, gun, at, level * random.Between(0.85, 1));
                    at += pace + random.NextDouble() * 0.003;
                }
            }
            for (var shot = 0; shot < shots; shot++)
                Around(front, rifles[random.Next(rifles.Length)], Sometime(), near * random.Between(0.12, 0.35));
        }
        return front.Add(Wind(random)).Drive(2.5f).Times(0.45f);

        Track Far(string gun, float corner) => Gunshots.Shot(gun, random).Soften(corner).Thin(Thin);
    }

    /// <summary>It swells and falls a whole number of times, so the end meets the beginning; dry grass hisses in its gusts.</summary>
    static Track Wind(Random random)
    {
        const double quarter = Quarter / Thin;
        const double whole = Seconds / Thin;
        var wind = Loops.Hiss(quarter, 60 * Thin, 380 * Thin, random).Times(0.013f);
        wind.Add(Loops.Hiss(quarter, 2200 * Thin, 6500 * Thin, random)
            .Shape(t => Math.Pow(0.5 - 0.5 * Math.Cos(t / quarter * 5 * Math.Tau), 2)), 0, 0.004f);
        var all = new Track(whole);
        for (var i = 0; i < 4; i++) all.Add(wind, i * quarter);
        return all.Shape(t => 1 + 0.4 * Math.Sin(t / whole * 3 * Math.Tau) + 0.4 * Math.Sin(t / whole * 10 * Math.Tau));
    }

    /// <summary>What runs over the end goes on at the beginning.</summary>
    static void Around(Track loop, Track sound, double at, float level)
    {
        at = at / Thin % loop.Seconds;
        loop.Add(sound, at, level).Add(sound, at - loop.Seconds, level);
    }
}
