namespace Lorvex;

/// <summary>How sounds of one kind carry, and which slider of the settings they obey.</summary>
public sealed record SoundKind(SoundGroup Group, float Level = 1)
{
    /// <summary>Full loudness up to here, and not heard from there on, in metres.</summary>
    public float Near = 1.2f, Far = 30;

    /// <summary>As <see cref="SoundSource.Curve"/>, for what carries in its own way.</summary>
    public Vector2[]? Curve;

    /// <summary>It sounds a little different every time.</summary>
    public Between Pitch = 1;

    /// <summary>From all around, and dull from afar.</summary>
    public bool Blast;

    /// <summary>Metres from which on it is heard later than it is seen.</summary>
    public float LateFrom = float.PositiveInfinity;

    /// <summary>Goes on until it is stopped: <see cref="LXLoop"/> keeps it.</summary>
    public bool Loops;

    /// <summary>0..1: how much higher it sounds while it comes near, and lower when it has passed.</summary>
    public float Doppler;

    /// <summary>In the player's own head: from nowhere, and never too far.</summary>
    public bool Own;

    /// <summary>Goes on while the battle stands still.</summary>
    public bool IgnoresPause;

    /// <summary>Who is heard when there are too many: 0 first, 256 last.</summary>
    public int Priority = 128;

    /// <summary>Where its own clips are: a path and a number after it.</summary>
    public string Clips { get; init; } = "";

    SoundBank? bank;

    /// <summary>One of its own clips; none where they are missing.</summary>
    public SoundClip? Pick() => (bank ??= SoundBank.Of("Lorvex/Sounds/" + Clips)).Pick();
}
