namespace Lorvex;

/// <summary>Throwing a grenade: the hands follow two curves, and somewhere on the way it leaves.</summary>
public sealed class Throwing(LXSoldierBody man)
{
    public const float Seconds = 1.35f;

    /// <summary>The share of that at which the grenade leaves the hand.</summary>
    public const float ReleaseAt = 0.7f;

    /// <summary>Degrees from straight ahead to where he throws something.</summary>
    const float MostAside = 50;

    double start = -10;
    Vector3 target;
    bool thrown = true;

    /// <summary>Told the point and the speed of the hand that lets go.</summary>
    Action<Vector3, Vector3>? told;

    public bool On => Time.Now - start < Seconds;
    public float Progress => On ? MathF.Max((float)(Time.Now - start) / Seconds, 0.001f) : 0;

    public bool Begin(Vector3 aim, Action<Vector3, Vector3> release)
    {
        if (On || man.Phase != LXBodyPhase.Walking || man.Skeleton.Dead) return false;
        start = Time.Now;
        target = aim;
        told = release;
        thrown = false;
        return true;
    }

    /// <summary>On a guest's machine: the host's soldier throws.</summary>
    internal void Show()
    {
        start = Time.Now;
        thrown = true;
    }

    public void Steer(Vector3 aim)
    {
        if (On && !thrown) target = aim;
    }

    /// <summary>Who falls lets go at once.</summary>
    internal void Step()
    {
        if (!thrown && (Progress >= ReleaseAt || man.Phase != LXBodyPhase.Walking || !On)) Release();
    }

    internal void Release()
    {
        if (thrown) return;
        thrown = true;
        var hand = man.Skeleton.Hands[1].Rigid;
        told?.Invoke(hand.Position, hand.Velocity);
        told = null;
    }

    /// <summary>When, and where seen from the chest: right, up, ahead.</summary>
    static readonly (float At, Vector3 Point)[] throwingHand =
    [
        (0, new(0.14f, -0.12f, 0.20f)), (0.28f, new(0.03f, 0.02f, 0.27f)), (0.6f, new(0.25f, 0.36f, -0.20f)),
        (0.76f, new(0.07f, 0.34f, 0.55f)), (1, new(-0.14f, -0.22f, 0.30f)),
    ];

    static readonly (float At, Vector3 Point)[] otherHand =
    [
        (0, new(-0.16f, -0.24f, 0.16f)), (0.16f, new(-0.01f, 0.05f, 0.27f)), (0.3f, new(-0.32f, 0.05f, 0.25f)),
        (0.62f, new(-0.12f, 0.26f, 0.52f)), (0.9f, new(-0.16f, -0.24f, 0.16f)),
    ];

    /// <summary>How the trunk goes along, in degrees: it winds back, whips round and comes to rest.</summary>
    internal (float Turn, float Lean) Twist()
    {
        var progress = Progress;
        if (progress <= 0) return default;
        if (progress < 0.6f) return (32 * Smooth.Step(progress / 0.6f), -7 * Smooth.Step(progress / 0.6f));
        if (progress < 0.8f) return (32 - 58 * Smooth.Step((progress - 0.6f) / 0.2f), -7 + 21 * (progress - 0.6f) / 0.2f);
        return (-26 + 26 * Smooth.Step((progress - 0.8f) / 0.2f), 14 * (1 - (progress - 0.8f) / 0.2f));
    }

    /// <summary>-1: his weight is on the foot behind, as he winds up; 1: it goes with the throw onto the foot ahead.</summary>
    internal float Weight()
    {
        var progress = Progress;
        if (progress < 0.55f) return -Smooth.Step(progress / 0.55f);
        return progress < 0.78f ? 2 * Smooth.Step((progress - 0.55f) / 0.23f) - 1 : Smooth.Step((1 - progress) / 0.22f);
    }

    /// <summary>Where a hand is now. He turns to where he throws, but throws nothing over his back.</summary>
    internal Vector3 Hand(int side, Vector3 chest)
    {
        var aim = (target - chest).Flat;
        var aside = aim.Length() > 0.1f ? (man.Heading.Inverted * aim).Heading : 0;
        if (MathF.Abs(aside) > MostAside) aside = MathF.CopySign(MostAside * (180 - MathF.Abs(aside)) / (180 - MostAside), aside);
        return Arc(side, Progress, chest, man.Heading * Rotations.Euler(0, aside, 0).Forward);
    }

    static Vector3 Arc(int side, float progress, Vector3 chest, Vector3 toward)
    {
        var keys = side == 1 ? throwingHand : otherHand;
        var next = 1;
        while (next < keys.Length - 1 && keys[next].At <= progress) next++;
        var (from, to) = (keys[next - 1], keys[next]);
        var point = Vector3.Lerp(from.Point, to.Point, Smooth.Step((progress - from.At) / (to.At - from.At)));
        return chest + Vector3.Cross(Vector3.UnitY, toward) * point.X + Vector3.UnitY * point.Y + toward * point.Z;
    }
}
