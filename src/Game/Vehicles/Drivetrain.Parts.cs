namespace Lorvex;

/// <summary>What a model has of wheels and tracks, on springs, and how they are seen to turn.</summary>
public sealed partial class Drivetrain
{
    /// <summary>Something round that turns.</summary>
    sealed class Hub
    {
        public required Node Look;

        /// <summary>It stands on the ground; what leads a track around only turns.</summary>
        public bool Carries;

        /// <summary>None for what doesn't carry, and on copies.</summary>
        public Wheel? Spring;

        /// <summary>0..1.</summary>
        public float Steers;

        /// <summary>-1 on the left, 1 on the right.</summary>
        public int Side;
        public float Radius;

        /// <summary>Metres above the ground that its middle is when the vehicle stands.</summary>
        public float Rests;

        /// <summary>Degrees that it has rolled.</summary>
        public float Rolled;
    }

    /// <summary>Where springs rest: 0 pressed in, 1 hanging. There the model has its wheels.</summary>
    const float RestAt = 0.45f;

    // Metres.
    const float Travel = 0.28f;
    const float HeavyTravel = 0.32f;

    // The wheel in the driver's hands turns further than those on the ground, at most so many degrees, and this fast.
    const float HandWheel = 10;
    const float HandWheelMost = 360;
    const float HandWheelFollows = 14;

    /// <summary>Degrees that it is turned to the right.</summary>
    internal float HandWheelTurned { get; private set; }

    readonly Node? handWheel;
    readonly Quaternion handWheelRest = Quaternion.Identity;

    readonly List<Hub> hubs = [];
    readonly List<(Wheel Left, Wheel Right)> axles = [];
    readonly List<(VisibleComponent Belt, int Side)> tracks = [];

    /// <summary>So many wheels carry it.</summary>
    int sprung;

    /// <summary>Of the wheels that carry it, in metres.</summary>
    public float Radius { get; } = 0.45f;

    /// <summary>Where its first and its last wheels stand, ahead of its middle.</summary>
    public float Front { get; }

    public float Rear { get; }

    /// <summary>The same of what it turns about in a bend: between the wheels that don't steer, or between its tracks.</summary>
    public float TurnsAbout { get; }

    /// <summary>The vehicle stands at the origin, its wheels or belts on the ground.</summary>
    internal Drivetrain(LXCar car, Node look, float beltRepeats)
    {
        this.car = car;
        kind = car.Kind;
        this.beltRepeats = beltRepeats;
        handWheel = look.Find("Steering");
        if (handWheel != null) handWheelRest = handWheel.LocalRotation;
        foreach (var part in look.GetAllBelow<VisibleComponent>(inactive: true))
            if (part.Node.Name.StartsWith("Track_", StringComparison.Ordinal)) tracks.Add((part, part.Node.Name.EndsWith("_L") ? -1 : 1));
            else if (IsWheel(part.Node) && !kind.Heli) AddHub(part.Node, part.WorldBounds);
        if (hubs.Count == 0) return;

        var standing = hubs.FindAll(static hub => hub.Carries);
        Radius = standing.Average(static hub => hub.Look.Position.Y);
        Front = standing.Max(static hub => hub.Look.Position.Z);
        Rear = standing.Min(static hub => hub.Look.Position.Z);
        foreach (var hub in standing)
        {
            // those of the front axles, the first the most
            var place = (hub.Look.Position.Z - (Front + Rear) / 2) / MathF.Max((Front - Rear) / 2, 0.5f);
            hub.Steers = kind.Tracked || place <= 0.2f ? 0 : MathF.Min(place, 1);
            if (!car.Puppet) hub.Spring = Suspend(hub);
        }
        if (!kind.Tracked) TurnsAbout = standing.Where(static hub => hub.Steers == 0).Average(static hub => hub.Look.Position.Z);
        var carrying = hubs.FindAll(static hub => hub.Spring);
        sprung = carrying.Count;
        foreach (var hub in carrying)
        {
            hub.Spring!.Spring = 80 * kind.Mass / sprung;
            hub.Spring.Damper = 8 * kind.Mass / sprung;
        }
        foreach (var left in carrying.Where(static hub => hub.Side < 0))
            if (carrying.Find(hub => hub.Side > 0 && MathF.Abs(hub.Look.Position.Z - left.Look.Position.Z) < 0.4f) is { } right)
                axles.Add((left.Spring!, right.Spring!));
    }

    internal static bool IsWheel(Node part) => Carries(part) || part.Name.StartsWith("Idler") || part.Name.StartsWith("Sprocket");

    static bool Carries(Node part) => part.Name.Contains("Wheel", StringComparison.OrdinalIgnoreCase);

    void AddHub(Node part, Bounds seen)
    {
        // its middle is what it turns about, wherever the model has the part's own place
        var look = new Node("LX wheel " + hubs.Count, car.Node) { Position = seen.Centre };
        part.SetParent(look, keepWorldPose: true);
        hubs.Add(new()
        {
            Look = look, Rests = seen.Centre.Y, Carries = Carries(part), Side = seen.Centre.X < 0 ? -1 : 1,
            Radius = Math.Clamp(seen.Size.Y / 2, 0.12f, 0.8f),
        });
    }

    /// <summary>It rolls on the ground, or on the belt that lies there.</summary>
    Wheel Suspend(Hub hub)
    {
        var travel = kind.MassShare > 2 ? HeavyTravel : Travel;
        var place = hub.Look.Position + new Vector3(0, travel * RestAt, 0);
        var share = MathF.Sqrt(kind.MassShare);
        return new Node(hub.Look.Name + " spring", car.Node) { Position = place }.Add(new Wheel
        {
            Radius = hub.Look.Position.Y,
            Travel = travel,
            RestAt = RestAt,
            GripHeight = 0.25f,
            Forward = Grip.Forward * 1.6f,
            Sideways = Grip.Sideways * (kind.Tracked ? 1.1f : 1.8f),
            Mass = 45 * share,
            Damping = 0.6f * share,
        });
    }

    /// <summary>They are burnt: it sinks onto its rims.</summary>
    internal void LoseTyres()
    {
        if (kind.Tracked) return;
        foreach (var hub in hubs)
            if (hub.Spring is { } wheel)
                wheel.Radius -= LXScorch.TyreShare * 2 * hub.Radius;
        car.Body.WakeUp();
    }

    // ---- what one sees ----

    /// <summary>Metres a second: a copy that jumps faster was put elsewhere.</summary>
    const float Jump = 40;

    /// <summary>Metres of way after which a belt's picture comes again.</summary>
    readonly float beltRepeats;

    Vector3 lastAt;
    float lastHeading;
    readonly float[] belt = new float[2];

    /// <summary>Metres a second, as seen: also of copies, which know no other speed.</summary>
    public float SeenSpeed { get; private set; }

    /// <summary>Metres a second by which its wheels slide or spin.</summary>
    public float Slip { get; internal set; }

    /// <summary>Copies stand on it always: who sees them fly is too busy to look for dust.</summary>
    public bool OnGround => car.Puppet || WheelsDown > 0;

    internal void Frame(float seconds)
    {
        if (seconds <= 0) return;
        var node = car.Node;
        var speed = Vector3.Dot(node.Position - lastAt, node.Forward) / seconds;
        SeenSpeed = MathF.Abs(speed) < Jump ? speed : 0;
        lastAt = node.Position;
        if (Engine.Headless) return;

        foreach (var hub in hubs)
        {
            var turned = hub.Spring is { } wheel ? wheel.Turning : SeenSpeed / hub.Radius;
            hub.Rolled = (hub.Rolled + turned * seconds * Angles.ToDegrees) % 360;
            if (hub.Spring) hub.Look.LocalPosition = Held(hub, node.PointToLocal(hub.Spring!.Middle));
            hub.Look.LocalRotation = Rotations.Euler(0, SteerAngle * hub.Steers, 0) * Rotations.Euler(hub.Rolled, 0, 0);
        }
        if (tracks.Count > 0) RunBelts(seconds);
        var wanted = Math.Clamp(SteerAngle * HandWheel, -HandWheelMost, HandWheelMost);
        HandWheelTurned += (wanted - HandWheelTurned) * Smooth.Share(HandWheelFollows, seconds);
        if (handWheel != null) handWheel.LocalRotation = handWheelRest * Rotations.Euler(0, 0, -HandWheelTurned);
    }

    /// <summary>Metres that a belt gives where a wheel hangs on it.</summary>
    const float BeltGives = 0.03f;

    Vector3 Held(Hub hub, Vector3 middle) => kind.Tracked ? middle with { Y = MathF.Max(middle.Y, hub.Rests - BeltGives) } : middle;

    /// <summary>Places that a belt's picture can have: few enough that each is soon there again, and needn't be made anew.</summary>
    const int BeltPlaces = 128;

    void RunBelts(float seconds)
    {
        // while it turns, the outer one runs faster
        const float halfWidth = 1.4f;
        var heading = car.Node.Forward.Heading;
        var turning = Angles.Difference(lastHeading, heading) * Angles.ToRadians * halfWidth;
        lastHeading = heading;
        for (var side = 0; side < 2; side++)
            belt[side] = (belt[side] + (SeenSpeed * seconds + (side == 0 ? turning : -turning)) / beltRepeats) % 1;
        foreach (var (part, side) in tracks)
        {
            var place = MathF.Round(belt[side < 0 ? 0 : 1] * BeltPlaces) / BeltPlaces;
            (part.Overrides ??= new()).Set("_MainTex_ST", new Vector4(1, 1, 0, -place));
        }
    }
}
