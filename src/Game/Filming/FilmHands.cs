namespace Lorvex;

/// <summary>
/// How a director holds the camera. On glass the left half is a stick, the right half turns it, and the right edge lifts it; at a desk he
/// has keys and the mouse. A short touch is a tap on the map.
/// </summary>
public sealed class FilmHands(LXCine set)
{
    enum Role { Screens, Stick, Look, Lift, Bubble }

    sealed class Finger
    {
        public Role Role;
        public Vector2 Start, Last;
        public double Began;
        public float Moved;
    }

    // Shares of the screen's width: the stick is left of the first, the lift right of the second.
    const float StickWide = 0.5f;
    const float LiftFrom = 0.9f;

    // Of the screen's height: a finger's way to full speed. Less than this share of it is none.
    const float FullWay = 0.11f;
    const float DeadZone = 0.08f;

    // Pixels and seconds in which a touch is a tap, and pixels after which the bubble is dragged.
    const float TapWay = 18;
    const float TapSeconds = 0.4f;
    const float DragWay = 12;

    // Three fingers at once bring the panel back, at most so often.
    const int Calling = 3;
    const double CallPause = 0.6;

    // Pixels of a finger for one unit of the mouse's axes, and of a gamepad's stick.
    const float MouseTurn = 12;
    const float PadTurn = 3;

    readonly Dictionary<int, Finger> fingers = [];
    double called = -10;

    /// <summary>What began before doesn't count any more.</summary>
    public void Forget() => fingers.Clear();

    public void Frame()
    {
        var eye = set.Eye;
        eye.Look = Vector2.Zero;
        eye.Stick = Vector2.Zero;
        eye.Lift = 0;
        CallPanel();
        foreach (var touch in Input.Touches) Follow(touch);
        var full = FullWay * Window.Height;
        foreach (var finger in fingers.Values)
        {
            var way = (finger.Last - finger.Start) / full;
            if (finger.Role == Role.Stick && way.Length() >= DeadZone) eye.Stick = new Vector2(way.X, -way.Y) / MathF.Max(way.Length(), 1);
            if (finger.Role == Role.Lift) eye.Lift = MathF.Abs(way.Y) < DeadZone ? 0 : Math.Clamp(-way.Y, -1, 1);
        }
        if (Input.Touches.Count == 0 && !Device.Mobile) AtDesk(eye);
    }

    // ---- fingers ----

    void CallPanel()
    {
        if (Input.Touches.Count < Calling || Time.Unscaled - called <= CallPause) return;
        var fresh = false;
        foreach (var touch in Input.Touches) fresh |= touch.Phase == TouchPhase.Began;
        if (!fresh) return;
        called = Time.Unscaled;
        set.Panel.BubbleHidden = false;
        set.Panel.Open = true;
    }

    void Follow(in Touch touch)
    {
        var at = new Vector2(touch.At.X, Window.Height - touch.At.Y);
        if (touch.Phase == TouchPhase.Began)
        {
            fingers[touch.Id] = new() { Role = RoleAt(at), Start = at, Last = at, Began = Time.Unscaled };
            return;
        }
        if (!fingers.TryGetValue(touch.Id, out var finger)) return;
        var way = at - finger.Last;
        finger.Last = at;
        finger.Moved += way.Length();
        if (touch.Phase < TouchPhase.Ended)
        {
            if (finger.Role == Role.Look) set.Eye.Look += new Vector2(way.X, -way.Y);
            if (finger.Role == Role.Bubble && finger.Moved > DragWay) set.Panel.DragBubble(at);
            return;
        }

        fingers.Remove(touch.Id);
        if (finger.Role == Role.Bubble)
        {
            if (finger.Moved <= DragWay) set.Panel.Open = !set.Panel.Open;
            else set.Panel.SnapBubble();
        }
        else if (finger.Role != Role.Screens && finger.Moved < TapWay && Time.Unscaled - finger.Began < TapSeconds) set.Staging.Tap(at);
    }

    Role RoleAt(Vector2 at) => set.Panel.OnBubble(at) ? Role.Bubble
        : set.Panel.OverUi(at) ? Role.Screens
        : at.X > LiftFrom * Window.Width ? Role.Lift
        : at.X < StickWide * Window.Width ? Role.Stick : Role.Look;

    // ---- keys, mouse and gamepad ----

    void AtDesk(FilmCamera eye)
    {
        eye.Stick = LXTouch.Walk;
        eye.Lift = LXTouchControls.PadRT - LXTouchControls.PadLT;
        if (Input.Held(Key.E) || Input.Held(Key.Space)) eye.Lift = 1;
        // where Q steps aside it can't sink as well
        if (Input.Held(Key.LeftControl) || Input.Held(Key.Q) && LXKeys.Shown(LXActions.Left) != Key.Q) eye.Lift = -1;
        var looks = Input.Held(Key.Mouse1);
        eye.Look += looks ? MouseTurn * new Vector2(LXTouch.GetAxis("Mouse X"), LXTouch.GetAxis("Mouse Y")) : PadTurn * LXTouch.look;
        if (LXCursor.Locked != looks) LXCursor.Hold(looks);
        if (!Input.Pressed(Key.Mouse0)) return;
        var at = new Vector2(Input.Mouse.X, Window.Height - Input.Mouse.Y);
        if (set.Panel.OnBubble(at)) set.Panel.Open = !set.Panel.Open;
        else if (!set.Panel.OverUi(at)) set.Staging.Tap(at);
    }
}
