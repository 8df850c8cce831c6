namespace Lorvex.Platform;

public enum CameraClear { Sky, Color, Depth, Nothing }

/// <summary>An eye on its node, looking along z. Complete in itself: culling and detail are worked out for each.</summary>
public sealed partial class Camera : Component
{
    /// <summary>Lower ones draw first.</summary>
    public float Depth;

    /// <summary>A bit for each layer that it sees.</summary>
    public uint Layers = uint.MaxValue;

    public CameraClear Clear = CameraClear.Sky;
    public Color Background = Color.Black;

    /// <summary>Vertical, in degrees.</summary>
    public float FieldOfView = 60;

    /// <summary>Of what is held in the hands: a wide view would stretch it. 0: the same.</summary>
    public float HeldFieldOfView;

    /// <summary>That is drawn so far to the right and up of where it is, in metres: for who films past another's eyes.</summary>
    public Vector2 HeldAside;

    public bool Orthographic;

    /// <summary>Half the height of what an orthographic camera sees, in metres.</summary>
    public float OrthographicSize = 5;

    public float Near = 0.05f;
    public float Far = 2600;

    /// <summary>None: the screen.</summary>
    public Picture? Target;

    /// <summary>It draws the same into its target again and again: what has never been seen may come with the next time.</summary>
    public bool Patient;

    /// <summary>Something that comes later was missing the last time.</summary>
    public bool Lacked { get; internal set; }

    /// <summary>The part of the target that it fills: left, bottom, width, height, each 0..1.</summary>
    public Vector4 Viewport = new(0, 0, 1, 1);

    /// <summary>Width by height; 0: that of the viewport.</summary>
    public float Aspect;

    /// <summary>Its own light and air; none: the scene's.</summary>
    public Surroundings? Surroundings;

    /// <summary>Says what everything looks like, in place of the materials' own shaders: heat, night vision.</summary>
    public Shader? Replacement;

    /// <summary>Metres; less than 0: what <see cref="Quality"/> says.</summary>
    public float ShadowDistance = -1;

    /// <summary>Multiplies <see cref="Quality.Detail"/>.</summary>
    public float Detail = 1;

    /// <summary>False where smooth edges aren't worth their price.</summary>
    public bool Multisampled = true;

    /// <summary>A player may see less far than the scene reaches; maps and studios are always whole.</summary>
    internal float FarNow => Orthographic || Surroundings != null || Quality.ViewDistance <= 0 ? Far : MathF.Min(Far, Quality.ViewDistance);

    internal int Samples => Multisampled && !Pictures.Rough && Visible.Anything ? Quality.Samples : 1;

    /// <summary>Just before it draws, and when it has drawn.</summary>
    public event Action? Drawing, Drawn;

    internal readonly View View = new();

    // ---- the main one ----

    static Camera? main;

    /// <summary>The player's eyes: the one that was named so, else the last that draws to the screen.</summary>
    public static Camera? Main
    {
        get
        {
            if (main) return main;
            Camera? last = null;
            foreach (var camera in World.All<Camera>())
                if (!camera.Target && camera.Depth >= (last?.Depth ?? float.MinValue))
                    last = camera;
            return last;
        }
        set => main = value;
    }

    /// <summary>The scene that it looked at is gone.</summary>
    internal static void ForgetMain()
    {
        if (!main) main = null;
    }

    // ---- drawing on demand ----

    /// <summary>Draws into the picture now, wherever the frame stands, also while it is switched off.</summary>
    public void Draw(Picture into)
    {
        if (Engine.Headless) return;
        if (into) Renderer.DrawNow(this, into);
        else Log.WarnOnce($"{this} is to draw into a picture that is gone");
    }

    /// <summary>Takes part in this frame only, although it is switched off.</summary>
    public void DrawThisFrame() => AskedFrame = Time.FrameCount;

    internal int AskedFrame { get; private set; } = -1;
    internal void TellDrawing() => Tell(Drawing);
    internal void TellDrawn() => Tell(Drawn);

    void Tell(Action? listeners)
    {
        if (listeners != null) Guard.Call(listeners, Node.Name);
    }

    /// <summary>Its picture was thrown away: it must not fill the screen instead.</summary>
    internal bool LostTarget()
    {
        if (Target is not { Dead: true }) return false;
        Log.WarnOnce($"{this} draws into a picture that is gone: it waits for another");
        return true;
    }

    /// <summary>Every setting of another one, and where it stands. Its effects stay behind.</summary>
    public void CopyFrom(Camera other)
    {
        Depth = other.Depth;
        Layers = other.Layers;
        Clear = other.Clear;
        Background = other.Background;
        FieldOfView = other.FieldOfView;
        Orthographic = other.Orthographic;
        OrthographicSize = other.OrthographicSize;
        (Near, Far) = (other.Near, other.Far);
        HeldFieldOfView = other.HeldFieldOfView;
        HeldAside = other.HeldAside;
        Target = other.Target;
        Viewport = other.Viewport;
        Aspect = other.Aspect;
        Surroundings = other.Surroundings;
        Replacement = other.Replacement;
        ShadowDistance = other.ShadowDistance;
        Detail = other.Detail;
        Multisampled = other.Multisampled;
        Node.SetPose(other.Node.Position, other.Node.Rotation);
    }

    // ---- between world and screen ----

    /// <summary>Left, bottom, width and height in pixels of the target.</summary>
    public Vector4 PixelViewport => Viewport * (Target ? new Vector4(Target.Width, Target.Height, Target.Width, Target.Height)
        : new Vector4(Window.Width, Window.Height, Window.Width, Window.Height));

    internal float AspectNow => Aspect > 0 ? Aspect : PixelViewport.Z / MathF.Max(PixelViewport.W, 1);

    /// <summary>Height of a thing of 1 metre, 1 metre away, as a share of the picture.</summary>
    internal float Zoom => Orthographic ? 0.5f / OrthographicSize : 0.5f / MathF.Tan(FieldOfView * Angles.ToRadians / 2);

    /// <summary>Pixels from the bottom left, and the distance in front of the eye in metres; zero or less: behind it.</summary>
    public Vector3 WorldToScreen(Vector3 point)
    {
        var seen = Vector3.Transform(point - Node.Position, Quaternion.Conjugate(Node.Rotation));
        var scale = Zoom * 2;
        // behind the eye things would swap sides
        var depth = Orthographic ? 1 : MathF.Max(MathF.Abs(seen.Z), 1e-5f);
        var area = PixelViewport;
        return new Vector3(area.X + (seen.X * scale / AspectNow / depth * 0.5f + 0.5f) * area.Z, area.Y
            + (seen.Y * scale / depth * 0.5f + 0.5f) * area.W, seen.Z);
    }

    /// <summary>From the eye through a pixel, counted from the bottom left.</summary>
    public (Vector3 Origin, Vector3 Direction) ScreenToRay(Vector2 pixel)
    {
        var area = PixelViewport;
        var x = ((pixel.X - area.X) / area.Z * 2 - 1) * AspectNow / (Zoom * 2);
        var y = ((pixel.Y - area.Y) / area.W * 2 - 1) / (Zoom * 2);
        return Orthographic
            ? (Node.Position + Vector3.Transform(new Vector3(x, y, 0), Node.Rotation), Node.Forward)
            : (Node.Position, Vector3.Normalize(Vector3.Transform(new Vector3(x, y, 1), Node.Rotation)));
    }
}
