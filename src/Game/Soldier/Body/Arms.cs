namespace Lorvex;

/// <summary>What the hands do: hold and aim the weapon, throw, reach, pick up, or swing along.</summary>
public sealed class Arms(LXSoldierBody man)
{
    /// <summary>What must happen to a held rifle: nothing, let it hang, or lose it.</summary>
    enum GripLoss { None, Sling, Drop }

    enum Task { Hang, Reach, Hold, Follow, Climb, PickUp, GiveUp, Throw, Drag, Tend }

    /// <summary>What a hand is about; carried aside, a weapon doesn't point at what he aims at.</summary>
    readonly record struct Errand(Task Task, LXCarry Carry = default, bool Aside = false);

    /// <summary>One hand on its way, seen from the shoulder by somebody who looks ahead.</summary>
    struct Hand
    {
        public Errand Errand;
        public Vector3 At, Speed, From, Push;

        /// <summary>0..1: how much of the way to what it is about now it has gone.</summary>
        public float Gone;
    }

    readonly Hand[] hands = new Hand[2];

    /// <summary>The rifle is held as for a shot.</summary>
    public bool Aiming;

    /// <summary>0..1: the elbows are drawn in, as one does with a weapon.</summary>
    float tucked;

    /// <summary>0..1: his left hand has left the weapon for somebody whom he drags.</summary>
    internal float Drags { get; private set; }

    /// <summary>What he last reached for: the hands leave it slowly.</summary>
    Vector3 reachTo;

    /// <summary>0..1: how much of the way there they have gone.</summary>
    internal float Reached { get; private set; }

    bool reachWithBoth;

    /// <summary>The wound that his hands are busy with.</summary>
    internal Vector3? Wound { get; private set; }

    /// <summary>Where empty hands are, seen from the shoulder: they swing against the legs.</summary>
    internal readonly Vector3[] Hanging = new Vector3[2];

    /// <summary>As the clips swing them, whatever his chest does now.</summary>
    internal void Hang()
    {
        for (var side = 0; side < 2; side++)
        {
            var sx = Pose.Side(side);
            var chest = man.Pose.Turns[LXMoveLib.Chest].Inverted;
            var elbow = new Vector3((LXBodyPlan.ArmSide - LXBodyPlan.ShoulderSide) * sx, LXBodyPlan.Elbow - LXBodyPlan.Shoulder, 0);
            var hand = LXBodyPlan.HandAt(sx) - new Vector3(LXBodyPlan.ArmSide * sx, LXBodyPlan.Elbow, 0);
            Hanging[side] = chest * man.Pose.Turns[LXMoveLib.UpperArm + side] * elbow
                + chest * man.Pose.Turns[LXMoveLib.Forearm + side] * hand;
            // beside the thigh, not behind it: his vest holds the arm out
            Hanging[side].Z += 0.05f;
        }
    }

    internal void ChooseWound()
    {
        var before = Wound;
        Wound = !man.Armed && LXHealth.Tends(man.Brain, out var bleeding) ? bleeding : null;
        if (before == null && Wound is { } begun) LXAudio.Dress(begun);
    }

    internal void FollowReach(float dt)
    {
        if (man.Orders.Reach)
        {
            reachTo = man.Orders.ReachTo;
            reachWithBoth = man.Orders.TwoHands;
        }
        Reached = Smooth.Toward(Reached, man.Orders is { Active: true, Reach: true } && !man.Armed ? 1 : 0, 2.2f * dt);
    }

    internal void Put(float speed)
    {
        var drags = LXHealth.Grip(man.Brain, out var strap);
        Drags = Smooth.Toward(Drags, drags ? 1 : 0, 3 * Time.Delta);
        var chest = man.Pose.Places[LXMoveLib.Chest];
        var turn = man.Pose.Turns[LXMoveLib.Chest];
        var ahead = man.Heading.Forward;
        var right = man.Heading.Right;
        var grip = Vector3.Zero;
        var support = Vector3.Zero;
        var holding = man.Armed;
        var carrying = default(Errand);
        Aiming = false;
        tucked = Smooth.Toward(tucked, holding ? 1 : 0, 4 * Time.Delta);
        // who leans forward takes it along
        if (holding)
            carrying = HoldRifle(chest + (turn.Up - Vector3.UnitY) * (LXBodyPlan.Shoulder - LXBodyPlan.ChestAt.Y),
                speed, out grip, out support);

        for (var side = 0; side < 2; side++)
        {
            var sx = Pose.Side(side);
            var shoulder = man.Pose.Shoulder(side);
            var hang = shoulder + turn * Hanging[side];

            var target = hang;
            var reach = 0f;
            var errand = new Errand(Task.Hang);
            if (drags && side == 0)
            {
                target = strap;
                reach = 1;
                errand = new(Task.Drag);
            }
            else if (holding)
            {
                var at = side == 0 ? support : grip;
                target = LXReload.Hand(man, side, man.Rifle!.ReloadProgress, at, chest, ahead, right);
                reach = 1;
                errand = carrying;
            }
            else if (man.Leap.HoldsOn(side, out var hold))
            {
                target = hold;
                reach = 1;
                errand = new(Task.Climb);
            }
            else if (PickingUp && side == 1)
            {
                target = pickPoint + new Vector3(0, 0.06f, 0);
                reach = 1;
                errand = new(Task.PickUp);
            }
            else if (Wound is { } bleeding)
            {
                target = bleeding + man.Heading * Winding(side);
                reach = 1;
                errand = new(Task.Tend);
            }
            else if (man.Orders is { Active: true, HandsUp: true })
            {
                target = chest + Vector3.UnitY * 0.52f + right * (0.24f * sx) + ahead * 0.06f;
                reach = 1;
                errand = new(Task.GiveUp);
            }
            else if (Reached > 0.01f && (side == 1 || reachWithBoth))
            {
                target = reachTo + Vector3.UnitY * 0.04f + right * (reachWithBoth ? 0.11f * sx : 0);
                reach = Reached;
                errand = new(Task.Reach);
            }

            if (man.Throw.On)
            {
                target = man.Throw.Hand(side, chest);
                reach = 1;
                errand = new(Task.Throw);
            }
            var wish = Vector3.Lerp(hang, target, Smooth.Step(2 * reach));
            man.Pose.PutArm(side,
                shoulder + man.Heading * Travel(ref hands[side], errand, man.Heading.Inverted * (wish - shoulder)), ahead, tucked);
        }
    }

    /// <summary>Where a hand is that dresses a wound, seen from there: the left one holds, the right one winds the bandage round.</summary>
    internal static Vector3 Winding(int side)
    {
        const float Turns = 1.1f;
        const float Wide = 0.055f;
        if (side == 0) return new(-0.06f, 0.01f, -0.02f);
        var (sin, cos) = MathF.SinCos((float)(Time.Now * Turns % 1) * MathF.Tau);
        return new(0.055f + Wide * cos * 0.5f, 0.03f + Wide * sin, Wide * cos);
    }

    /// <summary>A hand that turns to something else neither jumps there nor stops on the way: it leaves with the speed it has.</summary>
    Vector3 Travel(ref Hand hand, Errand errand, Vector3 wish)
    {
        const float Seconds = 0.36f;
        if (man.TakenOver) hand = new Hand { Errand = errand, At = wish, Gone = 1 };
        if (errand != hand.Errand)
        {
            hand.Errand = errand;
            hand.Gone = 0;
            hand.From = hand.At - wish;
            hand.Push = hand.Speed * Seconds;
        }
        hand.Gone = MathF.Min(hand.Gone + Time.Delta / Seconds, 1);
        var left = 1 - hand.Gone;
        var at = wish + hand.From * Smooth.Step(left) + hand.Push * (hand.Gone * left * left);
        hand.Speed = (at - hand.At) / Time.Delta;
        hand.At = at;
        return at;
    }

    // ---- the weapon ----

    /// <summary>Without orders he raises it when he is alarmed.</summary>
    internal LXCarry Carry =>
        // the magazine is changed in front of the chest, not before the face
        man.Rifle is { ReloadProgress: > 0 and < 0.9f } ? LXCarry.HighReady
        : Drags > 0 ? LXCarry.LowReady
        : man.Orders.Active ? man.Orders.Carry : man.Alarm.Level > 0.35f ? LXCarry.Aim : LXCarry.LowReady;

    Errand HoldRifle(Vector3 chest, float speed, out Vector3 grip, out Vector3 support)
    {
        var carry = Carry;
        Aiming = carry == LXCarry.Aim;
        var aimAt = man.Orders is { Active: true, Face: true } ? man.Orders.FaceTo
            : man.Alarm.Level > 0 ? man.Alarm.From : chest + man.Heading.Forward * 10;
        // what a runner carries swings with his shoulders
        var turned = carry is LXCarry.Aim or LXCarry.Hip ? man.Heading : man.Heading * Rotations.Euler(0, man.Trunk.Twist, 0);
        var aside = CarryHands(chest, turned.Forward, turned.Right, carry, aimAt, out grip, out support);
        if (man.Rifle!.Driven)
        {
            grip = man.Rifle.Node.Position + man.Skeleton.Hands[1].Node.Up * 0.03f;
            support = man.Rifle.Node.PointToWorld(man.Rifle.SupportLocal) + man.Skeleton.Hands[0].Node.Up * 0.02f;
        }
        // he turns first: until then the weapon points ahead
        else if (aside) return new(Task.Hold, carry, aside);
        var run = Math.Clamp(speed / MathF.Max(man.RunSpeed, 0.5f), 0, 1);
        if (Aiming) man.Rifle.Aim(aimAt, LXGun.Steadiest - 0.55f * run - 0.12f * Math.Clamp(speed / MathF.Max(man.WalkSpeed, 0.3f), 0, 1));
        else if (carry == LXCarry.Hip) man.Rifle.Aim(aimAt, 0.6f - 0.4f * run);
        return man.Rifle.Driven ? new(Task.Follow) : new(Task.Hold, carry, aside);
    }

    /// <summary>Where the grip lies from the chest (ahead, right, up), and where the barrel points: turned left, and down.</summary>
    readonly record struct Hold(float Ahead, float Right, float Up, float Left = 0, float Level = 1, float Down = 0,
        bool AtTarget = false, float Raised = 0);

    // in the order of LXCarry; any nearer, stocks at the chest and shoulder would lie inside the vest
    static readonly Hold[] rifleHolds =
    [
        new(0.20f, 0.14f, -0.30f, 28, Down: 0.62f), new(0.33f, 0.18f, -0.01f, 12, Down: 0.30f),
        new(0.25f, 0.135f, 0.195f, AtTarget: true, Raised: 0.3f),
        new(0.24f, 0.10f, -0.14f, 35, 0.45f, 0.9f), new(0.27f, 0.25f, 0, AtTarget: true), new(0.22f, 0.13f, -0.16f, 32, Down: 0.32f),
    ];

    static readonly Hold pistolReady = new(0.30f, 0.06f, 0.06f, AtTarget: true), pistolAim = new(0.42f, 0.05f, 0.20f, AtTarget: true),
        pistolLow = new(0.27f, 0.04f, -0.14f, 0, 0.6f, 0.8f);

    /// <summary>In one hand, beside him: nobody points it at the comrade whom he drags.</summary>
    static readonly Hold beside = new(0.14f, 0.27f, -0.26f, -62, Down: 0.35f);

    /// <summary>On the shoulder, or across the chest with the grenade up.</summary>
    static readonly Hold tubeAim = new(0.35f, 0.15f, 0.27f, AtTarget: true, Raised: 0.3f),
        tubeCarried = new(0.27f, 0.04f, -0.08f, 72, Down: -0.65f);

    /// <summary>True when what he aims at is so far aside that the weapon points ahead instead.</summary>
    bool CarryHands(Vector3 chest, Vector3 ahead, Vector3 right, LXCarry carry, Vector3 aimAt, out Vector3 grip, out Vector3 support)
    {
        var rifle = man.Rifle!;
        var hold = rifle switch
        {
            { Def.Launcher: true } => carry is LXCarry.Aim or LXCarry.Hip ? tubeAim with { Up = tubeAim.Up - rifle.BoreHeight }
                : tubeCarried,
            _ when Drags > 0 => beside,
            { Def.Pistol: true } => carry == LXCarry.Aim ? pistolAim : carry is LXCarry.HighReady or LXCarry.Hip ? pistolReady : pistolLow,
            _ => rifleHolds[(int)carry],
        };
        grip = ahead * hold.Ahead + right * hold.Right + Vector3.UnitY * hold.Up;
        if (carry == LXCarry.Aim)
        {
            // up or down it turns about the shoulder: the stock stays there, and the eye behind the sights
            var shoulder = Vector3.UnitY * (LXBodyPlan.Shoulder - LXBodyPlan.ChestAt.Y);
            grip = shoulder + Rotations.Around(right, Math.Clamp((aimAt - chest - shoulder).Pitch, -60, 60)) * (grip - shoulder);
        }
        grip += chest;
        var barrel = hold.AtTarget ? aimAt + Vector3.UnitY * hold.Raised - grip
            : Rotations.Euler(0, -hold.Left, 0) * ahead * hold.Level - Vector3.UnitY * hold.Down;
        // never across the body or behind it
        var aside = hold.AtTarget && Vectors.Angle(barrel.Flat, ahead) > 55;
        if (aside) barrel = ahead;
        rifle.Along = barrel = barrel.Normalised;
        support = grip + (rifle.Def.Pistol ? Rotations.Look(barrel) * rifle.SupportLocal : barrel * rifle.Reach);
        return aside;
    }

    double regrab;

    /// <summary>A slung rifle comes back into the hands once he stands and has both free.</summary>
    internal void CheckGrip(float dt)
    {
        if (man.Armed && GripCheck() is var loss and not GripLoss.None) man.Rifle!.Drop(Vector3.Zero, hang: loss == GripLoss.Sling);
        var ready = man.Rifle is { Held: false, Slung: true } slung
            && Vector3.Distance(slung.Node.Position, man.Skeleton.Chest.Rigid.Position) < LXGun.SlingReach
                && (man.Animated || man.IsBalanced) && man.Phase == LXBodyPhase.Walking
            && GripCheck() == GripLoss.None && !man.Orders.Reach;
        regrab = ready ? regrab + dt : 0;
        if (regrab <= 0.6) return;
        man.Rifle!.Restore(smooth: true);
        regrab = 0;
    }

    GripLoss GripCheck()
    {
        for (var side = 0; side < 2; side++)
            if (man.Skeleton.UpperArms[side].Lost || man.Skeleton.Forearms[side].Lost || man.Skeleton.Hands[side].Lost)
                return GripLoss.Drop;
        return man.Phase is LXBodyPhase.Falling or LXBodyPhase.OnGround || (man.IsRecovering && !PickingUp)
            ? GripLoss.Sling : GripLoss.None;
    }

    // ---- picking up ----

    Vector3 pickPoint;
    double pickAt;

    public bool PickingUp { get; private set; }

    public void PickUp(Vector3 point)
    {
        if (man.Phase != LXBodyPhase.Walking || PickingUp) return;
        pickPoint = point;
        pickAt = Time.Now;
        PickingUp = true;
    }

    internal void LeaveIt() => PickingUp = false;

    internal void BendDown(float dt)
    {
        man.Steering.Duck(1, 4 * dt);
        var since = Time.Now - pickAt;
        if (since > 1.1 && man.Rifle is { Held: false, Stowed: false } && Vector3.Distance(man.Rifle.Node.Position, pickPoint) < 1.5f)
            man.Rifle.Restore(smooth: true);
        if (since > 1.8 || man.Armed) PickingUp = false;
    }
}
