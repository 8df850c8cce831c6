namespace Lorvex.Art;

/// <summary>
/// A flat side of a hull. What is fixed to it is drawn as one sees it from that side, from above or from ahead, in millimetres, and then
/// laid
/// onto the side however it leans: doors and panes are as easy as in a drawing. Sides are drawn as (z, y), decks as (x, z), fronts as (x,
/// y).
/// </summary>
sealed record Facet(Vector3 Outward, float Distance, Vector3[] Rim)
{
    int View => Vector3.Abs(Outward) is var steep && steep.X >= 0.5f ? 0 : steep.Y >= steep.Z ? 1 : 2;

    /// <summary>A place on it, or so far above it.</summary>
    public Vector3 At(float a, float b, float above = 0)
    {
        var place = View switch
        {
            0 => new Vector3((Distance - Outward.Y * b - Outward.Z * a) / Outward.X, b, a),
            1 => new(a, (Distance - Outward.X * a - Outward.Z * b) / Outward.Y, b),
            _ => new(a, b, (Distance - Outward.X * a - Outward.Y * b) / Outward.Z),
        };
        return place + Outward * above;
    }

    public Vector2 Drawn(Vector3 at) => View switch { 0 => new(at.Z, at.Y), 1 => new(at.X, at.Z), _ => new(at.X, at.Y) };

    /// <summary>Its own edge as drawn.</summary>
    public Vector2[] Outline => [.. Rim.Select(Drawn)];

    /// <summary>A sheet cut along an outline, from one height above the side to another.</summary>
    public Shape Sheet(Vector2[] outline, float low, float high, float bevel = 3, params Vector2[][] holes) =>
        Lay(Metalwork.Plate(outline, high - low, MathF.Min(bevel, (high - low) * 0.45f), holes).Move((high + low) / 2, 0, 0));

    public Shape Box(float a0, float b0, float a1, float b1, float low, float high, float round = 0, float bevel = 3) =>
        Sheet(Plating.Rect(a0, b0, a1, b1, round), low, high, bevel);

    /// <summary>Something drawn as if this side were the right one of a box: x stands out, z and y run along it.</summary>
    public Shape Lay(Shape drawn)
    {
        var origin = At(0, 0);
        var along = At(1, 0) - At(0, 0);
        var up = At(0, 1) - At(0, 0);
        var mirrored = Vector3.Dot(Vector3.Cross(up, along), Outward) < 0;
        var laid = drawn.Change(corner =>
            corner with { Position = origin + along * corner.Position.Z + up * corner.Position.Y + Outward * corner.Position.X });
        return (mirrored ? laid.Flip() : laid).Smooth(50);
    }

    /// <summary>A round thing that stands on it: radius and height above the side.</summary>
    public Shape Turned(float a, float b, int sides, params (float Radius, float Height)[] profile) => Solids.Lathe(sides, profile)
        .Smooth(45).Turn(Rotations.Look(Outward, MathF.Abs(Outward.Y) > 0.9f ? Vector3.UnitZ : Vector3.UnitY)).Move(At(a, b));

    /// <summary>Heads of bolts.</summary>
    public Shape Bolts(float radius, params (float A, float B)[] places)
    {
        var all = new Shape().Use("");
        foreach (var (a, b) in places) all.Add(Turned(a, b, 6, (radius, -2), (radius, radius * 0.6f), (0, radius * 0.7f)));
        return all;
    }
}

/// <summary>
/// A body between flat sides, as plates are welded together: said by the planes that cut it out. Its edges are broken, and each side can be
/// had on its own to hang things on. Millimetres.
/// </summary>
sealed class Hull
{
    readonly List<(Vector3 Outward, float Distance)> planes = [];

    /// <summary>A side view of it, (z, y) without hollows, between two sides that lean: half widths at two heights.</summary>
    public static Hull Of((float Half, float Y) low, (float Half, float Y) high, params (float Z, float Y)[] profile)
    {
        var hull = new Hull();
        var middle = new Vector2(profile.Average(p => p.Z), profile.Average(p => p.Y));
        for (var i = 0; i < profile.Length; i++)
        {
            var (a, b) = (new Vector2(profile[i].Z, profile[i].Y),
                new Vector2(profile[(i + 1) % profile.Length].Z, profile[(i + 1) % profile.Length].Y));
            var side = new Vector2((b - a).Y, -(b - a).X);
            if (Vector2.Dot(side, a - middle) < 0) side = -side;
            hull.Cut(new(0, a.Y, a.X), new(0, side.Y, side.X));
        }
        foreach (var side in new[] { -1, 1 })
            hull.Cut(new(side * low.Half, low.Y, 0), new(side * (high.Y - low.Y), low.Half - high.Half, 0));
        return hull;
    }

    /// <summary>Takes away what lies beyond a plane.</summary>
    public Hull Cut(Vector3 at, Vector3 outward)
    {
        planes.Add((outward.Normalised, Vector3.Dot(at, outward.Normalised)));
        return this;
    }

    /// <summary>On the right and on the left.</summary>
    public Hull CutBoth(Vector3 at, Vector3 outward) => Cut(at, outward).Cut(at with { X = -at.X }, outward with { X = -outward.X });

    /// <summary>The side that looks most this way.</summary>
    public Facet Side(float x, float y, float z)
    {
        var way = new Vector3(x, y, z).Normalised;
        return Sides().MaxBy(side => Vector3.Dot(side.Outward, way))!;
    }

    public List<Facet> Sides() => Faces(planes);

    static List<Facet> Faces(List<(Vector3 Outward, float Distance)> planes)
    {
        var faces = new List<Facet>();
        foreach (var (outward, distance) in planes)
        {
            var turn = Rotations.Look(outward, MathF.Abs(outward.Y) > 0.9f ? Vector3.UnitZ : Vector3.UnitY);
            const float Far = 30_000;
            var rim = new List<Vector3> { outward * distance + turn * new Vector3(-Far, -Far, 0),
                outward * distance + turn * new Vector3(Far, -Far, 0), outward * distance + turn * new Vector3(Far, Far, 0),
                outward * distance + turn * new Vector3(-Far, Far, 0) };
            foreach (var (other, limit) in planes)
            {
                if (other == outward && limit == distance) continue;
                var left = new List<Vector3>();
                for (var i = 0; i < rim.Count; i++)
                {
                    var (a, b) = (rim[i], rim[(i + 1) % rim.Count]);
                    var da = Vector3.Dot(a, other) - limit;
                    var db = Vector3.Dot(b, other) - limit;
                    if (da <= 0.01f) left.Add(a);
                    if ((da > 0.01f) != (db > 0.01f) && MathF.Abs(da - db) > 0.001f) left.Add(Vector3.Lerp(a, b, da / (da - db)));
                }
                rim = left;
            }
            rim = [.. rim.Where((p, i) => Vector3.Distance(p, rim[(i + 1) % rim.Count]) > 0.05f)];
            if (rim.Count > 2) faces.Add(new(outward, distance, [.. rim]));
        }
        return faces;
    }

    /// <summary>All of it, with edges as wide as <paramref name="bevel"/>; twice broken they look bent, not welded.</summary>
    public Shape Whole(float bevel = 8, int rounds = 1)
    {
        var all = planes.ToList();
        for (var round = 0; round < rounds && bevel > 0; round++, bevel *= 0.42f)
        {
            var faces = Faces(all);
            for (var i = 0; i < faces.Count; i++)
                for (var j = i + 1; j < faces.Count; j++)
                {
                    var (a, b) = (faces[i], faces[j]);
                    var angle = Vectors.Angle(a.Outward, b.Outward);
                    if (angle is < 6 or > 170) continue;
                    var edge = a.Rim.Where(p => MathF.Abs(Vector3.Dot(p, b.Outward) - b.Distance) < 0.5f).ToArray();
                    if (edge.Length < 2) continue;
                    var outward = (a.Outward + b.Outward).Normalised;
                    all.Add((outward, Vector3.Dot(edge[0], outward) - bevel * MathF.Tan(angle / 2 * Angles.ToRadians) / 2));
                }
        }
        var shape = new Shape().Use("");
        foreach (var face in Faces(all))
        {
            var corners = face.Rim.Select(p => shape.Corner(p)).ToArray();
            var clockwise = Vector3.Dot(Vector3.Cross(face.Rim[1] - face.Rim[0], face.Rim[2] - face.Rim[0]), face.Outward) < 0;
            for (var i = 2; i < corners.Length; i++)
                if (clockwise) shape.Triangle(corners[0], corners[i], corners[i - 1]);
                else shape.Triangle(corners[0], corners[i - 1], corners[i]);
        }
        return shape.Weld(0.02f).Smooth(bevel > 0 ? 48 : 20);
    }
}
