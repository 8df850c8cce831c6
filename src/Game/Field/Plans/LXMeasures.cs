namespace Lorvex;

/// <summary>
/// How large the things are that are planted by the thousand. That decides where they stand and what stops a bullet, so it is
/// written here, for every machine alike: art makes its models to these measures, and a model that somebody puts in place of ours
/// changes the look, never the map. So does one that is missing.
/// </summary>
public static class LXMeasures
{
    /// <param name="Size">Width, height and depth of what is seen. It stands at its origin.</param>
    /// <param name="Solid">What people and bullets run into.</param>
    public sealed record Plant(string Name, Vector3 Size, Model.Solid? Solid = null);

    /// <summary>Everything in "Lorvex/Models/Nature", in the order of the names: the planters draw lots by it.</summary>
    public static readonly Plant[] Nature =
    [
        .. Branches(), .. Grass(), .. Logs(), .. Trees(),
    ];

    /// <summary>Metres of a house below its floor, most of them in the ground.</summary>
    public const float Foundation = 1;

    /// <param name="Radius">Of the circle around its plan: streets leave so much room.</param>
    /// <param name="Walls">Width and depth between its outer walls.</param>
    /// <param name="Eave">The lower edge of its roof: how far before the wall, and how high above the ground.</param>
    public sealed record House(string Name, float Radius, Vector2 Walls, Vector2 Eave)
    {
        /// <summary>Metres from the wall to the foot of a ladder that leans on the eave: further in it would go through the roof.</summary>
        public float LadderFoot => Eave.X + LadderLean * Eave.Y;
    }

    /// <summary>Metres that a ladder leans ahead for each metre up.</summary>
    public const float LadderLean = 0.24f;

    /// <summary>Everything in "Lorvex/Models/Village", in the order of the names. They stand a metre deep, and look to +z.</summary>
    public static readonly House[] Village =
    [
        new("house_brick_a", 7.2f, new(9.6f, 7.6f), new(0.5f, 2.75f)),
        new("house_brick_b", 7.7f, new(10.4f, 8.2f), new(0.5f, 2.9f)),
        new("house_clay_a", 6.2f, new(8.8f, 5.8f), new(0.55f, 2.3f)),
        new("house_clay_b", 4.9f, new(6.6f, 4.9f), new(0.5f, 2.35f)),
        new("house_plaster_a", 7.6f, new(10.2f, 8.4f), new(0.55f, 2.85f)),
        new("house_plaster_b", 6.9f, new(9.4f, 7.4f), new(0.5f, 2.8f)),
        new("house_plaster_c", 6.4f, new(8, 7), new(0.5f, 2.55f)),
        new("house_wood_a", 6.3f, new(8.4f, 6.6f), new(0.5f, 2.55f)),
        new("house_wood_b", 7.3f, new(11, 6.4f), new(0.5f, 3.1f)),
    ];

    /// <param name="Size">Width along the street, height, and depth. It stands on its origin, a metre deep, and looks to +z.</param>
    public sealed record Building(string Name, Vector3 Size);

    /// <summary>
    /// Everything in "Lorvex/Models/City", in the order of the names: blocks of flats, whole and ruined, a house of culture, a
    /// shop.
    /// </summary>
    public static readonly Building[] City =
    [
        new("Building01", new(25.6f, 14.8f, 12.4f)),
        new("Building01RuinedV01", new(25.6f, 14.8f, 12.4f)),
        new("Building02", new(22.4f, 25.8f, 12.8f)),
        new("Building02RuinedV01", new(22.4f, 25.8f, 12.8f)),
        new("Building03", new(24.8f, 13.05f, 12.8f)),
        new("Building03RuinedV01", new(24.8f, 13.05f, 12.8f)),
        new("Building03RuinedV02", new(24.8f, 13.05f, 12.8f)),
        new("Building04", new(27.9f, 10.05f, 13)),
        new("Culture01", new(22.2f, 9.7f, 16.8f)),
        new("Shop01", new(20.6f, 5.1f, 13.2f)),
    ];

    /// <summary>Everything in "Lorvex/Models/Play": what children played on.</summary>
    public static readonly Building[] Play =
    [
        new("play_bars", new(2, 2, 2)), new("play_bench", new(2, 1, 1)), new("play_boards", new(2, 2, 2)),
        new("play_climber", new(2, 2, 2)),
        new("play_roundabout", new(2, 1, 2)), new("play_sandpit", new(3, 1, 3)), new("play_seesaw", new(3, 1, 1)),
        new("play_slide", new(3, 2, 1)),
        new("play_swing", new(3, 2, 2)), new("play_table", new(2, 1, 2)),
    ];

    /// <summary>Vehicles of "Lorvex/Models" that lie about as wrecks: width, height and length of the hull, wheels and all.</summary>
    public static readonly Building[] Wrecks =
    [
        new("veh_btr80", new(2.9f, 2.4f, 7.6f)),
        new("veh_tigr", new(2.4f, 2.4f, 5.7f)),
        new("veh_m1114", new(2.3f, 1.9f, 4.9f)),
    ];

    /// <summary>Everything in "Lorvex/Models/Street" that stands on its own.</summary>
    public static readonly Building[] Street =
    [
        new("car_burnt", new(1.6f, 1.4f, 4.1f)), new("lamp_post", new(0.3f, 8, 0.3f)), new("pole", new(0.3f, 8.4f, 0.3f)),
        new("pole_leaning", new(0.6f, 8.4f, 0.6f)),
    ];

    /// <summary>A sack full of earth: its length, height and depth.</summary>
    public static readonly Vector3 Sandbag = new(0.58f, 0.17f, 0.35f);

    // Of their lengths and heights, how much each next one adds; and how deep the lowest ones are trodden in, in metres.
    public const float BagBeside = 0.93f;
    public const float BagAbove = 0.86f;
    public const float BagsSunk = 0.07f;

    /// <param name="Courses">How many bags lie in each, from below.</param>
    public sealed record Bags(string Name, int Seed, params int[] Courses)
    {
        /// <summary>What stops a bullet, from where to where it is high: equally many bags above each other are one block.</summary>
        public IEnumerable<(float Bottom, float Top, float Long)> Blocks()
        {
            var first = 0;
            for (var course = 0; course < Courses.Length; course++)
            {
                if (course + 1 < Courses.Length && Courses[course + 1] == Courses[course]) continue;
                yield return (Foot(first), Foot(course) + Sandbag.Y, Courses[course] * Sandbag.X * BagBeside);
                first = course + 1;
            }

            static float Foot(int course) => course * Sandbag.Y * BagAbove - BagsSunk;
        }
    }

    /// <summary>What is piled up on a parapet.</summary>
    public static readonly Bags[] Piles = [new("bags", 61, 3, 3, 2), new("bags_2", 64, 3, 2, 2), new("bags_3", 68, 3, 3, 1)];

    /// <summary>
    /// Heaps of earth beside trenches: width, height, and length along z. The first five are short, the others as long as a man has thrown
    /// for an hour.
    /// </summary>
    public static readonly Vector3[] Mounds =
    [
        new(0.9f, 0.32f, 1.2f), new(1.1f, 0.36f, 1.5f), new(0.8f, 0.3f, 1), new(1.2f, 0.4f, 1.9f), new(1, 0.34f, 2),
        new(1.2f, 0.46f, 2.6f), new(1.4f, 0.55f, 3.4f), new(1.3f, 0.5f, 4), new(1.4f, 0.6f, 4.5f),
    ];

    public const int ShortMounds = 5;

    /// <param name="Long">Metres of its run.</param>
    /// <param name="Bend">Its middle lies so many metres to the right of the line between its ends.</param>
    public sealed record Trench(string Name, float Long, float Bend = 0);

    /// <summary>What trenches of ready measures are put together from.</summary>
    public static readonly Trench[] Trenches =
    [
        new("trench_Trench_Straight_01", 6.4f), new("trench_Trench_Straight_02", 6.4f), new("trench_Trench_Straight_03", 6.4f),
        new("trench_Trench_Zigzag_01", 6.4f, 1.1f), new("trench_Trench_Zigzag_02", 6.4f, -1.1f), new("trench_Trench_Zigzag_03", 6.4f, 1.5f),
        new("trench_Trench_T-junction_01", 6.4f), new("trench_Trench_T-junction_02", 6.4f),
        new(Ramp, 6.4f),
    ];

    /// <summary>The piece that leads out.</summary>
    public const string Ramp = "trench_Ramp";

    /// <param name="name">With or without what all their names begin with.</param>
    public static Trench TrenchPiece(string name) => Array.Find(Trenches, piece => piece.Name.EndsWith(name, StringComparison.Ordinal))!;

    /// <summary>Metres from the ground to the wires of a pole.</summary>
    public const float PoleTall = 8.4f;

    // Metres of a piece of a garden fence, and of its gate.
    public const float FenceLong = 2.3f;
    public const float GateWide = 2.7f;

    static IEnumerable<Plant> Grass() =>
    [
        new("lx_grass_bush_a", new(1.3f, 0.95f, 1.3f)),
        new("lx_grass_bush_b", new(1.1f, 0.9f, 1.1f)),
        new("lx_grass_bush_c", new(1.2f, 1.1f, 1.2f)),
        new("lx_grass_dry_a", new(0.9f, 0.55f, 0.9f)),
        new("lx_grass_dry_b", new(1.1f, 0.5f, 1.1f)),
        new("lx_grass_dry_c", new(0.75f, 0.62f, 0.75f)),
        new("lx_grass_reeds_a", new(0.9f, 1.25f, 0.9f)),
        new("lx_grass_short_a", new(0.8f, 0.26f, 0.8f)),
        new("lx_grass_short_b", new(0.95f, 0.3f, 0.95f)),
        new("lx_grass_short_c", new(0.7f, 0.22f, 0.7f)),
        new("lx_grass_tall_a", new(1, 0.85f, 1)),
        new("lx_grass_tall_b", new(1.15f, 0.78f, 1.15f)),
        new("lx_grass_tall_c", new(1.05f, 0.68f, 1.05f)),
        new("lx_grass_weeds_a", new(0.8f, 1.05f, 0.8f)),
        new("lx_grass_weeds_b", new(0.65f, 0.8f, 0.65f)),
        new("lx_grass_weeds_c", new(0.9f, 0.75f, 0.9f)),
    ];

    static IEnumerable<Plant> Trees() =>
    [
        Tree("lx_tree_birch_pk1", 5, 8.5f, 0.09f, 6),
        Tree("lx_tree_birch_pk4", 6.8f, 13, 0.13f, 9),
        Tree("lx_tree_oak_pk10", 8.8f, 12, 0.2f, 7),
        Tree("lx_tree_oak_pk3", 5.6f, 7.5f, 0.13f, 4.5f),
        Tree("lx_tree_pine_pk1", 4, 9, 0.11f, 6.5f),
        Tree("lx_tree_pine_pk4", 5.7f, 14, 0.17f, 10),
        Tree("lx_tree_poplar_pk10", 4.9f, 15, 0.19f, 11),
        Tree("lx_tree_poplar_pk4", 4.4f, 13, 0.17f, 9.5f),
        Tree("lx_tree_snapped_pk1", 5.4f, 6, 0.1f, 3.2f),
        Tree("lx_tree_torn_pk10", 4.6f, 11.5f, 0.19f, 10),
        Tree("lx_tree_torn_pk3", 4.6f, 7, 0.17f, 6),
        Tree("lx_tree_willow_pk1", 4.8f, 7.4f, 0.1f, 3.5f),
    ];

    static IEnumerable<Plant> Logs() =>
    [
        Lying("lx_log_birch_a", 4.2f, 0.42f, 0.6f),
        Lying("lx_log_oak_a", 3.2f, 0.7f, 0.9f),
        Lying("lx_log_pine_a", 5, 0.55f, 0.75f),
        Lying("lx_log_poplar_a", 3.8f, 0.62f, 0.85f),
        Lying("lx_stump_oak_a", 1.2f, 0.75f, 1.2f),
        Lying("lx_stump_pine_a", 0.85f, 0.6f, 0.85f),
        Lying("lx_stump_poplar_a", 1, 0.9f, 1),
    ];

    static IEnumerable<Plant> Branches() =>
    [
        Lying("lx_branch_birch_a", 2.6f, 0.5f, 1.7f),
        Lying("lx_branch_oak_a", 2.8f, 0.6f, 1.8f),
        Lying("lx_branch_oak_b", 1.8f, 0.4f, 1.2f),
        Lying("lx_branch_poplar_a", 3, 0.55f, 1.5f),
    ];

    /// <summary>Twigs and roots at the rim stop nobody.</summary>
    static Plant Lying(string name, float wide, float tall, float deep)
    {
        var twigs = name.StartsWith("lx_branch_");
        var stump = name.StartsWith("lx_stump_");
        var solid = new Vector3(wide * (stump ? 0.6f : 0.94f), tall * (twigs ? 0.25f : 0.7f), deep * (twigs ? 0.12f : 0.6f));
        return new(name, new(wide, tall, deep), new(Model.SolidShape.Box, new(0, solid.Y / 2, 0), Quaternion.Identity, solid));
    }

    /// <param name="trunk">The radius at which it stops somebody.</param>
    /// <param name="stem">Metres up to which it does.</param>
    static Plant Tree(string name, float wide, float tall, float trunk, float stem) =>
        new(name, new(wide, tall, wide), new(Model.SolidShape.Capsule, new(0, stem / 2, 0), Quaternion.Identity,
            new(trunk * 2, stem, trunk * 2)));

    /// <summary>
    /// The model of a plant, solid where its row says so, whatever its file holds. Without a file there is nothing to see, but
    /// what is solid still is.
    /// </summary>
    public static Model ModelOf(Plant plant)
    {
        var model = Resources.Get<Model>("Lorvex/Models/Nature/" + plant.Name) ?? new Model { Name = plant.Name, Parts = [new()] };
        model.Parts[0].Solids = plant.Solid is { } solid ? [solid] : [];
        model.Numbers["SizeX"] = plant.Size.X;
        model.Numbers["SizeY"] = plant.Size.Y;
        model.Numbers["SizeZ"] = plant.Size.Z;
        return model;
    }

    /// <summary>The same for a building of one of the other families.</summary>
    public static Model ModelOf(string family, Building building)
    {
        var model = Resources.Get<Model>($"Lorvex/Models/{family}/{building.Name}") ?? new Model { Name = building.Name, Parts = [new()] };
        model.Numbers["Foot"] = Foundation;
        model.Numbers["Radius"] = new Vector2(building.Size.X, building.Size.Z).Length() / 2;
        model.Numbers["SizeX"] = building.Size.X;
        model.Numbers["SizeY"] = building.Size.Y;
        model.Numbers["SizeZ"] = building.Size.Z;
        return model;
    }

    /// <summary>The model of a house; its walls stop people wherever its file has some.</summary>
    public static Model ModelOf(House house)
    {
        var model = Resources.Get<Model>("Lorvex/Models/Village/" + house.Name) ?? new Model { Name = house.Name, Parts = [new()] };
        model.Numbers["Foot"] = Foundation;
        model.Numbers["Radius"] = house.Radius;
        model.Numbers["Wide"] = house.Walls.X;
        model.Numbers["Deep"] = house.Walls.Y;
        model.Numbers["LadderFoot"] = house.LadderFoot;
        return model;
    }
}
