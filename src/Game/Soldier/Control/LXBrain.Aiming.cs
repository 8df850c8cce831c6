namespace Lorvex;

/// <summary>How a bot aims: wide at first, then closer and closer; never through a friend or into a wall.</summary>
public sealed partial class LXBrain
{
    /// <summary>Degrees by which a new target is missed at first, and those added while it is out of sight.</summary>
    const float FirstAimError = 3.5f, BlindError = 2.5f;

    /// <summary>A weapon that lies on something shakes so much less.</summary>
    const float RestedShare = 0.6f;

    /// <summary>Sideways and up, in degrees.</summary>
    Vector2 aimError, aimErrorGoal;

    double nextAimDrift, firstShotAt, lastBlocked = -100;

    /// <summary>What of the enemy he sees; where he saw him last when he doesn't.</summary>
    Vector3 AimPoint(bool visible)
    {
        if (!visible || enemy is not { Alive: true } || !enemy) return enemyLastSeen;
        var body = enemy.Body.Body;
        return (enemyPart switch { 0 => body.Head, 2 => body.Pelvis, _ => body.Chest }).Body.Position;
    }

    /// <summary>The point that he really aims at. The error drifts like a man's hands.</summary>
    Vector3 AimWithError(Vector3 point, float extra)
    {
        var far = Math.Clamp((Vector3.Distance(point, Here) - 60) / 200, 0, 1) * (Duty == Role.Sniper ? 0.4f : 1);
        var settled = (float)Math.Clamp((Time.Now - enemyAcquiredAt) / ((1 + 1.5f * far) * AimSettle * Skill(false) * OffSettle), 0, 1);
        var error = Accuracy * Skill(true) * OffAim
            + FirstAimError * OffAim * (1 - settled)
            + 2.2f * MathF.Min(Body.Body.PelvisVelocity.Flat.Length() / 1.5f, 1)
            + 2 * Suppression * OffAim
            + extra + 1.1f * far;
        if (Body.Rifle is { Held: true, Rested: true }) error *= RestedShare;

        if (Time.Now >= nextAimDrift) (nextAimDrift, aimErrorGoal) = (Time.Now + Range(0.25f, 0.6f), Rand.InDisc * error);
        var drift = aimErrorGoal - aimError;
        var most = (2.5f * error + 1) * Time.Delta;
        aimError = drift.Length() <= most ? aimErrorGoal : aimError + drift * (most / drift.Length());

        var way = point - Body.Body.Head.Body.Position;
        var distance = way.Length();
        if (distance < 0.5f) return point;
        var right = Vector3.Cross(Vector3.UnitY, way).Normalised;
        var up = Vector3.Cross(way / distance, right);
        return point + distance * (MathF.Tan(aimError.X * Angles.ToRadians) * right + MathF.Tan(aimError.Y * Angles.ToRadians) * up);
    }

    /// <summary>Whoever has just come into view lives for a moment.</summary>
    void NewTargetDelay() =>
        firstShotAt = Handicapped ? Time.Now + Range(0.35f, 0.9f) * Math.Clamp(Skill(false) / 0.6f, 0.6f, 1.6f) : 0;

    bool FirstShotWait => Handicapped && Time.Now < firstShotAt;

    // ---- what is in the line of fire ----

    /// <summary>A comrade stands there, or steps into it.</summary>
    internal bool FriendInLine(Vector3 muzzle, Vector3 direction, float distance)
    {
        // half as wide as he is, and room for his next step
        const float berth = 0.2f + 0.3f;
        foreach (var other in All)
        {
            if (other == this || other.Team != Team || !other.Alive) continue;
            var body = other.Body.Body;
            if (Near(body.Pelvis) || Near(body.Chest) || Near(body.Head)) return true;
        }
        return false;

        bool Near(LXBone part)
        {
            var way = part.Body.Position - muzzle;
            var along = Vector3.Dot(way, direction);
            return along > 0 && along < distance - 0.5f && (way - along * direction).LengthSquared() < berth * berth;
        }
    }

    /// <summary>What stands right before the target may be shot through or past.</summary>
    internal bool WallInLine(Vector3 muzzle, Vector3 direction, float distance)
    {
        const float behind = 0.35f, beforeTarget = 2.2f;
        if (distance < 2.5f || !Physics.Ray(muzzle - direction * behind, direction, distance + behind - beforeTarget, out _,
            LXSoldierBody.GroundMask)) return false;
        lastBlocked = Time.Now;
        return true;
    }

    /// <summary>Rounds he fires in one go. In a war against bots riflemen are sparing.</summary>
    int BurstFor(LXWeaponDef weapon)
    {
        var rounds = Rand.Range(weapon.Burst.Least, weapon.Burst.Most + 1);
        if (!Handicapped || Duty == Role.Gunner) return rounds;
        var (least, most) = (weapon.Burst.Least < 2 ? 1 : 2, weapon.Burst.Most < 2 ? 1 : Math.Min(weapon.Burst.Most, 4));
        return Math.Clamp((int)MathF.Round(rounds * 0.7f), least, Math.Max(least, most));
    }

    // ---- grenades ----

    double nextGrenadeLook;

    /// <summary>Over the cover behind which somebody vanished, if the way there is free and no friend is near.</summary>
    bool TryGrenade(Vector3 foe)
    {
        if (Grenades < 1 || Time.Now < nextGrenadeLook || Body.Throwing || Reloading || Switching
            || Body.Phase != LXBodyPhase.Walking) return false;
        nextGrenadeLook = Time.Now + Range(1.5f, 3);
        var away = (foe - Here).Flat.Length();
        // who sits in a trench is hard to get at otherwise
        if (away is < 10 or > 32 || Chance.NextSingle() > (InDitch(foe) ? 0.8f : 0.45f)) return false;
        foreach (var other in All)
            if (other != this && other.Team == Team && other.Alive && (other.Here - foe).Flat.Length() < 10)
                return false;

        var head = Body.Body.Head.Body.Position;
        var apex = (head + foe) / 2 + Vector3.UnitY * (1 + 0.28f * away);
        if (Hits(head, apex) || Hits(apex, foe + Vector3.UnitY * 0.6f)) return false;
        ThrowGrenade(foe, false);
        nextGrenadeLook = Time.Now + Range(15, 25);
        return true;

        static bool Hits(Vector3 from, Vector3 to) =>
            Physics.Ray(from, to - from, Vector3.Distance(from, to), out _, LXSoldierBody.GroundMask);
    }
}
