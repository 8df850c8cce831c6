namespace Lorvex;

/// <summary>Where a bot goes to be safe, and how he gets there.</summary>
public sealed partial class LXBrain
{
    /// <summary>Where the nav mesh marks trenches.</summary>
    const int TrenchMask = 1 << LXField.TrenchArea;

    /// <summary>Metres within which he has reached a spot.</summary>
    const float AtSpot = 0.9f;

    /// <summary>The last steps to a place may lead off the paths: into a shell hole, behind a log.</summary>
    internal const float ShortWay = 2.5f;

    /// <summary>Who lies at the bottom of a large shell hole is so far from the nearest path.</summary>
    const float FarFromWays = 7;

    /// <summary>Nearer to an enemy than this nobody looks for cover.</summary>
    const float TooNearCover = 8;

    /// <summary>A place at the parapet of a trench is worth so many metres more on foot.</summary>
    const float StepWorth = 8;

    /// <summary>From there he saw somebody and couldn't shoot at him, or he didn't get there: it is no place for a while.</summary>
    const double BlindSeconds = 20;

    LXCover? cover, blindCover;
    double blindUntil;
    double nextCoverLook, holdShiftAt;
    Vector3 holdSpot, ditch;
    bool hasHoldSpot, hasDitch;
    float pace = -1;

    public LXCover? Cover => cover ? cover : null;
    public bool AtCover => cover && (cover.Position - Here).Flat.Length() < 0.8f;

    partial void LeaveCover()
    {
        if (cover && cover.Occupant == this) cover.Occupant = null;
        cover = null;
    }

    void TakeCover(LXCover place)
    {
        LeaveCover();
        (cover, place.Occupant) = (place, this);
    }

    // ---- cover ----

    /// <summary>Who attacks doesn't run farther back for a cover than this, in metres, as long as they let him raise his head.</summary>
    const float StepBack = 2;

    /// <summary>The nearest free one against an enemy. Toward him it seems farther, and so does one up or down a slope.</summary>
    LXCover? NearCover(Vector3 foe, float radius)
    {
        var (here, toFoe) = (Here, (foe - Here).Flat.Normalised);
        // else he would run to and fro between the same two places
        var onward = Attacking && HasObjective && Suppression < 0.6f ? (Objective - here).Flat.Normalised : Vector3.Zero;
        return Best(place =>
        {
            var way = place.Position - here;
            var away = way.Flat.Length();
            if (away > radius || !place.Protects(foe) || (place.Position - foe).Flat.Length() < TooNearCover
                || Vector3.Dot(way, onward) < -StepBack) return float.MaxValue;
            var worth = place.FireStep ? StepWorth : 0;
            return away + 1.1f * MathF.Max(0, Vector3.Dot(way, toFoe)) + 3 * MathF.Abs(way.Y) - worth;
        });
    }

    /// <summary>The free place with the lowest cost; none when all cost as much as can be.</summary>
    LXCover? Best(Func<LXCover, float> costOf)
    {
        var (best, lowest) = ((LXCover?)null, float.MaxValue);
        foreach (var place in LXCover.All)
        {
            if (!place.FreeFor(this) || (place == blindCover && Time.Now < blindUntil)) continue;
            var cost = costOf(place);
            if (cost < lowest) (best, lowest) = (place, cost);
        }
        return best;
    }

    /// <summary>From where he expects somebody: the last known enemy, the last shot, his goal, the enemy's base.</summary>
    Vector3 Threat(Vector3 around)
    {
        if (KnownEnemyNear(Team, around, 150, out var known)) return known;
        if (Time.Now - heardTime < 30 && (heardAt - around).Flat.Length() > 5) return heardAt;
        if (HasObjective && (Objective - around).Flat.Length() > 5) return Objective;
        return LXSafeZone.BaseOf(1 - Side, out var enemyBase) ? enemyBase : around + 30 * Node.Forward;
    }

    /// <summary>Somewhere to stand guard around a point: behind cover, in a trench, or just there.</summary>
    Vector3 PickPost(Vector3 around, float radius)
    {
        LeaveCover();
        var threat = Threat(around);
        var best = Best(place =>
        {
            var away = (place.Position - around).Flat.Length();
            return away > radius || !place.Protects(threat) ? float.MaxValue
                : away + 6 * Chance.NextSingle() - (place.FireStep ? StepWorth : 0);
        });
        if (best != null)
        {
            TakeCover(best);
            return best.Position;
        }
        if (DitchPost(around, radius, out var post)) return post;
        return Nav.Nearest(Around(around, radius), 4, out var floor) ? floor : around;
    }

    Vector3 Around(Vector3 point, float radius)
    {
        var (sin, cos) = MathF.SinCos(Range(0, MathF.Tau));
        return point + new Vector3(sin, 0, cos) * (radius * MathF.Sqrt(Chance.NextSingle()));
    }

    // ---- trenches ----

    /// <summary>Is a point below the parapet?</summary>
    internal static bool InDitch(Vector3 point) => Nav.Nearest(point, 1.5f, out var found, TrenchMask)
        && (found - point).Flat.LengthSquared() < 0.64f;

    /// <summary>Six of ten look for a post in a trench.</summary>
    bool DitchPost(Vector3 around, float radius, out Vector3 post)
    {
        post = around;
        if (!Milsim || Chance.NextSingle() > 0.6f) return false;
        for (var tries = 0; tries < 3; tries++)
            if (Nav.Nearest(Around(around, radius), MathF.Max(radius / 2, 4), out post, TrenchMask)
                && (post - around).Flat.Length() <= radius + 2)
                return true;
        return false;
    }

    /// <summary>A trench to jump into, unless it lies right before the enemy.</summary>
    bool DitchNear(Vector3 foe, float radius)
    {
        if (!Milsim || InDitch(Here) || !Nav.Nearest(Here, radius, out var found, TrenchMask)) return false;
        var way = (found - Here).Flat;
        if (way.Length() < 1 || Vector3.Dot(way, (foe - Here).Flat.Normalised) > 0.6f * radius
            || (found - foe).Flat.Length() < TooNearCover) return false;
        (ditch, hasDitch) = (found, true);
        Count.Ditch++;
        return true;
    }

    // ---- the way there ----

    const int MostCorners = 64;

    [NotCopied] readonly Vector3[] corners = new Vector3[MostCorners];
    int cornerCount, corner;
    Vector3 destination;
    bool hasDestination;
    double repathAt, climbUntil;

    /// <summary>No two of them run equally fast.</summary>
    float PaceVar
    {
        get
        {
            if (pace < 0) pace = Milsim ? Range(0.88f, 1.08f) : 1;
            return pace;
        }
    }

    void Steer(Vector3 goal, ref LXOrders orders)
    {
        (orders.Move, orders.MoveTo) = (true, NextCorner(goal));
        // who walks slides back down the wall of a trench
        if (Time.Now < climbUntil) (orders.Speed, orders.Strafe, orders.Crouch) = (Body.RunSpeed, false, 0);
    }

    /// <summary>The point to walk toward now, on the way to a goal.</summary>
    Vector3 NextCorner(Vector3 goal)
    {
        var here = Here;
        if (!hasDestination || Time.Now >= repathAt || Vector3.DistanceSquared(goal, destination) > 4)
        {
            (destination, hasDestination, repathAt) = (goal, true, Time.Now + Range(1.2f, 2));
            cornerCount = FindWay(here, goal, corners);
            if (TrenchBetween(corners.AsSpan(0, cornerCount), goal, out var beyond))
            {
                (corners[0], corners[1], cornerCount) = (here, beyond, 2);
                climbUntil = repathAt = Time.Now + ClimbSeconds;
            }
            else climbUntil = 0;
            // who has left the paths goes back to them first: straight on may be a wall
            corner = 0;
        }
        if (cornerCount == 0) return goal;
        // over it: from here on there may be a path again
        if (Time.Now < climbUntil && (corners[1] - here).Flat.Length() < 0.5f) repathAt = 0;
        while (corner < cornerCount - 1 && (corners[corner] - here).Flat.Length() < 0.5f) corner++;

        var way = (corners[corner] - here).Flat;
        var left = way.Length();
        if (corner < cornerCount - 1)
            // he doesn't slow down before a bend
            return left is > 0.01f and < 2.5f ? here + way / left * 2.5f : corners[corner];
        return left < 0.7f || (goal - here).Flat.Length() < ShortWay ? goal : corners[corner];
    }

    // ---- over the top ----

    /// <summary>He tries one spot of a wall for so long.</summary>
    const double ClimbSeconds = 3;

    /// <summary>
    /// Paths know only the ramps of a trench. Where they lead far around, a man jumps in, and climbs out on the other side;
    /// nobody does who drags a comrade.
    /// </summary>
    /// <param name="next">Where to go, straight ahead: into the trench or out of it.</param>
    bool TrenchBetween(ReadOnlySpan<Vector3> way, Vector3 goal, out Vector3 next)
    {
        const float farAround = 1.5f, allowance = 8, overWall = 2.6f, farthest = 14, deep = 1.6f, width = 2;
        var here = next = Here;
        var length = LengthOf(way, goal);
        if (!Milsim || length < farAround * (goal - here).Flat.Length() + allowance || LXHealth.Dragging(this)) return false;

        var ahead = (goal - here).Flat.Normalised;
        // nobody climbs out through the roof of a shelter
        if (InDitch(here)) return Visible(here, here + Vector3.UnitY * 2)
            && Nav.Nearest(here + ahead * overWall + Vector3.UnitY * deep, 2.5f, out next, ~TrenchMask) && LeadsOn(next);
        for (var away = 1.5f; away < farthest; away++)
        {
            var edge = here + ahead * away;
            if (Nav.Nearest(edge - Vector3.UnitY * deep, 1, out next, TrenchMask))
                return Visible(here with { Y = here.Y - 0.25f }, edge with { Y = here.Y - 0.25f })
                    && Visible(here + Vector3.UnitY * 0.4f, edge + Vector3.UnitY * 0.4f)
                    && (LeadsOn(next)
                        || (Nav.Nearest(edge + ahead * (width + overWall), 2.5f, out var beyond, ~TrenchMask) && LeadsOn(beyond)));
        }
        return false;

        // if it is farther from there, the way leads back to where he is: he would climb to and fro
        bool LeadsOn(Vector3 from) => LengthOf(wayBeyond.AsSpan(0, FindWay(from, goal, wayBeyond)), goal) < length;
    }

    /// <summary>Used within one call.</summary>
    static readonly Vector3[] wayBeyond = new Vector3[MostCorners];

    /// <summary>Metres on foot, and straight on from where the way ends; without a way as far as can be.</summary>
    static float LengthOf(ReadOnlySpan<Vector3> way, Vector3 goal)
    {
        if (way.Length < 2) return float.MaxValue;
        var length = Vector3.Distance(way[^1], goal);
        for (var i = 1; i < way.Length; i++) length += Vector3.Distance(way[i - 1], way[i]);
        return length;
    }

    static int FindWay(Vector3 from, Vector3 to, Vector3[] into) =>
        OntoPaths(from, out var start) && (Nav.Nearest(to, ShortWay, out var end) || Nav.Nearest(to, FarFromWays, out end))
            && Nav.Path(start, end, into, out var count) != PathKind.None ? count : 0;

    /// <summary>Who leans on a wall may be nearest to a path behind it: then the nearest is taken that he can get to.</summary>
    static bool OntoPaths(Vector3 from, out Vector3 start)
    {
        if (!Nav.Nearest(from, 1.5f, out start)) return false;
        if (Reached(start)) return true;
        foreach (var aside in (ReadOnlySpan<float>)[1, 2.5f])
            foreach (var way in (ReadOnlySpan<Vector3>)[Vector3.UnitX, -Vector3.UnitX, Vector3.UnitZ, -Vector3.UnitZ])
                if (Nav.Nearest(from + way * aside, 1.5f, out var other) && Reached(other))
                {
                    start = other;
                    return true;
                }
        return true;

        // through a window one sees, but nobody walks
        bool Reached(Vector3 place)
        {
            if ((place - from).Flat.LengthSquared() < 0.09f) return true;
            var between = ((from + place) / 2) with { Y = place.Y };
            return Visible(from, place with { Y = from.Y }) && !Physics.AnyInCapsule(between + Vector3.UnitY * 0.5f,
                between + Vector3.UnitY * 1.5f, 0.2f, LXSoldierBody.GroundMask);
        }
    }

    /// <summary>The point so many metres along a way, or its end.</summary>
    static Vector3 AlongWay(ReadOnlySpan<Vector3> way, float metres)
    {
        for (var i = 1; i < way.Length; i++)
        {
            var length = MathF.Max(Vector3.Distance(way[i - 1], way[i]), 0.01f);
            if (metres <= length) return Vector3.Lerp(way[i - 1], way[i], metres / length);
            metres -= length;
        }
        return way[^1];
    }
}
