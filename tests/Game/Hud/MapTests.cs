namespace Lorvex.Tests;

public sealed class DeployTests
{
    [Theory]
    [InlineData(0, "Ukraine base, A, B, C, Russia base")]
    [InlineData(1, "Russia base, C, B, A, Ukraine base")]
    public void FromTheOwnBaseToTheEnemys(int side, string places)
    {
        List<LXWar.PointState> told =
            [new("Russia base", 1, -1), new("B", -1, 0), new("C", 1, -1), new("A", 0, 1), new("Ukraine base", 0, 1)];
        Assert.Equal(places, string.Join(", ", LXSpawnPick.InOrder(told, side).Select(static place => place.Label)));
    }
}

public sealed class NextLifeTests : WithHost
{
    [Fact]
    public void TheDeadChooseWhereTheyComeBackUnlessTheyHadOnlyOneLife()
    {
        LXNet.Session.InBattle = true;
        new Node("choice").Add<LXSpawnPick>();
        new Node("flag").Add<LXBasePoint>();
        var soldier = LXNet.Me!.Soldier = Obedient(default);
        new Node("battle").Add<LXBattle>().OnFoot.Take(soldier);
        Frames(2);
        soldier.Body.Kill();
        Seconds(3);
        Assert.True(LXSpawnPick.Showing);
        LXOneLife.Mode = true;
        Frames();
        Assert.False(LXSpawnPick.Showing);
    }
}

public sealed class MapTests : InWorld
{
    /// <summary>Where the player taps is where his order goes, however close he looks, also at the edges.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    public void APlaceOnTheMapIsThatPlaceInTheWorld(int closer)
    {
        LXMap.MapRect = new Rect(560, 176, 800, 800);
        LXMap.Show(new Bounds(new(-700, -5, 100), new(1100, 20, 1300)));
        for (var i = 0; i < closer; i++) LXMap.ZoomAt(new(1300, 200), true);
        foreach (var place in (ReadOnlySpan<Vector3>)[new(200, 0, 700), new(-698, 0, 102), new(1098, 0, 1298)])
        {
            var back = LXMap.FromMap(LXMap.ToMap(place, LXMap.MapRect));
            Assert.True((back - place).Flat.Length() < 0.1f, $"{place} became {back}");
        }
        // north is up, east is right
        Assert.True(LXMap.ToMap(new(0, 0, 900), LXMap.MapRect).Y < LXMap.ToMap(new(0, 0, 200), LXMap.MapRect).Y);
        Assert.True(LXMap.ToMap(new(900, 0, 0), LXMap.MapRect).X > LXMap.ToMap(new(200, 0, 0), LXMap.MapRect).X);
        for (var i = 0; i < closer; i++) LXMap.ZoomAt(default, false);
    }
}
