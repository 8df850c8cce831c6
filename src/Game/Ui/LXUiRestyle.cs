namespace Lorvex;

/// <summary>
/// Gives canvases in the game's older look, which somebody may still add, today's colours, shapes and fonts. No screen needs to know of it.
/// </summary>
public sealed class LXUiRestyle : Component
{
    /// <summary>Between two looks at all that is there, in seconds.</summary>
    const double Pause = 1.2;

    /// <summary>More of them aren't remembered: who was seen long ago is looked at again, and has nothing old any more.</summary>
    const int MostSeen = 60_000;

    /// <summary>So far may red, green and blue be from an old colour.</summary>
    const float Alike = 0.012f;

    static readonly (Color Old, Color Now)[]
        ofImages =
        [
            (new(0.045f, 0.052f, 0.060f), LXUiSkin.Panel), (new(0.110f, 0.125f, 0.140f), LXUiSkin.PanelLight),
            (new(0.170f, 0.190f, 0.210f), LXUiSkin.PanelHover), (new(0.950f, 0.700f, 0.250f), LXUiSkin.Accent),
        ],
        ofTexts =
        [
            (new(0.950f, 0.700f, 0.250f), LXUiSkin.Accent), (new(0.930f, 0.940f, 0.910f), LXUiSkin.Text),
            (new(0.600f, 0.640f, 0.650f), LXUiSkin.Muted),
        ];

    readonly HashSet<int> seen = [];
    double next;

    protected override void Wake() => Scenes.Loaded += LookAtOnce;

    protected override void Destroyed() => Scenes.Loaded -= LookAtOnce;

    void LookAtOnce(string scene) => next = 0;

    protected override void Frame()
    {
        if (Time.Unscaled < next) return;
        next = Time.Unscaled + Pause;
        try
        {
            Pass();
        }
        catch (Exception error)
        {
            Log.Warn($"[LX] interface : {error.Message}");
        }
    }

    internal void Pass()
    {
        foreach (var image in World.All<CanvasImage>())
        {
            if (!seen.Add(image.Id)) continue;
            if (ShapeFor(image) is { } shape) Swap(image, shape);
            image.Color = Renewed(image.Color, ofImages);
        }
        foreach (var text in World.All<CanvasText>())
        {
            var style = text.Style;
            if (!seen.Add(text.Id) || style.Font == LXUiSkin.Font || style.Font == LXUiSkin.FontBold) continue;
            // the bold face is bold by itself
            text.Style = style with
            {
                Font = style.Bold ? LXUiSkin.FontBold : LXUiSkin.Font, Bold = false, Text = Renewed(style.Text, ofTexts),
            };
        }
        if (seen.Count > MostSeen) seen.Clear();
    }

    static Sprite? ShapeFor(CanvasImage image) => image.Sprite?.Name switch
    {
        "Rounded" => LXUiSkin.Chamfer(64, 12),
        "Soft" => LXUiSkin.Chamfer(64, 18),
        "Pill" => Square(image) ? LXUiSkin.Circle : LXUiSkin.Chamfer(64, 6),
        _ => null,
    };

    static bool Square(CanvasImage image)
    {
        const float Nearly = 2;
        if (image.Node.Get<CanvasPart>() is not { } part) return false;
        // one that stretches with its parent has its size when it has been drawn
        var size = part.AnchorMin == part.AnchorMax ? part.Size : part.Shown;
        return size.X > 0 && MathF.Abs(size.X - size.Y) < Nearly;
    }

    static void Swap(CanvasImage image, Sprite shape)
    {
        image.Sprite = shape;
        // a bar that fills goes on filling
        if (image.Kind != ImageKind.Filled) image.Kind = shape.Border == default ? ImageKind.Simple : ImageKind.Sliced;
    }

    static Color Renewed(Color color, (Color Old, Color Now)[] palette)
    {
        foreach (var (old, now) in palette)
            if (Near(color, old)) return now.WithAlpha(color.A);
        return color;
    }

    static bool Near(Color one, Color other) =>
        MathF.Abs(one.R - other.R) < Alike && MathF.Abs(one.G - other.G) < Alike && MathF.Abs(one.B - other.B) < Alike;
}
