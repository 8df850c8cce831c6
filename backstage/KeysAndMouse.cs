using System.Collections;

namespace Lorvex.Backstage;

public sealed class KeysAndMouse : Hands
{
    /// <summary>Pixels of the mouse for a degree, with the usual sensitivity.</summary>
    const float PixelsPerDegree = 1 / (2.2f * 0.05f);

    protected override void Press(LXKeys.Action action, bool down) => Inject.Hold(LXKeys.Shown(action), down);

    protected override void Look(Vector2 degrees) => Inject.Look(degrees * PixelsPerDegree);

    public override void Walk(Vector2 way) => Hold(LXActions.Forward, way.Y > 0);

    public override IEnumerator Choose(Vector2 at)
    {
        Inject.Click(at with { Y = Window.Height - at.Y });
        yield return Wait.Frames(4);
    }
}
