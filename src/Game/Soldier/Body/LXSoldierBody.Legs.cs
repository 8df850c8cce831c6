namespace Lorvex;

/// <summary>Hips and legs above feet that stand where they stand.</summary>
public sealed partial class LXSoldierBody
{
    const float LegLength = LXBodyPlan.ThighLength + LXBodyPlan.ShinLength;

    /// <summary>A leg this long stands without being locked.</summary>
    const float EasyReach = LegLength * 0.99f;

    /// <summary>How far the hips come down so that the legs reach.</summary>
    float hipDrop;

    /// <summary>0..1: legs hang in the air, 0 as soon as he is back on the ground.</summary>
    float hanging;

    readonly Vector3[] ankles = new Vector3[2];

    readonly float[] toeBends = new float[2];

    /// <summary>Degrees by which the toes of a shoe are bent up: they lie on the ground while the heel leaves it.</summary>
    public float ToeBend(int side) => Animated ? toeBends[side] : 0;

    static float Side(int side) => side == 0 ? -1 : 1;

    /// <summary>A point of the body plan, carried along by a part.</summary>
    Vector3 OnPart(int part, Vector3 partAt, Vector3 point) => places[part] + turns[part] * (point - partAt);

    Vector3 HipJoint(int side) => OnPart(LXMoveLib.Pelvis, LXBodyPlan.PelvisAt, new(Side(side) * LXBodyPlan.HipSide, LXBodyPlan.Hip, 0));

    void PoseLegs(Vector3 hips, float speed, float dt)
    {
        var hung = hanging;
        hanging = airTime > 0.12f ? flight : 0;
        if (hung > 0 && hanging <= 0) CatchGround();
        MoveFeet(speed, dt);
        // between the heights of both feet, so that stairs don't shake him
        hips.Y += Math.Clamp((feet[0].Place.Y + feet[1].Place.Y) / 2 - root.Y, -0.3f, 0.3f) * (1 - hanging);
        // over the foot that stands
        var sway = Sway(0) - Sway(1);
        hips += heading.Right * (0.035f * sway) - Vector3.UnitY * (0.012f * MathF.Abs(sway));
        places[LXMoveLib.Pelvis] = hips + turns[LXMoveLib.Pelvis] * (LXBodyPlan.PelvisAt - new Vector3(0, LXBodyPlan.Hip, 0));

        var missing = 0f;
        for (var side = 0; side < 2; side++)
        {
            var hip = HipJoint(side);
            var free = hip - turns[LXMoveLib.Thigh + side] * Vector3.UnitY * LXBodyPlan.ThighLength - turns[LXMoveLib.Shin + side] * Vector3.UnitY * LXBodyPlan.ShinLength;
            ankles[side] = Vector3.Lerp(Stand(side, hip), free, hanging);
            missing = MathF.Max(missing, Vector3.Distance(ankles[side], hip) - EasyReach);
        }
        // down quickly, up again slowly
        missing = Math.Clamp(missing, 0, 0.38f);
        hipDrop += (missing - hipDrop) * Smooth.Share(missing > hipDrop ? 60 : 10, dt);
        places[LXMoveLib.Pelvis].Y -= hipDrop;
        for (var side = 0; side < 2; side++) PutLeg(side, ankles[side]);

        float Sway(int side) => feet[side].Own ? MathF.Sin(MathF.PI * feet[side].Done) : 0;
    }

    /// <summary>Turns the foot as it stands; where its ankle then is comes back.</summary>
    Vector3 Stand(int side, Vector3 hip)
    {
        ref var foot = ref feet[side];
        var ground = Rotations.FromTo(Vector3.UnitY, foot.Normal);
        var flat = ground * Rotations.Euler(0, foot.Turn, 0);
        var sole = foot.Place + ground * new Vector3(0, LXBodyPlan.Ankle + foot.Lift, 0);

        var ankle = Rolled(foot.Roll);
        // the heel of a leg that is left behind comes up before the hips must come down
        if (foot.Planted && foot.Roll >= 0 && Vector3.Distance(ankle, hip) > EasyReach && Vector3.Dot(hip - ankle, flat.Forward) > 0)
        {
            var (low, high) = (foot.Roll, MathF.Max(foot.Roll, 50));
            for (var i = 0; i < 6; i++)
                if (Vector3.Distance(Rolled((low + high) / 2), hip) > EasyReach) low = (low + high) / 2;
                else high = (low + high) / 2;
            foot.Roll = high;
            ankle = Rolled(high);
        }
        turns[LXMoveLib.Foot + side] = Rotations.Slerp(flat * Rotations.Euler(foot.Roll, 0, 0), turns[LXMoveLib.Foot + side], hanging);
        toeBends[side] = MathF.Max(0, foot.Roll - MathF.Asin(Math.Clamp(foot.Lift * 10, 0, 1)) * Angles.ToDegrees) * (1 - hanging);
        return ankle;

        Vector3 Rolled(float roll)
        {
            var pivot = LXMoveLib.Tread.Pivot(roll);
            return sole + flat * (pivot - Rotations.Euler(roll, 0, 0) * pivot);
        }
    }

    void PutLeg(int side, Vector3 ankle)
    {
        var (thigh, shin, foot, sx) = (LXMoveLib.Thigh + side, LXMoveLib.Shin + side, LXMoveLib.Foot + side, Side(side));
        // a knee bends to where it looks, and a little to where the toes point
        var (hip, front) = (HipJoint(side), turns[thigh].Forward + turns[foot].Forward * 0.5f);
        var knee = Limb.Joint(hip, ref ankle, LXBodyPlan.ThighLength, LXBodyPlan.ShinLength, front, soft: 0.01f);
        // both bones turn about the same hinge
        var hinge = Vector3.Cross(hip - knee, front);
        turns[thigh] = Along(hip - knee);
        turns[shin] = Along(knee - ankle);
        places[thigh] = hip + turns[thigh] * (LXBodyPlan.ThighAt(sx) - new Vector3(sx * LXBodyPlan.HipSide, LXBodyPlan.Hip, 0));
        places[shin] = knee + turns[shin] * (LXBodyPlan.ShinAt(sx) - new Vector3(sx * LXBodyPlan.HipSide, LXBodyPlan.Knee, 0));
        places[foot] = ankle + turns[foot] * (LXBodyPlan.FootAt(sx) - new Vector3(sx * LXBodyPlan.HipSide, LXBodyPlan.Ankle, 0));

        Quaternion Along(Vector3 up) => Rotations.Look(Vector3.Cross(hinge, up), up);
    }
}
