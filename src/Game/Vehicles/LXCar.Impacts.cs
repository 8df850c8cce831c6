namespace Lorvex;

/// <summary>Tonnes don't stop for a man, and aren't thrown over by what stops them.</summary>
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

    // Metres from its hull to the middle of somebody it touches, and seconds in which it comes nearer.
    const float Touches = 0.45f;
    const float Soon = 0.1f;

    /// <summary>On the host: who stands before a moving vehicle is run over; whom it only passes isn't.</summary>
    void RunOver()
    {
        if (Speed < LXCombat.Throws) return;
        foreach (var soldier in LXBrain.All)
        {
            if (!soldier || soldier.Body is not { Frozen: false, Phase: LXBodyPhase.Walking or LXBodyPhase.Staggering } body
                || !body.Skeleton
                || Vector3.DistanceSquared(soldier.Here, Node.Position) > BodyBox.Size.LengthSquared()) continue;
            var speed = Body.Velocity - body.Skeleton.AnimVelocity;
            var now = Away(soldier.Here);
            var away = Away(soldier.Here - speed * Soon);
            if (now < Touches && (now - away) / Soon is var closing && (closing > LXCombat.Throws || now <= 0))
                LXCombat.RunOver(soldier, this, speed.Flat);
        }
    }

    /// <summary>Metres from its hull.</summary>
    internal float Away(Vector3 at)
    {
        var place = Node.PointToLocal(at);
        return Vector3.Distance(place, Vector3.Clamp(place, BodyBox.Min, BodyBox.Max));
    }

    /// <summary>Metres to somebody whom it has just thrown over, as others than the host see him.</summary>
    const float Thrown = 1.8f;

    /// <summary>Is it a vehicle that throws over who falls there? For machines whom the host doesn't tell.</summary>
    internal static bool Hits(Vector3 at) =>
        Cars.Exists(car => car && MathF.Abs(car.Drivetrain.SeenSpeed) > LXCombat.Throws && car.Away(at) < Thrown);
}
