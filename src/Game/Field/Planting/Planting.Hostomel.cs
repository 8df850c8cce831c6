namespace Lorvex;

/// <summary>The trees of Hostomel keep off its concrete.</summary>
sealed partial class Planting
{
    internal void HostoTreeSpots(List<DetVec2> spots)
    {
        spots.Clear();
        foreach (var (width, line) in Settlement.HostoBelts)
            for (var (s, length) = (0f, LengthOf(line)); s <= length; s += 2.2f)
            {
                var place = Along(line, s, out var dir);
                for (var i = 0; i < 2; i++)
                {
                    var tree = place + North(dir) * (width * (2 * Draw() - 1)) + dir * (2 * Draw() - 1);
                    if (!Settlement.OnRoad(tree.X, tree.Y, 1.5f) && !Settlement.OnConcrete(tree, 3)) spots.Add(tree);
                }
            }

        // a few have come up beside the runway since nobody cuts the grass
        for (var i = 0; i < 56; i++)
        {
            var along = 790 + 890 * Draw();
            var across = Draw();
            var first = new DetVec2(along, across < 0.6f ? 32 + 100 * across : -182 + 100 * across);
            for (var count = 1 + Field.rng.Next(4); count > 0; count--)
            {
                var tree = first + new DetVec2(9 * Draw() - 4.5f, 9 * Draw() - 4.5f);
                if (!Settlement.OnConcrete(tree, 4) && !InTrench(World(tree.X, tree.Y, 0), 2)) spots.Add(tree);
            }
        }

        // woods beyond the runway
        for (var i = 0; i < 5000; i++)
        {
            var tree = new DetVec2(420 + 1280 * Draw(), vMin + 18 + (-168 - vMin) * Draw());
            if (Perlin.Noise(tree.X * 0.012f + 4.1f, tree.Y * 0.012f + 9.3f) < 0.38f || Settlement.OnRoad(tree.X, tree.Y, 2)
                || Settlement.OnConcrete(tree, 4)
                || Settlement.NearHouse(tree.X, tree.Y, 2) || InTrench(World(tree.X, tree.Y, 0), 2)) continue;
            spots.Add(tree);
        }
        for (var i = 0; i < 70; i++)
        {
            var grove = new DetVec2(300 + 1500 * Draw(), 150 + (vMax - 170) * Draw());
            for (var count = 4 + Field.rng.Next(6); count > 0; count--)
            {
                var tree = grove + new DetVec2(14 * Draw() - 7, 14 * Draw() - 7);
                if (!Settlement.OnRoad(tree.X, tree.Y, 1.5f) && !Settlement.OnConcrete(tree, 3)
                    && !Settlement.NearHouse(tree.X, tree.Y, 1.5f) && !Settlement.InPoly(Settlement.MilTown, tree))
                    spots.Add(tree);
            }
        }

        // gardens
        foreach (var (pu, pv, radius) in Settlement.housePads)
            for (var i = 0; i < 3 && pu <= 330 && radius <= 12; i++)
            {
                var angle = 2 * MathF.PI * Draw();
                var away = radius + 4 + 7 * Draw();
                var tree = new DetVec2(pu + away * DetMath.Cos(angle), pv + away * DetMath.Sin(angle));
                if (!Settlement.OnRoad(tree.X, tree.Y, 1.5f) && !Settlement.NearHouse(tree.X, tree.Y, 1)) spots.Add(tree);
            }
        BorderRows(spots, 3);
    }
}
