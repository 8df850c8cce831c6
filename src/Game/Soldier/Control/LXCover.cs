namespace Lorvex;

/// <summary>
/// A place where something stops bullets from one side. The field finds them once it is built (CoverPlaces.cs); each is
/// held by one soldier at most.
/// </summary>
public sealed class LXCover : Component
{
    /// <summary>Nearer than this a threat comes around any cover, in metres.</summary>
    const float TooNear = 2;

    /// <summary>Every place that is switched on.</summary>
    public static readonly List<LXCover> All = [];

    /// <summary>He must duck behind it and rises to shoot over it; behind a high one he stands.</summary>
    public bool Low = true;

    /// <summary>In the wall of a trench, behind its parapet: the best there is.</summary>
    public bool FireStep;

    /// <summary>Degrees to either side of <see cref="Facing"/> from which it protects.</summary>
    public float Arc = 65;

    public LXBrain? Occupant;

    /// <summary>Level, toward what it protects from.</summary>
    public Vector3 Facing => Node.Forward.Flat.Normalised is var way && way != Vector3.Zero ? way : Vector3.UnitZ;

    public bool FreeFor(LXBrain soldier) => !Occupant || Occupant == soldier;

    public bool Protects(Vector3 threat)
    {
        var way = (threat - Node.Position).Flat;
        return way.LengthSquared() >= TooNear * TooNear && Vectors.Angle(way, Facing) < Arc;
    }

    protected override void SwitchedOn() => All.Add(this);

    protected override void SwitchedOff()
    {
        All.Remove(this);
        Occupant = null;
    }
}
