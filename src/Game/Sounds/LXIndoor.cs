namespace Lorvex;

/// <summary>Is a place in a room? Asked for cells of 2 m and remembered for the scene.</summary>
public static class LXIndoor
{
    public const float Grid = 2;

    const float HighestCeiling = 10;
    const float FarthestWall = 16;
    const int Walls = 10;
    const int WallsOfARoom = 7;
    const int MostCells = 30_000;

    sealed class Memory
    {
        public readonly Dictionary<(int, int, int), bool> Cells = [];
    }

    static Memory Now => Scenes.Own<Memory>();

    public static bool At(Vector3 point)
    {
        var cells = Now.Cells;
        if (cells.Count > MostCells) cells.Clear();
        var cell = ((int)MathF.Floor(point.X / Grid), (int)MathF.Floor(point.Y / Grid), (int)MathF.Floor(point.Z / Grid));
        if (!cells.TryGetValue(cell, out var inside)) cells[cell] = inside = Probe(point);
        return inside;
    }

    static bool Probe(Vector3 point)
    {
        if (!Physics.Ray(point + new Vector3(0, 0.4f, 0), Vector3.UnitY, HighestCeiling, out _, LXLayers.Ground)) return false;
        var walls = 0;
        for (var i = 0; i < Walls; i++)
            if (Physics.Ray(point + new Vector3(0, 0.7f, 0), Rotations.Euler(0, 90 + i * 360f / Walls, 0).Forward, FarthestWall, out _,
                LXLayers.Ground))
                walls++;
        return walls >= WallsOfARoom;
    }
}
