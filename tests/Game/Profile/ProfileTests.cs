namespace Lorvex.Tests;

public sealed class ProfileTests : InWorld
{
    public ProfileTests()
    {
        foreach (var item in LXBravo.Catalog) Prefs.Delete("lx.own." + item.Id);
        foreach (var key in (string[])["lx.bravo", "lx.kills", "lx.eq.0.prim", "lx.eq.1.prim", "lx.eq.0.uni", "lx.eq.0.hel",
            .. LXXp.SaveKeys()])
            Prefs.Delete(key);
        LXLang.Lang = 0;
    }

    [Fact]
    public void ANewPlayerHasWhatIsFreeAndPaysForTheRest()
    {
        Assert.Equal(("akm", "ak74p", 0), (LXBravo.EquippedWeapon(0, true), LXBravo.EquippedWeapon(1, true), LXBravo.GearBits()));
        var vest = LXBravo.Find("vst:0:1")!;
        Assert.False(LXBravo.Buy(vest));
        Assert.StartsWith("Locked: reach level 5", LXBravo.FailText);

        Prefs.SetInt("lx.xp", LXXp.XpFor(LXXp.Required(vest)));
        Prefs.SetInt("lx.bravo", vest.Price - 1);
        Assert.False(LXBravo.Buy(vest));
        Prefs.SetInt("lx.bravo", vest.Price);
        Assert.True(LXBravo.Buy(vest));
        Assert.False(LXBravo.Buy(vest));
        Assert.Equal((0, true), (LXBravo.Balance, LXBravo.Owns(vest.Id)));
    }

    [Fact]
    public void TheOtherSidesRifleMustBeBoughtAndAnOldNameStillCounts()
    {
        var theirs = LXBravo.Find("w:ak74t")!;
        LXBravo.Equip(LXBravo.Find("w:ak74p"), 0);
        Assert.Equal("akm", LXBravo.EquippedWeapon(0, true));
        LXBravo.Own(theirs.Id);
        LXBravo.Equip(theirs, 0);
        Assert.Equal("ak74t", LXBravo.EquippedWeapon(0, true));

        Assert.False(LXBravo.Owns("w:m4a1"));
        LXBravo.Own("w:hk416");
        Assert.True(LXBravo.Owns("w:m4a1") && LXBravo.OwnsWeapon("m4a1"));
    }

    [Fact]
    public void WhatIsNoLongerSoldIsPaidBackOnce()
    {
        string[] old = ["lk:0:helmet:4", "lk:0:nvgmount:3", "lk:0:helmet:12", "d:2"];
        Prefs.Delete("lx.look.mig272");
        foreach (var id in old) LXBravo.Own(id);
        for (var i = 0; i < 2; i++) LXBravo.PayBack();
        Assert.Equal(300 + 400 + 150 + 1500, LXBravo.Balance);
        Assert.Equal((true, false), (LXBravo.Owns("lk:0:helm:2"), LXBravo.Owns("d:2")));
        foreach (var id in old) Prefs.Delete("lx.own." + id);
    }

    [Fact]
    public void AHelmetFollowsTheUniformUntilOneIsChosen()
    {
        foreach (var id in (string[])["uni:0:0", "hel:0:2"]) LXBravo.Own(id);
        LXBravo.Equip(LXBravo.Find("uni:0:0"), 0);
        Assert.Equal((1, 1), (LXBravo.EquippedUniform(0), LXBravo.EquippedHelmet(0)));
        LXBravo.Equip(LXBravo.Find("hel:0:2"), 0);
        LXBravo.Equip(LXBravo.Find("uni:0:0"), 0);
        Assert.Equal((0, 3, 0), (LXBravo.EquippedUniform(0), LXBravo.EquippedHelmet(0), LXBravo.EquippedVest(0)));
    }

    [Theory]
    [InlineData(0, 1)]
    [InlineData(999, 1)]
    [InlineData(1000, 2)]
    [InlineData(61749, 19)]
    [InlineData(343000, 50)]
    [InlineData(int.MaxValue, 50)]
    public void ExperienceMakesLevels(int xp, int level)
    {
        Prefs.SetInt("lx.xp", xp);
        Assert.Equal(level, LXXp.Level);
        LXXp.Gain(1_000_000_000, "enemy killed", offline: false);
        Assert.Equal(50, LXXp.Level);
    }

    [Fact]
    public void RewardsTeachAndCountAndGiftsOnlyPay()
    {
        LXBravo.Add(50, "enemy killed");
        LXBravo.Add(25, "enemy killed (headshot)");
        LXBravo.Add(100, "Gift from the Lorvex team (thanks)");
        LXBravo.Add(-1000, "ally killed");
        Assert.Equal((300, 3, 1, 0), (LXXp.Xp, LXXp.Stat("kills"), LXXp.Stat("heads"), LXBravo.Balance));
        Assert.True(LXXp.Trophy(0));
    }

    /// <summary>Everybody has the same five on the same day, from machines of every kind.</summary>
    [Fact]
    public void EachDayDrawsItsOwnTasks()
    {
        Assert.Equal(LXQuests.Drawn("20261224"), LXQuests.Drawn("20261224"));
        Assert.Equal(5, LXQuests.Drawn("20261224").Distinct().Count());
        Assert.Equal(LXQuests.Pool.Length,
            Enumerable.Range(20261201, 20).SelectMany(static day => LXQuests.Drawn($"{day}")).Distinct().Count());
        Prefs.SetString("lx.q.last", "29991231");
        Assert.Equal("29991231", LXQuests.Day);
        Prefs.Delete("lx.q.last");
    }

    [Fact]
    public void WithoutASettingNoCodeIsRightAndGuessingTakesTime()
    {
        Environment.SetEnvironmentVariable("LX_ADMIN_SHA256", null);
        Assert.False(LXBravo.CodeOk("") || LXBravo.CodeOk("ADMIN"));
        var digest = Convert.ToHexString(System.Security.Cryptography.SHA256.HashData("OPEN"u8));
        Environment.SetEnvironmentVariable("LX_ADMIN_SHA256", digest);
        Assert.True(LXBravo.CodeOk(" open "));
        for (var wrong = 0; wrong < 5; wrong++) Assert.False(LXBravo.CodeOk("guess"));
        Assert.False(LXBravo.CodeOk("open"));
        Environment.SetEnvironmentVariable("LX_ADMIN_SHA256", null);
    }
}
