namespace Lorvex.Art;

/// <summary>
/// A value that passes through key poses at their times, the times as shares of the whole. It swings through them without a stop,
/// and rests between two that are equal.
/// </summary>
sealed class Timeline(params (float At, Vector3 By, Vector3 Turn)[] keys)
{
    public static readonly Timeline Still = new((0, default, default));

    public (Vector3 By, Quaternion Turn) this[float time] =>
        (Through(time, static key => key.By) / 1000, Rotations.Euler(Through(time, static key => key.Turn)));

    Vector3 Through(float time, Func<(float At, Vector3 By, Vector3 Turn), Vector3> value)
    {
        var next = Array.FindIndex(keys, key => key.At > time);
        if (next == 0) return value(keys[0]);
        if (next < 0) return value(keys[^1]);
        var (a, b) = (keys[next - 1], keys[next]);
        var (from, to, wide) = (value(a), value(b), b.At - a.At);
        return Hermite(from, Speed(next - 1) * wide, to, Speed(next) * wide, (time - a.At) / wide);

        Vector3 Speed(int key)
        {
            if (key == 0 || key == keys.Length - 1) return default;
            var before = value(keys[key - 1]);
            var here = value(keys[key]);
            var after = value(keys[key + 1]);
            var way = (after - before) / (keys[key + 1].At - keys[key - 1].At);
            // it turns round in each direction where it should, not beyond
            bool Goes(float x, float y, float z) => (y - x) * (z - y) > 0;
            return new(Goes(before.X, here.X, after.X) ? way.X : 0, Goes(before.Y, here.Y, after.Y) ? way.Y : 0,
                Goes(before.Z, here.Z, after.Z) ? way.Z : 0);
        }
    }

    static Vector3 Hermite(Vector3 from, Vector3 leaves, Vector3 to, Vector3 arrives, float t)
    {
        var t2 = t * t;
        var t3 = t * t * t;
        return from * (2 * t3 - 3 * t2 + 1) + leaves * (t3 - 2 * t2 + t) + to * (3 * t2 - 2 * t3) + arrives * (t3 - t2);
    }
}
