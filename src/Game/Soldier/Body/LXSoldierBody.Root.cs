namespace Lorvex;

/// <summary>
/// The point on the ground that an animated soldier stands on: it slides along walls, follows the ground, falls and lands.
/// </summary>
public sealed partial class LXSoldierBody
{
    /// <summary>Half as wide as a soldier: what he keeps away from walls.</summary>
    const float Girth = 0.24f;

    /// <summary>No ground is lower: who gets there falls for ever.</summary>
    const float Bottom = -60;

    Vector3 root, lastRoot;

    /// <summary>The root one step ago.</summary>
    Vector3 stoodAt;

    /// <summary>Between his soles, in the air too, as he is drawn: smoother than any part of him.</summary>
    public Vector3 StandsAt => Animated ? Vector3.Lerp(stoodAt, root, Time.BetweenSteps)
        : Skeleton.Pelvis.Node.Position - LXBodyPlan.PelvisAt.Y * Vector3.UnitY;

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

    /// <summary>Metres a second: who got into the ground, at the foot of a wall say, isn't thrown out of it.</summary>
    const float ComesUp = 4;

    double nextAirLog, nextGroundLog;

    /// <summary>Who stands still looks at the ground below him every so many steps; an odd number, so that his feet take turns.</summary>
    internal const int LookEvery = 5;

    int restedSteps;

    void AnimMove(float dt)
    {
        var velocity = requestedVelocity.Flat + slide + KeepApart();
        var low = new Vector3(0, 0.66f, 0);
        var high = new Vector3(0, MathF.Max(0.71f, 1.51f - 0.55f * Math.Clamp(crouchBlend, 0, 1)), 0);
        var from = root;
        // nothing moves below or beside who stands still, or hardly ever
        var rests = !airborne && velocity.LengthSquared() < 1e-6f && Vector3.DistanceSquared(root, lastRoot) < 1e-8f;
        if (!rests || ++restedSteps % LookEvery == 0)
        {
            Walk(velocity * dt, low, high);
            if (halted) SlipPast(velocity * dt, root - from, low, high);
            StepOutOfWalls(low, high);
            FollowGround(dt);
        }

        var raw = (root - lastRoot) / dt;
        lastRoot = root;
        if (Played) log.NoteSpeed(this, requestedVelocity.Flat.Length(), raw.Length(), dt);
        paceNow = raw.Flat.Clamped(9);
        pace += (paceNow - pace) * Smooth.Share(8, dt);
        Skeleton.AnimVelocity = pace + new Vector3(0, airborne ? fallSpeed : 0, 0);
        // whoever ran into something gathers way anew; a slope only slows him
        if (halted && raw.Flat.Length() < 0.5f * requestedVelocity.Length()) smoothVelocity += (pace - smoothVelocity) * 0.25f;
        IsGrounded = !airborne;
        groundHeight = IsGrounded ? root.Y : MathF.Min(groundHeight, root.Y);
    }

    /// <summary>Soldiers who stand in one another drift apart.</summary>
    Vector3 KeepApart()
    {
        const float Room = 0.55f;
        const float Storey = 1.5f;
        var push = Vector3.Zero;
        foreach (var other in LXBrain.All)
        {
            if (other.Body == this || !other.Alive || MathF.Abs(other.Here.Y - LXBodyPlan.PelvisAt.Y - root.Y) > Storey) continue;
            var away = (root - other.Here).Flat;
            if (away.LengthSquared() is > 1e-6f and < Room * Room) push += away.Normalised * ((Room - away.Length()) * 4);
        }
        return push;
    }

    /// <summary>Something stood in his way in this step.</summary>
    bool halted;

    /// <summary>As far as it goes, then along what is in the way.</summary>
    void Walk(Vector3 step, Vector3 low, Vector3 high)
    {
        const float Gap = 0.03f;
        halted = false;
        for (var pass = 0; pass < 3 && step.LengthSquared() > 1e-8f; pass++)
        {
            var length = step.Length();
            var direction = step.Normalised;
            if (!LXAnimMove.Capsule(root + low, root + high, Girth, direction, length + Gap, out var wall))
            {
                root += step;
                return;
            }
            halted = true;
            var travel = direction * MathF.Max(wall.Distance - Gap, 0);
            root += travel;
            step -= travel;
            var normal = wall.Normal.Flat;
            if (normal.LengthSquared() < 1e-4f) return;
            step = step.OnPlane(normal);
        }
    }

    /// <summary>Only his shoulder is caught behind a corner: he slips past instead of running on the spot.</summary>
    void SlipPast(Vector3 wanted, Vector3 came, Vector3 low, Vector3 high)
    {
        const float shoulder = 0.42f;
        const float free = 0.5f;
        if (wanted.LengthSquared() < 1e-6f || came.LengthSquared() > wanted.LengthSquared() / 4) return;
        var ahead = wanted.Normalised;
        foreach (var side in (ReadOnlySpan<float>)[1, -1])
        {
            var aside = Vector3.Cross(Vector3.UnitY, ahead) * side;
            var beside = root + aside * shoulder;
            if (LXAnimMove.Capsule(root + low, root + high, Girth, aside, shoulder, out _)
                || LXAnimMove.Capsule(beside + low, beside + high, Girth, ahead, free, out _)) continue;
            root += aside * wanted.Length();
            return;
        }
    }

    sealed partial class Memory
    {
        public readonly Collider[] Around = new Collider[16];
    }

    void StepOutOfWalls(Vector3 low, Vector3 high)
    {
        var around = Now.Around;
        var count = Physics.InCapsule(root + low, root + high, Girth, around, LXAnimMove.Mask);
        for (var i = 0; i < count; i++)
            if (around[i] is not GroundCollider && !LXAnimMove.IsLoose(around[i])
                && LXAnimMove.WayOut(root + low, root + high, Girth, around[i], out var way, out var depth) && way.Flat.Length() > 0.01f)
                root += way.Flat.Normalised * MathF.Min(depth, 0.08f);
    }

    void FollowGround(float dt)
    {
        slide = Vector3.Zero;
        var reach = airborne ? MathF.Max(0.05f - fallSpeed * dt, 0.05f) : 0.5f;
        var found = LXAnimMove.Floor(root + new Vector3(0, 0.62f, 0), 0.18f, 0.62f + reach, out var floor);
        var ground = found ? MathF.Min(floor.Point.Y, root.Y + LXAnimMove.StepUp) : 0;
        // not the edge of a step
        if (found && MathF.Abs(floor.Normal.Y) is < 0.62f and var steep
            && LXAnimMove.Ray(root + new Vector3(0, 0.62f, 0), -Vector3.UnitY, 1.1f, out var below, floor: true)
            && MathF.Abs(below.Normal.Y) < 0.62f)
            slide = (floor.Normal * MathF.Sign(floor.Normal.Y)).Flat.Normalised * (1.2f - 1.2f * Math.Clamp((steep - 0.25f) / 0.37f, 0, 1));

        // sunk into the ground, or just above it
        if (!found && LXAnimMove.Ray(root + Vector3.UnitY, -Vector3.UnitY, 1, out floor, floor: true))
        {
            if (airborne) TouchDown(floor.Point.Y);
            else root.Y = Smooth.Toward(root.Y, floor.Point.Y, ComesUp * dt);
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
                fallSpeed = MathF.Min(fallSpeed, 0);
                airborne = true;
                airTime = 0;
                LogLater(ref nextGroundLog, "décroche");
            }
            return;
        }

        fallSpeed -= 9.81f * dt;
        if (Chute) fallSpeed = MathF.Max(fallSpeed, -4.2f);
        // his head meets the ceiling
        if (fallSpeed > 0 && LXAnimMove.Ray(root + new Vector3(0, 1.2f, 0), Vector3.UnitY, 0.65f + fallSpeed * dt, out _, floor: false))
            fallSpeed = 0;
        root.Y += fallSpeed * dt;
        airTime += dt;
        if (fallSpeed <= 0 && found && root.Y <= ground + 0.02f)
        {
            TouchDown(ground);
        }
        else if (airTime > 0.4f) LogLater(ref nextAirLog, "en l'air");
        if (root.Y < Bottom) LeaveTheWorld();
    }

    /// <summary>His feet stop; his hips come on down, and his knees take it up.</summary>
    void TouchDown(float ground)
    {
        buckling = MathF.Max(buckling, MathF.Min(-fallSpeed, 9));
        root.Y = ground;
        fallSpeed = 0;
        airborne = false;
        airTime = 0;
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
}
