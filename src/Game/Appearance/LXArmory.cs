/*
 * Draws the window in which the player picks clothes piece by piece, or rifles, and handles its
 * taps. There are two ways in: Open and OpenAt raise a flag for the menu, while AtCrate switches
 * the battle's screen, and DrawGui draws if either holds. Clothes go straight to LXLook and rifles
 * to LXBravo, and the next drawing reads them back from there, so nothing waits here to be
 * confirmed. The side chosen decides which slots and rifles are listed.
 */
namespace Lorvex;

/// <summary>
/// Here the player puts his soldier's look together before a mirror: in the menu for each side, at a supply crate for the one he is
/// on. Nothing is sold yet: whatever is there can be worn.
/// </summary>
[NoLayoutPass]
public sealed class LXArmory : Component
{
    /// <summary>
    /// In units of a screen that is 1080 high, whatever its real size.
    /// </summary>
    const float Wide = 1500, Edge = 44, Gap = 12, High = 70, Arrow = 64, Mirror = 500;

    static readonly Style
        title = new() { Font = LXUiSkin.FontBold, Size = 48, Text = Color.White, Align = Align.MiddleLeft },
        head = new() { Font = LXUiSkin.FontBold, Size = 22, Text = LXUiSkin.Muted, Align = Align.MiddleLeft },
        plain = LXButtons.Plain,
        chosen = LXButtons.Chosen;

    static LXArmory? inst;

    bool open;
    /// <summary>
    /// The side is 0 or 1; the group is an index into the groups of that side's slots, and stays as
    /// it was when the window is opened again.
    /// </summary>
    int side, group;
    string category = "UNIFORMS";

    /// <summary>
    /// True for the menu's window only: AtCrate doesn't raise the flag.
    /// </summary>
    public static bool IsOpen => inst && inst!.open;

    public static void Open() => Open(Math.Clamp(Prefs.GetInt("lx.off.team"), 0, 1));

    public static void Open(int side) => OpenAt(side, "UNIFORMS");

    /// <summary>On the page of one kind of things, as the catalogue names it.</summary>
    public static void OpenAt(int side, string category)
    {
        (Find().open, inst!.side, inst.category) = (true, Math.Clamp(side, 0, 1), category);
        LXUiSound.Open();
    }

    /// <summary>In a battle: what he chooses is on him at once.</summary>
    public static void AtCrate()
    {
        // Find comes first because it also makes the component that draws the Clothes screen.
        // Without a possessed soldier it is side 0.
        Find().side = Math.Clamp(LXBattle.Instance?.Possessed?.Team ?? 0, 0, 1);
        LXScreens.Show(LXScreens.Screen.Clothes);
    }

    /// <summary>
    /// Made at first use and kept. OpenAt relies on this call having set inst before it touches the
    /// other fields.
    /// </summary>
    static LXArmory Find() => inst ? inst : inst = new Node("LX armory").Keep().Add<LXArmory>();

    static bool InBattle => LXScreens.Now == LXScreens.Screen.Clothes;

    void Close()
    {
        // Asked before anything changes, since InBattle follows from the screen shown. From a
        // crate he returns to his loadout; in the menu lowering the flag is enough.
        if (InBattle) LXScreens.Show(LXScreens.Screen.Loadout);
        open = false;
        LXUiSound.Back();
    }

    protected override void Frame()
    {
        // the battle doesn't wait for who changes his clothes
        if (LXNet.InBattle && !LXBunker.On) open = false;
        if (!open || !LXTouch.GetKeyDown(Key.Escape)) return;
        LXTouch.Take(Key.Escape);
        Close();
    }

    protected override void DrawGui()
    {
        if (!open && !InBattle || LXLoader.Busy) return;
        Gui.Depth = -100;
        var width = Gui.ScaleTo(1080);
        Gui.Backdrop(LXUiSkin.OverMenu);
        var panel = new Rect((width - MathF.Min(width - 40, Wide)) / 2, 30, MathF.Min(width - 40, Wide), 1020);
        Gui.Fill(panel, LXUiSkin.Bg);
        Gui.Fill(panel with { Width = 6 }, LXUiSkin.Olive);

        // Three edges: left, right, and between the slots and the mirror. A panel of 1500 leaves
        // 1500 - 132 - 500 = 868 for the slots.
        var (x, y, inner) = (panel.X + Edge, panel.Y + 28, panel.Width - 3 * Edge - Mirror);
        Gui.Label(new Rect(x, y, inner, 62), LXLang.T("Armory").ToUpperInvariant(), title);
        // At a crate the side is that of his soldier, so it can't be switched, and the rifles'
        // page isn't shown there either.
        if (!InBattle) Tabs(new Rect(x, y + 84, inner, High), LXFactions.TeamNames, side, to => side = to);
        if (!InBattle && category == "RIFLES")
        {
            DrawRifles(new Rect(x, y + 84 + High + Gap, panel.Right - Edge - x, panel.Bottom - 110 - y - 84 - High - Gap));
            LXTap.Button(new Rect(panel.X + Edge, panel.Bottom - 92, 240, 64), "BACK", plain, Close);
            return;
        }
        var groups = LXLook.Slots(side).Select(static slot => slot.Group).Distinct().ToArray();
        Tabs(new Rect(x, y + 84 + High + Gap, inner, High), groups, group, to => group = to);

        // The same at a crate, where the row for the sides stays empty: the groups and slots don't
        // move up.
        y += 84 + 2 * (High + Gap) + 16;
        foreach (var slot in LXLook.Slots(side))
        {
            if (slot.Group != groups[group]) continue;
            DrawSlot(new Rect(x, y, inner, High), slot);
            y += High + Gap;
        }
        LXTap.Button(new Rect(x, panel.Bottom - 92, 240, 64), "BACK", plain, Close);
        LXTap.Button(new Rect(x + 240 + Gap, panel.Bottom - 92, 300, 64), "AS ISSUED", plain, () =>
        {
            // Clears the slots of all groups on this side, not just those of the group on show.
            foreach (var slot in LXLook.Slots(side)) LXLook.Set(side, slot.Key, -1);
        });
        LXPreview.Draw(new Rect(panel.Right - Edge - Mirror, panel.Y + 28, Mirror, panel.Height - 56), side);
    }

    // ---- rifles: who owns one takes it, else he buys it ----

    Vector2 scroll;

    void DrawRifles(Rect room)
    {
        const float Card = 150;
        const int Across = 4;
        // A rifle is listed if its Side is 0 or this side's number plus one; one that he owns is
        // listed on either side. Catalogue rows whose weapon is unknown drop out, so the lookup
        // while drawing finds each of them.
        var rifles = LXBravo.Catalog.Where(row => row.Cat == "RIFLES" && LXWeaponList.Get(row.Weapon) is { } known
            && (known.Side == 0 || known.Side == side + 1 || LXBravo.Owns(row.Id))).ToArray();
        // Four cards with three gaps fill the width less 24: for 1412 each step is 350, a card
        // 338, and the last one ends at 1388.
        var each = (room.Width - 24 + Gap) / Across;
        // Rows are rounded up: nine rifles make (9 + 3) / 4 = 3.
        var list = new Rect(0, 0, room.Width - 24, (rifles.Length + Across - 1) / Across * (Card + Gap));
        using (Gui.Scroll(room, ref scroll, list.Size))
            for (var i = 0; i < rifles.Length; i++)
            {
                // A copy for the tap's action: i is shared by all rounds of the loop and will have
                // moved on when the action runs.
                var rifle = rifles[i];
                LXCards.Draw(new Rect(i % Across * each, i / Across * (Card + Gap), each - Gap, Card), LXWeaponList.Get(rifle.Weapon)!,
                    pictured: true, LXBravo.Owns(rifle.Id) ? "" : LXBravo.PriceLabel(rifle), () => Take(rifle),
                        LXBravo.IsEquipped(rifle, side));
            }
    }

    void Take(LXBravo.Item rifle)
    {
        // Buying is tried only if he doesn't own it, and what he has just bought is put on with
        // the same tap.
        if (LXBravo.Owns(rifle.Id) || LXBravo.Buy(rifle)) LXBravo.Equip(rifle, side);
        else LXNotice.Show(LXBravo.FailText);
    }

    /// <summary>
    /// Labels already translated, because the slots ask for theirs at each drawing. They hold for
    /// one language, the one in saidIn.
    /// </summary>
    readonly Dictionary<string, string> said = [];
    int saidIn;

    /// <summary>"Helmet A": the letter stays.</summary>
    string Said(string label)
    {
        if (saidIn != LXLang.Lang) said.Clear();
        saidIn = LXLang.Lang;
        if (said.TryGetValue(label, out var known)) return known;
        var end = label.LastIndexOf(' ');
        // "Helmet A" has its last space at 6 and a length of 8: a tail of 2, so only "Helmet" is
        // translated. With a tail longer than 3, space included, or without a space, the whole
        // label is.
        return said[label] = end > 0 && label.Length - end <= 3 ? $"{LXLang.T(label[..end])}{label[end..]}" : LXLang.T(label);
    }

    static void Tabs(Rect room, string[] names, int now, Action<int> choose)
    {
        // The gaps lie only between the tabs: two in 868 are 428 wide each, with 12 between them.
        var each = (room.Width + Gap) / names.Length - Gap;
        for (var i = 0; i < names.Length; i++)
        {
            var choice = i;
            LXTap.Button(new Rect(room.X + i * (each + Gap), room.Y, each, room.Height), names[i],
                i == now ? chosen : plain, () => choose(choice));
        }
    }

    void DrawSlot(Rect room, LXLook.Slot slot)
    {
        var now = LXLook.Value(side, slot.Key);
        var name = room.Width * 0.36f;
        Gui.Label(room with { Width = name }, LXLang.T(slot.Title), head);
        LXTap.Button(new Rect(room.X + name, room.Y, Arrow, room.Height), "<", plain, () => Next(-1));
        LXTap.Button(new Rect(room.X + name + Arrow + 4, room.Y, room.Width - name - 2 * Arrow - 8, room.Height),
            Said(slot.Label(now)), plain, () => Next(1));
        LXTap.Button(new Rect(room.Right - Arrow, room.Y, Arrow, room.Height), ">", plain, () => Next(1));

        // Steps from the value read at this drawing, and a tap on the label does the same as the
        // right arrow.
        void Next(int step) => LXLook.Set(side, slot.Key, slot.Next(now, step));
    }
}
