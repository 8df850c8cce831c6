namespace Lorvex.Art;

/// <summary>
/// How a thing rings when it is struck: its lowest tone, how the others lie above it, how long they last, how bright the
/// blow is. <paramref name="Fade"/> is how much faster high tones die.
/// </summary>
sealed record Matter(float Lowest, float Step, int Tones, double Fall, float Fade, float Bright, float Click)
{
    public static readonly Matter
        Steel = new(900, 1.37f, 11, 0.014, 0.5f, 0.92f, 0.5f),
        Sheet = new(210, 1.23f, 18, 0.1, 0.6f, 0.9f, 0.35f),
        Plank = new(105, 1.55f, 9, 0.045, 0.5f, 0.9f, 0.4f),
        Stone = new(1500, 1.31f, 8, 0.004, 0.4f, 1, 0.7f),
        Glass = new(2300, 1.29f, 9, 0.045, 0.6f, 0.95f, 0.3f),
        Plastic = new(420, 1.45f, 8, 0.008, 0.6f, 0.8f, 0.5f),
        Brass = new(3100, 1.41f, 5, 0.06, 0.7f, 0.85f, 0.15f);
}

static class Striking
{
    /// <summary>Strikes it. A larger matter sounds deeper and longer; a hard blow is brighter, not only louder.</summary>
    public static Track Strike(this Track track, double at, Matter matter, float level, Random random, float size = 1, float hardness = 1)
    {
        var tone = matter.Lowest / size * (0.95 + random.NextDouble() * 0.1);
        var share = 1f;
        for (var i = 0; i < matter.Tones; i++)
        {
            var fall = matter.Fall * size * Math.Pow(tone * size / matter.Lowest, -matter.Fade);
            track.Ring(at, tone, fall, level * share * (0.4f + random.NextSingle() * 0.6f) * 0.5f);
            tone *= matter.Step * (0.9 + random.NextDouble() * 0.2);
            share *= matter.Bright * (0.85f + 0.15f * hardness);
        }
        var click = Track.Noise(0.012, random).Burst(0.00005, 0.0012 * size).HighPass((float)Math.Min(matter.Lowest / size * 0.7, 6000))
            .LowPass(5000 + 9000 * hardness);
        return track.Add(click, at, level * matter.Click);
    }
}
