namespace Lorvex.Tests;

public sealed class BaseGuardTests : WithHost
{
    /// <summary>Somebody cheats, and is killed for it. Nobody else may be.</summary>
    [Theory]
    [InlineData("in the air", true)]
    [InlineData("under a canopy", false)]
    [InlineData("in a helicopter", false)]
    [InlineData("on a roof", false)]
    public void OnlyWhoHangsInTheAirIsTakenForFloating(string where, bool floats)
    {
        const float high = 60;
        new Node("battle").Add<LXBattle>();
        new Node("guard").Add<LXBaseGuard>();
        new Node("ground") { Position = -0.5f * Vector3.UnitY }.Add<BoxCollider>().Size = new(900, 1, 900);
        var man = LXNet.Me!.Soldier = Obedient(high * Vector3.UnitY);
        man.Team = 1;
        LXNet.Session.InBattle = true;
        if (where.Contains("canopy")) LXChute.OnHeliExit(man, man.Here);
        else if (where.Contains("roof"))
            new Node("roof") { Position = (high - 0.1f) * Vector3.UnitY }.Add(new BoxCollider { Size = new(9, 0.2f, 9) });
        else if (where.Contains("helicopter"))
        {
            var heli = LXCar.Spawn("Mi8", high * Vector3.UnitY, Quaternion.Identity, 1)!;
            heli.Body.Kinematic = true;
            Assert.True(heli.GetIn(man));
        }
        for (var end = Time.Now + 3; Time.Now < end; Frames())
            if (floats)
                man.Teleport(high * Vector3.UnitY);
        Assert.True(man.Alive && man.Here.Y > high / 2);
        Assert.Equal(floats, LXBaseGuard.Flying(man));
    }

    /// <summary>Whatever else he was told in that moment.</summary>
    [Fact]
    public void WhoIsKilledByTheRulesReadsWhyAndNothingElse()
    {
        new Node("battle").Add<LXBattle>();
        new Node("guard").Add<LXBaseGuard>();
        new Node("death").Add<LXRealism>();
        var man = LXNet.Me!.Soldier = Obedient(60 * Vector3.UnitY);
        LXNet.Session.InBattle = true;
        for (var end = Time.Now + 8; man.Alive && Time.Now < end; Frames()) man.Teleport(60 * Vector3.UnitY);
        LXNet.Tell(LXNet.Me, "Your squad has a new leader");
        Assert.Equal("Killed: you were floating in the air (bug or cheat)", LXRealism.Why);

        LXHealth.Kill(LXNet.Me.Soldier = Obedient(default), null);
        Assert.Equal("", LXRealism.Why);
    }
}
