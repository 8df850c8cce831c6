namespace Lorvex;

/// <summary>What walking soldiers ask the world: ground and walls, not one another, nor light things that lie about.</summary>
public static class LXAnimMove
{
    /// <summary>They step up so high, and follow the ground down as far.</summary>
    public const float StepUp = 0.42f;

    /// <summary>Lighter than this, and loose: kicked aside.</summary>
    const float LooseMass = 60;

    /// <summary>Everything except soldiers.</summary>
    public static readonly uint Mask = Physics.AllLayers & ~(1u << LXLayers.Soldiers);

    static readonly Predicate<Hit> solid = static hit => !IsLoose(hit.Collider);
    static readonly Predicate<Hit> floorOnly = static hit => MathF.Abs(hit.Normal.Y) >= 0.25f && solid(hit);
    static readonly Predicate<Hit> earth = static hit => hit.Collider is GroundCollider;

    public static bool IsLoose(Collider collider) => collider.Body is { Kinematic: false, Mass: < LooseMass };

    /// <summary>The nearest solid thing; with <paramref name="floor"/> nothing as steep as a wall.</summary>
    public static bool Ray(Vector3 from, Vector3 direction, float length, out Hit hit, bool floor)
    {
        var fits = floor ? floorOnly : solid;
        if (!Physics.Ray(from, direction, length, out hit, Mask, Also.BackFaces)) return false;
        // mostly the first thing fits; looking behind it costs more
        return fits(hit) || Physics.Ray(from, direction, length, out hit, Mask, Also.BackFaces, fits);
    }

    /// <summary>
    /// The floor below, felt with a ball, so that no foot drops into a crack; where there is none, the steep face of a trench.
    /// </summary>
    public static bool Floor(Vector3 from, float radius, float length, out Hit hit) =>
        Physics.Sphere(from, radius, -Vector3.UnitY, length, out hit, Mask, Also.BackFaces, floorOnly)
            || Physics.Sphere(from, radius, -Vector3.UnitY, length, out hit, Mask, Also.BackFaces, earth)
            || Ray(from, -Vector3.UnitY, length + radius, out hit, floor: true);

    /// <summary>The earth below, however steep.</summary>
    public static bool Earth(Vector3 from, float length, out Hit hit) =>
        Physics.Ray(from, -Vector3.UnitY, length, out hit, Mask, Also.Nothing, earth);

    /// <summary>Does this way lead into something solid? Who is in it already may leave it.</summary>
    public static bool Enters(Vector3 from, Vector3 direction, float length, out Hit face) =>
        Physics.Ray(from, direction, length, out face, Mask, Also.Nothing, solid);

    public static bool Capsule(Vector3 low, Vector3 high, float radius, Vector3 direction, float length, out Hit hit) =>
        Physics.Capsule(low, high, radius, direction, length, out hit, Mask, Also.BackFaces, solid);

    static CapsuleCollider? probe;

    /// <summary>How an upright capsule that stands in something gets out of it.</summary>
    public static bool WayOut(Vector3 low, Vector3 high, float radius, Collider of, out Vector3 direction, out float depth)
    {
        if (!probe)
        {
            probe = new Node("LX move probe") { Layer = LXLayers.Passed }.Keep().Add<CapsuleCollider>();
            probe.Enabled = false;
        }
        probe.Radius = radius;
        probe.Height = high.Y - low.Y + 2 * radius;
        return Physics.WayOut(probe, (low + high) / 2, Quaternion.Identity, of, out direction, out depth);
    }
}
