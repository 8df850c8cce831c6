using System.Runtime.CompilerServices;

namespace Lorvex;

/// <summary>
/// The squares over which a vehicle gets to a goal: around houses, trees and wrecks, and around trenches where that isn't too far. They
/// are looked for in slices, a few each frame. How it drives over them, <see cref="WheelTrack"/> says.
/// </summary>
sealed class DriveWay
{
    /// <summary>Metres that the search strays from the straight way.</summary>
    const float Strays = 220;

    /// <summary>Squares of ground that are looked at in one frame for all drivers together: a quarter of a millisecond.</summary>
    public const int LooksAFrame = 40;

    /// <summary>So many steps over ground that is known take as long as a look.</summary>
    const int StepsALook = 3;

    /// <summary>Who hasn't found a way after so many looks is closed in.</summary>
    const int MostLooks = 20_000;

    // Metres to the goal that men would walk, where a trench or a house is in between; but they are driven so many times farther to save
    // a metre of it.
    const float Walkable = 60;
    const float WalkCosts = 8;

    /// <summary>Metres around a place where it got stuck that count as solid, if they aren't nearer to where it stands.</summary>
    const float StuckRoom = 6;

    /// <summary>Metres from its end where one is there.</summary>
    const float AtEnd = 8;

    readonly DriveGround ground;
    readonly Vector3 start;
    readonly Bounds around = Bounds.None;
    readonly List<Vector3> stuckAt;

    /// <summary>What a search writes down. It is large, and the next search takes it over.</summary>
    sealed class Notes
    {
        public readonly Dictionary<(int X, int Z), (float Length, (int, int) Before)> Reached = new(10_000);
        public readonly PriorityQueue<(int X, int Z), float> Open = new(2000);
    }

    static readonly Stack<Notes> spare = [];

    readonly Notes notes = spare.TryPop(out var used) ? used : new();

    int looked, steps;

    /// <summary>Where it ends, as far as is known now, and how long that is with the rest on foot.</summary>
    (int, int) last;

    float shortest = float.MaxValue;

    const float TooFar = 100_000;

    /// <param name="stuckAt">Where it didn't get on.</param>
    public DriveWay(DriveGround ground, Vector3 start, Vector3 goal, List<Vector3> stuckAt)
    {
        this.ground = ground;
        this.start = start;
        Goal = goal;
        this.stuckAt = [.. stuckAt];
        around.Add(start with { Y = 0 });
        around.Add(goal with { Y = 0 });
        around = around.Grown(Strays);
        var first = DriveGround.SquareOf(start);
        notes.Reached[first] = (0, first);
        last = first;
        notes.Open.Enqueue(first, 0);
    }

    public Vector3 Goal { get; }

    /// <summary>The squares' middles, one after another; none while it is looked for, nor where there is no way.</summary>
    public List<Vector3> Places { get; } = [];

    /// <summary>It was looked for.</summary>
    public bool Known { get; private set; }

    /// <summary>It leads no farther: the rest is for feet.</summary>
    public bool EndsAt(Vector3 here) => Known && (Places.Count == 0 || (Places[^1] - here).Flat.Length() < AtEnd);

    /// <summary>The place on it that is nearest, not far from another on it.</summary>
    public int Nearest(Vector3 here, int around)
    {
        while (around + 1 < Places.Count && Away(around + 1) <= Away(around)) around++;
        while (around > 0 && Away(around - 1) < Away(around)) around--;
        return around;

        float Away(int place) => (Places[place] - here).Flat.LengthSquared();
    }

    /// <summary>Where it leads at a place, over a few squares.</summary>
    public float HeadingAt(int place)
    {
        const int beside = 2;
        return (Places[Math.Min(place + beside, Places.Count - 1)] - Places[Math.Max(place - beside, 0)]).Heading;
    }

    /// <summary>No vehicle gets farther than this place. False: that is too far from the goal to walk.</summary>
    public bool EndAt(int place)
    {
        if ((Places[place] - Goal).Flat.Length() > Walkable) return false;
        Places.RemoveRange(place + 1, Places.Count - place - 1);
        return true;
    }

    // ---- the search ----

    /// <summary>Each frame until it is <see cref="Known"/>.</summary>
    /// <param name="looks">What is left of the frame's looks.</param>
    public void Search(ref int looks)
    {
        while (looks > 0 && !Known)
        {
            var squares = Step();
            if (squares == 0 && ++steps % StepsALook == 0) squares = 1;
            looks -= squares;
            looked += squares;
        }
    }

    /// <summary>From the best square so far to those around it.</summary>
    /// <returns>How many it had to look at.</returns>
    [MethodImpl(Code.CalledOnce)]
    int Step()
    {
        var squares = 0;
        var reached = notes.Reached;
        var open = notes.Open;
        if (looked > MostLooks || !open.TryDequeue(out var square, out var guess) || guess > shortest)
        {
            Trace();
            return 0;
        }
        var length = reached[square].Length;
        var left = Left(square);
        // nobody can be brought near enough: then as near as may be
        var all = length + WalkCosts * left + (left > Walkable ? TooFar : 0);
        if (all < shortest)
        {
            shortest = all;
            last = square;
        }
        // there was a shorter way here
        if (guess > length + left + 0.01f) return 0;
        for (var side = 0; side < 9; side++)
        {
            var dx = side % 3 - 1;
            var dz = side / 3 - 1;
            var other = (square.X + dx, square.Z + dz);
            var middle = DriveGround.Middle(other);
            if (side == 4 || !around.Contains(middle) || IsClosed(middle)) continue;
            var cost = ground.Cost(other, out var looked);
            if (looked) squares++;
            // no hull fits between two corners that touch
            var across = dx != 0 && dz != 0;
            if (float.IsInfinity(cost)
                || (across && (IsClosed((square.X + dx, square.Z)) || IsClosed((square.X, square.Z + dz))))) continue;
            var total = length + DriveGround.Square * (across ? 1.4142f : 1) * cost;
            if (reached.TryGetValue(other, out var known) && total >= known.Length) continue;
            reached[other] = (total, square);
            open.Enqueue(other, total + Left(other));
        }
        return squares;
    }

    bool IsClosed((int, int) square) => float.IsInfinity(ground.Cost(square, out _));

    bool IsClosed(Vector3 at)
    {
        foreach (var place in stuckAt)
            if ((place - at).Flat.LengthSquared() is var away && away < StuckRoom * StuckRoom && away < (start - at).Flat.LengthSquared())
                return true;
        return false;
    }

    float Left((int, int) square) => (DriveGround.Middle(square) - Goal).Flat.Length();

    void Trace()
    {
        for (var square = last; notes.Reached[square].Before is var before && before != square; square = before)
            Places.Add(DriveGround.Middle(square));
        Places.Add(start);
        Places.Reverse();
        Known = true;
        notes.Reached.Clear();
        notes.Open.Clear();
        spare.Push(notes);
    }
}
