namespace Lorvex.Art;

/// <summary>
/// What hands do while they reload. The sound begins with the reload and runs beside it, so each part stands where the
/// hands are at that share of the time: magazine out at 0.18, in at 0.62 to 0.8, bolt back at 0.84, home at 0.93.
/// </summary>
static class Reloads
{
    // the game starts it this far into the reload
    const double Start = 0.01;

    delegate void Move(Track track, double at, Random random);

    static readonly (double Share, Move Move)[] magazine =
        [(0.12, Catch), (0.165, SlideOut), (0.38, Pouch), (0.5, Pouch), (0.68, Knock), (0.775, Seat), (0.85, Back), (0.92, Home)];

    static readonly (double Share, Move Move)[] pistol =
        [(0.13, Catch), (0.16, SlideOut), (0.42, Pouch), (0.7, Knock), (0.78, Seat), (0.91, Home)];

    static readonly (double Share, Move Move)[] boltAction =
        [(0.12, Catch), (0.17, SlideOut), (0.42, Pouch), (0.67, Knock), (0.77, Seat), (0.84, Catch), (0.86, Back),
            (0.9, Home), (0.925, Catch)];

    static readonly (double Share, Move Move)[] stripperClip =
        [(0.06, Catch), (0.1, Back), (0.36, Pouch), (0.5, Knock), (0.56, Push), (0.6, Push), (0.64, Push), (0.68, Push), (0.72, Push),
            (0.88, Home), (0.92, Catch)];

    static readonly (double Share, Move Move)[] shells =
        [(0.12, Pouch), (0.2, Push), (0.31, Push), (0.42, Push), (0.5, Pouch), (0.58, Push), (0.69, Push), (0.78, Push),
            (0.86, Back), (0.92, Home)];

    static readonly (double Share, Move Move)[] belt =
        [(0.08, Catch), (0.1, Knock), (0.17, SlideOut), (0.26, Knock), (0.4, Rounds), (0.52, Rounds), (0.62, Seat), (0.68, Rounds),
            (0.78, Seat), (0.86, Back), (0.92, Home)];

    static readonly (double Share, Move Move)[] revolver =
        [(0.1, Catch), (0.14, Knock), (0.22, Rounds), (0.42, Pouch), (0.6, Push), (0.7, Push), (0.76, Catch), (0.88, Seat)];

    static readonly (double Share, Move Move)[] rocket =
        [(0.3, Pouch), (0.44, Pouch), (0.68, Knock), (0.7, Back), (0.78, Seat), (0.88, Catch)];

    // seconds that a full reload takes, and how deep the weapon's metal sounds
    static readonly (string Key, double Seconds, float Size, (double, Move)[] Moves)[] weapons =
    [
        ("ak", 2.53, 1.15f, magazine), ("m4", 2.67, 0.9f, magazine), ("rpg", 4.17, 1.8f, rocket),
        ("vask_ak", 2.53, 1.15f, magazine), ("vask_mx16a4", 2.67, 0.9f, magazine), ("vask_asval", 2.83, 1.05f, magazine),
        ("vask_g3", 2.62, 1.25f, magazine), ("vask_mk14ebr", 2.67, 1.2f, magazine), ("vask_svd", 3.17, 1.2f, magazine),
        ("vask_mps5", 3, 0.9f, magazine), ("vask_pdw90", 3.25, 0.8f, magazine), ("vask_strikerv", 3, 0.85f, magazine),
        ("vask_drake12", 2.83, 1.3f, magazine), ("vask_mgx5", 6.15, 1.5f, belt), ("vask_l96x", 3.33, 1.2f, boltAction),
        ("vask_kar98k", 4.67, 1.2f, stripperClip), ("vask_kxg12", 4, 1.3f, shells), ("vask_rpg", 4.17, 1.8f, rocket),
        ("vask_x18", 2.32, 0.65f, pistol), ("vask_m1911", 2.5, 0.75f, pistol), ("vask_dgl50", 2.67, 0.9f, pistol),
        ("vask_viper357", 3, 0.75f, revolver),
    ];

    [Recipes]
    internal static IEnumerable<Recipe> All() => weapons.Select(weapon => Sounds.Recipe($"{Sounds.Folder}{weapon.Key}_reload", random =>
    {
        var reload = new Track(weapon.Seconds);
        foreach (var (share, move) in weapon.Moves)
        {
            // made apart, then tuned to the weapon's size by playing it slower
            var part = new Track(0.6);
            move(part, 0, random);
            reload.Add(part.Slower(weapon.Size), (share - Start) * weapon.Seconds + random.Between(-0.012, 0.012),
                random.Between(0.85, 1.1));
        }
        return reload.Finish(-20);
    }));

    /// <summary>A barrel that has fired too long, once it is silent.</summary>
    [Recipes]
    internal static IEnumerable<Recipe> Heat() => [Sounds.Recipe(Sounds.Folder + "overheat", random =>
    {
        const double Seconds = 1.8;
        var hiss = new Track(Seconds).Add(Track.Noise(Seconds, random).Band(3200, 9000)
            .Shape(t => (1 - Math.Exp(-t * 25)) * Math.Exp(-t * 2.4)), 0, 0.3f);
        return hiss.Scatter(22, 0.1, 1.5, random, when => hiss.Strike(when, Matter.Steel, random.Between(0.02, 0.08), random, 0.5f, 0.3f))
            .Finish(-26);
    })];

    static void Catch(Track track, double at, Random random) => track.Strike(at, Matter.Steel, 0.3f, random, 0.6f, 0.8f)
        .Strike(at + 0.016, Matter.Steel, 0.16f, random, 0.75f, 0.6f);

    static void SlideOut(Track track, double at, Random random)
    {
        Scrape(track, at, 0.05, 0.09f, random);
        track.Strike(at + 0.07, Matter.Plastic, 0.35f, random, 1.2f, 0.7f);
    }

    /// <summary>A hand in a pouch: cloth, a flap, something hard that knocks against the next magazine.</summary>
    static void Pouch(Track track, double at, Random random)
    {
        track.Scatter(16, at, 0.28, random, when => track.Rush(when, 0.004, random.Between(0.008, 0.03), 700, 4500,
            random.Between(0.02, 0.06), random));
        track.Strike(at + random.Between(0.1, 0.2), Matter.Plastic, 0.14f, random, 1.3f, 0.4f);
    }

    static void Knock(Track track, double at, Random random)
    {
        track.Strike(at, Matter.Plastic, 0.4f, random, 1.1f, 0.7f).Strike(at + 0.004, Matter.Steel, 0.15f, random, 1.3f, 0.6f);
        Scrape(track, at + 0.02, 0.06, 0.06f, random);
    }

    static void Seat(Track track, double at, Random random) =>
        track.Thump(at, 300, 170, 0.012, 0.5f).Strike(at, Matter.Plastic, 0.6f, random, 1.4f, 0.9f)
            .Strike(at + 0.003, Matter.Steel, 0.5f, random, 1.2f).Strike(at + 0.018, Matter.Steel, 0.2f, random, 0.7f);

    static void Back(Track track, double at, Random random)
    {
        Scrape(track, at, 0.07, 0.12f, random);
        track.Strike(at + 0.085, Matter.Steel, 0.5f, random, 1.3f, 0.8f);
    }

    static void Home(Track track, double at, Random random)
    {
        Scrape(track, at, 0.02, 0.12f, random);
        track.Strike(at + 0.026, Matter.Steel, 0.9f, random, 1.25f).Strike(at + 0.029, Matter.Sheet, 0.16f, random, 0.4f)
            .Thump(at + 0.026, 340, 190, 0.01, 0.4f);
    }

    static void Push(Track track, double at, Random random)
    {
        Scrape(track, at, 0.04, 0.05f, random);
        track.Strike(at + 0.05, Matter.Plastic, 0.4f, random, 0.9f, 0.7f).Strike(at + 0.056, Matter.Steel, 0.28f, random, 0.8f, 0.8f);
    }

    static void Rounds(Track track, double at, Random random) =>
        track.Scatter(12, at, 0.3, random, when => track.Strike(when, Matter.Brass, random.Between(0.04, 0.16), random,
            random.Between(0.9, 1.5), 0.6f));

    /// <summary>Metal on metal, in small jerks.</summary>
    static void Scrape(Track track, double at, double seconds, float level, Random random)
    {
        var jerk = random.Between(140, 230);
        track.Add(Track.Noise(seconds, random).Band(1400, 6500)
            .Shape(t => Math.Sin(Math.PI * t / seconds) * (0.6 + 0.4 * Math.Sin(t * jerk * Math.Tau))), at, level);
    }
}
