namespace Lorvex;

/// <summary>
/// Bytes that wait in line to be sent. One thread adds, another takes from the front; both hold a lock for it, but what is
/// in <see cref="Front"/> may be sent without, because it stays where it is until it was taken.
/// </summary>
sealed class ByteLine
{
    byte[] bytes = new byte[4096];
    int first;

    public int Count { get; private set; }

    /// <summary>The oldest, as many as lie in one piece.</summary>
    public ArraySegment<byte> Front => new(bytes, first, Math.Min(Count, bytes.Length - first));

    public void Add(ReadOnlySpan<byte> more)
    {
        if (Count + more.Length > bytes.Length) Grow(Count + more.Length);
        var end = (first + Count) % bytes.Length;
        var straight = Math.Min(more.Length, bytes.Length - end);
        more[..straight].CopyTo(bytes.AsSpan(end));
        more[straight..].CopyTo(bytes);
        Count += more.Length;
    }

    public void Take(int count)
    {
        first = (first + count) % bytes.Length;
        Count -= count;
    }

    void Grow(int needed)
    {
        var larger = new byte[Math.Max(needed, bytes.Length * 2)];
        var front = Front;
        front.AsSpan().CopyTo(larger);
        bytes.AsSpan(0, Count - front.Count).CopyTo(larger.AsSpan(front.Count));
        bytes = larger;
        first = 0;
    }
}
