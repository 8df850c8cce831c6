namespace Lorvex;

/// <summary>What is heard of a soldier who is hit.</summary>
public static class LXHitSound
{
    static readonly SoundKind
        groan = new(LXAudio.Battle) { Clips = "Grunts/grunt_", Near = 2.5f, Far = 45, Priority = 10 },
        // a player hears himself inside his head
        ownGroan = groan with { Own = true, Level = 0.8f, Priority = 0 },
        thud = new(LXAudio.Battle) { Clips = "Hit/hit_body_", Near = 2.5f, Far = 60, Pitch = (0.9f, 1.1f), Priority = 10 },
        ownThud = new(LXAudio.Battle) { Clips = "Hit/hit_me_", Pitch = (0.9f, 1.1f), Own = true, Priority = 0 };

    /// <summary>Seconds in which nobody groans twice.</summary>
    const float Breath = 0.7f;

    /// <summary>Seconds in which a player feels one blow, however many hit him.</summary>
    const float OneBlow = 0.25f;

    /// <summary>How loud a player hears from outside what he feels.</summary>
    const float OwnThud = 0.75f;

    sealed class Memory
    {
        public double LastOwn;
    }

    static Memory Now => Scenes.Own<Memory>();

    /// <summary>A bullet strikes somebody.</summary>
    public static void Play(Vector3 at, LXBrain victim)
    {
        LXAudio.Play(thud, at, victim == LXHealth.Me ? OwnThud : 1);
        var now = Now;
        if (victim == LXHealth.Me && Math.Abs(Time.Now - now.LastOwn) > OneBlow)
        {
            now.LastOwn = Time.Now;
            LXAudio.Play(ownThud, at);
        }
        if (Time.Now - LXHealth.Of(victim).LastGroan > Breath) Grunt(victim, at);
    }

    /// <summary>A groan in his own voice: there are thirteen.</summary>
    public static void Grunt(LXBrain who, Vector3 at)
    {
        if (Engine.Headless) return;
        LXHealth.Of(who).LastGroan = Time.Now;
        LXAudio.Play(who == LXHealth.Me ? ownGroan : groan, at, pitch: 0.9f + 0.016f * (Math.Abs(who.Id) % 13));
    }
}
