namespace Lorvex;

/// <summary>Walking by muscle alone: where his feet stand, when the next step is due, and where it goes.</summary>
public sealed partial class Upright
{
    /// <summary>Metres from the ground to the middle of a foot that stands.</summary>
    const float FootLift = 0.065f;

    static readonly PhysicsMaterial swingingSole = new()
    {
        StaticFriction = 0.05f, Friction = 0.03f, FrictionCombine = Combine.Least, BounceCombine = Combine.Least,
    };

    readonly Vector3[] planted = new Vector3[2], footGoals = new Vector3[2], lastGoals = new Vector3[2];

    /// <summary>Each foot rests on something.</summary>
    internal readonly bool[] Feels = new bool[2];

    /// <summary>The foot in the air, -1 none, and the one whose turn it is.</summary>
    int swinging = -1, nextFoot;

    Vector3 liftedFrom, stepTo;

    /// <summary>Seconds since he lifted the foot, and until it should stand.</summary>
    float stepTime, stepSeconds;

    /// <summary>How high the foot comes, and how much of that is for an edge in its way.</summary>
    float stepRise, stepClearance;

    /// <summary>By his clock: no step before, and the last one that saved him from falling.</summary>
    float nextStep, lastCatch;

    /// <summary>Metres from the middle of his weight to the middle between his feet.</summary>
    public float BalanceError { get; private set; }

    internal void ReplantFeet()
    {
        Land(swinging, 0.25f);
        for (var side = 0; side < 2; side++)
        {
            var foot = man.Skeleton.Feet[side].Rigid.Position;
            planted[side] = footGoals[side] = lastGoals[side] = foot with { Y = man.GroundAt(foot) + FootLift };
        }
    }

    /// <summary>False when he misses his step and falls.</summary>
    bool TakeSteps(float dt)
    {
        for (var side = 0; side < 2; side++)
            if (side != swinging)
                footGoals[side] = planted[side];
        Kneel(dt);
        if (swinging >= 0)
        {
            if (!Swing(dt)) return false;
        }
        else if (kneel <= 0 && man.Age > nextStep) ChooseStep();
        for (var side = 0; side < 2; side++) PullFoot(side, side == swinging ? 1 : 0.65f, dt);
        return true;
    }

    bool Swing(float dt)
    {
        stepTime += dt;
        var done = Math.Clamp(stepTime / stepSeconds, 0, 1);
        var along = Smooth.Step(done);
        // early at its height where there is an edge to clear
        var up = stepClearance > 0.01f ? Smooth.Step(1.8f * done) : along;
        footGoals[swinging] = Vector3.Lerp(liftedFrom, stepTo, along) with
        {
            Y = float.Lerp(liftedFrom.Y, stepTo.Y, up) + stepRise * MathF.Sin(MathF.PI * MathF.Pow(done, 0.8f)),
        };
        if (done >= 1 && (Feels[swinging] || FootDown(swinging)))
        {
            var foot = man.Skeleton.Feet[swinging].Rigid.Position;
            planted[swinging] = footGoals[swinging] = foot with { Y = man.GroundAt(foot) + FootLift };
            LXAudio.Footstep(foot, man.Skeleton.Pelvis.Rigid.Velocity.Flat.Length(), man.Steering.Crouched);
            man.StepsTaken++;
            Land(swinging, 0.04f);
        }
        else if (stepTime > stepSeconds + 0.35f)
        {
            // it found no ground: once he can catch himself
            var stumbles = BalanceError > (man.Played ? 0.95f : 0.8f);
            if (man.Skeleton.Pelvis.Node.Up.Y < 0.5f || stumbles && man.Age - lastCatch < 0.6f)
            {
                man.FallReason = $"missed step (balance {BalanceError:0.00})";
                man.Enter(LXBodyPhase.Falling);
                return false;
            }
            if (stumbles) lastCatch = man.Age;
            Land(swinging, stumbles ? 0 : 0.05f);
        }
        return true;
    }

    bool FootDown(int side) => man.Skeleton.Feet[side].Shape.Bounds.Min.Y - man.GroundAt(man.Skeleton.Feet[side].Rigid.Position) < 0.045f;

    /// <summary>The foot is down, and the other one may go after so many seconds.</summary>
    void Land(int side, float pause)
    {
        nextStep = man.Age + pause;
        if (side < 0) return;
        man.Skeleton.Feet[side].Shape.Material = LXSkeleton.Contact(sole: true);
        nextFoot = 1 - side;
        swinging = -1;
    }

    void ChooseStep()
    {
        var pelvis = man.Skeleton.Pelvis.Rigid.Position;
        // the foot on the side to which he goes or tips is first
        var way = man.Steering.Wanted.Flat + 0.5f * man.Skeleton.CenterVelocity.Flat;
        if (way.Length() > 0.05f && Feels[0] && Feels[1] && Vector3.Dot(man.Heading.Right, way.Normalised) is var aside
            && MathF.Abs(aside) > 0.35f)
            nextFoot = aside > 0 ? 1 : 0;
        var home = pelvis + man.Heading * new Vector3(0.13f * Pose.Side(nextFoot), 0, 0.06f);
        var off = (pelvis - (planted[0] + planted[1]) / 2).Flat.Length();
        if (Feels[1 - nextFoot]
            && ((home - planted[nextFoot]).Flat.Length() > 0.19f || off > 0.14f || man.Steering.Wanted.Length() > 0.12f))
            BeginStep(home);
    }

    void BeginStep(Vector3 home)
    {
        swinging = nextFoot;
        stepTime = 0;
        liftedFrom = man.Skeleton.Feet[swinging].Rigid.Position;
        man.Skeleton.Feet[swinging].Shape.Material = swingingSole;

        // steps come faster with speed; a weak leg swings longer, and a weak one isn't stood on for long
        var speed = man.Steering.Wanted.Length();
        var cadence = 1.75f + 1.35f * MathF.Min(speed / 3, 1);
        stepSeconds = 0.86f / cadence + 0.12f * (1 - man.Skeleton.LegStrength(swinging));
        stepSeconds *= 1 - 0.18f * Math.Clamp(1 - man.Skeleton.LegStrength(1 - swinging), 0, 1);
        // farther where he drifts to
        var drift = ((man.Skeleton.CenterVelocity - man.Steering.Wanted).Flat * 0.2f).Clamped(0.24f);
        var running = Math.Clamp((speed - man.WalkSpeed) / MathF.Max(man.RunSpeed - man.WalkSpeed, 0.3f), 0, 1);
        stepTo = home + man.Steering.Wanted * MathF.Max(stepSeconds + 0.5f / cadence * (0.85f + 0.15f * running), 0.26f) + drift;
        stepTo.Y = man.GroundAt(stepTo) + FootLift;
        stepRise = 0.1f + 0.07f * Math.Clamp(speed / man.RunSpeed, 0, 1);
        LookAhead();
        stepRise = MathF.Min(stepRise + stepClearance, 0.42f);
    }

    /// <summary>Over what is low, up to what is high, and half-way up where the step is too much for one.</summary>
    void LookAhead()
    {
        const float Highest = 0.4f;
        var top = MathF.Max(liftedFrom.Y, stepTo.Y);
        var bump = top - FootLift;
        for (var i = 1; i <= 3; i++) bump = MathF.Max(bump, man.GroundAt(Vector3.Lerp(liftedFrom, stepTo, 0.25f * i)));
        stepClearance = Math.Clamp(bump + FootLift - top + 0.6f * MathF.Abs(stepTo.Y - liftedFrom.Y), 0, 0.25f);

        var from = liftedFrom + Vector3.UnitY * 0.13f;
        var way = stepTo - liftedFrom;
        if (way.Length() > 0.05f && Physics.Sphere(from, 0.07f, way.Normalised, way.Length(), out var edge, LXLayers.Ground)
            && edge.Normal.Y < 0.6f && !edge.Collider.Body)
        {
            var over = edge.Point + way.Normalised * 0.06f + Vector3.UnitY * 0.7f;
            var height = (Physics.Ray(over, -Vector3.UnitY, 0.9f, out var upper, LXLayers.Ground) ? upper.Point.Y : edge.Point.Y)
                + 0.09f - top;
            if (height < Highest) stepClearance = Math.Clamp(height, stepClearance, Highest);
            else
            {
                stepTo = edge.Point - way.Normalised * 0.2f;
                stepTo.Y = man.GroundAt(stepTo) + FootLift;
            }
        }
        if (stepTo.Y - liftedFrom.Y <= 0.45f) return;
        stepTo = Vector3.Lerp(liftedFrom, stepTo, 0.35f);
        stepTo.Y = MathF.Min(man.GroundAt(stepTo) + FootLift, liftedFrom.Y + 0.3f);
        stepClearance = MathF.Min(stepClearance, 0.15f);
    }

    void PullFoot(int side, float strength, float dt)
    {
        var foot = man.Skeleton.Feet[side];
        var speed = ((footGoals[side] - lastGoals[side]) / dt).Clamped(8);
        lastGoals[side] = footGoals[side];
        if (foot.Lost) return;
        var pull = (160 * (footGoals[side] - foot.Rigid.Position) + 23 * (speed - foot.Rigid.Velocity)).Clamped(75);
        foot.Rigid.AddForce(pull * (strength * (man.IsGrounded ? 1 : 0.15f) * man.Skeleton.LegStrength(side)), Push.Acceleration);
    }
}
