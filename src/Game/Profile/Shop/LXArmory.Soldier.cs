namespace Lorvex;

/// <summary>
/// His soldier's look: what can be chosen, its variants, and he himself in them. What the player doesn't own he can try on, and buy.
/// </summary>
public sealed partial class LXArmory
{
    const float SlotsWide = 450;
    const float SlotStep = 98;
    const float VariantsWide = 520;
    const float VariantStep = 82;
    const float GroupHigh = 46;

    static readonly Color variantGround = new(0.12f, 0.13f, 0.12f);

    static readonly Style slotTitle = small with { Wrap = false, Clip = true }, slotWorn = label with { Wrap = false, Clip = true };

    /// <summary>The key of what is being chosen.</summary>
    string slotKey = "";

    Vector2 slotScroll, variantScroll;

    /// <summary>What he tries on and hasn't got.</summary>
    (LXLook.Slot Slot, int Variant)? tried;

    void TryOn((LXLook.Slot Slot, int Variant)? what)
    {
        tried = what;
        (LXLook.TryKey, LXLook.TryVal, LXLook.TryTeam) = what is { } now ? (now.Slot.Key, now.Variant, side) : (null, -1, -1);
    }

    void Wear(LXLook.Slot slot, int variant)
    {
        TryOn(null);
        LXLook.Set(side, slot.Key, variant);
    }

    void DrawSoldier(Rect room)
    {
        room = DrawHead(room);
        var slots = LXLook.Slots(side);
        var slot = LXLook.Find(side, slotKey) ?? slots[0];
        DrawSlots(room with { Width = SlotsWide }, slots, slot);
        DrawVariants(room with { X = room.X + SlotsWide + 20, Width = VariantsWide }, slot);
        const float aside = SlotsWide + VariantsWide + 40;
        DrawMan(room with { X = room.X + aside, Width = room.Width - aside });
    }

    /// <summary>Under headings: uniform, head, vest, tape.</summary>
    void DrawSlots(Rect room, LXLook.Slot[] slots, LXLook.Slot now)
    {
        Gui.Fill(room, shade);
        var wide = room.Width - 24;
        var groups = slots.Select(static slot => slot.Group).Distinct().Count();
        using var _ = Gui.Scroll(room, ref slotScroll, new Vector2(wide, slots.Length * SlotStep + groups * GroupHigh));
        var y = 0f;
        var group = "";
        foreach (var slot in slots)
        {
            if (slot.Group != group)
            {
                group = slot.Group;
                Gui.Label(new Rect(14, y + 4, wide - 16, 38), LXLang.T(group), goldLeft);
                y += GroupHigh;
            }
            LXTap.Button(new Rect(0, y, wide, 92), "", slot == now ? rowOn : row, () =>
            {
                slotKey = slot.Key;
                variantScroll = default;
                TryOn(null);
            });
            Gui.Label(new Rect(18, y + 6, wide - 30, 34), LXLang.T(slot.Title), slotTitle);
            Gui.Label(new Rect(18, y + 38, wide - 30, 48), LXLang.Variant(slot.Get(LXLook.Value(side, slot.Key)).Label), slotWorn);
            y += SlotStep;
        }
    }

    void DrawVariants(Rect room, LXLook.Slot slot)
    {
        Gui.Fill(room, variantGround);
        Gui.Label(new Rect(room.X + 16, room.Y + 6, room.Width - 32, 50), LXLang.T(slot.Title), label);
        var trying = tried is { } what && what.Slot == slot ? what.Variant : -1;
        var list = new Rect(room.X, room.Y + 60, room.Width, room.Height - 60 - (trying >= 0 ? 110 : 0));
        var wide = room.Width - 24;
        using (Gui.Scroll(list, ref variantScroll, new Vector2(wide, slot.Pieces.Length * VariantStep)))
            for (var i = 0; i < slot.Pieces.Length; i++)
                DrawVariant(new Rect(0, i * VariantStep, wide, 76), slot, slot.At(i), trying);
        if (trying >= 0 && LXCatalog.Find(LXLook.ItemId(side, slot.Key, trying)) is { } item)
            LXTap.Button(new Rect(room.X + 10, room.Bottom - 100, room.Width - 20, 90),
                $"{LXLang.T("BUY")} {LXLang.Variant(slot.Get(trying).Label)}  ·  {item.Price} {LXBravo.Symbol}",
                LXBravo.Balance >= item.Price ? chosen : plain, () => BuyTried(item, slot, trying));
    }

    void DrawVariant(Rect room, LXLook.Slot slot, int variant, int trying)
    {
        var worn = variant == LXLook.Value(side, slot.Key);
        var owned = LXLook.Owns(side, slot, variant);
        var cost = slot.Cost(variant);
        LXTap.Button(room, (worn ? "✔  " : "") + LXLang.Variant(slot.Get(variant).Label), worn || variant == trying ? rowOn : row, () =>
        {
            if (owned) Wear(slot, variant);
            else TryOn((slot, variant));
        });
        var status = worn ? LXLang.T("EQUIPPED") : !owned ? $"{cost} {LXBravo.Symbol}"
            : cost > 0 ? LXLang.T("OWNED") : slot.Sold ? LXLang.T("FREE") : "";
        Gui.Label(new Rect(room.Right - 170, room.Y, 160, room.Height), status, owned ? smallRight : goldRight);
    }

    void BuyTried(LXCatalog.Item item, LXLook.Slot slot, int variant)
    {
        if (!Pay(item)) return;
        Wear(slot, variant);
        Say(LXLang.T("{0} bought and equipped!", LXLang.Variant(slot.Get(variant).Label)));
    }
}
