namespace Lorvex;

public sealed partial record LXVehKind
{
    static readonly LXVehKind tank = new()
    {
        Id = "", Name = "", Seats = 3, Tracked = true, Heavy = true, Top = 15, Reverse = 4,
        YawNode = "TurretYaw", PitchNode = "TurretPitch", Gun = LXGunMount.Gun125, Traverse = 25, Magazine = 1,
        MinPitch = -6, MaxPitch = 14, Reload = 7, Energy = 20_000, Shell = 1.6f,
    };

    public static readonly LXVehKind[] All =
    [
        new()
        {
            Id = "M1114", Name = "HUMVEE M1114 · M2 .50", ModelUA = "veh_m1114", Seats = 5, Cabin = true, Wheelbase = 3.3f,
            YawNode = "Cupola", PitchNode = "M2", Gun = LXGunMount.M2, Traverse = 90, MinPitch = -12, Energy = 4200,
            Everywhere = true, ForBots = true,
        },
        new()
        {
            Id = "Tigr", Name = "GAZ TIGR", ModelRU = "veh_tigr", Cabin = true, Wheelbase = 3.3f, Everywhere = true, ForBots = true,
        },
        new()
        {
            Id = "MATV", Name = "M-ATV", ModelUA = "test_matv", Seats = 5,
            Mass = 11_000, Torque = 22_000, Top = 20,
        },
        new()
        {
            Id = "L200", Name = "MITSUBISHI L200", ModelUA = "test_l200", Seats = 5,
            Mass = 2100, Torque = 3200, Top = 24,
        },
        new()
        {
            Id = "DShK", Name = "TECHNICAL · DShK 12.7", ModelRU = "test_dshk", Seats = 5,
            Mass = 2300, Torque = 3400, Top = 23,
            YawNode = "TurretYaw", PitchNode = "TurretPitch", Gun = LXGunMount.Dshk, Traverse = 100, Magazine = 50, MaxPitch = 50,
        },
        new()
        {
            Id = "Ural", Name = "URAL-4320 · LOGISTICS (FOB)", ModelUA = "test_ural_ua", ModelRU = "test_ural", Seats = 10, Cabin = true,
            Mass = 9000, Torque = 16_000, Top = 19, Supplies = 1000, StepOut = 0.8f, Everywhere = true,
        },
        new()
        {
            Id = "BMP2", Name = "BMP-2 · 2A42 30 mm", ModelRU = "test_bmp2", Seats = 10, Tracked = true, Heavy = true,
            Mass = 14_000, Torque = 30_000, Top = 16, Reverse = 5,
            YawNode = "TurretYaw", PitchNode = "TurretPitch", Gun = LXGunMount.Cannon30, Traverse = 40, Magazine = 40,
            MinPitch = -5, MaxPitch = 60, Reload = 8, Energy = 9000, Shell = 0.35f,
        },
        tank with { Id = "T64", Name = "T-64BM BULAT", ModelUA = "test_t64", Mass = 40_000, Torque = 95_000 },
        tank with { Id = "T90", Name = "T-90A", ModelRU = "test_t90", Mass = 46_000, Torque = 105_000 },
        new()
        {
            Id = "Mi8", Name = "Mi-8MTV · 10 SOLDIERS", ModelUA = "test_mi8_ua", ModelRU = "test_mi8_ru", Seats = 11,
            Heli = true, Cabin = true, Mass = 11_000, Top = 45,
        },
        new()
        {
            Id = "BTR80", Name = "BTR-80 · KPVT 14.5", ModelUA = "veh_btr80_ua", ModelRU = "veh_btr80", Seats = 8, Heavy = true,
            Wheelbase = 4.4f, Mass = 13_600, Torque = 26_000, Top = 18, Reverse = 5, MaxSteer = 28,
            YawNode = "Cupola", PitchNode = "Turret", Gun = LXGunMount.Kpvt, Traverse = 45, Magazine = 50,
            MinPitch = -5, MaxPitch = 55, Reload = 8, Energy = 6500, ForBots = true,
        },
    ];
}
