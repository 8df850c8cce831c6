namespace Lorvex.Platform;

/// <summary>Plain helpers for angles in degrees, as designers type them.</summary>
public static class Angles
{
    public const float ToRadians = MathF.PI / 180;
    public const float ToDegrees = 180 / MathF.PI;

    /// <summary>The same angle, 0 up to but not 360.</summary>
    public static float Wrap(float degrees)
    {
        degrees %= 360;
        if (degrees < 0) degrees += 360;
        // a hair below zero rounds up to a full turn
        return degrees == 360 ? 0 : degrees;
    }

    /// <summary>The shortest signed way from one heading to another, -180..180.</summary>
    public static float Difference(float from, float to)
    {
        var turn = (to - from) % 360;
        if (turn > 180) turn -= 360;
        else if (turn < -180) turn += 360;
        return turn;
    }
}
