namespace Lorvex;

/// <summary>Where the sides of a battle meet, and what each bot takes or holds for his own.</summary>
public static partial class LXFrontline
{
    /// <summary>
    /// When a battle begins, each side's first men stand in its front trench, or at most so many metres from the middle; and within
    /// so many metres to either side.
    /// </summary>
    const float FarthestLine = 75, FirstWidth = 45;

    /// <summary>With his base farther than this behind the first line, a player would walk for minutes before he saw anybody.</summary>
    const float FarBase = 120;

    /// <summary>The points of this round, from the base of side 0 toward that of side 1.</summary>
    static readonly List<LXBasePoint> course = [];

    static LXFrontGame? courseFor;

    static void FindCourse()
    {
        Bases();
        if (courseFor == LXFrontGame.Instance) return;
        courseFor = LXFrontGame.Instance;
        course.Clear();
        if (!Points || !LXFrontGame.Active) return;
        course.AddRange(courseFor!.Points.Where(static point => point && !point.HomeBase && point.On)
            .OrderBy(static point => Vector3.Dot(point.Node.Position, fieldAxis)));
    }

    /// <summary>Counted from a side's own base.</summary>
    static LXBasePoint PointOf(int team, int number) => course[team == 0 ? number : course.Count - 1 - number];

    /// <summary>The point that has as many others on either side of it: there both sides meet. Without points, half-way.</summary>
    static Vector3 Middle => course.Count > 0 ? course[course.Count / 2].Node.Position : (b0 + b1) / 2;

    /// <summary>
    /// Of the first men of both sides one in so many fights near a player's base, if it lies far behind the front: a player begins
    /// there, and shall not walk for minutes before he hears a shot.
    /// </summary>
    const int NearPlayer = 3;

    /// <summary>At most so many metres from his base those meet, and so many before and beyond that place they begin.</summary>
    const float NearFight = 170, Defenders = 40, Intruders = 60;

    /// <summary>A point so near to his base, in metres, is worth that fight.</summary>
    const float NearPoint = 250;

    /// <summary>Where a bot is when the battle begins, on the line that his side already holds.</summary>
    /// <param name="number">Among those of his side.</param>
    /// <param name="player">The side of the player on this machine; -1 without one.</param>
    public static Vector3? FirstPlace(int team, int number, int player)
    {
        FindCourse();
        if (!haveBases) return null;
        if (number % NearPlayer != 0 || player < 0 || !FarBehind(player))
            return Outside(Middle, fieldAxis * ((team == 0 ? -1 : 1) * MathF.Min(LXTrenchField.Mid - MapPlan.Current.Front, FarthestLine)));
        var home = player == 0 ? b0 : b1;
        // toward a point if there is one near, else where he comes by
        var near = course.MinBy(point => (point.Node.Position - home).Flat.Length())?.Node.Position ?? Middle;
        var way = ((near - home).Flat.Length() < NearPoint ? near - home : Middle - home).Flat;
        (nearFight, nearWay, defending) = (home + way.Clamped(NearFight), way.Normalised, player);
        // next to the battle in the middle it is a part of that
        nearUntil = (Middle - nearFight).Flat.Length() > NearRange + FarthestLine ? Time.Now + LongestWait : 0;
        return Outside(nearFight, NearPost(team));
    }

    /// <summary>Where that fight is, which way the defenders look, whose they are, and how long it waits for the player.</summary>
    static Vector3 nearFight, nearWay;

    static int defending;
    static double nearUntil;

    /// <summary>Seconds for which it stays where it is, and once the player is there; how near he is then, in metres.</summary>
    const float LongestWait = 240, WithPlayer = 45, There = 70;

    /// <summary>Metres around it that belong to it.</summary>
    const float NearRange = 110;

    static Vector3 NearPost(int team) => nearWay * (team == defending ? -Defenders : Intruders);

    /// <summary>Who fights near the player's base holds his ground until the player has come.</summary>
    static bool WaitsForPlayer(LXBrain bot, int team)
    {
        if (Time.Now >= nearUntil || (bot.Here - nearFight).Flat.Length() > NearRange) return false;
        var post = nearFight + NearPost(team);
        (bot.Attack, bot.HomeBase, bot.HoldRadius, bot.Objective) = (false, post, PostRadius, nearFight - NearPost(team));
        return true;
    }

    const float PostRadius = 20;

    /// <summary>
    /// Somewhere on a line across a way, in a trench if there is one. In a town the line runs through houses: nobody begins in a room.
    /// </summary>
    static Vector3? Outside(Vector3 centre, Vector3 ahead)
    {
        var across = Vector3.Cross(Vector3.UnitY, ahead).Normalised;
        for (var tries = 5; tries > 0; tries--)
        {
            var spot = centre + ahead + across * Rand.Range(-FirstWidth, FirstWidth);
            spot.Y = LXTrenchField.HeightAt(spot);
            if ((Nav.Nearest(spot, 9, out var floor, 1 << LXField.TrenchArea) || Nav.Nearest(spot, 12, out floor))
                && !Physics.Ray(floor + Vector3.UnitY, Vector3.UnitY, 40, out _, LXSoldierBody.GroundMask)) return floor;
        }
        return null;
    }

    /// <summary>The base of a side lies so far behind its front that who comes from there is missed.</summary>
    public static bool FarBehind(int team)
    {
        FindCourse();
        return haveBases && (Middle - (team == 0 ? b0 : b1)).Flat.Length() > FarthestLine + FarBase;
    }

    /// <summary>Of the points that a side holds and no enemy stands on, the nearest to the enemy's base.</summary>
    public static LXBasePoint? Foremost(int team)
    {
        FindCourse();
        for (var i = course.Count - 1; i >= 0; i--)
            if (PointOf(team, i) is var point && point.Owner == team && point.Present[1 - team] == 0)
                return point;
        return null;
    }

    static readonly List<LXBasePoint> own = [], ahead = [];

    /// <summary>So many men of a side attack one point together: few who spread over a large field meet nobody.</summary>
    const int GroupSize = 7;

    /// <summary>
    /// Gives every bot of a side something to take or to hold. He keeps it while the points stay as they are. Both sides go for
    /// the middle first, and from there on toward the other's base.
    /// </summary>
    public static void Assign(int team, List<LXBrain> bots)
    {
        FindCourse();
        if (!haveBases) return;
        own.Clear();
        ahead.Clear();
        var (half, behind) = (course.Count / 2, (LXBasePoint?)null);
        for (var i = half; i < course.Count; i++)
            if (PointOf(team, i) is var point && point.Owner != team)
                ahead.Add(point);
        for (var i = half - 1; i >= 0; i--)
            if (PointOf(team, i) is var point && point.Owner != team)
                ahead.Add(behind = point);
        for (var i = course.Count - 1; i >= 0; i--)
            if (PointOf(team, i) is var point && point.Owner == team)
                own.Add(point);
        var groups = Math.Clamp(bots.Count / GroupSize, 1, course.Count > 0 ? Math.Max(ahead.Count, 1) : Lanes);

        if (Time.Now < nearUntil && LXNet.MySoldier is { Alive: true } player && (player.Here - nearFight).Flat.Length() < There)
            nearUntil = Math.Min(nearUntil, Time.Now + WithPlayer);

        foreach (var bot in bots)
        {
            var n = (int)Math.Abs((long)bot.Node.Id);
            (bot.CaptureGoal, bot.Storming, bot.HasHome, bot.HasObjective) = (null, false, true, true);
            if (WaitsForPlayer(bot, team)) continue;
            if (course.Count == 0)
            {
                InLane(bot, team, n, groups);
                continue;
            }
            // three in ten look after their own half: they take what lies there, and hold it
            var guards = n / 3 % 10 > 6;
            var holds = ahead.Count == 0 || guards && behind == null && own.Count > 0;
            var point = holds ? own[n % Math.Min(own.Count, 2)] : guards && behind != null ? behind : ahead[n % groups];
            if (!holds && OnTheSpot(bot, point) is { } nearer) point = nearer;
            (bot.Attack, bot.CaptureGoal, bot.HoldRadius) = (!holds, holds ? null : point, holds ? point.Radius : 0);
            bot.HomeBase = bot.Objective = point.Node.Position;
        }
    }

    /// <summary>Nobody walks so far, in metres, past a point that his side lacks and that is nearer by this share.</summary>
    const float LongWalk = 250, RightBefore = 0.6f;

    static LXBasePoint? OnTheSpot(LXBrain bot, LXBasePoint goal)
    {
        var (best, nearest) = ((LXBasePoint?)null, (goal.Node.Position - bot.Here).Flat.Length() * RightBefore);
        if (nearest < LongWalk * RightBefore) return null;
        foreach (var point in ahead)
            if ((point.Node.Position - bot.Here).Flat.Length() is var away && away < nearest)
                (best, nearest) = (point, away);
        return best;
    }

    static void InLane(LXBrain bot, int team, int n, int groups)
    {
        var lane = (Lanes - groups) / 2 + n % groups;
        bot.Attack = n / 5 % 10 <= 6;
        bot.HoldRadius = bot.Attack ? 0 : 14;
        bot.HomeBase = FrontPoint(team, lane, bot.Attack ? n % 7 * 3 + 22 : -12 - 2 * lane);
        bot.Objective = bot.Attack ? bot.HomeBase : FrontPoint(team, lane, 40);
    }
}
