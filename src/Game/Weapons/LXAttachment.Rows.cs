namespace Lorvex;

/// <summary>Everything that can be fixed to weapons, as the shop lists it. A new one is a row here, and its model.</summary>
public sealed partial class LXAttachment
{
    public const char Silencer = 's';
    public const char Lamp = 'l';
    public const char ThermalMode = 't';

    /// <summary>Reaches from the side of an older receiver over its cover, for what belongs on top. It comes along with that.</summary>
    public static readonly LXAttachment Rail =
        new() { Letter = 'c', On = Spot.Receiver, Node = "LX rail", Model = "rail_ak" };

    public static readonly LXAttachment[] All =
    [
        new()
        {
            Letter = ThermalMode, On = Spot.Lens, Name = "Thermal mode", Price = 450,
            Title = "THERMAL SCOPE MODE", About = "Thermal view in the weapon's own scope",
        },
        new()
        {
            Letter = Silencer, On = Spot.Muzzle, Pistols = true, Name = "Silencer", Price = 150, PistolPrice = 100,
            Title = "SILENCER", About = "SOCOM sound, quieter shots", Node = "LX silencer", Model = "silencer",
        },
        new()
        {
            Letter = Lamp, On = Spot.Side, Pistols = true, Name = "Flashlight", Price = 80,
            Title = "FLASHLIGHT", About = "Weapon light, LIGHT button to switch on", Node = LXMods.LampName,
        },
        new()
        {
            Letter = 'r', On = Spot.Top, Rank = 1, Name = "Red dot", Price = 120,
            Title = "RED DOT", About = "Small red dot reflex sight", Node = "LX red dot", Model = "reddot",
        },
        new()
        {
            Letter = 'h', On = Spot.Top, Rank = 3, Name = "Holographic sight", Price = 140, Ring = true,
            Title = "HOLOGRAPHIC SIGHT", About = "Holographic reticle, no zoom", Node = "LX holo", Model = "holo",
        },
        new()
        {
            Letter = 'q', On = Spot.Top, Rank = 2, Name = "Thermal holographic sight", Price = 350, Ring = true, Thermal = true,
            Title = "THERMAL HOLO SIGHT", About = "Thermal view when aiming: hot = yellow", Node = "LX holo T", Model = "holo",
        },
        new()
        {
            Letter = 'a', On = Spot.Top, Rank = 6, Name = "ACOG scope (x2)", Price = 300, Zoom = 2,
            Title = "ACOG SCOPE", About = "2x magnified combat scope", Node = "LX acog", Model = "acog",
        },
        new()
        {
            Letter = 'i', On = Spot.Top, Rank = 4, Name = "REAP-IR thermal scope (x3)", Price = 550, Zoom = 3, Thermal = true,
            Title = "REAP-IR THERMAL SCOPE", About = "3x thermal scope: hot = white on black", Node = "LX reap", Model = "reap",
        },
        new()
        {
            Letter = 'k', On = Spot.Top, Rank = 7, Name = "Aimpoint red dot", Price = 160,
            Title = "AIMPOINT RED DOT", About = "Tube red dot from the AK-74 pack, no zoom",
            Node = "LX aimpoint", Model = "aimpoint", SideModel = "aimpoint_ak",
        },
        new()
        {
            Letter = 'p', On = Spot.Top, Rank = 5, Name = "1P29 scope (x4)", Price = 380, Zoom = 4,
            Title = "1P29 SCOPE (x4)", About = "Russian 4x scope on the AK side rail",
            Node = "LX 1p29", Model = "p1p29_top", SideModel = "p1p29", SideAt = new(0, 0.0942f, -0.7469f),
            SoldFor = static weapon => weapon.Side == LXWeaponList.Russia || weapon.Id.StartsWith("ak", StringComparison.Ordinal),
        },
        new()
        {
            Letter = 'g', On = Spot.Handguard, Name = "Vertical grip", Price = 60,
            Title = "VERTICAL GRIP", About = "Foregrip under the handguard", Node = "LX grip", Model = "grip_a",
        },
        new()
        {
            Letter = 'b', On = Spot.Muzzle, Name = "Muzzle brake", Price = 60,
            Title = "MUZZLE BRAKE", About = "Muzzle brake (not with silencer)", Node = "LX brake", Model = "brake",
        },
        Rail,
    ];

    static readonly Dictionary<char, LXAttachment> byLetter = All.ToDictionary(static one => one.Letter);

    static readonly Dictionary<string, LXAttachment> byNode =
        All.Where(static one => one.Node != "").ToDictionary(static one => one.Node);

    public static LXAttachment? Get(char letter) => byLetter.GetValueOrDefault(letter);

    /// <summary>What this part of a weapon is, if somebody has fixed it there.</summary>
    public static LXAttachment? Of(Node part) => byNode.GetValueOrDefault(part.Name);
}
