/*
 * Makes the models of logs, stumps and fallen boughs, each in a near and a far version. Logs and
 * stumps are laid out here by hand as pieces of wood and given their surface by Trees.Tube and
 * Trees.Splinters, while a bough is grown as a small tree, fleshed out by Trees.Flesh and then
 * laid down. Everything random comes from the seed in the table, so a model comes out the same
 * each time.
 */
namespace Lorvex.Art;

/// <summary>What lies about in a shelled wood: logs, stumps, boughs.</summary>
static class Timber
{
    /// <summary>
    /// Thick is the radius in metres at the thick end. The keys also choose which plants of
    /// LXMeasures.Nature get a recipe here.
    /// </summary>
    static readonly Dictionary<string, (string Bark, float Thick, int Seed)> kinds = new()
    {
        ["lx_branch_birch_a"] = ("birch", 0.035f, 3), ["lx_branch_oak_a"] = ("oak", 0.045f, 5), ["lx_branch_oak_b"] = ("oak", 0.03f, 8),
        ["lx_branch_poplar_a"] = ("poplar", 0.04f, 9),
        ["lx_log_birch_a"] = ("birch", 0.13f, 4), ["lx_log_oak_a"] = ("oak", 0.22f, 6), ["lx_log_pine_a"] = ("pine", 0.17f, 7),
        ["lx_log_poplar_a"] = ("poplar", 0.2f, 12),
        ["lx_stump_oak_a"] = ("oak", 0.27f, 13), ["lx_stump_pine_a"] = ("pine", 0.19f, 15), ["lx_stump_poplar_a"] = ("poplar", 0.23f, 16),
    };

    [Recipes]
    static IEnumerable<Recipe> All() => LXMeasures.Nature.Where(plant => kinds.ContainsKey(plant.Name))
        .Select(plant => new Recipe("Lorvex/Models/Nature/" + plant.Name, work =>
    {
        var (bark, thick, seed) = kinds[plant.Name];
        // The second piece of the name decides: lx_log_oak_a gives "log". Whatever is neither log
        // nor stump becomes a bough.
        Func<bool, Shape> make = plant.Name.Split('_')[1] switch
        {
            "log" => far => Log(plant.Size.X, thick, seed, far),
            "stump" => far => Stump(plant.Size.Y, thick, seed, far),
            _ => far => Bough(bark, plant.Size.X, thick, seed, far),
        };
        var materials = Trees.Materials(work, bark, bark);
        // Materials makes a new bark material at each call, so this replaces its 0.13 without
        // touching the standing trees.
        materials[0].Set("_Level", 1);
        Plants.Save(work, plant, materials, make(false), make(true));
    }));

    /// <summary>Lies along x: torn at one end, sawn at the other, with the stubs of its limbs.</summary>
    static Shape Log(float length, float thick, int seed, bool far)
    {
        var random = new Random(seed);
        var shape = new Shape().Use("bark");
        // The line stops at 0.47 of the length to either side, which leaves room for the
        // splinters, and runs about one radius up so that the log rests on the ground.
        var path = Enumerable.Range(0, 7)
            .Select(i => new Vector3((i / 6f - 0.5f) * length * 0.94f, thick + 0.05f * MathF.Sin(i * 1.3f + seed),
                0.08f * MathF.Sin(i * 0.9f + seed))).ToArray();
        // Order 1 although it is a trunk: with 0, Tube would flare and darken the sawn end like
        // the foot of a standing tree. The radius shrinks to 0.7 of thick at the torn end.
        var log = new TreeSkeleton.Wood(path, [.. path.Select((_, i) => thick * (1 - i * 0.05f))], 1, Torn: true);
        Trees.Tube(shape, log, far ? 6 : 11, far ? 2 : 1);
        Trees.Splinters(shape, log, random, far);
        Sawn(shape, path[0], (path[0] - path[1]).Normalised, thick, far ? 6 : 11);
        for (var i = 0; i < 4; i++)
        {
            var at = Vector3.Lerp(path[1 + i], path[2 + i], random.NextSingle());
            // Half a turn keeps the sine from going negative, so stubs point up or sideways and
            // not into the ground.
            var (sin, cos) = MathF.SinCos(random.NextSingle() * MathF.PI);
            var way = new Vector3(0.5f, sin, cos).Normalised;
            var stub = new TreeSkeleton.Wood([at, at + way * thick * 1.3f, at + way * thick * (1.7f + random.NextSingle())],
                [thick * 0.35f, thick * 0.27f, thick * 0.22f], 1, Torn: true);
            Trees.Tube(shape, stub, far ? 3 : 5, 1);
            Trees.Splinters(shape, stub, random, far);
        }
        return shape.Use("twigs");
    }

    static Shape Stump(float tall, float thick, int seed, bool far)
    {
        var random = new Random(seed);
        var shape = new Shape().Use("bark");
        var path = Enumerable.Range(0, 4).Select(i => new Vector3(0.008f * i * i, tall * 0.72f * i / 3, 0)).ToArray();
        // Order 0 makes Tube spread and darken the foot. The path ends at 0.72 of the height; the
        // splinters rise above that.
        var stump = new TreeSkeleton.Wood(path, [thick, thick * 0.88f, thick * 0.84f, thick * 0.82f], 0, Torn: true);
        Trees.Tube(shape, stump, far ? 6 : 12, 1);
        Trees.Splinters(shape, stump, random, far);
        // roots run out into the ground
        for (var i = 0; i < 5; i++)
        {
            // Each root has its own fifth of the circle and strays over 0.6 of it at most, so
            // neighbours stay at least 29 degrees apart.
            var (sin, cos) = MathF.SinCos((i + random.NextSingle() * 0.6f) * MathF.Tau / 5);
            var outward = new Vector3(cos, 0, sin);
            var root = new TreeSkeleton.Wood([outward * thick * 0.6f + new Vector3(0, thick * 0.55f, 0), outward * thick * 1.5f
                + new Vector3(0, thick * 0.12f, 0), outward * thick * 2.3f], [thick * 0.4f, thick * 0.25f, thick * 0.07f], 1);
            Trees.Tube(shape, root, far ? 3 : 6, 1);
        }
        return shape.Use("twigs");
    }

    /// <summary>A limb with all its twigs, pressed to the ground by its own weight.</summary>
    static Shape Bough(string bark, float length, float thick, int seed, bool far)
    {
        // TreeSkeleton multiplies Thick by the height, here the length, so dividing first brings
        // the radius back to thick.
        var growth = new Growth(bark, bark, thick / length, 0.2f, 9, (50, 30), (0.42f, 0.4f, 0.2f), 0, 0.3f, 2, 3, 0.7f);
        var bough = Trees.Flesh(new TreeSkeleton(growth, length, seed), far, seed);
        // The turn must come first, since only then is Y the height above the ground. What stands
        // up is halved, and what would reach 1 m below ground is pressed to 4 cm. The move then
        // centres the bough on its length.
        return bough.Turn(Rotations.Euler(0, 0, 90)).Bend(at => at with { Y = at.Y > 0 ? at.Y * 0.5f : at.Y * 0.04f })
            .Move(length / 2, 0, 0);
    }

    /// <summary>The cut through a trunk, where its rings show.</summary>
    static void Sawn(Shape shape, Vector3 middle, Vector3 way, float thick, int sides)
    {
        var above = Vector3.Cross(way, Vector3.UnitZ).Normalised;
        var beside = Vector3.Cross(way, above);
        var first = shape.Corners.Count;
        shape.Corner(middle, new(Trees.Torn, 0.05f), way);
        // The last corner repeats the place of the first but has its own spot in the picture, so
        // the picture does not run backwards across the last slice.
        for (var i = 0; i <= sides; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / sides);
            shape.Corner(middle + (above * cos + beside * sin) * thick * 1.01f,
                new(Trees.Torn + Trees.TornWide * 0.5f, 0.05f + 0.02f * i), way);
            if (i > 0) shape.Triangle(first, first + i, first + i + 1);
        }
    }
}
