namespace Lorvex;

/// <summary>His arms without a weapon: on the shaft of something that he works with, or on what he climbs over.</summary>
public static partial class LXVaskView
{
    /// <summary>In place of <see cref="Drive"/>, for this frame: both hands around a shaft.</summary>
    /// <param name="shaft">Along it, toward the upper hand.</param>
    public static void HoldShaft(LXBrain me, Node cam, Vector3 lower, Vector3 upper, Vector3 shaft)
    {
        if (!Empty(me, cam)) return;
        for (var side = 0; side < 2; side++)
            Close(side, side == 0 ? lower : upper, LXSkin.Hand((cam.Forward + Inward(cam, side)).OnPlane(shaft), shaft));
        PoseArms();
        Now.Dropped = 1;
    }

    sealed partial class Memory
    {
        /// <summary>0..1: how far empty hands have gone down by themselves. Who puts something away has them down already.</summary>
        public float Dropped = 1;

        /// <summary>Where his empty hands are on their way, as his eye sees them, and the frame in which that was so.</summary>
        public readonly Vector3[] Reaching = new Vector3[2];
        public int ReachedAt;
    }

    /// <summary>Empty hands go down before they take a weapon again: true while they do.</summary>
    public static bool Drops(LXBrain me, Node cam)
    {
        const float Metres = 0.4f;
        var now = Now;
        if (!now.Active || now.Brain != me || now.Weapon is not { Active: false } || now.Dropped >= 1) return false;
        if (me.Pilot.Drone) ShowGrenade(null);
        now.Dropped = Smooth.Toward(now.Dropped, 1, Time.Delta / LowerSeconds);
        now.View = cam;
        now.Driven = Time.FrameCount;
        now.Root!.SetPose(cam.Position - Metres * Smooth.Step(now.Dropped) * cam.Up, cam.Rotation);
        return true;
    }

    /// <summary>They come up from below when nothing was done with them in the last frame.</summary>
    static void Reach(int side, Vector3 to, float speed, bool begins) =>
        Now.Reaching[side] = Vector3.Lerp(begins ? to with { Y = -0.6f } : Now.Reaching[side], to, Smooth.Share(speed, Time.Delta));

    static bool Begins()
    {
        var now = Now;
        var begins = Time.FrameCount > now.ReachedAt + 1;
        now.ReachedAt = Time.FrameCount;
        return begins;
    }

    /// <summary>Likewise, while he surrenders: open hands at the edges of his sight.</summary>
    public static void GiveUp(LXBrain me, Node cam)
    {
        const float Rises = 6;
        if (!Empty(me, cam)) return;
        var begins = Begins();
        var now = Now;
        for (var side = 0; side < 2; side++)
        {
            Reach(side, new(side == 0 ? -0.35f : 0.35f, -0.03f, 0.42f), Rises, begins);
            Close(side, cam.PointToWorld(now.Reaching[side]), LXSkin.Hand(cam.Up - 0.2f * Inward(cam, side), Inward(cam, side)));
            Open(now.Limbs[side][2]);
        }
        PoseArms();
    }

    /// <summary>Likewise, while he gets a drone ready: it lies on his hands.</summary>
    public static void HoldDrone(LXBrain me, Node cam, LXDroneKind kind)
    {
        const float Rises = 9;
        const float OverPalms = 0.06f;
        if (!Empty(me, cam)) return;
        var begins = Begins();
        var now = Now;
        for (var side = 0; side < 2; side++)
        {
            Reach(side, new(side == 0 ? -0.1f : 0.1f, -0.19f, 0.44f), Rises, begins);
            Close(side, cam.PointToWorld(now.Reaching[side]), LXSkin.Hand(cam.Forward + 0.5f * Inward(cam, side), -Inward(cam, side)));
            Open(now.Limbs[side][2]);
        }
        PoseArms();
        if (!now.InHand)
        {
            LXModels.Drone(now.InHand = new Node("drone", now.Root), kind, out _);
            foreach (var piece in now.InHand.GetAllBelow<VisibleComponent>(inactive: true)) Hold(piece);
        }
        now.InHand!.SetLocalPose((now.Reaching[0] + now.Reaching[1]) / 2 + OverPalms * Vector3.UnitY, Quaternion.Identity);
    }

    /// <summary>The place in the world where he sees a drone on them; none when nothing lies there.</summary>
    internal static Vector3? OnHands(LXBrain me) =>
        Now.Active && Now.Brain == me && Now.InHand && Now.InHand!.Parent == Now.Root ? InWorld(Now.InHand.Position) : null;

    /// <summary>All fingers straight.</summary>
    static void Open(Node hand)
    {
        foreach (var joint in hand.Children)
        {
            joint.LocalRotation = Quaternion.Identity;
            Open(joint);
        }
    }

    /// <summary>
    /// Likewise, while he climbs or vaults: his palms lie where he holds on; what is free is held out before him, at the edge of his sight.
    /// </summary>
    public static void Climb(LXBrain me, Node cam)
    {
        // how fast a hand goes to its hold, and away from it
        const float Grasps = 28;
        const float LetsGo = 9;
        if (!Empty(me, cam)) return;
        var begins = Begins();
        var palm = cam.Forward.Flat.Normalised - 0.2f * Vector3.UnitY;
        var now = Now;
        for (var side = 0; side < 2; side++)
        {
            var reach = new Vector3(side == 0 ? -0.25f : 0.25f, -0.19f, 0.42f);
            var speed = LetsGo;
            if (me.Body.Leap.HoldsOn(side, out var ledge) && cam.PointToLocal(ledge) is { Z: > 0.15f } seen)
            {
                reach = (seen with { Y = MathF.Max(seen.Y, -SeenBelow * seen.Z) }).Clamped(ArmReach);
                speed = Grasps;
            }
            Reach(side, reach, speed, begins);
            Close(side, cam.PointToWorld(now.Reaching[side]), LXSkin.Hand(palm, Inward(cam, side)));
        }
        PoseArms();
    }

    /// <summary>
    /// Whoever bends his head over his map sees his weapon go down and his hands come up, behind the lower corners of the tablet.
    /// </summary>
    /// <param name="lifted">0..1: how far it is up.</param>
    public static void ReadMap(LXBrain me, Node cam, float lifted)
    {
        if (LXDig.InSight || !LXPlaying.Is<LXOnFoot>() || LXHealth.Mine.Down || LXSkin.ForceFull) return;
        var now = Now;
        if (now.Active && now.Brain == me && now.Driven == Time.FrameCount && now.Sunk < 1)
        {
            now.Root!.SetPose(cam.Position, cam.Rotation);
            return;
        }
        if (!Empty(me, cam)) return;
        for (var side = 0; side < 2; side++)
        {
            var corner = tabletCorner with { X = side == 0 ? -tabletCorner.X : tabletCorner.X };
            corner.Y -= 0.35f * (1 - Smooth.Step(lifted));
            Close(side, cam.PointToWorld(corner), LXSkin.Hand(cam.Up + 0.5f * Inward(cam, side), -Inward(cam, side) - cam.Forward));
        }
        PoseArms();
        now.Dropped = 1;
    }

    /// <summary>Where his right hand has it, as his eye sees it.</summary>
    static readonly Vector3 tabletCorner = new(0.178f, -0.185f, 0.46f);

    /// <summary>Likewise, while he treats somebody or himself: what he can't see of it he holds before him.</summary>
    public static void Tend(LXBrain me, Node cam, Vector3 wound)
    {
        if (!Empty(me, cam)) return;
        var at = cam.PointToLocal(wound).Clamped(0.46f);
        if (at.Z < 0.3f) at = new(0, -0.14f, 0.42f);
        at.Y = MathF.Max(at.Y, -SeenBelow * at.Z);
        for (var side = 0; side < 2; side++)
            Close(side, cam.PointToWorld(at + Arms.Winding(side)), LXSkin.Hand(cam.Forward + Inward(cam, side), cam.Up));
        PoseArms();
        if (!Now.InHand && LXHealth.Mine.TreatItem == LXHealth.Item.Bandage) TakeBandage();
    }

    /// <summary>A roll of gauze in his right hand. It goes when the weapon comes back.</summary>
    static void TakeBandage()
    {
        var now = Now;
        now.InHand = new Node("bandage", now.Limbs[1][2]);
        now.InHand.SetLocalPose(new Vector3(-0.034f, -0.08f, 0.012f), Rotations.Euler(90, 0, 0));
        now.InHand.LocalScale = new Vector3(0.05f, 0.036f, 0.05f);
        var roll = now.InHand.Add<MeshRenderer>();
        // it goes with the battle
        if (!gauze) gauze = new Material("Standard") { Name = "gauze", Color = new Color(0.74f, 0.72f, 0.66f) };
        roll.Mesh = Shapes.Cylinder;
        roll.Material = gauze;
        Hold(roll);
    }

    static Material? gauze;

    static Vector3 Inward(Node cam, int side) => side == 0 ? cam.Right : -cam.Right;

    static void Close(int side, Vector3 what, Quaternion hand) => Now.Wrists[side]!.SetPose(LXSkin.WristOf(side, what, hand), hand);

    /// <summary>Shows the arms alone; where the hands are is up to whoever asked.</summary>
    static bool Empty(LXBrain me, Node cam)
    {
        if (me.Primary is not { Kit: not null } rifle || !rifle || !Enabled || !Ready()) return false;
        var now = Now;
        now.View = cam;
        now.Driven = Time.FrameCount;
        if (rifle != now.Shown || rifle.Def != now.ShownAs) Take(rifle, me);
        now.Root!.Active = true;
        now.Weapon!.Active = false;
        now.Root.SetPose(cam.Position, cam.Rotation);
        now.Carry!.SetLocalPose(default, Quaternion.Identity);
        now.Shown = rifle;
        now.Brain = me;
        now.Active = true;
        // when he takes it again it comes from below
        now.Sunk = MathF.Max(now.Sunk, 1);
        now.Dropped = 0;
        if (Eye is { } camera)
        {
            camera.Near = MathF.Min(camera.Near, Nearest);
            camera.HeldFieldOfView = HipView;
        }
        // the fingers close as around a grip
        if (now.Hold != null) now.Rig!.Pose(now.Hold, 0);
        HideOwn(true, me, rifle);
        return true;
    }
}
