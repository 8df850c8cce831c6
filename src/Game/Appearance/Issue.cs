namespace Lorvex;

/// <summary>
/// A soldier's number, written with digits of any size: each of them decides something about him. Neighbours differ in most of
/// them, and everybody who knows his number sees the same man.
/// </summary>
struct Taste(int number)
{
    ulong rest = Mixed((ulong)(uint)number + 1);

    // one to one: two numbers never become the same
    static ulong Mixed(ulong x)
    {
        x *= 0x9E3779B97F4A7C15;
        x = (x ^ x >> 32) * 0xD6E8FEB86659FD93;
        return x ^ x >> 32;
    }

    public int Of(int count)
    {
        var digit = (int)(rest % (ulong)count);
        rest /= (ulong)count;
        return digit;
    }
}

/// <summary>What soldiers get who never chose: their squad's cloth, badge and helmet; the rest each has put together for himself.</summary>
static class Issue
{
    /// <summary>As look codes, by side and squad.</summary>
    static readonly Dictionary<string, int>[][] squads =
    [
        [LXLook.Parse("patch=1;helm=4;pouch=4"), LXLook.Parse("patch=2;cam_top=1;helm=1;pouch=0"), LXLook.Parse("helm=2;pouch=7")],
        [LXLook.Parse("patch=0;helmet=0;front=0"), LXLook.Parse("patch=1;helmet=1;front=1")],
    ];

    /// <summary>His squad's, but nobody would see white on a snow suit.</summary>
    public static Color Tape(int side, int squad, bool winter) => winter && side == 1
        ? LXLook.TapeColorFor(side, 1) : LXFactions.Squad(side, squad).Color;

    /// <param name="number">The same for everybody who sees him.</param>
    public static Dictionary<string, int> To(LXOutfit outfit, int number, bool winter)
    {
        var side = Math.Clamp(outfit.Side, 0, 1);
        var taste = new Taste(number);
        // another squad's jacket brings its cloth and badge, another's vest its pouches
        var look = new Dictionary<string, int>();
        Take(outfit.Top, "cam_top", "patch");
        Take(outfit.VestSquad, "pouch", "front");
        Take(outfit.HelmetSquad, "helm", "helmet");

        foreach (var slot in LXLook.Slots(side))
            if (slot.Issued is { Length: > 0 } issued && issued[taste.Of(issued.Length)] is >= 0 and var variant)
                look[slot.Key] = variant;
        // rigs have layouts of their own and nothing but straps behind, and one bag in six is on a back
        if (side == 1 && look["vest"] > 2)
        {
            look["front"] = 12 + taste.Of(10);
            look["back"] = 0;
        }
        if (taste.Of(6) == 0)
        {
            look["pack"] = 1;
            look["back"] = 0;
        }
        // two in three have something white
        if (winter && taste.Of(3) > 0)
        {
            look["cam_top"] = LXLook.Snow;
            if (taste.Of(2) == 0) look["cam_pants"] = LXLook.Snow;
            else if (side == 0) look["cam_pants"] = 0;
        }

        // he asked for another cut
        if (outfit.ShirtStyle > 0) look["top"] = outfit.ShirtStyle == 1 ? 1 : 0;
        if (outfit.PantsStyle > 0) look["pants"] = outfit.PantsStyle;
        if (outfit.VestStyle > 0) look[side == 0 ? "pouch" : "front"] = Math.Min(outfit.VestStyle - 1, 7);
        return look;

        void Take(int squad, params ReadOnlySpan<string> keys)
        {
            foreach (var key in keys)
                if (squads[side][squad].TryGetValue(key, out var variant))
                    look[key] = variant;
        }
    }
}
