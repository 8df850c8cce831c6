namespace Lorvex.Platform;

/// <summary>
/// Room for pictures on their way to the GPU. Each needs megabytes for a moment; thrown away every time, they would pile up until the
/// runtime stops to look through everything.
/// </summary>
static class Sheets
{
    /// <summary>Bytes: shorter ones are garbage like any other.</summary>
    const int Least = 1 << 16;

    /// <summary>Bytes that lie ready for the next pictures.</summary>
    const int Most = 32 << 20;

    static readonly Dictionary<int, Stack<byte[]>> spare = [];
    static int held;

    /// <summary>From any thread. It may hold what was there before.</summary>
    public static byte[] Take(int length)
    {
        if (length >= Least)
            lock (spare)
                if (spare.TryGetValue(length, out var sheets) && sheets.TryPop(out var sheet))
                {
                    held -= length;
                    return sheet;
                }
        return GC.AllocateUninitializedArray<byte>(length);
    }

    /// <summary>Nobody may look at it any more.</summary>
    public static void Give(byte[] sheet)
    {
        if (sheet.Length is < Least or > Most) return;
        lock (spare)
        {
            // those that lie there have lengths that nobody asks for now
            if (held + sheet.Length > Most) Clear();
            held += sheet.Length;
            if (!spare.TryGetValue(sheet.Length, out var sheets)) spare[sheet.Length] = sheets = [];
            sheets.Push(sheet);
        }
    }

    // Bytes of the longest that pictures need which come into view in a battle, and how many of each length.
    const int LongestLater = 1 << 20;
    const int Later = 4;

    /// <summary>Before a battle: leaves what it will need. What is new in a fight makes the runtime stop it for longer.</summary>
    public static void Thin()
    {
        lock (spare)
            foreach (var (length, sheets) in spare)
                for (var most = length > LongestLater ? 0 : Later; sheets.Count > most; held -= length) sheets.Pop();
    }

    public static void Clear()
    {
        lock (spare)
        {
            spare.Clear();
            held = 0;
        }
    }
}
