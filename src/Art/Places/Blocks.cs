namespace Lorvex.Art;

/// <summary>
/// Blocks of flats, floor by floor and bay by bay, with rooms and stairs that lead to all of them. What came down is a question to one
/// function: whatever doesn't stand there any more isn't built.
/// </summary>
static class Blocks
{
    /// <summary>Metres from the ground to the first floor, and the thickness of a slab.</summary>
    const float Socle = 0.6f, Slab = 0.2f;

    /// <summary>Outer walls, inner walls, and how far the slabs reach over the top wall's head.</summary>
    const float Thick = 0.35f, Thin = 0.14f, Parapet = 0.45f;

    /// <param name="Stair">The bay with the door and the stairs.</param>
    /// <param name="Stands">Whether the front or back half of a bay still stands on a floor.</param>
    public sealed record Block(string Name, int Bays, float Bay, float Deep, int Floors, float Storey, string Outside, int Stair, Func<int, int, bool, bool>? Stands = null, bool Burnt = false)
    {
        public float Wide => Bays * Bay;
        public float Tall => Socle + Floors * Storey + Parapet;
        public bool Has(int bay, int floor, bool front) => bay >= 0 && bay < Bays && floor >= 0 && (floor == 0 || floor < Floors && (Stands?.Invoke(bay, floor, front) ?? true));
        public float Floor(int floor) => Socle + floor * Storey;
        public float Left(int bay) => bay * Bay - Wide / 2;
    }

    const string Panel = "panel walls|panel", Brick = "brick walls|brick", White = "brick walls|silicate";

    public static readonly Block[] City =
    [
        new("Building01", 8, 3.2f, 12.4f, 5, 2.75f, Panel, 3), new("Building02", 7, 3.2f, 12.8f, 9, 2.75f, Panel, 3), new("Building03", 8, 3.1f, 12.8f, 4, 3, Brick, 4), new("Building04", 9, 3.1f, 13, 3, 3, White, 4),
        new("Building01RuinedV01", 8, 3.2f, 12.4f, 5, 2.75f, Panel, 3, (bay, floor, front) => bay < 5 || floor < (front ? 1 : 2) - (bay - 6)),
        new("Building02RuinedV01", 7, 3.2f, 12.8f, 9, 2.75f, Panel, 3, (bay, floor, front) => floor < 6 + bay / 2 - (front ? 1 : 0)),
        new("Building03RuinedV01", 8, 3.1f, 12.8f, 4, 3, Brick, 4, (bay, floor, front) => floor < 3 || bay < 2, Burnt: true),
        new("Building03RuinedV02", 8, 3.1f, 12.8f, 4, 3, Brick, 4, (bay, floor, front) => bay > 2 || floor < bay),
    ];

    [Recipes]
    static IEnumerable<Recipe> All() => City.Select(block => new Recipe("Lorvex/Models/City/" + block.Name, work =>
    {
        var house = new House(block.Name.Length + block.Bays);
        Build(house, block);
        HouseFile.Save(work, house, block.Name, 1024, block.Burnt);
    }, 8));

    public static void Build(House house, Block block)
    {
        for (var floor = 0; floor < block.Floors; floor++)
        {
            foreach (var front in new[] { true, false })
                foreach (var (from, to) in Runs(block, floor, front)) Facade(house, block, floor, front, from, to);
            Ends(house, block, floor);
            Slabs(house, block, floor);
        }
        Slabs(house, block, block.Floors);
        var (x, z) = (block.Wide / 2 + 0.04f, block.Deep / 2 + 0.04f);
        const string stone = "concrete base|concrete";
        foreach (var (a, b, out_) in new[] { (new Vector2(-x, z), new Vector2(x, z), Vector3.UnitZ), (new(x, -z), new(-x, -z), -Vector3.UnitZ), (new(x, z), new(x, -z), Vector3.UnitX), (new(-x, -z), new(-x, z), -Vector3.UnitX) })
            house.Quad(stone, new(a.X, -House.Foundation, a.Y), new(b.X, -House.Foundation, b.Y), new(b.X, Socle, b.Y), new(a.X, Socle, a.Y), out_);
        house.Stop(stone, new(0, (Socle - Slab - House.Foundation) / 2, 0), new(x * 2, Socle - Slab + House.Foundation, z * 2));
        for (var i = 0; i < 4; i++)
            house.Block("concrete steps|concrete", new(block.Left(block.Stair) + 0.6f - i * 0.1f, -House.Foundation, z), new(block.Left(block.Stair) + 2.6f + i * 0.1f, Socle - 0.02f - i * 0.15f, z + 1.1f + i * 0.32f), solid: true);
    }

    /// <summary>Neighbouring bays that stand, as one wall.</summary>
    static IEnumerable<(int From, int To)> Runs(Block block, int floor, bool front)
    {
        for (var bay = 0; bay < block.Bays; bay++)
        {
            if (!block.Has(bay, floor, front)) continue;
            var from = bay;
            while (block.Has(bay + 1, floor, front)) bay++;
            yield return (from, bay + 1);
        }
    }

    static void Facade(House house, Block block, int floor, bool front, int from, int to)
    {
        var openings = new List<Opening>();
        for (var bay = from; bay < to; bay++)
        {
            var middle = front ? (to - bay - 0.5f) * block.Bay : (bay - from + 0.5f) * block.Bay;
            openings.Add(front && floor == 0 && bay == block.Stair
                ? new Opening(middle, block.Floor(0), 1.4f, 2.15f)
                : new Opening(middle, block.Floor(floor) + 0.85f, 1.5f, 1.45f, 2));
        }
        var (left, right, z) = (block.Left(from), block.Left(to), block.Deep / 2);
        var (a, b) = front ? (new Vector2(right, z), new Vector2(left, z)) : (new(left, -z), new(right, -z));
        house.Wall(a, b, block.Floor(floor), block.Floor(floor + 1), Thick, block.Outside, "brick walls|room", "concrete walls|concrete", [.. openings]);
        var along = new Vector3(b.X - a.X, 0, 0).Normalised;
        foreach (var one in openings)
            if (one.Panes > 0) house.Window(new Vector3(a.X, one.Sill, a.Y) + along * one.Middle, along, new(0, 0, front ? 1 : -1), one, Thick, "white trim", false, 0.6f);
    }

    /// <summary>The gables: each half for itself.</summary>
    static void Ends(House house, Block block, int floor)
    {
        foreach (var (bay, side) in new[] { (0, -1), (block.Bays - 1, 1) })
            foreach (var front in new[] { true, false })
            {
                if (!block.Has(bay, floor, front)) continue;
                var (x, low, high) = (block.Wide / 2 * side, front ? 0 : Thick - block.Deep / 2, front ? block.Deep / 2 - Thick : 0);
                // outside is to the right of the way
                var (from, to) = side > 0 ? (new Vector2(x, low), new Vector2(x, high)) : (new(x, high), new(x, low));
                house.Wall(from, to, block.Floor(floor), block.Floor(floor + 1), Thick, block.Outside, "brick walls|room", "concrete walls|concrete", []);
            }
    }

    static void Slabs(House house, Block block, int floor)
    {
        for (var bay = 0; bay < block.Bays; bay++)
            foreach (var front in new[] { true, false })
            {
                if (floor > 0 && !block.Has(bay, floor - 1, front)) continue;
                var (low, high) = (block.Floor(floor) - Slab, block.Floor(floor));
                var (near, far) = (front ? 0 : -block.Deep / 2 + 0.02f, front ? block.Deep / 2 - 0.02f : 0);
                house.Block("concrete floors|concrete", new(block.Left(bay), low, near), new(block.Left(bay + 1), high, far), solid: true);
            }
    }
}
