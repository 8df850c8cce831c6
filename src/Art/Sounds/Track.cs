using System.Runtime.InteropServices;

namespace Lorvex.Art;

/// <summary>A strip of sound in the making: one channel, 48,000 samples a second. Everything changes it in place.</summary>
sealed class Track(double seconds)
{
    public const int Rate = Sound.Rate;

    // filters that move are turned this often
    const int Turn = 32;

    public readonly float[] Samples = new float[(int)(seconds * Rate)];

    public double Seconds => (double)Samples.Length / Rate;

    /// <summary>White noise.</summary>
    public static Track Noise(double seconds, Random random)
    {
        var track = new Track(seconds);
        // three throws come close enough to a bell curve, which sounds smoother than one
        foreach (ref var sample in track.Samples.AsSpan())
            sample = (random.NextSingle() + random.NextSingle() + random.NextSingle()) * 2 - 3;
        return track;
    }

    public Track Add(Track other, double at = 0, float level = 1)
    {
        var start = (int)(at * Rate);
        var from = other.Samples.AsSpan(Math.Clamp(-start, 0, other.Samples.Length));
        start = Math.Max(start, 0);
        if (start >= Samples.Length) return this;
        var to = Samples.AsSpan(start);
        var length = Math.Min(from.Length, to.Length);
        var many = MemoryMarshal.Cast<float, Vector<float>>(to[..length]);
        var few = MemoryMarshal.Cast<float, Vector<float>>(from[..length]);
        for (var i = 0; i < many.Length; i++) many[i] += few[i] * level;
        for (var i = many.Length * Vector<float>.Count; i < length; i++) to[i] += from[i] * level;
        return this;
    }

    public Track Copy()
    {
        return new Track(Seconds + 0.5 / Rate).Add(this);
    }

    /// <summary>Multiplied by something that depends on the second.</summary>
    public Track Shape(Func<double, double> level)
    {
        for (var i = 0; i < Samples.Length; i++) Samples[i] *= (float)level((double)i / Rate);
        return this;
    }

    /// <summary>Comes up within the first time, then falls to a third within the second, and so on.</summary>
    public Track Burst(double rise, double fall) => Shape(t => (1 - Math.Exp(-t / rise)) * Math.Exp(-t / fall));

    public Track Times(float level)
    {
        foreach (ref var sample in Samples.AsSpan()) sample *= level;
        return this;
    }

    /// <summary>Longer and deeper by the same measure: the same thing, but larger.</summary>
    public Track Slower(double times)
    {
        var slower = new Track(Seconds * times);
        for (var i = 0; i < slower.Samples.Length; i++)
        {
            var at = i / times;
            var before = (int)at;
            if (before + 1 < Samples.Length) slower.Samples[i] = float.Lerp(Samples[before], Samples[before + 1], (float)(at - before));
        }
        return slower;
    }

    // ---- filters, corners in Hz ----

    public Track LowPass(float corner)
    {
        new Filter().LowPass(Samples, 1, corner / Rate);
        return this;
    }

    public Track HighPass(float corner)
    {
        new Filter().HighPass(Samples, 1, corner / Rate);
        return this;
    }

    public Track Band(float from, float to) => HighPass(from).LowPass(to);

    /// <summary>
    /// Falls off gently above a corner, 6 dB an octave, and leaves an attack as sharp as it was: air, distance, a microphone.
    /// </summary>
    public Track Soften(float corner)
    {
        var share = 1 - MathF.Exp(-MathF.Tau * corner / Rate);
        var smooth = 0f;
        foreach (ref var sample in Samples.AsSpan()) sample = smooth += (sample - smooth) * share;
        return this;
    }

    /// <summary>A corner that moves with time.</summary>
    public Track LowPass(Func<double, double> corner)
    {
        var filter = new Filter();
        for (var i = 0; i < Samples.Length; i += Turn)
            filter.LowPass(Samples.AsSpan(i, Math.Min(Turn, Samples.Length - i)), 1, (float)corner((double)i / Rate) / Rate);
        return this;
    }

    // ---- pieces that sounds are made of ----

    /// <summary>The pressure wave of a burst of gas: up at once, down through nothing into a longer, weaker pull.</summary>
    public Track Blast(double at, double positiveSeconds, float level)
    {
        var start = (int)(at * Rate);
        var length = Math.Min((int)(positiveSeconds * 8 * Rate) + 2, Samples.Length - start);
        for (var i = 0; i < length; i++)
        {
            var t = i / (positiveSeconds * Rate);
            Samples[start + i] += level * (float)((1 - t) * Math.Exp(-t));
        }
        return this;
    }

    /// <summary>The shock wave of something faster than sound: up, straight down, up.</summary>
    public Track Crack(double at, double length, float level)
    {
        var start = (int)(at * Rate);
        var count = Math.Max((int)(length * Rate), 4);
        for (var i = 0; i < count && start + i < Samples.Length; i++) Samples[start + i] += level * (1 - 2f * i / (count - 1));
        return this;
    }

    /// <summary>A tone that sinks and dies away: air and ground pushed by something heavy.</summary>
    public Track Thump(double at, float from, float to, double fall, float level)
    {
        var start = (int)(at * Rate);
        var phase = 0.0;
        for (var i = start; i < Samples.Length; i++)
        {
            var t = (double)(i - start) / Rate;
            if (t > fall * 8) break;
            phase += (to + (from - to) * Math.Exp(-t / (fall * 0.35))) / Rate;
            Samples[i] += level * (float)(Math.Sin(phase * Math.Tau) * Math.Exp(-t / fall) * (1 - Math.Exp(-t * 900)));
        }
        return this;
    }

    /// <summary>A tone that rings out.</summary>
    public Track Ring(double at, double frequency, double fall, float level)
    {
        if (frequency > Rate * 0.42) return this;
        var start = (int)(at * Rate);
        var length = Math.Min((int)(fall * 7 * Rate), Samples.Length - start);
        var turn = System.Numerics.Complex.FromPolarCoordinates(Math.Exp(-1 / (fall * Rate)), frequency / Rate * Math.Tau);
        var (re, im) = ((double)level, 0.0);
        for (var i = 0; i < length; i++)
        {
            Samples[start + i] += (float)im;
            (re, im) = (re * turn.Real - im * turn.Imaginary, re * turn.Imaginary + im * turn.Real);
        }
        return this;
    }

    // ---- finishing ----

    /// <summary>Pressed together as a microphone and the ear do with what is too loud for them: the weak parts come up.</summary>
    public Track Drive(float amount)
    {
        var most = Peak;
        if (most <= 0) return this;
        foreach (ref var sample in Samples.AsSpan()) sample = MathF.Tanh(sample / most * amount);
        return this;
    }

    public float Peak
    {
        get
        {
            var most = 0f;
            foreach (var sample in Samples) most = MathF.Max(most, MathF.Abs(sample));
            return most;
        }
    }

    /// <summary>How loud the loudest twentieth of a second is to the ear, in dB below a full square wave.</summary>
    public float Loudness
    {
        get
        {
            // the ear hears little of the bass and more of what lies where speech does
            var heard = Copy().HighPass(120);
            heard.Add(heard.Copy().HighPass(1800), 0, 0.6f);
            var window = Rate / 20;
            double sum = 0, most = 0;
            for (var i = 0; i < heard.Samples.Length; i++)
            {
                sum += heard.Samples[i] * (double)heard.Samples[i];
                if (i >= window) sum -= heard.Samples[i - window] * (double)heard.Samples[i - window];
                most = Math.Max(most, sum);
            }
            return (float)(10 * Math.Log10(most / window + 1e-12));
        }
    }

    /// <summary>Ends softly, is as loud as asked for, and never louder than a file can hold.</summary>
    public Track Finish(float loudness, double fadeOut = 0.1)
    {
        HighPass(22);
        var end = Math.Min(fadeOut, Seconds / 2);
        Shape(t => Math.Min((Seconds - t) / end, 1));
        // held peaks cost loudness: a few rounds settle it
        for (var round = 0; round < 4; round++)
        {
            Times(MathF.Pow(10, (loudness - Loudness) / 20));
            foreach (ref var sample in Samples.AsSpan()) sample = Hold(sample);
        }
        return this;
    }

    const float Knee = 0.6f;
    const float Most = 0.96f;

    static float Hold(float sample)
    {
        var over = MathF.Abs(sample) - Knee;
        return over <= 0 ? sample : MathF.CopySign(Knee + (Most - Knee) * MathF.Tanh(over / (Most - Knee)), sample);
    }

    /// <summary>Of so many samples one is kept: for what has no treble.</summary>
    public Track Thin(int times)
    {
        LowPass(0.42f * Rate / times).LowPass(0.42f * Rate / times);
        var thin = new Track((Samples.Length / times + 0.5) / Rate);
        for (var i = 0; i < thin.Samples.Length; i++) thin.Samples[i] = Samples[i * times];
        return thin;
    }

    public byte[] ToWav(int rate = Rate) => Wav.Squeeze(Samples, rate);
}
