namespace Lorvex.Stages;

/// <summary>What an ear would say about samples, in numbers.</summary>
static class Hearing
{
    /// <summary>Decibels below full.</summary>
    public static float Level(ReadOnlySpan<float> samples)
    {
        var sum = 0.0;
        foreach (var sample in samples) sum += sample * (double)sample;
        return (float)(10 * Math.Log10(sum / Math.Max(samples.Length, 1) + 1e-12));
    }

    public static float Peak(ReadOnlySpan<float> samples)
    {
        var most = 0f;
        foreach (var sample in samples) most = MathF.Max(most, MathF.Abs(sample));
        return most;
    }

    /// <summary>Seconds from the first stir to half of the peak.</summary>
    public static float Attack(ReadOnlySpan<float> samples, int rate)
    {
        var peak = Peak(samples);
        var stir = 0;
        while (MathF.Abs(samples[stir]) < peak * 0.02f) stir++;
        var half = stir;
        while (MathF.Abs(samples[half]) < peak * 0.5f) half++;
        return (float)(half - stir) / rate;
    }

    /// <summary>Cut off: several samples one after the other at the very same height, near the top.</summary>
    public static bool Clips(ReadOnlySpan<float> samples)
    {
        var same = 0;
        for (var i = 1; i < samples.Length; i++)
        {
            same = MathF.Abs(samples[i]) > 0.95f && samples[i] == samples[i - 1] ? same + 1 : 0;
            if (same >= 4) return true;
        }
        return false;
    }

    /// <summary>The longest silence in the middle of it, in seconds.</summary>
    public static float Gap(ReadOnlySpan<float> samples, int rate)
    {
        var longest = 0;
        var now = 0;
        foreach (var sample in samples)
        {
            now = MathF.Abs(sample) < 1e-6f ? now + 1 : 0;
            longest = Math.Max(longest, now);
        }
        return (float)longest / rate;
    }

    /// <summary>1 = the same shape, 0 = nothing in common.</summary>
    public static float Likeness(ReadOnlySpan<float> one, ReadOnlySpan<float> other)
    {
        var both = 0.0;
        var first = 1e-12;
        var second = 1e-12;
        for (var i = 0; i < Math.Min(one.Length, other.Length); i++)
        {
            both += one[i] * (double)other[i];
            first += one[i] * (double)one[i];
            second += other[i] * (double)other[i];
        }
        return (float)(Math.Abs(both) / Math.Sqrt(first * second));
    }

    /// <summary>How much of it lies above a corner, in decibels against the whole.</summary>
    public static float Treble(ReadOnlySpan<float> samples, float corner, int rate)
    {
        var above = samples.ToArray();
        // one pass lets too much through from below
        for (var pass = 0; pass < 3; pass++) new Filter().HighPass(above, 1, corner / rate);
        return Level(above) - Level(samples);
    }

    /// <summary>Middles of the octaves that tell one sound from another, in Hz.</summary>
    public static readonly float[] Octaves = [125, 250, 500, 1000, 2000, 4000, 8000, 16_000];

    /// <summary>Its level in each of the <see cref="Octaves"/>, in decibels.</summary>
    public static float[] Spectrum(ReadOnlySpan<float> samples, int rate)
    {
        var levels = new float[Octaves.Length];
        for (var octave = 0; octave < levels.Length; octave++)
        {
            var band = samples.ToArray();
            var (low, high) = (Octaves[octave] / MathF.Sqrt(2) / rate, Octaves[octave] * MathF.Sqrt(2) / rate);
            for (var pass = 0; pass < 3; pass++)
            {
                new Filter().HighPass(band, 1, low);
                new Filter().LowPass(band, 1, high);
            }
            levels[octave] = Level(band);
        }
        return levels;
    }

    /// <summary>The height of a steady tone, by how often it crosses zero.</summary>
    public static float Tone(ReadOnlySpan<float> samples, int rate)
    {
        var first = -1;
        var last = 0;
        var count = 0;
        for (var i = 1; i < samples.Length; i++)
        {
            if (samples[i - 1] >= 0 || samples[i] < 0) continue;
            if (first < 0) first = i;
            else count++;
            last = i;
        }
        return count > 0 ? (float)count * rate / (last - first) : 0;
    }

    /// <summary>Seconds of one of the <see cref="Moments"/>.</summary>
    public const float Moment = 0.05f;

    /// <summary>
    /// How much of a mix an ear hears in each twentieth of a second, as broadcasters weigh it (ITU-R BS.1770): little bass, more treble.
    /// </summary>
    public static double[] Moments(ReadOnlySpan<float> mix)
    {
        const int each = (int)(Sound.Rate * Moment);
        var moments = new double[mix.Length / 2 / each];
        for (var channel = 0; channel < 2; channel++)
        {
            var head = new Weighing(1.53512486, -2.69169619, 1.19839281, -1.69065929, 0.73248077);
            var bass = new Weighing(1, -2, 1, -1.99004745, 0.99007225);
            for (var i = 0; i < moments.Length * each; i++)
            {
                var heard = bass.Next(head.Next(mix[i * 2 + channel]));
                moments[i / each] += heard * heard / each;
            }
        }
        return moments;
    }

    struct Weighing(double b0, double b1, double b2, double a1, double a2)
    {
        double one, two;

        public double Next(double sample)
        {
            var output = b0 * sample + one;
            one = b1 * sample - a1 * output + two;
            two = b2 * sample - a2 * output;
            return output;
        }
    }

    /// <summary>LUFS of one or more moments.</summary>
    public static float Loudness(ReadOnlySpan<double> moments)
    {
        var sum = 0.0;
        foreach (var moment in moments) sum += moment;
        return (float)(10 * Math.Log10(sum / Math.Max(moments.Length, 1) + 1e-12) - 0.691);
    }

    /// <summary>The loudness of a whole recording, in LUFS: its silences don't count.</summary>
    public static float Programme(ReadOnlySpan<double> moments)
    {
        const int block = 8;
        const float silence = -70;
        const float belowMean = 10;
        var blocks = new List<double>();
        for (var i = 0; i + block <= moments.Length; i += block / 4)
            if (Loudness(moments.Slice(i, block)) > silence)
                blocks.Add(moments.Slice(i, block).ToArray().Average());
        if (blocks.Count == 0) return silence;
        var least = blocks.Average() / Math.Pow(10, belowMean / 10);
        return Loudness([blocks.Where(energy => energy > least).Average()]);
    }

    /// <summary>The loudest stretch of so many moments, in LUFS.</summary>
    public static float Loudest(ReadOnlySpan<double> moments, int stretch)
    {
        var most = -120f;
        for (var i = 0; i + stretch <= moments.Length; i++) most = MathF.Max(most, Loudness(moments.Slice(i, stretch)));
        return most;
    }

    /// <summary>One channel of a mix.</summary>
    public static float[] Channel(ReadOnlySpan<float> mix, int channel)
    {
        var samples = new float[mix.Length / 2];
        for (var i = 0; i < samples.Length; i++) samples[i] = mix[i * 2 + channel];
        return samples;
    }
}
