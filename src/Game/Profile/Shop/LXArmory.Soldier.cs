namespace Lorvex;

/// <summary>His soldier's look, put together before a mirror. What he doesn't own he can try on; the price stands beside it.</summary>
public sealed partial class LXArmory
{
    const float SlotHigh = 70, Arrow = 64, Mirror = 560;

    int group;

    /// <summary>What he tries on and hasn't got.</summary>
    (LXLook.Slot Slot, int Variant)? tried;

    void TryOn((LXLook.Slot Slot, int Variant)? what)
    {
        tried = what;
        (LXLook.TryKey, LXLook.TryVal, LXLook.TryTeam) = what is { } now ? (now.Slot.Key, now.Variant, side) : (null, -1, -1);
    }

    void DrawSoldier(Rect room)
    {
        var groups = LXLook.Slots(side).Select(static slot => slot.Group).Distinct().ToArray();
        group = Math.Min(group, groups.Length - 1);
        var (inner, y) = (room.Width - Mirror - 40, room.Y + SlotHigh + 24);
        Tabs(new Rect(room.X, room.Y, inner, SlotHigh), groups, group, to =>
        {
            group = to;
            TryOn(null);
        });
        foreach (var slot in LXLook.Slots(side))
        {
            if (slot.Group != groups[group]) continue;
            DrawSlot(new Rect(room.X, y, inner, SlotHigh), slot);
            y += SlotHigh + Gap;
        }
        LXTap.Button(new Rect(room.X, room.Bottom - 72, 300, 64), "AS ISSUED", plain, () =>
        {
            TryOn(null);
            foreach (var slot in LXLook.Slots(side)) LXLook.Set(side, slot.Key, -1);
        });
        LXPreview.Draw(new Rect(room.Right - Mirror, room.Y, Mirror, room.Height), side);
    }

    void DrawSlot(Rect room, LXLook.Slot slot)
    {
        const float price = 220;
        var trying = tried is { } what && what.Slot == slot ? what.Variant : -1;
        var now = trying >= 0 ? trying : LXLook.Value(side, slot.Key);
        var name = room.Width * 0.3f;
        Gui.Label(room with { Width = name }, LXLang.T(slot.Title), small);
        var choice = new Rect(room.X + name + Arrow + 4, room.Y, room.Width - name - 2 * Arrow - 8 - price - Gap, room.Height);
        LXTap.Button(new Rect(room.X + name, room.Y, Arrow, room.Height), "<", plain, () => Next(-1));
        LXTap.Button(choice, Said(slot.Label(now)), plain, () => Next(1));
        LXTap.Button(new Rect(choice.Right + 4, room.Y, Arrow, room.Height), ">", plain, () => Next(1));
        if (trying >= 0 && LXBravo.Find(LXLook.ItemId(side, slot.Key, trying)) is { } item)
            LXTap.Button(new Rect(room.Right - price, room.Y, price, room.Height), LXBravo.PriceLabel(item), chosen, () =>
            {
                if (!LXBravo.Buy(item)) Say(LXLang.T(LXBravo.FailText));
                else Wear(trying);
            });

        void Next(int step)
        {
            var next = slot.Next(now, step);
            if (LXLook.Owns(side, slot, next)) Wear(next);
            else TryOn((slot, next));
        }

        void Wear(int variant)
        {
            TryOn(null);
            LXLook.Set(side, slot.Key, variant);
        }
    }

    readonly Dictionary<string, string> labels = [];
    int labelsIn;

    /// <summary>"Helmet A": the letter stays.</summary>
    string Said(string text)
    {
        if (labelsIn != LXLang.Lang) labels.Clear();
        labelsIn = LXLang.Lang;
        if (labels.TryGetValue(text, out var known)) return known;
        var end = text.LastIndexOf(' ');
        return labels[text] = end > 0 && text.Length - end <= 3 ? $"{LXLang.T(text[..end])}{text[end..]}" : LXLang.T(text);
    }
}
