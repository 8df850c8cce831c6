/*
 * Plays keys, touches and gamepads in through Inject and Gamepads.Injected, steps frames with
 * Frames(), and then asks Input what the game would see. Injected events count only once a frame
 * has run, so each check comes after a Frames() call. Input and Gamepads are static, so a test
 * that switches something on also puts it back.
 */
namespace Lorvex.Tests;

public sealed class InputTests : InWorld
{
    [Fact]
    public void ATapLastsOneFrameAndAHoldUntilLetGo()
    {
        Inject.Tap(Key.Space);
        Inject.Hold(Key.W, true);
        Frames();
        Assert.True(Input.Pressed(Key.Space) && Input.Held(Key.W));
        Assert.Equal(1, Input.AxisRaw("Vertical"));
        Frames();
        Assert.True(!Input.Held(Key.Space) && Input.Held(Key.W) && !Input.Pressed(Key.W));
        Inject.Hold(Key.W, false);
        Frames();
        Assert.False(Input.Held(Key.W));
    }

    [Fact]
    public void KeysThatWriteTextDontMoveTheSoldier()
    {
        // While text is being written W neither counts as held nor moves an axis, but Escape still
        // gets through and the letter arrives as an event.
        Input.TextEntry = true;
        Inject.Hold(Key.W, true);
        Inject.Tap(Key.Escape);
        Inject.Type("w");
        Frames();
        Assert.False(Input.Held(Key.W));
        Assert.True(Input.Pressed(Key.Escape));
        Assert.Equal(0, Input.AxisRaw("Vertical"));
        Assert.Contains(Input.Events, happened => happened.Text == "w");
        Input.TextEntry = false;
        Inject.Hold(Key.W, false);
        Frames(2);
    }

    [Fact]
    public void TwoQuickTapsBetweenTwoFramesAreTwoTaps()
    {
        foreach (var phase in (TouchPhase[])[TouchPhase.Began, TouchPhase.Ended, TouchPhase.Began, TouchPhase.Moved, TouchPhase.Ended])
            Inject.Touch(3, phase, Vector2.One);
        var seen = new List<TouchPhase>();
        // Six frames are more than the five phases need. The Moved that shares a finger with a
        // waiting Ended is not expected to show up.
        for (var i = 0; i < 6; i++)
        {
            Frames();
            seen.AddRange(Input.Touches.Select(touch => touch.Phase));
        }
        Assert.Equal([TouchPhase.Began, TouchPhase.Ended, TouchPhase.Began, TouchPhase.Ended], seen);
    }

    [Fact]
    public void AButtonOfAPlayedGamepadIsPressedForOneFrame()
    {
        var pad = Gamepads.Injected = new Gamepad();
        pad.Set(PadButton.South, true);
        Frames();
        Assert.True(pad.Pressed(PadButton.South));
        Frames();
        Assert.True(pad.Held(PadButton.South) && !pad.Pressed(PadButton.South));
        Gamepads.Injected = null;
    }

    [Theory]
    [InlineData("Axis 1", 1), InlineData("Axis 20", 20), InlineData("Axis 0", 0), InlineData("Axis 21", 0), InlineData("Axis x", 0)]
    public void AnAxisThatNoGamepadHasIsAtRest(string name, float pushed)
    {
        var pad = Gamepads.Injected = new Gamepad { Unknown = true };
        // Axis names count from 1 and the array from 0: "Axis 20" reads RawAxes[19], which holds
        // 20. Numbers outside 1 to 20 and names without a number give 0.
        for (var i = 0; i < pad.RawAxes.Length; i++) pad.RawAxes[i] = i + 1;
        Assert.Equal(pushed, Input.Axis(name));
        Gamepads.Injected = null;
    }
}
