namespace Lorvex;

/// <summary>The physical drive: muscles in the joints of a soldier who falls or lies.</summary>
public sealed partial class LXSoldierBody
{
    const float FallSettle = 0.45f;
    const float FallMax = 1.6f;

    Vector3 fallDirection;

    /// <summary>Phase time at which trunk or head met the ground; -1 before that.</summary>
    float landedAt = -1;

    /// <summary>Arms go out to where he falls, and give once he has landed.</summary>
    void Fall(float dt)
    {
        var speed = Skeleton.CenterVelocity;
        var chest = Skeleton.Chest.Node;
        var toward = speed.Flat.Length() > 0.2f ? speed.Flat : chest.Up.Flat.Length() > 0.1f ? chest.Up.Flat : fallDirection;
        fallDirection = Vectors.Slerp(fallDirection, toward.Normalised, Smooth.Share(1 / 0.12f, dt)).Normalised;
        if (phaseTime > 0.12f && landedAt < 0
            && (Supported(Skeleton.Chest, out _) || Supported(Skeleton.Pelvis, out _) || Supported(Skeleton.Head, out _)))
            landedAt = phaseTime;

        var brace = Math.Clamp(1 - 2 * (phaseTime - 0.9f), 0, 1);
        if (landedAt >= 0) brace *= Math.Clamp(1 - (phaseTime - landedAt) / 0.35f, 0, 1);
        for (var side = 0; side < 2; side++)
        {
            var sx = Pose.Side(side);
            var shoulder = muscles.Shoulder(side);
            var hand = shoulder + 0.58f * (0.75f * fallDirection - Vector3.UnitY * 0.55f + chest.Right * (0.25f * sx)).Normalised;
            if (muscles.SolveArm(side, hand, out var arm, out var elbow)) elbow = MathF.Max(elbow, -35);
            else
            {
                arm = Rotations.Euler(-20, 0, 18 * sx);
                elbow = -30;
            }
            muscles.Drive(Skeleton.UpperArms[side], arm, 0.05f, MathF.Max(brace, 0.06f));
            muscles.Drive(Skeleton.Forearms[side], Rotations.Euler(elbow, 0, 0), 0.05f, MathF.Max(brace, 0.06f));
            muscles.Drive(Skeleton.Hands[side], Rotations.Euler(18, 0, 0), 0.05f, MathF.Max(0.8f * brace, 0.06f));
            muscles.Drive(Skeleton.Thighs[side], Rotations.Euler(-26, 0, 4 * sx), 0.06f, MathF.Max(0.45f * brace, 0.06f));
            muscles.Drive(Skeleton.Shins[side], Rotations.Euler(40, 0, 0), 0.06f, MathF.Max(0.45f * brace, 0.06f));
            muscles.Drive(Skeleton.Feet[side], Skeleton.Feet[side].RestRelative, 0.06f, 0.06f);
        }
        // the chin goes to the chest when he falls on his back
        var forward = Vector3.Dot(fallDirection, chest.Forward.Flat.Normalised);
        muscles.Drive(Skeleton.Head, Rotations.Euler(forward < -0.3f ? 34 : forward > 0.3f ? -24 : 14, 0, 0), 0.06f,
            MathF.Max(0.9f * brace, 0.1f));
        muscles.Drive(Skeleton.Chest, Rotations.Euler(forward < -0.3f ? 18 : 4, 0, 0), 0.08f, MathF.Max(0.55f * brace, 0.06f));

        Skeleton.TipOver(Id & 1);
        if (phaseTime > FallSettle && IsGrounded && ((landedAt >= 0 && speed.Length() < 1.6f) || phaseTime > FallMax))
            Enter(LXBodyPhase.OnGround);
    }

    void Lie()
    {
        if (CanStand && IsGrounded && phaseTime > (Played ? PlayersWait : GroundWait) + recoveryRetry / 2)
        {
            rising.Begin(muscles, Id & 1);
            muscles.Gather();
            Enter(LXBodyPhase.Tucking);
            return;
        }
        if (phaseTime < 2) Skeleton.TipOver(Id & 1);
        else if (Crawl()) return;
        // who is dragged away lets himself be dragged
        var restless = LXHealth.IsDragged(Brain) ? 0 : struggle.Strength;
        if (restless > 0.01f)
        {
            LXStruggle.Writhe(muscles, Id, restless);
            return;
        }
        for (var side = 0; side < 2; side++)
        {
            var sx = Pose.Side(side);
            muscles.Drive(Skeleton.Thighs[side], Rotations.Euler(-15, 0, 3 * sx), 0.25f, 0.3f);
            muscles.Drive(Skeleton.Shins[side], Rotations.Euler(25, 0, 0), 0.25f, 0.3f);
            muscles.Drive(Skeleton.Feet[side], Skeleton.Feet[side].RestRelative, 0.2f, 0.15f);
            muscles.Drive(Skeleton.UpperArms[side], Rotations.Euler(-15, 0, 12 * sx), 0.25f, 0.3f);
            muscles.Drive(Skeleton.Forearms[side], Rotations.Euler(-30, 0, 0), 0.25f, 0.3f);
            muscles.Drive(Skeleton.Hands[side], Rotations.Euler(-20, 0, 0), 0.2f, 0.3f);
        }
        muscles.Drive(Skeleton.Chest, Rotations.Euler(6, 0, 0), 0.15f, 0.3f);
        muscles.Drive(Skeleton.Head, Rotations.Euler(10, 0, 0), 0.12f, 0.3f);
    }

    readonly Crawling crawling = new();
    bool crawls;

    /// <summary>A wounded man who wants to get somewhere drags himself along, unless somebody else drags him.</summary>
    bool Crawl()
    {
        var wants = Orders is { Active: true, Move: true } && !LXHealth.IsDragged(Brain) && ArmWorks(0) && ArmWorks(1);
        if (wants && !crawls)
        {
            crawling.Begin(muscles);
            muscles.Gather();
        }
        crawls = wants;
        if (!crawls) return false;
        crawling.Go(pose, muscles.Parts, Orders.MoveTo - Skeleton.Pelvis.Rigid.Position, Time.Delta);
        muscles.Strive(pose, Time.Delta);
        return true;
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

    void GetUp(float dt)
    {
        if (!CanStand)
        {
            Enter(LXBodyPhase.OnGround);
            return;
        }
        smoothVelocity = Vector3.Zero;
        requestedVelocity = Vector3.Zero;
        // he looks where his player looks
        dt *= Played ? PlayersHaste : Haste;
        if (Played && Orders is { Active: true, Face: true }) rising.TurnTo(Orders.FaceTo - Skeleton.Pelvis.Rigid.Position, dt);
        rising.Go(pose, muscles.Parts, dt);
        muscles.Strive(pose, Time.Delta);
        if (Vector3.Distance(Skeleton.Pelvis.Rigid.Position, pose.Places[LXMoveLib.Pelvis]) > 0.4f)
        {
            // something lies on him or stands in his way
            recoveryRetry = MathF.Min(recoveryRetry + 0.6f, 3);
            Enter(LXBodyPhase.Falling);
        }
        else if (rising.Done)
        {
            recoveryRetry = 0;
            heading = rising.Facing;
            Enter(LXBodyPhase.Walking);
        }
        else if (rising.Phase != Phase)
        {
            Phase = rising.Phase;
            phaseTime = 0;
        }
    }
}
