namespace Lorvex;

/// <summary>What others see in the hands of somebody who flies: a tablet whose screen lights his face.</summary>
sealed class LXTabletProp
{
    /// <summary>Metres; and how far above his hands its middle is.</summary>
    static readonly Vector3 size = new(0.25f, 0.16f, 0.014f), glass = new(0.225f, 0.135f, 0.004f);

    const float AboveHands = 0.05f;

    static Material? shell, screen;

    readonly Node node = new("LX tablet", active: false);

    public LXTabletProp()
    {
        if (!shell) shell = (Material)new Material("Standard") { Color = new(0.05f, 0.05f, 0.05f) }.Keep();
        if (!screen) screen = (Material)new Material("Unlit") { Color = new(0.42f, 0.5f, 0.54f) }.Keep();
        Piece(size, 0, shell!);
        Piece(glass, size.Z / 2, screen!);
    }

    void Piece(Vector3 large, float ahead, Material material)
    {
        var piece = new Node("piece", node) { LocalPosition = new(0, 0, ahead), LocalScale = large }.Add<MeshRenderer>();
        piece.Mesh = Shapes.Cube;
        piece.Material = material;
        piece.Shadows = ShadowMode.Off;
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
        var (left, right) = (skin?.Bone("LeftHand") ?? body.Hands[0].Node, skin?.Bone("RightHand") ?? body.Hands[1].Node);
        var at = (left.Position + right.Position) / 2 + AboveHands * Vector3.UnitY;
        node.SetPose(at, Rotations.Look(body.Head.Node.Position - at));
    }

    public void Drop() => node.Destroy();
}
