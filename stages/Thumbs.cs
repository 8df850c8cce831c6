using System.Collections;

namespace Lorvex.Stages;

/// <summary>
/// Two thumbs. What would keep one of them on a button is turned on with one press and off with another, as the player has it in his
/// settings.
/// </summary>
abstract class Thumbs : Hands
{
    Routine? pressing;

    /// <summary>What he wants is not what he sees himself do.</summary>
    LXKeys.Action? ToPress()
    {
        if (LXNet.MySoldier is not { Alive: true } me) return null;
        var now = me.Input;
        return Wrong(LXActions.Sprint, now.Run) ?? Wrong(LXActions.Aim, now.Aim) ?? Wrong(LXActions.Crouch, now.Crouch);
    }

    LXKeys.Action? Wrong(LXKeys.Action action, bool on) => Turns(action) && Holds(action) != on ? action : null;

    static bool Turns(LXKeys.Action action) => action == LXActions.Sprint || (action == LXActions.Aim && LXPrefs.ToggleAim)
        || (action == LXActions.Crouch && LXPrefs.ToggleCrouch);

    protected sealed override void Press(LXKeys.Action action, bool down)
    {
        if (!Turns(action)) Put(action, down);
    }

    protected sealed override void Look(Vector2 degrees)
    {
        if (pressing is { Done: false }) return;
        if (ToPress() is { } action) pressing = Routines.Run(Push(action));
        else LookBy(degrees);
    }

    IEnumerator Push(LXKeys.Action action)
    {
        Put(action, true);
        yield return Wait.Frames(3);
        Put(action, false);
        yield return Wait.Frames(5);
    }

    public override void LetGo()
    {
        base.LetGo();
        Still();
    }

    /// <summary>He looks no further around.</summary>
    protected abstract void Still();

    protected abstract void LookBy(Vector2 degrees);

    /// <summary>A thumb on the button that does this, or away from it.</summary>
    protected abstract void Put(LXKeys.Action action, bool down);
}
