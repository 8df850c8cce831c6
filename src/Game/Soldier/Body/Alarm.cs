namespace Lorvex;

/// <summary>What alarms him: shots near him and blasts.</summary>
public sealed class Alarm
{
    double since = -100;
    float first;

    /// <summary>A shot has passed so many metres from his chest.</summary>
    public event Action<float>? NearMiss;

    /// <summary>Where it came from.</summary>
    public Vector3 From { get; private set; }

    /// <summary>0..1. It fades.</summary>
    public float Level => MathF.Max(first - 0.08f * (float)(Time.Now - since), 0);

    public bool Fresh => Time.Now - since < 6;

    public void Raise(Vector3 from, float level)
    {
        From = from;
        since = Time.Now;
        first = level;
    }

    public void Shot(Vector3 muzzle, Vector3 end, Vector3 chest, Vector3 head)
    {
        var way = end - muzzle;
        var along = Math.Clamp(Vector3.Dot(chest - muzzle, way) / MathF.Max(way.LengthSquared(), 0.001f), 0, 1);
        var miss = Vector3.Distance(chest, muzzle + way * along);
        if (miss < 2.5f) NearMiss?.Invoke(miss);
        var alarm = miss < 1.8f ? 0.85f - 0.5f * miss / 1.8f : Vector3.Distance(muzzle, head) < 14 ? 0.15f : 0;
        if (alarm > 0 && alarm >= Level) Raise(muzzle, alarm);
    }
}
