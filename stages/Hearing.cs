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
        var (stir, half) = (0, 0);
        while (MathF.Abs(samples[stir]) < peak * 0.02f) stir++;
        for (half = stir; MathF.Abs(samples[half]) < peak * 0.5f;) half++;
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
        var (longest, now) = (0, 0);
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
        var (both, first, second) = (0.0, 1e-12, 1e-12);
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

    /// <summary>The height of a steady tone, by how often it crosses zero.</summary>
    public static float Tone(ReadOnlySpan<float> samples, int rate)
    {
        var (first, last, count) = (-1, 0, 0);
        for (var i = 1; i < samples.Length; i++)
        {
            if (samples[i - 1] >= 0 || samples[i] < 0) continue;
            if (first < 0) first = i;
            else count++;
            last = i;
        }
        return count > 0 ? (float)count * rate / (last - first) : 0;
    }

    /// <summary>One channel of a mix.</summary>
    public static float[] Channel(ReadOnlySpan<float> mix, int channel)
    {
        var samples = new float[mix.Length / 2];
        for (var i = 0; i < samples.Length; i++) samples[i] = mix[i * 2 + channel];
        return samples;
    }
}
