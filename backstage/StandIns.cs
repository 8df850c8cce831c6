namespace Lorvex.Backstage;

/// <summary>Ground, trees and grass for stages that need a landscape and no particular one.</summary>
static class StandIns
{
    /// <summary>A grain that repeats, for what is rough: lumps of a height that decides about colour and shade.</summary>
    public static Texture Grain(Color low, Color high, int coarse, float rough, int seed)
    {
        const int size = 512;
        var heights = new float[size * size];
        var random = new Random(seed);
        var sum = 0f;
        for (var (cells, weight) = (coarse, 1f); cells <= 256; cells *= 2, weight *= rough)
        {
            sum += weight;
            var grid = new float[cells * cells];
            foreach (ref var value in grid.AsSpan()) value = random.NextSingle();
            for (var y = 0; y < size; y++)
                for (var x = 0; x < size; x++)
                {
                    var (u, v) = (x * cells / (float)size, y * cells / (float)size);
                    var (left, bottom) = ((int)u, (int)v);
                    var s = Smooth.Step(u - left);
                    var t = Smooth.Step(v - bottom);
                    var (a, b) = (grid[bottom * cells + left], grid[bottom * cells + (left + 1) % cells]);
                    var (c, d) = (grid[(bottom + 1) % cells * cells + left], grid[(bottom + 1) % cells * cells + (left + 1) % cells]);
                    heights[y * size + x] += weight * float.Lerp(float.Lerp(a, b, s), float.Lerp(c, d, s), t);
                }
        }
        var colors = new Texture(size, size);
        for (var y = 0; y < size; y++)
            for (var x = 0; x < size; x++)
            {
                var height = heights[y * size + x] / sum;
                var slope = new Vector3(heights[y * size + (x + size - 1) % size] - heights[y * size + (x + 1) % size],
                    heights[(y + size - 1) % size * size + x] - heights[(y + 1) % size * size + x], 0.3f);
                var normal = Vector3.Normalize(slope);
                var shade = Math.Clamp((height - 0.25f) * 2, 0, 1);
                // clods are dark on one side even under a grey sky
                var color = Color.Mix(low, high, shade) * (0.85f + 0.15f * normal.Z + 0.12f * normal.Y);
                var at = (y * size + x) * 4;
                colors.Pixels[at] = Byte(color.R);
                colors.Pixels[at + 1] = Byte(color.G);
                colors.Pixels[at + 2] = Byte(color.B);
                colors.Pixels[at + 3] = 255;
            }
        return colors;

        static byte Byte(float value) => (byte)Math.Clamp(value * 255, 0, 255);
    }

    /// <summary>The game's own: mud, earth, stones and grass.</summary>
    public static Material Ground()
    {
        var material = new Material("Lorvex/Ground");
        foreach (var slot in "ABCD")
        {
            var name = $"Lorvex/Ground/ground_{char.ToLowerInvariant(slot)}";
            material.Set("_Tex" + slot, Resources.Get<Texture>(name));
            material.Set("_Nor" + slot, Resources.Get<Texture>(name + "_n"));
        }
        material.Set("_UseD", 1);
        return material;
    }

    public static void Grass(List<Matrix4x4> places) => Plant(places, "lx_grass_", 110);

    /// <summary>One after the other, everything whose name begins so: "lx_tree_birch".</summary>
    /// <param name="farthest">Metres at which they end; 0: they are seen as far as they fill a pixel.</param>
    public static void Plant(List<Matrix4x4> places, string kind, float farthest = 0)
    {
        var plants = LXMeasures.Nature.Where(plant => plant.Name.StartsWith(kind)).ToArray();
        for (var i = 0; i < plants.Length; i++)
        {
            var many = new Node(plants[i].Name).Add<Scattered>();
            many.Set(LXMeasures.ModelOf(plants[i]), [.. places.Where((_, at) => at % plants.Length == i)], farthest);
            if (farthest > 0) many.Shadows = ShadowMode.Off;
        }
    }
}
