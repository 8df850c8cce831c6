using System.Runtime.InteropServices;

namespace Lorvex.Platform;

/// <summary>Takes away what lies above or below a corner, 12 dB an octave, for one or two channels in turn. Corners are
/// fractions of the sample rate and may move from call to call.</summary>
public struct Filter
{
    float corner;
    float b0, b1, b2, a1, a2;
    Vector2 first, second;

    public void LowPass(Span<float> samples, int channels, float newCorner)
    {
        if (Turn(newCorner, out var cos))
        {
            b1 = b0 * (1 - cos);
            b2 = b0 * (1 - cos) / 2;
            b0 = b0 * (1 - cos) / 2;
        }
        Run(samples, channels);
    }

    public void HighPass(Span<float> samples, int channels, float newCorner)
    {
        if (Turn(newCorner, out var cos))
        {
            b1 = -b0 * (1 + cos);
            b2 = b0 * (1 + cos) / 2;
            b0 = b0 * (1 + cos) / 2;
        }
        Run(samples, channels);
    }

    /// <summary>The part that both share; true when the corner has moved.</summary>
    bool Turn(float newCorner, out float cos)
    {
        newCorner = Math.Clamp(newCorner, 0.0005f, 0.49f);
        cos = 0;
        // "not a number" doesn't move it either
        if (!(MathF.Abs(newCorner - corner) >= corner * 0.002f)) return false;
        corner = newCorner;
        (var sin, cos) = MathF.SinCos(corner * MathF.Tau);
        var alpha = sin / MathF.Sqrt(2);
        b0 = 1 / (1 + alpha);
        a1 = -2 * cos * b0;
        a2 = (1 - alpha) * b0;
        return true;
    }

    void Run(Span<float> samples, int channels)
    {
        if (channels == 1)
        {
            var one = first.X;
            var two = second.X;
            foreach (ref var sample in samples)
            {
                var output = b0 * sample + one;
                one = b1 * sample - a1 * output + two;
                two = b2 * sample - a2 * output;
                sample = output;
            }
            (first.X, second.X) = (one, two);
        }
        else
            foreach (ref var pair in MemoryMarshal.Cast<float, Vector2>(samples))
            {
                var output = b0 * pair + first;
                first = b1 * pair - a1 * output + second;
                second = b2 * pair - a2 * output;
                pair = output;
            }

        // what fades for ever costs a lot of time on some machines
        first = Settle(first);
        second = Settle(second);

        static Vector2 Settle(Vector2 value) =>
            Vector2.ConditionalSelect(Vector2.LessThan(Vector2.Abs(value), new Vector2(1e-15f)), Vector2.Zero, value);
    }
}
