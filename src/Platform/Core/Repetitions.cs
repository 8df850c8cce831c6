namespace Lorvex.Platform;

/// <summary>What is said again and again is said once in ten seconds, with how often it came. From any thread.</summary>
public sealed class Repetitions
{
    const double Seconds = 10;
    const int MostKnown = 200;

    readonly Dictionary<string, (double SaidAt, int Since)> known = [];

    /// <summary>How often it came since it was last said, this time included; 0: not now.</summary>
    public int Count(string text)
    {
        lock (known)
        {
            if (known.TryGetValue(text, out var before) && Time.Real - before.SaidAt < Seconds)
            {
                known[text] = before with { Since = before.Since + 1 };
                return 0;
            }
            if (known.Count >= MostKnown) known.Remove(known.MinBy(static row => row.Value.SaidAt).Key);
            known[text] = (Time.Real, 0);
            return before.Since + 1;
        }
    }
}
