using static Lorvex.Art.Metalwork;

namespace Lorvex.Art;

/// <summary>
/// Small drones as volunteers build them: a crossed frame of carbon plates, four motors, a battery strapped on top, and below it what is to
/// go off. Propellers and charge are pieces of their own. Front to +z, the arms lie at y = 0.
/// </summary>
public static class Drones
{
    const string Carbon = "phosphate";
    const string Motor = "anodised";
    const string Cable = "rubber";

    /// <param name="Arm">From the middle to a motor, millimetres.</param>
    /// <param name="Blade">Of a propeller, from its hub to the tip.</param>
    /// <param name="Body">Length of the plates between the arms.</param>
    readonly record struct Size(float Arm, float Blade, float Body);

    static readonly Size small = new(156, 88, 170), large = new(214, 126, 210);

    static IEnumerable<(string Name, Func<Workpiece> Build)> All =>
    [
        ("test_fpv", () => Frame(small).Battery(small, 34).Tube(small)),
        ("test_fpv_heavy", () => Frame(large).Battery(large, 34).Rocket()),
        ("test_fpv_fiber", () => Frame(large).Spool()),
        ("drone_fpv", Eye),
    ];

    [Recipes]
    static IEnumerable<Recipe> Recipes() => All.Select(one => Workpiece.ToMake("Lorvex/Models/" + one.Name, one.Build));

    static Shape Upright(int sides, params (float Radius, float Height)[] profile) =>
        Solids.Lathe(sides, profile).Smooth(45).Turn(-90, 0, 0);

    static Workpiece Frame(Size size)
    {
        var drone = new Workpiece("Frame");
        var half = size.Body / 2;
        // two plates with struts between them; the lower one carries the arms
        foreach (var (y, narrow) in new[] { (4f, 0f), (32f, 5f) })
            drone.Add(Carbon,
                Plate(Outline((-half, -22 + narrow, 6), (half - 12, -22 + narrow, 6), (half, -14 + narrow, 5), (half, 14 - narrow, 5),
                (half - 12, 22 - narrow, 6), (-half, 22 - narrow, 6)), 2.4f, 0.4f).Turn(0, 0, 90).Move(0, y, 0));
        foreach (var x in new[] { -13f, 13 })
            foreach (var z in new[] { -half + 12, -half * 0.3f, half * 0.3f, half - 20 })
                drone.Add("bright", Upright(8, (0, 5), (2.6f, 5), (2.6f, 31), (0, 31)).Move(x, 0, z));

        // electronics: a stack of boards, the sender behind, a camera that looks up while the nose is down
        drone.Add("green", Block(0, 11, 4, 30, 2, 34, 0.3f), Block(0, 18, 4, 30, 2, 34, 0.3f))
            .Add(Cable, Block(0, 14.5f, 4, 16, 5, 18, 0.6f));
        drone.Add("grey", Block(0, 15, -half + 34, 24, 12, 30, 1));
        drone.Add("polymer", Block(0, 0, 0, 20, 20, 16, 2).Turn(-24, 0, 0).Move(0, 18, half - 8));
        drone.Add(Cable, Rod(0, 8, 17, 7, 14, 1).Turn(-24, 0, 0).Move(0, 18, half - 8))
            .Add("smoked", Rod(0, 16, 18, 5, 14, 1).Turn(-24, 0, 0).Move(0, 18, half - 8));
        drone.Add(Cable, Solids.Tube(Solids.Curve(4, new(0, 18, -half + 18), new(0, 24, -half - 8), new(0, 60, -half - 20)), 1.6f, 6));
        drone.Add("polymer", Upright(12, (0, 58), (7, 58), (8, 61), (8, 74), (6, 78), (0, 78)).Move(0, 0, -half - 20));
        foreach (var side in new[] { -1, 1 })
            drone.Add(Cable, Solids.Tube([new(side * 8, 8, -half + 6), new(side * 46, 30, -half - 26)], 1.2f, 5));

        foreach (var (name, x, z) in new[] { ("Prop_FL", -1, 1), ("Prop_FR", 1, 1), ("Prop_RL", -1, -1), ("Prop_RR", 1, -1) })
        {
            var outward = new Vector3(x, 0, z) * size.Arm * 0.7071f;
            drone.Begin("Frame");
            drone.Add(Carbon, Plate(Outline((8, -10, 3), (size.Arm * 0.5f, -7, 2), (size.Arm - 14, -9, 3),
                (size.Arm + 15, -13, 9), (size.Arm + 15, 13, 9),
                (size.Arm - 14, 9, 3), (size.Arm * 0.5f, 7, 2), (8, 10, 3)), 5, 0.6f).Turn(0, 0, 90).Turn(0, x * (z > 0 ? 45 : 135), 0));
            // wires along the arm under tape, a foot below the motor
            drone.Add(Cable, Solids.Tube([outward * 0.14f + new Vector3(0, 4, 0), outward * 0.9f + new Vector3(0, 4, 0)], 2.4f, 6));
            drone.Add("webbing", Block(0, 1, 0, 17, 9, 12, 1).Turn(0, x * z * 45, 0).Move(outward * 0.55f));
            drone.Add(Cable, Upright(8, (0, -17), (4, -17), (6, -2), (0, -2)).Move(outward));
            var bell = size.Blade * 0.17f;
            drone.Add("parts", Upright(18, (0, 2), (bell, 2), (bell, 5), (bell * 0.7f, 6), (bell * 0.7f, 10), (0, 10)).Move(outward))
                .Add("copper", Upright(12, (bell * 0.72f, 5), (bell * 0.86f, 6), (bell * 0.86f, 10), (bell * 0.72f, 10)).Move(outward))
                .Add(Motor, Upright(18, (bell * 0.9f, 9), (bell, 9), (bell, 20), (bell * 0.8f, 23), (5, 24), (0, 24)).Move(outward));
            drone.Begin(name).Propeller(size.Blade, x * z, outward + new Vector3(0, 26, 0));
        }
        return drone.Begin("Frame");
    }

    /// <summary>Its blades grow flatter toward the tips; neighbours turn against each other.</summary>
    static Workpiece Propeller(this Workpiece drone, float blade, int turns, Vector3 at, int blades = 3)
    {
        drone.Add("parts", Upright(6, (0, 5), (4.5f, 5), (4.5f, 10), (0, 10)).Move(at));
        drone.Add("polymer", Upright(14, (0, -2), (8, -2), (8, 5), (0, 5)).Move(at));
        for (var i = 0; i < blades; i++)
        {
            var rings = new List<Vector3[]>();
            foreach (var (share, chord, pitch) in new[] { (0.04f, 7f, 34f), (0.2f, 12, 30), (0.45f, 15, 20), (0.75f, 13, 13),
                (0.95f, 9, 9), (1, 4, 8) })
            {
                var (sin, cos) = MathF.SinCos(pitch * Angles.ToRadians * turns);
                var half = chord * blade / 88 / 2;
                rings.Add([.. new (float Along, float Thick)[] { (1, 0), (0.3f, 1), (-1, 0.2f), (-0.3f, -0.4f) }.Select(p =>
                    new Vector3(share * blade, cos * p.Thick + sin * p.Along * half, cos * p.Along * half - sin * p.Thick))]);
            }
            // a ring has to run one way round whichever way the blade leans
            drone.Add("smoked", Solids.Loft(rings.Select(ring => ring.Reverse().ToArray()).ToList(), crease: 70)
                .Turn(0, i * 360f / blades + at.X, 0).Move(at));
        }
        return drone;
    }

    /// <summary>The folding kind that anybody can buy: smooth grey shells, a camera that hangs level, four quiet propellers.</summary>
    static Workpiece Eye()
    {
        const float Wide = 152;
        const float Long = 118;
        const float Blade = 119;
        var drone = new Workpiece("Frame").Number("Top", 62);
        drone.Add("pale grey", Beam(3, new Slice(-112, 58, -16, 24, 12), new(-100, 84, -25, 35, 15), new(-20, 90, -27, 39, 17),
            new(62, 84, -23, 35, 16),
            new(104, 64, -12, 24, 13), new(112, 48, -4, 18, 9)));
        // the cells form its back; a button, four dots, the seam around
        drone.Add("polymer", Beam(3, new Slice(-114, 52, 2, 40, 10), new(-100, 66, 2, 46, 12), new(20, 66, 2, 47, 12),
            new(34, 54, 2, 42, 10)))
            .Add("bright", Upright(14, (0, 46), (7, 46), (7, 48), (0, 48)).Move(0, 0, -52));
        for (var i = 0; i < 4; i++) drone.Add("white", Upright(6, (0, 46), (1.6f, 46), (0, 48)).Move(-9 + i * 6, 0, -36));
        // eyes that watch where it flies
        foreach (var side in new[] { -1, 1 })
            drone.Add("smoked", Rod(12, 104, 115, 7, 12, 1).Move(side * 22, 0, 0), Rod(24, -116, -108, 6, 12, 1).Move(side * 19, 0, 0));
        drone.Add("smoked", Upright(10, (0, -30), (7, -29), (7, -24), (0, -24)).Move(15, 0, 10),
            Upright(10, (0, -30), (7, -29), (7, -24), (0, -24))
            .Move(-15, 0, 10));
        // the camera in its cradle
        drone.Add("pale grey", Block(27, -12, 112, 6, 26, 12, 2), Block(0, 6, 108, 50, 8, 14, 2))
            .Add("polymer", Block(0, -14, 122, 44, 38, 32, 8))
            .Add("parts", Rod(-9, 134, 144, 12.5f, 18, 1), Rod(-26, 134, 141, 6, 14, 1))
                .Add("smoked", Rod(-9, 143, 145.5f, 10, 16, 0.6f), Rod(-26, 140, 142, 4.6f, 12, 0.4f));

        foreach (var (name, x, z) in new[] { ("Prop_FL", -1, 1), ("Prop_FR", 1, 1), ("Prop_RL", -1, -1), ("Prop_RR", 1, -1) })
        {
            // the rear arms lie lower: so it folds
            var (from, to) = (new Vector3(x * 38, z > 0 ? 20 : 2, z * 78), new Vector3(x * Wide, z > 0 ? 12 : 4, z * Long));
            drone.Begin("Frame").Add("pale grey", Solids.Sweep([from, Vector3.Lerp(from, to, 0.5f) + new Vector3(0, 3, 0), to],
                [.. Solids.Circle(1, 10).Select(p => new Vector2(p.X * 12, p.Y * 7))], t => 1.15f - 0.3f * t).Smooth(60));
            drone.Add("polymer", Upright(16, (0, -10), (14, -10), (15, 6), (14, 10), (0, 10)).Move(to))
                .Add("parts", Upright(18, (12, 10), (14.5f, 12), (14.5f, 22), (11, 25), (0, 25)).Move(to));
            if (z > 0) drone.Add("pale grey", Upright(8, (0, -44), (4, -44), (7, -8), (0, -8)).Move(to));
            else drone.Add(x < 0 ? "shell red" : "shell green", Upright(8, (0, -14), (5, -14), (6, -9), (0, -9)).Move(to));
            drone.Begin(name).Propeller(Blade, x * z, to + new Vector3(0, 28, 0), blades: 2);
        }
        return drone.Begin("Frame");
    }

    /// <summary>Wrapped cells under a strap, with a plug that is pushed in before the start.</summary>
    static Workpiece Battery(this Workpiece drone, Size size, float on)
    {
        var hull = size.Body * 0.72f;
        var tall = size.Arm * 0.22f;
        drone.Add("olive", Block(0, on + tall / 2, -6, 44, tall, hull, 3))
            .Add("white", Block(0, on + tall + 0.1f, 4, 26, 0.6f, hull * 0.4f, 0.2f));
        foreach (var z in new[] { -hull * 0.28f, hull * 0.22f })
            drone.Add("webbing", Block(0, on + tall / 2 - 2, z, 47, tall + 6, 15, 2));
        drone.Add("shell red", Solids.Tube(Solids.Curve(4, new(6, on + tall - 8, -hull / 2 - 4), new(14, on + tall - 2, -hull / 2 - 24),
            new(10, on - 8, -hull / 2 - 12)), 2.6f, 6));
        return drone.Add("brass", Block(9, on - 10, -hull / 2 - 8, 15, 8, 16, 1.5f));
    }

    /// <summary>A pipe full of splinters, taped below the frame, with two wires that meet when it hits.</summary>
    static Workpiece Tube(this Workpiece drone, Size size)
    {
        drone.Begin("Warhead").Add("green", Rod(-27, -86, 78, 24, 20, 2))
            .Add("parts", Rod(-27, 76, 88, 25.5f, 20, 2), Rod(-27, -94, -84, 25.5f, 20, 2));
        foreach (var z in new[] { -50f, 42 }) drone.Add("webbing", Rod(-27, z - 9, z + 9, 25, 20, 0.5f), Block(0, -4, z, 30, 8, 18, 1));
        return drone.Feelers(88, -27, size.Body / 2 + 40);
    }

    /// <summary>The front of a rocket from a shoulder launcher, held by ties.</summary>
    static Workpiece Rocket(this Workpiece drone)
    {
        drone.Begin("Warhead").Add("shell green", Turned(-48, 22, (0, -130), (18, -130), (20, -126), (20, -74), (40, -44),
            (42.5f, -36), (42.5f, 12), (41, 18),
            (16, 142), (14, 144)));
        drone.Add("parts", Turned(-48, 16, (14, 143), (14, 154), (11, 158), (10, 178), (7, 186), (0, 187)),
            Turned(-48, 22, (42.4f, -16), (43.4f, -15), (43.4f, -10), (42.4f, -9)));
        foreach (var z in new[] { -28f, 4 }) drone.Add("white", Turned(-48, 22, (42.4f, z - 2), (44, z - 2), (44, z + 2), (42.4f, z + 2)));
        return drone.Add("webbing", Block(0, -3, -12, 26, 7, 50, 1)).Feelers(150, -36, 205);
    }

    static Workpiece Feelers(this Workpiece drone, float from, float y, float to)
    {
        foreach (var side in new[] { -1, 1 })
            drone.Add("copper", Solids.Tube(Solids.Curve(3, new(side * 9, y, from - 12), new(side * 14, y + 4, (from + to) / 2),
                new(side * 5, y + 2, to)), 0.9f, 5));
        return drone;
    }

    /// <summary>Kilometres of glass fibre wound into a drum that lies on the frame; it runs out behind. The battery hangs below.</summary>
    static Workpiece Spool(this Workpiece drone)
    {
        drone.Add("earth", Turned(80, 26, (5, -186), (5, -200), (9, -200), (9, -192), (12, -190), (30, -176), (44, -156), (46, -150),
            (46, 76),
            (44, 84), (30, 92), (0, 92)));
        drone.Add("polymer", Turned(80, 26, (45.8f, 62), (47.4f, 63), (47.4f, 70), (45.8f, 71)),
            Turned(80, 26, (45.8f, -138), (47.4f, -137), (47.4f, -130), (45.8f, -129)));
        foreach (var z in new[] { -92f, 30 })
            drone.Add("webbing", Turned(80, 26, (45.9f, z - 9), (47, z - 9), (47, z + 9), (45.9f, z + 9)), Block(0, 34, z, 46, 12, 18, 1));
        // the guide that keeps the fibre off the propellers
        drone.Add("bright", Solids.Tube(Solids.Curve(4, new(0, 80, -198), new(0, 74, -240), new(0, 40, -286), new(0, 35, -300)), 2, 6));
        return drone.Add("olive", Block(0, -20, -4, 60, 36, 130, 3))
            .Add("webbing", Block(0, -18, 26, 63, 40, 15, 2), Block(0, -18, -38, 63, 40, 15, 2));
    }
}
