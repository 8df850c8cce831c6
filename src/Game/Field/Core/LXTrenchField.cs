namespace Lorvex;

/// <summary>
/// Which battlefield is there now; the others ask it. Without a battle it is a bare one, so that every question has an answer. Rebuilt for
/// each battle, before anything in the scene starts (LXField.Build.cs).
/// </summary>
public static class LXTrenchField
{
    /// <summary>The field of the scene; a bare one before the first battle and in the menu.</summary>
    internal static LXField Now => Scenes.Own<Memory>().Field;

    sealed class Memory
    {
        public LXField Field = new(MapPlan.Plain);
    }

    /// <summary>Once, when the program starts.</summary>
    public static void Boot()
    {
        Scenes.Loaded -= Begin;
        Scenes.Loaded += Begin;
    }

    static void Begin(string scene)
    {
        if (scene is LXScenes.BattleScene or LXScenes.EasternScene) Scenes.Work("field", LXField.Build());
    }

    /// <summary>Nothing of one map reaches the next: its field is a new one.</summary>
    internal static LXField Renew() => Scenes.Own<Memory>().Field = new(MapPlan.Current);

    /// <summary>What the tablet shows of the city.</summary>
    public static Bounds CityArea => Now.Area(20);

    /// <summary>The middle of a side's hamlet, where soldiers appear there, and the place of its supply crate.</summary>
    public static Vector3? HamletCentre(int side) => Now.Active ? Now.Settlement.HamletCentre(side) : null;

    public static Vector3? HamletSpawn(int side) => Now.Active ? Now.Settlement.HamletSpawn(side) : null;

    public static (Vector3 At, Vector3 Facing)? HamletCrate(int side) => Now.Active ? Now.Settlement.HamletCrate(side) : null;
}
