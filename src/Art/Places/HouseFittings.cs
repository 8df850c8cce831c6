/*
 * Builds the fittings of a house as extension methods that keep no state of their own: what they
 * make goes into the House they are given, as surfaces and bars through Quad, Beam, Block and
 * Slope, and as obstacles through Stop. Window and Door work in a frame of foot, along and
 * outward, so they fit a wall facing any way, while the rest take house coordinates with the floor
 * at height 0. House.Chance decides damage and small offsets, and how often it is asked depends on
 * the branches taken. No method here calls another.
 */
namespace Lorvex.Art;

/// <summary>What makes walls a house: windows, doors, floors, steps, a stove and its chimney.</summary>
static class HouseFittings
{
    /// <summary>
    /// Frame, bars and what is left of the glass; where much is <paramref name="broken"/>, some have planks nailed over them.
    /// <paramref name="trim"/>: painted boards around it.
    /// </summary>
    public static void Window(this House house, Vector3 foot, Vector3 along, Vector3 outward, Opening window, float thick, string frame,
        bool trim, float broken)
    {
        // Wall coordinates to house coordinates: u from the middle of the opening, v up from its
        // foot, out_ away from the outer face, so negative values lie inside the wall.
        Vector3 At(float u, float v, float out_) => foot + along * u + new Vector3(0, v, 0) + outward * out_;
        var wide = window.Wide / 2;
        var tall = window.Tall;
        // Negative, so the sash sits back from the outer face: 0.08 in a wall 0.2 thick, and no
        // more than 0.12 from a thickness of 0.3 on.
        var deep = -MathF.Min(thick * 0.4f, 0.12f);
        var sash = "wood frames|" + frame;
        foreach (var u in new[] { -wide + 0.03f, wide - 0.03f })
            house.Beam(sash, At(u, 0, deep), At(u, tall, deep), 0.07f, 0.06f, along, ends: false);
        foreach (var v in new[] { 0.03f, tall - 0.03f }) house.Beam(sash, At(-wide, v, deep), At(wide, v, deep), 0.07f, 0.06f, ends: false);
        // Splits each column of panes into a low and a high one; the glass below uses the same
        // height, so both must move together.
        var bar = tall * 0.7f;
        house.Beam(sash, At(-wide, bar, deep), At(wide, bar, deep), 0.05f, 0.045f, ends: false);
        // Starts at 1 because the frame already closes both sides: two panes get one upright at u
        // = 0, one pane gets none.
        for (var i = 1; i < window.Panes; i++) house.Beam(sash, At(-wide + i * 2 * wide / window.Panes, 0, deep),
            At(-wide + i * 2 * wide / window.Panes, tall, deep), 0.05f, 0.045f, along, ends: false);
        // a painted board sheds the rain
        house.Quad(sash, At(-wide - 0.04f, 0.015f, deep), At(wide + 0.04f, 0.015f, deep), At(wide + 0.04f, -0.025f, 0.06f),
            At(-wide - 0.04f, -0.025f, 0.06f), Vector3.UnitY);
        // The trim sits just outside the outer face, at positive depths, and reaches past the
        // opening to cover its edge.
        if (trim)
        {
            foreach (var u in new[] { -wide - 0.06f, wide + 0.06f }) house.Beam(sash, At(u, -0.1f, 0.012f), At(u, tall + 0.12f, 0.012f),
                0.13f, 0.024f, outward);
            house.Beam(sash, At(-wide - 0.17f, tall + 0.15f, 0.03f), At(wide + 0.17f, tall + 0.15f, 0.03f), 0.06f, 0.16f);
            house.Beam(sash, At(-wide - 0.12f, -0.1f, 0.012f), At(wide + 0.12f, -0.1f, 0.012f), 0.024f, 0.1f);
        }

        // One draw for the whole window: with broken at 0.5 the draw must fall below 0.15 for
        // planks. Each plank end gets its own reach and height, so they hang crooked.
        if (house.Chance() < broken * 0.3f)
        {
            // whoever stayed nailed up what he found
            for (var v = 0.1f; v < tall; v += house.Chance(0.17f, 0.3f))
                house.Beam("wood frames|timber", At(-wide - house.Chance(0.05f, 0.2f), v + house.Chance(-0.04f, 0.04f), 0.035f),
                    At(wide + house.Chance(0.05f, 0.2f), v + house.Chance(-0.04f, 0.04f), 0.035f), 0.022f, 0.15f);
            // Behind planks there is neither glass nor shards, and no draws are made for them.
            return;
        }
        for (var i = 0; i < window.Panes; i++)
            foreach (var (low, high) in new[] { (0.06f, bar - 0.02f), (bar + 0.02f, tall - 0.06f) })
            {
                // The 0.05 keeps glass clear of the uprights' middles: with wide at 0.6 and two
                // panes, the first runs from -0.55 to -0.05, the second from 0.05 to 0.55.
                var (left, right) = (-wide + i * 2 * wide / window.Panes + 0.05f, -wide + (i + 1) * 2 * wide / window.Panes - 0.05f);
                // A pane that fails the first draw gets a second: below 0.75 it leaves shards,
                // otherwise the field stays empty. If draws are even over 0 to 1, broken at 0.4
                // gives 60 % whole, 30 % shards and 10 % empty.
                if (house.Chance() > broken) house.Quad("glass pane|glass", At(left, low, deep), At(right, low, deep),
                    At(right, high, deep), At(left, high, deep), outward);
                else if (house.Chance() < 0.75f) Shards(left, right, low, high);
            }

        // teeth that still sit in the putty
        void Shards(float left, float right, float low, float high)
        {
            // One point per pane that its shards all lean towards, so they look like one break.
            var middle = new Vector2(house.Chance(left, right), house.Chance(low, high));
            (float U, float V)[] rim = [(left, low), ((left + right) / 2, low), (right, low), (right, (low + high) / 2), (right, high),
                ((left + right) / 2, high), (left, high), (left, (low + high) / 2)];
            // The rim goes round in order, corners and middles of sides by turns, so neighbours
            // share a side and the modulo joins the last point to the first.
            for (var i = 0; i < rim.Length; i++)
            {
                if (house.Chance() < 0.3f) continue;
                var (a, b) = (rim[i], rim[(i + 1) % rim.Length]);
                var reach = house.Chance(0.15f, 0.85f);
                // The tip starts from the middle of the shard's base and goes 15 to 85 % of the
                // way, so it stops short of the common point.
                var tip = Vector2.Lerp(new((a.U + b.U) / 2, (a.V + b.V) / 2), middle, reach);
                // The first corner is given again as the fourth, which makes the quad a triangle.
                house.Quad("glass pane|glass", At(a.U, a.V, deep), At(b.U, b.V, deep), At(tip.X, tip.Y, deep), At(a.U, a.V, deep), outward);
            }
        }
    }

    /// <summary>A frame, and the leaf standing open to the inside, if there still is one.</summary>
    public static void Door(this House house, Vector3 foot, Vector3 along, Vector3 outward, Opening door, float thick, string frame,
        bool leaf = true)
    {
        Vector3 At(float u, float v, float out_) => foot + along * u + new Vector3(0, v, 0) + outward * out_;
        var wide = door.Wide / 2;
        var tall = door.Tall;
        var name = "wood door|" + frame;
        // Posts stand in the middle of the wall's depth and take 0.8 of it, leaving a tenth of the
        // thickness free on each face.
        foreach (var u in new[] { -wide + 0.02f, wide - 0.02f }) house.Beam(name, At(u, 0, -thick / 2), At(u, tall, -thick / 2),
            thick * 0.8f, 0.05f, along);
        house.Beam(name, At(-wide, tall - 0.02f, -thick / 2), At(wide, tall - 0.02f, -thick / 2), thick * 0.8f, 0.05f);
        // Without a leaf, Chance isn't asked at all.
        if (!leaf) return;
        // The hinge is at the +along side, so a shut leaf would point along -along; 95 to 112
        // degrees opens it a little past square.
        var swing = Rotations.Around(Vector3.UnitY, house.Chance(95, 112)) * -along;
        var hinge = At(wide - 0.05f, 0, -thick + 0.02f);
        // Which side the turn ends on depends on how along and outward lie to each other, so a
        // leaf pointing outside is mirrored to the inside. Both terms still read the old swing.
        // This must come before front is taken from it.
        if (Vector3.Dot(swing, outward) > 0) swing = swing.OnPlane(outward) - outward * Vector3.Dot(swing, outward);
        var size = door.Wide - 0.1f;
        var front = Vector3.Cross(Vector3.UnitY, swing);
        // One upright beam through the middle of the leaf: its width is the leaf's, and front
        // turns its thin side.
        house.Beam(name, hinge + swing * size / 2 + new Vector3(0, 0.02f, 0), hinge + swing * size / 2 + new Vector3(0, tall - 0.05f, 0),
            size, 0.04f, front);
        // Two cross boards, set off along front so that they stand out from a leaf only 0.04
        // thick.
        foreach (var v in new[] { 0.3f, tall - 0.35f }) house.Beam(name, hinge + swing * 0.06f + front * 0.03f + new Vector3(0, v, 0),
            hinge + swing * (size - 0.06f) + front * 0.03f + new Vector3(0, v, 0), 0.03f, 0.13f);
    }

    /// <summary>
    /// Stones under the walls, the floor on them, boards above; where a shell came through the roof, it went through these as well.
    /// </summary>
    public static void Storey(this House house, float wide, float deep, float tall, string floor, Shelled[] holes, bool ceiling = true)
    {
        const float ledge = 0.05f;
        // Half sizes of the base, which stands out 0.05 beyond the walls all round.
        var (x, z) = (wide / 2 + ledge, deep / 2 + ledge);
        const string stone = "concrete base|concrete";
        // Each side of the base from the bottom of the foundation up to 0, with the direction it
        // faces.
        foreach (var (a, b, out_) in new[] { (new Vector2(-x, z), new Vector2(x, z), Vector3.UnitZ),
            (new(x, -z), new(-x, -z), -Vector3.UnitZ), (new(x, z), new(x, -z), Vector3.UnitX), (new(-x, -z), new(-x, z), -Vector3.UnitX) })
            house.Quad(stone, new(a.X, -House.Foundation, a.Y), new(b.X, -House.Foundation, b.Y), new(b.X, 0, b.Y), new(a.X, 0, a.Y), out_);
        // These four strips, 0.1 wide, cover the rim of the base; the wooden floor begins where
        // they end.
        house.Quad(stone, new(-x, 0, z), new(x, 0, z), new(x, 0, z - 0.1f), new(-x, 0, z - 0.1f), Vector3.UnitY);
        house.Quad(stone, new(-x, 0, -z), new(x, 0, -z), new(x, 0, 0.1f - z), new(-x, 0, 0.1f - z), Vector3.UnitY);
        house.Quad(stone, new(-x, 0, -z), new(-x, 0, z), new(0.1f - x, 0, z), new(0.1f - x, 0, -z), Vector3.UnitY);
        house.Quad(stone, new(x, 0, -z), new(x, 0, z), new(x - 0.1f, 0, z), new(x - 0.1f, 0, -z), Vector3.UnitY);
        // A single box carries whoever walks here: its top is at 0, level with the stones and
        // 0.004 below the drawn floor.
        house.Stop(stone, new(0, -House.Foundation / 2, 0), new(x * 2, House.Foundation, z * 2));
        house.Quad("wood floor|" + floor, new(-x + 0.1f, 0.004f, -z + 0.1f), new(x - 0.1f, 0.004f, -z + 0.1f),
            new(x - 0.1f, 0.004f, z - 0.1f), new(-x + 0.1f, 0.004f, z - 0.1f), Vector3.UnitY);

        if (!ceiling) return;
        const float board = 0.3f;
        // Left edge of the run of unbroken boards that has no solid yet.
        var whole = -wide / 2 + 0.1f;
        for (var at = whole; at < wide / 2 - 0.1f; at += board)
        {
            // The last board is cut to fit: a house 4 wide has boards from -1.9 to 1.9, twelve of
            // 0.3 and one of 0.2.
            var right = MathF.Min(at + board, wide / 2 - 0.1f);
            // Measured from the board's left edge. With those boards, a hole at X 0 and 1 wide
            // breaks the ones starting at -0.4, -0.1 and 0.2. Where holes overlap, the first in
            // the array counts; the nullable cast makes no match come out as null.
            var hole = holes.Where(one => MathF.Abs(one.X - at) < one.Wide * 0.45f).Cast<Shelled?>().FirstOrDefault();
            // Both stumps draw their own length, board by board, which makes the edge ragged: a
            // hole 1 wide opens a gap of 0.4 to 1.1.
            var ends = hole is { } gone ? new[] { (-deep / 2 + 0.1f, gone.Z - gone.Wide * house.Chance(0.2f, 0.55f)),
                (gone.Z + gone.Wide * house.Chance(0.2f, 0.55f), deep / 2 - 0.1f) } : [(-deep / 2 + 0.1f, deep / 2 - 0.1f)];
            if (hole != null)
            {
                // Closes the run before this board with one solid. If the board before was broken
                // too, the run has no width and Stop drops it.
                Stop(whole, at, -deep / 2 + 0.1f, deep / 2 - 0.1f);
                whole = right;
            }
            foreach (var (from, to) in ends)
            {
                // Near a wall a stump can come out tiny or even negative in length; such ones are
                // left out.
                if (to - from < 0.1f) continue;
                // Stumps get solids of their own, since whole boards are gathered into runs.
                if (hole != null) Stop(at, right, from, to);
                house.Quad("wood floor|ceiling", new(at, tall, from), new(right, tall, from), new(right, tall, to), new(at, tall, to),
                    -Vector3.UnitY);
                house.Quad("wood floor|timber", new(at, tall + 0.03f, from), new(right, tall + 0.03f, from), new(right, tall + 0.03f, to),
                    new(at, tall + 0.03f, to), Vector3.UnitY);
            }
        }
        // The run after the last hole; without holes this one solid covers the whole ceiling.
        Stop(whole, wide / 2 - 0.1f, -deep / 2 + 0.1f, deep / 2 - 0.1f);

        // who jumps below them bumps his head
        void Stop(float left, float right, float from, float to)
        {
            if (right - left > 0.01f)
                house.Stop("wood floor|ceiling", new((left + right) / 2, tall + 0.04f, (from + to) / 2),
                    new(right - left, 0.08f, to - from));
        }
    }

    /// <summary>From the ground to the door: blocks of concrete, deep in the ground like the house.</summary>
    public static void Steps(this House house, float x, float z, float wide)
    {
        // Each block starts at z and runs under the ones above, so just 0.32 of it shows as a
        // tread. Tops lie at -0.02, -0.17 and -0.32, and each lower one is 0.12 wider on both
        // sides.
        for (var i = 0; i < 3; i++) house.Block("concrete steps|concrete", new(x - wide / 2 - i * 0.12f, -House.Foundation, z),
            new(x + wide / 2 + i * 0.12f, -0.02f - i * 0.15f, z + 0.75f + i * 0.32f), solid: true);
    }

    /// <summary>A little roof on posts over the door.</summary>
    public static void Porch(this House house, float x, float z, float wide, string post, string cover)
    {
        var left = x - wide / 2;
        var right = x + wide / 2;
        // The porch reaches out towards +z from the wall at z, as the steps do.
        var front = z + 1.35f;
        foreach (var side in new[] { left, right })
        {
            house.Beam("wood porch|" + post, new(side, -0.6f, front), new(side, 2.15f, front), 0.1f, 0.1f);
            house.Beam("wood porch|" + post, new(side, 2.15f, front), new(side, 2.62f, z), 0.07f, 0.1f);
            house.Beam("wood porch|" + post, new(side, 0.9f, z), new(side, 0.9f, front), 0.05f, 0.08f);
            // Eight bars on each side, the last at z + 1.27; their tops end inside the rail.
            for (var at = z + 0.15f; at < front - 0.05f; at += 0.16f) house.Beam("wood porch|" + post, new(side, -0.05f, at),
                new(side, 0.88f, at), 0.025f, 0.05f);
        }
        house.Beam("wood porch|" + post, new(left - 0.1f, 2.13f, front), new(right + 0.1f, 2.13f, front), 0.08f, 0.12f);
        // The cover overhangs the front by 0.3 and stays about 0.1 above the rafters' middle
        // lines: 2.24 over 2.15 at the front, 2.72 over 2.62 at the wall.
        house.Slope(cover, new(left - 0.25f, 2.13f, front + 0.3f), new(right + 0.25f, 2.13f, front + 0.3f), new(left - 0.25f, 2.72f, z),
            new(right + 0.25f, 2.72f, z), new(0.6f, 1.7f), [], 0);
    }

    /// <summary>A whitewashed stove for cooking and sleeping on, and its chimney through the roof.</summary>
    public static void Stove(this House house, float x, float z, float ceiling, float top)
    {
        const string plaster = "brick stove|whitewash";
        house.Block(plaster, new(x - 0.8f, 0, z - 0.55f), new(x + 0.8f, 0.95f, z + 0.55f), solid: true);
        house.Block(plaster, new(x - 0.8f, 0.95f, z - 0.55f), new(x + 0.15f, 1.5f, z + 0.55f), solid: true);
        // The chimney stands on the higher part of the stove, so ceiling has to be above 1.5.
        house.Block(plaster, new(x - 0.75f, 1.5f, z - 0.25f), new(x - 0.25f, ceiling, z + 0.25f), solid: true);
        const string brick = "brick stove|brick";
        // Same outline as below, but bare brick from the ceiling on; top has to be above ceiling.
        house.Block(brick, new(x - 0.75f, ceiling, z - 0.25f), new(x - 0.25f, top, z + 0.25f), solid: true);
        house.Block(brick, new(x - 0.8f, top, z - 0.3f), new(x - 0.2f, top + 0.15f, z + 0.3f));
        house.Block("concrete steps|concrete", new(x - 0.84f, top + 0.15f, z - 0.34f), new(x - 0.16f, top + 0.2f, z + 0.34f));
    }

    /// <summary>A table and a bench, one of them no longer on its feet.</summary>
    public static void Furniture(this House house, float x, float z)
    {
        const string wood = "wood furniture|timber";
        house.Beam(wood, new(x - 0.6f, 0.74f, z), new(x + 0.6f, 0.74f, z), 0.75f, 0.04f);
        foreach (var (u, v) in new[] { (-0.5f, -0.3f), (0.5f, -0.3f), (-0.5f, 0.3f), (0.5f, 0.3f) }) house.Beam(wood, new(x + u, 0, z + v),
            new(x + u, 0.72f, z + v), 0.06f, 0.06f);
        // One box from the floor to the table's top at 0.76 also fills the space between the legs.
        house.Stop(wood, new(x, 0.38f, z), new(1.2f, 0.76f, 0.75f));
        // The seat stands on its long edge, thin across and 0.3 high, so its legs stick out
        // sideways along z.
        house.Beam(wood, new(x - 0.7f, 0.16f, z + 0.75f), new(x + 0.5f, 0.16f, z + 0.95f), 0.04f, 0.3f);
        foreach (var u in new[] { -0.5f, 0.3f }) house.Beam(wood, new(x + u, 0.16f, z + 0.8f), new(x + u + 0.08f, 0.16f, z + 1.2f), 0.05f,
            0.05f);
    }

    /// <summary>
    /// Between an inner wall at <paramref name="wall"/>, the outer one at <paramref name="far"/> and the back of the house: a bed with a
    /// carpet
    /// over it, a cupboard that somebody went through, a chair.
    /// </summary>
    public static void Bedroom(this House house, float wall, float far, float back)
    {
        const string wood = "wood furniture|timber";
        const string painted = "wood furniture|brown trim";
        const string cloth = "wood furniture|carpet";
        const string sheet = "wood furniture|linen";
        // Mirrors the room: 1 if the inner wall has the greater x, -1 if the outer one has. At 0
        // the furniture would fold together, so the two must differ.
        var inward = MathF.Sign(wall - far);
        // bed: two ends, a frame, a mattress that slid off a little, a pillow
        var x = far + inward * 0.5f;
        // Things are laid out from back towards +z, as far as the floor carpet's edge at back +
        // 3.1.
        var foot = back + 2.05f;
        foreach (var (z, tall) in new[] { (back + 0.06f, 0.95f), (foot, 0.7f) }) house.Block(painted, new(x - 0.45f, 0.12f, z - 0.02f),
            new(x + 0.45f, tall, z + 0.02f));
        foreach (var u in new[] { -0.43f, 0.43f })
        {
            house.Beam(painted, new(x + u, 0.34f, back + 0.06f), new(x + u, 0.34f, foot), 0.03f, 0.14f);
            foreach (var z in new[] { back + 0.06f, foot }) house.Beam(painted, new(x + u, 0, z), new(x + u, 0.2f, z), 0.05f, 0.05f);
        }
        house.Beam(sheet, new(x + inward * 0.05f, 0.44f, back + 0.1f), new(x + inward * 0.12f, 0.42f, foot - 0.06f), 0.84f, 0.15f);
        // Wider than the mattress and 0.02 above its top, so the carpet hangs over the sides; it
        // starts beyond the pillow.
        house.Beam(cloth, new(x + inward * 0.06f, 0.47f, back + 0.85f), new(x + inward * 0.16f, 0.45f, foot - 0.12f), 0.92f, 0.13f);
        house.Beam(sheet, new(x - 0.28f, 0.57f, back + 0.32f), new(x + 0.26f, 0.56f, back + 0.36f), 0.36f, 0.11f);
        house.Stop(wood, new(x, 0.26f, back + 1.05f), new(0.9f, 0.52f, 2));
        // the carpet hangs where he slept
        house.Quad(cloth, new(far + inward * 0.012f, 0.75f, back + 0.1f), new(far + inward * 0.012f, 0.75f, back + 0.75f),
            new(far + inward * 0.012f, 1.95f, back + 0.75f), new(far + inward * 0.012f, 1.95f, back + 0.1f), new(inward, 0, 0));
        house.Quad(cloth, new((wall + far) / 2 - 0.65f, 0.012f, back + 1.3f), new((wall + far) / 2 + 0.5f, 0.012f, back + 1.2f),
            new((wall + far) / 2 + 0.62f, 0.012f, back + 3), new((wall + far) / 2 - 0.5f, 0.012f, back + 3.1f), Vector3.UnitY);

        // cupboard: back, sides, boards, one door open and one gone
        var front = wall - inward * 0.46f;
        var left = back + 0.12f;
        var right = back + 1.12f;
        // The front lies on either side of the wall, depending on inward, so the two are sorted
        // for the blocks' lower and upper corners: a wall at 1 with far at 4 gives 1 to 1.46, with
        // far at -2 it gives 0.54 to 1.
        var (low, high) = (MathF.Min(wall, front), MathF.Max(wall, front));
        house.Block(wood, new(wall - inward * 0.02f - 0.01f, 0.05f, left), new(wall - inward * 0.02f + 0.01f, 1.85f, right));
        foreach (var z in new[] { left, right }) house.Block(painted, new(low, 0, z - 0.012f), new(high, 1.87f, z + 0.012f));
        foreach (var y in new[] { 0.08f, 0.62f, 1.15f, 1.86f }) house.Block(y > 1.8f ? painted : wood, new(low, y - 0.012f, left),
            new(high, y + 0.012f, right));
        // Hinged at the right front edge and about 0.47 long, half the cupboard's width, it is
        // swung well past square into the room.
        house.Beam(painted, new(front, 0.96f, right), new(front - inward * 0.34f, 0.96f, right + 0.32f), 0.024f, 1.72f);
        house.Stop(wood, new((low + high) / 2, 0.93f, (left + right) / 2), new(0.46f, 1.86f, 1));
        // Heights follow the shelves at 0.62, 0.08 and 1.15, so moving a shelf means moving what
        // lies on it. The lowest pile is carpet, the others linen.
        foreach (var (y, z, wide) in new[] { (0.70f, left + 0.3f, 0.4f), (0.14f, left + 0.6f, 0.5f),
            (1.21f, left + 0.7f, 0.3f) }) house.Block(y < 0.5f ? cloth : sheet, new(low + 0.06f, y - 0.06f, z - wide / 2),
            new(high - 0.08f, y + 0.07f, z + wide / 2));

        // a chair lies where it fell
        var chair = new Vector3((wall + far) / 2 - inward * 0.2f, 0, back + 2.5f);
        // The seat stands upright, since the chair lies on its side: legs reach out towards +z,
        // the back towards -z, each as one pair near the floor and one at 0.41.
        house.Beam(painted, chair + new Vector3(-0.2f, 0.23f, 0), chair + new Vector3(0.2f, 0.23f, 0.1f), 0.03f, 0.42f);
        foreach (var (u, y) in new[] { (-0.17f, 0.05f), (-0.17f, 0.41f), (0.17f, 0.05f), (0.17f, 0.41f) }) house.Beam(painted,
            chair + new Vector3(u, y, 0), chair + new Vector3(u - 0.1f, y, 0.43f), 0.035f, 0.035f);
        foreach (var y in new[] { 0.05f, 0.41f }) house.Beam(painted, chair + new Vector3(-0.17f, y, 0),
            chair + new Vector3(-0.06f, y, -0.45f), 0.035f, 0.035f);
        house.Beam(painted, chair + new Vector3(-0.07f, 0.05f, -0.4f), chair + new Vector3(-0.07f, 0.41f, -0.4f), 0.02f, 0.12f);
    }
}
