namespace Lorvex;

/// <summary>Tonnes aren't thrown over by what stops them.</summary>
public sealed partial class LXCar
{
    // Metres a second that it loses in a step when it rams something, and seconds in which its iron gives way then.
    const float Rams = 1;
    const float Crumples = 1.2f;

    // How much of its tipping is left after each step meanwhile, and how fast it may rise, in metres a second.
    const float TipsOn = 0.5f;
    const float Rises = 0.4f;

    Vector3 velocityBefore;
    double rammedAt = -10;

    /// <summary>Nothing here bends: a truck that drove against a parked car would stand on its nose.</summary>
    void Ram()
    {
        var speed = Body.Velocity;
        if ((velocityBefore - speed).Flat.Length() > Rams) rammedAt = Time.Now;
        if (Time.Now - rammedAt < Crumples && Time.Now - BlownAt > Crumples)
        {
            // about this axis it would stand up again
            var upright = Vector3.Cross(Node.Up, Vector3.UnitY).Normalised;
            var tips = MathF.Min(Vector3.Dot(Body.Spin, upright), 0);
            Body.Spin -= upright * (tips * (1 - TipsOn));
            if (speed.Y > Rises) Body.Velocity = speed with { Y = Rises };
        }
        velocityBefore = Body.Velocity;
    }

    /// <summary>Metres from its hull.</summary>
    internal float Away(Vector3 at)
    {
        var place = Node.PointToLocal(at);
        return Vector3.Distance(place, Vector3.Clamp(place, BodyBox.Min, BodyBox.Max));
    }
}
