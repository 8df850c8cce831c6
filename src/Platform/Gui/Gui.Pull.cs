namespace Lorvex.Platform;

/// <summary>A scrolled view follows the finger, or the held mouse, that goes up or down on it.</summary>
public static partial class Gui
{
    /// <summary>Pixels within which a hand hasn't moved.</summary>
    const float Still = 22;

    // Where the hand came down, and where it was in the last frame.
    static Vector2? landed;
    static Vector2 handWas;

    /// <summary>The view that it came down on, the one that it pulls, and how far in this frame, in pixels.</summary>
    static int landedOn, pulled;
    static float pull;

    /// <summary>It goes sideways, as on a slider.</summary>
    static bool aside;

    /// <summary>It moves a slider, a bar or something else that is dragged: the view stays.</summary>
    static bool drags;

    /// <summary>A finger on a slider may want to pull its list: only one that goes sideways moves the slider.</summary>
    static bool MaySlide => !Scrolled || aside || Input.Touches.Count == 0;

    /// <summary>Once a frame, before anybody hears that the hand was lifted.</summary>
    static void FollowHand()
    {
        pull = 0;
        var touch = Input.Touches.Count > 0 ? Input.Touches[0] : default;
        var down = Input.Touches.Count > 0 ? touch.Phase < TouchPhase.Ended : Input.Held(Key.Mouse0) && !Cursor.Locked;
        if (!down)
        {
            landed = null;
            pulled = 0;
            return;
        }
        var at = FromTop(Input.Touches.Count > 0 ? touch.At : Input.Mouse);
        if (landed is not { } from)
        {
            landed = handWas = at;
            landedOn = Find(at, scrolls: true).Id;
            aside = drags = false;
            return;
        }
        var way = Vector2.Abs(at - from);
        aside |= way.X > Still && way.X > way.Y;
        if (pulled == 0 && landedOn != 0 && !drags && !aside && way.Y > Still && way.Y > 1.5f * way.X)
        {
            pulled = landedOn;
            // what it came down on isn't pressed any more
            held = 0;
            heldBy = null;
        }
        if (pulled != 0) pull = handWas.Y - at.Y;
        handWas = at;
    }
}
