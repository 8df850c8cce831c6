namespace Lorvex;

/// <summary>
/// What everyone asks about the battlefield that is there now. Without a field every question still has an answer. Rebuilt for each
/// battle, before anything in the scene starts (LXField.Build.cs).
/// </summary>
public static class LXTrenchField
{
    /// <summary>The field of the scene; a bare one before the first battle and in the menu.</summary>
    internal static LXField Now => Scenes.Own<Memory>().Field;

    sealed class Memory
    {
        public LXField Field = new(MapPlan.Plain);
    }

    /// <summary>Tools look at the finished field without a screen.</summary>
    internal static bool visualInBatch;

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

    // ---- which field it is ----

    /// <summary>The build is done: nobody looks at a field that still grows.</summary>
    public static bool Active => Now.Active;

    public static bool HostoActive => Now.Plan.Name == LXScenes.HostomelMap && Active;

    /// <summary>Of the ground and everything that stands on it: equal on every machine, or something is wrong.</summary>
    public static ulong Fingerprint => Now.Fingerprint;

    // ---- where things lie ----

    /// <summary>Metres between the two field points.</summary>
    public static float D => Now.D;

    public static float Mid => Now.Mid;

    /// <summary>The field's level, around which its ground rises and falls.</summary>
    public static float Level => Now.y0;

    /// <summary>What the tablet shows of the city.</summary>
    public static Bounds CityArea => Now.Area(20);

    public static void ToUV(Vector3 w, out float u, out float v) => Now.ToUV(w, out u, out v);
    public static DetVec2 UV(Vector3 w) => Now.UV(w);

    /// <summary>At a height of the world, not of the field.</summary>
    public static Vector3 World(float u, float v, float y) => Now.World(u, v, y);

    /// <summary>On the ground.</summary>
    public static Vector3 OnGround(float u, float v) => Now.OnGround(u, v);

    /// <summary>
    /// The ground below or above a place; beyond the field that of its nearest edge. Without a field: the place's own height.
    /// </summary>
    public static float HeightAt(Vector3 w) => Now.HeightAt(w);

    /// <summary>
    /// Within the playable rectangle, 12 m inside the ground's edges; more of it with a margin, less with a negative one.
    /// </summary>
    public static bool Inside(Vector3 w, float margin) => Now.Inside(w, margin);

    /// <summary>Where the four distant corners of the battle are heard from; none without a field.</summary>
    public static Vector3[]? Corners() => Now.Corners();

    // ---- each side's main base ----

    /// <summary>The middle of a side's hamlet, where soldiers appear there, and the place of its supply crate.</summary>
    public static Vector3? HamletCentre(int side) => Active ? Now.Settlement.HamletCentre(side) : null;

    public static Vector3? HamletSpawn(int side) => Active ? Now.Settlement.HamletSpawn(side) : null;

    public static (Vector3 At, Vector3 Facing)? HamletCrate(int side) => Active ? Now.Settlement.HamletCrate(side) : null;

    /// <summary>A helipad on which nothing stands, and how a helicopter is put there; false where there is none.</summary>
    public static bool FreePad(out Vector3 at, out Quaternion rot) => Now.Settlement.FreePad(out at, out rot);

    // ---- what lies at a place ----

    /// <summary>Is a place, or anything within r metres, below the open ground?</summary>
    public static bool InTrench(Vector3 w, float r) => Now.InTrench(w, r);

    public static bool NearHouse(float u, float v, float margin) => Now.Settlement.NearHouse(u, v, margin);

    // ---- what tools photograph ----

    /// <summary>From where to where one looks at pieces of trenches, and at the entrances of shelters.</summary>
    public static List<(Vector3 From, Vector3 To)> KitViews() => Now.Trenches.KitViews();

    public static List<(Vector3 From, Vector3 To)> DoorViews => Now.Trenches.DoorViews;

    /// <summary>Places that deserve a look: "shelter", "corner", "tjunction", "cross", "dugout".</summary>
    public static IReadOnlyList<(string What, Vector3 At)> Audit => Now.Trenches.Audit;

    /// <summary>Some of the boards along the walls, and where they face.</summary>
    public static IReadOnlyList<(string What, Vector3 At, Vector3 Faces)> RevetSpots => Now.Trenches.RevetSpots;

    /// <summary>Fenced gardens of a village's houses.</summary>
    internal static IEnumerable<Bounds> Yards => Now.Settlement.Yards;

    // ---- the shovel ----

    /// <summary>May a stroke that a player asks the host for be made? He must hold a shovel, stand there, and take his time.</summary>
    public static bool MayDig(Vector3 soldier, bool shovelInHand, Vector3 at) => LXField.MayDig(soldier, shovelInHand, at);

    /// <summary>One stroke of a soldier who stands there and looks that way. False when the ground stays as it is.</summary>
    public static bool Dig(Vector3 at, Vector3 fwd) => Now.Dig(at, fwd);

    public static bool NoDigZone(Vector3 at) => Now.NoDigZone(at);
    public static bool NearMapTrench(Vector3 w, float margin) => Now.NearMapTrench(w, margin);
}
