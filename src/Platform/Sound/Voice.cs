using System.Runtime.InteropServices;

namespace Lorvex.Platform;

/// <summary>How a voice is heard: where it comes from, how loud, how high, how muffled.</summary>
struct VoiceSettings
{
    /// <summary>Seen from the ear: x right, y up, z ahead.</summary>
    public Vector3 Direction;

    public float Loudness, Pitch, LowPass, HighPass;

    /// <summary>In degrees; 360 = from all around.</summary>
    public float Spread;

    public bool Loop;
}

/// <summary>
/// One of the few sounds that are really heard. The game's thread hands it a clip and moves it; the mixer pulls its
/// samples, looped, filtered and faded, on the sound thread.
/// </summary>
sealed class Voice(int number)
{
    const float FadeSeconds = 0.006f;

    enum State { Free, Begun, Sounding }

    volatile State state;
    volatile bool released;
    volatile Sounding? owner;
    SoundClip clip = null!;
    double startAt;

    // the sound thread's own
    int next;
    float fade;
    Filter low, high;
    (short[] Samples, int Number) opened = ([], -1);

    /// <summary>Written once a frame, read by the sound thread: half a change of them does no harm.</summary>
    public VoiceSettings Settings;

    public int Number => number;
    public int Channels { get; private set; }
    public int Rate => clip.Rate;
    public bool IsFree => state == State.Free;
    public bool Waits => state == State.Begun;

    public bool BelongsTo(Sounding sounding) => owner == sounding && state != State.Free;

    public void Begin(Sounding sounding, SoundClip what, double from, bool flat, in VoiceSettings settings)
    {
        owner = sounding;
        clip = what;
        startAt = from;
        released = false;
        Channels = flat ? what.Channels : 1;
        Settings = settings;
        state = State.Begun;
    }

    /// <summary>Fades out and is free again.</summary>
    public void Release()
    {
        released = true;
        owner = null;
    }

    // ---- on the sound thread ----

    /// <summary>False when it was taken back before it was heard.</summary>
    public bool Start()
    {
        if (released)
        {
            Stopped();
            return false;
        }
        next = clip.Frames > 0 ? (int)(startAt * clip.Rate) % clip.Frames : 0;
        // a beginning is as sharp as it was recorded; who comes in later comes in softly
        fade = next > 0 ? 0 : 1;
        low = high = default;
        opened.Number = -1;
        state = State.Sounding;
        return true;
    }

    public void Stopped()
    {
        // a stream may hold on to a whole battlefield
        owner = null;
        clip = null!;
        state = State.Free;
    }

    /// <summary>Gives the next samples; fewer than asked for when it ends.</summary>
    public int Pull(Span<float> into)
    {
        if (released && fade <= 0) return 0;
        var got = clip.Reader != null ? PullStream(into) : PullClip(into);
        into = into[..got];

        // the corner is meant for what is heard, after the pitch
        var rate = clip.Rate * MathF.Max(Settings.Pitch, 0.1f);
        if (Settings.LowPass < 21_000) low.LowPass(into, Channels, Settings.LowPass / rate);
        if (Settings.HighPass > 10) high.HighPass(into, Channels, Settings.HighPass / rate);

        if (released || fade < 1)
        {
            var change = (released ? -1 : 1) / (FadeSeconds * clip.Rate * Channels);
            foreach (ref var sample in into)
            {
                sample *= fade;
                fade = Math.Clamp(fade + change, 0, 1);
            }
        }
        return got;
    }

    int PullStream(Span<float> into)
    {
        into.Clear();
        try
        {
            clip.Reader!(into);
        }
        catch (Exception error)
        {
            Log.Exception(error, "sound stream");
        }
        // one bad number would silence the whole mix
        foreach (ref var sample in into)
            if (!float.IsFinite(sample))
                sample = 0;
        return into.Length;
    }

    int PullClip(Span<float> into)
    {
        var got = 0;
        while (got < into.Length)
        {
            if (next >= clip.Frames)
            {
                if (!Settings.Loop) break;
                next = 0;
            }
            var samples = clip.From(next, ref opened);
            var frames = Math.Min((into.Length - got) / Channels, samples.Length / clip.Channels);
            var part = into.Slice(got, frames * Channels);
            if (clip.Channels == Channels)
            {
                for (var i = 0; i < part.Length; i++) part[i] = samples[i] * (1 / 32768f);
            }
            else
            {
                // two channels in one place
                var from = MemoryMarshal.Cast<short, (short Left, short Right)>(samples);
                for (var i = 0; i < part.Length; i++) part[i] = (from[i].Left + from[i].Right) * (0.5f / 32768);
            }
            next += frames;
            got += part.Length;
        }
        return got;
    }
}
