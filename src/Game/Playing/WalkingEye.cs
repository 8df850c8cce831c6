namespace Lorvex;

/// <summary>How evenly the player's eye moves while he walks: a line in the log every few seconds, for who reports a stutter.</summary>
sealed class WalkingEye
{
    const float Seconds = 4;

    // Metres a second: faster he was moved, not walking; slower the picture stood still.
    const float Fastest = 15;
    const float Still = 0.05f;

    Vector3 last;
    float time, sum, least, most;
    int frames, stalls;

    /// <summary>Every frame in his own eyes.</summary>
    public void Watch(Vector3 eye, bool walks, float dt)
    {
        var speed = dt > 0.0001f ? (eye - last).Flat.Length() / dt : 0;
        last = eye;
        if (!walks || speed > Fastest)
        {
            Reset();
            return;
        }
        time += dt;
        sum += speed;
        frames++;
        least = MathF.Min(least, speed);
        most = MathF.Max(most, speed);
        if (speed < Still) stalls++;
        if (time < Seconds) return;
        Log.Info($"[LX] vue marche : moyenne {sum / frames:0.00} m/s, min {least:0.00}, max {most:0.00}, images figées {stalls}/{frames}");
        Reset();
    }

    void Reset()
    {
        time = sum = most = 0;
        frames = stalls = 0;
        least = float.MaxValue;
    }
}
