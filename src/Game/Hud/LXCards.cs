namespace Lorvex;

/// <summary>Things that can be carried, as cards: a picture, what it is, and how many.</summary>
static class LXCards
{
    public const float Gap = 12;

    static readonly Color edge = LXUiSkin.Line, chosenEdge = LXUiSkin.Sand;

    static readonly Style
        chosenCard = LXButtons.Plain with { Back = new(0.25f, 0.24f, 0.14f, 0.97f) },
        name = new() { Font = LXUiSkin.FontBold, Size = 20, Align = Align.MiddleCenter, Text = LXUiSkin.Text, Clip = true },
        count = new() { Font = LXUiSkin.FontBold, Size = 24, Align = Align.UpperRight, Text = LXUiSkin.Sand,
            Shadow = Color.Black.WithAlpha(0.7f) },
        title = new() { Font = LXUiSkin.FontBold, Size = 40, Align = Align.MiddleLeft, Text = LXUiSkin.Text };

    /// <summary>A weapon; long ones fill the width.</summary>
    public static void Draw(Rect room, LXWeaponDef weapon, bool pictured, string number, Action act, bool chosen)
    {
        Draw(room, weapon.Pistol && pictured ? LXIcons.Weapon(weapon.Id) : null, weapon.Name, number, act, chosen);
        var wide = room.Width - 20;
        if (!weapon.Pistol && pictured)
            Gui.Draw(Rect.Around(new(room.Center.X, room.Y + (room.Height - 32) / 2), wide, wide / 2), LXIcons.Weapon(weapon.Id));
    }

    /// <summary>With an action it can be pressed.</summary>
    public static void Draw(Rect room, Texture? picture, string label, string number = "", Action? act = null, bool chosen = false)
    {
        if (act != null) LXTap.Button(room, "", chosen ? chosenCard : LXButtons.Plain, act);
        else Gui.Fill(room, LXUiSkin.PanelLight);
        Gui.Frame(room, chosen ? chosenEdge : edge, chosen ? 3 : 1);
        Gui.DrawFitted(new Rect(room.X + 14, room.Y + 10, room.Width - 28, room.Height - 46), picture, Color.White);
        Gui.Label(new Rect(room.X + 6, room.Bottom - 34, room.Width - 12, 30), label, name);
        if (number != "") Gui.Label(new Rect(room.X + 8, room.Y + 6, room.Width - 18, 30), number, count);
    }

    /// <summary>The panel that they lie on, in the middle of a screen 1080 high; where they begin.</summary>
    public static Rect Panel(float width, Vector2 size, string head)
    {
        var room = new Rect((width - size.X) / 2, (1080 - size.Y) / 2, size.X, size.Y);
        Gui.Block(room);
        Gui.Fill(room, LXUiSkin.Bg);
        Gui.Fill(room with { Width = 6 }, LXUiSkin.Olive);
        Gui.Label(new Rect(room.X + 32, room.Y + 14, size.X - 64, 60), head, title);
        return new Rect(room.X + 32, room.Y + 84, size.X - 64, size.Y - 84 - 32);
    }
}
