namespace Lorvex;

/// <summary>Nobody has a crane: what is stuck or lies on its side stands free after a few seconds.</summary>
public sealed partial class LXCar
{
    /// <summary>When a blast last threw it.</summary>
    internal double BlownAt = -10;

    /// <summary>Until then it mustn't jump: somebody got out, and may still touch it.</summary>
    double calmUntil;

    /// <summary>Without a driver it neither flies nor spins nor rolls away, unless a blast throws it.</summary>
    void Calm()
    {
        if (Time.Now - BlownAt < 1.5 || (DriverBrain && Time.Now >= calmUntil)) return;
        var speed = Body.Velocity;
        if (speed.Y > 2.5f) speed.Y = 0;
        if (!DriverBrain && !Testing && Drivetrain.WheelsDown > 0 && speed.Length() > 2) speed *= 0.8f;
        if (speed != Body.Velocity) Body.Velocity = speed;
        if (Body.Spin.Length() > 2) Body.Spin /= 2;
    }

    // Seconds for which its driver presses the pedal in vain, and the speed below which he does, in metres a second.
    const float StuckSeconds = 5;
    const float Stuck = 0.4f;

    // Metres that it is set back, and above the ground there.
    const float SetBack = 5;
    const float SetDown = 0.8f;

    // Seconds that it lies on its side, slower than so many metres a second, and metres that it is lifted then.
    const float TippedSeconds = 3;
    const float Tipped = 1.5f;
    const float Lifted = 1.2f;

    /// <summary>Metres below the ground at which it is lost.</summary>
    const float Lost = 4;

    float stuckFor, tippedFor;

    void Recover()
    {
        var push = Drivetrain.Throttle;
        stuckFor = MathF.Abs(push) > 0.3f && Speed < Stuck ? stuckFor + Time.StepDelta : 0;
        if (stuckFor > StuckSeconds) ComeFree(MathF.Sign(push));
        tippedFor = Node.Up.Y < 0.35f && Speed < Tipped ? tippedFor + Time.StepDelta : 0;
        if (tippedFor > TippedSeconds)
        {
            tippedFor = 0;
            Place(Node.Position + Lifted * Vector3.UnitY);
        }
        else if (LXTrenchField.Now.Active && Node.Position.Y < LXTrenchField.Now.HeightAt(Node.Position) - Lost)
            Place(LXTrenchField.Now.Within(Node.Position, BodyBox.Size.Z) + Vector3.UnitY);
    }

    /// <summary>
    /// It is set back from what it drove against, ahead (1) or backward (-1): neither into something else, nor onto a roof, nor out of the
    /// map.
    /// </summary>
    void ComeFree(int way)
    {
        stuckFor = 0;
        var back = Node.Forward * -way;
        var hull = BodyBox.Size * new Vector3(0.9f, 0.5f, 0.9f);
        var room = Physics.Box(Node.PointToWorld(BodyBox.Centre), hull, Node.Rotation, back, SetBack, out var hit, LXLayers.Ground,
            fits: hit => hit.Collider is not GroundCollider && NotOwn(hit)) ? hit.Distance : SetBack;
        var at = Node.Position + back * room;
        if (LXTrenchField.Now.Active) at = LXTrenchField.Now.Within(at, BodyBox.Size.Z / 2) with { Y = at.Y };
        if (Physics.Ray(at + BodyBox.Max.Y * Vector3.UnitY, -Vector3.UnitY, 60, out var ground, LXLayers.Ground, fits: NotOwn))
            at.Y = ground.Point.Y + SetDown;
        Place(at);
    }

    /// <summary>Upright, and standing.</summary>
    void Place(Vector3 at)
    {
        Body.Teleport(at, Rotations.Euler(0, Node.Forward.Flat.LengthSquared() > 0.01f ? Node.Forward.Heading : Node.Up.Heading, 0));
        Body.Velocity = Vector3.Zero;
        Body.Spin = Vector3.Zero;
    }
}
