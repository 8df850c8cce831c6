namespace Lorvex;

/// <summary>Makes a soldier's model follow his physical body: fifteen parts lead, the bones between them go half of the way.</summary>
[Order(1100)]
public sealed class LXSkin : Component
{
    static readonly Dictionary<LXSkeleton, LXSkin> worn = [];

    LXSkeleton body = null!;
    LXSoldierBody? owner;
    (Node Bone, LXBone Part, Vector3 Offset)[] leading = [];
    Node[] between = [];

    /// <summary>Left and right: upper arm, forearm and hand.</summary>
    readonly Node[][] arms = new Node[2][];

    /// <summary>Left and right: all joints of four fingers.</summary>
    readonly Node[][] fingers = new Node[2][];

    readonly float[] fists = new float[2];
    SkinnedRenderer[] pieces = [];

    /// <summary>The model that follows this body, or none.</summary>
    public static LXSkin? Of(LXSkeleton body) => worn.GetValueOrDefault(body);

    /// <summary>Does any camera see him? Without a model nobody can say, so yes.</summary>
    public bool SeenNow => pieces.Length == 0 || pieces.Any(static piece => piece.WasSeen);

    public static LXSkin Follow(LXSkeleton body, Node model)
    {
        var skin = model.Add<LXSkin>();
        (skin.body, skin.owner) = (body, body.Get<LXSoldierBody>());
        skin.pieces = [.. model.GetAllBelow<SkinnedRenderer>().Where(piece => piece.Enabled)];
        // both are made to the same measure: at rest they stand in the same place
        model.SetPose(Vector3.Zero, Quaternion.Identity);
        skin.leading =
        [
            Lead("Hips", body.Pelvis, LXBodyPlan.PelvisAt), Lead("Spine2", body.Chest, LXBodyPlan.ChestAt), Lead("Head", body.Head, LXBodyPlan.HeadAt),
            .. Pair("Arm", body.UpperArms, LXBodyPlan.UpperArmAt), .. Pair("ForeArm", body.Forearms, LXBodyPlan.ForearmAt), .. Pair("Hand", body.Hands, LXBodyPlan.HandAt),
            .. Pair("UpLeg", body.Thighs, LXBodyPlan.ThighAt), .. Pair("Leg", body.Shins, LXBodyPlan.ShinAt), .. Pair("Foot", body.Feet, LXBodyPlan.FootAt),
        ];
        skin.between = [model.Find("Spine")!, model.Find("Spine1")!, model.Find("Neck")!];
        for (var side = 0; side < 2; side++)
        {
            var name = side == 0 ? "Left" : "Right";
            skin.arms[side] = [model.Find(name + "Arm")!, model.Find(name + "ForeArm")!, model.Find(name + "Hand")!];
            skin.fingers[side] = [.. from finger in new[] { "Index", "Middle", "Ring", "Pinky" } from joint in Enumerable.Range(1, 3) select model.Find($"{name}Hand{finger}{joint}")!];
        }
        worn[body] = skin;
        return skin;

        (Node, LXBone, Vector3) Lead(string name, LXBone part, Vector3 at) => (model.Find(name)!, part, model.Find(name)!.Position - at);
        (Node, LXBone, Vector3)[] Pair(string name, LXBone[] parts, Func<float, Vector3> at) => [Lead("Left" + name, parts[0], at(-1)), Lead("Right" + name, parts[1], at(1))];
    }

    protected override void Destroyed() => worn.Remove(body);

    protected override void Late()
    {
        if (!body)
        {
            Node.Destroy();
            return;
        }
        foreach (var (bone, part, offset) in leading)
        {
            var turn = part.Node.Rotation;
            if (part == body.Chest)
            {
                // the back bends in three places
                between[0].LocalRotation = Rotations.Slerp(Quaternion.Identity, body.Pelvis.Node.Rotation.Inverted * turn, 0.3f);
                between[1].LocalRotation = Rotations.Slerp(Quaternion.Identity, between[0].Rotation.Inverted * turn, 0.5f);
            }
            else if (part == body.Head) between[2].LocalRotation = Rotations.Slerp(Quaternion.Identity, body.Chest.Node.Rotation.Inverted * turn, 0.5f);
            bone.SetPose(part.Node.Position + turn * offset, turn);
        }
        if (owner is { Armed: true, Rifle: { } rifle }) HoldOn(rifle);
        CloseHands();
    }

    /// <summary>The body's hands are where a weapon is held on average; here they come to where this one really is.</summary>
    void HoldOn(LXGun rifle)
    {
        const float Palm = 0.085f, Near = 0.3f;
        for (var side = 0; side < 2; side++)
        {
            var (upper, lower, hand) = (arms[side][0], arms[side][1], arms[side][2]);
            var grip = side == 1 ? rifle.Node.Position : rifle.Node.PointToWorld(rifle.SupportLocal + new Vector3(-0.012f, 0.004f, 0));
            var wrist = grip + hand.Up * Palm;
            if (Vector3.Distance(wrist, hand.Position) < Near) Limb.Reach(upper, lower, hand, wrist, lower.Position - (upper.Position + hand.Position) / 2);
        }
    }

    /// <summary>Around a weapon, or half open.</summary>
    void CloseHands()
    {
        var wanted = owner is { Armed: true } ? 52 : 20;
        for (var side = 0; side < 2; side++)
        {
            if (MathF.Abs(fists[side] - wanted) < 0.5f) continue;
            fists[side] = Smooth.Toward(fists[side], wanted, 200 * Time.Delta);
            var bend = Rotations.Euler(0, 0, side == 0 ? fists[side] : -fists[side]);
            foreach (var joint in fingers[side]) joint.LocalRotation = bend;
        }
    }
}
