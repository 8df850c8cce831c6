namespace Lorvex;

public sealed partial class LXSkeleton
{
    /// <summary>The model that follows him; none on servers, or where he is made of plain shapes.</summary>
    [NotCopied] internal LXSkin? Skin;
}

/// <summary>
/// The dressed model of one soldier: it follows his physical body, wears what he chose or was issued, and shows its player no more of
/// himself than he would see.
/// </summary>
[Order(LXOrder.Figures)]
public sealed partial class LXSkin : Component
{
    LXSkeleton body = null!;
    LXSoldierBody? owner;
    SkinnedRenderer[] pieces = [];

    /// <summary>Where his clothes come from.</summary>
    LXWardrobe wardrobe = null!;

    internal SkinnedRenderer[] Pieces => pieces;

    /// <summary>The model that follows this body, or none.</summary>
    public static LXSkin? Of(LXSkeleton? body) => body?.Skin is { } skin && skin ? skin : null;

    /// <summary>False when the preferences want plain shapes, or there is no model.</summary>
    public static bool Available => Prefs.GetInt("lx.skin", 1) == 1 && LXWardrobe.Open() != null;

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
        if (body.Skin == this) body.Skin = null;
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

    sealed partial class Memory
    {
        public int LookedAt = -1;
        public bool CutNow;
        public Vector3? Eye;
        public Vector3 Looks;
        public float Nearer;
    }

    static Memory Now => Scenes.Own<Memory>();

    /// <summary>Cosine of the angle from the middle of the view in which somebody may be seen with the next turn of the head.</summary>
    const float Soon = 0.5f;

    bool Rests()
    {
        var now = Now;
        if (now.LookedAt != Time.FrameCount)
        {
            now.LookedAt = Time.FrameCount;
            var before = now.Eye;
            now.Eye = Camera.Main?.Node.Position;
            now.Looks = Camera.Main?.Node.Forward ?? default;
            // through a scope he is seen as from close by
            now.Nearer = LXScope.Nearer;
            now.CutNow = now.Eye is not { } eye || before is not { } was || Vector3.DistanceSquared(eye, was) > Jump * Jump;
        }
        if (now.CutNow) return false;
        var way = body.Pelvis.Node.Position - now.Eye!.Value;
        var away = way.LengthSquared();
        if (Vector3.DistanceSquared(body.Pelvis.Node.Position, posedAt) > Slips * Slips * away) return false;
        away /= now.Nearer * now.Nearer;
        var every = !SeenNow && Vector3.Dot(way.Normalised, now.Looks) < Soon ? 8 : away > Farther * Farther ? 4 : away > Far * Far ? 2 : 1;
        return ((Id + Time.FrameCount) & (every - 1)) != 0;
    }
}
