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

/// <summary>What soldiers get who never chose: their squad's cloth, badge, helmet and pouches. Each has his own mask.</summary>
static class Issue
{
    /// <summary>As look codes, by side and squad.</summary>
    static readonly Dictionary<string, int>[][] squads =
    [
        [
            LXLook.Parse("patch=1;helm=4;pouch=4"),
            LXLook.Parse("patch=2;cam_top=1;cam_pants=1;cam_vest=1;cam_helm=1;cam_bala=1;helm=1;pouch=0"),
            LXLook.Parse("helm=2;pouch=7"),
        ],
        [LXLook.Parse("patch=0;helmet=0;front=0"), LXLook.Parse("patch=1;helmet=1;front=1")],
    ];

    // How many masks each side has for those who never chose, and one in how many Russians wears moss.
    static readonly int[] masks = [4, 5];
    const int InMoss = 3;

    // What of a look goes with another squad's jacket, trousers, vest and helmet.
    static readonly string[] jacket = ["patch", "cam_top"], trousers = ["cam_pants"], vest = ["pouch", "front"],
        helmet = ["helm", "helmet"];

    /// <param name="number">The same for everybody who sees him.</param>
    public static Dictionary<string, int> To(LXOutfit outfit, int number)
    {
        var side = Math.Clamp(outfit.Side, 0, 1);
        var taste = new Taste(number);
        var look = new Dictionary<string, int> { ["belt"] = 0, ["bala"] = taste.Of(masks[side]) };
        // another squad's jacket brings its cloth for everything, and its badge
        Take(look, side, outfit.Top, [.. jacket, .. trousers, "cam_vest", "cam_helm", "cam_bala"]);
        Take(look, side, outfit.VestSquad, vest);
        Take(look, side, outfit.HelmetSquad, helmet);
        if (side == 1 && taste.Of(InMoss) == 0) look["cam"] = 1;

        // he asked for another cut
        if (outfit.ShirtStyle == 1) look["top"] = 1;
        if (outfit.PantsStyle > 0) look["pants"] = side == 0 ? Math.Min(outfit.PantsStyle, 2) : outfit.PantsStyle == 1 ? 1 : 0;
        if (outfit.VestStyle > 0) look[side == 0 ? "pouch" : "front"] = Math.Min(outfit.VestStyle - 1, 7);
        return look;
    }

    /// <summary>A player's own look; where it says nothing, what he took at the crate of another squad's.</summary>
    public static IReadOnlyDictionary<string, int> With(IReadOnlyDictionary<string, int> own, LXOutfit outfit)
    {
        if (outfit.AsIssued) return own;
        var side = Math.Clamp(outfit.Side, 0, 1);
        var look = new Dictionary<string, int>(own);
        if ((outfit.Jacket & 3) > 0) Take(look, side, outfit.Top, jacket);
        if ((outfit.Jacket >> 4 & 3) > 0) Take(look, side, outfit.Pants, trousers);
        if ((outfit.Vest & 15) > 0) Take(look, side, outfit.VestSquad, vest);
        if (outfit.Helmet > 0) Take(look, side, outfit.HelmetSquad, helmet);
        return look;
    }

    static void Take(Dictionary<string, int> look, int side, int squad, string[] keys)
    {
        foreach (var key in keys)
            if (squads[side][squad].TryGetValue(key, out var variant))
                look.TryAdd(key, variant);
    }
}
