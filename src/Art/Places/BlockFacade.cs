namespace Lorvex.Art;

/// <summary>What one sees of a block from the street.</summary>
static class BlockFacade
{
    const string Room = "brick walls|room";
    const string Core = "concrete walls|concrete";

    public static void Facades(this House house, Block block, int floor)
    {
        foreach (var front in new[] { true, false })
            for (var bay = 0; bay < block.Bays; bay++)
            {
                if (!block.Has(bay, floor, front)) continue;
                // neighbours that stand are one wall
                var from = bay;
                while (block.Has(bay + 1, floor, front)) bay++;
                house.Facade(block, floor, front, from, bay + 1);
            }
        foreach (var side in new[] { -1, 1 })
        {
            var bay = side < 0 ? 0 : block.Bays - 1;
            house.End(block, floor, side, block.Has(bay, floor, false), block.Has(bay, floor, true));
        }
    }

    static void Facade(this House house, Block block, int floor, bool front, int from, int to)
    {
        var z = front ? block.Deep / 2 : -block.Deep / 2;
        var out_ = front ? 1 : -1;
        var (a, b) = front ? (new Vector2(block.Left(to), z), new Vector2(block.Left(from), z))
            : (new(block.Left(from), z), new(block.Left(to), z));
        var openings = new List<Opening>();
        for (var bay = from; bay < to; bay++) openings.Add(OpeningOf(block, floor, front, bay, MathF.Abs(block.Middle(bay) - a.X)));
        house.Wall(a, b, block.Floor(floor), block.Floor(floor + 1), Block.Thick, block.Outside, Room, Core, [.. openings]);
        for (var bay = from; bay < to; bay++) house.Fill(block, floor, front, bay, openings[bay - from]);

        // what is left of the walls beside and above
        foreach (var (bay, side) in new[] { (from - 1, -1), (to, 1) })
            if (bay >= 0 && bay < block.Bays) house.Stump(block, floor, new(side < 0 ? block.Left(from) : block.Left(to), z), side, out_,
                block.Bay * house.Chance(0.15f, 0.75f));
        if (floor + 1 < block.Floors)
            for (var bay = from; bay < to; bay++)
                if (!block.Has(bay, floor + 1, front) && !block.Has(bay - 1, floor + 1, front)
                    && !block.Has(bay + 1, floor + 1, front)) house.Ragged(block, floor + 1, bay, z, out_);

        // the joints between the panels
        if (!block.Outside.EndsWith("|panel")) return;
        for (var bay = from; bay <= to; bay++) Joint(new(block.Left(bay) - 0.02f, block.Floor(floor), 0),
            new(block.Left(bay) + 0.02f, block.Floor(floor + 1), 0));
        Joint(new(block.Left(from), block.Floor(floor) - 0.02f, 0), new(block.Left(to), block.Floor(floor) + 0.02f, 0));

        void Joint(Vector3 low, Vector3 high)
        {
            var at = z + out_ * 0.006f;
            house.Quad("concrete walls|joint", low with { Z = at }, new(high.X, low.Y, at), high with { Z = at }, new(low.X, high.Y, at),
                new(0, 0, out_));
        }
    }

    static Opening OpeningOf(Block block, int floor, bool front, int bay, float middle)
    {
        var low = block.Floor(floor);
        if (block.HasHole(bay, floor, front)) return new Opening(middle, low + (floor == 0 ? 0 : 0.15f), 2.7f, floor == 0 ? 2.3f : 2.2f,
            Shot: true);
        if (bay == block.Stair)
        {
            if (front && floor == 0) return new Opening(middle, low, 1.5f, 2.15f);
            // stairs have their windows between the floors
            if (!front) return new Opening(middle, low + (floor == 0 ? 1.75f : 1.5f), 1.3f, 0.85f, 1);
        }
        if (front && floor > 0 && block.Balconies.Contains(bay)) return new Opening(middle, low, 1.7f, 2.15f, 3);
        return new Opening(middle, low + 0.85f, 1.55f, 1.45f, 2);
    }

    static void Fill(this House house, Block block, int floor, bool front, int bay, Opening opening)
    {
        var z = front ? block.Deep / 2 : -block.Deep / 2;
        var heading = front ? 0 : 180;
        var along = new Vector3(front ? -1 : 1, 0, 0);
        var outward = new Vector3(0, 0, front ? 1 : -1);
        var foot = new Vector3(block.Middle(bay), opening.Sill, z);
        if (block.Burnt && (opening.Shot || Noise.At(bay, floor, front ? 1 : 2) < 0.5f))
            house.Smoked.Add(new Vector4(foot.X, opening.Top, z, opening.Wide / 2));
        if (opening.Shot) return;
        if (opening.Panes == 0)
        {
            house.Entrance(foot, opening);
            return;
        }
        house.Repeat($"window {opening.Wide} {opening.Tall}", opening.Panes == 2 ? 7 : 3, foot, heading,
            () => house.Window(foot, along, outward, opening, Block.Thick, "white trim", false, block.Burnt ? 0.97f : 0.68f));
        if (opening.Panes == 3) house.Repeat("balcony", 5, foot, heading, () => house.Balcony(foot, block.Accent));
    }

    /// <summary>Each family closed theirs in its own way: rails, sheets, boards, glass.</summary>
    static void Balcony(this House house, Vector3 foot, string accent)
    {
        const float half = 1.45f;
        const float deep = 1.05f;
        const float tall = 0.98f;
        var left = foot.X - half;
        var right = foot.X + half;
        var front = foot.Z + deep;
        house.Block("concrete floors|concrete", new(left, foot.Y - 0.16f, foot.Z), new(right, foot.Y - 0.02f, front), solid: true);
        foreach (var (from, to) in new[] { (new Vector3(left + 0.03f, 0, front - 0.03f), new Vector3(right - 0.03f, 0, front - 0.03f)),
            (new(left + 0.03f, 0, foot.Z), new(left + 0.03f, 0, front - 0.03f)),
            (new(right - 0.03f, 0, foot.Z), new(right - 0.03f, 0, front - 0.03f)) })
        {
            Vector3 At(Vector3 place, float y) => place with { Y = foot.Y + y };
            var look = house.Chance();
            house.Beam("metal rails|iron", At(from, tall), At(to, tall), 0.05f, 0.03f);
            if (look < 0.28f)
            {
                var steps = (int)(Vector3.Distance(from, to) / 0.13f);
                for (var i = 0; i <= steps; i++) house.Beam("metal rails|iron", At(Vector3.Lerp(from, to, (float)i / steps), -0.02f),
                    At(Vector3.Lerp(from, to, (float)i / steps), tall), 0.014f, 0.014f);
            }
            else
            {
                var finish = look < 0.6f ? "metal rails|iron" : look < 0.85f ? "metal rails|" + accent : "metal rails|green iron";
                house.Beam(finish, At(from, tall * 0.5f), At(to, tall * 0.5f), 0.02f, tall * 0.92f);
            }
            house.Stop("metal rails", At((from + to) / 2, tall / 2), Vector3.Abs(to - from) + new Vector3(0.04f, tall, 0.04f));
        }
        if (house.Chance() > 0.45f) return;
        // glazed, or what is left of that
        foreach (var x in new[] { left + 0.03f, foot.X - 0.48f, foot.X + 0.48f, right - 0.03f }) house.Beam("wood frames|white trim",
            new(x, foot.Y + tall, front - 0.03f), new(x, foot.Y + 2.45f, front - 0.03f), 0.06f, 0.05f);
        foreach (var y in new[] { tall + 0.03f, 2.42f }) house.Beam("wood frames|white trim", new(left, foot.Y + y, front - 0.03f),
            new(right, foot.Y + y, front - 0.03f), 0.05f, 0.06f);
        house.Beam("metal rails|iron", new(left - 0.05f, foot.Y + 2.5f, foot.Z + 0.55f), new(right + 0.05f, foot.Y + 2.5f, foot.Z + 0.55f),
            1.2f, 0.02f);
        for (var i = 0; i < 3; i++)
            if (house.Chance() < 0.4f) house.Quad("glass pane|glass", new(left + i * 0.96f, foot.Y + tall, front - 0.03f),
                new(left + i * 0.96f + 0.96f, foot.Y + tall, front - 0.03f), new(left + i * 0.96f + 0.96f, foot.Y + 2.4f, front - 0.03f),
                new(left + i * 0.96f, foot.Y + 2.4f, front - 0.03f), Vector3.UnitZ);
    }

    /// <summary>Steps, a slab on two posts above them, and a steel door that nobody closes any more.</summary>
    static void Entrance(this House house, Vector3 foot, Opening door)
    {
        for (var i = 0; i < 6; i++)
            house.Block("concrete steps|concrete", new(foot.X - 1.15f - i * 0.06f, -House.Foundation, foot.Z),
                new(foot.X + 1.15f + i * 0.06f, foot.Y - 0.02f - i * 0.15f, foot.Z + 1.3f + i * 0.32f), solid: true);
        house.Block("concrete steps|concrete", new(foot.X - 1.5f, foot.Y + 2.45f, foot.Z), new(foot.X + 1.5f, foot.Y + 2.6f, foot.Z + 1.5f),
            solid: true);
        foreach (var side in new[] { -1.35f, 1.35f }) house.Rod("metal rails|iron", new(foot.X + side, -0.3f, foot.Z + 1.35f),
            new(foot.X + side, foot.Y + 2.45f, foot.Z + 1.35f), 0.04f);
        house.Door(foot, new(-1, 0, 0), Vector3.UnitZ, door, Block.Thick, "brown trim", leaf: false);
        house.Beam("metal rails|green iron", new(foot.X + 0.72f, foot.Y + 0.02f, foot.Z + 0.4f),
            new(foot.X + 0.72f, foot.Y + 2.08f, foot.Z + 0.4f), 0.05f, 0.75f, Vector3.UnitX);
        // where the old women sat
        foreach (var x in new[] { -2.4f, 2.4f })
        {
            house.Beam("wood bench|timber", new(foot.X + x - 0.5f, 0.42f, foot.Z + 1.2f), new(foot.X + x + 0.5f, 0.42f, foot.Z + 1.2f),
                0.34f, 0.05f);
            foreach (var u in new[] { -0.42f, 0.42f }) house.Block("concrete steps|concrete",
                new(foot.X + x + u - 0.05f, -0.5f, foot.Z + 1.06f), new(foot.X + x + u + 0.05f, 0.4f, foot.Z + 1.34f));
        }
    }

    /// <summary>
    /// The gable, a hair into the other walls, as one wall where both halves stand; panels have a stripe of the town's colour.
    /// </summary>
    static void End(this House house, Block block, int floor, int side, bool back, bool front)
    {
        if (!back && !front) return;
        if (side == block.Open)
        {
            house.Sheared(block, floor, side, back, front);
            return;
        }
        var x = block.Wide / 2 * side;
        var outer = block.Deep / 2 - Block.Thick + 0.01f;
        var (bottom, top) = (block.Floor(floor), block.Floor(floor + 1));
        var (low, high) = (back ? -outer : 0, front ? outer : 0);
        // outside is to the right of the way
        var (from, to) = side > 0 ? (new Vector2(x, low), new Vector2(x, high)) : (new(x, high), new(x, low));
        Opening[] holes = [.. (block.Gables ?? []).Where(hole => hole.Floor == floor && hole.Side == side && hole.Aside > low + 1.4f
            && hole.Aside < high - 1.4f).Select(hole => new Opening(MathF.Abs(hole.Aside - from.Y), bottom + (floor == 0 ? 0 : 0.2f),
                house.Chance(2.1f, 2.7f), 2.2f, Shot: true))];
        house.Wall(from, to, bottom, top, Block.Thick, block.Outside, Room, Core, holes);
        // where a panel was hit, its paint is gone as well
        if (!block.Outside.EndsWith("|panel") || holes.Length > 0) return;
        void Strip(string finish, float from, float to, float down, float up, float lift) =>
            house.Quad(finish, new(x + side * lift, down, from), new(x + side * lift, down, to), new(x + side * lift, up, to),
            new(x + side * lift, up, from), new(side, 0, 0));
        var (near, far) = (back ? -block.Deep / 2 : 0, front ? block.Deep / 2 : 0);
        Strip("concrete walls|joint", near, far, bottom - 0.02f, bottom + 0.02f, 0.008f);
        foreach (var z in new[] { -outer / 3, outer / 3 })
            if (z > low && z < high) Strip("concrete walls|joint", z - 0.02f, z + 0.02f, bottom, top, 0.008f);
        if (back && front) Strip("concrete walls|" + block.Accent + " panel", 0.02f - outer / 3, outer / 3 - 0.02f, bottom, top, 0.004f);
    }

    /// <summary>
    /// The end wall lies at its own foot: only its edges hang on to the corners, and floors break off where they lay on it.
    /// </summary>
    static void Sheared(this House house, Block block, int floor, int side, bool back, bool front)
    {
        var x = block.Wide / 2 * side;
        var outer = block.Deep / 2 - Block.Thick + 0.01f;
        var (low, high) = (block.Floor(floor), block.Floor(floor + 1));
        foreach (var corner in new[] { -1, 1 })
        {
            if (!(corner < 0 ? back : front)) continue;
            var length = house.Chance(0.7f, 2.6f);
            var seed = house.Random.Next(99);
            var edge = new Vector2(x, corner * outer);
            var far = new Vector2(x, corner * (outer - length));
            // outside is to the right of the way
            var inward = side == corner;
            house.Wall(inward ? far : edge, inward ? edge : far, low, high, Block.Thick, block.Outside, Room, Core, [],
                u => low + (high - low) * Math.Clamp(1.15f - (inward ? length - u : u) / length + Noise.Rough(u * 1.3f, seed, 3) * 0.9f,
                    0.03f, 1));
            if (block.HasSlab(side < 0 ? 0 : block.Bays - 1, floor + 1, corner > 0))
                house.Torn(new(x, high, corner * outer / 2), new(side, 0, 0), outer, 0.3f);
        }
    }

    /// <summary>A wall that runs out into the air beside what still stands.</summary>
    static void Stump(this House house, Block block, int floor, Vector2 at, int side, int outward, float length)
    {
        var far = new Vector2(at.X + side * length, at.Y);
        var (from, to) = side * outward > 0 ? (far, at) : (at, far);
        var low = block.Floor(floor);
        var high = block.Floor(floor + 1);
        var seed = house.Random.Next(99);
        float Top(float u) => low + (high - low)
            * Math.Clamp(1.1f - (side * outward > 0 ? length - u : u) / length + Noise.Rough(u * 1.3f, seed, 3) * 0.9f, 0.03f, 1);
        house.Wall(from, to, low, high, Block.Thick, block.Outside, Room, Core, [], Top);
    }

    /// <summary>The foot of a wall whose storey is gone.</summary>
    static void Ragged(this House house, Block block, int floor, int bay, float z, int outward)
    {
        var (left, right) = (new Vector2(block.Left(bay), z), new Vector2(block.Left(bay + 1), z));
        var low = block.Floor(floor);
        var seed = bay * 7 + floor;
        house.Wall(outward > 0 ? right : left, outward > 0 ? left : right, low, low + 1.5f, Block.Thick, block.Outside, Room, Core, [],
            u => low + Math.Clamp(0.45f + Noise.Rough(u * 0.9f, seed, 3) * 1.6f, 0.05f, 1.5f));
    }

    /// <summary>The socle with its small dark windows, and the ground slab.</summary>
    public static void Base(this House house, Block block)
    {
        var (x, z) = (block.Wide / 2 + 0.05f, block.Deep / 2 + 0.05f);
        const string stone = "concrete base|concrete";
        foreach (var (a, b, out_) in new[] { (new Vector2(-x, z), new Vector2(x, z), Vector3.UnitZ),
            (new(x, -z), new(-x, -z), -Vector3.UnitZ), (new(x, z), new(x, -z), Vector3.UnitX), (new(-x, -z), new(-x, z), -Vector3.UnitX) })
        {
            house.Quad(stone, new(a.X, -House.Foundation, a.Y), new(b.X, -House.Foundation, b.Y), new(b.X, Block.Socle, b.Y),
                new(a.X, Block.Socle, a.Y), out_);
            var inward = -out_ * 0.06f;
            house.Quad(stone, new(a.X, Block.Socle, a.Y), new(b.X, Block.Socle, b.Y), new Vector3(b.X, Block.Socle, b.Y) + inward,
                new Vector3(a.X, Block.Socle, a.Y) + inward, Vector3.UnitY);
        }
        house.Stop(stone, new(0, (Block.Socle - House.Foundation) / 2, 0), new(x * 2, Block.Socle + House.Foundation, z * 2));
        for (var bay = 0; bay < block.Bays; bay++)
            foreach (var out_ in new[] { -1, 1 })
                if (bay != block.Stair && bay % 2 == 0) house.Block("concrete base|charred",
                    new(block.Middle(bay) - 0.35f, 0.2f, out_ * z - 0.01f), new(block.Middle(bay) + 0.35f, 0.45f, out_ * z + 0.01f));
    }

    /// <summary>A low wall around it, chimneys, aerials.</summary>
    public static void Roof(this House house, Block block)
    {
        var (low, top) = (block.Floor(block.Floors), block.Floors - 1);
        for (var bay = 0; bay < block.Bays; bay++)
            foreach (var front in new[] { true, false })
            {
                if (!block.Has(bay, top, front)) continue;
                var (a, b, z) = (new Vector2(block.Left(bay), 0), new Vector2(block.Left(bay + 1), 0),
                    new Vector2(0, front ? block.Deep / 2 : -block.Deep / 2));
                house.Wall(front ? b + z : a + z, front ? a + z : b + z, low, low + Block.Parapet, 0.22f, block.Outside, Core, Core, []);
                if (front && bay % 3 == 1) house.Block("concrete stove|concrete", new(block.Left(bay) - 0.4f, low, -0.35f),
                    new(block.Left(bay) + 0.4f, low + 1.15f, 0.35f), solid: true);
                if (front && bay % 4 == 2)
                {
                    var foot = new Vector3(block.Middle(bay), low, 2);
                    house.Rod("metal rails|iron", foot, foot + new Vector3(0, 2.8f, 0), 0.02f, 5);
                    for (var i = 0; i < 5; i++) house.Beam("metal rails|iron",
                        foot + new Vector3(-0.5f + i * 0.06f, 2.7f - i * 0.04f, i * 0.2f - 0.4f),
                        foot + new Vector3(0.5f - i * 0.06f, 2.7f - i * 0.04f, i * 0.2f - 0.4f), 0.012f, 0.012f);
                }
            }
        foreach (var side in new[] { -1, 1 })
            foreach (var front in new[] { true, false })
            {
                if (!block.Has(side < 0 ? 0 : block.Bays - 1, top, front)) continue;
                var (x, near, far) = (side * block.Wide / 2, front ? 0 : 0.22f - block.Deep / 2, front ? block.Deep / 2 - 0.22f : 0);
                house.Wall(side > 0 ? new(x, near) : new(x, far), side > 0 ? new(x, far) : new(x, near), low, low + Block.Parapet, 0.22f,
                    block.Outside, Core, Core, []);
            }
    }
}
