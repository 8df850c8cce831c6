namespace Lorvex;

/// <summary>Lets speech through, and neither a room's noise nor what came out of one's own loudspeakers.</summary>
public sealed class VoiceGate
{
    /// <summary>Microphones are shy.</summary>
    public const float Gain = 1.6f;

    // Loudness (of 1) from which on it may be speech, and how much louder than the noise it is at least.
    const float Quietest = 0.018f;
    const float AboveNoise = 2.5f;

    const double HoldSeconds = 0.4;
    const double EchoSeconds = 0.35;

    // What is less than twice as loud as the noise is noise: it is learned soon, all else slowly.
    const float NoiseLike = 2;
    const float LearnNoise = 0.05f;
    const float LearnElse = 0.005f;
    const float LeastNoise = 0.001f;
    const float MostNoise = 0.05f;

    float noise = 0.006f;
    double openUntil;

    /// <param name="heardUntil">When the last voice of somebody else has ended, or will.</param>
    public bool Lets(ReadOnlySpan<float> samples, double now, double heardUntil)
    {
        var sum = 0.0;
        foreach (var sample in samples) sum += sample * sample;
        var loudness = (float)Math.Sqrt(sum / Math.Max(samples.Length, 1));
        noise += (loudness - noise) * (loudness < NoiseLike * noise ? LearnNoise : LearnElse);
        noise = Math.Clamp(noise, LeastNoise, MostNoise);
        if (now < heardUntil + EchoSeconds) return false;
        if (loudness > MathF.Max(AboveNoise * noise, Quietest)) openUntil = now + HoldSeconds;
        return now <= openUntil;
    }
}
