namespace Lorvex.Art;

/// <summary>
/// One weapon on the bench, or what is fixed to it, thrown or flown. It is built in millimetres: the bore is the z axis (y = 0),
/// z = 0 is the middle of the grip. Pieces are begun by the names that the game looks for; the first is the receiver.
/// </summary>
/// <param name="first">What the first piece is called; attachments have other names for theirs.</param>
public sealed class Workpiece(string first = "Receiver")
{
    // Pixels along a side of the map of wear, for whole weapons and for what is fixed to them.
    const int WearMap = 512;
    const int SmallMap = 256;

    /// <summary>Marks corners of grips and shafts: their grain runs up and down.</summary>
    const int Upright = 1;

    readonly List<string> pieces = [first];

    /// <summary>All of it; parts are named "Receiver|blued": piece and finish.</summary>
    readonly Shape whole = new();

    /// <summary>Each of the bodies that it was put together from.</summary>
    readonly List<(string Part, Shape Body)> bodies = [];

    readonly List<Shaft> shafts = [];
    readonly Dictionary<string, Vector3> points = [];
    readonly Dictionary<string, float> numbers = [];

    /// <summary>How high the bore runs above the palm, or above whatever else is the origin.</summary>
    public float Bore = first == "Receiver" ? 55 : 0;

    string piece = first;

    /// <summary>What follows belongs to this piece.</summary>
    public Workpiece Begin(string name)
    {
        if (!pieces.Contains(name)) pieces.Add(name);
        piece = name;
        return this;
    }

    public Workpiece Add(string finish, params ReadOnlySpan<Shape> shapes)
    {
        foreach (var shape in shapes)
        {
            var body = shape.Copy().Of($"{piece}|{finish}").Move(0, Bore, 0).Scale(0.001f);
            bodies.Add(($"{piece}|{finish}", body));
            var size = body.Bounds.Size;
            whole.Add(size.Y > size.Z * 1.5f ? body.Copy().Change(corner => corner with { Marks = Upright }) : body);
        }
        return this;
    }

    public Workpiece Point(string name, float x, float y, float z)
    {
        points[name] = new Vector3(x, y + Bore, z) / 1000;
        return this;
    }

    /// <summary>Where the first piece is hollow, seen when the magazine is out. It leans as magazines do: its foot ahead.</summary>
    public Workpiece Shaft(float z, float y, float depth, float width, float lean = 0)
    {
        shafts.Add(new(new Vector3(0, y + Bore, z) / 1000, Rotations.Euler(-lean, 0, 0), width / 1000, depth / 1000));
        return this;
    }

    public Workpiece Number(string name, float millimetres)
    {
        numbers[name] = millimetres / 1000;
        return this;
    }

    public static Recipe ToMake(string path, Func<Workpiece> build) => new(path, work => build().Save(work), 2);

    void Save(Work work)
    {
        Hollow();
        // one map for all pieces: they shade each other
        var rays = new Rays(whole);
        var wear = Wear.Bake(whole, rays, pieces[0] == "Receiver" ? WearMap : SmallMap);
        GrainUv(whole);
        var materials = new Dictionary<string, Material>();
        var model = ToModel(finish => materials.TryGetValue(finish, out var known)
            ? known : materials[finish] = Coats.MaterialOf(finish, work, wear));
        // small pieces have few triangles anyway
        if (model.Parts[1].Mesh is { } main && main.Bounds.Size.Z > 0.4f) main.Rougher = Rougher(rays);
        work.Save(model);
    }

    /// <summary>Last, when all is there that they go through.</summary>
    void Hollow()
    {
        foreach (var shaft in shafts) shaft.CutInto(whole, pieces[0] + "|");
        shafts.Clear();
    }

    /// <summary>In metres, with the palm of the hand as origin.</summary>
    public Model ToModel(Func<string, Material?> materialOf)
    {
        Hollow();
        var model = new Model { Points = points, Numbers = numbers };
        if (points.Count > 0) numbers["Measured"] = 1;
        model.Parts.Add(new Model.Part { Name = "Whole" });
        foreach (var name in pieces)
        {
            var shape = whole.Copy();
            foreach (var part in shape.Parts.Keys.Where(part => !part.StartsWith(name + "|")).ToList()) shape.Parts.Remove(part);
            shape.Compact();
            // what moves turns about its own middle; the receiver stands for the weapon, a grenade for where it sits
            var middle = name == pieces[0] ? Vector3.Zero : name == "Round" ? points["RoundPosition"] : shape.Bounds.Centre;
            model.Parts.Add(new Model.Part
            {
                Name = name, Parent = 0, Position = middle, Mesh = shape.Move(-middle).ToMesh(name),
                Materials = [.. shape.Parts.Keys.Select(part => materialOf(part.Split('|')[1]))],
            });
        }
        return model;
    }

    /// <summary>
    /// How the first piece looks from some steps away: small things are left out, shade and colour come from its corners, so that one
    /// finish serves for all of it.
    /// </summary>
    Mesh Rougher(Rays rays)
    {
        var finishes = whole.Parts.Keys.Where(part => part.StartsWith(pieces[0] + "|")).ToArray();
        // paint can look like metal sooner than metal like paint
        var plain = finishes.MinBy(part => Coats.Of(part.Split('|')[1]).Metal)!;
        Mesh? rougher = null;
        foreach (var (share, smallest) in new[] { (0.1f, 0.016f), (0.36f, 0.006f) })
        {
            var shape = new Shape();
            var all = 0;
            foreach (var finish in finishes) shape.Use(finish);
            foreach (var (finish, body) in bodies.Where(body => finishes.Contains(body.Part)))
            {
                all += body.TriangleCount;
                var size = body.Bounds.Size;
                // a thin rod shows, a pin doesn't
                if (size.X + size.Y + size.Z - MathF.Min(size.X, MathF.Min(size.Y, size.Z)) < smallest * 2) continue;
                shape.Add(body.Copy().Of(plain).Tint(Coats.Instead(plain.Split('|')[1], finish.Split('|')[1])));
            }
            shape.Weld().Simplify((int)(all * share)).Smooth(50);
            GrainUv(shape);
            shape.Change(corner =>
                corner with { Color = corner.Color * Wear.Shade(rays.Openness(corner.Position, corner.Normal, Wear.ShadeReach, 16)) });
            var mesh = shape.ToMesh(pieces[0]);
            mesh.Rougher = rougher;
            rougher = mesh;
        }
        return rougher!;
    }

    /// <summary>The repeating surface: its grain runs along the bore, or up what stands, on every side.</summary>
    static void GrainUv(Shape shape)
    {
        var made = new Dictionary<(int, int), int>();
        var corners = new List<Corner>();
        foreach (var part in shape.Parts.Values)
            for (var i = 0; i < part.Count; i += 3)
            {
                var (a, b, c) = (shape.Corners[part[i]].Position, shape.Corners[part[i + 1]].Position, shape.Corners[part[i + 2]].Position);
                var steep = Vector3.Abs(Vector3.Cross((b - a) * 1000, (c - a) * 1000).Normalised);
                var axis = steep.Z > 0.8f ? 2 : steep.X >= steep.Y ? 0 : 1;
                for (var k = i; k < i + 3; k++)
                {
                    if (!made.TryGetValue((part[k], axis), out var place))
                    {
                        made[(part[k], axis)] = place = corners.Count;
                        var p = shape.Corners[part[k]].Position / Coats.Repeat;
                        var stands = shape.Corners[part[k]].Marks == Upright;
                        corners.Add(shape.Corners[part[k]] with
                        {
                            Uv = axis switch
                            {
                                0 => stands ? new(p.Y, p.Z) : new(p.Z, p.Y),
                                1 => new(p.Z, p.X + 0.37f),
                                _ => stands ? new(p.Y, p.X) : new(p.X, p.Y)
                            }
                        });
                    }
                    part[k] = place;
                }
            }
        shape.Corners.Clear();
        shape.Corners.AddRange(corners);
    }
}
