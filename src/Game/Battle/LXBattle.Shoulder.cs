namespace Lorvex;

/// <summary>
/// Over his soldier's shoulder the player sees the weapon in the soldier's own hands: it is raised to where he aims. From there one
/// looks round corners, so it is allowed only to those who fight alone.
/// </summary>
public sealed partial class LXBattle
{
    internal const Key ShoulderKey = Key.F5;

    /// <summary>The grip, seen from the chest: to the right, up and ahead, in metres. A launcher's height counts from its bore.</summary>
    static readonly Vector3 rifleAtShoulder = new(0.13f, 0.1f, 0.2f), pistolAtShoulder = new(0.05f, 0.2f, 0.44f),
        launcherAtShoulder = new(0.15f, 0.27f, 0.19f);

    /// <summary>Where he holds the weapon while he aims or shoots, in the world.</summary>
    Vector3? raisedGrip;

    void SwitchView()
    {
        if (!LXTouch.GetKeyDown(ShoulderKey) || (LXNet.Active && !LXNet.OfflineWar)) return;
        FirstPerson = !FirstPerson;
        (eyes, pivot, head) = (default, default, null);
        Notice?.Invoke(LXLang.T(FirstPerson ? "View: through his eyes" : "View: over the shoulder"));
    }

    /// <summary>Points the weapon at what lies under the crosshair.</summary>
    void RaiseToAim(LXBrain soldier, bool aiming)
    {
        const float Follows = 40;
        var rifle = soldier.Body.Rifle;
        var shoots = LXCursor.Locked && LXTouch.GetMouseButton(0);
        if (FirstPerson || !soldier.Body.Armed || !rifle || rifle!.ReloadProgress > 0 || !(aiming || shoots))
        {
            raisedGrip = null;
            return;
        }
        var seen = rifle.Pistol ? pistolAtShoulder : rifle.Launcher
            ? launcherAtShoulder - rifle.BoreHeight * Vector3.UnitY : rifleAtShoulder;
        var grip = soldier.Body.Body.Chest.Node.Position + Rotations.Euler(0, camYaw, 0) * seen;
        raisedGrip = raisedGrip is { } last ? Vector3.Lerp(last, grip, Smooth.Share(Follows, Time.UnscaledDelta)) : grip;
        var way = AimPoint - raisedGrip.Value - rifle.BoreHeight * Vector3.UnitY;
        if (way.LengthSquared() > 0.5f) rifle.Drive(raisedGrip.Value, Rotations.Look(way));
    }
}
