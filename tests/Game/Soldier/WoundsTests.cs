namespace Lorvex.Tests;

public class WoundsTests : InWorld
{
    [ClipsFact]
    public void A_hurt_leg_gives_way_when_he_stands_on_it()
    {
        new Node("floor") { Position = new Vector3(0, -0.5f, 0) }.Add<BoxCollider>().Size = new Vector3(200, 1, 200);
        var soldier = LXSoldierTemplate.Spawn(Vector3.Zero);
        LXHealth.Of(soldier).Blood[LXHealth.LeftLeg] = 60;
        var (chest, pelvis) = (soldier.Body.Body.Chest.Node, soldier.Body.Body.Pelvis.Node);
        var (lowest, highest, left, right) = (9f, 0f, 0f, 0f);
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
}
