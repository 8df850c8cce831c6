namespace Lorvex.Art;

/// <summary>Earth that was thrown out of trenches and onto roofs. The game paints it like the ground around it.</summary>
static class Heaps
{
    /// <summary>Dug not long ago: mostly earth, with some mud and stones in it, and water runs off.</summary>
    static readonly Vector4 soil = new(0.7f, 0.75f, 0.12f, 1.45f);

    /// <summary>Metres above the ground below which a heap looks like it.</summary>
    const float RunsOut = 0.3f;

    [Recipes]
    static IEnumerable<Recipe> All()
    {
        foreach (var (i, size) in LXMeasures.Mounds.Index())
            yield return new Recipe($"Lorvex/Models/Trench/kit_Dirt_mound_{i + 1:00}", work => Trenches.Save(work, Mound(size, i)));
    }

    /// <summary>It runs out below y = 0, in the ground, also where that falls away beside it.</summary>
    static Shape Mound(Vector3 size, int seed) => Heap(new(size.X, size.Z), 0.17f, (x, z) =>
    {
        var (a, b) = (2 * x / size.X, 2 * z / size.Z);
        var away = MathF.Sqrt(a * a + b * b) + 0.35f * Noise.Hills(new(x * 1.6f + 7 * seed, z * 1.6f, seed));
        var clods = 0.09f * Noise.Hills(new(x * 5, z * 5, seed)) + 0.05f * Noise.Hills(new(x * 11, z * 11, seed));
        return size.Y * (1 - Smooth.Step(away)) * (1 + clods * 3) - 0.06f - 0.5f * MathF.Max(away - 1, 0);
    }).Drop(static middle => middle.Y < -0.2f);

    /// <summary>A surface of earth above a rectangle around the origin.</summary>
    public static Shape Heap(Vector2 size, float step, Func<float, float, float> height)
    {
        var heap = new Shape().Use("earth");
        var rows = (int)MathF.Ceiling(size.X / step);
        var columns = (int)MathF.Ceiling(size.Y / step);
        for (var i = 0; i <= rows; i++)
            for (var j = 0; j <= columns; j++)
            {
                var (x, z) = (size.X * ((float)i / rows - 0.5f), size.Y * ((float)j / columns - 0.5f));
                heap.Corner(new(x, height(x, z), z), new(x / 2, z / 2));
            }
        for (var i = 0; i < rows; i++)
            for (var j = 0; j < columns; j++)
            {
                var a = i * (columns + 1) + j;
                heap.Quad(a, a + 1, a + columns + 2, a + columns + 1);
            }
        // where it runs out it catches the light like the ground around it: no edge shows in snow
        return heap.Smooth(180).Tint(soil).Change(static corner => corner with
        {
            Normal = Vector3.Normalize(Vector3.Lerp(Vector3.UnitY, corner.Normal, 0.75f * Smooth.Step(corner.Position.Y / RunsOut))),
        });
    }
}
