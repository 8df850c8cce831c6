namespace Lorvex;

/// <summary>What covers the open land of each map: meadows, stubble, ploughed fields, burnt ground.</summary>
sealed partial class Planting
{
    internal LandCover StripField(float u, float v)
    {
        var cover = Field.Settlement.InGarden(Field.Plan.Cover!(Field, u, v), u, v);
        var left = KitMudFactor(u, v) * (Field.Trenches.scars == null ? 1 : 1 - Field.Trenches.scars[Field.NodeAt(u, v)]);
        return left < 1 ? cover with { Grass = cover.Grass * left, Straw = cover.Straw * left, Plow = cover.Plow * left } : cover;
    }

    /// <summary>Boots and spades have left nothing growing beside a trench.</summary>
    float KitMudFactor(float u, float v) =>
        Field.Trenches.kitDist == null ? 1 : Smooth.Step((Field.Trenches.kitDist[Field.NodeAt(u, v)] - 3.5f) / 3);

    internal static float Rows(float along, float period) => Clamp01(1.5f * DetMath.Sin(2 * MathF.PI * along / period));

    internal LandCover AndriivkaField(float u, float v)
    {
        // no border between two fields is straight
        var uu = u + 9 * (Perlin.Noise(0.031f * v + 3.3f, 1.7f) - 0.5f);
        var vv = v + 7 * (Perlin.Noise(0.027f * u + 8.1f, 4.2f) - 0.5f);
        var d = Perlin.Noise(0.06f * u + 11.3f, 0.06f * v + 5.9f);
        LandCover cover;
        if (vv > 21)
            cover = uu < 150 ? new(0.55f + 0.3f * d)
                : vv > 110 ? new(0.75f, 0.35f + 0.35f * d)
                : uu < 330 ? new(0.08f * d, 0, 0.85f, Rows(u, 3.2f))
                : uu < 546 ? new(0.3f, 0.85f, 0, Rows(u, 3.2f))
                : new(0.85f, 0.2f * d);
        else if (vv >= -22) cover = new(0.1f + 0.35f * d, 0.25f);
        else
            cover = uu < 250 ? new(0.7f, 0.45f * d)
                : vv < -68 ? new(0.25f, 0.8f, 0, Rows(v, 3.2f))
                : uu < 650 ? new(0.12f, 0.2f, 0.5f, Rows(v, 2.4f))
                : new(0.06f, 0, 0.85f, Rows(v, 3.2f));

        var road = MathF.Abs(v - 8);
        if (road < 30) cover = cover with { Grass = cover.Grass * (0.45f + 0.55f * road / 30) };
        var burnt = 0f;
        foreach (var wreck in Field.Settlement.stripWrecks)
            if (wreck.Burnt)
                burnt = MathF.Max(burnt, 1 - DetVec2.Distance(new(u, v), wreck.At) / 8);
        return burnt <= 0 ? cover : cover with { Grass = cover.Grass * (1 - burnt), Straw = cover.Straw * (1 - burnt), Scorch = burnt };
    }

    /// <summary>Mown around the runway, ploughed behind the road as far as the map reaches, steppe elsewhere.</summary>
    internal LandCover HostoField(float u, float v)
    {
        var n = Perlin.Noise(0.05f * u + 21.3f, 0.05f * v + 7.9f);
        return v is > -120 and < 140 && u is > 520 and < 1700 ? new(0.55f + 0.25f * n, 0.25f)
            : v < -140 ? new(0.8f, 0.15f * n)
            : u < 330 ? new(0.6f + 0.25f * n)
            : u > 650 && v > 250 && u < Field.uMax && v < Field.vMax ? new(0.1f, 0, 0.75f, Rows(v, 3.2f))
            : new(0.7f, 0.35f + 0.3f * n);
    }

    internal LandCover MarniField(float u, float v)
    {
        var p1 = Perlin.Noise(0.05f * u + 2.1f, 0.05f * v + 7.7f);
        var p2 = Perlin.Noise(0.017f * u + 5.3f, 0.017f * v + 1.9f);
        var middle = Clamp01(1 - MathF.Abs(u - Field.Mid) / (0.2f * Field.D));
        var trodden = MathF.Abs(u - Field.Mid) < 4;
        return new((0.6f + 0.32f * p1) * (1 - 0.4f * middle) * (trodden ? 0.35f : 1),
            0.6f * Clamp01(1.8f * (p2 - 0.5f)) * (trodden ? 0.5f : 1));
    }

    internal LandCover SerebField(float u, float v)
    {
        var q1 = Perlin.Noise(0.06f * u + 4.3f, 0.06f * v + 9.1f);
        var q2 = Perlin.Noise(0.02f * u + 1.7f, 0.02f * v + 6.6f);
        var q3 = Perlin.Noise(0.035f * u + 8.2f, 0.035f * v + 3.4f);
        var middle = Clamp01(1 - MathF.Abs(u - Field.Mid) / 40);
        return new((0.06f + 0.16f * Clamp01(2.5f * (q1 - 0.55f))) * (1 - 0.7f * middle), (0.18f + 0.3f * q2) * (1 - 0.5f * middle),
            Scorch: Clamp01(0.5f + 0.45f * q3 + 0.2f * middle));
    }
}
