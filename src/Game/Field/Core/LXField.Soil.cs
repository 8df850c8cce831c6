namespace Lorvex;

/// <summary>What the ground is made of at each of its nodes: the weights that its shader blends by.</summary>
public sealed partial class LXField
{
    /// <summary>Red is mud, green earth, blue stones; alpha is how dry it is.</summary>
    internal Vector4 GroundMix(float u, float v, float h)
    {
        var wide = Perlin.Noise(0.03f * u + 7.1f, 0.03f * v + 2.3f);
        var middle = Perlin.Noise(0.09f * u + 1.7f, 0.09f * v + 9.4f);
        var fine = Perlin.Noise(0.25f * u + 4.4f, 0.25f * v + 6.6f);

        // between the fronts everything is ploughed up by shells
        var torn = Clamp01(1 - MathF.Abs(u - Mid) / (0.22f * D));
        var rubble = 0.8f * Clamp01(4 * (middle - 0.45f)) + 0.5f * torn;
        var earth = Smooth.Step((wide - 0.35f) / 0.3f) * (1 - 0.6f * torn);
        var dirt = Clamp01(1.2f - earth - 0.6f * rubble) + 0.15f;

        // water gathers in what lies low, but not at the bottom of trenches, where people keep it out
        var depth = y0 - h;
        var pebbles = 0.7f * Clamp01((wide - 0.3f) / 0.2f) * Clamp01((fine - 0.72f) / 0.12f);
        var wet = depth > 2.6f ? 0 : MathF.Max(Clamp01((depth - 0.2f) / 0.9f), pebbles);
        var stones = depth > 0.4f ? MathF.Max(rubble, 1.2f * wet) : rubble;
        // under snow only what was dug is wet
        if (HRel != null) wet = MathF.Min(wet, Clamp01((HRel[NodeAt(u, v)] - h - 0.2f) / 0.9f));
        return new Vector4(Clamp01(dirt), Clamp01(earth), Clamp01(stones), 1 - wet);
    }

    /// <summary>As the GPU takes it; there is one for each node of the ground.</summary>
    internal readonly struct Soil(Vector4 mix, Vector2 growth, Vector2 paving = default)
    {
        readonly Half mud = (Half)mix.X, earth = (Half)mix.Y, stones = (Half)mix.Z, dry = (Half)mix.W, grass = (Half)growth.X,
            straw = (Half)growth.Y, street = (Half)paving.X, torn = (Half)paving.Y;

        public Vector4 Mix => new((float)mud, (float)earth, (float)stones, (float)dry);
        public Vector2 Growth => new((float)grass, (float)straw);
        public Vector2 Paving => new((float)street, (float)torn);
    }

    /// <summary>Empty where nobody sees it.</summary>
    Soil[] soils = [];

    /// <summary>Dark, damp, and nothing grows in it; no snow has fallen on it yet.</summary>
    static readonly Soil freshEarth = new(new(0.35f, 1, 0.1f, 0.8f), -Vector2.UnitX);

    /// <summary>What the ground's shader takes for a place where no water stands.</summary>
    const float RunsOff = 0.5f;

    /// <summary>The nodes of a window, both ends included.</summary>
    void Paint(int i0, int i1, int j0, int j1)
    {
        var ground = H!;
        for (var i = i0; i <= i1; i++)
            for (var j = j0; j <= j1; j++)
            {
                var node = ground.Index(i, j);
                soils[node] = IsFresh(node) ? freshEarth : SoilAt(uMin + Cell * i, vMin + Cell * j, ground[i, j]);
            }
    }

    /// <summary>Somebody dug here, or threw his earth here.</summary>
    bool IsFresh(int node) => H0 != null && MathF.Abs(H0[node] - H!.Heights[node]) > 0.03f;

    /// <summary>0..1: how much of the ground at a place, in cells, is fresh earth.</summary>
    internal float FreshAt(Vector2 at)
    {
        var i = Math.Clamp((int)at.X, 0, nu - 1);
        var j = Math.Clamp((int)at.Y, 0, nv - 1);
        return float.Lerp(float.Lerp(Node(i, j), Node(i + 1, j), at.X - i), float.Lerp(Node(i, j + 1), Node(i + 1, j + 1), at.X - i),
            at.Y - j);

        float Node(int i, int j) => IsFresh(H!.Index(i, j)) ? 1 : 0;
    }

    internal Soil SoilAt(float u, float v, float height)
    {
        var mix = GroundMix(u, v, height);
        var growth = Vector2.Zero;
        if (Plan.Cover != null) mix = CoverTint(mix, u, v, height, out growth);
        // what was cut into the land shows what lies below it
        var depth = LandAt(u, v) - height;
        if (depth > CutFrom) growth = new(0, -depth);
        // no puddles on the banks, nor on the way down into a trench
        if (Trenches.kitDist != null && Trenches.kitDist[NodeAt(u, v)] is < TrenchWorks.BankFoot and var away
            && (away > 0 || depth < WayDown)) mix.W += RunsOff;
        return new Soil(mix, growth, Settlement.PavingAt(new(u, v)));
    }

    /// <summary>Metres: where a trench is less deep, one goes down into it.</summary>
    const float WayDown = 0.7f;

    /// <summary>Metres below which somebody dug, or a shell did.</summary>
    const float CutFrom = 0.12f;

    /// <summary>The height of the land before anybody dug in it.</summary>
    float LandAt(float u, float v) => Trenches.kitH == null ? y0 - 0.4f : Trenches.Gpre(new(u, v));

    /// <summary>While the whole ground is painted: what covers each node. Every place is asked about from five sides.</summary>
    LandCover[]? covers;

    void CoverNodes()
    {
        if (Plan.Cover == null) return;
        var known = new LandCover[H!.Heights.Length];
        Parallel.For(0, nu + 1, i =>
        {
            for (var j = 0; j <= nv; j++) known[i * (nv + 1) + j] = Planting.CoverAt(uMin + Cell * i, vMin + Cell * j);
        });
        covers = known;
    }

    LandCover CoverAt(float u, float v) => covers == null ? Planting.CoverAt(u, v) : covers[NodeAt(u, v)];

    static readonly DetVec2[] SoftOffsets = [new(4, 0), new(-4, 0), new(0, 4), new(0, -4)];

    /// <summary>The same where something grows or was sown; also tells how much grass and straw stands there.</summary>
    internal Vector4 CoverTint(Vector4 c, float u, float v, float h, out Vector2 growth)
    {
        var here = CoverAt(u, v);
        var grass = here.Grass;
        var straw = here.Straw;
        var plow = here.Plow;
        var scorch = here.Scorch;
        foreach (var offset in SoftOffsets)
        {
            var near = CoverAt(u + offset.X, v + offset.Y);
            grass += near.Grass;
            straw += near.Straw;
            plow += near.Plow;
            scorch += near.Scorch;
        }
        // nothing grows in what was dug
        var open = 1 - Clamp01((y0 - h - 0.12f) / 0.3f);
        var ploughed = plow / 5 * open;
        scorch /= 5;
        c.X *= 1 - 0.65f * ploughed;
        c.Y += (1.25f - c.Y) * Clamp01(ploughed);
        c.Z = MathF.Max(c.Z * (1 - 0.7f * ploughed), scorch);
        c.W *= (1 - 0.18f * Clamp01(here.Rows * ploughed)) * (1 - 0.45f * scorch);
        growth = new Vector2(grass / 5 * open, straw / 5 * (1 - 0.4f * here.Rows) * open);
        return c;
    }
}
