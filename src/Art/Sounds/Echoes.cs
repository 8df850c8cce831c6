namespace Lorvex.Art;

/// <summary>
/// The land answers: every trunk throws a little of the sound back, later and duller the farther it stands, a wood's edge
/// or a row of houses throws back more at once. The tail of a shot is nothing else.
/// </summary>
sealed class Echoes
{
    const double SpeedOfSound = 340;

    readonly List<(double Seconds, float Level)> all = [];

    /// <summary>Trees all around, and a few edges that answer as a whole, up to this many metres away.</summary>
    public Echoes(Random random, double farthest = 330, int edges = 3)
    {
        var nearest = random.Between(9, 16);
        const int trees = 1100;
        for (var i = 0; i < trees; i++)
        {
            // evenly over the land: more of them far away, but a few near ones too
            var distance = i % 5 == 0
                ? nearest * Math.Pow(farthest / nearest, random.NextDouble())
                : Math.Sqrt(random.NextDouble() * (farthest * farthest - nearest * nearest) + nearest * nearest);
            // nobody fires right in front of a wood: the answer swells
            Throw(random, distance, 1 - Math.Exp((nearest - distance) / 20));
        }
        for (var i = 0; i < edges; i++)
        {
            var distance = farthest * 0.6 * (i + 0.6 + 0.8 * random.NextDouble()) / edges + 25;
            var strength = 0.5 + 0.5 * random.NextDouble();
            for (var trunk = 0; trunk < 45; trunk++) Throw(random, distance + random.NextDouble() * random.NextDouble() * 14, strength);
        }
    }

    void Throw(Random random, double distance, double strength)
    {
        // there and back; what comes back from a trunk spreads out again
        var level = strength * 7 / Math.Pow(distance + 18, 1.35) * (0.4 + random.NextDouble());
        all.Add((2 * distance / SpeedOfSound, (float)(random.Next(2) == 0 ? level : -level)));
    }

    /// <summary>
    /// What comes back of a sound, without the sound itself. Waves longer than a trunk is thick pass by: only large sounds
    /// (a low <paramref name="bass"/>) have a booming tail.
    /// </summary>
    public Track Of(Track sound, double seconds, float bass = 190)
    {
        var answer = new Track(seconds);
        foreach (var (at, level) in all) answer.Add(sound, at, level);
        // the air swallows the treble of what has come a long way
        return answer.HighPass(bass).LowPass(t => 900 + 7500 * Math.Exp(-t / 0.4));
    }
}
