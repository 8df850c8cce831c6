namespace Lorvex.Tests;

public sealed class PayTests : WithHost
{
    [Fact]
    public void AWreckPaysTheEnemyWhoseShotWasNearest()
    {
        using var anna = Player("Anna");
        LXNet.Session.InBattle = true;
        new Node("floor") { Position = new(0, -0.5f, 0) }.Add<BoxCollider>().Size = new(300, 1, 300);
        var tank = LXCar.Spawn("T90", new(0, 0.1f, 0), Quaternion.Identity, 1)!;
        var (her, bot, crew) = (Obedient(new(0, 0, 90)), Obedient(new(0, 0, 80)), Obedient(new(0, 0, 70)));
        her.Team = bot.Team = 0;
        crew.Team = 1;
        her.PlayerControlled = true;
        LXNet.Players[1].Soldier = her;

        // metres from the wreck to where each has fired, or where it burst
        foreach (var (hers, bots, crews, paid) in ((float, float, float, LXBrain?)[])
            [(5, 8, 1, her), (8, 5, 1, bot), (13, 14, 1, null)])
        {
            LXPaymaster.Heard(tank.Node.Position + hers * Vector3.UnitX, her.Body);
            LXPaymaster.Heard(tank.Node.Position + bots * Vector3.UnitX, bot.Body);
            LXPaymaster.Heard(tank.Node.Position + crews * Vector3.UnitX, crew.Body);
            Assert.Equal(paid, LXPaymaster.Destroyer(tank));
            // what is older doesn't count
            Seconds(5.1f);
            Assert.Null(LXPaymaster.Destroyer(tank));
        }

        LXPaymaster.Heard(tank.Node.Position, her.Body);
        tank.Harm.Damage(100, null);
        LXPaymaster.Pay(0.3f);
        Until(() => anna.Last(LXTell.Reward) != null);
    }
}
