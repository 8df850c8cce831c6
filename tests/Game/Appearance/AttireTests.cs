namespace Lorvex.Tests;

/// <summary>What soldiers put on.</summary>
public class AttireTests
{
    static string Worn(int side, string code) =>
        string.Join(' ', new LatestAttire(side, LXLook.Parse(code), Tape.Usual(side)).Modules.Order(StringComparer.Ordinal));

    [Theory]
    [InlineData(0, "v=1",
        "BalaclavaA BootsA GlovesA HelmetA HelmetClearPatchA PantsA ShirtA ShirtPatchA VestA VestPresetA VestPresetPatchA WarBeltA")]
    [InlineData(0, "pouch=10;helm=5;headset=2;bala=4;patch_arm=1",
        "BootsA GlovesA HatA HatPatchA Head PantsA ShirtA VestA VestPatchesA WarBeltA")]
    [InlineData(0, "top=1;pouch=8;akmag=1;belt=2;helm=4;headset=1;glasses=5;patch=3;vest=1",
        "BalaclavaA BootsA GlassesTacticalA GlovesA HeadPhonesA HelmetA HelmetCoverA PantsA ShirtB VestPresetL_AKMag WarBeltPresetC")]
    [InlineData(1, "v=1",
        "RU_Balaclava_01 RU_Boots_03 RU_Gloves3A RU_Helmet_01 RU_Jacket_01 RU_Pants_01 RU_VestPreset_D_Front_01_AKMag RU_Vest_D_01")]
    [InlineData(1, "front=12;vest=3;back=9;groin=3;helmet=2;bala=5;gloves=3",
        "RU_Boots_03 RU_Groin_D_02 RU_Hands RU_Head RU_Jacket_01 RU_Pants_01 RU_UnloadingPreset_D_01_AKMag RU_Unloading_A_01 "
            + "RU_VestPreset_D_Back_09")]
    public void ALookNamesItsModules(int side, string code, string modules) => Assert.Equal(modules, Worn(side, code));

    /// <summary>What is bought for one place isn't worn in others; only trousers go with a white jacket.</summary>
    [Theory]
    [InlineData("cam_top=1", "mc mm14 mm14 mm14")]
    [InlineData("cam_top=3", "mm14_snow mm14_snow mm14 mm14")]
    public void OneCloth(string code, string cloths)
    {
        var attire = new LatestAttire(0, LXLook.Parse(code), Tape.Usual(0));
        Assert.Equal(cloths, string.Join(' ', new[] { "ShirtA", "BootsA", "VestA", "HelmetA" }.Select(attire.ClothOf)
            .Select(static made => made.Cloth + made.Ending)));
    }

    [Theory]
    [InlineData(0, 0, "BootsA GlovesA HelmetA HelmetClearPatchA HelmetCoverA PantsA ShirtA ShirtPatchA VestA VestPresetE "
        + "VestPresetPatchE WarBeltPresetA")]
    [InlineData(0, 1, "BootsA GlovesA HelmetB PantsA ShirtA ShirtPatchA VestA VestPresetA VestPresetPatchA WarBeltPresetA")]
    [InlineData(1, 0, "RU_Boots_03 RU_Gloves3A RU_Helmet_02 RU_Jacket_01 RU_Pants_01 RU_VestPreset_D_Front_01_AKMag RU_Vest_D_01")]
    public void ASquadIsDressedAlikeAndEachManMasked(int side, int squad, string modules)
    {
        for (var number = 1; number < 50; number++)
        {
            var worn = Worn(side, LXLook.Encode(Issue.To(new(side, squad), number))).Split(' ');
            Assert.Equal(modules, string.Join(' ', worn.Where(static module => !module.Contains("Balaclava"))));
            Assert.Single(worn, static module => module.Contains("Balaclava"));
        }
    }

    /// <summary>Where his own look says nothing: what he chose for himself he keeps.</summary>
    [Theory]
    [InlineData(0, "v=1", 0, 0, 0, "v=1")]
    [InlineData(0, "helm=1;v=1", 0x21, 1, 1, "cam_pants=1;helm=1;patch=1;pouch=4;v=1")]
    [InlineData(1, "v=1", 1, 1, 0, "helmet=0;patch=0;v=1")]
    public void AnotherSquadsClothesAreWorn(int side, string own, int jacket, int helmet, int vest, string look) =>
        Assert.Equal(look, LXLook.Encode(Issue.With(LXLook.Parse(own), new(side, 1, jacket, helmet, vest))));

    [Theory]
    [InlineData(0x21, 0, 1)]
    [InlineData(0, 2, 2)]
    [InlineData(0xA6, 1, 1)]
    public void OutfitNumbersNameSquads(int jacket, int top, int pants)
    {
        var outfit = new LXOutfit(0, 2, jacket);
        Assert.Equal((top, pants), (outfit.Top, outfit.Pants));
    }
}
