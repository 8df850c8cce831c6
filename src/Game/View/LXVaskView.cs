namespace Lorvex;

/// <summary>
/// The player's own arms and weapon as his eyes see them. Whoever controls a soldier drives them every frame; a frame without
/// that hides them again.
/// </summary>
public sealed partial class LXVaskView
{
    /// <summary>Of this battle.</summary>
    public static LXVaskView Now => Scenes.Own<LXVaskView>();

    internal readonly SeenArms Arms;
    internal readonly SeenWeapon Weapon;
    internal readonly SeenLamp Lamp;
    internal readonly NearView Near;
    internal readonly Carrying Carrying;
    internal readonly DraggingHand Drag;
    internal readonly ThrowingHands Throw;
    internal readonly EmptyHands Empty;
    readonly OwnShadow shadow = new();

    public LXVaskView()
    {
        Arms = new(this);
        Weapon = new(this);
        Lamp = new(this);
        Near = new(this);
        Carrying = new(this);
        Drag = new(this);
        Throw = new(this);
        Empty = new(this);
    }

    /// <summary>The arms are shown in this frame.</summary>
    public bool Active { get; private set; }

    /// <summary>Whose arms they are.</summary>
    public LXBrain? Brain { get; private set; }

    /// <summary>The weapon that he has in them, or has just put away.</summary>
    LXGun? shown;

    Node? view;
    int driven;

    /// <summary>Somebody has driven them in this frame.</summary>
    internal bool Driven => driven == Time.FrameCount;

    /// <summary>Does he see this very weapon in his hands?</summary>
    public bool Owns(LXGun? gun) => Active && gun != null && gun == shown;

    /// <summary>He has his eye at the sights.</summary>
    internal bool Looking => Active && Carrying.Hip < 0.5f;

    internal Camera? Eye => view ? view!.Get<Camera>() : null;

    /// <summary>The weapon that he sees.</summary>
    public Node? Frame(LXGun? gun) => Owns(gun) ? Weapon.Node : null;

    // ---- for measurements: against the camera, in degrees and metres ----

    public Vector3 DbgGun =>
        Active && Weapon.Node && view ? (view!.Rotation.Inverted * Weapon.Node!.Rotation).ToEuler() : default;
    public Vector3 DbgGunPos =>
        Active && Weapon.Node && view ? view!.PointToLocal(Weapon.Node!.Position) : default;
    public Vector3 DbgRig =>
        Active && Arms.Root && view ? (view!.Rotation.Inverted * Arms.Root!.Rotation).ToEuler() : default;

    /// <summary>
    /// Shows the arms with the weapon for this frame; false when they can't be shown: the caller keeps its own view of the weapon.
    /// </summary>
    /// <param name="ok">He holds it ready, on foot and in first person.</param>
    /// <param name="eye">Where the camera is, <paramref name="look"/> how it is turned.</param>
    /// <param name="gun">Along which the weapon points.</param>
    public bool Drive(LXBrain me, LXGun? rifle, bool ok, Vector3 eye, Quaternion look, Quaternion gun, bool aiming, bool run,
        Node cam)
    {
        See(cam);
        if (!ok || !LXOverrides.Now.SeenArms || !rifle || rifle.Kit == null || LXSuicide.Busy(me) || LXSuicide.LocalBusy || !Arms.Ready())
        {
            if (Active && Brain == me && Throw.Threw)
            {
                Arms.Root!.SetPose(eye, look);
                return true;
            }
            Hide();
            return false;
        }
        Throw.Show(null);
        Show(me, rifle, eye, look, armed: true);
        Carrying.Sunk = LXMap.InHands
            ? Smooth.Toward(Carrying.Sunk, 1, Time.Delta / LowerSeconds)
            : Smooth.Toward(Carrying.Sunk, 0, Time.Delta / RaiseSeconds);
        Carrying.Place(rifle, look, gun, aiming, run);
        Weapon.Move(rifle);
        Weapon.Fit(rifle);
        Lamp.Shine(rifle);
        Drag.Pose(me, look);
        Arms.Pose();
        return true;
    }

    /// <summary>Through this camera, in this frame.</summary>
    internal void See(Node cam)
    {
        view = cam;
        driven = Time.FrameCount;
    }

    /// <summary>His arms are there, with the weapon or without.</summary>
    internal void Show(LXBrain me, LXGun rifle, Vector3 eye, Quaternion look, bool armed)
    {
        if (rifle != shown || rifle.Def != Weapon.ShownAs) Weapon.Take(rifle, me);
        Arms.Root!.Active = true;
        Arms.Root.SetPose(eye, look);
        Weapon.Node!.Active = armed;
        shown = rifle;
        Brain = me;
        Active = true;
        Near.Look(armed ? rifle : null);
        shadow.Keep(me, rifle);
        if (armed) return;
        Arms.Carry!.SetLocalPose(default, Quaternion.Identity);
        Weapon.Grip();
    }

    // Seconds in which a weapon goes down out of his sight, and comes up into it.
    internal const float LowerSeconds = 0.16f;
    internal const float RaiseSeconds = 0.3f;

    /// <summary>Seconds before a new life's hands do anything.</summary>
    const float LooksFirst = 0.55f;

    /// <summary>He has yet to raise his weapon.</summary>
    public void BeginLow() => Carrying.Sunk = 1 + LooksFirst / RaiseSeconds;

    /// <summary>The weapon that he has just held goes down before his hands show anything else: true while it does.</summary>
    /// <param name="next">What he holds now.</param>
    public bool Lowers(LXBrain? me, LXGun? next, Node cam)
    {
        if (!Active || Brain != me || !shown || shown == next || Weapon.Node is not { Active: true } || Carrying.Sunk >= 1) return false;
        Carrying.Sunk = Smooth.Toward(Carrying.Sunk, 1, Time.Delta / LowerSeconds);
        See(cam);
        Arms.Root!.SetPose(cam.Position, cam.Rotation);
        Carrying.Place(shown!, cam.Rotation, cam.Rotation, aiming: false, run: false);
        Arms.Pose();
        return true;
    }

    /// <summary>His weapon is still on its way down: what his hands do next has to wait.</summary>
    internal bool Lowering => Active && Driven && Weapon.Node is { Active: true } && Carrying.Sunk < 1;

    public void Hide()
    {
        Lamp.BrightenOwn();
        if (Arms.Root) Arms.Root!.Active = false;
        Throw.Show(null);
        if (Active) Near.Rest();
        shadow.Rest();
        Active = false;
        Brain = null;
        shown = null;
    }

    /// <summary>Nobody has driven the arms in this frame: he has left first person.</summary>
    [Order(LXOrder.OwnArms)]
    internal sealed class Runner : Component
    {
        protected override void Late()
        {
            var now = Now;
            if (now.Active && !now.Driven) now.Hide();
        }
    }
}
