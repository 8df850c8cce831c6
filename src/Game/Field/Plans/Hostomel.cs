/*
 * Lays out the roads, trenches, houses, flats and shell holes, and shapes the ground under the
 * airfield. HostoPlan runs the steps in an order that matters, since later ones ask Settlement
 * whether a spot is still free. LayAirfield levels the ground and sinks it where the slabs will
 * lie. The two methods for flats propose plots one by one, and build only those that pass
 * Settlement's tests.
 */
namespace Lorvex;

/// <summary>
/// Hostomel: an airfield, and around it a village, the military town, flats beside the apron, trenches that nobody finished.
/// </summary>
sealed partial class Hostomel(LXField on) : FieldWork(on)
{
    /// <summary>
    /// Width is the full width here, unlike the half width of HostoBelts. HostoLanes refers to
    /// these roads by index, so a new one belongs at the end.
    /// </summary>
    public static readonly (float Width, DetVec2[] Line)[] HostoRoads =
    [
        (7.5f, [new(441.1f, 428.5f), new(277.1f, 240.8f), new(109.4f, 60), new(-4.9f, -56)]),
        (7.5f, [new(437.3f, 420), new(704.5f, 386.1f), new(950.5f, 343), new(1196.4f, 300), new(1400, 269.2f), new(1722.5f, 232.5f),
            new(1840, 120), new(1850, 0)]),
        (6.5f, [new(277.1f, 240.8f), new(380, 205), new(470, 205)]),
        (6, [new(-4.9f, -56), new(144.7f, -134.2f), new(357.8f, -230.8f), new(520, -250)]),
        (6, [new(276.6f, -115.2f), new(203.6f, -30.7f), new(116.3f, 63.7f), new(13.9f, 185.5f)]),
        (6, [new(179.5f, -132.8f), new(77.2f, -11), new(-30, 115)]),
        (6, [new(307.5f, -9.3f), new(219.5f, 102.5f), new(131.5f, 214.4f)]),
        (6, [new(187.6f, 209.5f), new(49.5f, 169.4f), new(-40, 140)]),
        (5, [new(520, -250), new(1170.9f, -230), new(1489.5f, -205), new(1795.3f, -30)]),
    ];

    /// <summary>Roads with houses along them, and on which of their sides.</summary>
    static readonly (int Road, float Side)[] HostoLanes = [(4, 1), (4, -1), (5, 1), (5, -1), (6, 1), (6, -1), (7, 1), (7, -1), (0, -1)];

    /// <summary>
    /// The shortest, from 360, 140 to 410, 175, is about 61 m, so all pass the 60 m test in
    /// HostoPlan. The index also goes into the number 9300 + i given to KitChain.
    /// </summary>
    internal static readonly DetVec2[][] HostoTrenches =
    [
        [new(640, -118), new(780, -112), new(930, -104)], [new(1180, -96), new(1320, -90), new(1460, -82)],
        [new(880, 112), new(1030, 104), new(1180, 96)],
        [new(250, -70), new(300, 10), new(330, 90)], [new(1640, -130), new(1655, -40), new(1660, 60), new(1650, 150)],
        [new(360, 140), new(410, 175)],
        [new(700, 240), new(780, 200), new(850, 160)],
    ];

    /// <summary>Metres that the ground lies below its concrete.</summary>
    const float SlabDeep = 0.22f;

    public void HostoPlan()
    {
        Settlement.LayRoads();
        LayAirfield();
        // before the houses, which then keep off them; where there is no room for one, nobody dug
        for (var i = 0; i < HostoTrenches.Length; i++)
            Trenches.KitChain(HostoTrenches[i], 9300 + i, -1, LXField.LengthOf(HostoTrenches[i]) > 60);
        foreach (var (lane, (road, side)) in HostoLanes.Index())
        {
            var (width, line) = HostoRoads[road];
            // Road 0 gets houses only up to 226 m, short of its first bend at about 249 m, where
            // road 2 branches off.
            var end = road == 0 ? 230 : LXField.LengthOf(line);
            Settlement.LineStreet(new Settlement.Lane(line, side, 6, end - 4, Settlement.houses)
            {
                Setback = width / 2 + 2.5f, Ragged = 2, Gap = 4, GapMore = 6, First = lane, Stride = 7, Except = MilTown,
            }, Settlement.village);
        }
        var whole = LXModels.City().FindAll(block => !block.Name.Contains("Ruined", StringComparison.OrdinalIgnoreCase));
        Log.Info($"[LX] Hostomel : {whole.Count} modèles d'immeubles entiers");
        // Both builders pick a model modulo the count, which would divide by zero on an empty
        // list.
        if (whole.Count > 0)
        {
            BuildMilitaryTown(whole);
            BuildAroundApron(whole);
        }
        Settlement.LevelPads();

        Settlement.Cellars(Settlement.village, 3);
        for (var i = 0; i < 60; i++)
        {
            var at = new DetVec2(420 + 1230 * Draw(), -200 + 460 * Draw());
            if (Settlement.IsOpen(at, 3, 40)) Trenches.Foxhole(at, Field.rng);
        }
        // Three of four points fall around the airfield, u 380 to 1700 and v -230 to 330; the rest
        // fall anywhere but the map's outer 20 m in u and 16 m in v.
        Settlement.Shells(Field.rng, 420, 900, 34, () => Draw() < 0.75f ? new(380 + 1320 * Draw(), -230 + 560 * Draw())
            : new(Field.uMin + 20 + (Field.uMax - Field.uMin - 40) * Draw(),
            Field.vMin + 16 + (Field.vMax - Field.vMin - 32) * Draw()), 1.5f, 2.8f, 0.6f, 0.32f);
        // Roads 4 to 7 have a lane on either side, so the filter takes each once. Road 0 has only
        // side -1 and gets no poles here.
        foreach (var (road, _) in HostoLanes.Where(lane => lane.Side > 0)) Settlement.PlacePoles(HostoRoads[road].Line, 5);
        Log.Info($"[LX] Hostomel : {HostoRoads.Length} routes, {Settlement.village.Count} maisons, {Settlement.town.Count} immeubles, "
            + $"{HostoTrenches.Length} tranchées, {Trenches.craters.Count} trous d'obus");
    }

    /// <summary>Level ground, a hand's breadth lower below the concrete.</summary>
    void LayAirfield()
    {
        Settlement.Level([RunS, RunN], RunwayHalf + 1, 6);
        foreach (var taxiway in Taxiways)
            Settlement.Level([new(taxiway.Ua, taxiway.Va), new(taxiway.Ub, taxiway.Vb)], TaxiwayHalf + 0.5f, 4);
        Settlement.LevelArea(Apron, 6);
        foreach (var pad in HostoPads)
            Settlement.LevelArea([pad + new DetVec2(-PadHalf, -PadHalf), pad + new DetVec2(PadHalf, -PadHalf),
                pad + new DetVec2(PadHalf, PadHalf), pad + new DetVec2(-PadHalf, PadHalf)], 4);
        Field.belowSlabs = Field.y0 - SlabDeep;
        Field.onSlabs = Field.y0 + ApronLift;
        // all of it lies between these places
        var (from, to) = (new DetVec2(360, -140), new DetVec2(1870, 260));
        // The box must enclose all the concrete, as ground outside it is not lowered; the pads
        // reach u 1823 and the apron v 228.9. Each i writes only its own H[i, j], so the columns
        // can run in parallel.
        Parallel.For((int)((from.X - Field.uMin) / Field.Cell), (int)((to.X - Field.uMin) / Field.Cell), i =>
        {
            // The -0.6 leaves a rim of ground at full height under the edges of runway, taxiways
            // and pads. This pass must follow the levelling above, which sets heights in the same
            // places.
            for (var j = (int)((from.Y - Field.vMin) / Field.Cell); j < (to.Y - Field.vMin) / Field.Cell; j++)
                if (OnConcrete(new(Field.uMin + Field.Cell * i, Field.vMin + Field.Cell * j), -0.6f))
                    Field.H![i, j] = Field.belowSlabs;
        });
        foreach (var (_, at, radius) in airport) Settlement.housePads.Add((at.X, at.Y, radius));
    }

    /// <summary>Rows of whole blocks, all looking the same way.</summary>
    void BuildMilitaryTown(List<Model> blocks)
    {
        const float clearOfFlags = 12;
        var corner = MilTown[3];
        // Corner 3 is the origin and corners 2 and 0 its neighbours, so the order of MilTown's
        // corners decides which way the rows run.
        var rows = MilTown[2] - corner;
        var columns = MilTown[0] - corner;
        var (deep, wide) = (rows.Normalised, columns.Normalised);
        var number = 0;
        for (var b = 28f; b < rows.Length - 20; b += 46)
            for (var a = 24f; a < columns.Length - 20; a += 14 + 8 * Draw())
            {
                var block = blocks[(5 * number++ + 1) % blocks.Count];
                var half = Settlement.HalfOf(block).X;
                var plot = new Settlement.Plot(block, corner + wide * (a + half) + deep * b, deep) { OnGround = true };
                if (Settlement.MayBuild(plot) && !Settlement.NearPoint(plot.At, Settlement.RadiusOf(block) + clearOfFlags)
                    && !Settlement.OnRoad(plot.At.X, plot.At.Y, 0.6f * Settlement.RadiusOf(block))) Settlement.Build(plot, Settlement.town);
                // Passes the block's width, built or not, and the loop then adds a gap of 14 to 22
                // m. With a at 24 and half 20, the block stands at 44, a becomes 64, and the next
                // starts at 78 to 86.
                a += 2 * half;
            }
    }

    /// <summary>Along three of its edges, looking at it.</summary>
    void BuildAroundApron(List<Model> blocks)
    {
        var number = 0;
        for (var edge = 1; edge <= 3; edge++)
        {
            var from = Apron[edge];
            var way = Apron[edge + 1] - Apron[edge];
            var along = way.Normalised;
            // Takes the side whose dot product with the way to ApronMiddle is positive, so it
            // holds for corners listed in either direction.
            var inward = DetVec2.Dot(along.Side, ApronMiddle - from) > 0 ? along.Side : -along.Side;
            // The three edges of about 146, 78 and 174 m give two, one and three tries.
            for (var s = 20f; s < way.Length - 20; s += 55)
            {
                var block = blocks[3 * number++ % blocks.Count];
                var plot = new Settlement.Plot(block, from + along * s - inward * 22, inward) { OnGround = true };
                if (Settlement.MayBuild(plot) && !Settlement.NearHouse(plot.At.X, plot.At.Y, 6)
                    && !Settlement.OnRoad(plot.At.X, plot.At.Y, 8)) Settlement.Build(plot, Settlement.town);
            }
        }
    }
}
