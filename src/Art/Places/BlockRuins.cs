/*
 * Draws what is left where parts of a block are gone. Collapse goes over the slabs that still
 * stand, gives them a torn edge wherever a neighbour is missing, and then has Heap lay one grid of
 * rubble over the whole ground plan. Height gives that grid its shape from the floors each bay has
 * lost, without drawing any random numbers. The corners of the finished grid then serve as places
 * where Debris and Sunk scatter loose pieces, so the heap has to come first.
 */
namespace Lorvex.Art;

/// <summary>Where a block came down: torn slabs with their steel, and the heap at its foot, on which one climbs in.</summary>
static class BlockRuins
{
    // Metres that a heap reaches beyond the walls, and between its corners.
    const float Spill = 2.8f;
    const float Step = 0.6f;

    public static void Collapse(this House house, Block block)
    {
        // Starts at 1, as the ground slab has nothing to hang over, and includes block.Floors, the
        // roof.
        for (var floor = 1; floor <= block.Floors; floor++)
            for (var bay = 0; bay < block.Bays; bay++)
                foreach (var front in new[] { true, false })
                {
                    if (!block.HasSlab(bay, floor, front)) continue;
                    var left = block.Left(bay);
                    var right = block.Left(bay + 1);
                    var inner = front ? 1 : -1;
                    var high = block.Floor(floor);
                    // The middle of the half's depth inside the outer wall, because Torn spreads
                    // its edge evenly to both sides of the point it gets.
                    var mid = inner * (block.Deep / 2 - Block.Thick) / 2;
                    // A side beyond the first or last bay is passed over: that is the end of the
                    // block, not a tear. All side edges share one key, as they have the same width
                    // and differ only in place and turn.
                    foreach (var side in new[] { -1, 1 })
                        if (bay + side >= 0 && bay + side < block.Bays && !block.HasSlab(bay + side, floor, front))
                            house.Repeat("torn side", 3, new(side < 0 ? left : right, high, mid), side < 0 ? 270 : 90,
                                () => house.Torn(new(side < 0 ? left : right, high, mid), new(side, 0, 0), block.Deep / 2 - Block.Thick));
                    // With the opposite half gone, the slab ends at the middle of the block, so
                    // the edge lies at Z = 0 and points into the missing half.
                    if (!block.HasSlab(bay, floor, !front)) house.Repeat("torn front", 3, new((left + right) / 2, high, 0), front ? 180 : 0,
                        () => house.Torn(new((left + right) / 2, high, 0), new(0, 0, -inner), block.Bay));
                }
        house.Heap(block);
    }

    /// <summary>A slab's edge, that hangs on by its steel.</summary>
    /// <param name="most">Metres that it still reaches out.</param>
    public static void Torn(this House house, Vector3 at, Vector3 outward, float wide, float most = 0.75f)
    {
        // `at` is the middle of the edge at the height of the slab's top, and `outward` must be
        // level and one long, as lengths are multiplied by it.
        var along = Vector3.Cross(Vector3.UnitY, outward);
        // Rounded down, so strips are at least 0.4 m wide: 3 m give 7 strips of 0.43 m. An edge
        // shorter than 0.4 m gets none.
        var steps = (int)(wide / 0.4f);
        var last = house.Chance(0.05f, most * 0.7f);
        for (var i = 0; i < steps; i++)
        {
            var next = house.Chance(0, most);
            var a = at + along * wide * ((float)i / steps - 0.5f);
            var b = at + along * wide * ((i + 1f) / steps - 0.5f);
            // This strip ends at `next` and the following one begins there, since `last` takes it
            // over at the end of the round. Without that the edge would have gaps between strips.
            var c = b + outward * next;
            var d = a + outward * last;
            var down = new Vector3(0, -Block.Slab, 0);
            house.Quad("concrete floors|concrete", a, b, c, d, Vector3.UnitY);
            // The underside rises towards the break, where only 0.8 of the thickness is left.
            house.Quad("concrete floors|concrete", a + down, b + down, c + down * 0.8f, d + down * 0.8f, -Vector3.UnitY);
            house.Quad("concrete floors|concrete", d, c, c + down * 0.8f, d + down * 0.8f, outward);
            // steel bends down where concrete broke off
            var length = house.Chance(0.2f, 1.1f);
            var root = d + down * 0.5f;
            // The rod leaves the middle of the broken face almost level for half its length, and
            // from the knee on it mostly hangs.
            var knee = root + outward * length * 0.5f + new Vector3(0, -0.1f * length, 0);
            house.Beam("metal rods|rust", root, knee, 0.014f, 0.014f);
            house.Beam("metal rods|rust", knee, knee + outward * length * 0.25f + along * house.Chance(-0.2f, 0.2f)
                + new Vector3(0, -0.55f * length, 0), 0.014f, 0.014f);
            last = next;
        }
    }

    static void Heap(this House house, Block block)
    {
        var (wide, deep) = (block.Wide / 2 + Spill, block.Deep / 2 + Spill);
        var columns = (int)(wide * 2 / Step);
        // Rounded down, so the grid may end up to one step short of the far side.
        var rows = (int)(deep * 2 / Step);
        Vector3 At(int column, int row) => new(-wide + column * Step, Height(block, -wide + column * Step, -deep + row * Step),
            -deep + row * Step);
        var heap = new Shape().Use("");
        for (var row = 0; row <= rows; row++)
            for (var column = 0; column <= columns; column++) heap.Corner(At(column, row));
        for (var row = 0; row < rows; row++)
            for (var column = 0; column < columns; column++)
            {
                // Corners lie row after row with columns + 1 in each, so the one behind `a` in the
                // next row is a + columns + 1. With 10 columns, row 2 and column 3 is corner 25,
                // and behind it is 36.
                var a = row * (columns + 1) + column;
                // The highest of the four decides, so a cell stays if any part of it shows, and
                // the slope runs on into the ground instead of ending in the air.
                var most = MathF.Max(MathF.Max(heap.Corners[a].Position.Y, heap.Corners[a + 1].Position.Y),
                    MathF.Max(heap.Corners[a + columns + 1].Position.Y, heap.Corners[a + columns + 2].Position.Y));
                // below the ground or below the floor nobody sees it
                if (most < (MathF.Abs(heap.Corners[a].Position.X) < block.Wide / 2 && MathF.Abs(heap.Corners[a].Position.Z) < block.Deep / 2
                    ? Block.Socle : -0.25f)) continue;
                heap.Quad(a, a + columns + 1, a + columns + 2, a + 1);
            }
        // Nothing fell, or nothing of it shows, so there is nothing to scatter on either.
        if (heap.TriangleCount == 0) return;
        house.Put("rubble concrete|rubble", heap.Compact().Smooth(50), loose: false);

        // most of it lies where it is seen: on the slopes before the walls
        var high = heap.Corners.Select(static corner => corner.Position).Where(static at => at.Y > 0.1f).ToArray();
        var before = Array.FindAll(high, at => MathF.Abs(at.X) > block.Wide / 2 || MathF.Abs(at.Z) > block.Deep / 2);
        // whole slabs are long: they lie where they don't reach beyond the heap
        const float Slabs = Spill / 3;
        // Within 0.93 m of the walls. Half of the longest slab is 1.3 m, which makes 2.23 m, less
        // than the 2.8 m that the heap reaches.
        var near = Array.FindAll(high, at => MathF.Abs(at.X) < block.Wide / 2 + Slabs && MathF.Abs(at.Z) < block.Deep / 2 + Slabs);
        house.Debris(high, 120, 0);
        house.Debris(before, 230, 0);
        house.Debris(near, 0, 40);
        house.Sunk(before, 150);
    }

    /// <summary>What is still to be told apart on a heap: bricks, lumps, whole slabs.</summary>
    public static void Debris(this House house, Vector3[] places, int lumps, int slabs)
    {
        // Drawing from an empty list would fail at the index; a heap may well have no corner that
        // fits.
        if (places.Length == 0) return;
        for (var i = 0; i < lumps; i++)
        {
            var at = places[house.Random.Next(places.Length)] + new Vector3(house.Chance(-0.3f, 0.3f), 0, house.Chance(-0.3f, 0.3f));
            // The upper limit is drawn as well, so small lumps are more common than big ones.
            var size = house.Chance(0.12f, 0.2f + 0.5f * house.Chance());
            var turn = Rotations.Euler(house.Chance(-35, 35), house.Chance(0, 360), house.Chance(-35, 35));
            house.Beam(i % 3 == 0 ? "brick pieces|brick" : "concrete pieces|concrete", at - turn.Forward * size / 2,
                at + turn.Forward * size / 2, size * house.Chance(0.4f, 1), size * house.Chance(0.25f, 0.6f), turn.Up);
        }
        for (var i = 0; i < slabs; i++)
        {
            // half of them has sunk in
            var at = places[house.Random.Next(places.Length)] - new Vector3(0, house.Chance(0, 0.3f), 0);
            var turn = Rotations.Euler(house.Chance(-28, 28), house.Chance(0, 360), house.Chance(-20, 20));
            var length = house.Chance(1.2f, 2.6f);
            var across = house.Chance(0.8f, 1.4f);
            house.Beam("concrete pieces|panel", at - turn.Forward * length / 2, at + turn.Forward * length / 2, across, 0.2f, turn.Up);
            // The body has the size and turn of the drawn slab, with its length along the local Z
            // axis. Lumps get no body here.
            house.Stop("concrete", at, new(across, 0.2f, length), turn);
            for (var k = 0; k < 4; k++)
            {
                // Four rods in a row at one end, over 0.8 of the width: on a slab 1 m across they
                // are at -0.4, -0.13, 0.13 and 0.4.
                var root = at + turn * new Vector3((k / 3f - 0.5f) * across * 0.8f, 0, length / 2);
                house.Beam("metal rods|rust", root, root
                    + turn * new Vector3(house.Chance(-0.2f, 0.2f), house.Chance(0, 0.3f), house.Chance(0.2f, 0.7f)), 0.014f, 0.014f);
            }
        }
    }

    /// <summary>Broken panels that stick out of a heap: without them it would be a dune. One walks over them.</summary>
    static void Sunk(this House house, Vector3[] places, int count)
    {
        if (places.Length == 0) return;
        for (var i = 0; i < count; i++)
        {
            var at = places[house.Random.Next(places.Length)] - new Vector3(0, house.Chance(0, 0.12f), 0);
            var turn = Rotations.Euler(house.Chance(-38, 38), house.Chance(0, 360), house.Chance(-30, 30));
            // Half the length as a vector, so the panel reaches equally far to both sides of its
            // place.
            var half = house.Chance(0.25f, 0.4f + 0.5f * house.Chance()) * turn.Forward;
            house.Beam("concrete pieces|panel", at - half, at + half, house.Chance(0.3f, 0.9f), house.Chance(0.1f, 0.2f), turn.Up);
        }
    }

    /// <summary>High where whole bays fell, lower at the foot of walls that lost some floors.</summary>
    static float Height(Block block, float x, float z)
    {
        // The highest of all contributions counts, not their sum, so neighbouring bays don't pile
        // up into a peak.
        var high = 0f;
        for (var bay = 0; bay < block.Bays; bay++)
            foreach (var front in new[] { true, false })
            {
                // Counts the floors that stand in this half of the bay; one that lost none adds
                // nothing.
                var stood = Enumerable.Range(0, block.Floors).Count(floor => block.Has(bay, floor, front));
                if (stood == block.Floors) continue;
                var lost = block.Floors - stood;
                var (near, far) = front ? (0f, block.Deep / 2) : (-block.Deep / 2, 0f);
                // what fell from above lies before the wall
                if (stood > 0) (near, far) = front ? (far + 0.3f, far + 0.9f) : (near - 0.9f, near - 0.3f);
                // Distance from the footprint, zero inside it. The height is full there and runs
                // out Spill metres away.
                var dx = MathF.Max(MathF.Abs(x - block.Middle(bay)) - block.Bay / 2, 0);
                var dz = MathF.Max(MathF.Max(near - z, z - far), 0);
                // With five floors, a half that is gone altogether gives 1.1 + 1.6 = 2.7 m, and
                // one that lost two gives 0.6 m.
                var top = stood == 0 ? 1.1f + 0.32f * block.Floors : 0.3f * lost;
                high = MathF.Max(high, top * Paints.Smooth(Spill, 0, MathF.Sqrt(dx * dx + dz * dz)));
            }
        if (block.Open != 0)
        {
            // an end wall falls outward, and some of it in
            const float Outward = 0.6f;
            // Open serves as a sign, 1 or -1, that turns the open end to the positive side. The
            // ridge lies 0.6 m beyond the wall and fades over the remaining 2.2 m, so it too ends
            // at Spill.
            var beyond = x * block.Open - block.Wide / 2 - Outward;
            // The ridge keeps its full height up to 1.5 m before the corners of the block.
            var aside = MathF.Max(MathF.Abs(z) - block.Deep / 2 + 1.5f, 0);
            high = MathF.Max(high, (0.7f + 0.28f * block.Floors)
                * Paints.Smooth(Spill - Outward, 0, MathF.Sqrt(beyond * beyond + aside * aside)));
        }
        // Without rubble the ground sinks to -0.6, below both limits in Heap, so such cells drop
        // out. Elsewhere the broad bumps grow with the height, and the finer ones stop growing at
        // 1 m. The last 0.3 m lowers the whole, so that thin rims dip under the ground: 0.2 m
        // becomes about -0.1.
        return high < 0.02f ? -0.6f : high * (1 + 0.9f * Noise.Rough(x * 0.45f, z * 0.45f, 3, seed: block.Bays))
            + MathF.Min(high, 1) * 0.7f * Noise.Rough(x * 1.1f, z * 1.1f, 3) - 0.3f;
    }
}
