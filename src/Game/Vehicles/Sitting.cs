namespace Lorvex;

/// <summary>How somebody sits or stands in a vehicle: where all parts of his body are, seen from the middle of his hips.</summary>
public sealed class Sitting
{
    /// <summary>In the order of <see cref="LXSkeleton.Parts"/>.</summary>
    public readonly List<(Vector3 At, Quaternion Turn)> Parts = [];

    /// <summary>Hands on the wheel, on the knees, on a gun; and as one steps out of the door.</summary>
    public static readonly Sitting
        Driving = new(lean: -8, thigh: 80, shin: -6, upperArm: 44, forearm: 84, inward: 5),
        Riding = new Sitting(lean: -6, thigh: 84, shin: 6, upperArm: 20, forearm: 62, inward: 8).OnKnees(),
        Gunning = new(lean: 4, thigh: 4, shin: -4, upperArm: 6, forearm: 116, inward: 13),
        Standing = new(0, 0, 0, 0, 0, 0);

    // Places in Parts: the first of a side's six is its upper arm, the fourth its thigh.
    const int Chest = 1;
    const int Head = 2;
    const int Sides = 3;
    const int OfSide = 6;
    const int Thigh = 3;

    /// <summary>
    /// Degrees: how far the trunk leans forward, and how far each limb is raised forward from hanging down; hands come together by the
    /// last.
    /// </summary>
    Sitting(float lean, float thigh, float shin, float upperArm, float forearm, float inward)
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

    Sitting(IEnumerable<(Vector3, Quaternion)> parts) => Parts.AddRange(parts);

    /// <summary>
    /// The same with both feet on a floor so far below the hips, in metres: the lower one sits, the farther ahead they are.
    /// </summary>
    internal Sitting OnFloor(float below)
    {
        const float stretched = 0.6f;
        const float upright = 0.36f;
        const float low = 0.3f;
        const float high = 0.46f;
        var sits = new Sitting(Parts);
        var ahead = float.Lerp(stretched, upright, Math.Clamp((below - low) / (high - low), 0, 1));
        for (var side = 0; side < 2; side++)
        {
            var first = Sides + OfSide * side + Thigh;
            var sx = side == 0 ? -1 : 1;
            var hip = new Vector3(LXBodyPlan.HipSide * sx, LXBodyPlan.Hip - LXBodyPlan.PelvisAt.Y, 0);
            var ankle = new Vector3(0.13f * sx, LXBodyPlan.Ankle - below, ahead);
            var knee = Limb.Joint(hip, ref ankle, LXBodyPlan.ThighLength, LXBodyPlan.ShinLength, new(0.12f * sx, 1, 0.2f));
            var thigh = Rotations.FromTo(-Vector3.UnitY, knee - hip);
            var shin = Rotations.FromTo(-Vector3.UnitY, ankle - knee);
            var foot = Rotations.Euler(0, 6 * sx, 0);
            sits.Parts[first] = ((hip + knee) / 2, thigh);
            sits.Parts[first + 1] = ((knee + ankle) / 2, shin);
            sits.Parts[first + 2] = (ankle + foot * (LXBodyPlan.FootAt(0) - new Vector3(0, LXBodyPlan.Ankle, 0)), foot);
        }
        return this == Riding ? sits.OnKnees() : sits;
    }

    static Quaternion Raised(float degrees, float outward) => Rotations.Euler(0, outward, 0) * Rotations.Euler(-degrees, 0, 0);

    /// <param name="Before">Where it is in the resting body.</param>
    readonly record struct Resting(Vector3 Before, Vector3 At, Quaternion Turn);

    /// <summary>A part of the resting body, turned about the joint by which it hangs on another.</summary>
    Resting Add(Resting? on, Vector3 joint, Vector3 centre, Quaternion turn)
    {
        var hangs = on is { } above ? above.At + above.Turn * (joint - above.Before) : Vector3.Zero;
        var at = hangs + turn * (centre - joint);
        Parts.Add((at, turn));
        return new(centre, at, turn);
    }

    /// <summary>Puts a whole body there.</summary>
    /// <param name="trunk">How the ride bends it at its waist, and where it turns its head.</param>
    public void Pose(LXSkeleton body, Vector3 hips, Quaternion turn, Quaternion? trunk = null, Quaternion? head = null)
    {
        var waist = new Vector3(0, LXBodyPlan.Waist - LXBodyPlan.PelvisAt.Y, 0);
        for (var i = 0; i < body.Parts.Count; i++)
        {
            var (at, turned) = Parts[i];
            if (trunk is { } bent && (i is Chest or Head || (i - Sides) % OfSide < Thigh && i >= Sides))
            {
                at = waist + bent * (at - waist);
                turned = bent * turned;
            }
            if (i == Head && head is { } looks) turned *= looks;
            body.Parts[i].Node.SetPose(hips + turn * at, turn * turned);
        }
    }

    // ---- hands that hold something ----

    // A passenger's hands lie on his thighs, so far toward the knees and so much above the bone, in metres.
    const float AlongThigh = 0.6f;
    const float OnThigh = 0.1f;

    Sitting OnKnees()
    {
        for (var side = 0; side < 2; side++)
        {
            var first = Sides + OfSide * side;
            var sx = side == 0 ? -1 : 1;
            var (middle, turn) = Parts[first + Thigh];
            var ahead = turn * -Vector3.UnitY;
            var wrist = middle + ahead * ((AlongThigh - 0.5f) * LXBodyPlan.ThighLength) + Vector3.UnitY * OnThigh;
            // the palm lies flat: thumbs look at each other
            var hand = LXSkin.Hand(ahead - 0.2f * sx * Vector3.UnitX, -sx * Vector3.UnitX);
            var arm = new Arm(Parts[Chest].At, Parts[Chest].Turn, side, wrist, hand, new(0.9f * sx, -0.5f, -0.4f));
            Parts[first] = arm.Upper;
            Parts[first + 1] = arm.Lower;
            Parts[first + 2] = arm.Hand;
        }
        return this;
    }

    /// <summary>One of his hands takes hold of something; its arm follows.</summary>
    /// <param name="hand">How the hand is turned.</param>
    /// <param name="elbow">Where the elbow hangs.</param>
    public static void Reach(LXSkeleton body, int side, Vector3 wrist, Quaternion hand, Vector3 elbow)
    {
        var arm = new Arm(body.Chest.Node.Position, body.Chest.Node.Rotation, side, wrist, hand, elbow);
        var first = Sides + OfSide * side;
        body.Parts[first].Node.SetPose(arm.Upper.At, arm.Upper.Turn);
        body.Parts[first + 1].Node.SetPose(arm.Lower.At, arm.Lower.Turn);
        body.Parts[first + 2].Node.SetPose(arm.Hand.At, arm.Hand.Turn);
    }

    /// <summary>The three parts of an arm that hangs on a chest and has its wrist there, or as near as it reaches.</summary>
    readonly struct Arm
    {
        public readonly (Vector3 At, Quaternion Turn) Upper, Lower, Hand;

        public Arm(Vector3 chest, Quaternion trunk, int side, Vector3 wrist, Quaternion hand, Vector3 elbow)
        {
            var sx = side == 0 ? -1 : 1;
            var shoulderAt = new Vector3(LXBodyPlan.ShoulderSide * sx, LXBodyPlan.Shoulder, 0);
            var elbowAt = new Vector3(LXBodyPlan.ArmSide * sx, LXBodyPlan.Elbow, 0);
            var wristAt = LXBodyPlan.WristAt(sx);
            var shoulder = chest + trunk * (shoulderAt - LXBodyPlan.ChestAt);
            var joint = Limb.Joint(shoulder, ref wrist, Vector3.Distance(shoulderAt, elbowAt), Vector3.Distance(elbowAt, wristAt), elbow);
            var upper = Rotations.FromTo(trunk * (elbowAt - shoulderAt), joint - shoulder) * trunk;
            var lower = Rotations.FromTo(upper * (wristAt - elbowAt), wrist - joint) * upper;
            Upper = (shoulder + upper * (LXBodyPlan.UpperArmAt(sx) - shoulderAt), upper);
            Lower = (joint + lower * (LXBodyPlan.ForearmAt(sx) - elbowAt), lower);
            Hand = (wrist + hand * (LXBodyPlan.HandAt(sx) - wristAt), hand);
        }
    }
}
