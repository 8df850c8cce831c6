namespace Lorvex;

/// <summary>Ground under him, knocks against him, shots and blasts around him.</summary>
public sealed partial class LXSoldierBody
{
    /// <summary>A shot has passed so many metres from his chest.</summary>
    public event Action<float>? NearMiss;

    Vector3 alertAt;
    double alertTime = -100;
    float alertLevel, bumpsFrom;

    /// <summary>0..1: how alarmed he is. It fades.</summary>
    public float Alert => MathF.Max(alertLevel - 0.08f * (float)(Time.Now - alertTime), 0);

    // ---- ground ----

    /// <summary>Height of the ground under a point near him.</summary>
    float GroundAt(Vector3 point)
    {
        var from = point with { Y = Skeleton.Pelvis.Rigid.Position.Y + 0.6f };
        return Physics.Ray(from, -Vector3.UnitY, 2.6f, out var hit, LXLayers.Ground) && hit.Normal.Y > 0.55f ? hit.Point.Y : groundHeight;
    }

    static bool Supported(LXBone part, out Vector3 point)
    {
        point = part.SupportPoint;
        if (part.Severed) return false;
        if (part.HasSupport) return true;
        var box = part.Shape.Bounds;
        var found = Physics.Ray(box.Centre with { Y = box.Min.Y + 0.04f }, -Vector3.UnitY, 0.07f, out var hit, LXLayers.Ground)
            && hit.Normal.Y >= 0.55f;
        point = hit.Point;
        return found;
    }

    /// <summary>On his feet, or on whatever he lies on.</summary>
    void UpdateGround()
    {
        var sum = 0f;
        var count = 0;
        for (var side = 0; side < 2; side++) footContact[side] = Add(Skeleton.Feet[side]);
        if (count == 0)
            foreach (var part in Skeleton.Parts)
                Add(part);
        IsGrounded = count > 0;
        if (IsGrounded) groundHeight = sum / count;
        else if (Physics.Ray(Skeleton.Pelvis.Rigid.Position + Vector3.UnitY * 0.2f, -Vector3.UnitY, 3, out var hit, LXLayers.Ground))
            groundHeight = hit.Point.Y;

        bool Add(LXBone part)
        {
            if (!Supported(part, out var point)) return false;
            sum = sum + point.Y;
            count = count + 1;
            return true;
        }
    }

    // ---- knocks ----

    // Seconds in which one thing reaches several parts of him, and after which the next knock counts.
    const float OneBlow = 0.1f;
    const float Between = 0.5f;

    /// <summary>The change of his speed by the blow that he is taking, in metres a second, and until when it lasts.</summary>
    float knock, blowUntil;

    // Seconds between two falls that are heard, the slowest of them in metres a second, and the fullest.
    const float NextThud = 0.3f;
    const float SlowestThud = 2;
    const float FullThud = 5;

    /// <summary>Kilograms of a part that falls with all its weight.</summary>
    const float HeavyPart = 10;

    double nextThud;

    /// <summary>He comes down on something that doesn't give way.</summary>
    void Thud(in Contact contact)
    {
        var speed = contact.Velocity.Length();
        if (Time.Now < nextThud || speed <= SlowestThud || contact.Other.Body
            || contact.Own.Owner is not LXBone { Region: not LXBodyPart.Foot } part || contact.Points.Length == 0) return;
        nextThud = Time.Now + NextThud;
        LXAudio.BodyFall(contact.Points[0].Point, speed / FullThud * MathF.Sqrt(part.Rigid.Mass / HeavyPart));
    }

    /// <summary>Something ran into him. Clips hold him upright, so it matters only while physics has him.</summary>
    void OnBump(in Contact contact)
    {
        if (!Engine.Headless) Thud(contact);
        if (Skeleton.Dead || Animated || age < 1 || Phase is LXBodyPhase.Falling or LXBodyPhase.OnGround) return;
        if (age >= blowUntil)
        {
            if (age < bumpsFrom) return;
            knock = 0;
            blowUntil = age + OneBlow;
        }
        var speed = contact.Velocity.Length();
        if (contact.Other.Owner is LXBone bone && (bone.Owner == Skeleton || (Played && (!bone.Owner.Dead || speed <= 6)))) return;

        var push = contact.Impulse.Length() / Skeleton.TotalMass;
        if (speed < 2.5f || push < 6 && (contact.Other.Body is not { Kinematic: false } thing || thing.Velocity.Length() < 2)) return;
        knock += push;
        if (knock < 0.2f) return;
        bumpsFrom = age + Between;
        hitDip = MathF.Max(hitDip, Math.Clamp(0.04f * knock, 0.015f, 0.06f));

        switch (After(knock, Played, IsRecovering))
        {
            case Knocked.Down:
                FallReason = "knocked by " + contact.Other.Node.Name;
                Enter(LXBodyPhase.Falling);
                break;
            case Knocked.Aside:
                Stagger();
                break;
        }
    }

    internal enum Knocked { No, Aside, Down }

    /// <summary>What a knock does to him. A player stands more of them, and nobody much while he gets up.</summary>
    internal static Knocked After(float knock, bool played, bool recovering)
    {
        if (recovering) return knock > 0.5f ? Knocked.Down : Knocked.No;
        if (played && knock < 1.8f) return knock > 0.6f ? Knocked.Aside : Knocked.No;
        return knock > 1.25f ? Knocked.Down : Knocked.Aside;
    }

    // ---- shots and blasts ----

    public void SenseShot(Vector3 muzzle, Vector3 end)
    {
        if (!started || Skeleton.Dead) return;
        var way = end - muzzle;
        var chest = Skeleton.Chest.Rigid.Position;
        var along = Math.Clamp(Vector3.Dot(chest - muzzle, way) / MathF.Max(way.LengthSquared(), 0.001f), 0, 1);
        var miss = Vector3.Distance(chest, muzzle + way * along);
        if (miss < 2.5f) NearMiss?.Invoke(miss);
        var alarm = miss < 1.8f ? 0.85f - 0.5f * miss / 1.8f : Vector3.Distance(muzzle, Skeleton.Head.Rigid.Position) < 14 ? 0.15f : 0;
        if (alarm > 0 && alarm >= Alert)
        {
            alertAt = muzzle;
            alertTime = Time.Now;
            alertLevel = alarm;
        }
    }

    public void Blast(Vector3 centre, float strength)
    {
        if (!started || Skeleton.Dead || strength <= 0) return;
        alertAt = centre;
        alertTime = Time.Now;
        alertLevel = 1;
        var away = Skeleton.Chest.Rigid.Position - centre;
        if (strength > 0.35f && Armed && strength > chance.NextSingle())
            Rifle!.Drop(away.Normalised * (4 * strength) + Vector3.UnitY * 2, hang: false);
        muscles.Jolt = 1;
        if (strength <= 0.12f) return;
        if (Animated)
        {
            Stagger();
            shove += away.Flat.Normalised * (5 * strength);
            Flinch(Skeleton.Chest, away, 2 * strength);
        }
        else if (Phase != LXBodyPhase.OnGround)
        {
            FallReason = "blast";
            Enter(LXBodyPhase.Falling);
            fallDirection = away.Flat.Normalised;
        }
    }

    /// <summary>Something heavy hits him: he flies with this speed, lies there, and gets up again if he can.</summary>
    public void ThrowDown(Vector3 speed, string by)
    {
        if (!started || Skeleton.Dead || Frozen) return;
        // until he is up again physics has him
        ReviveAt = Time.Now;
        if (Animated) AnimExit();
        FallReason = by;
        Enter(LXBodyPhase.Falling);
        fallDirection = speed.Flat.Normalised;
        Fling(speed);
    }

    /// <summary>Alive or dead, all of him flies with this speed.</summary>
    public void Fling(Vector3 speed)
    {
        // the dead begin by slowing down
        LXRagdoll.Take(Skeleton);
        foreach (var part in Skeleton.Parts)
            if (!part.Lost)
                part.Rigid.Velocity = speed;
    }

    // ---- looking ----

    float nextLook;

    /// <summary>Whom he was told to face, what alarmed him, the ground ahead when he walks; else he looks around.</summary>
    Vector3 LookTarget()
    {
        var head = Skeleton.Head.Rigid.Position;
        if (Orders is { Active: true, Face: true }) GazePoint = Orders.FaceTo;
        else if (Alert > 0.3f && Time.Now - alertTime < 6) GazePoint = alertAt;
        else if (smoothVelocity.Length() > 0.7f * WalkSpeed) GazePoint = head + heading.Forward * 3 - Vector3.UnitY * 0.55f;
        else if (age >= nextLook)
        {
            nextLook = age + Range(1.2f, 3.6f);
            GazePoint = head + heading * Rotations.Euler(Range(-8, 16), Range(-60, 60), 0) * Vector3.UnitZ * 4;
        }
        return GazePoint;
    }
}
