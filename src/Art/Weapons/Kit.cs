namespace Lorvex.Art;

/// <summary>
/// One weapon on the bench. It is built in millimetres: the bore is the z axis (y = 0), z = 0 is the middle of the grip. Pieces are
/// begun by the names that the game looks for; the first is the receiver.
/// </summary>
public sealed class Kit
{
    const int WearMap = 512;

    readonly List<string> pieces = ["Receiver"];

    /// <summary>All of it; parts are named "Receiver|blued": piece and finish.</summary>
    readonly Shape whole = new();

    readonly Dictionary<string, Vector3> points = [];
    readonly Dictionary<string, float> numbers = new() { ["Measured"] = 1 };

    /// <summary>How high the bore runs above the palm.</summary>
    public float Bore = 55;

    string piece = "Receiver";

    /// <summary>What follows belongs to this piece.</summary>
    public Kit Begin(string name)
    {
        if (!pieces.Contains(name)) pieces.Add(name);
        piece = name;
        return this;
    }

    public Kit Add(string finish, params ReadOnlySpan<Shape> shapes)
    {
        foreach (var shape in shapes) whole.Add(shape.Copy().Of($"{piece}|{finish}").Move(0, Bore, 0).Scale(0.001f));
        return this;
    }

    public Kit Point(string name, float x, float y, float z)
    {
        points[name] = new Vector3(x, y + Bore, z) / 1000;
        return this;
    }

    public Kit Number(string name, float millimetres)
    {
        numbers[name] = millimetres / 1000;
        return this;
    }

    public void Save(Work work)
    {
        // one map for all pieces: they shade each other
        var wear = Wear.Bake(whole, WearMap);
        GrainUv(whole);
        var materials = new Dictionary<string, Material>();
        work.Save(ToModel(finish => materials.TryGetValue(finish, out var known) ? known : materials[finish] = Coats.MaterialOf(finish, work, wear)));
    }

    /// <summary>In metres, with the palm of the hand as origin.</summary>
    public Model ToModel(Func<string, Material?> materialOf)
    {
        var model = new Model { Points = points, Numbers = numbers };
        model.Parts.Add(new Model.Part { Name = "Weapon" });
        foreach (var name in pieces)
        {
            var shape = whole.Copy();
            foreach (var part in shape.Parts.Keys.Where(part => !part.StartsWith(name + "|")).ToList()) shape.Parts.Remove(part);
            shape.Compact();
            // what moves turns about its own middle; the receiver stands for the weapon, a grenade for where it sits
            var middle = name == "Receiver" ? Vector3.Zero : name == "Round" ? points["RoundPosition"] : shape.Bounds.Centre;
            model.Parts.Add(new Model.Part
            {
                Name = name, Parent = 0, Position = middle, Mesh = shape.Move(-middle).ToMesh(name),
                Materials = [.. shape.Parts.Keys.Select(part => materialOf(part.Split('|')[1]))],
            });
        }
        return model;
    }

    /// <summary>The repeating surface: its grain runs along the bore, on every side.</summary>
    static void GrainUv(Shape shape)
    {
        var (made, corners) = (new Dictionary<(int, int), int>(), new List<Corner>());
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
                        corners.Add(shape.Corners[part[k]] with { Uv = axis switch { 0 => new(p.Z, p.Y), 1 => new(p.Z, p.X + 0.37f), _ => new(p.X, p.Y) } });
                    }
                    part[k] = place;
                }
            }
        shape.Corners.Clear();
        shape.Corners.AddRange(corners);
    }
}
