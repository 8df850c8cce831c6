namespace Lorvex.Art;

/// <summary>The winter dress of a uniform: white with dark blots, over the same seams and folds.</summary>
static class SnowSuits
{
    static readonly Vector3 white = new(0.86f, 0.875f, 0.89f), blot = new(0.27f, 0.29f, 0.26f), grey = new(0.596f, 0.614f, 0.596f);

    /// <summary>Bleached from the cloth that a side usually wears; none for others.</summary>
    /// <param name="sheetOf">Where the folds of a picture's cloth are known, if its alpha tells them.</param>
    public static IEnumerable<Recipe> From(IEnumerable<string> pictures, Func<string, Sheet>? sheetOf = null) =>
        pictures.Where(static summer => Array.Exists(LXLook.UnderSnow, cloth => summer.Contains($"_{cloth}", StringComparison.Ordinal)))
            .Select(summer => new Recipe(summer + LXLook.SnowEnding, work => work.Save(Bleach(work.Texture(summer),
                sheetOf?.Invoke(summer).Paint(static (_, _) => default, raised: true)), solid: true)));

    static Painting Bleach(Texture summer, Painting? folds)
    {
        var size = summer.Width;
        var cloth = summer.Pixels;

        // light and shade of the cloth, without its pattern: how bright a place is against what lies around it
        var light = new float[size * size];
        var sums = new double[(size + 1) * (size + 1)];
        for (var y = 0; y < size; y++)
        {
            var row = 0.0;
            for (var x = 0; x < size; x++)
            {
                var at = (y * size + x) * 4;
                light[y * size + x] = (0.3f * cloth[at] + 0.59f * cloth[at + 1] + 0.11f * cloth[at + 2]) / 255;
                row += light[y * size + x];
                sums[(y + 1) * (size + 1) + x + 1] = sums[y * (size + 1) + x + 1] + row;
            }
        }
        summer.Destroy();
        var mean = MathF.Max((float)(sums[^1] / (size * size)), 0.05f);
        var reach = Math.Max(2, size / 96);
        var scale = size / 512f;

        return new Painting(size).Change((_, x, y) =>
        {
            var (left, right) = (Math.Max(x - reach, 0), Math.Min(x + reach + 1, size));
            var (low, high) = (Math.Max(y - reach, 0), Math.Min(y + reach + 1, size));
            var around = (float)((sums[high * (size + 1) + right] - sums[high * (size + 1) + left] - sums[low * (size + 1) + right]
                + sums[low * (size + 1) + left]) / ((right - left) * (high - low)));
            var shade = Math.Clamp(around / mean, 0.62f, 1.18f) * Math.Clamp((light[y * size + x] - around) * 0.35f + 1, 0.85f, 1.12f);

            var coarse = Perlin.Noise(x / (40 * scale) + 91, y / (40 * scale));
            var middle = Perlin.Noise(x / (9 * scale) + 97, y / (9 * scale));
            var fine = Perlin.Noise(x / (3.5f * scale) + 103, y / (3.5f * scale));
            var pattern = 0.55f * coarse + 0.33f * middle + 0.12f * fine;
            var color = pattern > 0.62f ? Vector3.Lerp(white, blot, Math.Clamp((pattern - 0.62f) / 0.03f, 0, 1)) : middle > 0.6f
                && pattern > 0.57f ? grey : white;
            return new Vector4(Vector3.Clamp(color * shade, Vector3.Zero, Vector3.One), folds?[x, y].W ?? 1);
        });
    }
}
