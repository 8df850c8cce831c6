using System.Runtime.InteropServices;

namespace Lorvex.Stages;

/// <summary>All that is heard from its beginning on.</summary>
sealed class Recording : Component
{
    readonly List<float> mix = [];

    /// <summary>Seconds.</summary>
    public double Length
    {
        get
        {
            lock (mix) return mix.Count / 2.0 / Sound.Rate;
        }
    }

    /// <summary>Left and right in turn, for as long as there is something.</summary>
    public float[] Mix(double from, double seconds)
    {
        lock (mix)
        {
            var first = Math.Min((int)(from * Sound.Rate) * 2, mix.Count);
            return [.. mix.Slice(first, Math.Min((int)(seconds * Sound.Rate) * 2, mix.Count - first))];
        }
    }

    /// <summary>The loudest samples of each of so many equal pieces, left and right.</summary>
    public (float Left, float Right)[] Peaks(int pieces)
    {
        lock (mix)
        {
            var samples = CollectionsMarshal.AsSpan(mix);
            var peaks = new (float Left, float Right)[pieces];
            var each = samples.Length / 2 / pieces * 2;
            for (var piece = 0; piece < pieces; piece++)
                for (var i = piece * each; i < (piece + 1) * each; i += 16)
                    peaks[piece] = (MathF.Max(peaks[piece].Left, MathF.Abs(samples[i])),
                        MathF.Max(peaks[piece].Right, MathF.Abs(samples[i + 1])));
            return peaks;
        }
    }

    public void Save(string path) => File.WriteAllBytes(path, Wav.Pack(Mix(0, Length), Sound.Rate, 2));

    protected override void Start() => Sound.Mixed += Record;

    protected override void Destroyed() => Sound.Mixed -= Record;

    void Record(ReadOnlySpan<float> block)
    {
        lock (mix) mix.AddRange(block);
    }
}
