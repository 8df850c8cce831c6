namespace Lorvex;

/// <summary>
/// Who may not play on this server, and for how long: "bans.txt" in its data folder, which a person may edit and servers of
/// one folder share. Who kills his own comrades again and again is in it soon (LXAdmin.Strikes.cs).
/// </summary>
public static partial class LXAdmin
{
    /// <param name="Until">Seconds since 1970; 0 is for ever.</param>
    internal sealed record Ban(string Ip, string Device, string Name, string Reason, string When, long Until, string Pid)
    {
        public bool Active => Until < 1 || Now < Until;

        public bool Fits(string device, string pid) => (Device != "" && Device == device) || (Pid != "" && Pid == pid);

        public string Line => string.Join('|', Safe(Ip), Safe(Device), Safe(Name), Safe(Reason), Safe(When), Until, Safe(Pid));

        /// <summary>None for what is no ban: a remark, or a line cut short.</summary>
        public static Ban? Read(string line)
        {
            if (line.TrimStart().StartsWith('#') || line.Split('|') is not { Length: >= 3 } fields) return null;
            Array.Resize(ref fields, 7);
            return new(fields[0].Trim(), fields[1].Trim(), fields[2].Trim(), fields[3] ?? "", fields[4] ?? "",
                long.TryParse(fields[5], out var until) ? until : 0, fields[6]?.Trim() ?? "");
        }
    }

    const string Remark = "# Lorvex : joueurs bannis (adresse|appareil|nom|raison|date|fin|identifiant) ; fin = 0 : définitif";

    /// <summary>Seconds since 1970.</summary>
    static long Now => DateTimeOffset.UtcNow.ToUnixTimeSeconds();

    static string BansFile => Path.Combine(Folders.Data, "bans.txt");

    static string Safe(string text) => text.Replace('|', '/').Replace('\r', ' ').Replace('\n', ' ');

    /// <summary>Read anew each time: another server or a person may have changed it.</summary>
    static List<Ban> Bans => [.. Lines(BansFile).Select(Ban.Read).OfType<Ban>().Where(static ban => ban.Active)];

    static string[] Lines(string file)
    {
        try
        {
            return File.Exists(file) ? File.ReadAllLines(file) : [];
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warn($"[LX] admin : {error.Message}");
            return [];
        }
    }

    /// <summary>Whole or not at all.</summary>
    static void Save(string file, IEnumerable<string> lines)
    {
        try
        {
            Directory.CreateDirectory(Folders.Data);
            var written = $"{file}.{LXNet.Port}.tmp";
            File.WriteAllLines(written, lines);
            File.Move(written, file, overwrite: true);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warn($"[LX] admin : {error.Message}");
        }
    }

    // ---- who comes, and who has to go ----

    /// <summary>May he not play here? And what he reads then.</summary>
    public static bool Banned(string device, string pid, out string why)
    {
        why = "";
        if (!LXNet.Dedicated || Bans.Find(ban => ban.Fits(device, pid)) is not { } ban) return false;
        var reason = ban.Reason == "" ? "" : $"Reason: {ban.Reason}";
        var minutes = Math.Max((ban.Until - Now + 59) / 60, 1);
        why = ban.Until < 1
            ? $"BANNED - PERMANENT ban from the Lorvex servers\n{reason}"
            : $"KICKED - temporary, this is NOT a ban\n{(reason == "" ? "" : reason + "\n")}"
                + $"You can play again in {minutes} minute{(minutes > 1 ? "s" : "")}.";
        return true;
    }

    /// <param name="minutes">0 is for ever.</param>
    static void Shut(LXPlayer player, string reason, int minutes)
    {
        var until = minutes == 0 ? 0 : Now + minutes * 60;
        var ban = new Ban(player.Ip, player.Device, player.Name, reason, DateTime.UtcNow.ToString("yyyy-MM-dd HH:mm"), until, player.Pid);
        Save(BansFile, [Remark, .. Bans.Where(old => minutes != 0 || !old.Fits(player.Device, player.Pid))
            .Append(ban).Select(static ban => ban.Line)]);
    }

    /// <summary>In the next frame: he may just be speaking.</summary>
    static void Show(LXPlayer player, string text) => Loop.Post(() => LXNet.AdminKick(player, text));

    /// <summary>Who hosts for friends only shows him out; a server remembers him.</summary>
    public static void CheatKick(LXPlayer player, string reason, int minutes)
    {
        if (LXNet.Dedicated) Shut(player, reason, minutes);
        Log.Info($"[LX] anti-triche : {player.Name} exclu {minutes} min ({reason})");
        Show(player, $"KICKED for {minutes} minutes - temporary, this is NOT a ban\nReason: {reason}\n"
            + "If this is a mistake, give your player ID to an admin on Discord.");
    }

    public static void KickNow(LXPlayer player) =>
        LXNet.AdminKick(player, "KICKED by an admin - this is NOT a ban\nYou can join again now.");

    public static void BanNow(LXPlayer player, string reason)
    {
        Shut(player, reason, minutes: 0);
        LXNet.AdminKick(player, "BANNED - PERMANENT ban from the Lorvex servers");
    }

    /// <summary>Everybody may come again.</summary>
    public static void ResetAll(string who)
    {
        Log.Info($"[LX] admin : tous les bannissements retirés ({Bans.Count}) par {who}");
        Save(BansFile, [Remark]);
        Save(StrikesFile, []);
    }
}
