namespace Lorvex.Art;

/// <summary>The menus: switches of a field radio, short and dry.</summary>
static class Clicks
{
    [Recipes]
    internal static IEnumerable<Recipe> All() =>
    [
        Sounds.Recipe(Sounds.Folder + "Ui/ui_tick", random =>
            Switch(new Track(0.05), 0.0005, 0.55f, 0.5f, random).Finish(-25, 0.02)),
        Sounds.Recipe(Sounds.Folder + "Ui/ui_confirm", random =>
            Switch(Switch(new Track(0.14), 0.0005, 0.7f, 0.6f, random), 0.055, 0.45f, 1, random)
                .Ring(0.056, 1175, 0.018, 0.12f).Finish(-23, 0.05)),
        Sounds.Recipe(Sounds.Folder + "Ui/ui_back", random =>
            Switch(Switch(new Track(0.12), 0.0005, 0.5f, 0.8f, random), 0.042, 0.95f, 0.8f, random)
                .Ring(0.043, 440, 0.014, 0.12f).Finish(-24, 0.04)),
    ];

    static Track Switch(Track track, double at, float size, float level, Random random) =>
        track.Strike(at, Matter.Plastic, level, random, size, 0.5f)
            .Strike(at + 0.0015, Matter.Steel, level * 0.12f, random, size * 0.9f, 0.4f);
}
