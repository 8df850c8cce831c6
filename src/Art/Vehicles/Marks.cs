using static Lorvex.Art.Plating;

namespace Lorvex.Art;

/// <summary>
/// The sign of each side, painted by hand with a wide brush: on both flanks, so that one knows at 200 metres whom to shoot at. Its colour
/// wears and gets dirty like all other paint.
/// </summary>
static class Marks
{
    /// <param name="flip">Written the other way round: for where x runs to the onlooker's left.</param>
    static Vector2[][] Sign(bool cross, Vector2 at, float size, bool flip)
    {
        var chance = new Random((int)(at.X + at.Y * 7 + size));
        // strokes as (from, to), and how wide the brush was
        (Vector2 From, Vector2 To)[] strokes = cross ? [(new(-0.5f, 0), new(0.5f, 0)), (new(0, -0.5f), new(0, 0.5f))]
            : [(new(-0.46f, 0.42f), new(0.48f, 0.42f)), (new(0.4f, 0.36f), new(-0.4f, -0.36f)), (new(-0.48f, -0.42f), new(0.46f, -0.42f))];
        return [.. strokes.Select(stroke =>
        {
            var way = Vector2.Normalize(stroke.To - stroke.From);
            var half = 0.085f;
            var aside = new Vector2(-way.Y, way.X) * half;
            Vector2 Near(Vector2 p) => (p + new Vector2(chance.NextSingle() - 0.5f, chance.NextSingle() - 0.5f) * 0.03f)
                * new Vector2(flip ? -1 : 1, 1) * size + at;
            var middle = (stroke.From + stroke.To) / 2;
            return Wound([Near(stroke.From - aside), Near(middle - aside), Near(stroke.To - aside), Near(stroke.To + way * half * 0.5f),
                Near(stroke.To + aside), Near(middle + aside),
                Near(stroke.From + aside), Near(stroke.From - way * half * 0.4f)]);
        })];
    }

    /// <summary>On both flanks, which stand upright at some x.</summary>
    public static Coach Marked(this Coach car, bool cross, float x, float z, float y, float size)
    {
        foreach (var stroke in Sign(cross, new(z, y), size, false)) car.Add("sign", Plate(stroke, x + 1, 3, 0));
        foreach (var stroke in Sign(cross, new(z, y), size, true)) car.Add("sign", Plate(stroke, x + 1, 3, 0).Mirror());
        return car;
    }

    /// <summary>On a side that leans, and on its twin to the left.</summary>
    public static Coach Marked(this Coach car, bool cross, Facet side, float z, float y, float size, float above = 0)
    {
        foreach (var stroke in Sign(cross, new(z, y), size, false)) car.Add("sign", side.Sheet(stroke, above, above + 3, 0));
        foreach (var stroke in Sign(cross, new(z, y), size, true)) car.Add("sign", side.Sheet(stroke, above, above + 3, 0).Mirror());
        return car;
    }

    /// <summary>On one wall seen from behind, at some z.</summary>
    public static Coach MarkedBehind(this Coach car, bool cross, float z, float x, float y, float size)
    {
        foreach (var stroke in Sign(cross, new(x, y), size, false)) car.Add("sign", Upright(stroke, z - 1, 3, 0));
        return car;
    }

    /// <summary>On any skin that drawings are bent onto.</summary>
    public static Coach Marked(this Coach car, bool cross, float z, float y, float size, Func<Shape, Shape> lay)
    {
        foreach (var stroke in Sign(cross, new(z, y), size, false)) car.Add("sign", lay(Plate(stroke, 0, 3, 0)));
        foreach (var stroke in Sign(cross, new(z, y), size, true)) car.Add("sign", lay(Plate(stroke, 0, 3, 0)).Mirror());
        return car;
    }
}
