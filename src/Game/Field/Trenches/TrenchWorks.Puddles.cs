namespace Lorvex;

/// <summary>Rain stands in old shell holes.</summary>
sealed partial class TrenchWorks
{
    /// <summary>Where each crater is deepest, and how far it reaches.</summary>
    public readonly List<(DetVec2 At, float Radius, float Depth)> craters = [];

    /// <summary>Where water stands: the middle of its surface.</summary>
    internal List<(Vector3 At, float Radius)> Pools { get; } = [];

    public void FillCraters()
    {
        if (Headless || craters.Count == 0) return;
        const int around = 20;
        var random = new Random(7730);
        var (positions, depths, corners) = (new List<Vector3>(), new List<Vector4>(), new List<int>());
        foreach (var (at, radius, depth) in craters)
        {
            // some have dried out, and some were filled in or dug away
            var full = 0.1f + 0.45f * Draw(random);
            var level = y0 - depth * (1 - full);
            if (full < 0.2f || MathF.Abs(HeightAt(at.X, at.Y) - (y0 - depth)) > 0.25f) continue;

            // the water ends where the bowl rises out of it; a little under the ground, so that no edge shows
            var reach = radius * MathF.Sqrt(full) * 1.15f;
            Pools.Add((World(at.X, at.Y, level), reach));
            var first = positions.Count;
            positions.Add(World(at.X, at.Y, level));
            depths.Add(new Vector4(depth * full, 0, 0, 1));
            for (var i = 0; i < around; i++)
            {
                var (sin, cos) = MathF.SinCos(i * MathF.Tau / around);
                positions.Add(World(at.X + reach * cos, at.Y + reach * sin, level));
                depths.Add(Vector4.UnitW);
                var (a, b) = (first + 1 + i, first + 1 + (i + 1) % around);
                corners.AddRange(Vector3.Cross(V, U).Y > 0 ? [first, b, a] : [first, a, b]);
            }
        }
        var water = new Mesh { Name = "LX puddles", Positions = [.. positions], Colors = [.. depths], Parts = [[.. corners]] };
        water.RecalculateNormals();
        water.Changed();
        var surface = new Material("Lorvex/Water") { Name = "LX water" };
        Field.MeshObject(water, surface);
    }
}
