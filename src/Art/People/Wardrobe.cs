using System.Collections.Concurrent;

namespace Lorvex.Art;

/// <summary>Makes each of the <see cref="Clothes"/> once, in three degrees of detail, and lays them out on their textures.</summary>
static class Wardrobe
{
    public const int SheetSize = 1024;
    public const int Levels = 3;

    /// <summary>Share of the triangles that is left at each distance.</summary>
    static readonly float[] shares = [1, 0.36f, 0.11f];

    static readonly ConcurrentDictionary<string, Lazy<Sheet>> sheets = new();
    static readonly ConcurrentDictionary<string, Lazy<Shape[]>> shapes = new();

    /// <summary>The texture's layout with everything on it.</summary>
    public static Sheet SheetOf(string name) => sheets.GetOrAdd(name, _ => new(() =>
    {
        var mine = Clothes.All.Values.Where(piece => piece.Sheet == name).ToArray();
        Parallel.ForEach(mine, piece => ShapesOf(piece));
        var sheet = new Sheet(SheetSize);
        foreach (var piece in mine)
            if (piece.Like == null) sheet.Add(new(piece.Name, ShapesOf(piece)[0], piece.Cut, piece.Form, piece.Room));
        sheet.Pack();
        foreach (var piece in mine)
            for (var level = piece.Like == null ? 1 : 0; level < Levels; level++)
                sheet.Lay(piece.Like ?? piece.Name, ShapesOf(piece)[level], piece.Cut);
        return sheet;
    })).Value;

    static Shape[] ShapesOf(Piece piece) => shapes.GetOrAdd(piece.Name, _ => new(() =>
    {
        var levels = new Shape[Levels];
        levels[0] = piece.Make();
        for (var level = 1; level < Levels; level++)
        {
            levels[level] = levels[level - 1].Copy();
            var count = (int)(levels[0].TriangleCount * shares[level]);
            // corners were doubled for hard edges: shared again before anything is taken away
            levels[level].Change(corner => corner with { Marks = level == 1 ? corner.Marks : 0 }).Weld()
                .Simplify(Math.Max(count, 12)).Smooth(75);
        }
        return levels;
    })).Value;

    /// <summary>For when all is made: this is large.</summary>
    public static void PutAway()
    {
        sheets.Clear();
        shapes.Clear();
    }

    /// <summary>A piece with its place on the texture; of twins both.</summary>
    public static Shape Of(string name, int level)
    {
        var piece = Clothes.All[name];
        SheetOf(piece.Sheet);
        var shape = ShapesOf(piece)[level].Copy();
        return piece.Twin ? shape.Add(shape.Copy().Mirror()) : shape;
    }
}
