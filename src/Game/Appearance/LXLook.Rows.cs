namespace Lorvex;

/// <summary>All that soldiers can wear. Something new is a row, at the end of its slot or with a number of its own.</summary>
public static partial class LXLook
{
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

    // ---- cloth ----

    /// <summary>The number of snow suits, on both sides.</summary>
    internal const int Snow = 3;

    const int SnowPrice = 200;

    /// <summary>By side.</summary>
    static readonly Piece[][] camos =
    [
        [
            new("MM14 (pixel)") { Number = 0, Cloth = "mm14" },
            new("Multicam") { Number = 1, Cloth = "mc" },
            new("Khaki") { Number = 2, Cloth = "khaki" },
            new("Winter (snow)") { Number = Snow, Cloth = "snow" },
        ],
        [
            new("Same as CAMO") { Number = 0 },
            new("EMR") { Number = 1, Cloth = "emr" },
            new("Moss") { Number = 2, Cloth = "moss" },
            new("Winter (snow)") { Number = Snow, Cloth = "snow" },
        ],
    ];

    /// <param name="snow">It is also made for winter.</param>
    static Slot InCamo(int side, string group, string key, string title, int price = 0, bool snow = false) =>
        new(group, key, title, [.. camos[side].Where(camo => snow || camo.Number != Snow)
            .Select(camo => camo with { Price = camo.Number == Snow ? SnowPrice : price })]);

    // ---- what there are many of ----

    static Piece Pouches(string letter, int price) =>
        new("Pouch layout " + letter, "VestPreset" + letter, price) { Patch = "VestPresetPatch" + letter };

    static Piece Front(int number, int price) => new($"Front layout {number}", $"RU_VestPreset_D_Front_{number:00}_AKMag", price);

    /// <summary>For a chest rig.</summary>
    static Piece Rig(int number, int price) => new($"Rig layout {number}", $"RU_UnloadingPreset_D_{number:00}_AKMag", price);

    static Piece Back(int number) => new($"Back layout {number}", $"RU_VestPreset_D_Back_{number:00}", 150);

    static Slot Patch(string key, string on) => new("PATCHES", key, $"PATCH ON {on}", [new("Yes"), new("No")]);

    static IEnumerable<Slot> Tape(int side, params string[] helmet) =>
    [
        new("TAPE", "tm", "TAPE · ARMS / LEGS", [.. MaskPresets.Select(static limbs => new Piece(MaskName(limbs)))]),
        new("TAPE", "th", "TAPE · HELMET", [.. helmet.Select(static way => new Piece(way))]),
        new("TAPE", "tc", "TAPE COLOUR", [.. sideTapes[side].Select(static tape => new Piece(Tapes[tape].Name))]),
    ];

    // ---- by side ----

    static readonly Slot[] ukraine =
    [
        new("UNIFORM", "top", "JACKET",
        [
            new("Combat shirt A", "ShirtA") { Patch = "ShirtPatchA" },
            new("Combat shirt B", "ShirtB", 150) { Patch = "ShirtPatchB" },
        ]),
        InCamo(0, "UNIFORM", "cam_top", "JACKET CAMO", 200, snow: true),
        new("UNIFORM", "pants", "TROUSERS",
        [
            new("Trousers A", "PantsA"),
            new("Trousers B (knee pads)", "PantsB", 180),
            new("Trousers C", "PantsC", 120),
            new("Trousers D", "PantsD", 120),
        ]),
        InCamo(0, "UNIFORM", "cam_pants", "TROUSERS CAMO", 200, snow: true) with { SnowWith = "cam_top" },
        new("UNIFORM", "gloves", "GLOVES",
        [
            new("Tactical gloves", "GlovesA"),
            new("Assault gloves", "Gloves1A", 60),
            new("Fingerless gloves", "Gloves1B", 60),
            new("No gloves", "Hands"),
        ]),
        new("VEST", "vest", "PLATE CARRIER", [new("Plate carrier", "VestA") { Patch = "VestPatchesA" }, new("No plate carrier")]),
        InCamo(0, "VEST", "cam_vest", "CARRIER CAMO", 200),
        new("VEST", "pouch", "VEST POUCHES",
        [
            Pouches("A", 0),
            Pouches("B", 200),
            Pouches("C", 250),
            Pouches("D", 150),
            Pouches("E", 250),
            Pouches("F", 150),
            Pouches("G", 200),
            Pouches("K", 250),
            Pouches("L", 250),
            Pouches("M", 150),
            new("No pouches"),
        ]),
        new("VEST", "akmag", "AK MAGAZINES IN POUCHES", [new("No"), new("Yes", Price: 100)]),
        new("VEST", "belt", "BATTLE BELT",
        [
            new("Belt A", "WarBeltPresetA", 150),
            new("Belt B", "WarBeltPresetB", 150),
            new("Belt C", "WarBeltPresetC", 150),
            new("Belt D", "WarBeltPresetD", 150),
            new("Plain belt", "WarBeltA"),
            new("No belt"),
        ], Base: 4),
        new("VEST", "groin", "DROP POUCH", [new("None"), new("Drop pouch", "DropPouch", 80)]),
        new("VEST", "radio", "RADIO SPEAKER", [new("No"), new("Yes", "VestSpeakerA", 80)]),
        new("HEAD", "helm", "HELMET",
        [
            new("Helmet A", "HelmetA") { Patch = "HelmetClearPatchA", TakesGoggles = true },
            new("Helmet B", "HelmetB", 150) { TakesGoggles = true },
            // these come with goggles
            new("Helmet C", "HelmetC", 150),
            new("Helmet D", "HelmetD", 150),
            new("Helmet + camo cover", "HelmetA+HelmetCoverA", 200) { Patch = "HelmetClearPatchA", TakesGoggles = true },
            new("Cap A", "HatA", 80) { Patch = "HatPatchA" },
            new("Cap B", "HatB", 80) { Patch = "HatPatchB" },
            new("No helmet"),
        ]),
        InCamo(0, "HEAD", "cam_helm", "HELMET CAMO", 150),
        new("HEAD", "headset", "HEADSET",
        [
            new("None"),
            new("Headset A", "HeadPhonesA", 150),
            new("Headset B", "HeadPhonesB", 150),
            new("Headset C", "HeadPhonesC", 150),
            new("Headset D", "HeadPhonesD", 150),
        ]),
        new("HEAD", "glasses", "GLASSES",
        [
            new("None"),
            new("Ballistic A", "GlassesBallisticA", 80),
            new("Ballistic B", "GlassesBallisticB", 80),
            new("Ballistic C", "GlassesBallisticC", 80),
            new("Ballistic D", "GlassesBallisticD", 80),
            new("Tactical", "GlassesTacticalA", 80),
        ]),
        new("HEAD", "bala", "BALACLAVA",
        [
            new("Balaclava A", "BalaclavaA"),
            new("Balaclava B", "BalaclavaB", 50),
            new("Balaclava C", "BalaclavaC", 50),
            new("Balaclava D", "BalaclavaD", 50),
            new("No balaclava", "Head"),
        ]),
        InCamo(0, "HEAD", "cam_bala", "BALACLAVA COLOUR", 60),
        new("PATCHES", "patch", "PATCH",
        [
            new("Ukraine flag") { Cloth = "patch_ua_base" },
            new("Azov", Price: 100) { Cloth = "patch_ua_azov" },
            new("International Legion", Price: 100) { Cloth = "patch_ua_legion" },
            new("No patches"),
        ]),
        Patch("patch_arm", "SLEEVES"),
        Patch("patch_vest", "VEST"),
        Patch("patch_helm", "HELMET"),
        .. Tape(0, "Around the helmet", "Centre strip", "Two strips on top", "None"),
    ];

    static readonly Slot[] russia =
    [
        new("UNIFORM", "cam", "CAMO",
        [
            new("EMR (digital flora)") { Cloth = "emr" },
            new("Moss", Price: 250) { Cloth = "moss" },
        ]),
        InCamo(1, "UNIFORM", "cam_top", "JACKET CAMO", snow: true),
        InCamo(1, "UNIFORM", "cam_pants", "TROUSERS CAMO", snow: true),
        new("UNIFORM", "top", "JACKET",
            [new("Field jacket 1", "RU_Jacket_01"), new("Field jacket 2", "RU_Jacket_02", 150)]),
        new("UNIFORM", "pants", "TROUSERS",
        [
            new("Trousers 1", "RU_Pants_01"),
            new("Trousers 2", "RU_Pants_02", 120),
            new("Trousers 3 (in boots)", "RU_Pants_03", 120),
            new("Trousers 4 (in boots)", "RU_Pants_04", 120),
        ]),
        new("UNIFORM", "gloves", "GLOVES",
        [
            new("Tactical gloves", "RU_Gloves3A"),
            new("Assault gloves", "RU_Gloves3B", 60),
            new("Leather gloves", "RU_Gloves2A", 60),
            new("No gloves", "RU_Hands"),
        ]),
        new("VEST", "vest", "VEST",
        [
            new("Plate carrier 1", "RU_Vest_D_01"),
            new("Plate carrier 2", "RU_Vest_D_02", 250),
            new("Light armour", "RU_Bulletproof_01", 150),
            new("Chest rig 1", "RU_Unloading_A_01", 200),
            new("Chest rig 2", "RU_Unloading_A_02", 200),
            new("No vest"),
        ]),
        new("VEST", "front", "FRONT POUCHES",
        [
            Front(1, 0),
            Front(2, 200),
            Front(3, 200),
            Front(4, 250),
            Front(5, 250),
            Front(6, 200),
            Front(7, 200),
            Front(8, 250),
            Front(9, 150),
            Front(10, 250),
            Front(11, 200),
            Front(12, 200),
            Rig(1, 250),
            Rig(2, 250),
            Rig(3, 250),
            Rig(4, 250),
            Rig(5, 200),
            Rig(6, 200),
            Rig(7, 200),
            Rig(8, 250),
            Rig(9, 250),
            Rig(10, 250),
            new("No pouches"),
        ]),
        new("VEST", "back", "BACK POUCHES", [new("None"), .. Enumerable.Range(1, 12).Select(Back)]),
        new("VEST", "groin", "GROIN POUCHES",
        [
            new("None"),
            new("Groin protector", "RU_Groin_01", 80),
            new("Groin pouch 1", "RU_Groin_D_01", 100),
            new("Groin pouch 2 (radio)", "RU_Groin_D_02", 120),
            new("Groin pouch 3 (radio)", "RU_Groin_D_03", 120),
        ]),
        InCamo(1, "VEST", "cam_vest", "VEST & POUCHES CAMO"),
        new("HEAD", "helmet", "HELMET",
        [
            new("Helmet with EMR cover", "RU_Helmet_02", 200) { TakesGoggles = true },
            new("Bare green helmet", "RU_Helmet_01") { TakesGoggles = true },
            new("No helmet"),
        ], Base: 1),
        InCamo(1, "HEAD", "cam_helm", "HELMET COVER CAMO"),
        new("HEAD", "headset", "HEADSET", [new("None"), new("Headset", "RU_Headphones_01", 150)]),
        new("HEAD", "bala", "BALACLAVA",
        [
            new("Balaclava 1", "RU_Balaclava_01"),
            new("Balaclava 2", "RU_Balaclava_02", 50),
            new("Balaclava 3", "RU_Balaclava_03", 50),
            new("Balaclava 4", "RU_Balaclava_04", 50),
            new("Balaclava 5", "RU_Balaclava_05", 50),
            new("No balaclava", "RU_Head"),
        ]),
        new("PATCHES", "patch", "PATCH",
            [new("VDV (airborne)", Price: 150) { Cloth = "_vdv" }, new("Army") { Cloth = "_army" }, new("No patches")], Base: 1),
        Patch("patch_arm", "SLEEVES"),
        Patch("patch_vest", "VEST"),
        .. Tape(1, "Around the helmet", "Centre strip", "None"),
    ];

    public static Slot[] Slots(int side) => side == 1 ? russia : ukraine;
}
