namespace Lorvex;

/// <summary>The dead don't feel what they touch: their fall is heard when the chest, on its way down, is stopped.</summary>
struct Thud
{
    // Metres a second: who sinks down slower isn't heard, and who comes down so fast is heard fully.
    const float Slowest = 1.5f;
    const float Fullest = 3.5f;

    /// <summary>It is stopped when so much of its speed is left.</summary>
    const float Left = 0.35f;

    float fastest;

    /// <param name="down">Metres a second.</param>
    public void See(Vector3 chest, float down)
    {
        fastest = MathF.Max(fastest, down);
        if (fastest < Slowest || down > fastest * Left) return;
        LXAudio.BodyFall(chest, fastest / Fullest);
        fastest = 0;
    }
}
