/*
 * Builds the footstep files, several for each ground. All goes through the table of grounds, and
 * each recipe lays a low thump into a fresh track, calls the ground's tread for the heel and
 * again, weaker, for the toe, then has Finish bring the sum to the ground's loudness. Treads only
 * add to the track, so weight counts as a proportion between heel and toe, not as a final level.
 * One Random, seeded from the file's path, runs through the whole step: a draw added or moved
 * changes what is drawn after it.
 */
namespace Lorvex.Art;

/// <summary>One step of a man in boots with thirty kilograms on his back: heel, sole, toe, each on what lies below.</summary>
static class Steps
{
    // a boot's heel, then its toe
    const double Toe = 0.085;

    /// <summary>
    /// Ground becomes part of the path and so of the seed: a new name means new sounds. A higher
    /// Count only adds files, since numbers run from 0 to Count - 1 and each is seeded by itself.
    /// Loudness is in dB, as Finish takes it.
    /// </summary>
    static readonly (string Ground, int Count, float Loudness, Action<Track, double, float, Random> Tread)[] grounds =
    [
        ("grass", 9, -15, Grass),
        ("gravel", 10, -13, Gravel),
        ("wood", 9, -13, Wood),
        ("boots", 9, -14, Concrete),
        ("metal", 8, -12, Metal),
        ("tile", 9, -13, Tile),
        ("water", 5, -13, Water),
    ];

    [Recipes]
    internal static IEnumerable<Recipe> All() =>
        grounds.SelectMany(ground => Sounds.Variants("Steps/" + ground.Ground, 0, ground.Count, random =>
        {
            var step = new Track(0.6);
            // Lands between 68 and 106 ms, counted from the start of the track and not from the
            // heel.
            var toe = Toe * random.Between(0.8, 1.25);
            // the whole man comes down on the heel; no louder than small loudspeakers leave something of the step
            step.Thump(0.001, 120, random.Between(58, 70), 0.014, 0.3f);
            ground.Tread(step, 0.001, 1, random);
            ground.Tread(step, toe, random.Between(0.35, 0.6), random);
            return step.Finish(ground.Loudness);
        }));

    static void Grass(Track step, double at, float weight, Random random)
    {
        step.Rush(at, 0.006, 0.022, 180, 1400, 0.3f * weight, random);
        // stalks bend, some break
        step.Scatter(26, at, 0.13, random, when =>
            step.Rush(when, 0.0015, random.Between(0.003, 0.014), random.Between(900, 2600), random.Between(4000, 9000),
                weight * random.Between(0.03, 0.16), random));
    }

    static void Gravel(Track step, double at, float weight, Random random)
    {
        step.Rush(at, 0.002, 0.018, 300, 2600, 0.35f * weight, random);
        // The square keeps most stones faint: half of them stay below a quarter of the full level.
        step.Scatter(48, at, 0.14, random, when =>
            step.Strike(when, Matter.Stone, weight * MathF.Pow(random.NextSingle(), 2) * 0.55f, random, random.Between(0.45, 1.7),
                random.Between(0.4, 1)));
    }

    static void Wood(Track step, double at, float weight, Random random)
    {
        // boards over a hollow knock
        var board = random.Between(0.85, 1.15);
        // A larger board sounds lower: 0.85 starts the thump at 506 Hz, 1.15 at 374. It is drawn
        // on each call, so heel and toe knock differently.
        step.Thump(at, 430 / board, 230 / board, 0.02, 0.9f * weight).Ring(at, 385 / board, 0.024, 0.45f * weight);
        step.Strike(at, Matter.Plank, weight, random, board, 0.55f);
        step.Strike(at + 0.004, Matter.Plank, weight * 0.35f, random, 0.5f, 0.6f);
        step.Rush(at, 0.002, 0.012, 700, 3500, 0.08f * weight, random);
    }

    static void Concrete(Track step, double at, float weight, Random random)
    {
        step.Rush(at, 0.0004, 0.005, 180, 2600, 0.9f * weight, random);
        step.Thump(at, 260, 130, 0.008, 0.6f * weight);
        Grit(step, at + 0.008, weight, random);
    }

    static void Tile(Track step, double at, float weight, Random random)
    {
        step.Rush(at, 0.0002, 0.0035, 350, 4500, 0.8f * weight, random);
        step.Strike(at, Matter.Stone, 0.5f * weight, random, 1.9f, 0.7f);
        step.Strike(at + 0.002, Matter.Glass, 0.09f * weight, random, 1.7f, 0.6f);
        Grit(step, at + 0.006, weight, random);
    }

    /// <summary>The sole turns on dust and crumbs.</summary>
    static void Grit(Track step, double at, float weight, Random random)
    {
        step.Rush(at, 0.012, 0.022, 1300, 5200, 0.07f * weight, random);
        step.Scatter(9, at, 0.07, random,
            when => step.Strike(when, Matter.Stone, 0.07f * weight * random.NextSingle(), random, 0.5f, 0.8f));
    }

    static void Metal(Track step, double at, float weight, Random random)
    {
        // a plate rings on under the boot
        var plate = random.Between(0.9, 1.25);
        step.Strike(at, Matter.Sheet, 0.9f * weight, random, plate, 0.5f);
        // The lowest ring would last 0.77 seconds, longer than the track; the fade in Finish keeps
        // the cut from clicking.
        step.Ring(at, 460 / plate, 0.11, 0.3f * weight).Ring(at, 1090 / plate, 0.085, 0.24f * weight)
            .Ring(at, 1730 / plate, 0.06, 0.16f * weight);
        step.Rush(at, 0.0005, 0.005, 250, 2600, 0.4f * weight, random);
        // it lies loose
        step.Strike(at + random.Between(0.012, 0.03), Matter.Steel, 0.12f * weight, random, 1.8f, 0.6f);
    }

    static void Water(Track step, double at, float weight, Random random)
    {
        step.Rush(at, 0.003, 0.03, 250, 3800, 0.5f * weight, random);
        step.Rush(at + 0.03, 0.03, 0.05, 700, 7000, 0.14f * weight, random);
        // Half the bubbles start within the first 74 ms of the 240. The latest starts about 0.36
        // seconds into the track and the deepest lasts 0.12, so they all die away before its end.
        step.Scatter(22, at + 0.01, 0.24, random, when => step.Bubble(when, random.Between(450, 2600), weight * random.Between(0.03, 0.2)));
    }
}
