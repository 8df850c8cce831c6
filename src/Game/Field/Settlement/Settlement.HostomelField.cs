namespace Lorvex;

/// <summary>
/// The grass beside the runway of Hostomel: ditches keep it dry, walls of earth stand around places for planes, huts switched its lamps.
/// Whoever crosses it runs from one to the next.
/// </summary>
sealed partial class Settlement
{
    /// <summary>A place for a plane. <paramref name="Opens"/>: degrees from +u toward +v.</summary>
    readonly record struct PlaneShelter(DetVec2 At, float Opens, LXMeasures.Building Left, bool Burnt);

    static readonly PlaneShelter[] planeShelters =
    [
        new(new(902, 62), -90, LXMeasures.Helicopter, true), new(new(988, 60), -90, LXMeasures.Truck, true),
        new(new(1240, 57), -90, LXMeasures.Wrecks[0], false), new(new(1420, 40), -90, LXMeasures.Helicopter, true),
        new(new(1565, 36), -90, LXMeasures.Truck, false), new(new(1052, -103), 90, LXMeasures.Wrecks[0], true),
        new(new(1562, -82), 90, LXMeasures.Truck, true),
    ];

    // The wall of earth around one: metres from its middle to the crest, how long its arms are, how high it is, and how far it runs out to
    // each side.
    const float CrestAway = 16;
    const float ArmLong = 9;
    const float WallOfEarth = 2.5f;
    const float WallFoot = 6;

    // Metres from the middle of the runway to a ditch, half its width, its depth, and from one culvert to the next.
    const float DitchAside = 31;
    const float DitchHalf = 3.4f;
    const float DitchDeep = 0.85f;
    const float CulvertsApart = 85;

    // Where it begins, beyond the apron; half of a culvert, and how steeply a ditch ends before it. Metres.
    const float DitchFrom = 235;
    const float CulvertHalf = 9.5f;
    const float DitchEnd = 5;

    void ShapeAirfield()
    {
        foreach (var (at, opens, _, _) in planeShelters)
        {
            Level([at], CrestAway, WallFoot);
            var ahead = new DetVec2(1, 0).Turned(opens);
            Field.EachNode(at, CrestAway + ArmLong + WallFoot, (int node, ref float height, float _) =>
            {
                var from = Field.NodePlace(node) - at;
                var before = DetVec2.Dot(from, ahead);
                var aside = MathF.Abs(DetVec2.Dot(from, ahead.Side));
                // half a ring with two arms
                var away = before < 0 ? MathF.Abs(from.Length - CrestAway)
                    : new DetVec2(MathF.Max(before - ArmLong, 0), aside - CrestAway).Length;
                var rough = Perlin.Noise(0.23f * from.X + opens, 0.23f * from.Y + at.X) - 0.5f;
                height += WallOfEarth * (1 + 0.5f * rough) * (1 - Smooth.Step((away - 0.5f) / WallFoot));
            });
        }

        var way = (RunN - RunS).Normalised;
        var length = DetVec2.Distance(RunS, RunN);
        // a culvert leads below each taxiway
        var culvert = DetVec2.Dot(new DetVec2(Taxiways[2].Ua, Taxiways[2].Va) - RunS, way) % CulvertsApart;
        for (var i = 0; i <= Field.nu; i++)
            for (var j = 0; j <= Field.nv; j++)
            {
                var from = new DetVec2(Field.uMin + Field.Cell * i, Field.vMin + Field.Cell * j) - RunS;
                var away = MathF.Abs(MathF.Abs(DetVec2.Dot(from, way.Side)) - DitchAside);
                if (away >= DitchHalf) continue;
                var s = DetVec2.Dot(from, way);
                var toCulvert = MathF.Abs((s - culvert + 2.5f * CulvertsApart) % CulvertsApart - CulvertsApart / 2);
                var open = MathF.Min(toCulvert - CulvertHalf, MathF.Min(s - DitchFrom, length - s));
                Field.H![i, j] -= DitchDeep * (1 - Smooth.Step(away / DitchHalf)) * Smooth.Step(open / DitchEnd);
            }
    }

    /// <summary>Metres along the runway, and to the left of its middle.</summary>
    static readonly (string Thing, float Along, float Aside)[] besideRunway =
    [
        ("windsock", 262, -42), ("runway_hut", 340, -44), ("runway_hut", 632, 45), ("runway_hut", 846, 45), ("windsock", 930, 43),
        ("runway_hut", 1012, -44), ("beacon", 1125, 0),
    ];

    static readonly string[] onTaxiways = ["barrier", "hedgehog", "blocks", "car_burnt", "rubble_c"];

    /// <summary>
    /// Who crossed the concrete ran for the same places, and shells followed him: what lies there lies together, with free ways between.
    /// The first of each stands in the middle.
    /// </summary>
    static readonly string[][]
        onRunway =
        [
            ["bus_burnt", "plates", "car_burnt", "sandbags", "rubble_c"], ["plates", "blocks", "hedgehog", "barrier", "hedgehog"],
            ["plane_tail", "rubble_c", "plates", "sandbags", "car_burnt"], ["rubble_a", "car_burnt", "barrier", "plates", "sandbags"],
        ],
        onApron =
        [
            ["airstairs", "cargo", "cargo", "car_burnt", "plates"], ["plates", "rubble_a", "sandbags", "hedgehog", "car_burnt"],
            ["cargo", "cargo", "barrier", "cargo", "sandbags"], ["bus_burnt", "plates", "rubble_c", "blocks", "hedgehog"],
            ["plane_tail", "car_burnt", "plates", "rubble_c", "cargo"], ["airstairs", "blocks", "sandbags", "cargo", "rubble_a"],
        ];

    // Metres from the middle of one such place to the next: along the runway, and across the apron.
    const float RunwayPlaces = 104;
    const float ApronPlaces = 45;

    /// <summary>So that nobody lands any more.</summary>
    void FillConcrete()
    {
        var number = 0;
        for (var s = 70f; s < DetVec2.Distance(RunS, RunN) - 40; s += RunwayPlaces * (0.85f + 0.3f * Field.Draw()))
            Gather(Beside([RunS, RunN], s, (RunwayHalf - 6) * (2 * Field.Draw() - 1)), onRunway[number++ % onRunway.Length]);
        foreach (var taxiway in Taxiways)
            Strew([new(taxiway.Ua, taxiway.Va), new(taxiway.Ub, taxiway.Vb)], 40, 2 * TaxiwayHalf, onTaxiways);
        for (var u = 400f; u < 750; u += ApronPlaces)
            for (var v = -95f; v < 220; v += ApronPlaces)
            {
                var at = new DetVec2(u, v) + new DetVec2(Field.Draw() - 0.5f, Field.Draw() - 0.5f) * (ApronPlaces / 2);
                if (InPoly(Apron, at) && PolyDist(Apron, at) > 9) Gather(at, onApron[number++ % onApron.Length]);
            }
    }

    void Gather(DetVec2 at, string[] kinds)
    {
        const float nearest = 4;
        const float farthest = 12;
        var first = new DetVec2(1, 0).Turned(360 * Field.Draw());
        AddThing(kinds[0], at, first);
        for (var i = 1; i < kinds.Length; i++)
        {
            var outward = first.Turned(360 * (i + 0.5f * Field.Draw()) / (kinds.Length - 1));
            for (var away = nearest; away < farthest && !AddThing(kinds[i], at + outward * away, outward); away++) { }
        }
    }

    void FillAirfield()
    {
        foreach (var (at, opens, left, burnt) in planeShelters) AddWreck(at, opens + 170, left, burnt);
        var way = (RunN - RunS).Normalised;
        foreach (var (thing, along, aside) in besideRunway)
            AddThing(thing, RunS + way * along + way.Side * aside, aside > 0 ? -way.Side : aside < 0 ? way.Side : way);
    }
}
