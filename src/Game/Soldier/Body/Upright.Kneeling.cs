namespace Lorvex;

/// <summary>Who crouches by muscle alone and stands still goes down on one knee.</summary>
public sealed partial class Upright
{
    /// <summary>Height of the pelvis of somebody who kneels.</summary>
    const float KneelHeight = 0.5f;

    /// <summary>0..1: how far he is down.</summary>
    float kneel;

    /// <summary>The side of the knee on the ground.</summary>
    int kneeling = 1;

    /// <summary>Where his feet are then.</summary>
    readonly Vector3[] knelt = new Vector3[2];

    void Kneel(float dt)
    {
        var wants = man.Steering.Crouched > 0.6f && man.Steering.Wanted.Flat.Length() < 0.35f
            && man.Phase == LXBodyPhase.Walking && swinging < 0 && man.Skeleton.SupportStrength > 0.5f
            && MathF.Min(man.Skeleton.LegStrength(0), man.Skeleton.LegStrength(1)) > 0.4f;
        if (wants && kneel <= 0) ChooseKnee();
        kneel = Smooth.Toward(kneel, wants ? 1 : 0, (wants ? 2.4f : 3.2f) * dt);
        if (kneel <= 0) return;
        for (var side = 0; side < 2; side++) footGoals[side] = Vector3.Lerp(planted[side], knelt[side], Smooth.Step(kneel));
        // he gets up from where he knelt
        if (kneel >= 1) planted[1 - kneeling] = knelt[1 - kneeling];
    }

    /// <summary>That of the foot which is behind, else the right one.</summary>
    void ChooseKnee()
    {
        var pelvis = man.Skeleton.Pelvis.Rigid.Position;
        var ahead = man.Heading.Forward;
        kneeling = Vector3.Dot(ahead, planted[1] - planted[0]) > 0.12f ? 0 : 1;
        for (var side = 0; side < 2; side++)
        {
            var at = pelvis + man.Heading * new Vector3(0.12f * Pose.Side(side), 0, side == kneeling ? -0.39f : 0.36f);
            knelt[side] = at with { Y = man.GroundAt(at) + FootLift };
        }
    }
}
