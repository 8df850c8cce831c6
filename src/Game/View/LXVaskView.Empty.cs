namespace Lorvex;

/// <summary>His arms without a weapon: on the shaft of something that he works with, or on what he climbs over.</summary>
public static partial class LXVaskView
{
    /// <summary>In place of <see cref="Drive"/>, for this frame: both hands around a shaft.</summary>
    /// <param name="shaft">Along it, toward the upper hand.</param>
    public static void HoldShaft(LXBrain me, Node cam, Vector3 lower, Vector3 upper, Vector3 shaft)
    {
        if (!Empty(me, cam)) return;
        for (var side = 0; side < 2; side++)
            Close(side, side == 0 ? lower : upper, LXSkin.Hand((cam.Forward + Inward(cam, side)).OnPlane(shaft), shaft));
        PoseArms();
    }

    /// <summary>Likewise, while he climbs or vaults: his palms lie where he holds on, whatever is free hangs below his sight.</summary>
    public static void Climb(LXBrain me, Node cam)
    {
        if (!Empty(me, cam)) return;
        for (var side = 0; side < 2; side++)
        {
            var held = cam.PointToWorld(new Vector3(side == 0 ? -0.2f : 0.2f, -0.6f, 0.2f));
            if (me.Body.HoldsOn(side, out var ledge) && cam.PointToLocal(ledge) is { Z: > 0.15f } seen)
                held = cam.PointToWorld((seen with { Y = MathF.Max(seen.Y, -SeenBelow * seen.Z) }).Clamped(ArmReach));
            Close(side, held, LXSkin.Hand(cam.Forward.Flat.Normalised - 0.2f * Vector3.UnitY, Inward(cam, side)));
        }
        PoseArms();
    }

    static Vector3 Inward(Node cam, int side) => side == 0 ? cam.Right : -cam.Right;

    static void Close(int side, Vector3 what, Quaternion hand) => wrists[side]!.SetPose(LXSkin.WristOf(side, what, hand), hand);

    /// <summary>Shows the arms alone; where the hands are is up to whoever asked.</summary>
    static bool Empty(LXBrain me, Node cam)
    {
        if (me.Primary is not { Kit: not null } rifle || !rifle || !Enabled || !Ready()) return false;
        (view, driven) = (cam, Time.FrameCount);
        if (rifle != shown || rifle.Def != shownAs) Take(rifle, me);
        (root!.Active, weapon!.Active) = (true, false);
        root.SetPose(cam.Position, cam.Rotation);
        carry!.SetLocalPose(default, Quaternion.Identity);
        (shown, Brain, Active) = (rifle, me, true);
        if (Eye is { } camera) (camera.Near, camera.HeldFieldOfView) = (MathF.Min(camera.Near, Nearest), HipView);
        // the fingers close as around a grip
        if (hold != null) rig!.Pose(hold, 0);
        HideOwn(true, me, rifle);
        return true;
    }
}
