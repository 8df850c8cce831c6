namespace Lorvex.Tests;

public sealed class TapTests : InWorld
{
    string pressed = "";

    // what the test before drew is gone then
    public TapTests() => Frames(2);

    void Draw(string name, Rect room, bool scrolled = false) => LXTap.Register(room, () => pressed = name, scrolled);

    [Fact]
    public void TheButtonInFrontIsPressed()
    {
        Draw("screen", new(100, 100, 300, 300));
        Draw("popup", new(200, 200, 100, 50));
        Assert.True(LXTap.PressAt(new(250, 220), 0));
        Assert.Equal("popup", pressed);

        Draw("row", new(210, 210, 50, 20), scrolled: true);
        Draw("frame", new(100, 100, 300, 300));
        LXTap.PressAt(new(250, 220), 0);
        Assert.Equal("row", pressed);
    }

    [Fact]
    public void AFingerMayMissALittleButNotOutOfAList()
    {
        Draw("plain", new(100, 100, 50, 50));
        Draw("row", new(300, 100, 50, 50), scrolled: true);
        Assert.True(LXTap.PressAt(new(156, 120), 8));
        Assert.False(LXTap.PressAt(new(156, 120), 0));
        Assert.False(LXTap.PressAt(new(356, 120), 8));
    }

    [Fact]
    public void AButtonLivesAsLongAsItIsDrawn()
    {
        Draw("old", new(100, 100, 50, 50));
        Frames();
        Assert.True(LXTap.OnButton(new(120, 120)));
        Frames();
        Assert.False(LXTap.OnButton(new(120, 120)));
        Assert.False(LXTap.PressAt(new(120, 120), 0));
    }

    [Fact]
    public void AGamepadGoesFromButtonToButton()
    {
        Draw("backdrop", new(0, 0, Window.Width, Window.Height));
        Draw("first", new(100, 100, 80, 40));
        Draw("below", new(100, 200, 80, 40));
        Draw("aside", new(400, 190, 80, 40));
        Assert.True(LXTap.FirstButton(out var at));
        Assert.Equal(new Vector2(140, 120), at);
        Assert.Equal(new Vector2(140, 220), LXTap.NextButton(at, new(0, 1)));
        Assert.Equal(new Vector2(440, 210), LXTap.NextButton(at, new(1, 0)));
        Assert.Equal(at, LXTap.NextButton(at, new(0, -1)));
    }
}
