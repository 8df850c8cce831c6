namespace Lorvex.Platform;

/// <summary>
/// The first picture of a battle keeps a driver busy for seconds: it compiles whatever it has never drawn, and takes every mesh. Behind
/// a cover that is done in slices, a frame each: whatever look is new draws a single triangle, the others wait for the next frame. Where it
/// is asked for, frames then draw more and more of the picture: a processor that plays GPU needs room for all of its corners.
/// </summary>
static class Rehearsal
{
    const double SliceSeconds = 0.02;

    /// <summary>Of the whole picture each frame draws so many times what the last one did.</summary>
    const double Growth = 1.25;

    /// <summary>What works on whole pictures takes as long each time: it waits for a frame that had less to do.</summary>
    const double BeforeFilm = 0.005;

    /// <summary>What a frame does before it draws.</summary>
    const double UsualSeconds = 0.015;

    /// <summary>Whatever happens, the player comes in.</summary>
    const int MostFrames = 200;

    static readonly HashSet<(ShaderProgram, int Pictures, bool Bent)> met = [];
    static double spent, enough;
    static int frames;
    static bool left, shaded, yielded, wholeWanted;

    public static bool Runs { get; private set; }

    /// <summary>Nothing is new any more; all of it is drawn, as far as a frame gets.</summary>
    public static bool Whole { get; private set; }

    public static void Begin(bool whole)
    {
        Runs = true;
        Whole = false;
        wholeWanted = whole;
        frames = 0;
        shaded = false;
        enough = SliceSeconds;
        // what building the scene took outside .NET: later, the first picture would have to ask for it again
        if (whole) NativeHeap.Trim();
    }

    /// <summary>
    /// Whoever was busy before, as when somebody appears, leaves less time for what is new; but not twice in a row, or slow machines would
    /// never be done.
    /// </summary>
    public static void BeginFrame()
    {
        yielded = !yielded && Time.Spent > UsualSeconds;
        spent = yielded ? Time.Spent - UsualSeconds : 0;
        left = false;
    }

    /// <summary>Over when a frame had time for everything.</summary>
    public static void EndFrame()
    {
        if (!Runs) return;
        if (++frames >= MostFrames || (!left && Whole == wholeWanted)) End();
        else if (!left) Whole = true;
        else if (Whole) enough *= Growth;
    }

    /// <summary>Also when nothing is drawn, because the window is minimised.</summary>
    public static void End()
    {
        Runs = false;
        Whole = false;
        met.Clear();
    }

    /// <summary>Has this frame had enough of what is new? Then somebody waits, and there will be another one.</summary>
    public static bool Late => spent > enough && (left = true);

    /// <summary>Shall the film wait as well? In the end it was there already.</summary>
    public static bool Busy => Whole || (spent > BeforeFilm && (left = true));

    /// <summary>The shade in corners has a frame for itself, once.</summary>
    public static bool Shades => !shaded && (shaded = left = true);

    /// <summary>Has this frame something to draw of such a look?</summary>
    public static bool Draws(Look look, bool forShadow, bool bent) => Whole ? !Late : IsNew(look, forShadow, bent);

    /// <summary>Drivers compile anew for each program, and for each kind of pictures that it reads.</summary>
    static bool IsNew(Look look, bool forShadow, bool bent)
    {
        foreach (var texture in look.TextureList)
        {
            if (!texture || !texture!.Waits) continue;
            var began = Time.Real;
            var there = !Late && texture.Approach();
            Spend(began);
            if (there) continue;
            left = true;
            return false;
        }
        var pictures = new HashCode();
        foreach (var texture in look.TextureList)
            pictures.Add(texture ? (texture.Linear, texture.IsPacked, texture.Repeats, texture.MipMaps, texture.Filter,
                BitOperations.IsPow2(texture.Width), BitOperations.IsPow2(texture.Height)) : default);
        if (look.ManyInOne) Fabrics.AddKinds(look, ref pictures);
        var key = (look.Program(forShadow), pictures.ToHashCode(), bent);
        return !met.Contains(key) && !Late && met.Add(key);
    }

    /// <summary>Something new began at that time and is done now.</summary>
    public static void Spend(double since) => spent += Time.Real - since;
}
