namespace Lorvex;

/// <summary>The two sides: 0 Ukraine, 1 Russia.</summary>
public static partial class LXFactions
{
    public static readonly string[] TeamNames = ["UKRAINE", "RUSSIA"];
    public static readonly Color[] TeamColors = [new(0.25f, 0.55f, 1), new(0.95f, 0.3f, 0.25f)];

    /// <summary>A soldier's outfit, as his player chose it or the host did; he dresses anew when it differs.</summary>
    /// <param name="squad">A place in his side's <see cref="Squads"/>, -1 for none.</param>
    public static void Apply(LXBrain? soldier, int team, int squad, int jacket, int helmet, int vest)
    {
        if (!soldier) return;
        soldier.Outfit = new(team, squad, jacket, helmet, vest);
        LXMove.Apply(soldier);
    }
}
