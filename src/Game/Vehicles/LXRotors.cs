namespace Lorvex;

/// <summary>
/// What a helicopter has in place of a drivetrain. Its pilot commands a height over the ground in steps, and it holds that by itself;
/// his stick leads it forward and around.
/// </summary>
public sealed class LXRotors
{
    // Metres: for each press, and at most.
    const float HeightStep = 10;
    const float Highest = 150;

    // Metres a second that it climbs and sinks, and that it sinks without a pilot.
    const float Climbs = 6;
    const float Settles = 4;

    // Of its full turning, each second: with a pilot, and without one.
    const float SpoolsUp = 0.35f;
    const float WindsDown = 0.12f;

    // Degrees a second that it turns around in flight and on the ground, and that its rotors turn.
    const float Turns = 45;
    const float TurnsLow = 30;
    const float MainTurns = 1150;
    const float TailTurns = 2600;

    // Degrees that its nose sinks and rises at most, and that it leans into a bend, fully at so many metres a second.
    const float NoseDown = 18;
    const float NoseUp = 14;
    const float Leans = 14;
    const float LeansAt = 12;

    // Metres over the ground from which it flies, and up to which it stands.
    const float InTheAir = 1.2f;
    const float OnTheGround = 0.5f;

    /// <summary>Metres a second by which it sets down and then stands firmly, with its rotors turning.</summary>
    const float SetsDown = 1;

    /// <summary>Metres a second squared by which the end of the map slows it.</summary>
    const float HeldBack = 10;

    static readonly SoundKind
        turbine = new(LXAudio.Battle, 0.7f) { Clips = "Vehicles/turbine", Near = 12, Far = 300, Loops = true, Priority = 80 },
        blades = turbine with { Clips = "Vehicles/rotor", Level = 1, Near = 20, Far = 700 };

    readonly LXCar car;
    readonly Node? main, tail;
    readonly Quaternion mainRest, tailRest;
    readonly LXLoop whine = new(turbine), beat = new(blades);

    float mainAngle, tailAngle, nose;
    float? heading;
    bool pressed, sinks;

    internal LXRotors(LXCar car, Node look)
    {
        this.car = car;
        main = look.Find("Rotor_Main");
        tail = look.Find("Rotor_Tail");
        mainRest = main?.LocalRotation ?? Quaternion.Identity;
        tailRest = tail?.LocalRotation ?? Quaternion.Identity;
    }

    /// <summary>0..1: how fast its rotors turn.</summary>
    public float RotorSpeed { get; private set; }

    /// <summary>Metres over the ground that its pilot wants.</summary>
    public float Wanted { get; private set; }

    /// <summary>Metres over the ground, or over what stands there.</summary>
    public float Height { get; private set; }

    /// <summary>Pressed anew: a step up. Held: down.</summary>
    public void Climb(bool up, bool down)
    {
        if (up && !pressed) Wanted = MathF.Min(Wanted + HeightStep, Highest);
        pressed = up;
        sinks = down;
    }

    /// <summary>As the host tells it.</summary>
    internal void Hear(float speed) => RotorSpeed = Math.Clamp(speed, 0, 1);

    // ---- how it flies ----

    internal void Step()
    {
        var body = car.Body;
        var drive = car.Drivetrain;
        var seconds = Time.StepDelta;
        var powered = (car.DriverBrain || car.Testing) && !car.Wrecked;
        RotorSpeed = Smooth.Toward(RotorSpeed, powered ? 1 : 0, (powered ? SpoolsUp : WindsDown) * seconds);
        Measure(body.Position, powered);
        if (!powered) Wanted = 0;
        else if (sinks) Wanted = MathF.Max(Wanted - Climbs * seconds, 0);

        var flies = Height > InTheAir && RotorSpeed > 0.6f;
        var steering = powered ? drive.Steering : 0;
        heading = (heading ?? car.Node.Forward.Heading) + (flies ? Turns : TurnsLow) * steering * seconds;
        Rise(powered);
        var push = Push(flies, powered ? drive.Throttle : 0);
        var target = flies ? Math.Clamp(2.2f * Vector3.Dot(Ahead, push), -NoseUp, NoseDown) : 0;
        nose = Height < 1.5f && !powered ? 0 : nose + MathF.Min(2 * seconds, 1) * (target - nose);
        var lean = flies ? -Leans * steering * MathF.Min(body.Velocity.Flat.Length() / LeansAt, 1) : 0;
        body.Rotation = Rotations.Euler(nose, heading.Value, lean);
        body.Spin = Vector3.Zero;
        body.Velocity = LXTrenchField.Now.HeldBack(body.Position, body.Velocity, car.BodyBox.Size.Z / 2 + 1, HeldBack);
        if (!powered && Height > OnTheGround) PassTrees();
    }

    static readonly Collider[] around = new Collider[16];

    /// <summary>What comes down without a pilot doesn't hang in the trees.</summary>
    void PassTrees()
    {
        var middle = car.Node.PointToWorld(car.BodyBox.Centre);
        var count = Physics.InBox(middle, car.BodyBox.Size + new Vector3(0.5f), car.Node.Rotation, around, LXLayers.Ground);
        foreach (var solid in around.AsSpan(0, count))
            if (solid.Node.Name == Planting.Trunk) Physics.Ignore(solid, car.Node.Get<BoxCollider>()!);
        Array.Clear(around);
    }

    /// <summary>What comes down without a pilot doesn't stand on trees, either.</summary>
    void Measure(Vector3 at, bool powered) =>
        Height = Physics.Ray(at + 2 * Vector3.UnitY, -Vector3.UnitY, 400, out var ground, LXLayers.Ground,
            fits: hit => car.NotOwn(hit) && (powered || hit.Node.Name != Planting.Trunk))
            ? ground.Distance - 2 : 200;

    Vector3 Ahead => Rotations.Euler(0, heading!.Value, 0).Forward;

    void Rise(bool powered)
    {
        if (RotorSpeed <= 0.05f || (Height <= OnTheGround && !powered)) return;
        var climb = !powered ? -Settles : Wanted == 0 && Height < OnTheGround ? -SetsDown
            : Math.Clamp(0.8f * (Wanted - Height), -Climbs, Climbs);
        car.Body.AddForce(Vector3.UnitY * ((2.2f * (climb - car.Body.Velocity.Y) - Physics.Gravity.Y) * RotorSpeed * car.Body.Mass));
    }

    /// <summary>Metres a second squared, along the ground. Backward it is slow; who doesn't fly stays where he is.</summary>
    Vector3 Push(bool flies, float throttle)
    {
        var wanted = flies ? Ahead * (throttle * car.Kind.Top * (throttle > 0 ? 1 : 0.3f)) : Vector3.Zero;
        var push = (wanted - car.Body.Velocity).Flat * (flies ? 0.9f : 2);
        car.Body.AddForce(push * (car.Body.Mass * MathF.Max(RotorSpeed, 0.2f)));
        return push;
    }

    // ---- what one sees and hears ----

    internal void Frame(float seconds)
    {
        mainAngle = (mainAngle + RotorSpeed * MainTurns * seconds) % 360;
        tailAngle = (tailAngle + RotorSpeed * TailTurns * seconds) % 360;
        if (main != null) main.LocalRotation = Rotations.Euler(0, mainAngle, 0) * mainRest;
        if (tail != null) tail.LocalRotation = Rotations.Euler(tailAngle, 0, 0) * tailRest;
        if (Engine.Headless) return;
        var at = car.Node.PointToWorld(car.BodyBox.Centre);
        whine.Keep(at, RotorSpeed, 0.5f + 0.5f * RotorSpeed);
        beat.Keep(at, RotorSpeed * RotorSpeed, 0.4f + 0.6f * RotorSpeed);
    }

    internal void Stop()
    {
        whine.Stop();
        beat.Stop();
    }
}
