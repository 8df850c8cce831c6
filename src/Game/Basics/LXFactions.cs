namespace Lorvex;

/// <summary>The two sides, 0 Ukraine and 1 Russia, and the units whose outfits their soldiers wear.</summary>
public static partial class LXFactions
{
    public static readonly string[] TeamNames = ["UKRAINE", "RUSSIA"];
    public static readonly Color[] TeamColors = [new(0.25f, 0.55f, 1), new(0.95f, 0.3f, 0.25f)];

    public readonly record struct SquadDef(string Name, Color Color);

    /// <summary>By side.</summary>
    public static readonly SquadDef[][] Squads =
    [
        [
            new("Azov", new(0.2f, 0.68f, 0.25f)),
            new("International Legion", new(0.15f, 0.4f, 0.95f)),
            new("Regular Army", new(0.95f, 0.8f, 0.12f)),
        ],
        [
            new("31st VDV", new(0.9f, 0.9f, 0.87f)),
            new("Regular Army", new(0.85f, 0.12f, 0.1f)),
        ],
    ];

    public static SquadDef Squad(int team, int squad)
    {
        var squads = Squads[Math.Clamp(team, 0, 1)];
        return squads[Math.Clamp(squad, 0, squads.Length - 1)];
    }
}
