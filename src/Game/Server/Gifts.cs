using System.Text.RegularExpressions;

namespace Lorvex;

/// <summary>
/// Money from who runs a server, for one account: a file in "gifts" that waits until its player is here. It goes only when he has said
/// that he has it, and he takes each only once: so it arrives exactly once, whoever is cut off meanwhile.
/// </summary>
static partial class Gifts
{
    /// <summary>After so many seconds without an answer he is told again.</summary>
    const double AgainSeconds = 10;

    /// <summary>A player remembers his latest ones.</summary>
    const int Remembered = 100;

    /// <summary>Letters: with a longer one his game wouldn't hear of the gift.</summary>
    const int LongestReason = 400;

    const string Taken = "lx.gifts";

    static string Folder => Path.Combine(Folders.Data, "gifts");

    /// <summary>It becomes part of a file's name.</summary>
    [GeneratedRegex("^[A-Za-z0-9-]{1,40}$")] private static partial Regex Account();

    // ---- the server ----

    sealed class Memory
    {
        /// <summary>When each of them is told again.</summary>
        public readonly Dictionary<string, double> Next = [];
    }

    static Memory Now => LXNet.Session.Own<Memory>();

    /// <summary>False when nobody can have such an account, or it is nothing.</summary>
    public static bool Leave(string pid, int amount, string reason)
    {
        if (!Account().IsMatch(pid) || amount == 0) return false;
        Directory.CreateDirectory(Folder);
        OwnFile.Write(Path.Combine(Folder, $"{pid}_{DateTime.UtcNow.Ticks}.gift"), $"{amount}|{LXAdmin.Safe(reason)}");
        return true;
    }

    static string Mine => ".taken" + LXNet.Port;

    static LXPlayer? OwnerOf(string file)
    {
        var pid = Path.GetFileName(file).Split('_')[0];
        return pid == "" ? null : LXNet.Players.Find(player => player.Pid == pid && player.Conn is { Closed: false });
    }

    /// <summary>
    /// Now and then. Several servers share the folder: who renames a file first, gives it. One that can't be read keeps no other waiting.
    /// </summary>
    public static void Deliver()
    {
        if (!Directory.Exists(Folder)) return;
        foreach (var file in Directory.GetFiles(Folder, "*.gift"))
            if (OwnerOf(file) != null)
                Operator.Try("cadeaux", () => File.Move(file, file + Mine));
        foreach (var file in Directory.GetFiles(Folder, "*.gift" + Mine)) Operator.Try("cadeaux", () => Deliver(file));
    }

    static void Deliver(string file)
    {
        // he left before he had it; perhaps he is on another server
        if (OwnerOf(file) is not { } player) File.Move(file, file[..^Mine.Length]);
        else if (Time.Unscaled >= Now.Next.GetValueOrDefault(file) && Read(file) is { } gift)
        {
            Now.Next[file] = Time.Unscaled + AgainSeconds;
            LXNet.Send(player.Conn, LXTell.Gift, body =>
            {
                body.Write(Path.GetFileName(file).Split('.')[0]);
                DeedOf(gift).Write(body);
            });
        }
    }

    static (int Amount, string Reason)? Read(string file)
    {
        var fields = File.ReadAllText(file).Trim().Split('|', 2);
        if (!int.TryParse(fields[0], out var amount) || amount == 0) return null;
        var reason = fields.Length > 1 ? fields[1] : "";
        return (amount, reason[..Math.Min(reason.Length, LongestReason)]);
    }

    static LXDeed DeedOf((int Amount, string Reason) gift) =>
        new(LXDeedKind.Gift, gift.Amount, gift.Reason == "" ? "" : $" ({gift.Reason})");

    [LXRequest(LXAsk.GiftTaken)]
    static void HearTaken(LXPlayer player, LXNet.PacketReader body)
    {
        var file = Path.Combine(Folder, Path.GetFileName(body.Text()) + ".gift" + Mine);
        if (!File.Exists(file) || OwnerOf(file) != player || Read(file) is not { } gift) return;
        File.Delete(file);
        Now.Next.Remove(file);
        LXNet.TellPlayer(player, $"{gift.Amount:+0;-0} {LXBravo.Symbol}: {DeedOf(gift).Text}");
        new Journal(Path.Combine(Folder, "delivered.txt"), long.MaxValue)
            .Add($"{DateTime.UtcNow:yyyy-MM-dd HH:mm}|{player.Pid}|{LXAdmin.Safe(player.Name)}|{gift.Amount}|{LXAdmin.Safe(gift.Reason)}");
        Log.Info($"[LX] admin : {gift.Amount} BRV remis à {player.Name} (#{player.Pid})");
    }

    // ---- the player ----

    [LXMessage(LXTell.Gift)]
    static void Hear(LXNet.PacketReader body)
    {
        var name = body.Text();
        var gift = LXDeed.Read(body);
        if (!LXNet.OfficialServer) return;
        var had = Prefs.GetString(Taken).Split(',', StringSplitOptions.RemoveEmptyEntries);
        if (!had.Contains(name))
        {
            Prefs.SetString(Taken, string.Join(',', had.TakeLast(Remembered - 1).Append(name)));
            LXRewards.Take(gift);
        }
        // the money and that he had it are written together, or he is told again
        Prefs.Flush();
        if (!Prefs.Unsaved) LXNet.Request(LXAsk.GiftTaken, answer => answer.Write(name));
    }
}
