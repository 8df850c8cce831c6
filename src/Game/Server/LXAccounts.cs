using System.Collections;

namespace Lorvex;

/// <summary>
/// A server asks the web service whose account a newcomer has. Where nobody answers he plays without one; only a server for
/// invited teams lets in nobody whom it doesn't know.
/// </summary>
static class LXAccounts
{
    const double AskAgainSeconds = 2;
    const double AskAdminSeconds = 3;
    const int TeamTries = 3;
    const int AdminTries = 4;

    /// <summary>Between two questions about newcomers: who comes and goes all the time costs the service nothing.</summary>
    const double Pause = 0.1;

    /// <summary>So often the game of who may lead like a referee is told so.</summary>
    const double AdminSeconds = 20;

    /// <summary>Who is still there after this has come to play.</summary>
    const double StaysSeconds = 0.5;

    static double nextQuestion;

    sealed record Account(string Pid = "");

    sealed record Rights(bool Admin = false);

    sealed record Access(bool Ok = false, string Team = "", string Why = "");

    public static void AskAbout(LXPlayer player)
    {
        if (!LXNet.Session.Dedicated) return;
        if (player.Device != "")
        {
            LXNet.Run(WhoIs(player));
            LXNet.Run(AdminCheck(player));
        }
        else LXOneLife.Welcome(player);
        if (LXNet.PrivateTeams) LXNet.Run(TeamCheck(player));
    }

    static bool Stays(LXPlayer player) => player.Conn is { Closed: false } && LXNet.Players.Contains(player);

    static IEnumerator WhoIs(LXPlayer player)
    {
        // who comes and goes all the time never takes anybody's turn
        yield return Wait.Real(StaysSeconds);
        if (!Stays(player)) yield break;
        var mine = nextQuestion = Math.Max(Time.Real, nextQuestion + Pause);
        yield return Wait.Until(() => Time.Real >= mine);
        if (!Stays(player)) yield break;
        var answer = LXSite.Get("/api/social/who", ("tag", player.Device));
        yield return answer;
        if (!Stays(player)) yield break;
        if (answer.Read<Account>() is { Pid: not "" } account)
        {
            player.Pid = account.Pid;
            Log.Info($"[LX] joueur {player.Name} #{player.Pid}");
            // he may have come with another machine than the one he was banned on
            if (LXAdmin.Banned(player.Device, player.Pid, out var why) || LXOneLife.Blocked(player.Device, player.Pid, out why))
            {
                LXNet.AdminKick(player, why);
                yield break;
            }
            LXNet.BroadcastLobby();
        }
        // nobody is told the rules who may not stay; but who has no account dies by them as well
        LXOneLife.Welcome(player);
    }

    static IEnumerator AdminCheck(LXPlayer player)
    {
        var rights = (Rights?)null;
        for (var tries = 0; tries < AdminTries && rights == null; tries++)
        {
            yield return Wait.Real(tries == 0 ? Pause : AskAdminSeconds);
            if (!Stays(player)) yield break;
            var answer = LXSite.Get("/api/game_admin", ("device", player.Device));
            yield return answer;
            rights = answer.Read<Rights>();
        }
        if (rights is not { Admin: true } || !Stays(player)) yield break;
        player.Admin = true;
        Log.Info($"[LX] admin en jeu : {player.Name}");
        yield return AdminKeep(player);
    }

    /// <summary>For as long as he is here.</summary>
    internal static IEnumerator AdminKeep(LXPlayer player)
    {
        while (Stays(player) && player.Admin)
        {
            LXNet.Send(player.Conn, LXTell.Admin, static body => body.Write(true));
            yield return Wait.Real(AdminSeconds);
        }
    }

    static IEnumerator TeamCheck(LXPlayer player)
    {
        if (player.Device == "")
        {
            Refuse("nolink");
            yield break;
        }
        for (var tries = 0; tries < TeamTries; tries++)
        {
            if (tries > 0) yield return Wait.Real(AskAgainSeconds);
            var answer = LXSite.Get("/api/onelife_access", ("device", player.Device));
            yield return answer;
            if (!Stays(player)) yield break;
            if (answer.Read<Access>() is not { } access) continue;
            if (access.Ok) Log.Info($"[LX] serveur privé : {player.Name} entre (team {access.Team})");
            else Refuse(access.Why);
            yield break;
        }
        Refuse("site injoignable");

        void Refuse(string why)
        {
            Log.Info($"[LX] serveur privé : {player.Name} refusé ({why})");
            LXNet.AdminKick(player, "KICKED - PRIVATE SERVER" + why switch
            {
                "site injoignable" => "\nThe team check is not available right now. Try again in a minute.",
                "nolink" => " (teams only)\nLink your Discord account in the game first (main menu), then join again.\n"
                    + "No team yet? Request one in #team-requests on the Lorvex Discord.",
                "nomember" => " (teams only)\nJoin the Lorvex Discord with the account linked in the game,\n"
                    + "then request a team in #team-requests.",
                _ => " (teams only)\nOnly players of an approved team can play here.\n"
                    + "Create your team (5 players min.) in #team-requests on the Lorvex Discord.",
            });
        }
    }
}
