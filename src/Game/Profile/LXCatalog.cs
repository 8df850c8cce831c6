namespace Lorvex;

/// <summary>All that a player can own.</summary>
public static class LXCatalog
{
    /// <param name="Id">What stands before the first colon tells the kind: w weapon, uni uniform, hel helmet, vst vest, lk look,
    /// g equipment, m something on a weapon, d drone.</param>
    /// <param name="Price">0: everybody has it.</param>
    /// <param name="Team">-1: for both sides.</param>
    public sealed record Item(string Id, string Name, string Cat, int Price, string Weapon = "", int Team = -1, int Squad = -1)
    {
        public LXAttachment? Attachment { get; init; }

        /// <summary>Of what squads wear: its name, with a gap for theirs.</summary>
        public string Words { get; init; } = "";

        /// <summary>What is said of it where it is sold.</summary>
        public string About { get; init; } = "";

        /// <summary>The heading above it: mostly without what stands in brackets.</summary>
        public string Heading => WholeName ? LXLang.T(Name) : LXLang.T(Name).Split(" (")[0];

        public bool WholeName { get; init; }

        /// <summary>Puts its model on a node, in the cloth of a side; weapons are built from their own records.</summary>
        public Action<Node, int>? Show { get; init; }
    }

    const int UniformPrice = 250;
    const int HelmetPrice = 150;
    const int VestPrice = 200;

    static readonly Item[] equipment =
    [
        new("g:rpg7", "RPG-7 launcher (PG-7V)", "EQUIPMENT", 700, LXWeaponList.Launcher),
        new("g:jammer", "Drone jammer", "EQUIPMENT", 500)
        {
            About = "Cuts enemy radio drones around you for 20 s (static from 90 m, NO SIGNAL inside 35 m). Fibre-optic drones are "
                + "immune.",
            Show = static (on, _) => LXJammers.JammerPack(on),
        },
        new("g:nvg", "Night vision goggles (on the helmet)", "EQUIPMENT", 1000)
        {
            About = "Mounted on your helmet, seen by everyone. NVG button: lower them and see in the dark (green image).",
            Show = static (on, side) =>
            {
                LXWardrobe.Show(on, side, goggles: true);
                // first its front
                on.LocalRotation = Rotations.Euler(0, 180, 0);
            },
        },
        new("g:phone", "Smartphone (photos)", "EQUIPMENT", 0)
        {
            About = "Take photos in battle: selfie mode with your emotes, or rear camera. Use it from the backpack (SAC). Photos go to "
                + "your phone's gallery.",
            Show = static (on, _) =>
            {
                LXPhone.Model(on);
                // first its screen
                on.LocalRotation = Quaternion.Identity;
            },
        },
        new("g:pack", "Assault backpack (+ grenades, first aid)", "EQUIPMENT", 300)
        {
            About = "Carry more: +2 grenades, +2 bandages, +1 tourniquet and +1 painkiller every time you deploy. Everyone sees it on "
                + "your back.",
            Show = static (on, side) => LXWardrobe.Show(on, side, goggles: false),
        },
    ];

    /// <summary>Nothing was ever sold for these; for others whose place was taken, who has bought something keeps it.</summary>
    static readonly string[] withoutParts = ["urgi", "mg5"];

    public static IReadOnlyList<Item> All => catalog ??= BuildCatalog();

    static List<Item>? catalog;
    static Dictionary<string, Item> byId = [];

    static List<Item> BuildCatalog()
    {
        List<Item> all =
        [
            .. LXWeaponList.Primaries.Where(static weapon => !LXWeapons.Hidden(weapon.Id))
                .Select(static weapon => Weapon(weapon, "RIFLES")),
            .. LXWeaponList.Pistols.Where(static weapon => !LXWeapons.Removed(weapon.Id))
                .Select(static weapon => Weapon(weapon, "SIDEARMS")),
            .. Squads(static (side, squad) => [Outfit("uni", side, squad, side == 0 ? "{0} uniform (UA)" : "{0} uniform (RU)",
                UniformPrice)]),
            .. Squads(static (side, squad) => [Outfit("hel", side, squad, "{0} helmet", HelmetPrice),
                Outfit("vst", side, squad, "{0} vest", VestPrice)]),
            .. LXLook.ForSale(),
            .. equipment,
            .. Attachments(static one => one.On == LXAttachment.Spot.Lens),
            .. LXDroneKind.All.Select(Drone),
            .. Attachments(static one => one.On != LXAttachment.Spot.Lens),
        ];
        byId = all.ToDictionary(static item => item.Id);
        return all;

        static Item Weapon(LXWeaponDef weapon, string kind) => new("w:" + weapon.Id, weapon.Name, kind, weapon.Price, weapon.Id);

        static Item Drone(LXDroneKind kind, int number) => new($"d:{number}", kind.Name, "DRONES", kind.Price)
        {
            About = kind.About,
            WholeName = kind.WholeName,
            Show = (on, side) => LXModels.Drone(on, kind, out _),
        };

        static IEnumerable<Item> Attachments(Func<LXAttachment, bool> these) =>
            from weapon in LXWeaponList.All
            where !withoutParts.Contains(weapon.Id)
            from part in LXAttachment.All
            where these(part) && part.Price > 0 && part.Fits(weapon) && part.SoldFor(weapon)
            select new Item(part.ItemFor(weapon.Id), part.NameFor(weapon), "MODS",
                weapon.Pistol && part.PistolPrice > 0 ? part.PistolPrice : part.Price, weapon.Id) { Attachment = part };

        static Item Outfit(string kind, int side, int squad, string words, int price) => new($"{kind}:{side}:{squad}",
            words.Replace("{0}", LXFactions.Squad(side, squad).Name), "UNIFORMS", price, Team: side, Squad: squad) { Words = words };

        static IEnumerable<Item> Squads(Func<int, int, Item[]> items) =>
            from side in (int[])[0, 1]
            from squad in Enumerable.Range(0, LXFactions.Squads[side].Length)
            from item in items(side, squad)
            select item;
    }

    public static Item? Find(string id) => All.Count > 0 ? byId.GetValueOrDefault(id) : null;

    // ---- what of it is his ----

    internal static string OwnKey(string id) => "lx.own." + id;

    /// <summary>He paid for it, or got it as a gift.</summary>
    internal static bool Bought(string id) => Prefs.GetInt(OwnKey(id)) == 1;

    /// <summary>Given by a server, or bought. What can be fixed to a weapon is on it at once, in place of what was there.</summary>
    public static void Own(string id)
    {
        Prefs.SetInt(OwnKey(id), 1);
        if (Find(id) is { Attachment: { } part } item) LXMods.SetOn(item.Weapon, part.Letter, true);
        Prefs.Save();
    }

    /// <summary>What isn't sold is everybody's.</summary>
    public static bool Owns(string id)
    {
        if (id == "g:rpg7" && !LXWeapons.OurRpg) return false;
        return Bought(id) || Find(id) is not { Price: > 0 } item
            || (item.Id.StartsWith("w:", StringComparison.Ordinal) && BoughtAsOld(item.Weapon));
    }

    public static bool OwnsWeapon(string weapon) => Owns("w:" + weapon) || BoughtAsOld(weapon);

    /// <summary>Weapons have taken others' places: who had bought one keeps it.</summary>
    static bool BoughtAsOld(string weapon) => LXWeapons.OriginalsOf(weapon).Any(static old => Bought("w:" + old));
}
