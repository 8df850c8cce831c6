using System.Runtime.CompilerServices;

namespace Lorvex;

/// <summary>
/// What stops bullets, walls and ground: slices along a vehicle, each as high as it is there, so that shots pass over a bonnet. Before
/// and behind its wheels it rises from the ground, so that it climbs out of a hole.
/// </summary>
static class Hull
{
    // Metres: a field of the height map that a roof is measured by, and steps in it that don't matter.
    const float Field = 0.25f;
    const float Step = 0.2f;

    // How steeply the underside rises beyond the last wheels, and what is left above it at least, in metres.
    const float Rises = 1.1f;
    const float Thinnest = 0.35f;

    /// <summary>All of a kind measure the same.</summary>
    static readonly ConditionalWeakTable<Model, Mesh[]> known = [];

    /// <param name="parts">All that is fixed to it, while it stands untouched at the origin.</param>
    /// <param name="room">Around these, with the underside below its middle.</param>
    /// <param name="rear">Where its last wheels stand, and its first ones.</param>
    public static Mesh[] Of(Model model, IEnumerable<MeshRenderer> parts, Bounds room, float rear, float front) =>
        known.GetValue(model, _ => [.. Slices(Roof(parts, room), room).Select(slice => Shape(slice, room, rear, front))]);

    /// <summary>How high it is along its length: what is narrow, like an aerial, doesn't count.</summary>
    static float[] Roof(IEnumerable<MeshRenderer> parts, Bounds room)
    {
        var wide = (int)(room.Size.X / Field) + 1;
        var along = (int)(room.Size.Z / Field) + 1;
        var heights = new float[along, wide];
        foreach (var part in parts)
        {
            var mesh = part.Mesh!;
            var place = part.Node.ToWorld;
            var points = Array.ConvertAll(mesh.Positions, point => Vector3.Transform(point, place));
            foreach (var piece in mesh.Parts)
                for (var i = 0; i + 2 < piece.Length; i += 3) Mark(points[piece[i]], points[piece[i + 1]], points[piece[i + 2]]);
            mesh.LetGo();
        }
        var roof = new float[along];
        for (var z = 0; z < along; z++)
            roof[z] = Enumerable.Range(0, wide).Select(x => heights[z, x]).Order().ElementAt(wide / 2);
        return roof;

        void Mark(Vector3 a, Vector3 b, Vector3 c)
        {
            var steps = (int)(MathF.Max(Vector3.Distance(a, b), MathF.Max(Vector3.Distance(b, c), Vector3.Distance(c, a))) / Field * 1.5f)
                + 1;
            for (var i = 0; i <= steps; i++)
                for (var j = 0; j <= steps - i; j++)
                {
                    var at = a + (b - a) * ((float)i / steps) + (c - a) * ((float)j / steps) - room.Min;
                    ref var height = ref heights[Math.Clamp((int)(at.Z / Field), 0, along - 1),
                        Math.Clamp((int)(at.X / Field), 0, wide - 1)];
                    height = MathF.Max(height, at.Y + room.Min.Y);
                }
        }
    }

    static IEnumerable<(float From, float To, float Top)> Slices(float[] roof, Bounds room)
    {
        for (var (from, at) = (0, 1); at <= roof.Length; at++)
        {
            if (at < roof.Length && MathF.Abs(roof[at] - roof[from]) < Step) continue;
            yield return (room.Min.Z + from * Field, MathF.Min(room.Min.Z + at * Field, room.Max.Z), roof[from..at].Max());
            from = at;
        }
    }

    static Mesh Shape((float From, float To, float Top) slice, Bounds room, float rear, float front)
    {
        var half = room.Size.X * 0.48f;
        var top = MathF.Max(slice.Top, room.Min.Y + Thinnest);
        var corners = new List<Vector3>();
        Span<float> ends = [slice.From, Math.Clamp(rear, slice.From, slice.To), Math.Clamp(front, slice.From, slice.To), slice.To];
        foreach (var z in ends)
        {
            var bottom = MathF.Min(room.Min.Y + Rises * MathF.Max(MathF.Max(z - front, rear - z), 0), top - Thinnest);
            for (var side = -1; side <= 1; side += 2)
                corners.AddRange([new(room.Centre.X + half * side, bottom, z), new(room.Centre.X + half * side, top, z)]);
        }
        var triangles = Enumerable.Range(0, corners.Count - 2).SelectMany(static i => new[] { i, i + 1, i + 2 });
        return (Mesh)new Mesh { Name = "LX hull", Positions = [.. corners], Parts = [[.. triangles]] }.Keep();
    }
}
