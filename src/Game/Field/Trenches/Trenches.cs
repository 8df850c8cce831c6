namespace Lorvex;

/// <summary>
/// The works that the build asks for, in its order. Each is written in a file of its own beside this one; a call to a
/// partial method that isn't there yet does nothing.
/// </summary>
public static partial class LXTrenchField
{
    static partial void ForgetWorks();

    // ---- digging: they change H, and mark what they cut in trenchSegs, kitSegs, dugLines ----

    static partial void SerebTrenches();
    static partial void MarniTrenches();

    /// <summary>Cuts along a line, with ramps at its ends if wanted; sandbags lie on the side of the enemy (1 or -1 along u).</summary>
    static partial void Trench(List<DetVec2> line, bool rampStart, bool rampEnd, float enemyDir, bool sandbags, float deep, bool follow);

    static partial void Dugout(DetVec2 p, float enemyDir);
    static partial void Foxhole(DetVec2 p);
    static partial void Crater(DetVec2 p, float r, float depth);
    static partial void Wire(float u);

    // ---- once nobody digs any more ----

    /// <summary>Fills <see cref="kitDist"/>.</summary>
    static partial void KitDistBuild();

    static partial void KitBerms();

    // ---- what is seen of them: made under the root ----

    static partial void EmitProps();
    static partial void DugWalls();
    static partial void BarbEmit();
    static partial void KitEmit();
}
