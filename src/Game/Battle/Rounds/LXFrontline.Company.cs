namespace Lorvex;

/// <summary>A player who is alone in his war and has yet to get to the front: comrades go with him, and enemies come toward him.</summary>
public static partial class LXFrontline
{
    /// <summary>
    /// So many of a side fight where the player is, as long as he is far from the front; of few at most half, or the war would go on
    /// without anybody.
    /// </summary>
    static int Company(int team) => Math.Min(3, LXNet.BotsFor(team) / 2);

    /// <summary>Metres from where they fight to a player who has yet to get there.</summary>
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

    /// <summary>Where he probably goes: to the next point on his way that his side doesn't have, at last to where they fight.</summary>
    static Vector3 NextOf(LXBrain player)
    {
        var front = Front;
        var far = (front - player.Here).Flat.Length();
        for (var i = 0; i < course.Count; i++)
        {
            var (point, at) = (PointOf(player.Team, i), PointOf(player.Team, i).Node.Position);
            if (point.Owner != player.Team && (at - player.Here).Flat.Length() > Ahead && (at - player.Here).Flat.Length() < far
                && (at - front).Flat.Length() < far) return at;
        }
        return front;
    }

    /// <summary>Those of a side who fight near a player, or all who fight elsewhere.</summary>
    static int WithPlayer(LXBrain player, int team, bool near = true)
    {
        var count = 0;
        foreach (var other in LXBrain.All)
            if (other != player && other.Alive && other.Fighter && other.Team == team
                && (other.Here - player.Here).Flat.Length() < Around == near) count++;
        return count;
    }

    /// <summary>A comrade stands before his eyes when the curtain rises; later nobody sees him come.</summary>
    static Vector3? Beside(LXBrain player)
    {
        var begins = LXLoader.Busy;
        var eye = player.Body.Body.Head.Body.Position;
        var ahead = begins ? (NextOf(player) - player.Here).Flat.Normalised * Lead / 2 : Vector3.Zero;
        for (var tries = 15; tries > 0; tries--)
        {
            var way = Rand.InDisc * (Lead / 2);
            if (Nav.Nearest(player.Here + ahead + new Vector3(way.X, 0, way.Y), 3, out var place)
                && (place - player.Here).Flat.Length() > Lead / 4
                && (begins ? LXBrain.Visible(eye, place + Vector3.UnitY * 1.3f) : !Watches(player, place))) return place;
        }
        return null;
    }

    /// <summary>
    /// Enemies come toward him, unless his own side's line is between. Who has shot them has the way clear for a while: the next wait
    /// farther on.
    /// </summary>
    static Vector3? Before(LXBrain player)
    {
        if (!MeetsPlayer(player)) return null;
        if (sent == 0 || IsOn(player)) (met, metAt, sent) = (player, player.Here, 0);
        var (way, home) = ((NextOf(player) - player.Here).Flat, HomeOf(player.Team, player.Here));
        var nearest = home.Length() < OffBase ? Ahead + OffBase / 2 : Ahead;
        for (var away = nearest; away < MathF.Min(way.Length(), 2 * Ahead); away += Undisturbed / 2)
            if (Outside(player.Here, way.Normalised * away) is { } place && Quiet(place, 1 - player.Team))
            {
                sent++;
                return place;
            }
        return null;
    }

    /// <summary>Somebody is still to be sent toward him.</summary>
    static bool MeetsPlayer(LXBrain player) => sent < Company(1 - player.Team) || IsOn(player);

    /// <summary>He has come on since, or fell and came back.</summary>
    static bool IsOn(LXBrain player) => player != met || (player.Here - metAt).Flat.Length() > Ahead;

    /// <summary>The player whom enemies were last sent to meet, where he was when the first of them came, and how many.</summary>
    static LXBrain? met;

    static Vector3 metAt;
    static int sent;

    /// <summary>On his long way to the front a few comrades go with the player, and as many enemies come toward him.</summary>
    static void KeepPlayerCompany(int team)
    {
        if (Straggler is not { } player) return;
        if ((player.Here - lastHeardOf).Flat.Length() > Trail) lastHeardOf = player.Here;
        var (next, home) = (NextOf(player), HomeOf(player.Team, player.Here));
        var ahead = (next - player.Here).Flat.Normalised;
        var (aside, lead) = (Vector3.Cross(Vector3.UnitY, ahead), home.Length() < Lead ? Lead / 2 : Lead);
        // a bot plays him
        if (free.Remove(player)) (player.Attack, player.HoldRadius, player.HomeBase, player.Objective) = (true, 0, next, next);
        for (var (i, most) = (0, Company(team)); i < most && free.Count > 0; i++)
        {
            var bot = TakeNearest(player.Here, -Unneeded);
            if ((bot.Here - player.Here).Flat.Length() > Around)
            {
                free.Add(bot);
                break;
            }
            // the enemy waits outside until he has left his base
            var (comrade, out_) = (team == player.Team, home.Length() > OffBase / 2);
            (bot.Attack, bot.Storming, bot.HoldRadius) = (comrade || out_, comrade, PostRadius);
            // to his left and to his right: straight ahead is his line of fire
            bot.HomeBase = bot.Objective = (i % 2 * 2 - 1) * (i / 2 + 1) * Apart * aside
                + (comrade ? player.Here + ahead * lead : out_ ? lastHeardOf : player.Here + ahead * OffBase);
        }
    }

    /// <summary>Metres between them, and around the place where the enemy waits.</summary>
    const float Apart = 9, PostRadius = 20;
}
