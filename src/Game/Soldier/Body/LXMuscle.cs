namespace Lorvex;

/// <summary>The muscles in a soldier's joints.</summary>
public static class LXMuscle
{
    /// <summary>Joints that turn all ways have one muscle for all of them, and it is so much stronger.</summary>
    const float SlerpBoost = 4;

    /// <param name="authority">How much of it the soldier can use: damping falls slower than strength, so weak limbs don't swing.</param>
    public static Muscle Build(float spring, float damping, float maximum, float authority)
    {
        var share = MathF.Max(authority, 0);
        return new Muscle(MathF.Max(spring, 0) * share, MathF.Max(damping, 0) * MathF.Sqrt(share), MathF.Max(maximum, 0) * share);
    }

    /// <summary>Pulls a part toward a rotation relative to its parent part.</summary>
    public static void Apply(LXBone part, Quaternion pose, float spring, float damping, float maximum, float authority)
    {
        if (!part || !part.Joint || part.Severed) return;
        var muscle = Build(spring, damping, maximum, authority);
        var boost = part.Region is LXBodyPart.Chest or LXBodyPart.Head or LXBodyPart.UpperArm or LXBodyPart.Thigh ? SlerpBoost : 1;
        part.Joint.Pose = pose;
        part.Joint.Muscle = new Muscle(muscle.Spring * boost, muscle.Damper * boost, muscle.Strongest * boost);
    }
}
