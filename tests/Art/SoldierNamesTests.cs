using Lorvex.Art;

namespace Lorvex.Tests.Art;

/// <summary>A soldier is dressed by names: one that is missing is a naked arm or olive cloth without a picture.</summary>
public sealed class SoldierNamesTests
{
    static readonly HashSet<string> made = [.. Workshop.Recipes.Select(recipe => recipe.Path)];

    [Theory]
    [InlineData("tex/", "shirt_ pants_ vest_ pouch_ head_", "mm14 mc khaki")]
    [InlineData("tex/", "",
        "gloves_tan face body arms eye akmag patch_ua_base patch_ua_azov patch_ua_legion ru_face ru_body "
            + "ru_arms ru_tshirt_blue ru_radio ru_boots ru_gloves3 ru_glove2 ru_akmag ru_head_green ru_head_a ru_head_b")]
    [InlineData("tex/", "ru_jacket_ ru_vest_", "emr moss emr_vdv moss_vdv emr_army moss_army")]
    [InlineData("tex/", "ru_pants_ ru_pouch_ ru_head_", "emr moss")]
    [InlineData("tape/", "tape_", "ua_shirt ua_pants ua_vest ua_head ru_shirt ru_pants ru_head")]
    public void EveryPictureIsMade(string folder, string pieces, string cloths)
    {
        foreach (var piece in pieces.Split(' '))
            foreach (var cloth in cloths.Split(' '))
                Assert.Contains($"Lorvex/Soldier3/{folder}{piece}{cloth}", made);
    }

    [Theory]
    [InlineData("",
        "Head Hands ShirtA ShirtB PantsA PantsB PantsC PantsD BootsA GlovesA Gloves1A Gloves1B VestA DropPouch VestSpeakerA WarBeltA "
            + "HelmetCoverA HelmetNVGPresetC")]
    [InlineData("", "GlassesTacticalA ShirtPatchA ShirtPatchB VestPatchesA HelmetClearPatchA HatA HatB HatPatchA HatPatchB")]
    [InlineData("Balaclava Helmet HeadPhones GlassesBallistic WarBeltPreset", "A B C D")]
    [InlineData("VestPreset VestPresetPatch", "A B C D E F G K L M")]
    [InlineData("VestPreset", "A_AKMag B_AKMag C_AKMag D_AKMag E_AKMag F_AKMag G_AKMag K_AKMag L_AKMag M_AKMag")]
    [InlineData("RU_",
        "Head Hands Jacket_01 Jacket_02 Boots_03 Gloves3A Gloves3B Gloves2A Vest_D_01 Vest_D_02 Bulletproof_01 Unloading_A_01 "
            + "Unloading_A_02 Groin_01 Helmet_01 Helmet_02 Headphones_01")]
    [InlineData("RU_Balaclava_0", "1 2 3 4 5")]
    [InlineData("RU_Pants_0", "1 2 3 4")]
    [InlineData("RU_Groin_D_0", "1 2 3")]
    [InlineData("RU_VestPreset_D_Back_", "01 02 03 04 05 06 07 08 09 10 11 12")]
    [InlineData("RU_VestPreset_D_Front_",
        "01_AKMag 02_AKMag 03_AKMag 04_AKMag 05_AKMag 06_AKMag 07_AKMag 08_AKMag 09_AKMag 10_AKMag 11_AKMag 12_AKMag")]
    [InlineData("RU_UnloadingPreset_D_", "01_AKMag 02_AKMag 03_AKMag 04_AKMag 05_AKMag 06_AKMag 07_AKMag 08_AKMag 09_AKMag 10_AKMag")]
    public void EveryModuleIsThere(string beginnings, string endings)
    {
        foreach (var beginning in beginnings.Split(' '))
            foreach (var ending in endings.Split(' '))
                Assert.Contains(Modules.All, module => module.Name == beginning + ending);
    }

    /// <summary>Who pays for magazines in his pouches sees some.</summary>
    [Fact]
    public void EveryPouchLayoutShowsMagazines() =>
        Assert.All("ABCDEFGKLM", static letter => Assert.Contains(Modules.All,
            module => module.Name == $"VestPreset{letter}_AKMag" && module.Slot == "akmag" && module.Parts.Length > 0));

    /// <summary>The physical body, the skins and the moves meet in these joints.</summary>
    [Fact]
    public void JointsAreWhereTheBodyHasThem()
    {
        string[] needed = ["Hips", "Spine", "Spine1", "Spine2", "Neck", "Head", "HeadTop_End"];
        string[] sided = ["Shoulder", "Arm", "ForeArm", "Hand", "UpLeg", "Leg", "Foot", "ToeBase", "Toe_End"];
        Assert.All(needed, name => Skeleton.Place(name));
        foreach (var (side, sx) in (ReadOnlySpan<(string, float)>)[("Left", -1), ("Right", 1)])
        {
            Assert.All(sided, name => Skeleton.Place(side + name));
            foreach (var finger in (ReadOnlySpan<string>)["Thumb", "Index", "Middle", "Ring", "Pinky"])
                for (var joint = 1; joint <= 4; joint++) Skeleton.Place($"{side}Hand{finger}{joint}");
            Assert.Equal(new Vector3(LXBodyPlan.ArmSide * sx, LXBodyPlan.Elbow, 0), Skeleton.At(side + "ForeArm"));
            Assert.Equal(new Vector3(LXBodyPlan.ArmSide * sx, LXBodyPlan.Wrist, 0), Skeleton.At(side + "Hand"));
            Assert.Equal(new Vector3(LXBodyPlan.HipSide * sx, LXBodyPlan.Knee, 0), Skeleton.At(side + "Leg"));
            Assert.Equal(new Vector3(LXBodyPlan.HipSide * sx, LXBodyPlan.Ankle, 0), Skeleton.At(side + "Foot"));
        }
        Assert.Equal(1.81f, Skeleton.At("HeadTop_End").Y);
    }
}
