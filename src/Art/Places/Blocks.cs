namespace Lorvex.Art;

/// <summary>
/// One block of flats: a grid of floors and bays, each with a half to the street and one to the yard. <paramref name="Stands"/> says what
/// the
/// war left of it; everything else follows from that.
/// </summary>
/// <param name="Stair">The bay with the door and the stairs.</param>
/// <param name="Balconies">Which bays have them, above the ground floor.</param>
/// <param name="Holes">Where a shell went in at a window: floor, bay, to the street.</param>
/// <param name="Gables">Where one went in at an end: floor, side, metres from the middle.</param>
/// <param name="Open">The side whose end wall came down: one looks into its rooms; 0: none.</param>
sealed record Block(string Name, int Bays, float Bay, float Deep, int Floors, float Storey, string Outside, string Accent, int Stair,
    int[] Balconies,
    Func<int, int, bool, bool>? Stands = null, (int Floor, int Bay, bool Front)[]? Holes = null, bool Burnt = false,
    (int Floor, int Side, float Aside)[]? Gables = null, int Open = 0)
{
    // Metres from the ground to the first floor, of a slab, of outer and of inner walls, and of the wall around the roof.
    public const float Socle = 0.6f;
    public const float Slab = 0.2f;
    public const float Thick = 0.35f;
    public const float Thin = 0.14f;
    public const float Parapet = 0.5f;

    public float Wide => Bays * Bay;

    public bool Has(int bay, int floor, bool front) => bay >= 0 && bay < Bays && floor >= 0 && floor < Floors
        && (Stands?.Invoke(floor, bay, front) ?? true);

    /// <summary>The slab that one stands on there; the highest is the roof.</summary>
    public bool HasSlab(int bay, int floor, bool front) => floor == 0 ? bay >= 0 && bay < Bays : Has(bay, floor - 1, front)
        && (floor == Floors || Has(bay, floor, front) || Noise.At(bay, floor, front ? 3 : 4) < 0.6f);

    public bool HasHole(int bay, int floor, bool front) => Holes != null && Holes.Contains((floor, bay, front));

    public float Floor(int floor) => Socle + floor * Storey;
    public float Left(int bay) => bay * Bay - Wide / 2;
    public float Middle(int bay) => Left(bay) + Bay / 2;
}

/// <summary>The blocks of the towns, and how they are put up.</summary>
static class Blocks
{
    const string Panel = "concrete walls|panel";
    const string Brick = "brick walls|brick";
    const string White = "brick walls|silicate";

    public static readonly Block[] City =
    [
        new("Building01", 8, 3.2f, 12.4f, 5, 2.75f, Panel, "blue accent", 3, [1, 5, 6],
            Holes: [(2, 6, true), (0, 0, false), (4, 1, true), (1, 5, false)], Gables: [(3, 1, 2.4f), (1, -1, -2.8f), (0, 1, -3)]),
        new("Building01RuinedV01", 8, 3.2f, 12.4f, 5, 2.75f, Panel, "ochre accent", 2, [1, 4, 6],
            (floor, bay, front) => bay < 4 || floor < 9 - bay - (front ? 4 : 2), [(1, 1, true), (3, 0, true), (0, 4, true)], Open: -1),
        new("Building02", 7, 3.2f, 12.8f, 9, 2.75f, Panel, "ochre accent", 3, [0, 2, 4, 6],
            Holes: [(5, 4, true), (0, 5, false), (7, 1, true), (3, 5, true), (6, 2, false), (1, 0, true)], Burnt: true,
            Gables: [(6, 1, -2), (2, -1, 2.6f), (4, -1, -3), (0, 1, 2.8f)]),
        new("Building02RuinedV01", 7, 3.2f, 12.8f, 9, 2.75f, Panel, "blue accent", 3, [0, 2, 4, 6],
            (floor, bay, front) => floor < (bay < 2 ? 3 - bay : front ? 7 : 8), [(1, 4, true), (4, 5, true), (0, 5, false)], Burnt: true,
            Gables: [(5, 1, 0.4f), (2, 1, -2.8f), (0, 1, 3)]),
        new("Building03", 8, 3.1f, 12.8f, 4, 3, Brick, "brick accent", 4, [1, 2, 6],
            Holes: [(1, 5, true), (0, 1, false), (3, 0, true), (2, 6, false)], Gables: [(2, 1, 1.8f), (0, -1, -2.6f), (1, -1, 2.2f)]),
        new("Building03RuinedV01", 8, 3.1f, 12.8f, 4, 3, Brick, "brick accent", 4, [1, 2, 6],
            (floor, bay, front) => floor < (bay is > 1 and < 6 ? front ? 2 : 3 : 4), [(0, 6, true), (2, 1, true), (0, 2, false)],
            Burnt: true, Gables: [(2, -1, -1.5f), (0, -1, 2.8f)], Open: 1),
        new("Building03RuinedV02", 8, 3.1f, 12.8f, 4, 3, Brick, "brick accent", 5, [1, 2, 6],
            (floor, bay, front) => bay > 3 || floor < bay + (front ? -1 : 0), [(0, 7, true), (2, 6, true)],
            Gables: [(2, 1, -2.4f), (0, 1, 1.5f)]),
        new("Building04", 9, 3.1f, 13, 3, 3, White, "brick accent", 4, [],
            Holes: [(0, 7, true), (1, 2, true), (0, 1, false), (2, 5, true)], Gables: [(1, -1, 2), (0, 1, -2.6f)]),
    ];

    [Recipes]
    static IEnumerable<Recipe> All() => City.Select(block => new Recipe("Lorvex/Models/City/" + block.Name, work =>
    {
        var house = new House(block.Name.Length + block.Bays) { Floors = (Block.Socle, block.Storey) };
        Build(house, block);
        HouseFile.Save(work, house, block.Name, 1024, block.Burnt);
    }, 8));

    static void Build(House house, Block block)
    {
        for (var floor = 0; floor < block.Floors; floor++) house.Facades(block, floor);
        house.Base(block);
        for (var floor = 0; floor <= block.Floors; floor++) house.Slabs(block, floor);
        // where walls are gone, rooms are what one sees
        house.Inside = block.Stands == null;
        for (var floor = 0; floor < block.Floors; floor++) house.Rooms(block, floor);
        house.Stairs(block);
        house.Inside = false;
        for (var floor = 0; floor < block.Floors; floor++) house.Spine(block, floor);
        house.Roof(block);
        if (block.Stands != null) house.Collapse(block);
    }
}
