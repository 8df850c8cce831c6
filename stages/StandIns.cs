using SkiaSharp;

namespace Lorvex.Stages;

/// <summary>Ground, trees and grass made in a moment, for stages that need a landscape and no particular one.</summary>
static class StandIns
{
    // ---- pictures ----

    static unsafe Texture Paint(int width, int height, Action<SKCanvas> draw)
    {
        using var picture = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        using (var canvas = new SKCanvas(picture))
        {
            canvas.Clear(SKColors.Transparent);
            draw(canvas);
        }
        var texture = new Texture(width, height) { Repeats = false };
        for (var y = 0; y < height; y++)
            new ReadOnlySpan<byte>((byte*)picture.GetPixels() + y * picture.RowBytes, width * 4).CopyTo(texture.Pixels.AsSpan((height - 1 - y) * width * 4));
        return texture;
    }

    /// <summary>Bare twigs, thinner and thinner.</summary>
    public static Texture Twigs(uint color, int seed) => Paint(512, 512, canvas =>
    {
        var random = new Random(seed);
        using var brush = new SKPaint { Color = new SKColor(color | 0xFF000000), IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeCap = SKStrokeCap.Round };
        Grow(256, 512, -MathF.PI / 2, 92, 5);
        Grow(256, 512, -MathF.PI / 2 - 0.55f, 78, 4);
        Grow(256, 512, -MathF.PI / 2 + 0.55f, 78, 4);

        void Grow(float x, float y, float angle, float length, float width)
        {
            if (width < 1f || length < 6) return;
            var (sin, cos) = MathF.SinCos(angle);
            var (endX, endY) = (x + cos * length, y + sin * length);
            brush.StrokeWidth = width;
            canvas.DrawLine(x, y, endX, endY, brush);
            Grow(endX, endY, angle + (random.NextSingle() - 0.5f) * 0.4f, length * 0.85f, width * 0.78f);
            for (var i = random.Next(0, 3); i > 0; i--)
            {
                var at = 0.3f + random.NextSingle() * 0.7f;
                Grow(x + cos * length * at, y + sin * length * at, angle + (random.Next(2) * 2 - 1) * (0.4f + random.NextSingle() * 0.4f), length * 0.74f, width * 0.68f);
            }
        }
    });

    /// <summary>Dry blades, some bent, some broken.</summary>
    public static Texture Blades(int seed) => Paint(256, 256, canvas =>
    {
        var random = new Random(seed);
        for (var i = 0; i < 80; i++)
        {
            var shade = random.NextSingle();
            var dry = random.NextSingle() < 0.75f;
            var color = dry ? Color.Mix(new Color(0.52f, 0.43f, 0.26f), new Color(0.78f, 0.68f, 0.45f), shade) : Color.Mix(new Color(0.28f, 0.3f, 0.14f), new Color(0.44f, 0.45f, 0.22f), shade);
            using var brush = new SKPaint { Color = new SKColor((byte)(color.R * 255), (byte)(color.G * 255), (byte)(color.B * 255)), IsAntialias = true };
            var foot = 128 + (random.NextSingle() - 0.5f) * 150;
            var tall = 70 + MathF.Pow(random.NextSingle(), 1.5f) * 180;
            var lean = (random.NextSingle() - 0.5f) * 120 + (foot - 128) * 0.5f;
            var width = 2.2f + random.NextSingle() * 2;
            using var outline = new SKPathBuilder();
            outline.MoveTo(foot - width, 256);
            outline.QuadTo(foot + lean * 0.2f, 256 - tall * 0.6f, foot + lean, 256 - tall);
            outline.QuadTo(foot + lean * 0.2f + width, 256 - tall * 0.6f, foot + width, 256);
            using var blade = outline.Detach();
            canvas.DrawPath(blade, brush);
        }
    });

    /// <summary>
    /// A tile of ground and its bumps: clods and stones of a height that decides about colour and shade.
    /// </summary>
    public static (Texture Colors, Texture Bumps) Soil(Color low, Color high, float coarse, float rough, int seed, int straws = 0)
    {
        const int size = 512;
        var heights = new float[size * size];
        var random = new Random(seed);
        var sum = 0f;
        for (var (cells, weight) = ((int)coarse, 1f); cells <= 256; cells *= 2, weight *= rough)
        {
            sum += weight;
            var grid = new float[cells * cells];
            foreach (ref var value in grid.AsSpan()) value = random.NextSingle();
            for (var y = 0; y < size; y++)
                for (var x = 0; x < size; x++)
                {
                    var (u, v) = (x * cells / (float)size, y * cells / (float)size);
                    var (left, bottom) = ((int)u, (int)v);
                    var (s, t) = (Smooth(u - left), Smooth(v - bottom));
                    var (a, b) = (grid[bottom * cells + left], grid[bottom * cells + (left + 1) % cells]);
                    var (c, d) = (grid[(bottom + 1) % cells * cells + left], grid[(bottom + 1) % cells * cells + (left + 1) % cells]);
                    heights[y * size + x] += weight * float.Lerp(float.Lerp(a, b, s), float.Lerp(c, d, s), t);
                }
        }
        // fallen straw, one over the other
        var straw = new float[size * size];
        for (var i = 0; i < straws; i++)
        {
            var (sin, cos) = MathF.SinCos(random.NextSingle() * MathF.Tau);
            var (x, y, bright) = (random.NextSingle() * size, random.NextSingle() * size, 0.35f + random.NextSingle() * 0.65f);
            for (var step = random.Next(14, 44); step > 0; step--)
            {
                (x, y) = (x + cos, y + sin);
                cos += (random.NextSingle() - 0.5f) * 0.08f;
                straw[((int)y & size - 1) * size + ((int)x & size - 1)] = bright;
            }
        }
        for (var i = 0; i < straw.Length; i++)
            if (straw[i] > 0)
                heights[i] = float.Lerp(heights[i], sum * (0.35f + 0.5f * straw[i]), 0.75f);
        var colors = new Texture(size, size);
        var bumps = new Texture(size, size) { Linear = true };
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
                (colors.Pixels[at], colors.Pixels[at + 1], colors.Pixels[at + 2], colors.Pixels[at + 3]) = (Byte(color.R), Byte(color.G), Byte(color.B), 255);
                (bumps.Pixels[at], bumps.Pixels[at + 1], bumps.Pixels[at + 2], bumps.Pixels[at + 3]) =
                    (Byte(normal.X / 2 + 0.5f), Byte(normal.Y / 2 + 0.5f), Byte(normal.Z / 2 + 0.5f), 255);
            }
        return (colors, bumps);

        static float Smooth(float t) => t * t * (3 - 2 * t);
        static byte Byte(float value) => (byte)Math.Clamp(value * 255, 0, 255);
    }

    /// <summary>Mud, earth, stones and grass: the game's own pictures where they are there, else some painted now.</summary>
    public static Material Ground()
    {
        var material = new Material("Lorvex/Ground");
        (string Slot, Color Low, Color High, float Coarse, float Rough)[] layers =
        [
            ("A", new(0.17f, 0.135f, 0.105f), new(0.33f, 0.27f, 0.21f), 5, 0.6f),
            ("B", new(0.27f, 0.22f, 0.17f), new(0.43f, 0.36f, 0.28f), 9, 0.68f),
            ("C", new(0.27f, 0.245f, 0.215f), new(0.56f, 0.53f, 0.48f), 20, 0.75f),
            ("D", new(0.25f, 0.22f, 0.155f), new(0.5f, 0.45f, 0.325f), 6, 0.5f),
        ];
        foreach (var (slot, low, high, coarse, rough) in layers)
        {
            var name = $"Lorvex/Ground/ground_{slot.ToLowerInvariant()}";
            var (colors, bumps) = Resources.Has<Texture>(name)
                ? (Resources.Get<Texture>(name), Resources.Get<Texture>(name + "_n"))
                : Soil(low, high, coarse, rough, slot[0], straws: slot == "D" ? 5000 : slot == "B" ? 300 : 0);
            material.Set("_Tex" + slot, colors);
            material.Set("_Nor" + slot, bumps);
        }
        material.Set("_UseD", 1);
        return material;
    }

    // ---- trees and tufts ----

    /// <summary>A bare tree: first part wood, second part cards of twigs.</summary>
    public static Mesh Tree(float tall, float spread, int sides, float cards, int seed)
    {
        var random = new Random(seed);
        var (positions, normals, uvs, colors) = (new List<Vector3>(), new List<Vector3>(), new List<Vector2>(), new List<Vector4>());
        var (wood, twigs) = (new List<int>(), new List<int>());
        Grow(Vector3.Zero, Vector3.Normalize(new Vector3(random.NextSingle() - 0.5f, 12, random.NextSingle() - 0.5f)), tall * 0.3f, tall * 0.0115f, 0);

        var mesh = new Mesh { Positions = [.. positions], Normals = [.. normals], Uv = [.. uvs], Colors = [.. colors], Parts = [[.. wood], [.. twigs]] };
        mesh.Changed();
        return mesh;

        void Grow(Vector3 from, Vector3 along, float length, float thick, int order)
        {
            var end = from + along * length;
            Branch(from, end, thick, thick * 0.72f);
            if (order >= 2 && random.NextSingle() < cards) Card(from + along * length * random.NextSingle(), along, tall * 0.19f);
            if (order >= 4 || thick < tall * 0.0011f)
            {
                Card(end - along * length * 0.3f, along, tall * 0.21f);
                return;
            }
            // the leader goes on, limbs leave it
            Grow(end, Vector3.Normalize(along + Chance() * 0.12f + new Vector3(0, 0.06f, 0)), length * 0.8f, thick * 0.72f, order + (order == 0 && end.Y < tall * 0.4f ? 0 : 1));
            for (var i = order == 0 ? 2 : 1 + random.Next(2); i > 0; i--)
            {
                var side = Vector3.Normalize(Vector3.Cross(along, Chance() + new Vector3(0.01f, 0, 0)));
                var start = from + along * length * (0.45f + random.NextSingle() * 0.55f);
                if (start.Y > tall * 0.16f) Grow(start, Vector3.Normalize(along * (1.15f - spread * 0.5f) + side * spread), length * 0.72f, thick * 0.5f, order + 1);
            }
        }

        Vector3 Chance() => new(random.NextSingle() * 2 - 1, random.NextSingle() * 2 - 1, random.NextSingle() * 2 - 1);

        void Branch(Vector3 from, Vector3 to, float thick, float thin)
        {
            var along = Vector3.Normalize(to - from);
            var right = Vector3.Normalize(Vector3.Cross(along, MathF.Abs(along.X) > 0.8f ? Vector3.UnitZ : Vector3.UnitX));
            var forward = Vector3.Cross(right, along);
            var round = thick > tall * 0.004f ? sides : 3;
            var first = positions.Count;
            for (var ring = 0; ring < 2; ring++)
                for (var i = 0; i <= round; i++)
                {
                    var (sin, cos) = MathF.SinCos(i * MathF.Tau / round);
                    var out_ = right * cos + forward * sin;
                    positions.Add((ring == 0 ? from : to) + out_ * (ring == 0 ? thick : thin));
                    normals.Add(out_);
                    uvs.Add(new Vector2((float)i / round, ring));
                    colors.Add(Vector4.One);
                }
            for (var i = 0; i < round; i++)
            {
                var a = first + i;
                wood.AddRange([a, a + 1, a + round + 1, a + 1, a + round + 2, a + round + 1]);
            }
        }

        void Card(Vector3 foot, Vector3 along, float size)
        {
            var right = Vector3.Normalize(Vector3.Cross(along, Chance() + new Vector3(0.01f, 0, 0))) * size * 0.5f;
            var up = Vector3.Normalize(along + new Vector3(0, 0.25f, 0)) * size;
            var first = positions.Count;
            positions.AddRange([foot - right, foot + right, foot + right + up, foot - right + up]);
            var out_ = Vector3.Normalize(foot - new Vector3(0, tall * 0.45f, 0) + new Vector3(0, 0.01f, 0));
            normals.AddRange([out_, out_, out_, out_]);
            uvs.AddRange([new(0, 0), new(1, 0), new(1, 1), new(0, 1)]);
            colors.AddRange([Vector4.One, Vector4.One, Vector4.One, Vector4.One]);
            twigs.AddRange([first, first + 2, first + 1, first, first + 3, first + 2]);
        }
    }

    public static void Trees(List<Matrix4x4> places, float tall, float spread, uint twigColor, Color bark, int seed)
    {
        var (barkColors, _) = Soil(bark * 0.55f, bark, 16, 0.8f, seed);
        Material?[] materials =
        [
            new Material("Plant") { Texture = barkColors },
            new Material("Plant") { Texture = Twigs(twigColor, seed), Blend = Blend.CutOut, TwoSided = true },
        ];
        materials[0]!.Set("_Sway", 0.004f);
        materials[1]!.Set("_Sway", 0.004f);
        materials[0]!.Set("_Through", 0);
        var trees = new Node("trees").Add<Scattered>();
        trees.Set([new(Tree(tall, spread, 7, 0.5f, seed), materials, 0.45f), new(Tree(tall, spread, 4, 0.1f, seed), materials, 0.2f)], [.. places], farPictures: true);
    }

    public static void Grass(List<Matrix4x4> places)
    {
        var material = new Material("Plant") { Texture = Blades(2), Blend = Blend.CutOut, TwoSided = true };
        material.Set("_Sway", 0.12f);
        var grass = new Node("grass").Add<Scattered>();
        grass.Set([new(Tuft(0.9f, 0.62f), [material], 0)], [.. places]);
        grass.Farthest = 110;
        grass.Shadows = ShadowMode.Off;
    }

    /// <summary>Three cards through one another.</summary>
    public static Mesh Tuft(float wide, float tall)
    {
        var (positions, uvs, corners) = (new List<Vector3>(), new List<Vector2>(), new List<int>());
        for (var i = 0; i < 3; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.PI / 3);
            var (right, lean) = (new Vector3(cos, 0, sin) * wide / 2, new Vector3(-sin, 0, cos) * tall * 0.15f);
            var first = positions.Count;
            positions.AddRange([-right, right, right + lean + Vector3.UnitY * tall, -right + lean + Vector3.UnitY * tall]);
            uvs.AddRange([new(0, 0), new(1, 0), new(1, 1), new(0, 1)]);
            corners.AddRange([first, first + 2, first + 1, first, first + 3, first + 2]);
        }
        // grass is lit like the ground it stands on
        var mesh = new Mesh { Positions = [.. positions], Normals = [.. positions.Select(_ => Vector3.UnitY)], Uv = [.. uvs], Parts = [[.. corners]] };
        mesh.Colors = [.. positions.Select(place => place.Y > 0 ? Vector4.One : new Vector4(0.45f, 0.42f, 0.4f, 1))];
        mesh.Changed();
        return mesh;
    }
}
