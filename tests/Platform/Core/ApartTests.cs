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

    sealed class Mover : Component
    {
        protected override void Wake() => Node.Position += 7 * Vector3.UnitZ;
    }

    [Fact]
    public void SolidThingsMeasuredApartAreMetWhereTheyAreOnceTheyJoin()
    {
        const int many = 400;
        var pole = new Node("pole") { Position = new Vector3(-9, 0, 0) }.Add<BoxCollider>();
        var root = Node.Apart("town");
        var houses = Enumerable.Range(0, many).Select(i => new Node("house", root) { Position = new Vector3(3 * i, 0, 0) }
            .Add<BoxCollider>()).ToList();
        var off = houses[7];
        var asleep = houses[8];
        var mover = houses[9];
        var carried = houses[10];
        off.Enabled = false;
        asleep.Node.Active = false;
        mover.Node.Add<Mover>();
        carried.Node.Add<Body>().Kinematic = true;

        var arrival = new Physics.Arrival(root);
        root.Join();
        root.Active = true;
        arrival.Enter();
        Assert.True(Stands(pole, -9));
        for (var i = 0; i < many; i++)
            Assert.Equal(houses[i] != off && houses[i] != asleep && houses[i] != mover, Stands(houses[i], 3 * i));
        Assert.True(Stands(mover, 27, 7));

        // from now on they are like all others
        off.Enabled = true;
        asleep.Node.Active = true;
        houses[0].Enabled = false;
        houses[1].Node.Destroy();
        houses[2].Node.Position += 7 * Vector3.UnitZ;
        Frames(2);
        Assert.True(Stands(off, 21) && Stands(asleep, 24) && Stands(houses[2], 6, 7));
        Assert.False(Stands(houses[0], 0) || Stands(houses[1], 3) || Stands(houses[2], 6));

        static bool Stands(Collider solid, float x, float z = 0) =>
            Physics.Ray(new Vector3(x, 9, z), -Vector3.UnitY, 20, out var hit) && hit.Collider == solid;
    }

    [Fact]
    public void ABuilderMayThrowThingsAwayAndSwitchThemOnWhileTheGameGoesOn()
    {
        var root = Node.Apart("town");
        var thrown = 0;
        var sleeper = root.Add<Sleeper>();
        var builder = Task.Run(() =>
        {
            root.Active = true;
            for (; thrown < 20_000; thrown++)
            {
                var draft = new Node("draft", root);
                draft.Add<Sleeper>().Destroy();
                if (thrown % 2 == 0) draft.Destroy();
                else draft.DestroyNow();
            }
        });
        Until(() => builder.IsCompleted);
        Assert.Equal((20_000, 0), (thrown, sleeper.Woken));
        root.Join();
        Assert.Equal(1, sleeper.Woken);
        Frames();
        Assert.Equal(0, root.Children.Length);
        Assert.Same(sleeper, Assert.Single(World.All<Sleeper>(inactive: true).ToList()));
    }
}
