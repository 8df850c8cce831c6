namespace Lorvex;

/// <summary>
/// Where the fifteen parts of a body are in the world, and how they are turned, numbered as in the moves. It is put together
/// from the hips outward, each part on the one before it. Whoever walks, sits, waves or is shown by another machine has one.
/// </summary>
public sealed class Pose
{
    public readonly Vector3[] Places = new Vector3[LXMoveLib.Bones];
    public readonly Quaternion[] Turns = new Quaternion[LXMoveLib.Bones];

    /// <summary>Of a pair: -1 for the left one, 1 for the right one.</summary>
    public static float Side(int side) => side == 0 ? -1 : 1;

    /// <summary>A point of the body plan, carried along by a part.</summary>
    Vector3 OnPart(int part, Vector3 partAt, Vector3 point) => Places[part] + Turns[part] * (point - partAt);

    public Vector3 Waist => OnPart(LXMoveLib.Pelvis, LXBodyPlan.PelvisAt, new(0, LXBodyPlan.Waist, 0));
    public Vector3 Neck => OnPart(LXMoveLib.Chest, LXBodyPlan.ChestAt, new(0, LXBodyPlan.Neck, 0));
    public Vector3 HipJoint(int side) =>
        OnPart(LXMoveLib.Pelvis, LXBodyPlan.PelvisAt, new(Side(side) * LXBodyPlan.HipSide, LXBodyPlan.Hip, 0));
    public Vector3 Shoulder(int side) =>
        OnPart(LXMoveLib.Chest, LXBodyPlan.ChestAt, new(Side(side) * LXBodyPlan.ShoulderSide, LXBodyPlan.Shoulder, 0));

    // ---- putting it together ----

    /// <summary>By the middle between the two hip joints.</summary>
    public void PutPelvis(Vector3 hips) =>
        Places[LXMoveLib.Pelvis] = hips + Turns[LXMoveLib.Pelvis] * (LXBodyPlan.PelvisAt - new Vector3(0, LXBodyPlan.Hip, 0));

    public void PutChest(Quaternion turn)
    {
        Places[LXMoveLib.Chest] = Waist + turn * (LXBodyPlan.ChestAt - new Vector3(0, LXBodyPlan.Waist, 0));
        Turns[LXMoveLib.Chest] = turn;
    }

    public void PutHead(Quaternion turn)
    {
        Places[LXMoveLib.Head] = Neck + turn * (LXBodyPlan.HeadAt - new Vector3(0, LXBodyPlan.Neck, 0));
        Turns[LXMoveLib.Head] = turn;
    }

    /// <summary>Turns chest and head about the waist, where they hang on the hips.</summary>
    public void Bend(Quaternion turn)
    {
        var waist = Waist;
        for (var part = LXMoveLib.Chest; part <= LXMoveLib.Head; part++)
        {
            Places[part] = waist + turn * (Places[part] - waist);
            Turns[part] = turn * Turns[part];
        }
    }

    /// <summary>From hip to ankle; the foot is turned already.</summary>
    public void PutLeg(int side, Vector3 ankle)
    {
        var thigh = LXMoveLib.Thigh + side;
        var shin = LXMoveLib.Shin + side;
        var foot = LXMoveLib.Foot + side;
        var sx = Side(side);
        // a knee bends to where it looks, and a little to where the toes point
        var hip = HipJoint(side);
        var front = Turns[thigh].Forward + Turns[foot].Forward * 0.5f;
        var knee = Limb.Joint(hip, ref ankle, LXBodyPlan.ThighLength, LXBodyPlan.ShinLength, front, soft: 0.01f);
        // both bones turn about the same hinge
        var hinge = Vector3.Cross(hip - ankle, front);
        Turns[thigh] = Along(hip - knee);
        Turns[shin] = Along(knee - ankle);
        Places[thigh] = hip + Turns[thigh] * (LXBodyPlan.ThighAt(sx) - new Vector3(sx * LXBodyPlan.HipSide, LXBodyPlan.Hip, 0));
        Places[shin] = knee + Turns[shin] * (LXBodyPlan.ShinAt(sx) - new Vector3(sx * LXBodyPlan.HipSide, LXBodyPlan.Knee, 0));
        Places[foot] = ankle + Turns[foot] * (LXBodyPlan.FootAt(sx) - new Vector3(sx * LXBodyPlan.HipSide, LXBodyPlan.Ankle, 0));

        Quaternion Along(Vector3 up) => Rotations.Look(Vector3.Cross(hinge, up), up);
    }

    /// <summary>From shoulder to hand; the elbow hangs down, outward and back.</summary>
    /// <param name="ahead">The way he faces.</param>
    /// <param name="tucked">0..1: the elbows are drawn in, as one does with a weapon.</param>
    public void PutArm(int side, Vector3 hand, Vector3 ahead, float tucked = 0)
    {
        var sx = Side(side);
        var shoulder = Shoulder(side);
        var chest = Turns[LXMoveLib.Chest];
        Vector3 shoulderAt = new(LXBodyPlan.ShoulderSide * sx, LXBodyPlan.Shoulder, 0),
            elbowAt = new(LXBodyPlan.ArmSide * sx, LXBodyPlan.Elbow, 0);
        var restUpper = elbowAt - shoulderAt;
        var restLower = LXBodyPlan.HandAt(sx) - elbowAt;
        // the elbow: behind him when the arm hangs, below a weapon, in front of the chest when the hand is on its other side
        var hanging = MathF.Pow(Math.Clamp((shoulder.Y - hand.Y) / 0.6f, 0, 1), 2);
        var across = Math.Clamp((Vector3.Dot(shoulder - hand, chest.Right) * sx - 0.15f) / 0.2f, 0, 1);
        var down = 0.5f + (side == 0 ? 0.4f : 0.1f) * tucked;
        var aside = (1 - 0.75f * hanging) * (1 - (side == 0 ? 0.75f : 0.1f) * tucked);
        var back = 0.25f + 0.75f * hanging;
        var bend = -Vector3.UnitY * down + chest.Right * (sx * aside) - ahead * float.Lerp(back, -1.2f, across);
        var elbow = Limb.Joint(shoulder, ref hand, restUpper.Length(), restLower.Length(), bend);

        var upper = elbow - shoulder;
        var hint = (hand - elbow).OnPlane(upper);
        if (hint.LengthSquared() < 1e-4f) hint = ahead.OnPlane(upper);
        var arm = Rotations.Look(upper, hint) * Rotations.Look(restUpper, Vector3.UnitZ.OnPlane(restUpper)).Inverted;
        var forearm = Rotations.FromTo(arm * restLower, hand - elbow) * arm;

        Put(LXMoveLib.UpperArm, arm, shoulder, LXBodyPlan.UpperArmAt(sx) - shoulderAt);
        Put(LXMoveLib.Forearm, forearm, elbow, LXBodyPlan.ForearmAt(sx) - elbowAt);
        Put(LXMoveLib.Hand, forearm, elbow, restLower);

        void Put(int part, Quaternion turn, Vector3 joint, Vector3 from)
        {
            Turns[part + side] = turn;
            Places[part + side] = joint + turn * from;
        }
    }

    // ---- as a whole ----

    public void Copy(Pose other)
    {
        other.Places.CopyTo(Places, 0);
        other.Turns.CopyTo(Turns, 0);
    }

    /// <summary>As a body stands just now.</summary>
    public void Read(ReadOnlySpan<LXBone> parts)
    {
        for (var i = 0; i < parts.Length; i++)
        {
            Places[i] = parts[i].Rigid.Position;
            Turns[i] = parts[i].Rigid.Rotation;
        }
    }

    public void Shift(Vector3 offset)
    {
        foreach (ref var place in Places.AsSpan()) place += offset;
    }

    /// <summary>On the way here from another pose. Above the hips each part hangs on the one before it, so that no joint opens.</summary>
    public void ComeFrom(Pose other, float share, ReadOnlySpan<LXBone> parts)
    {
        for (var i = 0; i < parts.Length; i++)
        {
            Turns[i] = Rotations.Slerp(other.Turns[i], Turns[i], share);
            if (i is >= LXMoveLib.Chest and < LXMoveLib.Thigh && parts[i] is { Lost: false, Joint: { } joint })
            {
                var on = i == LXMoveLib.Chest ? LXMoveLib.Pelvis : i < LXMoveLib.Forearm ? LXMoveLib.Chest : i - 2;
                Places[i] = Places[on] + Turns[on] * joint.ToAnchor - Turns[i] * joint.Anchor;
            }
            else Places[i] = Vector3.Lerp(other.Places[i], Places[i], share);
        }
    }
}
