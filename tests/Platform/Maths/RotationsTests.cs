/*
 * Pins down the conventions of rotations, directions and smoothing that other code builds on:
 * which way angles count, in which order turns apply, and what comes out when there is no
 * direction to work with. Vectors and rotations are compared through the two Same helpers, which
 * allow for rounding, and plain numbers with a tolerance of their own.
 */
namespace Lorvex.Tests;

public class RotationsTests
{
    static readonly Vector3 x = Vector3.UnitX, y = Vector3.UnitY, z = Vector3.UnitZ;

    static void Same(Vector3 expected, Vector3 actual, float within = 1e-5f) =>
        Assert.True(Vector3.Distance(expected, actual) <= within, $"expected {expected}, got {actual}");

    /// <summary>
    /// Compares by the angle between the two, in degrees, not number by number.
    /// </summary>
    static void Same(Quaternion expected, Quaternion actual, float degrees = 0.01f) =>
        Assert.True(Rotations.Angle(expected, actual) <= degrees, $"expected {expected}, got {actual}");

    /// <summary>
    /// Each row has a name, the actual result and then the expected one. For roll, pitch and yaw of
    /// 90 each: x rolls up to y, pitch takes y to z, and yaw takes z to x. For the matrix: z is
    /// scaled to (0, 0, 3), turned to (3, 0, 0) and moved to (3, 5, 0).
    /// </summary>
    public static TheoryData<string, Vector3, Vector3> Conventions => new()
    {
        { "positive pitch looks down", Rotations.Euler(90, 0, 0) * z, -y },
        { "positive yaw turns right", Rotations.Euler(0, 90, 0) * z, x },
        { "positive roll lifts the right side", Rotations.Euler(0, 0, 90) * x, y },
        { "roll first, then pitch, then yaw", Rotations.Euler(90, 90, 90) * x, x },
        { "a * b turns by b first", Rotations.Around(y, 90) * Rotations.Around(x, 90) * z, -y },
        { "looking along x", Rotations.Look(x, y).Right, -z },
        { "looking up keeps a direction", Rotations.Look(y, y).Forward, y },
        { "looking nowhere", Rotations.Look(Vector3.Zero, y).Forward, z },
        { "half a turn", Rotations.FromTo(x, -x) * x, -x },
        { "a matrix scales, turns, moves", Vector3.Transform(z,
            Matrices.Pose(new Vector3(0, 5, 0), Rotations.Euler(0, 90, 0), new Vector3(1, 1, 3))), new Vector3(3, 5, 0) },
        { "too short to normalise", new Vector3(1e-5f, 0, 0).Normalised, Vector3.Zero },
    };

    [Theory, MemberData(nameof(Conventions))]
    public void Space(string what, Vector3 actual, Vector3 expected)
    {
        Assert.NotEmpty(what);
        Same(expected, actual);
    }

    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(330, 45, 10)]
    [InlineData(80, 350, 200)]
    [InlineData(270, 20, 0)]
    [InlineData(89.99f, 120, 0)]
    public void EulerReadsBack(float pitch, float yaw, float roll)
    {
        var angles = Rotations.Euler(pitch, yaw, roll).ToEuler();
        Same(Rotations.Euler(pitch, yaw, roll), Rotations.Euler(angles), 0.05f);
        foreach (var (expected, actual) in new[] { (pitch, angles.X), (yaw, angles.Y), (roll, angles.Z) })
        {
            Assert.InRange(actual, 0, 359.9999999f);
            // The difference goes round the circle, so 359.98 read back for 0 is only 0.02 off.
            Assert.InRange(Angles.Difference(expected, actual), -0.05f, 0.05f);
        }
    }

    [Fact]
    public void TurnsTheShorterWay()
    {
        // From 350 to 30 is 40 degrees through zero. Half of it ends at 10, also when the target's
        // sign is flipped, which is the same rotation. Slerp stops at the target for a share of 3,
        // while SlerpBeyond goes on to 350 + 120 = 110.
        var (from, to) = (Rotations.Euler(0, 350, 0), Rotations.Euler(0, 30, 0));
        Same(Rotations.Euler(0, 10, 0), Rotations.Slerp(from, to, 0.5f));
        Same(Rotations.Euler(0, 10, 0), Rotations.Slerp(from, -to, 0.5f));
        Same(to, Rotations.Slerp(from, to, 3));
        Same(Rotations.Euler(0, 110, 0), Rotations.SlerpBeyond(from, to, 3));
        Same(Rotations.Euler(0, 355, 0), Rotations.Toward(from, to, 5));
        Same(to, Rotations.Toward(from, to, 50));
        Assert.Equal(40, Rotations.Angle(from, to), 1e-3f);
    }

    [Fact]
    public void SplitsIntoSwingAndTwist()
    {
        var rotation = Rotations.Euler(40, 70, -20);
        // The axis needn't have length 1. The twist comes first and leaves the axis where it is;
        // the swing has no part around it, hence the zero Y.
        var (swing, twist) = rotation.Split(y * 2);
        Same(rotation, swing * twist);
        Same(y, twist * y);
        Assert.Equal(0, new Vector3(swing.X, swing.Y, swing.Z).Y, 1e-5f);
    }

    [Fact]
    public void Directions()
    {
        Assert.Equal(90, Vectors.SignedAngle(z, x, y), 1e-3f);
        Assert.Equal(-90, Vectors.SignedAngle(x, z, y), 1e-3f);
        Assert.Equal(90, x.Heading, 1e-3f);
        Assert.Equal(45, new Vector3(0, -1, 1).Pitch, 1e-3f);
        Assert.Equal(-20, Angles.Difference(10, 350), 1e-3f);
        // -365 wraps to 355, never to a negative angle.
        Assert.Equal(355, Angles.Wrap(-725 + 360), 1e-3f);
        Same(new Vector3(1, 0, 3), new Vector3(1, 2, 3).OnPlane(y * 7));
        Same(new Vector3(0, 0, 2), new Vector3(0, 0, 5).Clamped(2));
        Same(new Vector3(0, 0, 2), Vectors.Toward(Vector3.Zero, new Vector3(0, 0, 5), 2));
        // Turns the direction and keeps the length of 2. From zero there is no direction to turn,
        // so the next case just grows along z.
        Same(new Vector3(2, 0, 2) / MathF.Sqrt(2), Vectors.Slerp(x * 2, z * 2, 0.5f));
        Same(z / 2, Vectors.Slerp(Vector3.Zero, z, 0.5f));
    }

    /// <summary>One long frame or many short ones must lead to the same place.</summary>
    [Fact]
    public void SmoothingDoesNotDependOnTheFrameRate()
    {
        var one = 0f;
        var many = 0f;
        var speedOfOne = 3f;
        var speedOfMany = 3f;
        var followed = 0f;
        one = Smooth.Spring(one, 10, ref speedOfOne, 0.3f, 0.2f);
        for (var i = 0; i < 40; i++)
        {
            many = Smooth.Spring(many, 10, ref speedOfMany, 0.3f, 0.005f);
            // Each step covers a share of what is left, and forty steps of 0.005 make up the one
            // step of 0.2.
            followed += (1 - followed) * Smooth.Share(8, 0.005f);
        }
        Assert.Equal(one, many, 1e-3f);
        Assert.Equal(speedOfOne, speedOfMany, 1e-2f);
        Assert.Equal(Smooth.Share(8, 0.2f), followed, 1e-4f);
    }
}
