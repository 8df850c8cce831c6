namespace Lorvex;

/// <summary>
/// Legs in the air. Who leaps from a run stretches one ahead and leaves the other behind; who hops on the spot draws both up;
/// whoever comes down reaches for the ground. No two jumps are quite alike.
/// </summary>
public sealed partial class Gait
{
    // Metres a second: he leaps as far as he can, and he rises or falls fast.
    const float LeapSpeed = 4;
    const float FallsFast = 2.5f;

    /// <summary>Degrees: how far a thigh points ahead of the vertical, and how far its knee is bent; on the way up, and down.</summary>
    readonly record struct Leg(Vector2 Up, Vector2 Down);

    static readonly Leg hopAhead = new(new(42, 66), new(30, 38)), hopBehind = new(new(24, 58), new(20, 34)),
        leapAhead = new(new(66, 62), new(46, 24)), leapBehind = new(new(-30, 28), new(-4, 66));

    /// <summary>The leg that goes ahead, and by how much each is drawn up more than usual.</summary>
    int ahead;

    Vector2 drawn;

    /// <summary>He pushes himself off with the foot that is behind.</summary>
    void TakeOff()
    {
        var way = Vector3.Dot(feet[1].Place - feet[0].Place, walk.Heading.Forward);
        ahead = MathF.Abs(way) < 0.05f ? chance.Next(2) : way > 0 ? 1 : 0;
        drawn = new Vector2(float.Lerp(-10, 14, chance.NextSingle()), float.Lerp(-10, 14, chance.NextSingle()));
    }

    /// <summary>Seen by somebody who looks ahead, as the clips are.</summary>
    void HangLegs(Quaternion[] turns)
    {
        var leaps = Math.Clamp(Vector3.Dot(walk.Pace, walk.Heading.Forward) / LeapSpeed, 0, 1);
        var falls = Smooth.Step(0.5f - 0.5f * walk.Rise / FallsFast);
        for (var side = 0; side < 2; side++)
        {
            var (hop, leap) = side == ahead ? (hopAhead, leapAhead) : (hopBehind, leapBehind);
            var bent = Vector2.Lerp(Vector2.Lerp(hop.Up, leap.Up, leaps), Vector2.Lerp(hop.Down, leap.Down, leaps), falls);
            var more = (1 - falls) * (side == 0 ? drawn.X : drawn.Y);
            var thigh = -bent.X - more;
            var shin = bent.Y - bent.X + more;
            Hang(LXMoveLib.Thigh, thigh);
            Hang(LXMoveLib.Shin, shin);
            // toes hang, and come up for the landing
            Hang(LXMoveLib.Foot, shin * 0.6f + 25 * (1 - falls));

            void Hang(int pair, float pitch) =>
                turns[pair + side] = Rotations.Slerp(turns[pair + side], Rotations.Euler(pitch, 4 * Pose.Side(side), 0), flight);
        }
    }
}
