namespace Lorvex.Art;

/// <summary>From its cab one sees the whole field; stairs wind up along the walls.</summary>
static class ControlTower
{
    // Half the width of the shaft outside and inside, and of the cab; where the cab's floor lies.
    const float Outside = 2.9f;
    const float Inside = 2.6f;
    const float Cab = 4;
    const float Top = 18;

    /// <summary>Flights to the top, and how wide they are.</summary>
    const int Flights = 16;
    const float Wide = 1.35f;
    const float Rise = Top / Flights;

    const string Brick = "brick walls|silicate";
    const string Paint = "brick walls|oil paint";
    const string Stone = "concrete steps|concrete";

    public static void Build(House tower)
    {
        for (var side = 0; side < 4; side++)
        {
            var turn = Rotations.Euler(0, side * 90, 0);
            Vector2 Plan(float x, float z) => turn * new Vector3(x, 0, z) is var at ? new(at.X, at.Z) : default;
            // windows where one comes past them, a door in front
            List<Opening> openings =
                [.. Enumerable.Range(0, 4).Select(i => new Opening(Outside, 3.9f + i * 4.5f - side * 0.9f, 0.8f, 1.1f, 1))];
            if (side == 0) openings.Add(new(Outside, 0, 1.1f, 2.1f));
            var (from, to) = side % 2 == 0 ? (Plan(Outside, Outside), Plan(-Outside, Outside))
                : (Plan(Inside, Outside), Plan(-Inside, Outside));
            if (side % 2 == 1) openings = [.. openings.Select(one => one with { Middle = Inside })];
            tower.Wall(from, to, 0, Top - 0.25f, Outside - Inside, Brick, Paint, "brick walls|brick", [.. openings]);
            var along = turn * -Vector3.UnitX;
            var outward = turn * Vector3.UnitZ;
            foreach (var one in openings)
                if (one.Panes > 0) tower.Window(outward * Outside + new Vector3(0, one.Sill, 0), along, outward, one, 0.3f, "white trim",
                    false, 0.7f);

            // the cab: panes all around, most of them gone
            var half = side % 2 == 0 ? Cab : Cab - 0.12f;
            Opening[] panes = [.. Enumerable.Range(0, 3).Select(i => new Opening(half + (i - 1) * 2.5f, Top + 0.95f, 2.3f, 1.65f, 2))];
            tower.Wall(Plan(half, Cab), Plan(-half, Cab), Top, Top + 2.8f, 0.12f, "metal cab|blue iron", "metal cab|white iron",
                "metal cab|iron", panes);
            foreach (var one in panes) tower.Window(outward * Cab + along * (one.Middle - half) + new Vector3(0, one.Sill, 0), along,
                outward, one, 0.12f, "iron", false, 0.75f);
        }
        Climb(tower);
        tower.Block("concrete base|concrete", new(-Outside - 0.1f, -House.Foundation, -Outside - 0.1f),
            new(Outside + 0.1f, 0.01f, Outside + 0.1f), solid: true);
        tower.Block(Stone, new(-0.9f, -House.Foundation, Outside), new(0.9f, -0.1f, Outside + 0.9f), solid: true);

        // its floor, open above the last two flights
        void Floor(float left, float near, float right, float far) => tower.Block("concrete floors|concrete", new(left, Top - 0.25f, near),
            new(right, Top, far), solid: true);
        Floor(-Cab, -Cab, Cab, -Inside);
        Floor(-Cab, Inside, Cab, Cab);
        Floor(-Cab, -Inside, -Inside, Inside);
        Floor(Inside, -Inside, Cab, Inside);
        Floor(-Inside + Wide, -Inside, Inside, Inside - Wide);
        Floor(-Inside, -Inside, -Inside + Wide, -Inside + Wide);
        tower.Block("concrete roof|concrete", new(-4.4f, Top + 2.8f, -4.4f), new(4.4f, Top + 3.05f, 4.4f), solid: true);

        // desks below the panes, aerials above
        tower.Block("metal desk|green iron", new(-3.5f, Top, 3.1f), new(3.5f, Top + 0.8f, 3.85f), solid: true);
        for (var i = 0; i < 6; i++) tower.Block("metal desk|dark iron", new(-3 + i, Top + 0.8f, 3.4f), new(-2.4f + i, Top + 1.05f, 3.7f));
        foreach (var (x, z, tall) in new[] { (-2.5f, -2f, 5f), (2.4f, 1.5f, 3.4f), (0.4f, -2.8f, 2.2f) }) tower.Rod("metal aerials|iron",
            new(x, Top + 3, z), new(x, Top + 3 + tall, z), 0.03f, 6);
        tower.Beam("metal aerials|white iron", new(1.9f, Top + 4.2f, 1.5f), new(2.9f, Top + 4.2f, 1.5f), 0.1f, 0.5f);
    }

    /// <summary>Each flight runs along one wall, from corner to corner.</summary>
    static void Climb(House tower)
    {
        const float lane = Inside - Wide / 2;
        const float run = (Inside - Wide) * 2;
        const int steps = 7;
        for (var flight = 0; flight < Flights; flight++)
        {
            var turn = Rotations.Euler(0, -90 * flight, 0);
            var low = flight * Rise;
            Vector3 At(float along, float up, float aside) => turn * new Vector3(along, 0, aside - lane) + new Vector3(0, low + up, 0);
            // the corner it starts from
            if (flight > 0) Slab(At(-lane, -0.07f, 0), Wide, 0.14f, Wide);
            for (var i = 0; i < steps; i++)
            {
                var from = -run / 2 + i * run / steps;
                var to = -run / 2 + (i + 1) * run / steps;
                var up = (i + 1) * Rise / (steps + 1);
                tower.Quad(Stone, At(from, up, -Wide / 2), At(to, up, -Wide / 2), At(to, up, Wide / 2), At(from, up, Wide / 2),
                    Vector3.UnitY);
                tower.Quad(Stone, At(from, up, -Wide / 2), At(from, up, Wide / 2), At(from, up - Rise / (steps + 1), Wide / 2),
                    At(from, up - Rise / (steps + 1), -Wide / 2), turn * -Vector3.UnitX);
            }
            var foot = At(-run / 2, 0, 0);
            var head = At(run / 2, Rise, 0);
            var slope = Rotations.Look(head - foot);
            tower.Stop(Stone, (foot + head) / 2 - slope.Up * 0.07f, new(Wide, 0.14f, Vector3.Distance(foot, head)), slope);
            tower.Beam(Stone, foot - new Vector3(0, 0.14f, 0), head - new Vector3(0, 0.14f, 0), Wide, 0.12f);
            var rail = turn * new Vector3(0, 0, Wide / 2 - 0.03f);
            tower.Beam("metal rails|iron", foot + rail + new Vector3(0, 0.95f, 0), head + rail + new Vector3(0, 0.95f, 0), 0.04f, 0.04f);
            foreach (var part in new[] { 0, 0.5f, 1 }) tower.Beam("metal rails|iron", Vector3.Lerp(foot, head, part) + rail,
                Vector3.Lerp(foot, head, part) + rail + new Vector3(0, 0.95f, 0), 0.025f, 0.025f);
        }

        void Slab(Vector3 middle, float wide, float tall, float deep) =>
            tower.Block(Stone, middle - new Vector3(wide, tall, deep) / 2, middle + new Vector3(wide, tall, deep) / 2, solid: true);
    }
}
