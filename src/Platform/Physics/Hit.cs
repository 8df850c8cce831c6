namespace Lorvex.Platform;

/// <summary>What a query met.</summary>
public readonly record struct Hit(Collider Collider, Vector3 Point, Vector3 Normal, float Distance)
{
    /// <summary>None for what stands still for good.</summary>
    public Body? Body => Collider.Body;

    public Node Node => Collider.Node;

    /// <summary>What the game made the collider part of.</summary>
    public object? Owner => Collider.Owner;
}

/// <summary>What a query reports beyond the usual: solid colliders, seen from outside.</summary>
[Flags]
public enum Also
{
    Nothing = 0,

    /// <summary>Colliders that only report.</summary>
    Triggers = 1,

    /// <summary>Triangles seen from behind.</summary>
    BackFaces = 2,

    /// <summary>Shapes that the start lies in, at distance 0.</summary>
    Inside = 4,
}
