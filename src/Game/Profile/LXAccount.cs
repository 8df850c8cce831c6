using System.Collections;
using System.Net;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Lorvex;

/// <summary>
/// This machine's link to the player's account on the web service. Nobody needs one to play: it keeps his profile, and lets his
/// friends find him. LXAccount.Save.cs has the profile as a record, LXAccount.Prompt.cs what he sees of all this.
/// </summary>
public sealed partial class LXAccount : Component
{
    const double PollSeconds = 120;
    const double FastSeconds = 5;
    const double SaveSeconds = 120;
    const double PlayingSeconds = 60;
    const double TransferSeconds = 15;

    // Seconds for which it asks more often: after the page was opened, after "I'm connected", after coming back to the game.
    const double LinkSeconds = 300;
    const double RefreshSeconds = 30;
    const double BackSeconds = 120;

    // 1 once the profile here and the one of the account were the same; whose account that was, and the number of its record.
    const string Reconciled = "lx.cloud.ok";
    const string ReconciledAs = "lx.cloud.as";
    const string ReconciledNumber = "lx.cloud.number";

    const int MostServers = 8;
    const int LongestServerName = 40;

    /// <summary>What the service says of this machine.</summary>
    /// <param name="Kept">The digest of the last record that it has kept from here, with its number in the line before.</param>
    /// <param name="Password">Its accounts are its own, and not Discord's.</param>
    /// <param name="Role">Whoever has one gets a role on the community's Discord server.</param>
    sealed record Status(bool Linked = false, string Name = "", string Ports = "", string Names = "", bool HasSave = false,
        int SaveNumber = 0, string Kept = "", bool Password = false, bool Role = true);

    sealed record Told(bool Ok = false, int SaveNumber = 0);

    sealed record Taken(int SaveNumber = 0);

    public static bool Linked { get; private set; }
    public static string DiscordName { get; private set; } = "";
    public static bool HasCloudSave { get; private set; }
    public static string LastError { get; private set; } = "";

    /// <summary>The profile is on its way, there or here.</summary>
    public static bool Busy { get; private set; }

    /// <summary>By port.</summary>
    public static readonly Dictionary<int, string> ServerNames = [];

    static LXAccount? inst;
    static bool waiting, polled;

    double nextPoll, nextSave, nextPlaying, fastUntil;

    // ---- who this machine is ----

    static bool IsDevice(string id) => id.Length == 32;

    /// <summary>Made once. Whoever knows it is this player: it is told to the web service only, and stands in no log.</summary>
    public static string Device
    {
        get
        {
            var id = Prefs.GetString(DeviceKey);
            if (IsDevice(id)) return id;
            Prefs.SetString(DeviceKey, id = RandomNumberGenerator.GetHexString(32, lowercase: true));
            Prefs.Save();
            return id;
        }
    }

    public static string LinkUrl => $"{LXConfig.SocialSite}/link/start?device={Uri.EscapeDataString(Device)}";

    public static string SiteHost => Uri.TryCreate(LXConfig.SocialSite, UriKind.Absolute, out var site) ? site.Host : "";
    internal static string NoConnection => "No connection to " + SiteHost;

    // ---- the link ----

    public static void Connect()
    {
        if (!Platform.Device.OpenPage(LinkUrl)) Log.Warn("[LX] Discord : no browser");
        waiting = true;
        inst?.AskSoon(2, LinkSeconds);
    }

    public static void Refresh() => inst?.AskSoon(0, RefreshSeconds);

    void AskSoon(double after, double fastFor)
    {
        nextPoll = Time.Unscaled + after;
        fastUntil = Math.Max(fastUntil, Time.Unscaled + fastFor);
    }

    protected override void Wake()
    {
        inst = this;
        Window.StateChanged += StateChanged;
    }

    protected override void Destroyed() => Window.StateChanged -= StateChanged;

    void StateChanged()
    {
        SaveNow();
        AskSoon(0, waiting ? BackSeconds : 0);
    }

    protected override void Frame()
    {
        prompt.Open = Asking;
        var now = Time.Unscaled;
        if (now >= nextPoll)
        {
            nextPoll = now + (now < fastUntil ? FastSeconds : PollSeconds);
            Run(Poll());
        }
        if (!Linked) return;
        if (now >= nextSave && Prefs.GetInt(Reconciled) == 1)
        {
            nextSave = now + SaveSeconds;
            Run(DoSave());
        }
        if (!LXNet.InBattle || now < nextPlaying) return;
        nextPlaying = now + PlayingSeconds;
        LXSite.Post("/api/playing", "");
    }

    IEnumerator Poll()
    {
        var answer = LXSite.Get("/api/me", LXSite.PlayerSeconds, ("device", Device), ("t", $"{DateTime.UtcNow.Ticks}"));
        yield return answer;
        if (answer.Read<Status>() is not { } status)
        {
            LastError = NoConnection;
            yield break;
        }
        var wasLinked = Linked;
        LastError = "";
        polled = true;
        Linked = status.Linked;
        DiscordName = status.Name;
        HasCloudSave = status.HasSave;
        Accounts = status.Password ? own : discord;
        givesRole = status.Role;
        if (Linked) waiting = false;
        TakeServers(status);
        if (!Linked) yield break;

        // else what he has spent since would be given back
        yield return Wait.Until(static () => remembered.IsCompleted);
        var owner = Prefs.GetString(ReconciledAs);
        if (owner != "" && owner != status.Name) LeaveTo(owner);
        HearLate(status.Kept);
        if (!HasCloudSave)
        {
            if (!wasLinked || Prefs.GetInt(Reconciled) == 0) Run(DoSave());
        }
        // another machine has been played on since
        else if (Prefs.GetInt(Reconciled) == 0 || Prefs.GetInt(ReconciledNumber) != status.SaveNumber) Run(DoLoad());
    }

    static void TakeServers(Status status)
    {
        var ports = status.Ports.Split(',').Select(static port => int.TryParse(port, out var number) ? number : 0)
            .Where(static port => port is > 1000 and < 65535).Distinct().ToArray();
        if (ports.Length is > 0 and <= MostServers) LXConfig.ServerPorts = ports;
        foreach (var entry in status.Names.Split(','))
            if (entry.Split('=', 2, StringSplitOptions.TrimEntries) is [var port, { Length: > 0 and <= LongestServerName } name]
                && int.TryParse(port, out var number))
                ServerNames[number] = name;
    }

    // ---- the profile there ----

    /// <summary>Account and machine know the same from now on.</summary>
    static void Agree(string record, int number)
    {
        Prefs.SetInt(Reconciled, 1);
        Prefs.SetString(ReconciledAs, DiscordName);
        Prefs.SetInt(ReconciledNumber, number);
        // first the profile: a machine that stops in between finds a record that isn't meant for it, and leaves it
        if (!Prefs.Borrowed) remembered = remembered.ContinueWith(_ => Remember(record, number), TaskScheduler.Default);
    }

    /// <summary>The profile here may lack something: of each number the larger one counts next time.</summary>
    internal static void Disagree()
    {
        Prefs.SetInt(Reconciled, 0);
        Guard.Call(static () => File.Delete(SentFile), "account");
    }

    /// <summary>Somebody else signs in on this machine.</summary>
    static void LeaveTo(string owner)
    {
        Log.Info($"[LX] compte : {owner} laisse la place à {DiscordName}");
        GiveBack();
        Disagree();
        Prefs.SetString(ReconciledAs, "");
    }

    public static void SaveNow()
    {
        if (inst && Linked && Prefs.GetInt(Reconciled) == 1) inst!.Run(DoSave());
    }

    static IEnumerator DoSave()
    {
        if (!Linked || Busy || Prefs.Borrowed) yield break;
        Busy = true;
        // whose it is now: somebody else may sign in meanwhile
        var account = DiscordName;
        // a full profile is thousands of values: no frame waits for them
        var outgoing = Task.Run(Outgoing);
        yield return Wait.Until(() => outgoing.IsCompleted);
        var (record, again) = outgoing.IsCompletedSuccessfully ? outgoing.Result : ("", false);
        var answer = record != ""
            ? LXSite.Post("/api/save", record, TransferSeconds, ("account", account), ("known", $"{Prefs.GetInt(ReconciledNumber)}"))
            : null;
        if (answer != null) yield return answer;
        Busy = false;
        // what was sent is no business of who has signed in meanwhile
        if (account != DiscordName) Disagree();
        if (answer is { Ok: true } && account == DiscordName)
        {
            var number = answer.Read<Taken>()?.SaveNumber ?? 0;
            // somebody else has answered: a hotel's network, and not the service that numbers his saves
            if (number == 0 && Prefs.GetInt(ReconciledNumber) > 0) yield break;
            HasCloudSave = true;
            // a service that says nothing has kept what it was sent
            Agree(record, number);
            // he has played on since
            if (again && inst) inst!.nextSave = 0;
        }
        // another machine was quicker, or it is another account by now
        else if (answer is { Ok: true } or { Status: (int)HttpStatusCode.Conflict }) Refresh();
    }

    IEnumerator DoLoad()
    {
        if (!Linked || Busy) yield break;
        Busy = true;
        var account = DiscordName;
        var answer = LXSite.Get("/api/load", TransferSeconds, ("device", Device));
        yield return answer;
        Busy = false;
        if (account != DiscordName) yield break;
        var before = Holdings();
        // a service that was set back to an earlier state has lost some of what both knew: then the larger numbers count
        if (answer.Read<Told>() is not { Ok: true } told
            || !ApplySave(answer.Text, agreed: told.SaveNumber >= Prefs.GetInt(ReconciledNumber) ? Agreed : ""))
        {
            LastError = "No cloud save found";
            yield break;
        }
        NoteBrought(before);
        Agree(answer.Text, told.SaveNumber);
        LastError = "Cloud save loaded ✓";
        LXLocalSave.SaveNow();
        Run(DoSave());
    }

    // ---- the record that both knew last: what differs from it has changed since ----

    static string AgreedFile => Path.Combine(Folders.Data, "lorvex-account.json");

    /// <summary>Without a number, perhaps only a hotel's network has answered, and nobody has kept it.</summary>
    static string Agreed => Prefs.GetInt(Reconciled) == 1 && Prefs.GetInt(ReconciledNumber) is > 0 and var number
        ? Read(AgreedFile, number) : "";

    /// <summary>Done when the newest of them is in its file: a disk may be busy for a second.</summary>
    static Task remembered = Task.CompletedTask;

    static void Remember(string record, int number)
    {
        Prefs.Flush();
        Write(AgreedFile, record, number);
    }

    /// <summary>The record of this number, which is the first line of its file. None if the machine stopped while it was written.</summary>
    static string Read(string file, int number)
    {
        try
        {
            if (!File.Exists(file) || File.ReadAllText(file).Split('\n', 2) is not [var first, var record] || first != $"{number}")
                return "";
            using var whole = JsonDocument.Parse(record);
            return record;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or JsonException)
        {
            return "";
        }
    }

    static void Write(string file, string record, int number)
    {
        try
        {
            OwnFile.Write(file, $"{number}\n{record}", lasting: false);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            // without it the larger numbers count
            Log.Warn($"[LX] compte : {error.Message}");
        }
    }

    // ---- an answer may be lost, or come when the game has ended, and the record was kept all the same ----

    static string SentFile => Path.Combine(Folders.Data, "lorvex-account-sent.json");

    /// <summary>Until somebody says whether it was kept, the same is sent again.</summary>
    static (string Record, bool Again) Outgoing()
    {
        var known = Prefs.GetInt(ReconciledNumber);
        if (known > 0 && Read(SentFile, known + 1) is not "" and var unanswered && unanswered != Agreed) return (unanswered, true);
        var record = BuildSave();
        Write(SentFile, record, known + 1);
        return (record, false);
    }

    /// <summary>What was kept is what both know: else it would count twice.</summary>
    static void HearLate(string kept)
    {
        var number = Prefs.GetInt(ReconciledNumber) + 1;
        var sent = Encoding.UTF8.GetBytes($"{number}\n{Read(SentFile, number)}");
        if (Prefs.Borrowed || Prefs.GetInt(Reconciled) == 0 || Convert.ToHexStringLower(SHA256.HashData(sent)) != kept) return;
        Guard.Call(static () => File.Move(SentFile, AgreedFile, overwrite: true), "account");
        Prefs.SetInt(ReconciledNumber, number);
    }
}
