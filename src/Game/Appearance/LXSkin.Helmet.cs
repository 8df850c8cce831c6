namespace Lorvex;

/// <summary>A helmet that is knocked off flies on as a thing of its own.</summary>
public sealed partial class LXSkin
{
    // So many lie about at once, and for so many seconds. Nobody sees one fly that is farther off.
    const int MostHelmets = 25;
    const float HelmetSeconds = 90;
    const float HelmetSeen = 120;

    // Kilograms; metres a second.
    const float HelmetMass = 1.3f;
    const float FastestHelmet = 6;

    /// <summary>Its middle above the joint that carries the head, and the box that it rolls as.</summary>
    static readonly Vector3 helmetAt = new(0, 0.165f, -0.007f), helmetSize = new(0.21f, 0.14f, 0.23f);

    /// <summary>Seconds after which somebody who lives has it back on.</summary>
    const float BackOn = 2;

    sealed partial class Memory
    {
        public readonly List<Node> Helmets = [];
    }

    readonly List<SkinnedRenderer> knockedOff = [];
    double knockedOffAt;

    public static void PopHelmet(LXSkeleton body, Vector3 direction) => Of(body)?.Pop(direction);

    void Pop(Vector3 direction)
    {
        var head = bones["Head"];
        var now = Now;
        now.Helmets.RemoveAll(static helmet => !helmet);
        if (knockedOff.Count > 0 || now.Helmets.Count >= MostHelmets || Camera.Main is { } eye
            && Vector3.Distance(eye.Node.Position, head.Position) > HelmetSeen) return;
        foreach (var piece in pieces)
            if (piece && !piece.ForcedOff && wardrobe.CoversOf(piece.Name) >= Covers.Helmet)
                knockedOff.Add(piece);
        if (knockedOff.Count == 0) return;

        var helmet = new Node("LX helmet (shot off)");
        helmet.SetPose(head.Position, head.Rotation);
        foreach (var piece in knockedOff)
        {
            // it hung on the head alone: the same mesh now hangs on the helmet itself
            new Node(piece.Name, helmet).Add(new SkinnedRenderer
            {
                Mesh = piece.Mesh,
                Materials = piece.Materials,
                Bones = [.. piece.Bones.Select(_ => helmet)],
            });
            piece.ForceOff(knockedOff);
        }
        var shape = helmet.Add(new BoxCollider { Center = helmetAt, Size = helmetSize });
        foreach (var part in body.Parts) Physics.Ignore(shape, part.Shape);

        var flying = helmet.Add(new Body { Mass = HelmetMass, Drag = 0.05f, SpinDrag = 0.4f, Interpolated = true, Continuous = true });
        var way = direction.LengthSquared() > 0.0001f ? direction.Normalised : -head.Forward;
        flying.Velocity = (way * Rand.Range(2.5f, 4.5f) + Vector3.UnitY * Rand.Range(1.8f, 3.2f)).Clamped(FastestHelmet);
        flying.Spin = Rand.OnSphere * Rand.Range(6f, 12f);
        helmet.DestroyAfter(HelmetSeconds);
        now.Helmets.Add(helmet);
        knockedOffAt = Time.Now;
    }

    /// <summary>The dead don't pick theirs up.</summary>
    void PickHelmetUp(LXBrain soldier)
    {
        if (knockedOff.Count == 0 || !soldier.Alive || Time.Now - knockedOffAt < BackOn) return;
        foreach (var piece in knockedOff)
            if (piece)
                piece.LetGo(knockedOff);
        knockedOff.Clear();
    }
}
