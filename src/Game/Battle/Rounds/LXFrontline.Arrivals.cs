namespace Lorvex;

/// <summary>Where and when bots appear: on the line that their side holds, later in waves, a short way behind it.</summary>
public static partial class LXFrontline
{
    /// <summary>
    /// When a battle begins, each side's first men stand in its front trench, or at most so many metres from the middle; and within
    /// so many metres to either side.
    /// </summary>
    const float FarthestLine = 75, FirstWidth = 45;

    /// <summary>
    /// Metres behind the front where those appear who replace somebody, if their base isn't nearer: an attack is fed from close by, else it
    /// would never get anywhere.
    /// </summary>
    const float LongestWay = 190, AttackersWay = 100, Nearer = 20;

    /// <summary>Nobody appears nearer to an enemy than this, in metres.</summary>
    const float Undisturbed = 60;

    /// <summary>
    /// Who has lost a point gets nobody new for as long as the others need to the next one, at so many metres a second, or so many
    /// seconds at most; then all come at once. Else every point would be held as well as the last.
    /// </summary>
    const float RegroupSpeed = 2, LongestRegroup = 60;

    static readonly double[] regroupedAt = new double[2];

    static void Regroup(int team, LXBasePoint lost)
    {
        var seconds = LongestRegroup;
        foreach (var point in course)
            if (point.Owner == team) seconds = MathF.Min(seconds, (point.Node.Position - lost.Node.Position).Flat.Length() / RegroupSpeed);
        regroupedAt[team] = Time.Now + seconds;
    }

    /// <summary>
    /// Replacements come together, so often in seconds: men who attack one by one fall one by one. Who holds a point has lost it when
    /// all of them have fallen between two waves.
    /// </summary>
    const int AttackersWave = 20, DefendersWave = 45;

    /// <summary>The longer a round lasts, the longer defenders wait: so many seconds more every few minutes. Somebody shall win.</summary>
    const int LaterWave = 20, LaterMinutes = 5;

    /// <summary>
    /// A front that stands still bores both sides: each time no point was taken for so many seconds, who is attacked does with so much
    /// smaller a share of his men, down to a least share.
    /// </summary>
    const double StillSeconds = 120;

    const float FewerMen = 0.2f, FewestMen = 0.4f;

    /// <summary>Who has nearly won early in a round has to finish it with this share of his men, against all of the others.</summary>
    const float Victors = 0.6f;

    /// <summary>A wave lasts so many seconds for each man of a side, as one comes after the other.</summary>
    const float SecondsPerMan = 1.2f;

    /// <summary>Nobody new comes to a side now.</summary>
    public static bool Waits(int team)
    {
        if (!LXNet.OfflineWar) return false;
        if (Straggler is { } player)
        {
            if (WithPlayer(player, team) < Company(team) && (team == player.Team || MeetsPlayer(player))) return false;
            // the enemy has no more men at the front than those whom he is about to help
            if (team != player.Team && WithPlayer(player, team, near: false) >= WithPlayer(player, player.Team, near: false)) return true;
        }
        if (attacker < 0 || !courseFor) return false;
        var (all, attacked) = (LXNet.BotsFor(team), team != attacker);
        // it is too early to be beaten: he gets all he has, and at once
        if (!Late && Beaten(team)) return Time.Now % AttackersWave > SecondsPerMan * all;
        var every = attacked ? DefendersWave + Minutes / LaterMinutes * LaterWave : AttackersWave;
        if (Time.Now < regroupedAt[team] || Time.Now % every > SecondsPerMan * all) return true;
        var share = !Late && Beaten(1 - team) ? Victors : attacked ? Defenders : 1;
        return share < 1 && Standing(team) >= share * all;
    }

    /// <summary>What share of his men who is attacked gets.</summary>
    static float Defenders => MathF.Max(1 - (int)((Time.Now - takenAt) / StillSeconds) * FewerMen, FewestMen);

    static int Standing(int team) => LXBrain.All.Count(other => other.Alive && other.Team == team && !other.HandsRaised
        && !LXNet.IsPlayerSoldier(other));

    /// <summary>Where the next bot of a side appears; none at his base.</summary>
    /// <param name="fights">He is neither a medic nor does he fly drones.</param>
    /// <param name="first">The war didn't wait for the player: who is there from the beginning holds the line.</param>
    public static Vector3? NextPlace(int team, bool fights, bool first)
    {
        FindCourse();
        if (!haveBases) return null;
        if (fights && Straggler is { } player && WithPlayer(player, team) < Company(team)
            && (team == player.Team ? Beside(player) : Before(player)) is { } near) return near;
        if (first && attacker < 0)
        {
            var line = MathF.Min(LXTrenchField.Mid - MapPlan.Current.Front, FarthestLine);
            return Outside(Middle, fieldAxis * (team == 0 ? -line : line));
        }
        if (!LXNet.OfflineWar || Beaten(team)) return null;
        var (front, home) = (Front, HomeOf(team, Front));
        // who is attacked has no farther to go than the enemy
        var least = team == attacker ? AttackersWay - Nearer * Effort(team) : MathF.Max(LongestWay - NearestTo(front, 1 - team), 0);
        for (var way = least; way < home.Length(); way += Undisturbed / 2)
            if (Outside(front, home.Clamped(way)) is { } place && Quiet(place, team))
                return place;
        return null;
    }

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
                && !Physics.Ray(floor + Vector3.UnitY, Vector3.UnitY, 40, out _, LXLayers.Ground)) return floor;
        }
        return null;
    }

    /// <summary>Who has but his last point comes from his base, as a player without one does: so a war that is won also ends.</summary>
    static bool Beaten(int team) => course.Count(point => point.Owner == team) < 2 && course.Count(point => point.Owner == 1 - team) > 2;

    /// <summary>Metres from a place to the nearest man of a side.</summary>
    static float NearestTo(Vector3 place, int team)
    {
        var nearest = float.MaxValue;
        foreach (var soldier in LXBrain.All)
            if (soldier.Alive && soldier.Team == team) nearest = MathF.Min(nearest, (soldier.Here - place).Flat.Length());
        return nearest;
    }

    /// <summary>No enemy is near, and no player sees somebody come out of nothing.</summary>
    static bool Quiet(Vector3 place, int team)
    {
        foreach (var other in LXBrain.All)
            if (other.Alive && ((other.Team != team && (other.Here - place).Flat.Length() < Undisturbed) || Watches(other, place)))
                return false;
        return true;
    }

    /// <summary>A player has a place in view, and near enough to see a man there.</summary>
    static bool Watches(LXBrain soldier, Vector3 place)
    {
        const float farthest = 200;
        if (!soldier.PlayerControlled || Vector3.Distance(soldier.Here, place) > farthest) return false;
        var (eye, chest) = (soldier.Body.Body.Head, place + Vector3.UnitY * 1.3f);
        return Vector3.Dot(chest - eye.Body.Position, eye.Node.Forward) > 0 && LXBrain.Visible(eye.Body.Position, chest);
    }
}
