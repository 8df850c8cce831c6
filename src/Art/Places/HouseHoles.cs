namespace Lorvex.Art;

/// <summary>Where shells went through a wall: bricks break along their joints, boards snap off, clay and concrete crumble.</summary>
sealed partial class House
{
    // Metres, as the pictures of bricks and boards have them.
    const float Course = HouseFinishes.Repeat / 26;
    const float HalfBrick = HouseFinishes.Repeat / 16;
    const float BoardWide = HouseFinishes.Repeat / 14;

    /// <summary>That a hole takes from those of its house.</summary>
    const int ChancesOfHole = 24;

    /// <summary>A few courses, or a board: from where to where across it, and where its gap begins and ends on both sides.</summary>
    readonly record struct Strip(float From, float To, Vector2 Begins, Vector2 Ends);

    /// <summary>Where its edge is so even, one solid is enough.</summary>
    const float Even = HalfBrick * 0.8f;

    /// <summary>Fills the square that was left in a wall, up to a ragged hole.</summary>
    /// <param name="at">A place of the wall: along it, up, and how deep in it.</param>
    void Torn(Opening hole, Func<float, float, float, Vector3> at, Vector3 outward, float thick, string outside, string inside, string core)
    {
        var boards = outside.StartsWith("wood", StringComparison.Ordinal);
        var (low, high) = boards ? (hole.Sill, hole.Top) : (hole.Left, hole.Right);
        // the picture runs on from wall to wall, and so do its joints
        var start = Vector3.Dot(at(0, 0, 0) + Origin, at(1, 0, 0) - at(0, 0, 0));
        float Joint(float at, float apart) => MathF.Round((at + start) / apart) * apart - start;
        // what the house draws after this says where walls stand: however a hole looks, it takes as many chances
        var own = new Random(Random.Next());
        for (var i = 1; i < ChancesOfHole; i++) Random.Next();
        var strips = boards ? Boards(hole, own, Joint)
            : Courses(hole, own, outside.StartsWith("brick", StringComparison.Ordinal) ? Joint : null);
        for (var i = 0; i < strips.Count; i++)
        {
            var strip = strips[i];
            foreach (var (finish, deep, way) in new[] { (outside, 0f, outward), (inside, thick, -outward) })
            {
                Quad(finish, At(low, strip.From, deep), At(low, strip.To, deep), At(strip.Begins.Y, strip.To, deep),
                    At(strip.Begins.X, strip.From, deep), way);
                Quad(finish, At(high, strip.From, deep), At(high, strip.To, deep), At(strip.Ends.Y, strip.To, deep),
                    At(strip.Ends.X, strip.From, deep), way);
            }
            var along = At(1, 0, 0) - At(0, 0, 0);
            var across = At(0, 1, 0) - At(0, 0, 0);
            if (strip.Begins != strip.Ends)
            {
                Edge((strip.Begins.X, strip.From), (strip.Begins.Y, strip.To), along);
                Edge((strip.Ends.X, strip.From), (strip.Ends.Y, strip.To), -along);
            }
            // where one reaches further than the next, its side is seen
            var next = i + 1 < strips.Count ? strips[i + 1] : strip with { Begins = new(strip.Begins.Y), Ends = new(strip.Begins.Y) };
            if (i == 0) Side(strip.From, new(strip.Begins.X), strip.Begins.X, strip.Ends.X);
            Side(strip.To, new(strip.Begins.Y, strip.Ends.Y), next.Begins.X, next.Ends.X);

            void Side(float where, Vector2 open, float begins, float ends)
            {
                Edge((open.X, where), (begins, where), open.X < begins ? -across : across);
                Edge((open.Y, where), (ends, where), open.Y > ends ? -across : across);
            }
        }
        Wounds.Add(new Vector4(Origin + at(hole.Middle, hole.Sill + hole.Tall / 2, 0), MathF.Max(hole.Wide, hole.Tall) / 2));

        Solid(low, static strip => (strip.Begins.X + strip.Begins.Y) / 2);
        Solid(high, static strip => (strip.Ends.X + strip.Ends.Y) / 2);

        // what is left on one side of the gap stops bullets and people
        void Solid(float side, Func<Strip, float> gap)
        {
            for (var (first, next) = (0, 1); next <= strips.Count; next++)
            {
                if (next < strips.Count && MathF.Abs(gap(strips[next]) - gap(strips[first])) < Even) continue;
                var a = At(side, strips[first].From, 0);
                var b = At(strips.GetRange(first, next - first).Average(gap), strips[next - 1].To, thick);
                Stop(outside, (a + b) / 2, Vector3.Abs(b - a));
                first = next;
            }
        }

        Vector3 At(float along, float across, float deep) => boards ? at(across, along, deep) : at(along, across, deep);

        void Edge((float Along, float Across) a, (float Along, float Across) b, Vector3 facing)
        {
            if (a != b) Quad(core, At(a.Along, a.Across, 0), At(b.Along, b.Across, 0), At(b.Along, b.Across, thick),
                At(a.Along, a.Across, thick), facing);
        }
    }

    /// <summary>From below to above. No two holes are alike: wider at one end, and bitten out.</summary>
    /// <param name="joint">Of bricks: whole and halved ones stand out of the edge.</param>
    List<Strip> Courses(Opening hole, Random own, Func<float, float, float>? joint)
    {
        var leans = Between(own, -0.25f, 0.25f);
        var bitten = Between(own, 0, MathF.Tau);
        var strips = new List<Strip>();
        var last = new Vector2(hole.Middle);
        for (var from = hole.Sill; from < hole.Top - 0.001f;)
        {
            var to = from + (joint != null ? 1 + own.Next(2) : 1.5f) * Course;
            if (joint != null) to = MathF.Round((to + Origin.Y) / Course) * Course - Origin.Y;
            if (to > hole.Top - Course / 2) to = hole.Top;
            // a rounded square, so that it is wide at once
            var height = ((from + to) / 2 - hole.Sill - hole.Tall / 2) / (hole.Tall / 2 * 0.9f);
            var half = MathF.Abs(height) < 1 ? hole.Wide / 2 * MathF.Pow(1 - MathF.Abs(height * height * height), 0.5f) : 0;
            var open = new Vector2(End(-1), End(1));
            if (open.Y - open.X < 2 * HalfBrick) open = new(hole.Middle);
            strips.Add(joint != null ? new(from, to, new(open.X), new(open.Y)) : new(from, to, new(last.X, open.X), new(last.Y, open.Y)));
            (last, from) = (open, to);

            float End(int side)
            {
                var reach = half * (0.78f + 0.12f * MathF.Sin(3 * height + bitten * side) + side * leans * height * 0.5f
                    + Between(own, -0.1f, 0.1f));
                var end = hole.Middle + side * reach;
                return Math.Clamp(joint?.Invoke(end, HalfBrick) ?? end, hole.Left + 0.01f, hole.Right - 0.01f);
            }
        }
        return strips;
    }

    /// <summary>From one side to the other: three to five of them are broken, the middle ones most.</summary>
    static List<Strip> Boards(Opening hole, Random own, Func<float, float, float> joint)
    {
        var broken = 3 + own.Next(3);
        var first = joint(hole.Middle - broken * BoardWide / 2, BoardWide);
        var strips = new List<Strip> { Whole(hole.Left, first) };
        for (var i = 0; i < broken; i++)
        {
            var reach = hole.Tall / 2 * (1 - 0.5f * MathF.Abs(2 * (i + 0.5f) / broken - 1));
            strips.Add(new(first + i * BoardWide, first + (i + 1) * BoardWide, Snapped(-reach), Snapped(reach)));
        }
        strips.Add(Whole(first + broken * BoardWide, hole.Right));
        return strips;

        Strip Whole(float from, float to) => new(from, to, new(hole.Sill + hole.Tall / 2), new(hole.Sill + hole.Tall / 2));

        // aslant, as wood splits
        Vector2 Snapped(float from) => new Vector2(hole.Sill + hole.Tall / 2 + from * Between(own, 0.65f, 0.97f))
            + new Vector2(Between(own, -1, 1), Between(own, -1, 1)) * MathF.Min(0.06f, MathF.Abs(from) * 0.02f);
    }

    static float Between(Random own, float from, float to) => from + own.NextSingle() * (to - from);

    /// <summary>What fell out of a hole, in front of it: bricks, halves, plaster, each on the ground or on others.</summary>
    public void Rubble(Vector3 at, float wide, int count, string finish)
    {
        var fallen = new List<(Vector3 Top, float Reach)>();
        for (var i = 0; i < count; i++)
        {
            var (sin, cos) = MathF.SinCos(Chance(0, MathF.Tau));
            // most lie near the middle
            var away = Chance();
            var size = new Vector3(Chance(0.1f, 0.25f), Chance(0.05f, 0.07f), Chance(0.1f, 0.13f));
            var place = at + new Vector3(cos * away * wide, 0, sin * away * wide * 0.7f);
            foreach (var (top, reach) in fallen)
                if ((top - place).Flat.Length() < reach) place.Y = MathF.Max(place.Y, top.Y);
            // those on top lie askew, all are sunk a little into what carries them
            var askew = place.Y > at.Y ? 24 : 5;
            var turn = Rotations.Euler(Chance(-askew, askew), Chance(0, 360), Chance(-askew, askew));
            fallen.Add((place + size.Y * 0.8f * Vector3.UnitY, (size.X + size.Z) / 4));
            place.Y += size.Y * 0.3f;
            Beam(finish, place - turn.Forward * size.X / 2, place + turn.Forward * size.X / 2, size.Z, size.Y, turn.Up);
        }
    }
}
