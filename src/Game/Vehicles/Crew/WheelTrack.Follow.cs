namespace Lorvex;

/// <summary>How a driver follows the track.</summary>
sealed partial class WheelTrack
{
    // ---- at the wheel ----

    // Metres before a place, and a second, at which he is there and stands.
    const float There = 0.3f;
    const float Stands = 0.6f;

    // Metres in which he comes back to the track, more for each metre a second, and degrees by which he turns to it at most.
    const float ComesBack = 1.5f;
    const float ComesBackLater = 0.4f;
    const float TurnsToIt = 35;

    /// <summary>Seconds in which the wheels turn: so much earlier he turns them.</summary>
    const float WheelsTurn = 0.3f;

    // Pedal to keep rolling, more for each metre a second that is missing, and at most.
    const float Rolls = 0.4f;
    const float Hastens = 0.3f;
    const float Floored = 0.9f;

    // Metres a second squared: sideways in a bend, and to slow down.
    const float Leans = 2.5f;
    const float Brakes = 2.5f;

    // Metres a second: on a straight, backward, and while he creeps up to where he stops.
    const float Straight = 16;
    const float Back = 3.5f;
    const float Creeps = 1;

    /// <summary>Metres from the track at which he has lost it.</summary>
    const float OffTrack = 3;

    /// <summary>Pedal, wheel and brake now.</summary>
    public (float Throttle, float Steering, bool Brake) Follow()
    {
        var here = Here;
        var speed = car.Speed;
        var gear = spots[Math.Min(on + 1, spots.Count - 1)].Gear;
        var end = on + 1;
        while (end + 1 < spots.Count && spots[end + 1].Gear == gear) end++;
        end = Math.Min(end, spots.Count - 1);
        while (on < end - 1 && Away(on + 1) <= Away(on)) on++;

        // where he stops to change the direction, or waits for more of the track
        var ahead = car.Node.Forward.Flat.Normalised * gear;
        var rest = on < end - 1 ? (end - on) * step : Vector3.Dot((spots[end].At - here).Flat, ahead);
        if (on == end || rest < There)
        {
            if (speed < Stands) on = end;
            return (0, 0, true);
        }
        if (IsBlocked(end)) return (0, 0, true);

        // how far he is beside the track, and turned against it
        var place = spots[on];
        var forward = Rotations.Euler(0, place.Heading, 0).Forward * gear;
        var off = (here - place.At).Flat;
        var along = Vector3.Dot(off, forward);
        var bend = BendAt(along);
        var aside = Vector3.Dot(off, Vector3.Cross(Vector3.UnitY, forward)) - bend * along * along / 2;
        var turned = Angles.Difference(place.Heading, car.Node.Forward.Heading) * Angles.ToRadians - bend * along;
        var back = ComesBack + ComesBackLater * speed;
        var most = TurnsToIt * Angles.ToRadians;
        var turn = BendAt(along + WheelsTurn * MathF.Max(speed, 1)) - 2 / back * (turned + Math.Clamp(aside / (2 * back), -most, most));
        var steering = turn * car.Drivetrain.TurnRadius;

        var wanted = MathF.Min(SpeedFor(end), gear < 0 ? Back : Straight);
        wanted = MathF.Max(MathF.Min(wanted, MathF.Sqrt(2 * Brakes * MathF.Max(rest, 0))), Creeps);
        var missing = wanted - speed;
        return (missing < 0 ? 0 : gear * MathF.Min(Rolls + Hastens * missing, Floored), gear * steering, missing < -1);

        float Away(int spot) => (spots[spot].At - here).Flat.Length();

        // radians to the right for each metre, seen where he drives to
        float BendAt(float ahead) => spots[Math.Clamp(on + (int)MathF.Ceiling(ahead / step), 0, end)].Bend * gear / radius;
    }

    /// <summary>At which he gets round all bends before that place.</summary>
    float SpeedFor(int end)
    {
        const int around = 4;
        var most = Straight;
        for (var at = on; at <= end; at++)
        {
            // to and fro is as bad as round; a short one may be taken faster
            var bend = 0f;
            for (var i = 0; i < around; i++) bend += MathF.Abs(spots[Math.Clamp(at - 1 + i, 0, end)].Bend) / around;
            var narrow = radius / MathF.Max(bend, 0.01f);
            var there = MathF.Min(MathF.Sqrt(Leans * narrow), car.Drivetrain.FastestIn(narrow));
            most = MathF.Min(most, MathF.Sqrt(there * there + 2 * Brakes * (at - on) * step));
        }
        return most;
    }

    // Metres that he keeps to another vehicle, and seconds between two looks for one.
    const float Keeps = 3;
    const double BetweenLooks = 0.2;

    double nextLook;

    /// <summary>Another vehicle has come onto the track.</summary>
    public bool Blocked { get; private set; }

    bool IsBlocked(int end)
    {
        if (Time.Now < nextLook) return Blocked;
        nextLook = Time.Now + BetweenLooks;
        Blocked = false;
        var far = Keeps + car.Speed * car.Speed / (2 * Brakes);
        for (var at = on + 1; at <= end && (at - on - 1) * step < far && !Blocked; at++)
        {
            var count = Around(spots[at], RoomAt(spots[at]));
            for (var i = 0; i < count; i++) Blocked |= LXCar.Of(around[i]) != null;
            Array.Clear(around);
        }
        return Blocked;
    }

    /// <summary>Something pushed him off it.</summary>
    public bool IsOff => spots.Count > 1 && (spots[on].At - Here).Flat.Length() > OffTrack + step;
}
