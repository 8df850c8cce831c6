namespace Lorvex.Art;

/// <summary>A weapon in the hands: shouldered and lowered, taken from the back, loaded with single cartridges.</summary>
static class HandlingSounds
{
    [Recipes]
    internal static IEnumerable<Recipe> All() =>
    [
        .. Sounds.Variants("Handling/raise", 1, 3, random => Moved(random, 0.1, 0.2f).Finish(-31)),
        .. Sounds.Variants("Handling/lower", 1, 3, random => Moved(random, 0.14, 0.12f).Finish(-33)),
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
}
