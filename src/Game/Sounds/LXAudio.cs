namespace Lorvex;

/// <summary>
/// The one door for sounds: a clip, a place, and a row that says how it carries. Whoever makes a new sound adds a row.
/// Servers hear nothing: there every call does nothing.
/// </summary>
public sealed partial class LXAudio : Component
{
    /// <summary>One for each slider of the settings.</summary>
    public static readonly SoundGroup Battle = new(), Steps = new(), Interface = new();

    static readonly SoundKind
        shot = new(Battle, 1.35f) { Near = 18, Far = 800, Pitch = (0.985f, 1.015f), Blast = true, LateFrom = 25 },
        silenced = shot with { Clips = "socom_" },
        heavy = new(Battle) { Clips = "Blasts/heavy_", Near = 18, Far = 900, Pitch = (0.92f, 1.04f), Blast = true, LateFrom = 0 },
        grenade = heavy with { Clips = "Blasts/grenade_", Far = 600 },
        launch = new(Battle, 0.55f) { Clips = "Blasts/grenade_", Near = 18, Far = 500, Pitch = (1.15f, 1.3f), Blast = true },
        throwing = new(Steps, 0.6f) { Clips = "Blasts/throw_", Far = 25, Pitch = (0.95f, 1.05f) },
        handling = new(Battle),
        thud = new(Battle) { Clips = "Falls/body_", Near = 2, Far = 30, Pitch = (0.9f, 1.1f) },
        clatter = new(Battle) { Clips = "Falls/rifle_", Far = 35, Pitch = (0.92f, 1.08f) },
        landing = clatter with { Clips = "Falls/down_" },
        grenadeDown = new(Battle) { Clips = "Falls/grenade_", Far = 30, Pitch = (0.93f, 1.07f) },
        hiss = new(Battle) { Clips = "Blasts/smoke_", Near = 3, Far = 70, Pitch = (0.95f, 1.05f) },
        crack = new(Battle, 0.8f) { Clips = "Bullets/crack_", Near = 0.8f, Far = 14, Pitch = (0.9f, 1.12f), Priority = 60 },
        whirr = crack with { Clips = "Bullets/whirr_", Far = 6 },
        digging = new(Battle) { Clips = "Handling/dig_", Far = 35, Pitch = (0.92f, 1.06f) },
        dressing = new(Battle) { Clips = "Handling/bandage_", Far = 14, Pitch = (0.94f, 1.06f) };

    // Metres of air after which only the deepest part of a blast is left, and the corners in Hz.
    const float DullFrom = 400;
    const float Clear = 22_000;
    const float Dull = 1800;

    readonly record struct Coming(double Due, SoundKind Kind, SoundClip Clip, Vector3 At, float Level, float Pitch);

    readonly List<Coming> coming = [];
    readonly List<SoundSource> busy = [];
    readonly Stack<SoundSource> idle = [];

    static LXAudio? instance;

    /// <summary>None where nobody hears anything.</summary>
    public static LXAudio? Instance => Engine.Headless ? null : instance ? instance : instance = new Node("Lorvex sound")
        .Keep().Add<LXAudio>();

    /// <summary>Where the player hears from.</summary>
    public static Vector3 Ear => (World.First<Listener>()?.Node ?? Camera.Main?.Node)?.Position ?? default;

    /// <summary>Reads what is heard of people, machines and blasts, on any thread: the first to fall mustn't hold a battle up.</summary>
    public static void Read()
    {
        foreach (var folder in (ReadOnlySpan<string>)["Blasts", "Bullets", "Drones", "Falls", "Grunts", "Handling", "Hit", "Steps",
            "Vehicles"])
            Resources.All<SoundClip>("Lorvex/Sounds/" + folder);
        Resources.All<SoundClip>("LXVfx/Audio/WAV");
        LXGunSounds.Read();
    }

    /// <summary>Plays a clip, or one of the kind's own, at a point. Gives its source, for who wants to change it meanwhile.</summary>
    public static SoundSource? Play(SoundKind kind, Vector3 at, float level = 1, float pitch = 1, SoundClip? clip = null)
    {
        if (Instance is not { } audio || level <= 0 || (clip ?? kind.Pick()) is not { } sound) return null;
        var distance = kind.Own ? 0 : Vector3.Distance(Ear, at);
        if (distance >= kind.Far) return null;
        pitch *= kind.Pitch.Pick();
        if (distance < kind.LateFrom) return audio.Begin(kind, sound, at, level, pitch);
        audio.coming.Add(new(Time.Now + distance / Sound.SpeedOfSound, kind, sound, at, level, pitch));
        return null;
    }

    SoundSource Begin(SoundKind kind, SoundClip clip, Vector3 at, float level, float pitch)
    {
        if (!idle.TryPop(out var source) || !source) source = new Node("sound", Node).Add<SoundSource>();
        busy.Add(source);
        source.Node.Position = at;
        source.Clip = clip;
        source.Group = kind.Group;
        source.Priority = kind.Priority;
        // no sound is louder than its clip: a row above 1 only makes up for a low slider
        source.Volume = MathF.Min(level * kind.Level, 1 / MathF.Max(kind.Group.Volume, 0.01f));
        source.Pitch = pitch;
        source.IgnoresPause = kind.IgnoresPause;
        source.Near = kind.Near;
        source.Far = kind.Far;
        source.Curve = kind.Curve;
        source.Loop = kind.Loops;
        source.Doppler = kind.Doppler;
        source.Spatial = kind.Own ? 0 : 1;
        source.Spread = kind.Blast ? 60 : 0;
        source.LowPass = kind.Blast ? float.Lerp(Clear, Dull, MathF.Min(Vector3.Distance(Ear, at) / DullFrom, 1)) : Clear;
        source.Play();
        return source;
    }

    protected override void Late()
    {
        for (var i = coming.Count - 1; i >= 0; i--)
        {
            if (Time.Now < coming[i].Due) continue;
            var (_, kind, clip, at, level, pitch) = coming[i];
            coming.RemoveAt(i);
            Begin(kind, clip, at, level, pitch);
        }
        for (var i = busy.Count - 1; i >= 0; i--)
        {
            if (busy[i] is { Playing: true }) continue;
            idle.Push(busy[i]);
            busy.RemoveAt(i);
        }
    }

    // ---- shots and blasts ----

    /// <summary>A shot; without a clip of its own a silenced one.</summary>
    public static void Gunshot(Vector3 at, SoundClip? clip, float loudness = 1, float pitch = 1) =>
        Play(clip ? shot : silenced, at, Math.Clamp(loudness, 0, 1), Math.Clamp(pitch, 0.8f, 1.2f), clip);

    /// <summary>A grenade, or something heavy: a rocket, a shell, a mine.</summary>
    public static void Explosion(Vector3 at, bool heavily) => Play(heavily ? heavy : grenade, at);

    /// <summary>A rocket leaves its tube.</summary>
    public static void Launch(Vector3 at) => Play(launch, at);

    /// <summary>An arm swings a grenade.</summary>
    public static void Throw(Vector3 at) => Play(throwing, at);

    /// <summary>Metres from the ear from which a muzzle's own noise is all that is heard of a bullet.</summary>
    const float BesideMuzzle = 4;

    /// <summary>A bullet flies from here to where it strikes, at so many metres a second: whom it misses hears how narrowly.</summary>
    public static void BulletPassed(Vector3 from, Vector3 to, float speed)
    {
        if (Instance is not { } audio) return;
        var ear = Ear;
        var way = to - from;
        var kind = speed > Sound.SpeedOfSound ? crack : whirr;
        var along = Vector3.Dot(ear - from, way) / MathF.Max(way.LengthSquared(), 0.001f);
        var nearest = from + way * along;
        if (along is <= 0 or >= 1 || Vector3.Distance(ear, nearest) >= kind.Far) return;
        var flown = Vector3.Distance(from, nearest);
        if (flown < BesideMuzzle || kind.Pick() is not { } clip) return;
        audio.coming.Add(new(Time.Now + flown / speed, kind, clip, nearest, 1, kind.Pitch.Pick()));
    }

    // ---- hands ----

    /// <summary>A magazine, a bolt, a weapon put down: heard within so many metres.</summary>
    public static SoundSource? Foley(Vector3 at, SoundClip? clip, float level = 1, float range = 30)
    {
        if (!clip || Play(handling, at, level, clip: clip) is not { } source) return null;
        source.Far = MathF.Max(range, 5);
        return source;
    }

    /// <summary>A shovel goes into the ground; what was on it falls beside the hole.</summary>
    public static void Dig(Vector3 at) => Play(digging, at);

    /// <summary>A packet is torn open, and gauze wound round a wound.</summary>
    public static void Dress(Vector3 at) => Play(dressing, at);

    // ---- while the player sets how loud they are ----

    static readonly SoundKind sample = new(Battle) { Own = true, Priority = 0, IgnoresPause = true };

    static readonly SoundKind[] samples = [sample with { Clips = "ak_" }, sample with { Clips = "Steps/boots_", Group = Steps },
        sample with { Clips = "Ui/ui_confirm", Group = Interface }];

    /// <summary>One sound of those that a slider governs, also in a pause.</summary>
    public static void Sample(SoundGroup group) => Play(Array.Find(samples, kind => kind.Group == group)!, default);

    // ---- what falls ----

    /// <summary>A grenade lands or bounces, at so many metres a second: the last warning.</summary>
    public static void GrenadeDown(Vector3 at, float speed) => Play(grenadeDown, at, Math.Clamp(speed / 5 + 0.2f, 0, 1));

    /// <summary>A smoke grenade begins to burn.</summary>
    public static void Smoke(Vector3 at) => Play(hiss, at);

    /// <summary>A man's weight comes down, 0..1.</summary>
    public static void BodyFall(Vector3 at, float strength) => Play(thud, at, Math.Clamp(strength, 0, 1));

    /// <summary>A weapon knocks against something, at so many metres a second.</summary>
    public static void RifleDrop(Vector3 at, float speed) => Play(clatter, at, Math.Clamp(speed / 5 + 0.3f, 0, 1));

    /// <summary>The first touch of a long gun that was let go: all its length comes down.</summary>
    public static void LongGunDown(Vector3 at, float speed) => Play(landing, at, Math.Clamp(speed / 5 + 0.3f, 0, 1));
}
