namespace Lorvex;

/// <summary>
/// The player's eyes as a camera on a body: it bobs and rolls with his steps, his aim lags and sways with his breath, and the
/// weapon may lead the view within a window. A lens can bend the picture like that of a body camera.
/// </summary>
public static class LXBodycam
{
    const float LongestFrame = 0.1f;

    // ---- how far the weapon leads the view ----

    // Half the window, in degrees; the rate and damping with which the view follows; degrees in which it hardly does.
    public static float LeadYaw = 32, LeadPitch = 11;
    public static float LeadFollow = 8, LeadDamp = 0.5f, LeadDead = 2.5f;

    /// <summary>Degrees that the weapon points away from the view.</summary>
    public static float FreeYaw
    {
        get => Now.FreeYaw;
        set => Now.FreeYaw = value;
    }

    public static float FreePitch
    {
        get => Now.FreePitch;
        set => Now.FreePitch = value;
    }

    sealed class Memory
    {
        // how far the weapon leads
        public float FreeYaw, FreePitch;
        public Vector2 Turning;

        // his body
        public Vector3 AimDirection, EyeOffset;
        public double LastAim = -1, LastMove = -1, LastEye = -1, LastFree = -1;
        public float Phase, Roll, Dip, LastYaw;

        /// <summary>Metres a second, of the fall that he is in: below 0.</summary>
        public float Fastest;

        /// <summary>0..1, from running.</summary>
        public float Fatigue;

        // the lens
        public float LensAmount, PcLensK, LensAim, LensStrength;
    }

    static Memory Now => Scenes.Own<Memory>();

    // ---- lens ----

    /// <summary>How far it is faded in, 0..1.</summary>
    public static float LensAmount
    {
        get => Now.LensAmount;
        set => Now.LensAmount = value;
    }

    /// <summary>The strength of the desktop screen's own lens.</summary>
    public static float PcLensK
    {
        get => Now.PcLensK;
        set => Now.PcLensK = value;
    }

    static float Since(ref double last)
    {
        var seconds = Math.Clamp((float)(Time.Now - last), 0, LongestFrame);
        last = Time.Now;
        return seconds;
    }

    /// <summary>The wish to move goes through; running tires.</summary>
    public static Vector3 Move(Vector3 raw, bool run)
    {
        var now = Now;
        var dt = Since(ref now.LastMove);
        now.Fatigue = Math.Clamp(now.Fatigue + (run && raw.LengthSquared() > 0.1f ? 0.12f : -0.08f) * dt, 0, 1);
        return raw;
    }

    /// <summary>What he aims at: the point where his lagging, swaying aim is by now.</summary>
    public static Vector3 Aim(Vector3 aimPoint, Vector3 eye, bool aiming, bool running)
    {
        var way = aimPoint - eye;
        var distance = way.Length();
        if (distance < 0.01f) return aimPoint;
        var now = Now;
        var dt = Since(ref now.LastAim);
        var direction = way / distance;

        // a flick is followed at once
        if (now.AimDirection == default || Vectors.Angle(now.AimDirection, direction) > 70) now.AimDirection = direction;
        var rate = (aiming ? 16 : running ? 6 : 8) * (Device.Mobile ? 1 : 2.5f);
        now.AimDirection = Vectors.Slerp(now.AimDirection, direction, Smooth.Share(rate, dt)).Normalised;

        var side = Vector3.Cross(Vector3.UnitY, now.AimDirection);
        side = side.LengthSquared() < 1e-4f ? Vector3.UnitX : side.Normalised;
        var t = (float)Time.Now;
        var across = 2 * (Perlin.Noise(0.45f * t, 3.1f) - 0.5f);
        var up = 0.6f * MathF.Sin(1.35f * t) + Perlin.Noise(0.4f * t, 7.7f) - 0.5f;
        var sway = (aiming ? 0.12f : 0.35f) * (1 + 1.6f * now.Fatigue) * Angles.ToRadians * LXBreath.SwayK;
        return eye + distance * (now.AimDirection + sway * (across * side + up * Vector3.Cross(now.AimDirection, side))).Normalised;
    }

    /// <summary>After the view was put to the eye: adds steps, leaning into turns, landings and breath.</summary>
    public static void Camera(Node view, LXSkeleton? body, bool firstPerson, bool aiming)
    {
        Lens(view, firstPerson && LXPrefs.BodycamView, aiming);
        var now = Now;
        if (!view || !body || !body.Pelvis || !firstPerson)
        {
            now.EyeOffset = default;
            return;
        }
        var dt = Since(ref now.LastEye);
        var velocity = body.PelvisVelocity;
        var speed = velocity.Flat.Length();
        now.Phase = (now.Phase + dt * (1.55f * speed + 3.2f)) % MathF.Tau;

        // he has landed; whom another machine moves comes to rest over some frames
        now.Fastest = MathF.Min(now.Fastest, velocity.Y);
        if (velocity.Y > -0.5f)
        {
            if (now.Fastest < -3.5f) now.Dip = MathF.Min(-0.018f * now.Fastest, 0.12f);
            now.Fastest = 0;
        }
        now.Dip = Smooth.Toward(now.Dip, 0, 0.35f * dt);

        var yaw = view.Rotation.ToEuler().Y;
        var turned = Angles.Difference(now.LastYaw, yaw) / MathF.Max(dt, 0.001f);
        now.LastYaw = yaw;
        var leaning = Math.Clamp(-0.9f * Vector3.Dot(velocity.Flat, view.Right) - 0.006f * turned, -3.2f, 3.2f) * (aiming ? 0.35f : 1);
        now.Roll += (leaning - now.Roll) * Smooth.Share(6, dt);

        var bob = (aiming ? 0.3f : 1) * MathF.Min(speed / 4.5f, 1) * (body.Led ? 0.45f : 1);
        var step = MathF.Sin(now.Phase);
        now.EyeOffset = Vector3.Lerp(now.EyeOffset, new(0.022f * bob * step, 0.032f * bob * (MathF.Abs(step) - 0.5f) - now.Dip, 0),
            Smooth.Share(14, dt));

        var t = (float)Time.Now;
        var pitch = (aiming ? 0.4f : 1) * (0.12f * MathF.Sin(1.3f * t) + 0.2f * (Perlin.Noise(0.3f * t, 1.7f) - 0.5f))
            * (1 + 2 * now.Fatigue) * LXBreath.SwayK
            + 0.35f * bob * MathF.Sin(2 * now.Phase);
        view.SetPose(view.Position + view.Rotation * now.EyeOffset, view.Rotation * Rotations.Euler(pitch, 0.25f * bob * step, now.Roll));
    }

    // ---- free aim ----

    /// <summary>
    /// Takes the degrees that he looks around in this frame and gives back how far the view turns; the rest is the weapon's lead.
    /// </summary>
    public static void FreeAim(ref float dYaw, ref float dPitch, bool on, float ads, bool running)
    {
        var now = Now;
        var dt = Since(ref now.LastFree);
        if (!on || !LXPrefs.FreeAim)
        {
            dYaw += now.FreeYaw;
            dPitch += now.FreePitch;
            now.FreeYaw = 0;
            now.FreePitch = 0;
            now.Turning = default;
            return;
        }
        ads = Math.Clamp(ads, 0, 1);
        float Of(float usual, float run, float aim) => float.Lerp(running ? run : usual, aim, ads);
        var follow = Of(LeadFollow, 9, 15);
        var damp = Of(LeadDamp, 0.65f, 0.9f);
        var widest = new Vector2(Of(LeadYaw, 11, 2.6f), Of(LeadPitch, 5, 1.8f));
        var still = (running ? 0 : 1 - ads) * LeadDead * new Vector2(1, 0.6f);
        var pull = follow * follow * new Vector2(1, 1.3f);
        var brake = follow * damp * new Vector2(2, 2.28f);

        var lead = new Vector2(now.FreeYaw + dYaw, now.FreePitch + dPitch);
        var turn = Vector2.Zero;
        var steps = Math.Max((int)MathF.Ceiling(dt / 0.02f), 1);
        for (var i = 0; i < steps; i++)
        {
            var h = dt / steps;
            // softly inside the still middle, firmly beyond it
            var beyond = lead - Vector2.Clamp(lead, -still, still);
            now.Turning += h * (pull * (0.06f * lead + beyond) - brake * now.Turning);
            turn += h * now.Turning;
            lead -= h * now.Turning;
        }
        var kept = Vector2.Clamp(lead, -widest, widest);
        turn += lead - kept;
        dYaw = turn.X;
        dPitch = turn.Y;
        now.FreeYaw = kept.X;
        now.FreePitch = kept.Y;
    }

    /// <summary>Where the weapon points.</summary>
    public static Quaternion Gun(Quaternion look) => look * Rotations.Euler(Now.FreePitch, Now.FreeYaw, 0);

    /// <summary>
    /// With the camera on his chest the soldier's own weapon hangs low in the picture: its grip as the eye sees it, in metres.
    /// </summary>
    public static void HoldInView(LXGun rifle, Vector3 eye, Quaternion look)
    {
        const float Leads = 0.3f;
        if (!rifle || !LXPrefs.BodycamView) return;
        var gun = Gun(look);
        var low = rifle.Def.Pistol ? new Vector3(0.06f, -0.17f, 0.36f)
            : new Vector3(0.075f, -0.15f, Math.Clamp(-0.08f - rifle.RearZ, 0.12f, 0.22f));
        rifle.Drive(eye + look * low + Leads * (gun.Forward - look.Forward), rifle.HoldFor(gun * Rotations.Euler(1.5f, -2, 0)));
    }

    // ---- lens ----

    /// <summary>Fades the lens of the camera on this node in or out.</summary>
    public static void Lens(Node view, bool on, bool aiming)
    {
        if (!view || view.Get<Camera>() is not { } eye) return;
        var dt = Math.Clamp(Time.UnscaledDelta, 0, LongestFrame);
        var now = Now;
        now.LensAmount = Smooth.Toward(now.LensAmount, on ? 1 : 0, 3 * dt);
        now.LensAim = Smooth.Toward(now.LensAim, aiming ? 1 : 0, 4 * dt);
        if (now.LensAmount <= 0)
        {
            now.LensStrength = 0;
            if (eye.Get<LXBodycamLens>() is { } idle) idle.Enabled = false;
            return;
        }
        var lens = eye.Node.GetOrAdd<LXBodycamLens>();
        // a scope's own picture stays nearly straight
        now.LensStrength = now.LensAmount * (1 - 0.5f * now.LensAim) * (LXScope.ActiveView ? 0.3f : 1);
        lens.Strength = now.LensStrength;
        lens.Enabled = true;
        lens.Ring = now.LensAmount;
        lens.Stamp = Time.FrameCount;
    }

    public static void VehicleLens(Node view, bool on) => Lens(view, on && LXPrefs.BodycamView, aiming: false);

    public static void LensOff()
    {
        Now.LensStrength = 0;
        Now.LensAmount = 0;
    }

    /// <summary>Where a point of the straight picture, in pixels, is seen through the lens.</summary>
    public static Vector3 OnScreen(Vector3 point)
    {
        var now = Now;
        var strength = MathF.Max(now.LensStrength, now.PcLensK);
        var size = new Vector2(Window.Width, Window.Height);
        if (strength <= 0.001f || size.X < 1 || size.Y < 1) return point;
        return new(LensBend.Bent(new Vector2(point.X, point.Y) / size, size.X / size.Y, strength) * size, point.Z);
    }

    /// <summary>
    /// Degrees of view for a field of view and how far he aims: the lens widens it, and so do his arms, which take up room in it.
    /// </summary>
    public static float Fov(float fov, float ads)
    {
        // from the hip, and at his eye
        const float LensHip = 20;
        const float LensAims = 6;
        const float ArmsHip = 12;
        const float ArmsAim = 4;
        ads = Math.Clamp(ads, 0, 1);
        return fov + float.Lerp(LensHip, LensAims, ads) * Now.LensAmount + (LXVaskView.Now.Active ? float.Lerp(ArmsHip, ArmsAim, ads) : 0);
    }
}

/// <summary>Bends the picture of the camera beside it, as long as somebody drives it.</summary>
public sealed class LXBodycamLens : CameraEffect
{
    static readonly Material glass = (Material)new Material("Hidden/Lorvex/Bodycam").Keep();

    public float Strength = 1, Ring = 1;

    /// <summary>The last frame in which it was driven.</summary>
    public int Stamp;

    protected override void Apply(Picture from, Picture to)
    {
        if (Time.FrameCount > Stamp + 2)
        {
            LXBodycam.LensOff();
            Enabled = false;
        }
        glass.Set("_Strength", Enabled ? Strength : 0);
        glass.Set("_Ring", Enabled ? Ring : 0);
        Renderer.Copy(from, to, glass);
    }
}
