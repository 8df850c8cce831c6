namespace Lorvex.Art;

/// <summary>Bullets that strike something, and somebody.</summary>
static class Impacts
{
    static readonly (string Surface, float Loudness, double Seconds, Action<Track, Random> Hit)[] surfaces =
    [
        ("Dirt", -15, 0.7, (hit, random) =>
        {
            hit.Thump(0.0003, 260, 85, 0.02, 0.8f).Rush(0.0002, 0.0002, 0.011, 80, 2600, 1, random);
            Blasts.Earth(hit, random, 0.05, 0.45, 26, 0.07f);
        }),
        ("Mud", -16, 0.6, (hit, random) =>
        {
            hit.Thump(0.0003, 210, 90, 0.022, 0.8f).Rush(0.0002, 0.0004, 0.009, 150, 1700, 1.1f, random)
                .Rush(0.012, 0.004, 0.02, 500, 3000, 0.25f, random);
            hit.Scatter(9, 0.01, 0.16, random, at => hit.Bubble(at, random.Between(350, 1100), 0.13f));
            Blasts.Earth(hit, random, 0.12, 0.35, 9, 0.06f);
        }),
        ("Wood", -14, 0.5, (hit, random) =>
        {
            hit.Strike(0.0003, Matter.Plank, 1, random, 0.42f).Strike(0.0012, Matter.Plank, 0.5f, random, 0.24f)
                .Rush(0.0002, 0.0001, 0.003, 700, 7000, 0.9f, random);
            // splinters tear off
            hit.Scatter(12, 0.003, 0.05, random, at => hit.Rush(at, 0.0001, 0.0012, 1800, 8000, random.Between(0.1, 0.5), random));
            hit.Scatter(5, 0.12, 0.3, random, at => hit.Strike(at, Matter.Plank, 0.04f, random, 0.14f));
        }),
        ("Rock", -13, 0.7, (hit, random) =>
        {
            hit.Strike(0.0003, Matter.Stone, 1.3f, random, 1.3f).Rush(0.0002, 0.0001, 0.0035, 600, 11000, 1.1f, random)
                .Rush(0.003, 0.004, 0.03, 1500, 8000, 0.12f, random);
            hit.Scatter(22, 0.02, 0.5, random,
                at => hit.Strike(at, Matter.Stone, random.Between(0.02, 0.12), random, random.Between(0.4, 1.1)));
        }),
        ("Concrete", -13, 0.8, (hit, random) =>
        {
            hit.Thump(0.0003, 330, 140, 0.01, 0.5f).Strike(0.0003, Matter.Stone, 1, random, 2.2f)
                .Rush(0.0002, 0.0001, 0.006, 300, 7500, 1.1f, random);
            hit.Rush(0.004, 0.006, 0.045, 900, 6000, 0.13f, random);
            hit.Scatter(34, 0.03, 0.6, random, at => hit.Strike(at, Matter.Stone, random.Between(0.01, 0.09), random,
                random.Between(0.6, 1.9), 0.6f));
        }),
        ("Metal", -13, 0.8, (hit, random) =>
        {
            hit.Strike(0.0003, Matter.Sheet, 0.9f, random, 0.62f).Strike(0.0004, Matter.Steel, 0.8f, random, 1.4f)
                .Rush(0.0002, 0.0001, 0.0025, 1200, 14000, 0.8f, random);
        }),
        ("Glass", -15, 1, (hit, random) =>
        {
            hit.Strike(0.0003, Matter.Glass, 0.8f, random, 1.2f).Rush(0.0002, 0.0001, 0.004, 1800, 15000, 0.9f, random)
                .Rush(0.002, 0.003, 0.05, 3000, 14000, 0.25f, random);
            // the pane breaks, then the pieces land
            hit.Scatter(24, 0.004, 0.09, random,
                at => hit.Strike(at, Matter.Glass, random.Between(0.05, 0.3), random, random.Between(0.5, 1.3)));
            hit.Scatter(30, 0.24, 0.55, random, at => hit.Strike(at, Matter.Glass, random.Between(0.02, 0.15), random,
                random.Between(0.35, 0.9), 0.8f));
        }),
        ("Hedge", -18, 0.5, (hit, random) =>
        {
            hit.Strike(0.0003, Matter.Plank, 0.5f, random, 0.16f).Rush(0.0002, 0.0003, 0.008, 900, 7500, 0.7f, random);
            hit.Scatter(26, 0.004, 0.3, random, at => hit.Rush(at, 0.001, random.Between(0.002, 0.01), 1800, 9500,
                random.Between(0.04, 0.22), random));
        }),
        ("Water", -15, 0.9, (hit, random) =>
        {
            hit.Thump(0.0003, 420, 150, 0.014, 0.5f).Rush(0.0002, 0.0003, 0.014, 300, 6500, 0.9f, random).Bubble(0.03, 310, 0.35f);
            hit.Rush(0.03, 0.03, 0.09, 1200, 9000, 0.16f, random);
            // the spout falls back
            hit.Scatter(45, 0.12, 0.6, random, at => hit.Bubble(at, random.Between(700, 3800), random.Between(0.02, 0.12)));
        }),
        ("Sand", -17, 0.5, (hit, random) =>
        {
            hit.Thump(0.0003, 230, 95, 0.014, 0.6f).Rush(0.0002, 0.0006, 0.016, 200, 3800, 1, random)
                .Rush(0.02, 0.02, 0.06, 2200, 9500, 0.09f, random);
        }),
        ("Fabric", -16, 0.35, (hit, random) =>
        {
            hit.Thump(0.0003, 300, 110, 0.012, 0.7f).Rush(0.0002, 0.0002, 0.006, 250, 4200, 1, random)
                .Rush(0.008, 0.003, 0.014, 900, 4500, 0.2f, random);
        }),
    ];

    /// <summary>On each surface.</summary>
    const int Strikes = 6;

    [Recipes]
    internal static IEnumerable<Recipe> All() =>
    [
        .. from surface in surfaces
           from number in Enumerable.Range(1, Strikes)
           select Sounds.Recipe($"LXVfx/Audio/WAV/SFX_Tovrel_Shots_Squib_{surface.Surface}{(number > 1 ? $"_{number}" : "")}", random =>
           {
               var hit = new Track(surface.Seconds);
               surface.Hit(hit, random);
               // no two stones are equally large
               return hit.Slower(random.Between(0.85, 1.2)).Finish(surface.Loudness + random.Between(-1.5, 1));
           }),
        .. Sounds.Variants("Hit/hit_body", 1, 4, Struck),
        .. Sounds.Variants("Hit/hit_me", 1, 2, StruckMyself),
    ];

    /// <summary>Cloth, flesh, and the man behind them.</summary>
    static Track Struck(Random random)
    {
        var hit = new Track(0.4);
        hit.Thump(0.0003, random.Between(210, 260), random.Between(68, 84), 0.03, 0.9f);
        hit.Rush(0.0002, 0.0002, random.Between(0.005, 0.009), 280, 3300, 1, random);
        hit.Rush(random.Between(0.005, 0.011), 0.002, 0.012, 500, 2100, 0.5f, random);
        hit.Scatter(6, 0.008, 0.05, random, at => hit.Bubble(at, random.Between(300, 900), 0.12f));
        hit.Scatter(7, 0.03, 0.16, random, at => hit.Rush(at, 0.002, 0.008, 1200, 5500, 0.05f, random));
        return hit.Finish(-15);
    }

    /// <summary>Heard through one's own bones: no treble, a blow that fills the head, and a thin whistle that stays.</summary>
    static Track StruckMyself(Random random)
    {
        var hit = new Track(1.1);
        hit.Thump(0.0005, 190, random.Between(46, 56), 0.075, 1.2f).Rush(0.0003, 0.0008, 0.02, 60, 950, 1, random);
        hit.Thump(random.Between(0.05, 0.075), 90, 50, 0.04, 0.45f);
        var tone = random.Between(3300, 4300);
        hit.Ring(0.01, tone, 0.28, 0.03f).Ring(0.01, tone * 1.007, 0.25, 0.025f);
        return hit.Finish(-14, 0.4);
    }
}
