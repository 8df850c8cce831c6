namespace Lorvex;

/// <summary>Sounds of the battle at points of the world.</summary>
public sealed class LXAudio : Component
{
    static LXAudio? instance;
    static SoundClip[] steps = [];

    readonly SoundSource[] sources = new SoundSource[16];
    int next;

    /// <summary>None where nobody hears anything.</summary>
    static LXAudio? Instance => Engine.Headless ? null : instance ? instance : instance = new Node("Lorvex sound").Keep().Add<LXAudio>();

    protected override void Wake()
    {
        for (var i = 0; i < sources.Length; i++)
        {
            sources[i] = new Node("step", Node).Add<SoundSource>();
            (sources[i].Near, sources[i].Far) = (1.5f, 45);
        }
        if (steps.Length == 0) steps = [.. Resources.All<SoundClip>("Lorvex/Sounds/Steps").Where(static clip => clip.Name.StartsWith("grass"))];
    }

    /// <summary>One step at a point; runners are loud, who crouches is quiet.</summary>
    public static void Footstep(Vector3 at, float speed, float crouch, LXSoldierBody who)
    {
        if (Instance is not { } audio || steps.Length == 0) return;
        var source = audio.sources[audio.next++ % audio.sources.Length];
        source.Node.Position = at;
        source.Pitch = Rand.Range(0.92f, 1.08f);
        source.PlayOnce(steps[Rand.Range(0, steps.Length)], Math.Clamp(0.3f + speed * 0.16f, 0, 1) * (1 - 0.6f * crouch) * (who.Played ? 0.7f : 1));
    }
}
