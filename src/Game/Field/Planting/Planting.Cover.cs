namespace Lorvex;

/// <summary>What covers the open land, as far as people have left it: each map says which meadows and fields there are.</summary>
sealed partial class Planting
{
    internal LandCover CoverAt(float u, float v)
    {
        var cover = Settlement.InGarden(Field.Plan.Cover!(Field, u, v), u, v);
        var left = KitMudFactor(u, v) * (Trenches.scars == null ? 1 : 1 - Trenches.scars[Field.NodeAt(u, v)]);
        return left < 1 ? cover with { Grass = cover.Grass * left, Straw = cover.Straw * left, Plow = cover.Plow * left } : cover;
    }

    /// <summary>Boots and spades have left nothing growing beside a trench.</summary>
    float KitMudFactor(float u, float v) =>
        Trenches.kitDist == null ? 1 : Smooth.Step((Trenches.kitDist[Field.NodeAt(u, v)] - 3.5f) / 3);

    internal static float Rows(float along, float period) => Clamp01(1.5f * DetMath.Sin(2 * MathF.PI * along / period));
}
