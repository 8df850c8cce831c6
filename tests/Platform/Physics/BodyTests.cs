namespace Lorvex.Tests;

public class BodyTests : InWorld
{
    protected static BoxCollider Floor(float friction = 0.6f)
    {
        var floor = new Node("floor") { Position = new Vector3(0, -0.5f, 0) }.Add<BoxCollider>();
        floor.Size = new Vector3(100, 1, 100);
        floor.Material = new PhysicsMaterial { Friction = friction, StaticFriction = friction };
        return floor;
    }

    static Body Box(Vector3 at, float mass = 10)
    {
        var node = new Node("box") { Position = at };
        node.Add<BoxCollider>();
        var body = node.Add<Body>();
        body.Mass = mass;
        return body;
    }

    [Fact]
    public void A_box_falls_lands_and_sleeps()
    {
        Floor();
        var box = Box(new Vector3(0, 3, 0));
        Seconds(0.5f);
        Assert.Equal(3 - 9.81f * 0.125f, box.Position.Y, 0.08f);
        Seconds(3);
        Assert.Equal(0.5f, box.Position.Y, 0.02f);
        Assert.True(box.Asleep);
        Assert.Equal(box.Node.Position, box.Position);
    }

    [Fact]
    public void Digging_and_taking_away_wake_what_lay_there()
    {
        var floor = Floor();
        var box = Box(new Vector3(0, 0.6f, 0));
        Seconds(2);
        Assert.True(box.Asleep);
        floor.Node.Destroy();
        Seconds(0.5f);
        Assert.True(box.Position.Y < -0.5f);
    }
}
