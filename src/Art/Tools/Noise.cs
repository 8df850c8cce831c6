using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Lorvex.Art;

/// <summary>Noise for surfaces: -1..1 around 0, or 0..1 where it says so. With a <c>period</c> it repeats, for textures that do.</summary>
public static class Noise
{
    const uint AlongX = 0x8DA6B343;
    const uint AlongY = 0xD8163841;
    const uint AlongZ = 0xCB1AB31F;

    /// <summary>One chance number for each whole place, 0..1.</summary>
    public static float At(int x, int y, int z = 0)
    {
        var h = (uint)x * AlongX + (uint)y * AlongY + (uint)z * AlongZ;
        h = (h ^ h >> 15) * 0x2C1B3C6D;
        h = (h ^ h >> 12) * 0x297A2D39;
        return ((h ^ h >> 15) & 0xFFFFFF) / 16777216f;
    }

    static Vector128<float> Fade(Vector128<float> t) => t * t * t * (t * (t * 6 - Vector128.Create(15f)) + Vector128.Create(10f));

    /// <summary>The place that is meant when everything repeats. Divisions are slow, and most places are inside.</summary>
    public static int Wrap(int i, int period) => (uint)i < (uint)period ? i : (i %= period) < 0 ? i + period : i;

    /// <summary>
    /// Smooth hills and hollows, one about every two units. All pictures and sculpted forms ask for this by the billion, so the eight
    /// corners around a place are worked out at once: the lower half of each vector lies left of it, the upper half right of it.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public static float Hills(Vector3 p, int period = 0)
    {
        var floor = Vector128.Floor(p.AsVector128());
        var place = Vector128.ConvertToInt32(floor);
        var off = p.AsVector128() - floor;
        var (left, low, near) = (place[0], place[1], place[2]);
        var (right, high, far) = (left + 1, low + 1, near + 1);
        if (period > 0) (left, right, low, high) = (Wrap(left, period), Wrap(right, period), Wrap(low, period), Wrap(high, period));

        // the same chance as in At
        var y0 = (uint)low * AlongY;
        var y1 = (uint)high * AlongY;
        var z0 = (uint)near * AlongZ;
        var z1 = (uint)far * AlongZ;
        var side = Vector128.Create(y0 + z0, y1 + z0, y0 + z1, y1 + z1);
        var chance = Vector256.Create(side + Vector128.Create((uint)left * AlongX), side + Vector128.Create((uint)right * AlongX));

        var ahead = off;
        var behind = off - Vector128<float>.One;
        var x = Vector256.Create(Vector128.Create(ahead[0]), Vector128.Create(behind[0]));
        var y = Vector128.Create(ahead[1], behind[1], ahead[1], behind[1]);
        var z = Vector128.Create(ahead[2], ahead[2], behind[2], behind[2]);
        var slopes = Slopes(chance, x, Vector256.Create(y, y), Vector256.Create(z, z));

        var fade = Fade(off);
        var mixed = slopes.GetLower() + (slopes.GetUpper() - slopes.GetLower()) * fade[0];
        var lower = Vector128.Shuffle(mixed, Vector128.Create(0, 2, 0, 2));
        mixed = lower + (Vector128.Shuffle(mixed, Vector128.Create(1, 3, 1, 3)) - lower) * fade[1];
        return mixed[0] + (mixed[1] - mixed[0]) * fade[2];
    }

    /// <summary>Each corner slopes along two of the three axes, up or down: how high that is from so far away.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static Vector256<float> Slopes(Vector256<uint> h, Vector256<float> x, Vector256<float> y, Vector256<float> z)
    {
        h = (h ^ h >>> 15) * 0x2C1B3C6D;
        h = (h ^ h >>> 12) * 0x297A2D39;
        h = (h ^ h >>> 15) & Vector256.Create(15u);
        var one = Vector256.ConditionalSelect(Vector256.LessThan(h, Vector256.Create(8u)).AsSingle(), x, y);
        var other = Vector256.ConditionalSelect(Vector256.LessThan(h, Vector256.Create(4u)).AsSingle(), y,
            Vector256.ConditionalSelect(Vector256.Equals(h & Vector256.Create(13u), Vector256.Create(12u)).AsSingle(), x, z));
        return (one.AsUInt32() ^ h << 31).AsSingle() + (other.AsUInt32() ^ (h & Vector256.Create(2u)) << 30).AsSingle();
    }

    /// <summary>The same for four places at once, each with a period of its own: together they take as long as two.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public static Vector128<float> Hills(Vector128<float> x, Vector128<float> y, Vector128<float> z, Vector128<int> period = default)
    {
        var floorX = Vector128.Floor(x);
        var floorY = Vector128.Floor(y);
        var floorZ = Vector128.Floor(z);
        var (left, low) = (Vector128.ConvertToInt32(floorX), Vector128.ConvertToInt32(floorY));
        if (period[0] > 0) (left, low) = (Wrap(left, period), Wrap(low, period));
        var (right, high) = (left + Vector128<int>.One, low + Vector128<int>.One);
        // one past the end is the beginning
        (right, high) = (Vector128.AndNot(right, Vector128.Equals(right, period)), Vector128.AndNot(high, Vector128.Equals(high, period)));
        var x0 = x - floorX;
        var x1 = x - floorX - Vector128<float>.One;
        var y0 = y - floorY;
        var y1 = y - floorY - Vector128<float>.One;
        var z0 = z - floorZ;
        var z1 = z - floorZ - Vector128<float>.One;

        var aside = Vector256.Create(x0, x1);
        var across = Vector256.Create(left, right).AsUInt32() * AlongX;
        var below = low.AsUInt32() * AlongY;
        var above = high.AsUInt32() * AlongY;
        var near = Vector128.ConvertToInt32(floorZ).AsUInt32() * AlongZ;
        var far = near + Vector128.Create(AlongZ);
        var fadeX = Fade(x0);
        var fadeY = Fade(y0);
        var front = Between(near, z0);
        return front + (Between(far, z1) - front) * Fade(z0);

        Vector128<float> Between(Vector128<uint> depth, Vector128<float> off)
        {
            var (lower, upper) = (Row(below + depth, y0, off), Row(above + depth, y1, off));
            return lower + (upper - lower) * fadeY;
        }

        Vector128<float> Row(Vector128<uint> chance, Vector128<float> up, Vector128<float> off)
        {
            var slopes = Slopes(across + Vector256.Create(chance, chance), aside, Vector256.Create(up, up), Vector256.Create(off, off));
            return slopes.GetLower() + (slopes.GetUpper() - slopes.GetLower()) * fadeX;
        }
    }

    static Vector128<int> Wrap(Vector128<int> i, Vector128<int> period)
    {
        var number = Vector128.ConvertToSingle(i);
        var length = Vector128.ConvertToSingle(period);
        return i - Vector128.ConvertToInt32(Vector128.Floor(number / length)) * period;
    }

    public static float Hills(float x, float y, int period = 0, int seed = 0) => Hills(new Vector3(x, y, seed + 0.5f), period);

    /// <summary>Hills on hills, each layer twice as fine and half as high.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public static float Rough(Vector3 p, int layers = 4, int period = 0)
    {
        var sum = 0f;
        var height = 1f;
        var total = 0f;
        for (var first = 0; first < layers; first += 4)
        {
            var z0 = p.Z;
            var z1 = p.Z * 2 + 17;
            var z2 = z1 * 2 + 17;
            var z3 = (z1 * 2 + 17) * 2 + 17;
            var finer = Vector128.Create(1f, 2, 4, 8);
            var hills = Hills(finer * p.X, finer * p.Y, Vector128.Create(z0, z1, z2, z3), Vector128.Create(1, 2, 4, 8) * period);
            for (var i = 0; i < 4 && first + i < layers; i++)
            {
                sum += hills[i] * height;
                total += height;
                height *= 0.5f;
            }
            p = new Vector3(p.X * 16, p.Y * 16, z3 * 2 + 17);
            period *= 16;
        }
        return sum / total;
    }

    public static float Rough(float x, float y, int layers = 4, int period = 0, int seed = 0) =>
        Rough(new Vector3(x, y, seed + 0.5f), layers, period);

    /// <summary>Cells, as in cracked mud or pebbles: distance to the nearest centre, and how much farther the next one is.</summary>
    public static (float Nearest, float Gap, float Chance) Cells(float x, float y, int period = 0, int seed = 0)
    {
        var cx = (int)MathF.Floor(x);
        var cy = (int)MathF.Floor(y);
        var first = 9f;
        var second = 9f;
        var chance = 0f;
        for (var j = -1; j <= 1; j++)
            for (var i = -1; i <= 1; i++)
            {
                var hx = cx + i;
                var hy = cy + j;
                if (period > 0)
                {
                    hx = Wrap(hx, period);
                    hy = Wrap(hy, period);
                }
                var px = cx + i + At(hx, hy, seed) - x;
                var py = cy + j + At(hx, hy, seed + 71) - y;
                var distance = MathF.Sqrt(px * px + py * py);
                if (distance < first)
                {
                    second = first;
                    first = distance;
                    chance = At(hx, hy, seed + 13);
                }
                else if (distance < second) second = distance;
            }
        return (first, second - first, chance);
    }
}
