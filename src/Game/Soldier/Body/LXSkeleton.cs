namespace Lorvex;

/// <summary>
/// A soldier's physical body: fifteen rigid parts on joints that bend as far as a man's do. Assembled once for the
/// template that all soldiers are copies of. Who moves it (clips, muscles or gravity) is the business of others.
/// </summary>
public sealed partial class LXSkeleton : Component
{
    /// <summary>Pelvis, chest, head, then upper arm, forearm, hand, thigh, shin and foot of the left side and of the right.</summary>
    public List<LXBone> Parts = [];

    public LXBone Pelvis = null!, Chest = null!, Head = null!;
    public Collider Neck = null!;

    // 0 left, 1 right
    public LXBone[] UpperArms = new LXBone[2], Forearms = new LXBone[2], Hands = new LXBone[2];
    public LXBone[] Thighs = new LXBone[2], Shins = new LXBone[2], Feet = new LXBone[2];

    /// <summary>Kilograms, without what was cut off.</summary>
    public float TotalMass;

    /// <summary>For good.</summary>
    public bool Dead;

    /// <summary>Clips move the parts.</summary>
    public bool Animated;

    /// <summary>Another machine moves them.</summary>
    public bool Copied;

    /// <summary>Physics knows no speed then, so it is told here.</summary>
    public bool Led => Animated || Copied;

    public Vector3 AnimVelocity;

    bool lyingNeck;

    static readonly PhysicsMaterial soles = new()
    {
        StaticFriction = 0.95f, Friction = 0.8f, FrictionCombine = Combine.Greatest, BounceCombine = Combine.Least,
    };
    static readonly PhysicsMaterial skin = new() { StaticFriction = 0.45f, Friction = 0.35f, BounceCombine = Combine.Least };

    public static PhysicsMaterial Contact(bool sole) => sole ? soles : skin;

    // who hits the neck hits him
    protected override void Wake() => Neck.Owner = Chest;

    // ---- building ----

    public void Assemble()
    {
        Pelvis = Bone("Pelvis", LXBodyPart.Pelvis, LXBodyPlan.PelvisAt, LXBodyPlan.PelvisSize, LXBodyPlan.PelvisMass, round: false);
        Chest = Bone("Chest", LXBodyPart.Chest, LXBodyPlan.ChestAt, LXBodyPlan.ChestSize, LXBodyPlan.ChestMass, round: false);
        Head = Bone("Head", LXBodyPart.Head, LXBodyPlan.HeadAt, LXBodyPlan.HeadSize, LXBodyPlan.HeadMass, round: true);
        Neck = new Node("Neck", Chest.Node) { LocalPosition = LXBodyPlan.NeckLocal }
            .Add(new CapsuleCollider { Radius = LXBodyPlan.NeckRadius, Height = LXBodyPlan.NeckHeight, Material = skin });
        Link(Chest, Pelvis, new(0, LXBodyPlan.Waist, 0), -30, 40, 25, 25);
        Link(Head, Chest, new(0, LXBodyPlan.Neck, 0), -40, 50, 60, 30);

        for (var side = 0; side < 2; side++)
        {
            var (name, sx) = side == 0 ? ("Left ", -1) : ("Right ", 1);
            UpperArms[side] = Bone(name + "upper arm", LXBodyPart.UpperArm, LXBodyPlan.UpperArmAt(sx), LXBodyPlan.UpperArmSize,
                LXBodyPlan.UpperArmMass, round: true);
            Forearms[side] = Bone(name + "forearm", LXBodyPart.Forearm, LXBodyPlan.ForearmAt(sx), LXBodyPlan.ForearmSize,
                LXBodyPlan.ForearmMass, round: true);
            Hands[side] = Bone(name + "hand", LXBodyPart.Hand, LXBodyPlan.HandAt(sx), LXBodyPlan.HandSize,
                LXBodyPlan.HandMass, round: false);
            Thighs[side] = Bone(name + "thigh", LXBodyPart.Thigh, LXBodyPlan.ThighAt(sx), LXBodyPlan.ThighSize,
                LXBodyPlan.ThighMass, round: true);
            Shins[side] = Bone(name + "shin", LXBodyPart.Shin, LXBodyPlan.ShinAt(sx), LXBodyPlan.ShinSize,
                LXBodyPlan.ShinMass, round: true);
            Feet[side] = Bone(name + "foot", LXBodyPart.Foot, LXBodyPlan.FootAt(sx), LXBodyPlan.FootSize,
                LXBodyPlan.FootMass, round: false);

            Link(UpperArms[side], Chest, new(LXBodyPlan.ShoulderSide * sx, LXBodyPlan.Shoulder, 0), -120, 70, 80, 80);
            Link(Forearms[side], UpperArms[side], new(LXBodyPlan.ArmSide * sx, LXBodyPlan.Elbow, 0), -140, 0, 0, 0);
            Link(Hands[side], Forearms[side], new(LXBodyPlan.ArmSide * sx, LXBodyPlan.Wrist, 0), -50, 50, 0, 20);
            Link(Thighs[side], Pelvis, new(LXBodyPlan.HipSide * sx, LXBodyPlan.Hip, 0), -110, 30, 35, 45);
            Link(Shins[side], Thighs[side], new(LXBodyPlan.HipSide * sx, LXBodyPlan.Knee, 0), 0, 140, 0, 0);
            Link(Feet[side], Shins[side], new(LXBodyPlan.HipSide * sx, LXBodyPlan.Ankle, 0), -45, 25, 0, 15);
        }
    }

    LXBone Bone(string label, LXBodyPart region, Vector3 centre, Vector3 size, float mass, bool round)
    {
        var node = new Node(label, Node) { Layer = LXLayers.Soldiers, LocalPosition = centre };
        SolidCollider shape = round ? new CapsuleCollider { Radius = size.X / 2, Height = size.Y } : new BoxCollider { Size = size };
        shape.Material = Contact(region == LXBodyPart.Foot);
        node.Add(shape);
        var body = node.Add(new Body
        {
            // light feet would be pressed into the ground by all that falls on them
            Mass = region == LXBodyPart.Foot ? 4 : mass,
            Kinematic = true,
            Interpolated = true,
            Continuous = true,
            Drag = 0.06f,
            SpinDrag = 0.08f,
            FastestSpin = 24,
            FastestWayOut = 2,
        });
        var bone = node.Add(new LXBone
        {
            Owner = this, Rigid = body, Shape = shape, Region = region, Index = Parts.Count, Weight = mass,
        });
        Parts.Add(bone);
        TotalMass += mass;
        return bone;
    }

    /// <summary>Angles in degrees: how far it bends back and forth about its right axis, how far it turns, how far it tilts.</summary>
    void Link(LXBone child, LXBone parent, Vector3 anchor, float low, float high, float swing, float tilt)
    {
        var joint = child.Node.Add<Joint>();
        joint.Connect(parent.Rigid, Node.PointToWorld(anchor));
        Limit(joint, low, high, swing, tilt);
        child.Joint = joint;
        child.RestRelative = parent.Node.Rotation.Inverted * child.Node.Rotation;
    }

    static void Limit(Joint joint, float low, float high, float swing, float tilt)
    {
        joint.LimitTurn(low, high);
        joint.LimitSwing(swing);
        joint.LimitTilt(tilt);
    }

    // ---- life and death ----

    /// <summary>Hands the body to physics.</summary>
    public void Release()
    {
        Animated = false;
        Node.GetOrAdd<LXBodyGuard>();
        foreach (var part in Parts)
        {
            part.Rigid.Kinematic = false;
            part.Rigid.Gravity = true;
            part.Rigid.SpinDrag = 0.08f;
            part.Feels = !Dead;
            part.Rigid.WakeUp();
        }
    }

    public void Kill()
    {
        Dead = true;
        Release();
        StiffNeck();
        foreach (var part in Parts)
        {
            LXMuscle.Apply(part, part.RestRelative, 0, 0, 0, 0);
            // his legs lie on others now, and on each other
            part.Shape.PassesThrough = 0;
        }
    }

    /// <summary>Without muscles a neck would fold like a hinge.</summary>
    void StiffNeck()
    {
        if (Head.Severed || !Head.Joint) return;
        Limit(Head.Joint, -10, 14, 12, 8);
    }

    /// <summary>The neck gives less while he lies.</summary>
    public void GroundNeck(bool on)
    {
        if (on == lyingNeck || Dead || Head.Severed || !Head.Joint) return;
        lyingNeck = on;
        if (on) Limit(Head.Joint, -18, 22, 22, 12);
        else Limit(Head.Joint, -40, 50, 60, 30);
    }

    /// <summary>
    /// Who can't hold himself doesn't balance on his seat or on his knees. Upright he falls the way he leans; bowed he would
    /// come to rest on his own legs, so he goes to this side.
    /// </summary>
    public void TipOver(int side)
    {
        Tip(Chest, 0.36f);
        Tip(Pelvis, 0.28f);

        void Tip(LXBone trunk, float lying)
        {
            var at = trunk.Node;
            if (trunk.Rigid.Velocity.Y < -1.5f || Physics.Ray(at.Position, -Vector3.UnitY, lying, out _, LXLayers.Ground)) return;
            var way = trunk == Chest && at.Up.Y > 0.9f ? at.Up.Flat : at.Right.Flat * (side == 0 ? -1 : 1);
            trunk.Rigid.AddForce(way.Normalised * 14, Push.Acceleration);
        }
    }

    // ---- what it can do ----

    public bool ArmWorks(int side) => UpperArms[side] is { Lost: false, Strength: > 0.2f }
        && Forearms[side] is { Lost: false, Strength: > 0.2f };

    public float LegStrength(int side)
    {
        return MathF.Min(Of(Thighs), MathF.Min(Of(Shins), Of(Feet)));

        float Of(LXBone[] pair) => pair[side].Lost ? 0 : pair[side].Strength;
    }

    /// <summary>0..1, both legs together.</summary>
    public float SupportStrength => Math.Clamp((LegStrength(0) + LegStrength(1)) / 2, 0, 1);

    // ---- measures ----

    public Vector3 CenterOfMass => Weighed(static body => body.WorldCenterOfMass) ?? Node.Position;
    public Vector3 CenterVelocity => Led ? AnimVelocity : Weighed(static body => body.Velocity) ?? Vector3.Zero;

    /// <summary>The mean of all parts that he still has, the heavy ones counting more.</summary>
    Vector3? Weighed(Func<Body, Vector3> measure)
    {
        var sum = Vector3.Zero;
        var mass = 0f;
        foreach (var part in Parts)
            if (!part.Lost)
            {
                sum += measure(part.Rigid) * part.Rigid.Mass;
                mass += part.Rigid.Mass;
            }
        return mass > 0 ? sum / mass : null;
    }

    public Vector3 PelvisVelocity => Led ? AnimVelocity : Pelvis.Rigid.Velocity;
}
