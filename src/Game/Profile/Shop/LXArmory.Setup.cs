namespace Lorvex;

/// <summary>What is on a weapon: the weapon turns beside what can be bought for it, put on and taken off.</summary>
public sealed partial class LXArmory
{
    const float SetupWide = 620;

    /// <summary>So many parts stand high enough to read from a sofa; more stand closer.</summary>
    const int FewParts = 6;

    /// <summary>By the letter at the end of its id.</summary>
    static readonly Dictionary<char, (string Title, string Does)> attachments = new()
    {
        ['s'] = ("SILENCER", "SOCOM sound, quieter shots"),
        ['h'] = ("HOLOGRAPHIC SIGHT", "Holographic reticle, no zoom"),
        ['q'] = ("THERMAL HOLO SIGHT", "Thermal view when aiming: hot = yellow"),
        ['r'] = ("RED DOT", "Small red dot reflex sight"),
        ['t'] = ("THERMAL SCOPE MODE", "Thermal view in the weapon's own scope"),
        ['l'] = ("FLASHLIGHT", "Weapon light, LIGHT button to switch on"),
        ['a'] = ("ACOG SCOPE", "2x magnified combat scope"),
        ['g'] = ("VERTICAL GRIP", "Foregrip under the handguard"),
        ['b'] = ("MUZZLE BRAKE", "Muzzle brake (not with silencer)"),
        ['i'] = ("REAP-IR THERMAL SCOPE", "3x thermal scope: hot = white on black"),
        ['k'] = ("AIMPOINT RED DOT", "Tube red dot from the AK-74 pack, no zoom"),
        ['p'] = ("1P29 SCOPE (x4)", "Russian 4x scope on the AK side rail"),
    };

    static readonly Style partName = label with { Wrap = false, Clip = true }, partDoes = small with { Size = 19, Align = Align.UpperLeft };

    static readonly Color partGround = new(0.14f, 0.15f, 0.14f);

    void DrawSetup(Rect room)
    {
        if (picked == null || LXWeaponList.Get(picked.Weapon) is not { } weapon)
        {
            page = Page.Rows;
            return;
        }
        var view = room with { Width = room.Width - SetupWide - 30 };
        Gui.Fill(view, shade);
        LXShowcase.Draw(view, picked, side);
        Gui.Label(new Rect(view.X + 20, view.Y + 12, view.Width, 56), $"{LXLang.T("SETUP")} · {weapon.Name}", title);
        Gui.Label(new Rect(view.X + 20, view.Bottom - 44, view.Width, 34), LXLang.T("Drag to turn the weapon"), small);

        var (start, x, y) = ($"m:{weapon.Id}:", view.Right + 30, room.Y);
        var parts = LXBravo.Catalog.Where(item => item.Id.StartsWith(start, StringComparison.Ordinal)).ToList();
        if (parts.Count == 0) Gui.Label(new Rect(x, y, SetupWide, 80), LXLang.T("No attachment for this weapon."), label);
        var few = parts.Count <= FewParts;
        var (high, step) = few ? (106, 116) : (60, 64);
        foreach (var part in parts)
        {
            DrawPart(new Rect(x, y, SetupWide, high), part, few);
            y += step;
        }
        DrawEquip(new Rect(x, room.Bottom - 66, SetupWide, 66), picked);
    }

    void DrawPart(Rect room, LXBravo.Item part, bool roomy)
    {
        var (name, does) = attachments[part.Id[^1]];
        Gui.Fill(room, partGround);
        Gui.Label(new Rect(room.X + 18, room.Y + (roomy ? 10 : 2), 380, roomy ? 44 : 32), LXLang.T(name), partName);
        Gui.Label(new Rect(room.X + 18, room.Y + (roomy ? 56 : 33), 380, roomy ? 60 : 26), LXLang.T(does), partDoes);
        var button = new Rect(room.Right - 220, room.Y + 6, 210, room.Height - 12);
        if (LXBravo.Owns(part.Id))
        {
            var mounted = LXLocker.IsEquipped(part, side);
            LXTap.Button(button, mounted ? "REMOVE" : "MOUNT", mounted ? plain : chosen, () => LXLocker.Equip(part, side));
            return;
        }
        var payable = LXBravo.Balance >= part.Price && LXXp.Unlocked(part);
        LXTap.Button(button, LXBravo.PriceLabel(part), payable ? chosen : plain, () =>
        {
            if (!Pay(part)) return;
            if (!LXLocker.IsEquipped(part, side)) LXLocker.Equip(part, side);
            Say(LXLang.T("{0} bought and mounted", LXLang.T(name)));
        });
    }

    void DrawEquip(Rect room, LXBravo.Item weapon)
    {
        var whose = LXLang.T(LXFactions.TeamNames[side]);
        if (LXLocker.IsEquipped(weapon, side)) Gui.Label(room, $"{LXLang.T("✔ EQUIPPED")} ({whose})", goldLeft);
        else LXTap.Button(room, LXLang.T("EQUIP FOR {0}", whose), chosen, () => Equip(weapon));
    }
}
