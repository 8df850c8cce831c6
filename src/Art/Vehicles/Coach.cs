namespace Lorvex.Art;

/// <summary>
/// One vehicle on the bench, in millimetres: front to +z, right to +x, on the ground at y = 0. Its pieces have the names that crews,
/// wheels and guns look for. Every corner gets its own light and dirt from where it lies: no picture belongs to one vehicle alone.
/// </summary>
sealed class Coach
{
    /// <param name="On">The piece that carries it; none: the vehicle.</param>
    /// <param name="Twin">A piece that looks the same: its mesh is taken.</param>
    /// <param name="Apart">It was built around its own middle.</param>
    sealed record Piece(string Name, string? On, Vector3 At, Quaternion Turn, string? Twin = null, bool Apart = false)
    {
        public readonly Shape Shape = new();
    }

    /// <summary>Millimetres between corners on large sides: dirt and shade need some to lie on.</summary>
    const float Fine = 460;

    /// <summary>Narrower triangles stay whole.</summary>
    const float Narrow = 130;

    /// <summary>Millimetres up to which a strip between two sides is an edge.</summary>
    const float EdgeWide = 13;

    /// <summary>How far things shade each other, in metres.</summary>
    const float ShadeReach = 1.1f;

    readonly List<Piece> pieces = [new("Hull", null, default, Quaternion.Identity)];
    readonly List<(Vector3 At, float Radius)> wheels = [];
    readonly Dictionary<string, float> numbers = [];
    Piece piece;

    /// <summary>Millimetres up to which mud was thrown.</summary>
    public float Mud = 1300;

    public Coach() => piece = pieces[0];

    // ---- building ----

    /// <summary>What follows belongs to this piece, which turns about a place.</summary>
    public Coach Begin(string name, Vector3 at = default, string? on = null, Quaternion? turn = null)
    {
        if (pieces.Find(one => one.Name == name) is not { } known) pieces.Add(known = new(name, on, at, turn ?? Quaternion.Identity));
        piece = known;
        return this;
    }

    public Coach Add(string finish, params ReadOnlySpan<Shape> shapes)
    {
        piece.Shape.Use(finish);
        foreach (var shape in shapes) piece.Shape.Add(shape.Copy().Of(finish));
        return this;
    }

    /// <summary>And its twin on the left side.</summary>
    public Coach Both(string finish, params ReadOnlySpan<Shape> shapes)
    {
        foreach (var shape in shapes) Add(finish, shape, shape.Copy().Mirror());
        return this;
    }

    /// <summary>A thing of several finishes, see <see cref="Gear"/>.</summary>
    public Coach Put(Shape gear, float x = 0, float y = 0, float z = 0, Quaternion? turn = null)
    {
        piece.Shape.Add(gear.Copy().Turn(turn ?? Quaternion.Identity).Move(x, y, z));
        return this;
    }

    public Coach PutBoth(Shape gear, float x = 0, float y = 0, float z = 0, Quaternion? turn = null)
    {
        var right = gear.Copy().Turn(turn ?? Quaternion.Identity).Move(x, y, z);
        return Put(right).Put(right.Mirror());
    }

    /// <summary>A place with a direction: a seat, a way out, a muzzle.</summary>
    public Coach Mark(string name, Vector3 at, float yaw = 0, string? on = null, float pitch = 0)
    {
        pieces.Add(new(name, on, at, Rotations.Euler(pitch, yaw, 0)));
        return this;
    }

    /// <summary>Where hands hold on: thumbs lie along its up, fingers point ahead before they close.</summary>
    /// <param name="on">The piece or the seat that they belong to.</param>
    public Coach Hold(int side, Vector3 at, Quaternion turn, string on)
    {
        pieces.Add(new(side < 0 ? "Hold L" : "Hold R", on, at, turn));
        return this;
    }

    /// <summary>Its wheels don't drive it: it stands as it was built.</summary>
    public Coach Stands()
    {
        wheels.Add((new(0, 400, 0), 400));
        return this;
    }

    public Coach Number(string name, float value)
    {
        numbers[name] = value;
        return this;
    }

    /// <summary>A pair on one axle: one wheel is built, the others look the same from their sides.</summary>
    /// <param name="lift">What it rolls on, where that isn't the ground.</param>
    public Coach Axle(int number, float radius, float aside, float z, Func<Shape> wheel, float lift = 0)
    {
        var at = new Vector3(aside, radius + lift, z);
        wheels.Add((at with { X = -aside }, radius));
        wheels.Add((at, radius));
        return Pair($"Wheel {number}", at, wheel, pieces.Find(one => one.Name.StartsWith("Wheel"))?.Name);
    }

    /// <summary>The same on the left and, turned half round, on the right; built for the left around its own middle.</summary>
    public Coach Pair(string name, Vector3 right, Func<Shape> build, string? twin = null)
    {
        pieces.Add(new(name + "L", null, right with { X = -right.X }, Quaternion.Identity, twin, true));
        if (twin == null) pieces[^1].Shape.Add(build());
        pieces.Add(new(name + "R", null, right, Rotations.Euler(0, 180, 0), twin ?? name + "L", true));
        return this;
    }

    // ---- finished ----

    public void Save(Work work, string name)
    {
        var model = new Model();
        model.Parts.Add(new Model.Part { Name = name });
        Part();
        var rays = new Rays(Standing(panes: false));
        var cover = new Rays(Standing(panes: true));
        var looks = new Dictionary<string, Material>();
        var made = new Dictionary<string, Model.Part>();
        foreach (var one in pieces)
        {
            var on = one.On == null ? null : pieces.Find(other => other.Name == one.On)
                ?? throw new InvalidOperationException($"{name}: {one.Name} hangs on {one.On}, which isn't there");
            var part = new Model.Part { Name = one.Name, Parent = Math.Max(0, model.Parts.FindIndex(other => other.Name == one.On)) };
            var turn = on?.Turn.Inverted ?? Quaternion.Identity;
            (part.Position, part.Rotation) = (turn * (one.At - (on?.At ?? default)) / 1000, turn * one.Turn);
            if (one.Twin != null)
            {
                part.Mesh = made[one.Twin].Mesh;
                part.Materials = made[one.Twin].Materials;
            }
            else if (one.Shape.Corners.Count > 0)
            {
                var shape = one.Apart ? Dressed(one, new Rays(Solid(one, panes: false)), null) : Dressed(one, rays, cover);
                part.Mesh = shape.ToMesh(one.Name);
                part.Materials = [.. shape.Parts.Keys.Select(surface =>
                    looks.TryGetValue(surface, out var known) ? known : looks[surface] = Paintwork.MaterialOf(surface, work))];
                made[one.Name] = part;
            }
            model.Parts.Add(part);
        }
        if (wheels.Count > 0)
        {
            // what a vehicle is scaled and set down by
            model.Points["WheelCentroid"] = wheels.Aggregate(Vector3.Zero, (sum, one) => sum + one.At) / wheels.Count / 1000;
            numbers["WheelSpanZ"] = (wheels.Max(one => one.At.Z) - wheels.Min(one => one.At.Z)) / 1000;
            numbers["WheelRadius"] = wheels[0].At.Y / 1000;
        }
        model.Numbers = numbers;
        work.Save(model);
    }

    /// <summary>What gives way: a vehicle is as high and as wide as its hull, whatever whips and mirrors stick out.</summary>
    static readonly string[] yielding = ["whip", "mirror"];

    void Part()
    {
        foreach (var one in pieces.ToList())
        {
            var own = new Piece("LX aerials", one.Name, one.At, one.Turn);
            own.Shape.Corners.AddRange(one.Shape.Corners);
            foreach (var finish in yielding)
                if (one.Shape.Parts.Remove(finish, out var triangles)) own.Shape.Use(finish).Parts[finish].AddRange(triangles);
            if (own.Shape.Parts.Count == 0) continue;
            own.Shape.Compact();
            pieces.Add(own);
        }
    }

    IEnumerable<(Vector3, Vector3, Vector3)> Standing(bool panes) =>
        pieces.Where(static one => !one.Apart).SelectMany(one => Solid(one, panes));

    /// <summary>Panes let light through, but neither rain nor snow. In metres, as they stand.</summary>
    IEnumerable<(Vector3, Vector3, Vector3)> Solid(Piece one, bool panes)
    {
        foreach (var (finish, triangles) in one.Shape.Parts)
            if (panes || Paintwork.Of(finish).Surface != "glass")
                for (var i = 0; i < triangles.Count; i += 3)
                    yield return (At(triangles[i]), At(triangles[i + 1]), At(triangles[i + 2]));

        Vector3 At(int corner) => (one.Shape.Corners[corner].Position + (one.Apart ? one.At : default)) / 1000;
    }

    /// <summary>In its own space and in metres, one part for each surface, with light, dirt and colour in its corners.</summary>
    Shape Dressed(Piece one, Rays rays, Rays? cover)
    {
        var shape = new Shape();
        // panes come last: all before them throws one shadow
        foreach (var (finish, triangles) in one.Shape.Parts.OrderBy(part => Paintwork.Of(part.Key).Surface == "glass"))
        {
            var coat = Paintwork.Of(finish);
            var some = new Shape { Corners = one.Shape.Corners }.Use(coat.Surface);
            some.Parts[coat.Surface].AddRange(triangles);
            some = some.Copy().Compact();
            if (coat.Surface == "paint" && !one.Apart) some.Finer(Fine, Narrow);
            var repeat = Paintwork.Repeat(coat.Surface) * 1000;
            if (!Paintwork.HasPicture(coat.Surface)) Lay(some, repeat, coat.Along);
            some.Change(corner =>
            {
                var at = (corner.Position + (one.Apart ? one.At : default)) / 1000;
                var light = rays.Openness(at + corner.Normal * 0.004f, corner.Normal, ShadeReach, 14);
                var dirt = coat.Surface == "glass" ? 0 : Dirt(at, corner.Normal, light, one.Apart) + coat.Dirt;
                if (Paintwork.HasPicture(coat.Surface))
                    return corner with { Color = new Vector4(new Vector3(coat.Surface == "dial" ? 1 : 0.5f + 0.5f * light), 1) };
                if (cover != null && UnderRoof(cover, at)) light = MathF.Min(light, Paintwork.Dry);
                return corner with { Color = coat.Light, Uv2 = Paintwork.Place(light, dirt, corner.Marks) };
            });
            shape.Add(some);
        }
        var back = one.Turn.Inverted;
        return shape.Change(corner => corner with { Position = back * (corner.Position - (one.Apart ? default : one.At)) / 1000,
            Normal = back * corner.Normal, Marks = 0 });
    }

    static readonly Vector3[] skyward =
        [Vector3.UnitY, .. new[] { 0, 90, 180, 270 }.Select(static yaw => Rotations.Euler(-62, yaw, 0).Forward)];

    /// <summary>A wiper or an aerial above it is no roof.</summary>
    static bool UnderRoof(Rays cover, Vector3 at)
    {
        const float Highest = 3;
        return skyward.Count(way => cover.Hit(at + 0.02f * way, way, Highest) < Highest) >= 4;
    }

    /// <summary>The ground splashes up behind wheels, dust settles on what is level and stays in corners.</summary>
    float Dirt(Vector3 at, Vector3 normal, float light, bool wheel)
    {
        var cloud = Noise.Rough(at * 1.9f + new Vector3(7), 4);
        if (wheel) return 0.62f + cloud * 0.5f;
        var near = wheels.Count == 0 ? 9 : wheels.Min(one => Vector2.Distance(new(at.Z, at.Y), new Vector2(one.At.Z, one.At.Y) / 1000)
            - one.Radius / 1000);
        var low = Mud > 0 ? Paints.Smooth(Mud / 1000, Mud / 3000, at.Y + cloud * 0.5f) : 0;
        return 0.2f + cloud * 0.3f + 0.42f * low + 0.24f * Paints.Smooth(0.5f, 0.05f, near) + 0.16f * MathF.Max(normal.Y, 0)
            + 0.2f * Paints.Smooth(0.6f, 0.2f, light);
    }

    /// <summary>The picture that repeats is laid on from the side that a face looks to.</summary>
    static void Lay(Shape shape, float repeat, bool along)
    {
        var made = new Dictionary<(int, int), int>();
        var corners = new List<Corner>();
        foreach (var part in shape.Parts.Values)
            for (var i = 0; i < part.Count; i += 3)
            {
                var (a, b, c) = (shape.Corners[part[i]].Position, shape.Corners[part[i + 1]].Position, shape.Corners[part[i + 2]].Position);
                var steep = Vector3.Abs(Vector3.Cross(b - a, c - a).Normalised);
                var side = steep.X >= steep.Y && steep.X >= steep.Z ? 0 : steep.Y >= steep.Z ? 1 : 2;
                // a narrow strip is an edge: paint goes there first
                var longest = MathF.Max(Vector3.Distance(a, b), MathF.Max(Vector3.Distance(b, c), Vector3.Distance(c, a)));
                var edge = longest > 60 && Vector3.Cross(b - a, c - a).Length() < longest * EdgeWide ? 1 : 0;
                for (var k = i; k < i + 3; k++)
                {
                    if (!made.TryGetValue((part[k], side * 2 + edge), out var place))
                    {
                        made[(part[k], side * 2 + edge)] = place = corners.Count;
                        var p = shape.Corners[part[k]].Position / repeat;
                        var uv = side switch { 0 => new Vector2(p.Z, p.Y), 1 => new(p.X, p.Z), _ => new(p.X, p.Y) };
                        corners.Add(shape.Corners[part[k]] with { Uv = along ? new(uv.Y, uv.X) : uv, Marks = edge });
                    }
                    part[k] = place;
                }
            }
        shape.Corners.Clear();
        shape.Corners.AddRange(corners);
    }
}
