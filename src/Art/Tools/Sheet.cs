using System.Collections.Concurrent;

namespace Lorvex.Art;

/// <summary>Where a triangle's corner lies when the surface is laid flat: on which cut-out, and where on it in metres.</summary>
public delegate (int Cutout, Vector2 At) Unroll(Vector3 corner, Vector3 centre, Vector3 normal);

/// <summary>One place on a surface, for who paints it.</summary>
/// <param name="Shade">Open and turned to the sky 1, deep in a fold 0.</param>
/// <param name="Edge">How far it stands out from what is around it, -1..1.</param>
/// <param name="Block">The middle of a square of texels around it, for patterns made of squares.</param>
/// <param name="Flat">Metres on the laid-out cloth.</param>
/// <param name="Raised">Texels that the fine form lies above the mesh.</param>
public readonly record struct Spot(Vector3 At, Vector3 Normal, float Shade, float Edge, Vector3 Block, Vector2 Flat, float Raised = 0);

/// <summary>
/// A texture shared by several things that are worn or carried. Their surfaces are laid flat like a tailor's pattern and packed;
/// then each texel is painted from where it lies in space, with the shade of the fine form that the mesh only follows roughly.
/// </summary>
public sealed class Sheet(int size)
{
    public sealed record Item(string Name, Shape Shape, Unroll Unroll, Func<Vector3, float>? Form = null, float Room = 1);

    const int Gap = 6;

    readonly List<Item> items = [];
    readonly Dictionary<(string, int), (Vector2 Min, Vector2 Place, float Scale)> cutouts = [];

    /// <summary>How many there are in a metre of each item.</summary>
    float[] texels = [];

    Vector3[] places = [], normals = [];
    float[] shades = [], edges = [];

    /// <summary>How far the fine form lies above the mesh as its smooth light shows it, in texels.</summary>
    float[] heights = [];

    short[] owners = [];

    public void Add(Item item) => items.Add(item);

    /// <summary>Packs everything and gives the shapes their uv.</summary>
    public Sheet Pack()
    {
        var sizes = new Dictionary<(string, int), (Vector2 Min, Vector2 Max, float Room)>();
        foreach (var item in items)
            foreach (var part in item.Shape.Parts.Values)
                for (var i = 0; i < part.Count; i += 3)
                {
                    var (centre, normal) = Middle(item.Shape, part, i);
                    for (var k = i; k < i + 3; k++)
                    {
                        var (cutout, at) = item.Unroll(item.Shape.Corners[part[k]].Position, centre, normal);
                        var known = sizes.GetValueOrDefault((item.Name, cutout),
                            (new Vector2(float.MaxValue), new Vector2(float.MinValue), item.Room));
                        sizes[(item.Name, cutout)] = (Vector2.Min(known.Item1, at), Vector2.Max(known.Item2, at), item.Room);
                    }
                }
        var keys = sizes.Keys.ToArray();
        var (found, scale) = Atlas.Pack([.. keys.Select(key => (sizes[key].Max - sizes[key].Min) * sizes[key].Room)], size, Gap);
        for (var i = 0; i < keys.Length; i++) cutouts[keys[i]] = (sizes[keys[i]].Min, found[i], scale * sizes[keys[i]].Room);
        texels = [.. items.Select(item => scale * item.Room)];
        foreach (var item in items) Lay(item.Name, item.Shape, item.Unroll);
        return this;
    }

    /// <summary>The same uv for a rougher mesh of an item.</summary>
    public void Lay(string name, Shape shape, Unroll unroll)
    {
        var made = new Dictionary<(int, int, int, int), int>();
        var corners = new List<Corner>();
        foreach (var part in shape.Parts.Values)
            for (var i = 0; i < part.Count; i += 3)
            {
                var (centre, normal) = Middle(shape, part, i);
                for (var k = i; k < i + 3; k++)
                {
                    var corner = shape.Corners[part[k]];
                    var (cutout, at) = unroll(corner.Position, centre, normal);
                    if (!cutouts.TryGetValue((name, cutout), out var where)) where = cutouts.First(pair => pair.Key.Item1 == name).Value;
                    var uv = (where.Place + (at - where.Min) * where.Scale) / size;
                    // seams double their corners
                    var key = (part[k], cutout, (int)(uv.X * size * 2), (int)(uv.Y * size * 2));
                    if (!made.TryGetValue(key, out var place))
                    {
                        made[key] = place = corners.Count;
                        corners.Add(corner with { Uv = uv });
                    }
                    part[k] = place;
                }
            }
        shape.Corners.Clear();
        shape.Corners.AddRange(corners);
    }

    static (Vector3 Centre, Vector3 Normal) Middle(Shape shape, List<int> part, int i)
    {
        var (a, b, c) = (shape.Corners[part[i]].Position, shape.Corners[part[i + 1]].Position, shape.Corners[part[i + 2]].Position);
        return ((a + b + c) / 3, Vector3.Cross((b - a) * 1000, (c - a) * 1000).Normalised);
    }

    /// <summary>Finds out what lies under each texel. Once, for as many paintings as one likes.</summary>
    Sheet Survey()
    {
        lock (items)
        {
            if (owners.Length == 0) Look();
        }
        return this;
    }

    void Look()
    {
        places = new Vector3[size * size];
        normals = new Vector3[size * size];
        owners = new short[size * size];
        shades = new float[size * size];
        edges = new float[size * size];
        heights = new float[size * size];
        for (var i = 0; i < items.Count; i++)
        {
            // a mesh is flat between its corners, and looks round: half way to the planes that lie on them
            var rounded = items[i].Shape.Copy().Change(static corner =>
                corner with { Color = new Vector4(corner.Normal, Vector3.Dot(corner.Position, corner.Normal)) });
            rounded.Cover(size, size, (texel, at, _) =>
            {
                heights[texel] = 0.5f * (Vector3.Dot(at.Position, at.Color.AsVector3()) - at.Color.W);
                places[texel] = at.Position;
                normals[texel] = at.Normal;
                owners[texel] = (short)(i + 1);
            });
        }
        var rays = items.Select(item => item.Form == null ? new Rays(item.Shape) : null).ToArray();
        Each(texel =>
        {
            var mesh = places[texel];
            // onto the fine form
            if (items[owners[texel] - 1].Form is { } form)
                for (var step = 0; step < 2; step++)
                    places[texel] -= normals[texel] * Math.Clamp(form(places[texel]), -0.015f, 0.015f);
            heights[texel] = (heights[texel] + Vector3.Dot(places[texel] - mesh, normals[texel])) * texels[owners[texel] - 1];
        });
        // texels may be much finer than the form
        Sparing.Look(size, texels.Min() > FineTexels ? 4 : 2, Used, texel =>
        {
            if (items[owners[texel] - 1].Form is { } form) (shades[texel], edges[texel]) = Relief(form, places[texel], ref normals[texel]);
            else shades[texel] = rays[owners[texel] - 1]!.Openness(places[texel], normals[texel], 0.08f, 24);
        }, (int texel, in Sparing.Around around) =>
        {
            if (around.Alike(normals) < 0.97f || around.Spread(shades) > 0.06f || around.Spread(edges) > 0.12f) return false;
            shades[texel] = around.Mix(shades);
            edges[texel] = around.Mix(edges);
            normals[texel] = around.Mix(normals).Normalised;
            return true;
        });
    }

    Vector2 Flat(int texel) => new Vector2(texel % size + 0.5f, texel / size + 0.5f) / texels[owners[texel] - 1];

    bool[] Used => Array.ConvertAll(owners, static owner => owner > 0);

    /// <summary>Goes to every texel that something lies under, on all cores.</summary>
    void Each(Action<int> visit) => Parallel.ForEach(Partitioner.Create(0, size * size, size * 4), range =>
    {
        for (var i = range.Item1; i < range.Item2; i++)
            if (owners[i] > 0)
                visit(i);
    });

    /// <summary>How many in a metre are fine.</summary>
    const float FineTexels = 3000;

    /// <summary>How the fine form lies at a place of it.</summary>
    static (float Shade, float Edge) Relief(Func<Vector3, float> form, Vector3 at, ref Vector3 normal)
    {
        var rough = normal;
        var fine = Fields.Slope(form, at, 0.0015f);
        if (Vector3.Dot(fine, rough) < 0.2f) fine = rough;
        // a step outward gains less room in a hollow
        var open = 0f;
        foreach (var (step, weight) in (ReadOnlySpan<(float, float)>)[(0.004f, 0.2f), (0.010f, 0.3f), (0.024f, 0.3f), (0.05f, 0.2f)])
        {
            var gain = form(at + fine * step) / step;
            open += Math.Clamp(gain, 0, 1) * weight;
        }
        var near = Math.Clamp((form(at + fine * 0.006f) + form(at - fine * 0.006f)) / 0.004f, -1, 1);
        // what the fine form turns up or down against the mesh catches or loses light
        var light = Math.Clamp(0.5f + (fine.Y - rough.Y) * 0.75f, 0, 1);
        normal = fine;
        return (open * (0.55f + 0.9f * light) * 0.98f, near);
    }

    /// <summary>Plain numbers in all four channels, for masks.</summary>
    public Painting Mark(Func<string, Spot, Vector4> mark)
    {
        Survey();
        var painting = new Painting(size);
        Array.Clear(painting.Pixels);
        Each(i => painting.Pixels[i] =
            mark(items[owners[i] - 1].Name, new Spot(places[i], normals[i], 1, 0, places[i], Flat(i), heights[i])));
        return painting.Spread(Used, 14);
    }

    /// <summary>Texels between the lowest and the highest that <see cref="Paint"/> can tell; shaders know it too.</summary>
    const float Deepest = 12;

    /// <summary>
    /// Paints every texel by its item's name; <paramref name="square"/> is the side of the squares
    /// that <see cref="Spot.Block"/> means, in metres. <paramref name="raised"/>: alpha says how far the fine form lies above the mesh.
    /// </summary>
    public Painting Paint(Func<string, Spot, Vector3> paint, float square = 0.0062f, bool raised = false)
    {
        Survey();
        var painting = new Painting(size);
        var done = Used;
        Each(i =>
        {
            var block = Math.Max(2, (int)MathF.Round(texels[owners[i] - 1] * square));
            var (x, y) = (i % size / block * block + block / 2, i / size / block * block + block / 2);
            var middle = Math.Min(y, size - 1) * size + Math.Min(x, size - 1);
            var centre = owners[middle] == owners[i] && Vector3.DistanceSquared(places[middle], places[i]) < 0.0009f
                ? places[middle] : places[i];
            painting.Pixels[i] = new Vector4(paint(items[owners[i] - 1].Name,
                new Spot(places[i], normals[i], shades[i], edges[i], centre, Flat(i))),
                raised ? Math.Clamp(0.5f + heights[i] / Deepest, 0, 1) : 1);
        });
        return painting.Spread(done, 14).Fill(done);
    }
}

/// <summary>Ways to lay surfaces flat.</summary>
public static class Unrolls
{
    /// <summary>Like the label of a bottle: cut open where the angle turns over. Angle 0 is <paramref name="ahead"/>.</summary>
    public static Unroll Bottle(Vector3 from, Vector3 to, Vector3 ahead, float radius, int cutout = 0)
    {
        var along = (to - from).Normalised;
        var front = ahead.OnPlane(along).Normalised;
        var side = Vector3.Cross(along, front);
        return (corner, centre, _) =>
        {
            float Angle(Vector3 p) => MathF.Atan2(Vector3.Dot(p - from, side), Vector3.Dot(p - from, front));
            var near = Angle(centre);
            var turn = Angle(corner) - near;
            turn -= MathF.Round(turn / MathF.Tau) * MathF.Tau;
            return (cutout, new Vector2((near + turn) * radius, Vector3.Dot(corner - from, along)));
        };
    }

    /// <summary>Like a parcel: six sides, each as it is seen straight on.</summary>
    public static readonly Unroll Parcel = (corner, _, normal) =>
    {
        var steep = Vector3.Abs(normal);
        if (steep.X > steep.Y && steep.X > steep.Z) return normal.X > 0 ? (0, new(corner.Z, corner.Y)) : (1, new(-corner.Z, corner.Y));
        if (steep.Y > steep.Z) return normal.Y > 0 ? (2, new(corner.X, corner.Z)) : (3, new(corner.X, -corner.Z));
        return normal.Z > 0 ? (4, new(-corner.X, corner.Y)) : (5, new(corner.X, corner.Y));
    };

    /// <summary>Two sides, seen along a direction: hands, flat bags.</summary>
    public static Unroll Halves(Vector3 look, Vector3 up)
    {
        var turn = Rotations.Look(look, up).Inverted;
        return (corner, _, normal) =>
        {
            var p = turn * corner;
            return Vector3.Dot(normal, look) < 0 ? (0, new(p.X, p.Y)) : (1, new(-p.X, p.Y));
        };
    }

    /// <summary>A dome seen from its top, spread like an orange peel so that its sides keep their height.</summary>
    public static Unroll Dome(Vector3 centre, float radius) => (corner, _, _) =>
    {
        var to = corner - centre;
        var flat = new Vector2(to.X, to.Z);
        var angle = MathF.Atan2(new Vector2(to.X, to.Z).Length(), to.Y);
        return (0, flat.Normalised * angle * radius);
    };

    /// <summary>Several ways for several places.</summary>
    public static Unroll Split(Func<Vector3, int> which, params Unroll[] ways) => (corner, centre, normal) =>
    {
        var way = which(centre);
        var (cutout, at) = ways[way](corner, centre, normal);
        return (way * 8 + cutout, at);
    };
}
