namespace Lorvex;

/// <summary>Covered rooms at the ends of trenches.</summary>
sealed partial class TrenchWorks
{
    /// <summary>Where each lies, and the way out of it.</summary>
    public readonly List<(DetVec2 At, DetVec2 Out)> dugShelters = [];

    // Half of its width and length, and how far its floor lies below the trench's, in metres.
    public const float RoomHalf = 1.3f;
    public const float RoomDeeper = 0.4f;

    /// <summary>Metres from its middle to where the trench begins to go down to it.</summary>
    const float LobbyLong = 3.5f;

    /// <summary>Half its width: wider than a trench, or the slanted ones would be too narrow on the grid of the ground.</summary>
    const float LobbyHalf = 1.15f;

    /// <param name="loose">It belongs to a trench of pieces.</param>
    void DigShelter(DetVec2 at, DetVec2 way, bool loose = false)
    {
        dugShelters.Add((at, way));
        if (loose) looseShelters.Add(at);
        AuditAdd("shelter", at);
        dugEnds.Add(at);
        DigFor(Place(PieceKind, "kit_Trench_shelter", at, way, FloorAt(at), loose), () => DigRoom(at, way));
    }

    void DigRoom(DetVec2 at, DetVec2 way)
    {
        // one goes down into it
        var floor = FloorAt(at);
        var half = RoomHalf + 0.15f;
        var outside = FloorAt(at + way * LobbyLong);
        for (var s = LobbyHalf; s <= LobbyLong; s += 0.5f * Field.Cell)
        {
            // on a slope the trench lies higher or lower than the room; each cut is round and ends here
            var deeper = RoomDeeper * Clamp01((LobbyLong - s) / 2);
            var here = floor + (outside - floor) * (s / LobbyLong);
            Carve(at + way * (s - LobbyHalf), LobbyHalf + Coarse + Wall, away => here - deeper
                + (HandDepth + deeper) * Smooth.Step((away - LobbyHalf - Coarse) / Wall));
        }
        // the room itself has corners
        Field.Fine.Sink(at, 1.5f * (half + Wall), from =>
        {
            var ahead = DetVec2.Dot(from, way);
            var aside = MathF.Abs(DetVec2.Dot(from, way.Side));
            return ahead > half ? float.MaxValue : floor - RoomDeeper + (HandDepth + RoomDeeper)
                * Smooth.Step((MathF.Max(aside, -ahead) - half) / Wall);
        });
    }
}
