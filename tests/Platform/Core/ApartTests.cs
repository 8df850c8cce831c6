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

    [Fact]
    public void ABuilderMayThrowThingsAwayAndSwitchThemOnWhileTheGameGoesOn()
    {
        var root = Node.Apart("town");
        var (thrown, sleeper) = (0, root.Add<Sleeper>());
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
        while (!builder.IsCompleted) Frames();
        Assert.Equal((20_000, 0), (thrown, sleeper.Woken));
        root.Join();
        Assert.Equal(1, sleeper.Woken);
        Frames();
        Assert.Equal(0, root.Children.Length);
        Assert.Same(sleeper, Assert.Single(World.All<Sleeper>(inactive: true).ToList()));
    }
}
