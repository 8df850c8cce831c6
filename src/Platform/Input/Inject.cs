namespace Lorvex.Platform;

/// <summary>
/// Input made by code, as if a hand had done it: for tests, demonstrations and unattended runs, without focus or
/// device. It arrives with the next frame. Places are in pixels from the bottom left.
/// </summary>
public static class Inject
{
    static readonly Queue<Action> waiting = new();
    static readonly HashSet<Key> holding = [];
    static readonly List<Key> tapped = [];

    /// <summary>Held for exactly one frame.</summary>
    public static void Tap(Key key)
    {
        Hold(key, true);
        waiting.Enqueue(() => tapped.Add(key));
    }

    public static void Hold(Key key, bool down) => waiting.Enqueue(() => Press(key, down));

    /// <summary>A held mouse, which looks around, isn't turned by it.</summary>
    public static void Point(Vector2 at) => waiting.Enqueue(() => Move(at, Cursor.Locked ? Vector2.Zero : at - Input.Mouse));

    /// <summary>Moves the mouse without a place, as a locked cursor does.</summary>
    public static void Look(Vector2 move) => waiting.Enqueue(() => Move(Input.Mouse, move));

    public static void Click(Vector2 at)
    {
        Point(at);
        Tap(Key.Mouse0);
    }

    public static void Scroll(float steps) =>
        waiting.Enqueue(() => Input.Happen(new InputEvent(InputKind.Wheel, At: FromTop(Input.Mouse), Move: new Vector2(0, steps))));

    public static void Type(string text) => waiting.Enqueue(() => Input.Happen(new InputEvent(InputKind.Text, Text: text)));

    public static void Touch(int id, TouchPhase phase, Vector2 at) => waiting.Enqueue(() => Input.Happen(id, phase, at));

    internal static bool Holds(Key key) => holding.Contains(key);

    internal static void Deliver()
    {
        Gamepads.Injected?.Play();
        foreach (var key in tapped) Press(key, false);
        tapped.Clear();
        for (var left = waiting.Count; left > 0; left--) waiting.Dequeue()();
    }

    static void Press(Key key, bool down)
    {
        if (down) holding.Add(key);
        else holding.Remove(key);
        if (key is >= Key.Mouse0 and <= Key.Mouse6) Input.Happen(new InputEvent(down ? InputKind.PointerDown : InputKind.PointerUp, key,
            At: FromTop(Input.Mouse)));
        else Input.Happen(new InputEvent(down ? InputKind.KeyDown : InputKind.KeyUp, key));
    }

    static void Move(Vector2 to, Vector2 move) =>
        Input.Happen(new InputEvent(InputKind.PointerMove, At: FromTop(to), Move: new Vector2(move.X, -move.Y)));

    static Vector2 FromTop(Vector2 at) => new(at.X, Window.Height - at.Y);
}
