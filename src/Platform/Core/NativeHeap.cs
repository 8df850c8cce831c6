using System.Runtime.InteropServices;

namespace Lorvex.Platform;

/// <summary>
/// Memory of the libraries that aren't .NET: drivers, pictures, sound. Linux keeps what they let go, by the hundred megabytes where a
/// software driver holds the textures.
/// </summary>
static partial class NativeHeap
{
    /// <summary>
    /// What is larger gets pages of its own, and gives them back at once. By itself that bound grows with all that was freed.
    /// </summary>
    const int OwnPagesFrom = 1 << 20;

    // A software driver takes and frees room for all corners of a picture, up to a hundred megabytes. If more than this lies unused at the
    // heap's end, the system gets some back, but never what the next picture needs: to get the same pages anew takes longer than to draw
    // it.
    const int MostAtEnd = 192 << 20;
    const int KeptAtEnd = 128 << 20;

    const int MmapThreshold = -3;
    const int TopPad = -2;
    const int TrimThreshold = -1;

    [LibraryImport("libc")]
    private static partial int mallopt(int what, int value);

    [LibraryImport("libc")]
    private static partial int malloc_trim(nuint keep);

    public static void Tune() => Ask(static () =>
    {
        mallopt(MmapThreshold, OwnPagesFrom);
        mallopt(TrimThreshold, MostAtEnd);
        mallopt(TopPad, KeptAtEnd);
    });

    /// <summary>Gives back what nobody uses.</summary>
    public static void Trim() => Ask(static () => malloc_trim(0));

    static void Ask(Action ask)
    {
        if (!OperatingSystem.IsLinux()) return;
        try
        {
            ask();
        }
        catch (Exception error) when (error is EntryPointNotFoundException or DllNotFoundException)
        {
            // another C library, with habits of its own
        }
    }
}
