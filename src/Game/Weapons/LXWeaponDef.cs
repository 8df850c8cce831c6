namespace Lorvex;

public enum LXWeaponClass { Rifle, MachineGun, Marksman, Pistol, Launcher }

public enum LXSight { Iron, Reflex, Scope }

/// <summary>A hand-held weapon.</summary>
public sealed record LXWeaponDef(string Id, string Name, LXWeaponClass Class = LXWeaponClass.Rifle, LXSight Sight = LXSight.Iron)
{
    public string KitPath { get; init; } = "Lorvex/Weapons/" + Id;
}
