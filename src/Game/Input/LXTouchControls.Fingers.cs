namespace Lorvex;

/// <summary>Each finger belongs to what it landed on: a button, the stick, or the free glass, where it looks around or clicks.</summary>
public sealed partial class LXTouchControls
{
    /// <summary>Of fingers on free glass. Pending: a click or the beginning of a pull; Two: they turn and pinch together.</summary>
    enum Gesture { None, Pending, Pointer, Look, Two }

    /// <summary>Who keeps his finger still for so long pulls, in seconds.</summary>
    const double PullAfter = 0.14;

    static Gesture gesture;

    /// <summary>The fingers on free glass, by their ids.</summary>
    static readonly List<int> free = [];

    static double gestureStart;
    static Vector2 gestureStartPos;

    /// <summary>Pixels between two of them in the last frame.</summary>
    static float lastPinch;

    /// <summary>The finger on the stick, -1 for none, where it landed and where it is.</summary>
    static int joyFinger = -1;
    static Vector2 joyOrigin, joyPos;

    static float carSteer;
    static bool tapUpNextFrame;

    /// <summary>It lies over the upper part of the glass.</summary>
    public static bool DrawerOpen { get; private set; }

    /// <summary>How fast fingers and gamepad look around.</summary>
    static float sens = 1;

    static void ChangeSens(float by)
    {
        sens = Math.Clamp(sens + by, 0.2f, 4);
        Prefs.SetFloat("rz.touch.sens", sens);
        Prefs.Save();
    }

    static Vector2 FromTop(Vector2 at) => new(at.X, Window.Height - at.Y);

    static void Fingers()
    {
        for (var i = 0; i < Input.Touches.Count; i++)
        {
            var touch = Input.Touches[i];
            if (touch.Phase == TouchPhase.Began) Began(touch);
            else if (touch.Phase < TouchPhase.Ended) Moved(touch);
            else Ended(touch);
        }
        if (gesture == Gesture.Pending && free.Count == 1 && Time.Unscaled - gestureStart > PullAfter) Pull();
        Pinch();
        Vehicle();
        Walk();
    }

    static void Began(in Touch touch)
    {
        lastTouchTime = Time.Unscaled;
        var at = FromTop(touch.At);
        if (Current is not (Mode.Hidden or Mode.Menu) && (Drawer(at) || Button(touch.Id, at) || Stick(touch))) return;

        free.Add(touch.Id);
        if (gesture == Gesture.None)
        {
            gestureStart = Time.Unscaled;
            gestureStartPos = touch.At;
            gesture = LXCursor.Locked && Current != Mode.Menu ? Gesture.Look : Gesture.Pending;
        }
        else if (free.Count == 2)
        {
            if (gesture == Gesture.Pending)
            {
                gesture = Gesture.Two;
                SetMouse(1, true);
            }
            lastPinch = PinchDistance();
        }
    }

    static bool Drawer(Vector2 at)
    {
        if (drawerToggle.Contains(at))
        {
            DrawerOpen = !DrawerOpen;
            return true;
        }
        if (!DrawerOpen) return false;
        for (var i = 0; i < drawer.Length; i++)
        {
            if (!DrawerRoom(i).Contains(at)) continue;
            var (_, key, act) = drawer[i];
            if (act == StartCalibration || act == LXSpawning.AskRespawn) DrawerOpen = false;
            act?.Invoke();
            if (key != null) PressOnce(key.Code);
            return true;
        }
        return false;
    }

    static bool Button(int finger, Vector2 at)
    {
        const float blunt = 6;
        foreach (var button in Cur)
        {
            if (Hidden(button) || Vector2.Distance(button.Room.Center, at) > button.Room.Width / 2 + blunt) continue;
            button.Finger = finger;
            // where the game itself runs on after one press, the button needn't stay down
            switch (LXPrefs.ToggleRun && button.Action == LXActions.Sprint ? Kind.Tap : button.Kind)
            {
                case Kind.Tap:
                    PressOnce(button.Key);
                    break;
                case Kind.Hold:
                    Press(button.Key);
                    break;
                case Kind.Latch:
                    button.Latched = !button.Latched;
                    if (button.Latched) Press(button.Key);
                    else Release(button.Key);
                    break;
            }
            return true;
        }
        return false;
    }

    /// <summary>The lower left of the glass.</summary>
    static bool Stick(in Touch touch)
    {
        const float zoneWidth = 0.42f;
        const float zoneHeight = 0.62f;
        var safe = Window.SafeArea;
        var at = FromTop(touch.At);
        if (!JoystickActive || joyFinger >= 0 || at.X > safe.X + zoneWidth * safe.Z || at.Y < safe.Y + (1 - zoneHeight) * safe.W)
            return false;
        joyFinger = touch.Id;
        joyOrigin = touch.At;
        joyPos = touch.At;
        return true;
    }

    static void Moved(in Touch touch)
    {
        if (touch.Id == joyFinger)
        {
            joyPos = touch.At;
            return;
        }
        if (!free.Contains(touch.Id)) return;
        // screens of all sizes turn alike
        var turn = touch.Move * (sens * 0.1f * 1080 / Math.Max(Window.Height, 1));
        switch (gesture)
        {
            case Gesture.Pending:
                if (Vector2.Distance(touch.At, gestureStartPos) > 0.25f * u) Pull();
                break;
            case Gesture.Pointer:
                LXTouch.look += turn;
                break;
            case Gesture.Look when touch.Id == free[0]:
                LXTouch.look += turn;
                break;
            case Gesture.Two:
                LXTouch.look += turn / free.Count;
                break;
        }
    }

    static void Pull()
    {
        gesture = Gesture.Pointer;
        SetMouse(0, true);
    }

    static void Ended(in Touch touch)
    {
        if (touch.Id == joyFinger)
        {
            joyFinger = -1;
            return;
        }
        foreach (var button in Cur)
        {
            if (button.Finger != touch.Id) continue;
            button.Finger = -1;
            if (button.Kind == Kind.Hold) Release(button.Key);
            return;
        }
        if (!free.Remove(touch.Id)) return;
        if (free.Count == 1) lastPinch = 0;
        if (free.Count > 0) return;
        if (gesture == Gesture.Pending)
        {
            // a click: down now, up in the next frame
            SetMouse(0, true);
            tapUpNextFrame = true;
            gesture = Gesture.None;
        }
        EndGesture();
    }

    static void EndGesture()
    {
        if (gesture == Gesture.Two) SetMouse(1, false);
        if (gesture == Gesture.Pointer) SetMouse(0, false);
        gesture = Gesture.None;
        free.Clear();
    }

    static float PinchDistance()
    {
        if (free.Count < 2) return 0;
        Vector2? one = null, other = null;
        for (var i = 0; i < Input.Touches.Count; i++)
            if (Input.Touches[i].Id == free[0]) one = Input.Touches[i].At;
            else if (Input.Touches[i].Id == free[1]) other = Input.Touches[i].At;
        return one is { } from && other is { } to ? Vector2.Distance(from, to) : 0;
    }

    static void Pinch()
    {
        if (free.Count < 2) return;
        var wide = PinchDistance();
        if (lastPinch > 0) LXTouch.scroll += (wide - lastPinch) / Math.Max(Window.Height, 1) * 1.5f;
        lastPinch = wide;
    }

    static int Touched(LXKeys.Action action)
    {
        foreach (var button in Cur)
            if (button.Action == action && button.Finger >= 0)
                return 1;
        return 0;
    }

    /// <summary>Steering comes gradually, and goes back faster.</summary>
    static void Vehicle()
    {
        const float turning = 3.5f;
        const float returning = 6;
        if (!InVehicle)
        {
            carSteer = 0;
            return;
        }
        var wanted = Touched(LXActions.SteerRight) - Touched(LXActions.SteerLeft);
        if (Current == Mode.CarGun) LXTouch.turret = wanted;
        else
        {
            carSteer = Smooth.Toward(carSteer, wanted, (wanted == 0 || wanted * carSteer < 0 ? returning : turning) * Time.UnscaledDelta);
            LXTouch.drive = new(carSteer, Touched(LXActions.Throttle) - Touched(LXActions.Brake));
        }
    }

    static void Walk()
    {
        const float full = 1.1f;
        const float rests = 0.12f;
        if (joyFinger < 0 || !JoystickActive) return;
        var way = (joyPos - joyOrigin) / (full * u);
        if (way.Length() >= rests) LXTouch.move = way.Length() > 1 ? way.Normalised : way;
    }

    /// <summary>Another layout: nothing of the old one stays pressed.</summary>
    static void Change(Mode to)
    {
        foreach (var button in Cur)
        {
            if (layouts[to].Contains(button)) continue;
            if (button.Latched || (button.Finger >= 0 && button.Kind == Kind.Hold)) Release(button.Key);
            button.Finger = -1;
            button.Latched = false;
        }
        joyFinger = -1;
        DrawerOpen = false;
        Current = to;
        EndGesture();
    }
}
