namespace Lorvex;

/// <summary>The few houses that each side's main base stands among. Where a map has none, bases are open ground.</summary>
public sealed partial class LXField
{
    /// <summary>The middle of a side's hamlet, where soldiers appear there, and the place of its supply crate.</summary>
    public Vector3? HamletCentre(int side) => null;

    public Vector3? HamletSpawn(int side) => null;

    public (Vector3 At, Vector3 Facing)? HamletCrate(int side) => null;
}
