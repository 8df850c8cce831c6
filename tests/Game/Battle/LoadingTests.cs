namespace Lorvex.Tests;

public sealed class LoadingTests : InWorld
{
    public LoadingTests()
    {
        foreach (var name in (string[])["one", "two", "three", "four", LXScenes.MenuScene]) Scenes.Add(name, static () => { });
    }

    static void Finish() => Until(static () => !LXLoader.Busy);

    [Theory]
    [InlineData(3)]
    [InlineData(20)]
    [InlineData(45)]
    public void TheLastOfSeveralWishesIsWhatThePlayerGets(int framesLater)
    {
        LXLoader.LoadCovered("one");
        Time.Scale = 0;
        Frames(framesLater);
        foreach (var name in (string[])["two", "three", "four"]) LXLoader.LoadCovered(name);
        Finish();
        Assert.Equal(("four", 0f, 1f), (Scenes.Current.Name, LXLoader.Cover, Time.Scale));
    }

    /// <summary>All maps are played in one scene.</summary>
    [Theory]
    [InlineData("Hostomel", 2)]
    [InlineData("Andriivka", 1)]
    public void AnotherMapAskedForWhileTheCoverLiftsIsBuiltToo(string map, int wanted)
    {
        var built = 0;
        Scenes.Add(LXScenes.BattleScene, () => built++);
        LXScenes.CurrentMap = "Andriivka";
        LXLoader.LoadCovered(LXScenes.BattleScene);
        Until(() => built > 0 && LXLoader.Cover < 1);
        LXScenes.CurrentMap = map;
        LXLoader.LoadCovered(LXScenes.BattleScene);
        Finish();
        Assert.Equal(wanted, built);
    }

    [Fact]
    public void ALoadThatBreaksOffEndsInTheMenu()
    {
        LXLoader.LoadCovered("one");
        Frames(20);
        World.First<LXLoader>()!.StopRoutines();
        Finish();
        Assert.Equal((LXScenes.MenuScene, 0f), (Scenes.Current.Name, LXLoader.Cover));
    }
}
