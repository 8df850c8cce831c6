namespace Lorvex;

/// <summary>What is heard of a soldier who is hit.</summary>
public static class LXHitSound
{
    static readonly SoundKind
        groan = new(LXAudio.Battle) { Clips = "Grunts/grunt_", Near = 2.5f, Far = 45, Priority = 10 },
        // a player hears himself inside his head
        ownGroan = groan with { Own = true, Level = 0.8f, Priority = 0 };

    /// <summary>A groan in his own voice: there are thirteen.</summary>
    public static void Grunt(LXBrain who, Vector3 at) =>
        LXAudio.Play(who.PlayerControlled ? ownGroan : groan, at, pitch: 0.9f + 0.016f * (Math.Abs(who.Id) % 13));
}
