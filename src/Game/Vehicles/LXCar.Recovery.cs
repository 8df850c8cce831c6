namespace Lorvex;

/// <summary>Nobody has a crane: what lies on its back or is stuck comes free after a few seconds.</summary>
public sealed partial class LXCar
{
    const float StuckSeconds = 5;
    const float TippedSeconds = 3;

    // Metres that it is set back, and how far above or below it may stand then.
    const float SetBack = 5;
    const float Climb = 2.5f;

    // Metres within which it is still stuck, and below the ground at which it is lost.
    const float Rocks = 1.5f;
    const float Lost = 4;

    float stuckFor, tippedFor;

    /// <summary>Where it has stood since its driver pressed the pedal, and which way he wants.</summary>
    Vector3 stuckAt;

    int stuckWay;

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

    // Seconds until banks and mud give way to who keeps the pedal down, how soon that is over once he moves, and how much of the
    // vehicle's weight pulls it along then.
    const float GivesAfter = 0.4f;
    const float GivesFully = 1.2f;
    const float GivesFor = 2;
    const float Pulled = 0.6f;

    // Slower than this, in metres a second, it struggles; so level, or with all wheels down, it only stands before a wall.
    const float Struggling = 1.2f;
    const float Level = 0.985f;
    const float TooSteep = 0.7f;

    // Metres from a wheel to the bank that keeps it, how high that is at least, and how fast the wheel rises, a second; and the share
    // of the vehicle's weight that lifts it at most.
    const float Bank = 1.3f;
    const float Sunk = 0.15f;
    const float Climbing = 1.6f;
    const float Lifted = 0.6f;

    // Metres: over what is so deep wheels hang down, and must stand so much higher than its edge to get over it.
    const float Hole = 0.5f;
    const float Clears = 0.25f;

    float struggle;

    /// <summary>Hung up on an edge or down in a trench it works itself out, as crews do with shovels and planks.</summary>
    void Struggle()
    {
        var push = Drivetrain.Throttle;
        var hung = Node.Up.Y < Level || !Drivetrain.AllDown;
        struggle = MathF.Abs(push) > 0.3f && Body.Velocity.Flat.Length() < Struggling && hung
            ? MathF.Min(struggle + Time.StepDelta, GivesFully)
            : MathF.Max(struggle - Time.StepDelta * GivesFully / GivesFor, 0);
        if (struggle <= GivesAfter || !hung || MathF.Abs(Node.Forward.Y) > TooSteep || !LXTrenchField.Now.Active) return;
        var strength = (struggle - GivesAfter) / (GivesFully - GivesAfter) * Kind.Mass * Physics.Gravity.Length();
        var way = MathF.Sign(push);
        var free = true;
        for (var corner = 0; corner < 4; corner++)
        {
            var side = corner % 2 * 2 - 1;
            var front = corner < 2;
            var wheel = new Vector3(BodyBox.Size.X / 2 * side, 0, front ? Drivetrain.Front : Drivetrain.Rear);
            var before = MathF.Max(Above(wheel + new Vector3(0, 0, way * Bank)), Above(wheel + new Vector3(0, 0, way * 2 * Bank)));
            var below = MathF.Min(Above(wheel), Above(wheel + new Vector3(0, 0, way * Bank / 2)));
            var enough = below < -Hole ? -Clears : Sunk;
            // first its nose comes up, then it goes on
            free &= before < enough || front != way > 0;
            if (MathF.Max(before, Above(wheel + new Vector3(side * Bank, 0, 0))) < enough) continue;
            var at = Node.PointToWorld(wheel);
            var missing = Math.Clamp(Climbing - Body.Velocity.Y - Vector3.Cross(Body.Spin, at - Body.Position).Y, 0, 1);
            Body.AddForceAt(Vector3.UnitY * (Lifted * missing * strength), at);
        }
        if (free) Body.AddForce(Node.Forward.Flat.Normalised * (way * Pulled * strength));

        // how high the ground is there over the plane that its wheels stand on
        float Above(Vector3 place)
        {
            var at = Node.PointToWorld(place);
            return LXTrenchField.Now.HeightAt(at) - at.Y;
        }
    }

    bool Tipped => Node.Up.Y < 0.35f;

    void Recover()
    {
        Struggle();
        var push = Drivetrain.Throttle;
        var way = MathF.Abs(push) > 0.3f ? MathF.Sign(push) : 0;
        // without a break: who shunts to and fro isn't stuck
        if (way == 0 || way != stuckWay || Vector3.Distance(Body.Position, stuckAt) > Rocks)
        {
            stuckFor = 0;
            stuckAt = Body.Position;
            stuckWay = way;
        }
        else stuckFor += struggle > GivesAfter ? Time.StepDelta / 2 : Time.StepDelta;
        // a wreck lies as it fell
        tippedFor = Tipped && !Wrecked && Speed < 1.5f ? tippedFor + Time.StepDelta : 0;
        if (tippedFor > TippedSeconds) SetDown(0);
        else if (stuckFor > StuckSeconds) ComeFree(way);
        else if (LXTrenchField.Now.Active && Node.Position.Y < LXTrenchField.Now.HeightAt(Node.Position) - Lost) PutBack();
    }

    /// <summary>Whatever threw it below the ground or out of the map: it stands inside again.</summary>
    void PutBack() => Place(LXTrenchField.Now.Within(Node.Position, BodyBox.Size.Z) + Vector3.UnitY,
        Rotations.Euler(0, Node.Forward.Heading, 0));

    /// <summary>It is set back from what it drove against, ahead (1) or backward (-1).</summary>
    internal void ComeFree(int way) => SetDown(way > 0 ? 180 : 0, SetBack);

    /// <summary>Upright on free ground: there, else to the other sides, else where it is.</summary>
    void SetDown(float way, float away = 0)
    {
        stuckFor = tippedFor = 0;
        var heading = Node.Forward.Flat.LengthSquared() > 0.01f ? Node.Forward.Heading : Node.Up.Heading;
        var upright = Rotations.Euler(0, heading, 0);
        // its own place is high up while it lies on its roof
        var here = Node.PointToWorld(BodyBox.Centre) - new Vector3(0, BodyBox.Size.X / 2, 0);
        ReadOnlySpan<float> ways = [0, 90, -90, 180];
        for (var reach = away; reach <= away + 2 * SetBack; reach += SetBack)
            foreach (var turn in ways)
            {
                var place = here + Rotations.Euler(0, heading + way + turn, 0).Forward * reach;
                if (!HasRoom(ref place, upright)) continue;
                if (reach <= SetBack && IsFree(Vector3.Lerp(here, place, 0.5f) with { Y = MathF.Max(here.Y, place.Y) }, upright))
                    BeginRighting(place, upright);
                else Place(place, upright);
                return;
            }
        Place(here + new Vector3(0, 1.2f, 0), upright);
    }

    void Place(Vector3 at, Quaternion turn)
    {
        Body.Teleport(at, turn);
        Body.Velocity = Vector3.Zero;
        Body.Spin = Vector3.Zero;
    }

    /// <summary>Ground about as high as it stands now, the same below all its wheels, and nothing where its hull would be.</summary>
    bool HasRoom(ref Vector3 place, Quaternion turn)
    {
        const float lift = 0.4f;
        const float uneven = 0.7f;
        if (LXTrenchField.Now.Active && (LXTrenchField.Now.Within(place, BodyBox.Size.Z / 2) - place).Flat.Length() > 0.1f) return false;
        if (GroundBelow(place) is not { } middle) return false;
        for (var corner = 0; corner < 4; corner++)
        {
            var wheel = new Vector3(BodyBox.Size.X * (corner % 2 - 0.5f), 0, corner < 2 ? Drivetrain.Front : Drivetrain.Rear);
            if (GroundBelow(place + turn * wheel) is not { } ground || MathF.Abs(ground - middle) > uneven) return false;
        }
        place.Y = middle + lift;
        return IsFree(place, turn);
    }

    /// <summary>Nothing but ground is where its hull would be.</summary>
    bool IsFree(Vector3 place, Quaternion turn)
    {
        var found = Physics.InBox(place + turn * BodyBox.Centre, BodyBox.Size * new Vector3(1, 0.8f, 1), turn, around,
            LXLayers.Ground);
        var free = true;
        for (var i = 0; i < found; i++) free &= around[i] is GroundCollider || Of(around[i]) == this;
        // what is remembered here would keep the whole scene of yesterday in memory
        Array.Clear(around);
        return free;
    }

    /// <summary>None if it is too steep there, or much higher or lower.</summary>
    float? GroundBelow(Vector3 place) =>
        Physics.Ray(place + new Vector3(0, Climb, 0), -Vector3.UnitY, 2 * Climb, out var ground, LXLayers.Ground, fits: NotOwn)
            && ground.Normal.Y > 0.7f && !Of(ground.Collider) ? ground.Point.Y : null;

    static readonly Collider[] around = new Collider[16];
}
