namespace Lorvex;

/// <summary>Puts on a weapon's model what its owner has fixed to it.</summary>
public sealed partial class LXMods
{
    /// <summary>What one can look through, in the order in which the eye takes it.</summary>
    static readonly string[] opticNames = ["LX scope", "LX acog", "LX reap", "LX 1p29", "LX aimpoint", "LX red dot", "LX holo", "LX holo T"];

    /// <summary>The sight that is mounted on this weapon, if there is one.</summary>
    static Node? OpticOn(Node weapon)
    {
        foreach (var part in weapon.Children)
            if (part && part.Active && opticNames.Contains(part.Name))
                return part;
        return null;
    }

    public static bool HasOptic(Node weapon) => OpticOn(weapon) != null;

    /// <summary>The line of sight through what is mounted, in the weapon's space.</summary>
    public static bool EyeLine(LXGun gun, out Vector3 rear, out Vector3 front)
    {
        rear = OpticOn(gun.Node)?.LocalPosition ?? default;
        front = rear + 0.3f * Vector3.UnitZ;
        return rear != default;
    }
}
