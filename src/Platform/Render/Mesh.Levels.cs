using System.Runtime.InteropServices;

namespace Lorvex.Platform;

/// <summary>
/// What stands far away needs fewer corners: those that nobody could tell apart from there move to one place. Each keeps its colour and its
/// light, so edges stay edges. Shapes that were made rougher by hand keep theirs.
/// </summary>
public sealed partial class Mesh
{
    /// <summary>Metres by which corners may have been moved; 0: it is as it was made.</summary>
    public float Blur { get; private init; }

    // For the first rougher shape, as a share of the thing's size, and how much more for each further one.
    const float FirstBlur = 0.0025f;
    const float NextBlur = 3;

    // Metres: nobody looks so closely, and a share of its size from which on nothing could be recognised.
    const float LeastBlur = 0.007f;
    const float MostBlur = 0.15f;

    /// <summary>Shapes with fewer triangles cost little as they are.</summary>
    const int FewTriangles = 200;

    /// <summary>A rougher one that still has more of the triangles isn't worth its memory.</summary>
    const float Worthwhile = 0.72f;

    public int TriangleCount => Parts.Sum(static part => part.Length) / 3;

    /// <summary>On any thread: whoever draws it meanwhile sees more corners than he needs.</summary>
    internal void MakeLevels()
    {
        if (Weights.Length > 0) return;
        var last = this;
        while (last.Rougher is { } shaped) last = shaped;
        var size = Bounds.Size.Length();
        var places = (Places?)null;
        for (var blur = MathF.Max(size * FirstBlur, LeastBlur); blur < size * MostBlur
            && last.TriangleCount > FewTriangles; blur *= NextBlur)
        {
            places ??= new Places(last.Positions);
            if (last.Blurred(blur, places) is not { } rougher) continue;
            last = last.Rougher = (Mesh)rougher.Keep();
            places = null;
        }
        for (var level = Rougher; level != null; level = level.Rougher)
            if (level.Blur > 0)
                level.PutAside();
    }

    Mesh? Blurred(float blur, Places places)
    {
        var (spots, spotOf) = places.Gathered(blur);
        var left = 0;
        foreach (var part in Parts)
            for (var i = 0; i + 2 < part.Length; i += 3)
                if (Stays(part[i], part[i + 1], part[i + 2]))
                    left++;
        if (left > Worthwhile * TriangleCount) return null;

        // corners at one spot that look alike become one: the first of them, and the next one at the same spot
        var alike = new int[spots.Count];
        var next = new List<int>();
        var newOf = new int[Positions.Length];
        var kept = new List<int>();
        Array.Fill(alike, -1);
        Array.Fill(newOf, -1);
        var parts = Parts.Select(part =>
        {
            var corners = new List<int>(part.Length);
            for (var i = 0; i + 2 < part.Length; i += 3)
                if (Stays(part[i], part[i + 1], part[i + 2]))
                    corners.AddRange(New(part[i]), New(part[i + 1]), New(part[i + 2]));
            return corners.ToArray();
        }).ToArray();
        var mesh = new Mesh
        {
            Name = Name, Positions = [.. kept.Select(corner => spots[spotOf[corner]])], Normals = Of(Normals), Tangents = Of(Tangents),
            Colors = Of(Colors), Uv = Of(Uv), Uv2 = Of(Uv2), Uv3 = Of(Uv3), Parts = parts, Blur = Blur + blur,
        };
        mesh.Changed();
        return mesh;

        T[] Of<T>(T[] values) => values.Length == Positions.Length ? [.. kept.Select(corner => values[corner])] : [];

        bool Stays(int a, int b, int c) => spotOf[a] != spotOf[b] && spotOf[b] != spotOf[c] && spotOf[c] != spotOf[a];

        int New(int corner)
        {
            if (newOf[corner] >= 0) return newOf[corner];
            ref var first = ref alike[spotOf[corner]];
            for (var other = first; other >= 0; other = next[other])
                if (Alike(corner, kept[other]))
                    return newOf[corner] = other;
            kept.Add(corner);
            next.Add(first);
            return newOf[corner] = first = kept.Count - 1;
        }
    }

    bool Alike(int a, int b) => (Normals.Length <= a || Vector3.Dot(Normals[a], Normals[b]) > 0.85f)
        && (Uv.Length <= a || Vector2.DistanceSquared(Uv[a], Uv[b]) < 0.0009f)
        && (Uv2.Length <= a || Vector2.DistanceSquared(Uv2[a], Uv2[b]) < 0.0002f)
        && (Colors.Length <= a || Vector4.DistanceSquared(Colors[a], Colors[b]) < 0.01f);

    /// <summary>Where corners stand: many share a place.</summary>
    sealed class Places
    {
        readonly List<Vector3> all = [];
        readonly int[] placeOf;

        public Places(Vector3[] corners)
        {
            placeOf = new int[corners.Length];
            var known = new Dictionary<Vector3, int>(corners.Length);
            for (var i = 0; i < corners.Length; i++)
            {
                ref var place = ref CollectionsMarshal.GetValueRefOrAddDefault(known, corners[i], out var met);
                if (!met)
                {
                    place = all.Count;
                    all.Add(corners[i]);
                }
                placeOf[i] = place;
            }
        }

        /// <summary>Those of them that are farther apart than this, and which one stands for each corner.</summary>
        public (List<Vector3> Spots, int[] SpotOf) Gathered(float apart)
        {
            var spots = new List<Vector3>();
            var next = new List<int>();
            var cells = new Dictionary<(int, int, int), int>(all.Count);
            var spotOf = all.ConvertAll(Nearest);
            return (spots, Array.ConvertAll(placeOf, place => spotOf[place]));

            int Nearest(Vector3 at)
            {
                // cells are twice as wide: eight of them hold all that may be near
                var place = at / (2 * apart);
                var (x, y, z) = (Floor(place.X - 0.5f), Floor(place.Y - 0.5f), Floor(place.Z - 0.5f));
                for (var i = 0; i < 8; i++)
                    if (cells.TryGetValue((x + (i & 1), y + (i >> 1 & 1), z + (i >> 2)), out var spot))
                        for (; spot >= 0; spot = next[spot])
                            if (Vector3.DistanceSquared(spots[spot], at) < apart * apart)
                                return spot;
                ref var first =
                    ref CollectionsMarshal.GetValueRefOrAddDefault(cells, (Floor(place.X), Floor(place.Y), Floor(place.Z)), out var met);
                next.Add(met ? first : -1);
                spots.Add(at);
                return first = spots.Count - 1;
            }

            static int Floor(float value) => (int)MathF.Floor(value);
        }
    }
}
