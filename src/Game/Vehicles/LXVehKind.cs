namespace Lorvex;

/// <summary>What there is to say about a kind of vehicle. Everybody shares the record; <see cref="All"/> is the motor pool.</summary>
public sealed partial record LXVehKind
{
    /// <summary>Also its name on the network.</summary>
    public required string Id;

    public required string Name;

    /// <summary>In "Lorvex/Models", for each side; a side without one doesn't have this kind.</summary>
    public string? ModelUA, ModelRU;

    /// <summary>The first is the driver's; of an armed vehicle the second is the gunner's.</summary>
    public int Seats = 4;

    /// <summary>Its cabin is made to be seen from its seats.</summary>
    public bool Cabin;

    /// <summary>Metres from its side to who has got out.</summary>
    public float StepOut = 1.1f;

    /// <summary>Timber, canvas and bags that it brings for forward bases.</summary>
    public int Supplies;

    // ---- how it drives ----

    /// <summary>Metres between the first and the last axle, which its model is scaled to; 0 as it was made.</summary>
    public float Wheelbase;

    /// <summary>Kilograms.</summary>
    public float Mass = 2600;

    /// <summary>Newton metres at full throttle, all wheels together.</summary>
    public float Torque = 3600;

    /// <summary>Metres a second.</summary>
    public float Top = 21, Reverse = 6;

    /// <summary>Degrees that the front wheels turn while it stands.</summary>
    public float MaxSteer = 32;

    public bool Tracked, Heli;

    // ---- its gun ----

    /// <summary>Nodes of its model: this one turns, that one on it rises and sinks.</summary>
    public string YawNode = "", PitchNode = "";

    public LXWeaponDef? Gun;

    /// <summary>The gunner sits behind armour and looks through a sight.</summary>
    public bool Heavy;

    /// <summary>Degrees.</summary>
    public float MinPitch = -10, MaxPitch = 45;

    /// <summary>Degrees a second.</summary>
    public float Traverse = 70;

    public int Magazine = 100;

    /// <summary>Seconds.</summary>
    public float Reload = 6;

    /// <summary>What one shot does to a vehicle, in joules.</summary>
    public float Energy = 4000;

    /// <summary>Power of the blast of a shot; 0 for what only pierces.</summary>
    public float Shell;

    /// <summary>Against the light car that all is measured by.</summary>
    public float MassShare => Mass / 2600;

    public bool Armed => Gun != null && YawNode != "";

    /// <summary>Never none: an id that isn't known is the first kind.</summary>
    public static LXVehKind Get(string? id) => Find(id) ?? All[0];

    public static LXVehKind? Find(string? id) => Array.Find(All, kind => kind.Id == id);

    public static LXWeaponDef? WeaponOf(string id) => Array.Find(All, kind => kind.Gun?.Id == id)?.Gun;

    /// <summary>A side without one of its own drives the other's.</summary>
    public string ModelFor(int side) => (side == 0 ? ModelUA ?? ModelRU : ModelRU ?? ModelUA)!;

    /// <summary>Their models, on any thread: whoever takes the first one doesn't wait.</summary>
    internal static void Read(int atOnce) => Parallel.ForEach(All, new ParallelOptions { MaxDegreeOfParallelism = atOnce }, static kind =>
    {
        LXModels.Get(kind.ModelFor(0));
        LXModels.Get(kind.ModelFor(1));
    });

    // ---- who may have it ----

    /// <summary>Also on roads where everybody fights on foot, and among strangers.</summary>
    public bool Everywhere;

    /// <summary>Bots take it from their tent, too: tanks, trucks and all the rest are for players.</summary>
    public bool ForBots;

    /// <summary>Its model is there. One decides for both sides.</summary>
    public bool Available => LXModels.Get(ModelFor(0)) != null;

    public static bool HeliAllowed(int side) => side == 1 && MapPlan.Current.Helipads.Length > 0;

    public static bool MapAllowed(LXVehKind? kind) => MapAllowed(kind, LXNet.Session.AmongFriends);

    static bool MapAllowed(LXVehKind? kind, bool amongFriends) =>
        kind != null && ((amongFriends && !MapPlan.Current.OnFoot) || kind.Everywhere);

    /// <summary>What a side can take on this map.</summary>
    public static List<LXVehKind> ForTeam(int side) => ForTeam(side, LXNet.Session.AmongFriends);

    internal static List<LXVehKind> ForTeam(int side, bool amongFriends) => [.. All.Where(kind =>
        (side == 0 ? kind.ModelUA : kind.ModelRU) != null && (!kind.Heli || HeliAllowed(side))
            && MapAllowed(kind, amongFriends) && kind.Available)];
}
