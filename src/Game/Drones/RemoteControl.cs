namespace Lorvex;

/// <summary>What others see in the hands of somebody who flies: a controller with its own screen and two antennas.</summary>
sealed class RemoteControl
{
    static readonly Color dark = new(0.12f, 0.12f, 0.13f), lit = new(0.42f, 0.5f, 0.54f);

    static readonly (Mesh Form, Vector3 At, Vector3 Large, Vector3 Turn, bool Lit)[] pieces =
    [
        (Shapes.Cube, default, new(0.2f, 0.05f, 0.11f), default, false),
        (Shapes.Cube, new(0, 0.04f, 0.05f), new(0.11f, 0.065f, 0.008f), new(-20, 0, 0), true),
        (Shapes.Cylinder, new(-0.08f, 0.08f, 0.05f), new(0.008f, 0.07f, 0.008f), new(0, 0, 12), false),
        (Shapes.Cylinder, new(0.08f, 0.08f, 0.05f), new(0.008f, 0.07f, 0.008f), new(0, 0, -12), false),
    ];

    // Metres that its middle is ahead of his hands, and degrees by which it is tilted toward his eyes.
    const float AheadOfHands = 0.03f;
    const float Tilt = -35;

    static Material? shell, screen;

    readonly Node node = new("LX controller", active: false);

    public RemoteControl()
    {
        if (!shell)
        {
            shell = (Material)new Material("Standard") { Color = dark }.Keep();
            shell.Set("_Glossiness", 0.4f);
        }
        if (!screen) screen = (Material)new Material("Unlit") { Color = lit }.Keep();
        foreach (var (form, at, large, turn, shines) in pieces)
        {
            var piece = new Node("piece", node) { LocalPosition = at, LocalScale = large, LocalRotation = Rotations.Euler(turn) };
            piece.Add(new MeshRenderer { Mesh = form, Material = shines ? screen : shell, Shadows = ShadowMode.Off });
        }
    }

    /// <summary>Players put theirs away while the drone waits; a bot flies from its start to its end.</summary>
    public void Follow(LXBrain? pilot)
    {
        if (!node) return;
        var held = pilot is { Alive: true } && pilot && pilot.Body.Skeleton
            && (LXNet.PlayerOf(pilot) == null && !pilot.PlayerControlled || LXEmote.Current(pilot) == LXEmote.Kind.Pilot)
            && !(LXPiloting.Busy && LXBattle.Instance?.OnFoot.Soldier == pilot);
        if (node.Active != held) node.Active = held;
        if (!held) return;
        var body = pilot!.Body.Skeleton;
        var skin = LXSkin.Of(pilot.Body.Skeleton);
        var left = (skin?.Bone("LeftHand") ?? body.Hands[0].Node).Position;
        var right = (skin?.Bone("RightHand") ?? body.Hands[1].Node).Position;
        var facing = Rotations.Look(Vector3.Cross((right - left).Flat, Vector3.UnitY));
        node.SetPose((left + right) / 2 + AheadOfHands * facing.Forward, facing * Rotations.Euler(Tilt, 0, 0));
    }

    public void Drop() => node.Destroy();
}
