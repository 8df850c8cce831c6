using System.Collections;

namespace Lorvex.Backstage;

/// <summary>What a player plays with: keys and a mouse, a gamepad, or his thumbs on the glass. The game sees only them.</summary>
public abstract class Hands
{
    /// <summary>Degrees a second: nobody turns faster.</summary>
    const float Fastest = 300;

    readonly HashSet<LXKeys.Action> held = [];

    /// <summary>He wants it as long as he holds it.</summary>
    public bool Holds(LXKeys.Action action) => held.Contains(action);

    public void Hold(LXKeys.Action action, bool down)
    {
        if (down ? held.Add(action) : held.Remove(action)) Press(action, down);
    }

    public IEnumerator Tap(LXKeys.Action action)
    {
        Hold(action, true);
        yield return Wait.Frames(3);
        Hold(action, false);
        yield return Wait.Frames(5);
    }

    public virtual void LetGo()
    {
        Walk(default);
        foreach (var action in held.ToArray()) Hold(action, false);
    }

    /// <summary>Turns toward a point, and tells how many degrees are left. The weapon leads, the view follows.</summary>
    public float Turn(Vector3 at, float quick)
    {
        var eye = Camera.Main!.Node;
        var way = at - eye.Position;
        var now = LXBodycam.Gun(eye.Rotation).Forward;
        var off = new Vector2(Angles.Difference(now.Heading, way.Heading), now.Pitch - way.Pitch);
        var most = new Vector2(Fastest * Time.Delta);
        Look(Vector2.Clamp(off * Math.Clamp(quick * Time.Delta, 0, 1), -most, most));
        return off.Length();
    }

    /// <summary>By so many degrees in this frame, to the right and up.</summary>
    protected abstract void Look(Vector2 degrees);

    protected abstract void Press(LXKeys.Action action, bool down);

    /// <summary>x to the right, y ahead.</summary>
    public abstract void Walk(Vector2 way);

    /// <summary>What lies there on the screen, in pixels from the top left.</summary>
    public abstract IEnumerator Choose(Vector2 at);
}
