namespace Lorvex.Art;

/// <summary>
/// The forms of armour and chest rigs. What differs is the cut: height and width of the plate bags, how far they stand out in
/// front and behind, how stout the sides and the shoulders are.
/// </summary>
/// <param name="Neck">Half the width between the arms.</param>
/// <param name="Back">0: nothing but straps behind.</param>
/// <param name="SideTop">The sides reach from the bottom to here.</param>
/// <param name="Strap">Half the width of the shoulder straps, and how thick they are.</param>
sealed record Vest(float Bottom, float Top, float Half, float Neck, float Front, float Back, float Side, float SideTop,
    (float Half, float Thick) Strap, bool Collar = false)
{
    /// <summary>The plate carrier of side 0.</summary>
    public static readonly Vest Carrier = new(1.090f, 1.432f, 0.142f, 0.088f, 0.170f, 0.166f, 0.015f, 1.235f, (0.028f, 0.017f));

    // side 1: what covers more, a light one, two chest rigs
    public static readonly Vest Armour = new(1.050f, 1.450f, 0.158f, 0.112f, 0.176f, 0.172f, 0.022f, 1.270f,
        (0.040f, 0.024f), Collar: true);
    public static readonly Vest Light = new(1.070f, 1.440f, 0.150f, 0.100f, 0.170f, 0.160f, 0.012f, 1.280f, (0.034f, 0.014f));
    public static readonly Vest Rig = new(1.060f, 1.275f, 0.158f, 0.158f, 0.174f, 0, 0.010f, 1.170f, (0.022f, 0.010f));
    public static readonly Vest HighRig = new(1.050f, 1.330f, 0.158f, 0.150f, 0.174f, 0, 0.010f, 1.200f, (0.030f, 0.013f));

    /// <summary>A stiff plate in a cloth bag: bent a little around the chest, leaning back where the chest does.</summary>
    float Plate(Vector3 p, bool front)
    {
        var (x, z) = (MathF.Abs(p.X), front ? p.Z : -p.Z);
        var face = (front ? Front : Back) - x * x * 1.7f - 0.34f * MathF.Max(0, p.Y - 1.335f) - 0.10f * MathF.Max(0, 1.20f - p.Y);
        // narrower above the arms, cut out below the throat
        var half = float.Lerp(Half, Neck, Paints.Smooth(1.31f, 1.405f, p.Y));
        var top = Top - (front ? 0.018f : 0);
        var outline = Fields.Box(new(x, p.Y, 0), new(0, (top + Bottom) / 2, 0), new(half, (top - Bottom) / 2, 1), 0.024f);
        return MathF.Max(Fields.Common(z - face, outline, 0.018f), 0.02f - z);
    }

    /// <summary>The plates and what holds them at the sides, without webbing: pouches lie on it.</summary>
    public float Plates(Vector3 p) => Plates(p, Cloth.Trunk(p));

    float Plates(Vector3 p, float worn)
    {
        var side = Fields.Common(worn - Side, MathF.Abs(p.Y - (Bottom + SideTop) / 2 - 0.005f) - (SideTop - Bottom) / 2 + 0.01f, 0.008f);
        var plates = Back == 0 ? Plate(p, true) : MathF.Min(Plate(p, true), Plate(p, false));
        return Fields.Blend(plates, side, 0.012f);
    }

    /// <summary>How far it is to the side from the middle of a shoulder strap.</summary>
    public float OffStrap(Vector3 p) => MathF.Abs(MathF.Abs(p.X) - 0.058f - Strap.Half - 0.04f * MathF.Max(0, p.Y - 1.42f));

    /// <summary>All of it.</summary>
    public float Form(Vector3 p)
    {
        var worn = Cloth.Trunk(p);
        if (worn > 0.12f || worn < -0.05f) return worn - 0.03f;
        var q = new Vector3(MathF.Abs(p.X), p.Y, p.Z);
        var high = Top > 1.4f;
        var all = Plates(p, worn);

        // over the shoulders, padded
        var aside = OffStrap(p);
        var strap = Fields.Common(worn - Strap.Thick * (1 - 0.35f * MathF.Pow(aside / Strap.Half, 4)), aside - Strap.Half, 0.008f);
        // a rig's straps run down to its panel and to the belt behind
        strap = MathF.Max(strap, (high ? 1.36f : p.Z > 0 ? Top - 0.05f : 1.12f) - p.Y);
        all = Fields.Blend(all, strap, 0.012f);
        if (Collar)
        {
            // stiff, open in front
            var neck = Fields.Limb(q, new(0, 1.44f, -0.016f), new(0, 1.565f, 0.004f), 0.110f, 0.098f);
            var collar = MathF.Max(Fields.Common(Fields.Shell(neck, 0.016f), MathF.Max(p.Y - 1.540f, 1.45f - p.Y), 0.006f), p.Z - 0.055f);
            all = Fields.Blend(all, collar, 0.008f);
        }

        // rows of webbing: straps across, drawn in where they are sewn down
        var row = (p.Y - Bottom) / 0.038f;
        var strapRow = MathF.Abs(row - MathF.Floor(row) - 0.5f) < 0.32f && p.Y < MathF.Min(1.33f, Top - 0.03f);
        var pocket = p.X / 0.038f;
        var sewn = MathF.Abs(pocket - MathF.Floor(pocket) - 0.5f) > 0.44f;
        if (strapRow) all -= sewn ? 0.0008f : 0.0026f;
        return all + 0.0012f * Noise.Hills(p * 26);
    }

    /// <summary>
    /// Where a flat thing of some size lies on what is worn, seen from outside at an angle (0
    /// ahead, to the right positive): the place of its
    /// middle, and how it is turned.
    /// </summary>
    public static (Vector3 At, Quaternion Turn) On(Func<Vector3, float> worn, float degrees, float height, float aside = 0, float size = 0)
    {
        var turn = Rotations.Euler(0, degrees, 0);
        var outward = turn.Forward;
        var middle = Reach(0, 0);
        if (size == 0) return (middle, turn);
        var half = size * 0.4f;
        var (low, high) = (Off(0, -half), Off(0, half));
        var (left, right) = (Off(-half, 0), Off(half, 0));
        // hollows are bridged: it rests on what stands out most
        var bridged = MathF.Max(MathF.Max(low + high, left + right) / 2, 0);
        var lean = MathF.Atan2(low - high, half * 2) * Angles.ToDegrees;
        var yaw = MathF.Atan2(left - right, half * 2) * Angles.ToDegrees;
        return (middle + outward * bridged, turn * Rotations.Euler(-lean, yaw, 0));

        float Off(float across, float up) => Vector3.Dot(Reach(across, up) - middle, outward);

        Vector3 Reach(float across, float up)
        {
            var at = turn * new Vector3(aside + across, 0, 0.5f) + new Vector3(0, height + up, 0);
            for (var i = 0; i < 60; i++)
            {
                var left = worn(at);
                if (left < 0.0003f) break;
                at -= outward * left * 0.8f;
            }
            return at;
        }
    }
}
