namespace Lorvex.Art;

/// <summary>
/// The soldier: one skeleton and all modules of both sides, each a mesh named "Module__slot". What is worn together is put
/// together by the game.
/// </summary>
static class Soldier
{
    /// <param name="Parts">What the slot is made of.</param>
    sealed record Module(string Name, string Slot, params Part[] Parts);

    /// <param name="Piece">A row of the wardrobe.</param>
    /// <param name="Bone">The joint that a stiff thing follows alone; none: it gives like cloth.</param>
    /// <param name="At">Where a pouch hangs: degrees around the trunk, height, metres aside.</param>
    sealed record Part(string Piece, string? Bone = null, (float Around, float Height, float Aside)? At = null, bool OnHips = false);

    static Part Stiff(string piece, string bone = "Head") => new(piece, bone);
    static Part Pouch(string piece, float around, float height, float aside = 0) => new(piece, null, (around, height, aside));
    static Part OnBelt(string piece, float around, float height = 0.96f) => new(piece, "Hips", (around, height, 0), true);

    // what hangs where: the row of magazines below, the rest above and beside
    static readonly Part[] frontA =
    [
        Pouch("magpouch", 0, 1.165f, -0.086f), Pouch("magpouch", 0, 1.165f), Pouch("magpouch", 0, 1.165f, 0.086f),
        Pouch("papers", 0, 1.335f), Pouch("radio", -72, 1.19f), Pouch("grenade", 66, 1.165f),
    ];

    static readonly Part[] magazinesA = [Pouch("magazine", 0, 1.227f, -0.086f), Pouch("magazine", 0, 1.227f), Pouch("magazine", 0, 1.227f, 0.086f)];

    static readonly Part[] frontD =
    [
        Pouch("magpouch", 0, 1.130f, -0.090f), Pouch("magpouch", 0, 1.130f), Pouch("magpouch", 0, 1.130f, 0.090f),
        Pouch("papers", 0, 1.312f, 0.035f), Pouch("grenade", 0, 1.305f, -0.080f), Pouch("grenade", 70, 1.15f), Pouch("grenade", 84, 1.15f), Pouch("medical", -78, 1.15f),
    ];

    static readonly Part[] magazinesD = [Pouch("magazine", 0, 1.192f, -0.090f), Pouch("magazine", 0, 1.192f), Pouch("magazine", 0, 1.192f, 0.090f)];

    static readonly Module[] modules =
    [
        // side 0
        new("Head", "m_head", Stiff("head", "")), new("Head", "eye", Stiff("eyeball")),
        new("Hands", "m_arms", new Part("hands")),
        new("BalaclavaA", "uv6", new Part("balaclava")), new("BalaclavaA", "m_head", Stiff("eyes")), new("BalaclavaA", "eye", Stiff("eyeball")),
        new("ShirtA", "uv2", new Part("shirt")),
        new("PantsA", "uv3", new Part("trousers")),
        new("BootsA", "uv3", new Part("boots")),
        new("GlovesA", "uv7", new Part("gloves")),
        new("VestA", "uv4", new Part("carrier")),
        new("VestPresetA", "uv5", frontA),
        new("VestPresetA_AKMag", "uv5", frontA), new("VestPresetA_AKMag", "akmag", magazinesA),
        new("WarBeltPresetA", "uv4", new Part("belt", "Hips")), new("WarBeltPresetA", "uv5", OnBelt("utility", 118), OnBelt("closedpouch", -62), OnBelt("medical", 180), OnBelt("grenade", -100)),
        new("HelmetA", "uv6", Stiff("helmet"), Stiff("chinstrap")),
        new("HelmetCoverA", "uv6", Stiff("cover")),
        new("HeadPhonesA", "uv6", Stiff("cups")),
        new("GlassesBallisticA", "glass", Stiff("pane")), new("GlassesBallisticA", "uv6", Stiff("frame")),

        // side 1
        new("RU_Head", "mi_head", Stiff("head", "")), new("RU_Head", "eye", Stiff("eyeball")),
        new("RU_Hands", "mi_arms", new Part("hands")),
        new("RU_Balaclava_01", "mi_headgear", new Part("balaclava")), new("RU_Balaclava_01", "mi_head", Stiff("eyes")), new("RU_Balaclava_01", "eye", Stiff("eyeball")),
        new("RU_Jacket_01", "jacket", new Part("jacket")),
        new("RU_Pants_01", "pants", new Part("trousers")),
        new("RU_Boots_03", "boots", new Part("boots")),
        new("RU_Gloves3A", "gloves", new Part("gloves")),
        new("RU_Vest_D_01", "vest", new Part("armour")),
        new("RU_VestPreset_D_Front_01_AKMag", "pouches", frontD), new("RU_VestPreset_D_Front_01_AKMag", "akmag", magazinesD),
        new("RU_VestPreset_D_Back_01", "pouches", Pouch("medical", 180, 1.15f), Pouch("utility", 180, 1.31f)),
        new("RU_Helmet_01", "mi_headgear", Stiff("bowl"), Stiff("bowlstrap")),
        new("RU_Headphones_01", "mi_headgear_colorb", Stiff("cups")),
    ];

    [Recipes]
    static IEnumerable<Recipe> Models() => [new("Lorvex/Soldier3/SK_AAA_Soldier", work => work.Save(Build()), 9)];

    static Model Build()
    {
        var model = Skeleton.ToModel("SK_AAA_Soldier");
        // the backpack hangs from a bone of this name
        model.Parts.Add(new Model.Part { Name = "spine_03", Parent = Skeleton.Place("Spine2") + 1 });
        var bones = Enumerable.Range(1, Skeleton.Bones.Length).ToArray();
        var meshes = new Mesh[modules.Length];
        Parallel.For(0, modules.Length, i =>
        {
            for (var level = Wardrobe.Levels - 1; level >= 0; level--)
            {
                var mesh = Worn(modules[i], level).Of("").ToMesh($"{modules[i].Name}__{modules[i].Slot}", Figure.BindPoses);
                (mesh.Rougher, meshes[i]) = (meshes[i], mesh);
            }
        });
        for (var i = 0; i < modules.Length; i++)
        {
            model.Parts.Add(new Model.Part
            {
                Name = meshes[i].Name, Parent = 0, Bones = bones, Mesh = meshes[i], Materials = [new Material("Standard") { Name = modules[i].Slot }],
            });
        }
        return model;
    }

    static Shape Worn(Module module, int level)
    {
        var whole = new Shape();
        foreach (var part in module.Parts)
        {
            var shape = Wardrobe.Of(part.Piece, level);
            if (part.At is { } at)
            {
                var worn = part.OnHips ? Hips : module.Name.StartsWith("RU_") ? Armour : (Func<Vector3, float>)Carrier;
                var (place, turn) = Gear.On(worn, at.Around, at.Height, at.Aside, 0.11f);
                shape.Turn(turn).Move(place - turn.Forward * 0.003f);
                var follows = part.Bone != null ? Figure.Stiff(part.Bone) : Figure.Follow(place, Trunk);
                shape.Change(corner => corner with { Weight = follows });
            }
            else if (part.Bone is { Length: > 0 } bone)
                shape.Change(corner => corner with { Weight = Figure.Stiff(bone) });
            else
                shape.Change(corner => corner with { Weight = Figure.Follow(corner.Position, part.Piece is "carrier" or "armour" ? Trunk : null) });
            whole.Add(shape);
        }
        return whole;
    }

    static bool Trunk(string bone) => bone is "Hips" or "Spine" or "Spine1" or "Spine2";

    static float Carrier(Vector3 p) => Gear.Plates(p, false);
    static float Armour(Vector3 p) => Gear.Plates(p, true);
    static float Hips(Vector3 p) => Cloth.Seat(new(MathF.Abs(p.X), p.Y, p.Z)) - 0.015f;
}
