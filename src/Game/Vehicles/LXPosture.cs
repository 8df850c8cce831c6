namespace Lorvex;

/// <summary>How somebody sits or stands in a vehicle: where all parts of his body are, seen from the middle of his hips.</summary>
public sealed class LXPosture
{
    /// <summary>In the order of <see cref="LXSkeleton.Parts"/>.</summary>
    public readonly List<(Vector3 At, Quaternion Turn)> Parts = [];

    /// <summary>Hands on the wheel, on the knees, on a gun; and as one steps out of the door.</summary>
    public static readonly LXPosture
        Driving = new(lean: -8, thigh: 80, shin: -6, upperArm: 44, forearm: 84, inward: 5),
        Riding = new(lean: -6, thigh: 84, shin: 6, upperArm: 20, forearm: 62, inward: 8),
        Gunning = new(lean: 4, thigh: 4, shin: -4, upperArm: 6, forearm: 116, inward: 13),
        Standing = new(0, 0, 0, 0, 0, 0);

    /// <summary>
    /// Degrees: how far the trunk leans forward, and how far each limb is raised forward from hanging down; hands come together by the
    /// last.
    /// </summary>
    LXPosture(float lean, float thigh, float shin, float upperArm, float forearm, float inward)
    {
        var hips = Add(null, LXBodyPlan.PelvisAt, LXBodyPlan.PelvisAt, Quaternion.Identity);
        var chest = Add(hips, new(0, LXBodyPlan.Waist, 0), LXBodyPlan.ChestAt, Rotations.Euler(lean, 0, 0));
        Add(chest, new(0, LXBodyPlan.Neck, 0), LXBodyPlan.HeadAt, Quaternion.Identity);
        for (var side = -1; side <= 1; side += 2)
        {
            var arm = Add(chest, new(LXBodyPlan.ShoulderSide * side, LXBodyPlan.Shoulder, 0), LXBodyPlan.UpperArmAt(side),
                Raised(upperArm, -side * inward / 2));
            var lower = Add(arm, new(LXBodyPlan.ArmSide * side, LXBodyPlan.Elbow, 0), LXBodyPlan.ForearmAt(side),
                Raised(forearm, -side * inward * 2));
            Add(lower, LXBodyPlan.WristAt(side), LXBodyPlan.HandAt(side), Raised(forearm, -side * inward));
            var leg = Add(hips, new(LXBodyPlan.HipSide * side, LXBodyPlan.Hip, 0), LXBodyPlan.ThighAt(side), Raised(thigh, side * 5));
            var calf = Add(leg, new(LXBodyPlan.HipSide * side, LXBodyPlan.Knee, 0), LXBodyPlan.ShinAt(side), Raised(shin, 0));
            Add(calf, new(LXBodyPlan.HipSide * side, LXBodyPlan.Ankle, 0), LXBodyPlan.FootAt(side), Quaternion.Identity);
        }
    }

    static Quaternion Raised(float degrees, float outward) => Rotations.Euler(0, outward, 0) * Rotations.Euler(-degrees, 0, 0);

    /// <param name="Before">Where it is in the resting body.</param>
    readonly record struct Limb(Vector3 Before, Vector3 At, Quaternion Turn);

    /// <summary>A part of the resting body, turned about the joint by which it hangs on another.</summary>
    Limb Add(Limb? on, Vector3 joint, Vector3 centre, Quaternion turn)
    {
        var hangs = on is { } above ? above.At + above.Turn * (joint - above.Before) : Vector3.Zero;
        var at = hangs + turn * (centre - joint);
        Parts.Add((at, turn));
        return new(centre, at, turn);
    }

    /// <summary>Puts a whole body there.</summary>
    public void Pose(LXSkeleton body, Vector3 hips, Quaternion turn)
    {
        for (var i = 0; i < body.Parts.Count; i++)
            body.Parts[i].Node.SetPose(hips + turn * Parts[i].At, turn * Parts[i].Turn);
    }
}
