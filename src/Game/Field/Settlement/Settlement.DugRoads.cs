namespace Lorvex;

/// <summary>
/// Who digs in a road tears it up: its surface sinks with the edge of the hole, and crumbles where there is only fresh earth.
/// </summary>
sealed partial class Settlement
{
    /// <summary>Metres by which the ground may be off before a road is laid anew.</summary>
    const float Settled = 0.01f;

    /// <summary>Metres: it breaks off in crumbs as small as this.</summary>
    const float Crumb = 0.25f;

    // How much of the ground is fresh earth where it breaks off: here less, there more.
    const float SoonBreaks = 0.25f;
    const float LateBreaks = 0.85f;

    /// <summary>Somebody dug within a box of the field.</summary>
    internal void BreakRoads(in Bounds dug)
    {
        foreach (var road in surfaces)
            if (road.Mesh.Bounds.Touches(dug)
                && Array.Exists(road.Mesh.Positions, place => MathF.Abs(Field.SurfaceAt(place) - place.Y) > Settled)) LayAnew(road);
    }

    void LayAnew(LXRoad road)
    {
        var worn = road.Mesh;
        var left = new List<Spot[]>();
        foreach (var triangle in worn.Parts[0].Chunk(3)) Crumble(Array.ConvertAll(triangle, SpotAt), left);
        road.Mesh = Drape(left, road.Number);
        worn.Destroy();

        Spot SpotAt(int corner)
        {
            Field.ToUV(worn.Positions[corner], out var u, out var v);
            return new(new Vector2(u - Field.uMin, v - Field.vMin) / Field.Cell, worn.Colors[corner], worn.Uv2[corner]);
        }
    }

    /// <summary>What is left of a triangle.</summary>
    void Crumble(Spot[] triangle, List<Spot[]> left)
    {
        var (a, b, c) = (triangle[0], triangle[1], triangle[2]);
        var (ab, bc, ca) = (Spot.Between(a, b, 0.5f), Spot.Between(b, c, 0.5f), Spot.Between(c, a, 0.5f));
        Spot[] looks = [a, b, c, ab, bc, ca, Spot.Between(ab, c, 1 / 3f)];
        var gone = looks.Count(IsGone);
        if (gone == 0) left.Add(triangle);
        else if (gone < looks.Length && Field.Cell * triangle.Max(corner => Vector2.Distance(corner.At, a.At)) > Crumb)
            foreach (var piece in (Spot[][])[[a, ab, ca], [ab, b, bc], [ca, bc, c], [ab, bc, ca]]) Crumble(piece, left);
    }

    bool IsGone(Spot spot) => Field.FreshAt(spot.At)
        > float.Lerp(SoonBreaks, LateBreaks, Perlin.Noise(2.7f * Field.Cell * spot.At.X, 2.7f * Field.Cell * spot.At.Y));
}
