namespace Lorvex;

/// <summary>Where the sides of a battle meet, and what each bot takes or holds for his own.</summary>
public static partial class LXFrontline
{
    /// <summary>
    /// So far from the middle each side's line is when a battle begins: a share of the way between the bases, but so many metres at
    /// most. Its first men stand within so many metres to either side.
    /// </summary>
    const float FirstLine = 0.3f, FarthestLine = 75, FirstWidth = 45;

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

    /// <summary>Somewhere on the line that a side already holds when the player arrives.</summary>
    /// <param name="behind">Metres behind it.</param>
    public static Vector3? OnFirstLine(int team, float behind = 0)
    {
        FindCourse();
        var away = (team == 0 ? -1 : 1) * (MathF.Min(FirstLine * fieldLen, FarthestLine) + behind);
        for (var tries = 5; haveBases && tries > 0; tries--)
        {
            var spot = Middle + fieldAxis * away + fieldSide * Rand.Range(-FirstWidth, FirstWidth);
            // in a town the line runs through houses: nobody begins in a room
            spot.Y = LXTrenchField.HeightAt(spot);
            if (Nav.Nearest(spot, 12, out var floor)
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

        foreach (var bot in bots)
        {
            var n = (int)Math.Abs((long)bot.Node.Id);
            (bot.CaptureGoal, bot.Storming, bot.HasHome, bot.HasObjective) = (null, false, true, true);
            if (course.Count == 0)
            {
                InLane(bot, team, n, groups);
                continue;
            }
            // three in ten look after their own half: they take what lies there, and hold it
            var guards = n / 3 % 10 > 6;
            var holds = ahead.Count == 0 || guards && behind == null && own.Count > 0;
            var point = holds ? own[n % Math.Min(own.Count, 2)] : guards && behind != null ? behind : ahead[n % groups];
            (bot.Attack, bot.CaptureGoal, bot.HoldRadius) = (!holds, holds ? null : point, holds ? point.Radius : 0);
            bot.HomeBase = bot.Objective = point.Node.Position;
        }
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
