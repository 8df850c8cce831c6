namespace Lorvex.Platform;

/// <summary>Draws the canvases behind all screens, and presses their buttons.</summary>
public static partial class Gui
{
    /// <summary>Canvases begin this far behind every depth that screens use.</summary>
    const float CanvasDepth = 1_000_000;

    static readonly List<ScreenCanvas> canvases = [];

    // The button that the part being drawn belongs to, and whether the part keeps clicks from what is behind.
    static CanvasButton? button;
    static bool catches;

    static void DrawCanvases()
    {
        canvases.Clear();
        foreach (var canvas in World.All<ScreenCanvas>())
            if (!canvas.Node.Scene.Held)
                canvases.Add(canvas);
        if (canvases.Count == 0) return;
        foreach (var canvas in canvases)
        {
            Begin(GuiPass.Repaint);
            Depth = CanvasDepth - canvas.Order;
            Scale(ScreenCanvas.Scale);
            button = null;
            catches = true;
            var screen = new Rect(0, 0, Window.Width / ScreenCanvas.Scale, Window.Height / ScreenCanvas.Scale);
            foreach (var part in canvas.Node.Children) DrawPart(part, screen);
        }
    }

    static void DrawPart(Node node, Rect parent)
    {
        if (!node.Active) return;
        var tint = Color;
        var above = button;
        var caught = catches;
        var room = parent;
        foreach (var component in node.Components)
        {
            if (!component.On) continue;
            if (component is CanvasPart part) room = part.Inside(parent);
            else if (component is CanvasButton pressed) button = pressed;
            else if (component is CanvasFade fade)
            {
                Color = Color.WithAlpha(Color.A * fade.Alpha);
                catches &= fade.Catches;
            }
        }
        foreach (var component in node.Components)
        {
            if (!component.On) continue;
            if (component is CanvasImage image)
            {
                var full = Color;
                if (button != null && (button.Back ?? (button.Node == node ? image : null)) == image) Color *= TintOf(button);
                image.Draw(room);
                Color = full;
                if (!image.Catches || !catches) continue;
                owner = button;
                if (button is { Usable: true })
                {
                    Note(button.Id, Kind.Button, room);
                    // what a screen before it named comes first
                    if (button.First && first == 0) first = button.Id;
                }
                else Note(image.Id, Kind.Block, room);
            }
            else if (component is CanvasText text) Print(text.Style.Padding.Inside(room), text.Text, text.Style, text.Style.Text);
        }
        foreach (var child in node.Children) DrawPart(child, room);
        Color = tint;
        button = above;
        catches = caught;
    }

    static Color TintOf(CanvasButton button)
    {
        if (!button.Usable) return button.Off;
        if (held == button.Id && underPointer.Id == button.Id) return button.Down;
        return focused == button.Id || (held == 0 && underPointer.Id == button.Id) ? button.Highlighted : Color.White;
    }

    /// <summary>What no screen took may press a button of a canvas.</summary>
    static void PressCanvas(GuiPass pass)
    {
        var target = pass == GuiPass.Key ? spots.Find(static spot => spot.Id == focused) : underPointer;
        if (target.Screen is not CanvasButton pressed || !pressed.On) return;
        if (pass == GuiPass.PointerDown && Key == Key.Mouse0)
        {
            held = pressed.Id;
            heldBy = pressed;
        }
        else if ((pass == GuiPass.PointerUp && Key == Key.Mouse0 && held == pressed.Id)
            || (pass == GuiPass.Key && Confirms))
            Guard.Call(pressed, static one => ((CanvasButton)one).Pressed?.Invoke());
    }
}
