namespace Lorvex;

/// <summary>His left hand leaves the weapon for the strap of whom he drags; the right one keeps it, muzzle up.</summary>
public sealed class DraggingHand(LXVaskView view)
{
    /// <summary>0..1: how far the hand is there.</summary>
    internal float Share { get; private set; }

    /// <summary>Where the strap was last, as the eye sees it.</summary>
    Vector3 grips;

    /// <summary>The weapon in one hand.</summary>
    internal static readonly (Vector3 Grip, Quaternion Turn) OneHanded = (new(0.2f, -0.2f, 0.3f), Rotations.Euler(-38, 8, -12));

    // From the eye to the left shoulder; an arm reaches no farther than this. Metres.
    static readonly Vector3 leftShoulder = new(-0.19f, -0.27f, -0.05f);
    internal const float ArmReach = 0.62f;

    /// <summary>The lower edge of what he sees, with room for a hand: metres down for each metre ahead.</summary>
    internal const float SeenBelow = 0.36f;

    internal void Pose(LXBrain me, Quaternion look)
    {
        var drags = LXHealth.Grip(me, out var strap);
        Share = Smooth.Toward(Share, drags ? 1 : 0, 3 * Time.Delta);
        if (Share == 0) return;
        if (drags)
        {
            var shoulder = view.Arms.Root!.PointToWorld(leftShoulder);
            grips = view.Arms.Root.PointToLocal(shoulder + (strap - shoulder).Clamped(ArmReach));
            // whom he sees before him, he sees his hand on
            if (grips.Z > 0.3f) grips.Y = MathF.Max(grips.Y, -SeenBelow * grips.Z);
        }
        var palmDown = LXSkin.Hand(look * (grips - leftShoulder), look.Right);
        var wrist = view.Weapon.Wrists[0]!;
        var share = Smooth.Step(Share);
        wrist.SetPose(Vector3.Lerp(wrist.Position, view.Arms.Root!.PointToWorld(grips), share),
            Rotations.Slerp(wrist.Rotation, palmDown, share));
    }
}
