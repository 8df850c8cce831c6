namespace Lorvex;

/// <summary>The guns that vehicles carry.</summary>
public static class LXGunMount
{
    public static readonly LXWeaponDef Kpvt = new()
    {
        Id = "kpvt", Name = "KPVT", Caliber = "14.5×114 mm", Class = LXWeaponClass.MachineGun,
        MuzzleVelocity = 1000, BulletMass = 0.064f, Drag = 0.0005f, Dispersion = 3, Zero = 300, EffectiveRange = 2000,
        Magazine = 50, Rpm = 600, Reload = 9, Auto = true, Semi = false, Recoil = 3, Mass = 52, Burst = (4, 9),
        Tracer = new(0.45f, 1, 0.3f), Sound = LXGunSound.Sniper, Pitch = 0.62f, Loudness = 1.6f, Flash = 1.8f,
    };

    public static readonly LXWeaponDef M2 = new()
    {
        Id = "m2", Name = "M2 Browning", Caliber = ".50 BMG", Class = LXWeaponClass.MachineGun,
        MuzzleVelocity = 890, BulletMass = 0.042f, Drag = 0.0006f, Dispersion = 3, Zero = 300, EffectiveRange = 1800,
        Magazine = 100, Rpm = 550, Reload = 8, Auto = true, Semi = false, Recoil = 2.4f, Mass = 38, Burst = (5, 10),
        Tracer = new(1, 0.42f, 0.14f), Sound = LXGunSound.Sniper, Pitch = 0.68f, Loudness = 1.5f, Flash = 1.6f,
    };

    public static readonly LXWeaponDef Dshk = new()
    {
        Id = "dshk", Name = "DShK 12.7", Caliber = "12.7×108 mm", Class = LXWeaponClass.MachineGun,
        MuzzleVelocity = 850, BulletMass = 0.048f, Drag = 0.0006f, Magazine = 50, Rpm = 600, Reload = 6, Auto = true, Semi = false,
        Tracer = new(0.45f, 1, 0.3f), Sound = LXGunSound.Sniper, Pitch = 0.7f, Loudness = 1.5f, Flash = 1.6f,
    };

    public static readonly LXWeaponDef Cannon30 = new()
    {
        Id = "2a42", Name = "2A42 30 mm", Caliber = "30×165 mm", Class = LXWeaponClass.MachineGun,
        MuzzleVelocity = 970, BulletMass = 0.39f, Drag = 0.0004f, Magazine = 40, Rpm = 300, Reload = 8, Auto = true, Semi = false,
        Tracer = new(1, 0.55f, 0.2f), Sound = LXGunSound.Sniper, Pitch = 0.5f, Loudness = 2, Flash = 2.4f,
    };

    public static readonly LXWeaponDef Gun125 = new()
    {
        Id = "2a46", Name = "125 mm 2A46", Caliber = "125 mm", Class = LXWeaponClass.MachineGun,
        MuzzleVelocity = 900, BulletMass = 20, Drag = 0.0002f, Magazine = 1, Rpm = 8, Reload = 7, Auto = false, Semi = true,
        Tracer = new(1, 0.85f, 0.5f), Sound = LXGunSound.Sniper, Pitch = 0.32f, Loudness = 3, Flash = 4,
    };
}
