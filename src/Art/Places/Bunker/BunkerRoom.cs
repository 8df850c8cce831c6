namespace Lorvex.Art;

/// <summary>A way through a wall, or a window in it.</summary>
/// <param name="Middle">Along the wall: x where it faces z, else z.</param>
/// <param name="Deep">Metres of wall that this side builds through to the next room; 0: the other side does.</param>
sealed record Gap(float Middle, float Wide, float Top, float Sill = 0, float Deep = 0)
{
    public float From => Middle - Wide / 2;
    public float To => Middle + Wide / 2;
}

/// <summary>What a body made on the bench does in the game.</summary>
enum Stuff
{
    /// <summary>Walls, floors and what holds them up: solid.</summary>
    Shell,

    /// <summary>Solid as well.</summary>
    Furniture,

    /// <summary>Nobody bumps into it.</summary>
    Details,

    /// <summary>What shines: it throws no shadow.</summary>
    Lamps,
}

/// <summary>
/// One room of the bunker in the making, in metres as it lies in the world; the floor is at 0. Things are built where <see cref="Stand"/>
/// puts them.
/// </summary>
sealed class BunkerRoom(string name, float minX, float minZ, float maxX, float maxZ, float tall, int map)
{
    /// <summary>Boards side by side on two metres of the picture of planks.</summary>
    const int Boards = 14;

    public static readonly Vector3[] Ways = [Vector3.UnitZ, Vector3.UnitX, -Vector3.UnitZ, -Vector3.UnitX];

    public string Name => name;
    public float MinX => minX;
    public float MaxX => maxX;
    public float MinZ => minZ;
    public float MaxZ => maxZ;
    public float Tall => tall;

    /// <summary>Pixels along each side of its picture of light and wear.</summary>
    public int Map => map;

    public readonly Shape Whole = new();

    /// <summary>Where hands and boots took the finish off: the place, and metres around it.</summary>
    public readonly List<(Vector3 At, float Reach)> Touched = [];

    /// <summary>Where boots carry mud across the floor: x and z of both ends.</summary>
    public readonly List<(Vector2 From, Vector2 To)> Trodden = [];

    /// <summary>From place to place.</summary>
    public void Tread(params Vector2[] way)
    {
        for (var i = 0; i + 1 < way.Length; i++) Trodden.Add((way[i], way[i + 1]));
    }

    readonly Random random = new(name.Length * 31 + name[0]);
    readonly Dictionary<(string, Vector3, Vector3), int> corners = [];

    Vector3 foot;
    Quaternion turn = Quaternion.Identity;

    public Stuff Stuff = Stuff.Shell;

    public float Chance(float from = 0, float to = 1) => from + random.NextSingle() * (to - from);

    // ---- things ----

    /// <summary>What is built now stands there: heading 0 looks to +z, and grows toward +x.</summary>
    public void Stand(float x, float y, float z, float heading, Action build) => Stand(new(x, y, z), Rotations.Euler(0, heading, 0), build);

    public void Stand(Vector3 at, Quaternion by, Action build)
    {
        var wasFoot = foot;
        var wasTurn = turn;
        foot += turn * at;
        turn *= by;
        build();
        foot = wasFoot;
        turn = wasTurn;
    }

    public Vector3 World(Vector3 at) => foot + turn * at;

    public void Touch(Vector3 at, float reach) => Touched.Add((World(at), reach));

    /// <summary>A body made elsewhere. Its grain runs along an axis: 0 x, 1 y, 2 z.</summary>
    public void Put(string finish, Shape shape, int grain = 1)
    {
        var shift = new Vector2((random.Next(Boards) + 0.5f) * HouseFinishes.Repeat / Boards, Chance(0, HouseFinishes.Repeat));
        Whole.Use($"{Stuff}|{finish}").AddSides(shape, (corner, side) =>
        {
            var along = grain == side ? (side + 1) % 3 : grain;
            return corner with { Position = World(corner.Position), Normal = turn * corner.Normal,
                Uv2 = shift + new Vector2(corner.Position[3 - side - along], corner.Position[along]) };
        });
    }

    /// <summary>A box around its middle; wood grows along its longest side.</summary>
    public void Box(string finish, float x, float y, float z, float wide, float high, float deep, float bevel = 0.004f)
    {
        var grain = wide >= high && wide >= deep ? 0 : high >= deep ? 1 : 2;
        // laid out around its own middle, so that a narrow board is one board of the picture
        Stand(x, y, z, 0, () => Put(finish, Solids.Box(wide, high, deep, MathF.Min(bevel, MathF.Min(wide, MathF.Min(high, deep)) * 0.3f)),
            grain));
    }

    /// <summary>A bar from one place to another.</summary>
    public void Bar(string finish, Vector3 from, Vector3 to, float wide, float high, float bevel = 0.004f) => Lay(finish, from, to,
        Solids.Box(wide, high, Vector3.Distance(from, to), MathF.Min(bevel, MathF.Min(wide, high) * 0.3f)));

    /// <summary>A pipe, a log, a post.</summary>
    public void Rod(string finish, Vector3 from, Vector3 to, float radius, int sides = 8) => Lay(finish, from, to,
        Solids.Cylinder(radius, Vector3.Distance(from, to), sides, MathF.Min(0.003f, radius * 0.3f)));

    void Lay(string finish, Vector3 from, Vector3 to, Shape alongZ) => Stand((from + to) / 2, Rotations.Look(to - from,
        MathF.Abs((to - from).Normalised.Y) > 0.9f ? Vector3.UnitZ : Vector3.UnitY), () => Put(finish, alongZ, 2));

    /// <summary>A cable, hose or bent pipe.</summary>
    public void Tube(string finish, float radius, int sides, params Vector3[] path) =>
        Put(finish, Solids.Tube(path, radius, sides), 1);

    /// <summary>Paper that faces +z, its middle where one stands; see <see cref="BunkerPrints.Sheets"/>.</summary>
    public void Sheet(string print, float wide)
    {
        var (x, y, across, up) = BunkerPrints.Sheets[print];
        var half = new Vector2(wide, wide * up / across) / 2;
        var first = Whole.Corners.Count;
        Whole.Use($"{Stuff}|prints");
        foreach (var (u, v) in new[] { (0, 0), (1, 0), (1, 1), (0, 1) })
            // seen from its front, x runs to the left
            Whole.Corners.Add(new Corner(World(new((1 - 2 * u) * half.X, (2 * v - 1) * half.Y, 0)), turn * Vector3.UnitZ)
            {
                Uv2 = new Vector2(x + u * across, y + v * up) * HouseFinishes.Repeat,
            });
        Whole.Quad(first, first + 3, first + 2, first + 1);
    }

    // ---- the room itself ----

    int Corner(string finish, Vector3 at, Vector3 normal)
    {
        static Vector3 Rounded(Vector3 v) => new(MathF.Round(v.X * 1000), MathF.Round(v.Y * 1000), MathF.Round(v.Z * 1000));
        if (corners.TryGetValue((finish, Rounded(at), Rounded(normal)), out var known)) return known;
        var across = MathF.Abs(normal.Y) > 0.99f ? Vector3.UnitX : Vector3.Cross(Vector3.UnitY, normal).Normalised;
        Whole.Corners.Add(new Corner(at, normal)
        {
            Uv2 = new Vector2(Vector3.Dot(at, across), Vector3.Dot(at, Vector3.Cross(normal, across))),
        });
        return corners[(finish, Rounded(at), Rounded(normal))] = Whole.Corners.Count - 1;
    }

    /// <summary>Flat, in the world, seen from where <paramref name="facing"/> points to. Neighbours in one plane share their
    /// corners.</summary>
    public void Quad(string finish, Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 facing)
    {
        var normal = Vector3.Cross(b - a, c - a).Normalised;
        if (normal == Vector3.Zero) return;
        if (Vector3.Dot(normal, facing) < 0) (b, d, normal) = (d, b, -normal);
        finish = $"{Stuff}|{finish}";
        Whole.Use(finish);
        Whole.Quad(Corner(finish, a, normal), Corner(finish, b, normal), Corner(finish, c, normal), Corner(finish, d, normal));
    }

    /// <summary>Level, with its edges along the axes.</summary>
    public void Plate(string finish, float x0, float z0, float x1, float z1, float y, bool up) => Quad(finish, new(x0, y, z0),
        new(x1, y, z0), new(x1, y, z1), new(x0, y, z1), up ? Vector3.UnitY : -Vector3.UnitY);

    /// <summary>
    /// The inner face of a wall: 0 to the north (+z), 1 east, 2 south, 3 west. Finishes from below, each up to its height.
    /// </summary>
    public void Wall(int side, (float UpTo, string Finish)[] coats, params Gap[] gaps)
    {
        var way = Ways[side];
        var along = side % 2 == 0 ? Vector3.UnitX : Vector3.UnitZ;
        var plane = side switch { 0 => maxZ, 1 => maxX, 2 => minZ, _ => minX };
        var (from, to) = side % 2 == 0 ? (minX, maxX) : (minZ, maxZ);
        Vector3 At(float u, float v, float deep = 0) => along * u + Vector3.UnitY * v + Vector3.Abs(way) * plane + way * deep;

        float[] us = [.. gaps.SelectMany(gap => new[] { gap.From, gap.To }).Append(from).Append(to).Distinct().Order()];
        float[] vs = [.. gaps.SelectMany(gap => new[] { gap.Sill, gap.Top }).Concat(coats.Select(coat => MathF.Min(coat.UpTo, tall)))
            .Append(0).Distinct().Order()];
        for (var i = 0; i + 1 < us.Length; i++)
            for (var j = 0; j + 1 < vs.Length; j++)
            {
                var (u, v) = ((us[i] + us[i + 1]) / 2, (vs[j] + vs[j + 1]) / 2);
                if (v > tall || gaps.Any(gap => u > gap.From && u < gap.To && v > gap.Sill && v < gap.Top)) continue;
                Quad(coats.First(coat => v < coat.UpTo).Finish, At(us[i], vs[j]), At(us[i + 1], vs[j]), At(us[i + 1], vs[j + 1]),
                    At(us[i], vs[j + 1]), -way);
            }
        foreach (var gap in gaps.Where(gap => gap.Deep > 0))
        {
            Through("concrete", gap.From, gap.Sill, gap.From, gap.Top, along);
            Through("concrete", gap.To, gap.Sill, gap.To, gap.Top, -along);
            Through("concrete", gap.From, gap.Top, gap.To, gap.Top, -Vector3.UnitY);
            Through(gap.Sill > 0 ? "concrete" : "screed", gap.From, gap.Sill, gap.To, gap.Sill, Vector3.UnitY);

            void Through(string finish, float u0, float v0, float u1, float v1, Vector3 facing) =>
                Quad(finish, At(u0, v0), At(u1, v1), At(u1, v1, gap.Deep), At(u0, v0, gap.Deep), facing);
        }
        foreach (var gap in gaps.Where(gap => gap.Sill == 0))
        {
            // shoulders, hands and boots pass here
            Touched.Add((At(gap.From, 1.15f), 0.5f));
            Touched.Add((At(gap.To, 1.15f), 0.5f));
            Touched.Add((At(gap.Middle, 0), gap.Wide * 0.9f));
        }
    }
}
