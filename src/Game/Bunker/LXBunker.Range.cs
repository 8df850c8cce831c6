namespace Lorvex;

/// <summary>The only place at home where one may shoot: three plates that fall when they are hit, and rise again.</summary>
public sealed partial class LXBunker
{
    /// <summary>Where the plates stand: share of the range's length, metres to the right of its middle.</summary>
    static readonly (float Away, float Aside)[] places = [(0.5f, -1.1f), (0.72f, 0.15f), (0.94f, 1.15f)];

    // Metres: a shorter range has no plates; a still shorter one no rules either.
    const float ShortestRange = 2;
    const float ShortestLane = 1;

    // Metres behind the line from which one shoots, to each side of the range, and above or below it.
    const float Behind = 1.7f;
    const float Aside = 2.7f;
    const float Height = 3;

    const float ToastSeconds = 1.6f;

    sealed partial class Memory
    {
        public readonly List<Target> Targets = [];
    }

    /// <summary>Since the game began.</summary>
    int hits;

    static (Vector3 Line, Vector3 Way, float Length)? Lane()
    {
        if (!Has("LX_range") || !Has("LX_range_far")) return null;
        var way = (Mark("LX_range_far") - Mark("LX_range")).Flat;
        return (Mark("LX_range"), way.Normalised, way.Length());
    }

    static void Range()
    {
        LXSafeZone.FireOnlyWhere(AtRange);
        if (Lane() is not { Length: >= ShortestRange } lane) return;
        var plate = Finish("Bunker target", new(0.82f, 0.8f, 0.74f), 0.4f, 0.3f);
        var post = Finish("Bunker post", new(0.2f, 0.2f, 0.19f), 0, 0.3f);
        var red = Finish("Bunker bull", new(0.75f, 0.12f, 0.08f), 0, 0.3f);
        foreach (var (number, (away, aside)) in places.Index())
        {
            var node = new Node($"Bunker target {number + 1}", Now.Root)
            {
                Position = lane.Line + lane.Length * away * lane.Way + aside * RightOf(lane.Way), Rotation = Rotations.Look(-lane.Way),
            };
            Piece(node, "Post", Shapes.Cube, post, new(0, 0.45f, 0.05f), new(0.08f, 0.9f, 0.08f)).Add<BoxCollider>();
            var hinge = new Node("Hinge", node) { LocalPosition = new(0, 0.9f, 0) };
            Piece(hinge, "Plate", Shapes.Cube, plate, new(0, 0.42f, 0), new(0.48f, 0.84f, 0.03f)).Add<BoxCollider>();
            Piece(hinge, "Head", Shapes.Sphere, plate, new(0, 0.98f, 0), new(0.26f, 0.3f, 0.03f)).Add<BoxCollider>();
            // on the side that the shooter sees
            Piece(hinge, "Bull", Shapes.Cylinder, red, new(0, 0.55f, 0.02f), new(0.12f, 0.005f, 0.12f)).LocalRotation =
                Rotations.Euler(90, 0, 0);
            Now.Targets.Add(node.Add(new Target { Hinge = hinge, Metres = (node.Position - lane.Line).Flat.Length() }));
        }

        static Node Piece(Node on, string name, Mesh mesh, Material material, Vector3 at, Vector3 size)
        {
            var piece = new Node(name, on) { LocalPosition = at, LocalScale = size };
            piece.Add(new MeshRenderer { Mesh = mesh, Material = material });
            return piece;
        }
    }

    /// <summary>Does who stands here stand at the range?</summary>
    static bool AtRange(Vector3 at)
    {
        if (Lane() is not { Length: >= ShortestLane } lane) return true;
        var from = at - lane.Line;
        var along = Vector3.Dot(from, lane.Way);
        return along > -Behind && along < lane.Length && (from.Flat - along * lane.Way).Length() < Aside && MathF.Abs(from.Y) < Height;
    }

    void Scored(Target target)
    {
        hits++;
        Say($"{LXLang.T("HIT")}  ·  {MathF.Round(target.Metres)} m  ·  {LXLang.Count(hits, "hits")}", ToastSeconds);
    }

    /// <summary>A plate on a hinge.</summary>
    public sealed class Target : Component, IStrikable
    {
        const float Fallen = 82;
        const float DownSeconds = 1.6f;

        // Degrees a second.
        const float Falls = 600;
        const float Rises = 160;

        public Node Hinge = null!;

        /// <summary>From the line where one shoots.</summary>
        public float Metres;

        double downUntil = -1;

        public float Angle { get; private set; }

        public void Struck(in Hit hit, Vector3 way, float energy, LXSoldierBody? shooter) => Fall();

        public void Fall()
        {
            downUntil = Time.Now + DownSeconds;
            if (inst) inst.Scored(this);
        }

        protected override void Frame()
        {
            var goal = Time.Now < downUntil ? Fallen : 0;
            if (Angle == goal) return;
            Angle = Smooth.Toward(Angle, goal, (goal > Angle ? Falls : Rises) * Time.Delta);
            Hinge.LocalRotation = Rotations.Euler(-Angle, 0, 0);
        }
    }
}
