namespace Lorvex;

/// <summary>
/// What each bot of a side attacks or holds. It goes by who he is: he keeps it until a point changes hands, or too few attack because
/// those who hold live longer.
/// </summary>
public sealed partial class LXFront
{
    /// <summary>Of ten men so many attack; the others hold what their side has.</summary>
    const int Attackers = 7;

    /// <summary>Only the nearest few points are attacked, and the foremost few held.</summary>
    const int PointsAtOnce = 2;

    // Metres before the front of his lane to which somebody attacks, and behind it around which somebody holds.
    const int NearestPush = 22;
    const int HoldBehind = 12;
    const int HoldRadius = 14;

    /// <summary>So many men of both sides widen the front by a lane on either side: fewer would walk past each other there.</summary>
    const int MenToWiden = 12;

    readonly List<LXBasePoint> held = [], wanted = [];

    /// <summary>Gives every bot of a side something to take or to hold.</summary>
    public void Assign(int team, List<LXBrain> bots)
    {
        Bases();
        if (!haveBases) return;
        FindPoints(team);
        var beside = Math.Min(crowd / MenToWiden, Lanes / 2);
        var points = held.Count + wanted.Count > 0;
        bots.Sort(points ? byCaution : fightersFirst);
        for (var i = 0; i < bots.Count; i++)
        {
            var bot = bots[i];
            var taste = new Taste(bots[i].Nature);
            bot.Storming = false;
            bot.HasHome = true;
            bot.HasObjective = true;
            bot.Attack = i * 10 < bots.Count * Attackers;
            if (points) TakePoint(bot, taste);
            else TakeLane(bot, team, Lanes / 2 - beside + taste.Of(2 * beside + 1));
        }
    }

    /// <summary>Those who have most of it hold.</summary>
    static int Caution(LXBrain bot) => new Taste(~bot.Nature).Of(1 << 20);

    static readonly Comparison<LXBrain> byCaution = static (one, other) => Caution(one).CompareTo(Caution(other));

    /// <summary>Where no point has to be held, who can fight attacks: of a few men, else nobody might.</summary>
    static readonly Comparison<LXBrain> fightersFirst = static (one, other) =>
        one.Fighter == other.Fighter ? byCaution(one, other) : one.Fighter ? -1 : 1;

    /// <summary>What a side has, from the enemy's end; and what it lacks, from its own.</summary>
    void FindPoints(int team)
    {
        held.Clear();
        wanted.Clear();
        if (!LXFrontline.Points || !LXFrontGame.Active) return;
        var home = team == 0 ? b0 : b1;
        foreach (var point in LXFrontGame.Instance!.Points)
            if (point && !point.HomeBase && point.On)
                (point.Owner == team ? held : wanted).Add(point);
        SortFrom(home, held);
        held.Reverse();
        SortFrom(home, wanted);
    }

    /// <summary>The nearest first. There are a few, and this is asked for all the time: nothing is left behind.</summary>
    static void SortFrom(Vector3 home, List<LXBasePoint> points)
    {
        for (var i = 1; i < points.Count; i++)
            for (var j = i; j > 0 && Away(points[j]) < Away(points[j - 1]); j--) (points[j], points[j - 1]) = (points[j - 1], points[j]);

        float Away(LXBasePoint point) => (point.Node.Position - home).Flat.LengthSquared();
    }

    void TakePoint(LXBrain bot, Taste taste)
    {
        bot.Attack = wanted.Count > 0 && (held.Count == 0 || bot.Attack);
        var points = bot.Attack ? wanted : held;
        var point = points[taste.Of(Math.Min(points.Count, PointsAtOnce))];
        bot.HoldRadius = bot.Attack ? 0 : point.Radius;
        bot.HomeBase = bot.Objective = point.Node.Position;
    }

    void TakeLane(LXBrain bot, int team, int lane)
    {
        bot.HoldRadius = bot.Attack ? 0 : HoldRadius;
        bot.HomeBase = FrontPoint(team, lane, bot.Attack ? bot.Nature % 7 * 3 + NearestPush : -HoldBehind - 2 * lane);
        bot.Objective = bot.Attack ? bot.HomeBase : FrontPoint(team, lane, 40);
    }
}
