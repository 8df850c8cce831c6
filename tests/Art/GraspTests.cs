using Lorvex.Art;

namespace Lorvex.Tests;

public class GraspTests
{
    /// <summary>A hand around a handguard: no finger hangs in the air, none sticks in the wood.</summary>
    [Theory]
    [InlineData(0.018f)]
    [InlineData(0.026f)]
    [InlineData(0.034f)]
    public void FingersCloseUntilTheyTouch(float radius)
    {
        var rod = Metalwork.Rod(0, -200, 200, radius * 1000, 24).Scale(0.001f);
        var triangles = rod.Parts.Values.SelectMany(part => part.Chunk(3))
            .Select(t => (rod.Corners[t[0]].Position, rod.Corners[t[1]].Position, rod.Corners[t[2]].Position));
        var hand = new Grasp(triangles).Left(new(new(0, -radius, 0), new(0.95f, 0, 0.3f), Vector3.UnitY));
        var names = new[] { "Thumb", "Index", "Middle", "Ring", "Pinky" };
        for (var finger = 1; finger < 5; finger++)
        {
            var turn = hand.Turn;
            var nearest = float.MaxValue;
            var at = hand.Wrist + turn * (Skeleton.At($"LeftHand{names[finger]}1") - Skeleton.At("LeftHand"));
            for (var joint = 0; joint < 3; joint++)
            {
                turn *= hand.Joints[finger * 3 + joint];
                var next = at + turn * (Skeleton.At($"LeftHand{names[finger]}{joint + 2}")
                    - Skeleton.At($"LeftHand{names[finger]}{joint + 1}"));
                for (var t = 0f; t <= 0.8f; t += 0.2f)
                    nearest = MathF.Min(nearest, (Vector3.Lerp(at, next, t) with { Z = 0 }).Length() - radius);
                at = next;
            }
            // half a finger's thickness lies between its bone and the glove's surface
            Assert.InRange(nearest, 0.005f, 0.0125f);
        }
    }
}
