namespace Lorvex;

/// <summary>
/// What one soldier has on: modules of the soldiers' model by name, and the cloth that each is cut from. Made from a look
/// (<see cref="LXLook"/>): what it doesn't say is as usual.
/// </summary>
sealed partial class Attire
{
    readonly int side;
    readonly IReadOnlyDictionary<string, int> look;
    readonly Tape tape;
    readonly int tone, face;

    readonly HashSet<string> modules = [];

    static readonly string[] bareHelmets = ["HelmetA", "HelmetB", "RU_Helmet_01", "RU_Helmet_02"];

    /// <summary>Cloth by the beginning of a module's name; the last row fits all.</summary>
    readonly List<(string Module, string Cloth)> cut = [];

    /// <summary>Side 1 has its badges woven into jacket and vest.</summary>
    string sleeveBadge = "", chestBadge = "";

    /// <param name="number">Decides about his face.</param>
    public Attire(int side, IReadOnlyDictionary<string, int> look, Tape tape, int number = 0)
    {
        var born = new Taste(number);
        this.side = side;
        this.look = look;
        this.tape = tape;
        tone = born.Of(skins.Length);
        face = born.Of(faces.Length);
        Head = new(0.97f + 0.015f * born.Of(5), 0.97f + 0.015f * born.Of(5), 0.985f + 0.015f * born.Of(3));
        if (side == 0) Ukraine();
        else Russia();
        if (look.ContainsKey("pack")) Add("Backpack");
        // two of the helmets come with goggles
        Add(look.ContainsKey("nvg") && modules.Overlaps(bareHelmets), "HelmetNVGPresetC");
    }

    /// <summary>Only these, in the usual cloth.</summary>
    public Attire(int side, IEnumerable<string> modules)
    {
        this.side = side;
        look = new Dictionary<string, int>();
        tape = Tape.Usual(side);
        cut.Add(("", side == 0 ? "mm14" : "emr"));
        this.modules.UnionWith(modules);
    }

    public IReadOnlyCollection<string> Modules => modules;

    /// <summary>Narrow or broad, short or long: all that he wears on it fits.</summary>
    public Vector3 Head { get; } = Vector3.One;

    int Pick(string key) => LXLook.Variant(side, look, key);

    void Add(string module) => modules.Add(module);

    void Add(bool worn, string module)
    {
        if (worn) modules.Add(module);
    }

    // ---- side 0 ----

    static readonly string[] ukraineHelmets = ["HelmetA", "HelmetB", "HelmetC", "HelmetD", "HelmetA+HelmetCoverA", "HatA", "HatB", ""];

    void Ukraine()
    {
        foreach (var (module, key) in new[]
        {
            ("Shirt", "cam_top"), ("Pants", "cam_pants"), ("Balaclava", "cam_bala"), ("Helmet", "cam_helm"), ("Hat", "cam_helm"),
            ("HeadPhones", "cam_helm"), ("Glasses", "cam_helm"), ("", "cam_vest"),
        })
            cut.Add((module, LXLook.ClothOf(0, Pick(key))));

        var mask = Pick("bala");
        Add(mask < 4 ? "Balaclava" + "ABCD"[mask] : "Head");
        var shirt = "AB"[Pick("top")];
        Add("Shirt" + shirt);
        Add("Pants" + "ABCD"[Pick("pants")]);
        Add("BootsA");
        Add(((string[])["GlovesA", "Gloves1A", "Gloves1B", "Hands"])[Pick("gloves")]);

        var carrier = Pick("vest") == 0;
        var layout = Pick("pouch");
        var belt = Pick("belt");
        var pouches = layout < LXLook.PouchLetters.Length ? LXLook.PouchLetters[layout].ToString() : "";
        Add(carrier, "VestA");
        Add(pouches != "", "VestPreset" + pouches + (Pick("akmag") == 1 ? "_AKMag" : ""));
        Add(belt < 5, belt < 4 ? "WarBeltPreset" + "ABCD"[belt] : "WarBeltA");
        Add(Pick("groin") == 1, "DropPouch");
        Add(Pick("radio") == 1, "VestSpeakerA");

        var helmet = ukraineHelmets[Pick("helm")];
        foreach (var piece in helmet.Split('+', StringSplitOptions.RemoveEmptyEntries)) Add(piece);
        var headset = Pick("headset");
        var glasses = Pick("glasses");
        Add(headset > 0 && helmet.StartsWith("Helmet"), "HeadPhones" + " ABCD"[headset]);
        Add(glasses > 0, glasses < 5 ? "GlassesBallistic" + " ABCD"[glasses] : "GlassesTacticalA");

        if (Pick("patch") == 3) return;
        Add(Pick("patch_arm") == 0, "ShirtPatch" + shirt);
        if (Pick("patch_vest") == 0) Add(pouches != "" || carrier, pouches != "" ? "VestPresetPatch" + pouches : "VestPatchesA");
        if (Pick("patch_helm") != 0) return;
        Add(helmet.StartsWith("HelmetA"), "HelmetClearPatchA");
        Add(helmet.StartsWith("Hat"), "HatPatch" + helmet[Math.Min(3, helmet.Length)..]);
    }

    // ---- side 1 ----

    void Russia()
    {
        var suit = Pick("cam") == 1 ? "moss" : "emr";
        foreach (var (module, key) in new[] { ("RU_Jacket", "cam_top"), ("RU_Pants", "cam_pants"), ("RU_Helmet", "cam_helm"),
            ("", "cam_vest") }) cut.Add((module, LXLook.ClothOf(1, Pick(key)) is { Length: > 0 } own ? own : suit));
        var badge = ((string[])["_vdv", "_army", ""])[Pick("patch")];
        sleeveBadge = Pick("patch_arm") == 0 ? badge : "";
        chestBadge = Pick("patch_vest") == 0 ? badge : "";

        var mask = Pick("bala");
        var helmet = Pick("helmet");
        var vest = Pick("vest");
        var front = Pick("front");
        Add(mask < 5 ? $"RU_Balaclava_0{mask + 1}" : "RU_Head");
        Add($"RU_Jacket_0{Pick("top") + 1}");
        Add($"RU_Pants_0{Pick("pants") + 1}");
        Add("RU_Boots_03");
        Add(((string[])["RU_Gloves3A", "RU_Gloves3B", "RU_Gloves2A", "RU_Hands"])[Pick("gloves")]);
        Add(((string[])["RU_Vest_D_01", "RU_Vest_D_02", "RU_Bulletproof_01", "RU_Unloading_A_01", "RU_Unloading_A_02", ""])[vest]);
        Add(front < 22, front < 12 ? $"RU_VestPreset_D_Front_{front + 1:00}_AKMag" : $"RU_UnloadingPreset_D_{front - 11:00}_AKMag");
        var back = Pick("back");
        var groin = Pick("groin");
        Add(back > 0, $"RU_VestPreset_D_Back_{back:00}");
        Add(groin > 0, groin == 1 ? "RU_Groin_01" : $"RU_Groin_D_0{groin - 1}");
        Add(helmet < 2, helmet == 0 ? "RU_Helmet_02" : "RU_Helmet_01");
        Add(Pick("headset") == 1, "RU_Headphones_01");
    }
}
