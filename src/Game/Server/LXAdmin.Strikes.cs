namespace Lorvex;

/// <summary>Who shoots his own side: five times in a row he has to go for a while, the third time for ever.</summary>
public static partial class LXAdmin
{
    // In a row; and the minutes without one after which the row, and former kicks, are forgotten.
    const int Strikes = 5;
    const int DecayMinutes = 10;
    const int ForgetKicksMinutes = 1440;

    /// <summary>Minutes of the first kick and of the second; then for ever.</summary>
    static readonly int[] kickMinutes = [15, 30, 0];

    /// <param name="Minute">Of the last one, since 1970.</param>
    sealed record Row(string Key, int Count, int Kicks, long Minute)
    {
        public static Row? Read(string line) => line.Split('|') is [var key, var count, var kicks, ..] fields
            && int.TryParse(count, out var times) && int.TryParse(kicks, out var kicked)
            ? new(key, times, kicked, fields.Length > 3 && long.TryParse(fields[3], out var minute) ? minute : 0) : null;

        public string Line => string.Join('|', Key, Count, Kicks, Minute);

        /// <summary>One more. With the last of a row he has to go, and the next row begins.</summary>
        public Row Next(long minute)
        {
            var quiet = minute - Minute;
            var count = quiet >= DecayMinutes ? 1 : Count + 1;
            var kicks = quiet >= ForgetKicksMinutes ? 0 : Kicks;
            return count < Strikes ? new(Key, count, kicks, minute) : new(Key, 0, kicks + 1, minute);
        }
    }

    static readonly SharedList<Row> strikes = new("teamkills.txt", "", Row.Read, static row => row.Line);

    internal static void Watch()
    {
        LXHealth.Died -= Judge;
        LXHealth.Died += Judge;
    }

    /// <summary>Bots don't complain.</summary>
    static void Judge(LXBrain victim, LXBrain? killer, bool headshot)
    {
        if (!LXNet.Session.Dedicated || !killer || killer == victim || killer!.Team != victim.Team
            || !LXNet.IsPlayerSoldier(victim)) return;
        if (LXNet.PlayerOf(killer) is { } player) TeamKill(player);
    }

    /// <summary>Another name doesn't make him another man.</summary>
    static string KeyOf(LXPlayer player) =>
        Safe(player is { Pid: "", Device: "" } ? "ip:" + (player.Ip == "" ? player.Name : player.Ip) : LXAntiCheat.Key(player));

    internal static void TeamKill(LXPlayer player)
    {
        var key = KeyOf(player);
        var minute = Now / 60;
        strikes.Change(list =>
        {
            var row = (list.Find(row => row.Key == key) ?? new(key, 0, 0, 0)).Next(minute);
            list.RemoveAll(row => row.Key == key);
            list.Add(row);
        });
        var row = strikes.Now.Find(row => row.Key == key)!;
        var goes = row.Count == 0;
        Log.Info($"[LX] tir allié : {player.Name} ({(goes ? Strikes : row.Count)}/{Strikes}, exclusions {row.Kicks})");
        if (!goes)
        {
            LXNet.TellPlayer(player,
                $"You killed an ally ({row.Count}/{Strikes}). {Strikes} in a row = temporary kick "
                    + $"(resets after {DecayMinutes} min without friendly fire)");
            return;
        }

        var minutes = kickMinutes[Math.Min(row.Kicks, kickMinutes.Length) - 1];
        var next = row.Kicks == 1 ? $"{kickMinutes[1]} minutes" : "banned";
        var id = player.Pid == "" ? "" : $" (#{player.Pid.TrimStart('#')})";
        Shut(player, "Too many allies killed", minutes);
        Log.Info($"[LX] tir allié : {player.Name} {(minutes == 0 ? "banni" : $"exclu {minutes} min")}");
        Show(player, minutes == 0
            ? "BANNED - PERMANENT ban from the Lorvex servers\nReason: you killed too many allies again (3rd time).\n"
                + $"Not on purpose? Ask for an appeal on Discord with your player ID{id}."
            : $"KICKED for {minutes} minutes - temporary, this is NOT a ban\n"
                + $"Reason: you killed too many allies ({Strikes} in a short time).\n"
                + $"You can play again in {minutes} minutes. Next time: {next}.\n"
                + $"Not on purpose? Report it on Discord with your player ID{id}.");
    }
}
