namespace Lorvex;

/// <summary>The guns that vehicles carry.</summary>
public static class LXGunMount
{
    public static readonly LXWeaponDef Kpvt = new()
    {
        Id = "kpvt", Name = "KPVT", Caliber = "14.5×114 mm", Class = LXWeaponClass.MachineGun,
        MuzzleVelocity = 1000, BulletMass = 0.064f, Drag = 0.0005f, Dispersion = 3, Zero = 300, EffectiveRange = 2000,
        Magazine = 50, Rpm = 600, Reload = 9, Auto = true, Semi = false, Recoil = 3, Mass = 52, Burst = (4, 9),
        TracerEvery = 3, Tracer = new(0.45f, 1, 0.3f), Sound = LXGunSound.Sniper, Pitch = 0.62f, Loudness = 1.6f, Flash = 1.8f,
        CaseKit = "ak74m", CaseScale = new(2.3f, 2.3f, 2.6f), Eject = new(1, -0.3f, 0), EjectSpeed = 2,
    };

    public static readonly LXWeaponDef M2 = new()
    {
        Id = "m2", Name = "M2 Browning", Caliber = ".50 BMG", Class = LXWeaponClass.MachineGun,
        MuzzleVelocity = 890, BulletMass = 0.042f, Drag = 0.0006f, Dispersion = 3, Zero = 300, EffectiveRange = 1800,
        Magazine = 100, Rpm = 550, Reload = 8, Auto = true, Semi = false, Recoil = 2.4f, Mass = 38, Burst = (5, 10),
        TracerEvery = 4, Tracer = new(1, 0.42f, 0.14f), Sound = LXGunSound.Sniper, Pitch = 0.68f, Loudness = 1.5f, Flash = 1.6f,
        CaseKit = "ak74m", CaseScale = new(2, 2, 2.2f), Eject = -Vector3.UnitY, EjectSpeed = 1.5f,
    };
}
