namespace Lorvex;

/// <summary>
/// A way on which a vehicle fits: around houses, trees and wrecks, and around trenches where that isn't too far. It is looked for on
/// squares of ground, a few each frame, and only those are looked at that the search comes to.
/// </summary>
sealed class LXDriveWay
{
    /// <summary>Metres: a square, how far the search strays from the straight way, and how near to the goal it ends.</summary>
    const float Square = 3, Strays = 150, NearGoal = 12;

    /// <summary>Metres that a vehicle needs beside it on both sides together, and that it would like to have.</summary>
    const float Needs = 0.7f, Likes = 2.6f;

    /// <summary>Metres of height within a square that wheels don't like, and how many times longer such a metre counts.</summary>
    const float Uneven = 0.8f, UnevenCosts = 40, TightCosts = 2.5f;

    /// <summary>Squares that are looked at in one frame for all drivers together: a quarter of a millisecond.</summary>
    public const int LooksAFrame = 50;

    /// <summary>Who hasn't found a way after so many frames is closed in: he tries it straight on.</summary>
    const int MostFrames = 400;

    /// <summary>Metres to the goal that men would rather walk than be driven over a trench.</summary>
    const float Walkable = 60;

    /// <summary>Metres around a place where it got stuck that count as solid.</summary>
    const float StuckRoom = 3;

    /// <summary>Metres ahead on the way that a driver looks at, for each metre a second, and at least.</summary>
    const float LooksAhead = 0.9f, LooksLeast = 8;

    readonly LXCar car;
    readonly Vector3 from, to, corner;
    readonly List<Vector3> stuckAt;
    readonly int wide, high;
    readonly float width;

    /// <summary>Of the squares that the search came to: room for all of them would take longer than to find the way.</summary>
    readonly Dictionary<int, float> costs = [];

    readonly Dictionary<int, (float Length, int Before)> reached = [];
    readonly PriorityQueue<int, float> open = new();
    readonly Collider[] standing = new Collider[12];
    List<Vector3>? found;
    int looked, next, frames;

    /// <param name="stuckAt">Where it didn't get on.</param>
    public LXDriveWay(LXCar car, Vector3 from, Vector3 to, List<Vector3> stuckAt)
    {
        (this.from, this.to, this.stuckAt) = (from, to, [.. stuckAt]);
        (this.car, width) = (car, car.BodyBox.Size.X);
        var between = Bounds.None;
        between.Add(from);
        between.Add(to);
        corner = between.Min - new Vector3(Strays, 0, Strays);
        (wide, high) = ((int)((between.Size.X + 2 * Strays) / Square) + 1, (int)((between.Size.Z + 2 * Strays) / Square) + 1);
        var start = SquareOf(from);
        reached[start] = (0, -1);
        open.Enqueue(start, 0);
    }

    /// <summary>It is still looked for. Asked each frame: so it goes on.</summary>
    /// <param name="looks">Squares that may still be looked at in this frame.</param>
    public bool Searching(ref int looks)
    {
        if (found == null && looks > 0)
        {
            looked = 0;
            Search(looks);
            looks -= looked;
        }
        return found == null;
    }

    /// <summary>It leads no farther: the rest is for feet.</summary>
    public bool EndsAt(Vector3 here) => found is { Count: > 0 } way
        && (way[^1] - here).Flat.Length() < LooksLeast;

    /// <summary>Where to steer now. None: there is no way, or it is done.</summary>
    public Vector3? Ahead(Vector3 here, float speed)
    {
        if (found is not { Count: > 0 } way) return null;
        while (next + 1 < way.Count && (way[next + 1] - here).Flat.LengthSquared() <= (way[next] - here).Flat.LengthSquared()) next++;
        var (looks, at) = (MathF.Max(LooksLeast, LooksAhead * speed), next);
        while (at + 1 < way.Count && (way[at] - here).Flat.Length() < looks && IsFree(here, way[at + 1])) at++;
        return at + 1 < way.Count ? way[at] : null;
    }

    /// <summary>Metres a second on a straight, and in the sharpest bend; and by how much a driver slows down in a second.</summary>
    const float Straight = 16, Bend = 3.5f, Brakes = 2.5f;

    /// <summary>Metres a second at which he gets round what lies before him.</summary>
    public float SpeedFor(Vector3 here, float speed)
    {
        // squares on both sides of a corner that show how sharp it is
        const int beside = 3;
        if (found is not { Count: > 0 } way) return Straight;
        var (most, far) = (Straight, speed * speed / (2 * Brakes) + Square * beside);
        for (var at = Math.Max(next, beside); at + beside < way.Count && (way[at] - here).Flat.Length() is var away && away < far; at++)
        {
            var turn = Vectors.Angle(way[at] - way[at - beside], way[at + beside] - way[at]);
            var there = float.Lerp(Straight, Bend, MathF.Sqrt(MathF.Min(turn / 90, 1)));
            most = MathF.Min(most, MathF.Sqrt(there * there + 2 * Brakes * away));
        }
        return most;
    }

    /// <summary>He may cut the corner: there is room to spare.</summary>
    bool IsFree(Vector3 here, Vector3 there)
    {
        var (way, length) = ((there - here).Flat.Normalised, (there - here).Flat.Length());
        for (var on = 0f; on < length; on++)
            if (Cost(SquareOf(here + way * on)) >= TightCosts)
                return false;
        return true;
    }

    /// <summary>No trench there, nor anything solid.</summary>
    public bool IsLevel(Vector3 at) => Cost(SquareOf(at)) < UnevenCosts;

    // ---- the search ----

    Vector3 Middle(int square) => corner + new Vector3(square % wide + 0.5f, 0, square / wide + 0.5f) * Square;

    int SquareOf(Vector3 at) => Math.Clamp((int)((at.Z - corner.Z) / Square), 0, high - 1) * wide
        + Math.Clamp((int)((at.X - corner.X) / Square), 0, wide - 1);

    void Search(int looks)
    {
        frames++;
        while (looked < looks)
        {
            if (!open.TryDequeue(out var square, out var guess) || frames > MostFrames)
            {
                found = [];
                return;
            }
            var left = (Middle(square) - to).Flat.Length();
            if (left < NearGoal)
            {
                found = Way(square);
                return;
            }
            // there was a shorter way here
            var length = reached[square].Length;
            if (guess > length + left + 0.01f) continue;
            for (var side = 0; side < 9; side++)
            {
                var (dx, dz) = (side % 3 - 1, side / 3 - 1);
                var (x, z) = (square % wide + dx, square / wide + dz);
                if (side == 4 || (uint)x >= (uint)wide || (uint)z >= (uint)high) continue;
                var other = z * wide + x;
                if (Cost(other) is var cost && float.IsInfinity(cost)) continue;
                var total = length + Square * (dx != 0 && dz != 0 ? 1.4142f : 1) * cost;
                if (reached.TryGetValue(other, out var known) && total >= known.Length) continue;
                reached[other] = (total, square);
                open.Enqueue(other, total + (Middle(other) - to).Flat.Length());
            }
        }
    }

    List<Vector3> Way(int square)
    {
        var way = new List<Vector3>();
        for (; square >= 0; square = reached[square].Before) way.Add(Middle(square));
        way.Reverse();
        var trench = way.FindIndex(at => Cost(SquareOf(at)) >= UnevenCosts && (at - to).Flat.Length() < Walkable);
        if (trench > 0) way.RemoveRange(trench, way.Count - trench);
        return way;
    }

    /// <summary>How many times longer a metre there counts; nobody gets through what is infinite.</summary>
    float Cost(int square) => costs.TryGetValue(square, out var known) ? known : costs[square] = Look(Middle(square));

    float Look(Vector3 at)
    {
        looked++;
        if (stuckAt.Exists(place => (place - at).Flat.Length() < StuckRoom)) return float.PositiveInfinity;
        if (LXTrenchField.Active && !LXTrenchField.Inside(at, 4)) return float.PositiveInfinity;
        at.Y = LXTrenchField.HeightAt(at);
        var cost = 1f;
        if (Solid(at, width + Likes, breaks: false)) cost = Solid(at, width + Needs, breaks: true) ? float.PositiveInfinity : TightCosts;
        // two rings: a trench would slip between the points of one
        if (Unevenness(0.4f) > Uneven || Unevenness(0.8f) > Uneven) return cost * UnevenCosts;
        return Unevenness(1.4f) > Uneven ? MathF.Max(cost, TightCosts) : cost;

        float Unevenness(float widths)
        {
            var (low, top) = (at.Y, at.Y);
            for (var i = 0; i < 8; i++)
            {
                var y = LXTrenchField.HeightAt(at + Rotations.Euler(0, i * 45, 0).Forward * (width * widths));
                (low, top) = (MathF.Min(low, y), MathF.Max(top, y));
            }
            return top - low;
        }
    }

    /// <summary>What stands there higher than a wheel climbs. Vehicles move on.</summary>
    /// <param name="breaks">What it can run down doesn't count.</param>
    bool Solid(Vector3 at, float room, bool breaks)
    {
        const float climbs = 0.7f, tall = 1.6f;
        var count = Physics.InBox(at + new Vector3(0, climbs + tall / 2, 0), new(room, tall, room), Quaternion.Identity, standing,
            LXLayers.Ground);
        for (var i = 0; i < count; i++)
            if (standing[i] is not GroundCollider && LXCar.Of(standing[i]) is not { Wrecked: false }
                && !(breaks && car.Breaks(standing[i])))
                return true;
        return false;
    }
}
