namespace Lorvex;

/// <summary>
/// The works that the build asks for, in its order. Each is written in a file of its own beside this one; a call to a
/// partial method that isn't there yet does nothing.
/// </summary>
public sealed partial class LXField
{
    // ---- digging: they change H, and mark what they cut in trenchSegs and dugLines ----

    partial void SerebTrenches();
    partial void MarniTrenches();

    /// <summary>Cuts along a line, with ramps at its ends if wanted; sandbags lie on the side of the enemy (1 or -1 along u).</summary>
    partial void Trench(List<DetVec2> line, bool rampStart, bool rampEnd, float enemyDir, bool sandbags, float deep, bool follow);

    partial void Dugout(DetVec2 p, float enemyDir);
    partial void Foxhole(DetVec2 p);

    /// <summary>A dugout behind a house; the way in leads that way.</summary>
    partial void Cellar(DetVec2 at, DetVec2 entry);
    partial void Crater(DetVec2 p, float r, float depth);
    partial void Wire(float u);

    // ---- once nobody digs any more ----

    /// <summary>Fills <see cref="kitDist"/>.</summary>
    partial void KitDistBuild();

    partial void KitBerms();

    // ---- what is seen of them: made under the root ----

    partial void EmitProps();
    partial void DugWalls();
    partial void BarbEmit();
    partial void KitEmit();
}
