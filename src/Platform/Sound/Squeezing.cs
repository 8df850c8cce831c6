using System.Buffers.Binary;

namespace Lorvex.Platform;

/// <summary>
/// Four bits for each sample, as .wav files have known them for long: each is a step from the one before, and the steps grow and shrink
/// with the sound. What it costs lies far below the noise that shots, engines and boots are made of.
/// </summary>
static class Squeezing
{
    /// <summary>By this number files say that they are made so.</summary>
    public const int Kind = 0x11;

    // Each block begins anew: with a whole sample, the number of the step, and nothing.
    public const int BlockBytes = 1024;
    public const int HeadBytes = 4;

    public static int BlockSamples(int blockBytes) => (blockBytes - HeadBytes) * 2 + 1;

    const int Steps = 89;

    /// <summary>Each a tenth larger than the one before, as the format lists them.</summary>
    static readonly int[] sizes =
    [
        7, 8, 9, 10, 11, 12, 13, 14, 16, 17, 19, 21, 23, 25, 28, 31, 34, 37, 41, 45, 50, 55, 60, 66, 73, 80, 88, 97, 107, 118,
        130, 143, 157, 173, 190, 209, 230, 253, 279, 307, 337, 371, 408, 449, 494, 544, 598, 658, 724, 796, 876, 963, 1060, 1166,
        1282, 1411, 1552, 1707, 1878, 2066, 2272, 2499, 2749, 3024, 3327, 3660, 4026, 4428, 4871, 5358, 5894, 6484, 7132, 7845,
        8630, 9493, 10442, 11487, 12635, 13899, 15289, 16818, 18500, 20350, 22385, 24623, 27086, 29794, 32767,
    ];

    /// <summary>Small steps make the next ones smaller, large ones much larger.</summary>
    static readonly int[] turns = [-1, -1, -1, -1, 2, 4, 6, 8];

    /// <summary>For each step and each four bits: how far the sound goes, and which step follows.</summary>
    static readonly (short Next, int Way)[] ways = [.. Enumerable.Range(0, Steps * 16).Select(static i =>
    {
        var step = i / 16;
        var bits = i % 16;
        var size = sizes[step];
        var way = (size >> 3) + ((bits & 4) != 0 ? size : 0) + ((bits & 2) != 0 ? size >> 1 : 0) + ((bits & 1) != 0 ? size >> 2 : 0);
        return ((short)(Math.Clamp(step + turns[bits & 7], 0, Steps - 1) * 16), (bits & 8) != 0 ? -way : way);
    })];

    /// <summary>The whole sound.</summary>
    public static short[] Open(ReadOnlySpan<byte> body, int blockBytes, int count)
    {
        var samples = new short[count];
        var perBlock = BlockSamples(blockBytes);
        for (var block = 0; (long)block * perBlock < count; block++) OpenBlock(body, blockBytes, block, samples.AsSpan(block * perBlock));
        return samples;
    }

    /// <summary>As much of one block as there is room for; silence where the file breaks off.</summary>
    public static void OpenBlock(ReadOnlySpan<byte> body, int blockBytes, int number, Span<short> into)
    {
        into = into[..Math.Min(into.Length, BlockSamples(blockBytes))];
        var from = (int)Math.Min((long)number * blockBytes, body.Length);
        var block = body.Slice(from, Math.Min(blockBytes, body.Length - from));
        if (block.Length <= HeadBytes)
        {
            into.Clear();
            return;
        }
        var sound = (int)BinaryPrimitives.ReadInt16LittleEndian(block);
        var step = Math.Min((int)block[2], Steps - 1) * 16;
        into[0] = (short)sound;
        var at = 1;
        foreach (var two in block[HeadBytes..])
        {
            if (at >= into.Length) return;
            into[at++] = Go(two & 15);
            if (at < into.Length) into[at++] = Go(two >> 4);
        }
        into[at..].Clear();

        short Go(int bits)
        {
            var (next, way) = ways[step + bits];
            step = next;
            return (short)(sound = Math.Clamp(sound + way, short.MinValue, short.MaxValue));
        }
    }

    /// <param name="noise">What is added by it, as a share of the sound's power.</param>
    public static byte[] Close(ReadOnlySpan<short> samples, out double noise)
    {
        var power = 1.0;
        var off = 0.0;
        foreach (var sample in samples) power += (double)sample * sample;
        var perBlock = BlockSamples(BlockBytes);
        var body = new byte[(samples.Length + perBlock - 1) / perBlock * BlockBytes];
        for (var block = 0; block * perBlock < samples.Length; block++)
        {
            var part = samples.Slice(block * perBlock, Math.Min(perBlock, samples.Length - block * perBlock));
            var into = body.AsSpan(block * BlockBytes, BlockBytes);
            BinaryPrimitives.WriteInt16LittleEndian(into, part[0]);
            // which step suits its beginning: a shot is loud at once
            var best = 0;
            var least = double.MaxValue;
            for (var step = 0; step < Steps; step++)
                if (Write(part[..Math.Min(part.Length, 40)], step, default) is var error && error < least)
                {
                    best = step;
                    least = error;
                }
            into[2] = (byte)best;
            off += Write(part, best, into[HeadBytes..]);
        }
        noise = off / power;
        return body;
    }

    /// <returns>How far it is off, squared and summed up.</returns>
    static double Write(ReadOnlySpan<short> part, int step, Span<byte> into)
    {
        var sound = (int)part[0];
        var error = 0.0;
        step *= 16;
        for (var i = 1; i < part.Length; i++)
        {
            var best = 0;
            var off = int.MaxValue;
            var reached = 0;
            for (var bits = part[i] < sound ? 8 : 0; bits < 16; bits++)
            {
                var there = Math.Clamp(sound + ways[step + bits].Way, short.MinValue, short.MaxValue);
                if (Math.Abs(part[i] - there) is var away && away < off)
                {
                    best = bits;
                    off = away;
                    reached = there;
                }
                else break;
            }
            sound = reached;
            step = ways[step + best].Next;
            error += (double)off * off;
            if (into.Length > 0) into[(i - 1) / 2] |= (byte)(i % 2 == 1 ? best : best << 4);
        }
        return error;
    }
}
