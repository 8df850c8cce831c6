namespace Lorvex.Platform;

public enum GuiPass
{
    /// <summary>Measures the automatic layout; comes before each of the others. Rectangles are not known yet.</summary>
    Layout,

    /// <summary>Exactly once a frame, also while nobody looks: the pass in which screens draw, and may act.</summary>
    Repaint,

    PointerDown, PointerDrag, PointerUp, Wheel, Key, Text,

    /// <summary>Somebody took this event: nobody else sees it.</summary>
    Used,
}

/// <summary>For screens that place everything by rectangle: their callback is spared the layout pass.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class NoLayoutPassAttribute : Attribute;

/// <summary>
/// The immediate-mode screens: <see cref="Component.DrawGui"/> is called for every event, the frontmost screen first, and
/// says each time anew what is there. Sizes are pixels unless <see cref="Matrix"/> says otherwise. Whatever a callback
/// sets here (depth, matrix, tint ...) ends with it.
/// </summary>
public static partial class Gui
{
    public static GuiPass Pass { get; private set; }

    /// <summary>Of this event.</summary>
    public static Key Key { get; private set; }

    /// <summary>What is printed on it: shortcuts of text fields go by that.</summary>
    static Key letter;

    /// <summary>It is held for so long that the system tells it again and again: that is for texts and lists.</summary>
    static bool repeated;

    /// <summary>It presses the control that has the keys.</summary>
    static bool Confirms => !repeated && Key is Key.Return or Key.KeypadEnter or Key.Space;

    /// <summary>What was typed, in the text pass.</summary>
    public static string Typed { get; private set; } = "";

    /// <summary>Steps of the wheel, y up.</summary>
    public static Vector2 Wheel { get; private set; }

    /// <summary>In pixels of the screen, from the top left.</summary>
    public static Vector2 ScreenPointer { get; private set; }

    /// <summary>In the coordinates that hold right now.</summary>
    public static Vector2 Pointer => FromScreen(ScreenPointer);

    /// <summary>Takes this event away from everyone behind.</summary>
    public static void Use()
    {
        if (Pass > GuiPass.Repaint) Pass = GuiPass.Used;
    }

    // ---- one frame ----

    /// <summary>A screen as it stood in the last picture.</summary>
    readonly record struct Shown(Component Screen, float Depth, int Order) : IComparable<Shown>
    {
        public int CompareTo(Shown other) => Depth != other.Depth ? Depth.CompareTo(other.Depth) : other.Order.CompareTo(Order);
    }

    static readonly List<Shown> screens = [];
    static readonly Dictionary<Type, bool> laysOut = [];
    static readonly Action<Component> repaint = static called => Call(called, GuiPass.Repaint);
    static readonly Action<Component> deliver = static called => Call(called, passing);

    static Component? owner;
    static Rect screen;
    static GuiPass passing;

    /// <summary>Once a frame, after the cameras.</summary>
    internal static void DrawFrame()
    {
        var drawing = Pictures.DrawThisFrame && !Engine.Headless;
        RunScreens(drawing);
        if (drawing) Painter.Show(0, Window.Width, Window.Height);
    }

    /// <summary>All passes of one frame. Drawing: somebody will see it.</summary>
    internal static void RunScreens(bool drawing)
    {
        Letters.Tidy();
        ScreenPointer = FromTop(Input.Mouse);
        FollowHand();
        for (var i = 0; i < Input.Events.Count; i++) Deliver(Input.Events[i], last: i + 1 == Input.Events.Count
            || Input.Events[i + 1].Kind != InputKind.PointerMove);

        TakeFromGamepad();

        ScreenPointer = FromTop(Input.Mouse);
        underPointer = Find(ScreenPointer);
        Painter.Begin(drawing);
        screens.Clear();
        spots.Clear();
        first = 0;
        World.Guis.CallAll(repaint);
        screens.Sort();
        DrawCanvases();
        // whoever measures texts elsewhere does it in pixels
        Matrix = Matrix3x2.Identity;
        owner = null;
        DropLostFocus();
    }

    static Vector2 FromTop(Vector2 at) => new(at.X, Window.Height - at.Y);

    static void Deliver(in InputEvent happened, bool last)
    {
        NoteModifiers(happened);
        passing = happened.Kind switch
        {
            InputKind.PointerDown => GuiPass.PointerDown,
            // only the last of many small movements
            InputKind.PointerMove when last && pressing != 0 => GuiPass.PointerDrag,
            InputKind.PointerUp => GuiPass.PointerUp,
            InputKind.Wheel => GuiPass.Wheel,
            InputKind.KeyDown => GuiPass.Key,
            InputKind.Text => GuiPass.Text,
            _ => GuiPass.Used,
        };
        if (passing == GuiPass.Used) return;
        var pointing = passing <= GuiPass.Wheel;
        // a held mouse looks around: its clicks are the game's
        if (pointing && Cursor.Locked)
        {
            held = pressing = 0;
            return;
        }

        letter = happened.Printed != Key.None ? happened.Printed : happened.Key;
        Key = happened.Key;
        repeated = happened.Repeated;
        Typed = happened.Text;
        Wheel = happened.Kind == InputKind.Wheel ? happened.Move : default;
        if (pointing)
        {
            ScreenPointer = happened.At;
            underPointer = Find(ScreenPointer);
        }
        if (passing == GuiPass.PointerDown)
        {
            pressing++;
            if (underPointer.Id != focused) Focus(0);
        }
        if (passing == GuiPass.PointerUp) pressing = Math.Max(pressing - 1, 0);

        Pass = passing;
        for (var i = 0; i < screens.Count; i++)
        {
            var shown = screens[i].Screen;
            if (!shown || !shown.On) continue;
            // what is held keeps the pointer, wherever it goes
            if (pointing && held != 0 && heldBy != shown && passing != GuiPass.Wheel) continue;
            Guard.Call(shown, deliver);
            if (Pass == GuiPass.Used) break;
            // nothing reaches through what lies under the pointer
            if (pointing && held == 0 && underPointer.Screen == shown) break;
        }
        if (Pass != GuiPass.Used) PressCanvas(passing);
        if (passing == GuiPass.PointerUp)
        {
            held = 0;
            heldBy = null;
        }
        if (passing == GuiPass.Key && Pass != GuiPass.Used) Walk(Key);
    }

    static void Call(Component called, GuiPass pass)
    {
        owner = called;
        var type = called.GetType();
        if (!laysOut.TryGetValue(type, out var lays)) laysOut[type] = lays = !type.IsDefined(typeof(NoLayoutPassAttribute), true);
        if (lays)
        {
            Begin(GuiPass.Layout);
            called.CallGui();
            SolveLayout();
        }
        Begin(pass);
        called.CallGui();
        if (pass == GuiPass.Repaint) screens.Add(new Shown(called, nearest < float.MaxValue ? nearest : 0, screens.Count));
    }

    /// <summary>A fresh state for each callback, whatever the one before left or threw.</summary>
    static void Begin(GuiPass pass)
    {
        Pass = pass;
        Matrix = Matrix3x2.Identity;
        Color = Color.White;
        Enabled = true;
        Scrolled = false;
        screen = new Rect(0, 0, Window.Width, Window.Height);
        clip = PixelArea.Of(screen);
        Depth = 0;
        nearest = float.MaxValue;
        Array.Clear(counts);
        Submitted = false;
        BeginLayout();
    }

    /// <summary>
    /// Draws into a picture instead of the screen: displays, maps, signs. For <c>Frame</c> and <c>Late</c>, not for inside a
    /// screen. Without a colour to begin with it draws over what is there.
    /// </summary>
    public static void Into(Picture picture, Action draw, Color? background = null)
    {
        if (Engine.Headless) return;
        if (owner != null) throw new InvalidOperationException("a screen can't draw into a picture: do it in Frame");
        using var _ = Painter.Interrupt();
        var noted = spots.Count;
        Begin(GuiPass.Repaint);
        screen = new Rect(0, 0, picture.Width, picture.Height);
        clip = PixelArea.Of(screen);
        if (background is { } color) Fill(screen, color);
        draw();
        Painter.Show(picture.Frame, picture.Width, picture.Height);
        spots.RemoveRange(noted, spots.Count - noted);
        Matrix = Matrix3x2.Identity;
    }
}
