/*
 * Picks the places for trees and the cover of the ground. HostoTreeSpots refills the caller's list
 * with belts, woods, groves and gardens in turn, dropping random places too near to roads,
 * concrete or houses. These tests and the garden loop read what HostoPlan has laid, so the plan
 * must come first. HostoField stands apart: it works from the point, noise and the map's limits
 * alone.
 */
namespace Lorvex;

/// <summary>What grows around the airfield, and keeps off its concrete.</summary>
sealed partial class Hostomel
{
    public void HostoTreeSpots(List<DetVec2> spots)
    {
        spots.Clear();
        foreach (var (width, line) in HostoBelts)
            for (var (s, length) = (0f, LXField.LengthOf(line)); s <= length; s += 2.2f)
            {
                var place = LXField.Along(line, s, out var dir);
                for (var i = 0; i < 2; i++)
                {
                    // Width is half the belt, so a 6 m entry scatters trees up to 6 m to either
                    // side, and up to 1 m along it.
                    var tree = place + LXField.North(dir) * (width * (2 * Draw() - 1)) + dir * (2 * Draw() - 1);
                    if (!Settlement.OnRoad(tree.X, tree.Y, 1.5f) && !OnConcrete(tree, 3)) spots.Add(tree);
                }
            }

        // woods beyond the runway
        for (var i = 0; i < 5200; i++)
        {
            var tree = new DetVec2(420 + 1280 * Draw(), float.Lerp(Field.vMin + 18, -150, Draw()));
            if (Perlin.Noise(tree.X * 0.012f + 4.1f, tree.Y * 0.012f + 9.3f) < 0.38f || Settlement.OnRoad(tree.X, tree.Y, 2)
                || OnConcrete(tree, 4)
                || Settlement.NearHouse(tree.X, tree.Y, 2) || Field.InTrench(Field.World(tree.X, tree.Y, 0), 2)) continue;
            spots.Add(tree);
        }
        for (var i = 0; i < 70; i++)
        {
            // The centre's v runs from 150 to vMax - 20, and each grove tries 4 to 9 trees within
            // 7 m of it on either axis.
            var grove = new DetVec2(300 + 1500 * Draw(), 150 + (Field.vMax - 170) * Draw());
            for (var count = 4 + Field.rng.Next(6); count > 0; count--)
            {
                var tree = grove + new DetVec2(14 * Draw() - 7, 14 * Draw() - 7);
                if (!Settlement.OnRoad(tree.X, tree.Y, 1.5f) && !OnConcrete(tree, 3)
                    && !Settlement.NearHouse(tree.X, tree.Y, 1.5f) && !Settlement.InPoly(MilTown, tree))
                    spots.Add(tree);
            }
        }

        // gardens
        foreach (var (pu, pv, radius) in Settlement.housePads)
            for (var i = 0; i < 3 && pu <= 330 && radius <= 12; i++)
            {
                // Only pads up to u 330 and 12 m in radius get here, which leaves out the
                // airport's landmarks that LayAirfield put in the same list.
                var angle = 2 * MathF.PI * Draw();
                var away = radius + 4 + 7 * Draw();
                var tree = new DetVec2(pu + away * DetMath.Cos(angle), pv + away * DetMath.Sin(angle));
                if (!Settlement.OnRoad(tree.X, tree.Y, 1.5f) && !Settlement.NearHouse(tree.X, tree.Y, 1)) spots.Add(tree);
            }
        Planting.BorderRows(spots, 3);
    }

    /// <summary>Mown around the runway, ploughed behind the road as far as the map reaches, steppe elsewhere.</summary>
    public static LandCover HostoField(LXField field, float u, float v)
    {
        var n = Perlin.Noise(0.05f * u + 21.3f, 0.05f * v + 7.9f);
        // The first match wins: at u 100, v -200 the second case applies although u is below 330.
        return v is > -120 and < 140 && u is > 520 and < 1700 ? new(0.55f + 0.25f * n, 0.25f)
            : v < -140 ? new(0.8f, 0.15f * n)
            : u < 330 ? new(0.6f + 0.25f * n)
            : u > 650 && v > 250 && u < field.uMax && v < field.vMax ? new(0.1f, 0, 0.75f, Planting.Rows(v, 3.2f))
            : new(0.7f, 0.35f + 0.3f * n);
    }
}
