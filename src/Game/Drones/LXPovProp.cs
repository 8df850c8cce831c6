namespace Lorvex;

/// <summary>Turns a propeller.</summary>
public sealed class LXPovProp : Component
{
    const float DegreesASecond = 37;

    /// <summary>Degrees by which it is seen elsewhere in each frame: that reads as a blur.</summary>
    const float Jumps = 120;

    /// <summary>1 or -1: neighbours turn against each other.</summary>
    public int Dir = 1;

    protected override void Late() =>
        Node.LocalRotation = Rotations.Euler(0, Dir * ((float)Time.Now * DegreesASecond + Rand.Range(0, Jumps)), 0);
}
