using System.Globalization;

namespace Lorvex;

/// <summary>Bodies for vehicles: the model of a real car is fitted onto the wheels that drive.</summary>
public static partial class LXModels
{
    /// <summary>Share of its travel that a loaded spring hangs down.</summary>
    const float RestsAt = 0.55f;

    static readonly HashSet<LXVehicle> tigrs = [];

    /// <summary>Everybody who asks gets an armoured car.</summary>
    public static bool ForceTigr;

    /// <summary>The side whose light car is the Humvee.</summary>
    public static bool Humvee(int team) => team == 0;

    /// <summary>Does it carry the body of the armoured car?</summary>
    public static bool IsTigr(LXVehicle? vehicle) => vehicle != null && tigrs.Contains(vehicle);

    /// <summary>Russia has one armoured car at a time; the host says which.</summary>
    public static bool ClaimTigr(LXVehicle? vehicle)
    {
        if (!vehicle || vehicle!.Team != 1) return false;
        if (!ForceTigr)
        {
            if (LXNet.Active && !LXNet.IsHost) return false;
            tigrs.RemoveWhere(static one => !one);
            if (tigrs.Any(static one => !one.Wrecked)) return false;
        }
        tigrs.Add(vehicle);
        return true;
    }

    /// <summary>
    /// Puts a model in the place of a vehicle's own body, as long as its wheels are apart, and each of its wheels onto the one that turns.
    /// </summary>
    /// <param name="hide">Parts of the model that this vehicle doesn't have.</param>
    /// <param name="keep">What goes on being seen of its own body.</param>
    public static bool Reskin(LXVehicle? vehicle, string model, string[] hide, Node? keep)
    {
        if (Get(model) is not { } body || !vehicle) return false;
        var car = vehicle!.Node;
        var wheels = new List<(Vector3 At, float Radius, Node? Seen)>();
        foreach (var child in car.Children)
            if (child.Name.StartsWith("Wheel ", StringComparison.Ordinal) && child.Get<Wheel>() is { } wheel
                && int.TryParse(child.Name.AsSpan(6), NumberStyles.Integer, CultureInfo.InvariantCulture, out var number))
                wheels.Add((child.LocalPosition - Vector3.UnitY * wheel.Travel * RestsAt, wheel.Radius,
                    car.Child($"Wheel model {number}")));
        var span = body.Numbers.GetValueOrDefault("WheelSpanZ");
        if (wheels.Count < 2 || span < 0.1f) return false;
        var scale = (wheels.Max(static wheel => wheel.At.Z) - wheels.Min(static wheel => wheel.At.Z)) / span;
        if (scale is < 0.0005f or > 2000) return false;

        var own = car.Child("Model");
        var skin = body.Spawn(car);
        skin.Name = "LX model";
        skin.LocalScale = new(scale);
        var middle = wheels.Aggregate(Vector3.Zero, static (sum, wheel) => sum + wheel.At) / wheels.Count;
        skin.SetLocalPose(middle - scale * body.Points.GetValueOrDefault("WheelCentroid"), Quaternion.Identity);
        var layer = (own ?? car).Layer;
        SetLayer(skin, layer);
        foreach (var name in hide)
            if (skin.Find(name) is { } part)
                part.Active = false;

        // its wheels go onto those that turn, and are as large as they
        var grown = Math.Clamp(wheels.Average(static wheel => wheel.Radius)
            / MathF.Max(body.Numbers.GetValueOrDefault("WheelRadius") * scale, 0.05f), 0.6f, 1.5f);
        var rims = skin.GetAllBelow<VisibleComponent>(inactive: true)
            .FindAll(static part => part.Node.Name.Contains("Wheel", StringComparison.OrdinalIgnoreCase));
        foreach (var rim in rims)
        {
            var centre = rim.WorldBounds.Centre;
            var here = car.PointToLocal(centre);
            if (wheels.MinBy(wheel => Vector3.DistanceSquared(wheel.At, here)).Seen is not { } turning) continue;
            rim.Node.SetParent(turning, keepWorldPose: true);
            rim.Node.LocalScale *= grown;
            rim.Node.Position = grown * (rim.Node.Position - centre) + turning.Position;
            if (turning.Child("Tyre and rim") is { } old) old.Active = false;
        }
        foreach (var wheel in wheels)
            if (wheel.Seen is { } turning)
                SetLayer(turning, layer);

        foreach (var part in own?.GetAllBelow<VisibleComponent>(inactive: true) ?? [])
            if (!(keep != null && part.Node.IsWithin(keep)) && !part.Node.Name.StartsWith("LX ", StringComparison.Ordinal))
                part.ForceOff(skin);
        foreach (var node in wheels.Select(static wheel => wheel.Seen).Append(skin))
            node?.GetAllBelow<VisibleComponent>(inactive: true).ForEach(static part => part.Shadows = ShadowMode.On);
        Log.Info($"[LX] véhicule {car.Name} : modèle {body.Name} (échelle {scale:0.00}, {rims.Count} roues)");
        return true;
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
