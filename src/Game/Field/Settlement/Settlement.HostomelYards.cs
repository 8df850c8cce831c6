namespace Lorvex;

/// <summary>
/// Where the two sides of Hostomel arrive: a checkpoint on the plates of an old depot before the town's name, and the field on which the
/// helicopters came down.
/// </summary>
sealed partial class Settlement
{
    // Metres of each side's plates: behind its base, toward the enemy, and to both sides.
    const float YardBehind = 18;
    const float YardAhead = 58;
    const float YardHalf = 14;

    /// <summary>A thing of a yard: metres from its base toward the enemy, and to the right of that.</summary>
    /// <param name="Turned">Degrees to the right.</param>
    readonly record struct Post(string Thing, float Ahead, float Aside, float Turned = 0);

    static readonly Post[] checkpoint =
    [
        new("garages", -13, -9, 90), new("garages", -13, 9, -90), new("light_mast", 16, 15.5f), new("cargo", 13, -11, 90),
        new("sandbags", 22, 10.5f), new("car_left", 27, -12, 8), new("stele", 41, -9.5f, 172), new("kiosk", 45, 12, -90),
        new("blocks", 52, -9.5f), new("barrier", 59, -10), new("blocks", 52, 9.5f), new("barrier", 59, 10), new("hedgehog", 64, -6),
        new("hedgehog", 64, 6),
    ],
    landing =
    [
        new("cargo", -14, -9, 90), new("cargo", -15, 8, 80), new("light_mast", 16, -15.5f), new("cargo", 13, 11, 90),
        new("sandbags", 20, -10.5f), new("sandbags", 33, 10.5f), new("airstairs", 27, 12, 160), new("cargo", 41, -11, 86),
        new("sandbags", 60, -5), new("sandbags", 60, 5), new("hedgehog", 66, -12), new("hedgehog", 67, 11),
    ];

    /// <summary>Corners of a side's plates.</summary>
    static DetVec2[] YardOf(int side)
    {
        var at = HostoBases[side];
        var way = side == 0 ? 1 : -1;
        return [new(at.X - way * YardBehind, -YardHalf), new(at.X + way * YardAhead, -YardHalf), new(at.X + way * YardAhead, YardHalf),
            new(at.X - way * YardBehind, YardHalf)];
    }

    static bool InYard(DetVec2 p, float margin)
    {
        for (var side = 0; side < 2; side++)
            if ((p.X - HostoBases[side].X) * (side == 0 ? 1 : -1) is var ahead && ahead > -YardBehind - margin
                && ahead < YardAhead + margin && MathF.Abs(p.Y) < YardHalf + margin) return true;
        return false;
    }

    void FillYards()
    {
        foreach (var (side, posts) in new[] { checkpoint, landing }.Index())
        {
            var at = HostoBases[side];
            var ahead = new DetVec2(side == 0 ? 1 : -1, 0);
            foreach (var post in posts)
                AddThing(post.Thing, at + ahead * post.Ahead - ahead.Side * post.Aside, ahead.Turned(post.Turned));
        }
    }
}
