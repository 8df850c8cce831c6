namespace Lorvex.Art;

/// <summary>What one walks on: trodden mud, ploughed earth, stony mud and a meadow after the winter.</summary>
static class Grounds
{
    /// <summary>Metres that one repeat covers, as the ground's shader lays it.</summary>
    const float Tile = 3.5f;

    static readonly Vector3 Black = Paints.Hex(0x2A221C), Earth = Paints.Hex(0x46392D), Clay = Paints.Hex(0x5E4E3C),
        Straw = Paints.Hex(0xA8905C), OldStraw = Paints.Hex(0x7A6845);

    /// <summary>Grass that lay under snow all winter has lost its yellow.</summary>
    static readonly Vector3[] matted = [Paints.Hex(0x85775A), Paints.Hex(0x7B6E51), Paints.Hex(0x8F8262), Paints.Hex(0x73674E),
        Paints.Hex(0x887C63), Paints.Hex(0x6F674C)];

    [Recipes]
    static IEnumerable<Recipe> All() =>
    [
        new("Lorvex/Ground/ground_a", Trodden, 3), new("Lorvex/Ground/ground_b", Ploughed, 3), new("Lorvex/Ground/ground_c", Stony, 4),
        new("Lorvex/Ground/ground_d", Meadow, 4),
        new("Lorvex/Ground/asphalt", Asphalt, 3), new("Lorvex/Ground/slabs", Slabs, 3),
    ];

    /// <summary>Boots went over it wet, and over the edges of older steps.</summary>
    static void Trodden(Work work) => new Soil(Tile, 3).Form((u, v) =>
    {
        var soft = Noise.Hills(u * 13, v * 13, 13, 2);
        var hills = Noise.Rough(u * 4, v * 4, 5, 4, 3);
        var grain = Noise.Rough(u * 60, v * 60, 4, 60, 9);
        return (Paints.Mix(Black, Clay, 0.42f + hills * 0.55f + soft * 0.12f + grain * 0.4f),
            hills * 0.05f + soft * 0.006f + grain * 0.007f);
    }).Stones(900, 0.008f, 0.06f, 0.5f, 0.7f, Earth, Black * 1.2f).Steps(120, 0.012f).Stones(
        4500, 0.003f, 0.022f, 0.4f, 0.6f, Earth, Clay, Black, Earth * 0.85f)
        .Straws(420, 0.03f, 0.12f, 0.003f, 0, OldStraw, OldStraw * 0.7f, Earth).Save(work);

    /// <summary>Turned over in autumn, broken up by frost.</summary>
    static void Ploughed(Work work) => new Soil(Tile, 5).Form((u, v) =>
    {
        var hills = Noise.Rough(u * 7, v * 7, 5, 7, 1);
        var grain = Noise.Rough(u * 70, v * 70, 3, 70, 8);
        return (Paints.Mix(Black, Earth, 0.45f + hills * 0.6f + grain * 0.4f), hills * 0.05f + grain * 0.006f);
    }).Stones(900, 0.03f, 0.13f, 0.5f, 0.8f, Earth * 0.9f, Black * 1.15f, Earth).Stones(
        9000, 0.005f, 0.035f, 0.35f, 0.7f, Earth, Earth * 0.85f, Black * 1.15f, Paints.Mix(Earth, Clay, 0.4f))
        .Stones(9000, 0.003f, 0.01f, 0.2f, 0.4f, Earth, Clay * 0.9f, Black * 1.2f)
        .Straws(500, 0.04f, 0.2f, 0.0035f, 0, OldStraw, Straw, Earth).Save(work);

    /// <summary>Gravel, chips of brick and lumps of concrete, washed out of the mud.</summary>
    static void Stony(Work work) => new Soil(Tile, 7).Form((u, v) =>
    {
        var hills = Noise.Rough(u * 6, v * 6, 5, 6, 11);
        var grain = Noise.Rough(u * 64, v * 64, 3, 64, 12);
        return (Paints.Mix(Black, Clay, 0.45f + hills * 0.7f + grain * 0.35f), hills * 0.03f + grain * 0.006f);
    }).Stones(9000, 0.004f, 0.04f, 0.45f, 0.3f, Paints.Hex(0x4F4A42), Paints.Hex(0x5A5348), Paints.Hex(0x484138),
        Paints.Hex(0x605848), Paints.Hex(0x52473A), Paints.Hex(0x443E36), Paints.Hex(0x513B31))
        .Stones(24000, 0.002f, 0.008f, 0.3f, 0, Paints.Hex(0x4F4A40), Clay * 0.85f, Earth, Paints.Hex(0x565044))
        .Straws(260, 0.03f, 0.12f, 0.003f, 0, OldStraw, Earth).Save(work);

    /// <summary>Last year's grass, pressed flat by snow into one dense hide, with the first green in it.</summary>
    static void Meadow(Work work) => new Soil(Tile, 9).Form((u, v) =>
    {
        var hills = Noise.Rough(u * 6, v * 6, 4, 6, 21);
        var thatch = Noise.Rough(u * 36, v * 36, 3, 36, 22);
        return (matted[0] * (0.85f + hills * 0.5f + thatch * 0.4f), hills * 0.03f + thatch * 0.004f);
    }).Straws(20000, 0.05f, 0.16f, 0.003f, 0.6f, [.. matted.Select(static straw => straw * 0.92f)])
        .Leaves(60, 0.03f, 0.06f, Paints.Hex(0x64503A), Paints.Hex(0x54442F))
        .Straws(26000, 0.05f, 0.18f, 0.0025f, 0.65f, matted)
        .Straws(4000, 0.03f, 0.08f, 0.003f, 0.4f, Paints.Hex(0x666A45), Paints.Hex(0x5C6040), Paints.Hex(0x72704C))
        .Straws(2500, 0.06f, 0.2f, 0.0025f, 0.6f, Paints.Hex(0x9C9070), Paints.Hex(0x968767)).Save(work, 0.3f, even: 0.4f, relief: 0.3f);

    /// <summary>Fine grains in two layers that lie askew: one alone looks woven.</summary>
    static float Grain(float u, float v, int seed) =>
        0.7f * (Noise.Rough(u * 80, v * 80, 3, 80, seed) + Noise.Rough((2 * u + v) * 40, (2 * v - u) * 40, 3, 40, seed + 50));

    /// <summary>What is hard breaks into plates: 1 in the cracks between them.</summary>
    static float Crack(float u, float v, int plates, int seed)
    {
        var (x, y) = (u * plates, v * plates);
        var aside = Noise.Rough(x * 2, y * 2, 4, plates * 2, seed);
        var along = Noise.Rough(x * 2, y * 2, 4, plates * 2, seed + 50);
        return 1 - Paints.Smooth(0.004f, 0.0035f * plates, Noise.Cells(x + aside * 0.35f, y + along * 0.35f, plates, seed).Gap);
    }

    /// <summary>Laid forty years ago, mended in patches, cracked by frost and tracks.</summary>
    static void Asphalt(Work work) => new Soil(Tile, 11).Form((u, v) =>
    {
        var wear = Noise.Rough(u * 5, v * 5, 4, 5, 31);
        var grain = Grain(u, v, 32);
        var patch = Paints.Smooth(0.08f, 0.1f, Noise.Rough(u * 3, v * 3, 2, 3, 33));
        // plates as long as an arm; where the ground below gave way, they broke once more
        var weak = Noise.Rough(u * 3, v * 3, 2, 3, 35);
        var crack = weak < -0.12f ? 0 : Crack(u, v, 5, 34) * Paints.Smooth(-0.12f, 0.1f, weak);
        if (weak > 0.16f) crack = MathF.Max(crack, Crack(u, v, 22, 36) * Paints.Smooth(0.16f, 0.3f, weak));
        var color = Paints.Mix(Paints.Hex(0x5B5954), Paints.Hex(0x474541), patch) * (1 + wear * 0.35f + grain * 0.45f);
        return (Paints.Mix(color, Black, 0.8f * crack), wear * 0.008f + grain * 0.004f + patch * 0.004f - crack * 0.012f);
    }).Stones(16000, 0.002f, 0.009f, 0.25f, 0, Paints.Hex(0x6C6963), Paints.Hex(0x55534E), Paints.Hex(0x79756D), Paints.Hex(0x45433F))
        .Stones(260, 0.006f, 0.03f, 0.5f, 0.2f, Paints.Hex(0x7A7267), Paints.Hex(0x63453A), Paints.Hex(0x5E5244)).Save(work);

    /// <summary>Concrete that planes stand on: four slabs, tar and moss in the joints between them, corners broken off.</summary>
    static void Slabs(Work work) => new Soil(2 * Tile, 13, 2048).Form((u, v) =>
    {
        var wear = Noise.Rough(u * 6, v * 6, 4, 6, 41);
        var grain = Grain(u * 2, v * 2, 42);
        // each slab was poured on another day, and swept with a broom while it was wet
        var slab = ((int)(u * 2) * 2 + (int)(v * 2)) * 0.02f - 0.03f;
        var broom = Noise.Rough(u * 420, v * 10, 2, 0, 45) * 0.5f;
        var edge = MathF.Min(MathF.Abs(u * 2 - MathF.Round(u * 2)), MathF.Abs(v * 2 - MathF.Round(v * 2))) + 0.004f * wear;
        // here and there an edge broke off
        if (edge < 0.1f) edge -= 0.012f * Paints.Smooth(0.1f, 0.3f, Noise.Rough(u * 24, v * 24, 3, 24, 46));
        var joint = 1 - Paints.Smooth(0.003f, 0.006f, edge);
        var moss = edge > 0.03f ? 0
            : (1 - Paints.Smooth(0.004f, 0.03f, edge)) * Paints.Smooth(-0.05f, 0.2f, Noise.Rough(u * 10, v * 10, 3, 10, 47));
        var crack = Paints.Smooth(0.05f, 0.16f, Noise.Rough(u * 3, v * 3, 2, 3, 44));
        if (crack > 0) crack *= Crack(u, v, 4, 43);
        // rain washes cement out of some places and leaves pebbles
        var bare = Paints.Smooth(0.02f, 0.2f, Noise.Rough(u * 5, v * 5, 5, 5, 48));
        var color = Paints.Hex(0x7F7C74) * (0.95f + slab + wear * 0.22f + grain * (0.16f + 0.22f * bare) + broom * 0.1f)
            * (0.88f + 0.12f * Paints.Smooth(0, 0.08f, edge)) * (1 - 0.1f * bare);
        return (Paints.Mix(Paints.Mix(color, Paints.Hex(0x55523A), 0.6f * moss), Black, MathF.Max(0.85f * joint, 0.55f * crack)),
            wear * 0.003f + grain * 0.003f + broom * 0.0015f - MathF.Max(joint, 0.6f * crack) * 0.02f);
    }).Stones(26000, 0.002f, 0.008f, 0.2f, 0, Paints.Hex(0x8A857A), Paints.Hex(0x6C6963), Paints.Hex(0x77726A), Paints.Hex(0x5E5A52))
        .Stones(500, 0.006f, 0.03f, 0.4f, 0.2f, Paints.Hex(0x7A7267), Paints.Hex(0x6C6963), Clay)
        .Straws(160, 0.03f, 0.1f, 0.003f, 0, OldStraw, Earth).Save(work);
}
