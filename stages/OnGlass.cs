using System.Collections;

namespace Lorvex.Stages;

/// <summary>
/// Nothing but his thumbs on a telephone: the left one walks and shoots, the right one looks around and has the other buttons.
/// </summary>
sealed class OnGlass : Thumbs
{
    /// <summary>So far does the right one pull before it comes back, of the screen's width.</summary>
    const float Pull = 0.1f;

    sealed class Thumb
    {
        /// <summary>Every touch has a number of its own.</summary>
        static int touches = 100;

        int touch;

        public bool Down { get; private set; }

        /// <summary>In pixels from the bottom left.</summary>
        public Vector2 At { get; private set; }

        public void Put(Vector2 at)
        {
            Lift();
            Down = true;
            Inject.Touch(touch = touches++, TouchPhase.Began, At = at);
        }

        public void Slide(Vector2 to) => Inject.Touch(touch, TouchPhase.Moved, At = to);

        public void Lift()
        {
            if (Down) Inject.Touch(touch, TouchPhase.Ended, At);
            Down = false;
        }
    }

    readonly Thumb left = new(), right = new();

    /// <summary>The button below each.</summary>
    LXTouchControls.Btn? leftOn, rightOn;

    Vector2 walks;

    static Vector2 Screen => new(Window.Width, Window.Height);

    static Vector2 Stick => new Vector2(0.12f, 0.2f) * Screen;

    static Vector2 Free => new Vector2(0.55f, 0.5f) * Screen;

    /// <summary>Of a wide pull; as fast as the player has it in his settings.</summary>
    static float DegreesPerPixel => LXPrefs.Sensitivity * 0.1f * 1080 / Window.Height;

    protected override void LookBy(Vector2 degrees)
    {
        if (rightOn != null) return;
        if (!right.Down) right.Put(Free);
        else if (Vector2.Distance(right.At, Free) > Pull * Window.Width) right.Lift();
        else right.Slide(right.At + degrees / DegreesPerPixel);
    }

    protected override void Still()
    {
        if (rightOn == null) right.Lift();
    }

    public override void Walk(Vector2 way)
    {
        walks = way;
        if (leftOn != null) return;
        if (way == default) left.Lift();
        else if (!left.Down)
        {
            // it comes down before it moves
            left.Put(Stick);
            Routines.Run(Pushed());
        }
        else left.Slide(Stick + 0.17f * Window.Height * way);

        IEnumerator Pushed()
        {
            yield return Wait.Frames(2);
            if (walks != default) Walk(walks);
        }
    }

    protected override void Put(LXKeys.Action action, bool down)
    {
        // of two that do the same, the second is the left thumb's
        if (Array.FindLast(LXTouchControls.Cur, button => button.Action == action) is not { } button)
        {
            if (down) Log.Error($"the glass has no button \"{action.Name}\"");
            else LiftFrom(action);
            return;
        }
        if (!down)
        {
            LiftFrom(action);
            return;
        }
        var centre = button.Room.Center with { Y = Window.Height - button.Room.Center.Y };
        if (centre.X < Window.Width / 2)
        {
            left.Put(centre);
            leftOn = button;
        }
        else
        {
            right.Put(centre);
            rightOn = button;
        }
    }

    void LiftFrom(LXKeys.Action action)
    {
        if (rightOn?.Action == action)
        {
            right.Lift();
            rightOn = null;
        }
        if (leftOn?.Action != action) return;
        left.Lift();
        leftOn = null;
        Walk(walks);
    }

    public override IEnumerator Choose(Vector2 at)
    {
        right.Put(at with { Y = Window.Height - at.Y });
        yield return Wait.Frames(2);
        right.Lift();
        yield return Wait.Frames(5);
    }
}
