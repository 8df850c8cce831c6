namespace Lorvex;

/// <summary>A weapon on a card: its picture and its name. It can be pressed.</summary>
static class LXCards
{
    static readonly Style name =
        new() { Font = LXUiSkin.FontBold, Size = 20, Align = Align.MiddleCenter, Text = LXUiSkin.Text, Clip = true };

    public static void Draw(Rect room, LXWeaponDef weapon, Action act)
    {
        LXTap.Button(room, "", LXButtons.Plain, act);
        Gui.Frame(room, LXUiSkin.Line, 1);
        // long ones fill the width
        var wide = room.Width - 20;
        var picture = weapon.Pistol ? new Rect(room.X + 14, room.Y + 10, room.Width - 28, room.Height - 46)
            : Rect.Around(new(room.Center.X, room.Y + (room.Height - 32) / 2), wide, wide / 2);
        Gui.DrawFitted(picture, LXIcons.Weapon(weapon.Id), Color.White);
        Gui.Label(new Rect(room.X + 6, room.Bottom - 34, room.Width - 12, 30), weapon.Name, name);
    }
}
