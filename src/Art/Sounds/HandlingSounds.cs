namespace Lorvex.Art;

/// <summary>A weapon in the hands: shouldered and lowered, taken from the back, loaded with single cartridges.</summary>
static class HandlingSounds
{
    [Recipes]
    internal static IEnumerable<Recipe> All() =>
    [
        .. Sounds.Variants("Handling/raise", 1, 3, random => Moved(random, 0.1, 0.2f).Finish(-28)),
        .. Sounds.Variants("Handling/lower", 1, 3, random => Moved(random, 0.14, 0.3f).Finish(-28)),
        .. Sounds.Variants("Handling/draw", 1, 3, random =>
        {
            // the sling slides over cloth, its swivels ring, a hand closes on the grip
            var draw = new Track(0.7);
            draw.Scatter(22, 0.01, 0.36, random, at => draw.Rush(at, 0.01, random.Between(0.02, 0.05), 500, 3800,
                random.Between(0.03, 0.1), random));
            draw.Scatter(4, 0.1, 0.3, random, at => draw.Strike(at, Matter.Steel, random.Between(0.05, 0.12), random,
                random.Between(0.4, 0.7), 0.4f));
            return draw.Thump(0.42, 240, 150, 0.014, 0.4f).Strike(0.42, Matter.Plastic, 0.4f, random, 1.3f, 0.7f).Finish(-25);
        }),
        .. Sounds.Variants("Handling/push", 1, 4, random =>
            new Track(0.25).Rush(0.001, 0.015, 0.03, 1400, 6000, 0.12f, random).Strike(0.05, Matter.Plastic, 0.4f, random, 1.1f, 0.7f)
                .Strike(0.056, Matter.Steel, 0.4f, random, 0.9f, 0.8f).Finish(-24)),
        .. Sounds.Variants("Handling/rack", 1, 3, random =>
            new Track(0.6).Rush(0.001, 0.03, 0.04, 1400, 6500, 0.2f, random).Strike(0.07, Matter.Steel, 0.6f, random, 1.6f, 0.8f)
                .Thump(0.07, 300, 160, 0.012, 0.5f)
                .Rush(0.16, 0.02, 0.04, 1400, 6500, 0.2f, random).Strike(0.22, Matter.Steel, 0.9f, random, 1.5f)
                .Thump(0.22, 320, 170, 0.012, 0.6f).Finish(-20)),
        .. Sounds.Variants("Handling/dig", 1, 4, Dig), .. Sounds.Variants("Handling/bandage", 1, 3, Dress),
    ];

    /// <summary>Cloth, and something loose that settles.</summary>
    static Track Moved(Random random, double settles, float loose)
    {
        var moved = new Track(0.4);
        moved.Scatter(12, 0.005, 0.16, random, at => moved.Rush(at, 0.008, random.Between(0.015, 0.04), 600, 3600,
            random.Between(0.04, 0.1), random));
        return moved.Strike(settles, Matter.Plastic, loose, random, 1.2f, 0.5f)
            .Strike(settles + 0.006, Matter.Steel, loose / 3, random, 0.6f, 0.4f);
    }

    /// <summary>The blade cuts through roots and grit, is torn out, and its load comes down aside.</summary>
    static Track Dig(Random random)
    {
        var dig = new Track(1.3);
        dig.Thump(0.2, 190, 90, 0.018, 0.5f).Rush(0.19, 0.012, 0.035, 350, 5200, 0.9f, random);
        dig.Scatter(14, 0.2, 0.1, random, at => dig.Strike(at, Matter.Stone, random.Between(0.05, 0.3), random,
            random.Between(0.5, 1.3), 0.7f));
        dig.Strike(0.21, Matter.Steel, 0.12f, random, 1.6f, 0.4f).Rush(0.42, 0.03, 0.05, 500, 3800, 0.35f, random);
        Blasts.Earth(dig, random, 0.78, 0.4, 34, 0.35f);
        return dig.Finish(-21);
    }

    static Track Dress(Random random)
    {
        var dress = new Track(2.4);
        dress.Rush(0.05, 0.03, 0.05, 1800, 9000, 0.45f, random);
        dress.Scatter(12, 0.05, 0.14, random, at => dress.Rush(at, 0.0006, 0.004, 2500, 9500, random.Between(0.1, 0.35), random));
        // round and round
        for (var turn = 0; turn < 5; turn++)
            dress.Rush(0.5 + turn * 0.34 + random.Between(0, 0.06), 0.05, 0.06, 700, 4200, random.Between(0.4, 0.65), random);
        return dress.Finish(-26, 0.2);
    }
}
