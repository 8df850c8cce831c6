/*
 * Paints two kinds of tree picture, which All hands out as recipes that draw only when their work
 * delegate runs. Bark is computed pixel by pixel: Furrowed, White or Plates gives colour and
 * height for the strip that goes round the tree, Wood fills the rest of the width, and a second
 * pass turns the heights into light. Twigs are drawn on a canvas: Twigs lays out four cells, and
 * Grow calls itself from the stem out to the finest side twigs, calling the leaf painter as it
 * goes. Chance comes from seeded generators, so the order of the random draws is part of the
 * picture.
 */
using SkiaSharp;

namespace Lorvex.Art;

/// <summary>The pictures that trees are made of: bark, with torn wood beside it, and sprays of fine twigs to cut out.</summary>
static class Barks
{
    const int Wide = 512;
    const int Tall = 1024;
    const int Cell = 512;

    /// <summary>
    /// Oak bears leaves in two of its four sprays, pine and singed in all four; poplar and birch
    /// get no leaf painter and stay bare.
    /// </summary>
    [Recipes]
    static IEnumerable<Recipe> All() =>
    [
        Bark("poplar", Furrowed(0x4A463F, 0x8A8377, 10, 0.8f)), Bark("oak", Furrowed(0x362F28, 0x776B5C, 8, 1)),
        Bark("birch", White), Bark("pine", Plates),
        Twigs("poplar", new(0x5C5142, 0x75664E, 0.5f, 0.72f, 0)), Twigs("birch", new(0x3C2C28, 0x5A4138, 0.6f, 0.8f, 0.35f)),
        Twigs("oak", new(0x40362C, 0x5E5040, 0.85f, 0.66f, 0), Leaf),
        Twigs("pine", new(0x4A3A2C, 0x5E4A36, 0.85f, 0.55f, 0), Needles, evergreen: true),
        Twigs("singed", new(0x2C241E, 0x4A3828, 0.7f, 0.6f, 0.2f), Singed, evergreen: true),
    ];

    // ---- bark ----

    static Recipe Bark(string name, Func<float, float, (Vector3 Color, float Height)> paint) => new("Lorvex/Nature/bark_" + name, work =>
    {
        var picture = new Painting(Wide, Tall);
        for (var y = 0; y < Tall; y++)
            for (var x = 0; x < Wide; x++)
            {
                var (u, v) = ((x + 0.5f) / Wide, (y + 0.5f) / Tall);
                // The first Trees.Round of the width is one turn of bark, which the painter sees
                // as 0 to 1. It runs on for another 0.02, where the remainder starts again from 0,
                // so that pixels blended across the seam meet bark and not wood.
                var (color, height) = u < Trees.Round + 0.02f ? paint(u / Trees.Round % 1, v) : Wood(u, v);
                picture.Pixels[y * Wide + x] = new Vector4(color, height);
            }
        // relief without bumps: light from above, dark in the cracks
        var soft = picture.Copy().Blur(5);
        // Works on a copy, because each pixel still needs the unlit heights of its neighbours in
        // picture.
        work.Save(picture.Copy().Change((pixel, x, y) =>
        {
            // A pixel higher than the one two rows on is lit, a lower one shaded; the second part
            // does the same against the blurred height. Both are clamped, so light stays between
            // 0.25 and 1.55 whatever height a painter returns.
            var light = 1 + Math.Clamp((pixel.W - picture[x, y + 2].W) * 1.2f, -0.3f, 0.3f)
                + Math.Clamp((pixel.W - soft[x, y].W) * 1.1f, -0.45f, 0.25f);
            // The height has done its work; alpha becomes 1 so that it isn't saved as
            // transparency.
            return new Vector4(new Vector3(pixel.X, pixel.Y, pixel.Z) * light, 1);
        }));
    }, 1);

    /// <summary>Ridges that run up, part and meet again.</summary>
    static Func<float, float, (Vector3, float)> Furrowed(uint low, uint high, int ridges, float deep) => (u, v) =>
    {
        // Here and in the other bark painters the fourth argument of Rough equals the factor on u.
        // Change the two together, as the bark has to meet itself where u goes from 1 back to 0.
        var bend = Noise.Rough(u * 4, v * 8, 3, 4, ridges) * 0.09f;
        // High values become cracks, not ridges: it peaks at 0.9 where the noise crosses zero and
        // is gone once the noise is 0.41 away. Edge takes it to 0 at the seam, so both sides meet
        // there without a crack.
        var ridge = (0.9f - MathF.Abs(Noise.Hills((u + bend) * ridges * 2, v * 9, 0, 5)) * 2.2f) * Edge(u);
        var cross = Paints.Smooth(0.3f, 0.5f, Noise.Hills(u * ridges * 2, v * 60, 0, 8)) * 0.35f;
        var grain = Noise.Rough(u * 50, v * 60, 3, 50, 6);
        // In the middle of a crack 0.9 to the power of 2.2 is 0.79, so with deep at 0.8 the height
        // drops from 1 to about 0.37, before cross and grain.
        var height = Math.Clamp(1 - MathF.Pow(Math.Clamp(ridge, 0, 1), 2.2f) * deep - cross * 0.5f + grain * 0.3f, 0, 1);
        var moss = Paints.Smooth(0.12f, 0.45f, Noise.Rough(u * 5, v * 10, 3, 5, 9));
        return (Paints.Mix(Paints.Mix(Paints.Hex(low), Paints.Hex(high), height + grain * 0.3f), Paints.Hex(0x6B6D4C),
            moss * 0.4f * height), height);
    };

    /// <summary>What doesn't repeat calms down where the bark closes around the tree.</summary>
    static float Edge(float u) => Paints.Smooth(0, 0.05f, MathF.Min(u, 1 - u));

    static (Vector3, float) White(float u, float v)
    {
        var cloud = Noise.Rough(u * 4, v * 8, 4, 4, 3);
        // short dark lines across, and black scars where limbs were
        var line = Noise.Hills(u * 10, v * 130, 10, 4);
        // Adding cloud shifts the threshold from place to place, so the lines crowd in some
        // patches and thin out in others.
        var mark = Paints.Smooth(0.34f, 0.46f, line + cloud * 0.25f);
        var scar = Paints.Smooth(0.26f, 0.42f, Noise.Rough(u * 4, v * 14, 3, 4, 12)
            + MathF.Abs(Noise.Hills(u * 12, v * 24, 12, 2)) * 0.12f);
        var color = Paints.Mix(Paints.Hex(0xCFC9BC), Paints.Hex(0xA69C8C), 0.35f + cloud);
        color = Paints.Mix(Paints.Mix(color, Paints.Hex(0x4A423A), mark * 0.85f), Paints.Hex(0x26211E), scar);
        // A full scar sinks the height from 0.7 to 0.25 and raises the share of the roughness from
        // 0.06 to 0.46, so Bark's second pass shows a rough hollow.
        return (color, 0.7f - mark * 0.12f - scar * 0.45f + Noise.Rough(u * 40, v * 60, 2, 40, 5) * (0.06f + scar * 0.4f));
    }

    static (Vector3, float) Plates(float u, float v)
    {
        var bend = Noise.Rough(u * 6, v * 12, 3, 6, 2);
        var cloud = Noise.Rough(u * 5, v * 9, 3, 5, 5);
        var plate = Noise.Cells(u * 16 + Noise.Rough(u * 16, v * 30, 3, 16, 3) * 0.6f, v * 14 + bend, 16, 6);
        // scales peel off in layers; a crack is deep in some places and closed in others
        var open = 0.35f + 0.65f * Paints.Smooth(-0.25f, 0.2f, Noise.Rough(u * 11, v * 17, 3, 11, 4));
        // The limits run backwards: the crack is strongest where Gap is smallest and has faded out
        // at 0.2. Even where open is lowest, 0.35 of it remains.
        var crack = Paints.Smooth(0.2f, 0.01f, plate.Gap) * open;
        var flake = Noise.Rough(u * 34, v * 24, 3, 34, 7);
        var color = Paints.Mix(Paints.Hex(0x5F4D41), Paints.Hex(0x84705F), 0.5f + flake * 1.3f + (plate.Chance - 0.5f) * 0.5f);
        return (Paints.Mix(Paints.Mix(color, Paints.Hex(0x6E685E), 0.5f + cloud), Paints.Hex(0x382C25), crack * 0.75f),
            0.65f - crack * 0.5f + flake * 0.5f);
    }

    /// <summary>Torn lengthwise, pale and a little weathered.</summary>
    static (Vector3, float) Wood(float u, float v)
    {
        // Far more noise steps across than along, 160 against 9, draw the pattern out into long
        // fibres.
        var fibre = Noise.Hills(u * 160, v * 9, 0, 3) * 0.6f + Noise.Hills(u * 70, v * 4, 0, 4) * 0.4f;
        return (Paints.Mix(Paints.Hex(0x7A6347), Paints.Hex(0xB9A27C), 0.55f + fibre), 0.5f + fibre * 0.4f);
    }

    // ---- twigs ----

    /// <param name="Angle">How far side twigs lean out.</param>
    /// <param name="Shorter">How long each next twig is beside the one that bears it.</param>
    /// <param name="Limp">How much they hang.</param>
    sealed record Twig(uint Old, uint Young, float Angle, float Shorter, float Limp);

    /// <summary>Four sprays. Unless it is <paramref name="evergreen"/>, only the first two still have leaves.</summary>
    static Recipe Twigs(string name, Twig twig, Action<SKCanvas, Random, Vector2, float>? leaf = null, bool evergreen = false) =>
        new("Lorvex/Nature/twigs_" + name, work => work.Save(Drawn.Paint(Cell * 2, Cell * 2, canvas =>
    {
        for (var i = 0; i < 4; i++)
        {
            // The seed hangs on the cell and the length of the name, so a new name of another
            // length redraws all four sprays.
            var random = new Random(i * 7 + name.Length);
            canvas.Save();
            canvas.Translate(i % 2 * Cell, i / 2 * Cell);
            // The empty margin keeps a spray from showing up at the edge of the cell beside it.
            canvas.ClipRect(new SKRect(3, 0, Cell - 3, Cell - 8));
            // The stem starts two pixels outside the clip, which hides its round end, and heads
            // straight for higher y.
            Grow(canvas, random, twig, i < 2 || evergreen ? leaf : null, new(Cell / 2, -2), MathF.PI / 2, Cell * 0.9f, 8.5f, 3);
            canvas.Restore();
        }
    })), 1);

    /// <summary>
    /// Draws one twig as a chain of short lines and calls itself for the side twigs with order one
    /// lower, down to 0. Any random draw added or left out here changes everything drawn after it
    /// in that spray.
    /// </summary>
    static void Grow(SKCanvas canvas, Random random, Twig twig, Action<SKCanvas, Random, Vector2, float>? leaf, Vector2 from, float heading,
        float length, float thick, int order)
    {
        const float step = 13;
        // A stem of 460.8 gets 35 segments; even the shortest twig gets two.
        var steps = Math.Max(2, (int)(length / step));
        var side = random.Next(2) * 2 - 1;
        var next = 2 + random.Next(2);
        using var brush = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeCap = SKStrokeCap.Round };
        for (var i = 0; i < steps; i++)
        {
            var done = (float)i / steps;
            // Each segment turns by up to 0.15 at random. Side twigs also bend towards higher y,
            // or back towards the root edge if Limp is above zero; only its sign counts, so 0.2
            // and 0.35 bend alike. The stem is spared.
            heading += (random.NextSingle() - 0.5f) * 0.3f - MathF.Cos(heading) * -0.02f * (twig.Limp > 0 ? -1 : 1) * (order < 3 ? 1 : 0);
            var (sin, cos) = MathF.SinCos(heading);
            var to = from + new Vector2(cos, sin) * step;
            // Starting widths go 8.5, 4.9, 2.9 and 1.7 from order 3 to 0, so the finest twigs are
            // held at 1.9 throughout.
            brush.StrokeWidth = MathF.Max(thick * (1 - done * 0.75f), 1.9f);
            brush.Color = Drawn.Brush(Paints.Mix(Paints.Hex(twig.Old), Paints.Hex(twig.Young), 1 - order / 3f + done * 0.4f)
                * (0.85f + random.NextSingle() * 0.3f));
            canvas.DrawLine(from.X, from.Y, to.X, to.Y, brush);
            from = to;
            if (leaf != null && order < 3 && random.NextSingle() < 0.75f) leaf(canvas, random, from, heading);
            // No side twig leaves the last segment, nor one before next, which keeps the foot of
            // each twig bare.
            if (order == 0 || i < next || i == steps - 1) continue;
            next = i + 1 + random.Next(order == 3 ? 2 : 3);
            side = -side;
            // A side twig is shorter the further out it starts. Halfway up a poplar stem: 460.8 *
            // 0.625 * 0.72 * 0.5 to 0.85, so 104 to 176.
            Grow(canvas, random, twig, leaf, from, heading + side * (twig.Angle + random.NextSingle() * 0.3f),
                length * (1 - done * 0.75f) * twig.Shorter * (0.5f + random.NextSingle() * 0.35f), thick * 0.58f, order - 1);
        }
    }

    /// <summary>Oaks keep their dead leaves until spring, some of them.</summary>
    static void Leaf(SKCanvas canvas, Random random, Vector2 at, float heading)
    {
        // Grow calls for three segments in four, and one call in three draws, so about a quarter
        // of the segments bear a leaf.
        if (random.Next(3) != 0) return;
        var color = Paints.Mix(Paints.Hex(0x5E4330), Paints.Hex(0x8A6A46), random.NextSingle()) * (0.75f + random.NextSingle() * 0.4f);
        using var brush = new SKPaint { IsAntialias = true, Color = Drawn.Brush(color) };
        canvas.Save();
        canvas.Translate(at.X, at.Y);
        canvas.RotateRadians(heading + (random.NextSingle() - 0.5f) * 2.4f);
        var length = 22 + random.NextSingle() * 14;
        var wide = 5 + random.NextSingle() * 5;
        // The four ovals are centred 0.23 of the length apart and reach 0.17 to each side, so they
        // overlap into one leaf with a notched edge; the middle two are the widest.
        for (var lobe = 0; lobe < 4; lobe++)
            canvas.DrawOval(length * (0.2f + lobe * 0.23f), 0, length * 0.17f, wide * (lobe is 1 or 2 ? 1 : 0.7f), brush);
        canvas.Restore();
    }

    /// <summary>What a fire left of them: thin, brown, hanging.</summary>
    static void Singed(SKCanvas canvas, Random random, Vector2 at, float heading)
    {
        if (random.Next(3) == 0) return;
        for (var i = 0; i < 6; i++)
        {
            var (sin, cos) = MathF.SinCos(heading + (random.NextSingle() - 0.5f) * 1.5f);
            var color = Paints.Mix(Paints.Hex(0x4A3220), Paints.Hex(0x8A6238), random.NextSingle());
            Drawn.Blade(canvas, at, at + new Vector2(cos, sin) * (26 + random.NextSingle() * 24), 0.1f, 2.4f, color * 0.7f, color);
        }
    }

    /// <summary>Brushes of needles around the young wood.</summary>
    static void Needles(SKCanvas canvas, Random random, Vector2 at, float heading)
    {
        // the inner ones are in shade
        if (random.Next(5) == 0) return;
        // One tone for the whole brush, 0.55 to 1.15, so that brushes stand out from each other.
        // It comes by chance, not from the place on the spray.
        var tone = 0.55f + 0.6f * random.NextSingle();
        for (var i = 0; i < 11; i++)
        {
            var (sin, cos) = MathF.SinCos(heading + (random.NextSingle() - 0.5f) * 1.5f);
            var color = Paints.Mix(Paints.Hex(0x2C3A2A), Paints.Hex(0x5F7050), random.NextSingle()) * tone;
            Drawn.Blade(canvas, at, at + new Vector2(cos, sin) * (30 + random.NextSingle() * 26), 0.05f, 2.6f, color * 0.7f, color);
        }
    }
}
