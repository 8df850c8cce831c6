namespace Lorvex.Art;

/// <summary>What one hears below the earth when nobody speaks.</summary>
static class BunkerSounds
{
    [Recipes]
    internal static IEnumerable<Recipe> All() =>
    [
        Sounds.Recipe(Sounds.Folder + "Bunker/lamp", Lamp), Sounds.Recipe(Sounds.Folder + "Bunker/fire", Fire, 0.5f),
        Sounds.Recipe(Sounds.Folder + "Bunker/air", Air, 0.4f),
    ];

    /// <summary>Twice the current's beat, and what rattles along in the socket.</summary>
    static Track Lamp(Random random)
    {
        const double seconds = 2;
        var hum = new Track(seconds).Shape(static _ => 1);
        for (var i = 0; i < hum.Samples.Length; i++)
        {
            var t = (double)i / Track.Rate * Math.Tau;
            hum.Samples[i] = (float)(0.5 * Math.Sin(100 * t) + 0.22 * Math.Sin(200 * t + 0.4) + 0.3 * Math.Sin(300 * t + 1.1)
                + 0.08 * Math.Sin(500 * t + 0.2) + 0.05 * Math.Sin(700 * t));
        }
        return hum.Add(Loops.Hiss(seconds, 900, 3500, random).Shape(static t => 0.03 * (1 + Math.Sin(100 * Math.Tau * t)))).Level(-26);
    }

    /// <summary>Dry wood behind an iron door: it breathes, cracks and settles.</summary>
    static Track Fire(Random random)
    {
        const double seconds = 14;
        var fire = Loops.Loop(seconds, track =>
        {
            for (var at = 0.0; at < seconds; at += random.Between(0.03, 0.42))
            {
                // most are small; now and then a log gives way
                var level = 0.05f + 0.5f * MathF.Pow(random.NextSingle(), 5);
                track.Add(Track.Noise(0.09, random).Burst(0.0003, random.Between(0.002, 0.012))
                    .Band(random.Between(500, 1600), random.Between(3000, 9000)), at, level);
                if (level > 0.3f) track.Ring(at, random.Between(300, 700), 0.03, 0.12f);
            }
        });
        var breath = Loops.Hiss(seconds, 60, 420, random).Shape(t =>
            0.16 * (1 + 0.4 * Math.Sin(t / seconds * 5 * Math.Tau) + 0.25 * Math.Sin(t / seconds * 11 * Math.Tau + 1)));
        return fire.Add(breath).Level(-24);
    }

    /// <summary>A fan somewhere in the pipes.</summary>
    static Track Air(Random random)
    {
        const double seconds = 8;
        var air = Loops.Hiss(seconds, 90, 700, random).Shape(t => 0.2 * (1 + 0.12 * Math.Sin(t / seconds * 3 * Math.Tau)));
        for (var i = 0; i < air.Samples.Length; i++)
        {
            var t = (double)i / Track.Rate * Math.Tau;
            air.Samples[i] += (float)(0.05 * Math.Sin(47.5 * t) + 0.03 * Math.Sin(95 * t + 1) + 0.012 * Math.Sin(237.5 * t));
        }
        return air.Level(-28);
    }
}
