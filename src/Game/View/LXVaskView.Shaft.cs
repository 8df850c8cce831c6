namespace Lorvex;

/// <summary>His arms without a weapon: both hands on the shaft of something that he works with.</summary>
public static partial class LXVaskView
{
    /// <summary>In place of <see cref="Drive"/>, for this frame.</summary>
    /// <param name="shaft">Along it, toward the upper hand.</param>
    public static void HoldShaft(LXBrain me, Node cam, Vector3 lower, Vector3 upper, Vector3 shaft)
    {
        if (me.Primary is not { Kit: not null } rifle || !rifle || !Enabled || !Ready()) return;
        (view, driven) = (cam, Time.FrameCount);
        if (rifle != shown || rifle.Def != shownAs) Take(rifle, me);
        (root!.Active, weapon!.Active) = (true, false);
        root.SetPose(cam.Position, cam.Rotation);
        carry!.SetLocalPose(default, Quaternion.Identity);
        (shown, Brain, Active) = (rifle, me, true);
        if (Eye is { } camera) (camera.Near, camera.HeldFieldOfView) = (MathF.Min(camera.Near, Nearest), HipView);
        // the fingers close as around a grip
        if (hold != null) rig!.Pose(hold, 0);
        for (var side = 0; side < 2; side++)
        {
            var hand = LXSkin.Hand((cam.Forward + (side == 0 ? cam.Right : -cam.Right)).OnPlane(shaft), shaft);
            wrists[side]!.SetPose(LXSkin.WristOf(side, side == 0 ? lower : upper, hand), hand);
        }
        PoseArms();
        HideOwn(true, me, rifle);
    }
}
