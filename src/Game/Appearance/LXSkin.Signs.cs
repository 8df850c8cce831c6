namespace Lorvex;

/// <summary>A free right hand that is raised to be seen.</summary>
public sealed partial class LXSkin
{
    /// <summary>Degrees that each joint of a finger bends: in a fist, and held out.</summary>
    const float Closed = 82, Straight = 4;

    public LXBrain? Soldier => owner ? owner!.Brain : null;

    /// <summary>The hand points up.</summary>
    /// <param name="thumb">Where the thumb's side of the hand is.</param>
    /// <param name="elbow">Where the elbow shall hang.</param>
    /// <param name="held">Fingers that are held out, the index first; the others make a fist.</param>
    internal void RaiseHand(Vector3 wrist, Vector3 thumb, Vector3 elbow, ReadOnlySpan<bool> held)
    {
        var (upper, lower, hand) = (arms[1][0], arms[1][1], arms[1][2]);
        hand.Rotation = Hand(Vector3.UnitY, thumb);
        Limb.Reach(upper, lower, hand, wrist, elbow);
        for (var joint = 0; joint < fingers[1].Length; joint++)
            fingers[1][joint].LocalRotation = Rotations.Euler(0, 0, held[joint / 3] ? -Straight : -Closed);
        // from there they go back to how they usually lie
        fists[1] = Closed;
    }

    /// <summary>The wrist of a hand that holds something there.</summary>
    internal static Vector3 WristOf(int side, Vector3 held, Quaternion hand) =>
        held + hand * new Vector3(side == 0 ? -Thickness : Thickness, Palm, 0);

    /// <summary>A hand closes around a shaft.</summary>
    /// <param name="fingers">Where they point before they close.</param>
    /// <param name="thumb">Along the shaft.</param>
    internal void Grasp(int side, Vector3 shaft, Vector3 fingers, Vector3 thumb, Vector3 elbow)
    {
        const float Around = 62;
        var (upper, lower, hand) = (arms[side][0], arms[side][1], arms[side][2]);
        hand.Rotation = Hand(fingers, thumb);
        Limb.Reach(upper, lower, hand, WristOf(side, shaft, hand.Rotation), elbow);
        foreach (var joint in this.fingers[side]) joint.LocalRotation = Rotations.Euler(0, 0, side == 0 ? Around : -Around);
        fists[side] = Around;
    }
}
