namespace Lorvex;

/// <summary>
/// Gives the weapon in the player's hands weight: it lags behind his look, sways with his steps, dips when it is raised and
/// kicks with every shot. Angles are degrees, offsets metres, both as the eye sees them.
/// </summary>
public static class LXFpsFeel
{
    /// <summary>What the springs are tuned for, in kilograms.</summary>
    const float UsualMass = 3.5f;

    const float LongestStep = 1 / 120f;
    const float LongestFrame = 0.1f;

    // Seconds that the dip of a weapon that is raised or lowered takes, and the aim from which it counts as raised.
    const float MountSeconds = 0.55f;
    const float Raised = 0.04f;

    public static bool Enabled = true;

    /// <summary>Degrees that the weapon rolls for each degree that it leads the view.</summary>
    public static float LeadRoll;

    /// <summary>Where the held weapon is moved and turned to.</summary>
    public static Vector3 GunPos { get; set; }

    public static Quaternion GunRot { get; set; } = Quaternion.Identity;

    /// <summary>The eye's share of the kick.</summary>
    public static Quaternion CamKick { get; set; } = Quaternion.Identity;

    static Vector2 look;
    static Vector3 move, kickTurn, kickPush;

    static Spring lookRot = new(9, 0.55f, 0.55f), lookPos = new(9, 0.6f, 0.6f);
    static Spring moveRot = new(7, 0.7f, 0.5f), movePos = new(7, 0.7f, 0.5f);
    static Spring kickRot = new(14, 0.5f, 1.2f), kickPos = new(14, 0.55f, 1.2f);

    static float stepPhase, stepAmount;
    static float lastAds, mounting = 9, mountWay = 1;
    static int lastFrame = -1;

    public static void Reset()
    {
        look = default;
        move = default;
        kickTurn = default;
        kickPush = default;
        lookRot.Rest();
        lookPos.Rest();
        moveRot.Rest();
        movePos.Rest();
        kickRot.Rest();
        kickPos.Rest();
        GunPos = default;
        GunRot = CamKick = Quaternion.Identity;
    }

    public static void Shot(float recoil, float ads, bool pistol)
    {
        var hard = Math.Clamp(recoil, 0.3f, 3) * (1 - 0.4f * Math.Clamp(ads, 0, 1));
        kickTurn += hard * new Vector3(-Rand.Range(2.2f, 3.4f), Rand.Range(-1.2f, 1.2f), (pistol ? 0.5f : 1) * Rand.Range(-2.5f, 2.5f));
        kickPush += hard * new Vector3(Rand.Range(-0.004f, 0.004f), Rand.Range(0.002f, 0.008f), -Rand.Range(0.025f, 0.04f));
        kickTurn = kickTurn.Clamped(9);
        kickPush = kickPush.Clamped(0.09f);
    }

    /// <summary>Moves the weapon in the soldier's own hands, where no others are shown.</summary>
    public static void Apply(LXGun gun, Quaternion view)
    {
        if (gun && Enabled) gun.Feel(view, GunPos, GunRot);
    }

    /// <summary>Once a frame, however often it is called.</summary>
    /// <param name="dYaw">Degrees that he looked around in this frame; so is <paramref name="dPitch"/>.</param>
    /// <param name="wish">Strafe and forward, -1..1.</param>
    /// <param name="speed">Metres a second.</param>
    /// <param name="ads">How far he aims, 0..1.</param>
    /// <param name="mass">Of the weapon, in kilograms.</param>
    /// <param name="active">He holds a weapon and looks through his own eyes.</param>
    public static void Tick(float dYaw, float dPitch, Vector2 wish, float speed, float ads, float mass, bool active)
    {
        if (lastFrame == Time.FrameCount) return;
        lastFrame = Time.FrameCount;
        if (Enabled && active) Advance(dYaw, dPitch, wish, speed, ads, mass, MathF.Min(Time.UnscaledDelta, LongestFrame));
        else Reset();
    }

    internal static void Advance(float dYaw, float dPitch, Vector2 wish, float speed, float ads, float mass, float seconds)
    {
        if (seconds <= 0) return;
        // heavier weapons swing more slowly and further
        var weight = Math.Clamp(MathF.Sqrt(MathF.Max(mass, 0.5f) / UsualMass), 0.7f, 1.6f);
        look += weight * new Vector2(Math.Clamp(dYaw, -12, 12), Math.Clamp(dPitch, -12, 12));
        if (look.Length() > 14) look *= 14 / look.Length();

        if (ads > Raised != lastAds > Raised)
        {
            mounting = 0;
            mountWay = ads > lastAds ? 1 : -0.6f;
        }
        lastAds = ads;

        for (var left = seconds; left > 1e-5f; left -= LongestStep)
            Swing(MathF.Min(left, LongestStep), weight, wish, speed, Math.Clamp(ads, 0, 1));

        lookRot.Clamp(38);
        moveRot.Clamp(16);
        kickRot.Clamp(12);
        lookPos.Clamp(0.07f);
        movePos.Clamp(0.07f);
        kickPos.Clamp(0.1f);
        GunRot = Rotations.Euler(lookRot.Value + moveRot.Value + kickRot.Value);
        GunPos = lookPos.Value + movePos.Value + kickPos.Value;
        var kick = kickRot.Value;
        CamKick = Rotations.Euler((0.3f - 0.12f * Math.Clamp(ads, 0, 1)) * kick.X, 0.2f * kick.Y,
            0.35f * kick.Z + (1 - ads) * 0.08f * moveRot.Value.Z);
    }

    static void Swing(float dt, float weight, Vector2 wish, float speed, float ads)
    {
        // what pushed it fades
        look *= 1 - Smooth.Share(6.5f / weight, dt);
        move = Vector3.Lerp(move, new(wish, 0), Smooth.Share(3.8f, dt));
        kickTurn *= 1 - Smooth.Share(22, dt);
        kickPush *= 1 - Smooth.Share(20, dt);

        // steps
        var pace = Math.Clamp(speed / 4.5f, 0, 1);
        stepPhase = (stepPhase + dt * (4 * pace + 5.5f)) % MathF.Tau;
        stepAmount += (pace - stepAmount) * Smooth.Share(3, dt);
        var (side, swing) = MathF.SinCos(stepPhase);
        swing = MathF.Abs(swing);

        // raised to the eye or lowered again
        mounting += dt;
        var dip = mounting < MountSeconds ? MathF.Sin(MathF.PI * mounting / MountSeconds) * (1 - 0.4f * mounting / MountSeconds) : 0;
        var dipped = dip * MathF.Abs(mountWay);
        dip *= mountWay;

        // where free aim leads the view, the weapon is ahead of the look, not behind it
        var free = LXPrefs.FreeAim ? 1f : 0f;
        var steady = 1 - 0.75f * ads;
        var lag = 1 - 0.75f * free;
        var roll = free > 0 ? Math.Clamp(-LXBodycam.FreeYaw * LeadRoll, -30, 30) : -1.25f * look.X;
        lookRot.Step(new(-0.35f * look.Y * lag * steady, -0.3f * look.X * (1 - free) * steady, roll * steady), dt / weight);
        lookPos.Step(new Vector3(-0.0022f * look.X, 0.0018f * look.Y, 0) * lag * (1 - 0.8f * ads), dt / weight);

        var step = stepAmount * steady;
        var lean = 1 - 0.7f * ads;
        moveRot.Step(new(
            1.6f * lean * move.Y + 1.1f * step * swing + 3.5f * dip,
            -1.7f * lean * move.X + 2.2f * step * side - 2 * dip,
            -2 * lean * move.X + 1.2f * step * side + 9 * dip), dt);
        movePos.Step(new(
            -0.018f * lean * move.X + 0.016f * step * side + 0.008f * dipped,
            lean * (-0.008f * MathF.Abs(move.Y) - 0.004f * MathF.Abs(move.X)) + step * (0.008f - 0.016f * swing) - 0.018f * dipped,
            lean * (-0.026f * MathF.Max(move.Y, 0) - 0.02f * MathF.Min(move.Y, 0)) - 0.009f * dipped), dt);
        kickRot.Step(kickTurn, dt);
        kickPos.Step(kickPush, dt);
    }
}
