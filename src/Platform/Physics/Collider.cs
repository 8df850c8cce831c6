namespace Lorvex.Platform;

/// <summary>
/// A solid shape on its node, scaled with it. Below a <see cref="Body"/> it moves with that body, else it stands still.
/// Everything can be changed while running and holds for the next query.
/// </summary>
public abstract class Collider : Component
{
    /// <summary>Only reports; nothing bumps into it.</summary>
    public bool Trigger;

    /// <summary>None: <see cref="PhysicsMaterial.Usual"/>.</summary>
    public PhysicsMaterial? Material;

    /// <summary>A bit for each layer that it passes through.</summary>
    public uint PassesThrough;

    /// <summary>Whatever the game made it part of: found from a hit without searching.</summary>
    [NotCopied] public object? Owner;

    /// <summary>The body that carries it; none for what stands still.</summary>
    public Body? Body { get; internal set; }
}
