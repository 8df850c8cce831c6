namespace Lorvex;

/// <summary>What is heard of a soldier who is hit.</summary>
public static class LXHitSound
{
    /// <summary>Nobody's groans carry farther, in metres.</summary>
    const float Earshot = 45;

    static SoundClip[]? grunts;

    /// <summary>A groan in his own voice.</summary>
    public static void Grunt(LXBrain who, Vector3 at)
    {
        if (Engine.Headless) return;
        grunts ??= [.. Resources.All<SoundClip>("Lorvex/Sounds/Grunts")];
        if (grunts.Length == 0) return;
        // a player hears himself inside his head
        var own = who.PlayerControlled;
        if (!own && Camera.Main is { } ear && Vector3.Distance(ear.Node.Position, at) > Earshot) return;

        var clip = grunts[Rand.Range(0, grunts.Length)];
        var mouth = new Node("grunt") { Position = at }.Add<SoundSource>();
        (mouth.Clip, mouth.Volume, mouth.Spatial, mouth.Priority) = (clip, LXPrefs.EffectsVolume * (own ? 0.8f : 1), own ? 0 : 1, own ? 0 : 10);
        (mouth.Near, mouth.Far) = (2.5f, 60);
        // thirteen voices
        mouth.Pitch = 0.9f + 0.016f * (Math.Abs(who.Id) % 13);
        mouth.Play();
        mouth.Node.DestroyAfter(clip.Length / mouth.Pitch + 0.2f);
    }
}
