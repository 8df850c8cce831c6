namespace Lorvex;

/// <summary>The player's soldier as he will go into battle: with what he chose in the armory for that side.</summary>
public sealed partial class LXMultiplayer
{
    static readonly Style carried = title with { Size = 30 }, whereFrom = about with { Fits = true };

    static readonly (string Item, string Name)[] gearNames =
        [("g:rpg7", "RPG-7"), ("g:jammer", "Jammer"), ("g:nvg", "NVG"), ("g:pack", "Backpack")];

    /// <summary>The host hears of it whenever something of it changes. Each side has its own kit.</summary>
    static void SyncSoldier(LXPlayer me)
    {
        var kit = LXKit.Chosen(Math.Clamp(me.Team, 0, 1));
        if (kit == Here.Told) return;
        Here.Told = kit;
        me.Primary = kit.Primary;
        me.Pistol = kit.Pistol;
        me.Jacket = kit.Jacket;
        me.Helmet = kit.Helmet;
        me.Vest = kit.Vest;
        LXKit.Send(kit);
        LXKit.Store(me);
    }

    static string GearLine() =>
        string.Join("   ·   ", gearNames.Where(static gear => LXLocker.EquippedGear(gear.Item)).Select(static gear => LXLang.T(gear.Name))
            .Prepend(LXLang.T("Drone: {0}", LXLang.T(LXLocker.EquippedDrone().Name))));

    static void DrawSoldier(Rect room, LXPlayer me)
    {
        const float Lines = 182;
        Gui.Label(room with { Height = 30 }, LXLang.T("YOUR SOLDIER"), head);
        var weapon = LXWeaponList.Get(LXLocker.EquippedWeapon(me.Team, primary: true));
        LXPreview.Draw(new Rect(room.X, room.Y + 38, room.Width, room.Height - 38 - Lines), me.Team, weapon);
        var line = new Rect(room.X, room.Bottom - Lines + Gap, room.Width, 44);
        Gui.Label(line, weapon?.Name ?? "", carried);
        Gui.Label(line.Moved(0, 46) with { Height = 72 }, GearLine(), story);
        Gui.Label(line.Moved(0, 120), LXLang.T("Weapons and uniform: ARMORY in the main menu"), whereFrom);
    }

    /// <summary>His weapons side by side; a press leads to where they are chosen.</summary>
    static void DrawKit(Rect room, int side)
    {
        var each = (room.Width - 2 * Gap) / 3;
        Card(room with { Width = each }, primary: true);
        Card(room with { X = room.X + each + Gap, Width = each }, primary: false);
        var rest = room with { X = room.X + 2 * (each + Gap), Width = each };
        Gui.Label(rest with { Height = rest.Height - 64 - Gap }, GearLine(), story);
        LXTap.Button(rest with { Y = rest.Bottom - 64, Height = 64 }, "ARMORY", plain, () => LXArmory.Open(side));

        void Card(Rect at, bool primary)
        {
            if (LXWeaponList.Get(LXLocker.EquippedWeapon(side, primary)) is { } weapon)
                LXCards.Draw(at, weapon, pictured: true, "", () => LXArmory.OpenAt(side, "RIFLES"), chosen: false);
        }
    }
}
