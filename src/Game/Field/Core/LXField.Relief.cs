namespace Lorvex;

/// <summary>The rise and fall of the land before anyone dug in it, and the lines of a front that no plan draws better.</summary>
public sealed partial class LXField
{
    /// <summary>The ground right after <see cref="Relief"/>, where winter needs to know what lies deeper.</summary>
    float[]? HRel;

    void Relief()
    {
        var ground = new HeightGrid(nu + 1, nv + 1, Cell, World(uMin, vMin, 0), U, V);
        var o1 = 10 * (float)rng.NextDouble();
        var o2 = 10 * (float)rng.NextDouble();
        Parallel.For(0, nu + 1, i =>
        {
            var u = uMin + Cell * i;
            for (var j = 0; j <= nv; j++)
            {
                var v = vMin + Cell * j;
                var wide = Perlin.Noise(o1 + 0.02f * u, o2 + 0.02f * v) - 0.5f;
                var fine = Perlin.Noise(o2 + 0.09f * u, o1 + 0.09f * v) - 0.5f;
                var height = y0 + (wide * 0.7f + fine * 0.18f) * Plan.Relief(this, u, v);

                // at its edge the field meets the land around it
                var inward = MathF.Min(MathF.Min(u - uMin, uMax - u), MathF.Min(v - vMin, vMax - v));
                ground[i, j] = y0 + Smooth.Step(inward / 26) * (height - y0);
            }
        });
        ground.Changed();
        H = ground;
        if (!Headless && LXWinter.On()) HRel = [.. ground.Heights];
    }

    internal float LevelAtFieldPoints(float u, float v) => MathF.Min(Flat(u, v, 0), Flat(u, v, D));

    /// <summary>0 around a field point, where people arrive; 1 from 22 m on.</summary>
    float Flat(float u, float v, float bu) => Clamp01((new DetVec2(u - bu, v).Length - 10) / 12);

    /// <summary>The build's next chance, 0 to 1.</summary>
    internal float Draw() => Draw(rng);

    internal static float Draw(Random random) => (float)random.NextDouble();
}
