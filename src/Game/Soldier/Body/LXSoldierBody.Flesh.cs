namespace Lorvex;

/// <summary>
/// What makes him a body and not a film of one: each stride is a little different, wounds show, and near players his
/// upper body hangs on muscles, so that hits are seen in the part they struck.
/// </summary>
public sealed partial class LXSoldierBody
{
    /// <summary>May upper bodies hang on muscles at all?</summary>
    public static bool Physical = true;

    /// <summary>How strongly each part holds its pose, in the order of the moves.</summary>
    static readonly float[] muscle = [1, 0.55f, 0.45f, 0.62f, 0.62f, 0.7f, 0.7f, 0.82f, 0.82f, 0.8f, 0.8f, 0.86f, 0.86f, 1, 1];

    public static float HitPower = 1;

    // ---- hits ----

    /// <summary>How weak each part still is from a hit, 0..1.</summary>
    readonly float[] hitWeakness = new float[LXMoveLib.Bones];

    double hitCrouchUntil;
    float hitTilt, hitSide;
    Vector3 hitAxis = Vector3.UnitX;

    /// <summary>A hit: the part it struck is knocked and goes weak, and its neighbours with it.</summary>
    public void Flinch(LXBone part, Vector3 direction, float power)
    {
        var struck = Array.IndexOf(animParts, part);
        if (!Animated || !Physical || struck < 0) return;
        power *= HitPower * 2.2f;

        var arm = struck is >= LXMoveLib.UpperArm and < LXMoveLib.Thigh;
        if (direction.Flat.LengthSquared() > 1e-4f)
        {
            hitAxis = Vector3.Cross(Vector3.UnitY, direction.Flat.Normalised);
            hitTilt = MathF.Min(hitTilt + (struck == LXMoveLib.Head ? 0.9f : struck is >= LXMoveLib.Thigh and < LXMoveLib.Foot ? 0.45f : 0.75f), 1);
            hitSide = arm ? Side((struck + 1) % 2) : 0;
        }
        if (struck != LXMoveLib.Head && !arm) hitCrouchUntil = Time.Now + 0.6 + 0.08 * power;

        var along = direction.Normalised * power;
        Knock(struck, 1, 1);
        // parts of one side: odd numbers are left
        var side = (struck + 1) % 2;
        switch (struck)
        {
            case LXMoveLib.Head:
                Knock(LXMoveLib.Chest, 0.5f, 0.3f);
                break;
            case LXMoveLib.Chest:
                Knock(LXMoveLib.Head, 0.8f, 0.7f);
                Knock(LXMoveLib.UpperArm, 0.5f, 0.3f);
                Knock(LXMoveLib.UpperArm + 1, 0.5f, 0.3f);
                break;
            case LXMoveLib.Pelvis:
                Knock(LXMoveLib.Chest, 0.7f, 0.6f);
                Knock(LXMoveLib.Thigh, 0.8f, 0.5f);
                Knock(LXMoveLib.Thigh + 1, 0.8f, 0.5f);
                break;
            case < LXMoveLib.Thigh:
                Knock(LXMoveLib.UpperArm + side, 0.9f, 0.6f);
                Knock(LXMoveLib.Forearm + side, 0.9f, 0.6f);
                Knock(LXMoveLib.Chest, 0.3f, 0.15f);
                break;
            case < LXMoveLib.Foot:
                Knock(LXMoveLib.Thigh + side, 0.9f, 0.5f);
                Knock(LXMoveLib.Shin + side, 0.9f, 0.5f);
                Knock(LXMoveLib.Chest, 0.35f, 0.2f);
                break;
        }

        void Knock(int index, float weakness, float push)
        {
            hitWeakness[index] = MathF.Max(hitWeakness[index], weakness);
            animParts[index].Body.AddForce(along * push, Push.Velocity);
        }
    }

    /// <summary>0..1: how much of the other hand is still on the weapon. A hit in its arm knocks it off for a moment.</summary>
    public float Support => 1 - Smooth.Step(2 * hitWeakness[LXMoveLib.Forearm] - 0.7f);

    // ---- strides and wounds ----

    /// <summary>How hurt each zone of the body is, 0..1; looked at twice a second.</summary>
    readonly float[] hurt = new float[LXHealth.Zones];

    double nextHurt;
    bool nearPlayer = true;
    float lastStride;

    /// <summary>How far he sways in this stride, and to which side more; and in the one before, which it follows from.</summary>
    Vector2 sway = Vector2.UnitX, swayed = Vector2.UnitX;

    float HurtOf(int part) => part switch
    {
        >= LXMoveLib.UpperArm and < LXMoveLib.Thigh => hurt[part % 2 == 1 ? LXHealth.LeftArm : LXHealth.RightArm],
        >= LXMoveLib.Thigh and < LXMoveLib.Foot => hurt[part % 2 == 1 ? LXHealth.LeftLeg : LXHealth.RightLeg],
        _ => 0,
    };

    /// <summary>Twice a second is enough for this.</summary>
    void TakeStock()
    {
        if (Time.Now < nextHurt) return;
        nextHurt = Time.Now + 0.5;
        for (var zone = 0; zone < hurt.Length; zone++) hurt[zone] = LXHealth.Hurt(Brain, zone);
        nearPlayer = NearPlayer();
    }

    void VaryStride(float speed)
    {
        if (stride < lastStride) sway = new Vector2(Range(0.6f, 1.5f), Range(-1, 1));
        lastStride = stride;
        swayed += (sway - swayed) * Smooth.Share(6, Time.Delta);

        if (hitTilt > 0.01f)
        {
            var give = MathF.Sin(hitTilt * MathF.PI / 2);
            Bend(Rotations.Around(hitAxis, 24 * give) * Rotations.Around(Vector3.UnitY, 18 * give * hitSide));
        }
        var going = Math.Clamp(speed / 3, 0, 1);
        if (going < 0.05f) return;
        var (phase, strength, aside) = (MathF.PI * stride, going * swayed.X, swayed.Y);
        Bend(Rotations.Euler(strength * 1.6f * MathF.Sin(4 * phase), strength * (2.5f * MathF.Sin(4 * phase) + 2 * aside), strength * (2.4f * MathF.Sin(2 * phase) + aside)));
        var pain = Pain(speed);
        Bend(Rotations.Around(heading.Forward, -13 * pain) * Rotations.Around(heading.Right, 9 * MathF.Abs(pain)));
    }

    /// <summary>Turns chest and head about the waist, where they hang on the hips.</summary>
    void Bend(Quaternion turn)
    {
        var waist = OnPart(LXMoveLib.Pelvis, LXBodyPlan.PelvisAt, new(0, LXBodyPlan.Waist, 0));
        for (var part = LXMoveLib.Chest; part <= LXMoveLib.Head; part++) (places[part], turns[part]) = (waist + turn * (places[part] - waist), turn * turns[part]);
    }

    /// <summary>How much the leg that he stands on gives way as he goes: above 0 the left one, below 0 the right one.</summary>
    float Pain(float speed)
    {
        var beat = MathF.Sin(MathF.Tau * stride);
        return beat * hurt[beat > 0 ? LXHealth.LeftLeg : LXHealth.RightLeg] * Math.Clamp(2 * speed, 0, 1);
    }

    // ---- muscles ----

    /// <summary>Does this part hang on muscles now? Switches its body to fit.</summary>
    bool Muscled(int part, Body body)
    {
        var muscled = Physical && part is >= LXMoveLib.Chest and < LXMoveLib.Thigh && nearPlayer && !Frozen;
        if (body.Kinematic == muscled)
        {
            body.Kinematic = !muscled;
            body.Interpolated = !uninterpolated;
            // two hands on a small weapon would push each other off it, and neighbours would bend his arms
            animParts[part].Shape.PassesThrough = muscled ? 1u << LXSkeleton.Layer : 0;
        }
        // a badly hurt arm hangs
        if (muscled && body.Gravity != HurtOf(part) > 0.3f) body.Gravity = !body.Gravity;
        return muscled;
    }

    /// <summary>Gives it the speed that brings it to its pose, as far as its strength goes.</summary>
    void Pull(int part, Body body, Vector3 place, Quaternion turn, float dt)
    {
        if (Vector3.Distance(body.Position, place) > 0.5f)
        {
            body.Teleport(place, turn);
            (body.Velocity, body.Spin) = (Vector3.Zero, Vector3.Zero);
            return;
        }
        var strength = Math.Clamp(muscle[part] * (1 - 0.85f * hitWeakness[part]) * (1 - 0.45f * HurtOf(part)), 0, 1);
        // it goes along with the pose, and back to it no faster than a man would: else it would beat against a wall beside him
        var along = place - lastPlaces[part];
        var behind = place + turn * body.CenterOfMass - body.WorldCenterOfMass - along;
        body.Velocity = Vector3.Lerp(body.Velocity, along / dt + (behind / dt).Clamped(1), strength);

        var left = turn * body.Rotation.Inverted;
        if (left.W < 0) left = -left;
        var axis = new Vector3(left.X, left.Y, left.Z);
        var sine = axis.Length();
        var spin = sine > 1e-4f ? axis / sine * MathF.Min(2 * MathF.Atan2(sine, left.W) / dt, 16) : Vector3.Zero;
        body.Spin = Vector3.Lerp(body.Spin, spin, strength);
    }
}
