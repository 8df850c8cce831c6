namespace Lorvex;

/// <summary>Where the eye sees the weapon: at the hip, ready, raised, running, at the eye; and how its weight shows.</summary>
public sealed class Carrying(LXVaskView view)
{
    /// <summary>Where the weapon points in the world, and a scope on it looks.</summary>
    internal Quaternion Pointing { get; private set; } = Quaternion.Identity;

    /// <summary>What running does to it, and raising it over cover.</summary>
    static readonly (Vector3 Grip, Quaternion Turn) running = (new(0.13f, -0.215f, 0.28f), Rotations.Euler(-7, -46, 30)),
        raised = (new(0.17f, -0.2f, 0.27f), Rotations.Euler(-50, -8, 14));

    static readonly (Vector3 Grip, Quaternion Turn) pistolRunning = (new(0.10f, -0.19f, 0.38f), Rotations.Euler(26, -16, 6)),
        launcherRunning = (new(0.21f, -0.27f, 0.24f), Rotations.Euler(-10, -12, 8));

    /// <summary>Pistols are held out before the chest, launchers lie on the shoulder.</summary>
    static readonly Vector3 pistolAt = new(0.10f, -0.112f, 0.36f), launcherAt = new(0.215f, -0.098f, 0.3f);

    // From where he draws it, and how far its muzzle hangs there.
    static readonly Vector3 drawnFrom = new(0.04f, -0.34f, -0.04f);
    const float DrawnPitch = 30;

    /// <summary>The share of its nodding that is seen.</summary>
    const float Nods = 0.6f;

    // ---- 0..1: how much of each there is ----

    internal float Hip { get; private set; } = 1;

    float ready, raise, sprint;

    /// <summary>0 held up, 1 below what he sees; more: it stays there for a while.</summary>
    internal float Sunk;

    /// <summary>0..1: how far it is at his eye.</summary>
    internal float Aim => Smooth.Step(1 - Hip);

    Spring kickTurn = new(13, 0.62f, 1.2f), kickPush = new(13, 0.66f, 1.2f);

    bool aimed;

    internal double FiredAt { get; private set; } = -10;

    /// <summary>The share of the kick that a scope shows.</summary>
    const float ScopeKick = 0.2f;

    static readonly SoundKind
        shouldered = new(LXAudio.Steps) { Clips = "Handling/raise_", Own = true, Pitch = (0.95f, 1.05f) },
        lowered = shouldered with { Clips = "Handling/lower_" };

    internal void Place(LXGun rifle, Quaternion look, Quaternion gun, bool aiming, bool run)
    {
        var dt = Time.Delta;
        float Go(float value, bool on, float rate) => Smooth.Toward(value, on ? 1 : 0, rate * dt);
        var free = !aiming;
        if (aiming != aimed) LXAudio.Play(aiming ? shouldered : lowered, default);
        aimed = aiming;
        Hip = Go(Hip, free, 3.2f);
        ready = Smooth.Toward(ready, free && (LXWeaponPose.LocalMode == LXWeaponPose.Ready || LXVaskView.PreviewReady) ? 1 : 0,
            2.6f * Time.UnscaledDelta);
        raise = Go(raise, free && LXWeaponPose.LocalMode == LXWeaponPose.Raised, 2.5f);
        sprint = Go(sprint, run && free && rifle.ReloadProgress == 0, 3.4f);
        var aim = Aim;
        var atReady = Smooth.Step(ready);

        // carried: the bore's place tells the grip's. How a player likes to hold it counts for what lies at the shoulder
        var longGun = !rifle.Def.Pistol && !rifle.Def.Launcher;
        var (moved, turned) = LXVaskView.UserPose(longGun ? LXVaskView.UserN : LXVaskView.DefN);
        var (movedReady, turnedReady) = LXVaskView.UserPose(longGun ? LXVaskView.UserR : LXVaskView.DefR);
        var bore = Vector3.UnitY * rifle.BoreHeight;
        var turn = Rotations.Slerp(turned * Rotations.Euler(-LXVaskView.HoldRise, -LXVaskView.HoldToe, 0),
            turnedReady * Rotations.Euler(LXVaskView.ReadyPitch, 0, LXVaskView.ReadyCant), atReady);
        var atHip = rifle.Def.Pistol ? pistolAt : rifle.Def.Launcher ? launcherAt : LXVaskView.HoldAt;
        var at = Vector3.Lerp(atHip + moved, LXVaskView.ReadyAt + movedReady, atReady) - turn * bore;
        Toward(rifle.Def.Pistol ? pistolRunning : rifle.Def.Launcher ? launcherRunning : running, Smooth.Step(sprint));
        Toward(raised, Smooth.Step(raise));
        Toward(DraggingHand.OneHanded, Smooth.Step(view.Drag.Share));

        // at the eye: the line of sight is where he looks
        var level = Rotations.Look(rifle.SightLocal).Inverted;
        Toward((-(level * view.Near.EyeOn(rifle)), level), aim);

        // its weight, and the lead that free aim gives it: about the hand from the hip, about the eye while aiming.
        var calm = 1 - 0.9f * aim;
        var lead = Rotations.Slerp(Quaternion.Identity, look.Inverted * gun, float.Lerp(LXVaskView.LeadVisual, view.Near.Narrower, aim));
        var felt = LXFpsFeel.GunRot.ToEuler();
        var swing = lead * Rotations.Euler(Nods * Angles.Difference(0, felt.X), felt.Y, felt.Z);
        var pivot = (at + LXVaskView.StockFromGrip) * (1 - aim);
        at = pivot + swing * (at - pivot) + LXFpsFeel.GunPos * calm;
        turn = swing * turn;

        kickTurn.Step(default, dt);
        kickPush.Step(default, dt);
        at += kickPush.Value;
        // a narrow view shows more of it
        var narrowed = NearView.Half(view.Near.AimViewOf(rifle)) / NearView.Half(NearView.AimView);
        turn *= Rotations.Euler(kickTurn.Value * float.Lerp(1, narrowed, aim));
        // glass that magnifies would throw the target out of the picture
        Pointing = gun * Rotations.Euler(ScopeKick * kickTurn.Value);
        // it comes up from below when he takes it
        var away = MathF.Max(rifle.Held ? 1 - rifle.InHands : 0, Smooth.Step(Sunk));
        at += away * drawnFrom;
        turn *= Rotations.Euler(away * DrawnPitch, 0, 0);
        view.Arms.Carry!.SetLocalPose(at, turn);

        void Toward((Vector3 Grip, Quaternion Turn) pose, float share) =>
            (at, turn) = (Vector3.Lerp(at, pose.Grip, share), Rotations.Slerp(turn, pose.Turn, share));
    }

    /// <summary>The shown weapon has fired.</summary>
    public void Shot(LXGun rifle)
    {
        if (!view.Owns(rifle)) return;
        var aim = Aim;
        // the next shots of a burst find his arms tense
        var fresh = float.Lerp(0.45f, 1, Math.Clamp((float)(Time.Now - FiredAt) / 0.25f, 0, 1));
        var hard = fresh * MathF.Sqrt(Math.Clamp(rifle.Def.Recoil, 0.3f, 3)) * (1 - 0.45f * aim);
        // back into the shoulder, muzzle up, never twice alike
        kickPush.Hit(hard * new Vector3(Rand.Range(-0.06f, 0.06f), Rand.Range(0.02f, 0.10f) * (1 - aim), -Rand.Range(1.15f, 1.5f)));
        kickTurn.Hit(hard * new Vector3(-Rand.Range(210, 260) * (1 + 0.3f * aim), Rand.Range(-45, 45),
            Rand.Range(-90, 90) * (rifle.Def.Pistol ? 0.5f : 1)));
        FiredAt = Time.Now;
    }
}
