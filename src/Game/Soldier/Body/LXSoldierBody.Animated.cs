namespace Lorvex;

/// <summary>
/// The animated drive. A point on the ground, the root, is moved like a thing of its own: it slides along walls, follows
/// the ground, falls and lands. Above it the parts are placed as clips say (LXSoldierBody.Pose.cs). Taking him over from
/// physics, and handing him back, takes one step.
/// </summary>
public sealed partial class LXSoldierBody
{
    /// <summary>Half as wide as a soldier: what he keeps away from walls.</summary>
    const float Girth = 0.24f;

    /// <summary>He steps up so high, and follows the ground down as far.</summary>
    const float StepUp = 0.42f;

    /// <summary>Seconds that somebody who was helped still lies before he gets up.</summary>
    const float Daze = 1;

    /// <summary>No ground is lower: who gets there falls for ever.</summary>
    const float Bottom = -60;

    /// <summary>In the order of the moves: pelvis, chest, head, then pairs.</summary>
    LXBone[] animParts = [];

    Vector3 root, lastRoot;

    /// <summary>The root's own speed over the ground, smoothed.</summary>
    Vector3 pace;

    /// <summary>The same, not smoothed: where both differ, he brakes or gathers way.</summary>
    Vector3 paceNow;

    /// <summary>How fast he comes up a slope or stairs; negative: down.</summary>
    float climb;

    float fallSpeed;

    bool airborne;

    /// <summary>Seconds since he left the ground.</summary>
    float airTime;

    /// <summary>Pushes him off ground too steep to stand on.</summary>
    Vector3 slide;

    double pickAt;
    bool downed;
    double nextAirLog, nextGroundLog;

    /// <summary>When he was last helped up.</summary>
    public double ReviveAt = -10;

    public bool Animated => Body && Body.Animated;

    /// <summary>He lies wounded: his legs don't obey, and physics has him.</summary>
    public bool Downed
    {
        get => downed;
        set
        {
            if (value == downed) return;
            downed = value;
            if (!Body) return;
            foreach (var part in Body.Parts)
                if (part.IsLeg)
                    part.Strength = value ? 0.04f : 1;
            if (!value) ReviveAt = Time.Now;
        }
    }

    /// <summary>True when clips have moved him in this step.</summary>
    bool AnimDrive(float dt)
    {
        var dazed = Time.Now - ReviveAt < Daze && Phase > LXBodyPhase.Staggering;
        if (!LXAnimMove.Enabled || Frozen || downed || dazed || Body.Pelvis.Lost || Body.Chest.Lost || Body.Head.Lost || !LXMoveLib.Load())
        {
            if (Animated) AnimExit();
            return false;
        }
        if (!Animated) AnimEnter();
        if (Phase > LXBodyPhase.Staggering) (Phase, phaseTime) = (LXBodyPhase.Walking, 0);

        Control(dt);
        if (Time.Now < hitCrouchUntil) crouchBlend = Smooth.Toward(crouchBlend, 0.9f, 9 * dt);
        if (PickingUp) BendDown(dt);

        if (!Leap()) Move(dt);
        // not if he fell off the world just now
        if (Animated) AnimPose(dt);
        return true;
    }

    void AnimEnter()
    {
        if (age > 3) Log.Info($"[LX] anim : {Name} repris par l'animation (phase {Phase})");
        var pelvis = Body.Pelvis.Body.Position;
        root = pelvis - new Vector3(0, LXBodyPlan.PelvisAt.Y, 0);
        // from below his head: a low roof is no floor
        if (LXAnimMove.Ray(pelvis + new Vector3(0, 0.5f, 0), -Vector3.UnitY, 2.7f, out var floor, floor: true)) root.Y = floor.Point.Y;
        lastRoot = root;
        pace = Body.CenterVelocity.Flat;
        (blendIn, fallSpeed, airborne, airTime, hipDrop) = (0, 0, false, 0, 0);
        // from the ground he comes up over one knee
        var lying = pelvis.Y - root.Y < 0.6f;
        blendRate = lying ? 1.3f : 4;
        if (lying) crouchBlend = 1;
        for (var i = 0; i < animParts.Length; i++)
        {
            var body = animParts[i].Body;
            (fromPlaces[i], fromTurns[i]) = (body.Position, body.Rotation);
            if (!animParts[i].Lost) body.Kinematic = true;
            animParts[i].Feels = false;
            // nobody stumbles over the legs of others
            animParts[i].Shape.PassesThrough = animParts[i].IsLeg ? 1u << LXSkeleton.Layer : 0;
        }
        Body.GroundNeck(false);
        Body.Animated = true;
        Body.AnimVelocity = pace;
    }

    void AnimExit()
    {
        Body.Animated = false;
        if (Frozen) return;
        var velocity = pace + new Vector3(0, fallSpeed, 0);
        foreach (var part in Body.Parts)
        {
            (part.Body.Kinematic, part.Body.Gravity, part.Feels) = (false, true, true);
            (part.Body.Velocity, part.Body.Spin) = (velocity, Vector3.Zero);
            motors[part.Index].Primed = false;
            part.Shape.PassesThrough = 0;
        }
    }

    void BendDown(float dt)
    {
        crouchBlend = Smooth.Toward(crouchBlend, 1, 4 * dt);
        var since = Time.Now - pickAt;
        if (since > 1.1 && Rifle is { Held: false, Stowed: false } && Vector3.Distance(Rifle.Node.Position, pickPoint) < 1.5f) Rifle.Restore(smooth: true);
        if (since > 1.8 || Armed) PickingUp = false;
    }

    // ---- the root ----

    void Move(float dt)
    {
        var velocity = requestedVelocity.Flat + slide + KeepApart();
        var low = new Vector3(0, 0.66f, 0);
        var high = new Vector3(0, MathF.Max(0.71f, 1.51f - 0.55f * Math.Clamp(crouchBlend, 0, 1)), 0);
        Walk(velocity * dt, low, high);
        StepOutOfWalls(low, high);
        FollowGround(dt);

        var raw = (root - lastRoot) / dt;
        lastRoot = root;
        if (Played) NoteSpeed(raw, dt);
        paceNow = raw.Flat.Clamped(9);
        pace += (paceNow - pace) * Smooth.Share(8, dt);
        Body.AnimVelocity = pace + new Vector3(0, airborne ? fallSpeed : 0, 0);
        // whoever ran into something gathers way anew
        if (raw.Flat.Length() < 0.5f * requestedVelocity.Length()) smoothVelocity += (pace - smoothVelocity) * 0.25f;
        IsGrounded = !airborne;
        groundHeight = IsGrounded ? root.Y : MathF.Min(groundHeight, root.Y);
    }

    /// <summary>Soldiers who stand in one another drift apart.</summary>
    Vector3 KeepApart()
    {
        const float Room = 0.55f, Storey = 1.5f;
        var push = Vector3.Zero;
        foreach (var other in LXBrain.All)
        {
            if (other.Body == this || !other.Alive || MathF.Abs(other.Here.Y - LXBodyPlan.PelvisAt.Y - root.Y) > Storey) continue;
            var away = (root - other.Here).Flat;
            if (away.LengthSquared() is > 1e-6f and < Room * Room) push += away.Normalised * ((Room - away.Length()) * 4);
        }
        return push;
    }

    /// <summary>As far as it goes, then along what is in the way.</summary>
    void Walk(Vector3 step, Vector3 low, Vector3 high)
    {
        const float Gap = 0.03f;
        for (var pass = 0; pass < 3 && step.LengthSquared() > 1e-8f; pass++)
        {
            var (length, direction) = (step.Length(), step.Normalised);
            if (!LXAnimMove.Capsule(root + low, root + high, Girth, direction, length + Gap, out var wall))
            {
                root += step;
                return;
            }
            var travel = direction * MathF.Max(wall.Distance - Gap, 0);
            root += travel;
            step -= travel;
            var normal = wall.Normal.Flat;
            if (normal.LengthSquared() < 1e-4f) return;
            step = step.OnPlane(normal);
        }
    }

    static readonly Collider[] around = new Collider[16];

    void StepOutOfWalls(Vector3 low, Vector3 high)
    {
        var count = Physics.InCapsule(root + low, root + high, Girth, around, LXAnimMove.Mask);
        for (var i = 0; i < count; i++)
            if (around[i] is not GroundCollider && !LXAnimMove.IsLoose(around[i]) && LXAnimMove.WayOut(root + low, root + high, Girth, around[i], out var way, out var depth) && way.Flat.Length() > 0.01f)
                root += way.Flat.Normalised * MathF.Min(depth, 0.08f);
        // what is remembered here would keep the whole scene of yesterday in memory
        Array.Clear(around, 0, count);
    }

    void FollowGround(float dt)
    {
        slide = Vector3.Zero;
        var reach = airborne ? MathF.Max(0.05f - fallSpeed * dt, 0.05f) : 0.5f;
        var found = LXAnimMove.Floor(root + new Vector3(0, 0.62f, 0), 0.18f, 0.62f + reach, out var floor);
        var ground = found ? MathF.Min(floor.Point.Y, root.Y + StepUp) : 0;
        // not the edge of a step
        if (found && MathF.Abs(floor.Normal.Y) is < 0.62f and var steep && LXAnimMove.Ray(root + new Vector3(0, 0.62f, 0), -Vector3.UnitY, 1.1f, out var below, floor: true) && MathF.Abs(below.Normal.Y) < 0.62f)
            slide = (floor.Normal * MathF.Sign(floor.Normal.Y)).Flat.Normalised * (1.2f - 1.2f * Math.Clamp((steep - 0.25f) / 0.37f, 0, 1));

        // sunk into the ground, or just above it
        if (!found && LXAnimMove.Ray(root + Vector3.UnitY, -Vector3.UnitY, 1, out floor, floor: true))
        {
            root.Y = floor.Point.Y;
            (fallSpeed, airborne, airTime) = (0, false, 0);
            return;
        }
        if (!airborne)
        {
            if (found)
            {
                var step = (ground - root.Y) * Smooth.Share(ground > root.Y ? 16 : 22, dt);
                root.Y += step;
                climb += (step / dt - climb) * Smooth.Share(6, dt);
            }
            else
            {
                climb = 0;
                (fallSpeed, airborne, airTime) = (MathF.Min(fallSpeed, 0), true, 0);
                LogLater(ref nextGroundLog, "décroche");
            }
            return;
        }

        fallSpeed -= 9.81f * dt;
        if (Chute) fallSpeed = MathF.Max(fallSpeed, -4.2f);
        // his head meets the ceiling
        if (fallSpeed > 0 && LXAnimMove.Ray(root + new Vector3(0, 1.2f, 0), Vector3.UnitY, 0.65f + fallSpeed * dt, out _, floor: false)) fallSpeed = 0;
        root.Y += fallSpeed * dt;
        airTime += dt;
        if (fallSpeed <= 0 && found && root.Y <= ground + 0.02f)
        {
            // the knees give
            if (fallSpeed < -4.5f) hitDip = MathF.Max(hitDip, Math.Clamp(-0.012f * fallSpeed, 0.02f, 0.09f));
            root.Y = ground;
            (fallSpeed, airborne, airTime) = (0, false, 0);
        }
        else if (airTime > 0.4f) LogLater(ref nextAirLog, "en l'air");
        if (root.Y < Bottom) LeaveTheWorld();
    }

    void LeaveTheWorld()
    {
        Log.Info($"[LX] anim : {Name} tombé hors de la carte");
        LXHealth.Kill(Brain, null);
        Freeze();
    }

    void LogLater(ref double next, string what)
    {
        if (Time.Now < next) return;
        next = Time.Now + 5;
        Log.Info($"[LX] anim {what} : {Name} pied {root.X:0.00} {root.Y:0.00} {root.Z:0.00} vy {fallSpeed:0.0} t {airTime:0.0}");
    }

    // ---- drawn smoothly, or cheaply ----

    const float InterpolationRange = 60;

    double nextInterpolation = -1;
    bool uninterpolated;

    /// <summary>Nobody sees whether a far soldier moves in steps.</summary>
    void ChooseInterpolation()
    {
        if (Engine.Headless || Frozen || Time.Now < nextInterpolation) return;
        // spread over half a second, so that not all ask at once
        nextInterpolation = Time.Now + 0.5 + (nextInterpolation < 0 ? (Id & 15) / 32.0 : 0);
        var off = !Body.Dead && !Played && Camera.Main is { } eye
            && (Vector3.Distance(eye.Node.Position, Body.Pelvis.Node.Position) > InterpolationRange || LXSkin.Of(Body) is { SeenNow: false });
        if (off == uninterpolated) return;
        uninterpolated = off;
        foreach (var part in Body.Parts) part.Body.Interpolated = !off;
    }
}
