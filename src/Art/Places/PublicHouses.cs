/*
 * Builds two public buildings, a columned hall and a flat-roofed shop, into the House it is given.
 * A builder first sets Origin to floor height, raises the shell through Houses.Walls, then adds
 * roof, inner walls, furniture and rubble in coordinates counted from that floor. At the end it
 * puts Origin back to default, because Ground adds Block.Socle itself and would otherwise lift the
 * slab and steps twice. Write spells the signs from the stroke table and works in whatever Origin
 * is set at the time. Origin is state shared through the House, so the order of these steps
 * matters.
 */
namespace Lorvex.Art;

/// <summary>Where a town met: the house of culture with its columns, the shop with its large panes.</summary>
static class PublicHouses
{
    public static readonly Dictionary<string, Action<House>> All = new() { ["Culture01"] = Culture, ["Shop01"] = Shop };

    const string Yellow = "brick walls|yellow";
    const string White = "brick walls|whitewash";
    const string Room = "brick walls|room";
    const string Stone = "concrete base|concrete";
    const string Seat = "wood furniture|brown trim";

    /// <summary>Strokes of capital letters, each from x y to x y, four wide and six tall; the lowest line is for feet.</summary>
    static readonly Dictionary<char, string> letters = new()
    {
        ['А'] = "0127 2741 1333", ['В'] = "0107 0737 3744 0444 4441 4101", ['Д'] = "0001 0141 4140 1117 1737 3731",
            ['Г'] = "0107 0747", ['Е'] = "0107 0747 0434 0141", ['И'] = "0701 0147 4741", ['К'] = "0107 0447 0441",
            ['Л'] = "0117 1747 4741",
            ['М'] = "0107 0724 2447 4741", ['О'] = "0107 0747 4741 4101",
        ['П'] = "0107 0747 4741", ['Р'] = "0107 0747 4744 4404", ['С'] = "4707 0701 0141",
            ['Т'] = "2127 0747", ['У'] = "0723 4711", ['Ь'] = "0701 0141 4144 4404",
    };

    /// <summary>Letters of sheet iron over a door, read from the street; some have lost their hold.</summary>
    public static void Write(House house, string text, Vector3 middle, float tall, string finish)
    {
        // One stroke digit is worth a sixth of the height: 10 cm for letters of 0.6.
        var unit = tall / 6;
        for (var i = 0; i < text.Length; i++)
        {
            // A letter takes 4 units and the gap 1.4. The first one starts at the +x end, 21.6
            // units from the middle for a word of eight. The height of middle is the baseline of
            // the letters, not half their height.
            var left = middle + new Vector3((text.Length / 2f - i) * 5.4f * unit, 0, 0);
            // The letter tilts about its own lower left corner; in a word of eight only the fourth
            // does.
            var turn = Rotations.Euler(0, 0, i % 5 == 3 ? 14 : 0);
            // A character without strokes in the table, even a space or a small letter, throws
            // here, so add it there before using it in a sign.
            foreach (var stroke in letters[text[i]].Split(' '))
            {
                // seen from the front, x runs to the left
                Vector3 At(int k) => left + turn * new Vector3(-(stroke[k] - '0') * unit, (stroke[k + 1] - '1') * unit, 0);
                // Digits are read in pairs: "0127" goes from x 0, y 1 to x 2, y 7, which is from
                // the baseline to six units above it. A y of 0 ends one unit below the baseline.
                house.Beam(finish, At(0), At(2), unit * 0.75f, unit * 0.9f, Vector3.UnitZ);
            }
        }
    }

    /// <summary>A slab with steps all along the front, a metre deep like every house.</summary>
    /// <param name="yardDoor">Where the door at the back is.</param>
    static void Ground(House house, float wide, float deep, float stepsFrom, float stepsWide, float yardDoor)
    {
        // The blocks are nested: all begin at the wall and go down to the foundation, and each is
        // 15 cm lower and reaches 32 cm farther out than the one before, so no step has a hollow
        // under it.
        for (var i = 0; i < 6; i++)
            house.Block("concrete steps|concrete", new(yardDoor - 0.8f, -House.Foundation, -deep / 2 - 0.6f - i * 0.32f),
                new(yardDoor + 0.8f, Block.Socle - 0.03f - i * 0.15f, -deep / 2), solid: true);
        // The slab ends 2 cm below Block.Socle and the top steps 3 cm below it, so their faces do
        // not coincide.
        house.Block(Stone, new(-wide / 2 - 0.06f, -House.Foundation, -deep / 2 - 0.06f),
            new(wide / 2 + 0.06f, Block.Socle - 0.02f, deep / 2 + 0.06f), solid: true);
        // Here stepsFrom is the outer edge of the top step, not the start of the flight: with 8.5
        // the lowest step ends at 10.2. Each lower step is also 10 cm wider at both ends.
        for (var i = 0; i < 6; i++)
            house.Block("concrete steps|concrete", new(-stepsWide / 2 - i * 0.1f, -House.Foundation, deep / 2),
                new(stepsWide / 2 + i * 0.1f, Block.Socle - 0.03f - i * 0.15f, stepsFrom + i * 0.34f), solid: true);
    }

    static void Culture(House house)
    {
        const float wide = 22;
        const float deep = 13;
        const float tall = 6.6f;
        // The hall stands 1.8 m back to make room for the porch. Its front wall is at 6.5 in the
        // hall's own coordinates and at 4.7, the value of front, once Origin has z = 0.
        const float back = -1.8f;
        const float front = deep / 2 + back;
        house.Origin = new(0, Block.Socle, back);
        Opening Tall(float at) => new(at, 1.1f, 1.5f, 3.8f, 2);
        // The first list is the street side, the second the yard side. The yard door, 4 along a
        // wall of 22, stands at x = -11 + 4 = -7, which is the yardDoor given to Ground at the
        // end; move both together.
        Houses.Walls(house, wide, deep, tall, 0.5f, Yellow, Room, "brick walls|brick", "white trim", false, 0.8f,
            [Tall(2), Tall(5), new(8, 0, 1.7f, 2.7f), new(11, 0, 1.7f, 2.7f), new(14, 0, 1.7f, 2.7f), Tall(17), Tall(20)],
                [new(4, 0, 1.2f, 2.2f), Houses.Hole(16.5f, 0.2f, 2.8f, 2.6f)],
            [Tall(2.4f), Houses.Hole(6, 1.2f, 3, 3), Tall(9.6f)], [Tall(2.4f), Tall(6), new(9.8f, 0, 1.1f, 2.2f)]);
        // Roof and storey get the same holes, so they are broken above one another; the heap of
        // roof metal further down repeats the first hole's place by hand.
        Shelled[] holes = [new(-5.5f, -1.5f, 4.6f), new(6.5f, 2.8f, 2.2f)];
        house.Hip("roof metal|red tin", wide, deep, tall, 0.42f, new(1, 2.2f), holes, 0.03f);
        house.Storey(wide, deep, tall, "floor", holes);
        // the foyer, and the hall behind it
        house.Wall(new(-wide / 2 + 0.5f, 2.6f), new(wide / 2 - 0.5f, 2.6f), 0, tall, 0.3f, Room, Room, "brick walls|brick",
            [new(6.5f, 0, 1.6f, 2.5f), new(14.5f, 0, 1.6f, 2.5f)]);
        house.Block("wood stage|floor", new(-6.5f, 0, -deep / 2 + 0.5f), new(6.5f, 0.9f, -deep / 2 + 3.2f), solid: true);
        foreach (var side in new[] { -1, 1 })
        {
            // Nested like the outer steps: each block starts at the same z, is 18 cm lower and
            // reaches 30 cm farther into the hall.
            for (var i = 0; i < 5; i++) house.Block("wood stage|floor", new(side * 7.3f - 0.6f, 0, -deep / 2 + 1.2f),
                new(side * 7.3f + 0.6f, 0.9f - i * 0.18f, -deep / 2 + 2.2f + i * 0.3f), solid: true);
            // what is left of the curtain
            for (var i = 0; i < 7; i++) house.Beam("cloth bag|red tin",
                new(side * (6.3f - i * 0.22f), 0.95f + 0.2f * i, -deep / 2 + 3 + 0.08f * (i % 2)),
                new(side * (6.3f - i * 0.22f), 5.2f, -deep / 2 + 3 + 0.08f * (i % 2)), 0.24f, 0.03f, Vector3.UnitZ);
        }
        // Rows run from z = 1.3 near the foyer wall to -2.5 before the stage. The aisle at i = 4
        // is tested first, so no random number is drawn for it.
        for (var row = 0; row < 5; row++)
            for (var i = 0; i < 9; i++)
            {
                // the roof fell on some, others went into barricades
                if (i == 4 || house.Chance() < 0.3f) continue;
                var (x, z) = ((i - 4) * 1.15f, 1.3f - row * 0.95f);
                // The callback draws at the same x and z that Repeat is given, so the two must
                // stay equal. Both are declared inside the loop, which gives each callback its own
                // pair.
                house.Repeat("chair", 3, new(x, 0, z), 0, () =>
                {
                    house.Beam(Seat, new(x - 0.5f, 0.45f, z), new(x + 0.5f, 0.45f, z), 0.42f, 0.04f);
                    // The back is on the +z side, so the seats face the stage.
                    house.Beam(Seat, new(x - 0.5f, 0.72f, z + 0.22f), new(x + 0.5f, 0.72f, z + 0.25f), 0.03f, 0.42f);
                    foreach (var side in new[] { -0.48f, 0.48f }) house.Beam("metal legs|iron", new(x + side, 0, z + 0.1f),
                        new(x + side, 0.45f, z + 0.1f), 0.04f, 0.3f);
                    house.Stop(Seat, new(x, 0.4f, z + 0.05f), new(1, 0.8f, 0.45f));
                });
            }
        house.Rubble(new(-5.5f, 0, -1.5f), 2.6f, 70, "roof metal|red tin");
        house.Rubble(new(11.6f, -0.5f, -0.5f), 1.6f, 46, "brick walls|brick");

        // columns carry a gable over the steps
        house.Origin = new(0, Block.Socle, 0);
        // From here z is counted without the shift, so front and porch are valid only after Origin
        // has been set anew.
        const float porch = front + 3;
        for (var i = 0; i < 6; i++)
        {
            var x = (i - 2.5f) * 2.5f;
            // one was hit
            if (i == 4)
            {
                // The profile dips from 1.5 at the edge to 1.25 in the middle, which leaves a
                // broken, hollow top.
                house.Repeat("stump", 1, new(x, 0, porch), 0,
                    () => house.Put(White, Solids.Lathe(16, (0, 0), (0.42f, 0), (0.4f, 1.1f), (0.2f, 1.5f), (0, 1.25f)).Turn(-90, 0, 0)
                        .Move(x, 0, porch), loose: false));
                house.Stop(White, new(x, 0.6f, porch), new(0.7f, 1.2f, 0.7f));
                continue;
            }
            house.Repeat("column", 2, new(x, 0, porch), 0, () =>
            {
                // Pairs are radius and height, and the turn of -90 sets the axis upright. The
                // profile begins and ends at radius 0 to close both ends; its 5.85 is the
                // underside of the block above.
                house.Put(White, Solids.Lathe(18, (0, 0), (0.52f, 0), (0.52f, 0.18f), (0.42f, 0.3f), (0.41f, 2.2f), (0.35f, 5.5f),
                    (0.48f, 5.68f), (0.5f, 5.85f), (0, 5.85f)).Turn(-90, 0, 0).Move(x, 0, porch), loose: false);
                house.Stop(White, new(x, 2.9f, porch), new(0.74f, 5.85f, 0.74f));
            });
        }
        house.Block(White, new(-7, 5.85f, front), new(7, 6.55f, porch + 0.6f), solid: true);
        // The gable is moved by the middle of its depth, so it runs from the front wall to 20 cm
        // behind the face of the block under it.
        house.Put(Yellow, Solids.Extrude([new(-7.2f, 6.55f), new(7.2f, 6.55f), new(0, 8.9f)], porch + 0.4f - front, 0)
            .Move(0, 0, (front + porch + 0.4f) / 2), loose: false);
        // The vector (side, 3, 0) is nearly square to the slope, which rises 2.5 over 7.4, so the
        // slabs lie flat on the gable. They jut 15 cm past the block in front.
        foreach (var side in new[] { -1, 1 }) house.Beam(White, new(side * 7.4f, 6.55f, (front + porch + 0.6f) / 2),
            new(0, 9.05f, (front + porch + 0.6f) / 2), porch + 0.9f - front, 0.18f, new(side, 3, 0));
        Write(house, "КУЛЬТУРА", new(0, 5.96f, porch + 0.63f), 0.46f, "metal letters|red iron");
        house.Origin = default;
        // The depth becomes 13 + 3.6 = 16.6, so a slab centred on zero reaches from the rear wall
        // at -8.3 to below the porch.
        Ground(house, wide, deep - 2 * back, porch + 0.8f, 15, -7);
    }

    static void Shop(House house)
    {
        const float wide = 20;
        const float deep = 11.4f;
        const float tall = 3.5f;
        const float front = deep / 2;
        house.Origin = new(0, Block.Socle, 0);
        Opening Pane(float at) => new(at, 0.5f, 2.7f, 2.2f, 2);
        // Here the yard door is 3 along a wall of 20, again x = -7 for Ground. The street side is
        // counted from the +x end: its hole at 14.1 is at x = -4.1, where brick rubble lies
        // outside.
        Houses.Walls(house, wide, deep, tall, 0.38f, "brick walls|silicate", Room, "brick walls|brick", "iron", false, 0.93f,
            [Pane(2), Pane(5.1f), new(8, 0, 1.6f, 2.3f), Pane(11), Houses.Hole(14.1f, 0.1f, 2.9f, 2.7f), Pane(17.8f)],
                [new(3, 0, 1.6f, 2.2f), new(9, 1.6f, 1.2f, 0.8f, 1), new(15, 1.6f, 1.2f, 0.8f, 1)],
            [new(5.5f, 1.4f, 1.6f, 1, 2)], [Houses.Hole(4, 0.2f, 2.2f, 2.2f)]);
        // No ceiling is asked for, since the roof slab laid on at tall closes the room.
        house.Storey(wide, deep, tall, "concrete", [], ceiling: false);
        // a flat roof that reaches over the pavement, with a wall around it
        house.Block("concrete roof|concrete", new(-wide / 2 - 0.3f, tall, -deep / 2 - 0.3f),
            new(wide / 2 + 0.3f, tall + 0.28f, front + 1.7f), solid: true);
        house.Block("metal band|blue accent", new(-wide / 2 - 0.32f, tall + 0.02f, front + 1.66f),
            new(wide / 2 + 0.32f, tall + 0.95f, front + 1.74f), solid: true);
        // The tar lies 1 cm above the slab so the two faces do not coincide, and it stops short of
        // the band.
        house.Quad("concrete roof|tar", new(-wide / 2, tall + 0.29f, -deep / 2), new(wide / 2, tall + 0.29f, -deep / 2),
            new(wide / 2, tall + 0.29f, front + 1.6f), new(-wide / 2, tall + 0.29f, front + 1.6f), Vector3.UnitY);
        foreach (var x in new[] { -9f, -3, 3, 9 })
        {
            // The posts stand beyond the slab, which ends 6 cm past the wall, so they go 0.7 below
            // floor level.
            house.Rod("metal posts|iron", new(x, -0.7f, front + 1.4f), new(x, tall, front + 1.4f), 0.06f);
            house.Stop("metal posts", new(x, tall / 2, front + 1.4f), new(0.12f, tall, 0.12f));
        }
        Write(house, "ПРОДУКТИ", new(0, tall + 0.2f, front + 1.78f), 0.6f, "metal letters|white iron");
        // the store room behind, shelves in front: most of what was on them is gone
        house.Wall(new(-wide / 2 + 0.38f, -1.9f), new(wide / 2 - 0.38f, -1.9f), 0, tall, 0.14f, Room, Room, "brick walls|brick",
            [new(2.5f, 0, 1.2f, 2.1f), new(16, 0, 1.2f, 2.1f)]);
        for (var i = 0; i < 4; i++)
        {
            var x = -5.6f + i * 3.4f;
            house.Repeat("shelves", 3, new(x, 0, 1.2f), 0, () =>
            {
                foreach (var z in new[] { -0.8f, 1.2f, 3.2f }) house.Beam("metal shelves|white iron", new(x, 0, z), new(x, 1.7f, z), 0.7f,
                    0.04f, Vector3.UnitZ);
                foreach (var y in new[] { 0.15f, 0.65f, 1.15f, 1.65f })
                    house.Beam("metal shelves|white iron", new(x, y, -0.8f), new(x, y, 3.2f), 0.68f, 0.03f);
                for (var k = 0; k < 9; k++)
                {
                    // Next(3) gives 0, 1 or 2, so goods lie at 0.17, 0.67 or 1.17, just above the
                    // three lower boards. At most 0.24 tall, they stay clear of the board above.
                    var at = new Vector3(x + house.Chance(-0.2f, 0.2f), 0.17f + house.Random.Next(3) * 0.5f,
                        house.Chance(-0.6f, 3));
                    var size = house.Chance(0.1f, 0.3f);
                    house.Block(k % 3 == 0 ? "wood boxes|carpet" : k % 3 == 1 ? "wood boxes|timber" : "wood boxes|yellow iron", at,
                        at + new Vector3(size, size * 0.8f, size * 1.3f));
                }
                // One box stands for the whole shelf; the goods are drawn without boxes of their
                // own.
                house.Stop("metal shelves", new(x, 0.85f, 1.2f), new(0.68f, 1.7f, 4));
            });
        }
        house.Block("wood counter|blue accent", new(6.6f, 0, 1.4f), new(7.3f, 0.95f, 4.4f), solid: true);
        house.Rubble(new(10.6f, -0.4f, -1.6f), 1.2f, 36, "brick walls|silicate");
        house.Rubble(new(-4.1f, -0.5f, front + 0.8f), 1.6f, 40, "brick walls|brick");
        house.Origin = default;
        // Ground must come after the reset of Origin, and its top step ends half a metre before
        // the front wall.
        Ground(house, wide, deep, front + 0.5f, 5, -7);
    }
}
