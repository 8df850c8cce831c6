namespace Lorvex;

/// <summary>
/// What changes about a vehicle for the eyes of who sits in it: its panes, thick from outside, are clear, and the daylight that comes
/// through them lies on what is inside. Whoever leaves gives it back as it was.
/// </summary>
sealed class LXCabin
{
    // Metres that the light from the windows reaches, and how strong it is beside that from the sky.
    const float Reach = 2.6f;
    const float Strength = 0.9f;

    /// <summary>At night a weak lamp lets its driver read his gauges.</summary>
    static readonly Color lamp = new(0.2f, 0.17f, 0.1f);

    static readonly Material clear = (Material)new Material("Standard")
    {
        Name = "clear glass", Color = new(0.3f, 0.36f, 0.34f, 0.05f), Blend = Blend.Fade, TwoSided = true,
    }.Keep();

    /// <summary>
    /// What a gauge shows, from 0 where its needle rests to 1. What nothing tells stands where it does on a sound machine.
    /// </summary>
    static readonly Dictionary<string, Func<LXCar, float>> gauges = new()
    {
        ["Speed"] = static car => MathF.Abs(car.Drivetrain.SeenSpeed) * 3.6f / (car.Kind.Heli ? 250 : 120),
        ["Engine"] = static car => car.Rotors?.RotorSpeed * 0.8f
            ?? (car.DriverBrain ? 0.25f + 0.3f * MathF.Abs(car.Drivetrain.Throttle)
                + 0.25f * MathF.Abs(car.Drivetrain.SeenSpeed) / car.Kind.Top : 0),
        ["Height"] = static car => (car.Rotors?.Height ?? 0) / 150,
        // a driver sees here what his engine has been through
        ["Heat"] = static car => 0.45f + 0.5f * Broken(car), ["Oil"] = static car => car.DriverBrain ? 0.6f * (1 - Broken(car)) : 0,
        ["Fuel"] = static _ => 0.7f, ["Volts"] = static _ => 0.55f,
    };

    static float Broken(LXCar car) => 1 - car.Harm.Health / 100;

    /// <summary>How fast a needle follows.</summary>
    const float Follows = 6;

    sealed class Needle
    {
        public required Node Node;
        public required Func<LXCar, float> Shows;
        public Quaternion Rest;
        public float At;
    }

    readonly List<Needle> needles = [];
    readonly List<(VisibleComponent Part, Material?[] Before)> panes = [];
    Light? daylight;

    public LXCar? Car { get; private set; }

    public void Open(LXCar car)
    {
        if (Car == car) return;
        Close();
        Car = car;
        foreach (var part in car.Node.GetAllBelow<VisibleComponent>(inactive: true))
        {
            if (!Array.Exists(part.Materials, IsGlass)) continue;
            panes.Add((part, part.Materials));
            part.Materials = Array.ConvertAll(part.Materials, static material => IsGlass(material) ? clear : material);
        }
        Find(car.Node);
        daylight = new Node("LX cabin light", car.Node).Add<Light>();
        daylight.Range = Reach;
        daylight.Kind = LightKind.Point;
    }

    void Find(Node part)
    {
        if (part.Name.Split(' ') is ["Needle", var what, ..] && gauges.TryGetValue(what, out var shows))
            needles.Add(new() { Node = part, Shows = shows, Rest = part.LocalRotation });
        foreach (var child in part.Children) Find(child);
    }

    static bool IsGlass(Material? material) => material?.Name is { } name
        && (name.Contains("glass", StringComparison.OrdinalIgnoreCase) || name.Contains("window", StringComparison.OrdinalIgnoreCase));

    /// <param name="eye">Of who looks, in the vehicle: the light is between it and the middle, as bright as the day.</param>
    public void Frame(Vector3 eye)
    {
        foreach (var needle in needles)
        {
            needle.At += (Math.Clamp(needle.Shows(Car!), 0, 1) - needle.At) * Smooth.Share(Follows, Time.Delta);
            needle.Node.LocalRotation = needle.Rest * Rotations.Euler(0, 0, LXVehView.NeedleSwing * (1 - 2 * needle.At));
        }
        var sky = Surroundings.Scene.AmbientMiddle;
        daylight!.Node.LocalPosition = eye * new Vector3(0.4f, 1, 1) + new Vector3(0, 0.1f, 0.15f);
        daylight.Color = new(MathF.Max(sky.R, lamp.R), MathF.Max(sky.G, lamp.G), MathF.Max(sky.B, lamp.B));
        daylight.Intensity = Strength;
    }

    public void Close()
    {
        foreach (var (part, before) in panes)
            if (part)
                part.Materials = before;
        panes.Clear();
        foreach (var needle in needles)
            if (needle.Node)
                needle.Node.LocalRotation = needle.Rest;
        needles.Clear();
        if (daylight) daylight!.Node.Destroy();
        Car = null;
        daylight = null;
    }
}
