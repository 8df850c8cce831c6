namespace Lorvex.Platform;

public readonly record struct ContactPoint(Vector3 Point, Vector3 Normal);

/// <summary>Two colliders touch. Valid while it is being told: copy what you need.</summary>
public readonly ref struct Contact(Collider own, Collider other, ReadOnlySpan<ContactPoint> points, Vector3 impulse, Vector3 velocity,
    bool began)
{
    public readonly Collider Own = own, Other = other;

    /// <summary>Normals point away from the other one.</summary>
    public readonly ReadOnlySpan<ContactPoint> Points = points;

    /// <summary>What this step did to the own body, in kg m/s.</summary>
    public readonly Vector3 Impulse = impulse;

    /// <summary>How fast the own one came, seen from the other, before they met.</summary>
    public readonly Vector3 Velocity = velocity;

    /// <summary>They did not touch in the step before.</summary>
    public readonly bool Began = began;
}

public delegate void ContactHandler(in Contact contact);
