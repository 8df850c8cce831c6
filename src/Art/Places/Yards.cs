/*
 * Makes the wooden pieces of a village yard: a fence module, gate, gate frame, post and well,
 * along with the pictures they wear. All yields a colour and a bump picture for each of two woods,
 * then one model for each piece through Piece, which calls the piece's builder with a seeded
 * Random. The builders put their shapes together mainly from Board, which also lays the texture;
 * Upright, Picket and Post are boards stood on end. Every random draw comes from that one
 * sequence, so adding, dropping or moving a draw changes all boards made after it.
 */
namespace Lorvex.Art;

/// <summary>Old fences, gates and wells around village houses. They are merged by the yard, so all of a kind share one picture.</summary>
static class Yards
{
    /// <summary>Boards side by side on the picture.</summary>
    const int Boards = 14;

    /// <summary>One leans on a fence: a board is seen from a metre.</summary>
    const int Pixels = 1024;

    const float ModuleLong = LXMeasures.FenceLong;
    const float GateWide = LXMeasures.GateWide;
    const float FenceTall = 1.25f;

    // Of its pickets.
    const int Pickets = 15;
    const float PicketWide = 0.095f;
    const float PicketThick = 0.022f;

    [Recipes]
    static IEnumerable<Recipe> All()
    {
        foreach (var (picture, color) in new[] { ("fence_old", 0x8A8376u), ("well", 0x7F7564u) })
        {
            yield return new Recipe($"Lorvex/Private/{picture}_albedo",
                work => work.Save(Painting.Paint(Pixels, (u, v) => HouseFinishes.Planks(u, v).Shade * Paints.Hex(color) / 0.735f)));
            yield return new Recipe($"Lorvex/Private/{picture}_normal",
                work => work.SaveBumps(Painting.Paint(Pixels, (u, v) => HouseFinishes.Planks(u, v).Height), 0.009f));
        }
        yield return Piece("fence_old_module", "fence_old", Module);
        yield return Piece("fence_old_gatepost", "fence_old", GateFrame);
        yield return Piece("fence_old_gate", "fence_old", Gate);
        yield return Piece("fence_old_post", "fence_old", random => Post(FenceTall + 0.25f, 0.14f, 0.14f, random));
        yield return Piece("well", "well", Well);
    }

    /// <summary>
    /// The seed is the length of the name, such as 4 for "well", so a piece comes out the same at
    /// each run, while a new name of another length reshuffles its boards.
    /// </summary>
    static Recipe Piece(string name, string picture, Func<Random, Shape> make) => new("Lorvex/Private/" + name, work =>
    {
        var material = new Material(picture == "fence_old" ? "Lorvex/Fence" : "Standard")
        {
            Name = "wood " + picture, Texture = work.Texture($"Lorvex/Private/{picture}_albedo"),
        };
        material.Set("_BumpMap", work.Texture($"Lorvex/Private/{picture}_normal"));
        material.Set("_Glossiness", 0.12f);
        // The shader gets the spacing, width and thickness that Module and Picket build with. They
        // come from the same constants; a number changed only in the mesh would no longer match.
        if (picture == "fence_old") material.Set("_Pickets", new Vector4(ModuleLong / Pickets, PicketWide, PicketThick, 0));
        work.Save(new Model { Parts = [new() { Name = name, Mesh = make(new Random(name.Length)).ToMesh(name), Materials = [material] }] });
    });

    /// <summary>Along x, on one board of the picture.</summary>
    static Shape Board(float length, float wide, float thick, Random random)
    {
        var column = random.Next(Boards);
        var along = random.NextSingle();
        var grey = 0.8f + 0.35f * random.NextSingle();
        return Solids.Box(length, wide, thick, 0.004f).Of("wood").Change(corner =>
        {
            // the grain runs along the narrow sides too
            var across = MathF.Abs(corner.Normal.Y) > 0.7f ? corner.Position.Z / thick : corner.Position.Y / wide;
            return corner with
            {
                Uv = new((column + 0.5f + 0.8f * Math.Clamp(across, -0.5f, 0.5f)) / Boards, along + corner.Position.X / 2),
                Color = new(new Vector3(grey), 1),
            };
        });
    }

    static Shape Upright(float length, float wide, float thick, Random random) =>
        Board(length, wide, thick, random).Turn(0, 0, 90).Move(0, length / 2, 0);

    /// <summary>The shader of fences knows it by its alpha.</summary>
    static Shape Picket(float length, float wide, Random random) => Upright(length, wide, PicketThick, random)
        .Change(static corner => corner with { Color = corner.Color with { W = 0 } });

    /// <summary>It is dug in: beside a trench the ground falls away under a fence.</summary>
    static Shape Post(float tall, float wide, float thick, Random random)
    {
        const float deep = 0.4f;
        // The board is lengthened by what is buried, so the top still ends at tall.
        return Upright(tall + deep, wide, thick, random).Move(0, -deep, 0);
    }

    /// <summary>Two rails on a post, and pickets that a few winters have loosened.</summary>
    static Shape Module(Random random)
    {
        var fence = new Shape().Use("wood");
        foreach (var y in new[] { 0.32f, 0.95f })
            fence.Add(Board(ModuleLong, 0.08f, 0.045f, random).Turn(0, 0, random.NextSingle() - 0.5f).Move(0, y, -0.03f));
        // Only the left end has a post; in a row, the next module's post closes the right one.
        fence.Add(Post(FenceTall + 0.1f, 0.12f, 0.11f, random), new(-ModuleLong / 2 + 0.08f, 0, -0.1f));
        for (var i = 0; i < Pickets; i++)
        {
            // One picket is missing. Skipping it before any draw leaves its gap in the middle of
            // the right half.
            if (i == 9) continue;
            // About one picket in seven may lean up to 9 degrees either way, the others up to 2.5.
            var lean = random.NextSingle() < 0.15f ? 9 : 2.5f;
            var picket = Picket(FenceTall - 0.1f + 0.12f * random.NextSingle(), PicketWide, random)
                .Turn(0, 0, lean * (random.NextSingle() * 2 - 1));
            fence.Add(picket, new((i + 0.5f) * ModuleLong / Pickets - ModuleLong / 2, 0.05f, 0.005f));
        }
        return fence;
    }

    static Shape GateFrame(Random random)
    {
        var frame = new Shape().Use("wood");
        // The posts' outer faces lie at half of GateWide, so the opening is GateWide - 0.32. Gate
        // is GateWide - 0.4 wide, which leaves 0.04 on each side.
        foreach (var side in new[] { -1, 1 }) frame.Add(Post(2.15f, 0.16f, 0.16f, random), new(side * (GateWide / 2 - 0.08f), 0, 0));
        return frame.Add(Board(GateWide, 0.14f, 0.1f, random), new(0, 2.08f, 0));
    }

    static Shape Gate(Random random)
    {
        const float wide = GateWide - 0.4f;
        var gate = new Shape().Use("wood");
        foreach (var y in new[] { 0.3f, 1.1f }) gate.Add(Board(wide, 0.09f, 0.04f, random), new(0, y, -0.03f));
        gate.Add(Board(wide * 1.02f, 0.08f, 0.035f, random).Turn(0, 0, 20), new(0, 0.7f, -0.03f));
        // Pickets are 0.12 wide and 0.145 apart, with gaps of 0.025; their number follows from the
        // gate's width.
        for (var x = -wide / 2 + 0.07f; x < wide / 2; x += 0.145f)
            gate.Add(Picket(1.3f + 0.05f * random.NextSingle(), 0.12f, random), new(x, 0.1f, 0));
        return gate;
    }

    /// <summary>A shaft of logs, a winch, and a little roof against leaves.</summary>
    static Shape Well(Random random)
    {
        var well = new Shape().Use("wood");
        for (var row = 0; row < 6; row++)
            foreach (var side in new[] { -1, 1 })
            {
                var log = Board(1.3f, 0.14f, 0.14f, random);
                // Rows alternate between the two pairs of sides. A row rises by 0.135 while a log
                // is 0.14 high, so crossing logs bite 0.005 into each other.
                if (row % 2 == 0) well.Add(log, new(0, 0.07f + row * 0.135f, side * 0.52f));
                else well.Add(log.Turn(0, 90, 0), new(side * 0.52f, 0.07f + row * 0.135f, 0));
            }
        // a lid: there is meadow inside
        for (var i = 0; i < 4; i++) well.Add(Board(1.1f, 0.03f, 0.27f, random), new(0, 0.86f, -0.42f + i * 0.28f));
        foreach (var side in new[] { -1, 1 })
        {
            // up to the ridge, which they carry
            well.Add(Upright(2.77f, 0.12f, 0.12f, random), new(side * 0.72f, 0, 0));
            for (var i = 0; i < 7; i++)
                well.Add(Board(0.95f, 0.025f, 0.27f, random).Turn(0, 90, 0).Turn(side * 38, 0, 0),
                    new(-0.84f + i * 0.28f, 2.52f, side * 0.38f));
        }
        well.Add(Solids.Cylinder(0.09f, 1.4f, 10).Of("wood").Turn(0, 90, 0)
            .Change(corner => corner with { Uv = new(0.5f + corner.Position.Y, corner.Position.X / 2), Color = Vector4.One }),
            new(0, 1.2f, 0));
        return well;
    }
}
