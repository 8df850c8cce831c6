namespace Lorvex.Stages;

/// <summary>Hangs a soldier's skin on a <see cref="Mannequin"/>; without the game's own models, one of clay.</summary>
sealed class Clothed : Component
{
    /// <summary>The bones that follow each part of the body; of two the first one goes half of the way.</summary>
    static readonly (string Bone, int Part)[] plan =
    [
        ("Hips", 0), ("Spine", 1), ("Spine1", 1), ("Neck", 2), ("Head", 2),
        ("LeftArm", 3), ("LeftForeArm", 4), ("LeftHand", 5), ("LeftUpLeg", 6), ("LeftLeg", 7), ("LeftFoot", 8),
        ("RightArm", 9), ("RightForeArm", 10), ("RightHand", 11), ("RightUpLeg", 12), ("RightLeg", 13), ("RightFoot", 14),
    ];

    /// <summary>What each side wears, and the pictures of it.</summary>
    static readonly Dictionary<string, string>[] dresses =
    [
        new()
        {
            ["BalaclavaA"] = "head_mm14", ["ShirtA"] = "shirt_mm14", ["PantsA"] = "pants_mm14", ["BootsA"] = "pants_mm14", ["GlovesA"] = "gloves_tan",
            ["VestA"] = "vest_mm14", ["VestPresetA"] = "pouch_mm14", ["HelmetA"] = "head_mm14",
        },
        new()
        {
            ["RU_Balaclava_01"] = "ru_head_emr", ["RU_Jacket_01"] = "ru_jacket_emr", ["RU_Pants_01"] = "ru_pants_emr", ["RU_Boots_03"] = "ru_boots",
            ["RU_Gloves3A"] = "ru_gloves3", ["RU_Vest_D_01"] = "ru_vest_emr", ["RU_VestPreset_D_Back_01"] = "ru_pouch_emr", ["RU_Helmet_01"] = "ru_head_emr",
        },
    ];

    static readonly Dictionary<string, Material> cloth = [];
    static Model? clay;

    Mannequin man = null!;
    (Node Bone, Node Part)[] bones = [];
    float hipsBelow;

    public static void Dress(Mannequin man, int side = 0)
    {
        const string Soldier = "Lorvex/Soldier3/SK_AAA_Soldier_1";
        var real = Resources.Has<Model>(Soldier);
        var skin = real ? Resources.Get<Model>(Soldier)!.Spawn() : (clay ??= Dummy.Make()).Spawn();
        foreach (var renderer in skin.GetAllBelow<SkinnedRenderer>())
        {
            if (!real) break;
            var parts = renderer.Node.Name.Split("__");
            if (!dresses[side].TryGetValue(parts[0], out var picture)) renderer.Node.Active = false;
            else renderer.Material = ClothOf(parts[1] switch { "m_head" => "face", "eye" => "eye", _ => picture });
        }

        var clothed = skin.Add<Clothed>();
        clothed.man = man;
        clothed.bones = [.. plan.Select(row => (skin.Find(row.Bone)!, man.Parts[row.Part].Node)).Where(row => row.Item1)];
        clothed.hipsBelow = LXBodyPlan.PelvisAt.Y - clothed.bones[0].Bone.Position.Y;
    }

    static Material ClothOf(string picture)
    {
        if (cloth.TryGetValue(picture, out var material)) return material;
        material = cloth[picture] = new Material("Standard") { Texture = Resources.Get<Texture>($"Lorvex/Soldier3/tex/{picture}") };
        material.Set("_Glossiness", 0.12f);
        return material;
    }

    protected override void Late()
    {
        if (!man.Root)
        {
            Node.Destroy();
            return;
        }
        bones[0].Bone.Position = man.Pelvis.Node.PointToWorld(new Vector3(0, -hipsBelow, 0));
        for (var i = 0; i < bones.Length; i++)
        {
            var (bone, part) = bones[i];
            var half = i + 1 < bones.Length && bones[i + 1].Part == part;
            bone.Rotation = half ? Rotations.Slerp(bone.Parent!.Rotation, part.Rotation, 0.5f) : part.Rotation;
        }
    }
}
