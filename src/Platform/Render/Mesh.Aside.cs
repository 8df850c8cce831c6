using System.Runtime.InteropServices;
using Microsoft.Win32.SafeHandles;

namespace Lorvex.Platform;

/// <summary>
/// Shapes for whoever looks from afar are made once and needed once, when somebody stands there: forty megabytes of them wait in a file
/// that goes with the program.
/// </summary>
public sealed partial class Mesh
{
    static readonly Lazy<SafeFileHandle> aside = new(static () =>
    {
        var name = Path.Combine(Folders.Temporary, Path.GetRandomFileName());
        var file = File.OpenHandle(name, FileMode.CreateNew, FileAccess.ReadWrite, FileShare.None, FileOptions.DeleteOnClose);
        // elsewhere a name can go before its file: then nothing is left even of a program that crashes
        if (!OperatingSystem.IsWindows()) File.Delete(name);
        return file;
    });

    static long asideEnd;

    /// <summary>Nobody may edit it any more.</summary>
    void PutAside()
    {
        try
        {
            Source = AsideOf(Corners);
            LetGo();
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            // a full disk: then it takes memory
            Log.WarnOnce($"nothing can be put aside: {error.Message}");
        }
    }

    static Func<Lists, Corners> AsideOf(Corners corners)
    {
        var positions = Put(corners.Positions);
        var normals = Put(corners.Normals);
        var tangents = Put(corners.Tangents);
        var colors = Put(corners.Colors);
        var uv = Put(corners.Uv);
        var uv2 = Put(corners.Uv2);
        var uv3 = Put(corners.Uv3);
        var parts = Array.ConvertAll(corners.Parts, Put);
        var count = corners.Positions.Length;
        var numbers = Array.ConvertAll(corners.Parts, static part => part.Length);
        return lists => new Corners
        {
            Used = lists.Used(count, numbers), Parts = Array.ConvertAll(parts, part => part(lists)),
            Positions = positions(lists), Normals = normals(lists), Tangents = tangents(lists), Colors = colors(lists),
            Uv = uv(lists), Uv2 = uv2(lists), Uv3 = uv3(lists),
        };
    }

    static Func<Lists, T[]> Put<T>(T[] list) where T : unmanaged
    {
        if (list.Length == 0) return static _ => [];
        var bytes = MemoryMarshal.AsBytes(list.AsSpan());
        var at = Interlocked.Add(ref asideEnd, bytes.Length) - bytes.Length;
        var count = list.Length;
        RandomAccess.Write(aside.Value, bytes, at);
        return lists =>
        {
            var back = lists.Take<T>(count);
            RandomAccess.Read(aside.Value, MemoryMarshal.AsBytes(back.AsSpan(0, count)), at);
            return back;
        };
    }
}
