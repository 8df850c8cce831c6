namespace Lorvex.Art;

/// <summary>
/// Engines at 1500 revolutions a minute, idling along and pulling hard: the game plays them faster and slower and mixes the two. Each
/// cylinder
/// fires once in two turns, and no two of them sound alike.
/// </summary>
static class Engines
{
    /// <param name="Pipe">The tone of its exhaust, Hz.</param>
    /// <param name="Knock">How much one hears of the fuel that goes off.</param>
    /// <param name="Lump">How uneven its cylinders are.</param>
    sealed record Engine(string Name, int Cylinders, float Pipe, float Knock, float Lump, float Whistle, float Rattle);

    static readonly Engine[] all =
    [
        new("light", 8, 92, 0.55f, 0.3f, 0, 0.25f), new("truck", 8, 68, 0.9f, 0.4f, 2600, 0.4f),
            new("tank", 12, 52, 0.6f, 0.3f, 1900, 0.8f),
    ];

    // Two turns take 80 ms; so many of them make a loop.
    const double Cycle = 0.08;
    const int Cycles = 40;

    [Recipes]
    internal static IEnumerable<Recipe> All() => all.SelectMany(engine => new[]
    {
        Sounds.Recipe($"{Sounds.Folder}Vehicles/engine_{engine.Name}", random => Runs(engine, 0, random).Level(-19), 0.4f),
        Sounds.Recipe($"{Sounds.Folder}Vehicles/engine_{engine.Name}_load", random => Runs(engine, 1, random).Level(-15), 0.4f),
        Sounds.Recipe($"{Sounds.Folder}Vehicles/start_{engine.Name}", random => Starts(engine, random), 0.4f),
    });

    /// <param name="load">0 to 1.</param>
    static Track Runs(Engine engine, float load, Random random)
    {
        var seconds = Cycle * Cycles;
        // what differs between cylinders stays with them
        var strength = Enumerable.Range(0, engine.Cylinders).Select(_ => 1 + engine.Lump * random.Between(-1, 1)).ToArray();
        var late = Enumerable.Range(0, engine.Cylinders).Select(_ => random.Between(-1, 1) * 0.0016f * engine.Lump).ToArray();
        var pulses = new List<(double At, float Level)>();
        var knocks = new Track(seconds);
        for (var cycle = 0; cycle < Cycles; cycle++)
            for (var i = 0; i < engine.Cylinders; i++)
                pulses.Add(((cycle + (double)i / engine.Cylinders) * Cycle + late[i] + 0.003, strength[i] * random.Between(0.9, 1.1)));

        var exhaust = Loops.Loop(seconds, track =>
        {
            foreach (var (at, level) in pulses)
                track.Blast(at, 0.0022 + 0.0008 * (1 - load), level).Ring(at + 0.001, engine.Pipe, 0.022, level * 0.5f)
                    .Ring(at + 0.001, engine.Pipe * 2.7, 0.009, level * (0.2f + 0.2f * load));
        }).Round(track => track.LowPass(650 + 1000 * load).Soften(900 + 900 * load));

        // diesel goes off with a knock, valves tick, all of it shakes the bonnet
        knocks = Loops.Loop(seconds, track =>
        {
            foreach (var (at, level) in pulses)
                foreach (var (tone, share) in new[] { (820f, 1f), (1340, 0.7f), (2210, 0.5f), (3480, 0.3f) })
                    track.Ring(at + random.Between(0, 0.0012), tone * random.Between(0.96, 1.04), 0.0035, level * share * engine.Knock
                        * random.Between(0.6, 1));
        }).Round(track => track.Soften(5200));
        var ticks = Loops.Loop(seconds, track =>
        {
            for (var i = 0; i < Cycles * engine.Cylinders * 2; i++)
                track.Ring(i * Cycle / engine.Cylinders / 2 + random.Between(0, 0.0008), random.Between(2900, 5200), 0.0016,
                    random.Between(0.05, 0.16) * engine.Rattle);
        });

        // air rushes in with every stroke; a fan, a blower, gears
        var air = Loops.Hiss(seconds, 180, 1500 + 1500 * load, random);
        for (var i = 0; i < air.Samples.Length; i++)
        {
            var stroke = (double)i / Track.Rate / Cycle * engine.Cylinders;
            air.Samples[i] *= (float)(0.55 + 0.45 * Math.Cos(stroke * Math.Tau));
        }
        var whine = Loops.Loop(seconds, track =>
        {
            if (engine.Whistle == 0) return;
            // a whole number of turns fits in
            var tone = Math.Round(engine.Whistle * seconds) / seconds;
            for (var i = 0; i < (int)(seconds * Track.Rate); i++)
            {
                var t = (double)i / Track.Rate;
                track.Samples[i] = (float)(Math.Sin(t * tone * Math.Tau + 2.2 * Math.Sin(t / seconds * 3 * Math.Tau))
                    + 0.4 * Math.Sin(t * Math.Round(tone / 3.1 * seconds) / seconds * Math.Tau));
            }
        });
        return exhaust.Times(1 / MathF.Max(exhaust.Peak, 0.01f)).Add(knocks, 0, (0.62f - 0.2f * load) / MathF.Max(knocks.Peak, 0.01f))
            .Add(ticks, 0, 1.3f - 0.7f * load)
            .Add(air, 0, (0.1f + 0.22f * load) / MathF.Max(air.Peak, 0.01f)).Add(whine, 0, 0.006f + 0.016f * load)
                .Drive(1.1f + 0.9f * load);
    }

    /// <summary>The starter labours, the first cylinders catch, it runs up and settles.</summary>
    static Track Starts(Engine engine, Random random)
    {
        var heavy = engine.Cylinders / 8f;
        var start = new Track(2.6 + heavy * 0.5);
        start.Strike(0.01, Matter.Steel, 0.5f, random, 2, 0.7f);
        var phase = 0.0;
        var catches = 0.9 + heavy * 0.4;
        for (var i = 0; i < (int)((catches + 0.15) * Track.Rate); i++)
        {
            // it slows with every stroke that it presses together
            var t = (double)i / Track.Rate;
            var turn = 6.5 * t;
            phase += (310 + 60 * Math.Sin(turn * Math.Tau)) * Math.Min(t * 8, 1) / Track.Rate;
            start.Samples[i] += (float)((phase % 1 - 0.5) * 0.3 * (0.7 + 0.3 * Math.Cos(turn * Math.Tau))
                * Math.Min((catches + 0.15 - t) * 12, 1));
        }
        start.LowPass(2300);
        // then it fires, slowly at first
        var at = catches - 0.25;
        var beat = 0.085;
        while (at < start.Seconds - 0.05)
        {
            var level = random.Between(0.6, 1.1) * (float)Math.Min((at - catches + 0.5) * 1.6, 1);
            start.Blast(at, 0.0026, level).Ring(at, engine.Pipe, 0.024, level * 0.5f).Ring(at, 1300, 0.003, level * 0.12f * engine.Knock);
            beat = at < catches + 0.35 ? beat * 0.87 : Math.Min(beat * 1.06, 0.0165 * 8 / engine.Cylinders);
            beat = Math.Max(beat, 0.0085 * 8 / engine.Cylinders);
            at += beat * random.Between(0.96, 1.04);
        }
        return start.Soften(2600).Drive(1.6f).Finish(-17, 0.35);
    }
}
