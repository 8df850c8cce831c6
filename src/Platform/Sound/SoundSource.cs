namespace Lorvex.Platform;

public enum Falloff
{
    /// <summary>As in open air: half as loud at twice the distance, gone at <see cref="SoundSource.Far"/>.</summary>
    Logarithmic,

    /// <summary>Evenly from <see cref="SoundSource.Near"/> to nothing at <see cref="SoundSource.Far"/>.</summary>
    Linear,
}

/// <summary>Sounds with one volume in common: a slider of the settings.</summary>
public sealed class SoundGroup
{
    public float Volume = 1;
}

/// <summary>
/// Plays a clip where its node is. Everything may be changed while it plays; it falls silent when it is switched off or
/// destroyed. Hundreds may play: the loudest are heard, the others go on unheard and come in where they would be.
/// </summary>
public sealed class SoundSource : Component
{
    public SoundClip? Clip;

    public float Volume = 1;

    /// <summary>Whose volume counts too, also while it plays.</summary>
    public SoundGroup? Group;

    /// <summary>Speed and height of tone together, 0.2 to 2.</summary>
    public float Pitch = 1;

    public bool Loop;

    /// <summary>1 = comes from its place, 0 = from everywhere and equally loud at any distance.</summary>
    public float Spatial = 1;

    /// <summary>How wide it seems, in degrees.</summary>
    public float Spread;

    /// <summary>How much speed bends its tone; 1 = as in nature.</summary>
    public float Doppler;

    /// <summary>Full loudness up to here, in metres.</summary>
    public float Near = 1;

    /// <summary>Not heard from here on.</summary>
    public float Far = 500;

    public Falloff Falloff;

    /// <summary>An own curve instead: fractions of <see cref="Far"/> (X) and how loud it is there (Y), in order.</summary>
    public Vector2[]? Curve;

    /// <summary>What lies above is muffled: 22,000 Hz lets everything through.</summary>
    public float LowPass = 22_000;

    /// <summary>What lies below is taken away: a radio has no bass.</summary>
    public float HighPass;

    /// <summary>Who is heard when there are too many: 0 first, 256 last.</summary>
    public int Priority = 128;

    /// <summary>Goes on while <see cref="Listener.Paused"/>: music, clicks.</summary>
    public bool IgnoresPause;

    [NotCopied] Sounding? playing;

    // where it was, for its speed
    [NotCopied] internal Motion Motion;

    public bool Playing => playing != null;

    /// <summary>From the beginning, or from some seconds into the clip.</summary>
    public void Play(double from = 0)
    {
        Stop();
        playing = Sound.Begin(this, Clip, from);
    }

    /// <summary>Beside whatever plays here already, to its end.</summary>
    public void PlayOnce(SoundClip? clip) => Sound.Begin(this, clip, 0, once: true);

    /// <summary>What <see cref="PlayOnce"/> began rings out.</summary>
    public void Stop()
    {
        playing?.End();
        playing = null;
    }

    internal void Ended(Sounding sounding)
    {
        if (playing == sounding) playing = null;
    }

    /// <summary>How much of its loudness is left at this distance.</summary>
    internal float LoudnessAt(float distance)
    {
        if (Curve is { Length: > 0 } keys)
        {
            var at = distance / Far;
            var next = 0;
            while (next < keys.Length && keys[next].X < at) next++;
            if (next == 0) return keys[0].Y;
            if (next == keys.Length) return keys[^1].Y;
            var (from, to) = (keys[next - 1], keys[next]);
            return float.Lerp(from.Y, to.Y, (at - from.X) / (to.X - from.X));
        }
        if (distance >= Far) return 0;
        if (distance <= Near) return 1;
        if (Falloff == Falloff.Linear) return (Far - distance) / (Far - Near);
        // the last quarter fades out, so that nothing breaks off
        return Near / distance * MathF.Min((Far - distance) / (Far * 0.25f), 1);
    }
}

/// <summary>How fast something moves, from where it is seen.</summary>
struct Motion
{
    /// <summary>Faster than this it was put somewhere else.</summary>
    const float Fastest = 300;

    const float SmoothSeconds = 0.06f;

    Vector3 place;
    int frame;

    public Vector3 Speed { get; private set; }

    public void See(Vector3 now, float passed)
    {
        if (frame == Time.FrameCount) return;
        if (frame == Time.FrameCount - 1 && passed > 0)
        {
            var speed = (now - place) / passed;
            if (speed.LengthSquared() < Fastest * Fastest) Speed += (speed - Speed) * Smooth.Share(1 / SmoothSeconds, passed);
        }
        else Speed = default;
        place = now;
        frame = Time.FrameCount;
    }
}
