namespace Lorvex;

/// <summary>Drones to be seen.</summary>
public static partial class LXModels
{
    // Parts of a body are made a little smaller than life for the frame that flies them.
    const float DroneScale = 0.88f;
    const float CameraDroneScale = 0.85f;

    static readonly Color cameraDroneGrey = new(0.82f, 0.83f, 0.85f);

    /// <summary>On any thread: whoever sends up the first one doesn't wait.</summary>
    public static void ReadDrones()
    {
        foreach (var name in LXDroneKind.All.SelectMany(static kind => kind.Models).Append("drone_fpv").Distinct()) Get(name);
    }

    /// <summary>A copy of the model that this kind has of its own, or none.</summary>
    public static Node? DroneInstance(Node? parent, LXDroneKind kind)
    {
        if (kind.Models.Select(Get).FirstOrDefault(found => found != null) is not { } model) return null;
        var drone = Copy(model, parent);
        if (!kind.Fibre) return drone;

        new Node("LX fiber out", drone).LocalPosition = new(0, 0.035f, -0.3f);
        // where the spool lies others carry their charge, so it rides on top
        var body = SeenBounds(drone);
        if (drone.Find("Warhead") != null || Get("test_fpv") is not { } armed) return drone;
        var other = Copy(armed, drone);
        if (other.Find("Warhead") is { } warhead)
        {
            var at = warhead.LocalPosition;
            var turned = warhead.LocalRotation;
            warhead.SetParent(drone, keepWorldPose: false);
            warhead.SetLocalPose(at, turned);
            warhead.Name = "LX top warhead";
            var charge = SeenBounds(warhead);
            if (!charge.Empty && !body.Empty)
                warhead.Position += new Vector3(body.Centre.X, body.Max.Y, body.Centre.Z) - charge.Centre
                    + charge.Size * new Vector3(0, 0.35f, 0.125f);
        }
        other.DestroyNow();
        return drone;
    }

    /// <summary>
    /// The drone as it is shown below its frame, propellers and all; <paramref name="top"/> is how far it reaches above it.
    /// </summary>
    public static Node? Drone(Node parent, LXDroneKind kind, out float top)
    {
        top = 0.12f;
        if (DroneInstance(parent, kind) is { } drone)
        {
            drone.LocalScale = new(DroneScale);
            var seen = SeenBounds(drone);
            if (!seen.Empty) drone.Position += parent.Position - seen.Centre;
            top = seen.Empty ? 0.1f : seen.Size.Y / 2;
            SetLayer(drone, parent.Layer);
            TurnPropellers(drone);
            return drone;
        }

        if (Get("drone_fpv") is not { } plain) return null;
        drone = Copy(plain, parent);
        SetLayer(drone, parent.Layer);
        top = plain.Numbers.GetValueOrDefault("Top", top);
        if (!kind.Camera) return drone;
        if (drone.Child("Warhead") is { } load) load.Active = false;
        drone.LocalScale = new(CameraDroneScale);
        top *= CameraDroneScale;
        foreach (var part in drone.GetAllBelow<VisibleComponent>(inactive: true))
            (part.Overrides ??= new()).Set("_Color", cameraDroneGrey);
        HangGrenades(drone);
        return drone;
    }

    // ---- what a camera drone drops ----

    const string Rack = "LX dji rack";

    static readonly Color rackGrey = new(0.1f, 0.1f, 0.11f);

    /// <summary>In the order in which they are left when others have fallen, in metres from the middle of the frame.</summary>
    static readonly Vector3[] hooks = [new(-0.035f, -0.072f, 0.03f), new(0.035f, -0.072f, 0.03f), new(-0.035f, -0.072f, -0.03f),
        new(0.035f, -0.072f, -0.03f)];

    static void HangGrenades(Node drone)
    {
        var rack = new Node(Rack, drone);
        Piece(rack, Shapes.Cube, new(0, -0.028f, 0), new(0.1f, 0.008f, 0.09f));
        foreach (var at in hooks)
        {
            var hook = new Node("LX dji grenade", rack) { LocalPosition = at };
            Piece(hook, Shapes.Cylinder, new(0, 0.03f, 0), new(0.006f, 0.012f, 0.006f));
            LXGrenade.Model(hook, pin: true);
        }
        rack.GetAllBelow<VisibleComponent>().ForEach(static part => part.Shadows = ShadowMode.Off);
        SetLayer(rack, drone.Layer);
    }

    static void Piece(Node on, Mesh form, Vector3 at, Vector3 size)
    {
        rackPaint ??= (Material)new Material("Standard") { Color = rackGrey }.Keep();
        new Node("LX part", on) { LocalPosition = at, LocalScale = size }.Add(new MeshRenderer { Mesh = form, Material = rackPaint });
    }

    static Material? rackPaint;

    /// <summary>The grenades below a camera drone's model, hooks and all. First on the rack is the plate that they hang from.</summary>
    public static ReadOnlySpan<Node> GrenadesOf(Node drone) => drone.Child(Rack)!.Children[1..];

    public static void TurnPropellers(Node drone)
    {
        foreach (var part in Below(drone))
            if (part.Name.StartsWith("Prop_", StringComparison.Ordinal) && !part.Name.EndsWith("_mesh", StringComparison.Ordinal))
                part.Add(new LXPovProp { Dir = part.LocalPosition.X < 0 ? -1 : 1 });
    }

    /// <summary>It flies alone: nothing runs into it, and so small a shadow isn't missed.</summary>
    static Node Copy(Model model, Node? parent)
    {
        var drone = model.Spawn(parent);
        drone.Name = "LX drone model";
        drone.GetAllBelow<Collider>(inactive: true).ForEach(static solid => solid.Destroy());
        drone.GetAllBelow<VisibleComponent>(inactive: true).ForEach(static part => part.Shadows = ShadowMode.Off);
        return drone;
    }

    static void SetLayer(Node node, int layer)
    {
        foreach (var part in Below(node)) part.Layer = layer;
    }

    /// <summary>A node and all that hangs below it.</summary>
    static IEnumerable<Node> Below(Node node) => node.Children.ToArray().SelectMany(Below).Prepend(node);

    static Bounds SeenBounds(Node node)
    {
        var all = Bounds.None;
        foreach (var part in node.GetAllBelow<VisibleComponent>(inactive: true)) all.Add(part.WorldBounds);
        return all;
    }
}
