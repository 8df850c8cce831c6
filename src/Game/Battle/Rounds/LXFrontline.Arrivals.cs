namespace Lorvex;

/// <summary>
/// Where bots appear: on the line that their side holds, later a short way behind it, equally far for both; and some where a player
/// is who has yet to get there.
/// </summary>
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
    const float LongestWay = 190, AttackersWay = 120, Nearer = 25;

    /// <summary>Nobody appears nearer to an enemy than this, in metres.</summary>
    const float Undisturbed = 60;

    /// <summary>Where the next bot of a side appears; none at his base.</summary>
    /// <param name="fights">He is neither a medic nor does he fly drones.</param>
    /// <param name="first">The war didn't wait for the player: who is there from the beginning holds the line.</param>
    public static Vector3? NextPlace(int team, bool fights, bool first)
    {
        FindCourse();
        if (!haveBases) return null;
        if (fights && Straggler is { } player && WithPlayer(player, team) < Company
            && (team == player.Team ? Beside(player) : Before(player)) is { } near) return near;
        if (first)
        {
            var line = MathF.Min(LXTrenchField.Mid - MapPlan.Current.Front, FarthestLine);
            return Outside(Middle, fieldAxis * (team == 0 ? -line : line));
        }
        if (!LXNet.OfflineWar) return null;
        var (front, home) = (Front, HomeOf(team, Front));
        for (var way = team == attacker ? AttackersWay - Nearer * Effort(team) : LongestWay; way < home.Length(); way += Undisturbed / 2)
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
                && !Physics.Ray(floor + Vector3.UnitY, Vector3.UnitY, 40, out _, LXSoldierBody.GroundMask)) return floor;
        }
        return null;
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

    // ---- a player who is alone in his war ----

    /// <summary>So many of both sides fight where the player is, as long as he is farther from the front than this, in metres.</summary>
    const int Company = 3;

    const float FarFromFront = 170;

    /// <summary>Metres around him in which somebody is with him.</summary>
    const float Around = 230;

    /// <summary>Metres before him where his enemies appear, and how near to his base they come.</summary>
    const float Ahead = 150, OffBase = 120;

    /// <summary>How far before him his comrades go, in metres; and how far he goes before the others hear of it.</summary>
    const float Lead = 32, Trail = 40;

    /// <summary>Where his enemies believe him to be.</summary>
    static Vector3 lastHeardOf;

    static LXBrain? Straggler => LXNet.OfflineWar && LXNet.MySoldier is { Alive: true } player
        && (player.Here - Front).Flat.Length() > FarFromFront ? player : null;

    static int WithPlayer(LXBrain player, int team)
    {
        var count = 0;
        foreach (var other in LXBrain.All)
            if (other != player && other.Alive && other.Fighter && other.Team == team
                && (other.Here - player.Here).Flat.Length() < Around) count++;
        return count;
    }

    /// <summary>A comrade stands before his eyes when the curtain rises; later nobody sees him come.</summary>
    static Vector3? Beside(LXBrain player)
    {
        var begins = LXLoader.Busy;
        var (eye, ahead) = (player.Body.Body.Head.Body.Position, begins ? (Front - player.Here).Flat.Normalised * Lead / 2 : Vector3.Zero);
        for (var tries = 15; tries > 0; tries--)
        {
            var way = Rand.InDisc * (Lead / 2);
            if (Nav.Nearest(player.Here + ahead + new Vector3(way.X, 0, way.Y), 3, out var place)
                && (place - player.Here).Flat.Length() > Lead / 4
                && (begins ? LXBrain.Visible(eye, place + Vector3.UnitY * 1.3f) : !Watches(player, place))) return place;
        }
        return null;
    }

    /// <summary>Enemies come toward him, unless his own side's line is between.</summary>
    static Vector3? Before(LXBrain player)
    {
        var (way, home) = ((Front - player.Here).Flat, HomeOf(player.Team, player.Here));
        var nearest = home.Length() < OffBase ? Ahead + OffBase / 2 : Ahead;
        for (var away = nearest; away < MathF.Min(way.Length(), 2 * Ahead); away += Undisturbed / 2)
            if (Outside(player.Here, way.Normalised * away) is { } place && Quiet(place, 1 - player.Team))
                return place;
        return null;
    }

    /// <summary>On his long way to the front a few comrades go with the player, and as many enemies come toward him.</summary>
    static void KeepPlayerCompany(int team)
    {
        if (Straggler is not { } player) return;
        if ((player.Here - lastHeardOf).Flat.Length() > Trail) lastHeardOf = player.Here;
        var (ahead, home) = ((Front - player.Here).Flat.Normalised, HomeOf(player.Team, player.Here));
        var (aside, lead) = (Vector3.Cross(Vector3.UnitY, ahead), home.Length() < Lead ? Lead / 2 : Lead);
        for (var i = 0; i < Company && free.Count > 0; i++)
        {
            var bot = TakeNearest(player.Here, -Unneeded);
            if ((bot.Here - player.Here).Flat.Length() > Around)
            {
                free.Add(bot);
                return;
            }
            // the enemy waits outside until he has left his base
            var (comrade, out_) = (team == player.Team, home.Length() > OffBase / 2);
            (bot.Attack, bot.Storming, bot.HoldRadius) = (comrade || out_, comrade, PostRadius);
            bot.HomeBase = bot.Objective = (i - 1) * Apart * aside
                + (comrade ? player.Here + ahead * lead : out_ ? lastHeardOf : player.Here + ahead * OffBase);
        }
    }

    /// <summary>Metres between them, and around the place where the enemy waits.</summary>
    const float Apart = 9, PostRadius = 20;
}
