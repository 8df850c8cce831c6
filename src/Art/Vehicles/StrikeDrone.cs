/*
 * Adds a small flying wing to the Coach it is given: wing, body, fins, engine and a propeller that
 * is a part of its own. Shapes are drawn with the nose to +z and turned by `about` as their last
 * step; a Move after that turn would push them the wrong way. Places handed straight to Put or
 * Begin are not turned for the caller and have to be given as they end up.
 */
using static Lorvex.Art.Gear;
using static Lorvex.Art.Plating;

namespace Lorvex.Art;

/// <summary>
/// The cheap wing that flies once: foam and plywood under grey paint, a moped's engine behind. Its nose looks to -z, as the flight expects.
/// </summary>
static class StrikeDrone
{
    static readonly Quaternion about = Rotations.Euler(0, 180, 0);

    public static void Build(Coach drone)
    {
        drone.Mud = 0;
        Shape Wing(float thick) => Solids.Loft([.. new[] { (-1290f, 0.16f), (-1180, 0.3f), (-620, 0.62f), (-190, 1), (190, 1), (620, 0.62f),
            (1180, 0.3f), (1290, 0.16f) }.Select(cut =>
        {
            // swept ahead, straight behind, thicker in the middle
            var (x, share) = cut;
            // Each cut runs from the common tail at -820 forward by its chord, so the rear edge is
            // straight and the front one swept: it is at z 600 in the middle and at -593 at the
            // tips. Thickness shrinks less than the chord, to 0.45 where the chord falls to 0.16,
            // which keeps the tips from becoming a blade.
            var chord = 1420 * share;
            var tail = -820f;
            return (Vector3[])[.. new[] { (0f, 0f), (0.08f, -0.3f), (0.35f, -0.42f), (0.8f, -0.25f), (1, 0), (0.85f, 0.4f), (0.5f, 0.9f),
                (0.12f, 0.45f) }.Select(p => new Vector3(x, 40 + p.Item2 * thick * (0.35f + 0.65f * share), tail + p.Item1 * chord))];
        })], crease: 50);
        drone.Add("grey", Outward(Wing(105)).Smooth(50).Turn(about));
        // a box for a body, round ahead
        drone.Add("grey", Hull.Of((105, 0), (80, 210), (700, -50), (700, 170), (560, 200), (-700, 160), (-760, 60), (-700, -20),
            (500, -70)).Whole(40, 2).Turn(about),
            Solids.Lathe(16, (96, 0), (92, 120), (64, 230), (26, 290), (0, 300)).Smooth(60).Scale(new Vector3(1, 1.12f, 1))
                .Move(0, 60, 690).Turn(about));
        // fins at the ends, flaps that stand off, tape over the joints
        foreach (var side in new[] { -1, 1 })
        {
            drone.Add("grey", Plate(Outline((-440, -40, 20), (-860, -40, 10), (-900, 330, 30), (-700, 340, 30)), side * 1292, 14, 5)
                .Turn(about));
            drone.Add("black", Box(side * 720 - 400, 30, -850, side * 720 + 400, 44, -826, 2).Turn(about),
                Rod(new(side * 600, 70, -700), new(side * 600, 56, -840), 4, 5).Turn(about));
            drone.Add("plastic", Box(side * 600 - 20, 44, -720, side * 600 + 20, 84, -660, 4).Turn(about));
            drone.Add("olive", Box(side * 192 - 22, 34, -760, side * 192 + 22, 152, 560, 3).Turn(about));
        }
        drone.Put(Of("black", Solids.Cushion(new(90, 70, 100), 20, 4, 1)).With("periscope", Solids.Cylinder(24, 12, 12, 2).Move(0, 0, 52)),
            0, -74, -520, about);
        // the engine: a cylinder up, a carburettor, a bent pipe
        drone.Add("iron", Solids.Cylinder(58, 150, 14, 8).Move(0, 70, -830).Turn(about),
            Solids.Lathe(12, (0, 0), (44, 0), (44, 20), (56, 22), (56, 28), (44, 30), (44, 46), (56, 48), (56, 54), (44, 56), (44, 72),
                (56, 74), (56, 80), (40, 84), (0, 100)).Smooth(30).Turn(-90, 0, 0).Move(0, 120, -830).Turn(about));
        drone.Add("burnt", Pipe(20, 8, new Vector3(50, 150, -830), new(130, 150, -830), new(160, 110, -760), new(160, 70, -560))
            .Turn(about));
        // The pivot is a bare point, so it is turned here by hand, to (0, 70, 935). It must match
        // the (0, 70, -935) that the blades and the hub are moved to before their turn, or the
        // propeller would wobble round another axis.
        drone.Begin("Prop", about * new Vector3(0, 70, -935)).Add("bark", Blade(0), Blade(180))
            .Add("iron", Solids.Cylinder(34, 50, 12, 5).Move(0, 70, -935).Turn(about)).Begin("Hull");

        static Shape Blade(float roll) => Solids.Loft([.. new[] { (20f, 26f, 40f), (120, 50, 30), (240, 44, 20),
            (330, 24, 12) }.Select(cut =>
        {
            // Each cut is a thin diamond set at its own angle, 40 degrees at the hub and 12 at the
            // tip, since the tip moves faster and meets the air at a flatter angle.
            var (sin, cos) = MathF.SinCos(cut.Item3 * Angles.ToRadians);
            return new Vector3[] { new(-cos * cut.Item2, cut.Item1, -sin * cut.Item2), new(3, cut.Item1, -6),
                new(cos * cut.Item2, cut.Item1, sin * cut.Item2), new(-3, cut.Item1, 6) };
        })], crease: 40).Turn(0, 0, roll).Move(0, 70, -935).Turn(about);
    }
}
