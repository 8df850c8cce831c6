namespace Lorvex.Platform;

/// <summary>Two bones that reach for something: arms to weapons and wheels, legs to the ground.</summary>
public static class Limb
{
    /// <summary>
    /// Where the elbow or knee goes, so that a limb with these lengths reaches the target as well as it can; the target comes
    /// back as the point that is really reached. <paramref name="toward"/> is the direction that the joint bends to.
    /// <paramref name="soft"/> is the share of the length over which a limb that is nearly stretched slows down, so that it
    /// never snaps straight; 0 = none.
    /// </summary>
    public static Vector3 Joint(Vector3 start, ref Vector3 target, float upper, float lower, Vector3 toward, float soft = 0)
    {
        var way = target - start;
        var distance = way.Length();
        var along = distance > 1e-4f ? way / distance : -Vector3.UnitY;
        var longest = upper + lower;
        var firm = longest * (1 - soft);
        if (soft > 0 && distance > firm) distance = longest - longest * soft * MathF.Exp((firm - distance) / (longest * soft));
        // a limb that was scaled away is shorter than any bend: stretched is all that it can be
        distance = MathF.Min(MathF.Max(distance, MathF.Abs(upper - lower) + 0.001f), longest * 0.9995f);
        target = start + along * distance;

        var aside = toward.OnPlane(along).Normalised;
        if (aside == Vector3.Zero) aside = (-Vector3.UnitY).OnPlane(along).Normalised;
        if (aside == Vector3.Zero) aside = Vector3.UnitZ;
        var ahead = (distance * distance + upper * upper - lower * lower) / MathF.Max(2 * distance, 1e-6f);
        return start + along * ahead + aside * MathF.Sqrt(MathF.Max(upper * upper - ahead * ahead, 0));
    }

    /// <summary>Turns both bones by the shortest way, so that the end comes to the target. The end keeps its own rotation.</summary>
    public static void Reach(Node upper, Node lower, Node end, Vector3 target, Vector3 toward, float soft = 0)
    {
        var start = upper.Position;
        var turn = end.Rotation;
        var joint = Joint(start, ref target, Vector3.Distance(start, lower.Position), Vector3.Distance(lower.Position, end.Position),
            toward, soft);
        upper.Rotation = Rotations.FromTo(lower.Position - start, joint - start) * upper.Rotation;
        lower.Rotation = Rotations.FromTo(end.Position - lower.Position, target - lower.Position) * lower.Rotation;
        end.Rotation = turn;
    }

    /// <summary>
    /// Turns the hand so. What it is turned about its arm, all of the arm turns along, or the sleeve would be wrung: by these shares.
    /// </summary>
    public static void TurnHand(Node upper, Node lower, Node hand, Quaternion turn, float upperShare, float lowerShare)
    {
        var above = upper.Rotation;
        var below = lower.Rotation;
        var twist = (below.Inverted * turn).Split(Vector3.UnitY).Twist;
        var wrung = MathF.IEEERemainder(2 * MathF.Atan2(twist.Y, twist.W) * Angles.ToDegrees, 360);
        upper.Rotation = above * Rotations.Around(lower.LocalPosition, -upperShare * wrung);
        lower.Rotation = below * Rotations.Around(Vector3.UnitY, lowerShare * wrung);
        hand.Rotation = turn;
    }
}
