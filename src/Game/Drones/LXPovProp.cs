namespace Lorvex;

/// <summary>Turns a propeller.</summary>
public sealed class LXPovProp : Component
{
    /// <summary>Slow enough to be seen as turning: a real one would stand still or run backwards on a screen.</summary>
    const float DegreesASecond = 2600;

    /// <summary>1 or -1: neighbours turn against each other.</summary>
    public int Dir = 1;

    protected override void Frame() => Node.LocalRotation *= Rotations.Euler(0, Dir * DegreesASecond * Time.Delta, 0);
}
