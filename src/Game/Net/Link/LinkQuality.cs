namespace Lorvex;

/// <summary>How good a client's link is: the time to the host and back, and the share of snapshots that never came.</summary>
sealed class LinkQuality
{
    // ---- the time there and back ----

    /// <summary>An answer that takes longer, in milliseconds, is none.</summary>
    const uint LongestPing = 10_000;

    /// <summary>Real seconds without an answer after which nothing is known any more.</summary>
    const double PingForgotten = 8;

    // The estimate rises faster than it falls.
    const float PingRise = 0.3f;
    const float PingFall = 0.15f;

    const int LatestPings = 8;

    readonly Queue<int> latest = [];
    float ping = -1;
    double answeredAt;

    /// <summary>Milliseconds, -1 when not known.</summary>
    public float Ping => ping >= 0 && Time.Real - answeredAt <= PingForgotten ? ping : -1;

    /// <summary>The shortest of the latest answers: what a slow frame adds to one isn't the link's. -1 when not known.</summary>
    public int ShortestPing => latest.Count > 0 ? latest.Min() : -1;

    /// <param name="counts">Some are only sent to keep a way open.</param>
    public void TakePing(int milliseconds, bool counts)
    {
        if (!counts || (uint)milliseconds > LongestPing) return;
        latest.Enqueue(milliseconds);
        if (latest.Count > LatestPings) latest.Dequeue();
        ping = Ping < 0 ? milliseconds : ping + (milliseconds - ping) * (milliseconds > ping ? PingRise : PingFall);
        answeredAt = Time.Real;
    }

    // ---- snapshots, which the host counts ----

    // Of so many seconds the loss is told, and not before so many snapshots were due.
    const int Seconds = 10;
    const int FewestDue = 20;

    // So far ahead, or so far back, a snapshot's number tells of a new count.
    const uint NumbersAhead = 40;
    const uint NumbersBack = 1000;

    /// <summary>By number modulo their count: which snapshots have come.</summary>
    readonly uint[] seen = new uint[256];

    /// <summary>In each of the last seconds.</summary>
    readonly uint[] due = new uint[Seconds], came = new uint[Seconds];

    bool counting;
    int second;

    /// <summary>The newest number of the seconds that are over, and of this one.</summary>
    uint closed, newest;

    uint cameNow;

    /// <summary>Percent of the snapshots of the last ten seconds, -1 when not known.</summary>
    public float Loss { get; private set; } = -1;

    /// <summary>A snapshot came; its parts have the same number.</summary>
    public void TakeSnapshot(uint number)
    {
        if (!counting || unchecked((int)(number - newest)) > NumbersAhead || unchecked((int)(closed - number)) > NumbersBack)
        {
            Array.Clear(seen);
            counting = true;
            closed = number - 1;
            newest = number;
            cameNow = 0;
        }
        else if (unchecked((int)(number - closed)) <= 0 || seen[number % 256] == number) return;
        seen[number % 256] = number;
        cameNow++;
        if (unchecked((int)(number - newest)) > 0) newest = number;
    }

    public void CloseSecond()
    {
        if (!counting || newest == closed) return;
        due[second] = newest - closed;
        came[second] = Math.Min(cameNow, due[second]);
        closed = newest;
        cameNow = 0;
        second = (second + 1) % Seconds;
        var all = due.Sum(static count => count);
        var got = came.Sum(static count => count);
        Loss = all < FewestDue ? -1 : (all - got) * 100f / all;
    }
}
