using System.Collections.Concurrent;

namespace Lorvex.Art;

/// <summary>
/// A square of ground in the making: how high each grain lies, in metres, and what colour it is. It repeats on all sides. What is
/// laid on it lies on what was there before, so that straw runs over clods and stones sit in the mud.
/// </summary>
/// <param name="size">Texels along each side.</param>
sealed class Soil(float metres, int seed, int size = 1024)
{
    readonly int Size = size;

    /// <summary>Colours in xyz, heights in w.</summary>
    readonly Painting ground = new(size);

    readonly Random random = new(seed);

    /// <summary>Texels in a metre.</summary>
    float Texels => Size / metres;

    float Chance(float from = 0, float to = 1) => from + random.NextSingle() * (to - from);

    /// <summary>Every grain by its place, 0..1: colour and height.</summary>
    public Soil Form(Func<float, float, (Vector3 Color, float Height)> grain)
    {
        Parallel.ForEach(Partitioner.Create(0, Size, 32), rows =>
        {
            for (var y = rows.Item1; y < rows.Item2; y++)
                for (var x = 0; x < Size; x++)
                {
                    var (color, height) = grain((x + 0.5f) / Size, (y + 0.5f) / Size);
                    ground.Pixels[y * Size + x] = new Vector4(color, height);
                }
        });
        return this;
    }

    /// <summary>Boots that sank in, one step over the other: sole and heel with their bars, and a rim of mud around.</summary>
    public Soil Steps(int count, float deep)
    {
        for (var i = 0; i < count; i++)
        {
            var (x, y) = (Chance(0, Size), Chance(0, Size));
            var depth = deep * Chance(0.3f, 1.1f);
            var worn = MathF.Pow(Chance(), 3);
            var heading = Noise.Hills(x / Size * 2, y / Size * 2, 2, 5) * 2 + Chance(-0.6f, 0.6f) + (i % 3 == 0 ? MathF.PI : 0);
            var ((sin, cos), side, lump) = (MathF.SinCos(heading), i % 2 == 0 ? 1 : -1, random.Next(1000));
            var level = 0f;
            for (var k = -3; k <= 3; k++) level += ground[(int)(x + cos * k * 12), (int)(y + sin * k * 12)].W / 7;
            var reach = (int)(0.24f * Texels);
            for (var dy = -reach; dy <= reach; dy++)
                for (var dx = -reach; dx <= reach; dx++)
                {
                    var (u, v) = ((dx * cos + dy * sin) / Texels, (dy * cos - dx * sin) / Texels * side);
                    var soft = Noise.Rough(u * 16, v * 16, 3, 0, lump) * 0.035f;
                    // metres outside the sole, and outside the heel
                    var sole = (new Vector2((u - 0.045f) / 0.105f, (v + 0.006f * MathF.Cos(u * 20)) / 0.05f).Length() - 1) * 0.05f;
                    var heel = (new Vector2((u + 0.095f) / 0.045f, v / 0.036f).Length() - 1) * 0.038f;
                    var outside = Fields.Blend(sole, heel, 0.02f) + soft;
                    if (outside > 0.05f) continue;
                    ref var here = ref ground[(int)x + dx, (int)y + dy];
                    var inside = Paints.Smooth(0.008f, -0.016f, outside);
                    var rim = Paints.Smooth(0.05f, 0.008f, outside) * (1 - inside) * (0.6f + 15 * soft);
                    var bars = Paints.Smooth(-0.2f, 0.5f, MathF.Sin(u * 250 + MathF.Abs(v) * 70)) * worn * 0.003f;
                    var floor = level - depth + bars + (here.W - level) * 0.45f;
                    here.W = float.Lerp(here.W, MathF.Min(floor, here.W), inside) + rim * depth * 0.45f;
                    // water was pressed out here
                    var dark = 1 - inside * 0.07f + rim * 0.04f;
                    here = new Vector4(here.X * dark, here.Y * dark, here.Z * dark, here.W);
                }
        }
        return this;
    }

    /// <summary>
    /// Round things half sunk: pebbles, clods, chips of brick. Lengths in metres;
    /// <paramref name="crumbly"/> ones have no clean outline.
    /// </summary>
    public Soil Stones(int count, float least, float most, float sunk, float crumbly, params Vector3[] colors)
    {
        for (var i = 0; i < count; i++)
        {
            // many small ones, few large ones
            var radius = least + (most - least) * MathF.Pow(random.NextSingle(), 4);
            var x = Chance(0, Size);
            var y = Chance(0, Size);
            var squash = Chance(0.6f, 1);
            var (sin, cos) = MathF.SinCos(Chance(0, MathF.Tau));
            var color = colors[random.Next(colors.Length)];
            var light = Chance(0.8f, 1.2f);
            var lump = random.Next(1000);
            var foot = ground[(int)x, (int)y].W - radius * sunk;
            var reach = (int)(radius * Texels * 1.35f) + 1;
            for (var dy = -reach; dy <= reach; dy++)
                for (var dx = -reach; dx <= reach; dx++)
                {
                    var (u, v) = ((dx * cos + dy * sin) / Texels / radius, (dy * cos - dx * sin) / Texels / radius / squash);
                    var away = MathF.Sqrt(u * u + v * v);
                    // chipped, not turned on a lathe
                    away *= 1 + Noise.Hills(u * 1.3f, v * 1.3f, 0, lump) * 0.45f
                        + (crumbly > 0 ? Noise.Rough(u * 3, v * 3, 3, 0, lump) * crumbly : 0);
                    if (away >= 1) continue;
                    ref var here = ref ground[(int)x + dx, (int)y + dy];
                    var height = foot + radius * squash * 0.8f * MathF.Pow(1 - away * away * away, 0.6f);
                    var grain = Noise.Rough(u * 3, v * 3, 3, 0, lump + 7) * 0.3f;
                    height += grain * crumbly * radius;
                    if (height < here.W) continue;
                    // mud stays on its sides
                    var clean = Paints.Smooth(0, radius * 0.3f, height - here.W);
                    here = new Vector4(Paints.Mix(new Vector3(here.X, here.Y, here.Z), color * (light + grain), clean), height);
                }
        }
        return this;
    }

    /// <summary>Stalks and blades that fell over one another, mostly along one way.</summary>
    public Soil Straws(int count, float least, float most, float width, float order, params Vector3[] colors)
    {
        for (var i = 0; i < count; i++)
        {
            var (x, y) = (Chance(0, Size), Chance(0, Size));
            var drift = Noise.Hills(x / Size * 4, y / Size * 4, 4, 77) * 2.2f;
            var heading = drift + Chance(-1, 1) * MathF.PI * (1 - order) + (random.Next(2) == 0 ? MathF.PI : 0);
            var bend = Chance(-1, 1) * 0.02f;
            var wide = width * Texels * Chance(0.6f, 1.25f);
            var color = colors[random.Next(colors.Length)] * Chance(0.72f, 1.15f);
            var steps = (int)(Chance(least, most) * Texels);
            var above = ground[(int)x, (int)y].W + width;
            for (var step = 0; step < steps; step++)
            {
                var (sin, cos) = MathF.SinCos(heading);
                x += cos;
                y += sin;
                heading += bend;
                // it bridges hollows and leans on what is higher
                above = MathF.Max(above - width * 0.12f, ground[(int)MathF.Floor(x), (int)MathF.Floor(y)].W + width * 0.35f);
                var taper = MathF.Min(1, 6f * MathF.Min(step + 1, steps - step) / steps);
                var half = wide * 0.5f * taper;
                for (var side = -(int)MathF.Ceiling(half); side <= (int)MathF.Ceiling(half); side++)
                {
                    var cover = Math.Clamp(half + 0.5f - MathF.Abs(side), 0, 1);
                    if (cover <= 0) continue;
                    ref var here = ref ground[(int)MathF.Floor(x - sin * side), (int)MathF.Floor(y + cos * side)];
                    var height = above + width * 0.5f * (1 - side * side / (half * half + 1));
                    if (height < here.W) continue;
                    var light = 1 - 0.28f * side / (half + 0.5f);
                    here = Vector4.Lerp(here, new Vector4(color * light, height), cover);
                }
            }
        }
        return this;
    }

    /// <summary>Fallen leaves: flat, with a rib, curling up at the rim.</summary>
    public Soil Leaves(int count, float least, float most, params Vector3[] colors)
    {
        for (var i = 0; i < count; i++)
        {
            var x = Chance(0, Size);
            var y = Chance(0, Size);
            var length = Chance(least, most);
            var (sin, cos) = MathF.SinCos(Chance(0, MathF.Tau));
            var color = colors[random.Next(colors.Length)] * Chance(0.7f, 1.15f);
            var wide = Chance(0.3f, 0.45f);
            var curl = Chance(0.002f, 0.008f);
            var foot = ground[(int)x, (int)y].W;
            var reach = (int)(length * Texels * 0.55f) + 1;
            for (var dy = -reach; dy <= reach; dy++)
                for (var dx = -reach; dx <= reach; dx++)
                {
                    var (u, v) = ((dx * cos + dy * sin) / Texels / length, (dy * cos - dx * sin) / Texels / length);
                    var rim = wide * (1 - 4 * u * u) * (0.85f + 0.15f * MathF.Cos(u * 40));
                    if (MathF.Abs(v) >= rim || MathF.Abs(u) >= 0.5f) continue;
                    ref var here = ref ground[(int)x + dx, (int)y + dy];
                    var height = MathF.Max(foot, here.W - 0.004f) + 0.002f + curl * MathF.Abs(v) / wide;
                    if (height < here.W) continue;
                    var rib = MathF.Abs(v) < 0.018f ? 1.25f : 1 - 0.15f * MathF.Abs(MathF.Sin((u + MathF.Abs(v)) * 50));
                    here = new Vector4(color * rib, height);
                }
        }
        return this;
    }

    /// <summary>The colours with the shade of hollows in them, and the bumps for the light of the day.</summary>
    /// <param name="even">Share of a colour that comes from what lies around it: one sees a hide, not single hairs.</param>
    /// <param name="relief">Of the bumps' true height.</param>
    public void Save(Work work, float shade = 1, float even = 0, float relief = 1)
    {
        var (near, far) = (ground.Copy().Blur(3), ground.Copy().Blur(14));
        var tallest = ground.Pixels.Max(pixel => pixel.W) - ground.Pixels.Min(pixel => pixel.W);
        var colors = ground.Copy().Change((pixel, x, y) =>
        {
            var fine = pixel.W - near[x, y].W;
            var coarse = pixel.W - far[x, y].W;
            var light = 1 + shade * (Math.Clamp(fine * 90, -0.3f, 0.16f) + Math.Clamp(coarse * 26, -0.42f, 0.2f));
            return new Vector4(Vector4.Lerp(pixel, far[x, y], even).AsVector3() * light, 1);
        });
        work.Save(colors);
        work.SaveBumps(ground.Copy().Change((pixel, _, _) => new Vector4(pixel.W / tallest)), tallest / metres * relief, work.Path + "_n");
    }
}
