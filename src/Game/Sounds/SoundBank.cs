namespace Lorvex;

/// <summary>Clips of the same thing: one of them is heard each time, and never the same twice in a row.</summary>
public sealed class SoundBank(SoundClip[] clips)
{
    public readonly SoundClip[] Clips = clips;

    int last;

    /// <summary>None where they are missing.</summary>
    public SoundClip? Pick()
    {
        if (Clips.Length == 0) return null;
        var picked = Rand.Range(0, Clips.Length);
        if (picked == last) picked = (picked + 1) % Clips.Length;
        return Clips[last = picked];
    }

    /// <summary>All clips whose name is this path, with or without a number behind it.</summary>
    public static SoundBank Of(string path)
    {
        var begins = Path.GetFileName(path);
        return new([.. Resources.All<SoundClip>(Path.GetDirectoryName(path)!,
            name => name.StartsWith(begins) && name.AsSpan(begins.Length).IndexOfAnyExcept("_0123456789") < 0)]);
    }
}
