namespace Lorvex.Art;

/// <summary>Flat things as tall as a man: what <see cref="Metalwork"/> does for weapons, with fewer corners where they are round.</summary>
static class Plating
{
    /// <summary>Metalwork rounds for an eye that is ten centimetres away.</summary>
    const float Coarser = 10;

    public static Vector2[] Outline(params ReadOnlySpan<(float A, float B, float Round)> corners)
    {
        var small = new (float, float, float)[corners.Length];
        for (var i = 0; i < small.Length; i++) small[i] = (corners[i].A / Coarser, corners[i].B / Coarser, corners[i].Round / Coarser);
        return Wound([.. Metalwork.Outline(small).Select(point => point * Coarser)]);
    }

    /// <summary>Four corners with the same rounding.</summary>
    public static Vector2[] Pane(float round, params ReadOnlySpan<(float A, float B)> corners)
    {
        var all = new (float, float, float)[corners.Length];
        for (var i = 0; i < all.Length; i++) all[i] = (corners[i].A, corners[i].B, round);
        return Outline(all);
    }

    public static Vector2[] Rect(float a0, float b0, float a1, float b1, float round = 0) => round > 0
        ? Outline((a0, b0, round), (a1, b0, round), (a1, b1, round), (a0, b1, round))
        : Wound([new(a0, b0), new(a1, b0), new(a1, b1), new(a0, b1)]);

    public static Vector2[] Hole(float a, float b, float radius, int sides = 14) =>
        [.. Solids.Circle(radius, sides).Select(point => point + new Vector2(a, b))];

    /// <summary>Counter-clockwise.</summary>
    public static Vector2[] Wound(Vector2[] outline)
    {
        var area = 0f;
        for (var i = 0; i < outline.Length; i++)
        {
            var next = outline[(i + 1) % outline.Length];
            area += outline[i].X * next.Y - outline[i].Y * next.X;
        }
        return area < 0 ? [.. outline.Reverse()] : outline;
    }

    public static Vector2[] Wider(Vector2[] outline, float by) => Solids.Inset(outline, -by);

    /// <summary>Drawn from the right, (z, y); its middle lies at x.</summary>
    public static Shape Plate(Vector2[] outline, float x, float thick, float bevel = 4, params Vector2[][] holes) =>
        Metalwork.Plate(outline, thick, MathF.Min(bevel, thick * 0.45f), holes).Move(x, 0, 0);

    /// <summary>Drawn from ahead, (x, y); its middle lies at z.</summary>
    public static Shape Upright(Vector2[] outline, float z, float thick, float bevel = 4, params Vector2[][] holes) =>
        Metalwork.Upright(outline, z, thick, MathF.Min(bevel, thick * 0.45f), holes);

    /// <summary>A strip bent along a line, drawn from the right as (z, y): from one x to another, as thick as said to the line's
    /// left.</summary>
    public static Shape Flare(Vector2[] line, float from, float to, float thick)
    {
        var rings = line.Select((at, i) =>
        {
            var way = Vector2.Normalize(line[Math.Min(i + 1, line.Length - 1)] - line[Math.Max(i - 1, 0)]);
            var out_ = at + new Vector2(way.Y, -way.X) * thick;
            return new Vector3[] { new(from, at.Y, at.X), new(to, at.Y, at.X), new(to, out_.Y, out_.X), new(from, out_.Y, out_.X) };
        }).ToArray();
        return Outward(Solids.Loft(rings, crease: 50)).Smooth(50);
    }

    /// <summary>Whichever way a closed body was drawn, its skin looks out.</summary>
    public static Shape Outward(Shape shape)
    {
        var sum = 0f;
        foreach (var part in shape.Parts.Values)
            for (var i = 0; i < part.Count; i += 3)
                sum += Vector3.Dot(shape.Corners[part[i]].Position / 100, Vector3.Cross(shape.Corners[part[i + 1]].Position / 100,
                    shape.Corners[part[i + 2]].Position / 100));
        return sum < 0 ? shape.Flip() : shape;
    }
}
