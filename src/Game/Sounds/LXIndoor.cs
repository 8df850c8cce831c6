namespace Lorvex;

/// <summary>Is a place in a room, and how large is it? Asked for cells of 2 m and remembered for the scene.</summary>
public static class LXIndoor
{
    public const float Grid = 2;

    const float HighestCeiling = 10;
    const float FarthestWall = 16;
    const int Walls = 10;
    const int WallsOfARoom = 7;
    const int MostCells = 30_000;

    /// <summary>Height of the ceiling in the world, and how far the walls are on average.</summary>
    public readonly record struct Space(bool Inside, float Ceiling, float Size);

    sealed class Memory
    {
        public readonly Dictionary<(int, int, int), Space> Cells = [];
    }

    static Memory Now => Scenes.Own<Memory>();

    public static Space At(Vector3 point)
    {
        var cells = Now.Cells;
        if (cells.Count > MostCells) cells.Clear();
        var cell = ((int)MathF.Floor(point.X / Grid), (int)MathF.Floor(point.Y / Grid), (int)MathF.Floor(point.Z / Grid));
        if (!cells.TryGetValue(cell, out var space)) cells[cell] = space = Probe(point);
        return space;
    }

    public static Space Probe(Vector3 point)
    {
        if (!Physics.Ray(point + new Vector3(0, 0.4f, 0), Vector3.UnitY, HighestCeiling, out var ceiling, LXLayers.Ground)) return default;
        var walls = 0;
        var size = 0f;
        for (var i = 0; i < Walls; i++)
        {
            var met = Physics.Ray(point + new Vector3(0, 0.7f, 0), Rotations.Euler(0, 90 + i * 360f / Walls, 0).Forward,
                FarthestWall, out var wall, LXLayers.Ground);
            if (met) walls++;
            size += met ? wall.Distance : FarthestWall;
        }
        return new(walls >= WallsOfARoom, ceiling.Point.Y, size / Walls);
    }
}
