using System.Runtime.Intrinsics;

namespace Lorvex.Art;

/// <summary>Noise for surfaces: -1..1 around 0, or 0..1 where it says so. With a <c>period</c> it repeats, for textures that do.</summary>
public static class Noise
{
    const uint AlongX = 0x8DA6B343, AlongY = 0xD8163841, AlongZ = 0xCB1AB31F;

    /// <summary>One chance number for each whole place, 0..1.</summary>
    public static float At(int x, int y, int z = 0)
    {
        var h = (uint)x * AlongX + (uint)y * AlongY + (uint)z * AlongZ;
        h = (h ^ h >> 15) * 0x2C1B3C6D;
        h = (h ^ h >> 12) * 0x297A2D39;
        return ((h ^ h >> 15) & 0xFFFFFF) / 16777216f;
    }

    static float Fade(float t) => t * t * t * (t * (t * 6 - 15) + 10);

    /// <summary>The place that is meant when everything repeats. Divisions are slow, and most places are inside.</summary>
    public static int Wrap(int i, int period) => (uint)i < (uint)period ? i : (i %= period) < 0 ? i + period : i;

    /// <summary>
    /// Smooth hills and hollows, one about every two units. All pictures and sculpted forms ask for this by the billion, so the eight
    /// corners around a place are worked out at once: the lower half of each vector lies left of it, the upper half right of it.
    /// </summary>
    public static float Hills(Vector3 p, int period = 0)
    {
        var (fx, fy, fz) = (MathF.Floor(p.X), MathF.Floor(p.Y), MathF.Floor(p.Z));
        var (left, low, near) = ((int)fx, (int)fy, (int)fz);
        var (right, high, far) = (left + 1, low + 1, near + 1);
        if (period > 0) (left, right, low, high) = (Wrap(left, period), Wrap(right, period), Wrap(low, period), Wrap(high, period));

        // the same chance as in At
        var (y0, y1) = ((uint)low * AlongY, (uint)high * AlongY);
        var (z0, z1) = ((uint)near * AlongZ, (uint)far * AlongZ);
        var side = Vector128.Create(y0 + z0, y1 + z0, y0 + z1, y1 + z1);
        var h = Vector256.Create(side + Vector128.Create((uint)left * AlongX), side + Vector128.Create((uint)right * AlongX));
        h = (h ^ h >>> 15) * 0x2C1B3C6D;
        h = (h ^ h >>> 12) * 0x297A2D39;
        h = (h ^ h >>> 15) & Vector256.Create(15u);

        // each corner slopes along two of the three axes, up or down
        var (dx, dy, dz) = (p.X - fx, p.Y - fy, p.Z - fz);
        var x = Vector256.Create(Vector128.Create(dx), Vector128.Create(dx - 1));
        var y = Vector256.Create(dy, dy - 1, dy, dy - 1, dy, dy - 1, dy, dy - 1);
        var z = Vector256.Create(dz, dz, dz - 1, dz - 1, dz, dz, dz - 1, dz - 1);
        var one = Vector256.ConditionalSelect(Vector256.LessThan(h, Vector256.Create(8u)).AsSingle(), x, y);
        var other = Vector256.ConditionalSelect(Vector256.LessThan(h, Vector256.Create(4u)).AsSingle(), y,
            Vector256.ConditionalSelect(Vector256.Equals(h & Vector256.Create(13u), Vector256.Create(12u)).AsSingle(), x, z));
        var slopes = (one.AsUInt32() ^ h << 31).AsSingle() + (other.AsUInt32() ^ (h & Vector256.Create(2u)) << 30).AsSingle();

        var mixed = slopes.GetLower() + (slopes.GetUpper() - slopes.GetLower()) * Fade(dx);
        var (ahead, up) = (Fade(dz), Fade(dy));
        var (front, back) = (mixed[0] + (mixed[1] - mixed[0]) * up, mixed[2] + (mixed[3] - mixed[2]) * up);
        return front + (back - front) * ahead;
    }

    public static float Hills(float x, float y, int period = 0, int seed = 0) => Hills(new Vector3(x, y, seed + 0.5f), period);

    /// <summary>Hills on hills, each layer twice as fine and half as high.</summary>
    public static float Rough(Vector3 p, int layers = 4, int period = 0)
    {
        var (sum, height, total) = (0f, 1f, 0f);
        for (var i = 0; i < layers; i++)
        {
            sum += Hills(p, period) * height;
            total += height;
            height *= 0.5f;
            p = new Vector3(p.X * 2, p.Y * 2, p.Z * 2 + 17);
            period *= 2;
        }
        return sum / total;
    }

    public static float Rough(float x, float y, int layers = 4, int period = 0, int seed = 0) =>
        Rough(new Vector3(x, y, seed + 0.5f), layers, period);

    /// <summary>Cells, as in cracked mud or pebbles: distance to the nearest centre, and how much farther the next one is.</summary>
    public static (float Nearest, float Gap, float Chance) Cells(float x, float y, int period = 0, int seed = 0)
    {
        var (cx, cy) = ((int)MathF.Floor(x), (int)MathF.Floor(y));
        var (first, second, chance) = (9f, 9f, 0f);
        for (var j = -1; j <= 1; j++)
            for (var i = -1; i <= 1; i++)
            {
                var (hx, hy) = (cx + i, cy + j);
                if (period > 0) (hx, hy) = (Wrap(hx, period), Wrap(hy, period));
                var (px, py) = (cx + i + At(hx, hy, seed) - x, cy + j + At(hx, hy, seed + 71) - y);
                var distance = MathF.Sqrt(px * px + py * py);
                if (distance < first) (first, second, chance) = (distance, first, At(hx, hy, seed + 13));
                else if (distance < second) second = distance;
            }
        return (first, second - first, chance);
    }
}
