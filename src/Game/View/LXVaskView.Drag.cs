namespace Lorvex;

/// <summary>His left hand leaves the weapon for the strap of whom he drags; the right one keeps it, muzzle up.</summary>
public static partial class LXVaskView
{
    sealed partial class Memory
    {
        /// <summary>0..1: how far the hand is there.</summary>
        public float Drag;

        /// <summary>Where the strap was last, as the eye sees it.</summary>
        public Vector3 Grips;
    }

    /// <summary>The weapon in one hand.</summary>
    static readonly (Vector3 Grip, Quaternion Turn) oneHanded = (new(0.2f, -0.2f, 0.3f), Rotations.Euler(-38, 8, -12));

    /// <summary>From the eye to the left shoulder; an arm reaches no farther than this. Metres.</summary>
    static readonly Vector3 leftShoulder = new(-0.19f, -0.27f, -0.05f);

    const float ArmReach = 0.62f;

    /// <summary>The lower edge of what he sees, with room for a hand: metres down for each metre ahead.</summary>
    const float SeenBelow = 0.36f;

    static void DragHand(LXBrain me, Quaternion look)
    {
        var drags = LXHealth.Grip(me, out var strap);
        var now = Now;
        now.Drag = Smooth.Toward(now.Drag, drags ? 1 : 0, 3 * Time.Delta);
        if (now.Drag == 0) return;
        if (drags)
        {
            var shoulder = now.Root!.PointToWorld(leftShoulder);
            now.Grips = now.Root.PointToLocal(shoulder + (strap - shoulder).Clamped(ArmReach));
            // whom he sees before him, he sees his hand on
            if (now.Grips.Z > 0.3f) now.Grips.Y = MathF.Max(now.Grips.Y, -SeenBelow * now.Grips.Z);
        }
        var palmDown = LXSkin.Hand(look * (now.Grips - leftShoulder), look.Right);
        var wrist = now.Wrists[0]!;
        var share = Smooth.Step(now.Drag);
        wrist.SetPose(Vector3.Lerp(wrist.Position, now.Root!.PointToWorld(now.Grips), share),
            Rotations.Slerp(wrist.Rotation, palmDown, share));
    }
}
