using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Lorvex.Platform;

/// <summary>
/// The cheapest row of pieces between two points, and the string pulled tight in it. A few beacons around the map know
/// what it costs to get from them to anywhere: so each search knows what is still to come, trenches and walls included, and
/// looks at little more than the way itself.
/// </summary>
sealed partial class PathSearch(NavMesh mesh, float[] costs)
{
    /// <summary>Start and goal may lie so far off the mesh.</summary>
    const float Beside = 2;

    // An odd number, so that no two see a way from the same side; so many are asked about each way.
    const int Beacons = 15;
    const int Asked = 6;

    /// <summary>Trusting the beacons more than they know halves the search, and makes a way one part in a hundred longer.</summary>
    const float Eager = 1.15f;

    /// <summary>A way that has arrived waits for others that may be so many metres shorter than they looked.</summary>
    const float LastCall = 5;

    /// <summary>
    /// So many pieces are looked at; then the way ends at the nearest of them. A goal that something shut in costs no more.
    /// </summary>
    const int Patience = 15000;

    /// <summary>Pieces that all searches together have looked at.</summary>
    public long Looked { get; private set; }

    int searches;
    (float Guess, NavPiece Piece)[] waiting = new (float, NavPiece)[1024];
    int waitingCount;

    // what is searched for
    NavPiece? goal;
    Vector3 aim;
    readonly (int Beacon, float ToGoal)[] asked = new (int, float)[Asked];
    float cheapest;

    /// <summary>What the beacons know no longer holds.</summary>
    public bool PricesChanged;

    public PathKind Run(Vector3 from, Vector3 to, int areas, Span<Vector3> corners, out int count)
    {
        count = 0;
        if (corners.Length == 0 || mesh.Find(from, Beside, new Wanted(areas), out from) is not { } start) return PathKind.None;

        if (PricesChanged) LightBeacons(mesh.Pieces());

        // what can't be reached at all isn't searched for, but the place nearest to it
        var kind = PathKind.Complete;
        goal = mesh.Find(to, Beside, new Wanted(areas), out aim);
        if (goal == null || goal.Region.Island != start.Region.Island)
        {
            kind = PathKind.Partial;
            goal = Toward(to, new Wanted(areas, start.Region.Island));
        }

        ChooseBeacons(start);
        if (!Search(start, from, areas))
        {
            kind = PathKind.Partial;
            goal = Toward(aim, new Wanted(areas, Search: searches));
        }
        count = Pull(start, from, goal, corners);
        return kind;

        // as near to it as one gets; to the end of the world one doesn't set out
        NavPiece Toward(Vector3 place, Wanted wanted)
        {
            if (mesh.Find(place, Vector3.Distance(from, place) + 1, wanted, out aim) is { } near) return near;
            aim = from;
            return start;
        }
    }

    /// <summary>Without a goal it goes everywhere.</summary>
    [MethodImpl(Code.CalledOnce)]
    bool Search(NavPiece start, Vector3 from, int areas)
    {
        searches++;
        waitingCount = 0;
        start.Search = searches;
        start.Closed = false;
        start.Before = null;
        start.Promise = 0;
        start.Entry = from;
        start.Bend = from;
        start.Left = from;
        start.Right = from;
        start.BendCost = 0;
        Push(0, start);
        for (var last = Looked + Patience; waitingCount > 0 && (goal == null || Looked < last);)
        {
            var piece = Pop();
            if (piece.Closed) continue;
            piece.Closed = true;
            Looked++;
            if (piece == goal) return true;
            foreach (ref readonly var link in CollectionsMarshal.AsSpan(piece.Links))
                if ((areas >> link.To.Area & 1) != 0 && (link.To.Search != searches || !link.To.Closed))
                    Enter(piece, link);
        }
        return false;
    }

    /// <summary>
    /// Pulls the string on through a link: straight from its last bend where that is in view, else around the corner that
    /// hides it. If no way into the next piece promised more, it waits for its turn.
    /// </summary>
    void Enter(NavPiece piece, in NavLink link)
    {
        var next = link.To;
        var price = costs[piece.Area];
        var priceBeyond = costs[next.Area];
        var bend = piece.Bend;
        var cost = piece.BendCost;
        var (left, right) = (piece.Left, piece.Right);
        var hider = left != bend && Turn(bend, left, link.Right) > 0 ? left : right != bend
            && Turn(bend, right, link.Left) < 0 ? right : bend;
        if (hider != bend)
        {
            cost += Vector3.Distance(bend, hider) * price;
            bend = hider;
            left = hider;
            right = hider;
        }

        // the part of the link that is in view
        var seenLeft = link.Left;
        var seenRight = link.Right;
        if (left != bend && Turn(bend, left, link.Left) > 0) seenLeft = Meet(bend, left, link.Left, link.Right);
        else left = link.Left;
        if (right != bend && Turn(bend, right, link.Right) < 0) seenRight = Meet(bend, right, link.Left, link.Right);
        else right = link.Right;

        var toward = goal == null ? next.Middle : aim;
        var entry = Crossing(bend, price, toward, priceBeyond, seenLeft, seenRight);
        var entryCost = cost + Vector3.Distance(bend, entry) * price;
        var promise = entryCost + Vector3.Distance(entry, toward) * priceBeyond;
        if (next.Search == searches && promise >= next.Promise) return;

        next.Search = searches;
        next.Closed = false;
        next.Promise = promise;
        next.Entry = entry;
        next.Before = piece;
        next.Through = link;
        // at another price the string doesn't run on straight
        if (price == priceBeyond)
        {
            next.Bend = bend;
            next.BendCost = cost;
            next.Left = left;
            next.Right = right;
        }
        else
        {
            next.Bend = entry;
            next.BendCost = entryCost;
            next.Left = entry;
            next.Right = entry;
        }
        if (goal == null) Push(promise, next);
        else if (next == goal) Push(promise + LastCall * priceBeyond, next);
        else Push(entryCost + (Vector3.Distance(entry, next.Middle) * priceBeyond + FromMiddle(next)) * Eager, next);
    }

    /// <summary>Where a look past a corner falls on a line.</summary>
    static Vector3 Meet(Vector3 bend, Vector3 corner, Vector3 left, Vector3 right)
    {
        var toLeft = Turn(bend, corner, left);
        var toRight = Turn(bend, corner, right);
        return toLeft == toRight ? left : Vector3.Lerp(left, right, Math.Clamp(toLeft / (toLeft - toRight), 0, 1));
    }

    /// <summary>Where the cheapest way between two points crosses a line, at the price of each side.</summary>
    static Vector3 Crossing(Vector3 from, float price, Vector3 to, float priceBeyond, Vector3 left, Vector3 right)
    {
        var (x, z) = (right.X - left.X, right.Z - left.Z);
        var length = MathF.Sqrt(x * x + z * z);
        if (length < 1e-3f) return left;
        (x, z) = (x / length, z / length);
        var fromX = from.X - left.X;
        var fromZ = from.Z - left.Z;
        var toX = to.X - left.X;
        var toZ = to.Z - left.Z;
        var fromOff = MathF.Abs(fromX * z - fromZ * x) + 1e-4f;
        var toOff = MathF.Abs(toX * z - toZ * x) + 1e-4f;
        var fromAlong = fromX * x + fromZ * z;
        var toAlong = toX * x + toZ * z;
        var along = (fromAlong * toOff + toAlong * fromOff) / (fromOff + toOff);
        if (price != priceBeyond)
            for (var round = 0; round < 4; round++)
            {
                // each side pulls with its price
                var pull = price / MathF.Sqrt(fromOff * fromOff + (along - fromAlong) * (along - fromAlong));
                var pullBeyond = priceBeyond / MathF.Sqrt(toOff * toOff + (along - toAlong) * (along - toAlong));
                along = (fromAlong * pull + toAlong * pullBeyond) / (pull + pullBeyond);
            }
        return Vector3.Lerp(left, right, Math.Clamp(along / length, 0, 1));
    }

    // ---- beacons ----

    /// <summary>Walks from each beacon to everywhere on its island.</summary>
    public void LightBeacons(List<NavPiece> pieces)
    {
        goal = null;
        PricesChanged = false;
        foreach (var piece in pieces) piece.Region.FromBeacons = new float[Beacons];
        for (var beacon = 0; beacon < Beacons; beacon++)
        {
            var (sin, cos) = MathF.SinCos(MathF.Tau * beacon / Beacons);
            var at = mesh.Box.Centre + mesh.Box.Size * new Vector3(sin, 0, cos) * 0.6f;
            var start = pieces.MinBy(piece => Vector3.DistanceSquared(piece.Middle, at)
                + (piece.Region.Island == mesh.Mainland ? 0 : 1e9f));
            if (start == null) return;
            Search(start, start.Middle, Nav.AllAreas);
            foreach (var piece in pieces)
                piece.Region.FromBeacons[beacon] = piece.Search == searches ? piece.Promise : float.NaN;
        }
    }

    /// <summary>From a beacon to the goal itself: past the middle of its piece, or of one beside it.</summary>
    float ToGoal(int beacon)
    {
        var least = goal!.Region.FromBeacons[beacon] + Vector3.Distance(goal.Middle, aim) * costs[goal.Area];
        foreach (ref readonly var link in CollectionsMarshal.AsSpan(goal.Links))
            least = MathF.Min(least, link.To.Region.FromBeacons[beacon]
                + Vector3.Distance(link.To.Middle, aim) * (costs[goal.Area] + costs[link.To.Area]) / 2);
        return least;
    }

    /// <summary>Those that know most about this way: they stand before its beginning or behind its end.</summary>
    void ChooseBeacons(NavPiece start)
    {
        cheapest = costs.Min();
        Span<float> apart = stackalloc float[Asked];
        apart.Fill(-1);
        for (var beacon = 0; beacon < Beacons; beacon++)
        {
            var toGoal = ToGoal(beacon);
            var between = MathF.Abs(start.Region.FromBeacons[beacon] - toGoal);
            for (var place = 0; place < Asked; place++)
            {
                if (!(between > apart[place])) continue;
                for (var later = Asked - 1; later > place; later--)
                {
                    apart[later] = apart[later - 1];
                    asked[later] = asked[later - 1];
                }
                apart[place] = between;
                asked[place] = (beacon, toGoal);
                break;
            }
        }
    }

    /// <summary>What it costs from there to the goal, or a little less.</summary>
    float FromMiddle(NavPiece piece)
    {
        var least = Vector3.Distance(piece.Middle, aim) * cheapest;
        var known = piece.Region.FromBeacons;
        foreach (var (beacon, toGoal) in asked)
        {
            var between = MathF.Abs(known[beacon] - toGoal);
            if (between > least) least = between;
        }
        return least;
    }

    // ---- what waits to be looked at, the most promising on top ----

    void Push(float guess, NavPiece piece)
    {
        if (waitingCount == waiting.Length) Array.Resize(ref waiting, waitingCount * 2);
        var at = waitingCount++;
        while (at > 0 && waiting[(at - 1) / 2].Guess > guess)
        {
            waiting[at] = waiting[(at - 1) / 2];
            at = (at - 1) / 2;
        }
        waiting[at] = (guess, piece);
    }

    NavPiece Pop()
    {
        var top = waiting[0].Piece;
        var last = waiting[--waitingCount];
        var at = 0;
        while (at * 2 + 1 < waitingCount)
        {
            var child = at * 2 + 1;
            if (child + 1 < waitingCount && waiting[child + 1].Guess < waiting[child].Guess) child++;
            if (waiting[child].Guess >= last.Guess) break;
            waiting[at] = waiting[child];
            at = child;
        }
        waiting[at] = last;
        return top;
    }
}
