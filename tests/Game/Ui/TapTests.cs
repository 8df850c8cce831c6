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
        Assert.True(LXTap.ClickAt(new(250, 220), 0));
        Assert.Equal("popup", pressed);

        Draw("row", new(210, 210, 50, 20), scrolled: true);
        Draw("frame", new(100, 100, 300, 300));
        LXTap.ClickAt(new(250, 220), 0);
        Assert.Equal("row", pressed);
    }

    [Fact]
    public void AFingerMayMissALittleButNotOutOfAList()
    {
        Draw("plain", new(100, 100, 50, 50));
        Draw("row", new(300, 100, 50, 50), scrolled: true);
        Assert.True(LXTap.ClickAt(new(156, 120), 8));
        Assert.False(LXTap.ClickAt(new(156, 120), 0));
        Assert.False(LXTap.ClickAt(new(356, 120), 8));
    }

    [Fact]
    public void AButtonLivesAsLongAsItIsDrawn()
    {
        Draw("old", new(100, 100, 50, 50));
        Frames();
        Assert.True(LXTap.ClickAt(new(120, 120), 0));
        Frames();
        Assert.False(LXTap.ClickAt(new(120, 120), 0));
    }

    [Fact]
    public void AFingerThatScrollsPressesNothing()
    {
        var service = new Node().Add<LXTap>();
        Assert.Equal("row", After(0));
        Assert.Equal("", After(200));
        service.Node.Destroy();

        string After(float way)
        {
            pressed = "";
            var at = new Vector2(320, Window.Height - 120);
            foreach (var (phase, moved) in ((TouchPhase, float)[])[(TouchPhase.Began, 0), (TouchPhase.Moved, way),
                (TouchPhase.Moved, 0), (TouchPhase.Ended, 0)])
            {
                Draw("row", new(300, 100, 50, 50), scrolled: true);
                Inject.Touch(5, phase, at + new Vector2(0, moved));
                Frames();
            }
            Frames(2);
            return pressed;
        }
    }

    /// <summary>Two rows of buttons over a backdrop.</summary>
    sealed class Screen : Component
    {
        public string Pressed = "";

        protected override void DrawGui()
        {
            foreach (var (name, room) in ((string, Rect)[])[("first", new(100, 100, 80, 40)), ("below", new(100, 200, 80, 40)),
                ("aside", new(400, 190, 80, 40))])
                if (LXTap.Button(room, name))
                    Pressed = name;
        }
    }

    /// <summary>Of two fingers at once, one closes the screen on which the other presses.</summary>
    [Fact]
    public void APressOnAScreenThatHasGoneIsForgotten()
    {
        var screen = new Node().Add<Screen>();
        Pass(2);
        Assert.True(LXTap.ClickAt(new(140, 120), 0));
        screen.Enabled = false;
        Pass(3);
        screen.Enabled = true;
        Pass(2);
        Assert.Equal("", screen.Pressed);
    }

    [Fact]
    public void AGamepadGoesFromButtonToButtonAndPressesWhereItsCursorStands()
    {
        // a click soon after a touch would be taken for its echo
        Pass(50);
        var screen = new Node().Add<Screen>();
        var services = new Node();
        services.Add<LXTouchControls>();
        services.Add<LXTap>();
        LXTouchControls.PadCursor = true;
        var pad = Gamepads.Injected = new Gamepad();
        pad.LeftTrigger = 1;
        Pass(2);
        pad.LeftTrigger = 0;
        // it begins on the first one by itself
        Pass();
        Assert.Equal(new Vector2(140, 120), LXTouchControls.PadCursorPos);
        Assert.Equal(new Vector2(140, 220), Push(0, -1));
        Assert.Equal(new Vector2(440, 210), Push(1, 0));
        pad.Set(PadButton.South, true);
        Pass(2);
        pad.Set(PadButton.South, false);
        Pass(2);
        Assert.Equal("aside", screen.Pressed);

        // freely, with the stick: it clicks like a mouse
        for (var i = 0; i < 300 && LXTouchControls.PadCursorPos.X > 180; i++) Stick(new(-1, 0));
        for (var i = 0; i < 300 && LXTouchControls.PadCursorPos.Y > 130; i++) Stick(new(0, 1));
        Stick(default);
        pad.Set(PadButton.South, true);
        Pass(2);
        pad.Set(PadButton.South, false);
        Pass(3);
        Assert.Equal("first", screen.Pressed);
        Gamepads.Injected = null;
        LXTouchControls.PadCursor = false;
        Pass(2);

        Vector2 Push(float x, float y)
        {
            pad.DPad = new(x, y);
            Pass();
            pad.DPad = default;
            Pass(2);
            return LXTouchControls.PadCursorPos;
        }

        void Stick(Vector2 way)
        {
            pad.LeftStick = way;
            Pass();
        }
    }

    /// <summary>Without a window the screens don't run by themselves.</summary>
    static void Pass(int frames = 1)
    {
        for (var i = 0; i < frames; i++)
        {
            Frames();
            Gui.RunScreens(drawing: false);
        }
    }
}
