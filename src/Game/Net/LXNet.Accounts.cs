using System.Collections;
using System.Text.RegularExpressions;

namespace Lorvex;

/// <summary>
/// A server asks the web service whose account a newcomer has. Where nobody answers he plays without one; only a server for
/// invited teams lets in nobody whom it doesn't know.
/// </summary>
public static partial class LXNet
{
    const double AnswerSeconds = 8, AskAgainSeconds = 2;
    const int TeamTries = 3;

    static void AskAbout(LXPlayer player)
    {
        if (!Dedicated) return;
        heart!.Run(WhoIs(player));
        if (PrivateTeams) heart.Run(CheckTeam(player));
    }

    static bool Stays(LXPlayer player) => player.Conn is { Closed: false } && Players.Contains(player);

    static IEnumerator WhoIs(LXPlayer player)
    {
        var answer = Web.Get($"{LXConfig.SocialSite}/api/social/who?tag={player.Device}", AnswerSeconds);
        yield return answer;
        if (!answer.Ok || !Stays(player)) yield break;
        player.Pid = Field(answer.Text, "pid");
        if (player.Pid == "") yield break;
        Log.Info($"[LX] joueur {player.Name} #{player.Pid}");
        // he may have come with another machine than the one he was banned on
        if (LXAdmin.Banned(player.Device, player.Pid, out var why)
            || LXOneLife.Blocked(player.Device, player.Pid, out why)) AdminKick(player, why);
        else BroadcastLobby();
    }

    static IEnumerator CheckTeam(LXPlayer player)
    {
        for (var tries = 0; tries < TeamTries; tries++)
        {
            if (tries > 0) yield return Wait.Real(AskAgainSeconds);
            var answer = Web.Get($"{LXConfig.SocialSite}/api/onelife_access?device={player.Device}", AnswerSeconds);
            yield return answer;
            if (!Stays(player)) yield break;
            if (!answer.Ok) continue;
            if (Field(answer.Text, "ok") == "true")
                Log.Info($"[LX] serveur privé : {player.Name} entre (team {Field(answer.Text, "team")})");
            else Refuse(Field(answer.Text, "why"));
            yield break;
        }
        Refuse("site injoignable");

        void Refuse(string why)
        {
            Log.Info($"[LX] serveur privé : {player.Name} refusé ({why})");
            AdminKick(player, "KICKED - PRIVATE SERVER" + why switch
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

    /// <summary>A text, or a plain word such as true; empty where the answer has no such field, or is none at all.</summary>
    internal static string Field(string json, string name) =>
        Regex.Match(json, $"""
            "{Regex.Escape(name)}"\s*:\s*("(?<value>[^"]*)"|(?<value>\w+))
            """).Groups["value"].Value;
}
