namespace Lorvex.Platform;

/// <summary>Where things are drawn: matrix, clip, tint, depth.</summary>
public static partial class Gui
{
    static Matrix3x2 matrix = Matrix3x2.Identity;
    static PixelArea clip;
    static float depth, nearest;

    /// <summary>Pixels of the screen for each unit.</summary>
    static float scale = 1;

    static bool slanted, stretched;

    /// <summary>From the units of this callback to pixels of the screen.</summary>
    public static Matrix3x2 Matrix
    {
        get => matrix;
        set
        {
            matrix = value;
            scale = MathF.Sqrt(MathF.Abs(value.GetDeterminant()));
            slanted = value.M12 != 0 || value.M21 != 0;
            stretched = slanted || value.M11 != value.M22;
        }
    }

    /// <summary>Multiplies every colour.</summary>
    public static Color Color { get; set; } = Color.White;

    /// <summary>Controls that are not are pale and can't be pressed.</summary>
    public static bool Enabled { get; set; } = true;

    /// <summary>Lower lies in front. One callback may draw at several depths.</summary>
    public static float Depth
    {
        get => depth;
        set
        {
            depth = value;
            nearest = MathF.Min(nearest, value);
            if (Pass == GuiPass.Repaint) Painter.SetDepth(value);
        }
    }

    /// <summary>Inside a scrolled view: parts of what is drawn may be out of sight.</summary>
    public static bool Scrolled { get; private set; }

    /// <summary>The screen's size in the units that hold now.</summary>
    public static Vector2 Size => screen.Size / scale;

    /// <summary>All sizes that follow are for a screen this many units high: <c>Gui.ScaleTo(1080)</c>. Gives the screen's width.</summary>
    public static float ScaleTo(float height)
    {
        Scale(screen.Height / height);
        return screen.Width * height / screen.Height;
    }

    public static void Scale(float by) => Matrix = Matrix3x2.CreateScale(by) * matrix;
    public static void Move(float x, float y) => Matrix = Matrix3x2.CreateTranslation(x, y) * matrix;

    /// <summary>Clockwise, about a point.</summary>
    public static void Turn(float degrees, Vector2 about) => Matrix = Matrix3x2.CreateRotation(degrees * MathF.PI / 180, about) * matrix;

    /// <summary>Puts matrix, tint, depth and the rest back when it is disposed: <c>using (Gui.Keep()) { Gui.Turn(...); ... }</c></summary>
    public static Kept Keep() => new(matrix, clip, Color, Enabled, depth, Scrolled);

    public readonly struct Kept : IDisposable
    {
        readonly Matrix3x2 matrix;
        readonly PixelArea clip;
        readonly Color color;
        readonly bool enabled;
        readonly float depth;
        readonly bool scrolled;

        internal Kept(Matrix3x2 matrix, PixelArea clip, Color color, bool enabled, float depth, bool scrolled)
        {
            this.matrix = matrix;
            this.clip = clip;
            this.color = color;
            this.enabled = enabled;
            this.depth = depth;
            this.scrolled = scrolled;
        }

        public void Dispose()
        {
            if (Gui.matrix != matrix) Matrix = matrix;
            Gui.clip = clip;
            Color = color;
            Enabled = enabled;
            Scrolled = scrolled;
            if (Gui.depth != depth) Depth = depth;
        }
    }

    /// <summary>Coordinates that begin at the rectangle's corner; nothing is shown outside it.</summary>
    public static Kept Group(Rect room)
    {
        var kept = Keep();
        clip = clip.Common(PixelArea.Of(ToScreen(room)));
        Move(room.X, room.Y);
        return kept;
    }

    // ---- between here and the screen ----

    public static Vector2 ToScreen(Vector2 point) => Vector2.Transform(point, matrix);
    public static Vector2 FromScreen(Vector2 point) => Matrix3x2.Invert(matrix, out var back) ? Vector2.Transform(point, back) : default;

    /// <summary>Where it lies in pixels of the screen; of a turned one the rectangle around it.</summary>
    public static Rect ToScreen(Rect room)
    {
        var (a, b) = (ToScreen(room.Corner), ToScreen(room.Corner + room.Size));
        if (slanted)
        {
            var (c, d) = (ToScreen(new Vector2(room.Right, room.Y)), ToScreen(new Vector2(room.X, room.Bottom)));
            return Rect.Between(Vector2.Min(Vector2.Min(a, b), Vector2.Min(c, d)), Vector2.Max(Vector2.Max(a, b), Vector2.Max(c, d)));
        }
        return Rect.Between(Vector2.Min(a, b), Vector2.Max(a, b));
    }

    /// <summary>The part of it that groups and scrolled views leave to be seen, in pixels of the screen.</summary>
    public static Rect Visible(Rect room) => ToScreen(room).Common(clip.Area);
}
