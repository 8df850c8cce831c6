namespace Lorvex;

/// <summary>Every soldier in a frame, with his name, how far he is and how he is.</summary>
public sealed partial class LXGameMaster
{
    // From the middle of the head up, and from that of the pelvis down to the feet, in metres.
    const float AboveHead = 0.22f;
    const float BelowPelvis = 1;

    // Nearer than the first nobody is framed, beyond the second he has no name, in metres.
    const float Nearest = 0.3f;
    const float NamedWithin = 400;

    // Pixels: the least that a frame measures, and how far beside it a click counts.
    const float LeastWide = 5;
    const float LeastHigh = 6;
    const float Blunt = 10;

    /// <summary>A frame's width for its height.</summary>
    const float Slim = 0.45f;

    static readonly Color picked = new(1, 0.85f, 0.2f), pickedName = new(1, 0.9f, 0.4f);

    static readonly Style nameStyle = new() { Font = LXUiSkin.FontBold, Align = Align.LowerCenter, Shadow = Color.Black.WithAlpha(0.7f) };

    public static new string Name(LXBrain? soldier) => soldier && soldier!.Name.Trim() is { Length: > 0 } name ? name : "Soldier";

    /// <summary>Where he is on the screen, in pixels from the top left, and how far away. None behind the camera.</summary>
    static (Rect Room, float Far)? FrameOf(Camera view, LXBrain soldier, bool bent)
    {
        if (!soldier || !soldier.Alive || !soldier.Body || !soldier.Body.Skeleton) return null;
        var body = soldier.Body.Skeleton;
        var top = view.WorldToScreen(body.Head.Node.Position + Vector3.UnitY * AboveHead);
        var feet = view.WorldToScreen(body.Pelvis.Node.Position - Vector3.UnitY * BelowPelvis);
        if (top.Z <= Nearest || feet.Z <= Nearest) return null;
        if (bent)
        {
            top = LXBodycam.OnScreen(top);
            feet = LXBodycam.OnScreen(feet);
        }
        var high = MathF.Max(top.Y - feet.Y, LeastHigh);
        var wide = MathF.Max(high * Slim, LeastWide);
        return (new Rect(top.X - wide / 2, Window.Height - top.Y, wide, high), top.Z);
    }

    /// <summary>Who is framed at this point of the screen, in pixels from the top left.</summary>
    internal static LXBrain? At(Vector2 point) => Camera.Main is { } view && view
        ? LXBrain.All.Find(soldier => FrameOf(view, soldier, bent: false) is { } frame && frame.Room.Inset(-Blunt).Contains(point)) : null;

    /// <summary>Without a master they lie over what the player sees through his soldier's eyes.</summary>
    internal static void DrawFrames(Camera view, LXMastering? master)
    {
        if (Gui.Pass == GuiPass.PointerDown && master != null && At(Gui.ScreenPointer) is { } hit)
        {
            master.Pick(hit);
            Gui.Use();
        }
        if (Gui.Pass != GuiPass.Repaint) return;
        var line = Window.Height * 0.04f;
        var style = nameStyle;
        style.Size = MathF.Round(Window.Height * 0.022f);
        var own = LXNet.MySoldier;
        foreach (var soldier in LXBrain.All)
        {
            if ((master == null && soldier == own) || FrameOf(view, soldier, bent: master == null) is not { } frame) continue;
            var room = frame.Room;
            var side = LXFactions.TeamColors[Math.Clamp(soldier.Team, 0, 1)];
            var chosen = master != null && soldier == master.Picked;
            Gui.Frame(room, chosen ? picked : side.WithAlpha(0.95f), chosen ? 3 : 2);
            if (frame.Far >= NamedWithin && !chosen) continue;
            var state = LXHealth.IsDown(soldier) ? "  ✚ DOWN" : LXHealth.BleedMaskOf(soldier) != 0 ? "  ✚" : "";
            Gui.Label(new Rect(room.Center.X - 160, room.Y - line, 320, line), $"{Name(soldier)}  {frame.Far:0} m{state}", style,
                chosen ? pickedName : Color.Mix(side, Color.White, 0.35f));
        }
    }
}
