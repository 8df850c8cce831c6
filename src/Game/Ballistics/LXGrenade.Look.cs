namespace Lorvex;

/// <summary>What a grenade looks like: in a hand, in flight, on a drone.</summary>
public sealed partial class LXGrenade
{
    /// <summary>Somebody's own model, before ours.</summary>
    const string OwnFragPath = "Lorvex/Private/grenade_rgd5";

    const string FragPath = "Lorvex/Grenade/rgd5";
    const string SmokePath = "Lorvex/Private/grenade_m18";

    // Metres that each stands high.
    const float FragHeight = 0.114f;
    const float SmokeHeight = 0.146f;

    static readonly Lazy<Model?> frag = new(static () =>
    {
        var own = Resources.Get<Model>(OwnFragPath);
        if (own != null) Log.Info("[LX] RGD-5 : nouveau modèle");
        var model = own ?? Resources.Get<Model>(FragPath);
        if (model == null) Log.Warn("[LX] RGD-5 introuvable : MK2 d'origine");
        return model;
    });

    static readonly Lazy<Model?> smokeCan = new(static () => Resources.Get<Model>(SmokePath));

    /// <summary>On any thread, before the first is thrown.</summary>
    public static void Read() => _ = (frag.Value, smokeCan.Value);

    /// <summary>With or without the ring of its pin.</summary>
    public static Node Model(Node parent, bool pin) => Place(parent, smoke: false, pin);

    /// <summary>As a hand holds it before the throw.</summary>
    public static Node InHand(Node hand, bool smoke)
    {
        var grenade = Place(hand, smoke, pin: true);
        grenade.SetLocalPose(new Vector3(0, -0.065f, 0.035f), Rotations.Euler(0, 0, 90));
        return grenade;
    }

    static Node Place(Node parent, bool smoke, bool pin) => (smoke ? smokeCan : frag).Value is not { } model ? StandIn(parent, smoke)
        : Fit(model.Spawn(new Node(smoke ? "M18 smoke grenade" : "RGD-5 grenade", parent)), smoke ? SmokeHeight : FragHeight, pin);

    /// <summary>
    /// Whoever made the model, and however it lay there: its longest side stands upright, its middle is where the holder is.
    /// </summary>
    internal static Node Fit(Node look, float height, bool pin)
    {
        var holder = look.Parent!;
        var around = Bounds.None;
        foreach (var part in look.GetAllBelow<MeshRenderer>(inactive: true))
        {
            part.Shadows = ShadowMode.Off;
            part.Node.Layer = holder.Layer;
            if (IsRing(part.Node.Name)) part.Enabled = pin;
            if (part.Mesh) around.Add(part.Mesh.Bounds.Transformed(part.Node.ToWorld * holder.ToLocal));
        }
        var (wide, high, deep) = (around.Size.X, around.Size.Y, around.Size.Z);
        var turn = high < deep && wide <= deep ? Rotations.Euler(-90, 0, 0)
            : high < wide && wide > deep ? Rotations.Euler(0, 0, 90) : Quaternion.Identity;
        var size = height / MathF.Max(MathF.Max(wide, MathF.Max(high, deep)), 0.001f);
        look.SetLocalPose(turn * around.Centre * -size, turn);
        look.LocalScale = new Vector3(size);
        return holder;
    }

    static bool IsRing(string name) => name.Contains("Ring", StringComparison.OrdinalIgnoreCase)
        || name.Contains("Torus", StringComparison.OrdinalIgnoreCase);

    // ---- without a model ----

    static readonly Color steel = new(0.22f, 0.26f, 0.15f), can = new(0.24f, 0.27f, 0.17f), lid = new(0.82f, 0.82f, 0.78f);

    static Node StandIn(Node parent, bool smoke)
    {
        var holder = new Node(smoke ? "Smoke grenade (simple)" : "RGD-5 (simple)", parent);
        if (smoke)
        {
            Piece(holder, Shapes.Cylinder, can, Vector3.Zero, new(0.062f, 0.058f, 0.062f));
            Piece(holder, Shapes.Cylinder, lid, new(0, 0.062f, 0), new(0.05f, 0.006f, 0.05f));
        }
        else Piece(holder, Shapes.Sphere, steel, Vector3.Zero, new(0.058f, 0.07f, 0.058f));
        return holder;
    }

    static void Piece(Node holder, Mesh shape, Color color, Vector3 at, Vector3 large)
    {
        var node = new Node(shape.Name, holder) { LocalPosition = at, LocalScale = large, Layer = holder.Parent!.Layer };
        node.Add(new MeshRenderer { Mesh = shape, Material = new Material("Standard") { Color = color } });
    }
}
