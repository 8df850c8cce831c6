namespace Lorvex.Art;

/// <summary>What comes down on the ground: a man with all he carries, a long gun; and the dry click of an empty one.</summary>
static class Falls
{
    [Recipes]
    internal static IEnumerable<Recipe> All() =>
    [
        .. Sounds.Variants("Falls/body", 1, 5, Body),
        .. Sounds.Variants("Falls/down", 1, 4, Rifle),
        .. Sounds.Variants("Falls/rifle", 1, 4, Knock),
        // small, heavy and hollow
        .. Sounds.Variants("Falls/grenade", 1, 4, random =>
            new Track(0.25).Thump(0.001, 230, 110, 0.012, 0.5f).Rush(0.0008, 0.0005, 0.009, 300, 3400, 0.4f, random)
                .Strike(0.0012, Matter.Steel, 0.55f, random, random.Between(0.65, 0.85), 0.7f).Finish(-20)),
        .. Sounds.Variants("Falls/click", 1, 3, random =>
            new Track(0.09).Strike(0.0005, Matter.Steel, 0.7f, random, 0.7f, 0.7f).Strike(0.006, Matter.Steel, 0.25f, random, 1.1f, 0.5f)
                .Finish(-24, 0.03)),
    ];

    /// <summary>The trunk, then what lies on it: pouches, magazines, cloth. Small loudspeakers leave nothing but these.</summary>
    static Track Body(Random random)
    {
        var fall = new Track(0.6);
        fall.Thump(0.001, 170, random.Between(50, 62), 0.035, 0.6f).Rush(0.0005, 0.003, 0.026, 160, 1500, 1.8f, random);
        fall.Thump(random.Between(0.06, 0.11), 140, 70, 0.022, 0.3f).Rush(0.03, 0.02, 0.05, 600, 4200, 0.4f, random);
        fall.Scatter(7, 0.01, 0.2, random, at => fall.Strike(at, Matter.Plastic, random.Between(0.08, 0.25), random,
            random.Between(0.8, 1.6), 0.4f));
        return fall.Finish(-15);
    }

    /// <summary>Stock first, then the barrel; the sling's swivels ring after.</summary>
    static Track Rifle(Random random)
    {
        var drop = new Track(0.7);
        foreach (var (at, level) in (ReadOnlySpan<(double, float)>)[(0.001, 1), (random.Between(0.07, 0.13), 0.6f),
            (random.Between(0.2, 0.28), 0.2f)])
        {
            drop.Thump(at, 170, 80, 0.014, 0.5f * level).Rush(at, 0.0005, 0.01, 200, 2400, 0.5f * level, random);
            drop.Strike(at + 0.001, Matter.Steel, 0.45f * level, random, random.Between(1.3, 1.9), 0.6f)
                .Strike(at, Matter.Plastic, 0.4f * level, random, 1.5f, 0.5f);
        }
        drop.Scatter(5, 0.02, 0.3, random, at => drop.Strike(at, Matter.Steel, 0.05f, random, random.Between(0.3, 0.6), 0.5f));
        return drop.Finish(-18);
    }

    /// <summary>It bounces, or knocks against what lies there: one end of it, once.</summary>
    static Track Knock(Random random)
    {
        var knock = new Track(0.35);
        knock.Thump(0.001, 190, 95, 0.01, 0.35f).Rush(0.001, 0.0005, 0.008, 300, 2600, 0.35f, random)
            .Strike(0.002, Matter.Steel, 0.4f, random, random.Between(0.9, 1.5), 0.6f)
            .Strike(0.001, Matter.Plastic, 0.4f, random, random.Between(1.1, 1.5), 0.5f);
        knock.Scatter(2, 0.03, 0.14, random, at => knock.Strike(at, Matter.Steel, 0.05f, random, random.Between(0.3, 0.6), 0.5f));
        return knock.Finish(-22);
    }
}
