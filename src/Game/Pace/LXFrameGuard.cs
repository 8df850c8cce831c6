namespace Lorvex;

/// <summary>Watches the frame rate of a battle. While it stays low, smoke and ash thin out and old corpses lie still.</summary>
public sealed class LXFrameGuard : Component
{
    // Seconds that the rate must be low before each relief, and high before each step back.
    const double Patience = 1.5;
    const double RecoverAfter = 10;

    public static LXFrameGuard? Instance { get; private set; }

    /// <summary>0 no relief, 5 all of it.</summary>
    public int Level { get; private set; }

    public float Fps => 1 / MathF.Max(smoothDelta, 0.0001f);

    float smoothDelta = 1 / 60f;
    double lowSince = -1, highSince = -1, nextStep, nextScan;

    /// <summary>Effects that run for ever, and how much they give off by themselves.</summary>
    readonly List<(Particles Effect, float Rate)> decor = [];

    protected override void Wake() => Instance = this;

    protected override void Start() => Run(FindDecor());

    protected override void Destroyed()
    {
        if (Instance == this) Instance = null;
    }

    System.Collections.IEnumerator FindDecor()
    {
        yield return Wait.Seconds(2);
        foreach (var effect in World.All<Particles>())
            if (effect is { Loops: true, Rate: > 0 })
                decor.Add((effect, effect.Rate));
    }

    protected override void Frame()
    {
        var now = Time.Unscaled;
        var delta = Time.UnscaledDelta;
        if (delta > 0.5f || Time.Scale <= 0) return;
        smoothDelta += (delta - smoothDelta) * Smooth.Share(1 / 0.8f, delta);
        if (now >= nextScan)
        {
            nextScan = now + 2;
            StillTheDead();
        }
        if (!(LXOverrides.Now.CleanUp ?? LXPrefs.CleanUp))
        {
            if (Level > 0) ChangeTo(0);
            return;
        }

        var low = Fps < 0.92f * LXPrefs.TargetFps;
        var high = Fps > 1.12f * LXPrefs.TargetFps;
        lowSince = !low ? -1 : lowSince < 0 ? now : lowSince;
        highSince = !high ? -1 : highSince < 0 ? now : highSince;
        if (low && now - lowSince > Patience && now >= nextStep)
        {
            nextStep = now + 1;
            ChangeTo(Math.Min(Level + 1, 5));
            LXCasings.Trim(Level < 3 ? 0.4f : 0.6f);
        }
        else if (high && now - highSince > RecoverAfter && Level > 0)
        {
            highSince = now;
            ChangeTo(Level - 1);
        }
    }

    static readonly float[] decorShares = [1, 1, 0.6f, 0.4f, 0.25f, 0.25f];

    void ChangeTo(int level)
    {
        Level = level;
        foreach (var (effect, rate) in decor)
            if (effect)
                effect.Rate = level >= 2 && effect.Name == "Ash in the air" ? 0 : rate * decorShares[level];
    }

    /// <summary>Lays corpses to sleep that are old enough and still stir.</summary>
    void StillTheDead()
    {
        var most = Level switch
        {
            < 2 => LXPrefs.FreezeBodiesAfter,
            < 4 => 60,
            _ => 10,
        };
        if (LXPrefs.FreezeBodiesAfter > 0) most = MathF.Min(most, LXPrefs.FreezeBodiesAfter);
        if (most <= 0) return;
        foreach (var soldier in LXBrain.All)
            if (soldier is { Alive: false, Body: { Frozen: false } body } && body.DeadFor > most && !body.Skeleton.Pelvis.Rigid.Asleep)
                LXCorpses.Sleep(body.Skeleton);
    }
}
