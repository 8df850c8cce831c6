namespace Lorvex;

/// <summary>The first page: which side's kit, his soldier of that side, a card for each kind of thing. Also what he has achieved.</summary>
public sealed partial class LXArmory
{
    // How wide the sides and the cards stand beside him.
    const float Sides = 400;
    const float Cards = 560;

    static readonly Style cardTitle = label with { Size = 34 }, cardAbout = small with { Align = Align.UpperLeft };

    static readonly Color otherSide = new(0.45f, 0.47f, 0.44f);

    static readonly string[] sideAbout = ["AK-74 and Western rifles, Ukrainian uniforms", "Modern AKs and Russian kit"];

    static readonly (string Category, string Title, string About)[] kinds =
    [
        ("RIFLES", "LOADOUT", "Weapons · sights · attachments"),
        ("UNIFORMS", "CHARACTER", "Uniform · helmet · vest · camo"),
        ("EQUIPMENT", "EQUIPMENT", "Grenades · night vision · backpack · phone"),
        ("DRONES", "DRONES", "FPV · fibre · grenade dropper · jammer"),
    ];

    void DrawHub(Rect room)
    {
        var (x, y) = (room.X, room.Y);
        Gui.Label(new Rect(x, y, Sides, 40), LXLang.T("YOUR SIDE"), small);
        for (var i = 0; i < 2; i++) DrawSide(new Rect(x, y + 46 + 196 * i, Sides, 180), i);
        Gui.Label(new Rect(x, y + 448, Sides, 200),
            LXLang.T("Weapons, uniform and gear are set for each side: you fight with the kit of the side you join."), cardAbout);

        DrawMan(new Rect(x + Sides + 26, y, room.Width - Sides - Cards - 52, room.Height));

        var high = (room.Height - 48) / 4;
        foreach (var (i, kind) in kinds.Index())
            DrawCard(new Rect(room.Right - Cards, y + i * (high + 16), Cards, high), kind.Category, kind.Title, kind.About);
    }

    void DrawSide(Rect room, int which)
    {
        var own = which == side;
        Gui.Fill(room with { Width = 10 }, own ? LXFactions.TeamColors[which] : otherSide);
        LXTap.Button(room with { X = room.X + 14, Width = room.Width - 14 }, "", own ? rowOn : row, () => Serve(which));
        Gui.Label(new Rect(room.X + 40, room.Y + 24, 340, 60), (own ? "✓ " : "") + LXLang.T(LXFactions.TeamNames[which]), cardTitle);
        Gui.Label(new Rect(room.X + 40, room.Y + 88, 340, 80), LXLang.T(sideAbout[which]), cardAbout);
    }

    /// <summary>Degrees that he is turned away.</summary>
    float soldierYaw;

    /// <summary>His soldier of this side, in what he wears and tries on. Here he stands as he was turned.</summary>
    void DrawMan(Rect room)
    {
        LXPreview.Yaw = soldierYaw;
        LXPreview.Draw(room, side);
        soldierYaw = LXPreview.Yaw;
        LXPreview.Yaw = float.NaN;
        Gui.Label(new Rect(room.X + 16, room.Y + 10, room.Width - 32, 50),
            LXLang.T("{0} SOLDIER", LXLang.T(LXFactions.TeamNames[side])), label);
        Gui.Label(new Rect(room.X + 16, room.Bottom - 40, room.Width - 32, 34), LXLang.T("Drag to turn your soldier (360°)"), caption);
    }

    void DrawCard(Rect room, string category, string name, string about)
    {
        LXTap.Button(room, "", row, () => Browse(category));
        Gui.Fill(room with { Width = 8 }, LXUiSkin.Accent);
        Gui.Label(new Rect(room.X + 30, room.Y + 14, 480, 50), LXLang.T(name), cardTitle);
        Gui.Label(new Rect(room.X + 30, room.Y + 64, 480, 68), LXLang.T(about), cardAbout);
        if (Carried(category) is { Length: > 0 } value)
            Gui.Label(new Rect(room.X + 30, room.Bottom - 46, 480, 36), "▸ " + value, goldLeft);
        Gui.Label(new Rect(room.X + 500, room.Y, 50, room.Height), "›", cardTitle);
    }

    string Carried(string category) => category switch
    {
        "RIFLES" => LXWeaponList.Get(LXLocker.EquippedWeapon(side, primary: true))?.Name ?? "",
        "UNIFORMS" => LXLang.T(LXFactions.TeamNames[side]),
        "DRONES" => LXLang.T(LXLocker.EquippedDrone().Name),
        _ => "",
    };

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
        var x = room.X;
        var y = room.Y;
        var half = (room.Width - 20) / 2;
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
