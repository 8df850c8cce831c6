namespace Lorvex;

/// <summary>What soldiers of both sides wear: pieces of one model, each with its cloth.</summary>
public static class LXWardrobe
{
    const string Folder = "Lorvex/Soldier3/";

    static readonly string[][] outfits =
    [
        ["BalaclavaA", "ShirtA", "PantsA", "BootsA", "GlovesA", "VestA", "VestPresetA_AKMag", "WarBeltPresetA", "HelmetA", "HelmetCoverA", "HeadPhonesA", "GlassesBallisticA"],
        ["RU_Balaclava_01", "RU_Jacket_01", "RU_Pants_01", "RU_Boots_03", "RU_Gloves3A", "RU_Vest_D_01", "RU_VestPreset_D_Front_01_AKMag", "RU_VestPreset_D_Back_01", "RU_Helmet_01", "RU_Headphones_01"],
    ];

    /// <summary>Without gear, to see the people themselves.</summary>
    public static readonly string[][] Bare =
    [
        ["Head", "ShirtA", "PantsA", "BootsA", "Hands"],
        ["RU_Head", "RU_Jacket_01", "RU_Pants_01", "RU_Boots_03", "RU_Hands"],
    ];

    // one of each group
    static readonly string[][][] wardrobes =
    [
        [
            ["BalaclavaA", "BalaclavaB", "BalaclavaC", "BalaclavaD", "Head"], ["ShirtA", "ShirtA", "ShirtB"], ["PantsA", "PantsB", "PantsC", "PantsD"], ["BootsA"], ["GlovesA", "Gloves1A", "Gloves1B", "Hands"], ["VestA"],
            ["VestPresetA_AKMag", "VestPresetB_AKMag", "VestPresetC", "VestPresetD_AKMag", "VestPresetE", "VestPresetF_AKMag", "VestPresetG", "VestPresetK_AKMag", "VestPresetL", "VestPresetM_AKMag"],
            ["WarBeltPresetA", "WarBeltPresetB", "WarBeltPresetC", "WarBeltPresetD", "WarBeltA"], ["HelmetA HelmetCoverA", "HelmetA", "HelmetB", "HelmetC", "HelmetD", "HatA", "HatB"],
            ["", "HeadPhonesA", "HeadPhonesB"], ["", "GlassesBallisticA", "GlassesTacticalA"], ["ShirtPatchA"], ["", "VestSpeakerA", "DropPouch"],
        ],
        [
            ["RU_Balaclava_01", "RU_Balaclava_02", "RU_Balaclava_03", "RU_Balaclava_04", "RU_Head"], ["RU_Jacket_01", "RU_Jacket_01", "RU_Jacket_02"], ["RU_Pants_01", "RU_Pants_02", "RU_Pants_03", "RU_Pants_04"], ["RU_Boots_03"],
            ["RU_Gloves3A", "RU_Gloves3B", "RU_Gloves2A", "RU_Hands"], ["RU_Vest_D_01", "RU_Vest_D_02", "RU_Bulletproof_01", "RU_Unloading_A_01", "RU_Unloading_A_02"],
            [.. Enumerable.Range(1, 12).Select(i => $"RU_VestPreset_D_Front_{i:00}_AKMag"), .. Enumerable.Range(1, 10).Select(i => $"RU_UnloadingPreset_D_{i:00}_AKMag")],
            [.. Enumerable.Range(1, 12).Select(i => $"RU_VestPreset_D_Back_{i:00}")], ["", "RU_Groin_01", "RU_Groin_D_01", "RU_Groin_D_02"], ["RU_Helmet_01", "RU_Helmet_01", "RU_Helmet_02"], ["", "RU_Headphones_01"],
        ],
    ];

    /// <summary>No two of them dress alike.</summary>
    public static string[] Own(int side, int number)
    {
        var chance = new Random(number * 31 + side);
        return [.. wardrobes[side].SelectMany(group => group[chance.Next(group.Length)].Split(' ')).Where(name => name != "")];
    }

    // slot, texture, gloss, tape; the first that fits the beginning of a slot's name
    static readonly (string Slot, string Texture, float Gloss, string Tape)[][] cloths =
    [
        [
            ("eye", "eye", 0.6f, ""), ("m_body", "body", 0.25f, ""), ("m_arms", "arms", 0.25f, ""), ("m_head", "face", 0.22f, ""), ("uv2", "shirt_mm14", 0.12f, "ua_shirt"), ("uv3", "pants_mm14", 0.12f, "ua_pants"),
            ("uv4", "vest_mm14", 0.15f, "ua_vest"), ("uv5", "pouch_mm14", 0.15f, ""), ("uv6", "head_mm14", 0.18f, "ua_head"), ("uv7", "gloves_tan", 0.2f, ""), ("patches", "patch_ua_base", 0.3f, ""), ("akmag", "akmag", 0.35f, ""),
        ],
        [
            ("eye", "eye", 0.6f, ""), ("mi_body", "ru_body", 0.25f, ""), ("tshirt", "ru_tshirt_blue", 0.15f, ""), ("radio", "ru_radio", 0.3f, ""), ("mi_arms", "ru_arms", 0.25f, ""), ("mi_headgear_colorb", "ru_head_b", 0.22f, ""), ("mi_headgear", "ru_head_green", 0.25f, "ru_head"), ("mi_head", "ru_face", 0.22f, ""),
            ("jacket", "ru_jacket_emr_army", 0.12f, "ru_shirt"), ("pants", "ru_pants_emr", 0.12f, "ru_pants"), ("boots", "ru_boots", 0.2f, ""), ("gloves", "ru_gloves3", 0.2f, ""), ("glove2", "ru_glove2", 0.2f, ""),
            ("vest", "ru_vest_emr_army", 0.15f, ""), ("pouches", "ru_pouch_emr", 0.15f, ""), ("akmag", "ru_akmag", 0.35f, ""),
        ],
    ];

    static readonly Color[] tapes = [new(0.95f, 0.78f, 0.1f), new(0.9f, 0.9f, 0.88f)];
    static readonly Dictionary<string, Material> materials = [];

    /// <summary>Clothes for a soldier who has just appeared. They follow his body from now on.</summary>
    public static void Dress(LXBrain soldier)
    {
        // nobody looks at a server
        if (Engine.Headless || !Resources.Has<Model>(Name)) return;
        LXSkin.Follow(soldier.Body.Body, Make(soldier.Team, Own(soldier.Team, soldier.Id % Patterns)));
    }

    const string Name = Folder + "SK_AAA_Soldier";

    /// <summary>After so many soldiers somebody dresses like the first.</summary>
    const int Patterns = 997;

    /// <summary>Of side 0 or 1, in the usual dress or in another.</summary>
    public static Node Make(int side, string[]? worn = null)
    {
        var soldier = (Resources.Get<Model>(Name) ?? throw new FileNotFoundException("make the resources first", Name)).Spawn();
        worn ??= outfits[side];
        foreach (var piece in soldier.GetAllBelow<SkinnedRenderer>())
        {
            var names = piece.Node.Name.Split("__");
            piece.Enabled = worn.Contains(names[0]);
            if (piece.Enabled) piece.Materials = [MaterialOf(side, names[1], names[0])];
        }
        return soldier;
    }

    static Material MaterialOf(int side, string slot, string module)
    {
        var key = $"{side} {slot}" + (module.Contains("Balaclava") ? " knitted" : module == "RU_Helmet_02" ? " covered" : "");
        if (materials.TryGetValue(key, out var made) && made) return made;
        if (slot == "glass") return materials[key] = Of("Standard", new Color(0.06f, 0.07f, 0.08f), 0.9f);
        var (_, texture, gloss, tape) = cloths[side].First(row => slot.StartsWith(row.Slot));
        if (slot == "mi_headgear" && module.Contains("Balaclava")) (texture, tape) = ("ru_head_a", "");
        if (slot == "mi_headgear" && module == "RU_Helmet_02") texture = "ru_head_emr";
        var material = Of(tape == "" ? "Standard" : "Lorvex/Taped", Color.White, gloss);
        material.Texture = Resources.Get<Texture>(Folder + "tex/" + texture);
        if (tape != "")
        {
            material.Set("_TapeMask", Resources.Get<Texture>(Folder + "tape/tape_" + tape));
            material.Set("_TapeColor", tapes[side]);
            material.Set("_TapeOn", tape.EndsWith("head") ? new Vector4(0, 0, 0, 1) : tape.EndsWith("vest") ? new Vector4(1, 0, 0, 0) : new Vector4(1, 1, 0, 0));
        }
        return materials[key] = material;

        static Material Of(string shader, Color color, float gloss)
        {
            var material = new Material(shader) { Color = color };
            material.Set("_Glossiness", gloss);
            return material;
        }
    }
}
