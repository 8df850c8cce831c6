namespace Lorvex.Platform;

/// <summary>One clip being played by a source, whether it is heard or not.</summary>
sealed class Sounding
{
    // a sound beside the ear is heard by both
    const float HeadRadius = 0.35f;

    // degrees: no sound in nature reaches one ear alone
    const float Narrowest = 150;

    // Hz that are left of what comes from ahead, and from behind
    const float Open = 22_000;
    const float Behind = 6000;

    // not worth a voice any more
    const float LastMoment = 0.03f;

    SoundClip clip = null!;
    Voice? voice;
    bool once;
    bool fresh;
    VoiceSettings settings;

    public SoundSource? Source { get; private set; }

    public bool Streams => clip.Reader != null;

    /// <summary>Stands still with the listener.</summary>
    public bool Held => Listener.Paused && !Source!.IgnoresPause;

    bool Loops => Source!.Loop && !once;

    /// <summary>Seconds into the clip.</summary>
    public double At { get; private set; }

    public void Begin(SoundSource source, SoundClip clip, double from, bool once)
    {
        Source = source;
        this.clip = clip;
        this.once = once;
        At = Math.Clamp(from, 0, Streams ? 0 : clip.Length);
        fresh = true;
    }

    /// <summary>False when it is over.</summary>
    public bool Advance(float passed)
    {
        if (Source is not { On: true } || !clip) return false;
        if (Held) return true;
        // what began in this frame begins now
        if (!fresh) At += passed * settings.Pitch;
        fresh = false;
        if (Streams || At < clip.Length) return true;
        if (Loops && clip.Frames > 0)
        {
            At %= clip.Length;
            return true;
        }
        // the voice plays the last samples by itself
        voice = null;
        return false;
    }

    public void End()
    {
        Release();
        Source?.Ended(this);
        Source = null;
        clip = null!;
    }

    /// <summary>Works out how it sounds at the ear, and how much that matters.</summary>
    public float Hear(in Sound.Ear ear)
    {
        var source = Source!;
        var place = source.Node.Position;
        var offset = place - ear.Place;
        var distance = offset.Length();
        var spatial = Math.Clamp(source.Spatial, 0, 1);
        settings.Loudness = Math.Clamp(source.Volume * (source.Group?.Volume ?? 1)
            * float.Lerp(1, source.LoudnessAt(distance), spatial), 0, Mixer.Loudest);
        settings.Pitch = Math.Clamp(source.Pitch, 0.2f, 2);
        settings.Loop = Loops;
        settings.HighPass = source.HighPass;
        settings.Direction = distance > 1e-3f ? ear.ToLocal(offset / distance) : Vector3.UnitZ;
        // the ears are open to the front
        var behind = MathF.Max(-settings.Direction.Z, 0) * spatial;
        settings.LowPass = MathF.Min(source.LowPass, float.Lerp(Open, Behind, behind));
        // how much of the way from a point to "all around"
        var width = MathF.Max(source.Spread / 360, MathF.Asin(HeadRadius / MathF.Max(distance, HeadRadius)) / (MathF.PI / 2));
        settings.Spread = float.Lerp(Narrowest, 360, float.Lerp(1, width, spatial));
        if (source.Doppler > 0 && distance > 0.1f)
        {
            source.Motion.See(place, Time.UnscaledDelta);
            settings.Pitch *= Sound.Bend(-offset / distance, source.Motion.Speed, ear.Speed, source.Doppler * spatial);
        }

        var ending = !Streams && !Loops && clip.Length - At < LastMoment && voice == null;
        return ending ? 0 : Sound.Score(settings.Loudness * clip.LoudnessAt(At), source.Priority, voice != null);
    }

    /// <summary>Goes on with its voice, or takes one.</summary>
    public void Speak()
    {
        if (voice == null || !voice.BelongsTo(this))
        {
            voice = Mixer.Free();
            voice?.Begin(this, clip, At, Source!.Spatial <= 0, settings);
        }
        else voice.Settings = settings;
    }

    public void Release()
    {
        if (voice != null && voice.BelongsTo(this)) voice.Release();
        voice = null;
    }
}
