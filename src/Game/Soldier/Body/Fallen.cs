namespace Lorvex;

/// <summary>The physical drive: muscles in the joints of a soldier who falls or lies.</summary>
public sealed class Fallen(LXSoldierBody man)
{
    const float FallSettle = 0.45f;
    const float FallMax = 1.6f;

    readonly LXStruggle struggle = new();
    Vector3 fallDirection;

    /// <summary>Phase time at which trunk or head met the ground; -1 before that.</summary>
    float landedAt = -1;

    internal void Toward(Vector3 direction) => fallDirection = direction;

    internal void Begin()
    {
        struggle.Begin();
        landedAt = -1;
    }

    /// <summary>Arms go out to where he falls, and give once he has landed.</summary>
    internal void Fall(float dt)
    {
        var speed = man.Skeleton.CenterVelocity;
        var chest = man.Skeleton.Chest.Node;
        var toward = speed.Flat.Length() > 0.2f ? speed.Flat : chest.Up.Flat.Length() > 0.1f ? chest.Up.Flat : fallDirection;
        fallDirection = Vectors.Slerp(fallDirection, toward.Normalised, Smooth.Share(1 / 0.12f, dt)).Normalised;
        if (man.PhaseTime > 0.12f && landedAt < 0
            && (LXSoldierBody.Supported(man.Skeleton.Chest, out _) || LXSoldierBody.Supported(man.Skeleton.Pelvis, out _)
                || LXSoldierBody.Supported(man.Skeleton.Head, out _)))
            landedAt = man.PhaseTime;

        var brace = Math.Clamp(1 - 2 * (man.PhaseTime - 0.9f), 0, 1);
        if (landedAt >= 0) brace *= Math.Clamp(1 - (man.PhaseTime - landedAt) / 0.35f, 0, 1);
        for (var side = 0; side < 2; side++)
        {
            var sx = Pose.Side(side);
            var shoulder = man.Muscles.Shoulder(side);
            var hand = shoulder + 0.58f * (0.75f * fallDirection - Vector3.UnitY * 0.55f + chest.Right * (0.25f * sx)).Normalised;
            if (man.Muscles.SolveArm(side, hand, out var arm, out var elbow)) elbow = MathF.Max(elbow, -35);
            else
            {
                arm = Rotations.Euler(-20, 0, 18 * sx);
                elbow = -30;
            }
            man.Muscles.Drive(man.Skeleton.UpperArms[side], arm, 0.05f, MathF.Max(brace, 0.06f));
            man.Muscles.Drive(man.Skeleton.Forearms[side], Rotations.Euler(elbow, 0, 0), 0.05f, MathF.Max(brace, 0.06f));
            man.Muscles.Drive(man.Skeleton.Hands[side], Rotations.Euler(18, 0, 0), 0.05f, MathF.Max(0.8f * brace, 0.06f));
            man.Muscles.Drive(man.Skeleton.Thighs[side], Rotations.Euler(-26, 0, 4 * sx), 0.06f, MathF.Max(0.45f * brace, 0.06f));
            man.Muscles.Drive(man.Skeleton.Shins[side], Rotations.Euler(40, 0, 0), 0.06f, MathF.Max(0.45f * brace, 0.06f));
            man.Muscles.Drive(man.Skeleton.Feet[side], man.Skeleton.Feet[side].RestRelative, 0.06f, 0.06f);
        }
        // the chin goes to the chest when he falls on his back
        var forward = Vector3.Dot(fallDirection, chest.Forward.Flat.Normalised);
        man.Muscles.Drive(man.Skeleton.Head, Rotations.Euler(forward < -0.3f ? 34 : forward > 0.3f ? -24 : 14, 0, 0), 0.06f,
            MathF.Max(0.9f * brace, 0.1f));
        man.Muscles.Drive(man.Skeleton.Chest, Rotations.Euler(forward < -0.3f ? 18 : 4, 0, 0), 0.08f, MathF.Max(0.55f * brace, 0.06f));

        man.Skeleton.TipOver(man.Id & 1);
        if (man.PhaseTime > FallSettle && man.IsGrounded && ((landedAt >= 0 && speed.Length() < 1.6f) || man.PhaseTime > FallMax))
            man.Enter(LXBodyPhase.OnGround);
    }

    internal void Lie()
    {
        if (man.CanStand && man.IsGrounded && man.PhaseTime > (man.Played ? PlayersWait : GroundWait) + recoveryRetry / 2)
        {
            rising.Begin(man.Muscles, man.Id & 1);
            man.Muscles.Gather();
            man.Enter(LXBodyPhase.Tucking);
            return;
        }
        if (man.PhaseTime < 2) man.Skeleton.TipOver(man.Id & 1);
        // who is dragged away lets himself be dragged
        var restless = LXHealth.IsDragged(man.Brain) ? 0 : struggle.Strength;
        if (restless > 0.01f)
        {
            LXStruggle.Writhe(man.Muscles, man.Id, restless);
            return;
        }
        for (var side = 0; side < 2; side++)
        {
            var sx = Pose.Side(side);
            man.Muscles.Drive(man.Skeleton.Thighs[side], Rotations.Euler(-15, 0, 3 * sx), 0.25f, 0.3f);
            man.Muscles.Drive(man.Skeleton.Shins[side], Rotations.Euler(25, 0, 0), 0.25f, 0.3f);
            man.Muscles.Drive(man.Skeleton.Feet[side], man.Skeleton.Feet[side].RestRelative, 0.2f, 0.15f);
            man.Muscles.Drive(man.Skeleton.UpperArms[side], Rotations.Euler(-15, 0, 12 * sx), 0.25f, 0.3f);
            man.Muscles.Drive(man.Skeleton.Forearms[side], Rotations.Euler(-30, 0, 0), 0.25f, 0.3f);
            man.Muscles.Drive(man.Skeleton.Hands[side], Rotations.Euler(-20, 0, 0), 0.2f, 0.3f);
        }
        man.Muscles.Drive(man.Skeleton.Chest, Rotations.Euler(6, 0, 0), 0.15f, 0.3f);
        man.Muscles.Drive(man.Skeleton.Head, Rotations.Euler(10, 0, 0), 0.12f, 0.3f);
    }

    // ---- getting up ----

    // Seconds: so long he lies before he gets up.
    const float GroundWait = 0.45f;
    const float PlayersWait = 0.2f;

    // A bot is up in two seconds, a player in little more than one.
    const float Haste = 1.3f;
    const float PlayersHaste = 1.9f;

    readonly Rising rising = new();

    /// <summary>Grows with each attempt that fails: he needs a rest.</summary>
    float recoveryRetry;

    /// <summary>He was put elsewhere, and gets up there.</summary>
    internal void Shift(Vector3 offset) => rising.Shift(offset);

    internal void GetUp(float dt)
    {
        if (!man.CanStand)
        {
            man.Enter(LXBodyPhase.OnGround);
            return;
        }
        man.Steering.Halt();
        // he looks where his player looks
        dt *= man.Played ? PlayersHaste : Haste;
        if (man.Played && man.Orders is { Active: true, Face: true })
            rising.TurnTo(man.Orders.FaceTo - man.Skeleton.Pelvis.Rigid.Position, dt);
        rising.Go(man.Pose, man.Muscles.Parts, dt);
        man.Muscles.Strive(man.Pose, Time.Delta);
        if (Vector3.Distance(man.Skeleton.Pelvis.Rigid.Position, man.Pose.Places[LXMoveLib.Pelvis]) > 0.4f)
        {
            // something lies on him or stands in his way
            recoveryRetry = MathF.Min(recoveryRetry + 0.6f, 3);
            man.Enter(LXBodyPhase.Falling);
        }
        else if (rising.Done)
        {
            recoveryRetry = 0;
            man.Heading = rising.Facing;
            man.Enter(LXBodyPhase.Walking);
        }
        else if (rising.Phase != man.Phase)
        {
            man.Phase = rising.Phase;
            man.PhaseTime = 0;
        }
    }
}
