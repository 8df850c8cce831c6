namespace Lorvex.Platform;

/// <summary>Pictures that the next battle will ask for: taken one by one while there is time, and kept on the disk.</summary>
sealed partial class Impostor
{
    static readonly Queue<(Impostor Thing, Task<bool> Kept)> ahead = [];

    public static bool Foresees => ahead.Count > 0;

    public static void Foresee(Mesh mesh, Material?[] materials)
    {
        var thing = new Impostor(mesh, materials);
        lock (ahead) ahead.Enqueue((thing, Task.Run(thing.IsKept)));
    }

    /// <summary>False: there is none to take just now.</summary>
    public static bool TakeAhead()
    {
        lock (ahead)
        {
            if (!ahead.TryPeek(out var first) || !first.Kept.IsCompleted) return false;
            if (!first.Kept.Result && !first.Thing.TakeOne()) return true;
            ahead.Dequeue();
            first.Thing.Free();
            return true;
        }
    }
}
