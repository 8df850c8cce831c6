namespace Lorvex;

/// <summary>
/// How a man supports himself on the ground, seen by somebody who looks where he faces. Places in metres: outward, above the
/// ground there, ahead. Turns in degrees: how far a part is bent forward, and over to the side of the limbs behind.
/// </summary>
readonly record struct Posture(Vector3 Hips, Vector2 Pelvis, Vector2 Chest, float Head)
{
    /// <summary>The ankle of the foot that is ahead, and of the other one.</summary>
    public Vector3 Ahead { get; init; }

    public Vector3 Behind { get; init; }

    /// <summary>How far each heel is up, and how far the knee points up.</summary>
    public Vector2 AheadBent { get; init; }

    public Vector2 BehindBent { get; init; }

    /// <summary>Degrees by which the knees point outward.</summary>
    public float KneesOut { get; init; }

    /// <summary>The hand on the side of the foot that is ahead, and the other one.</summary>
    public Vector3 AheadHand { get; init; }

    public Vector3 BehindHand { get; init; }

    public static Posture Between(in Posture from, in Posture to, float share) =>
        new(Vector3.Lerp(from.Hips, to.Hips, share), Vector2.Lerp(from.Pelvis, to.Pelvis, share),
            Vector2.Lerp(from.Chest, to.Chest, share), float.Lerp(from.Head, to.Head, share))
        {
            Ahead = Vector3.Lerp(from.Ahead, to.Ahead, share), Behind = Vector3.Lerp(from.Behind, to.Behind, share),
            AheadBent = Vector2.Lerp(from.AheadBent, to.AheadBent, share), BehindBent = Vector2.Lerp(from.BehindBent, to.BehindBent, share),
            KneesOut = float.Lerp(from.KneesOut, to.KneesOut, share),
            AheadHand = Vector3.Lerp(from.AheadHand, to.AheadHand, share), BehindHand = Vector3.Lerp(from.BehindHand, to.BehindHand, share),
        };

    /// <param name="place">Where in the world it is.</param>
    /// <param name="behind">The side of the limbs that are behind.</param>
    public void Put(Pose pose, Vector3 place, Quaternion facing, int behind)
    {
        var aside = -Pose.Side(behind);
        pose.Turns[LXMoveLib.Pelvis] = facing * Rotations.Euler(Pelvis.X, 0, aside * Pelvis.Y);
        pose.PutPelvis(At(Hips, 0));
        pose.PutChest(facing * Rotations.Euler(Chest.X, 0, aside * Chest.Y));
        pose.PutHead(facing * Rotations.Euler(Head, 0, 0));
        for (var side = 0; side < 2; side++)
        {
            var sx = Pose.Side(side);
            var back = side == behind;
            var bent = back ? BehindBent : AheadBent;
            pose.Turns[LXMoveLib.Foot + side] = facing * Rotations.Euler(bent.X, 8 * sx, 0);
            pose.Turns[LXMoveLib.Thigh + side] = facing * Rotations.Euler(-bent.Y, (8 + KneesOut) * sx, 0);
            pose.PutLeg(side, At(back ? Behind : Ahead, sx));
            pose.PutArm(side, At(back ? BehindHand : AheadHand, sx), facing.Forward);
        }

        Vector3 At(Vector3 point, float side)
        {
            var at = place + facing * new Vector3(point.X * side, 0, point.Z);
            var ground = LXAnimMove.Ray(at + new Vector3(0, 0.6f, 0), -Vector3.UnitY, 1.4f, out var floor, floor: true)
                ? floor.Point.Y : place.Y - 0.12f;
            return at with { Y = ground + point.Y };
        }
    }
}
