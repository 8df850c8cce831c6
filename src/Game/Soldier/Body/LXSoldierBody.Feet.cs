namespace Lorvex;

/// <summary>
/// Feet of a soldier who stands or goes slowly: each stays where it is until the body has left it behind, then it steps.
/// Only seen soldiers care.
/// </summary>
public sealed partial class LXSoldierBody
{
    struct Foot
    {
        /// <summary>Where it stands, where it set out from, where it is, and where it would stand now.</summary>
        public Vector3 Planted, From, Now, Rest;

        public Quaternion Turn, TurnFrom, RestTurn;
        public bool Locked;
    }

    readonly Foot[] feet = new Foot[2];

    bool plants;

    /// <summary>0 clips move the feet, 1 they stay planted.</summary>
    float planting;

    /// <summary>The foot in the air, and the last one that was; -1 none.</summary>
    int stepping = -1, lastStepped = -1;

    /// <summary>How far the step under way has come, 0..1, and its seconds.</summary>
    float stepDone, stepTime;

    /// <summary>Moves the goals of both ankles; the shift of the hips over the standing foot comes back.</summary>
    Vector3 PlantFeet(float dt, float speed, Span<Vector3> goals, Vector2 ankles)
    {
        // clips can't be played slower than this; a little slack, so that he doesn't change his mind at every step
        plants = speed < SlowestGait * (plants ? 1.08f : 0.96f) && flight <= 0 && move.Kind == MoveKind.None && !PickingUp && blendIn >= 1 && NearView(root);
        planting = Smooth.Toward(planting, plants ? 1 : 0, 6 * dt);
        if (planting <= 0.001f)
        {
            for (var side = 0; side < 2; side++) feet[side] = new Foot { Planted = goals[side], Now = goals[side], Turn = turns[LXMoveLib.Foot + side] };
            stepping = -1;
            return Vector3.Zero;
        }

        // who stands does it as the clips say; who goes puts his feet flat beside one another, each ahead of him
        var still = Math.Clamp(1 - speed / 0.3f, 0, 1);
        var lead = pace.Clamped(1) * 0.32f;
        for (var side = 0; side < 2; side++)
        {
            ref var foot = ref feet[side];
            foot.RestTurn = Straighten(turns[LXMoveLib.Foot + side], still);
            var ankle = float.Lerp(LXBodyPlan.Ankle, ankles[side], still);
            if (!foot.Locked)
            {
                (foot.Planted, foot.Turn) = (goals[side] with { Y = goals[side].Y - ankles[side] + ankle }, foot.RestTurn);
                foot.Locked = ankles[side] < 0.13f || planting > 0.6f;
            }
            var rest = Vector3.Lerp(root + heading.Right * (0.12f * Side(side)), goals[side], still) + lead;
            foot.Rest = rest with { Y = GroundUnder(rest, out _) + ankle };
            foot.Now = foot.Planted;
        }

        if (stepping < 0 && feet[0].Locked && feet[1].Locked) ChooseStep(speed);
        var sway = stepping >= 0 ? TakeStep(speed, dt) : 0;
        for (var side = 0; side < 2; side++)
        {
            goals[side] = Vector3.Lerp(goals[side], feet[side].Now, planting);
            turns[LXMoveLib.Foot + side] = Rotations.Slerp(turns[LXMoveLib.Foot + side], feet[side].Turn, planting);
        }
        return planting * (heading.Right * (sway * 0.035f) - Vector3.UnitY * (MathF.Abs(sway) * 0.012f));
    }

    /// <summary>The foot that was left behind farther; the one that stepped last has more patience.</summary>
    void ChooseStep(float speed)
    {
        var (left, right) = (Behind(0), Behind(1));
        // the faster, the longer the steps; both together decide, so that they come evenly
        if (left + right < 0.9f * speed) return;
        stepping = left >= right ? 0 : 1;
        if (MathF.Max(left, right) <= (stepping == lastStepped ? 0.2f : 0.085f))
        {
            stepping = -1;
            return;
        }
        stepDone = 0;
        stepTime = (0.34f - 0.1f * Math.Clamp(speed / 0.9f, 0, 1)) * (1 + 0.5f * Limp);
        (feet[stepping].From, feet[stepping].TurnFrom) = (feet[stepping].Planted, feet[stepping].Turn);

        float Behind(int side) => (feet[side].Rest - feet[side].Planted).Flat.Length() + 0.0022f * Rotations.Angle(feet[side].Turn, feet[side].RestTurn);
    }

    /// <summary>Which side the hips sway to comes back, -1..1.</summary>
    float TakeStep(float speed, float dt)
    {
        ref var foot = ref feet[stepping];
        stepDone = MathF.Min(stepDone + dt / MathF.Max(stepTime, 0.1f), 1);
        // up first, then ahead
        var (share, arc) = (Smooth.SofterStep(stepDone), MathF.Sin(MathF.PI * stepDone));
        foot.Now = Vector3.Lerp(foot.From, foot.Rest, share) + Vector3.UnitY * (arc * (0.07f + 0.04f * Math.Clamp(speed / 0.9f, 0, 1)));
        // the heel leaves first and lands first
        var roll = 18 * Math.Clamp(speed, 0, 1) * MathF.Sin(MathF.Tau * stepDone);
        foot.Turn = Rotations.Slerp(foot.TurnFrom, foot.RestTurn, share) * Rotations.Euler(roll, 0, 0);
        var sway = stepping == 0 ? arc : -arc;
        if (stepDone < 1) return sway;

        foot.Planted = foot.Now = foot.Rest;
        StepsTaken++;
        if (planting > 0.3f) LXAudio.Footstep(foot.Rest with { Y = root.Y }, 0.7f, crouchBlend, this);
        (lastStepped, stepping) = (stepping, -1);
        return sway;
    }
}
