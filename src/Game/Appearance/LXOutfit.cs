namespace Lorvex;

/// <summary>
/// What a player's client sends of his uniform: five small numbers. Bits 0-1 and 4-5 of the jacket say whose squad's jacket and
/// trousers he wears, 2-3 and 6-7 their cut; the vest's low half says whose vest, its high half which one. A squad of 0 is his own, k
/// is squad k - 1.
/// </summary>
public readonly record struct LXOutfit(int Side, int Squad, int Jacket = 0, int Helmet = 0, int Vest = 0)
{
    public int Top => SquadOf(Jacket & 3);
    public int Pants => SquadOf(Jacket >> 4 & 3);
    public int VestSquad => SquadOf(Vest & 15);
    public int HelmetSquad => SquadOf(Helmet);

    /// <summary>Nothing of it is another squad's.</summary>
    public bool AsIssued => (Jacket & 0x33 | Vest & 15 | Helmet) == 0;

    public int ShirtStyle => Jacket >> 2 & 3;
    public int PantsStyle => Jacket >> 6 & 3;
    public int VestStyle => Vest >> 4 & 15;

    internal int SquadOf(int pattern) =>
        Math.Clamp(pattern > 0 ? pattern - 1 : Squad, 0, LXFactions.Squads[Math.Clamp(Side, 0, 1)].Length - 1);

    // ---- the player's own ----

    // How many cuts of each there are to choose.
    const int Shirts = 3;
    const int Vests = 8;

    static int Trousers(int side) => side == 0 ? 3 : 2;

    static int Style(string of, int side, int count) => Math.Clamp(Prefs.GetInt($"lx.style.{of}.{side}"), 0, count - 1);

    /// <param name="uniform">0 his own squad's, else the squad's number plus 1.</param>
    public static int PackJacket(int uniform, int side) => (uniform & 3) * 17 | Style("shirt", side, Shirts) << 2
        | Style("pants", side, Trousers(side)) << 6;

    public static int PackVest(int vest, int side) => Style("vest", side, Vests) << 4 | vest & 15;
}
