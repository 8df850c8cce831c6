namespace Lorvex.Tests;

public class WoundsTests : InWorld
{
    [Fact]
    public void AHurtLegGivesWayWhenHeStandsOnIt()
    {
        new Node("floor") { Position = new Vector3(0, -0.5f, 0) }.Add<BoxCollider>().Size = new Vector3(200, 1, 200);
        var soldier = Obedient(Vector3.Zero);
        LXHealth.Of(soldier).Blood[LXHealth.LeftLeg] = 60;
        var chest = soldier.Body.Skeleton.Chest.Node;
        var pelvis = soldier.Body.Skeleton.Pelvis.Node;
        var (lowest, highest) = (9f, 0f);
        var (left, right) = (0f, 0f);
        for (var i = 0; i < 250; i++)
        {
            soldier.Body.Orders = new LXOrders { Active = true, Move = true, MoveTo = soldier.Here + Vector3.UnitZ * 5, Speed = 1.5f };
            Frames();
            if (i < 100) continue;
            (lowest, highest) = (MathF.Min(lowest, pelvis.Position.Y), MathF.Max(highest, pelvis.Position.Y));
            var tilt = MathF.Asin(chest.Right.Y) * Angles.ToDegrees;
            (left, right) = (MathF.Max(left, tilt), MathF.Max(right, -tilt));
        }
        Assert.InRange(highest - lowest, 0.07f, 0.14f);
        Assert.True(right > 10 && left < 4, $"he leans {right:0} degrees to the right and {left:0} to the left");
    }

    [Fact]
    public void AHitKnocksHisHandOffTheWeaponAndTurnsTheWeaponOnNobody()
    {
        new Node("floor") { Position = new Vector3(0, -0.5f, 0) }.Add<BoxCollider>().Size = new Vector3(200, 1, 200);
        var soldier = Obedient(Vector3.Zero);
        var body = soldier.Body;
        var rifle = LXGun.Equip(soldier.Body, LXWeaponList.All.First(one => one.Id == "akm"))!;
        var farthest = 0f;
        var aside = 0f;
        for (var i = 0; i < 160; i++)
        {
            body.Orders = new LXOrders { Active = true, Face = true, FaceTo = soldier.Here + new Vector3(0, 0.4f, 20),
                Carry = LXCarry.HighReady };
            if (i == 80) body.Pain.Flinch(body.Skeleton.Forearms[0], -Vector3.UnitZ, 3.5f);
            Frames();
            if (i < 80) continue;
            farthest = MathF.Max(farthest,
                    Vector3.Distance(body.Skeleton.Hands[0].Node.Position, rifle.Node.PointToWorld(rifle.SupportLocal)));
            aside = MathF.Max(aside, Vectors.Angle(rifle.Node.Forward, Vector3.UnitZ));
        }
        Assert.True(farthest > 0.15f && body.Pain.Support > 0.99f, $"his hand got {farthest:0.00} m off the weapon");
        Assert.True(aside < 60, $"the weapon turned aside by {aside:0} degrees");
    }

    [Fact]
    public void ArmsThatBrushAlongAWallAreCalm()
    {
        new Node("floor") { Position = new Vector3(0, -0.5f, 0) }.Add<BoxCollider>().Size = new Vector3(200, 1, 200);
        new Node("wall") { Position = new Vector3(0.85f, 1, 0) }.Add<BoxCollider>().Size = new Vector3(1, 3, 200);
        var soldier = Obedient(Vector3.Zero);
        LXGun.Equip(soldier.Body, LXWeaponList.All.First(one => one.Id == "akm"));
        var hand = soldier.Body.Skeleton.Hands[1].Rigid;
        var last = Vector3.Zero;
        var speed = Vector3.Zero;
        var shaking = 0f;
        for (var i = 0; i < 250; i++)
        {
            soldier.Body.Orders = new LXOrders { Active = true, Move = true, MoveTo = soldier.Here + Vector3.UnitZ * 20, Speed = 1.4f,
                Face = true, FaceTo = soldier.Here + Vector3.UnitZ * 20, Carry = LXCarry.Aim };
            Frames();
            var place = hand.Position - soldier.Here;
            var before = speed;
            speed = (place - last) / Time.Delta;
            last = place;
            if (i >= 100) shaking += (speed - before).Length() / 150;
        }
        Assert.True(shaking < 0.12f, $"his hand changes its speed by {shaking:0.00} m/s in each step");
    }
}
