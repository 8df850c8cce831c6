namespace Lorvex;

/// <summary>What the catalogue has of a kind, the chosen thing turning beside it: bought, taken and put away here.</summary>
public sealed partial class LXArmory
{
    const float RowStep = 84, RowHigh = 76;

    static readonly string[] weaponTabs = ["RIFLES", "SIDEARMS"];

    static readonly Color shade = new(0.1f, 0.11f, 0.1f);

    static readonly Dictionary<string, string> about = new()
    {
        ["g:jammer"] = "Cuts enemy radio drones around you for 20 s (static from 90 m, NO SIGNAL inside 35 m). Fibre-optic drones are "
            + "immune.",
        ["g:nvg"] = "Mounted on your helmet, seen by everyone. NVG button: lower them and see in the dark (green image).",
        ["g:pack"] = "Carry more: +2 grenades, +2 bandages, +1 tourniquet and +1 painkiller every time you deploy. Everyone sees it on "
            + "your back.",
        ["g:phone"] = "Take photos in battle: selfie mode with your emotes, or rear camera. Use it from the backpack (SAC).",
        ["d:0"] = "Heavy drone carrying an RPG anti-tank warhead under its frame: two hits destroy an armoured vehicle.",
        ["d:1"] = "RPG fragmentation round (OG-7): wide blast against infantry and trenches, weak against armour.",
        ["d:2"] = "Fibre spool at the back: never loses signal, cannot be jammed. Thermal camera, RPG warhead mounted on top. "
            + "Everyone sees the thin cable behind it.",
        ["d:3"] = "Assisted flight (hovers by itself), stabilised camera (D-pad), zoom up to 8x, thermal view, 4 grenades to drop on the "
            + "enemy.",
    };

    static readonly Style itemName = title with { Size = 36, Clip = true }, partName = label with { Size = 24, Wrap = false, Clip = true },
        partDoes = small with { Size = 18, Align = Align.UpperLeft };

    string category = "RIFLES";
    LXBravo.Item? picked;
    Vector2 scroll;

    void Browse(string kind) => (page, category, picked, scroll) = (Page.Rows, kind, null, default);

    static string NameOf(LXBravo.Item item) => LXLook.Describe(item);

    /// <summary>What the other side is issued with one may carry once it is bought.</summary>
    List<LXBravo.Item> Items() =>
        [.. LXBravo.Catalog.Where(item => item.Cat == category && (item.Price > 0 || LXBravo.ForTeam(item.Weapon, side)))];

    void DrawRows(Rect room)
    {
        var (left, y) = (room.Width * 0.4f, room.Y);
        if (weaponTabs.Contains(category))
        {
            Tabs(new Rect(room.X, y, left, 60), weaponTabs, Array.IndexOf(weaponTabs, category), to => Browse(weaponTabs[to]));
            y += 72;
        }
        var items = Items();
        if (picked?.Cat != category) picked = items.Find(item => LXBravo.IsEquipped(item, side)) ?? items.FirstOrDefault();
        using (Gui.Scroll(new Rect(room.X, y, left, room.Bottom - y), ref scroll, new Vector2(left - 24, items.Count * RowStep)))
            for (var i = 0; i < items.Count; i++)
            {
                var item = items[i];
                var line = new Rect(0, i * RowStep, left - 24, RowHigh);
                LXTap.Button(line, NameOf(item), item == picked ? rowOn : row, () => picked = item);
                var owned = LXBravo.Owns(item.Id);
                Gui.Label(new Rect(line.Width - 240, line.Y, 224, RowHigh), LXBravo.IsEquipped(item, side) ? LXLang.T("EQUIPPED")
                    : owned ? LXLang.T("OWNED") : LXBravo.PriceLabel(item), smallRight, owned ? LXUiSkin.Muted : LXUiSkin.Sand);
            }
        if (picked != null) DrawItem(new Rect(room.X + left + 30, room.Y, room.Width - left - 30, room.Height), picked);
    }

    void DrawItem(Rect room, LXBravo.Item item)
    {
        var view = room with { Height = room.Height - 210 };
        Gui.Fill(view, shade);
        LXShowcase.Draw(view, item, side);
        if (about.TryGetValue(item.Id, out var words)) Gui.Label(new Rect(view.X + 20, view.Y + 12, view.Width - 40, 110), LXLang.T(words),
            small);
        else Gui.Label(new Rect(view.X + 16, view.Bottom - 40, view.Width, 34), LXLang.T("Drag to turn the weapon"), small);

        var (y, owned) = (view.Bottom + 16, LXBravo.Owns(item.Id));
        Gui.Label(new Rect(room.X, y, room.Width - 400, 60), NameOf(item), itemName);
        if (LXWeaponList.Get(item.Weapon) is { } weapon)
            Gui.Label(new Rect(room.X, y + 62, room.Width - 400, 60),
                $"{LXLang.T(LXWeaponList.ClassName(weapon.Class))}  ·  {weapon.Caliber}", small);
        var action = new Rect(room.Right - 380, y, 380, 84);
        // rifles, sidearms and drones are only ever changed for others
        var stays = item.Cat is "RIFLES" or "SIDEARMS" or "DRONES";
        if (!owned) LXTap.Button(action, $"{LXLang.T("BUY")}  {LXBravo.PriceLabel(item)}", LXBravo.Balance >= item.Price ? chosen : plain,
            () => Buy(item));
        else if (!LXBravo.IsEquipped(item, side)) LXTap.Button(action, "EQUIP", chosen, () => Equip(item));
        else if (stays) Gui.Label(action, LXLang.T("✔ EQUIPPED"), gold);
        else LXTap.Button(action, "UNEQUIP", plain, () => Equip(item));
        if (owned && item.Cat is "RIFLES" or "SIDEARMS")
            LXTap.Button(action with { Y = y + 96 }, "SETUP WEAPON", plain, () => page = Page.Setup);
    }

    void Equip(LXBravo.Item item)
    {
        LXBravo.Equip(item, side);
        Say($"{NameOf(item)} · {LXLang.T(LXBravo.IsEquipped(item, side) ? "EQUIPPED" : "OWNED")}");
    }

    void Buy(LXBravo.Item item)
    {
        if (!LXBravo.Buy(item))
        {
            Say(LXLang.T(LXBravo.FailText));
            return;
        }
        if (!LXBravo.IsEquipped(item, side)) LXBravo.Equip(item, side);
        Say($"{NameOf(item)} · {LXLang.T("EQUIPPED")}");
        LXUiSound.Open();
    }

    // ---- what is on a weapon ----

    /// <summary>By the letter at the end of its id.</summary>
    static readonly Dictionary<char, string> does = new()
    {
        ['s'] = "Quieter shots", ['l'] = "Weapon light, LIGHT button to switch on", ['r'] = "Small red dot reflex sight",
        ['h'] = "Holographic reticle, no zoom", ['q'] = "Thermal view when aiming: hot = yellow", ['a'] = "Magnified combat scope",
        ['i'] = "Thermal scope: hot = white on black", ['k'] = "Tube red dot, no zoom", ['p'] = "Russian scope on the AK side rail",
        ['g'] = "Foregrip under the handguard", ['b'] = "Muzzle brake (not with silencer)",
        ['t'] = "Thermal view in the weapon's own scope",
    };

    void DrawSetup(Rect room)
    {
        if (LXWeaponList.Get(picked?.Weapon) is not { } weapon)
        {
            page = Page.Rows;
            return;
        }
        const float right = 620;
        var view = room with { Width = room.Width - right - 30 };
        Gui.Fill(view, shade);
        LXShowcase.Draw(view, picked!, side);
        Gui.Label(new Rect(view.X + 20, view.Y + 12, view.Width, 56), weapon.Name, title);
        Gui.Label(new Rect(view.X + 20, view.Bottom - 44, view.Width, 34), LXLang.T("Drag to turn the weapon"), small);

        var start = $"m:{weapon.Id}:";
        var parts = LXBravo.Catalog.Where(item => item.Id.StartsWith(start, StringComparison.Ordinal)).ToList();
        if (parts.Count == 0) Gui.Label(new Rect(view.Right + 30, room.Y, right, 80), LXLang.T("No attachment for this weapon."), label);
        var high = MathF.Min(room.Height / Math.Max(parts.Count, 1) - 8, 96);
        foreach (var (i, part) in parts.Index())
        {
            var line = new Rect(view.Right + 30, room.Y + i * (high + 8), right, high);
            Gui.Fill(line, LXUiSkin.PanelLight);
            Gui.Label(new Rect(line.X + 18, line.Y + 2, 380, high / 2), LXLang.T(part.Name.Split(" · ")[0]), partName);
            Gui.Label(new Rect(line.X + 18, line.Y + high / 2, 380, high / 2 - 2), LXLang.T(does[part.Id[^1]]), partDoes);
            var (mounted, button) = (LXBravo.IsEquipped(part, side), new Rect(line.Right - 214, line.Y + 8, 206, high - 16));
            if (!LXBravo.Owns(part.Id)) LXTap.Button(button, LXBravo.PriceLabel(part), LXBravo.Balance >= part.Price
                && LXXp.Unlocked(part) ? chosen : plain, () => Buy(part));
            else LXTap.Button(button, mounted ? "REMOVE" : "MOUNT", mounted ? plain : chosen, () => Equip(part));
        }
    }
}
