using System.Text.Json;

namespace Lorvex.Site;

/// <summary>Where a group's leader plays; <see cref="T"/> is new whenever he has moved.</summary>
public sealed record Go(int Port, int Team, int Squad, bool Battle, double T)
{
    public static readonly Go Nowhere = new(0, 0, 0, false, 0);
}

/// <summary>
/// A group: who is in it, where its leader is, and who is with him in his bunker. Its players don't notice when the service begins anew.
/// </summary>
/// <param name="kept">What it was when the service ended.</param>
sealed class Party(Store store, TimeProvider clock, long leader, string kept = "")
{
    /// <summary>A leader repeats where he is every four minutes, and once he may not be heard.</summary>
    static readonly TimeSpan believed = TimeSpan.FromMinutes(10);

    /// <param name="Machine">The leader's machine that has said so.</param>
    /// <param name="Guests">Who is in his bunker, or was there when the way broke off.</param>
    /// <param name="CalledBack">Since when they shall come back.</param>
    sealed record Whereabouts(Go Go, string Machine, HashSet<long> Guests, Dictionary<long, double> CalledBack);

    public readonly long Leader = leader;
    public readonly List<long> Members = [leader], Invited = [];

    /// <summary>What each machine of the leader has said last.</summary>
    readonly Dictionary<string, Go> said = [];

    /// <summary>Open ones into his bunker.</summary>
    readonly Dictionary<long, IDisposable> ways = [];

    Whereabouts now = kept == "" ? new(Go.Nowhere, "", [], []) : JsonSerializer.Deserialize<Whereabouts>(kept)!;
    long heardAt = clock.GetTimestamp();

    double Moment => clock.GetUtcNow().ToUnixTimeMilliseconds() / 1000.0;

    public string Machine => now.Machine;

    void Keep() => store.Went(Leader, JsonSerializer.Serialize(now));

    // ---- where the leader is ----

    public Go GoOf(long member) => clock.GetElapsedTime(heardAt) > believed ? Go.Nowhere
        : now.Go with { T = Math.Max(now.Go.T, now.CalledBack.GetValueOrDefault(member)) };

    /// <param name="heard">Another one speaks for him now: the group hears of this when that one is silent.</param>
    public void Says(string machine, Go go, bool heard)
    {
        said[machine] = go;
        if (heard) Speaks(machine);
    }

    /// <summary>Said again, it is no new move: who left on purpose isn't called back.</summary>
    public void Speaks(string machine)
    {
        if (!said.TryGetValue(machine, out var go)) return;
        heardAt = clock.GetTimestamp();
        var moved = go != now.Go with { T = 0 };
        if (!moved && machine == now.Machine) return;
        now = now with { Machine = machine, Go = moved ? go with { T = Moment } : now.Go };
        Keep();
    }

    // ---- who is with him ----

    /// <summary>Who leaves the group may stay in the bunker, until his leader has sent him away.</summary>
    public void Loses(long member, bool sentAway)
    {
        Members.Remove(member);
        if (ways.Remove(member, out var way) && sentAway) way.Dispose();
        now.CalledBack.Remove(member);
        if (now.Guests.Remove(member)) Keep();
    }

    public void Enters(long guest, IDisposable way)
    {
        ways[guest] = way;
        if (now.Guests.Add(guest)) Keep();
    }

    /// <param name="byHimself">Else his way broke off.</param>
    public void Leaves(long guest, IDisposable way, bool byHimself)
    {
        // he may have come by another one since
        if (ways.GetValueOrDefault(guest) != way) return;
        ways.Remove(guest);
        if (byHimself && now.Guests.Remove(guest)) Keep();
    }

    /// <summary>
    /// The leader's bunker has a door again. After a crash he is where he was, yet for those whom it threw out it is a new move.
    /// </summary>
    public void DoorOpens(int port)
    {
        foreach (var guest in now.Guests.Except(ways.Keys).ToList())
        {
            now.Guests.Remove(guest);
            if (now.Go.Port == port) now.CalledBack[guest] = Moment;
        }
        Keep();
    }
}
