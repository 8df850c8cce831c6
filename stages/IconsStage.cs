using System.Collections;

namespace Lorvex.Stages;

/// <summary>The pictures of weapons that screens show.</summary>
public sealed class IconsStage : Stage
{
    const int Columns = 6;
    const int Width = 200;
    const int Height = 100;

    sealed class Sheet : Component
    {
        protected override void DrawGui()
        {
            foreach (var (i, weapon) in LXWeaponList.All.Index())
                if (LXIcons.Weapon(weapon.Id) is { } icon)
                    Gui.Draw(new Rect(20 + i % Columns * (Width + 8), 20 + i / Columns * (Height + 12), Width, Height), icon);
        }
    }

    public override string Shows => "every weapon as a small picture";

    public override void Build()
    {
        var eye = new Node("eye").Add(new Camera { Clear = CameraClear.Color, Background = new Color(0.2f, 0.22f, 0.2f) });
        eye.Node.Add<Sheet>();
    }

    public override IEnumerator Play()
    {
        yield return Wait.Seconds(0.3f);
        yield return Picture("all");
        Check(LXIcons.Weapon("none") == null && LXIcons.Get("none") == null, "there is a picture of nothing");
    }
}
