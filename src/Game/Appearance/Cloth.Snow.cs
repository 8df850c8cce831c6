/*
 * Paints a winter version of a summer uniform's picture and remembers it under the picture's name.
 * Snow is the way in: the first call for a name runs Bleached, later ones get the same texture, or
 * the same null if there was no such picture. Bleached first measures how bright the cloth is,
 * then mixes white, grey and blots from noise and lays the measured shade over them.
 */
using System.Collections.Concurrent;

namespace Lorvex;

static partial class Cloth
{
    /// <summary>Whoever needs one that is being made waits for that one only.</summary>
    static readonly ConcurrentDictionary<string, Lazy<Texture?>> bleached = [];

    static readonly Vector3 white = new(0.86f, 0.875f, 0.89f), blot = new(0.27f, 0.29f, 0.26f), grey = new(0.596f, 0.614f, 0.596f);

    /// <summary>The winter dress of a uniform: white with dark blots, over the same seams and folds.</summary>
    public static Texture? Snow(string picture) => bleached.GetOrAdd(picture, static name => new(() => Bleached(name))).Value;

    static Texture? Bleached(string picture)
    {
        if (Resources.Get<Texture>(picture) is not { } summer) return null;
        var size = summer.Width;

        // light and shade of the cloth, without its pattern: how bright a place is against what lies around it
        var light = new float[size * size];
        // Each entry sums the light of all pixels above and to the left; the extra row and column
        // stay zero, so a rectangle of any size costs four reads. Rows and columns both run to the
        // width: the picture has to be square.
        var sums = new double[(size + 1) * (size + 1)];
        for (var y = 0; y < size; y++)
        {
            var row = 0.0;
            for (var x = 0; x < size; x++)
            {
                var at = (y * size + x) * 4;
                light[y * size + x] = (0.3f * summer.Pixels[at] + 0.59f * summer.Pixels[at + 1] + 0.11f * summer.Pixels[at + 2]) / 255;
                row += light[y * size + x];
                sums[(y + 1) * (size + 1) + x + 1] = sums[y * (size + 1) + x + 1] + row;
            }
        }
        // The floor of 0.05 keeps a nearly black picture from dividing by almost nothing. At a
        // width of 2048, reach is 21 and scale 4, so blots take the same share of the picture at
        // any resolution.
        var (mean, reach, scale) = (MathF.Max((float)(sums[^1] / (size * size)), 0.05f), Math.Max(2, size / 96), size / 512f);

        var winter = new Texture(size, size) { Name = summer.Name + " snow", Repeats = summer.Repeats };
        Parallel.For(0, size, y =>
        {
            for (var x = 0; x < size; x++)
            {
                // At the borders the window is cut off and the sum divided by what is left of it,
                // else the edges would come out dark.
                var (left, right, low, high) = (Math.Max(x - reach, 0), Math.Min(x + reach + 1, size), Math.Max(y - reach, 0),
                    Math.Min(y + reach + 1, size));
                var around = (float)((sums[high * (size + 1) + right] - sums[high * (size + 1) + left] - sums[low * (size + 1) + right]
                    + sums[low * (size + 1) + left]) / ((right - left) * (high - low)));
                var shade = Math.Clamp(around / mean, 0.62f, 1.18f) * Math.Clamp((light[y * size + x] - around) * 0.35f + 1, 0.85f, 1.12f);

                var (coarse, middle, fine) = (Perlin.Noise(x / (40 * scale) + 91, y / (40 * scale)),
                    Perlin.Noise(x / (9 * scale) + 97, y / (9 * scale)), Perlin.Noise(x / (3.5f * scale) + 103, y / (3.5f * scale)));
                var pattern = 0.55f * coarse + 0.33f * middle + 0.12f * fine;
                // From 0.62 to 0.65 white passes into blot: 0.635 is half of each.
                var color = pattern > 0.62f ? Vector3.Lerp(white, blot, Math.Clamp((pattern - 0.62f) / 0.03f, 0, 1)) : middle > 0.6f
                    && pattern > 0.57f ? grey : white;
                // Unclamped, the brightest white would be 0.89 * 1.18 * 1.12 * 255, about 300,
                // which no byte holds.
                color = Vector3.Clamp(color * shade, Vector3.Zero, Vector3.One) * 255;
                var at = (y * size + x) * 4;
                (winter.Pixels[at], winter.Pixels[at + 1], winter.Pixels[at + 2]) = ((byte)color.X, (byte)color.Y, (byte)color.Z);
                winter.Pixels[at + 3] = 255;
            }
        });
        summer.LetGo();
        return (Texture)winter.Keep();
    }
}
