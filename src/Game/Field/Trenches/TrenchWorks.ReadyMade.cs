namespace Lorvex;

/// <summary>
/// Trenches of ready measures, one piece after another along a line: straight ones, bent ones, and some with a way aside that leads
/// to a shelter or out.
/// </summary>
sealed partial class TrenchWorks
{
    // Metres between two ways aside at least, and how much further the next may be; the first comes sooner.
    const float BranchApart = 16;
    const float BranchLater = 10;
    const float FirstBranch = 9;
    const float FirstLater = 8;

    /// <summary>Metres that stay free before another trench.</summary>
    const float ClearOfOthers = 2.5f;

    /// <summary>Metres from the trench to the room at the end of a way aside.</summary>
    const float ShelterAway = 9;

    /// <summary>Every third way aside of a long line is a way out.</summary>
    const int ExitEvery = 3;

    // Metres: the shortest line that is worth it between its ramps, and what must be left of it for a way aside or for a later start.
    const float ShortestRun = 24;
    const float LeastLeft = 12;

    /// <summary>Metres by which the last piece may reach into its ramp.</summary>
    const float IntoRamp = 0.6f;

    /// <summary>Metres after which a line tries again to begin.</summary>
    const float LaterStart = 2;

    /// <summary>A piece, from where its run begins to where it leads.</summary>
    readonly record struct Planned(LXMeasures.Trench Piece, DetVec2 At, DetVec2 Way)
    {
        /// <summary>The middle of its floor.</summary>
        public List<DetVec2> Course()
        {
            var piece = Piece;
            var at = At;
            var way = Way;
            var steps = Piece.Bend == 0 ? 1 : 6;
            return [.. Enumerable.Range(0, steps + 1).Select(i => (float)i / steps)
                .Select(t => at + way * (t * piece.Long) + way.Side * (piece.Bend * Smooth.Step(2 * MathF.Min(t, 1 - t))))];
        }
    }

    /// <summary>A way aside: the piece that it leaves, from where, and where it leads.</summary>
    readonly record struct Branch(int Piece, DetVec2 From, DetVec2 Way);

    /// <summary>What is to be dug along a line, and where its last piece ends.</summary>
    sealed class Chain
    {
        public readonly List<Planned> Pieces = [];
        public readonly List<Branch> Branches = [];
        public DetVec2 End;
    }

    /// <summary>Trenches and shelters that are put together from pieces: what is in them goes where the map maker puts it.</summary>
    readonly HashSet<DetVec2[]> looseLines = [];

    readonly HashSet<DetVec2> looseShelters = [];

    /// <summary>Are there trenches of ready-made pieces here?</summary>
    public bool Ready => looseLines.Count > 0;

    public bool Loose(DetVec2[] line) => looseLines.Contains(line);

    public bool Loose(DetVec2 shelter) => looseShelters.Contains(shelter);

    /// <summary>The middle of a piece's floor, as it was planned.</summary>
    internal DetVec2[] CourseOf(KitInst piece) => [.. new Planned(LXMeasures.TrenchPiece(piece.Model), piece.At, piece.Way).Course()];

    /// <summary>Pieces in a row are one line for whoever comes after.</summary>
    List<KitInst> DigRow(List<Planned> row)
    {
        var pieces = new List<KitInst>();
        var line = new List<DetVec2>();
        foreach (var planned in row)
        {
            var piece = Place(PieceKind, planned.Piece.Name, planned.At, planned.Way, FloorAt(planned.At), loose: true);
            var course = planned.Course();
            DigFor(piece, () => Trench(course, false, false, 0, false, HandDepth, true));
            line.AddRange(line.Count == 0 ? course : course.Skip(1));
            pieces.Add(piece);
        }
        DugLoose([.. line]);
        return pieces;
    }

    void DugLoose(DetVec2[] line)
    {
        looseLines.Add(line);
        Dug(line);
    }

    void DigRamp(DetVec2 from, DetVec2 way)
    {
        var piece = Place(PieceKind, LXMeasures.Ramp, from, way, FloorAt(from), loose: true);
        var course = new Planned(LXMeasures.TrenchPiece(LXMeasures.Ramp), from, way).Course();
        DigFor(piece, () => Trench(course, false, true, 0, false, HandDepth, true));
        DugLoose([.. course]);
        dugEnds.Add(course[^1]);
    }

    /// <param name="rear">1: the ways aside lead toward <see cref="LXField.North"/>; -1: away from it.</param>
    public void KitChain(DetVec2[] course, int seed, float rear, bool exits)
    {
        var length = LXField.LengthOf(course);
        if (length < 2 * RampLength + ShortestRun) return;
        kitH ??= [.. Field.H!.Heights];
        var chain = Plan(course, length, new Random(seed), rear);
        var pieces = chain.Pieces;
        if (pieces.Count < 2) return;

        // ramps lead out at both ends
        DigRamp(pieces[0].At, -pieces[0].Way);
        DigRamp(chain.End, pieces[^1].Way);
        var row = DigRow(pieces);

        var shelters = 0;
        var ways = 0;
        foreach (var branch in chain.Branches)
        {
            AuditAdd("tjunction", branch.From);
            if (exits && (shelters + ways) % ExitEvery == ExitEvery - 1)
            {
                DigWayOut(branch);
                ways++;
            }
            else
            {
                DigWayToShelter(branch, row[branch.Piece]);
                shelters++;
            }
        }
        var nets = pieces.Count(static piece => piece.Piece.Name.EndsWith("Straight_01", StringComparison.Ordinal)
            || piece.Piece.Name.EndsWith("Straight_03", StringComparison.Ordinal));
        Log.Info($"[LX] tranchée du pack : {length:0} m, {pieces.Count} pièces, {shelters} abris, {ways} boyaux, {nets} filets");
    }

    /// <summary>What fits, until the line ends or another trench is in the way.</summary>
    Chain Plan(DetVec2[] course, float length, Random random, float rear)
    {
        var chain = new Chain();
        var s = RampLength;
        var end = length - RampLength;
        var bent = random.Next(2) == 0;
        var at = LXField.Along(course, s, out _);
        var next = s + FirstBranch + FirstLater * LXField.Draw(random);
        while (true)
        {
            var branch = s >= next && end - s > LeastLeft;
            var piece = LXMeasures.TrenchPiece(branch ? random.Next(2) == 0 ? "T-junction_01" : "T-junction_02" : Usual(random, ref bent));
            if (piece.Long > end - s + IntoRamp) break;
            var to = LXField.Along(course, s + piece.Long, out _);
            var beyond = LXField.Along(course, MathF.Min(s + piece.Long + RampLength, length), out _);
            if (CutNear(to, ClearOfOthers) || CutNear((at + to) / 2, ClearOfOthers) || CutNear(beyond, ClearOfOthers)
                || chain.Pieces.Count == 0 && CutNear(at, RampLength + ClearOfOthers))
            {
                if (chain.Pieces.Count > 0) break;
                // it may begin a little later
                s += LaterStart;
                if (s + LeastLeft > end) break;
                at = LXField.Along(course, s, out _);
                next = s + FirstBranch + FirstLater * LXField.Draw(random);
                continue;
            }
            var middle = (at + to) / 2;
            var way = (to - at).Normalised;
            var back = LXField.North(way) * rear;
            if (branch && !FreeAside(middle, back)) piece = LXMeasures.TrenchPiece("Straight_02");
            else if (branch)
            {
                chain.Branches.Add(new(chain.Pieces.Count, middle, back));
                next = s + piece.Long + BranchApart + BranchLater * LXField.Draw(random);
            }
            chain.Pieces.Add(new(piece, at, way));
            chain.End = at = to;
            s += piece.Long;
        }
        return chain;
    }

    /// <summary>Most are bent, by turns to one side and the other.</summary>
    static string Usual(Random random, ref bool bent) => LXField.Draw(random) switch
    {
        < 0.12f => "Straight_03",
        < 0.2f => "Straight_01",
        < 0.3f => "Straight_02",
        _ => (bent = !bent) ? random.Next(4) == 0 ? "Zigzag_03" : "Zigzag_01" : "Zigzag_02",
    };

    bool FreeAside(DetVec2 from, DetVec2 back)
    {
        for (var away = 4f; away <= ShelterAway + RoomHalf + 2; away += 1.5f)
        {
            var place = from + back * away;
            if (Settlement.OnRoad(place.X, place.Y, 3) || Settlement.NearHouse(place.X, place.Y, 4)
                || Field.NearBase(place, 30)
                || Field.Plan.Bare?.Invoke(place, 4) == true
                || NearDug(place, 3.5f) || !Field.Inside(Field.World(place.X, place.Y, Field.y0), -2)) return false;
        }
        return true;
    }

    void DigWayOut(Branch branch)
    {
        var straight = new Planned(LXMeasures.TrenchPiece("Straight_02"), branch.From, branch.Way);
        DigRow([straight]);
        DigRamp(branch.From + branch.Way * straight.Piece.Long, branch.Way);
    }

    /// <summary>The way there is a part of the piece that it leaves.</summary>
    void DigWayToShelter(Branch branch, KitInst left)
    {
        var room = branch.From + branch.Way * ShelterAway;
        DigShelter(room, -branch.Way, loose: true);
        List<DetVec2> way = [branch.From, (branch.From + room) / 2, room];
        DigFor(left, () => Trench(way, false, false, 0, false, HandDepth, true));
        DugLoose([.. way]);
    }
}
