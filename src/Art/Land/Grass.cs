/*
 * Draws dead and green grass, weeds, reeds and bushes, and builds the crossed cards that show
 * them. Sheet gives each painter a cell and a seeded generator of its own; the painters start from
 * the blades of Clump and may add stalks, heads or branching rods. Tuft reads a plant's name,
 * picks up to two cells of the tufts sheet and maps them onto four leaning cards. The order of
 * pictures and the values of Cell, Air and Rows serve both the drawing and the mapping, so after a
 * change to them the sheet and the models must be made again together.
 */
using SkiaSharp;

namespace Lorvex.Art;

/// <summary>What grows knee-high, as it looks in March: last year's stalks, some green at their feet.</summary>
static class Grass
{
    const int Cell = 512;
    /// <summary>
    /// Empty pixels left at each end of a cell's height; Sheet draws with them and Tuft skips them.
    /// </summary>
    const int Air = 26;
    /// <summary>
    /// Twelve pictures make 3 rows. The division drops a remainder, so the number of pictures has
    /// to stay a multiple of four: a thirteenth would be drawn below the sheet's edge.
    /// </summary>
    static int Rows => pictures.Length / 4;

    static readonly Vector3 Soil = Paints.Hex(0x4E412C), Straw = Paints.Hex(0x9E8A5C), Pale = Paints.Hex(0xB3A27A),
        Rusty = Paints.Hex(0x7C6648);
    static readonly Vector3 Green = Paints.Hex(0x5C6338), Dull = Paints.Hex(0x76734A), Wood = Paints.Hex(0x51453A);

    /// <summary>The pictures that the tufts show, in rows of four.</summary>
    static readonly Action<SKCanvas, Random>[] pictures =
    [
        Tall, Dry, Mixed, Short, Weeds, Thistles, Reeds, (canvas, random) => Bush(canvas, random, 15, Wood * 0.75f, 0), (canvas, random) =>
            Bush(canvas, random, 13, Paints.Hex(0x463B34), 0x5C3C30),
        (canvas, random) => Bush(canvas, random, 9, Wood, 0x7E6440), Sedge, Burdock,
    ];

    [Recipes]
    static IEnumerable<Recipe> All()
    {
        // grass, grass, straw, straw, side by side: the game cuts them out by their place
        yield return new("Lorvex/Ground/grass_cards",
            work => work.Save(Sheet(4, [(c, r) => Blades(c, r, 0.5f, 1), (c, r) => Blades(c, r, 0.65f, 0.85f), Dry, Tall])), 1);
        yield return new("Lorvex/Nature/tufts", work => work.Save(Sheet(4, pictures)), 1.5f);
        // Tuft takes the kind from the third part of the name and the variant from its last
        // letter, so a new plant needs both.
        foreach (var plant in LXMeasures.Nature)
            if (plant.Name.StartsWith("lx_grass_"))
                yield return new("Lorvex/Models/Nature/" + plant.Name, work => Tuft(work, plant));
    }

    /// <summary>
    /// Cells are filled row by row, so a painter's index decides its place.
    /// </summary>
    static Painting Sheet(int columns, Action<SKCanvas, Random>[] cells) =>
        Drawn.Paint(Cell * columns, Cell * (cells.Length / columns), canvas =>
    {
        for (var i = 0; i < cells.Length; i++)
        {
            // air above and below: seen from afar, rows would run into one another
            canvas.Save();
            canvas.Translate(i % columns * Cell, i / columns * Cell + Air);
            // Set before the scaling, so these are cell pixels: two stay free at each side, feet
            // below 0 are cut off level, and tall drawings may use the upper air but not the next
            // cell.
            canvas.ClipRect(new SKRect(2, 0, Cell - 2, Cell - Air));
            // Squeezes 512 drawn units into 460 pixels, which leaves 26 free at both ends.
            canvas.Scale(1, 1 - 2f * Air / Cell);
            // The seed comes from the place in the sheet: moving a painter to another place also
            // changes its picture.
            cells[i](canvas, new Random(i + 40));
            canvas.Restore();
        }
    });

    // ---- pictures, 512 wide and high ----

    static float Between(Random random, float least, float most) => least + (most - least) * random.NextSingle();

    /// <summary>A clump: the outer ones lean out, the last drawn are in front and lighter.</summary>
    static void Clump(SKCanvas canvas, Random random, int count, float wide, float least, float most, float thick,
        float lean, params Vector3[] colors)
    {
        for (var i = 0; i < count; i++)
        {
            // The sum of two draws makes blades dense in the middle and rare towards plus or minus
            // wide.
            var from = (random.NextSingle() + random.NextSingle() - 1) * wide;
            var tall = Between(random, least, most) * Cell;
            // The sideways reach grows with the height. With from 0.5, lean 0.4, a height of 410
            // and no extra chance it is 82, which puts the tip at 256 + 128 + 82 = 466.
            var over = (from * lean + Between(random, -0.3f, 0.3f)) * tall;
            // some are broken and hang over
            if (random.Next(7) == 0)
            {
                // The same blade broken would reach 180 sideways, to 564, and is held at 506 by
                // the clamp below.
                over *= 2.2f;
                tall *= 0.7f;
            }
            // Tips spread by 256 and feet only by 185, so that even without lean the clump opens
            // upwards.
            var tip = new Vector2(Math.Clamp(256 + from * 256 + over, 6, 506), MathF.Min(tall, 506));
            // The last factor rises from 0.75 to almost 1 over the loop, which makes the blades in
            // front the lighter ones.
            var color = colors[random.Next(colors.Length)] * Between(random, 0.72f, 1.08f) * (0.75f + 0.25f * i / count);
            // not all from one root, or it would be a shaving brush
            Drawn.Blade(canvas, new(256 + from * 185, Between(random, -4, 34) + 46 * from * from), tip,
                Between(random, -0.1f, 0.42f) * MathF.Sign(over),
                thick * Between(random, 0.7f, 1.3f), Paints.Mix(Soil, color, 0.45f), color);
        }
    }

    static void Blades(SKCanvas canvas, Random random, float green, float tall)
    {
        // Three layers from back to front. green sets only the number of blades in the middle one,
        // 45 at 0.5 and 58 at 0.65; tall lowers the upper limit of height and leaves the lower
        // one.
        Clump(canvas, random, 130, 0.9f, 0.25f, 0.7f * tall, 9, 0.25f, Dull, Straw, Rusty);
        Clump(canvas, random, (int)(90 * green), 0.85f, 0.2f, 0.75f * tall, 9, 0.3f, Green, Dull, Green * 0.85f);
        Clump(canvas, random, 60, 0.85f, 0.35f, 0.97f * tall, 7, 0.3f, Straw, Dull, Pale);
    }

    static void Dry(SKCanvas canvas, Random random)
    {
        // The darker, lower layer goes first, so that the pale stalks stand out against it.
        Clump(canvas, random, 150, 0.9f, 0.2f, 0.7f, 8, 0.35f, Rusty, Straw * 0.85f, Dull);
        Clump(canvas, random, 90, 0.8f, 0.35f, 0.95f, 7, 0.4f, Straw, Pale, Straw * 0.9f);
    }

    static void Mixed(SKCanvas canvas, Random random)
    {
        Clump(canvas, random, 90, 0.85f, 0.2f, 0.55f, 9, 0.4f, Green, Dull, Rusty);
        Clump(canvas, random, 110, 0.85f, 0.3f, 0.9f, 7, 0.4f, Straw, Dull, Pale * 0.95f);
    }

    /// <summary>Grazed and trodden, thick blades.</summary>
    static void Short(SKCanvas canvas, Random random)
    {
        // These blades fill the cell almost to the top, like the other grasses; what sets them
        // apart is their width, 13 and 15 against 7 to 9.
        Clump(canvas, random, 90, 0.92f, 0.3f, 0.8f, 15, 0.5f, Rusty, Dull, Straw * 0.8f);
        Clump(canvas, random, 80, 0.9f, 0.3f, 0.95f, 13, 0.6f, Green, Dull, Straw);
    }

    /// <summary>Long stalks with seeds on top.</summary>
    static void Tall(SKCanvas canvas, Random random)
    {
        Clump(canvas, random, 130, 0.85f, 0.2f, 0.55f, 8, 0.3f, Rusty, Straw * 0.85f, Dull);
        for (var i = 0; i < 34; i++)
        {
            var from = Between(random, -0.75f, 0.75f);
            var foot = new Vector2(256 + from * 220, -4);
            // Tips stop at 490 because the topmost hairs of the plume go up to 16 further, which
            // comes to 506.
            var tip = new Vector2(Math.Clamp(256 + from * 300 + Between(random, -60, 60), 20, 492), Between(random, 300, 490));
            var color = (random.Next(3) == 0 ? Pale : Straw) * Between(random, 0.8f, 1.05f);
            Drawn.Blade(canvas, foot, tip, 0.05f, 6, Paints.Mix(Soil, color, 0.5f), color);
            // a loose plume whose hairs lie close to the stalk
            var way = Vector2.Normalize(tip - foot);
            var aside = new Vector2(way.Y, -way.X);
            for (var k = 0; k < 16; k++)
            {
                // Sixteen steps of 5 along the stalk, from 12 to 87 below the tip.
                var at = tip - way * (12 + k * 5);
                Drawn.Blade(canvas, at, at + way * Between(random, 16, 28) + aside * Between(random, -9, 9), 0.1f, 3.2f, color * 0.8f,
                    color * 0.95f);
            }
        }
    }

    /// <summary>Mugwort: brown, branched, crumbling.</summary>
    static void Weeds(SKCanvas canvas, Random random)
    {
        Clump(canvas, random, 60, 0.7f, 0.1f, 0.35f, 9, 0.4f, Rusty, Dull, Straw * 0.8f);
        for (var i = 0; i < 8; i++)
        {
            var from = Between(random, -0.5f, 0.5f);
            var foot = new Vector2(256 + from * 160, -4);
            var tip = new Vector2(256 + from * 330, Between(random, 330, 500));
            var color = Paints.Mix(Wood, Rusty, random.NextSingle());
            Drawn.Blade(canvas, foot, tip, 0.03f, 9, color * 0.7f, color);
            for (var k = 0; k < 26; k++)
            {
                var at = Vector2.Lerp(foot, tip, Between(random, 0.35f, 1));
                // The factor shortens the twigs towards the top, from about 1 low on the stalk to
                // 0.27 at a height of 500, so the plant tapers.
                var end = at + new Vector2(Between(random, -1, 1) * 62, Between(random, 20, 62)) * (1.25f - at.Y / 512);
                Drawn.Blade(canvas, at, end, 0.1f, 4, color * 0.85f, color * 1.1f);
                using var heads = new SKPaint { Color = Drawn.Brush(color * Between(random, 0.9f, 1.3f)), IsAntialias = true };
                // Seed heads sit on the outer half of the twig, from 0.5 to 0.98 of its length.
                for (var n = 0; n < 5; n++)
                    canvas.DrawCircle(Vector2.Lerp(at, end, 0.5f + n * 0.12f).X + Between(random, -4, 4),
                        Vector2.Lerp(at, end, 0.5f + n * 0.12f).Y, Between(random, 2, 4), heads);
            }
        }
    }

    static void Thistles(SKCanvas canvas, Random random)
    {
        // Burdock draws this whole picture over its leaves, so a change here shows in both cells.
        Clump(canvas, random, 80, 0.8f, 0.1f, 0.4f, 12, 0.6f, Green * 0.9f, Dull, Rusty);
        for (var i = 0; i < 6; i++)
        {
            // Feet spread by 120 and tips by 360, so the stalks fan out from nearly one root.
            var from = Between(random, -0.5f, 0.5f);
            var foot = new Vector2(256 + from * 120, -4);
            var tip = new Vector2(256 + from * 360, Between(random, 300, 480));
            var color = Paints.Mix(Wood, Straw, Between(random, 0.1f, 0.6f));
            Drawn.Blade(canvas, foot, tip, 0.04f, 10, color * 0.75f, color);
            for (var k = 0; k < 9; k++)
            {
                var at = Vector2.Lerp(foot, tip, Between(random, 0.25f, 1));
                var end = at + new Vector2(Between(random, -70, 70), Between(random, 10, 60));
                Drawn.Blade(canvas, at, end, 0.2f, 7, color * 0.9f, color);
                using var head = new SKPaint { Color = Drawn.Brush(Wood * Between(random, 0.8f, 1.2f)), IsAntialias = true };
                canvas.DrawCircle(end.X, end.Y, Between(random, 6, 10), head);
                for (var n = 0; n < 9; n++)
                    Drawn.Blade(canvas, end, end + new Vector2(Between(random, -15, 15), Between(random, 2, 17)), 0, 3, Wood, Pale);
            }
        }
    }

    static void Reeds(SKCanvas canvas, Random random)
    {
        Clump(canvas, random, 60, 0.7f, 0.3f, 0.95f, 9, 0.2f, Straw * 0.9f, Rusty, Pale * 0.9f);
        for (var i = 0; i < 12; i++)
        {
            var from = Between(random, -0.7f, 0.7f);
            var tip = new Vector2(256 + from * 290, Between(random, 390, 500));
            Drawn.Blade(canvas, new(256 + from * 180, -4), tip, 0.02f, 7, Rusty * 0.8f, Straw);
            for (var k = 0; k < 22; k++)
            {
                // The plume goes straight down in y, not along the stalk. Over its 73 pixels the
                // most slanted stalk moves about 14 aside, which hairs of up to 16 still cover.
                var at = tip - new Vector2(0, k * 3.5f);
                Drawn.Blade(canvas, at, at + new Vector2(Between(random, -16, 16), Between(random, -14, 10)), 0.3f, 4,
                    Wood * 1.2f, Rusty * 1.15f);
            }
        }
    }

    /// <summary>Rods from one root, each parting again and again; with hips or dead leaves on them.</summary>
    static void Bush(SKCanvas canvas, Random random, int rods, Vector3 wood, uint hung)
    {
        Clump(canvas, random, 70, 0.9f, 0.08f, 0.3f, 9, 0.4f, Rusty, Straw * 0.8f, Dull);
        for (var i = 0; i < rods; i++)
            Rod(new(256 + Between(random, -70, 70), -4), MathF.PI / 2 + Between(random, -0.75f, 0.75f), Between(random, 130, 190), 8,
            // those behind are dark, those in front catch the light: one sees single rods, not a mat
            Paints.Mix(wood, Rusty * 0.9f, random.NextSingle() * 0.5f) * (0.5f + 0.6f * i / rods));

        // Draws one rod, then its branches over it, each 0.7 as thick: 8, 5.6, 3.9, 2.7, 1.9. The
        // first two levels part in three and the next two in two, so one root rod gives at most 1
        // + 3 + 9 + 18 + 36 = 67 lines.
        void Rod(Vector2 from, float heading, float length, float thick, Vector3 color)
        {
            var (sin, cos) = MathF.SinCos(heading);
            var to = from + new Vector2(cos, sin) * length;
            // A rod that would end outside the cell is left out together with everything it would
            // have borne, so no branch hangs in the air.
            if (to.X is < 8 or > 504 || to.Y > 500) return;
            using var brush = new SKPaint { Color = Drawn.Brush(color), IsAntialias = true, Style = SKPaintStyle.Stroke,
                StrokeWidth = thick, StrokeCap = SKStrokeCap.Round };
            canvas.DrawLine(from.X, from.Y, to.X, to.Y, brush);
            // Holds for the three thickest levels; on finer rods the streak would be thinner than
            // a pixel.
            if (thick > 3)
            {
                // light along one side of the bark
                using var light = new SKPaint { Color = Drawn.Brush(color * 1.45f), IsAntialias = true, Style = SKPaintStyle.Stroke,
                    StrokeWidth = thick * 0.35f, StrokeCap = SKStrokeCap.Round };
                canvas.DrawLine(from.X - thick * 0.2f, from.Y, to.X - thick * 0.2f, to.Y, light);
            }
            // Only the two finest levels bear anything, one rod in five. A hung of 0 means bare,
            // so black can't be used as a colour here.
            if (thick < 3.6f && hung != 0 && random.Next(5) == 0)
            {
                using var small = new SKPaint { Color = Drawn.Brush(Paints.Hex(hung) * Between(random, 0.7f, 1.15f)), IsAntialias = true };
                canvas.DrawOval(to.X, to.Y - 4, Between(random, 3.5f, 6), Between(random, 5, 8), small);
            }
            // Ends the recursion at the fifth level, where the thickness is 1.9.
            if (thick < 2.4f) return;
            // The first branch carries on from the tip; the others leave anywhere on the outer 60
            // percent.
            for (var i = 0; i < (thick > 5 ? 3 : 2); i++)
                Rod(Vector2.Lerp(from, to, i == 0 ? 1 : Between(random, 0.4f, 1)), heading + Between(random, -0.6f, 0.6f),
                    length * Between(random, 0.6f, 0.8f), thick * 0.7f, color * 1.07f);
        }
    }

    /// <summary>Thick tussocks where it is wet, hanging over on all sides.</summary>
    static void Sedge(SKCanvas canvas, Random random)
    {
        // A narrow root with a lean near 1 makes the blades arch far out; many outer tips end up
        // at the clamp in Clump.
        Clump(canvas, random, 150, 0.6f, 0.3f, 0.75f, 8, 0.9f, Rusty, Straw * 0.8f, Dull * 0.9f);
        Clump(canvas, random, 110, 0.5f, 0.4f, 0.95f, 7, 1.1f, Straw, Pale * 0.9f, Green, Dull);
    }

    /// <summary>Last year's burdock: a few stout stalks, big torn leaves lying at their feet.</summary>
    static void Burdock(SKCanvas canvas, Random random)
    {
        for (var i = 0; i < 12; i++)
            Drawn.Blade(canvas, new(256 + Between(random, -40, 40), -4), new(256 + Between(random, -230, 230), Between(random, 30, 120)),
                Between(random, 0.1f, 0.4f), Between(random, 40, 80), Wood * 0.8f,
                Paints.Mix(Rusty, Dull, random.NextSingle()) * Between(random, 0.6f, 0.95f));
        // Comes last, so that the stalks stand in front of the leaves on the ground.
        Thistles(canvas, random);
    }

    // ---- tufts ----

    static void Tuft(Work work, LXMeasures.Plant plant)
    {
        var kind = plant.Name.Split('_')[2];
        // which picture, and how many cards stand in a bush
        var (first, second) = kind switch { "tall" => (0, 0), "dry" => (1, 2), "short" => (3, 3), "weeds" => (4, 5),
            "reeds" => (6, 10), _ => (7, 7) };
        // The variant letter is the seed, so dry a and dry b, which share their pictures, still
        // differ in how the cards stand.
        var random = new Random(plant.Name[^1]);
        // Bushes a, b and c take pictures 7, 8 and 9, and a letter d would show the sedge. For
        // other kinds b swaps the pair, so weeds go from 4, 5 to 5, 4, and c brings in burdock or
        // sedge as the second.
        if (kind == "bush") first = second = 7 + plant.Name[^1] - 'a';
        else if (plant.Name[^1] == 'b' && kind != "dry") (first, second) = (second, first);
        else if (plant.Name[^1] == 'c') second = kind == "weeds" ? 11 : 10;
        var shape = new Shape().Use("grass");
        // blades fan out of one root: each card leans away from it to its own side
        const int cards = 4;
        var lean = kind switch { "bush" or "reeds" => 0.2f, "tall" or "weeds" => 0.34f, _ => 0.5f };
        for (var card = 0; card < cards; card++)
        {
            // Cards stand a quarter turn apart, each off by up to 22.5 degrees, so the cross
            // doesn't show.
            var (sin, cos) = MathF.SinCos((card + Between(random, -0.25f, 0.25f)) * MathF.Tau / cards);
            var right = new Vector3(cos, 0, sin) * 0.42f;
            var outward = new Vector3(-sin, 0, cos);
            var picture = card % 2 == 1 ? second : first;
            var mirrored = random.Next(2) == 0;
            // Picture 6 lies in column 2 of row 1, so its corner is at 0.5 and 1/3.
            var corner = new Vector2(picture % 4 / 4f, (float)(picture / 4) / Rows);
            var row = shape.Corners.Count;
            foreach (var up in new[] { 0f, 1 })
                foreach (var side in new[] { -1, 1 })
                {
                    // some lean over the root to the other side: from above they would else stand around a hole
                    var at = right * side + outward * (0.12f + lean * up * Between(random, -0.9f, 1.15f)) + new Vector3(0, up, 0);
                    // Stays 0.001 of the sheet inside the cell at both sides, so that no neighbour
                    // shows. In height it runs from pixel 28 to 488 of the cell, starting two
                    // above the line where Sheet cuts the feet.
                    shape.Corner(at, corner + new Vector2(side > 0 != mirrored ? 0.249f : 0.001f,
                        (Air + 2 + up * (Cell - 2 * Air)) / (float)(Rows * Cell)), Vector3.UnitY);
                }
            // Corners were added as lower left, lower right, upper left, upper right; this order
            // goes round the outline, where counting straight up would cross the card over.
            shape.Quad(row, row + 2, row + 3, row + 1);
        }
        // little light comes down to the roots
        shape.Change(at =>
            at with { Color = new Vector4(Vector3.Lerp(new(0.62f, 0.59f, 0.55f), Vector3.One, MathF.Min(1, at.Position.Y * 1.6f)), 1) });
        // The material asks for the tufts sheet, the one whose cells the coordinates above are
        // worked out for.
        Plants.Save(work, plant, [Plants.Leaves(work, "tufts", 0.12f)], shape);
    }
}
