/*
 * Builds the inside of a block from a grid of bays and floors, split at Z = 0 into a front half
 * (positive Z) and a back half (negative Z). Slabs, Rooms and Spine each draw one floor, and
 * Stairs draws the flights of the whole block. None of them calls another, yet they must agree:
 * Slabs leaves open the well through which Flights climbs, and the doors of Rooms and Spine
 * together connect the bays. Each asks the Block what still stands there. Heights are absolute,
 * except in Things, for which Rooms moves the origin to the floor.
 */
namespace Lorvex.Art;

/// <summary>The inside of a block: slabs, rooms that lead into each other, stairs to every floor, and what people left behind.</summary>
static class BlockRooms
{
    // Metres of the landing before the stairs, of a step, and how many there are to half a floor.
    const float Landing = 1.6f;
    const float Tread = 0.32f;
    const int Risers = 9;

    /// <summary>Wide enough for a man with his kit who is in a hurry.</summary>
    const float Door = 1.25f;

    static readonly string[] papers = ["brick walls|beige paper", "brick walls|green paper", "brick walls|room", "brick walls|rose paper"];

    /// <summary>
    /// Dividing by two gives neighbouring bays one paper, and the back starts three papers further
    /// on. So front bays 0 and 1 get beige and 2 and 3 green, while back bays 0 and 1 get rose, and
    /// 2 and 3 wrap round to beige.
    /// </summary>
    static string PaperOf(int bay, bool front) => papers[(bay / 2 + (front ? 0 : 3)) % papers.Length];

    /// <summary>One large room or two small ones: there isn't a wall between all bays, and none is without a door.</summary>
    static bool HasWall(Block block, int between, bool front) => between == block.Stair || between == block.Stair + 1
        || (between + (front ? 0 : 1)) % 2 == 0;

    /// <summary>
    /// Takes floors from 0 up to and including block.Floors, which is the roof. A slab's top lies
    /// at the height of its floor and its body hangs below, so the room underneath ends one slab
    /// thickness lower.
    /// </summary>
    public static void Slabs(this House house, Block block, int floor)
    {
        var low = block.Floor(floor) - Block.Slab;
        var high = block.Floor(floor);
        var roof = floor == block.Floors;
        foreach (var front in new[] { true, false })
        {
            // Both halves meet at Z = 0. Their outer edges, like those of the first and last bay,
            // stay 2 cm inside the block's outline.
            var (near, far) = front ? (0f, block.Deep / 2 - 0.02f) : (0.02f - block.Deep / 2, 0f);
            for (var bay = 0; bay < block.Bays; bay++)
            {
                if (!block.HasSlab(bay, floor, front)) continue;
                var (left, right, from) = (block.Left(bay) + (bay == 0 ? 0.02f : 0),
                    block.Left(bay + 1) - (bay == block.Bays - 1 ? 0.02f : 0), near);
                // Only the back half of the stair bay has a well, and neither the ground nor the
                // roof has one. There the slab is cut down to the strip from -Landing to 0, on
                // which the upper flight arrives.
                var well = bay == block.Stair && !front && floor > 0 && !roof;
                if (well) from = -Landing;
                // The key holds what changes the shape, but not the floor, whose height goes in as
                // the position. A new condition that alters the shape has to go into the key as
                // well.
                house.Repeat($"{(roof ? "roof" : "floor")} {bay} {front} {well}", 1, new(0, high, 0), 0, () =>
                    house.Quad("concrete floors|" + (roof ? "tar" : bay == block.Stair ? "concrete" : "floor"),
                        new(left, high + 0.004f, from), new(right, high + 0.004f, from), new(right, high + 0.004f, far),
                        new(left, high + 0.004f, far), Vector3.UnitY));
                // The ground floor gets its top face only: no ceiling, no edge and no body from
                // here on.
                if (floor == 0) continue;
                house.Repeat($"ceiling {bay} {front} {well}", 1, new(0, high, 0), 0,
                    () => house.Quad("concrete floors|ceiling paint", new(left, low, from), new(right, low, from), new(right, low, far),
                    new(left, low, far), -Vector3.UnitY));
                // Closes the cut edge of the landing, which one sees while climbing.
                if (well) house.Repeat("well", 1, new(0, high, 0), 0, () => house.Quad("concrete floors|concrete", new(left, low, from),
                    new(right, low, from), new(right, high, from), new(left, high, from), -Vector3.UnitZ));

                // neighbours are one body
                if (well) house.Stop("concrete", new((left + right) / 2, (low + high) / 2, from / 2), new(right - left, Block.Slab, -from));
                else if (!block.HasSlab(bay - 1, floor, front) || Well(bay - 1))
                {
                    // Only the first slab of a run gets here, and it stretches its body over all
                    // that follow without a gap or a well. With the stairs in bay 2 of 6 and
                    // nothing lost, the back has one body for bays 0 and 1, the landing's own, and
                    // one for bays 3 to 5. HasSlab is asked about bay -1 and about block.Bays too
                    // and must say no to both, or the run wouldn't end at the gable.
                    var last = bay;
                    while (block.HasSlab(last + 1, floor, front) && !Well(last + 1)) last++;
                    house.Stop("concrete", new((left + block.Left(last + 1)) / 2, (low + high) / 2, (near + far) / 2),
                        new(block.Left(last + 1) - left, Block.Slab, far - near));
                }
                // The same condition as `well` above, but for any bay; the two must change
                // together, or bodies would cover the well or leave holes in the floor.
                bool Well(int one) => one == block.Stair && !front && floor > 0 && !roof;
            }
        }
    }

    /// <summary>
    /// Draws the walls across the block and the furniture of one floor, which must be below
    /// block.Floors, as the ceiling height is taken from the slab above.
    /// </summary>
    public static void Rooms(this House house, Block block, int floor)
    {
        var (low, high) = (block.Floor(floor), block.Floor(floor + 1) - Block.Slab);
        foreach (var front in new[] { true, false })
        {
            var sign = front ? 1 : -1;
            var outer = block.Deep / 2 - Block.Thick;
            for (var between = 1; between < block.Bays; between++)
            {
                // Wall number `between` stands at the left edge of the bay with that number.
                // Besides the two at the stairs, the front has walls at even numbers and the back
                // at odd ones. A wall stays as long as the bay on either side of it still stands.
                if (!HasWall(block, between, front) || !block.Has(between - 1, floor, front) && !block.Has(between, floor, front)) continue;
                var x = block.Left(between) + Block.Thin / 2;
                var one = between;
                house.Repeat($"wall {between} {front}", 1, new(0, low, 0), 0, () =>
                {
                    // Both halves run towards positive Z, so that the first paper always belongs
                    // to the bay on the right and the second to the one on the left. The door is
                    // measured from the start of the wall: 0.9 at the front and outer - 0.9 at the
                    // back both put it 0.9 m from the middle of the block.
                    var (from, to) = front ? (new Vector2(x, 0), new Vector2(x, outer)) : (new(x, -outer), new(x, 0));
                    house.Wall(from, to, low, high, Block.Thin, Paper(one), Paper(one - 1), "brick walls|room",
                        [new(front ? 0.9f : outer - 0.9f, low, Door, 2.05f)]);
                });
                string Paper(int bay) => bay == block.Stair && !front ? "brick walls|oil paint" : PaperOf(bay, front);
            }
            for (var bay = 0; bay < block.Bays; bay++)
            {
                // The stair bay stays empty on both sides, and so does a bay with a hole, where
                // things would have no floor under them.
                if (!block.Has(bay, floor, front) || bay == block.Stair || block.HasHole(bay, floor, front)) continue;
                var middle = block.Middle(bay);
                // Neighbours differ: bay 0 gives 0 at the back (sofa) and 1 at the front
                // (kitchen), bay 1 gives 3 (cupboards) and 4 (table).
                var kind = (bay * 3 + (front ? 1 : 0)) % 6;
                house.Repeat($"things {bay} {front}", 1, new(0, low, 0), 0, () =>
                {
                    // Things counts its heights from the floor. The origin has to go back to
                    // default afterwards, since walls, slabs and stairs pass absolute heights and
                    // would be lifted twice.
                    house.Origin = new(0, low, 0);
                    house.Things(kind, middle, sign, outer);
                    house.Origin = default;
                });
            }
        }
    }

    /// <summary>The wall along the middle; through the windows one sees it from afar.</summary>
    public static void Spine(this House house, Block block, int floor)
    {
        var (low, high) = (block.Floor(floor), block.Floor(floor + 1) - Block.Slab);
        for (var bay = 0; bay < block.Bays; bay++)
        {
            // Half a bay is enough to keep the wall, which then closes off the side that still
            // stands.
            if (!block.Has(bay, floor, true) && !block.Has(bay, floor, false)) continue;
            var (left, right) = (block.Left(bay), block.Left(bay + 1));
            var wide = bay == block.Stair ? 1.7f : Door;
            var one = bay;
            // it ends inside the gables
            if (bay == 0) left += Block.Thick / 2;
            if (bay == block.Bays - 1) right -= Block.Thick / 2;
            // Doors are in even bays and at the stairs. Since cross walls stand at even numbers in
            // front and odd ones behind, a room of two bays has an even one among them. An odd bay
            // left alone beside the stairs is reached through its cross walls.
            house.Repeat($"spine {bay}", 1, new(0, low, 0), 0, () => house.Wall(new(left, -Block.Thin / 2), new(right, -Block.Thin / 2),
                low, high, Block.Thin, one == block.Stair ? "brick walls|oil paint" : PaperOf(one, false), PaperOf(one, true),
                "brick walls|room",
                one == block.Stair || one % 2 == 0 ? [new((right - left) / 2, low, wide, 2.1f)] : []));
        }
    }

    /// <summary>Two flights to a floor, with a landing under the window.</summary>
    public static void Stairs(this House house, Block block)
    {
        // The last floor has no stairs to the roof: five floors get four pairs of flights.
        for (var floor = 0; floor + 1 < block.Floors; floor++)
        {
            // A flight needs the stair bay at both its ends, or it would lead into the air.
            if (!block.Has(block.Stair, floor, false) || !block.Has(block.Stair, floor + 1, false)) continue;
            // The lambda reads the loop's own `floor`, so it has to run before the loop moves on.
            house.Repeat("stairs", 1, new(0, block.Floor(floor), 0), 0,
                () => house.Flights(block, block.Left(block.Stair) + Block.Thin / 2, block.Floor(floor)));
        }
    }

    static void Flights(this House house, Block block, float left, float low)
    {
        const string stone = "concrete steps|concrete";
        const float wide = 1.38f;
        // One tread fewer than risers, because the landing or the next floor is the last step: 8 ×
        // 0.32 = 2.56 m.
        const float run = Tread * (Risers - 1);
        // Each flight climbs half a storey. Two of them side by side need 2.76 m between the
        // walls, and the half block must be deeper than Landing + run = 4.16 m inside its wall, or
        // the middle landing has no depth left.
        var half = block.Storey / 2;
        var right = left + block.Bay - Block.Thin;
        var end = Block.Thick - block.Deep / 2;
        var rise = half / Risers;
        house.Block(stone, new(left, low + half - 0.16f, end), new(right, low + half, -Landing - run), solid: true);
        // The first flight goes up on the left, away from the middle of the block, from Z = -1.6
        // to -4.16. The second comes back on the right and ends at -1.6 one storey higher, just
        // where Slabs starts the strip beside the well.
        foreach (var (x, first, way) in new[] { (left, new Vector3(0, low, -Landing), -1),
            (right - wide, new(0, low + half, -Landing - run), 1) })
        {
            for (var i = 0; i < Risers; i++)
            {
                var (y, z) = (first.Y + i * rise, first.Z + way * i * Tread);
                house.Quad(stone, new(x, y, z), new(x + wide, y, z), new(x + wide, y + rise, z), new(x, y + rise, z), new(0, 0, -way));
                // The last riser has no tread, since it ends level with the landing or the floor.
                if (i + 1 < Risers) house.Quad(stone, new(x, y + rise, z), new(x + wide, y + rise, z),
                    new(x + wide, y + rise, z + way * Tread), new(x, y + rise, z + way * Tread), Vector3.UnitY);
            }
            // one slope carries feet through the middle of the steps
            var (from, to) = (first - new Vector3(0, 0, way * Tread / 2), first + new Vector3(0, half, way * (run + Tread / 2)));
            // The slope starts half a tread before the first riser and ends half a tread behind
            // the last, so at riser i it has climbed (i + 0.5) × rise, which is the middle of that
            // riser.
            var turn = Rotations.Look(to - from);
            // Moved down by half its thickness of 0.14 m, at right angles to the slope, so that
            // the upper face and not the core lies on the line.
            var middle = (from + to) / 2 + new Vector3(x + wide / 2, 0, 0) - turn.Up * 0.07f;
            house.Stop(stone, middle, new(wide, 0.14f, Vector3.Distance(from, to)), turn);
            // its underside, its sides, and the rail
            var sink = new Vector3(0, -0.2f, 0);
            foreach (var side in new[] { x, x + wide })
            {
                var at = new Vector3(side, 0, 0);
                house.Quad(stone, at + from + sink, at + to + sink, at + to, at + from, new(side == x ? -1 : 1, 0, 0));
            }
            house.Quad("concrete steps|ceiling paint", from + sink + new Vector3(x, 0, 0), to + sink + new Vector3(x, 0, 0),
                to + sink + new Vector3(x + wide, 0, 0), from + sink + new Vector3(x + wide, 0, 0), -turn.Up);
            // The rail belongs on the open side, towards the other flight. Comparing floats is
            // exact here, as x is `left` itself in the first round.
            var rail = new Vector3(x == left ? x + wide + 0.03f : x - 0.03f, 0, 0);
            house.Beam("wood furniture|brown trim", rail + from + new Vector3(0, 0.95f, 0), rail + to + new Vector3(0, 0.95f, 0), 0.05f,
                0.04f);
            for (var i = 0; i <= 6; i++) house.Beam("metal rails|iron", rail + Vector3.Lerp(from, to, i / 6f),
                rail + Vector3.Lerp(from, to, i / 6f) + new Vector3(0, 0.94f, 0), 0.02f, 0.02f);
        }
    }

    /// <summary>What stands in a room, away from its doors.</summary>
    static void Things(this House house, int kind, float x, int sign, float outer)
    {
        const string wood = "wood furniture|timber";
        const string dark = "wood furniture|brown trim";
        const string cloth = "wood furniture|carpet";
        const string sheet = "wood furniture|linen";
        const string white = "metal things|white iron";
        const string iron = "metal things|dark iron";
        // 0.6 m in from the outer wall. Below, `far - sign * d` goes d metres from there towards
        // the middle of the block, so one layout serves both halves as a mirror image.
        var far = sign * (outer - 0.6f);
        // a radiator below the window
        house.Block("metal things|white iron", new(x - 0.5f, 0.15f, sign * (outer - 0.12f) - 0.05f),
            new(x + 0.5f, 0.65f, sign * (outer - 0.12f) + 0.05f));
        // `u` counts from the middle of the bay, while `z` is the final position and the centre of
        // the piece; `low` is its underside. Pieces are solid unless told otherwise.
        void Piece(string finish, float u, float z, float wide, float tall, float deep, float low = 0, bool solid = true) =>
            house.Block(finish, new(x + u - wide / 2, low, z - deep / 2), new(x + u + wide / 2, low + tall, z + deep / 2), solid);
        // a leaf on the front of something, with a gap around it
        void Door(string finish, float u, float z, float wide, float low, float tall) =>
            house.Quad(finish, new(x + u - 0.012f, low, z - wide / 2 + 0.012f), new(x + u - 0.012f, low, z + wide / 2 - 0.012f),
                new(x + u - 0.012f, low + tall, z + wide / 2 - 0.012f), new(x + u - 0.012f, low + tall, z - wide / 2 + 0.012f),
                -Vector3.UnitX);
        switch (kind)
        {
            case 0: // sofa with two cushions and arms, a carpet before it
                Piece(dark, -1.0f, far - sign * 1.2f, 0.8f, 0.2f, 1.8f, 0.08f, false);
                foreach (var z in new[] { 0.75f, 1.65f }) Piece(cloth, -0.93f, far - sign * z, 0.68f, 0.17f, 0.86f, 0.28f, false);
                house.Beam(cloth, new(x - 1.36f, 0.6f, far - sign * 0.3f), new(x - 1.36f, 0.6f, far - sign * 2.1f), 0.2f, 0.62f,
                    new(-0.2f, 1, 0));
                foreach (var z in new[] { 0.24f, 2.16f }) Piece(cloth, -1, far - sign * z, 0.85f, 0.5f, 0.16f, 0.1f, false);
                house.Beam(sheet, new(x - 1.1f, 0.62f, far - sign * 0.45f), new(x - 0.95f, 0.5f, far - sign * 0.85f), 0.36f, 0.12f);
                // The parts were drawn without bodies; this one box, from the floor up to 0.48 m,
                // stands for the whole sofa.
                house.Stop(cloth, new(x - 1, 0.24f, far - sign * 1.2f), new(0.85f, 0.48f, 2));
                // Above the floor's face, which lies at 0.004, so that the two don't flicker. The
                // ends differ by 0.1 m, which lays the carpet askew.
                house.Quad(cloth, new(x - 0.4f, 0.015f, far - sign * 2), new(x + 1.1f, 0.015f, far - sign * 2.1f),
                    new(x + 1.1f, 0.015f, far - sign * 0.2f), new(x - 0.4f, 0.015f, far - sign * 0.3f), Vector3.UnitY);
                break;
            case 1: // kitchen: a stove, cupboards with doors, a fridge, one cupboard above that hangs open
                Piece(white, 1.15f, far - sign * 0.2f, 0.6f, 0.84f, 0.6f);
                Piece(iron, 1.15f, far - sign * 0.2f, 0.54f, 0.02f, 0.54f, 0.84f, false);
                Door(iron, 0.845f, far - sign * 0.2f, 0.42f, 0.2f, 0.42f);
                Piece(dark, 1.15f, far - sign * 1.1f, 0.58f, 0.8f, 1.1f, 0.04f);
                Piece(white, 1.14f, far - sign * 1.1f, 0.64f, 0.035f, 1.12f, 0.84f, false);
                foreach (var z in new[] { 0.83f, 1.37f }) Door(wood, 0.85f, far - sign * z, 0.5f, 0.1f, 0.68f);
                Piece(white, 1.15f, far - sign * 2.2f, 0.6f, 1.5f, 0.62f);
                Door(white, 0.835f, far - sign * 2.2f, 0.6f, 0.1f, 0.9f);
                Door(white, 0.835f, far - sign * 2.2f, 0.6f, 1.03f, 0.44f);
                house.Beam(iron, new(x + 0.8f, 0.75f, far - sign * 1.95f), new(x + 0.8f, 0.98f, far - sign * 1.95f), 0.02f, 0.025f);
                Piece(wood, 1.3f, far - sign * 1, 0.3f, 0.6f, 1.5f, 1.45f, false);
                // The cupboard has room for a third leaf at 1.5. That one is the beam below,
                // hinged at the end of the cupboard and swung 0.4 m into the room.
                foreach (var z in new[] { 0.5f, 1f }) Door(dark, 1.14f, far - sign * z, 0.47f, 1.47f, 0.56f);
                house.Beam(dark, new(x + 1.14f, 1.75f, far - sign * 1.74f), new(x + 0.74f, 1.75f, far - sign * 1.84f), 0.02f, 0.56f);
                break;
            case 2: // bed: two ends, a mattress that slid, a blanket and a pillow
                Piece(dark, -0.95f, far - sign * 1.1f, 0.92f, 0.14f, 1.95f, 0.18f, false);
                foreach (var (z, tall) in new[] { (0.1f, 0.95f), (2.1f, 0.6f) })
                    Piece(dark, -0.95f, far - sign * z, 0.95f, tall, 0.05f, 0, false);
                house.Beam(sheet, new(x - 0.93f, 0.4f, far - sign * 0.15f), new(x - 0.85f, 0.39f, far - sign * 2.04f), 0.86f, 0.16f);
                house.Beam(cloth, new(x - 0.9f, 0.45f, far - sign * 0.95f), new(x - 0.78f, 0.43f, far - sign * 2), 0.95f, 0.1f);
                house.Beam(sheet, new(x - 1.2f, 0.53f, far - sign * 0.38f), new(x - 0.68f, 0.52f, far - sign * 0.44f), 0.34f, 0.11f);
                house.Stop(dark, new(x - 0.95f, 0.25f, far - sign * 1.1f), new(0.95f, 0.5f, 2));
                break;
            case 3: // a wall of cupboards with doors and an open shelf, one fell
                Piece(dark, 1.2f, far - sign * 1.3f, 0.5f, 2.05f, 1.8f);
                foreach (var z in new[] { 0.7f, 1.3f, 1.9f })
                {
                    Door(wood, 0.945f, far - sign * z, 0.56f, 0.08f, 0.72f);
                    // The upper leaf in the middle is left out for the open shelf. The comparison
                    // holds because both values are the same literal.
                    if (z != 1.3f) Door(wood, 0.945f, far - sign * z, 0.56f, 0.86f, 1.12f);
                }
                // The cupboard is a full box with its front at 0.95, so what is on the shelf has
                // to stick out before it to be seen.
                Piece(sheet, 0.93f, far - sign * 1.2f, 0.04f, 0.2f, 0.3f, 0.9f, false);
                Piece(cloth, 0.93f, far - sign * 1.42f, 0.04f, 0.26f, 0.12f, 0.9f, false);
                house.Beam(wood, new(x + 0.1f, 0.22f, far - sign * 2.9f), new(x + 0.2f, 0.24f, far - sign * 1.2f), 0.75f, 0.4f);
                // The body lies straight though the cupboard lies askew; its centre is the mean of
                // the beam's ends, 0.15 and 2.05.
                house.Stop(wood, new(x + 0.15f, 0.22f, far - sign * 2.05f), new(0.75f, 0.44f, 1.7f));
                break;
            case 4: // table
                house.Furniture(x, far - sign * 1.4f);
                break;
            default: // bath and basin
                Piece(white, -1.05f, far - sign * 0.9f, 0.72f, 0.2f, 1.6f, 0, false);
                foreach (var u in new[] { -1.38f, -0.72f }) Piece(white, u, far - sign * 0.9f, 0.06f, 0.58f, 1.6f, 0, false);
                foreach (var z in new[] { 0.13f, 1.67f }) Piece(white, -1.05f, far - sign * z, 0.72f, 0.58f, 0.06f, 0, false);
                house.Stop(white, new(x - 1.05f, 0.29f, far - sign * 0.9f), new(0.72f, 0.58f, 1.6f));
                house.Beam(iron, new(x - 1.05f, 0.85f, far - sign * 0.1f), new(x - 1.05f, 0.8f, far - sign * 0.3f), 0.03f, 0.03f);
                Piece(white, 1.2f, far - sign * 0.7f, 0.45f, 0.2f, 0.55f, 0.65f, false);
                break;
        }
    }
}
