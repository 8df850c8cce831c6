namespace Lorvex.Art;

/// <summary>What a pouch or badge lies on.</summary>
enum Worn { Carrier, Armour, Hips, Sleeve, Helmet, Cap }

/// <summary>Where it hangs: degrees around the trunk (0 ahead, to his right positive), height, metres aside; and how large it is.</summary>
readonly record struct Place(Worn On, float Around, float Height, float Aside = 0, float Size = 0.11f);

/// <param name="Piece">A row of the wardrobe.</param>
/// <param name="Bone">The joint that a stiff thing follows alone; none: it gives like cloth.</param>
/// <param name="Rigid">It follows the trunk, not the arms.</param>
/// <param name="Fingers">Of a hand only the fingers, or only the rest.</param>
sealed record Part(string Piece, string? Bone = null, Place? Hangs = null, bool Rigid = false, bool? Fingers = null)
{
    public static implicit operator Part(string piece) => new(piece);
}

/// <param name="Name">As the game dresses soldiers.</param>
/// <param name="Slot">Which picture it wears.</param>
sealed record Module(string Name, string Slot, params Part[] Parts);

/// <summary>All that soldiers of both sides can put on.</summary>
static class Modules
{
    internal static Part Head(string piece) => new(piece, "Head");
    internal static Part Rigid(string piece) => new(piece, Rigid: true);

    static readonly string[] glasses = ["", "Pair", "Visor", "Round"];

    static Module[] Ua =>
    [
        new("Head", "m_head", "head"), new("Head", "eye", Head("eyeball")),
        new("Hands", "m_arms", "hands"),
        new("ShirtA", "uv2", "shirt"),
        new("ShirtB", "uv2", "rolled"), new("ShirtB", "m_body", "forearms"),
        new("PantsA", "uv3", "trousers"), new("PantsB", "uv3", "trousers", "kneepads"), new("PantsC", "uv3", "inboots"),
        new("PantsD", "uv3", "inboots", "kneepads"),
        new("BootsA", "uv3", "boots"),
        new("GlovesA", "uv7", "gloves"), new("Gloves1A", "uv7", "gloves", "knuckles"),
        new("Gloves1B", "uv7", new Part("gloves", Fingers: false)), new("Gloves1B", "m_arms", new Part("hands", Fingers: true)),
        new("VestA", "uv4", Rigid("carrier")),
        new("DropPouch", "uv5", new Part("utility", "Hips", new(Worn.Hips, 4, 0.925f))),
        new("VestSpeakerA", "uv5", new Part("speaker", null, new(Worn.Carrier, 0, 1.380f, -0.060f, 0.02f))),
        new("HelmetA", "uv6", Head("helmet"), Head("chinstrap")), new("HelmetB", "uv6", Head("helmet"), Head("chinstrap"), Head("lamp")),
        new("HelmetC", "uv6", Head("helmet"), Head("chinstrap"), Head("nightvision")),
        new("HelmetD", "uv6", Head("helmet"), Head("cover"), Head("chinstrap"), Head("nightvision")),
        new("HelmetCoverA", "uv6", Head("cover")), new("HelmetNVGPresetC", "uv6", Head("nightvision")),
        .. new[] { "HelmetC", "HelmetD", "HelmetNVGPresetC" }.Select(static name => new Module(name, "glass", Head("nightglass"))),
        new("HatA", "uv6", Head("cap")), new("HatB", "uv6", Head("knitcap")),
        new("HeadPhonesA", "uv6", Head("cups")), new("HeadPhonesB", "uv6", Head("cups"), Head("boom")),
        new("HeadPhonesC", "uv6", Head("headset"), Head("neckband")),
        new("HeadPhonesD", "uv6", Head("headset"), Head("neckband"), Head("boom")),
        .. Each("GlassesBallistic", "ABCD", (name, i) => new(name, "uv6", Head("frame" + glasses[i]))),
        .. Each("GlassesBallistic", "ABCD", (name, i) => new(name, "glass", Head("pane" + glasses[i]))),
        new("GlassesTacticalA", "uv6", Head("goggles"), Head("gogglestrap")), new("GlassesTacticalA", "glass", Head("lens")),
        .. Masks("Balaclava", "ABCD", "uv6", "m_head"),
        new("ShirtPatchA", "patches", Badge(Worn.Sleeve, -90, 1.395f)), new("ShirtPatchB", "patches", Badge(Worn.Sleeve, -90, 1.395f)),
        new("VestPatchesA", "patches", Badge(Worn.Carrier, 0, 1.392f)),
        new("HelmetClearPatchA", "patches", Badge(Worn.Helmet, 180, 1.772f) with { Bone = "Head" }),
        new("HatPatchA", "patches", Badge(Worn.Cap, 180, 1.735f) with { Bone = "Head" }),
        new("HatPatchB", "patches", Badge(Worn.Cap, 180, 1.735f) with { Bone = "Head" }),
    ];

    static Module[] Ru =>
    [
        new("RU_Head", "mi_head", "head"), new("RU_Head", "eye", Head("eyeball")),
        new("RU_Hands", "mi_arms", "hands"),
        new("RU_Jacket_01", "jacket", "jacket"),
        new("RU_Jacket_02", "jacket", "rolledjacket"), new("RU_Jacket_02", "mi_body", "forearms"),
        new("RU_Jacket_02", "tshirt", Rigid("undershirt")),
        new("RU_Pants_01", "pants", "trousers"), new("RU_Pants_02", "pants", "trousers", "kneepads"),
        new("RU_Pants_03", "pants", "inboots"), new("RU_Pants_04", "pants", "inboots", "kneepads"),
        new("RU_Boots_03", "boots", "boots"),
        new("RU_Gloves3A", "gloves", "gloves"), new("RU_Gloves3B", "gloves", "gloves", "knuckles"), new("RU_Gloves2A", "glove2", "gloves"),
        new("RU_Vest_D_01", "vest", Rigid("armour")), new("RU_Vest_D_02", "vest", Rigid("armour"), "pauldrons"),
        new("RU_Bulletproof_01", "vest", Rigid("light")),
        new("RU_Unloading_A_01", "vest", Rigid("rig")), new("RU_Unloading_A_02", "vest", Rigid("highrig")),
        new("RU_Groin_01", "pouches", new Part("apron", "Hips", new(Worn.Hips, 0, 0.925f))),
        new("RU_Groin_D_01", "pouches", Low("u")), new("RU_Groin_D_02", "radio", Low("r")), new("RU_Groin_D_03", "pouches", Low("gg")),
        new("RU_Groin_D_03", "radio", Low("r", aside: -0.12f)),
        new("RU_Helmet_01", "mi_headgear", Head("bowl"), Head("bowlstrap")),
        new("RU_Helmet_02", "mi_headgear", Head("bowl"), Head("bowlstrap")),
        new("RU_Headphones_01", "mi_headgear_colorb", Head("headset"), Head("neckband")),
        .. Masks("RU_Balaclava_0", "12345", "mi_headgear", "mi_head"),
    ];

    // ---- masks ----

    /// <summary>One opening, an open face, two holes, drawn down, and three holes.</summary>
    static IEnumerable<Module> Masks(string name, string which, string cloth, string skin)
    {
        (string Mask, string Face)[] kinds = [("balaclava", "eyes"), ("balaclavaFace", "openface"), ("balaclavaHoles", "eyes"),
            ("balaclavaHead", "upperhead"), ("balaclavaMouth", "eyesandmouth")];
        for (var i = 0; i < which.Length; i++)
        {
            yield return new(name + which[i], cloth, kinds[i].Mask);
            yield return new(name + which[i], skin, Head(kinds[i].Face));
            yield return new(name + which[i], "eye", Head("eyeball"));
        }
    }

    static Part Badge(Worn on, float around, float height) => new("patch", null, new(on, around, height, 0, 0.035f));

    // ---- pouches ----

    /// <summary>By letter: what it is, how wide and how tall. A big M holds magazines that look out.</summary>
    static readonly Dictionary<char, (string Piece, float Wide, float Tall)> pouches = new()
    {
        ['m'] = ("magpouch", 0.083f, 0.122f), ['c'] = ("closedpouch", 0.083f, 0.150f), ['g'] = ("grenade", 0.066f, 0.105f),
        ['p'] = ("papers", 0.154f, 0.098f),
        ['u'] = ("utility", 0.154f, 0.125f), ['x'] = ("medical", 0.140f, 0.150f), ['r'] = ("radio", 0.072f, 0.115f),
    };

    /// <summary>Side by side, from his right to his left, standing on one line.</summary>
    static IEnumerable<Part> Row(string letters, Worn on, float bottom, float around = 0)
    {
        var aside = letters.Sum(letter => pouches[letter].Wide) / 2;
        foreach (var letter in letters)
        {
            var (piece, wide, tall) = pouches[letter];
            yield return new(piece, null, new(on, around, bottom + tall / 2, aside - wide / 2));
            aside -= wide;
        }
    }

    /// <summary>Before the groin, below the vest.</summary>
    static Part[] Low(string letters, float aside = 0) =>
        [.. Row(letters, Worn.Hips, 0.930f)
            .Select(part => part with { Bone = "Hips", Hangs = part.Hangs!.Value with { Aside = part.Hangs.Value.Aside + aside } })];

    /// <summary>What sticks out of the open ones.</summary>
    static IEnumerable<Part> Magazines(IEnumerable<Part> pouches) =>
        pouches.Where(pouch => pouch.Piece == "magpouch")
            .Select(pouch => new Part("magazine", null, pouch.Hangs!.Value with { Height = pouch.Hangs.Value.Height + 0.062f }));

    /// <summary>A row below, one above it, and what hangs at his right and left side.</summary>
    internal static Part[] Front(Worn on, (string Low, string High, string Right, string Left) rows)
    {
        var (low, high) = on == Worn.Carrier ? (1.104f, 1.286f) : (1.069f, 1.258f);
        return [.. Row(rows.Low, on, low), .. Row(rows.High, on, high), .. Row(rows.Right, on, low + 0.02f, 72),
            .. Row(rows.Left, on, low + 0.02f, -72)];
    }

    static readonly (string Low, string High, string Right, string Left)[] carrierFronts =
    [
        ("mmm", "p", "g", "r"), ("mmm", "gg", "x", "r"), ("ccc", "p", "g", "g"), ("mmm", "rg", "u", "g"), ("cc", "p", "x", "r"),
        ("mmg", "p", "c", "r"), ("gcc", "u", "g", "r"), ("mmm", "u", "x", "g"), ("uc", "gg", "g", "r"), ("mmm", "", "c", "c"),
    ];

    static readonly (string, string, string, string)[] armourFronts =
    [
        ("mmm", "gp", "gg", "x"), ("mmm", "p", "x", "r"), ("ccc", "gp", "g", "r"), ("gmmg", "p", "x", "c"),
        ("mmm", "rgg", "c", "x"), ("cc", "u", "g", "r"),
        ("mmm", "u", "gg", "r"), ("umm", "p", "x", "g"), ("mmm", "", "c", "c"), ("cmm", "gg", "x", "r"),
        ("gcc", "p", "u", "r"), ("mmm", "rg", "x", "u"),
    ];

    /// <summary>Chest rigs have nothing above.</summary>
    static readonly (string, string, string, string)[] rigFronts =
    [
        ("mmm", "", "g", "r"), ("mmm", "", "gg", "c"), ("ccc", "", "x", "r"), ("gmmg", "", "c", "c"), ("cmm", "", "g", "x"),
        ("gmmr", "", "u", "g"), ("mmm", "", "x", "g"), ("umm", "", "g", "r"), ("ccg", "", "c", "r"), ("mmc", "", "u", "x"),
    ];

    /// <summary>Below and above, on the back.</summary>
    static readonly (string, string)[] backs = [("x", "u"), ("u", ""), ("x", ""), ("uu", ""), ("u", "u"), ("xc", ""), ("cc", "u"),
        ("u", "x"), ("r", "u"), ("gg", "u"), ("cuc", ""), ("ux", "p")];

    static readonly (string Piece, float Around)[][] belts =
    [
        [("utility", 118), ("closedpouch", -62), ("medical", 180), ("grenade", -100)],
        [("medical", 150), ("grenade", 100), ("grenade", 80), ("closedpouch", -70)],
        [("utility", -120), ("closedpouch", -75), ("closedpouch", 70), ("grenade", 180)],
        [("utility", 180), ("radio", 110), ("medical", -100)],
    ];

    static IEnumerable<Module> Hung()
    {
        const string letters = "ABCDEFGKLM";
        for (var i = 0; i < letters.Length; i++)
        {
            var name = "VestPreset" + letters[i];
            var rows = carrierFronts[i];
            yield return new(name, "uv5", Front(Worn.Carrier, rows));
            // who shows his magazines has them in open pouches
            var open = Front(Worn.Carrier, rows with { Low = rows.Low.Replace('c', 'm') });
            yield return new(name + "_AKMag", "uv5", open);
            yield return new(name + "_AKMag", "akmag", [.. Magazines(open)]);
            yield return new("VestPresetPatch" + letters[i], "patches", Badge(Worn.Carrier, 0, 1.392f));
        }
        foreach (var (name, fronts) in new[] { ("RU_VestPreset_D_Front_", armourFronts), ("RU_UnloadingPreset_D_", rigFronts) })
            for (var i = 0; i < fronts.Length; i++)
            {
                var front = Front(Worn.Armour, fronts[i]);
                yield return new($"{name}{i + 1:00}_AKMag", "pouches", front);
                if (Magazines(front).Any()) yield return new($"{name}{i + 1:00}_AKMag", "akmag", [.. Magazines(front)]);
            }
        for (var i = 0; i < backs.Length; i++)
            yield return new($"RU_VestPreset_D_Back_{i + 1:00}", "pouches",
                [.. Row(backs[i].Item1, Worn.Armour, 1.075f, 180), .. Row(backs[i].Item2, Worn.Armour, 1.248f, 180)]);

        var belt = new Part("belt", "Hips");
        yield return new("WarBeltA", "uv4", belt);
        for (var i = 0; i < belts.Length; i++)
        {
            yield return new("WarBeltPreset" + "ABCD"[i], "uv4", belt);
            yield return new("WarBeltPreset" + "ABCD"[i], "uv5",
                [.. belts[i].Select(row => new Part(row.Piece, "Hips", new(Worn.Hips, row.Around, 0.96f)))]);
        }
    }

    static IEnumerable<Module> Each(string name, string letters, Func<string, int, Module> make) =>
        letters.Select((letter, i) => make(name + letter, i));

    public static readonly Module[] All = [.. Ua, .. Ru, .. Hung()];
}
