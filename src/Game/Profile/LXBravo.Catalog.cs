/*
 * Puts together the list of items with their prices, and answers whether the player owns one.
 * Catalog is built on first use from the weapon, squad and look lists and the price tables here;
 * the same pass fills byId, in which Find looks items up. Ownership isn't kept on the items: a
 * purchase is a 1 in Prefs under the item's id. Owns weighs that mark against the catalog price,
 * and against purchases of weapons that others have replaced. The ids tie tables, stored purchases
 * and checks together, so changing one loses what was bought under it.
 */
namespace Lorvex;

/// <summary>All that a player can own.</summary>
public sealed partial class LXBravo
{
    /// <param name="Id">What stands before the first colon tells the kind: w weapon, uni uniform, hel helmet, vst vest, lk look,
    /// g equipment, m something on a weapon, d drone.</param>
    /// <param name="Price">0: everybody has it.</param>
    /// <param name="Team">-1: for both sides.</param>
    public sealed record Item(string Id, string Name, string Cat, int Price, string Weapon = "", int Team = -1, int Squad = -1);

    const int UniformPrice = 250;
    const int HelmetPrice = 150;
    const int VestPrice = 200;
    const int ThermalPrice = 450;
    /// <summary>
    /// This and PistolPrice count only for weapons that weaponPrices doesn't name: a forgotten
    /// entry makes a weapon cost something, not free.
    /// </summary>
    const int RiflePrice = 500;
    const int PistolPrice = 200;

    /// <summary>
    /// A 0 gives the weapon to everybody, as Owns asks for a purchase only above 0. Raising a 0
    /// therefore takes the weapon from those who have no purchase stored.
    /// </summary>
    static readonly Dictionary<string, int> weaponPrices = new()
    {
        ["ak74"] = 0, ["akm"] = 0, ["ak74p"] = 0, ["colt1911"] = 0, ["g17"] = 0,
        ["m1911"] = 200, ["ak74l"] = 250, ["ak74b"] = 300, ["ak74n"] = 350, ["ak74m"] = 400, ["g18"] = 400,
        ["m4a1"] = 500, ["kar98k"] = 500, ["python"] = 500, ["hk416"] = 600, ["m16a4"] = 600, ["mp5"] = 600, ["deagle"] = 600,
        ["m4b2"] = 650, ["ak74z"] = 650, ["mk18"] = 700, ["m890"] = 700, ["acwi"] = 800, ["ak74t"] = 800,
        ["ak12"] = 900, ["p90"] = 900, ["ksg12"] = 900, ["ak200"] = 950,
        ["rpk"] = 1000, ["svd"] = 1000, ["g3"] = 1000, ["vector"] = 1000, ["drake12"] = 1000, ["acr"] = 1100, ["urgi"] = 1200,
        ["svdm"] = 1200, ["pkm"] = 1300, ["scb750"] = 1300, ["mk14"] = 1300, ["asval"] = 1400, ["l96"] = 1400, ["mg5"] = 1500,
        ["cm2000"] = 1600,
    };

    static readonly Item[] equipment =
    [
        new("g:rpg7", "RPG-7 launcher (PG-7V)", "EQUIPMENT", 700, LXWeaponList.Launcher),
        new("g:jammer", "Drone jammer", "EQUIPMENT", 500),
        new("g:nvg", "Night vision goggles (on the helmet)", "EQUIPMENT", 1000),
        new("g:phone", "Smartphone (photos)", "EQUIPMENT", 0),
        new("g:pack", "Assault backpack (+ grenades, first aid)", "EQUIPMENT", 300),
    ];

    static readonly Item[] drones =
    [
        new("d:0", "FPV anti-vehicle (heavy RPG)", "DRONES", 0),
        new("d:1", "FPV infantry (frag)", "DRONES", 400),
        new("d:2", "Thermal fibre-optic FPV (RPG)", "DRONES", 2000),
        new("d:3", "DJI grenade dropper (4 grenades)", "DRONES", 800),
    ];

    /// <summary>What can be put on which weapons.</summary>
    static readonly (char Letter, string Name, int Price, Func<LXWeaponDef, bool> Fits)[] attachments =
    [
        ('s', "Silencer", 150, static weapon => !weapon.Suppressed),
        ('l', "Flashlight", 80, static _ => true),
        ('r', "Red dot", 120, TakesSight),
        ('h', "Holographic sight", 140, TakesSight),
        ('q', "Thermal holographic sight", 350, TakesSight),
        ('a', "ACOG scope (x2)", 300, TakesSight),
        ('i', "REAP-IR thermal scope (x3)", 550, TakesSight),
        ('k', "Aimpoint red dot", 160, TakesSight),
        ('p', "1P29 scope (x4)", 380, static weapon => TakesSight(weapon)
            && (weapon.Side == 2 || weapon.Id.StartsWith("ak", StringComparison.Ordinal))),
        ('g', "Vertical grip", 60, static weapon => !weapon.Pistol),
        ('b', "Muzzle brake", 60, static weapon => weapon is { Pistol: false, Suppressed: false }),
    ];

    /// <summary>Nothing can be put on these.</summary>
    static readonly string[] bare = [LXWeaponList.Launcher, "urgi", "mg5"];

    /// <summary>
    /// Takes the place of the 150 in attachments when the weapon is a pistol. The Fits rules leave
    /// a pistol just the silencer, unless it is suppressed already, and the flashlight at its usual
    /// 80.
    /// </summary>
    const int PistolSilencerPrice = 100;

    /// <summary>
    /// The "or" belongs to the pattern, so a pistol fails with either sight. A weapon with
    /// LXSight.Scope takes no other sight; BuildCatalog offers it the thermal mode instead.
    /// </summary>
    static bool TakesSight(LXWeaponDef weapon) => !weapon.Pistol && weapon.Sight is LXSight.Iron or LXSight.Reflex;

    /// <summary>
    /// Built once and then kept: what LXWeapons.Hidden and LXWeapons.Removed answer at that moment
    /// decides which weapons stay listed.
    /// </summary>
    public static IReadOnlyList<Item> Catalog => catalog ??= BuildCatalog();

    static List<Item>? catalog;
    /// <summary>
    /// Empty until BuildCatalog replaces it, so go through Find, which has the catalog built first.
    /// </summary>
    static Dictionary<string, Item> byId = [];

    static List<Item> BuildCatalog()
    {
        // The order here is the order of the catalog. Squads runs twice, so the uniforms come
        // before the first helmet, while helmet and vest of one squad stay together: hel:0:0,
        // vst:0:0, hel:0:1.
        List<Item> all =
        [
            .. LXWeaponList.Primaries.Where(static weapon => !LXWeapons.Hidden(weapon.Id))
                .Select(static weapon => Weapon(weapon, "RIFLES", RiflePrice)),
            .. LXWeaponList.Pistols.Where(static weapon => !LXWeapons.Removed(weapon.Id))
                .Select(static weapon => Weapon(weapon, "SIDEARMS", PistolPrice)),
            .. Squads(static (side, squad, name) => [Outfit("uni", side, squad, $"{name} uniform ({(side == 0 ? "UA" : "RU")})",
                UniformPrice)]),
            .. Squads(static (side, squad, name) => [Outfit("hel", side, squad, name + " helmet", HelmetPrice),
                Outfit("vst", side, squad, name + " vest", VestPrice)]),
            .. LXLook.ForSale(),
            .. equipment,
            .. LXWeaponList.All.Where(static weapon => weapon.Sight == LXSight.Scope)
                .Select(static weapon => new Item($"m:{weapon.Id}:t", $"Thermal mode · {weapon.Name} scope", "MODS", ThermalPrice,
                weapon.Id)),
            .. drones,
            .. from weapon in LXWeaponList.All
               where !bare.Contains(weapon.Id)
               from part in attachments
               where part.Fits(weapon)
               select new Item($"m:{weapon.Id}:{part.Letter}", $"{part.Name} · {weapon.Name}", "MODS",
                   part.Letter == 's' && weapon.Pistol ? PistolSilencerPrice : part.Price, weapon.Id),
        ];
        // Throws if two items share an id. The thermal mode of scoped weapons already uses the
        // letter t, so an attachment with that letter must not fit them.
        byId = all.ToDictionary(static item => item.Id);
        return all;

        static Item Weapon(LXWeaponDef weapon, string kind, int usual) =>
            new("w:" + weapon.Id, weapon.Name, kind, weaponPrices.GetValueOrDefault(weapon.Id, usual), weapon.Id);

        static Item Outfit(string kind, int side, int squad, string name, int price) =>
            new($"{kind}:{side}:{squad}", name, "UNIFORMS", price, Team: side, Squad: squad);

        // The squad number is its index in that side's list and goes into the id: reordering
        // LXFactions.Squads would move stored purchases to other outfits.
        static IEnumerable<Item> Squads(Func<int, int, string, Item[]> items) =>
            from side in (int[])[0, 1]
            from squad in Enumerable.Range(0, LXFactions.Squads[side].Length)
            from item in items(side, squad, LXFactions.Squad(side, squad).Name)
            select item;
    }

    /// <summary>
    /// Catalog is read first because that fills byId; without it the first lookup would find
    /// nothing.
    /// </summary>
    public static Item? Find(string id) => Catalog.Count > 0 ? byId.GetValueOrDefault(id) : null;

    // ---- what of it is his ----

    internal static string OwnKey(string id) => "lx.own." + id;

    /// <summary>He paid for it, or got it as a gift.</summary>
    internal static bool Bought(string id) => Prefs.GetInt(OwnKey(id)) == 1;

    /// <summary>What isn't sold is everybody's.</summary>
    public static bool Owns(string id)
    {
        // Stands before the purchase check: while OurRpg is off, not even a bought launcher
        // counts.
        if (id == "g:rpg7" && !LXWeapons.OurRpg) return false;
        // An id that the catalog doesn't know counts as owned, like one with price 0. For w:m4a1
        // at 500 it takes its own purchase or that of a weapon it replaced; other kinds of item
        // have only their own.
        return Bought(id) || Find(id) is not { Price: > 0 } item
            || (item.Id.StartsWith("w:", StringComparison.Ordinal) && BoughtAsOld(item.Weapon));
    }

    public static bool OwnsWeapon(string weapon) => Owns("w:" + weapon) || BoughtAsOld(weapon);

    /// <summary>Weapons have taken others' places: who had bought one keeps it.</summary>
    static bool BoughtAsOld(string weapon) => LXWeapons.OriginalsOf(weapon).Any(static old => Bought("w:" + old));
}
