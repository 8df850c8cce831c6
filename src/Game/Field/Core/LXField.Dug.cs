using System.IO.Compression;
using System.Runtime.InteropServices;

namespace Lorvex;

/// <summary>The ground as it was dug, for who comes late: not each stroke that made it so, but what became of it.</summary>
public sealed partial class LXField
{
    static float InSteps(float before, float height) => before + Steps(before, height) * DigStep;

    static short Steps(float before, float height) => (short)MathF.Round((height - before) / DigStep);

    (int Version, byte[] Packed) dug = (-1, []);

    /// <summary>Empty while nobody has dug.</summary>
    internal byte[] Dug()
    {
        if (H is not { } ground || H0 == null || dug.Version == ground.Version) return dug.Packed;
        var steps = new short[H0.Length];
        for (var i = 0; i < steps.Length; i++) steps[i] = Steps(H0[i], ground.Heights[i]);
        using var packed = new MemoryStream();
        using (var pack = new BrotliStream(packed, CompressionLevel.Fastest)) pack.Write(MemoryMarshal.AsBytes(steps.AsSpan()));
        dug = (ground.Version, packed.ToArray());
        return dug.Packed;
    }

    /// <summary>Makes this ground, in which nobody has dug yet, like that of the host.</summary>
    internal void TakeDug(byte[] packed)
    {
        if (H is not { } ground) return;
        H0 ??= [.. ground.Heights];
        var steps = new short[H0.Length];
        using (var unpack = new BrotliStream(new MemoryStream(packed), CompressionMode.Decompress))
            unpack.ReadExactly(MemoryMarshal.AsBytes(steps.AsSpan()));

        var i0 = nu;
        var i1 = 0;
        var j0 = nv;
        var j1 = 0;
        for (var i = 0; i <= nu; i++)
            for (var j = 0; j <= nv; j++)
            {
                var at = ground.Index(i, j);
                if (steps[at] == 0) continue;
                ground[i, j] = H0[at] + steps[at] * DigStep;
                i0 = Math.Min(i0, i);
                i1 = Math.Max(i1, i);
                j0 = Math.Min(j0, j);
                j1 = Math.Max(j1, j);
                if (steps[at] > 0) continue;
                Planting.ClearForDigging(World(uMin + Cell * i, vMin + Cell * j, 0), Cell);
            }
        if (i0 > i1) return;
        ground.Changed(i0, j0, i1, j1);
        Refresh(i0, j0, i1, j1);
    }
}
