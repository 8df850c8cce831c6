using System.Collections;

namespace Lorvex;

/// <summary>
/// A server asks the web service whose account a newcomer has. Where nobody answers he plays without one; only a server for
/// invited teams lets in nobody whom it doesn't know.
/// </summary>
static class LXAccounts
{
    /// <param name="Path">And the name under which it learns whose machine it is about.</param>
    /// <param name="Tries">Until an answer comes, and the seconds between them.</param>
    sealed record Question(string Path, string Name, int Tries, double Seconds);

    static readonly Question
        who = new("/api/social/who", "tag", 1, 0),
        mayLead = new("/api/game_admin", "device", 4, 3),
        mayEnter = new("/api/onelife_access", "device", 3, 2);

    /// <summary>Seconds between two questions: the service hears only so many from one house, and it may have more servers.</summary>
    const double Pause = 0.2;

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
        if (LXNet.PrivateTeams) LXNet.Run(TeamCheck(player));
        else LookUp(player);
    }

    /// <summary>Only of who may play here: the questions of all newcomers wait for one another.</summary>
    static void LookUp(LXPlayer player)
    {
        if (player.Device != "")
        {
            LXNet.Run(WhoIs(player));
            LXNet.Run(AdminCheck(player));
        }
        else LXOneLife.Welcome(player);
    }

    static bool Stays(LXPlayer player) => player.Conn is { Closed: false } && LXNet.Players.Contains(player);

    /// <summary>One question after the other, first about who has been here longest. Without an answer nothing is heard.</summary>
    static IEnumerator Ask<T>(Question question, LXPlayer player, Action<T> hear) where T : class
    {
        // who comes and goes all the time never takes anybody's turn
        yield return Wait.Real(StaysSeconds);
        for (var tries = 0; tries < question.Tries; tries++)
        {
            if (tries > 0) yield return Wait.Real(question.Seconds);
            yield return Wait.Until(() => Time.Real >= nextQuestion || !Stays(player));
            if (!Stays(player)) yield break;
            nextQuestion = Time.Real + Pause;
            var answer = LXSite.Get(question.Path, (question.Name, player.Device));
            yield return answer;
            if (answer.Read<T>() is not { } told) continue;
            hear(told);
            yield break;
        }
    }

    static IEnumerator WhoIs(LXPlayer player)
    {
        var account = new Account();
        yield return Ask<Account>(who, player, told => account = told);
        if (!Stays(player)) yield break;
        if (account.Pid != "")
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
        var rights = new Rights();
        yield return Ask<Rights>(mayLead, player, told => rights = told);
        if (!rights.Admin || !Stays(player)) yield break;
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
        const string unreachable = "site injoignable";
        var access = new Access(Why: player.Device == "" ? "nolink" : unreachable);
        if (player.Device != "") yield return Ask<Access>(mayEnter, player, told => access = told);
        if (!Stays(player)) yield break;
        if (access.Ok)
        {
            Log.Info($"[LX] serveur privé : {player.Name} entre (team {access.Team})");
            LookUp(player);
            yield break;
        }
        Log.Info($"[LX] serveur privé : {player.Name} refusé ({access.Why})");
        LXNet.AdminKick(player, "KICKED - PRIVATE SERVER" + access.Why switch
        {
            unreachable => "\nThe team check is not available right now. Try again in a minute.",
            "nolink" => " (teams only)\nLink your Discord account in the game first (main menu), then join again.\n"
                + "No team yet? Request one in #team-requests on the Lorvex Discord.",
            "nomember" => " (teams only)\nJoin the Lorvex Discord with the account linked in the game,\n"
                + "then request a team in #team-requests.",
            _ => " (teams only)\nOnly players of an approved team can play here.\n"
                + "Create your team (5 players min.) in #team-requests on the Lorvex Discord.",
        });
    }
}
