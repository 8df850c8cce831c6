/*
 * Builds a tiling picture of 256 by 256 pixels with four independent channels of layered noise,
 * and reads it back on the CPU. Make sums layers from AddSpots or AddLumps into one height field
 * per channel, then stretches that to bytes. SunThrough samples the same pixels with its own
 * wrapping and blending, so it needs a texture whose Pixels are still filled.
 */
using System.Runtime.CompilerServices;

namespace Lorvex.Platform;

/// <summary>Soft spots for shaders: clouds, dirt, the edge of snow. Repeats without a seam.</summary>
static class NoisePicture
{
    /// <summary>
    /// Must stay a power of two: Spot wraps its coordinates with a bit mask.
    /// </summary>
    const int Size = 256;

    public static Texture Make()
    {
        var texture = new Texture(Size, Size) { Name = "noise", Linear = true, Anisotropy = 1 };
        texture.Keep();
        for (var channel = 0; channel < 4; channel++)
        {
            // three channels of soft spots, each layer twice as fine as the one before; the last one are lumps side by side
            var heights = new float[Size * Size];
            // A fixed seed for each channel makes the same picture on every run, yet no two
            // channels alike.
            var random = new Random(channel + 1);
            // Lumps take 8, 16 and 32 cells with weights 1, 0.45 and 0.2025; the other channels
            // start at 4, 8 and 16 cells and go up to 128.
            if (channel == 3)
                for (var (cells, weight) = (8, 1f); cells <= 32; cells *= 2, weight *= 0.45f) AddLumps(heights, cells, weight, random);
            else
                for (var (cells, weight) = (4 << channel, 1f); cells <= Size / 2; cells *= 2, weight *= 0.55f)
                    AddSpots(heights, cells, weight, random);

            // The sums have no fixed range, and lumps are all negative, so the lowest becomes 0
            // and the highest 255.
            var (low, high) = (heights.Min(), heights.Max());
            for (var i = 0; i < heights.Length; i++) texture.Pixels[i * 4 + channel] = (byte)((heights[i] - low) / (high - low) * 255);
        }
        return texture;
    }

    /// <summary>Share of the sun's disc that clouds let through: as in Shaders/Clouds.glsl, but once for all pixels.</summary>
    public static float SunThrough(Texture spots, in FrameValues values)
    {
        const float earth = 70;
        var way = values.SunDirection;
        var up = MathF.Max(way.Y, 0) * earth;
        // Distance along the ray to a shell one unit above a globe of radius 70: 1 straight up,
        // about 11.9 at the horizon.
        var at = new Vector2(way.X, way.Z) * (MathF.Sqrt(up * up + 2 * earth + 1) - up) + new Vector2(values.Clouds.X, values.Clouds.Y);
        // Shifts the place by up to 0.15 each way before the real samples.
        var bend = Sample(at * 0.11f);
        at += (new Vector2(bend.Y, bend.Z) - new Vector2(0.5f)) * 0.3f;
        var thick = Sample(at * 0.057f).X * 0.5f + Sample(at * 0.17f).W * 0.32f + Sample(at * 0.43f).Y * 0.18f;
        // The step's argument runs from 0 at thickness 0.3 to 1 at 0.55.
        return 1 - Smooth.Step((thick - 0.3f) / 0.25f);

        Vector4 Sample(Vector2 place)
        {
            // Pixel centres lie at halves, hence the shift before blending four neighbours.
            var (x, y) = (place.X * Size - 0.5f, place.Y * Size - 0.5f);
            var (left, low) = ((int)MathF.Floor(x), (int)MathF.Floor(y));
            return Vector4.Lerp(Vector4.Lerp(Spot(0, 0), Spot(1, 0), x - left), Vector4.Lerp(Spot(0, 1), Spot(1, 1), x - left), y - low);

            Vector4 Spot(int dx, int dy)
            {
                // The sum comes before the mask, so -1 becomes 255.
                var pixel = spots.Pixels.AsSpan(((low + dy & Size - 1) * Size + (left + dx & Size - 1)) * 4, 4);
                return new Vector4(pixel[0], pixel[1], pixel[2], pixel[3]) / 255;
            }
        }
    }

    // the first picture of all waits for it
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    static void AddSpots(float[] heights, int cells, float weight, Random random)
    {
        // One random unit direction for each grid corner.
        var corners = new Vector2[cells * cells];
        foreach (ref var corner in corners.AsSpan())
        {
            var (sin, cos) = MathF.SinCos(random.NextSingle() * MathF.Tau);
            corner = new Vector2(cos, sin);
        }
        for (var y = 0; y < Size; y++)
            for (var x = 0; x < Size; x++)
            {
                var (u, v) = (x * cells / (float)Size, y * cells / (float)Size);
                var (left, low) = ((int)u, (int)v);
                var s = u - left;
                var t = v - low;
                // These weights are flat at 0 and 1, so cells join without creases.
                var fs = s * s * (3 - 2 * s);
                var ft = t * t * (3 - 2 * t);
                heights[y * Size + x] += weight * float.Lerp(float.Lerp(Slope(0, 0), Slope(1, 0), fs),
                    float.Lerp(Slope(0, 1), Slope(1, 1), fs), ft);

                // Height of a slope through that corner, 0 at the corner itself. The remainder
                // joins the last cell to the first: of 4 columns, 3 + 1 is column 0.
                float Slope(int dx, int dy) => Vector2.Dot(corners[(low + dy) % cells * cells + (left + dx) % cells],
                    new Vector2(s - dx, t - dy));
            }
    }

    /// <summary>Each cell has a middle somewhere; the closer to the nearest one, the higher.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    static void AddLumps(float[] heights, int cells, float weight, Random random)
    {
        var middles = new Vector2[cells * cells];
        foreach (ref var middle in middles.AsSpan()) middle = new Vector2(random.NextSingle(), random.NextSingle());
        for (var y = 0; y < Size; y++)
            for (var x = 0; x < Size; x++)
            {
                var at = new Vector2(x, y) * cells / Size;
                // Squared, in cells: the middle in a pixel's own cell is never farther. Neighbours
                // keep their unwrapped place, only the lookup wraps.
                var nearest = 2f;
                for (var j = (int)at.Y - 1; j <= (int)at.Y + 1; j++)
                    for (var i = (int)at.X - 1; i <= (int)at.X + 1; i++)
                        nearest = MathF.Min(nearest, Vector2.DistanceSquared(at, new Vector2(i, j)
                            + middles[(j + cells) % cells * cells + (i + cells) % cells]));
                // Subtracted, so a middle is the peak.
                heights[y * Size + x] -= weight * MathF.Sqrt(nearest);
            }
    }
}
