namespace Lorvex;

/// <summary>What he carries: weapons, magazines, grenades and bandages.</summary>
public sealed partial class LXBrain
{
    /// <summary>Magazines of a full load, besides the one in the weapon.</summary>
    public const int SpareMagazines = 5;

    public LXGun? Primary, Sidearm, Launcher;

    /// <summary>Carried, and what he was given of them at first.</summary>
    public int Grenades, GrenadesIssued, Smokes, SmokesIssued;

    /// <summary>Rounds outside the weapon; -1 until they are counted. Rockets besides the loaded one.</summary>
    public int SpareRounds = -1, Rockets;

    public int Drones = 1;

    public int Bandages, Tourniquets, Injectors, Seals, Splints, FluidBags, Needles;

    Role? stockedAs;

    public bool Reloading => Time.Now < reloadUntil;

    /// <summary>Arms him; what the catalogue doesn't know becomes the usual weapon.</summary>
    public void Equip(string primary, string pistol, int grenades)
    {
        if (!Body || LXWeaponList.Get(primary) is not { } weapon) return;
        Primary = LXGun.Equip(Body, weapon);
        Grenades = GrenadesIssued = Math.Clamp(grenades, 0, 5);
    }

    public void EquipLauncher(int grenades) => Rockets = Math.Max(grenades - 1, 0);

    /// <summary>Who gets another duty gets a full pouch with it.</summary>
    void Restock()
    {
        if (stockedAs == Duty) return;
        stockedAs = Duty;
        (Bandages, Injectors) = (5, 3);
        Tourniquets = Seals = Splints = FluidBags = Needles = 2;
    }
}
