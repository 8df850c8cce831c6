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

    /// <summary>Degrees that the weapon rolls for each degree that it leads the view.</summary>
    public static float LeadRoll;

    /// <summary>Where the held weapon is moved and turned to.</summary>
    public static Vector3 GunPos
    {
        get => Now.GunPos;
        set => Now.GunPos = value;
    }

    public static Quaternion GunRot
    {
        get => Now.GunRot;
        set => Now.GunRot = value;
    }

    /// <summary>The eye's share of the kick.</summary>
    public static Quaternion CamKick
    {
        get => Now.CamKick;
        set => Now.CamKick = value;
    }

    sealed class Memory
    {
        public Vector3 GunPos;
        public Quaternion GunRot = Quaternion.Identity;
        public Quaternion CamKick = Quaternion.Identity;

        public Vector2 Look;
        public Vector3 Move, KickTurn, KickPush;

        public Spring LookRot = new(9, 0.55f, 0.55f), LookPos = new(9, 0.6f, 0.6f);
        public Spring MoveRot = new(7, 0.7f, 0.5f), MovePos = new(7, 0.7f, 0.5f);
        public Spring KickRot = new(14, 0.5f, 1.2f), KickPos = new(14, 0.55f, 1.2f);

        public float StepPhase, StepAmount;
        public float LastAds, Mounting = 9, MountWay = 1;
        public int LastFrame = -1;
    }

    static Memory Now => Scenes.Own<Memory>();

    /// <summary>Nothing moves it any more.</summary>
    static void Rest()
    {
        var now = Now;
        now.Look = default;
        now.Move = default;
        now.KickTurn = default;
        now.KickPush = default;
        now.LookRot.Rest();
        now.LookPos.Rest();
        now.MoveRot.Rest();
        now.MovePos.Rest();
        now.KickRot.Rest();
        now.KickPos.Rest();
        now.GunPos = default;
        now.GunRot = now.CamKick = Quaternion.Identity;
    }

    public static void Shot(float recoil, float ads, bool pistol)
    {
        var hard = Math.Clamp(recoil, 0.3f, 3) * (1 - 0.4f * Math.Clamp(ads, 0, 1));
        var now = Now;
        now.KickTurn += hard * new Vector3(-Rand.Range(2.2f, 3.4f), Rand.Range(-1.2f, 1.2f), (pistol ? 0.5f : 1) * Rand.Range(-2.5f, 2.5f));
        now.KickPush += hard * new Vector3(Rand.Range(-0.004f, 0.004f), Rand.Range(0.002f, 0.008f), -Rand.Range(0.025f, 0.04f));
        now.KickTurn = now.KickTurn.Clamped(9);
        now.KickPush = now.KickPush.Clamped(0.09f);
    }

    /// <summary>Moves the weapon in the soldier's own hands, where no others are shown.</summary>
    public static void Apply(LXGun gun, Quaternion view)
    {
        var now = Now;
        if (gun) gun.Feel(view, now.GunPos, now.GunRot);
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
        var now = Now;
        if (now.LastFrame == Time.FrameCount) return;
        now.LastFrame = Time.FrameCount;
        if (active) Advance(dYaw, dPitch, wish, speed, ads, mass, MathF.Min(Time.UnscaledDelta, LongestFrame));
        else Rest();
    }

    internal static void Advance(float dYaw, float dPitch, Vector2 wish, float speed, float ads, float mass, float seconds)
    {
        if (seconds <= 0) return;
        // heavier weapons swing more slowly and further
        var weight = Math.Clamp(MathF.Sqrt(MathF.Max(mass, 0.5f) / UsualMass), 0.7f, 1.6f);
        var now = Now;
        now.Look += weight * new Vector2(Math.Clamp(dYaw, -12, 12), Math.Clamp(dPitch, -12, 12));
        if (now.Look.Length() > 14) now.Look *= 14 / now.Look.Length();

        if (ads > Raised != now.LastAds > Raised)
        {
            now.Mounting = 0;
            now.MountWay = ads > now.LastAds ? 1 : -0.6f;
        }
        now.LastAds = ads;

        for (var left = seconds; left > 1e-5f; left -= LongestStep)
            Swing(MathF.Min(left, LongestStep), weight, wish, speed, Math.Clamp(ads, 0, 1));

        now.LookRot.Clamp(38);
        now.MoveRot.Clamp(16);
        now.KickRot.Clamp(12);
        now.LookPos.Clamp(0.07f);
        now.MovePos.Clamp(0.07f);
        now.KickPos.Clamp(0.1f);
        now.GunRot = Rotations.Euler(now.LookRot.Value + now.MoveRot.Value + now.KickRot.Value);
        now.GunPos = now.LookPos.Value + now.MovePos.Value + now.KickPos.Value;
        var kick = now.KickRot.Value;
        now.CamKick = Rotations.Euler((0.3f - 0.12f * Math.Clamp(ads, 0, 1)) * kick.X, 0.2f * kick.Y,
            0.35f * kick.Z + (1 - ads) * 0.08f * now.MoveRot.Value.Z);
    }

    static void Swing(float dt, float weight, Vector2 wish, float speed, float ads)
    {
        var now = Now;
        // what pushed it fades
        now.Look *= 1 - Smooth.Share(6.5f / weight, dt);
        now.Move = Vector3.Lerp(now.Move, new(wish, 0), Smooth.Share(3.8f, dt));
        now.KickTurn *= 1 - Smooth.Share(22, dt);
        now.KickPush *= 1 - Smooth.Share(20, dt);

        // steps
        var pace = Math.Clamp(speed / 4.5f, 0, 1);
        now.StepPhase = (now.StepPhase + dt * (4 * pace + 5.5f)) % MathF.Tau;
        now.StepAmount += (pace - now.StepAmount) * Smooth.Share(3, dt);
        var (side, swing) = MathF.SinCos(now.StepPhase);
        swing = MathF.Abs(swing);

        // raised to the eye or lowered again
        now.Mounting += dt;
        var dip = now.Mounting < MountSeconds
            ? MathF.Sin(MathF.PI * now.Mounting / MountSeconds) * (1 - 0.4f * now.Mounting / MountSeconds) : 0;
        var dipped = dip * MathF.Abs(now.MountWay);
        dip *= now.MountWay;

        // where free aim leads the view, the weapon is ahead of the look, not behind it
        var free = LXPrefs.FreeAim ? 1f : 0f;
        var steady = 1 - 0.75f * ads;
        var lag = 1 - 0.75f * free;
        var roll = free > 0 ? Math.Clamp(-LXBodycam.FreeYaw * LeadRoll, -30, 30) : -1.25f * now.Look.X;
        now.LookRot.Step(new(-0.35f * now.Look.Y * lag * steady, -0.3f * now.Look.X * (1 - free) * steady, roll * steady), dt / weight);
        now.LookPos.Step(new Vector3(-0.0022f * now.Look.X, 0.0018f * now.Look.Y, 0) * lag * (1 - 0.8f * ads), dt / weight);

        var step = now.StepAmount * steady;
        var lean = 1 - 0.7f * ads;
        now.MoveRot.Step(new(
            1.6f * lean * now.Move.Y + 1.1f * step * swing + 3.5f * dip,
            -1.7f * lean * now.Move.X + 2.2f * step * side - 2 * dip,
            -2 * lean * now.Move.X + 1.2f * step * side + 9 * dip), dt);
        now.MovePos.Step(new(
            -0.018f * lean * now.Move.X + 0.016f * step * side + 0.008f * dipped,
            lean * (-0.008f * MathF.Abs(now.Move.Y) - 0.004f * MathF.Abs(now.Move.X)) + step * (0.008f - 0.016f * swing) - 0.018f * dipped,
            lean * (-0.026f * MathF.Max(now.Move.Y, 0) - 0.02f * MathF.Min(now.Move.Y, 0)) - 0.009f * dipped), dt);
        now.KickRot.Step(now.KickTurn, dt);
        now.KickPos.Step(now.KickPush, dt);
    }
}
