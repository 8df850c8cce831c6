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
    public static bool Active { get; private set; }

    /// <summary>Whose arms they are.</summary>
    public static LXBrain? Brain { get; private set; }

    static LXGun? shown;
    static Node? view;
    static int driven;

    /// <summary>Does he see this very weapon in his hands?</summary>
    public static bool Owns(LXGun? gun) => Active && gun != null && gun == shown;

    /// <summary>He has his eye at the sights.</summary>
    internal static bool Looking => Active && hip < 0.5f;

    internal static Camera? Eye => view ? view.Get<Camera>() : null;

    /// <summary>The weapon that he sees.</summary>
    public static Node? Frame(LXGun? gun) => Owns(gun) ? weapon : null;

    // ---- for measurements: against the camera, in degrees and metres ----

    public static Vector3 DbgGun => Active && weapon && view ? (view!.Rotation.Inverted * weapon!.Rotation).ToEuler() : default;
    public static Vector3 DbgGunPos => Active && weapon && view ? view!.PointToLocal(weapon!.Position) : default;
    public static Vector3 DbgRig => Active && root && view ? (view!.Rotation.Inverted * root!.Rotation).ToEuler() : default;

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
        view = cam;
        driven = Time.FrameCount;
        if (!ok || !Enabled || !rifle || rifle.Kit == null || LXSuicide.Busy(me) || LXSuicide.LocalBusy || !Ready())
        {
            // his hands are down, and about to take the weapon again
            if (Active && Brain == me && Time.Now - threwAt < TakesWeapon)
            {
                root!.SetPose(eye, look);
                return true;
            }
            Hide();
            return false;
        }
        if (rifle != shown || rifle.Def != shownAs) Take(rifle, me);
        root!.Active = true;
        weapon!.Active = true;
        ShowGrenade(null);
        root.SetPose(eye, look);
        shown = rifle;
        Brain = me;
        Active = true;
        sunk = LXMap.InHands ? Smooth.Toward(sunk, 1, Time.Delta / LowerSeconds) : Smooth.Toward(sunk, 0, Time.Delta / RaiseSeconds);

        if (Eye is { } camera)
        {
            var aims = Smooth.Step(1 - hip);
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

    /// <summary>0 held up, 1 below what he sees; more: it stays there for a while.</summary>
    static float sunk;

    /// <summary>Seconds before a new life's hands do anything.</summary>
    const float LooksFirst = 0.55f;

    /// <summary>He has yet to raise his weapon.</summary>
    public static void BeginLow() => sunk = 1 + LooksFirst / RaiseSeconds;

    /// <summary>The weapon that he has just held goes down before his hands show anything else: true while it does.</summary>
    /// <param name="next">What he holds now.</param>
    public static bool Lowers(LXBrain? me, LXGun? next, Node cam)
    {
        if (!Active || Brain != me || !shown || shown == next || weapon is not { Active: true } || sunk >= 1) return false;
        sunk = Smooth.Toward(sunk, 1, Time.Delta / LowerSeconds);
        view = cam;
        driven = Time.FrameCount;
        root!.SetPose(cam.Position, cam.Rotation);
        Place(shown!, cam.Rotation, cam.Rotation, aiming: false, run: false);
        PoseArms();
        return true;
    }

    /// <summary>His weapon is still on its way down: what his hands do next has to wait.</summary>
    internal static bool Lowering => Active && driven == Time.FrameCount && weapon is { Active: true } && sunk < 1;

    /// <summary>Metres: nothing in his hands may be cut off.</summary>
    const float Nearest = 0.012f;

    // Degrees in which he sees weapon and arms: a wide view of the world would stretch them.
    const float HipView = 56;
    const float AimView = 48;

    public static void Hide()
    {
        BrightenOwn();
        if (root) root!.Active = false;
        ShowGrenade(null);
        if (Active && Eye is { } camera)
        {
            camera.HeldFieldOfView = 0;
            LXNearBlur.Look(camera, 0, 0);
        }
        HideOwn(false, null, null);
        Active = false;
        Brain = null;
        shown = null;
    }

    /// <summary>The arms go with their battle, and all that they held.</summary>
    static void Forget()
    {
        Hide();
        found.Clear();
        root = null;
        arms = null;
        carry = null;
        view = null;
        weapon = null;
        inHand = null;
        rig = null;
        bolt = null;
        load = null;
        foregrip = null;
        lens = null;
        builtIn = null;
        clothes = [];
        Array.Clear(limbs);
        Array.Clear(wrists);
    }

    // ---- his own body ----

    /// <summary>Seconds after which new pieces of clothing are found.</summary>
    const float LookAgain = 2.5f;

    static readonly List<(VisibleComponent Piece, ShadowMode Was)> hidden = [];
    static readonly List<VisibleComponent> found = [];
    static double nextLook;
    static int piecesSeen;

    /// <summary>He doesn't see himself from inside, yet throws his shadow.</summary>
    static void HideOwn(bool hide, LXBrain? me, LXGun? rifle)
    {
        if (!hide)
        {
            foreach (var (piece, was) in hidden)
                if (piece)
                    piece.Shadows = was;
            hidden.Clear();
            return;
        }
        var pieces = 0;
        foreach (var part in rifle!.Node.Children) pieces += part.Id;
        if (hidden.Count > 0 && Time.Unscaled < nextLook && pieces == piecesSeen) return;
        nextLook = Time.Unscaled + LookAgain;
        piecesSeen = pieces;
        // what an earlier soldier wore would keep his whole battlefield in memory
        hidden.RemoveAll(static one => !one.Piece);
        found.Clear();
        me!.Node.GetAllBelow(found, inactive: true);
        rifle.Node.GetAllBelow(found, inactive: true);
        foreach (var piece in found)
        {
            if (piece.Shadows == ShadowMode.Only) continue;
            hidden.Add((piece, piece.Shadows));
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
            if (Active && driven != Time.FrameCount) Hide();
        }

        protected override void Destroyed() => Forget();
    }
}
