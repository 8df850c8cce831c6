namespace Lorvex.Art;

/// <summary>How clothes are cut open to lie flat on their textures.</summary>
static class Patterns
{
    static Vector3 J(string joint) => Figure.At(joint);

    // ---- trunk and arms ----

    /// <summary>Shoulders and upper arms go together, like a raglan; forearms; the trunk.</summary>
    static readonly Unroll outside = Unrolls.Split(p => MathF.Abs(p.X) - 0.150f < (1.42f - p.Y) * 0.28f ? 0 : (p.X > 0 ? 1 : 2)
        + (BelowElbow(p) ? 2 : 0),
        Unrolls.Bottle(new(0, 0.8f, 0), new(0, 1.6f, 0), Vector3.UnitZ, 0.155f),
        Unrolls.Bottle(J("RightArm") * 2 - J("RightForeArm"), J("RightForeArm"), Vector3.UnitZ, 0.060f),
        Unrolls.Bottle(J("LeftArm") * 2 - J("LeftForeArm"), J("LeftForeArm"), Vector3.UnitZ, 0.060f),
        Unrolls.Bottle(J("RightForeArm"), J("RightHand"), Vector3.UnitZ, 0.052f),
        Unrolls.Bottle(J("LeftForeArm"), J("LeftHand"), Vector3.UnitZ, 0.052f));

    static readonly Unroll collarInside = Unrolls.Bottle(new(0, 1.4f, 0), new(0, 1.6f, 0), Vector3.UnitZ, 0.07f, 30);

    public static readonly Unroll Shirt = (corner, centre, normal) =>
        (centre.Y > 1.46f && MathF.Abs(centre.X) < 0.12f && Vector3.Dot(normal.Flat, centre.Flat) < 0
            ? collarInside : outside)(corner, centre, normal);

    static bool BelowElbow(Vector3 p)
    {
        var shoulder = J("RightArm");
        var elbow = J("RightForeArm");
        var wrist = J("RightHand");
        return Vector3.Dot(new Vector3(MathF.Abs(p.X), p.Y, p.Z) - elbow, (elbow - shoulder).Normalised
            + (wrist - elbow).Normalised) > 0.02f;
    }

    static readonly Unroll label = Unrolls.Bottle(new(0, 1, 0), new(0, 1.6f, 0), Vector3.UnitZ, 0.165f);

    /// <summary>Around the trunk like a label, the shoulders seen from above.</summary>
    public static readonly Unroll Vest = (corner, centre, normal) =>
        centre.Y > 1.44f && normal.Y > 0.5f ? (corner.X > 0 ? 1 : 2, new(corner.X, corner.Z * 1.2f)) : label(corner, centre, normal);

    public static readonly Unroll Belt = Unrolls.Bottle(new(0, 0.9f, 0), new(0, 1.1f, 0), Vector3.UnitZ, 0.175f);

    public static readonly Unroll Forearm = Unrolls.Bottle(J("RightForeArm"), J("RightHand"), Vector3.UnitZ, 0.040f);

    static readonly Vector3 alongHand = (J("RightHandMiddle1") - J("RightHand")).Normalised;

    /// <summary>Its back and its palm.</summary>
    public static readonly Unroll Hand = Unrolls.Halves(Vector3.Cross(alongHand, Vector3.UnitZ.OnPlane(alongHand).Normalised), alongHand);

    // ---- legs ----

    public static readonly Unroll Trousers = Unrolls.Split(p => p.X > 0 ? 0 : 1,
        Unrolls.Bottle(new(0.075f, 1.05f, 0), J("RightFoot"), new(0.5f, 0, 1), 0.085f),
            Unrolls.Bottle(new(-0.075f, 1.05f, 0), J("LeftFoot"), new(-0.5f, 0, 1), 0.085f));

    /// <summary>The shaft with the heel is one tube, the foot another.</summary>
    public static readonly Unroll Boot = Unrolls.Split(p => p.Y > J("RightFoot").Y - 0.015f + 0.5f * p.Z ? 0 : 1,
        Unrolls.Bottle(J("RightFoot"), J("RightFoot") + Vector3.UnitY, Vector3.UnitZ, 0.050f),
        Unrolls.Bottle(J("RightFoot") + new Vector3(0, -0.062f, -0.1f), J("RightFoot") + new Vector3(0, -0.062f, 0.2f),
            Vector3.UnitY, 0.048f));

    // ---- head ----

    public static readonly Unroll Head = Unrolls.Bottle(new(0, 1.5f, 0.01f), new(0, 1.8f, 0.01f), Vector3.UnitZ, 0.080f);

    static readonly Unroll dome = Unrolls.Dome(new(0, 1.715f, 0.010f), 0.13f);

    /// <summary>From above; the lining is hardly seen.</summary>
    public static readonly Unroll Helmet = (corner, centre, normal) =>
        Vector3.Dot(normal, centre - new Vector3(0, 1.70f, 0.01f)) > 0 ? dome(corner, centre, normal)
            : (1, new(corner.X * 0.25f, corner.Z * 0.25f));

    /// <summary>As one looks into it.</summary>
    public static readonly Unroll Eye = (corner, _, _) => (0, new(-corner.X, corner.Y));
}
