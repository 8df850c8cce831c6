namespace Lorvex.Platform;

/// <summary>Ways for a value to change gently, the same at every frame rate.</summary>
public static class Smooth
{
    /// <summary>0..1 with a soft start and end: 3t² - 2t³.</summary>
    public static float Step(float t)
    {
        t = Math.Clamp(t, 0, 1);
        return t * t * (3 - 2 * t);
    }

    /// <summary>Softer still: it also gathers speed from nothing. 6t⁵ - 15t⁴ + 10t³.</summary>
    public static float SofterStep(float t)
    {
        t = Math.Clamp(t, 0, 1);
        return t * t * t * (t * (t * 6 - 15) + 10);
    }

    /// <summary>How much of the way to go in this frame: <c>value += (wanted - value) * Smooth.Share(8, Time.Delta)</c>.</summary>
    public static float Share(float rate, float seconds) => Math.Clamp(1 - MathF.Exp(-rate * seconds), 0, 1);

    /// <summary>Moves by at most this much and stops there.</summary>
    public static float Toward(float from, float to, float most) =>
        MathF.Abs(to - from) <= most ? to : from + MathF.CopySign(most, to - from);

    /// <summary>A critically damped spring: arrives in about twice <paramref name="time"/>, as fast as it can without swinging.</summary>
    public static float Spring(float from, float to, ref float speed, float time, float seconds)
    {
        var pull = 2 / MathF.Max(time, 1e-4f);
        var rest = MathF.Exp(-pull * seconds);
        var push = speed + pull * (from - to);
        speed = (speed - pull * push * seconds) * rest;
        return to + (from - to + push * seconds) * rest;
    }

    /// <inheritdoc cref="Spring(float, float, ref float, float, float)"/>
    public static Vector3 Spring(Vector3 from, Vector3 to, ref Vector3 speed, float time, float seconds)
    {
        var pull = 2 / MathF.Max(time, 1e-4f);
        var rest = MathF.Exp(-pull * seconds);
        var push = speed + pull * (from - to);
        speed = (speed - pull * seconds * push) * rest;
        return to + (from - to + push * seconds) * rest;
    }

    /// <summary>A soft spring toward zero that swings past it: pull for each unit it is off, brake for each unit of speed.</summary>
    public static void Swing(ref Vector3 value, ref Vector3 speed, float pull, float brake, float seconds)
    {
        // exact for any time, as long as it swings at all
        var fade = brake / 2;
        var beat = MathF.Sqrt(pull - brake * brake / 4);
        var (sin, cos) = MathF.SinCos(beat * seconds);
        var from = value;
        var side = (speed + value * fade) / beat;
        var rest = MathF.Exp(-fade * seconds);
        value = (from * cos + side * sin) * rest;
        speed = (side * cos - from * sin) * (beat * rest) - value * fade;
    }
}
