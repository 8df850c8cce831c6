namespace Lorvex;

/// <summary>
/// What wheels and tracks do to the ground: clods fly behind each side, dust hangs where it passed, and no grass stands there any more.
/// </summary>
sealed class CarSpray
{
    /// <summary>Metres a second below which nothing flies.</summary>
    const float Slowest = 2;

    /// <summary>Each puff has a colour between two.</summary>
    static readonly (Color, Color) earth = (new(0.46f, 0.4f, 0.32f, 0.5f), new(0.36f, 0.31f, 0.25f, 0.35f)),
        snow = (new(0.93f, 0.95f, 0.98f, 0.6f), new(0.85f, 0.88f, 0.92f, 0.4f));

    readonly LXCar car;
    readonly Particles[] clods = new Particles[2], dust = new Particles[2];

    public CarSpray(LXCar car)
    {
        this.car = car;
        var half = car.BodyBox.Size / 2;
        var radius = car.Drivetrain.Radius;
        var (color, other) = LXWinter.On() ? snow : earth;
        for (var side = 0; side < 2; side++)
        {
            // where the rear wheels leave the ground
            var from = new Vector3((side * 2 - 1) * (half.X - 0.2f), 0.1f, car.BodyBox.Centre.Z - half.Z + radius * 1.6f);
            var node = new Node("LX spray", car.Node) { LocalPosition = from, LocalRotation = Rotations.Euler(-40, 180, 0) };
            clods[side] = LXVfx.Clods(node, Vector3.Zero);
            clods[side].Rate = 0;
            clods[side].Life = (0.5f, 1.1f);
            clods[side].Size = (0.03f, 0.09f);
            clods[side].Angle = 16;
            clods[side].ShapeSize = new(0.14f);
            dust[side] = LXVfx.Smoke(node, Vector3.Zero, color, other);
            dust[side].Rate = 0;
            dust[side].Life = (1.5f, 4);
            dust[side].Size = (0.7f, 1.6f);
            dust[side].Speed = (0.3f, 1.4f);
            dust[side].Drag = 1.6f;
            dust[side].Drift = new(0.3f, 0.18f, 0.1f);
        }
    }

    // Metres between two places at which the grass is pressed down, beside the hull, and to who still sees it.
    const float Presses = 0.7f;
    const float Beside = 0.15f;
    const float Seen = 70;

    Vector3 pressedAt;

    /// <summary>Else it would stand through the bonnet, right before the driver's eyes, and so would fences.</summary>
    void PressGrass()
    {
        var here = car.Node.Position;
        if (Vector3.Distance(here, pressedAt) < Presses || !LXTrenchField.Now.Active
            || Camera.Main is not { } eye || Vector3.Distance(eye.Node.Position, here) > Seen) return;
        // where it just came from there is none left
        var fresh = Vector3.Distance(here, pressedAt) > 2 * Presses;
        pressedAt = here;
        var box = car.BodyBox;
        var radius = car.BodyBox.Size.X / 2 + Beside;
        for (var along = box.Min.Z + radius; ; along = MathF.Min(along + radius, box.Max.Z - radius))
        {
            var end = along >= box.Max.Z - radius;
            if (fresh || end || along == box.Min.Z + radius)
            {
                var at = car.Node.PointToWorld(new(0, 0, along));
                foreach (var grass in LXTrenchField.Now.Planting.grasses) grass.Clear(at, radius);
                foreach (var fence in LXTrenchField.Now.Planting.fences) fence.Clear(at, radius, lengthwise: true);
            }
            if (end) return;
        }
    }

    public void Frame()
    {
        PressGrass();
        var drive = car.Drivetrain;
        var speed = MathF.Abs(drive.SeenSpeed);
        var slip = drive.Slip;
        var flies = drive.OnGround && MathF.Max(speed, slip) > Slowest;
        var wet = MathF.Max(LXWeather.RainAmount, 0.35f);
        for (var side = 0; side < 2; side++)
        {
            clods[side].Rate = flies ? wet * (speed * 18 + slip * 25) : 0;
            clods[side].Speed = (speed * 0.15f, 1.5f + speed * 0.35f + slip * 0.3f);
            dust[side].Rate = flies ? (1 - wet) * speed * 3 : 0;
        }
    }
}
