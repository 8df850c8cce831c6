namespace Lorvex;

/// <summary>Nobody has a crane: what lies on its back or is stuck comes free after a few seconds.</summary>
public sealed partial class LXCar
{
    const float StuckSeconds = 5, TippedSeconds = 3;

    /// <summary>Metres that it is set back, and how far above or below it may stand then.</summary>
    const float SetBack = 5, Climb = 2.5f;

    float stuckFor, tippedFor;

    /// <summary>Until then it mustn't jump: somebody got out, and may still touch it.</summary>
    double calmUntil;

    /// <summary>When a blast last threw it.</summary>
    internal double BlownAt = -10;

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

    /// <summary>
    /// Seconds until banks and mud give way to who keeps the pedal down, how soon that is over once he moves, and how much of the
    /// vehicle's weight it takes then: upward, and along its way.
    /// </summary>
    const float GivesAfter = 1, GivesFully = 2.5f, GivesFor = 2, Lifted = 0.7f, Pulled = 0.8f;

    /// <summary>Slower than this, in metres a second, it struggles; so level, or with all wheels down, it only stands before a wall.</summary>
    const float Struggling = 1.2f, Level = 0.985f, TooSteep = 0.7f;

    float struggle;

    /// <summary>Hung up on an edge or down in a trench it works itself out, as crews do with shovels and planks.</summary>
    void Struggle()
    {
        var push = Drivetrain.Throttle;
        var hung = Node.Up.Y < Level || !Drivetrain.AllDown;
        struggle = MathF.Abs(push) > 0.3f && Speed < Struggling && hung ? MathF.Min(struggle + Time.StepDelta, GivesFully)
            : MathF.Max(struggle - Time.StepDelta * GivesFully / GivesFor, 0);
        if (struggle <= GivesAfter || !hung || Node.Up.Y < TooSteep || Drivetrain.WheelsDown == 0) return;
        var strength = (struggle - GivesAfter) / (GivesFully - GivesAfter) * Kind.Mass * Physics.Gravity.Length();
        Body.AddForce((Vector3.UnitY * Lifted + Node.Forward.Flat * (Pulled * MathF.Sign(push))) * strength);
    }

    void Recover()
    {
        Struggle();
        var (speed, push) = (Speed, Drivetrain.Throttle);
        stuckFor = MathF.Abs(push) > 0.3f && speed < 0.4f ? stuckFor + Time.StepDelta : 0;
        tippedFor = Node.Up.Y < 0.35f && speed < 1.5f ? tippedFor + Time.StepDelta : 0;
        if (tippedFor > TippedSeconds) SetDown(0);
        else if (stuckFor > StuckSeconds) SetDown(push > 0 ? 180 : 0, SetBack);
    }

    /// <summary>Upright on free ground: there, else to the other sides, else where it is.</summary>
    void SetDown(float way, float away = 0)
    {
        stuckFor = tippedFor = 0;
        var heading = Node.Forward.Flat.LengthSquared() > 0.01f ? Node.Forward.Heading : Node.Up.Heading;
        var upright = Rotations.Euler(0, heading, 0);
        ReadOnlySpan<float> ways = [0, 90, -90, 180];
        for (var reach = away; reach <= away + 2 * SetBack; reach += SetBack)
            foreach (var turn in ways)
            {
                var place = Body.Position + Rotations.Euler(0, heading + way + turn, 0).Forward * reach;
                if (!HasRoom(ref place, upright)) continue;
                Place(place, upright);
                return;
            }
        Place(Body.Position + new Vector3(0, 1.2f, 0), upright);
    }

    void Place(Vector3 at, Quaternion turn)
    {
        Body.Teleport(at, turn);
        (Body.Velocity, Body.Spin) = (Vector3.Zero, Vector3.Zero);
    }

    /// <summary>Ground about as high as it stands now, and nothing where its hull would be.</summary>
    bool HasRoom(ref Vector3 place, Quaternion turn)
    {
        var above = place + new Vector3(0, Climb, 0);
        if (!Physics.Ray(above, -Vector3.UnitY, 2 * Climb, out var ground, LXLayers.Ground, fits: NotOwn)
            || ground.Normal.Y < 0.7f || Of(ground.Collider)) return false;
        const float lift = 0.4f;
        place = ground.Point + new Vector3(0, lift, 0);
        var found = Physics.InBox(place + turn * BodyBox.Centre, BodyBox.Size * new Vector3(1, 0.8f, 1), turn, around,
            LXLayers.Ground);
        var free = true;
        for (var i = 0; i < found; i++) free &= around[i] is GroundCollider || Of(around[i]) == this;
        // what is remembered here would keep the whole scene of yesterday in memory
        Array.Clear(around);
        return free;
    }

    static readonly Collider[] around = new Collider[16];
}
