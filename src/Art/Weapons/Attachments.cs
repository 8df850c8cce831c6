/*
 * Builds sights, mounts and things for muzzle and handguard, each in a method that starts a
 * Workpiece and adds shapes to it. All ties these methods to asset paths, and Recipes makes a
 * recipe of each pair. Sights keep their line of sight at y = 0, so that Clamp can reach down to a
 * rail on top, and SideMount to one at the left, by constants. After Begin, as in Lens and
 * Eastern, shapes go to the new part, so the order of calls matters.
 */
using static Lorvex.Art.Metalwork;

namespace Lorvex.Art;

/// <summary>
/// What is screwed, clamped and slid onto weapons. The origin of a sight is where the eye looks in, with z along the line of
/// sight; of things for the muzzle it is their rear end; a grip hangs from it.
/// </summary>
public static class Attachments
{
    const string Alloy = "anodised";

    /// <summary>From the line of sight down to the rail.</summary>
    const float Axis = 37;

    // Where the side rail of a Kalashnikov runs, seen from the line of sight that the mounts give.
    const float SideX = -20.5f;
    const float SideY = -99;

    /// <summary>
    /// The builders are only named here, not run. RedDot serves two paths; Tube and Eastern take
    /// their kind of mount from the lambda.
    /// </summary>
    public static IEnumerable<(string Path, Func<Workpiece> Build)> All =>
    [
        ("Lorvex/Attach/silencer", Silencer), ("Lorvex/Attach/brake", Brake), ("Lorvex/Attach/grip_a", Grip),
        ("Lorvex/Attach/rail_ak", SideRail),
        ("Lorvex/Attach/reddot", RedDot), ("Lorvex/Optics/optic_reflex", RedDot), ("Lorvex/Attach/holo", Holographic),
        ("Lorvex/Attach/aimpoint", () => Tube(false)),
        ("Lorvex/Attach/aimpoint_ak", () => Tube(true)), ("Lorvex/Attach/acog", Prism), ("Lorvex/Attach/reap", Thermal),
        ("Lorvex/Attach/p1p29", () => Eastern(sideMount: true)), ("Lorvex/Attach/p1p29_top", () => Eastern(sideMount: false)),
        ("Lorvex/Optics/optic_scope", Telescope),
    ];

    [Recipes]
    static IEnumerable<Recipe> Recipes() => All.Select(one => Workpiece.ToMake(one.Path, one.Build));

    // ---- muzzle and handguard ----

    static Workpiece Silencer()
    {
        // The profile is radius and z. It leaves the axis at 0 and comes back to it at 160, while
        // the front face lies at 174: the hole is blind, 14 deep.
        var one = new Workpiece("body")
            .Add(Alloy, Turned(0, 20, (0, 0), (13, 0), (14, 1), (14, 18), (19, 22), (19, 46), (18.2f, 47), (18.2f, 51), (19, 52), (19, 168),
            (17.5f, 171), (17.5f, 174), (5, 174), (5, 160), (0, 160)));
        // Ten strips, 36 degrees apart, on the collar of radius 14: they reach from 13.3 to 14.5,
        // so their feet are sunk and half a unit stands out.
        for (var i = 0; i < 10; i++) one.Add("rubber", Block(0, 13.9f, 9.5f, 2.2f, 1.2f, 13, 0).Turn(0, 0, i * 36));
        return one;
    }

    static Workpiece Brake() => new Workpiece("body").Brake("phosphate", 8, 66, 25, 3);

    internal static Workpiece Grip()
    {
        var one = new Workpiece("body").Add("polymer", Block(0, -5, 0, 27, 10, 46, 2));
        one.Add("polymer", Column(new Slice(-96, 26, -14, 12, 8), new Slice(-92, 30, -17, 15, 10), new Slice(-60, 30, -17, 14, 11),
            new Slice(-40, 27, -16, 12, 10),
            new Slice(-16, 28, -17, 15, 9), new Slice(-8, 27, -20, 20, 6)));
        for (var y = -84f; y < -24; y += 8) one.Add("rubber", Both(Block(14.8f, y, -1, 1.4f, 3, 20, 0)));
        return one.Add("parts", Pin(10, -5, 3, 30, 8));
    }

    // ---- mounts ----

    /// <summary>Clamps to the rail at the left side of the receiver and comes up over the cover.</summary>
    static Workpiece SideMount(this Workpiece one, float from, float to, float top, float y = SideY)
    {
        var middle = (from + to) / 2;
        // SideX is the inner face of the block, which spans x = -32.5 to -20.5. The arm is drawn
        // flat, then bent: from 20 above y it leans in by 0.34 per unit, so with y = -99 and a top
        // of -24 its middle goes from -27.5 to -8.8.
        one.Add(Alloy, Block(SideX - 6, y, middle, 12, 22, to - from, 2), Pin(middle + 18, y - 3, 6, 4, 12).Move(SideX - 14, 0, 0));
        // the arm leans inward
        return one.Add(Alloy, Plate(Outline((from + 8, y + 6, 2), (to - 8, y + 6, 2), (to - 16, top, 2), (from + 16, top, 2)), 7, 1.5f,
            Hole(middle, (y + top) / 2, 8, 12)).Bend(p => p with { X = p.X + SideX - 7 + MathF.Max(0, p.Y - y - 20) * 0.34f }))
            .Add("parts", Block(SideX - 14, y - 2, middle - 10, 4, 8, 44, 1.5f));
    }

    static Workpiece SideRail()
    {
        // The rail's top face. Bridge and arm are placed from it: the arm ends at -47, inside the
        // bridge, which spans -50.5 to -45.5.
        const float Top = -41;
        return new Workpiece("rail").Add(Alloy, Rail(-30, 104, Top, Top - 7), Block(-3, Top - 7, 37, 22, 5, 130, 1.5f))
            .SideMount(-24, 84, Top - 6);
    }

    static Workpiece Clamp(this Workpiece one, float middle, float length, float top = -18)
    {
        // The post runs from -33 up to top, the foot from -37, where the rail is, to -27, so they
        // overlap by 6. Top has to reach into the sight's body, or the post stands apart from it.
        one.Add(Alloy, Block(0, (top - Axis + 4) / 2, middle, 19, top + Axis - 4, length - 6, 1.5f),
            Block(0, 5 - Axis, middle, 30, 10, length, 1.5f));
        return one.Add("parts", Pin(middle - 8, 6 - Axis, 4.5f, 40, 10), Pin(middle + 12, 6 - Axis, 3, 33, 8));
    }

    /// <summary>
    /// Begin makes glass the current part, so mounts have to be added before this call. Callers
    /// pass a radius slightly above the bore, as 13.2 for 13, which sinks the edge of the disc into
    /// the wall.
    /// </summary>
    static Workpiece Lens(this Workpiece one, float radius, float z, string finish = "clear", float y = 0) =>
        one.Begin("glass").Add(finish, Turned(y, 20, (0, z), (radius, z + 0.2f), (radius, z + 0.8f), (0, z + 1)));

    // ---- sights without magnification ----

    static Workpiece RedDot()
    {
        var one = new Workpiece("body").Add(Alloy, Hollow(0, 62, 15, 13));
        one.Add(Alloy, Rod(0, 0, 12, 9, 14, 1.5f).Turn(0, 90, 0).Move(13, 2, 34),
            Rod(0, 0, 7, 7, 12, 1.5f).Turn(-90, 0, 0).Move(0, 13, 40))
            .Clamp(31, 42, -12);
        return one.Lens(13.2f, 50);
    }

    /// <summary>A tube to look through, with rims.</summary>
    static Shape Hollow(float from, float to, float radius, float bore) =>
        Turned(0, Fittings.EyeSides, (bore, to), (bore, from), (radius + 1, from), (radius + 1.4f, from + 1), (radius + 1.4f, from + 7),
            (radius, from + 8), (radius, to - 9),
            (radius + 1.4f, to - 8), (radius + 1.4f, to - 1), (radius + 1, to), (bore, to));

    static Workpiece Holographic()
    {
        var one = new Workpiece("body").Add(Alloy, Block(0, -24, 46, 42, 16, 96, 3), Block(0, -17, 70, 36, 8, 44, 3));
        // the hood around the window
        var frame = Outline((-25, -18, 0), (25, -18, 0), (25, 14, 5), (17, 22, 5), (-17, 22, 5), (-25, 14, 5));
        one.Add(Alloy,
            Upright(frame, 46, 44, 1.2f, Outline((-18, -14, 2), (18, -14, 2), (18, 11, 4), (14, 16, 3), (-14, 16, 3), (-18, 11, 4))));
        one.Add("rubber", Block(0, -25, -3.5f, 30, 9, 5, 1.5f), Both(Pin(-3, -24, 3.6f, 2, 8).Move(9, 0, 0)))
            .Add("parts", Pin(30, -32, 5, 50, 10))
            .Add(Alloy, Block(0, 5 - Axis, 46, 30, 10, 84, 1.5f));
        // At 37 by 31 in a window of 36 by 30, each edge hides half a unit deep in the hood.
        return one.Begin("glass").Add("clear", Block(0, 1, 34, 37, 31, 1.2f, 0));
    }

    static Workpiece Tube(bool sideMount)
    {
        var one = new Workpiece("body").Add(Alloy, Hollow(0, 122, 19, 16.5f), Rod(0, 0, 14, 10, 14, 1.5f).Turn(0, 90, 0)
            .Move(15, 6, 78), Rod(0, 0, 12, 7, 12, 1.5f).Turn(-90, 0, 0).Move(0, 16, 70));
        one.Add(Alloy, Upright(Hole(0, 0, 22.5f, 36), 46, 16, 1, Hole(0, 0, 18.6f, 36)));
        // The arm comes up from the left and ends at -24, so a block from -29.5 to -20.5 ties it
        // to the ring, which reaches down to -22.5. The clamp's post ends at -18, within the
        // tube's wall.
        if (sideMount) one.SideMount(-20, 84, -24).Add(Alloy, Block(-2, -25, 46, 26, 9, 60, 2));
        else one.Clamp(46, 40, -18);
        return one.Lens(16.7f, 106);
    }

    // ---- sights that magnify: the game puts its own picture into the eyepiece ----

    static Workpiece Prism()
    {
        var one = new Workpiece("body")
            .Add(Alloy, Turned(0, Fittings.EyeSides, (14.5f, 3), (14.8f, 0), (17, 0), (18, 1), (18, 22), (16, 26), (15, 26)),
                Turned(0, 18, (16, 26), (16, 52), (19, 66), (19, 128), (20, 130),
            (20, 146), (17.5f, 147), (17.3f, 142)));
        one.Add(Alloy, Plate(Outline((34, -20, 3), (112, -20, 3), (118, 4, 4), (104, 17, 5), (48, 15, 5), (32, 4, 4)), 31, 3),
            Rod(0, 0, 7, 8, 12, 1).Turn(0, 90, 0)
            .Move(15, 2, 84), Rod(0, 0, 7, 8, 12, 1).Turn(-90, 0, 0).Move(0, 15, 84));
        // it gathers daylight along its back
        one.Add("shell red", Rod(19.5f, 88, 132, 2.4f, 8)).Clamp(74, 56, -17);
        // Discs that stay in the body part, unlike those of Lens. The rear one is drawn from the
        // axis outward, the front one inward, in the order of the two faces in Lens, so that each
        // looks away from the body.
        return one.Add("glass", Turned(0, Fittings.EyeSides, (0, 3), (14.8f, 3.2f)), Turned(0, 18, (17.6f, 142), (0, 142.6f)));
    }

    static Workpiece Thermal()
    {
        var one = new Workpiece("body")
            .Add("tan", Plate(Outline((28, -22, 4), (132, -22, 4), (138, 12, 6), (122, 25, 6), (46, 25, 8), (28, 14, 5)), 52, 5),
            Turned(0, Fittings.EyeSides, (16, 4), (17, 0), (21, 0), (23, 2), (23, 20), (20, 30), (20, 40)));
        one.Add("rubber", Turned(0, Fittings.EyeSides, (23.6f, 3), (23.6f, 17)).Smooth(), Block(0, 26, 74, 20, 3, 46, 1),
            Both(Pin(96, 4, 7, 3, 12).Move(26, 0, 0)));
        one.Add("tan", Turned(0, 20, (23, 132), (25, 134), (25, 158), (23, 160), (20.5f, 160), (20, 154))).Clamp(78, 70, -20);
        return one.Add("glass", Turned(0, Fittings.EyeSides, (0, 4), (16.2f, 4.2f)), Turned(0, 20, (20.3f, 154), (0, 155)));
    }

    /// <summary>Sits far back, its objective sunk into a thick grey body; on the side rail, or low on one that runs on top.</summary>
    static Workpiece Eastern(bool sideMount)
    {
        var one = new Workpiece("body")
            .Add("grey", Turned(0, Fittings.EyeSides, (15, 4), (15.4f, 0), (20, 0), (21, 2), (21, 34), (18, 40), (17, 40)),
                Turned(0, 20, (18, 40), (18, 66), (22, 78), (22, 168), (24, 172),
                (24, 196), (21, 198), (20.6f, 190)));
        one.Add("grey", Block(0, -6, 112, 44, 44, 66, 5), Rod(0, 0, 12, 12, 14, 1.5f).Turn(-90, 0, 0).Move(0, 14, 112))
            .Add("rubber", Turned(0, Fittings.EyeSides, (22, -10), (23.4f, -8), (21.6f, 6), (21.6f, 22)).Smooth(),
                Turned(0, Fittings.EyeSides, (21, 2), (20, -9), (22, -10)).Smooth());
        one.Add("glass", Turned(0, Fittings.EyeSides, (0, 4), (15.2f, 4.2f)), Turned(0, 20, (20.9f, 190), (0, 191)));
        // The mount becomes a part of its own. Either kind ends inside the thick block, whose
        // underside is at -28: the arm at -24, the clamp's post at -27.
        one.Begin("mount");
        return sideMount ? one.SideMount(98, 204, -24, SideY - 6) : one.Clamp(112, 62, -27);
    }

    /// <summary>
    /// Scope takes the height of the line of sight third and that of the rail fourth, so the two
    /// lie 37 apart, as with Clamp.
    /// </summary>
    static Workpiece Telescope() => new Workpiece("Optic").Scope(-3, 250, 0, -Axis, 21);
}
