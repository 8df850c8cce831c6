namespace Lorvex;

/// <summary>A bullet knocks the helmet off. It flies on as a thing of its own.</summary>
public sealed partial class LXSkin
{
    /// <summary>So many lie about at once, and for so many seconds. Nobody sees one fly that is farther off.</summary>
    const int MostHelmets = 25;

    const float HelmetSeconds = 90, HelmetSeen = 120;

    const float HelmetMass = 1.3f, FastestHelmet = 6;

    /// <summary>Seconds after which somebody who lives has it back on.</summary>
    const float BackOn = 2;

    static readonly List<Node> helmets = [];

    readonly List<SkinnedRenderer> knockedOff = [];
    double helmetAt;

    public static void PopHelmet(LXSkeleton body, Vector3 direction) => Of(body)?.Pop(direction);

    void Pop(Vector3 direction)
    {
        var head = bones["Head"];
        helmets.RemoveAll(static helmet => !helmet);
        if (knockedOff.Count > 0 || helmets.Count >= MostHelmets || Camera.Main is { } eye && Vector3.Distance(eye.Node.Position, head.Position) > HelmetSeen) return;
        foreach (var piece in pieces)
            if (piece && !piece.ForcedOff && piece.Name.Contains("Helmet"))
                knockedOff.Add(piece);
        if (knockedOff.Count == 0) return;

        var helmet = new Node("LX helmet (shot off)") { Position = head.Position };
        var room = Bounds.None;
        foreach (var piece in knockedOff)
        {
            var copy = new Node(piece.Name, helmet);
            copy.SetPose(piece.Node.Position, piece.Node.Rotation);
            var renderer = copy.Add<MeshRenderer>();
            (renderer.Mesh, renderer.Materials) = (piece.Bake(), piece.Materials);
            room.Add(renderer.WorldBounds);
            piece.ForceOff(knockedOff);
        }
        var shape = helmet.Add<BoxCollider>();
        (shape.Center, shape.Size) = (room.Centre - head.Position, Vector3.Max(room.Size * 0.85f, new Vector3(0.12f)));
        foreach (var part in body.Parts) Physics.Ignore(shape, part.Shape);

        var flying = helmet.Add<Body>();
        (flying.Mass, flying.Drag, flying.SpinDrag) = (HelmetMass, 0.05f, 0.4f);
        flying.Interpolated = flying.Continuous = true;
        var way = direction.LengthSquared() > 0.0001f ? direction.Normalised : -head.Forward;
        flying.Velocity = (way * Rand.Range(2.5f, 4.5f) + Vector3.UnitY * Rand.Range(1.8f, 3.2f)).Clamped(FastestHelmet);
        flying.Spin = Rand.OnSphere * Rand.Range(6f, 12f);
        helmet.DestroyAfter(HelmetSeconds);
        helmets.Add(helmet);
        helmetAt = Time.Now;
    }

    /// <summary>The dead don't pick theirs up.</summary>
    void PickHelmetUp(LXBrain soldier)
    {
        if (knockedOff.Count == 0 || !soldier.Alive || Time.Now - helmetAt < BackOn) return;
        foreach (var piece in knockedOff)
            if (piece)
                piece.LetGo(knockedOff);
        knockedOff.Clear();
    }
}
