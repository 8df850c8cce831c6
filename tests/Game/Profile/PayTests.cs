namespace Lorvex.Tests;

public sealed class PayTests : WithHost
{
    /// <summary>Anna destroys a tank from afar, while Boris fires his rifle right beside it.</summary>
    [Fact]
    public void AWreckPaysWhoDestroyedIt()
    {
        using var anna = Player("Anna");
        using var boris = Player("Boris");
        LXNet.Session.InBattle = true;
        new Node("floor") { Position = new(0, -0.5f, 0) }.Add<BoxCollider>().Size = new(300, 1, 300);
        var (her, him) = (Obedient(new(0, 0, 90)), Obedient(new(6, 0, 0)));
        foreach (var (soldier, player) in (ReadOnlySpan<(LXBrain, LXPlayer)>)[(her, LXNet.Players[1]), (him, LXNet.Players[2])])
        {
            soldier.Team = 0;
            soldier.PlayerControlled = true;
            player.Soldier = soldier;
        }
        var tank = LXCar.Spawn("T90", new(0, 0.1f, 0), Quaternion.Identity, 1)!;
        tank.Harm.Damage(100, her);
        LXPaymaster.Heard(him.Here, him.Body);
        LXPaymaster.Pay(0.3f);
        Until(() => anna.Last(LXTell.Reward) != null);
        Assert.Null(boris.Last(LXTell.Reward));
    }
}
