namespace Lorvex;

/// <summary>
/// Where soldiers find cover: behind walls, parapets, sandbags, wrecks and logs, and on the rims of shell holes. Places are
/// looked for on a fixed grid and only asked yes or no, so that every machine finds the same ones.
/// </summary>
sealed partial class CoverPlaces(LXField on) : FieldWork(on)
{
    /// <summary>Metres between two places that are tried.</summary>
    const float CoverStep = 1;

    // What covers a man who ducks, and what covers one who stands: metres above the ground.
    const float DuckHeight = 0.6f;
    const float StandHeight = 1.4f;

    // Something to lean on is so close, the rim of a hole may be further; past it he sees at least so far.
    const float CoverReach = 1.25f;
    const float RimReach = 2.6f;
    const float FieldOfFire = 14;

    const int MostCovers = 800;

    // Metres between two covers at least, and around a point where there is one beside the other.
    const float Apart = 3.5f;
    const float AroundPoint = 45;

    /// <summary>On large maps there is one for so many square metres.</summary>
    const float CoverArea = 160;

    // Where there are fewer, thick trees must do. They protect from ahead only: so many degrees to both sides.
    const int FewCovers = 450;
    const float TrunkArc = 22;

    /// <summary>Directions that are looked in, all around.</summary>
    const int Ways = 16;

    readonly record struct Shelter(int I, int J, int Way, bool Low, bool Trunk, float Worth);

    static readonly DetVec2[] ways = [.. Enumerable.Range(0, Ways).Select(way => new DetVec2(1, 0).Turned(way * 360f / Ways))];

    /// <summary>By row: where it pays to look, and what was found there.</summary>
    bool[] worthALook = [];

    List<Shelter>[] shelters = [];

    int CoverColumns => (int)((Field.vMax - Field.vMin) / CoverStep);

    /// <summary>Begins the search: where the ground itself rises before a man, as parapets, banks and the rims of shell holes do.</summary>
    public void MarkRises()
    {
        shelters = new List<Shelter>[(int)((Field.uMax - Field.uMin) / CoverStep)];
        worthALook = new bool[shelters.Length * CoverColumns];
        Parallel.For(0, shelters.Length, i =>
        {
            for (var j = 0; j < CoverColumns; j++)
            {
                var (u, v) = PlaceOf(i, j);
                var ground = Field.HeightAt(u, v);
                ref var rises = ref worthALook[i * CoverColumns + j];
                for (var way = 0; way < Ways && !rises; way += 2) rises = Rises(way, CoverReach) || Rises(way, RimReach);

                bool Rises(int way, float away) => Field.HeightAt(u + ways[way].X * away, v + ways[way].Y * away) > ground + DuckHeight;
            }
        });
    }

    /// <summary>Ways on foot are made meanwhile, and take longer: they have the others.</summary>
    static readonly ParallelOptions someCores = new() { MaxDegreeOfParallelism = Math.Max(Environment.ProcessorCount / 4, 1) };

    /// <summary>Each row on its own.</summary>
    public void TryCovers()
    {
        Parallel.For(0, shelters.Length, someCores, static () => new List<Collider>(), (i, _, near) =>
        {
            using var then = Field.settled!.Ask();
            shelters[i] = [];
            for (var j = 0; j < CoverColumns; j++)
                if (worthALook[i * CoverColumns + j] && TryShelter(i, j, near) is { } shelter)
                    shelters[i].Add(shelter);
            return near;
        }, static _ => { });
    }

    /// <summary>Put together in order, and the best of them chosen.</summary>
    public void ChooseCovers()
    {
        var all = shelters.SelectMany(row => row).OrderByDescending(shelter => shelter.Worth).ThenBy(shelter => shelter.I)
            .ThenBy(shelter => shelter.J).ToList();
        worthALook = [];
        var walls = all.FindAll(shelter => !shelter.Trunk);
        var trunks = all.FindAll(shelter => shelter.Trunk);
        // most of them where people fight, however large the field is
        var points = Field.Plan.Points(Field);
        var near = walls.FindAll(shelter => PlaceOf(shelter.I, shelter.J) is var (u, v)
            && Array.Exists(points, point => DetVec2.Distance(point.At, new(u, v)) < AroundPoint));
        var apart = Apart;
        var fought = Spread(near, apart, []);
        while (fought.Count > MostCovers / 2) fought = Spread(near, apart *= 1.15f, []);
        apart = Apart;
        var chosen = Spread(walls, apart, fought);
        var most = MathF.Max(MostCovers, (Field.uMax - Field.uMin) * (Field.vMax - Field.vMin) / CoverArea);
        while (chosen.Count + Trenches.fireSteps.Count > most && chosen.Count > fought.Count)
            chosen = Spread(walls, apart *= 1.15f, fought);
        for (apart = 16; chosen.Count < MathF.Max(FewCovers, most / 2) && apart > 4; apart *= 0.8f) chosen = Spread(trunks, apart, chosen);
        bestCovers = chosen;
        found = all.Count;
        shelters = [];
    }

    /// <summary>Those that were chosen, of so many.</summary>
    List<Shelter> bestCovers = [];

    int found;

    /// <summary>Above them all. No part of the scene until it is known which of them can be reached.</summary>
    public Node coverPlaces = null!;

    public void PlaceCovers()
    {
        using var then = Field.settled!.Ask();
        coverPlaces = Platform.Node.Apart("LX cover places");
        foreach (var step in Trenches.fireSteps) Place(step.At, step.Ahead, new() { FireStep = true });
        foreach (var shelter in bestCovers)
        {
            var (u, v) = PlaceOf(shelter.I, shelter.J);
            if (Trenches.fireSteps.Exists(step => DetVec2.Distance(step.At, new(u, v)) < TrenchWorks.StepHalf + 1)) continue;
            Place(new(u, v), ways[shelter.Way], shelter.Trunk ? new() { Low = shelter.Low, Arc = TrunkArc } : new() { Low = shelter.Low });
            Field.Remember(new Vector3(shelter.I, shelter.J, shelter.Way), shelter.Low ? 1 : 0);
        }
        Log.Info($"[LX] champ de tranchées : {bestCovers.Count} abris ({bestCovers.Count(shelter => shelter.Low)} bas, "
            + $"{bestCovers.Count(shelter => shelter.Trunk)} troncs) sur {found}, {Trenches.fireSteps.Count} banquettes");

        void Place(DetVec2 at, DetVec2 way, LXCover cover)
        {
            var node = new Node("cover", coverPlaces) { Static = true };
            node.SetPose(Field.FloorAt(at.X, at.Y), Rotations.Look(Field.Toward(way)));
            untried.Enqueue(node.Add(cover));
        }
    }

    /// <summary>Covers that nobody has tried to walk to, and how many seconds that may take before somebody asks for a frame.</summary>
    public readonly Queue<LXCover> untried = [];

    const double TrySlice = 0.004;

    /// <summary>
    /// Once the ways on foot are known: nobody is sent where he can't go, as into a wreck or behind a wall of a house. A few at a time.
    /// </summary>
    public void ForgetLostCovers()
    {
        for (var began = Time.Spent; Time.Spent - began < TrySlice && untried.TryDequeue(out var cover);)
            // a wreck is open at the height of its windows; of a fire step in a corner only a part may be left to stand on
            if (!Nav.Nearest(cover.Node.Position, cover.FireStep ? TrenchWorks.StepHalf : Route.ShortWay, out var path)
                || !Open(path, cover.Node.Position, 1) || !Open(path, cover.Node.Position, 0.7f)) cover.Enabled = false;

        static bool Open(Vector3 from, Vector3 to, float height) =>
            Eyes.Visible(from + Vector3.UnitY * height, to + Vector3.UnitY * height);
    }

    (float U, float V) PlaceOf(int i, int j) => (Field.uMin + (i + 0.5f) * CoverStep, Field.vMin + (j + 0.5f) * CoverStep);

    // ---- where it pays to look ----

    /// <summary>After everything is in its place: around what stands on the ground and is neither a pole nor a pebble.</summary>
    public void MarkSolids()
    {
        var rows = shelters.Length;
        var columns = CoverColumns;
        var standing = new List<Collider>();
        var middle = Field.World((Field.uMin + Field.uMax) / 2, (Field.vMin + Field.vMax) / 2, Field.y0);
        using var then = Field.settled!.Ask();
        Physics.FindStanding(Bounds.Around(middle, new Vector3(Field.uMax - Field.uMin + Field.vMax - Field.vMin, 60,
            Field.uMax - Field.uMin + Field.vMax - Field.vMin)), standing,
            LXLayers.Ground);
        foreach (var solid in standing)
        {
            if (solid is GroundCollider || solid.Trigger) continue;
            var box = solid.Bounds;
            if (box.Size.Y < DuckHeight || MathF.Max(box.Size.X, box.Size.Z) is < 0.4f or > 120) continue;
            Field.ToUV(box.Centre, out var u, out var v);
            var halfU = Half(Field.U, box.Size);
            var halfV = Half(Field.V, box.Size);
            var i0 = Row(u - halfU - CoverReach);
            var i1 = Row(u + halfU + CoverReach);
            var j0 = Column(v - halfV - CoverReach);
            var j1 = Column(v + halfV + CoverReach);
            for (var i = Math.Max(i0, 0); i <= Math.Min(i1, rows - 1); i++)
                for (var j = Math.Max(j0, 0); j <= Math.Min(j1, columns - 1); j++)
                    worthALook[i * columns + j] = true;
        }

        static float Half(Vector3 way, Vector3 size) => (MathF.Abs(way.X) * size.X + MathF.Abs(way.Z) * size.Z) / 2;
        int Row(float u) => (int)MathF.Floor((u - Field.uMin) / CoverStep);
        int Column(float v) => (int)MathF.Floor((v - Field.vMin) / CoverStep);
    }

    // ---- what a place is good for ----

    /// <param name="near">Room for what stands around: looked up once, for dozens of short looks.</param>
    Shelter? TryShelter(int i, int j, List<Collider> near)
    {
        var (u, v) = PlaceOf(i, j);
        var at = Field.FloorAt(u, v);
        var hips = at + Vector3.UnitY * 0.75f;
        var neck = at + Vector3.UnitY * 1.5f;
        if (!Field.Inside(at, -2) || BesideTrench(u, v) || Physics.AnyInCapsule(hips, neck, 0.26f, LXLayers.Ground)) return null;

        near.Clear();
        Physics.FindStanding(Bounds.Around(at + Vector3.UnitY, new Vector3(2 * RimReach + 0.5f, 1.5f, 2 * RimReach + 0.5f)), near,
            LXLayers.Ground);

        Span<bool> ducked = stackalloc bool[Ways];
        var any = false;
        for (var way = 0; way < Ways; way++) any |= ducked[way] = Blocked(near, at, way, DuckHeight, RimReach);
        if (!any) return null;

        Shelter? best = null;
        for (var way = 0; way < Ways; way++)
        {
            if (!ducked[way]) continue;
            // a gap in it would be no cover
            var wide = 0;
            for (var aside = -2; aside <= 2; aside++) wide += ducked[(way + aside + Ways) % Ways] ? 1 : 0;
            var trunk = wide < 4;
            var close = Blocked(near, at, way, DuckHeight, CoverReach);
            var low = !Blocked(near, at, way, StandHeight, RimReach);
            if (trunk && (low || !close || !Thick(near, at, way))) continue;
            // he must see past it: over the low one, around the corner of the high one
            if (low ? Blocked(at, way, StandHeight, FieldOfFire) : !close || !SeesAround(at, way)) continue;

            // most fire comes from the other side of the field; behind a low wall a man can both hide and shoot
            var worth = wide + 2.5f * MathF.Abs(ways[way].X) + (low ? 1.5f : 0) + (close ? 1.5f : 0) + Perlin.Noise(i * 0.37f, j * 0.37f);
            if (best is not { } known || worth > known.Worth) best = new Shelter(i, j, way, low, trunk, worth);
        }
        return best;
    }

    // Where the ground falls by so much, and more with each metre it is away, a trench begins. So far it is looked for.
    const float TrenchDeep = 0.5f;
    const float TrenchSlope = 0.25f;
    const float TrenchNear = 3;

    /// <summary>On its edge, or half-way down its wall: he is better off in it.</summary>
    bool BesideTrench(float u, float v)
    {
        var ground = Field.HeightAt(u, v);
        foreach (var way in ways)
            for (var away = TrenchNear; away > 0; away -= 0.75f)
                if (Field.HeightAt(u + way.X * away, v + way.Y * away) < ground - TrenchDeep - TrenchSlope * away)
                    return true;
        return false;
    }

    /// <summary>A flagpole hides nobody.</summary>
    bool Thick(List<Collider> near, Vector3 at, int way)
    {
        var aside = Vector3.Cross(Vector3.UnitY, Toward(way)) * 0.1f;
        return Blocked(near, at + aside, way, StandHeight, CoverReach) && Blocked(near, at - aside, way, StandHeight, CoverReach);
    }

    bool SeesAround(Vector3 at, int way)
    {
        var ahead = Toward(way);
        var aside = Vector3.Cross(Vector3.UnitY, ahead) * 0.75f;
        return Free(at + aside) || Free(at - aside);

        bool Free(Vector3 from) => !Blocked(from, way, StandHeight, FieldOfFire)
            && !Physics.Ray(at + Vector3.UnitY * StandHeight, from - at, 0.75f, out _, LXLayers.Ground);
    }

    Vector3 Toward(int way) => Field.U * ways[way].X + Field.V * ways[way].Y;

    bool Blocked(Vector3 at, int way, float height, float reach) =>
        Physics.Ray(at + Vector3.UnitY * height, Toward(way), reach, out _, LXLayers.Ground);

    /// <summary>The same where all that can be in the way is known.</summary>
    bool Blocked(List<Collider> near, Vector3 at, int way, float height, float reach) =>
        Physics.Blocked(near, at + Vector3.UnitY * height, Toward(way), reach);

    /// <summary>The best ones, none too close to a better one that looks the same way.</summary>
    List<Shelter> Spread(List<Shelter> best, float apart, List<Shelter> before)
    {
        var chosen = new List<Shelter>();
        var byCell = new Dictionary<(int, int), List<Shelter>>();
        foreach (var shelter in before) Take(shelter);
        foreach (var shelter in best)
        {
            var (x, y) = CellOf(shelter);
            var free = true;
            for (var i = x - 1; i <= x + 1 && free; i++)
                for (var j = y - 1; j <= y + 1 && free; j++)
                    free = !byCell.TryGetValue((i, j), out var near) || !near.Exists(other => Crowds(shelter, other));
            if (free) Take(shelter);
        }
        return chosen;

        (int, int) CellOf(Shelter shelter) => ((int)(shelter.I * CoverStep / apart), (int)(shelter.J * CoverStep / apart));

        void Take(Shelter shelter)
        {
            chosen.Add(shelter);
            if (!byCell.TryGetValue(CellOf(shelter), out var cell)) byCell[CellOf(shelter)] = cell = [];
            cell.Add(shelter);
        }

        bool Crowds(Shelter a, Shelter b)
        {
            var away = new DetVec2(a.I - b.I, a.J - b.J).Length * CoverStep;
            var backToBack = DetVec2.Dot(ways[a.Way], ways[b.Way]) < 0;
            return away < (backToBack ? apart * 0.5f : apart);
        }
    }
}
