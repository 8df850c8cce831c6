namespace Lorvex;

/// <summary>Builds the screens that stay: a canvas, and on it boxes, texts and buttons cut like the rest of the game.</summary>
public static class LXUi
{
    /// <summary>For what ends or breaks something.</summary>
    public static readonly Color Bad = new(0.86f, 0.25f, 0.22f);

    /// <summary>Full at the left, nothing at the right.</summary>
    public static Sprite GradientLeft => left
        ? left : left = LXUiSkin.Draw("LX gradient", 64, 2, default, static (x, _) => 1 - Smooth.Step(x / 64));

    static Sprite? left;

    public static ScreenCanvas Canvas(Node parent, string name, int order) =>
        new Node(name, parent).Add(new ScreenCanvas { Order = order });

    public static CanvasPart Part(Node parent, string name) => new Node(name, parent).Add<CanvasPart>();

    /// <summary>A panel with cut corners; with a sprite, that one as it is. It lets clicks through.</summary>
    public static CanvasPart Box(Node parent, string name, Color color, Sprite? sprite = null)
    {
        var part = Part(parent, name);
        part.Node.Add(new CanvasImage
        {
            Color = color,
            Sprite = sprite ?? LXUiSkin.Chamfer(),
            Kind = sprite == null ? ImageKind.Sliced : ImageKind.Simple,
            Catches = false,
        });
        return part;
    }

    public static CanvasPart Fill(Node parent, string name, Color color)
    {
        var part = Part(parent, name);
        part.Node.Add(new CanvasImage { Color = color, Catches = false });
        return part;
    }

    public static CanvasPart Label(Node parent, string text, float size, Color color, Align align = Align.MiddleLeft, bool bold = false)
    {
        var part = Part(parent, "Text");
        part.Node.Add(new CanvasText
        {
            Text = LXLang.T(text),
            Style = new Style { Size = size, Text = color, Align = align, Font = bold ? LXUiSkin.FontBold : LXUiSkin.Font },
        });
        return part;
    }

    /// <summary>Big ones are the rows of the menu: their text stands low, so that a caption has room above it.</summary>
    public static CanvasPart MakeButton(Node parent, string text, string icon, Color accent, Action act, float size, bool big = false)
    {
        var part = Box(parent, text + " button", LXUiSkin.Panel);
        var back = part.Node.Get<CanvasImage>()!;
        back.Catches = true;
        part.Node.Add(new CanvasButton
        {
            Back = back,
            Highlighted = new Color(1.15f, 1.15f, 1.15f),
            Down = new Color(0.8f, 0.8f, 0.8f),
            Pressed = () =>
            {
                LXUiSound.Click();
                act();
            },
        });

        var stripe = Fill(part.Node, "Accent", accent);
        stripe.AnchorMin = Vector2.Zero;
        stripe.AnchorMax = Vector2.UnitY;
        stripe.Pivot = new(0, 0.5f);
        stripe.Position = default;
        stripe.Size = new(big ? 8 : 4, 0);

        var inset = big ? 22 : 14;
        var side = 1.1f * size;
        var picture = Icon(icon);
        if (picture)
        {
            var place = Box(part.Node, "Icon", accent, picture)
                .Place(big ? Vector2.Zero : new(0, 0.5f), new(inset, big ? 22 : 0), new(side));
            place.Node.Get<CanvasImage>()!.KeepsProportion = true;
        }
        var label = Label(part.Node, LXLang.T(text).ToUpperInvariant(), size, LXUiSkin.Text,
            big ? Align.LowerLeft : Align.MiddleLeft, bold: true);
        label.Fill(inset + (picture ? side + 12 : 0), inset, 0, big ? 16 : 0);
        return part;
    }

    static readonly Dictionary<string, Sprite?> icons = [];

    public static Sprite? Icon(string name)
    {
        if (icons.TryGetValue(name, out var known) && known) return known;
        var texture = name.Length > 0 ? Resources.Get<Texture>("Lorvex/Icons/" + name) : null;
        return icons[name] = texture ? (Sprite)new Sprite(texture).Keep() : null;
    }
}
