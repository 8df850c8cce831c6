using static Lorvex.Art.Metalwork;

namespace Lorvex.Art;

/// <summary>The slide is the bolt: sights ride on it.</summary>
static class Pistols
{
    /// <summary>Slide: rear end, front end, width, height. Grip: lean, depth, foot.</summary>
    sealed record Row(string Id, string Slide, string Frame, string Panels, float Rear, float Front, float Width, float Low,
        float High, float Lean, float Depth,
        float Foot, float Travel, float Case, float Rim)
    {
        public bool Polymer => Frame == "polymer";
        public bool Old => Panels == "walnut";
        public bool Big => Width > 30;

        /// <summary>The middle of the port that cases fly out of.</summary>
        public float Window => Big ? 84 : 62;
    }

    static readonly Row[] rows =
    [
        new("colt1911", "blued", "blued", "walnut", -44, 152, 23, -9, 14, 17, 48, -112, 46, 22.8f, 12),
        new("g18", "enamel", "polymer", "polymer", -42, 144, 25.5f, -9, 15, 20, 50, -108, 42, 19, 9.9f),
        new("deagle", "bright", "bright", "polymer", -52, 206, 32, -12, 20, 14, 56, -120, 58, 32.6f, 13.8f),
    ];

    public static IEnumerable<Weapon> All => rows.Select(row => new Weapon(row.Id, Scripts.Pistol, () => Pistol(row)));

    static Workpiece Pistol(Row row)
    {
        var gun = new Workpiece { Bore = 50 };
        Frame(gun, row);
        Controls(gun, row);
        Magazine(gun, row);
        Slide(gun, row);
        Sights(gun, row);
        return gun.Case(row.Big ? 60 : 50, row.Case, row.Rim, row.Rim - 0.3f).Number("BoltTravel", row.Travel)
            .Point("Support", -6, -56, 34);
    }

    // ---- what the hand holds ----

    static void Frame(Workpiece gun, Row row)
    {
        var rear = row.Rear;
        var under = row.Low;
        var nose = row.Front - (row.Old ? 54 : 22);
        gun.Add(row.Frame, Plate(Outline((rear + 4, under - 16, 6), (56, under - 17, 2), (62, under - 13, 3), (nose, under - 12, 3),
            (nose, under + 1, 0), (rear, under + 1, 2)), row.Width - 1.5f, 1.6f));
        gun.Add(row.Frame, Fittings.Grip(under - 8, row.Foot, row.Lean, row.Depth, row.Width + (row.Polymer ? 5 : 1), -50, 1));
        // the tang over the web of the hand, bent up at its end
        gun.Add(row.Frame, Beam(3, new Slice(rear - (row.Old ? 11 : 5), 11, under - 6, under - 3, 1.5f),
            new Slice(rear - 3, 15, under - 10, under - 3, 3), new Slice(rear + 5, row.Width - 3, under - 17, under, 6, 3),
            new Slice(rear + 26, row.Width - 2, under - 24, under, 6, 3)));
        if (row.Polymer)
        {
            for (var y = row.Foot + 14; y < under - 28; y += 7)
                gun.Add("rubber", Both(Block(row.Width / 2 + 3, y, Back(row, y), 1.4f, 3, row.Depth - 12, 0)));
            gun.Add(row.Frame, Rail(row.Front - 58, row.Front - 26, 22, 16).Turn(0, 0, 180).Scale(new Vector3(0.8f, 1, 1)));
            return;
        }
        gun.Add(row.Panels, Both(Fittings.Grip(under - 20, row.Foot + 4, row.Lean, row.Depth - 9, 9, -50, 0)
            .Move(row.Width / 2 - 0.5f, 0, 0)));
        // screws with their slots
        foreach (var y in new[] { under - 32, row.Foot + 16 })
            gun.Add("parts", Pin(Back(row, y), y, 3.6f, row.Width + 9.4f, 12))
                .Add("rubber", Both(Block(row.Width / 2 + 4.7f, y, Back(row, y), 0.3f, 0.9f, 5.4f, 0)));
    }

    /// <summary>The middle of the grip at some height: it leans.</summary>
    static float Back(Row row, float y) => (y + 50) * MathF.Tan(row.Lean * Angles.ToRadians);

    /// <summary>What thumb and finger reach: trigger, magazine catch, slide stop; a safety and a hammer where there are any.</summary>
    static void Controls(Workpiece gun, Row row)
    {
        var rear = row.Rear;
        var under = row.Low;
        var side = row.Width / 2;
        gun.Trigger(row.Frame, 26, row.Big ? 92 : 80, under - 15, row.Big ? 29 : 26, row.Polymer ? 12 : 9,
            row.Polymer ? 5 : 3);
        foreach (var (z, r) in new[] { (24f, 2.2f), (52f, 2.6f) }) gun.Add("parts", Pin(z, under - 8, r, row.Width + 1, 8));
        gun.Add("parts", Rod(0, 0, 4, 4.2f, 12, 0.8f).Turn(0, -90, 0).Move(0.8f - side, under - 21, 20));
        // the slide stop lies along the frame, its pad ribbed
        gun.Add("parts", Plate(Outline((12, under - 6, 1), (52, under - 10, 3), (56, under - 5, 3), (26, under - 1, 1),
            (12, under - 0.5f, 1)), 2, 0.5f).Move(-side - 0.4f, 0, 0));
        for (var i = 0; i < 4; i++) gun.Add("parts", Block(-side - 1.8f, under - 3, 14 + i * 2.6f, 1.6f, 4.6f, 1.3f, 0.3f));
        if (row.Polymer)
        {
            // a blade in the trigger, a bar to take it apart
            gun.Add("rubber", Block(0, under - 28, 54, 2.4f, 13, 3.6f, 0.6f))
                .Add("parts", Block(0, under - 4, 66, row.Width + 1.2f, 3, 5, 0.6f));
            return;
        }
        gun.Add("parts", Plate(Outline((rear + 10, under - 7, 2), (rear + 16, under - 9, 3), (rear + 37, under - 6, 1),
            (rear + 37, under - 2, 1), (rear + 20, under - 1, 2)), 2.6f, 0.8f).Move(-side - 0.8f, 0, 0));
        // cocked: its spur lies back over the tang, with a hole to save weight
        gun.Add("parts", Plate(Outline((rear - 10, under + 9, 2), (rear - 4, under + 3, 2), (rear + 4, under, 0), (rear + 4, under + 12, 0),
            (rear - 3, under + 16, 3), (rear - 10, under + 15, 2)), 7, 1, Hole(rear - 4.4f, under + 9.6f, 2.6f, 12)));
    }

    static void Magazine(Workpiece gun, Row row)
    {
        var under = row.Low;
        gun.Begin("Magazine")
            .Add(row.Old ? "blued" : "parts", Fittings.Grip(under - 20, row.Foot - 2, row.Lean, row.Depth - 12, row.Width - 7, -50, 0));
        gun.Shaft((under + 30) * MathF.Tan(row.Lean * Angles.ToRadians), under - 20, row.Depth - 8, row.Width - 5, -row.Lean);
        var foot = Back(row, row.Foot);
        gun.Add(row.Polymer ? "polymer" : "parts",
            Plate(Outline((foot - row.Depth / 2 - 1, row.Foot - 7, 2), (foot + row.Depth / 2, row.Foot - 7, 2),
            (foot + row.Depth / 2 + 1, row.Foot - 1, 1), (foot - row.Depth / 2, row.Foot - 1, 1)), row.Width - 1, 1.2f));
    }

    // ---- what runs back ----

    static void Slide(Workpiece gun, Row row)
    {
        var rear = row.Rear;
        var front = row.Front;
        var low = row.Low;
        var high = row.High;
        var side = row.Width / 2;
        var round = row.Old ? 9f : row.Big ? 6 : 4;
        // a tight fit at the front of the slide
        gun.Begin("Receiver").Add("parts", Pipe(0, front - 60, front + (row.Big ? 2 : 3), row.Big ? 11 : 7.4f, row.Rim / 2 - 0.6f, 16, 20))
            .Point("Muzzle", 0, 0, front + 3);

        // the chamber shows in the window; the big one leaves its barrel bare
        var window = row.Window;
        gun.Begin("Bolt").Add(row.Slide, Beam(6, new Slice(rear, row.Width - 2, low, high - 1, 1, round),
            new Slice(rear + 1.5f, row.Width, low, high, 1, round), new Slice(window - 18, row.Width, low, high, 1, round)));
        gun.Add("parts", Block(0, (low + high) / 2 + 1, window, row.Width - 5, high - low - 4, 38, 2));
        gun.Add(row.Slide, Beam(2, new Slice(window - 19, row.Width, low, 2, 1, 1), new Slice(window + 19, row.Width, low, 2, 1, 1)));
        // the claw that pulls cases out, the plate that holds the firing pin
        gun.Add("parts", Block(side - 0.6f, 4, window - 30, 1.8f, 3.4f, 22, 0.5f),
            Block(0, (low + high) / 2 + 2, rear, 8, high - low - 10, 1.2f, 0.5f), Rod((low + high) / 2 + 3, rear - 1, rear, 1.8f, 8, 0.2f));
        if (row.Big)
            gun.Add(row.Slide, Beam(5, new Slice(window + 18, row.Width, low, high - 2, 1, 5),
                new Slice(front - 4, row.Width, low + 2, high - 2, 5, 5),
            new Slice(front, row.Width - 3, low + 4, high - 4, 5, 5)), Rail(window + 24, front - 30, high + 2, high - 6)
                .Scale(new Vector3(0.7f, 1, 1)));
        else
        {
            gun.Add(row.Slide, Beam(6, new Slice(window + 18, row.Width, low, high, 1, round),
                new Slice(front - 2, row.Width, low, high, row.Polymer ? 5 : 2, round),
                new Slice(front, row.Width - 2.5f, low + 1, high - 1, 4, round)));
            gun.Add("rubber", Turned(0, 14, (9, front + 0.2f), (0, front + 0.2f)));
            if (row.Old) gun.Add("parts", Rod(low + 2, front - 6, front + 1.4f, 5.4f, 14, 1));
        }
        Ribs(rear + 7, 10);
        if (!row.Old) Ribs(front - (row.Big ? 26 : 30), row.Big ? 4 : 5);

        // to grip it by: dark between what fingers keep bright
        void Ribs(float from, int count)
        {
            var middle = (low + high - round) / 2 + 1;
            var tall = high - low - round - 1;
            gun.Add("rubber", Both(Block(side, middle, from + (count - 1) * 1.6f, 0.3f, tall, count * 3.2f, 0)));
            for (var i = 0; i < count; i++)
                gun.Add(row.Slide, Both(Block(side, middle, from + i * 3.2f, 1.3f, tall, 1.7f, 0.4f).Drop(at => at.X < side)));
        }
    }

    /// <summary>A square notch, a ramp that ends in a square post, white where the eye looks for it.</summary>
    static void Sights(Workpiece gun, Row row)
    {
        var rear = row.Rear;
        var front = row.Front;
        var high = row.High;
        var sight = high + 7;
        gun.Notch("phosphate", rear + 10, high - 1, sight, 15, 3.8f, 3.6f, 7)
            .Add("phosphate", Block(0, high + 0.6f, rear + 13, 17, 2.6f, 14, 0.6f));
        gun.Add("phosphate", Plate(Outline((front - 12.5f, high - 2, 0), (front - 2, high - 2, 0), (front - 2.5f, high + 1, 1),
            (front - 7, sight - 0.6f, 1), (front - 12.5f, sight, 0)), 3.4f, 0.3f));
        gun.Add("white", Upright(Hole(0, sight - 2.4f, 1.1f, 8), front - 12.6f, 0.5f, 0),
            Both(Upright(Hole(4.6f, sight - 2.4f, 1, 8), rear + 6.4f, 0.5f, 0)));
        gun.Point("FrontSight", 0, sight, front - 12.5f).Point("RearSight", 0, sight, rear + 6.5f)
            .Point("EjectionPort", row.Width / 2, high - 4, row.Window);
    }
}
