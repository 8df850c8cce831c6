namespace Lorvex.Tests;

/// <summary>The model that follows a soldier's body.</summary>
public class DressedTests : InWorld
{
    static LXBrain Dressed(Vector3 at)
    {
        new Node("floor") { Position = new Vector3(0, -0.5f, 0) }.Add(new BoxCollider { Size = new Vector3(100, 1, 100) });
        var soldier = Obedient(at);
        LXSkin.Create(soldier);
        return soldier;
    }

    // Metres from the wrist to the middle of the palm, and from the bone to its skin.
    const float Palm = 0.075f;
    const float Thickness = 0.03f;

    [Theory]
    [InlineData("akm")]
    [InlineData("ak74p")]
    [InlineData("ak12")]
    [InlineData("m4a1")]
    [InlineData("p90")]
    [InlineData("l96")]
    [InlineData("m890")]
    [InlineData("pkm")]
    [InlineData("g18")]
    [InlineData("g17")]
    public void BothPalmsLieOnTheWeapon(string weapon)
    {
        var soldier = Dressed(Vector3.Zero);
        var gun = LXGun.Equip(soldier.Body, LXWeaponList.Get(weapon));
        for (var i = 0; i < 100; i++)
        {
            soldier.Body.Orders = new LXOrders { Active = true, Face = true, FaceTo = new Vector3(0, 1.5f, 20), Carry = LXCarry.Aim };
            Frames();
        }
        var skin = LXSkin.Of(soldier.Body.Skeleton)!;
        var (right, left) = (PalmOf("RightHand", 1), PalmOf("LeftHand", -1));
        var grip = gun.Node.PointToWorld(new Vector3(0, -0.018f, 0));
        Assert.True(Vector3.Distance(right, grip) < 0.01f, $"the right palm is {Vector3.Distance(right, grip) * 100:0.0} cm from the grip");
        // somewhere along the handguard, as far as the arm reaches
        var support = gun.SupportLocal;
        var off = gun.Node.PointToLocal(left) - support;
        var along = gun.Def.Pistol ? MathF.Abs(off.Z) : MathF.Max(off.Z, -off.Z - 0.15f);
        var distance = new Vector3(off.X, off.Y, MathF.Max(along, 0)).Length();
        Assert.True(distance < 0.01f, $"the left palm is {distance * 100:0.0} cm from the handguard: {off}");

        Vector3 PalmOf(string bone, int side) => skin.Bone(bone)!.PointToWorld(new Vector3(-Thickness * side, -Palm, 0));
    }

    [Fact]
    public void NobodySeesWhoHasJustCome()
    {
        new Node("dresser").Add<LXSkinManager>();
        var soldier = Obedient(Vector3.Zero);
        var rifle = LXGun.Equip(soldier.Body, LXWeaponList.Get("akm")).Node;
        Frames();
        // nor his rifle, which would hang in the air
        Assert.All(rifle.GetAllBelow<VisibleComponent>(), static part => Assert.True(part.ForcedOff));
        Seconds(0.56f);
        Assert.Null(LXSkin.Of(soldier.Body.Skeleton));
        Seconds(0.3f);
        Assert.NotNull(LXSkin.Of(soldier.Body.Skeleton));
        Assert.All(rifle.GetAllBelow<VisibleComponent>(), static part => Assert.False(part.ForcedOff));
    }

    /// <summary>He comes a frame before his player has him, who then sees copies of what is fixed to his rifle.</summary>
    [Fact]
    public void HisPlayerSeesWhatHeCarriesAtOnce()
    {
        LXScene.MakeCamera("eye", Vector3.UnitY, Quaternion.Identity);
        var battle = new Node("battle").Add<LXBattle>();
        battle.Node.Add<LXSkinManager>();
        Frames(2);
        var soldier = Obedient(Vector3.Zero);
        var rifle = LXGun.Equip(soldier.Body, LXWeaponList.Get("akm")).Node;
        Frames();
        Assert.All(rifle.GetAllBelow<VisibleComponent>(), static part => Assert.True(part.ForcedOff));
        Assert.All(rifle.Copy().GetAllBelow<VisibleComponent>(), static part => Assert.False(part.ForcedOff));
        battle.OnFoot.Take(soldier);
        Frames();
        Assert.All(rifle.GetAllBelow<VisibleComponent>(), static part => Assert.False(part.ForcedOff));
    }

    [Fact]
    public void WhoIsGoneLeavesNothingBehind()
    {
        var soldier = Dressed(Vector3.Zero);
        Frames(3);
        var body = soldier.Body.Skeleton;
        var model = LXSkin.Of(soldier.Body.Skeleton)!.Node;
        soldier.Node.Destroy();
        Frames(2);
        Assert.Null(LXSkin.Of(body));
        Assert.True(model.Dead);
        Assert.Null(World.First<LXSkin>(inactive: true));
    }

    [Fact]
    public void WhoChangesHisLookIsDressedAnew()
    {
        var soldier = Dressed(Vector3.Zero);
        var skin = LXSkin.Of(soldier.Body.Skeleton)!;
        LXMods.SetMods(soldier, "lk0:helm=5;v=1");
        skin.Refresh();
        Assert.NotNull(skin.Node.Child("HatA__uv6"));
        LXMods.SetMods(soldier, "lk0:helm=1;v=1");
        skin.Refresh();
        Frames();
        Assert.Null(skin.Node.Child("HatA__uv6"));
        Assert.NotNull(skin.Node.Child("HelmetB__uv6"));
    }

    [Fact]
    public void ABackpackIsSeenOnWhoCarriesIt()
    {
        var soldier = Dressed(Vector3.Zero);
        var skin = LXSkin.Of(soldier.Body.Skeleton)!;
        LXMods.SetMods(soldier, "lk0:v=1");
        soldier.Backpack = true;
        skin.Refresh();
        Assert.NotNull(skin.Node.Child("Backpack__backpack"));
        soldier.Backpack = false;
        skin.Refresh();
        Frames();
        Assert.Null(skin.Node.Child("Backpack__backpack"));
    }

    /// <summary>His player sees neither his own head nor his helmet, but his legs; his shadow has all of it.</summary>
    [Fact]
    public void HisOwnEyesSeeHimWithoutHisHead()
    {
        LXScene.MakeCamera("eye", Vector3.UnitY, Quaternion.Identity);
        var battle = new Node("battle").Add<LXBattle>();
        Frames(2);
        var soldier = Dressed(Vector3.Zero);
        LXMods.SetMods(soldier, "lk0:bala=4;v=1");
        var skin = LXSkin.Of(soldier.Body.Skeleton)!;
        skin.Refresh();
        string[] worn = ["Head__m_head", "HelmetA__uv6", "ShirtA__uv2", "PantsA__uv3"];
        Frames(2);
        Assert.All(worn, piece => Assert.Equal((ShadowMode.On, false, false), Seen(piece)));

        battle.OnFoot.Take(soldier);
        // where only pictures count, nothing comes a few frames late
        Pictures.DrawOnlyAsked = true;
        Frames(2);
        Pictures.DrawOnlyAsked = false;
        Assert.Equal([(ShadowMode.Only, false, false), (ShadowMode.Only, false, false), (ShadowMode.Only, false, true),
            (ShadowMode.Only, false, true)], worn.Select(Seen));

        battle.OnFoot.Eyes.First = false;
        Frames(2);
        Assert.All(worn, piece => Assert.Equal((ShadowMode.On, false, false), Seen(piece)));

        // he sits in something closed
        soldier.Body.Skeleton.Pelvis.Node.Active = false;
        Frames(2);
        Assert.All(worn, piece => Assert.True(Seen(piece).Off));

        (ShadowMode Shadows, bool Off, bool Own) Seen(string name)
        {
            var piece = skin.Node.Child(name)!.Get<SkinnedRenderer>()!;
            return (piece.Shadows, piece.ForcedOff, skin.Node.Child("LX own " + name) != null);
        }
    }
}
