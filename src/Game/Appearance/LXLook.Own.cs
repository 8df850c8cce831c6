namespace Lorvex;

/// <summary>What the player himself wears on each side: his choices, what he tries on, and what he owns.</summary>
public static partial class LXLook
{
    sealed class Wardrobe
    {
        public string? Code;
        public Dictionary<string, int> Look = [];
    }

    static readonly Wardrobe[] own = [new(), new()];

    /// <summary>Rises with every change: who shows the player's soldier looks whether he has changed.</summary>
    public static int Version { get; private set; }

    // Tried on before a mirror, not worn; none: -1.
    public static string? TryKey;
    public static int TryVal = -1, TryTeam = -1;

    static string PrefKey(int side) => $"lx.look.{Side(side)}";

    /// <summary>Read anew when the stored one has changed: a profile may have been restored.</summary>
    static Dictionary<string, int> Local(int side)
    {
        var mine = own[Side(side)];
        var code = Prefs.GetString(PrefKey(side));
        if (mine.Code == code) return mine.Look;
        mine.Code = code;
        mine.Look = Parse(code);
        Version++;
        return mine.Look;
    }

    /// <summary>-1: he never chose.</summary>
    public static int Get(int side, string key) => Local(side).TryGetValue(key, out var variant) ? variant : -1;

    /// <summary>The variant that he wears.</summary>
    public static int Value(int side, string key) => Variant(side, Local(side), key);

    /// <summary>Below 0: as usual again.</summary>
    public static void Set(int side, string key, int variant)
    {
        var look = Local(side);
        if (variant < 0) look.Remove(key);
        else look[key] = variant;
        own[Side(side)].Code = Encode(look);
        Prefs.SetString(PrefKey(side), own[Side(side)].Code!);
        Prefs.Save();
        Version++;
    }

    /// <summary>As others are told.</summary>
    public static string Code(int side) => Encode(Whole(side));

    /// <summary>As a mirror shows it.</summary>
    public static Dictionary<string, int> PreviewLook(int side)
    {
        var look = Whole(side);
        if (TryKey != null && TryTeam == side && TryVal >= 0) look[TryKey] = TryVal;
        return look;
    }

    static Dictionary<string, int> Whole(int side) => new(Local(side)) { ["v"] = 1 };

    // ---- the shop ----

    public static string ItemId(int side, string key, int variant) => $"lk:{Side(side)}:{key}:{variant}";

    public static bool Owns(int side, Slot slot, int variant) => slot.Cost(variant) < 1
        || LXCatalog.Bought(ItemId(side, slot.Key, variant));

    public static IEnumerable<LXCatalog.Item> ForSale() =>
        from side in (int[])[0, 1]
        from slot in Slots(side)
        from variant in Enumerable.Range(0, slot.Pieces.Length).Select(slot.At)
        where slot.Cost(variant) > 0
        select new LXCatalog.Item(ItemId(side, slot.Key, variant), slot.Get(variant).Label, "LOOK", slot.Cost(variant), Team: side);

    /// <summary>"HELMET : Helmet B": a variant's name alone doesn't say what it is of.</summary>
    public static string Describe(LXCatalog.Item item) =>
        item.Id.Split(':') is ["lk", var side, var key, _] && Find(int.Parse(side), key) is { } slot
            ? $"{LXLang.T(slot.Title)} : {LXLang.Variant(item.Name)}"
            : item.Words != "" ? LXLang.T(item.Words, LXLang.T(LXFactions.Squad(item.Team, item.Squad).Name)) : LXLang.T(item.Name);
}
