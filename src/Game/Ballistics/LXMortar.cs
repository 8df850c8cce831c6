using System.Collections;

namespace Lorvex;

/// <summary>
/// Shells from far away. The host says where each will fall, a moment before it does: so everybody hears it come. During a
/// battle some fall by themselves, near soldiers and never onto them.
/// </summary>
public sealed class LXMortar : Component
{
    /// <summary>Seconds from the news of a shell to its strike.</summary>
    const float Flight = 1.7f;

    /// <summary>Seconds from the beginning of its sound to the blast in it.</summary>
    public const float Whistle = 1.07f;

    // Metres around the aim in which shells fall: called ones, and those that nobody called.
    const float CalledSpread = 9;
    const float StraySpread = 14;

    /// <summary>Seconds between two shells of a salvo, and between salvos that nobody called.</summary>
    static readonly Between gap = (1.2f, 3.5f), first = (20, 40), next = (25, 60);

    // Metres from a soldier that such a salvo falls; and nobody is nearer than that.
    static readonly Between stray = (45, 180);
    const float Spare = 35;

    // Metres from which on a shell isn't heard coming, and at all.
    const float HeardComing = 110;
    const float Heard = 1500;

    // Farther away than so many metres a shell sounds deeper, by this.
    const float DeepFrom = 400;
    const float Deep = 0.92f;

    /// <summary>Shells roll across the land: far more of them is left than of a shot.</summary>
    static readonly Vector2[] carries = [new(0, 1), new(0.01f, 1), new(0.04f, 0.45f), new(0.1333f, 0.2f), new(0.4f, 0.08f), new(1, 0.03f)];

    static readonly SoundKind whistling = new(LXAudio.Battle) { Far = Heard, Pitch = (0.94f, 1.04f), Curve = carries };

    /// <summary>What is heard without a sound of its own.</summary>
    static readonly SoundKind plain = new(LXAudio.Battle, 0.45f) { Near = 8, Far = 95 };

    /// <summary>Told, and not yet seen to explode.</summary>
    static readonly List<(Vector3 At, double Told)> expected = [];

    double nextSalvo = -1;

    /// <summary>So many shells around a point.</summary>
    /// <param name="by">Whose fire it counts as; nobody's without him.</param>
    public static void Call(Vector3 aim, int rounds, LXBrain? by = null)
    {
        if (!LXNet.IsClient && LXCombat.Instance) World.Begin<LXMortar>().Run(Salvo(aim, rounds, CalledSpread, by));
    }

    static IEnumerator Salvo(Vector3 aim, int rounds, float spread, LXBrain? by = null)
    {
        Log.Info($"[LX] mortier : salve de {rounds} obus vers {aim.Told()}");
        var battle = LXCombat.Instance;
        for (var i = 0; i < rounds && LXCombat.Instance == battle; i++)
        {
            var aside = Rand.InDisc * spread;
            var at = OnGround(aim + new Vector3(aside.X, 0, aside.Y));
            LXNet.Broadcast(LXTell.Shell, body =>
            {
                body.Vec(at);
                body.Write(LXHostClock.Now);
            });
            Incoming(at);
            yield return Wait.Seconds(Flight);
            if (LXCombat.Instance != battle) yield break;
            LXCombat.Explode(at + Vector3.UnitY * 0.2f, loud: false, by?.Body);
            Boom(at);
            yield return Wait.Seconds(gap.Pick());
        }
    }

    /// <summary>They go through roofs.</summary>
    static Vector3 OnGround(Vector3 at) => LXTrenchField.Now.Active ? at with { Y = LXTrenchField.Now.HeightAt(at) }
        : Physics.Ray(at + Vector3.UnitY * 60, -Vector3.UnitY, 150, out var hit, LXLayers.Ground) ? hit.Point : at;

    // ---- shells that nobody called ----

    protected override void Frame()
    {
        if (LXCine.On && !LXCine.AmbientShells || !LXBattle.Instance || !LXCombat.Instance || LXNet.IsClient || LXScene.Bunker)
        {
            nextSalvo = -1;
            return;
        }
        if (nextSalvo < 0) nextSalvo = Time.Now + first.Pick();
        if (Time.Now < nextSalvo) return;
        nextSalvo = Time.Now + next.Pick();
        if (StrayAim() is { } aim) Run(Salvo(aim, Rand.Range(1, 4), StraySpread));
    }

    static Vector3? StrayAim()
    {
        var places = LXBrain.All.Where(static soldier => soldier.Alive).Select(static soldier => soldier.Here).ToArray();
        if (places.Length == 0) return null;
        var front = Bounds.Of(places).Grown(40);
        for (var tries = 0; tries < 12; tries++)
        {
            var at = places[Rand.Range(0, places.Length)] + Rotations.Euler(0, Rand.Range(0f, 360f), 0).Forward * stray.Pick();
            if (front.Contains(at) && !places.Any(place => (place - at).Flat.Length() < Spare)) return at;
        }
        return null;
    }

    // ---- heard ----

    [LXMessage(LXTell.Shell)]
    static void HearShell(LXNet.PacketReader body)
    {
        var at = body.Vec();
        // after a lost line all of them would whistle at once
        if (LXNet.InBattle && !(body.More && LXHostClock.Over(body.ReadSingle()))) Incoming(at);
    }

    /// <summary>A shell is on its way to this point.</summary>
    public static void Incoming(Vector3 at)
    {
        expected.RemoveAll(static shell => Time.Now - shell.Told > 6);
        if (LXNet.IsClient) expected.Add((at, Time.Now));
        if (!Engine.Headless) World.Begin<LXMortar>().Run(Sound(at));
    }

    /// <summary>Was this explosion a shell? True once for each.</summary>
    public static bool IsMortar(Vector3 at)
    {
        var place = expected.FindLastIndex(shell => Time.Now - shell.Told <= 6 && Vector3.Distance(shell.At, at) < 3);
        if (place >= 0) expected.RemoveAt(place);
        return place >= 0;
    }

    /// <summary>A shell on its way and its blast; whoever lacks it hears a whistle and a heavy explosion.</summary>
    static SoundClip? Clip => Resources.Get<SoundClip>("Lorvex/Sounds/Blasts/mortar");

    static SoundClip? whistle;

    /// <summary>The blast of a shell, where it isn't in the sound that came with it.</summary>
    internal static void Boom(Vector3 at)
    {
        if (!Engine.Headless && Clip == null) LXAudio.Explosion(at, heavily: true);
    }

    /// <summary>It falls for as long as the shell does.</summary>
    static SoundClip MakeWhistle()
    {
        const int Rate = 22_050;
        const float High = 1900;
        const float Low = 520;
        var random = new Random(7);
        var samples = new float[(int)(Rate * Flight)];
        var phase = 0f;
        for (var i = 0; i < samples.Length; i++)
        {
            var share = i / (float)samples.Length;
            phase += (High - (High - Low) * share * share) * MathF.Tau / Rate;
            var swells = MathF.Min(4 * share, 1) * (0.35f + 0.65f * share) * MathF.Min((1 - share) / 0.03f, 1);
            samples[i] = swells * 0.5f
                * (0.6f * MathF.Sin(phase) + 0.12f * MathF.Sin(2.01f * phase) + 0.15f * (2 * random.NextSingle() - 1));
        }
        return (SoundClip)new SoundClip(samples, Rate) { Name = "LX mortar whistle" }.Keep();
    }

    /// <summary>So that its blast is heard when it comes here: near by the whistle before it, far away only a dull thump.</summary>
    static IEnumerator Sound(Vector3 at)
    {
        if (Clip is not { } clip)
        {
            LXAudio.Play(plain, at + Vector3.UnitY * 25, clip: whistle ??= MakeWhistle());
            yield break;
        }
        var distance = Vector3.Distance(LXAudio.Ear, at);
        if (distance > Heard) yield break;
        var near = distance < HeardComing;
        yield return Wait.Seconds(distance / Platform.Sound.SpeedOfSound + (near ? Flight - Whistle : Flight));
        if (LXAudio.Play(whistling, at + Vector3.UnitY, pitch: distance > DeepFrom ? Deep : 1, clip: clip) is not { } source) yield break;
        source.Spread = 70;
        source.Spatial = distance < 15 ? 0.6f : 1;
        source.LowPass = 22000 - 21300 * MathF.Pow(MathF.Min(distance / 700, 1), 0.6f);
        if (!near) source.Play(Whistle - 0.05);
    }
}
