namespace Lorvex;

/// <summary>The rows of the catalogue: what differs from the rest of the family.</summary>
public static partial class LXWeaponList
{
    // Who has it in his stores.
    const int Both = 0;
    const int Ukraine = 1;

    internal const int Russia = 2;

    static LXWeaponDef[] Rows() =>
    [
        new()
        {
            Id = "rpg7", Name = "RPG-7", Caliber = "PG-7V 85 mm", KitPath = "Lorvex/Weapons/rpg7lx", Class = LXWeaponClass.Launcher,
            Price = 700,
            Blurb = "Shoulder-fired grenade launcher. The PG-7V leaves at 115 m/s, its rocket lights 11 m out and drives it to 295 m/s. "
                + "Twenty metres behind the tube are no place to stand.",
            MuzzleVelocity = 115, BulletMass = 2.2f, Dispersion = 10, Zero = 200, EffectiveRange = 300,
            Rpm = 6, Magazine = 1, Reload = 4.17f, ReloadEmpty = 4.17f, Recoil = 0.45f, Mass = 8.5f, EyeRelief = 0.075f, Burst = (1, 1),
            Sound = LXGunSound.Sniper, Loudness = 1.6f, Flash = 0, Voice = new("rpg", "vask_rpg"),
        },
        Ak74("akm", "AK-74", Ukraine,
            "The Ukrainian soldier's rifle: wooden furniture, bakelite magazine, 5.45 that shoots flat and kicks little. "
                + "Iron sights, takes optics.")
            with { Price = 0, Bots = 2, Reload = 2.53f, ReloadEmpty = 3.07f },
        Ak74("ak74l", "AK-74 (light wood)", Ukraine,
            "Older AK-74 with pale wooden furniture and a bakelite magazine, straight out of the depot. "
                + "Iron sights, takes optics.")
            with { Price = 250, Bots = 1, Voice = Ak(0.97f) },
        Ak74("ak74b", "AK-74M (brown)", Ukraine,
            "AK-74M with brown polymer furniture and a folding stock: handy in trenches and vehicles. Iron sights, takes optics.")
            with { Price = 300, Bots = 1, Voice = Ak(1.02f) },
        Ak74("ak74z", "AK-74 wz.96", Ukraine,
            "Field-upgraded AK-74 with a telescopic stock, side rail and wooden grip: the Ukrainian frontline mix. "
                + "Iron sights, takes optics.")
            with { Price = 650, Bots = 1, Voice = Ak(0.95f) },
        Ak74("ak74n", "AK-74M", Russia,
            "Russian Army AK-74M with black polymer furniture and a folding stock. Iron sights, takes optics.")
            with { Price = 350, Bots = 1, Voice = Ak(0.99f) },
        Ak74("ak74p", "AK-74M (plum)", Russia,
            "The Russian soldier's rifle: AK-74M with the classic plum polymer furniture. Iron sights, takes optics.")
            with { Price = 0, Bots = 2, Voice = Ak(1.04f) },
        Ak74("ak74t", "AK-74M Tactical", Russia,
            "Modernised AK-74M with a railed handguard, tactical grip and modern stock: Russian special forces kit. "
                + "Iron sights, takes optics.")
            with { Price = 800, Bots = 1, Voice = Ak(1.06f) },
        Carbine("m4a1", "M4A1", Ukraine, "Western-supplied 5.56 carbine: light, fast and accurate. Iron sights, takes optics.")
            with { Bots = 1, BehindPeep = 0.07f },
        Carbine("acr", "ACR", Ukraine,
            "Modular 5.56 rifle with a long rail: steady in bursts, precise at range. Iron sights, takes optics.")
            with { Price = 1100, MuzzleVelocity = 900, Rpm = 700, Recoil = 0.8f, Voice = new("m4", "vask_mx16a4", 0.93f) },
        Carbine("m4b2", "M4 Block II", Ukraine,
            "Modernised M4 with a free-float rail: light, fast and steady. Iron sights, takes optics.")
            with { Price = 650, MuzzleVelocity = 890, Rpm = 820, Recoil = 0.8f, Voice = new("m4", "vask_mx16a4", 0.96f) },
        Carbine("acwi", "ACWI", Ukraine,
            "Heavy assault rifle with an under-barrel launcher rail: very stable in bursts. Iron sights, takes optics.")
            with { Price = 800, MuzzleVelocity = 900, Rpm = 750, Recoil = 0.75f, Voice = new("acwi", "vask_mx16a4") },
        Sniper("cm2000", "CM-2000", ".408 CheyTac", Both,
            "Long-range bolt-action sniper rifle with a 6× scope. One shot, one kill, out to 1500 m.")
            with
            {
                Price = 1600,
                MuzzleVelocity = 900, BulletMass = 0.0272f, Drag = 0.00045f, Dispersion = 0.5f, EffectiveRange = 1500, Magazine = 7,
                Rpm = 40, Recoil = 2.4f, Mass = 12, Loudness = 1.3f, Flash = 1.4f, CaseScale = new(1.8f, 1.8f, 1.7f),
                Voice = new("sniper50", "vask_l96x", Silenced: Heavy)
            },
        Sniper("scb750", "SCB-750", ".338 Lapua", Both,
            "Bolt-action precision rifle with a 6× scope: lighter than the CM-2000, deadly to 1200 m.")
            with
            {
                Price = 1300,
                MuzzleVelocity = 880, BulletMass = 0.0162f, CaseScale = new(1.6f, 1.6f, 1.55f),
                Voice = new("sniper50", "vask_l96x", 0.94f, Heavy)
            },
        Shotgun("m890", "M890 Shotgun", Both,
            "Pump-action 12 gauge: six buckshot pellets per shot, devastating in trenches and houses, and the best "
                + "answer to drones.")
            with { Price = 700, Rpm = 80, Recoil = 2.2f, Burst = (1, 2), ReloadStart = 0.8f, ReloadRound = 0.77f, ReloadEnd = 1.17f },
        Kalash("ak12", "AK-12", "5.45×39 mm", Russia,
            "Modern 5.45 Kalashnikov with a full top rail: flat-shooting and controllable, the Russian army's standard rifle. "
                + "Iron sights, takes optics.")
            with
            {
                Price = 900, Bots = 1,
                MuzzleVelocity = 880, BulletMass = 0.0034f, Drag = 0.00105f, Dispersion = 1.8f, Rpm = 700, Reload = 2.53f,
                ReloadEmpty = 3.07f, Recoil = 0.95f, Mass = 3.5f, Voice = new("ak12", "vask_ak", Silenced: Russian)
            },
        Carbine("mk18", "Mk18 CQBR", Ukraine,
            "Short-barrelled 5.56 carbine for trenches and houses: handy, fast-firing. Iron sights, takes optics.")
            with { Price = 700, MuzzleVelocity = 840, Rpm = 850, Voice = new("m4", "vask_mx16a4", 1.08f) },
        Kalash("ak200", "AK-200", "5.45×39 mm", Russia,
            "Latest Kalashnikov with a full rail and polymer furniture: 5.45, fast and flat. Iron sights, takes optics.")
            with
            {
                Price = 950,
                MuzzleVelocity = 880, BulletMass = 0.0034f, Drag = 0.00105f, Dispersion = 1.8f, Rpm = 700, Reload = 2.53f,
                ReloadEmpty = 3.07f, Recoil = 0.95f, Voice = new("vask_ak", Pitch: 0.97f, Silenced: Russian)
            },
        Carbine("m16a4", "M16A4", Ukraine,
            "Full-length 5.56 rifle: long barrel, flat trajectory, accurate far out. Iron sights, takes optics.")
            with { Price = 600, MuzzleVelocity = 950, Voice = new("vask_mx16a4", Pitch: 0.97f) },
        Kalash("asval", "AS Val", "9×39 mm", Russia,
            "Integrally suppressed assault rifle: heavy subsonic bullets, almost no sound or flash. "
                + "Deadly up close, quiet at night.")
            with
            {
                Price = 1400,
                MuzzleVelocity = 295, BulletMass = 0.016f, Drag = 0.0021f, EffectiveRange = 300, Magazine = 20, Rpm = 900,
                Reload = 2.83f, ReloadEmpty = 3.5f, Recoil = 0.7f, Mass = 2.6f, Sound = LXGunSound.Suppressed, Suppressed = true,
                Loudness = 0.35f, Flash = 0.15f, Voice = new("vask_asval", Silenced: Heavy)
            },
        Kalash("g3", "G3A3", "7.62×51 mm", Ukraine,
            "Heavy 7.62 NATO battle rifle: hits like a hammer and reaches far, kicks hard in full auto. Iron sights, takes optics.")
            with
            {
                Price = 1000,
                MuzzleVelocity = 800, BulletMass = 0.0095f, Drag = 0.00095f, Dispersion = 1.6f, EffectiveRange = 600, Magazine = 20,
                Rpm = 550, Reload = 2.62f, ReloadEmpty = 3.87f, Recoil = 1.6f, Mass = 4.4f,
                Voice = new("vask_g3", Pitch: 0.98f, Silenced: Heavy)
            },
        Kalash("mk14", "Mk 14 EBR", "7.62×51 mm", Ukraine,
            "Semi-automatic 7.62 marksman rifle in an aluminium chassis: precise fire out to 800 m. Iron sights, takes optics.")
            with
            {
                Price = 1300,
                Class = LXWeaponClass.Marksman, MuzzleVelocity = 850, BulletMass = 0.0095f, Drag = 0.00092f, Dispersion = 1, Zero = 200,
                EffectiveRange = 800, Magazine = 20, Auto = false, Reload = 2.67f, ReloadEmpty = 3.32f, Recoil = 1.7f, Mass = 5.1f,
                Sound = LXGunSound.Sniper, Burst = (1, 2), Voice = new("vask_mk14ebr", Pitch: 1.02f, Silenced: Heavy)
            },
        Kalash("svdm", "SVD Dragunov", "7.62×54R mm", Russia,
            "Soviet semi-automatic marksman rifle: the long arm of every squad, accurate to 800 m. Iron sights, takes optics.")
            with
            {
                Price = 1200,
                Class = LXWeaponClass.Marksman, MuzzleVelocity = 830, BulletMass = 0.0096f, Drag = 0.0009f, Dispersion = 1, Zero = 200,
                EffectiveRange = 800, Magazine = 10, Rpm = 300, Auto = false, Reload = 3.17f, ReloadEmpty = 3.5f, Recoil = 1.9f,
                Mass = 4.3f, Sound = LXGunSound.Sniper, Burst = (1, 2), Voice = new("vask_svd", Pitch: 1.02f, Silenced: Heavy)
            },
        Sniper("l96", "L96A1", "7.62×51 mm", Ukraine, "British bolt-action precision rifle: robust, accurate, five-shot magazine.")
            with { Price = 1400, Magazine = 10, Recoil = 2.1f, Mass = 6.5f },
        Sniper("kar98k", "Kar98k", "7.92×57 mm", Both,
            "Old bolt-action rifle, still found in every storeroom: five rounds loaded from a stripper clip, one heavy "
                + "bullet at a time.")
            with
            {
                MuzzleVelocity = 760, BulletMass = 0.0128f, EffectiveRange = 700, Rpm = 40, Reload = 4.67f, Recoil = 2.2f, Mass = 4,
                Sight = LXSight.Iron, MinZoom = 1, MaxZoom = 1, ReloadStart = 1.27f, ReloadRound = 0.77f, ReloadEnd = 2,
                Voice = new("vask_kar98k", Silenced: Heavy)
            },
        Kalash("mp5", "MP5", "9×19 mm", Both,
            "Classic 9 mm submachine gun: light, fast, very controllable, made for houses and trenches.")
            with
            {
                Price = 600,
                MuzzleVelocity = 400, BulletMass = 0.008f, Drag = 0.0025f, Dispersion = 2.6f, Zero = 50, EffectiveRange = 150,
                Rpm = 800, Reload = 3, ReloadEmpty = 4, Recoil = 0.45f, Mass = 3, Sound = LXGunSound.Pistol,
                Voice = new("vask_mps5", Pitch: 1.05f, Silenced: Small)
            },
        Kalash("p90", "P90", "5.7×28 mm", Both, "Bullpup personal defence weapon: 50-round magazine on top, very fast and steady.")
            with
            {
                Price = 900,
                BulletMass = 0.002f, Drag = 0.0018f, Dispersion = 2.4f, Zero = 50, EffectiveRange = 200, Magazine = 50, Rpm = 900,
                Reload = 3.25f, ReloadEmpty = 3.68f, Recoil = 0.4f, Mass = 3, Sound = LXGunSound.Pistol,
                Voice = new("vask_pdw90", Pitch: 1.08f, Silenced: Small)
            },
        Kalash("vector", "Vector", ".45 ACP", Both, "Futuristic .45 submachine gun: blistering rate of fire with almost no muzzle climb.")
            with
            {
                Price = 1000,
                MuzzleVelocity = 290, BulletMass = 0.015f, Drag = 0.0024f, Dispersion = 2.6f, Zero = 50, EffectiveRange = 120,
                Magazine = 25, Rpm = 1100, Reload = 3, ReloadEmpty = 4.33f, Recoil = 0.55f, Mass = 3.2f, Sound = LXGunSound.Pistol,
                Voice = new("vask_strikerv", Pitch: 1.03f, Silenced: Small)
            },
        Kalash("mg5", "MG5", "7.62×51 mm", Both,
            "Belt-fed 7.62 machine gun: 100-round belt, suppressive fire that pins a whole trench down. Long to reload.")
            with
            {
                Price = 1500,
                Class = LXWeaponClass.MachineGun, MuzzleVelocity = 820, BulletMass = 0.0095f, Drag = 0.00095f, Dispersion = 2.5f,
                EffectiveRange = 800, Magazine = 100, Rpm = 800, Reload = 6.15f, ReloadEmpty = 6.85f, Recoil = 1.3f, Mass = 11,
                Burst = (5, 12), Voice = new("vask_mgx5", Pitch: 0.96f, Silenced: Heavy)
            },
        Kalash("rpk", "RPK", "7.62×39 mm", Both,
            "Kalashnikov light machine gun: long heavy barrel, bipod and a 45-round magazine. Reloads like an AK.")
            with
            {
                Price = 1000,
                Class = LXWeaponClass.MachineGun, MuzzleVelocity = 745, Dispersion = 2, EffectiveRange = 600, Magazine = 45, Reload = 2.53f,
                ReloadEmpty = 3.07f, Recoil = 1.15f, Mass = 5, Burst = (4, 9), Voice = Ak(0.97f)
            },
        Kalash("pkm", "PKM", "7.62×54 mmR", Both,
            "The Kalashnikov belt-fed machine gun: 100-round box, heavy 7.62×54R that keeps a whole sector down. Long to reload.")
            with
            {
                Price = 1300,
                Class = LXWeaponClass.MachineGun, MuzzleVelocity = 825, BulletMass = 0.0096f, Drag = 0.00095f, Dispersion = 2.4f,
                EffectiveRange = 800, Magazine = 100, Rpm = 650, Reload = 6.15f, ReloadEmpty = 6.85f, Recoil = 1.35f, Mass = 9,
                Burst = (5, 12), Eject = new(1, 0.35f, -0.05f), Voice = new("vask_mgx5", Pitch: 0.9f, Silenced: Heavy)
            },
        Shotgun("ksg12", "KSG-12", Both, "Bullpup pump shotgun with twin tubes: twelve shells, reloaded one by one.")
            with
            {
                Price = 900,
                Magazine = 12, Rpm = 70, Recoil = 2.1f, Burst = (1, 2), ReloadStart = 0.8f, ReloadRound = 0.77f, ReloadEnd = 1.17f,
                Voice = new("vask_kxg12", Pitch: 0.97f)
            },
        Shotgun("drake12", "Drake-12", Both, "Magazine-fed semi-automatic shotgun: eight fast shots, swapped in one go.")
            with
            {
                Price = 1000,
                Rpm = 300, Reload = 2.83f, ReloadEmpty = 3.33f, Recoil = 2, Burst = (1, 3), Voice = new("vask_drake12", Pitch: 1.03f)
            },
        Handgun("colt1911", "M1911", ".45 ACP", Both, "The old .45: seven heavy rounds, a solid kick.")
            with
            {
                Price = 0,
                MuzzleVelocity = 250, BulletMass = 0.015f, Rpm = 400, Reload = 2.5f, ReloadEmpty = 2.7f, Recoil = 0.8f, Mass = 1.1f,
                Voice = new("vask_m1911", Silenced: Small)
            },
        Handgun("g18", "X18", "9×19 mm", Both, "Select-fire 9 mm pistol: empties its magazine in a second.")
            with
            {
                Price = 400,
                MuzzleVelocity = 375, BulletMass = 0.008f, Magazine = 17, Rpm = 1100, Auto = true, Reload = 2.32f,
                ReloadEmpty = 2.58f, Recoil = 0.5f, Mass = 0.9f
            },
        Handgun("deagle", "DGL-50", ".50 AE", Both, "Huge .50 calibre pistol: one hit, one drop - if you can hold it.")
            with
            {
                Price = 600,
                MuzzleVelocity = 470, BulletMass = 0.019f, Rpm = 180, Reload = 2.67f, ReloadEmpty = 3.67f, Recoil = 1.8f, Mass = 2,
                Voice = new("vask_dgl50", Pitch: 0.95f, Silenced: Small)
            },
    ];

    // ---- how they sound ----

    // With a silencer on them.
    const string Small = "silp";
    const string Heavy = "silbig";
    const string Russian = "silru";

    static LXGunVoice Ak(float pitch = 1) => new("ak", "vask_ak", pitch, Russian);

    // ---- families ----

    static LXWeaponDef Kalash(string id, string name, string caliber, int side, string blurb) => new()
    {
        Id = id, Name = name, Caliber = caliber, Side = side, Blurb = blurb, KitPath = "Lorvex/Weapons/" + id,
        MuzzleVelocity = 715, BulletMass = 0.0079f, Drag = 0.00117f, Dispersion = 2.2f, EffectiveRange = 500,
        Magazine = 30, Rpm = 600, Auto = true, Reload = 2.3f, Recoil = 1.25f, Mass = 3.6f,
        CaseKit = "ak74m", Voice = Ak(),
    };

    static LXWeaponDef Ak74(string id, string name, int side, string blurb) =>
        Kalash(id, name, "5.45×39 mm", side, blurb)
            with
            {
                MuzzleVelocity = 880, BulletMass = 0.0034f, Drag = 0.00105f, Dispersion = 2, Rpm = 650, Recoil = 1, Mass = 3.4f,
                SideRailed = true
            };

    static LXWeaponDef Carbine(string id, string name, int side, string blurb) => new()
    {
        Id = id, Name = name, Caliber = "5.56×45 mm", Side = side, Blurb = blurb, KitPath = "Lorvex/Weapons/" + id,
        MuzzleVelocity = 880, BulletMass = 0.004f, Drag = 0.00108f, Dispersion = 1.6f, EffectiveRange = 500,
        Magazine = 30, Rpm = 800, Auto = true, Reload = 2.67f, ReloadEmpty = 3.17f, Recoil = 0.85f, Mass = 3.9f,
        CaseKit = "urgi", Pitch = 1.06f, Voice = new("m4", "vask_mx16a4"),
    };

    static LXWeaponDef Sniper(string id, string name, string caliber, int side, string blurb) => new()
    {
        Id = id, Name = name, Caliber = caliber, Side = side, Blurb = blurb, KitPath = "Lorvex/Weapons/" + id,
        Class = LXWeaponClass.Marksman,
        MuzzleVelocity = 850, BulletMass = 0.0095f, Drag = 0.0005f, Dispersion = 0.6f, Zero = 200, EffectiveRange = 1200,
        Magazine = 5, Rpm = 45, Reload = 3.33f, ReloadEmpty = 4.67f, Recoil = 2, Mass = 7, Burst = (1, 1),
        Sight = LXSight.Scope, Reticle = Reticle.Razor, MinZoom = 6, MaxZoom = 6, EyeRelief = 0.08f,
        CaseKit = "ak74m", Sound = LXGunSound.Sniper, Loudness = 1.2f, Flash = 1.2f, Voice = new("vask_l96x", Silenced: Heavy),
    };

    static LXWeaponDef Shotgun(string id, string name, int side, string blurb) =>
        Kalash(id, name, "12 gauge", side, blurb) with
        {
            MuzzleVelocity = 420, BulletMass = 0.0048f, Drag = 0.006f, Dispersion = 3, Zero = 25, EffectiveRange = 40,
            Magazine = 8, Auto = false, Reload = 4, Pellets = 6,
            Sound = LXGunSound.Shotgun, Loudness = 1.25f, Flash = 1.5f, CaseScale = new(2.2f, 2.2f, 1.6f), EjectSpeed = 2.4f,
            Voice = new("shotgun", "vask_kxg12"),
        };

    static LXWeaponDef Handgun(string id, string name, string caliber, int side, string blurb) => new()
    {
        Id = id, Name = name, Caliber = caliber, Side = side, Blurb = blurb, KitPath = "Lorvex/Weapons/" + id, Class = LXWeaponClass.Pistol,
        Price = 200,
        Drag = 0.0024f, Dispersion = 3, Zero = 25, EffectiveRange = 50, Magazine = 7, Reload = 2.4f, EyeRelief = 0.35f, Burst = (1, 3),
        CaseKit = "ak74m", CaseScale = new(0.8f, 0.8f, 0.6f), Sound = LXGunSound.Pistol, Pitch = 1.1f,
        Voice = new("vask_x18", Silenced: Small),
    };
}
