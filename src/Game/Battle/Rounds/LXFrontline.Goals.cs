namespace Lorvex;

/// <summary>What each side of a battle fights for, and what of it is each bot's own.</summary>
public static partial class LXFrontline
{
    /// <summary>The points of this round, from the base of side 0 toward that of side 1.</summary>
    static readonly List<LXBasePoint> course = [];

    static LXFrontGame? courseFor;

    static void FindCourse()
    {
        Bases();
        if (courseFor == LXFrontGame.Instance) return;
        (courseFor, attacker) = (LXFrontGame.Instance, -1);
        (turnUntil, takenAt) = (Time.Now + TurnSeconds, Time.Now);
        Array.Clear(failed);
        Array.Clear(regroupedAt);
        course.Clear();
        if (!Points || !LXFrontGame.Active) return;
        courseFor!.PointEvent += static (point, owner, before) =>
        {
            if (owner < 0) Regroup(before, point);
            else takenAt = Time.Now;
            // who has taken what he was after goes on
            if (owner < 0 || goals[owner] != point) return;
            failed[owner] = 0;
            Turn(owner, point.Node.Position);
        };
        course.AddRange(courseFor!.Points.Where(static point => point && !point.HomeBase && point.On)
            .OrderBy(static point => Vector3.Dot(point.Node.Position, fieldAxis)));
    }

    /// <summary>Counted from a side's own base.</summary>
    static LXBasePoint PointOf(int team, int number) => course[team == 0 ? number : course.Count - 1 - number];

    /// <summary>The point that has as many others on either side of it: there both sides meet. Without points, half-way.</summary>
    static Vector3 Middle => course.Count > 0 ? course[course.Count / 2].Node.Position : (b0 + b1) / 2;

    /// <summary>
    /// What a side attacks: first what the enemy took of its own half, then from the middle on toward the enemy's base, last what
    /// nobody wanted. None when it holds every point.
    /// </summary>
    static LXBasePoint? NextPoint(int team)
    {
        var half = course.Count / 2;
        for (var i = 0; i < half; i++)
            if (PointOf(team, i) is var point && point.Owner == 1 - team)
                return point;
        for (var i = 0; i < course.Count; i++)
            if (PointOf(team, (i + half) % course.Count) is var point && point.Owner != team)
                return point;
        return null;
    }

    // ---- whose turn it is ----

    /// <summary>
    /// Two sides that both attack with some and hold with others only shoot at each other half-way. So they take turns: who took the
    /// last point goes on with nearly everybody, and if he gets no farther in this time, the other side strikes back.
    /// </summary>
    const double TurnSeconds = 150;

    /// <summary>The side whose turn it is; -1 until the first has taken the middle.</summary>
    static int attacker = -1;

    static double turnUntil;

    /// <summary>
    /// A war shall neither be over before it has begun nor end in a draw: for so many minutes who has but his last point gets men as fast
    /// as who attacks him; later he strikes back no more.
    /// </summary>
    const int LateMinutes = 12;

    static bool Late => Minutes >= LateMinutes;

    /// <summary>Since the round began.</summary>
    static int Minutes => courseFor is { } round && round ? (int)(LXFrontGame.CaptureLimit - round.CaptureLeft) / 60 : 0;

    /// <summary>When a side last took a point.</summary>
    static double takenAt;

    /// <summary>Attacks of each side that came to nothing, since the last that didn't.</summary>
    static readonly int[] failed = new int[2];

    /// <summary>
    /// The next attack after one that failed lasts longer and begins nearer: where the land favours one side, nothing is theirs for good.
    /// </summary>
    static int Effort(int side) => Math.Min(failed[side], 2);

    /// <summary>What each side is after.</summary>
    static readonly LXBasePoint?[] goals = new LXBasePoint?[2];

    static void FindGoals()
    {
        (goals[0], goals[1]) = (NextPoint(0), NextPoint(1));
        if (Time.Now < turnUntil && (attacker < 0 || goals[attacker] != null)) return;
        var presses = attacker >= 0 && goals[attacker] != null;
        if (presses) failed[attacker]++;
        Turn(attacker < 0 ? Rand.Range(0, 2) : presses && Late && Beaten(1 - attacker) ? attacker : 1 - attacker, Front);
    }

    /// <summary>A side begins to attack, from so far away.</summary>
    static void Turn(int side, Vector3 from)
    {
        const float speed = 3.5f;
        attacker = side;
        var way = NextPoint(side) is { } next ? (next.Node.Position - from).Flat.Length() : 0;
        turnUntil = Time.Now + TurnSeconds * (1 + 0.3f * Effort(side)) + way / speed;
    }

    /// <summary>Around there they fight. Who only picks up what nobody wanted, far behind his own men, draws no enemy there.</summary>
    static Vector3 Front => course.Count == 0 ? FrontPoint(0, Lanes / 2, 0)
        : attacker < 0 || goals[attacker] is not { } attacked ? Middle
        : (attacked.Owner < 0 && InOwnHalf(attacker, attacked) ? Foremost(attacker) ?? attacked : attacked).Node.Position;

    static bool InOwnHalf(int team, LXBasePoint point)
    {
        for (var i = 0; i < course.Count / 2; i++)
            if (PointOf(team, i) == point)
                return true;
        return false;
    }

    /// <summary>The point nearest to the enemy's base that a side holds.</summary>
    static LXBasePoint? Foremost(int team)
    {
        for (var i = course.Count - 1; i >= 0; i--)
            if (PointOf(team, i) is var point && point.Owner == team)
                return point;
        return null;
    }

    /// <summary>So many men of a side go for one lane together: few who spread over a large field meet nobody.</summary>
    const int GroupSize = 7;

    /// <summary>
    /// So many of a side look after what it has and what lies behind the front: usually, while it attacks, while it is attacked.
    /// </summary>
    const float Guards = 0.3f, FewGuards = 0.15f, ManyGuards = 0.6f;

    /// <summary>Who doesn't fight stays so many metres behind those who attack.</summary>
    const float Behind = 45;

    static readonly List<LXBasePoint> posts = [];
    static readonly List<LXBrain> free = [];

    /// <summary>Gives every bot of a side something to take or to hold.</summary>
    public static void Assign(int team, List<LXBrain> bots)
    {
        FindCourse();
        if (!haveBases) return;
        free.Clear();
        free.AddRange(bots);
        foreach (var bot in bots) (bot.CaptureGoal, bot.Storming, bot.HasHome, bot.HasObjective) = (null, false, true, true);
        KeepPlayerCompany(team);
        if (course.Count == 0)
        {
            var groups = Math.Clamp(bots.Count / GroupSize, 1, Lanes);
            foreach (var bot in free) InLane(bot, team, (int)Math.Abs((long)bot.Node.Id), groups);
            return;
        }

        FindGoals();
        var held = FindPosts(team);
        var (goal, share) = (goals[team], attacker < 0 ? Guards : attacker == team ? FewGuards : ManyGuards);
        // as long as a point of its own half is nobody's, a side can't win: however few they are, one goes there
        var least = held < posts.Count ? 1 : 0;
        // and of very few all attack
        var some = share * free.Count < 1 ? 0 : (int)MathF.Round(share * free.Count);
        var guards = goal == null ? free.Count : posts.Count > 0 ? Math.Max(some, least) : 0;
        for (var i = 0; i < guards && free.Count > 0; i++)
        {
            // one is enough to take what nobody has
            var post = posts[i < posts.Count || held == 0 ? i % posts.Count : posts.Count - held + (i - posts.Count) % held];
            // the medic belongs where they fall
            var fallThere = attacker == 1 - team && post.Owner == team;
            Guard(team, TakeNearest(post.Node.Position, Unneeded, fallThere ? 0 : 2 * Unneeded), post);
        }
        foreach (var bot in free)
        {
            var at = goal!.Node.Position;
            (bot.Attack, bot.CaptureGoal, bot.HoldRadius, bot.Objective) = (bot.Fighter, goal, bot.Fighter ? 0 : goal.Radius, at);
            bot.HomeBase = bot.Fighter ? at : at + HomeOf(team, at).Clamped(Behind);
            bot.Storming = bot.Fighter && (at - bot.Here).Flat.Length() < LXOffensive.StormRange;
        }
    }

    /// <summary>The way from a place to the base of a side.</summary>
    static Vector3 HomeOf(int team, Vector3 from) => ((team == 0 ? b0 : b1) - from).Flat;

    /// <summary>
    /// What nobody has yet of a side's own half, and the two foremost points that it holds, or only the one that is attacked.
    /// </summary>
    /// <returns>How many of them it holds.</returns>
    static int FindPosts(int team)
    {
        posts.Clear();
        for (var i = course.Count / 2 - 1; i >= 0; i--)
            if (PointOf(team, i) is { Owner: < 0 } point)
                posts.Add(point);
        var (free, most) = (posts.Count, attacker == 1 - team ? 1 : 2);
        for (var i = course.Count - 1; i >= 0 && posts.Count < free + most; i--)
            if (PointOf(team, i) is var point && point.Owner == team)
                posts.Add(point);
        return posts.Count - free;
    }

    static void Guard(int team, LXBrain bot, LXBasePoint point)
    {
        bot.Attack = point.Owner != team;
        (bot.CaptureGoal, bot.HoldRadius) = (bot.Attack ? point : null, point.Radius);
        bot.HomeBase = bot.Objective = point.Node.Position;
    }

    /// <summary>A fighter leaves the attack only if he is nearer by so many metres than somebody who doesn't fight.</summary>
    const float Unneeded = 150;

    /// <summary>Who has a post keeps it until somebody is nearer by so many metres: else two who run side by side take turns.</summary>
    const float Keeps = 40;

    /// <summary>Who is nearest to a place goes there, or stays.</summary>
    /// <param name="fighter">So many metres farther away he seems if he fights.</param>
    /// <param name="medic">So many if he is a medic.</param>
    static LXBrain TakeNearest(Vector3 place, float fighter, float medic = 0)
    {
        var (best, least) = (0, float.MaxValue);
        for (var i = 0; i < free.Count; i++)
        {
            var away = (free[i].Here - place).Flat.Length()
                + (free[i].Fighter ? fighter : free[i].Duty == LXBrain.Role.Medic ? medic : 0)
                - (free[i].HomeBase == place ? Keeps : 0);
            if (away < least) (best, least) = (i, away);
        }
        var bot = free[best];
        free.RemoveAt(best);
        return bot;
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
