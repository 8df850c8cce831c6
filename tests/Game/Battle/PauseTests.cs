namespace Lorvex.Tests;

public sealed class PauseTests : InWorld
{
    static void Press(Key key)
    {
        Inject.Tap(key);
        Frames(2);
    }

    static (LXGameState.State, bool, float) Now => (LXGameState.Current, LXSettings.Open, Time.Scale);

    /// <summary>Whoever of the two was there first.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void EachEscapeDoesOneThing(bool settingsAreOlder)
    {
        if (settingsAreOlder)
        {
            LXSettings.Show();
            LXSettings.Hide();
        }
        new Node("battle").Add<LXBattle>();
        Frames(2);

        Press(Key.Escape);
        Assert.Equal((LXGameState.State.Paused, false, 0), Now);
        LXSettings.Show();
        Press(Key.Escape);
        Assert.Equal((LXGameState.State.Paused, false, 0), Now);
        Press(Key.Escape);
        Assert.Equal((LXGameState.State.Playing, false, 1), Now);
    }

    [Fact]
    public void APauseDoesNotOutliveItsBattle()
    {
        var battle = new Node("battle");
        battle.Add<LXBattle>();
        Frames(2);
        Press(Key.Escape);
        battle.Destroy();
        Frames();
        Assert.Equal((1f, false), (Time.Scale, Listener.Paused));
    }

    [Fact]
    public void LeftAltLendsTheMouseToTheScreens()
    {
        var battle = new Node("battle").Add<LXBattle>();
        new Node("mouse").Add<LXPc>();
        Frames(2);
        battle.Possess(LXSoldierTemplate.Spawn(Vector3.Zero));

        Inject.Hold(Key.LeftAlt, true);
        Frames();
        Assert.Equal((false, true), (LXCursor.Locked, LXPc.Free));
        Inject.Hold(Key.LeftAlt, false);
        Frames();
        Assert.Equal((true, false), (LXCursor.Locked, LXPc.Free));

        // let go only when the game is paused: the pause menu needs the pointer
        Inject.Hold(Key.LeftAlt, true);
        Press(Key.Escape);
        Inject.Hold(Key.LeftAlt, false);
        Frames(2);
        Assert.False(LXCursor.Locked);
        Press(Key.Escape);
        Assert.True(LXCursor.Locked);
    }
}
