namespace Lorvex;

/// <summary>Fifteen physical parts lead the model's bones; those between them go half of the way.</summary>
public sealed partial class LXSkin
{
    (Node Bone, LXBone Part, Vector3 Offset)[] leading = [];
    Node[] between = [];

    /// <summary>Left and right: upper arm, forearm and hand.</summary>
    readonly Node[][] arms = new Node[2][];

    /// <summary>Left and right: all joints of four fingers.</summary>
    readonly Node[][] fingers = new Node[2][];

    readonly float[] fists = new float[2];
    Node[] toes = [];
    Vector3 headAtRest;
    readonly Dictionary<string, Node> bones = [];

    /// <summary>One of the model's bones.</summary>
    public Node? Bone(string name) => bones.GetValueOrDefault(name);

    /// <summary>The bone that this part of the body leads.</summary>
    internal Node BoneOf(LXBone part) => leading.First(one => one.Part == part).Bone;

    /// <summary>From now on this model goes where that body goes.</summary>
    public static LXSkin Follow(LXSkeleton body, Node model)
    {
        var skin = model.Add(new LXSkin { body = body, owner = body.Get<LXSoldierBody>(), wardrobe = LXWardrobe.Open()! });
        // both are made to the same measure: at rest they stand in the same place
        model.SetPose(Vector3.Zero, Quaternion.Identity);
        skin.Bind(model);
        return body.Skin = skin;
    }

    static readonly string[] longFingers = ["Index", "Middle", "Ring", "Pinky"];

    /// <summary>Upper arm, forearm and hand.</summary>
    internal static Node[] ArmOf(int side, Func<string, Node?> bone) =>
        [bone(SideOf(side) + "Arm")!, bone(SideOf(side) + "ForeArm")!, bone(SideOf(side) + "Hand")!];

    /// <summary>Three joints of each, without the thumb.</summary>
    internal static Node[] FingersOf(int side, Func<string, Node?> bone) =>
        [.. from finger in longFingers from joint in Enumerable.Range(1, 3) select bone($"{SideOf(side)}Hand{finger}{joint}")!];

    static string SideOf(int side) => side == 0 ? "Left" : "Right";

    void Bind(Node model)
    {
        Name(model);
        pieces = [.. model.GetAllBelow<SkinnedRenderer>()];
        MeasureDepth();
        leading =
        [
            Lead("Hips", body.Pelvis, LXBodyPlan.PelvisAt), Lead("Spine2", body.Chest, LXBodyPlan.ChestAt),
            Lead("Head", body.Head, LXBodyPlan.HeadAt),
            .. Pair("Arm", body.UpperArms, LXBodyPlan.UpperArmAt), .. Pair("ForeArm", body.Forearms, LXBodyPlan.ForearmAt),
            .. Pair("Hand", body.Hands, LXBodyPlan.HandAt),
            .. Pair("UpLeg", body.Thighs, LXBodyPlan.ThighAt), .. Pair("Leg", body.Shins, LXBodyPlan.ShinAt),
            .. Pair("Foot", body.Feet, LXBodyPlan.FootAt),
        ];
        toes = [bones["LeftToeBase"], bones["RightToeBase"]];
        headAtRest = bones["Head"].Position;
        between = [bones["Spine"], bones["Spine1"], bones["Neck"]];
        for (var side = 0; side < 2; side++)
        {
            arms[side] = ArmOf(side, name => bones[name]);
            fingers[side] = FingersOf(side, name => bones[name]);
            thumbs[side] = [.. Enumerable.Range(1, 3).Select(joint => bones[$"{SideOf(side)}HandThumb{joint}"])];
        }
        gesturing = [bones["LeftShoulder"], bones["RightShoulder"], .. arms[0], .. arms[1], .. fingers[0], .. fingers[1], .. thumbs[0],
            .. thumbs[1]];
        kept = new Quaternion[gesturing.Length];

        void Name(Node node)
        {
            bones.TryAdd(node.Name, node);
            foreach (var child in node.Children) Name(child);
        }
        (Node, LXBone, Vector3) Lead(string name, LXBone part, Vector3 at) => (bones[name], part, bones[name].Position - at);
        (Node, LXBone, Vector3)[] Pair(string name, LXBone[] parts, Func<float, Vector3> at) =>
            [Lead("Left" + name, parts[0], at(-1)), Lead("Right" + name, parts[1], at(1))];
    }

    const float Stump = 0.001f;

    /// <summary>Of what his body lost, in order: so much the model has lost too.</summary>
    int lost;

    bool driven;

    sealed partial class Memory
    {
        /// <summary>
        /// A cut takes long, and a shell tears off several limbs: each frame cuts one, once another thread has prepared it.
        /// </summary>
        public int CutFrame;
    }

    LXDismember.Parting? parting;

    /// <summary>Frames for which he waits for that: longer would be seen.</summary>
    const int Patience = 6;

    int waited;

    /// <summary>
    /// While the bones still stand as in the last frame: what was torn off since then flies. False: some of it has to wait, and he with it.
    /// </summary>
    bool LoseLimbs()
    {
        var now = Now;
        for (; lost < (body.LostOrder?.Count ?? 0); lost++)
        {
            if (driven)
            {
                var part = body.LostOrder![lost];
                if (part.Severed) parting ??= LXDismember.Parting.Prepare(pieces, BoneOf(part), part);
                if (now.CutFrame == Time.FrameCount || (parting is { Ready: false } && ++waited < Patience)) return false;
                now.CutFrame = Time.FrameCount;
                waited = 0;
            }
            Cut(lost, driven);
        }
        return driven = true;
    }

    void Cut(int number, bool flies)
    {
        var prepared = number == lost && parting is { Ready: true } ? parting : null;
        if (number == lost) parting = null;
        if (body.LostOrder![number] is not { Severed: true } part) return;
        if (LXDismember.Split(pieces, BoneOf(part), part, flies, prepared) is { } wound) pieces = [.. pieces, wound];
        shown = View.Unknown;
    }

    internal void Drive()
    {
        RestoreArms();
        if (!LoseLimbs()) return;
        foreach (var (bone, part, offset) in leading)
        {
            var turn = part.Node.Rotation;
            if (part == body.Chest)
            {
                // the back bends in three places
                between[0].LocalRotation = Rotations.Slerp(Quaternion.Identity, body.Pelvis.Node.Rotation.Inverted * turn, 0.3f);
                between[1].LocalRotation = Rotations.Slerp(Quaternion.Identity, between[0].Rotation.Inverted * turn, 0.5f);
            }
            else if (part == body.Head)
                between[2].LocalRotation = Rotations.Slerp(Quaternion.Identity, body.Chest.Node.Rotation.Inverted * turn, 0.5f);
            // what was torn off shrinks to its stump, with all that hung on it
            if (part.Severed) bone.LocalScale = new(Stump);
            // an arm hangs on its shoulder, so that no sleeve tears
            if (part is { Lost: false, Region: LXBodyPart.UpperArm or LXBodyPart.Forearm or LXBodyPart.Hand }) bone.Rotation = turn;
            else bone.SetPose(part.Node.Position + turn * offset, turn);
        }
        var moved = IdleStand();
        for (var side = 0; side < 2; side++)
            if (!body.Hands[side].Lost)
                PutHand(side, moved);
        CloseHands();
        // shoes bend where the toes stay on the ground
        if (owner)
            for (var side = 0; side < 2; side++) toes[side].LocalRotation = Rotations.Euler(-owner!.ToeBend(side), 0, 0);
    }

    // how hands lie on a weapon: on its grip, under its handguard, around what the other hand holds
    static readonly Quaternion onGrip = Hand(new(-0.4f, -0.15f, 0.9f), Vector3.UnitY),
        underGuard = Hand(new(0.55f, 0.2f, 0.8f), new(-0.8f, 0, 0.55f)), aroundHand = Hand(new(0.35f, -0.25f, 0.9f), Vector3.UnitY);

    /// <summary>Where a weapon's grip is held, as the weapon sees it.</summary>
    static readonly Vector3 belowBore = new(0, -0.018f, 0);

    // From the wrist to the middle of the palm, and from there to what it holds. Metres.
    const float Palm = 0.075f;
    const float Thickness = 0.03f;

    /// <summary>How a hand is turned whose fingers point there, and its thumb there.</summary>
    internal static Quaternion Hand(Vector3 fingers, Vector3 thumb) => Rotations.Look(thumb.OnPlane(fingers), -fingers);

    /// <summary>Where the body has it. That is where weapons are held on average: on one of them it lies as this one is made.</summary>
    void PutHand(int side, Moved? moved)
    {
        var part = body.Hands[side].Node;
        var sx = side == 0 ? -1 : 1;
        var wrist = part.Position + part.Rotation * (LXBodyPlan.WristAt(sx) - LXBodyPlan.HandAt(sx));
        var turn = part.Rotation;
        if (moved is { } along)
        {
            wrist = along.Of(wrist);
            turn = along.Turn * turn;
        }

        if (owner is { Rifle: { InHands: > 0 } rifle })
        {
            var small = rifle.Def.Pistol || rifle.Def.Launcher;
            var at = rifle.SupportLocal;
            // along the handguard as far as the arm reaches
            if (side == 0 && !small) at.Z = Math.Clamp(rifle.Node.PointToLocal(part.Position).Z, MathF.Min(0.2f, at.Z), at.Z);
            var (held, on) = Holding(arms[side], side, rifle.Node, at, small);
            var near = rifle.InHands * (side == 0 ? owner.Pain.Support * (1 - rifle.HandAway) : 1)
                * (1 - Smooth.Step((Vector3.Distance(held, wrist) - 0.45f) / 0.2f));
            wrist = Vector3.Lerp(wrist, held, near);
            turn = Rotations.Slerp(turn, on, near);
        }
        Reach(arms[side], wrist, turn);
    }

    /// <summary>Where the wrist is, and how the hand is turned, that holds a weapon by its grip, or left where it is supported.</summary>
    /// <param name="arm">Upper arm, forearm and hand.</param>
    /// <param name="small">Both hands are on the grip.</param>
    internal static (Vector3 Wrist, Quaternion Turn) Holding(Node[] arm, int side, Node weapon, Vector3 support, bool small)
    {
        const float MostBent = 22;
        var on = weapon.Rotation * (side == 1 ? onGrip : small ? aroundHand : underGuard);
        var point = weapon.PointToWorld(side == 1 ? belowBore : support);
        // the wrist of a gloved hand bends no further
        var forearm = point - arm[1].Position;
        if (Vectors.Angle(-on.Up, forearm) is > MostBent and var bent)
            on = Rotations.Slerp(Quaternion.Identity, Rotations.FromTo(-on.Up, forearm), 1 - MostBent / bent) * on;
        // the palm faces inward
        return (point + on * new Vector3(Thickness * (side == 0 ? -1 : 1), Palm, 0), on);
    }

    /// <summary>Brings a hand there; the arm follows.</summary>
    /// <param name="toward">Where the elbow shall hang; else it stays on its side.</param>
    internal static void Reach(Node[] arm, Vector3 wrist, Quaternion turn, Vector3? toward = null)
    {
        var upper = arm[0];
        var lower = arm[1];
        var hand = arm[2];
        hand.Rotation = turn;
        Limb.Reach(upper, lower, hand, wrist, toward ?? lower.Position - (upper.Position + wrist) / 2);
        Limb.TurnHand(upper, lower, hand, turn, 0.25f, 0.6f);
    }

    // Degrees by which each joint of a finger is bent around a grip, and when the hand is empty.
    internal const float Fist = 52;
    internal const float HalfOpen = 20;

    internal static Quaternion Finger(int side, float bent) => Rotations.Euler(0, 0, side == 0 ? bent : -bent);

    /// <summary>Around a weapon or a grenade, or half open.</summary>
    void CloseHands()
    {
        for (var side = 0; side < 2; side++)
        {
            var throws = side == 1 && owner is { Throw.Progress: > 0 and < Throwing.ReleaseAt };
            var wanted = throws || owner is { Armed: true } or { Gripping: true } ? Fist : HalfOpen;
            if (MathF.Abs(fists[side] - wanted) < 0.5f) continue;
            fists[side] = Smooth.Toward(fists[side], wanted, 200 * Time.Delta);
            var bend = Finger(side, fists[side]);
            foreach (var joint in fingers[side]) joint.LocalRotation = bend;
        }
    }
}
