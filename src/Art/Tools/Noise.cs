namespace Lorvex.Art;

/// <summary>Noise for surfaces: -1..1 around 0, or 0..1 where it says so. With a <c>period</c> it repeats, for textures that do.</summary>
public static class Noise
{
    static uint Hash(int x, int y, int z)
    {
        var h = (uint)x * 0x8DA6B343u + (uint)y * 0xD8163841u + (uint)z * 0xCB1AB31Fu;
        h = (h ^ h >> 15) * 0x2C1B3C6Du;
        h = (h ^ h >> 12) * 0x297A2D39u;
        return h ^ h >> 15;
    }

    /// <summary>One chance number for each whole place, 0..1.</summary>
    public static float At(int x, int y, int z = 0) => (Hash(x, y, z) & 0xFFFFFF) / 16777216f;

    static float Fade(float t) => t * t * t * (t * (t * 6 - 15) + 10);
    static float Mix(float a, float b, float t) => a + (b - a) * t;

    static float Slope(int x, int y, int z, float dx, float dy, float dz)
    {
        var h = Hash(x, y, z) & 15;
        var u = h < 8 ? dx : dy;
        var v = h < 4 ? dy : h is 12 or 14 ? dx : dz;
        return ((h & 1) == 0 ? u : -u) + ((h & 2) == 0 ? v : -v);
    }

    /// <summary>Smooth hills and hollows, one about every two units.</summary>
    public static float Hills(Vector3 p, int period = 0)
    {
        var (fx, fy, fz) = (MathF.Floor(p.X), MathF.Floor(p.Y), MathF.Floor(p.Z));
        var (x, y, z) = ((int)fx, (int)fy, (int)fz);
        var (dx, dy, dz) = (p.X - fx, p.Y - fy, p.Z - fz);
        var (u, v, w) = (Fade(dx), Fade(dy), Fade(dz));
        int X(int i) => period > 0 ? ((x + i) % period + period) % period : x + i;
        int Y(int i) => period > 0 ? ((y + i) % period + period) % period : y + i;
        return Mix(
            Mix(Mix(Slope(X(0), Y(0), z, dx, dy, dz), Slope(X(1), Y(0), z, dx - 1, dy, dz), u),
                Mix(Slope(X(0), Y(1), z, dx, dy - 1, dz), Slope(X(1), Y(1), z, dx - 1, dy - 1, dz), u), v),
            Mix(Mix(Slope(X(0), Y(0), z + 1, dx, dy, dz - 1), Slope(X(1), Y(0), z + 1, dx - 1, dy, dz - 1), u),
                Mix(Slope(X(0), Y(1), z + 1, dx, dy - 1, dz - 1), Slope(X(1), Y(1), z + 1, dx - 1, dy - 1, dz - 1), u), v), w);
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

    public static float Rough(float x, float y, int layers = 4, int period = 0, int seed = 0) => Rough(new Vector3(x, y, seed + 0.5f), layers, period);

    /// <summary>Cells, as in cracked mud or pebbles: distance to the nearest centre, and how much farther the next one is.</summary>
    public static (float Nearest, float Gap, float Chance) Cells(float x, float y, int period = 0, int seed = 0)
    {
        var (cx, cy) = ((int)MathF.Floor(x), (int)MathF.Floor(y));
        var (first, second, chance) = (9f, 9f, 0f);
        for (var j = -1; j <= 1; j++)
            for (var i = -1; i <= 1; i++)
            {
                var (hx, hy) = (cx + i, cy + j);
                if (period > 0) (hx, hy) = ((hx % period + period) % period, (hy % period + period) % period);
                var (px, py) = (cx + i + At(hx, hy, seed) - x, cy + j + At(hx, hy, seed + 71) - y);
                var distance = MathF.Sqrt(px * px + py * py);
                if (distance < first) (first, second, chance) = (distance, first, At(hx, hy, seed + 13));
                else if (distance < second) second = distance;
            }
        return (first, second - first, chance);
    }
}
