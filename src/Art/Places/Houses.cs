/*
 * Turns each row of the village measures into a recipe that draws up one house and saves it. Make
 * finds the build method in a table by the row's name, runs it on a new House and hands the result
 * to HouseFile.Save. A build method calls Walls first, then adds roof, storey, rooms and rubble to
 * the same House. The plan is centred on the origin with the front at positive Z, and the measures
 * are typed anew in each call, so a change to width, depth, height or pitch has to be made in all
 * of them.
 */
namespace Lorvex.Art;

/// <summary>The houses of the villages, as the war left them. Each is drawn up from its walls, its roof and what happened to it.</summary>
static class Houses
{
    const int WearMap = 1024;

    /// <summary>
    /// Keys must equal the names in LXMeasures.Village: a row without an entry throws when its
    /// recipe runs, not when the recipes are listed. The flag stands apart from the build method,
    /// and HouseWear reads the flames that Burnt leaves in Smoked only where it is true.
    /// </summary>
    static readonly Dictionary<string, (Action<House> Build, bool Burnt)> all = new()
    {
        ["house_brick_a"] = (Silicate, false), ["house_brick_b"] = (Shot, false), ["house_clay_a"] = (Hut, false),
            ["house_clay_b"] = (Cookhouse, false),
        ["house_plaster_a"] = (Yellow, false), ["house_plaster_b"] = (Burnt, true), ["house_plaster_c"] = (Blue, false),
            ["house_wood_a"] = (Green, false), ["house_wood_b"] = (Barn, false),
    };

    /// <summary>
    /// Select is lazy and the lambda only holds its row, so listing the recipes builds no house.
    /// </summary>
    [Recipes]
    static IEnumerable<Recipe> All() => LXMeasures.Village.Select(row =>
        new Recipe("Lorvex/Models/Village/" + row.Name, work => Make(work, row), 8));

    // ---- the houses ----

    static readonly Vector2 Sheet = new(1.1f, 1.6f), Strip = new(1, 2.2f), Course = new(1, 0.66f);

    /// <summary>Four walls around the floor, the front first; what the openings say is built into them.</summary>
    public static void Walls(House house, float wide, float deep, float tall, float thick, string outside, string inside, string core,
        string frame, bool trim, float broken,
        Opening[] front, Opening[] back, Opening[] left, Opening[] right, Func<float, float>? frontTop = null, Func<float,
            float>? sideTop = null)
    {
        // Half measures: walls stand at plus and minus these.
        var (x, z) = (wide / 2, deep / 2);
        // Front and back take the full width; the sides are shortened by one thickness at both
        // ends, so the corners aren't built twice. An opening on a side wall is therefore measured
        // from the inner face of the corner. The front runs towards negative X and the back
        // towards positive X: a front door at 6.4 in a house 9.6 wide stands at 4.8 - 6.4 = -1.6.
        foreach (var (from, to, openings, side) in new[]
        {
            (new Vector2(x, z), new Vector2(-x, z), front, false), (new(-x, -z), new(x, -z), back, false),
            (new(-x, z - thick), new(-x, thick - z), left, true), (new(x, thick - z), new(x, z - thick), right, true),
        })
        {
            // The front is told from the back by being the same array object, so with a frontTop
            // the two must not share one array. The back gets no top of its own; sideTop serves
            // both sides.
            house.Wall(from, to, 0, tall, thick, outside, inside, core, openings, side ? sideTop : openings == front ? frontTop : null);
            // The plan's Y is the world's Z. The cross product points out of the house only
            // because of the direction in which each wall is listed; swapping from and to would
            // turn windows and doors inwards.
            var along = new Vector3((to - from).X, 0, (to - from).Y).Normalised;
            var outward = Vector3.Cross(Vector3.UnitY, along);
            foreach (var one in openings)
            {
                // On the wall's line, at the height of the sill, under the middle of the opening.
                var foot = new Vector3(from.X, one.Sill, from.Y) + along * one.Middle;
                // Panes decide first, then a sill of zero makes a door; a shot hole gets neither,
                // even when it reaches the floor. An opening of 1.5 metres or more gets its frame
                // but no leaf, and the more broken the house, the likelier a narrow door has lost
                // its own.
                if (one.Panes > 0) house.Window(foot, along, outward, one, thick, frame, trim, broken);
                else if (!one.Shot && one.Sill == 0) house.Door(foot, along, outward, one, thick, frame,
                    leaf: one.Wide < 1.5f && house.Chance() > broken * 0.4f);
            }
        }
    }

    /// <summary>The triangle between wall and roof.</summary>
    static void Gables(House house, float wide, float deep, float tall, float pitch, float thick, string outside, string core,
        Opening? window = null)
    {
        foreach (var side in new[] { -1, 1 })
        {
            // Turned with the side so that both run the same way as the side walls below, but over
            // the full depth.
            var (from, to) = (new Vector2(side * wide / 2, -side * deep / 2), new Vector2(side * wide / 2, side * deep / 2));
            Opening[] openings = window == null ? [] : [window with { Middle = deep / 2 }];
            // The top follows the line of HouseRoof.Gable, 3 cm lower so that it stays under the
            // sheets; depth, height and pitch must match that call. With 7.6 deep, 2.75 tall and a
            // pitch of 0.62 the peak is 2.75 + 3.8 * 0.62 - 0.03 = 5.076.
            house.Wall(from, to, tall, tall + deep / 2 * pitch, thick, outside, core, core, openings,
                u => tall + (deep / 2 - MathF.Abs(u - deep / 2)) * pitch - 0.03f);
            // The sill counts from the floor of the house, not from the eave, so it has to be more
            // than tall. Callers may pass any Middle, as the window is set in the centre.
            if (window != null) house.Window(new Vector3(from.X, window.Sill, 0), new Vector3(0, 0, side), new Vector3(side, 0, 0), window,
                thick, "white trim", false, 0.8f);
        }
    }

    /// <summary>A wall across the house with a way through, from front to back.</summary>
    static void Partition(House house, float x, float deep, float thick, float tall, string finish, float door) =>
        house.Wall(new(x, thick - deep / 2), new(x, deep / 2 - thick), 0, tall, 0.14f, finish, finish, "brick walls|brick",
            [new(door, 0, 1.1f, 2.05f)]);

    /// <summary>
    /// The order differs from Opening's own, where the sill comes second: here width and panes come
    /// before sill and height.
    /// </summary>
    static Opening Window(float at, float wide = 1.2f, int panes = 2, float sill = 0.85f, float tall = 1.3f) =>
        new(at, sill, wide, tall, panes);
    /// <summary>
    /// The sill of zero is what makes Walls hang a door here.
    /// </summary>
    static Opening Door(float at) => new(at, 0, 1.1f, 2.1f);
    public static Opening Hole(float at, float sill, float wide, float tall) => new(at, sill, wide, tall, Shot: true);

    /// <summary>White brick under grey sheets: built by the thousand for those who worked on the farms.</summary>
    static void Silicate(House house)
    {
        const string outside = "brick walls|silicate";
        const string inside = "brick walls|beige paper";
        // The door's place comes back below: 4.8 - 6.4 = -1.6 is where steps and porch stand.
        Walls(house, 9.6f, 7.6f, 2.75f, 0.36f, outside, inside, outside, "white trim", false, 0.55f,
            [Window(1.6f), Window(4.3f), Door(6.4f), Window(8.3f, 1, 2)], [Window(2.2f), Window(6.9f)], [Window(2, 1), Window(4.9f, 1)],
                [Hole(3, 0.55f, 1.7f, 1.5f)]);
        Gables(house, 9.6f, 7.6f, 2.75f, 0.62f, 0.25f, outside, outside, Window(0, 0.8f, 2, 3.3f, 0.8f));
        Partition(house, 1.1f, 7.6f, 0.36f, 2.75f, inside, 3);
        // The last two numbers are the inner faces of the right and back walls: 4.8 - 0.36 and
        // -(3.8 - 0.36). They must follow when the walls change.
        house.Bedroom(1.1f, 4.44f, -3.44f);
        // Roof and storey get the same hole. In the roof, sheets whose middle lies within half its
        // width, 0.85 metres, are all gone, and up to a quarter farther out some are.
        Shelled[] holes = [new(2.9f, 1.9f, 1.7f)];
        house.Gable("roof slate stone|slate", 9.6f, 7.6f, 2.75f, 0.62f, Sheet, holes);
        house.Storey(9.6f, 7.6f, 2.75f, "floor", holes);
        house.Steps(-1.6f, 3.8f, 1.6f);
        house.Porch(-1.6f, 3.8f, 1.9f, "white trim", "roof metal|tin");
        house.Stove(-2.6f, -1.6f, 2.75f, 5.6f);
        house.Furniture(-2.6f, 1.4f);
        house.Rubble(new(5.4f, -0.3f, 0.2f), 1.1f, 34, "brick walls|silicate");
        house.Rubble(new(2.9f, 0, 1.7f), 1, 22, "roof slate stone|slate");
    }

    /// <summary>Red brick that stood in the way: the front is open, half the roof is gone.</summary>
    static void Shot(House house)
    {
        const string outside = "brick walls|brick";
        const string inside = "brick walls|plaster";
        Walls(house, 10.4f, 8.2f, 2.9f, 0.4f, outside, inside, outside, "brown trim", false, 0.95f,
            [Hole(1.9f, 0.2f, 2.9f, 2.35f), Window(5), Door(7.2f), Window(9.1f, 1)],
                [Window(2.4f), Hole(6.2f, 0.7f, 1.5f, 1.5f), Window(8.8f)], [Window(2.2f), Window(5.4f)], [Window(2.2f), Window(5.2f)]);
        Gables(house, 10.4f, 8.2f, 2.9f, 0.66f, 0.25f, outside, outside);
        Partition(house, -1.3f, 8.2f, 0.4f, 2.9f, inside, 4);
        // Here the room lies on the other side of the partition, so its 0.14 of thickness comes
        // off: -1.3 - 0.14 = -1.44.
        house.Bedroom(-1.44f, -4.8f, -3.7f);
        Partition(house, 2.4f, 8.2f, 0.4f, 2.9f, inside, 2.6f);
        Shelled[] holes = [new(3, 2.4f, 3.6f), new(-3.1f, -2, 2)];
        // Besides the two holes, about one sheet in ten is missing at random.
        house.Gable("roof slate stone|slate", 10.4f, 8.2f, 2.9f, 0.66f, Sheet, holes, 0.1f);
        house.Storey(10.4f, 8.2f, 2.9f, "floor", holes);
        house.Steps(-2, 4.1f, 1.7f);
        house.Stove(0.6f, -2.2f, 2.9f, 5.9f);
        // Before the hole in the front: 5.2 - 1.9 = 3.3.
        house.Rubble(new(3.3f, -0.3f, 4.9f), 1.9f, 64, "brick walls|brick");
        house.Rubble(new(3, 0, 2.2f), 1.6f, 34, "brick walls|brick");
        // Behind the hole in the back wall, which counts the other way: 6.2 - 5.2 = 1.
        house.Rubble(new(1, -0.3f, -4.7f), 1, 26, "brick walls|brick");
    }

    /// <summary>The oldest kind: clay and straw, whitewashed every spring, with blue windows.</summary>
    static void Hut(House house)
    {
        const string outside = "clay walls stone|whitewash";
        Walls(house, 8.8f, 5.8f, 2.35f, 0.42f, outside, outside, outside, "blue trim", true, 0.45f,
            [Window(1.5f, 0.9f, 2, 0.8f, 1.05f), Window(3.4f, 0.9f, 2, 0.8f, 1.05f), Door(5.3f), Window(7.4f, 0.9f, 2, 0.8f, 1.05f)],
                [Window(6.4f, 0.7f, 2, 0.9f, 0.8f)], [Window(2.5f, 0.9f, 2, 0.8f, 1.05f)], []);
        Partition(house, -0.2f, 5.8f, 0.42f, 2.35f, outside, 2.5f);
        house.Bedroom(-0.34f, -3.98f, -2.48f);
        // A hip roof slopes down to all four walls, so no Gables are needed. Its ridge is as long
        // as width less depth, 3 metres here, so the house must not be deeper than wide.
        house.Hip("roof metal|red tin", 8.8f, 5.8f, 2.35f, 0.72f, Strip, []);
        house.Storey(8.8f, 5.8f, 2.35f, "floor", []);
        house.Steps(-0.9f, 2.9f, 1.5f);
        house.Stove(1.6f, -1.4f, 2.35f, 4.9f);
        house.Furniture(2.8f, 1.1f);
    }

    /// <summary>One room to cook in over the summer, and the cellar's door.</summary>
    static void Cookhouse(House house)
    {
        const string outside = "clay walls stone|whitewash";
        Walls(house, 6.6f, 4.9f, 2.3f, 0.34f, outside, outside, outside, "blue trim", true, 0.8f,
            [Door(1.7f), Window(4.4f, 1, 2, 0.8f, 1.1f)], [], [Window(2, 1.2f, 2, 1, 1.1f)], [Window(2, 0.8f, 2, 0.9f, 0.9f)]);
        Gables(house, 6.6f, 4.9f, 2.3f, 0.6f, 0.05f, "wood gable|grey planks", "wood gable|timber");
        Shelled[] holes = [new(-1.9f, 1, 1.3f)];
        house.Gable("roof slate stone|slate", 6.6f, 4.9f, 2.3f, 0.6f, Sheet, holes, 0.04f);
        house.Storey(6.6f, 4.9f, 2.3f, "timber", holes);
        house.Steps(1.6f, 2.45f, 1.3f);
        house.Stove(-1.2f, -1.3f, 2.3f, 4.4f);
    }

    /// <summary>Plastered and painted, with a tiled roof: the foreman's.</summary>
    static void Yellow(House house)
    {
        const string outside = "brick walls|yellow";
        const string inside = "brick walls|green paper";
        Walls(house, 10.2f, 8.4f, 2.9f, 0.4f, outside, inside, "brick walls|brick", "white trim", false, 0.5f,
            [Window(1.7f, 1.5f, 3), Window(4.5f, 1.5f, 3), Door(6.9f), Window(8.9f, 1)], [Window(2), Window(5.1f), Window(8.2f)],
                [Window(2, 1), Window(5.5f, 1)], [Window(2, 1), Window(5.3f, 1.3f, 2, 1, 1.1f)]);
        Partition(house, -0.4f, 8.4f, 0.4f, 2.9f, inside, 5);
        house.Bedroom(-0.54f, -4.7f, -3.8f);
        Shelled[] holes = [new(-2.6f, 2.2f, 1.5f)];
        house.Hip("roof tiles stone|tiles", 10.2f, 8.4f, 2.9f, 0.7f, Course, holes);
        house.Storey(10.2f, 8.4f, 2.9f, "floor", holes);
        house.Steps(-1.8f, 4.2f, 1.8f);
        house.Porch(-1.8f, 4.2f, 2.1f, "white trim", "roof metal|green tin");
        house.Stove(1.8f, -2.1f, 2.9f, 6.2f);
        house.Furniture(2.9f, 2);
        house.Rubble(new(-2.6f, 0, 2), 0.9f, 20, "roof tiles stone|tiles");
    }

    /// <summary>Nothing but walls and charred rafters.</summary>
    static void Burnt(House house)
    {
        const string outside = "brick walls|plaster";
        const string inside = "brick walls|plaster";
        const string core = "brick walls|brick";
        // Kept by name because the smoke at the end is placed by these same openings.
        Opening[] front = [Window(1.8f), Window(4.6f), Door(6.9f), Window(8.7f, 1)];
        // Height of the wall's top, u metres along the front. The Max lets noise only bite into
        // the wall, not raise it above 2.8. The last term takes the far corner down by up to 1.3
        // metres, where the second heap of rubble lies.
        float Ragged(float u) => 2.8f - MathF.Max(0, Noise.Rough(u * 0.5f, 3, 3) * 1.1f) - 1.3f * Paints.Smooth(7.6f, 9.4f, u);
        Walls(house, 9.4f, 7.4f, 2.8f, 0.38f, outside, inside, core, "charred", false, 1, front, [Window(2.2f), Window(6.6f)],
            [Window(2), Window(4.8f)], [Hole(3.2f, 0.6f, 1.9f, 1.5f)],
            Ragged, u => 2.8f - MathF.Max(0, Noise.Rough(u * 0.6f, 8, 3)) * 0.8f);
        Partition(house, 0.9f, 7.4f, 0.38f, 2.3f, inside, 3);
        // With more than half the sheets bare, HouseRoof lays laths all over except at the holes,
        // and leaves out the trim, the ridge and the body that stops bullets. About one sheet in
        // thirty stays.
        house.Gable("roof slate stone|slate", 9.4f, 7.4f, 2.8f, 0.62f, Sheet, [new(-3, 1.5f, 4), new(3.4f, -2.4f, 2.6f)], 0.965f);
        house.Storey(9.4f, 7.4f, 2.8f, "charred", [], ceiling: false);
        house.Steps(-2.2f, 3.7f, 1.6f);
        house.Stove(2.6f, -1.5f, 2.8f, 5.3f);
        house.Rubble(new(-1.8f, 0, 0.6f), 2.2f, 48, "brick walls|brick");
        house.Rubble(new(-4.4f, -0.3f, 4.2f), 1.6f, 44, "brick walls|brick");
        house.Rubble(new(5.2f, -0.3f, 0), 1.1f, 30, "brick walls|brick");
        // beams that came down lie across the rooms
        for (var i = 0; i < 9; i++)
        {
            var at = new Vector3(house.Chance(-3.6f, 3.4f), house.Chance(0.1f, 0.3f), house.Chance(-2, 2));
            house.Beam("wood rafters|charred", at,
                at + new Vector3(house.Chance(-1.8f, 1.8f), house.Chance(0, 1.7f), house.Chance(-1.5f, 1.5f)), 0.07f, 0.15f);
        }
        // One flame for each front opening: X turned from wall to world, the opening's top, the
        // front's Z of 7.4 / 2, and half the width. The first window gives 4.7 - 1.8 = 2.9 and
        // 0.6. HouseWear draws the soot upwards from there.
        foreach (var one in front) house.Smoked.Add(new Vector4(4.7f - one.Middle, one.Top, 3.7f, one.Wide / 2));
    }

    /// <summary>Small, pale blue, with an attic under tin.</summary>
    static void Blue(House house)
    {
        const string outside = "brick walls|blue";
        const string inside = "brick walls|rose paper";
        Walls(house, 8, 7, 2.7f, 0.36f, outside, inside, "brick walls|brick", "white trim", true, 0.7f,
            [Window(1.5f), Door(3.7f), Window(6)], [Window(2, 1), Window(6, 1)], [Window(3.2f)], [Window(1.8f, 1), Window(4.5f, 1)]);
        // Thin boards instead of masonry; pitch 0.95 must be the roof's too.
        Gables(house, 8, 7, 2.7f, 0.95f, 0.06f, "wood gable|green planks", "wood gable|timber", Window(0, 0.9f, 2, 3.5f, 1));
        Partition(house, -0.7f, 7, 0.36f, 2.7f, inside, 4.6f);
        house.Bedroom(-0.84f, -3.64f, -3.14f);
        house.Gable("roof metal|green tin", 8, 7, 2.7f, 0.95f, Strip, [new(1.8f, -1.8f, 1.4f)]);
        house.Storey(8, 7, 2.7f, "floor", []);
        house.Steps(0.3f, 3.5f, 1.5f);
        house.Porch(0.3f, 3.5f, 1.8f, "blue trim", "roof metal|green tin");
        house.Stove(1.6f, -1.6f, 2.7f, 6.5f);
        house.Furniture(2.2f, 1.5f);
    }

    /// <summary>Boards over logs, painted green once.</summary>
    static void Green(House house)
    {
        const string outside = "wood walls|green planks";
        const string inside = "wood walls|timber";
        Walls(house, 8.4f, 6.6f, 2.6f, 0.24f, outside, inside, inside, "white trim", true, 0.6f,
            [Window(1.4f, 1), Window(3.2f, 1), Window(5, 1), Door(7.1f)], [Window(2, 1), Window(6, 1)], [Window(2, 1), Window(4.2f, 1)],
                [Window(3, 1)]);
        Gables(house, 8.4f, 6.6f, 2.6f, 0.8f, 0.06f, "wood gable|grey planks", "wood gable|timber", Window(0, 0.7f, 2, 3.3f, 0.8f));
        Partition(house, -1.2f, 6.6f, 0.24f, 2.6f, inside, 2.6f);
        house.Bedroom(-1.34f, -3.96f, -3.06f);
        Shelled[] holes = [new(1.9f, 1.6f, 1.4f)];
        house.Gable("roof slate stone|slate", 8.4f, 6.6f, 2.6f, 0.8f, Sheet, holes, 0.03f);
        house.Storey(8.4f, 6.6f, 2.6f, "floor", holes);
        house.Steps(-2.9f, 3.3f, 1.5f);
        house.Porch(-2.9f, 3.3f, 1.8f, "white trim", "roof metal|tin");
        house.Stove(0.9f, -1.5f, 2.6f, 5.9f);
        house.Furniture(2.1f, 1.2f);
    }

    /// <summary>Brick below, boards above, a gate wide enough for a cart.</summary>
    static void Barn(House house)
    {
        const string outside = "wood walls|grey planks";
        const string inside = "wood walls|timber";
        // The first opening is the gate: its sill of zero makes it a door, its width of 2.8 keeps
        // it without a leaf. It stands at 5.5 - 3.2 = 2.3, where the steps are.
        Walls(house, 11, 6.4f, 3.1f, 0.16f, outside, inside, inside, "timber", false, 0.9f,
            [new(3.2f, 0, 2.8f, 2.7f), Window(7.2f, 0.9f, 2, 1.5f, 0.7f), Window(9.4f, 0.9f, 2, 1.5f, 0.7f)],
                [Door(8), Hole(3, 0.9f, 1.8f, 1.5f)], [Window(3, 0.9f, 2, 1.5f, 0.7f)], []);
        Gables(house, 11, 6.4f, 3.1f, 0.7f, 0.06f, outside, inside);
        Shelled[] holes = [new(-2.5f, -1.5f, 2.2f), new(3.4f, 1.7f, 1.2f)];
        house.Gable("roof metal|tin", 11, 6.4f, 3.1f, 0.7f, Strip, holes, 0.05f);
        house.Storey(11, 6.4f, 3.1f, "timber", holes, ceiling: false);
        house.Steps(2.3f, 3.2f, 3);
        // Four beams, at -4, -1.4, 1.2 and 3.8. Their ends at 3.1 lie inside the walls, which
        // reach from 3.04 to 3.2, so they neither hang free nor stick out.
        for (var x = -4f; x < 5; x += 2.6f) house.Beam("wood rafters|timber", new(x, 3, -3.1f), new(x, 3, 3.1f), 0.14f, 0.18f);
    }

    static void Make(Work work, LXMeasures.House row)
    {
        var (build, burnt) = all[row.Name];
        // The same in every run, unlike string.GetHashCode, but renaming a house changes it.
        // house_brick_a gives 97 + 13 * 7 = 188; names of equal length and last letter share a
        // number, as house_clay_a and house_wood_a do with 181.
        var house = new House(row.Name[^1] + row.Name.Length * 7);
        build(house);
        HouseFile.Save(work, house, row.Name, WearMap, burnt);
    }
}
