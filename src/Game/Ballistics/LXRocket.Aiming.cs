namespace Lorvex;

/// <summary>Where a rocket will fly: for the sights, and for who must not hit his own wall.</summary>
public sealed partial class LXRocket
{
    /// <summary>
    /// What pulls and pushes it, without the chance in it; <paramref name="lit"/> is when its motor ignited, -1 before that.
    /// </summary>
    public static Vector3 Accel(Vector3 velocity, float time, float lit)
    {
        var speed = velocity.Length();
        var push = Physics.Gravity - velocity * (0.0006f * speed);
        return lit >= 0 && time - lit < BurnTime ? push + velocity / MathF.Max(speed, 1) * Thrust : push;
    }

    /// <summary>Flies it in thought over a horizontal distance; false when it doesn't get there.</summary>
    public static bool Fly(Vector3 direction, float range, out float rise, out float time)
    {
        const float step = 1 / 120f;
        var at = Vector3.Zero;
        var velocity = direction * LaunchSpeed;
        var lit = -1f;
        var way = 0f;
        for (time = 0; time < Life; time += step)
        {
            velocity += Accel(velocity, time, lit) * step;
            var next = at + velocity * step;
            way += velocity.Length() * step;
            if (next.Flat.Length() is var far && far >= range)
            {
                var near = at.Flat.Length();
                var share = 1f;
                if (far > near) share = (range - near) / (far - near);
                rise = float.Lerp(at.Y, next.Y, share);
                time += share * step;
                return true;
            }
            at = next;
            if (way >= Ignition && lit < 0) lit = time;
        }
        rise = at.Y;
        return false;
    }

    /// <summary>Where to point the tube to hit a place; false when it is out of reach: the direction is then the straight one.</summary>
    public static bool Solve(Vector3 from, Vector3 to, out Vector3 direction, out float time)
    {
        var way = to - from;
        direction = way.Normalised;
        time = 0;
        var range = way.Flat.Length();
        if (range < 1) return true;
        var ahead = way.Flat / range;
        var angle = MathF.Atan2(way.Y, range);
        for (var tries = 0; tries < 6; tries++)
        {
            if (!Fly(Pointed(), range, out var rise, out time)) return false;
            angle += MathF.Atan2(way.Y - rise, range);
            if (MathF.Abs(way.Y - rise) < 0.03f) break;
        }
        direction = Pointed();
        return true;

        Vector3 Pointed() => ahead * MathF.Cos(angle) + Vector3.UnitY * MathF.Sin(angle);
    }
}
