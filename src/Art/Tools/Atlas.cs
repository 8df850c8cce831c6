using System.Runtime.InteropServices;

namespace Lorvex.Art;

/// <summary>
/// Gives each surface a place of its own on one picture, and paints that picture from what lies there in space: for
/// things with marks, wear and shade of their own.
/// </summary>
public static class Atlas
{
    /// <summary>
    /// Cuts the shape into pieces that look one way and packs them into 0..1. Gives the texels per metre reached on a picture of
    /// <paramref name="size"/>. <paramref name="care"/>: parts of a material that deserve more room (1).
    /// </summary>
    public static float Unwrap(this Shape shape, int size, int gap = 3, Func<string, float>? care = null)
    {
        var faces = shape.Parts.SelectMany(part => part.Value.Chunk(3)
            .Select((corners, i) => (Part: part.Key, At: i * 3, Corners: corners))).ToList();
        var normals = faces.Select(face => Vector3.Cross((At(face.Corners[1]) - At(face.Corners[0])) * 1000,
            (At(face.Corners[2]) - At(face.Corners[0])) * 1000).Normalised).ToArray();
        var meeting = new Dictionary<(int, int), List<int>>();
        for (var i = 0; i < faces.Count; i++)
            for (var k = 0; k < 3; k++)
            {
                var (a, b) = (faces[i].Corners[k], faces[i].Corners[(k + 1) % 3]);
                ref var list = ref CollectionsMarshal.GetValueRefOrAddDefault(meeting, a < b ? (a, b) : (b, a), out _);
                (list ??= []).Add(i);
            }

        // pieces grow over smooth edges while their faces look about the same way as the first one
        var piece = new int[faces.Count];
        Array.Fill(piece, -1);
        var pieces = new List<(List<int> Faces, Vector2 Min, Vector2 Size, Quaternion Turn, float Scale)>();
        for (var seed = 0; seed < faces.Count; seed++)
        {
            if (piece[seed] >= 0) continue;
            var mine = new List<int>();
            var front = new Queue<int>([seed]);
            piece[seed] = pieces.Count;
            while (front.TryDequeue(out var face))
            {
                mine.Add(face);
                for (var k = 0; k < 3; k++)
                {
                    var (a, b) = (faces[face].Corners[k], faces[face].Corners[(k + 1) % 3]);
                    foreach (var other in meeting[a < b ? (a, b) : (b, a)])
                    {
                        if (piece[other] >= 0 || faces[other].Part != faces[face].Part || Vector3.Dot(normals[other], normals[seed]) < 0.6f)
                            continue;
                        piece[other] = pieces.Count;
                        front.Enqueue(other);
                    }
                }
            }
            // seen from outside: x to the right, y up
            var looks = mine.Aggregate(Vector3.Zero, (sum, face) => sum + normals[face]).Normalised;
            var turn = Rotations.Look(-looks).Inverted;
            var (min, max) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
            foreach (var corner in mine.SelectMany(face => faces[face].Corners))
            {
                var p = turn * At(corner);
                (min, max) = (Vector2.Min(min, new(p.X, p.Y)), Vector2.Max(max, new(p.X, p.Y)));
            }
            pieces.Add((mine, min, max - min, turn, care?.Invoke(faces[seed].Part) ?? 1));
        }

        var (places, low) = Pack([.. pieces.Select(one => one.Size * one.Scale)], size, gap);

        var corners = new List<Corner>();
        var made = new Dictionary<(int, int), int>();
        for (var i = 0; i < pieces.Count; i++)
            foreach (var face in pieces[i].Faces)
                for (var k = 0; k < 3; k++)
                {
                    var corner = faces[face].Corners[k];
                    if (!made.TryGetValue((corner, i), out var place))
                    {
                        made[(corner, i)] = place = corners.Count;
                        var p = pieces[i].Turn * At(corner);
                        corners.Add(shape.Corners[corner] with { Uv =
                            (places[i] + (new Vector2(p.X, p.Y) - pieces[i].Min) * low * pieces[i].Scale) / size });
                    }
                    shape.Parts[faces[face].Part][faces[face].At + k] = place;
                }
        shape.Corners.Clear();
        shape.Corners.AddRange(corners);
        return low;

        Vector3 At(int corner) => shape.Corners[corner].Position;
    }

    /// <summary>Places rectangles (in metres) on a picture, as large as fits, and tells the texels per metre.</summary>
    public static (Vector2[] Places, float Scale) Pack(Vector2[] sizes, int size, int gap = 3)
    {
        // shelves from the tallest to the flattest
        var order = Enumerable.Range(0, sizes.Length).OrderByDescending(i => sizes[i].Y).ToArray();
        var places = new Vector2[sizes.Length];
        var (low, high) = (0f, size / MathF.Max(0.001f, sizes.Max(one => MathF.Max(one.X, one.Y))));
        for (var i = 0; i < 24; i++)
        {
            var middle = (low + high) / 2;
            if (Fits(middle)) low = middle;
            else high = middle;
        }
        Fits(low);
        return (places, low);

        bool Fits(float scale)
        {
            var x = (float)gap;
            var y = (float)gap;
            var shelf = 0f;
            foreach (var i in order)
            {
                var room = sizes[i] * scale;
                if (x + room.X + gap > size)
                {
                    x = gap;
                    y += shelf + gap;
                    shelf = 0;
                    if (x + room.X + gap > size) return false;
                }
                if (y + room.Y + gap > size) return false;
                places[i] = new Vector2(x, y);
                x += room.X + gap;
                shelf = MathF.Max(shelf, room.Y);
            }
            return true;
        }
    }

    /// <summary>
    /// Calls <paramref name="paint"/> for every pixel that the shape covers by its uv, with place,
    /// normal, uv and colour there, and spreads the
    /// result over the gaps, so that small mip levels don't bleed. Without <paramref name="spread"/> the rest stays as it was.
    /// </summary>
    public static Painting Bake(this Painting picture, Shape shape, Func<Corner, string, Vector4> paint, int spread = 8,
        Predicate<string>? parts = null)
    {
        var done = shape.Cover(picture.Width, picture.Height, (pixel, at, part) => picture.Pixels[pixel] = paint(at, part), parts);
        return spread == 0 ? picture : picture.Spread(done, spread).Fill(done);
    }

    /// <summary>
    /// Goes to every pixel that the shape covers by its uv, to some between two triangles more than once. Gives those it went to.
    /// </summary>
    public static bool[] Cover(this Shape shape, int width, int height, Action<int, Corner, string> visit, Predicate<string>? parts = null)
    {
        var size = new Vector2(width, height);
        var done = new bool[width * height];
        foreach (var (part, triangles) in shape.Parts)
        {
            if (parts != null && !parts(part)) continue;
            for (var i = 0; i < triangles.Count; i += 3)
            {
                var (a, b, c) = (shape.Corners[triangles[i]], shape.Corners[triangles[i + 1]], shape.Corners[triangles[i + 2]]);
                var pa = a.Uv * size - new Vector2(0.5f);
                var pb = b.Uv * size - new Vector2(0.5f);
                var pc = c.Uv * size - new Vector2(0.5f);
                var area = (pb.X - pa.X) * (pc.Y - pa.Y) - (pb.Y - pa.Y) * (pc.X - pa.X);
                if (MathF.Abs(area) < 1e-6f) continue;
                var (min, max) = (Vector2.Min(pa, Vector2.Min(pb, pc)), Vector2.Max(pa, Vector2.Max(pb, pc)));
                // half a pixel beyond the edge belongs to it too, unless a neighbour lies there
                var slack = 0.7f / MathF.Sqrt(MathF.Abs(area));
                for (var y = Math.Max(0, (int)MathF.Floor(min.Y)); y <= Math.Min(height - 1, (int)MathF.Ceiling(max.Y)); y++)
                    for (var x = Math.Max(0, (int)MathF.Floor(min.X)); x <= Math.Min(width - 1, (int)MathF.Ceiling(max.X)); x++)
                    {
                        var v = ((x - pa.X) * (pc.Y - pa.Y) - (y - pa.Y) * (pc.X - pa.X)) / area;
                        var w = ((pb.X - pa.X) * (y - pa.Y) - (pb.Y - pa.Y) * (x - pa.X)) / area;
                        if (v < -slack || w < -slack || v + w > 1 + slack) continue;
                        var inside = v >= 0 && w >= 0 && v + w <= 1;
                        if (!inside && done[y * width + x]) continue;
                        var u = 1 - v - w;
                        var at = new Corner(a.Position * u + b.Position * v + c.Position * w,
                            (a.Normal * u + b.Normal * v + c.Normal * w).Normalised, new((x + 0.5f) / width, (y + 0.5f) / height))
                        {
                            Color = a.Color * u + b.Color * v + c.Color * w,
                        };
                        visit(y * width + x, at, part);
                        done[y * width + x] = true;
                    }
            }
        }
        return done;
    }

    /// <summary>Lets what is painted grow into what isn't.</summary>
    public static Painting Spread(this Painting picture, bool[] done, int steps)
    {
        var (width, height) = (picture.Width, picture.Height);
        var edge = new List<int>();
        for (var (y, i) = (0, 0); y < height; y++)
            for (var x = 0; x < width; x++, i++)
                if (done[i] && (x > 0 && !done[i - 1] || x < width - 1 && !done[i + 1]
                    || y > 0 && !done[i - width] || y < height - 1 && !done[i + width])) edge.Add(i);
        for (var step = 0; step < steps && edge.Count > 0; step++)
        {
            var next = new List<int>();
            foreach (var i in edge)
                foreach (var (dx, dy) in (ReadOnlySpan<(int, int)>)[(1, 0), (-1, 0), (0, 1), (0, -1)])
                {
                    var (x, y) = (i % width + dx, i / width + dy);
                    if (x < 0 || y < 0 || x >= width || y >= height || done[y * width + x]) continue;
                    picture.Pixels[y * width + x] = picture.Pixels[i];
                    done[y * width + x] = true;
                    next.Add(y * width + x);
                }
            edge = next;
        }
        return picture;
    }

    /// <summary>Gives the usual colour to what isn't painted: seen from afar it mixes in, and rough meshes look beyond the edges.</summary>
    public static Painting Fill(this Painting picture, bool[] done)
    {
        var sum = Vector4.Zero;
        var count = 0;
        for (var i = 0; i < done.Length; i++)
            if (done[i])
            {
                sum += picture.Pixels[i];
                count++;
            }
        for (var i = 0; i < done.Length; i++)
            if (!done[i]) picture.Pixels[i] = sum / Math.Max(count, 1);
        return picture;
    }
}
