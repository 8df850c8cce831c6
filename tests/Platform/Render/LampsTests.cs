/*
 * Throws random lamps and places within their reach at the grid of light cells. For each place
 * that is in the picture it works out the cell in the same way as the shader, then asks
 * Lamps.FindCells for the lamp's cells and expects that one among them. The arithmetic here and in
 * the shader must therefore change together.
 */
namespace Lorvex.Tests;

public class LampsTests
{
    /// <summary>Else there would be an edge in its light. With and without perspective.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(0)]
    public void EveryPlaceThatALampReachesKnowsIt(float perspective)
    {
        // A fixed seed gives the same lamps in each run, so a failure can be repeated.
        var random = new Random(3);
        float Some(float most) => (random.NextSingle() * 2 - 1) * most;
        var eye = new Matrix4x4 { M11 = perspective > 0 ? 0.8f : 0.05f, M22 = perspective > 0 ? 1.4f : 0.09f, M34 = perspective };
        var reached = 0;
        for (var i = 0; i < 20_000; i++)
        {
            var lamp = new Vector3(Some(20), Some(10), Some(30));
            var range = 0.5f + 8 * random.NextSingle();
            var place = lamp + Vector3.Normalize(new Vector3(Some(1), Some(1), Some(1))) * range * random.NextSingle();
            // as Shaders/Lamps.glsl finds its cell
            var depth = perspective > 0 ? place.Z : 1;
            var (x, y) = (place.X * eye.M11 / depth, place.Y * eye.M22 / depth);
            if (place.Z < 0.05f || MathF.Abs(x) >= 1 || MathF.Abs(y) >= 1) continue;
            // Slices grow with distance: each doubling of the depth beyond Nearest adds
            // SlicesPerDoubling of them, and whatever is nearer falls into slice 0. Without
            // perspective there is one slice.
            var slice = perspective > 0 ? (int)(MathF.Log2(MathF.Max(depth / Lamps.Nearest, 1)) * Lamps.SlicesPerDoubling) : 0;
            // Cells are counted across first, then up, then by slice. The test above keeps x and y
            // strictly between -1 and 1, so neither index can leave its row or column.
            var cell = (int)((x + 1) / 2 * Lamps.Across) + Lamps.Across * ((int)((y + 1) / 2 * Lamps.Up) + Lamps.Up * slice);

            // The list is shared and static. Without this, an entry of an earlier lamp could
            // satisfy the check.
            Lamps.entries.Clear();
            Lamps.FindCells(0, lamp, range, eye);
            Assert.Contains(Lamps.entries, entry => entry.Cell == cell);
            reached++;
        }
        // Places outside the picture are skipped, so this makes sure that enough of them were
        // really compared.
        Assert.InRange(reached, 5000, 20_000);
    }
}
