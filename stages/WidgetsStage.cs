using System.Collections;

namespace Lorvex.Stages;

/// <summary>
/// Every control in one window, in the game's six languages, for mouse, keyboard and gamepad; behind it a menu on a canvas.
/// </summary>
public sealed class WidgetsStage : Stage
{
    public override string Shows => "every control in one window, in six languages, and a menu behind it";

    WidgetsWindow window = null!;

    public override void Build()
    {
        Gui.Walks = true;
        WidgetsMenu.Build(() => window.Enabled = true);
        window = new Node("window").Add<WidgetsWindow>();
    }

    public override IEnumerator Play()
    {
        yield return null;
        for (var i = 0; i < LXLang.Codes.Length; i++)
        {
            window.Speak(i);
            yield return Picture(LXLang.Codes[i]);
        }
        window.Speak(0);

        // a hand that presses, writes and scrolls
        yield return null;
        Inject.Click(AtTop(window.NameField));
        yield return null;
        Inject.Hold(Key.LeftControl, true);
        Inject.Tap(Key.A);
        yield return null;
        Inject.Hold(Key.LeftControl, false);
        Inject.Type("Бондар");
        yield return null;
        yield return null;
        Check(window.Called == "Бондар", $"typed over the selected name, it reads \"{window.Called}\"");
        Inject.Point(AtTop(window.NameField) - new Vector2(0, 200));
        Inject.Scroll(-20);
        yield return null;
        yield return Picture("scrolled");

        // the same by keys and gamepad
        var pad = Gamepads.Injected = new Gamepad();
        foreach (var way in (Vector2[])[new(0, -1), default, new(0, -1), default, new(0, -1), default])
        {
            pad.DPad = way;
            yield return null;
        }
        Inject.Tap(Key.Right);
        yield return null;
        yield return null;
        yield return Picture("keys");
        Gamepads.Injected = null;

        foreach (var (width, height) in ((int, int)[])[(800, 600), (1280, 720), (2560, 1080)])
        {
            Window.Resize(width, height);
            yield return null;
            yield return null;
            yield return Picture($"{width}x{height}");
        }
        window.Enabled = false;
        yield return null;
        yield return null;
        yield return Picture("menu");
    }

    static Vector2 AtTop(Rect room) => new(room.Center.X, Window.Height - room.Center.Y);
}

/// <summary>The retained kind: built once, answers the pointer by itself.</summary>
static class WidgetsMenu
{
    static readonly Color panel = new(0.090f, 0.106f, 0.078f, 0.86f);

    public static void Build(Action settings)
    {
        var canvas = new Node("menu").Add<ScreenCanvas>();
        Part(canvas.Node, "back").Fill().Node.Add<CanvasImage>().Color = new(0.2f, 0.21f, 0.18f);
        Text(canvas.Node, "L O R V E X", 44, Color.White, new(64, 430), new(800, 60));
        Text(canvas.Node, "P E R S I S T E N T   W A R", 18, Skin.Accent, new(64, 384), new(800, 26));
        var y = 300f;
        foreach (var (title, caption, action) in ((string, string, Action?)[])[
                     ("PLAY ONLINE", "Live war", null), ("OFFLINE", "Solo, choose map and soldiers", null),
                     ("SETTINGS", "Graphics, controls, sound", settings)])
        {
            var row = Part(canvas.Node, title).Place(new(0, 0.5f), new(64, y), new(560, 92));
            row.Node.Add<CanvasImage>().Color = panel;
            row.Node.Add(new CanvasButton { Pressed = action, Highlighted = new Color(1.5f, 1.5f, 1.5f) });
            var bar = Part(row.Node, "bar");
            bar.AnchorMin = new(0, 0);
            bar.AnchorMax = new(0, 1);
            bar.Pivot = new(0, 0.5f);
            bar.Position = default;
            bar.Size = new(6, 0);
            bar.Node.Add<CanvasImage>().Color = Skin.Accent;
            Text(row.Node, caption, 16, new(0.6f, 0.64f, 0.57f), new(26, 24), new(500, 24));
            Text(row.Node, title, 32, Color.White, new(26, -12), new(500, 44));
            y -= 104;
        }
    }

    static CanvasPart Part(Node parent, string name) => new Node(name, parent).Add<CanvasPart>();

    static void Text(Node parent, string text, float size, Color color, Vector2 place, Vector2 room)
    {
        var part = Part(parent, text).Place(new(0, 0.5f), place, room);
        part.Node.Add(new CanvasText { Text = text, Style = new Style { Size = size, Text = color, Align = Align.MiddleLeft } });
    }
}

sealed class WidgetsWindow : Component
{
    static readonly Color accent = new(0.530f, 0.670f, 0.280f);
    static readonly Color muted = new(0.604f, 0.639f, 0.569f);
    static readonly Color card = new(0.090f, 0.106f, 0.078f);
    static readonly Color ink = new(0.06f, 0.07f, 0.05f);

    readonly Style panel = new() { Back = new(0.059f, 0.071f, 0.051f), Padding = new(36, 36, 26, 24) };
    readonly Style title = new() { Size = 44, Height = 60, Align = Align.MiddleLeft };
    readonly Style tab = new() { Size = 23, Align = Align.MiddleCenter, Back = card, Text = muted, Margin = new(0, 8, 0, 0),
        Hover = new(Color.White, new(0.2f, 0.24f, 0.15f)), Focused = new(Color.White, new(0.2f, 0.24f, 0.15f)) };
    readonly Style row = new() { Back = card, Padding = new(20, 12), Margin = new(0, 0, 0, 8) };
    readonly Style label = new() { Size = 25, Height = 36, Align = Align.MiddleLeft };
    readonly Style about = new() { Size = 19, Wrap = true, Text = muted };
    readonly Style rich = new() { Size = 22, Rich = true, Wrap = true };
    readonly Style sample = new() { Size = 18, Back = new(1, 1, 1, 0.05f), Padding = 8, Margin = 3 };
    readonly Style value, tabOn, chip, chipOn;

    int language, style, chosen = 1;
    Vector2 scroll;
    bool grass = true, smoke, fade = true;
    float volume = 0.7f, battle = 0.9f, lift = 1.5f;
    string secret = "hidden";

    public string Called = "Sergeant";
    public Rect NameField;

    /// <summary>A plate that is painted once, for a post in the field or, here, for a screen.</summary>
    Picture plate = null!;

    protected override void Start()
    {
        plate = new Picture(360, 180);
        Gui.Into(plate, () =>
        {
            var letters = new Style { Size = 92, Align = Align.MiddleCenter, Text = new(0.85f, 0.83f, 0.76f) };
            Gui.Frame(new(10, 10, 340, 160), letters.Text, 6);
            Gui.Label(new(0, 0, 360, 126), "МІНИ", letters);
            Gui.Label(new(0, 100, 360, 70), "M I N E S", letters with { Size = 40 });
        }, background: new(0.45f, 0.1f, 0.08f));
    }

    public WidgetsWindow()
    {
        value = label with { Align = Align.MiddleRight, Text = accent };
        tabOn = tab with { Back = accent, Text = ink, Hover = new(Color.Black, accent), Focused = new(Color.Black, accent) };
        chip = Skin.Button with { Size = 21, Padding = new(14, 6) };
        chipOn = chip with { Back = accent, Text = ink, Hover = new(Color.Black, accent), Focused = new(Color.Black, accent) };
    }

    public void Speak(int to)
    {
        language = to;
        Prefs.Overlay("lx.lang", LXLang.Codes[to]);
        LXLang.Reload();
    }

    static string T(string text) => LXLang.T(text)!;

    protected override void DrawGui()
    {
        var width = Gui.ScaleTo(1080);
        using var window = Gui.Area(new Rect(MathF.Max((width - 1500) / 2, 20), 30, MathF.Min(width - 40, 1500), 1020), panel);
        using (Gui.Row())
        {
            Gui.Label(T("SETTINGS"), title);
            Gui.Spring();
            if (Gui.Button(T("Reset all"), null, new(MinWidth: 200, Height: 58)))
            {
                volume = 1;
                battle = 1;
                lift = 0;
            }
            if (Gui.Button(T("Back"), chipOn, new(MinWidth: 160, Height: 58))) Enabled = false;
        }
        Gui.Space(14);
        using (Gui.Row())
            for (var i = 0; i < LXLang.Names.Length; i++)
                if (Gui.Button(LXLang.Names[i], i == language ? tabOn : tab, (0, 60)))
                    Speak(i);
        Gui.Space(16);

        using (Gui.Scroll(ref scroll))
        {
            Slider("Master volume", "Everything at once.", ref volume);
            Slider("Battle sounds", "Gunfire, explosions and hits.", ref battle);
            Switch("Fade when idle",
                "Ammo, keys and compass fade out a few seconds after the last shot, reload or turn; they come back at once.", ref fade);
            Stepper("Weapon down / up", ref lift);
            using (Gui.Row(row))
            {
                Gui.Label(T("HUD style"), label);
                style = Choice([T("Realistic"), T("Classic")], style);
            }
            using (Gui.Row(row))
            {
                Gui.Field(ref Called, (0, 52), longest: 18, hint: "Your nickname");
                NameField = Gui.Pass == GuiPass.Repaint ? Gui.ToScreen(Gui.Last) : NameField;
                Gui.Password(ref secret, (0, 52));
                Gui.Toggle("Grass", ref grass, null, (150, 52));
                Gui.Toggle("Smoke", ref smoke, null, (150, 52));
                Gui.Enabled = false;
                Gui.Button("Not now", chip, (150, 52));
                Gui.Enabled = true;
            }
            Cards();
            using (Gui.Row())
            {
                using (Gui.Column(row))
                {
                    Gui.Label("Signs  · • ° × … — − « » ‹ › ✕ ✚ ✓ ✔ ☑ ☐ ★ ○ ● ■ ▣ ▮ ▯ ◢ ▲ ▼ ▶ ▸ ↓ ↺ ↻ ⇡ ⇣ ⌖ ⚡ ⟲ ☠ ━ 🏆 🔒 📻", rich);
                    Gui.Label(
                        $"<color=#c9b26a>Colours</color>, <size=30>sizes</size>, <b>bold</b> and <i>italic</i>; but "
                        + $"{Gui.Plain("<color=#ff0000>a stranger's name</color>")} stays a name.", rich);
                    Turned();
                }
                Gui.Space(8);
                Alignments();
            }
        }
    }

    // ---- rows as the game's settings have them ----

    void Slider(string name, string help, ref float part)
    {
        using var _ = Gui.Column(row);
        using (Gui.Row())
        {
            Gui.Label(T(name), label);
            Gui.Label($"{part:0%}", value, (200, 0));
        }
        Gui.Label(T(help), about);
        Gui.Slider(ref part, 0, 1, (0, 44));
    }

    void Switch(string name, string help, ref bool on)
    {
        using var _ = Gui.Row(row);
        using (Gui.Column())
        {
            Gui.Label(T(name), label);
            Gui.Label(T(help), about);
        }
        Gui.Space(16);
        on = Choice([T("OFF"), T("ON")], on ? 1 : 0) == 1;
    }

    void Stepper(string name, ref float amount)
    {
        using var _ = Gui.Row(row);
        Gui.Label(T(name), label);
        if (Gui.Button("−", chip, (70, 48))) amount -= 0.5f;
        Gui.Label($"{amount:+0.0;−0.0;0.0} cm", value with { Align = Align.MiddleCenter }, (130, 48));
        if (Gui.Button("+", chip, (70, 48))) amount += 0.5f;
    }

    int Choice(ReadOnlySpan<string> names, int now)
    {
        for (var i = 0; i < names.Length; i++)
            if (Gui.Button(names[i], i == now ? chipOn : chip, new(MinWidth: 110, Height: 52, Grow: false)))
                now = i;
        return now;
    }

    /// <summary>A whole group is the button.</summary>
    void Cards()
    {
        using var _ = Gui.Row();
        for (var i = 0; i < 3; i++)
        {
            if (i > 0) Gui.Space(8);
            using (Gui.Column(i == chosen ? row with { Back = new(0.2f, 0.26f, 0.12f) } : row))
            {
                Gui.Label(new[] { "RIFLEMAN", "SAPPER", "OPERATOR" }[i], label);
                Gui.Label(new[] { "AK-74, four grenades, a shovel.", "Mines, wire cutters and a mine detector.",
                    "Two drones, goggles, a spare battery." }[i], about);
            }
            if (Gui.Pressed(Gui.Last)) chosen = i;
        }
    }

    void Turned()
    {
        var room = Gui.Take((0, 130));
        Gui.Draw(new(room.X, room.Y + 20, 220, 110), plate);
        using var _ = Gui.Keep();
        Gui.Turn(-6, room.Center);
        if (Gui.Button(Rect.Around(room.Center + new Vector2(40, 10), 180, 52), "Turned", chip)) chosen = (chosen + 1) % 3;
        Gui.Move(room.Center.X + 230, room.Center.Y + 10);
        Gui.Scale(1.4f);
        Gui.Button(Rect.Around(default, 110, 42), "Larger", chip);
    }

    void Alignments()
    {
        using var _ = Gui.Column(row);
        for (var line = 0; line < 3; line++)
            using (Gui.Row())
                for (var column = 0; column < 3; column++)
                    Gui.Label("Ag\n12", sample with { Align = (Align)(line * 3 + column) }, (0, 84));
    }
}
