namespace Lorvex.Tests;

public sealed class GlassTests : InWorld
{
    static void Frame()
    {
        Frames();
        LXTouchControls.BeginFrame();
        LXTouchControls.Glass(LXTouchControls.Mode.Soldier);
    }

    static Vector2 At(LXKeys.Action action)
    {
        var middle = LXTouchControls.Find(action)!.Room.Center;
        return new(middle.X, Window.Height - middle.Y);
    }

    static void Touch(int finger, TouchPhase phase, Vector2 at)
    {
        Inject.Touch(finger, phase, at);
        Frame();
    }

    [Fact]
    public void EachFingerHasItsOwnButton()
    {
        Frame();
        Touch(0, TouchPhase.Began, At(LXActions.Fire));
        Touch(1, TouchPhase.Began, At(LXActions.Reload));
        // a tap lasts one frame, however long the finger stays; the trigger stays pulled
        Assert.True(LXTouch.GetKeyDown(Key.R) && LXTouch.GetMouseButton(0));
        Frame();
        Assert.True(!LXTouch.GetKey(Key.R) && LXTouch.GetMouseButton(0));
        Touch(1, TouchPhase.Ended, At(LXActions.Reload));
        Assert.True(LXTouch.GetMouseButton(0));

        // another layout lets go of everything
        Frames();
        LXTouchControls.BeginFrame();
        LXTouchControls.Glass(LXTouchControls.Mode.Menu);
        Assert.False(LXTouch.GetMouseButton(0));
        Touch(0, TouchPhase.Ended, Vector2.One);
        LXTouchControls.Glass(LXTouchControls.Mode.Menu);
    }

    /// <summary>A pilot steers, and a gunner turns his tower with the same buttons; a passenger has none.</summary>
    [Fact]
    public void EachSeatHasItsOwnButtons()
    {
        foreach (var (mode, fires, climbs) in ((LXTouchControls.Mode, bool, bool)[])[(LXTouchControls.Mode.Car, false, false),
            (LXTouchControls.Mode.Heli, false, true), (LXTouchControls.Mode.CarGun, true, false)])
        {
            LXTouchControls.Glass(mode);
            Assert.Equal((mode, fires, climbs),
                (mode, LXTouchControls.Find(LXActions.Fire) != null, LXTouchControls.Find(LXActions.Lift) != null));
            Inject.Touch(0, TouchPhase.Began, At(LXActions.SteerRight));
            for (var i = 0; i < 20; i++)
            {
                Frames();
                LXTouchControls.BeginFrame();
                LXTouchControls.Glass(mode);
            }
            Assert.Equal((fires ? 0f : 1, fires ? 1f : 0), (LXTouch.drive.X, LXTouch.turret));
            Inject.Touch(0, TouchPhase.Ended, Vector2.One);
            Frames();
            LXTouchControls.BeginFrame();
            LXTouchControls.Glass(mode);
        }
        LXTouchControls.Glass(LXTouchControls.Mode.Passenger);
        Assert.Null(LXTouchControls.Find(LXActions.SteerRight));
        LXTouchControls.Glass(LXTouchControls.Mode.Menu);
    }

    [Fact]
    public void RareButtonsCoverNoOthersAndLeaveTheMiddleFree()
    {
        Frame();
        var usual = LXTouchControls.Cur;
        var rooms = usual.Select(static button => button.Room).Concat(Enumerable.Range(0, 5).Select(LXHudSlots.Slot)).ToArray();
        for (var i = usual.Length; i < rooms.Length; i++)
        {
            Assert.True(MathF.Abs(rooms[i].Center.X - Window.Width / 2f) > 0.08f * Window.Width,
                $"slot {i - usual.Length} is before his eyes");
            for (var j = 0; j < i; j++)
                Assert.True(Vector2.Distance(rooms[i].Center, rooms[j].Center) > 0.49f * (rooms[i].Width + rooms[j].Width),
                    $"slot {i - usual.Length} lies on {(j < usual.Length ? usual[j].Label : "another slot")}");
        }
    }

    [Fact]
    public void OwnPlacesStayOnTheScreen()
    {
        var usual = new Rect(100, 100, 50, 50);
        Assert.Equal(usual, LXTouchControls.Custom(usual, new(0, 0, 1, 0.5f)));
        var moved = LXTouchControls.Custom(usual, new(2, 0, 5, 1));
        Assert.Equal((100, Window.Width), (moved.Width, moved.Right));
    }
}
