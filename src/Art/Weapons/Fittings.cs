using static Lorvex.Art.Metalwork;

namespace Lorvex.Art;

/// <summary>What many weapons have: triggers, grips, magazines, folding sights, scopes, bipods, muzzle devices.</summary>
public static class Fittings
{
    /// <summary>Leans back through the palm, which holds it at z = 0.</summary>
    public static Shape Grip(float top, float foot, float lean, float depth, float width = 28, float palm = -55, float flare = 2)
    {
        var slope = MathF.Tan(lean * Angles.ToRadians);
        // share of the height, how much deeper and how much wider than the waist
        var levels = new (float Up, float Rear, float Front, float Wide)[] { (0, flare - 3, flare - 3, -5),
            (0.03f, flare, flare, -1), (0.3f, 1, 1, 1),
            (0.55f, 1.5f, 0, 1), (0.78f, 0, -1, -1), (0.93f, 2, 1, -1.5f), (1, 5, 3, -1) };
        return Column([.. levels.Select(level =>
        {
            var y = foot + (top - foot) * level.Up;
            var middle = (y - palm) * slope;
            return new Slice(y, width + level.Wide, middle - depth / 2 - level.Rear, middle + depth / 2 + level.Front, 11, 9);
        })]);
    }

    /// <summary>Guard from its rear end to its front end below <paramref name="y"/>, and the trigger in it.</summary>
    /// <param name="thick">Of the guard: pressed steel, milled alloy or moulded plastic.</param>
    public static Workpiece Trigger(this Workpiece gun, string metal, float from, float to, float y, float drop = 25, float width = 10,
        float thick = 2.6f)
    {
        gun.Add(metal, Solids.Strap(Solids.Curve(2, new(0, y + 2, from), new(0, y - drop * 0.7f, from + 3),
            new(0, y - drop, from + 12), new(0, y - drop, to - 11),
            new(0, y - drop * 0.7f, to - 2), new(0, y + 2, to + 1)), width, thick, Vector3.UnitY));
        var at = from + (to - from) * 0.5f;
        return gun.Point("Trigger", 0, y - drop * 0.6f, at + 1)
            .Add("parts",
                Solids.Sweep(Solids.Curve(2, new(0, y + 2, at), new(0, y - drop * 0.3f, at + 2.5f), new(0, y - drop * 0.6f, at + 1),
            new(0, y - drop * 0.86f, at + 5)), [new(-3.4f, -2.2f), new(3.4f, -2.2f), new(3, 2.2f), new(-3, 2.2f)], share =>
                1.25f - share * 0.45f));
    }

    /// <summary>A box magazine hanging from (z, y): ribs along its sides, a floor plate. It bends by so many degrees.</summary>
    public static Workpiece Magazine(this Workpiece gun, string finish, float z, float y, float depth, float length, float width,
        float bend = 0, float lean = 0, int ribs = 2, string? floor = null)
    {
        gun.Shaft(z, MathF.Max(y, -24), depth + 1.5f, width + 2, lean);
        gun.Begin("Magazine").Add(finish, Plate(Curved(z, y, depth, length, bend, lean, steps: bend > 0 ? 7 : 1), width, 1.8f));
        for (var i = 0; i < ribs; i++)
        {
            // pressed ribs stand out a little and end before the floor
            var offset = (i + 0.5f) / ribs * depth - depth / 2;
            var turn = lean * Angles.ToRadians;
            gun.Add(finish, Plate(Curved(z + offset * MathF.Cos(turn) + MathF.Sin(turn) * 34, y + offset * MathF.Sin(turn) - 34,
                depth / ribs * 0.52f, length - 50,
                bend * 0.8f, lean + bend * 0.15f, steps: bend > 0 ? 5 : 1), width + 1.6f, 0.7f));
        }
        var (foot, angle) = End(z, y, length - 3, bend, lean);
        return gun.Add(floor ?? finish, Plate(Curved(foot.X, foot.Y, depth + 5, 8, 0, angle, steps: 1), width + 2.4f, 1.4f));
    }

    /// <summary>Where a band of <see cref="Curved"/> ends, and how it leans there.</summary>
    static (Vector2 At, float Angle) End(float z, float y, float length, float bend, float lean)
    {
        const int Steps = 7;
        var at = new Vector2(z, y);
        for (var i = 0; i < Steps; i++)
        {
            var angle = (lean + bend * i / Steps) * Angles.ToRadians;
            at += new Vector2(MathF.Sin(angle), -MathF.Cos(angle)) * length / Steps;
        }
        return (at, lean + bend);
    }

    // ---- receivers ----

    /// <summary>Milled from a side view, with a window on the right through which the bolt shows and cases fly.</summary>
    public static Workpiece Ported(this Workpiece gun, string metal, Vector2[] outline, float width, float bevel, float z, float y,
        float length, float height)
    {
        Vector2[] window = Outline((z - length / 2, y - height / 2, 2), (z + length / 2, y - height / 2, 2),
            (z + length / 2, y + height / 2, 2), (z - length / 2, y + height / 2, 2));
        gun.Add(metal, Plate(outline, width, bevel, window), Block(3 - width / 2, y, z, 4, height + 5, length + 5, 0));
        return gun.Point("EjectionPort", width / 2, y, z);
    }

    /// <summary>The bolt behind that window: it runs back inside.</summary>
    public static Workpiece Bolt(this Workpiece gun, float z, float y, float length, float radius, float travel,
        string finish = "bright") =>
        gun.Begin("Bolt").Add(finish, Turned(y, 12, (0, z - length / 2), (radius, z - length / 2), (radius, z + length * 0.3f),
            (radius - 1.4f, z + length * 0.3f + 1),
            (radius - 1.4f, z + length / 2 - 1), (radius - 2, z + length / 2), (0, z + length / 2))).Number("BoltTravel", travel);

    /// <summary>
    /// A flat rib along the top of a cover. Sights without a rail are seated on the corners they find below them: here are some.
    /// </summary>
    public static Workpiece Seat(this Workpiece gun, string metal, float from, float to, float top) =>
        gun.Add(metal, Solids.Loft([.. Enumerable.Range(0, (int)((to - from) / 12) + 1).Select(i => from + i * 12)
            .Select(z => new Vector3[] { new(6, top - 1.2f, z),
            new(3, top, z), new(-3, top, z), new(-6, top - 1.2f, z) })]));

    // ---- sights ----

    /// <summary>A ring to look through, on a foot that clamps to the rail.</summary>
    public static Workpiece Peep(this Workpiece gun, string metal, float z, float foot, float height, float hole = 4.2f)
    {
        var ring = Outline((-5, foot + 6, 0), (5, foot + 6, 0), (4, height - 9, 3), (7, height - 4, 3), (7, height + 4, 4),
            (3, height + 7, 3), (-3, height + 7, 3),
            (-7, height + 4, 4), (-7, height - 4, 3), (-4, height - 9, 3));
        gun.Add(metal, Block(0, foot + 3.5f, z + 6, 23, 8, 30, 1.2f), Upright(ring, z, 3.4f, 0.5f, Hole(0, height, hole, 20)));
        gun.Add(metal, Both(Block(9.6f, foot + 9, z, 3.6f, 10, 9, 0.8f)), Pin(z, foot + 10, 2.4f, 25, 8));
        return gun.Point("RearSight", 0, height, z);
    }

    /// <summary>A post between two ears, on a foot that clamps to the rail.</summary>
    public static Workpiece Post(this Workpiece gun, string metal, float z, float foot, float height)
    {
        gun.Add(metal, Block(0, foot + 3.5f, z - 3, 22, 8, 26, 1.2f),
            Block(0, (foot + height - 11) / 2 + 2, z, 15, height - 14 - foot, 9, 1));
        return gun.Ears(metal, z, height);
    }

    /// <summary>The post itself, with what guards it: two ears that lean outward, or bend over it like a hood that is open above.</summary>
    public static Workpiece Ears(this Workpiece gun, string metal, float z, float height, float apart = 9, bool hood = false)
    {
        float Aside(float above) => hood ? apart - 0.03f * MathF.Pow(MathF.Max(above + 5, 0), 2) : apart + above * 0.1f;
        var ear = Plate(Outline((z - 5, height - 14, 0), (z + 5, height - 14, 0), (z + 5, height, 3), (z + 2.6f, height + 5, 2),
            (z - 2.6f, height + 5, 2), (z - 5, height, 3)), 2, 0.5f);
        gun.Add(metal, Both(ear.Bend(p => p with { X = p.X + Aside(p.Y - height) })),
            Block(0, height - 15.5f, z, apart * 2, 10, 9, 0.6f));
        gun.Add(metal, Solids.Lathe(8, (0, height - 12), (2.2f, height - 12), (2.2f, height - 8.5f), (1.5f, height - 8), (1.5f, height),
            (0, height)).Turn(-90, 0, 0).Move(0, 0, z));
        return gun.Point("FrontSight", 0, height, z);
    }

    /// <summary>A notch in a blade: pistols and old rifles.</summary>
    public static Workpiece Notch(this Workpiece gun, string metal, float z, float foot, float height, float width, float gap = 3.6f,
        float deep = 3.4f, float thick = 4)
    {
        var blade = Sharp((-width / 2, foot), (width / 2, foot), (width / 2 - 0.6f, height), (gap / 2, height), (gap / 2, height - deep),
            (-gap / 2, height - deep),
            (-gap / 2, height), (0.6f - width / 2, height));
        gun.Add(metal, Upright(blade, z, thick, 0.3f));
        return gun.Point("RearSight", 0, height, z);
    }

    /// <summary>A notch on a leaf that climbs as its slider is pushed ahead: a step for each hundred metres.</summary>
    /// <param name="z">Of the notch; the leaf turns about its front end.</param>
    /// <param name="foot">On what it stands.</param>
    /// <param name="knob">A wheel on the right moves the notch aside.</param>
    public static Workpiece Tangent(this Workpiece gun, string metal, float z, float foot, float height, bool knob = false)
    {
        // bed with raised sides
        var bed = height - 12;
        var leaf = height - 4.4f;
        gun.Add(metal, Both(Plate(Outline((z + 11.5f, foot, 0), (z + 63.5f, foot, 0), (z + 62.5f, bed, 3), (z + 49.5f, bed, 6),
            (z + 23.5f, MathF.Max(bed - 7, foot + 4), 5)), 3, 0.7f).Move(9, 0, 0)));
        gun.Add(metal, Plate(Outline((z - 1.5f, leaf - 4.1f, 0.6f), (z + 60.5f, bed - 9, 1), (z + 60.5f, bed - 5, 1), (z + 2.5f, leaf, 0),
            (z - 1.5f, leaf, 0.6f)), 11.5f, 0.5f));
        // the slider with its catches; marks for each hundred metres
        gun.Add(metal, Block(0, bed - 1.4f, z + 33.5f, 15, 7, 10, 1.2f))
            .Add("parts", Both(Block(8.6f, bed - 1.8f, z + 33.5f, 3, 5, 7, 0.8f)));
        for (var i = 0; i < 5; i++)
            gun.Add("white", Block(i % 2 == 0 ? 3.2f : -3.2f, leaf - 0.4f - i * 1.4f, z + 5 + i * 7, 3, 0.5f, 0.7f, 0));
        gun.Notch(metal, z, height - 8, height, 12.4f, 3, 3.2f, 3);
        // its back is cut so that it doesn't shine; hands have rubbed the upper edges bare
        for (var i = 0; i < 4; i++) gun.Add(metal, Block(0, height - 7 + i * 1.15f, z - 1.6f, 11.2f, 0.5f, 0.5f, 0));
        gun.Add("bright", Both(Block(3.75f, height - 0.05f, z - 1.3f, 4, 0.3f, 0.5f, 0)));
        return knob ? gun.Add("parts", Pin(z, height - 4.6f, 2.8f, 3.4f, 12).Move(7.4f, 0, 0)) : gun;
    }

    /// <summary>Corners of the ring before the shooter's eye: it fills half his picture, and must look round there.</summary>
    internal const int EyeSides = 40;

    /// <summary>A telescopic sight in its rings, and the lenses that the game looks through.</summary>
    public static Workpiece Scope(this Workpiece gun, float rear, float length, float y, float foot, float objective = 28, float tube = 15,
        string finish = "anodised")
    {
        var front = rear + length;
        const float Eye = 21.5f;
        gun.Begin("Optic").Add(finish, Turned(y, EyeSides, (Eye - 2.4f, rear + 3), (Eye - 2.2f, rear), (Eye, rear + 1),
            (Eye, rear + 34), (Eye - 1.4f, rear + 35), (Eye - 3, rear + 35)),
            Turned(y, 20, (Eye - 1.4f, rear + 35), (Eye - 1.4f, rear + 52), (tube, rear + 72), (tube, front - length * 0.36f),
                (objective, front - length * 0.2f), (objective, front - 1), (objective - 2.4f, front), (objective - 2.6f, front - 3)));
        gun.Add("rubber", Turned(y, EyeSides, (Eye + 0.9f, rear + 8), (Eye + 0.9f, rear + 26)).Smooth());
        gun.Add("glass", Turned(y, EyeSides, (0, rear + 3), (Eye - 2.2f, rear + 3.2f)),
            Turned(y, 20, (objective - 2.3f, front - 3.2f), (0, front - 2.4f)));
        // drums for height, side and distance
        var middle = rear + length * 0.47f;
        gun.Add(finish, Block(0, y, middle, 34, 34, 34, 4));
        var drum = Solids.Lathe(14, (0, 15), (10, 15), (10, 19), (12, 20), (12, 31), (11, 32), (0, 32));
        gun.Add(finish, drum.Copy().Turn(-90, 0, 0).Move(0, y, middle), drum.Copy().Turn(0, 90, 0)
            .Move(0, y, middle), drum.Turn(0, -90, 0).Move(0, y, middle));
        foreach (var at in new[] { rear + 84, front - length * 0.36f - 14 })
            gun.Add(finish, Turned(y, 16, (tube, at - 9), (tube + 4, at - 9), (tube + 4, at + 9), (tube, at + 9)),
                Block(0, (y - tube + foot) / 2, at, 24, y - tube - foot + 5, 18, 1.5f), Block(0, foot + 1, at, 30, 8, 16, 1.5f));
        return gun.Point("LensRear", 0, y, rear + 3).Point("LensFront", 0, y, front - 2.4f).Number("LensRadius", Eye - 2.4f)
            .Point("RearSight", 0, y, rear + 3).Point("FrontSight", 0, y, front - 2.4f);
    }

    // ---- ends of barrels ----

    /// <summary>Slots all around, closed below.</summary>
    public static Workpiece Birdcage(this Workpiece gun, string metal, float from, float to, float radius = 11)
    {
        var (a, b) = (from + (to - from) * 0.34f, to - 6);
        gun.Add(metal, Turned(0, 12, (0, from), (radius - 1, from), (radius, from + 1), (radius, a), (radius - 3.4f, a + 0.5f),
            (radius - 3.4f, b - 0.5f), (radius, b),
            (radius, to - 1), (radius - 1, to), (5, to), (5, to - 14), (0, to - 14)));
        for (var i = 0; i < 5; i++) gun.Add(metal, Block(0, radius - 1.9f, (a + b) / 2, 4.6f, 3.4f, b - a + 2, 0).Turn(0, 0, i * 60 - 120));
        return gun.Point("Muzzle", 0, 0, to);
    }

    /// <summary>Baffles that turn the gas to both sides.</summary>
    public static Workpiece Brake(this Workpiece gun, string metal, float from, float to, float width, int ports = 3)
    {
        var ring = new List<Vector2[]>();
        var step = (to - from - 14) / ports;
        for (var i = 0; i < ports; i++) ring.Add(Slot(from + 12 + i * step, from + 12 + i * step + step * 0.62f, 0, width * 0.5f));
        gun.Add(metal, Plate(Outline((from, -width / 2, 2), (to, -width / 2, 2), (to, width / 2, 2), (from, width / 2, 2)), width * 0.86f,
            2.4f, [.. ring]), Rod(0, from - 8, from + 2, width * 0.42f));
        gun.Add("rubber", Turned(0, 10, (5, to + 0.2f), (0, to + 0.2f)));
        return gun.Point("Muzzle", 0, 0, to);
    }

    // ---- stands ----

    /// <summary>Two legs folded along the barrel, forward or (a negative length) back.</summary>
    public static Workpiece Bipod(this Workpiece gun, string metal, float z, float y, float length)
    {
        gun.Add(metal, Block(0, y, z, 26, 12, 22, 2), Pin(z, y - 4, 5, 44, 10));
        var reach = MathF.Abs(length);
        var leg = Rod(0, 0, reach * 0.62f, 6, 8).Add(Rod(0, reach * 0.6f, reach, 4.2f, 8)).Add(Rod(0, reach - 4, reach + 10, 8, 10, 3));
        return gun.Add(metal, Both(leg.Turn(1, length < 0 ? 180 : 0, 0).Move(15, y - 5, z)));
    }

    // ---- stocks ----

    /// <summary>Slides on a tube behind the receiver; <paramref name="butt"/> is where the shoulder is.</summary>
    public static Workpiece SlidingStock(this Workpiece gun, string finish, string metal, float from, float butt, float y = 4)
    {
        gun.Add(metal, Rod(y, butt + 24, from, 14.5f, 14), Rod(y, from - 8, from, 17.5f, 14, 1));
        gun.Add(finish, Beam(3, new Slice(butt + 6, 30, y - 104, y + 20, 7, 9), new Slice(butt + 22, 32, y - 103, y + 21, 8, 10),
            new Slice(butt + 42, 33, y - 78, y + 21, 9, 12), new Slice(butt + 74, 34, y - 46, y + 21, 10, 14),
            new Slice(butt + 110, 34, y - 30, y + 20, 10, 15),
            new Slice(butt + 168, 33, y - 22, y + 19, 9, 15), new Slice(butt + 172, 31, y - 20, y + 18, 8, 14)));
        // the lever underneath, the gap before it, and the pad
        gun.Add(finish, Plate(Outline((butt + 70, y - 50, 2), (butt + 122, y - 36, 3), (butt + 150, y - 34, 3), (butt + 150, y - 28, 2),
            (butt + 76, y - 26, 2)), 14, 1.5f));
        gun.Add("rubber", Beam(3, new Slice(butt, 29, y - 103, y + 18, 8, 9), new Slice(butt + 7, 31, y - 106, y + 20.5f, 8, 9)));
        return gun.Add(metal, Pin(butt + 30, y - 78, 4.5f, 34, 10));
    }

    /// <summary>Solid from receiver to shoulder: height at the wrist, at the butt, and how far the heel drops.</summary>
    public static Workpiece Stock(this Workpiece gun, string finish, float from, float butt, float top, float wrist, float heel, float toe,
        float width = 36, string pad = "rubber")
    {
        var length = from - butt;
        Slice At(float share, float wide, float round) =>
            new(butt + length * share, wide, toe + (top - wrist - toe) * MathF.Pow(share, 0.8f),
                heel + (top - heel) * share, round, round * 1.1f);
        gun.Add(finish, Beam(4, new Slice(butt + 5, width - 3, toe + 1, heel - 1, 9, 10), At(0.06f, width, 11),
            At(0.3f, width, 12), At(0.6f, width - 2, 11),
            At(0.86f, width - 3, 9), At(1, width - 4, 7)));
        return gun.Add(pad, Beam(3, new Slice(butt, width - 4, toe + 2, heel - 2, 10, 10),
            new Slice(butt + 6, width - 1, toe, heel, 11, 11)));
    }

    // ---- ammunition ----

    /// <summary>The spent case that lies in the chamber until it flies: length, width of rim and of neck.</summary>
    public static Workpiece Case(this Workpiece gun, float z, float length, float rim, float neck, string finish = "brass")
    {
        var r = rim / 2;
        var n = neck / 2;
        return gun.Begin("Case").Add(finish, Cartridge(length, r, n, 8).Move(0, 0, z));
    }

    public static Shape Cartridge(float length, float rim, float neck, int sides) =>
        Turned(0, sides, (0, 0), (rim, 0), (rim, length * 0.03f), (rim * 0.86f, length * 0.045f), (rim * 0.86f, length * 0.07f),
            (rim * 0.98f, length * 0.1f),
            (neck > rim * 0.9f ? neck : rim * 0.93f, length * 0.74f), (neck, length * 0.84f), (neck, length), (neck * 0.88f, length),
            (neck * 0.86f, length * 0.6f),
            (0, length * 0.6f));
}
