namespace Lorvex;

/// <summary>
/// The tablet in a pilot's hands: the drone's picture fills its screen, and around it he sees the ground before his knees.
/// </summary>
public sealed class LXTablet
{
    // Of the window: how wide it may be by width and by height, and how far from the top it begins.
    const float Widest = 0.78f;
    const float Tallest = 1.25f;
    const float Top = 0.16f;

    // Degrees that he looks down, and that he sees.
    const float Down = 55;
    const float FieldOfView = 62;

    // Metres from the middle of his head to his eyes, and as far as he looks.
    const float BeforeHead = 0.2f;
    const float Far = 600;

    /// <summary>Its rim, in parts of the window's height.</summary>
    const float Rim = 0.035f;

    static readonly Color black = new(0.03f, 0.03f, 0.03f), edge = new(0.12f, 0.13f, 0.1f), grey = new(0.7f, 0.7f, 0.68f),
        wounded = new(1, 0.45f, 0.4f);

    static readonly Style caption = new() { Font = LXUiSkin.Font, Size = 2.1f, Align = Align.MiddleCenter };

    readonly Camera around = new Node("LX tablet background camera").Add<Camera>();

    /// <summary>Where the picture lies, in pixels from the top left.</summary>
    public static Rect Screen
    {
        get
        {
            var width = MathF.Round(MathF.Min(Widest * Window.Width, Tallest * Window.Height));
            return new(MathF.Round((Window.Width - width) / 2), MathF.Round(Top * Window.Height), width, MathF.Round(width * 9 / 16));
        }
    }

    /// <summary>Puts the drone's picture into the frame, and the pilot's own eyes behind it.</summary>
    public void Hold(Camera picture, LXBrain pilot)
    {
        var screen = Screen;
        picture.Viewport = new(screen.X / Window.Width, 1 - screen.Bottom / Window.Height, screen.Width / Window.Width,
            screen.Height / Window.Height);
        around.Depth = picture.Depth - 1;
        around.Layers = picture.Layers;
        around.FieldOfView = FieldOfView;
        around.Far = Far;
        // most of it is behind the tablet
        around.Detail = 0.5f;
        var head = pilot.Body.Skeleton.Head;
        var chest = pilot.Body.Skeleton.Chest;
        if (!head || !chest) return;
        var ahead = chest.Node.Forward.Flat;
        ahead = ahead.LengthSquared() < 1e-4f ? Vector3.UnitZ : ahead.Normalised;
        around.Node.SetPose(head.Node.Position + BeforeHead * ahead, Rotations.Euler(Down, ahead.Heading, 0));
    }

    public void PutAway(Camera? picture)
    {
        if (picture) picture!.Viewport = new(0, 0, 1, 1);
        around.Node.Destroy();
    }

    public static void DrawFrame()
    {
        if (Gui.Pass != GuiPass.Repaint) return;
        using var _ = Gui.Keep();
        var tall = 100f / Window.Height;
        var room = Screen;
        Gui.ScaleTo(100);
        room = new(room.X * tall, room.Y * tall, room.Width * tall, room.Height * tall);
        const float Thick = Rim * 100;
        const float High = 1.6f * Thick;
        const float Edge = 0.5f;
        Gui.Fill(new Rect(room.X - Thick, room.Y - High, room.Width + 2 * Thick, High), black);
        Gui.Fill(new Rect(room.X - Thick, room.Bottom, room.Width + 2 * Thick, High), black);
        Gui.Fill(new Rect(room.X - Thick, room.Y, Thick, room.Height), black);
        Gui.Fill(new Rect(room.Right, room.Y, Thick, room.Height), black);
        Gui.Frame(new Rect(room.X - Thick - Edge, room.Y - High - Edge, room.Width + 2 * (Thick + Edge), room.Height + 2 * (High + Edge)),
            edge, Edge);
        // his eyes are with the drone: he wouldn't notice it
        var link = LXPcHud.Keyed("DRONE LINK  ·  CONNECT = put the tablet away", LXActions.PutAway);
        var bleeds = LXHealth.Mine.Wounded;
        Gui.Label(new Rect(room.X, room.Bottom + 0.4f, room.Width, High - 0.8f),
            bleeds ? $"{link}  ·  {LXLang.T("you are bleeding: treat yourself")}" : link, caption, bleeds ? wounded : grey);
    }
}
