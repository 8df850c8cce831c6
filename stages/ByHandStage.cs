using System.Collections;

namespace Lorvex.Stages;

/// <summary>Played without keyboard and mouse: with a gamepad that isn't there, and with fingers on the glass.</summary>
public abstract class ByHandStage : Stage
{
    private protected readonly Gamepad pad = new();

    /// <summary>He plays with them now, else with the gamepad.</summary>
    protected bool fingers;

    protected string Name(string what) => $"{(fingers ? "finger" : "pad")}-{what}";

    OnPad? onPad;
    readonly OnGlass onGlass = new();

    private protected Thumbs Thumbs => fingers ? onGlass : onPad ??= new(pad);

    /// <summary>With the stick and A, or with the tip of a finger.</summary>
    protected IEnumerator Choose(Vector2 at) => Thumbs.Choose(at);

    protected IEnumerator Choose(string label, int which = 0)
    {
        for (var end = Time.Unscaled + 3; LXTap.Find(label).Count <= which;)
        {
            if (Time.Unscaled > end)
            {
                Check(false, $"{Name(label)} isn't there");
                yield return Picture(Name($"no {label}"));
                yield break;
            }
            yield return null;
        }
        yield return Choose(LXTap.Find(label)[which].Center);
    }

    /// <summary>By frames: in a pause no seconds pass.</summary>
    protected IEnumerator Press(PadButton button)
    {
        pad.Set(button, true);
        yield return Wait.Frames(3);
        pad.Set(button, false);
        yield return Wait.Frames(5);
    }

    protected IEnumerator Step(float x, float y)
    {
        pad.DPad = new Vector2(x, y);
        yield return Wait.Frames(2);
        pad.DPad = default;
        yield return Wait.Frames(2);
    }

    /// <summary>With the stick to a place on the screen, in pixels from the top left.</summary>
    protected IEnumerator PointAt(Vector2 at) => (onPad ??= new(pad)).PointAt(at);

    // ---- fingers ----

    /// <summary>Where a button's middle is now, in pixels from the bottom left as fingers count.</summary>
    private protected static Vector2 At(LXKeys.Action action) => FromTop(LXTouchControls.Find(action)!.Room.Center);

    private protected static Vector2 FromTop(Vector2 at) => new(at.X, Window.Height - at.Y);

    private protected static void Down(int finger, Vector2 at) => Inject.Touch(finger, TouchPhase.Began, at);
    private protected static void Move(int finger, Vector2 at) => Inject.Touch(finger, TouchPhase.Moved, at);
    private protected static void Up(int finger, Vector2 at) => Inject.Touch(finger, TouchPhase.Ended, at);

    /// <summary>Slowly enough to be seen; in a pause too.</summary>
    private protected static IEnumerator Pull(Vector2 from, Vector2 to)
    {
        const int steps = 8;
        Down(0, from);
        yield return Wait.Frames(2);
        for (var i = 1; i <= steps; i++)
        {
            Move(0, Vector2.Lerp(from, to, (float)i / steps));
            yield return Wait.Frames(1);
        }
        Up(0, to);
        yield return Wait.Frames(2);
    }

    private protected static IEnumerator Tap(Vector2 fromTop)
    {
        Down(0, FromTop(fromTop));
        yield return Wait.Frames(2);
        Up(0, FromTop(fromTop));
        yield return Wait.Frames(2);
    }
}
