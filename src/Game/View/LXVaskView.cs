namespace Lorvex;

/// <summary>
/// The player's own arms and weapon as his eyes see them. Whoever controls a soldier drives them every frame; a frame without
/// that hides them again. This file is what others ask for; where the weapon is held, what the arms do, and how the weapon is
/// shown stand in the others.
/// </summary>
public static partial class LXVaskView
{
    /// <summary>Off: the soldier's own weapon is seen instead.</summary>
    public static bool Enabled = true;

    /// <summary>The arms are shown in this frame.</summary>
    public static bool Active => Now.Active;

    /// <summary>Whose arms they are.</summary>
    public static LXBrain? Brain => Now.Brain;

    sealed partial class Memory
    {
        public bool Active;
        public LXBrain? Brain;

        public LXGun? Shown;
        public Node? View;
        public int Driven;

        /// <summary>0 held up, 1 below what he sees; more: it stays there for a while.</summary>
        public float Sunk;

        public readonly List<(VisibleComponent Piece, ShadowMode Was)> Hidden = [];
        public readonly List<VisibleComponent> Found = [];
        public double NextLook;
        public int PiecesSeen;
    }

    static Memory Now => Scenes.Own<Memory>();

    /// <summary>Does he see this very weapon in his hands?</summary>
    public static bool Owns(LXGun? gun) => Now.Active && gun != null && gun == Now.Shown;

    /// <summary>He has his eye at the sights.</summary>
    internal static bool Looking => Now.Active && Now.Hip < 0.5f;

    internal static Camera? Eye => Now.View ? Now.View.Get<Camera>() : null;

    /// <summary>The weapon that he sees.</summary>
    public static Node? Frame(LXGun? gun) => Owns(gun) ? Now.Weapon : null;

    // ---- for measurements: against the camera, in degrees and metres ----

    public static Vector3 DbgGun =>
        Now.Active && Now.Weapon && Now.View ? (Now.View!.Rotation.Inverted * Now.Weapon!.Rotation).ToEuler() : default;
    public static Vector3 DbgGunPos =>
        Now.Active && Now.Weapon && Now.View ? Now.View!.PointToLocal(Now.Weapon!.Position) : default;
    public static Vector3 DbgRig =>
        Now.Active && Now.Root && Now.View ? (Now.View!.Rotation.Inverted * Now.Root!.Rotation).ToEuler() : default;

    /// <summary>
    /// Shows the arms with the weapon for this frame; false when they can't be shown: the caller keeps its own view of the weapon.
    /// </summary>
    /// <param name="ok">He holds it ready, on foot and in first person.</param>
    /// <param name="eye">Where the camera is, <paramref name="look"/> how it is turned.</param>
    /// <param name="gun">Along which the weapon points.</param>
    /// <param name="move">Strafe and forward, -1..1.</param>
    public static bool Drive(LXBrain me, LXGun? rifle, bool ok, Vector3 eye, Quaternion look, Quaternion gun, bool aiming,
        Vector2 move, bool run, Node cam)
    {
        var now = Now;
        now.View = cam;
        now.Driven = Time.FrameCount;
        if (!ok || !Enabled || !rifle || rifle.Kit == null || LXSuicide.Busy(me) || LXSuicide.LocalBusy || !Ready())
        {
            // his hands are down, and about to take the weapon again
            if (now.Active && now.Brain == me && Time.Now - now.ThrewAt < TakesWeapon)
            {
                now.Root!.SetPose(eye, look);
                return true;
            }
            Hide();
            return false;
        }
        if (rifle != now.Shown || rifle.Def != now.ShownAs) Take(rifle, me);
        now.Root!.Active = true;
        now.Weapon!.Active = true;
        ShowGrenade(null);
        now.Root.SetPose(eye, look);
        now.Shown = rifle;
        now.Brain = me;
        now.Active = true;
        now.Sunk = LXMap.InHands
            ? Smooth.Toward(now.Sunk, 1, Time.Delta / LowerSeconds)
            : Smooth.Toward(now.Sunk, 0, Time.Delta / RaiseSeconds);

        if (Eye is { } camera)
        {
            var aims = Smooth.Step(1 - now.Hip);
            camera.Near = MathF.Min(camera.Near, Nearest);
            camera.HeldFieldOfView = float.Lerp(HipView, AimViewOf(rifle), aims);
            LXNearBlur.Look(camera, BehindSight(rifle), aims);
        }
        Place(rifle, look, gun, aiming, run);
        Move(rifle);
        Fit(rifle);
        LampSync(rifle);
        DragHand(me, look);
        PoseArms();
        HideOwn(true, me, rifle);
        return true;
    }

    // Seconds in which a weapon goes down out of his sight, and comes up into it.
    internal const float LowerSeconds = 0.16f;
    internal const float RaiseSeconds = 0.3f;

    /// <summary>Seconds before a new life's hands do anything.</summary>
    const float LooksFirst = 0.55f;

    /// <summary>He has yet to raise his weapon.</summary>
    public static void BeginLow() => Now.Sunk = 1 + LooksFirst / RaiseSeconds;

    /// <summary>The weapon that he has just held goes down before his hands show anything else: true while it does.</summary>
    /// <param name="next">What he holds now.</param>
    public static bool Lowers(LXBrain? me, LXGun? next, Node cam)
    {
        var now = Now;
        if (!now.Active || now.Brain != me || !now.Shown || now.Shown == next
            || now.Weapon is not { Active: true } || now.Sunk >= 1) return false;
        now.Sunk = Smooth.Toward(now.Sunk, 1, Time.Delta / LowerSeconds);
        now.View = cam;
        now.Driven = Time.FrameCount;
        now.Root!.SetPose(cam.Position, cam.Rotation);
        Place(now.Shown!, cam.Rotation, cam.Rotation, aiming: false, run: false);
        PoseArms();
        return true;
    }

    /// <summary>His weapon is still on its way down: what his hands do next has to wait.</summary>
    internal static bool Lowering => Now.Active && Now.Driven == Time.FrameCount && Now.Weapon is { Active: true } && Now.Sunk < 1;

    /// <summary>Metres: nothing in his hands may be cut off.</summary>
    const float Nearest = 0.012f;

    // Degrees in which he sees weapon and arms: a wide view of the world would stretch them.
    const float HipView = 56;
    const float AimView = 48;

    public static void Hide()
    {
        BrightenOwn();
        var now = Now;
        if (now.Root) now.Root!.Active = false;
        ShowGrenade(null);
        if (now.Active && Eye is { } camera)
        {
            camera.HeldFieldOfView = 0;
            LXNearBlur.Look(camera, 0, 0);
        }
        HideOwn(false, null, null);
        now.Active = false;
        now.Brain = null;
        now.Shown = null;
    }

    // ---- his own body ----

    /// <summary>Seconds after which new pieces of clothing are found.</summary>
    const float LookAgain = 2.5f;

    /// <summary>He doesn't see himself from inside, yet throws his shadow.</summary>
    static void HideOwn(bool hide, LXBrain? me, LXGun? rifle)
    {
        var now = Now;
        if (!hide)
        {
            foreach (var (piece, was) in now.Hidden)
                if (piece)
                    piece.Shadows = was;
            now.Hidden.Clear();
            return;
        }
        var pieces = 0;
        foreach (var part in rifle!.Node.Children) pieces += part.Id;
        if (now.Hidden.Count > 0 && Time.Unscaled < now.NextLook && pieces == now.PiecesSeen) return;
        now.NextLook = Time.Unscaled + LookAgain;
        now.PiecesSeen = pieces;
        // what an earlier soldier wore would keep his whole battlefield in memory
        now.Hidden.RemoveAll(static one => !one.Piece);
        now.Found.Clear();
        me!.Node.GetAllBelow(now.Found, inactive: true);
        rifle.Node.GetAllBelow(now.Found, inactive: true);
        foreach (var piece in now.Found)
        {
            if (piece.Shadows == ShadowMode.Only) continue;
            now.Hidden.Add((piece, piece.Shadows));
            piece.Shadows = ShadowMode.Only;
        }
    }

    // ---- after all others ----

    /// <summary>Nobody has driven the arms in this frame: he has left first person.</summary>
    [Order(10000)]
    sealed class Runner : Component
    {
        protected override void Late()
        {
            var now = Now;
            if (now.Active && now.Driven != Time.FrameCount) Hide();
        }
    }
}
