namespace Lorvex;

/// <summary>
/// The dressed model of one soldier: it follows his physical body, wears what he chose or was issued, and shows its player no more of
/// himself than he would see.
/// </summary>
[Order(1100)]
public sealed partial class LXSkin : Component
{
    static readonly Dictionary<LXSkeleton, LXSkin> worn = [];

    LXSkeleton body = null!;
    LXSoldierBody? owner;
    SkinnedRenderer[] pieces = [];

    internal SkinnedRenderer[] Pieces => pieces;

    /// <summary>The model that follows this body, or none.</summary>
    public static LXSkin? Of(LXSkeleton? body) => body is not null && worn.TryGetValue(body, out var skin) && skin ? skin : null;

    public static IReadOnlyCollection<LXSkin> All => worn.Values;

    /// <summary>False when the preferences want plain shapes, or there is no model.</summary>
    public static bool Available => Prefs.GetInt("lx.skin", 1) == 1 && LXWardrobe.Open();

    /// <summary>Does any camera see him? Without a model nobody can say, so yes.</summary>
    public bool SeenNow
    {
        get
        {
            foreach (var piece in pieces)
                if (piece && piece.WasSeen)
                    return true;
            return pieces.Length == 0;
        }
    }

    /// <summary>A whole figure has its pose for this frame.</summary>
    public static event Action<LXSkin>? Posed;

    protected override void Late()
    {
        if (!body || !body.Pelvis)
        {
            Node.Destroy();
            return;
        }
        Show(Ready(Wanted()));
        if (shown == View.Full && Rests()) return;
        posedAt = body.Pelvis.Node.Position;
        Drive();
        if (shown == View.Full) Posed?.Invoke(this);
    }

    protected override void Destroyed()
    {
        // unless he has got another
        if (worn.GetValueOrDefault(body) == this) worn.Remove(body);
    }

    // ---- far away, fewer poses will do ----

    // Metres from the camera beyond which he is posed every second frame, and every fourth.
    const float Far = 60;
    const float Farther = 140;

    /// <summary>Metres between two frames: the camera was cut, and everybody needs his pose at once.</summary>
    const float Jump = 2;

    /// <summary>
    /// He may slip so far between two poses, as a share of his distance: a vehicle that is set back brings its riders into view at once.
    /// </summary>
    const float Slips = 0.25f;

    /// <summary>Where he was posed last.</summary>
    Vector3 posedAt;

    static int lookedAt = -1;
    static bool cutNow;
    static Vector3? eye;
    static Vector3 looks;

    /// <summary>Cosine of the angle from the middle of the view in which somebody may be seen with the next turn of the head.</summary>
    const float Soon = 0.5f;

    bool Rests()
    {
        if (lookedAt != Time.FrameCount)
        {
            lookedAt = Time.FrameCount;
            var before = eye;
            eye = Camera.Main?.Node.Position;
            looks = Camera.Main?.Node.Forward ?? default;
            cutNow = eye is not { } now || before is not { } was || Vector3.DistanceSquared(now, was) > Jump * Jump;
        }
        if (cutNow) return false;
        var way = body.Pelvis.Node.Position - eye!.Value;
        var away = way.LengthSquared();
        if (Vector3.DistanceSquared(body.Pelvis.Node.Position, posedAt) > Slips * Slips * away) return false;
        var every = !SeenNow && Vector3.Dot(way.Normalised, looks) < Soon ? 8 : away > Farther * Farther ? 4 : away > Far * Far ? 2 : 1;
        return ((Id + Time.FrameCount) & (every - 1)) != 0;
    }
}
