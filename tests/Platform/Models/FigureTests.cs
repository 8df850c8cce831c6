/*
 * Checks how clips give poses over time and how Limb.Reach bends an arm of two bones toward a
 * target. Clips are sampled by turning a time into a place with At and reading a track there, or
 * by letting a Rig pose the nodes with the tracks' names. The arms are chains of nodes, 0.3 and
 * 0.25 long, judged by where their joints end up.
 */
namespace Lorvex.Tests;

public sealed class FigureTests : InWorld
{
    /// <summary>
    /// Three keys at 0, 0.1 and 0.2 seconds. The head's X equals the number of its key, so a
    /// sampled X of 1.5 means halfway from the second key to the third. An empty list leaves that
    /// side of the bone alone.
    /// </summary>
    static Clip Nod(bool loops, float length) => new()
    {
        Length = length, FrameRate = 10, Loops = loops,
        Tracks = [new("head", [], [new(0, 0, 0), new(1, 0, 0), new(2, 0, 0)]),
            new("hand", [Quaternion.Identity, Rotations.Euler(0, 40, 0), Quaternion.Identity], [])],
    };

    /// <summary>
    /// Without looping, time stops at the ends. With it, time wraps both ways: -0.05 in 0.2 seconds
    /// is 0.15, so 1.5, and 30000.05 in 0.25 seconds is 0.05, so 0.5.
    /// </summary>
    [Theory]
    [InlineData(false, 0.2f, 0.05, 0.5f)]
    [InlineData(false, 0.2f, -3, 0)]
    [InlineData(false, 0.2f, 9, 2)]
    [InlineData(true, 0.2f, 0.25, 0.5f)]
    [InlineData(true, 0.2f, -0.05, 1.5f)]
    [InlineData(true, 0.3f, 0.25, 1)] // between the last key and the first
    [InlineData(true, 0.25f, 30000.05, 0.5f)]
    public void AClipHasAPoseAtAnyTime(bool loops, float length, double time, float expected)
    {
        var clip = Nod(loops, length);
        Assert.Equal(expected, clip.Tracks[0].Position(clip.At(time)).X, 1e-3f);
    }

    [Fact]
    public void AClipPosesTheBonesThatItMoves()
    {
        var root = new Node("figure");
        var head = new Node("head", root) { LocalPosition = Vector3.UnitY };
        var hand = new Node("hand", root);
        new Rig(root).Pose(Nod(true, 0.2f), 0.1);
        Assert.Equal(1, head.LocalPosition.X, 1e-5f);
        Assert.Equal(40, hand.LocalRotation.ToEuler().Y, 1e-3f);
    }

    /// <summary>A limb that was shot off is scaled away, and still posed with the rest.</summary>
    [Theory]
    [InlineData(0.001f, 1), InlineData(1, 0.001f), InlineData(0, 0)]
    public void AnArmThatIsGoneReachesForNothing(float scale, float scaleBelow)
    {
        var upper = new Node("upper") { Position = new Vector3(1, 2, 3), LocalScale = new Vector3(scale) };
        var lower = new Node("lower", upper) { LocalPosition = new Vector3(0, -0.3f, 0), LocalScale = new Vector3(scaleBelow) };
        var hand = new Node("hand", lower) { LocalPosition = new Vector3(0, -0.25f, 0) };
        Limb.Reach(upper, lower, hand, new Vector3(1, 2, 4), Vector3.UnitX);
        // The whole arm is 0.55 long, times the scale, with a little room for rounding. At scale 0
        // the hand must lie exactly at the shoulder, and a NaN fails too.
        Assert.InRange(Vector3.Distance(upper.Position, hand.Position), 0, 0.551f * scale);
    }

    [Theory]
    [InlineData(0.3f, 0.2f, 0.3f, 0, true)]
    [InlineData(0, 0.55f, 0, 0, true)]
    [InlineData(0, 3, 0, 0, false)]   // out of reach: stretched toward it
    [InlineData(0, 0.01f, 0, 0, false)] // nearer than it can fold
    [InlineData(0, 3, 0, 0.1f, false)]
    public void AnArmReachesWhatItCan(float x, float y, float z, float soft, bool reached)
    {
        var upper = new Node("upper") { Position = new Vector3(1, 2, 3) };
        var lower = new Node("lower", upper) { LocalPosition = new Vector3(0, -0.3f, 0) };
        var hand = new Node("hand", lower) { LocalPosition = new Vector3(0, -0.25f, 0) };
        hand.Rotation = Rotations.Euler(10, 20, 30);
        // A reachable target is drawn in by a hundredth, so that 0.55, the full length of the arm,
        // doesn't hang on rounding.
        var target = upper.Position + new Vector3(x, y, z) * (reached ? 0.99f : 1);

        Limb.Reach(upper, lower, hand, target, Vector3.UnitX, soft);

        Assert.Equal(0.3f, Vector3.Distance(upper.Position, lower.Position), 1e-4f);
        Assert.Equal(0.25f, Vector3.Distance(lower.Position, hand.Position), 1e-4f);
        // The hand keeps its rotation in the world although both bones above it have turned.
        Assert.True(Rotations.Angle(hand.Rotation, Rotations.Euler(10, 20, 30)) < 0.1f);
        if (reached) Assert.True(Vector3.Distance(hand.Position, target) < 1e-3f);
        else Assert.True(Vectors.Angle(hand.Position - upper.Position, target - upper.Position) < 0.5f);
        // The last vector given to Reach says which way the elbow goes, here toward positive X.
        Assert.True(lower.Position.X >= upper.Position.X - 1e-3f, "bends the wrong way");
    }
}
