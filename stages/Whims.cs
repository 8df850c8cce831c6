using System.Collections;

namespace Lorvex.Stages;

/// <summary>Somebody who presses anything at any time, on whatever he plays with; and remembers it.</summary>
abstract class Whims(Random luck)
{
    /// <summary>He wants to play on, with the settings that he has; and a film takes the software driver a second for each frame.</summary>
    static readonly string[] never = ["SETTINGS", "LEAVE THE BATTLE", "MAIN MENU", "QUIT GAME", "VIDEO"];

    /// <summary>These begin a film, too.</summary>
    protected static readonly LXKeys.Action[] Films = [LXActions.HelmetCam, LXActions.RecordFlight];

    // Seconds: a press, the longest for which he holds something, and between two of them.
    const float Short = 0.06f;
    const float Longest = 1.5f;
    const float Pause = 0.4f;

    readonly HashSet<string> held = [];

    protected Random Luck => luck;

    /// <summary>In this order.</summary>
    public List<string> Done { get; } = [];

    /// <summary>Several at once, as they come.</summary>
    public IEnumerator Follow(int presses)
    {
        Done.Clear();
        for (; presses > 0; presses--)
        {
            var (name, put) = Any();
            if (held.Add(name)) Routines.Run(Press(name, put));
            yield return Wait.Seconds(Pause * luck.NextSingle());
        }
        while (held.Count > 0) yield return null;
    }

    IEnumerator Press(string name, Action<bool> put)
    {
        var seconds = luck.Next(3) > 0 ? Short : Longest * luck.NextSingle();
        Done.Add(seconds > Short ? $"{name} {seconds:0.0} s" : name);
        put(true);
        yield return Wait.Seconds(seconds);
        put(false);
        held.Remove(name);
    }

    /// <summary>What he presses next, and how it goes down and up.</summary>
    protected abstract (string Name, Action<bool> Put) Any();

    protected T One<T>(IReadOnlyList<T> of) => of[luck.Next(of.Count)];

    /// <summary>From -1 to 1 both ways.</summary>
    protected Vector2 Somewhere => 2 * new Vector2(luck.NextSingle(), luck.NextSingle()) - Vector2.One;

    /// <summary>A button or any other place on the screen, in pixels from the top left; none where he never presses.</summary>
    protected (string Name, Vector2 At)? Place()
    {
        var shown = LXTap.Shown.ToList();
        var (name, at) = shown.Count > 0 && luck.Next(4) > 0 && One(shown) is var button ? (button.Label, button.Room.Center)
            : ("", new Vector2(Window.Width, Window.Height) * (Somewhere + Vector2.One) / 2);
        return IsNever(at) ? null : ($"\"{name}\" ({at.X:0}, {at.Y:0})", at);
    }

    protected static bool IsNever(Vector2 at)
    {
        return Array.Exists(never, label => LXTap.Find(label).Exists(IsNear))
            || Array.Exists(LXTouchControls.Cur, button => Films.Contains(button.Action) && IsNear(button.Room));

        bool IsNear(Rect room) => room.Inset(-2 * LXTap.Blunt).Contains(at);
    }
}

/// <inheritdoc/>
sealed class KeyWhims(Random luck) : Whims(luck)
{
    /// <summary>All that mean something, and some that might.</summary>
    static readonly Key[] keys =
    [
        .. LXActions.Bound.Except(Films).Select(LXKeys.Shown), Key.Mouse0, Key.Mouse0, Key.Mouse1, Key.Mouse2, Key.W, Key.W, Key.S, Key.E,
        Key.E, Key.Escape, Key.Escape, Key.Return, Key.Tab, Key.Backspace, Key.LeftAlt, Key.Up, Key.Down, Key.Left, Key.Right, Key.Digit5,
        Key.Digit6, Key.I, Key.F, Key.Q, Key.F1, Key.F2, Key.F5, Key.F12,
    ];

    protected override (string Name, Action<bool> Put) Any()
    {
        // by keys he would choose what leads away
        if (LXGameState.Blocking && Luck.Next(2) == 0) return ("Escape", static down => Inject.Hold(Key.Escape, down));
        if (Luck.Next(4) == 0)
        {
            var way = 300 * Somewhere;
            return ($"looks ({way.X:0}, {way.Y:0})", down => Inject.Look(down ? way : default));
        }
        if (LXScreens.Take(LXTakes.Mouse) && (LXGameState.Blocking || Luck.Next(2) == 0) && Place() is var (name, at)) return (name, down =>
        {
            if (down) Inject.Point(at with { Y = Window.Height - at.Y });
            Inject.Hold(Key.Mouse0, down);
        });
        var key = LXGameState.Blocking ? Key.Escape : One(keys);
        return (key.ToString(), down => Inject.Hold(key, down));
    }
}

/// <inheritdoc/>
sealed class PadWhims(Random luck, Gamepad pad) : Whims(luck)
{
    static readonly PadButton[] buttons = Enum.GetValues<PadButton>();

    static readonly Vector2[] ways = [Vector2.UnitX, Vector2.UnitY, -Vector2.UnitX, -Vector2.UnitY];

    protected override (string Name, Action<bool> Put) Any()
    {
        if (LXGameState.Blocking) return ("East", down => pad.Set(PadButton.East, down));
        var to = Somewhere;
        var way = One(ways);
        var button = One(buttons);
        if (button == PadButton.South && IsNever(LXTouchControls.PadCursorPos)) button = PadButton.East;
        return Luck.Next(8) switch
        {
            0 => ($"left stick ({to.X:0.0}, {to.Y:0.0})", down => pad.LeftStick = down ? to : default),
            1 => ($"right stick ({to.X:0.0}, {to.Y:0.0})", down => pad.RightStick = down ? to : default),
            2 => ("left trigger", down => pad.LeftTrigger = down ? 1 : 0),
            3 => ("right trigger", down => pad.RightTrigger = down ? 1 : 0),
            4 => ($"cross ({way.X}, {way.Y})", down => pad.DPad = down ? way : default),
            _ => (button.ToString(), down => pad.Set(button, down)),
        };
    }
}

/// <inheritdoc/>
sealed class FingerWhims(Random luck) : Whims(luck)
{
    /// <summary>Every touch has a number of its own.</summary>
    int touches = 10_000;

    protected override (string Name, Action<bool> Put) Any()
    {
        var glass = Array.FindAll(LXTouchControls.Cur, static button => !Films.Contains(button.Action));
        (string Name, Vector2 At)? place = glass.Length > 0 && Luck.Next(3) > 0 && One(glass) is var button
            ? (button.Action.Name, button.Room.Center) : Place();
        if (place is not var (name, at)) return ("nothing", static _ => { });
        var from = at with { Y = Window.Height - at.Y };
        var to = Luck.Next(2) == 0 ? from : from + 0.1f * Window.Height * Somewhere;
        var touch = touches++;
        return (name, down =>
        {
            if (down) Inject.Touch(touch, TouchPhase.Began, from);
            else
            {
                if (to != from) Inject.Touch(touch, TouchPhase.Moved, to);
                Inject.Touch(touch, TouchPhase.Ended, to);
            }
        });
    }
}
