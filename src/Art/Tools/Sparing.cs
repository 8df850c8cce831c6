using System.Collections.Concurrent;

namespace Lorvex.Art;

/// <summary>
/// For what is dear to work out and changes little from pixel to pixel: some are looked at, and where four of them agree, those between
/// them follow. At edges and folds, where they don't, every pixel is looked at.
/// </summary>
static class Sparing
{
    /// <summary>The four that were looked at around a pixel: below and above it, left and right.</summary>
    /// <param name="Right">Its place between them, 0..1.</param>
    /// <param name="Up">The same from below.</param>
    public readonly record struct Around(int LowLeft, int LowRight, int HighLeft, int HighRight, float Right, float Up)
    {
        public float Mix(float[] of) => float.Lerp(float.Lerp(of[LowLeft], of[LowRight], Right),
            float.Lerp(of[HighLeft], of[HighRight], Right), Up);

        public Vector3 Mix(Vector3[] of) => Vector3.Lerp(Vector3.Lerp(of[LowLeft], of[LowRight], Right),
            Vector3.Lerp(of[HighLeft], of[HighRight], Right), Up);

        /// <summary>How far the four lie apart.</summary>
        public float Spread(float[] of)
        {
            var (a, b) = (of[LowLeft], of[LowRight]);
            var (c, d) = (of[HighLeft], of[HighRight]);
            return MathF.Max(MathF.Max(a, b), MathF.Max(c, d)) - MathF.Min(MathF.Min(a, b), MathF.Min(c, d));
        }

        /// <summary>How much the two that differ most look one way: 1 when all do.</summary>
        public float Alike(Vector3[] normals) => MathF.Min(Vector3.Dot(normals[LowLeft], normals[HighRight]),
            Vector3.Dot(normals[LowRight], normals[HighLeft]));
    }

    /// <summary>Makes a pixel follow those around it. False: they differ too much.</summary>
    public delegate bool Follow(int pixel, in Around around);

    /// <param name="apart">Pixels from one that is looked at in any case to the next.</param>
    public static void Look(int size, int apart, bool[] used, Action<int> look, Follow follow)
    {
        Parallel.ForEach(Partitioner.Create(0, (size + apart - 1) / apart, 2), rows =>
        {
            for (var row = rows.Item1; row < rows.Item2; row++)
                for (var x = 0; x < size; x += apart)
                    if (row * apart * size + x is var pixel && used[pixel])
                        look(pixel);
        });
        Parallel.ForEach(Partitioner.Create(0, size, 4), rows =>
        {
            for (var y = rows.Item1; y < rows.Item2; y++)
                for (var x = 0; x < size; x++)
                {
                    var right = x % apart;
                    var up = y % apart;
                    if (right + up == 0 || !used[y * size + x]) continue;
                    // on a line between two of them it needs no others
                    var (left, low) = (x - right, y - up);
                    var aside = right == 0 ? 0 : apart;
                    var above = up == 0 ? 0 : apart;
                    var around = new Around(low * size + left, low * size + left + aside, (low + above) * size + left,
                        (low + above) * size + left + aside, (float)right / apart, (float)up / apart);
                    if (left + aside >= size || low + above >= size || !used[around.LowLeft] || !used[around.LowRight]
                        || !used[around.HighLeft] || !used[around.HighRight] || !follow(y * size + x, around)) look(y * size + x);
                }
        });
    }
}
