namespace Lorvex;

/// <summary>Throwing a grenade: the hands follow two curves, and somewhere on the way it leaves.</summary>
public sealed partial class LXSoldierBody
{
    public const float ThrowTime = 1.35f;

    /// <summary>The share of that at which the grenade leaves the hand.</summary>
    public const float ReleaseAt = 0.7f;

    double throwStart = -10;
    Vector3 throwAim;
    bool thrown = true;

    /// <summary>Told the point and the speed of the hand that lets go.</summary>
    Action<Vector3, Vector3>? throwRelease;

    public bool Throwing => Time.Now - throwStart < ThrowTime;
    public float ThrowProgress => Throwing ? MathF.Max((float)(Time.Now - throwStart) / ThrowTime, 0.001f) : 0;

    public bool BeginThrow(Vector3 aim, Action<Vector3, Vector3> release)
    {
        if (Throwing || Phase != LXBodyPhase.Walking || Body.Dead) return false;
        (throwStart, throwAim) = (Time.Now, aim);
        (throwRelease, thrown) = (release, false);
        return true;
    }

    /// <summary>On a guest's machine: the host's soldier throws.</summary>
    internal void ShowThrow() => (throwStart, thrown) = (Time.Now, true);

    public void SteerThrow(Vector3 aim)
    {
        if (Throwing && !thrown) throwAim = aim;
    }

    void StepThrow()
    {
        if (!thrown && (ThrowProgress >= ReleaseAt || Phase != LXBodyPhase.Walking || !Throwing)) ReleaseThrow();
    }

    void ReleaseThrow()
    {
        if (thrown) return;
        thrown = true;
        var hand = Body.Hands[1].Body;
        throwRelease?.Invoke(hand.Position, hand.Velocity);
        throwRelease = null;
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
    (float Turn, float Lean) ThrowTwist()
    {
        var progress = ThrowProgress;
        if (progress <= 0) return default;
        if (progress < 0.6f) return (32 * Smooth.Step(progress / 0.6f), -7 * Smooth.Step(progress / 0.6f));
        if (progress < 0.8f) return (32 - 58 * Smooth.Step((progress - 0.6f) / 0.2f), -7 + 21 * (progress - 0.6f) / 0.2f);
        return (-26 + 26 * Smooth.Step((progress - 0.8f) / 0.2f), 14 * (1 - (progress - 0.8f) / 0.2f));
    }

    /// <summary>-1: his weight is on the foot behind, as he winds up; 1: it goes with the throw onto the foot ahead.</summary>
    float ThrowWeight()
    {
        var progress = ThrowProgress;
        if (progress < 0.55f) return -Smooth.Step(progress / 0.55f);
        return progress < 0.78f ? 2 * Smooth.Step((progress - 0.55f) / 0.23f) - 1 : Smooth.Step((1 - progress) / 0.22f);
    }

    static Vector3 ThrowArc(int side, float progress, Vector3 chest, Vector3 toward)
    {
        var keys = side == 1 ? throwingHand : otherHand;
        var next = 1;
        while (next < keys.Length - 1 && keys[next].At <= progress) next++;
        var (from, to) = (keys[next - 1], keys[next]);
        var point = Vector3.Lerp(from.Point, to.Point, Smooth.Step((progress - from.At) / (to.At - from.At)));
        return chest + Vector3.Cross(Vector3.UnitY, toward) * point.X + Vector3.UnitY * point.Y + toward * point.Z;
    }
}
