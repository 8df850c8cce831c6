namespace Lorvex.Site;

/// <summary>Another player as his friends see him.</summary>
public sealed record Card(string Pid, string Name, string State, string Tag, string Party, bool Online);

/// <summary>Where a group's leader plays; <see cref="T"/> is new whenever he has moved.</summary>
public sealed record Go(int Port, int Team, int Squad, bool Battle, double T);

public sealed record Invite(string Leader, string Name, string Tag);

public sealed record PartyView(string Leader, string LeaderName, bool MeLeader, IEnumerable<Card> Members, Go Go);

public sealed record Me(string Pid, string Name, IEnumerable<Card> Friends, IEnumerable<Card> Requests, PartyView? Party,
    IEnumerable<Invite> Invites);

/// <summary>Who is there, who is whose friend, and groups, which last as long as somebody is in them.</summary>
public sealed class Friends
{
    // Without a word for so long he is offline; and so long he is still of his group, for a lost line.
    const double OnlineSeconds = 25;
    const double PartySeconds = 120;

    /// <summary>A leader repeats where he is every four minutes.</summary>
    const double GoSeconds = 300;

    const int MostMembers = 8;
    const int MostInvites = 20;
    const int MostFriends = 200;
    const int LongestName = 24;

    // One house may ask so many for their friendship in so many seconds.
    const int MostAsked = 30;
    const double AskedSeconds = 3600;

    sealed class Presence
    {
        public string Name = "", State = "";
        public double SeenAt;
        public Party? Party;
    }

    sealed class Party(long leader)
    {
        public readonly long Leader = leader;
        public readonly List<long> Members = [leader], Invited = [];
        public Go Go = nowhere;
        public double GoAt;

        /// <summary>Whose way into the bunker broke off, and since when those who were so are called back.</summary>
        public readonly HashSet<long> Lost = [];

        public readonly Dictionary<long, double> CalledBack = [];
    }

    static readonly Go nowhere = new(0, 0, 0, false, 0);
    static readonly string[] states = ["menu", "lobby", "battle", "offline"];

    readonly Dictionary<long, Presence> present = [];
    readonly Dictionary<string, (double Since, int Count)> asked = [];
    readonly Lock one = new();
    readonly Store store;

    /// <summary>Groups of before are still there: their players don't notice that the service began anew.</summary>
    public Friends(Store store)
    {
        this.store = store;
        var parties = new Dictionary<long, Party>();
        foreach (var (pid, leader) in store.Members())
        {
            if (!parties.TryGetValue(leader, out var party)) parties[leader] = party = new(leader);
            if (pid != leader) party.Members.Add(pid);
            present[pid] = new() { SeenAt = Now, Party = party };
        }
        // without its leader a group is none
        foreach (var party in parties.Values)
            if (!present.ContainsKey(party.Leader))
                foreach (var member in party.Members)
                    if (present.Remove(member))
                        store.Alone(member);
    }

    static double Now => Environment.TickCount64 / 1000.0;

    /// <summary>Each question also says that he is there. None for who has no proper number.</summary>
    public Player? Seen(string device, string? name, string? state)
    {
        if (!Store.IsDevice(device)) return null;
        var player = store.Meet(device);
        lock (one)
        {
            if (!present.TryGetValue(player.Pid, out var here)) present[player.Pid] = here = new();
            var shown = string.Concat((name ?? "").Where(static sign => !char.IsControl(sign))).Trim();
            if (shown.Length > LongestName) shown = shown[..LongestName];
            // his friends read it also when he is away
            if (shown != "" && shown != here.Name) store.Call(player.Pid, shown);
            here.Name = shown;
            here.State = states.Contains(state) ? state! : "menu";
            here.SeenAt = Now;
            Forget();
        }
        return player;
    }

    /// <summary>Who has been away for too long leaves his group.</summary>
    void Forget()
    {
        foreach (var (pid, here) in present.ToList())
        {
            if (Now - here.SeenAt < PartySeconds) continue;
            Leave(pid);
            present.Remove(pid);
        }
    }

    // ---- what he is told ----

    public Me Of(Player player)
    {
        lock (one)
        {
            var pid = player.Pid;
            var here = present[player.Pid];
            var invites = present.Values.Select(static other => other.Party).Distinct()
                .Where(party => party != null && party.Invited.Contains(pid));
            return new(pid.ToString(), here.Name, [.. store.Friends(pid).Select(CardOf)], [.. store.Asking(pid).Select(CardOf)],
                here.Party is { } own ? View(own, pid) : null,
                [.. invites.Select(party => new Invite(party!.Leader.ToString(), NameOf(party.Leader), ""))]);
        }
    }

    PartyView View(Party party, long pid)
    {
        if (Now - party.GoAt > GoSeconds) party.Go = nowhere;
        var go = party.Go with { T = Math.Max(party.Go.T, party.CalledBack.GetValueOrDefault(pid)) };
        return new(party.Leader.ToString(), NameOf(party.Leader), party.Leader == pid, [.. party.Members.Select(CardOf)], go);
    }

    string NameOf(long pid) => present.GetValueOrDefault(pid) is { Name.Length: > 0 } here ? here.Name : store.NameOf(pid) ?? $"#{pid}";

    Card CardOf(long pid)
    {
        var here = present.GetValueOrDefault(pid);
        var online = here != null && Now - here.SeenAt < OnlineSeconds;
        return new(pid.ToString(), NameOf(pid), online ? here!.State : "offline", "", here?.Party?.Leader.ToString() ?? "", online);
    }

    // ---- what he does; the answer is what he must be told ----

    /// <param name="house">The address he calls from.</param>
    public string Do(Player player, string act, string arg, Go go, string house = "")
    {
        var pid = player.Pid;
        long.TryParse(arg, out var other);
        lock (one)
            return act switch
            {
                "friend_add" => Ask(pid, other, house),
                "friend_accept" when store.Asking(pid).Contains(other) => Said(() => store.Befriend(pid, other)),
                "friend_decline" => Said(() => store.Decline(pid, other)),
                "friend_remove" => Said(() => store.Part(pid, other)),
                "party_invite" => Invite(pid, other),
                "party_accept" => Accept(pid, other),
                "party_decline" => Said(() => PartyOf(other)?.Invited.Remove(pid)),
                "party_leave" => Said(() => Leave(pid)),
                "party_kick" when Led(pid) is { } party && other != pid && party.Members.Contains(other) => Said(() => Leave(other)),
                "party_go" when Led(pid) is { } party && go.Port is > 0 and <= ushort.MaxValue => Said(() => Move(party, go)),
                "party_stop" when Led(pid) is { } party => Said(() => party.Go = nowhere),
                _ => "This isn't possible any more",
            };
    }

    static string Said(Action act)
    {
        act();
        return "";
    }

    string Ask(long pid, long other, string house)
    {
        if (other == pid) return "That is your own number";
        if (!store.Exists(other)) return "Nobody has this number";
        if (store.Friends(pid).Contains(other)) return "You are friends already";
        if (store.Friends(pid).Count >= MostFriends) return "No more friends";
        // both want it
        if (store.Asking(pid).Contains(other)) store.Befriend(pid, other);
        else if (!MayAsk(house)) return "No more friends";
        else
        {
            store.Ask(pid, other);
            store.KeepAsking(other, MostFriends);
        }
        return "Friend request sent";
    }

    /// <summary>Players can be made up by the hundred, houses can't.</summary>
    bool MayAsk(string house)
    {
        foreach (var old in asked.Where(static one => Now - one.Value.Since > AskedSeconds).ToList()) asked.Remove(old.Key);
        var (since, count) = asked.GetValueOrDefault(house, (Now, 0));
        if (count >= MostAsked) return false;
        asked[house] = (since, count + 1);
        return true;
    }

    Party? PartyOf(long pid) => present.GetValueOrDefault(pid)?.Party;

    /// <summary>The group that he leads.</summary>
    Party? Led(long pid) => PartyOf(pid) is { } party && party.Leader == pid ? party : null;

    string Invite(long pid, long other)
    {
        if (!store.Friends(pid).Contains(other)) return "Only friends can be invited";
        var party = PartyOf(pid) ?? Found(pid);
        if (party.Leader != pid) return "Only the leader invites";
        if (party.Members.Count >= MostMembers) return "The group is full";
        if (party.Members.Contains(other) || party.Invited.Contains(other)) return "";
        party.Invited.Add(other);
        if (party.Invited.Count > MostInvites) party.Invited.RemoveAt(0);
        return "Invitation sent";
    }

    Party Found(long leader)
    {
        store.Belongs(leader, leader);
        return present[leader].Party = new(leader);
    }

    string Accept(long pid, long leader)
    {
        // he has pressed twice
        if (Led(leader)?.Members.Contains(pid) == true) return "";
        if (Led(leader) is not { } party || !party.Invited.Remove(pid)) return "This group is gone";
        if (party.Members.Count >= MostMembers) return "The group is full";
        Leave(pid);
        party.Members.Add(pid);
        present[pid].Party = party;
        store.Belongs(pid, leader);
        return "";
    }

    /// <summary>Without its leader a group is none.</summary>
    void Leave(long pid)
    {
        if (PartyOf(pid) is not { } party) return;
        foreach (var member in party.Leader == pid ? party.Members.ToArray() : [pid])
        {
            party.Members.Remove(member);
            store.Alone(member);
            if (present.TryGetValue(member, out var here)) here.Party = null;
        }
    }

    /// <summary>Said again, it is no new move: who left on purpose isn't called back.</summary>
    static void Move(Party party, Go go)
    {
        party.GoAt = Now;
        if (go != party.Go with { T = 0 }) party.Go = go with { T = Moment };
    }

    static double Moment => DateTimeOffset.UtcNow.ToUnixTimeMilliseconds() / 1000.0;

    /// <summary>He was in his leader's bunker, and hasn't left it by himself.</summary>
    public void Lose(long leader, string device)
    {
        lock (one)
            if (store.Player(device) is { } guest)
                Led(leader)?.Lost.Add(guest.Pid);
    }

    /// <summary>
    /// A leader's bunker has a door again. After a crash he is where he was, yet for those whom it threw out it is a new move.
    /// </summary>
    public void DoorOpens(long leader, int port)
    {
        lock (one)
        {
            if (Led(leader) is not { } party) return;
            if (party.Go.Port == port)
                foreach (var guest in party.Lost)
                    party.CalledBack[guest] = Moment;
            party.Lost.Clear();
        }
    }

    /// <summary>May this machine enter the bunker of that leader?</summary>
    public bool Together(string device, string leader)
    {
        if (store.Player(device) is not { } player || !long.TryParse(leader, out var pid)) return false;
        lock (one) return Led(pid)?.Members.Contains(player.Pid) == true;
    }
}
