using System.Runtime.InteropServices;

namespace Lorvex.Platform;

/// <summary>
/// Everything that plays, heard or not. Each frame this works out how loud each sound is at the ear and gives the loudest
/// of them a <see cref="Voice"/>; the <see cref="Mixer"/> turns voices into samples.
/// </summary>
public static class Sound
{
    /// <summary>Samples a second of the mix.</summary>
    public const int Rate = 48_000;

    /// <summary>So many clips are heard at once; streams come on top.</summary>
    public const int MostHeard = 64;

    /// <summary>In metres a second.</summary>
    public const float SpeedOfSound = 340;

    // 60 dB below full
    const float Silence = 0.001f;

    // a sound that is heard keeps its voice against one that is barely louder
    const float Loyalty = 1.4f;

    // the device isn't touched before somebody makes a sound
    static bool used;

    static readonly List<Sounding> playing = [];
    static readonly Stack<Sounding> spare = [];
    static readonly List<Rank> ranks = [];

    readonly record struct Rank(float Score, Sounding Sounding) : IComparable<Rank>
    {
        public int CompareTo(Rank other) => other.Score.CompareTo(Score);
    }

    /// <summary>Left and right in turn.</summary>
    public delegate void MixReader(ReadOnlySpan<float> mix);

    /// <summary>The finished mix, block by block, for whoever records it. On the sound thread: be quick, lock what you share.</summary>
    public static event MixReader? Mixed;

    /// <summary>Sounds asked for, heard or not.</summary>
    public static int Asked => playing.Count;

    public static int Heard { get; private set; }

    internal static Sounding? Begin(SoundSource source, SoundClip? clip, double from, bool once = false)
    {
        if (Engine.Headless || !clip || !source.On) return null;
        var sounding = spare.Count > 0 ? spare.Pop() : new Sounding();
        sounding.Begin(source, clip, from, once);
        playing.Add(sounding);
        return sounding;
    }

    /// <summary>Once a frame, when everything has its final place.</summary>
    internal static void Update()
    {
        if (Engine.Headless) return;
        var ear = Ear.Now();
        ranks.Clear();
        for (var i = playing.Count - 1; i >= 0; i--)
        {
            var sounding = playing[i];
            if (!sounding.Advance(Time.UnscaledDelta))
            {
                sounding.End();
                spare.Push(sounding);
                playing[i] = playing[^1];
                playing.RemoveAt(playing.Count - 1);
                continue;
            }
            var score = sounding.Held ? 0 : sounding.Hear(ear);
            // a stream that isn't pulled would pile up
            if (sounding.Streams && !sounding.Held) sounding.Speak();
            else if (score > 0) ranks.Add(new Rank(score, sounding));
            else sounding.Release();
        }

        // the loudest have the voices
        if (ranks.Count > MostHeard) ranks.Sort();
        Heard = Math.Min(ranks.Count, MostHeard);
        var ranked = CollectionsMarshal.AsSpan(ranks);
        foreach (var (_, sounding) in ranked[Heard..]) sounding.Release();
        foreach (var (_, sounding) in ranked[..Heard]) sounding.Speak();

        used |= playing.Count > 0 || Mixed != null;
        if (used) SoundOutput.Run();
    }

    internal static void Publish(ReadOnlySpan<float> mix)
    {
        try
        {
            Mixed?.Invoke(mix);
        }
        catch (Exception error)
        {
            Log.Exception(error, "who listens to the mix");
        }
    }

    internal static void Close()
    {
        SoundOutput.Close();
        used = false;
        foreach (var sounding in playing) sounding.End();
        playing.Clear();
    }

    /// <summary>Where the listener is in this frame.</summary>
    internal readonly struct Ear
    {
        static Motion motion;

        public readonly Vector3 Place, Speed;
        readonly Quaternion toLocal;

        Ear(Node? node)
        {
            if (node == null) return;
            Place = node.Position;
            toLocal = Quaternion.Conjugate(node.Rotation);
            motion.See(Place, Time.UnscaledDelta);
            Speed = motion.Speed;
        }

        public static Ear Now() => new(World.First<Listener>()?.Node ?? Camera.Main?.Node);

        public Vector3 ToLocal(Vector3 direction) => Vector3.Transform(direction, toLocal);
    }

    /// <summary>How speed along the line between them bends the tone.</summary>
    internal static float Bend(Vector3 toEar, Vector3 sourceSpeed, Vector3 earSpeed, float strength)
    {
        var approach = Math.Clamp(Vector3.Dot(sourceSpeed, toEar) * strength, -SpeedOfSound, SpeedOfSound * 0.6f);
        var flight = Math.Clamp(Vector3.Dot(earSpeed, toEar) * strength, -SpeedOfSound, SpeedOfSound * 0.6f);
        return (SpeedOfSound - flight) / (SpeedOfSound - approach);
    }

    /// <summary>Does it matter at all? Then how much: its loudness just now, weighed by its priority.</summary>
    internal static float Score(float loudness, int priority, bool heard) =>
        loudness < Silence ? 0 : loudness * MathF.Pow(2, (128 - priority) / 16f) * (heard ? Loyalty : 1);
}
