namespace Lorvex.Tests;

public sealed class ApartTests : InWorld
{
    sealed class Sleeper : Component
    {
        public int Woken;
        protected override void Wake() => Woken++;
    }

    [Fact]
    public void WhatIsBuiltOnAnotherThreadWakesWhenItJoins()
    {
        Sleeper sleeper = null!;
        var root = Node.Apart("town");
        var builder = new Thread(() =>
        {
            var house = new Node("house", root) { Position = new Vector3(1, 2, 3) };
            house.Add<BoxCollider>();
            sleeper = house.Add<Sleeper>();
        });
        builder.Start();
        builder.Join();
        Frames();
        Assert.Equal(0, World.All<Sleeper>(inactive: true).Count);
        root.Join();
        Assert.Equal((1, 0), (World.All<Sleeper>(inactive: true).Count, sleeper.Woken));
        root.Active = true;
        Assert.Equal(1, sleeper.Woken);
        Assert.True(Physics.Ray(new Vector3(1, 9, 3), -Vector3.UnitY, 20, out _));
    }
}
