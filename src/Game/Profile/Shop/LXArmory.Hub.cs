namespace Lorvex;

/// <summary>The first page: his soldier in the middle, and a card for each kind of thing. Behind "Stats": what he has achieved.</summary>
public sealed partial class LXArmory
{
    static readonly Style cardTitle = label with { Size = 34 }, cardValue = label with { Text = new(0.86f, 0.9f, 0.5f) };

    static readonly (string Title, string About, string Category)[] cards =
    [
        ("LOADOUT", "Weapons · sights · attachments", "RIFLES"),
        ("CHARACTER", "Uniform · helmet · vest · camo", "UNIFORMS"),
        ("EQUIPMENT", "Grenades · night vision · backpack · phone", "EQUIPMENT"),
        ("DRONES", "FPV · fibre · grenade dropper · jammer", "DRONES"),
    ];

    void DrawHub(Rect room)
    {
        const float across = 620;
        LXPreview.Draw(new Rect(room.X, room.Y, room.Width - across - 30, room.Height - 60), side,
            LXWeaponList.Get(LXBravo.EquippedWeapon(side, primary: true)));
        Gui.Label(new Rect(room.X, room.Bottom - 52, room.Width - across - 30, 52),
            LXLang.T("Weapons, uniform and gear are set for each side: you fight with the kit of the side you join."), small);
        var high = (room.Height - 4 * 16) / 5;
        for (var i = 0; i <= cards.Length; i++)
        {
            var card = new Rect(room.Right - across, room.Y + i * (high + 16), across, high);
            if (i == cards.Length) Card(card, "STATS", LXLang.T("Level") + " " + LXXp.Level, "", () => page = Page.Stats);
            else
            {
                var (name, about, category) = cards[i];
                Card(card, name, LXLang.T(about), Carried(category), () =>
                {
                    if (category == "UNIFORMS") page = Page.Soldier;
                    else Browse(category);
                });
            }
        }
    }

    string Carried(string category) => category switch
    {
        "RIFLES" => LXWeaponList.Get(LXBravo.EquippedWeapon(side, primary: true))?.Name ?? "",
        "DRONES" => LXLang.T(LXDroneKind.Get(LXBravo.EquippedDrone()).Name),
        _ => "",
    };

    static void Card(Rect room, string name, string about, string value, Action open)
    {
        LXTap.Button(room, "", plain, open);
        Gui.Fill(room with { Width = 8 }, LXUiSkin.Accent);
        Gui.Label(new Rect(room.X + 30, room.Y + 8, room.Width - 60, 46), LXLang.T(name), cardTitle);
        Gui.Label(new Rect(room.X + 30, room.Y + 52, room.Width - 60, 32), about, small);
        if (value != "") Gui.Label(new Rect(room.X + 30, room.Bottom - 46, room.Width - 60, 36), "▸ " + value, cardValue);
    }

    // ---- what he has achieved ----

    static readonly (string Name, Func<string> Value)[] tiles =
    [
        ("KILLS", static () => $"{LXXp.Stat("kills"):N0}"), ("HEADSHOTS", static () => $"{LXXp.Stat("heads"):N0}"),
        ("VEHICLES DESTROYED", static () => $"{LXXp.Stat("vehicles"):N0}"), ("POINTS CAPTURED", static () => $"{LXXp.Stat("points"):N0}"),
        ("WAR TROPHIES", static () => $"{LXXp.Trophies} / {LXXp.TrophyNames.Length}"), ("XP EARNED", static () => $"{LXXp.Stat("xp"):N0}"),
        ("QUESTS DONE", static () => $"{LXXp.Stat("quests"):N0}"), ("RUZIVAZIDU", static () => $"{LXBravo.Balance:N0}"),
    ];

    static readonly Color won = new(1, 0.85f, 0.35f);

    static void DrawStats(Rect room)
    {
        var (x, y, half) = (room.X, room.Y, (room.Width - 20) / 2);
        Gui.Label(new Rect(x, y, 600, 60), $"{LXLang.T("LEVEL")} {LXXp.Level}{(LXXp.Level == LXXp.MaxLevel ? "  (MAX)" : "")}", title);
        var bar = new Rect(x, y + 70, room.Width, 34);
        Gui.Fill(bar, Color.Black.WithAlpha(0.5f));
        Gui.Fill(bar with { Width = bar.Width * LXXp.Progress }, LXUiSkin.Accent);
        Gui.Label(new Rect(x, y + 110, room.Width, 40), $"{LXXp.ProgressText}   ·   {LXLang.T("Total")} {LXXp.Xp:N0} XP", small);

        var each = (room.Width - 60) / 4;
        for (var i = 0; i < tiles.Length; i++)
        {
            var tile = new Rect(x + i % 4 * (each + 20), y + 168 + i / 4 * 130, each, 116);
            Gui.Fill(tile, LXUiSkin.PanelLight);
            Gui.Label(new Rect(tile.X + 20, tile.Y + 12, each - 30, 34), LXLang.T(tiles[i].Name), small);
            Gui.Label(new Rect(tile.X + 20, tile.Y + 48, each - 30, 60), tiles[i].Value(), title);
        }

        Gui.Label(new Rect(x, y + 444, half, 40), LXLang.T("WAR TROPHIES"), label);
        for (var i = 0; i < LXXp.TrophyNames.Length; i++)
        {
            var has = LXXp.Trophy(i);
            Gui.Label(new Rect(x + half / 2 * (i % 2), y + 490 + 40 * (i / 2), half / 2 - 10, 38), (has ? "🏆 " : "·  ")
                + LXLang.T(LXXp.TrophyNames[i]), small,
                has ? won : Color.White.WithAlpha(0.35f));
        }
        x += half + 20;
        Gui.Label(new Rect(x, y + 444, half, 40), LXLang.T("NEXT UNLOCKS"), label);
        var next = LXXp.Next(6);
        if (next.Count == 0) Gui.Label(new Rect(x, y + 490, half, 38), LXLang.T("Everything is unlocked"), small);
        foreach (var (i, item) in next.Index())
            Gui.Label(new Rect(x, y + 490 + 40 * i, half, 38), $"{LXLang.T("Level")} {LXXp.Required(item)}  ·  {NameOf(item)}", small);
    }
}
