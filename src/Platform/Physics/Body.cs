namespace Lorvex.Platform;

/// <summary>Moves its node, and all colliders below it, by the laws of physics; or, kinematic, as code says.</summary>
public sealed class Body : Component
{
}
