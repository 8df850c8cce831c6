namespace Lorvex;

/// <summary>Where the eye sees the weapon: at the hip, ready, raised, running, at the eye; and how its weight shows.</summary>
public static partial class LXVaskView
{
    // ---- to tune; metres and degrees, x right, y up, z away from the eye ----

    /// <summary>Where the bore is above the right hand, from the hip and when held ready.</summary>
    public static Vector3 HoldAt = new(0.152f, -0.118f, 0.315f), ReadyAt = new(0.105f, -0.175f, 0.28f);

    public static float HoldToe = 2, HoldRise = 7, ReadyPitch = 0, ReadyCant = 30;

    /// <summary>From the grip to what the weapon swings about.</summary>
    public static Vector3 StockFromGrip;

    /// <summary>How much of its lead over the view is shown.</summary>
    public static float LeadVisual = 1;

    /// <summary>Where the weapon points in the world, and a scope on it looks.</summary>
    internal static Quaternion Pointing => Now.Pointing;

    /// <summary>What running does to it, and raising it over cover.</summary>
    static readonly (Vector3 Grip, Quaternion Turn) running = (new(0.13f, -0.215f, 0.28f), Rotations.Euler(-7, -46, 30)),
        raised = (new(0.17f, -0.2f, 0.27f), Rotations.Euler(-50, -8, 14));

    static readonly (Vector3 Grip, Quaternion Turn) pistolRunning = (new(0.10f, -0.19f, 0.38f), Rotations.Euler(26, -16, 6)),
        launcherRunning = (new(0.21f, -0.27f, 0.24f), Rotations.Euler(-10, -12, 8));

    /// <summary>Pistols are held out before the chest, launchers lie on the shoulder.</summary>
    static readonly Vector3 pistolAt = new(0.10f, -0.112f, 0.36f), launcherAt = new(0.215f, -0.098f, 0.3f);

    /// <summary>From where he draws it, and how far its muzzle hangs there.</summary>
    static readonly Vector3 drawnFrom = new(0.04f, -0.34f, -0.04f);

    const float DrawnPitch = 30;

    // ---- 0..1: how much of each there is ----

    sealed partial class Memory
    {
        public Quaternion Pointing = Quaternion.Identity;

        public float Hip = 1, Ready, Raise, Sprint;

        public Spring KickTurn = new(13, 0.62f, 1.2f), KickPush = new(13, 0.66f, 1.2f);

        public bool Aimed;

        public double FiredAt = -10;
    }

    /// <summary>The share of the kick that a scope shows.</summary>
    const float ScopeKick = 0.2f;

    /// <summary>Where the line of sight meets the eye.</summary>
    static Vector3 EyeOn(LXGun rifle) => rifle.RearLocal - rifle.SightLocal * BehindSight(rifle);

    /// <summary>Metres from the sight that he looks at, or through, to his eye.</summary>
    static float BehindSight(LXGun rifle) =>
        Now.Lens ? Now.Lens!.EyeRelief : rifle.Def.Launcher ? rifle.Def.EyeRelief : rifle.Def.Pistol ? PistolIrons : BehindIrons(rifle);

    // Metres from a rear sight to the eye: of a pistol, and of what lies at the shoulder.
    const float PistolIrons = 0.40f;
    const float NearestIrons = 0.10f;
    const float FarthestIrons = 0.24f;

    /// <summary>The cheek lies on the stock, so far from its end.</summary>
    static float BehindIrons(LXGun rifle)
    {
        const float CheekFromButt = 0.11f;
        return Math.Clamp(rifle.RearLocal.Z - rifle.RearZ - CheekFromButt, NearestIrons, FarthestIrons);
    }

    /// <summary>
    /// Sights that stand far ahead are seen through a narrower view: as large as near ones, and what lies between them and the eye
    /// doesn't fill the picture.
    /// </summary>
    static float AimViewOf(LXGun rifle)
    {
        const float NearPistol = 0.33f;
        const float NearNotch = 0.145f;
        const float NearRing = 0.105f;
        // what one looks through may be larger than what one looks over
        var near = rifle.Def.Pistol ? NearPistol : rifle.Kit is { Notched: true } && !LXMods.HasOptic(rifle.Node) ? NearNotch : NearRing;
        if (Now.Lens || rifle.Def.Launcher || BehindSight(rifle) is var away && away <= near) return AimView;
        return 2 * MathF.Atan(Half(AimView) * near / away) * Angles.ToDegrees;
    }

    static readonly SoundKind
        shouldered = new(LXAudio.Steps) { Clips = "Handling/raise_", Own = true, Pitch = (0.95f, 1.05f) },
        lowered = shouldered with { Clips = "Handling/lower_" };

    static void Place(LXGun rifle, Quaternion look, Quaternion gun, bool aiming, bool run)
    {
        var dt = Time.Delta;
        float Go(float value, bool on, float rate) => Smooth.Toward(value, on ? 1 : 0, rate * dt);
        var free = !aiming;
        var now = Now;
        if (aiming != now.Aimed) LXAudio.Play(aiming ? shouldered : lowered, default);
        now.Aimed = aiming;
        now.Hip = Go(now.Hip, free, 3.6f);
        now.Ready = Smooth.Toward(now.Ready, free && (LXWeaponPose.LocalMode == LXWeaponPose.Ready || PreviewReady) ? 1 : 0,
            2.6f * Time.UnscaledDelta);
        now.Raise = Go(now.Raise, free && LXWeaponPose.LocalMode == LXWeaponPose.Raised, 2.5f);
        now.Sprint = Go(now.Sprint, run && free && rifle.ReloadProgress == 0, 3.4f);
        var aim = Smooth.Step(1 - now.Hip);
        var atReady = Smooth.Step(now.Ready);

        // carried: the bore's place tells the grip's
        var (moved, turned) = UserPose(UserN);
        var (movedReady, turnedReady) = UserPose(UserR);
        var bore = Vector3.UnitY * rifle.BoreHeight;
        var turn = Rotations.Slerp(turned * Rotations.Euler(-HoldRise, -HoldToe, 0),
            turnedReady * Rotations.Euler(ReadyPitch, 0, ReadyCant), atReady);
        var at = Vector3.Lerp((rifle.Def.Pistol ? pistolAt : rifle.Def.Launcher ? launcherAt : HoldAt) + moved, ReadyAt + movedReady,
            atReady)
            - turn * bore;
        Toward(rifle.Def.Pistol ? pistolRunning : rifle.Def.Launcher ? launcherRunning : running, Smooth.Step(now.Sprint));
        Toward(raised, Smooth.Step(now.Raise));
        Toward(oneHanded, Smooth.Step(now.Drag));

        // at the eye: the line of sight is where he looks
        var level = Rotations.Look(rifle.SightLocal).Inverted;
        Toward((-(level * EyeOn(rifle)), level), aim);

        // its weight, and the lead that free aim gives it: about the hand from the hip, about the eye while aiming. There steps shift it
        // a little, but don't turn it: its sights show where it strikes.
        var calm = 1 - 0.9f * aim;
        var lead = Rotations.Slerp(Quaternion.Identity, look.Inverted * gun, float.Lerp(LeadVisual, Narrower, aim));
        var swing = lead * Rotations.Slerp(Quaternion.Identity, LXFpsFeel.GunRot, 1 - aim);
        var pivot = (at + StockFromGrip) * (1 - aim);
        at = pivot + swing * (at - pivot) + LXFpsFeel.GunPos * calm;
        turn = swing * turn;

        now.KickTurn.Step(default, dt);
        now.KickPush.Step(default, dt);
        at += now.KickPush.Value;
        // a narrow view shows more of it
        turn *= Rotations.Euler(now.KickTurn.Value * float.Lerp(1, Half(AimViewOf(rifle)) / Half(AimView), aim));
        // glass that magnifies would throw the target out of the picture
        now.Pointing = gun * Rotations.Euler(ScopeKick * now.KickTurn.Value);
        // it comes up from below when he takes it
        var away = MathF.Max(rifle.Held ? 1 - rifle.InHands : 0, Smooth.Step(now.Sunk));
        at += away * drawnFrom;
        turn *= Rotations.Euler(away * DrawnPitch, 0, 0);
        now.Carry!.SetLocalPose(at, turn);

        void Toward((Vector3 Grip, Quaternion Turn) pose, float share) =>
            (at, turn) = (Vector3.Lerp(at, pose.Grip, share), Rotations.Slerp(turn, pose.Turn, share));
    }

    /// <summary>The shown weapon has fired.</summary>
    public static void Shot(LXGun rifle)
    {
        if (!Owns(rifle)) return;
        var now = Now;
        var aim = Smooth.Step(1 - now.Hip);
        // the next shots of a burst find his arms tense
        var fresh = float.Lerp(0.45f, 1, Math.Clamp((float)(Time.Now - now.FiredAt) / 0.25f, 0, 1));
        var hard = fresh * MathF.Sqrt(Math.Clamp(rifle.Def.Recoil, 0.3f, 3)) * (1 - 0.45f * aim);
        // back into the shoulder, muzzle up, never twice alike
        now.KickPush.Hit(hard * new Vector3(Rand.Range(-0.06f, 0.06f), Rand.Range(0.02f, 0.10f) * (1 - aim), -Rand.Range(1.15f, 1.5f)));
        now.KickTurn.Hit(hard * new Vector3(-Rand.Range(210, 260) * (1 + 0.3f * aim), Rand.Range(-45, 45),
            Rand.Range(-90, 90) * (rifle.Def.Pistol ? 0.5f : 1)));
        now.FiredAt = Time.Now;
    }
}
