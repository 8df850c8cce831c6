namespace Lorvex.Art;

/// <summary>Sounds that go on: their end meets their beginning.</summary>
static class Loops
{
    /// <summary>What runs over the end goes on at the beginning; what is filled in may be as long as it likes.</summary>
    public static Track Loop(double seconds, Action<Track> fill)
    {
        var loop = new Track(seconds);
        var long_ = new Track(seconds + 1.5);
        fill(long_);
        for (var i = 0; i < long_.Samples.Length; i++) loop.Samples[i % loop.Samples.Length] += long_.Samples[i];
        return loop;
    }

    /// <summary>Filters remember: they hear the loop once before it counts.</summary>
    public static Track Round(this Track loop, Func<Track, Track> filter)
    {
        var twice = filter(new Track(loop.Seconds * 2 + 0.5 / Track.Rate).Add(loop).Add(loop, loop.Seconds));
        twice.Samples.AsSpan(loop.Samples.Length, loop.Samples.Length).CopyTo(loop.Samples);
        return loop;
    }

    /// <summary>Noise between two corners.</summary>
    public static Track Hiss(double seconds, float low, float high, Random random) => Track.Noise(seconds, random)
        .Round(noise => noise.Band(low, high));

    /// <summary>As loud as asked for, in dB, and never more than a file can hold.</summary>
    public static Track Level(this Track loop, float loudness)
    {
        loop.Times(MathF.Pow(10, (loudness - loop.Loudness) / 20));
        return loop.Peak > 0.95f ? loop.Drive(1.4f).Times(0.95f / MathF.Tanh(1.4f)) : loop;
    }
}
