namespace Lorvex;

/// <summary>
/// What soldiers of each side can wear. A look is a choice from these slots: a slot's key and the number of a variant for each,
/// short enough to travel to everybody as text (LXLook.Code.cs). What the player chose for himself stands in LXLook.Own.cs.
/// </summary>
public static partial class LXLook
{
    /// <summary>One thing to choose.</summary>
    /// <param name="Group">The page that offers it.</param>
    /// <param name="Labels">Its variants, as they are offered.</param>
    /// <param name="Base">Worn by whoever never chose, and always free.</param>
    /// <param name="Price">Of each other variant, unless <paramref name="Prices"/> says otherwise.</param>
    /// <param name="Like">Who chose nothing here wears the same as there, if there is such a thing.</param>
    /// <param name="Numbers">By which players store and send each of them; none: its place.</param>
    public sealed record Slot(string Group, string Key, string Title, string[] Labels, int Base = 0, int Price = 0,
        int[]? Prices = null, string? Like = null, int[]? Numbers = null)
    {
        public int Cost(int variant) => variant < 0 || variant == Base ? 0 : Prices != null && variant < Prices.Length
            ? Prices[variant] : Price;

        public bool Has(int variant) => PlaceOf(variant) >= 0;
        public string Label(int variant) => Labels[PlaceOf(variant)];

        /// <summary>Whoever leafs through them begins again after the last one.</summary>
        public int Next(int variant, int step) => At((PlaceOf(variant) + step + Labels.Length) % Labels.Length);

        public int At(int place) => Numbers == null ? place : Numbers[place];

        int PlaceOf(int variant) => Numbers != null ? Array.IndexOf(Numbers, variant) : variant < Labels.Length ? variant : -1;
    }

    // ---- tape ----

    public static readonly (string Name, Color Color)[] Tapes =
    [
        ("Yellow", new(0.95f, 0.82f, 0.08f)), ("Blue", new(0.12f, 0.42f, 0.90f)), ("Green", new(0.20f, 0.78f, 0.25f)),
        ("Red", new(0.85f, 0.12f, 0.10f)),
        ("White", new(0.93f, 0.93f, 0.90f)), ("Orange", new(0.98f, 0.50f, 0.08f)), ("Pink", new(0.95f, 0.40f, 0.70f)),
        ("Black", new(0.08f, 0.08f, 0.08f)),
    ];

    /// <summary>The tapes of each side, as places in <see cref="Tapes"/>.</summary>
    static readonly int[][] sideTapes = [[0, 1, 2], [4, 3]];

    /// <summary>Which limbs each variant of "tm" tapes: 1 left arm, 2 right arm, 4 left leg, 8 right leg.</summary>
    public static readonly int[] MaskPresets = [15, 3, 12, 9, 6, 1, 2, 4, 8, 5, 10];

    public static Color TapeColorFor(int side, int variant)
    {
        var tapes = sideTapes[Side(side)];
        return Tapes[tapes[Math.Clamp(variant, 0, tapes.Length - 1)]].Color;
    }

    /// <summary>0 around the helmet, 1 along its middle, 2 two strips on top, 3 none. Side 1 wears no two strips.</summary>
    public static int HelmStyleOf(int side, int variant) => side == 1 && variant > 1 ? 3 : variant;

    public static string MaskName(int mask)
    {
        string[] limbs = ["left arm", "right arm", "left leg", "right leg"];
        if ((mask & 15) is 0 or 15) return "Both arms + both legs";
        if (mask is 3 or 12) return mask == 3 ? "Both arms" : "Both legs";
        var names = string.Join(" + ", limbs.Where((_, i) => (mask & 1 << i) != 0));
        return char.ToUpperInvariant(names[0]) + names[1..];
    }

    /// <summary>Snow suits are bleached from the usual cloth of each side; the names of their pictures end so.</summary>
    public static readonly string[] UnderSnow = ["mm14", "emr"];

    public const string SnowEnding = "_snow";

    // ---- the catalogue ----

    /// <summary>Layouts of the pouches on side 0's vests.</summary>
    internal const string PouchLetters = "ABCDEFGKLM";

    /// <summary>What a piece can be made of.</summary>
    /// <param name="Number">Players have stored it: it stays, wherever a cloth stands here. A new one takes the next that is free.</param>
    /// <param name="Cloth">As in the names of pictures; none: as the rest of the suit.</param>
    readonly record struct Camo(int Number, string Label, string Cloth);

    /// <summary>The number of snow suits, on both sides.</summary>
    internal const int Snow = 3;

    static readonly Camo[][] camos =
    [
        [new(0, "MM14 (pixel)", "mm14"), new(1, "Multicam", "mc"), new(2, "Khaki", "khaki"), new(Snow, "Winter (snow)", "snow")],
        [new(0, "Same as CAMO", ""), new(1, "EMR", "emr"), new(2, "Moss", "moss"), new(Snow, "Winter (snow)", "snow")],
    ];

    internal static string ClothOf(int side, int number) => Array.Find(camos[side], camo => camo.Number == number).Cloth ?? "";

    /// <param name="snow">It is also made for winter.</param>
    static Slot InCamo(int side, string group, string key, string title, int price = 0, bool snow = false)
    {
        var all = Array.FindAll(camos[side], camo => snow || camo.Number != Snow);
        // the usual cloths of side 1 are free
        return new(group, key, title, [.. all.Select(static camo => camo.Label)], 0, price, side == 1 && snow ? [0, 0, 0, 200] : null,
            side == 0 && key != "cam_top" ? "cam_top" : null, [.. all.Select(static camo => camo.Number)]);
    }

    static readonly string[] noYes = ["No", "Yes"], yesNo = ["Yes", "No"];

    static IEnumerable<string> Numbered(string name, int count) => Enumerable.Range(1, count).Select(i => $"{name} {i}");

    static Slot Patch(string key, string on) => new("PATCHES", key, $"PATCH ON {on}", yesNo);

    static IEnumerable<Slot> Tape(int side, params string[] helmet) =>
    [
        new("TAPE", "tm", "TAPE · ARMS / LEGS", [.. MaskPresets.Select(MaskName)]),
        new("TAPE", "th", "TAPE · HELMET", helmet),
        new("TAPE", "tc", "TAPE COLOUR", [.. sideTapes[side].Select(tape => Tapes[tape].Name)]),
    ];

    static readonly Slot[][] slots =
    [
        [
            new("UNIFORM", "top", "JACKET", ["Combat shirt A", "Combat shirt B"], 0, 150),
            InCamo(0, "UNIFORM", "cam_top", "JACKET CAMO", 200, snow: true),
            new("UNIFORM", "pants", "TROUSERS", ["Trousers A", "Trousers B (knee pads)", "Trousers C", "Trousers D"], 0,
                120, [0, 180, 120, 120]),
            InCamo(0, "UNIFORM", "cam_pants", "TROUSERS CAMO", 200, snow: true),
            new("UNIFORM", "gloves", "GLOVES", ["Tactical gloves", "Assault gloves", "Fingerless gloves", "No gloves"],
                0, 60, [0, 60, 60, 0]),
            new("VEST", "vest", "PLATE CARRIER", ["Plate carrier", "No plate carrier"]),
            InCamo(0, "VEST", "cam_vest", "CARRIER CAMO", 200),
            new("VEST", "pouch", "VEST POUCHES", [.. PouchLetters.Select(letter => $"Pouch layout {letter}"), "No pouches"], 0, 200,
                [0, 200, 250, 150, 250, 150, 200, 250, 250, 150, 0]),
            new("VEST", "akmag", "AK MAGAZINES IN POUCHES", noYes, 0, 100),
            new("VEST", "belt", "BATTLE BELT", ["Belt A", "Belt B", "Belt C", "Belt D", "Plain belt", "No belt"], 4, 150,
                [150, 150, 150, 150, 0, 0]),
            new("VEST", "groin", "DROP POUCH", ["None", "Drop pouch"], 0, 80),
            new("VEST", "radio", "RADIO SPEAKER", noYes, 0, 80),
            new("HEAD", "helm", "HELMET", ["Helmet A", "Helmet B", "Helmet C", "Helmet D", "Helmet + camo cover", "Cap A", "Cap B",
                "No helmet"], 0, 150, [0, 150, 150, 150, 200, 80, 80, 0]),
            InCamo(0, "HEAD", "cam_helm", "HELMET CAMO", 150),
            new("HEAD", "headset", "HEADSET", ["None", "Headset A", "Headset B", "Headset C", "Headset D"], 0, 150),
            new("HEAD", "glasses", "GLASSES", ["None", "Ballistic A", "Ballistic B", "Ballistic C", "Ballistic D", "Tactical"], 0, 80),
            new("HEAD", "bala", "BALACLAVA", ["Balaclava A", "Balaclava B", "Balaclava C", "Balaclava D", "No balaclava"],
                0, 50, [0, 50, 50, 50, 0]),
            InCamo(0, "HEAD", "cam_bala", "BALACLAVA COLOUR", 60),
            new("PATCHES", "patch", "PATCH", ["Ukraine flag", "Azov", "International Legion", "No patches"], 0, 100, [0, 100, 100, 0]),
            Patch("patch_arm", "SLEEVES"), Patch("patch_vest", "VEST"), Patch("patch_helm", "HELMET"),
            .. Tape(0, "Around the helmet", "Centre strip", "Two strips on top", "None"),
        ],
        [
            new("UNIFORM", "cam", "CAMO", ["EMR (digital flora)", "Moss"], 0, 250),
            InCamo(1, "UNIFORM", "cam_top", "JACKET CAMO", snow: true),
            InCamo(1, "UNIFORM", "cam_pants", "TROUSERS CAMO", snow: true),
            new("UNIFORM", "top", "JACKET", ["Field jacket 1", "Field jacket 2"], 0, 150),
            new("UNIFORM", "pants", "TROUSERS", ["Trousers 1", "Trousers 2", "Trousers 3 (in boots)", "Trousers 4 (in boots)"], 0, 120),
            new("UNIFORM", "gloves", "GLOVES", ["Tactical gloves", "Assault gloves", "Leather gloves", "No gloves"], 0, 60, [0, 60, 60, 0]),
            new("VEST", "vest", "VEST", ["Plate carrier 1", "Plate carrier 2", "Light armour", "Chest rig 1", "Chest rig 2", "No vest"], 0,
                250, [0, 250, 150, 200, 200, 0]),
            new("VEST", "front", "FRONT POUCHES", [.. Numbered("Front layout", 12), .. Numbered("Rig layout", 10), "No pouches"], 0, 200,
                [0, 200, 200, 250, 250, 200, 200, 250, 150, 250, 200, 200, 250, 250, 250, 250, 200, 200, 200, 250, 250, 250, 0]),
            new("VEST", "back", "BACK POUCHES", ["None", .. Numbered("Back layout", 12)], 0, 150),
            new("VEST", "groin", "GROIN POUCHES", ["None", "Groin protector", "Groin pouch 1", "Groin pouch 2 (radio)",
                "Groin pouch 3 (radio)"], 0, 100, [0, 80, 100, 120, 120]),
            InCamo(1, "VEST", "cam_vest", "VEST & POUCHES CAMO"),
            new("HEAD", "helmet", "HELMET", ["Helmet with EMR cover", "Bare green helmet", "No helmet"], 1, 200, [200, 0, 0]),
            InCamo(1, "HEAD", "cam_helm", "HELMET COVER CAMO"),
            new("HEAD", "headset", "HEADSET", ["None", "Headset"], 0, 150),
            new("HEAD", "bala", "BALACLAVA", [.. Numbered("Balaclava", 5), "No balaclava"], 0, 50, [0, 50, 50, 50, 50, 0]),
            new("PATCHES", "patch", "PATCH", ["VDV (airborne)", "Army", "No patches"], 1, 150, [150, 0, 0]),
            Patch("patch_arm", "SLEEVES"), Patch("patch_vest", "VEST"),
            .. Tape(1, "Around the helmet", "Centre strip", "None"),
        ],
    ];

    static int Side(int side) => Math.Clamp(side, 0, 1);

    public static Slot[] Slots(int side) => slots[side == 1 ? 1 : 0];

    public static Slot? Find(int side, string key) => Array.Find(Slots(side), slot => slot.Key == key);

    /// <summary>What somebody with this look wears there.</summary>
    public static int Variant(int side, IReadOnlyDictionary<string, int> look, string key)
    {
        var slot = Find(side, key)!;
        if (look.TryGetValue(key, out var chosen) && slot.Has(chosen)) return chosen;
        return slot.Like != null && Variant(side, look, slot.Like) is var same && slot.Has(same) ? same : slot.Base;
    }
}
