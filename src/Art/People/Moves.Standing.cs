namespace Lorvex.Art;

// standing, kneeling, jumping, and what hands do when there is nothing to do
static partial class Moves
{
    /// <summary>How one stands: hip height, feet, and how far the trunk leans and turns.</summary>
    sealed record Stance(float Hips, Vector3 HipsAt, float HipsYaw, Foot Left, Foot Right, float Lean, float Elbow,
        float Raise, float Breath = 1);

    static class Stances
    {
        static Foot Flat(float x, float z, float heading) => new(new Vector3(x, LXBodyPlan.Ankle, z), heading, 0);

        /// <summary>On the ball of the foot, heel up.</summary>
        static Foot Toes(float x, float z, float heading, float pitch) =>
            new(Rolled(new Vector3(x, LXBodyPlan.Ankle, z), heading, pitch), heading, pitch);

        /// <summary>As on parade, but nobody looks.</summary>
        public static readonly Stance Straight = new(0.9165f, new(0, 0, 0), 0, Flat(-0.105f, 0.01f, -8), Flat(0.105f, 0, 8), 3, 10, 2);

        // weight on one leg, the other one at ease
        public static readonly Stance Easy = new(0.9145f, new(0.018f, 0, 0), 4, Flat(-0.14f, 0.05f, -14),
            Flat(0.105f, -0.02f, 10), 5, 16, 4);
        public static readonly Stance Aiming = new(0.875f, new(0, 0, 0.02f), 16, Flat(-0.12f, 0.17f, -4),
            Flat(0.14f, -0.13f, 30), 8, 85, 45, 0.6f);
        // one knee on the ground
        public static readonly Stance Kneeling = new(0.51f, new(0, 0, 0.02f), 10, Flat(-0.13f, 0.29f, -4),
            Toes(0.12f, -0.33f, 14, 62), 16, 50, 12);
        public static readonly Stance KneelingAiming = new(0.51f, new(0, 0, 0.03f), 18, Flat(-0.12f, 0.30f, -2),
            Toes(0.14f, -0.33f, 22, 62), 18, 85, 45, 0.6f);
    }

    /// <param name="arms">Puts the arms somewhere, by the share of the clip gone.</param>
    static (string, float, List<Skeleton.Pose>) Idle(string name, float length, Stance stance, Action<Skeleton.Pose, float>? arms = null)
    {
        var frames = new List<Skeleton.Pose>();
        var count = (int)(length * 30);
        for (var frame = 0; frame <= count; frame++)
        {
            var u = (float)frame / count * MathF.Tau;
            // one breath and one slow shift of weight in each turn
            var breath = MathF.Sin(u) * stance.Breath;
            var shift = MathF.Sin(u + 1.3f) * 0.006f;
            var pose = new Skeleton.Pose();
            var hips = Rotations.Euler(stance.Lean * 0.3f, stance.HipsYaw, stance.HipsAt.X * 130 + shift * 90);
            pose["Hips"] = hips;
            pose.Hips = stance.HipsAt + new Vector3(shift, stance.Hips + breath * 0.0025f, 0)
                + hips * (Skeleton.Bones[0].At - new Vector3(0, LXBodyPlan.Hip, 0));
            Trunk(pose, stance.HipsYaw, 0, stance.Lean - breath * 0.8f, Vector3.UnitZ, 0);
            Stand(pose, "Left", stance.Left);
            Stand(pose, "Right", stance.Right);
            Arm(pose, 0, stance.Raise + breath, stance.Elbow);
            Arm(pose, 1, stance.Raise + breath, stance.Elbow);
            arms?.Invoke(pose, (float)frame / count);
            frames.Add(pose);
        }
        return (name, length, frames);
    }

    // ---- at leisure ----

    static readonly (string, float, Action<Skeleton.Pose, float>?)[] leisure =
    [
        ("idle_straight", 5, null),
        // a cloth shown by its upper corners, and lifted now and then
        ("carrying", 6, (pose, share) =>
        {
            var up = Paints.Smooth(0.12f, 0.3f, share) * Paints.Smooth(0.75f, 0.55f, share);
            var breath = MathF.Sin(share * MathF.Tau * 2) * 0.006f;
            foreach (var s in (ReadOnlySpan<float>)[-1, 1])
                Lift(pose, s, new((0.31f - 0.02f * up) * s, 1.30f + 0.27f * up + breath * s, 0.31f - 0.03f * up),
                    new(-0.35f * s, 0.35f + 0.4f * up, 0.85f), new(-0.5f * s, 1, -0.3f));
        }),
        // to the mouth, a long pull, and down; then he knocks the ash off
        ("smoking", 8, (pose, share) =>
        {
            var up = Paints.Smooth(0.08f, 0.20f, share) * Paints.Smooth(0.50f, 0.38f, share);
            var knock = MathF.Max(0, MathF.Sin((share - 0.74f) * 8 * MathF.Tau * 2)) * Paints.Smooth(0.73f, 0.76f, share)
                * Paints.Smooth(0.88f, 0.85f, share);
            var wrist = Vector3.Lerp(new(0.215f, 1.04f - 0.02f * knock, 0.275f), new(0.085f, 1.518f, 0.170f), up)
                + new Vector3(0.05f, 0, 0.05f) * MathF.Sin(up * MathF.PI);
            Lift(pose, 1, wrist, Vector3.Lerp(new(-0.55f, 0.1f - 0.35f * knock, 0.8f), new(-0.42f, 0.9f, -0.25f), up),
                Vector3.Lerp(new(0, 1, 0.2f), new(-0.5f, 0.2f, -0.8f), up));
        }),
    ];

    /// <summary>Brings a hand to a place: where its wrist is, where the fingers point, where the thumb is.</summary>
    static void Lift(Skeleton.Pose pose, float s, Vector3 wrist, Vector3 fingers, Vector3 thumb)
    {
        var side = s < 0 ? "Left" : "Right";
        var shoulder = pose.At(side + "Arm");
        var upper = Skeleton.At(side + "ForeArm") - Skeleton.At(side + "Arm");
        var lower = Skeleton.At(side + "Hand") - Skeleton.At(side + "ForeArm");
        var elbow = Limb.Joint(shoulder, ref wrist, upper.Length(), lower.Length(), new Vector3(0.5f * s, -1, -0.25f));
        pose.TurnTo(side + "Arm", Rotations.FromTo(upper, elbow - shoulder));
        pose.TurnTo(side + "ForeArm", Rotations.FromTo(lower, wrist - elbow));
        // a hand that hangs has its thumb ahead
        pose.TurnTo(side + "Hand", Rotations.Look(thumb.OnPlane(fingers.Normalised), -fingers.Normalised));
    }

    /// <summary>In the air, or on the way there: how far the hips are from their rest, how far the legs are drawn up (0..1).</summary>
    static (string, float, List<Skeleton.Pose>) Leap(string name, float length, Func<float, (float Rise, float Tuck)> course)
    {
        var frames = new List<Skeleton.Pose>();
        var count = (int)MathF.Round(length * 30);
        for (var frame = 0; frame <= count; frame++)
        {
            var (rise, tuck) = course((float)frame / count);
            var pose = new Skeleton.Pose();
            pose["Hips"] = Rotations.Euler(6, 0, 0);
            pose.Hips = new Vector3(0, 0.90f + rise + 0.04f, 0);
            Trunk(pose, 0, 0, 8 + 10 * tuck, Vector3.UnitZ, 0);
            var hang = LXBodyPlan.Ankle + MathF.Max(0, rise);
            Stand(pose, "Left", new Foot(new Vector3(-0.11f, hang + 0.22f * tuck, 0.10f * tuck), -5, 20 * tuck));
            Stand(pose, "Right", new Foot(new Vector3(0.11f, hang + 0.14f * tuck, -0.16f * tuck), 5, 42 * tuck));
            Arm(pose, 0, 25 * tuck, 50);
            Arm(pose, 1, 15 * tuck, 50);
            frames.Add(pose);
        }
        return (name, length, frames);
    }
}
