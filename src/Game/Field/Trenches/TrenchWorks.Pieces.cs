namespace Lorvex;

/// <summary>How a map maker has moved a thing: about its own place, to another one.</summary>
/// <param name="Turned">Degrees from +u toward +v.</param>
/// <param name="Raised">Metres.</param>
readonly record struct Shift(DetVec2 From, DetVec2 To, float Turned, float Raised)
{
    public DetVec2 Of(DetVec2 place) => To + (place - From).Turned(Turned);
}

/// <summary>
/// What trenches are put together from has names in the table of the map: pieces of trench, shelters, roofs, boxes, nets, heaps. All of
/// it is planned as if nobody had changed the map; then each thing that the map maker has moved or taken away follows his text, and
/// nothing else does.
/// </summary>
sealed partial class TrenchWorks
{
    // The kinds of names.
    public const string PieceKind = "TRENCH_PIECE";
    public const string RoofKind = "TRENCH_ROOF";
    public const string TarpKind = "TRENCH_TARP";
    public const string PropKind = "TRENCH_PROP";
    public const string MoundKind = "TRENCH_MOUND";
    public const string NetKind = "TRENCH_NET";

    /// <param name="At">The middle of its floor, or where its run begins.</param>
    /// <param name="Way">Where it leads, or looks.</param>
    public sealed record KitInst(string Kind, string Model, DetVec2 At, DetVec2 Way)
    {
        /// <summary>The map maker doesn't want it.</summary>
        public bool Gone;

        /// <summary>None: it stays.</summary>
        public Shift? Moved;
    }

    /// <summary>As planned.</summary>
    public readonly List<KitInst> kitInst = [];

    /// <summary>Gives a thing its name, and asks the map maker's text about it.</summary>
    /// <param name="loose">It goes where he puts it. Others were dug where they are: he only takes them away.</param>
    public KitInst Place(string kind, string model, DetVec2 at, DetVec2 way, float height, bool loose)
    {
        var place = Field.World(at.X, at.Y, height);
        var angle = Heading(way);
        var id = LXMapLayout.NextId(kind);
        var wanted = place;
        var turned = angle;
        var inst = new KitInst(kind, model, at, way) { Gone = !LXMapLayout.Override(Field.Plan.Name, id, ref wanted, ref turned) };
        kitInst.Add(inst);
        if (inst.Gone) return inst;
        if (loose && (wanted != place || turned != angle)) inst.Moved = new(at, Field.UV(wanted), turned - angle, wanted.Y - place.Y);
        LXMapLayout.Entries.Add(new(id, kind, model, null, wanted,
            Quaternion.CreateFromAxisAngle(Vector3.UnitY, turned * Angles.ToRadians)));
        return inst;
    }

    /// <summary>Cuts that belong to pieces which the map maker has changed.</summary>
    readonly List<(int From, int To, Shift? Instead)> changedCuts = [];

    /// <summary>Digs what goes with a piece wherever that goes.</summary>
    void DigFor(KitInst piece, Action dig)
    {
        var first = Field.Fine.Cuts;
        dig();
        if (piece.Gone || piece.Moved != null) changedCuts.Add((first, Field.Fine.Cuts, piece.Moved));
    }

    /// <summary>Once all is planned.</summary>
    void FollowTable()
    {
        if (changedCuts.Count > 0) Field.Fine.Recut(changedCuts);
    }

    /// <summary>Degrees from the world's z toward x.</summary>
    float Heading(DetVec2 way)
    {
        var ahead = Field.Toward(way);
        return (float)(DetMath.Atan2(ahead.X, ahead.Z) * DetMath.ToDegrees);
    }

    // ---- whoever checks a map ----

    /// <summary>Places worth a look, by what is there. Always the same few hundred at most.</summary>
    internal readonly List<(string What, Vector3 At)> Audit = [];

    const int MostAudits = 400;

    void AuditAdd(string what, DetVec2 at)
    {
        if (Audit.Count < MostAudits) Audit.Add((what, Field.World(at.X, at.Y, FloorAt(at) + HandDepth)));
    }

    /// <summary>From a few steps before each shelter, at its entrance.</summary>
    internal List<(Vector3 From, Vector3 To)> DoorViews =>
        [.. dugShelters.Take(40).Select(shelter => (Eye(shelter.At + shelter.Out * (LobbyLong + 2.6f), 1.55f),
            Eye(shelter.At + shelter.Out * LobbyLong, 0.9f)))];

    Vector3 Eye(DetVec2 at, float height) => Field.OnGround(at.X, at.Y) + Vector3.UnitY * height;

    /// <summary>Three views of the third piece of each sort: from above, through it, and over its edge.</summary>
    internal List<(Vector3 From, Vector3 To)> KitViews()
    {
        var views = new List<(Vector3, Vector3)>();
        foreach (var sort in (string[])["shelter", "Zigzag_01", "Straight_03", "Ramp", "Zigzag_02", "T-junction"])
        {
            var found = kitInst.FindAll(inst => inst.Kind == PieceKind && inst.Model.Contains(sort, StringComparison.Ordinal));
            if (found.Count < 3) continue;
            var at = found[2].At;
            var way = found[2].Way;
            var middle = Eye(at, 0);
            var aside = Field.Toward(way.Side);
            var ahead = Field.Toward(way);
            views.Add((middle + 7 * aside - 6 * ahead + 6.5f * Vector3.UnitY, middle + 0.6f * Vector3.UnitY));
            views.Add((middle - 3.5f * ahead + 1.55f * Vector3.UnitY, middle + 6 * ahead + 1.1f * Vector3.UnitY));
            views.Add((middle + 5 * aside - 2 * ahead + 3.3f * Vector3.UnitY, middle + 1.2f * Vector3.UnitY));
        }
        return views;
    }

    /// <summary>Looks down on the floor of every trench and shelter: no earth may lie in them, and none be missing.</summary>
    /// <param name="spot">Whoever waits for a battle: a look every few steps must do.</param>
    /// <returns>How many places were looked at, and what was wrong there.</returns>
    internal (int Points, List<string> Wrong) KitSelfTest(bool spot = false)
    {
        const float eye = 1.45f;
        var apart = spot ? 6 : 0.6f;
        var points = 0;
        var wrong = new List<string>();
        float[] around = spot ? [0] : [-apart, 0, apart];
        foreach (var line in dugLines)
            for (var s = 0.6f; s < LXField.LengthOf(line) - 0.6f; s += apart)
            {
                var at = LXField.Along(line, s, out var way);
                if (NearEnd(at, RampLength + 1)) continue;
                foreach (var aside in around) Look(at + way.Side * aside, FloorAt(at));
            }
        foreach (var (at, way) in dugShelters)
            foreach (var along in around)
                foreach (var aside in around) Look(at + way * along + way.Side * aside, FloorAt(at) - RoomDeeper);
        var earth = wrong.Count(static fault => fault.StartsWith("terre", StringComparison.Ordinal));
        Log.Info($"[LX] tranchées du pack : contrôle du fond : {points} points, {earth} avec de la terre dans le boyau, "
            + $"{wrong.Count - earth} vides{(wrong.Count == 0 ? "" : $" ({string.Join(" ; ", wrong.Take(6))})")}");
        return (points, wrong);

        void Look(DetVec2 at, float floor)
        {
            if (Field.Fine.Filled(at)) return;
            points++;
            var place = Field.World(at.X, at.Y, floor);
            if (!Physics.Ray(place + Vector3.UnitY * eye, -Vector3.UnitY, 3, out var hit, LXLayers.Ground))
                wrong.Add($"vide ({place.X:0}, {place.Y:0}, {place.Z:0})");
            else if (hit.Collider is GroundCollider && hit.Point.Y > floor + 0.45f)
                wrong.Add($"terre ({place.X:0}, {place.Y:0}, {place.Z:0}) +{hit.Point.Y - floor:0.00}");
        }
    }
}
