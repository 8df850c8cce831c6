namespace Lorvex.Art;

/// <summary>The forms of worn cloth: uniforms on a trained man of 1.81 m, in the pose he is modelled in.</summary>
static class Cloth
{
    static readonly Vector3 shoulder = Figure.At("RightArm"), elbow = Figure.At("RightForeArm"), wrist = Figure.At("RightHand");
    static readonly Vector3 knee = Figure.At("RightLeg"), ankle = Figure.At("RightFoot");

    // ---- folds ----

    /// <summary>A rounded crest once a unit with a wide hollow between, 0..1.</summary>
    internal static float Crest(float s)
    {
        var c = 0.5f + 0.5f * MathF.Cos(s * MathF.Tau);
        return c * c;
    }

    internal static float Bell(float x, float width) => MathF.Exp(-x * x / (width * width));

    /// <summary>
    /// Cloth pushed together around a bent joint: rings that run askew and die out on the stretched side. Angle 0 is where it is
    /// pressed most.
    /// </summary>
    internal static float Pressed(float along, float angle, float width, float wave, float seed)
    {
        var wander = Noise.Hills(new Vector3(along * 14, MathF.Cos(angle) * 1.4f + seed, MathF.Sin(angle) * 1.4f));
        var squeeze = 0.35f + 0.65f * (0.5f + 0.5f * MathF.Cos(angle));
        return Crest(along / wave + wander * 0.9f + 0.35f * MathF.Sin(angle + seed) + seed) * squeeze * Bell(along, width);
    }

    /// <summary>Long pulls that wind around a limb.</summary>
    internal static float Drawn(float along, float angle, float turns, float seed)
    {
        var wander = Noise.Hills(new Vector3(along * 7 + seed * 3, MathF.Cos(angle) + seed, MathF.Sin(angle)));
        var here = Noise.Hills(new Vector3(along * 5 - seed, MathF.Cos(angle) * 0.8f, MathF.Sin(angle) * 0.8f + seed * 2));
        return Crest(angle / MathF.Tau * 2 + along * turns + wander * 0.8f + seed) * Paints.Smooth(-0.15f, 0.45f, here);
    }

    /// <summary>
    /// A sewn-on pocket with a flap, flat in the middle: how far it stands out, 0..1. Both distances from its middle in metres.
    /// </summary>
    static float Pocket(float across, float up, float half, float high)
    {
        var bag = Paints.Smooth(half, half - 0.007f, MathF.Abs(across)) * Paints.Smooth(high, high - 0.007f, MathF.Abs(up));
        var flap = Paints.Smooth(half + 0.003f, half - 0.003f, MathF.Abs(across)) * Paints.Smooth(high * 0.36f, high * 0.36f + 0.005f, up)
            * Paints.Smooth(high + 0.006f, high + 0.001f, up);
        return bag * 0.7f + flap * 0.45f;
    }

    // ---- shirt ----

    static readonly Tube trunk = new(new(0, 0.86f, 0), new(0, 1.50f, 0), Vector3.UnitZ,
        (0.00f, 0.182f, 0.182f, 0.116f, 0.134f), (0.14f, 0.177f, 0.177f, 0.117f, 0.126f), (0.24f, 0.176f, 0.176f, 0.126f, 0.118f),
        (0.36f, 0.168f, 0.168f, 0.126f, 0.110f), (0.54f, 0.167f, 0.167f, 0.127f, 0.110f),
        (0.74f, 0.176f, 0.176f, 0.130f, 0.124f), (0.88f, 0.164f, 0.164f, 0.108f, 0.122f), (0.96f, 0.118f, 0.118f, 0.080f, 0.106f),
            (1.00f, 0.080f, 0.080f, 0.066f, 0.084f));

    static readonly Tube sleeve = new(shoulder, elbow, Vector3.UnitZ,
        (0.00f, 0.040f, 0.044f, 0.046f, 0.046f), (0.16f, 0.057f, 0.056f, 0.061f, 0.061f), (0.34f, 0.064f, 0.064f, 0.069f, 0.066f),
            (0.66f, 0.059f, 0.062f, 0.063f, 0.061f), (1.00f, 0.054f, 0.056f, 0.055f, 0.059f));

    static readonly Tube forearm = new(elbow, wrist + (wrist - elbow) * 0.02f, Vector3.UnitZ,
        (0.00f, 0.054f, 0.056f, 0.056f, 0.059f), (0.25f, 0.054f, 0.056f, 0.058f, 0.055f), (0.62f, 0.047f, 0.049f, 0.052f, 0.049f),
            (0.86f, 0.044f, 0.045f, 0.049f, 0.045f), (0.92f, 0.039f, 0.039f, 0.043f, 0.039f), (1.00f, 0.038f, 0.038f, 0.042f, 0.038f));

    /// <summary>The trunk in a shirt, without folds or arms, for what is worn over it.</summary>
    public static float Trunk(Vector3 p)
    {
        var q = new Vector3(MathF.Abs(p.X), p.Y, p.Z);
        return Fields.Blend(Fields.Blend(trunk.Distance(q), Shoulders(q), 0.06f), Seat(q), 0.03f);
    }

    /// <summary>They slope from the neck to the arm.</summary>
    static float Shoulders(Vector3 q) =>
        Fields.Blend(Fields.Limb(q, new(0.045f, 1.490f, -0.022f), shoulder + new Vector3(-0.030f, -0.021f, -0.004f), 0.058f, 0.050f),
            Fields.Ball(q, shoulder + new Vector3(0.002f, -0.026f, 0), 0.057f), 0.05f);

    /// <summary>A field shirt, tucked into the trousers, or a jacket that hangs over them; sleeves may be rolled up.</summary>
    public static float Shirt(Vector3 p, bool tucked, bool rolled = false)
    {
        var right = p.X >= 0;
        var q = new Vector3(MathF.Abs(p.X), p.Y, p.Z);
        var seed = right ? 0.3f : 1.7f;

        var body = trunk.Distance(q, tucked ? -0.024f * Paints.Smooth(1.09f, 1.02f, p.Y) : 0);
        if (!tucked)
        {
            // over the seat, a little wider towards the hem
            body = Fields.Blend(body, Seat(q) - 0.012f - 0.06f * MathF.Max(0, 1.0f - p.Y), 0.03f);
            body = Fields.Common(body, 0.875f + 0.01f * MathF.Sin(p.X * 22 + p.Z * 15) - p.Y, 0.008f);
        }
        body = Fields.Blend(body, Shoulders(q), 0.06f);
        var arm = Fields.Blend(Fields.Blend(sleeve.Distance(q), forearm.Distance(q), 0.02f), Fields.Ball(q, elbow, 0.0535f), 0.02f);
        var all = Fields.Blend(body, arm, 0.055f);
        if (all > 0.03f || all < -0.03f) return all;

        // elbows press the cloth inside, armpits and waist draw it
        var (along, angle, _) = sleeve.Around(q);
        var (low, turn, _) = forearm.Around(q);
        var onArm = Paints.Smooth(0.02f, -0.02f, arm - body);
        var folds = onArm * (
            0.0085f * Pressed(along - 0.325f, angle, 0.075f, 0.034f, seed) * Paints.Smooth(0.15f, 0.25f, along)
            + 0.0065f * Pressed(low - 0.23f, turn - 2, 0.07f, 0.026f, seed + 2) * Paints.Smooth(0.08f, 0.14f, low)
            + 0.009f * Drawn(along, angle, 3.2f, seed)
            // from the armpit around to the outside
            + 0.008f * Crest(along / 0.07f - angle * 0.30f + Noise.Hills(q * 9) * 0.7f + seed) * Bell(along - 0.12f, 0.08f)
                * (0.4f + 0.6f * Paints.Smooth(-2.6f, 1.2f, angle)));
        var (height, around, _) = trunk.Around(q);
        var onBody = 1 - onArm;
        folds += onBody * (
            0.008f * Crest(height / 0.055f + Noise.Hills(new Vector3(p.X * 5, p.Y * 9, p.Z * 5 + seed)) * 1.1f)
            * Bell(height - 0.17f, 0.085f)
            + 0.007f * Crest((q.X * 0.9f + height * 0.75f) / 0.085f + Noise.Hills(p * 6) * 0.8f) * Bell(height - 0.42f, 0.16f)
            * Paints.Smooth(0.05f, 0.16f, q.X)
            + 0.004f * Noise.Hills(new Vector3(p.X * 11, p.Y * 5, p.Z * 11)));
        // pockets on the sleeves; a jacket has more, and a strip over its buttons
        var sewn = onArm * Pocket((angle - 1.5f) * 0.062f, 0.125f - along, 0.045f, 0.060f);
        if (!tucked && p.Z > 0)
            sewn += onBody * (Pocket(q.X - 0.085f, p.Y - 1.315f, 0.052f, 0.062f) + Pocket(q.X - 0.098f, p.Y - 0.975f, 0.062f, 0.070f)
                + 0.4f * Paints.Smooth(0.021f, 0.017f, q.X));
        all -= folds * (1 - 0.6f * MathF.Min(1, sewn)) + sewn * 0.0055f - 0.003f;

        if (rolled)
        {
            all -= onArm * 0.008f * Bell(low - 0.066f, 0.024f);
            all = Fields.Cut(all, MathF.Max(0.092f - low, forearm.Distance(q) - 0.03f), 0.004f);
        }

        // collar
        var neck = Fields.Limb(q, new(0, 1.44f, -0.014f), new(0, 1.565f, 0.012f), 0.098f, 0.083f);
        var collar = Fields.Common(Fields.Shell(neck, 0.011f),
            MathF.Max(p.Y - 1.556f - 0.05f * MathF.Max(0, -p.Z), 1.45f + 0.35f * MathF.Max(0, -p.Z - 0.02f) - p.Y), 0.004f);
        // open at the throat
        collar = Fields.Cut(collar, Fields.Limb(p, new(0, 1.505f, 0.09f), new(0, 1.60f, 0.09f), 0.004f, 0.040f), 0.004f);
        all = Fields.Blend(all, collar, 0.012f);

        // the cuffs are open, so is the neck
        all = Fields.Cut(all, Fields.Limb(q, wrist - (wrist - elbow) * 0.08f, wrist + (wrist - elbow) * 0.2f, 0.0285f, 0.030f), 0.004f);
        return Fields.Cut(all, Fields.Limb(q, new(0, 1.49f, -0.006f), new(0, 1.6f, 0.02f), 0.066f, 0.07f), 0.005f);
    }

    /// <summary>What shows of a striped undershirt in an open collar.</summary>
    public static float Undershirt(Vector3 p)
    {
        var neck = Fields.Limb(p, new(0, 1.44f, -0.018f), new(0, 1.57f, 0.012f), 0.080f, 0.0665f);
        return Fields.Common(Fields.Shell(neck, 0.006f), MathF.Max(p.Y - 1.566f + 0.30f * MathF.Max(0, p.Z), 1.455f - p.Y), 0.003f);
    }

    /// <summary>Metres down from the shoulder joint, and the angle around the arm: 0 ahead, a quarter turn outside.</summary>
    public static (float Along, float Angle) OnSleeve(Vector3 p)
    {
        var (along, angle, _) = sleeve.Around(new(MathF.Abs(p.X), p.Y, p.Z));
        return (along, angle);
    }

    /// <summary>Metres down from the waist along the leg.</summary>
    public static float OnThigh(Vector3 p) => thigh.Around(new(MathF.Abs(p.X), p.Y, p.Z)).Along;

    // ---- trousers ----

    static readonly Vector3 seat = new(0.085f, 1.04f, 0);

    static readonly Tube thigh = new(seat, knee, Vector3.UnitZ,
        (0.00f, 0.088f, 0.084f, 0.104f, 0.102f), (0.18f, 0.099f, 0.094f, 0.112f, 0.130f), (0.40f, 0.103f, 0.098f, 0.110f, 0.120f),
            (0.6f, 0.099f, 0.094f, 0.103f, 0.104f), (0.85f, 0.089f, 0.082f, 0.092f, 0.089f), (1.00f, 0.085f, 0.079f, 0.089f, 0.086f));

    /// <summary>The same in boots.</summary>
    static readonly Tube stuffed = new(knee, knee + (ankle - knee) * 0.95f, Vector3.UnitZ,
        (0.00f, 0.085f, 0.079f, 0.089f, 0.086f), (0.25f, 0.081f, 0.078f, 0.080f, 0.093f), (0.45f, 0.080f, 0.078f, 0.078f, 0.090f),
            (0.58f, 0.072f, 0.070f, 0.072f, 0.078f), (0.68f, 0.054f, 0.053f, 0.055f, 0.057f), (1.00f, 0.044f, 0.044f, 0.044f, 0.044f));

    static readonly Tube shin = new(knee, knee + (ankle - knee) * 0.95f, Vector3.UnitZ,
        (0.00f, 0.085f, 0.079f, 0.089f, 0.086f), (0.25f, 0.082f, 0.079f, 0.081f, 0.094f), (0.48f, 0.081f, 0.079f, 0.079f, 0.092f),
            (0.66f, 0.085f, 0.083f, 0.085f, 0.091f), (0.78f, 0.080f, 0.078f, 0.081f, 0.085f), (0.87f, 0.058f, 0.056f, 0.060f, 0.062f),
            (1.00f, 0.048f, 0.048f, 0.048f, 0.048f));

    /// <summary>The lower trunk in trousers, without folds, for what is worn over it.</summary>
    public static float Seat(Vector3 q) =>
        Fields.Blend(thigh.Distance(q), Fields.Egg(q, new(0, 0.955f, -0.008f), new(0.165f, 0.135f, 0.118f)), 0.03f);

    /// <summary>Gathered over the boots, or stuffed into them.</summary>
    public static float Trousers(Vector3 p, bool inBoots = false)
    {
        var shin = inBoots ? stuffed : Cloth.shin;
        var right = p.X >= 0;
        var q = new Vector3(MathF.Abs(p.X), p.Y, p.Z);
        var seed = right ? 0.8f : 2.1f;
        var all = Fields.Blend(Seat(q), Fields.Blend(shin.Distance(q), Fields.Ball(q, knee + new Vector3(0, 0, 0.002f), 0.083f), 0.02f),
            0.02f);
        if (all > 0.03f || all < -0.03f) return all;

        var (along, angle, _) = thigh.Around(q);
        var (low, turn, _) = shin.Around(q);
        var knees = along - 0.53f;
        var folds =
            // behind the knee, and above the boots, where the cloth hangs over
            0.011f * Pressed(knees, angle - MathF.PI, 0.085f, 0.042f, seed)
            + 0.007f * Pressed(low - 0.265f, turn + seed, 0.07f, 0.040f, seed + 1) * Paints.Smooth(0.1f, 0.17f, low)
            * Paints.Smooth(0.345f, 0.32f, low)
            + 0.009f * Drawn(along, angle, 2.6f, seed)
            // from the crotch outward
            + 0.008f * Crest((q.X * 0.8f - (p.Y - 0.86f) * 0.9f) / 0.05f + Noise.Hills(p * 7) * 0.6f) * Bell(p.Y - 0.86f, 0.08f)
                * Bell(q.X, 0.13f) * (p.Z > 0 ? 1 : 0.7f);
        // thigh pockets and doubled knees
        var sewn = Pocket((angle - 1.62f) * 0.093f, 0.29f - along, 0.078f, 0.092f);
        var patch = Paints.Smooth(0.072f, 0.066f, MathF.Abs(angle) * 0.08f) * Paints.Smooth(0.105f, 0.098f, MathF.Abs(along - 0.52f))
            * (p.Z > 0 ? 1 : 0);
        all += 0.003f - folds * (1 - 0.6f * MathF.Min(1, sewn)) - sewn * 0.0085f - patch * 0.0025f;
        return Fields.Common(all, (inBoots ? 0.215f : 0.160f) + 0.004f * MathF.Sin(turn * 3 + seed) - p.Y, 0.006f);
    }

    /// <summary>A hard shell on the right knee, with its soft edge.</summary>
    public static float KneePad(Vector3 p)
    {
        var leg = Fields.Blend(thigh.Distance(p),
            Fields.Blend(shin.Distance(p), Fields.Ball(p, knee + new Vector3(0, 0, 0.002f), 0.083f), 0.02f), 0.02f);
        var outline = Fields.Egg(p, knee + new Vector3(0.004f, -0.006f, 0.105f), new(0.070f, 0.096f, 0.085f));
        var pad = Fields.Common(leg - 0.013f, outline, 0.010f);
        return Fields.Blend(pad, Fields.Common(leg - 0.021f, outline + 0.016f, 0.008f), 0.003f);
    }

    /// <summary>Armour over the right shoulder and upper arm: wherever the arm goes, the sleeve stays beneath.</summary>
    public static float Pauldron(Vector3 p)
    {
        var arm = Fields.Blend(Shoulders(p), sleeve.Distance(p), 0.05f);
        var outline = Fields.Egg(p, shoulder + new Vector3(0.035f, -0.035f, 0), new(0.100f, 0.105f, 0.110f));
        var padded = Fields.Common(arm - 0.017f, outline, 0.010f);
        return Fields.Blend(padded, Fields.Common(arm - 0.023f, outline + 0.014f, 0.008f), 0.003f);
    }

    // ---- boots ----

    /// <summary>Laced leather boots, the right one; soles on the ground.</summary>
    public static float Boot(Vector3 p)
    {
        // the foot stands straight under a leg that is set apart
        var q = new Vector3(p.X - ankle.X, p.Y - ankle.Y + LXBodyPlan.Ankle, p.Z);
        // outline of the sole: narrow heel, wide ball, the big toe inside
        var ahead = Math.Clamp((q.Z + 0.085f) / 0.275f, 0, 1);
        var half = float.Lerp(0.035f, 0.0475f, Paints.Smooth(0.2f, 0.68f, ahead));
        var middle = 0.010f * MathF.Sin(ahead * 3.1f) - 0.006f * Paints.Smooth(0.7f, 1, ahead);
        var outline = Fields.Limb(new Vector3((q.X - middle) / half * 0.04f, 0, q.Z), new(0, 0, -0.046f),
            new(0, 0, 0.148f), 0.039f, 0.040f);
        var sole = Fields.Common(outline, MathF.Abs(q.Y - 0.014f) - 0.014f, 0.004f);
        // a heel, and lugs all round
        sole = Fields.Cut(sole, Fields.Box(q, new(0, -0.004f, 0.006f), new(0.08f, 0.007f, 0.024f), 0.004f), 0.005f);
        // the foot fills the sole and slopes down to the toes
        var foot = Fields.Common(outline + 0.0035f, q.Y - float.Lerp(0.112f, 0.060f, Paints.Smooth(0.00f, 0.125f, q.Z)), 0.042f);
        var top = ankle + (knee - ankle) * 0.33f - ankle + new Vector3(0, LXBodyPlan.Ankle, 0);
        var shaft = Fields.Limb(q, new(0, 0.085f, -0.006f), top + new Vector3(0, 0, -0.004f), 0.046f, 0.054f);
        var instep = Fields.Limb(q, new(0.003f, 0.060f, 0.075f), new(0, 0.112f, 0.010f), 0.026f, 0.040f);
        var upper = Fields.Blend(Fields.Blend(foot, instep, 0.02f), shaft, 0.03f);
        upper = Fields.Common(upper, 0.02f - q.Y, 0.003f);
        upper = Fields.Common(upper, q.Y - top.Y, 0.006f);
        // creases where it bends, and over the ankle
        upper += 0.0022f * Crest((q.Z + q.Y * 0.6f) / 0.016f) * Bell(q.Z - 0.085f, 0.025f) * Paints.Smooth(0.045f, 0.06f, q.Y);
        upper += 0.0025f * Crest(q.Y / 0.022f + 0.3f * MathF.Sin(q.X * 60)) * Bell(q.Y - 0.14f, 0.035f);
        return Fields.Blend(upper, sole, 0.003f);
    }
}
