using System.Collections;

namespace Lorvex.Stages;

/// <summary>Every control in one window, in six languages. Mouse, keyboard and gamepad press them.</summary>
public sealed class WidgetsStage : Stage
{
    public override string Shows => "every control in one window, in six languages";

    public override void Build() => new Node("window").Add<WidgetsWindow>();

    public override IEnumerator Play()
    {
        yield return null;
        yield return Picture("english");
    }
}

sealed class WidgetsWindow : Component
{
    static readonly Color background = new(0.059f, 0.071f, 0.051f, 0.96f);
    static readonly Color row = new(0.090f, 0.106f, 0.078f, 0.94f);
    static readonly Color muted = new(0.604f, 0.639f, 0.569f);

    readonly Style panel = new() { Back = background, Padding = new(36, 36, 26, 24) };
    readonly Style title = new() { Size = 44, Height = 60, Align = Align.MiddleLeft };
    readonly Style card = new() { Back = row, Padding = new(20, 12), Margin = new(0, 0, 0, 8) };
    readonly Style label = new() { Size = 26, Height = 36, Align = Align.MiddleLeft };
    readonly Style about = new() { Size = 19, Wrap = true, Text = muted };
    readonly Style tab = new() { Size = 24, Align = Align.MiddleCenter, Back = row, Text = muted, Margin = new(0, 8, 0, 0), Hover = new(Color.White, new(0.2f, 0.24f, 0.15f)) };
    readonly Style chosen;

    int language;
    Vector2 scroll;
    bool grass = true, smoke;
    float volume = 0.7f;
    string name = "Sergeant", secret = "hidden";

    public WidgetsWindow() => chosen = tab with { Back = Skin.Accent, Text = new(0.06f, 0.07f, 0.05f), Hover = null };

    protected override void DrawGui()
    {
        var width = Gui.ScaleTo(1080);
        using var window = Gui.Area(new Rect(MathF.Max((width - 1500) / 2, 20), 30, MathF.Min(width - 40, 1500), 1020), panel);
        using (Gui.Row())
        {
            Gui.Label("SETTINGS", title);
            Gui.Spring();
            Gui.Button("Reset all", null, (200, 58));
            Gui.Button("Back", null, (200, 58));
        }
        Gui.Space(14);
        using (Gui.Row())
            for (var i = 0; i < names.Length; i++)
                if (Gui.Button(names[i], i == language ? chosen : tab, (0, 64)))
                    language = i;
        Gui.Space(16);

        using (Gui.Scroll(ref scroll))
        {
            using (Gui.Column(card))
            {
                using (Gui.Row())
                {
                    Gui.Label("Master volume", label);
                    Gui.Label($"{volume:0%}", label, (80, 0));
                }
                Gui.Label("Everything at once. Gunfire, explosions and hits; boots on mud, wood, concrete and metal; clicks and signals of the menus, so that a long text has to go on in the next line.", about);
                Gui.Slider(ref volume, 0, 1, (0, 56));
            }
            using (Gui.Row(card))
            {
                Gui.Toggle("Grass", ref grass);
                Gui.Toggle("Smoke", ref smoke);
            }
            using (Gui.Row(card))
            {
                Gui.Label("Name", label, (200, 0));
                Gui.Field(ref name, (0, 58), longest: 18);
                Gui.Password(ref secret, (0, 58));
            }
        }
    }

    static readonly string[] names = ["English", "Français", "Español", "Русский", "ไทย", "Português (BR)"];
}
