namespace Lorvex;

/// <summary>The trees of Hostomel keep off its concrete.</summary>
sealed partial class Planting
{
    internal void HostoTreeSpots(List<DetVec2> spots)
    {
        spots.Clear();
        foreach (var (width, line) in Settlement.HostoBelts)
            for (var (s, length) = (0f, LXField.LengthOf(line)); s <= length; s += 2.2f)
            {
                var place = LXField.Along(line, s, out var dir);
                for (var i = 0; i < 2; i++)
                {
                    var tree = place + LXField.North(dir) * (width * (2 * Field.Draw() - 1)) + dir * (2 * Field.Draw() - 1);
                    if (!Field.Settlement.OnRoad(tree.X, tree.Y, 1.5f) && !Field.Settlement.OnConcrete(tree, 3)) spots.Add(tree);
                }
            }

        // woods beyond the runway
        for (var i = 0; i < 5200; i++)
        {
            var tree = new DetVec2(420 + 1280 * Field.Draw(), float.Lerp(Field.vMin + 18, -150, Field.Draw()));
            if (Perlin.Noise(tree.X * 0.012f + 4.1f, tree.Y * 0.012f + 9.3f) < 0.38f || Field.Settlement.OnRoad(tree.X, tree.Y, 2)
                || Field.Settlement.OnConcrete(tree, 4)
                || Field.Settlement.NearHouse(tree.X, tree.Y, 2) || Field.InTrench(Field.World(tree.X, tree.Y, 0), 2)) continue;
            spots.Add(tree);
        }
        for (var i = 0; i < 70; i++)
        {
            var grove = new DetVec2(300 + 1500 * Field.Draw(), 150 + (Field.vMax - 170) * Field.Draw());
            for (var count = 4 + Field.rng.Next(6); count > 0; count--)
            {
                var tree = grove + new DetVec2(14 * Field.Draw() - 7, 14 * Field.Draw() - 7);
                if (!Field.Settlement.OnRoad(tree.X, tree.Y, 1.5f) && !Field.Settlement.OnConcrete(tree, 3)
                    && !Field.Settlement.NearHouse(tree.X, tree.Y, 1.5f) && !Settlement.InPoly(Settlement.MilTown, tree))
                    spots.Add(tree);
            }
        }

        // gardens
        foreach (var (pu, pv, radius) in Field.Settlement.housePads)
            for (var i = 0; i < 3 && pu <= 330 && radius <= 12; i++)
            {
                var angle = 2 * MathF.PI * Field.Draw();
                var away = radius + 4 + 7 * Field.Draw();
                var tree = new DetVec2(pu + away * DetMath.Cos(angle), pv + away * DetMath.Sin(angle));
                if (!Field.Settlement.OnRoad(tree.X, tree.Y, 1.5f) && !Field.Settlement.NearHouse(tree.X, tree.Y, 1)) spots.Add(tree);
            }
        BorderRows(spots, 3);
    }
}
