namespace Lorvex;

/// <summary>
/// Lets a value swing to its target on three axes. Solved exactly, so that it feels the same at every frame rate.
/// </summary>
/// <param name="speed">Higher is quicker.</param>
/// <param name="damping">1 arrives without swinging past.</param>
public struct Spring(float speed, float damping, float stiffness)
{
    public Vector3 Value;
    Vector3 velocity;

    public void Step(Vector3 target, float seconds)
    {
        if (seconds <= 0) return;
        var pull = 2 * speed * MathF.Sqrt(stiffness);
        var brake = MathF.Min(damping, 0.99f) * pull;
        var swing = MathF.Sqrt(pull * pull - brake * brake);
        var (sin, cos) = MathF.SinCos(swing * seconds);
        var left = MathF.Exp(-brake * seconds);
        var off = Value - target;
        Value = target + left * (off * cos + (velocity + brake * off) * (sin / swing));
        velocity = left * (velocity * cos - (brake * velocity + pull * pull * off) * (sin / swing));
    }

    public void Hit(Vector3 push) => velocity += push;

    public void Clamp(float longest) => Value = Value.Clamped(longest);

    public void Rest()
    {
        Value = default;
        velocity = default;
    }
}
