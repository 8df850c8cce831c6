namespace Lorvex;

/// <summary>
/// A sound that goes on for as long as somebody keeps it: an engine, a propeller. Dull from afar, silent beyond its reach.
/// </summary>
public sealed class LXLoop(SoundKind kind)
{
    // What is left of it at the end of its reach, in Hz.
    const float Clear = 22_000;
    const float Dull = 900;

    const float Silent = 0.01f;

    SoundSource? source;
    SoundClip? clip;

    /// <summary>Each frame: there it sounds now, so loud and so high.</summary>
    public void Keep(Vector3 at, float level, float pitch = 1)
    {
        var away = Vector3.Distance(LXAudio.Ear, at);
        if (level < Silent || away >= kind.Far)
        {
            Stop();
            return;
        }
        // its source may have been given to another sound
        if (source is not { Playing: true } || source.Clip != clip)
        {
            source = LXAudio.Play(kind, at, level, pitch);
            clip = null;
        }
        if (source is null) return;
        clip ??= source.Clip;
        source.Node.Position = at;
        source.Volume = level * kind.Level;
        source.Pitch = Math.Clamp(pitch, 0.2f, 2);
        source.LowPass = float.Lerp(Clear, Dull, MathF.Sqrt(away / kind.Far));
    }

    public void Stop()
    {
        if (source is { } playing && playing && playing.Clip == clip) playing.Stop();
        source = null;
    }
}
