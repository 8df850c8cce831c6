namespace Lorvex.Platform;

/// <summary>
/// The first picture of a battle keeps a driver busy for seconds: it compiles whatever it has never drawn, and takes every mesh. Behind
/// a cover that is done in slices, a frame each: whatever look is new draws a single triangle, the others wait for the next frame.
/// </summary>
static class Rehearsal
{
    const double SliceSeconds = 0.03;

    static readonly HashSet<(Look, bool ForShadow, bool Bent)> met = [];
    static double spent;
    static bool left;

    public static bool Runs { get; private set; }

    public static void Begin() => Runs = true;

    public static void BeginFrame() => (spent, left) = (0, false);

    /// <summary>Over when a frame had time for all that was new in it.</summary>
    public static void EndFrame()
    {
        if (!Runs || left) return;
        Runs = false;
        met.Clear();
    }

    /// <summary>Has this frame had enough of what is new? Then somebody waits, and there will be another one.</summary>
    public static bool Late => spent > SliceSeconds && (left = true);

    public static bool IsNew(Look look, bool forShadow, bool bent) => !met.Contains((look, forShadow, bent)) && !Late
        && met.Add((look, forShadow, bent));

    /// <summary>Something new began at that time and is done now.</summary>
    public static void Spend(double since) => spent += Time.Real - since;
}
