namespace Lorvex;

/// <summary>What a ride does to those who sit in it: they lean against every change of speed, and look about.</summary>
sealed class Sway
{
    // How fast a trunk feels what its seat does, and how fast it gives in: changes between the two bend it.
    const float Feels = 16;
    const float GivesIn = 4;

    // Degrees that a trunk leans for each metre a second between them, and at most.
    const float Leans = 3.2f;
    const float LeansMost = 9;

    /// <summary>Metres a second between two frames: it was put elsewhere.</summary>
    const float Jump = 60;

    Vector3? last;
    Vector3 quick, slow;

    /// <summary>In the vehicle's space.</summary>
    public Quaternion Trunk { get; private set; } = Quaternion.Identity;

    public void Frame(Node car, float seconds)
    {
        if (seconds <= 0) return;
        var velocity = (car.Position - (last ?? car.Position)) / seconds;
        last = car.Position;
        if (velocity.Length() > Jump) return;
        quick = Vector3.Lerp(quick, velocity, Smooth.Share(Feels, seconds));
        slow = Vector3.Lerp(slow, quick, Smooth.Share(GivesIn, seconds));
        var pulled = (car.Rotation.Inverted * (slow - quick) * Leans).Clamped(LeansMost);
        Trunk = Rotations.Euler(pulled.Z, 0, -pulled.X);
    }

    // ---- looking about ----

    // Seconds for which somebody looks at one thing, the part of them in which his head turns, and degrees that it turns.
    const float Glance = 2.4f;
    const float Turning = 0.18f;
    const float Aside = 68;
    const float Down = 14;

    /// <summary>Everybody in his own time. Mostly ahead, now and then out of the window or at who sits beside him.</summary>
    public static Quaternion Look(int who, double now)
    {
        var time = (float)(now / Glance % 4096) + who % 97 * 0.61f;
        var at = Vector2.Lerp(Target((int)time, who), Target((int)time + 1, who), Smooth.Step((time % 1 - 1 + Turning) / Turning));
        return Rotations.Euler(at.Y, at.X, 0);
    }

    static Vector2 Target(int glance, int who)
    {
        var (x, y) = (2 * Perlin.Noise(glance * 1.73f + 0.5f, who % 97 + 0.3f) - 1, Perlin.Noise(glance * 2.31f + 0.5f, who % 89 + 0.7f));
        return new(Aside * Math.Clamp(4 * x * MathF.Abs(x), -1, 1), Down * (y - 0.4f));
    }
}
