using System.Diagnostics;
using Silk.NET.OpenGL;

namespace Lorvex.Platform;

/// <summary>What drawing the last frame took: for the player's monitor, for stages and benches.</summary>
public static class Counters
{
    /// <summary>The GPU answers a few frames late; nobody waits for it.</summary>
    const int Late = 4;

    const ulong MostNanoseconds = 10_000_000_000;

    static readonly uint[] queries = new uint[Late];
    static readonly Stopwatch watch = new();
    static readonly Stopwatch own = new();
    static int frame;
    static int draws;
    static long triangles;

    /// <summary>Calls to the driver that draw something, and triangles in them, shadows included.</summary>
    public static int Draws { get; private set; }

    public static long Triangles { get; private set; }

    /// <summary>The whole drawing on this side, with the time that the driver keeps us.</summary>
    public static double CpuMilliseconds { get; private set; }

    /// <summary>Choosing, sorting and placing what is drawn: our own part of it.</summary>
    public static double OwnMilliseconds { get; private set; }

    /// <summary>The whole frame on this side, without waiting for the GPU, the display or the cap on frames.</summary>
    public static double FrameMilliseconds { get; private set; }

    /// <summary>0 until the first answer has come.</summary>
    public static double GpuMilliseconds { get; private set; }

    internal static void BeginFrame()
    {
        draws = 0;
        triangles = 0;
        watch.Restart();
        own.Reset();
        var gl = Window.GL;
        var query = queries[frame % Late];
        if (query == 0) queries[frame % Late] = query = gl.GenQuery();
        else
        {
            gl.GetQueryObject(query, QueryObjectParameterName.ResultAvailable, out int ready);
            if (ready != 0)
            {
                gl.GetQueryObject(query, QueryObjectParameterName.Result, out ulong nanoseconds);
                // some drivers answer with the time of day when there was nothing to draw
                if (nanoseconds < MostNanoseconds) GpuMilliseconds = nanoseconds / 1e6;
            }
        }
        gl.BeginQuery(QueryTarget.TimeElapsed, query);
    }

    internal static void EndFrame()
    {
        Window.GL.EndQuery(QueryTarget.TimeElapsed);
        frame++;
        Draws = draws;
        Triangles = triangles;
        CpuMilliseconds = watch.Elapsed.TotalMilliseconds;
        OwnMilliseconds = own.Elapsed.TotalMilliseconds;
    }

    // ---- what lives, also headless ----

    static int textures, meshes, materials;

    public static int Textures => textures;
    public static int Meshes => meshes;
    public static int Materials => materials;

    static long textureBytes, meshBytes;

    /// <summary>What the driver was given to keep: with a software driver it lies in the same memory as everything else.</summary>
    public static (long Textures, long Meshes) DriverBytes => (textureBytes, meshBytes);

    internal static void Hold(long textures = 0, long meshes = 0)
    {
        Interlocked.Add(ref textureBytes, textures);
        Interlocked.Add(ref meshBytes, meshes);
    }

    /// <summary>Compiled so far.</summary>
    public static int Shaders => ShaderProgram.Made;

    internal static void Live(Asset asset, int by)
    {
        if (asset is Texture) Interlocked.Add(ref textures, by);
        else if (asset is Mesh) Interlocked.Add(ref meshes, by);
        else if (asset is Material) Interlocked.Add(ref materials, by);
    }

    internal static void TextureGone() => Interlocked.Decrement(ref textures);

    // ---- the frame ----

    static long frameBegan;

    /// <summary>Around the end of each frame.</summary>
    internal static void Await(bool begins)
    {
        if (!begins) frameBegan = Stopwatch.GetTimestamp();
        else if (frameBegan != 0) FrameMilliseconds = Stopwatch.GetElapsedTime(frameBegan).TotalMilliseconds;
    }

    /// <summary>What a frame consists of, but for its drawing.</summary>
    public enum Phase { Steps, Physics, Frames, Lates }

    static readonly double[] spent = new double[4];

    internal static void Timed(Phase phase, Action work)
    {
        var began = Stopwatch.GetTimestamp();
        work();
        spent[(int)phase] += Stopwatch.GetElapsedTime(began).TotalMilliseconds;
    }

    /// <summary>Milliseconds since this was last asked.</summary>
    public static double Take(Phase phase)
    {
        var sum = spent[(int)phase];
        spent[(int)phase] = 0;
        return sum;
    }

    internal static void Own(bool begins)
    {
        if (begins) own.Start();
        else own.Stop();
    }

    /// <summary>A call that drew so many triangles.</summary>
    internal static void Count(long many)
    {
        draws++;
        triangles += many;
    }
}
