/*
 * Plans a street of flats on one flank, with play equipment on a square and small houses behind.
 * PlanTown only fills lists and pads shared with the rest of Settlement. PlanVillage reads
 * townSide to leave out its hamlet on this flank, so the side must be set before that runs.
 */
namespace Lorvex;

/// <summary>The town beside a plain front: one street with a square.</summary>
sealed partial class Settlement
{
    internal void PlanTown()
    {
        var blocks = LXModels.City();
        if (blocks.Count == 0) return;
        townSide = Field.V.X >= 0 ? 1 : -1;
        var from = MathF.Max(Field.F0 + 14, Field.Mid - 50);
        var to = MathF.Min(Field.F1 - 14, Field.Mid + 50);
        var across = Flank * townSide;
        var square = new DetVec2(Field.F0 + (Field.F1 - Field.F0) * (townSide > 0 ? 0.55f : 0.45f), across);
        // Claimed before the houses, as MayBuild tests these circles: one of radius 10 stays 0.8 *
        // 13 + 0.8 * 10 + 1 = 19.4 m from the middle.
        housePads.Add((square.X, square.Y, 13));
        DetVec2[] street = [new(from, across), new(to, across)];
        for (var side = -1; side <= 1; side += 2)
            LineStreet(new Lane(street, side, 0, to - from, blocks) { Setback = 6, First = side > 0 ? 5 : 0 }, town);

        DetVec2[] playground = [new(-7, 9), new(-1.5f, 10.5f), new(4.5f, 9), new(-6, 14.5f), new(1, 15.5f), new(7, 14), new(-7, -9),
            new(-1, -10.5f), new(5, -9), new(0, -15)];
        // Zip stops at the shorter list, so an eleventh toy would be dropped.
        foreach (var (toy, at) in LXModels.Play().Zip(playground))
            town.Add(new Plot(toy, square + new DetVec2(at.X, at.Y * townSide), new DetVec2(1, 0).Turned(360 * Draw()))
            {
                OnGround = true,
            });

        // small houses behind the flats, looking at them
        LineStreet(new Lane([new(from, 163 * townSide), new(to, 163 * townSide)], townSide, 0, to - from,
            houses) { Setback = 2, Gap = 4, GapMore = 5, First = 3 }, village);
        // After the houses, because AddThing refuses lamps close to walls.
        PlacePoles(street, 5.2f * townSide, "lamp_post");
        Log.Info($"[LX] champ de tranchées : ville de {town.Count} immeubles et jeux, {village.Count} maisons autour "
            + $"(côté {(townSide > 0 ? "+" : "-")}V)");
    }
}
