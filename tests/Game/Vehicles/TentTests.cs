namespace Lorvex.Tests;

/// <summary>An offline war on a real map: what its host gives and refuses.</summary>
public sealed class TentTests : InWorld
{
    [Fact]
    public void ATentGivesVehiclesUpToItsLimitsAndARefusalCostsNothing()
    {
        new Node("floor") { Position = new Vector3(0, -0.5f, 0), LocalScale = new Vector3(400, 1, 400) }.Add<BoxCollider>();
        LXNet.Host(LXSessionKind.OfflineWar, "Host", 0);
        try
        {
            var tent = LXCarTent.Build(0, default, Vector3.UnitZ);
            var soldier = Obedient(new(2, 0, 1));
            soldier.Team = 0;
            var kind = LXVehKind.Get("M1114");
            // what burnt out there makes room for the next one
            var wreck = LXCar.Spawn("M1114", tent.Spot, tent.Turned, 0)!;
            wreck.Harm.Wreck();
            Assert.True(LXCarTent.TakeKind(soldier, kind));
            var first = LXCar.CarOf(soldier)!;
            Assert.Equal((0, 1, true), (first.SeatOf(soldier), LXMotorPool.CountTeam(0), wreck.Dead));
            // who sits already gets no second one
            Assert.False(LXCarTent.TakeKind(soldier, kind));
            first.EmptyAll();

            // far away there are as many as a side may have
            for (var i = 1; i <= 3; i++) LXCar.Spawn("M1114", new(60 * i, 1, 60), Quaternion.Identity, 0);
            first.Node.SetPose(new(-60, 1, 60), Quaternion.Identity);
            var late = Obedient(new(2, 0, -1));
            late.Team = 0;
            Assert.True(LXCarTent.TakeKind(late, kind));
            Assert.Equal((4, true), (LXMotorPool.CountTeam(0), LXCar.CarOf(late) == null));
        }
        finally
        {
            LXNet.Leave("");
        }
    }
}
