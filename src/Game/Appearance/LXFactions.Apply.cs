namespace Lorvex;

public static partial class LXFactions
{
    /// <summary>A soldier's outfit, as his player chose it or the host did; he dresses anew when it differs.</summary>
    /// <param name="squad">A place in his side's <see cref="Squads"/>, -1 for none.</param>
    public static void Apply(LXBrain? soldier, int team, int squad, int jacket, int helmet, int vest)
    {
        if (!soldier) return;
        soldier.Outfit = new(team, squad, jacket, helmet, vest);
        LXMove.Apply(soldier);
    }
}
