/*
 * Makes the vehicle and drone sounds, of two kinds. Doors, hatches, bumps and crashes are single
 * events: pieces are laid into a track at fixed or drawn times, and Finish fades the end and sets
 * the loudness. The rest are loops, whose end must meet their beginning, so they avoid that fade,
 * and their hums and patterns fit a whole number of times into the length. A change to a loop's
 * length or to one of its counts has to keep that. All draws of one file come from one Random, so
 * their order is part of the sound.
 */
namespace Lorvex.Art;

/// <summary>What one hears of vehicles besides their engines: tyres and belts, doors, springs, rotors, and the small ones that
/// buzz.</summary>
static class VehicleSounds
{
    /// <summary>
    /// For Sounds.Recipe only, which takes a full path. Sounds.Variants puts Sounds.Folder in front
    /// by itself, so its names begin at "Vehicles/".
    /// </summary>
    const string Folder = Sounds.Folder + "Vehicles/";

    [Recipes]
    internal static IEnumerable<Recipe> All() =>
    [
        Sounds.Recipe(Folder + "tyres_earth", random => Rolls(random, 70, 900, 150, 0.5f, 0.14f).Level(-23), 0.4f),
        Sounds.Recipe(Folder + "tyres_hard", random => Rolls(random, 160, 2600, 40, 0.2f, 0.02f).Level(-24), 0.4f),
        Sounds.Recipe(Folder + "tyres_mud", random => Rolls(random, 60, 1500, 90, 0.3f, 0.05f, wet: true).Level(-22), 0.4f),
        Sounds.Recipe(Folder + "tracks", Links, 0.5f), Sounds.Recipe(Folder + "turret", Whirr, 0.3f),
            Sounds.Recipe(Folder + "skid", Skid, 0.3f),
        Sounds.Recipe(Folder + "rotor", Rotor, 0.4f), Sounds.Recipe(Folder + "turbine", Turbine, 0.4f),
        Sounds.Recipe(Sounds.Folder + "Drones/buzz", Buzz, 0.2f), Sounds.Recipe(Sounds.Folder + "Drones/strike", Strike, 0.2f),
        .. Sounds.Variants("Vehicles/door", 1, 3, random =>
        {
            // the latch, then the leaf in its rubber, the pane in the leaf
            var door = new Track(0.75);
            // Times are seconds from the start of the track. The pieces are summed, so they may
            // overlap, but those that take random must keep their order or the files change.
            door.Strike(0.02, Matter.Steel, 0.35f, random, 1.6f, 0.6f).Thump(0.05, 150, 72, 0.03, 1)
                .Rush(0.045, 0.003, 0.02, 200, 2600, 0.8f, random);
            return door.Strike(0.052, Matter.Sheet, 0.35f, random, 1.3f, 0.5f).Strike(0.085, Matter.Steel, 0.2f, random, 1.2f, 0.6f)
                .Strike(0.11, Matter.Glass, 0.03f, random)
                .Finish(-17, 0.2);
        }),
        .. Sounds.Variants("Vehicles/hatch", 1, 2, random =>
        {
            var hatch = new Track(1.4);
            // The scrape swells from 0.02 on and is still sounding when the lid slams at 0.3.
            hatch.Rush(0.02, 0.06, 0.07, 500, 2600, 0.16f, random).Thump(0.3, 120, 58, 0.05, 1)
                .Strike(0.3, Matter.Steel, 0.8f, random, 4.5f, 0.9f).Strike(0.302, Matter.Sheet, 0.5f, random, 1.1f, 0.8f);
            // Two weaker knocks follow the slam. The fade covers the last 0.5 of 1.4 seconds, so
            // it begins at 0.9, after the last knock has struck.
            return hatch.Strike(0.39, Matter.Steel, 0.3f, random, 3.2f, 0.6f).Strike(0.62, Matter.Steel, 0.3f, random, 1.8f, 0.7f)
                .Finish(-15, 0.5);
        }),
        .. Sounds.Variants("Vehicles/bump", 1, 3, random =>
        {
            var bump = new Track(0.9);
            // Drawn once and shared, so that the rebound belongs to the same body: with 50 Hz the
            // first thump sinks from 100 to 50 and the second from 80 to 45.
            var deep = random.Between(38, 64);
            bump.Thump(0.01, deep * 2, deep, random.Between(0.035, 0.07), 1)
                .Thump(random.Between(0.12, 0.26), deep * 1.6f, deep * 0.9f, 0.04, random.Between(0.2, 0.6))
                .Rush(0.01, 0.004, 0.03, 120, 1500, 0.5f, random).Strike(0.014, Matter.Sheet, 0.25f, random, 1.8f, 0.4f);
            bump.Scatter(9, 0.03, 0.3, random, at => bump.Strike(at, random.Next(2) == 0 ? Matter.Steel : Matter.Plastic,
                random.Between(0.03, 0.14), random, random.Between(0.8, 2.4), 0.5f));
            return bump.Finish(-18, 0.25);
        }),
        .. Sounds.Variants("Vehicles/crash", 1, 3, random =>
        {
            var crash = new Track(2);
            crash.Thump(0.01, 130, 48, 0.09, 1.2f).Rush(0.01, 0.002, 0.05, 150, 5200, 1.1f, random);
            // The delay is drawn for each sheet and multiplied by i: the first is struck at 0.012
            // exactly, the fifth between 0.028 and 0.132, and a later one may well come before an
            // earlier.
            for (var i = 0; i < 5; i++) crash.Strike(0.012 + i * random.Between(0.004, 0.03), Matter.Sheet, random.Between(0.3, 0.7),
                random, random.Between(0.7, 2.2));
            crash.Scatter(26, 0.03, 0.7, random,
                at => crash.Strike(at, random.Next(3) switch { 0 => Matter.Glass, 1 => Matter.Sheet, _ => Matter.Steel },
                    random.Between(0.04, 0.25), random, random.Between(0.5, 1.8)));
            // Drive measures against the peak and lifts what lies below it: a sample at half the
            // peak comes out at 0.72 of the new one. Finish has to come after it, as Drive undoes
            // any level set before.
            return crash.Drive(1.6f).Finish(-11, 0.6);
        }),
    ];

    /// <summary>Rubber on ground: a rush, and what it runs over.</summary>
    static Track Rolls(Random random, float low, float high, int stones, float hard, float deep, bool wet = false)
    {
        // The 3 in the count of stones below is this length, which makes stones a number per
        // second; change both together.
        const double Seconds = 3;
        var rush = Loops.Hiss(Seconds, low, high, random);
        var lugs = 0.0;
        for (var i = 0; i < rush.Samples.Length; i++)
        {
            // lugs hum: a whole number of them in the loop
            lugs = (double)i / rush.Samples.Length * 150;
            // 150 lugs in 3 seconds hum at 50 Hz, and the slower swing goes round three times,
            // once a second. The factor stays between 0.38 and 1.12, so it never turns the noise
            // over.
            rush.Samples[i] *= (float)(0.75 + 0.25 * Math.Sin(lugs * Math.Tau) + 0.12 * Math.Sin(lugs / 50 * Math.Tau));
        }
        var grit = Loops.Loop(Seconds, track =>
        {
            for (var i = 0; i < stones * 3; i++)
            {
                var at = random.NextDouble() * Seconds;
                if (wet) track.Bubble(at, random.Between(180, 900), random.Between(0.1, 0.4));
                else track.Rush(at, 0.001, random.Between(0.003, 0.012), 500, 5200, random.Between(0.1, hard), random);
                // About one stone in twelve also thuds. On earth, with deep at 0.14, its level
                // lies between 0.28 and 1.12; on hard ground between 0.04 and 0.16.
                if (random.Next(12) == 0) track.Thump(at, random.Between(90, 140), 55, 0.03, random.Between(0.5, 2) * deep * 4);
            }
        });
        // Both layers are brought to fixed peaks, 0.5 and 0.6, so hard and deep shape the balance
        // within the grit and not its share of the whole. The floor of 0.01 guards against
        // dividing by nothing when the grit is silent.
        return rush.Times(0.5f / rush.Peak).Add(grit, 0, 0.6f / MathF.Max(grit.Peak, 0.01f));
    }

    /// <summary>Links fall onto the wheels one after the other; dry bolts sing.</summary>
    static Track Links(Random random)
    {
        const double Seconds = 3.2;
        const int Count = 96;
        // ToArray fixes the six squeaks for the whole loop; without it each pass over them would
        // draw new ones. Link is a place among 24, and two squeaks may share one.
        var squeaks = Enumerable.Range(0, 6).Select(_ => (Tone: random.Between(900, 2500), Link: random.Next(Count / 4))).ToArray();
        return Loops.Loop(Seconds, track =>
        {
            for (var i = 0; i < Count; i++)
            {
                // Links are 33 ms apart and stray by 4 at most, so they stay in order.
                var at = i * Seconds / Count + random.Between(0, 0.004);
                track.Strike(at, Matter.Steel, random.Between(0.3, 0.6), random, random.Between(2.6, 4), 0.6f)
                    .Thump(at, 130, 60, 0.016, random.Between(0.3, 0.55))
                    .Rush(at, 0.002, 0.012, 300, 3400, random.Between(0.1, 0.25), random);
                // The pattern of squeaks comes back every 24 links, four times in the loop or
                // every 0.8 seconds. Count must stay divisible by 4 for it to close.
                foreach (var (tone, link) in squeaks)
                    if (i % (Count / 4) == link) Squeak(track, at, tone * random.Between(0.97, 1.04), random);
            }
        }).Round(track => track.Soften(4200)).Level(-18);
    }

    /// <summary>Steel slips on steel and catches again, hundreds of times a second.</summary>
    static void Squeak(Track track, double at, float tone, Random random)
    {
        var length = random.Between(0.05, 0.16);
        var start = (int)(at * Track.Rate);
        var phase = 0.0;
        var bend = random.Between(-0.2, 0.25);
        for (var i = 0; i < length * Track.Rate && start + i < track.Samples.Length; i++)
        {
            var t = i / (length * Track.Rate);
            // Phase is summed up step by step because the pitch slides, ending between 20% below
            // and 25% above where it began.
            phase += tone * (1 + bend * t) / Track.Rate;
            // The half sine over the length starts and ends at zero, so a squeak does not click.
            track.Samples[start + i] +=
                (float)((Math.Sin(phase * Math.Tau) + 0.4 * Math.Sin(phase * 2 * Math.Tau) + 0.2 * Math.Sin(phase * 3 * Math.Tau))
                    * Math.Sin(t * Math.PI) * 0.11);
        }
    }

    /// <summary>An electric motor through a gear ring.</summary>
    static Track Whirr(Random random)
    {
        const double Seconds = 2;
        var gears = Loops.Hiss(Seconds, 300, 2600, random);
        for (var i = 0; i < gears.Samples.Length; i++)
        {
            var t = (double)i / gears.Samples.Length;
            var teeth = t * 190;
            // t runs from 0 to 1 over the loop, so these are turns per loop and not Hz: over 2
            // seconds 620 gives 310 Hz. Whole numbers make the ends meet.
            var hum = Math.Sin(t * 620 * Math.Tau) * 0.5 + Math.Sin(t * 1240 * Math.Tau) * 0.25 + Math.Sin(t * 1900 * Math.Tau) * 0.12
                + Math.Sin(t * 200 * Math.Tau) * 0.4;
            // The third power narrows each tooth to a short peak, 95 a second, between 0.1 and
            // 0.24 of the noise.
            gears.Samples[i] = gears.Samples[i] * (float)(0.1 + 0.14 * Math.Pow(0.5 + 0.5 * Math.Sin(teeth * Math.Tau), 3))
                + (float)(hum * (0.22 + 0.05 * Math.Sin(t * 6 * Math.Tau)));
        }
        return gears.Level(-22);
    }

    static Track Skid(Random random)
    {
        const double Seconds = 2;
        var skid = Loops.Hiss(Seconds, 260, 3400, random).Times(0.4f);
        return skid.Add(Loops.Loop(Seconds, track => track.Scatter(240, 0, Seconds, random, at =>
            track.Rush(at, 0.002, random.Between(0.005, 0.02), 300, 4200, random.Between(0.1, 0.4),
            random)))).Level(-19);
    }

    /// <summary>Five blades, 192 turns a minute: sixteen slaps a second, none like the other.</summary>
    static Track Rotor(Random random)
    {
        const double Seconds = 2.5;
        return Loops.Loop(Seconds, track =>
        {
            for (var i = 0; i < 40; i++)
            {
                var at = i * Seconds / 40 + 0.002;
                // Each blade keeps its own strength from turn to turn, from about 0.84 to 1.16,
                // with a little chance on top. 40 slaps are eight whole turns of five blades;
                // another count must stay a multiple of 5.
                var level = (1 + 0.18f * MathF.Sin(i % 5 * 2.1f)) * random.Between(0.92, 1.05);
                track.Blast(at, 0.007, level).Thump(at, 74, 34, 0.03, level * 0.9f)
                    .Rush(at, 0.012, 0.022, 130, 1500, level * 0.35f, random);
            }
        }).Round(track => track.Soften(900)).Drive(1.5f).Level(-15);
    }

    static Track Turbine(Random random)
    {
        const double Seconds = 2.5;
        var turbine = Loops.Hiss(Seconds, 700, 7000, random).Times(0.22f);
        for (var i = 0; i < turbine.Samples.Length; i++)
        {
            var t = (double)i / turbine.Samples.Length;
            // Turns per loop again: 5210 over 2.5 seconds is 2084 Hz. The neighbour at 5245 beats
            // against it 14 times a second, and the shared slow term makes all of them waver
            // together.
            foreach (var (tone, level) in new[] { (5210, 0.05), (5245, 0.04), (10350, 0.03), (2260, 0.045), (1130, 0.03) })
                turbine.Samples[i] += (float)(level * Math.Sin(t * tone * Math.Tau + 1.5 * Math.Sin(t * 2 * Math.Tau)));
        }
        return turbine.Level(-20);
    }

    /// <summary>Four small propellers that are never quite as fast as each other.</summary>
    static Track Buzz(Random random)
    {
        // One second long, so the whole-numbered tones below are Hz and each ends where it began.
        var buzz = new Track(1);
        var noise = 0.0;
        for (var i = 0; i < buzz.Samples.Length; i++)
        {
            var t = (double)i / buzz.Samples.Length;
            var sum = 0.0;
            // each in its own place of a turn: else all four would click together once a second
            foreach (var (tone, ahead) in new[] { (380, 0.1), (391, 0.37), (403, 0.62), (417, 0.88) })
                sum += 2 * ((tone * t + ahead) % 1) - 1 + 0.55 * Math.Sin(Math.Tau * 2 * tone * t) + 0.3
                    * Math.Sin(Math.Tau * 3 * tone * t) + 0.18 * Math.Sin(Math.Tau * 5 * tone * t);
            noise = 0.75 * noise + 0.25 * (2 * random.NextDouble() - 1);
            // The four voices together can reach 1.06 and the noise adds up to 0.12, so the clamp
            // is needed. No Level follows: these factors set the loudness.
            buzz.Samples[i] = (float)Math.Clamp(0.13 * sum + 0.12 * noise, -1, 1);
        }
        return buzz.Times(0.9f);
    }

    /// <summary>A moped in the sky: two strokes, one cylinder, heard for minutes.</summary>
    static Track Strike(Random random)
    {
        var strike = new Track(2);
        var phase = 0.0;
        var smooth = 0.0;
        // begun a little early: what smooths it is warm by then
        for (var i = -2000; i < strike.Samples.Length; i++)
        {
            // the swing of its speed comes to nothing at the end, and so do its strokes
            phase += (92 + 6 * Math.Sin(Math.PI * i / (Track.Rate / 2.0))) / Track.Rate;
            phase -= Math.Floor(phase);
            // A short push in the first 18% of a stroke, a ramp across all of it, and noise. The
            // sum stays within about 0.56 either way, so nothing has to be clamped.
            var raw = (phase < 0.18 ? 0.35 : -0.07) + 0.45 * (2 * phase - 1) + 0.18 * (2 * random.NextDouble() - 1);
            smooth += 0.14 * (raw - smooth);
            if (i >= 0) strike.Samples[i] = (float)(0.9 * smooth);
        }
        return strike;
    }
}
