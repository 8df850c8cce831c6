namespace Lorvex;

/// <summary>Whom a director can place: units by side, classes, and how they stand there. The set speaks French.</summary>
public static class FilmCast
{
    /// <param name="Squad">Whose clothes they wear: a place in <see cref="LXFactions.Squads"/>.</param>
    /// <param name="Look">Camouflage, patches and tape, where the clothes alone don't tell; see <see cref="LXLook"/>.</param>
    public sealed record Unit(string Name, int Squad, string Look = "")
    {
        public void Dress(LXBrain soldier, int side)
        {
            LXFactions.Apply(soldier, side, Squad, 0, 0, 0);
            if (Look != "") LXMods.SetMods(soldier, Look);
        }
    }

    public static readonly Unit[][] Units =
    [
        [new("AZOV", 0), new("LÉGION INT.", 1), new("ARMÉE", 2)],
        [new("EMR · SCOTCH BLANC", 0, "lk1:cam=0;patch=0;tc=0;v=1"), new("MOSS · SCOTCH ROUGE", 1, "lk1:cam=1;patch=1;tc=1;v=1")],
    ];

    /// <param name="Weapons">By side, in place of what bots usually carry.</param>
    public sealed record Class(string Name, LXBrain.Role Duty = LXBrain.Role.Rifleman, string[]? Weapons = null, bool Launcher = false);

    public static readonly Class[] Classes =
    [
        new("FUSILIER"),
        new("MITRAILLEUR", Weapons: ["pkm", "pkm"]),
        new("MÉDECIN", LXBrain.Role.Medic),
        new("OPÉR. DRONE", LXBrain.Role.Operator),
        new("RPG", Launcher: true),
        new("TIREUR D'ÉLITE", Weapons: ["l96", "svdm"]),
    ];

    /// <summary>How somebody stands there once he is placed; the first keeps his own mind.</summary>
    public static readonly (string Name, BotCtl.Posture Stance, bool Aims)[] Stances =
    [
        ("IA LIBRE", BotCtl.Posture.Standing, false),
        ("FIGÉ", BotCtl.Posture.Standing, false),
        ("ACCROUPI", BotCtl.Posture.Crouched, false),
        ("EN VISÉE", BotCtl.Posture.Standing, true),
    ];
}
