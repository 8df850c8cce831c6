namespace Lorvex;

/// <summary>How a driver follows the track.</summary>
sealed partial class WheelTrack
{
    // ---- at the wheel ----

    // Metres before a place, and a second, at which he is there and stands.
    const float There = 0.3f;
    const float Stands = 0.6f;

    // Metres ahead of him that he steers for: standing, more for each metre a second, and the bounds of both.
    const float LooksAhead = 1.5f;
    const float LooksFarther = 0.6f;
    const float LooksLeast = 2.5f;
    const float LooksMost = 9;

    // Pedal to keep rolling, more for each metre a second that is missing, and at most.
    const float Rolls = 0.4f;
    const float Hastens = 0.3f;
    const float Floored = 0.9f;

    // Metres a second squared: sideways in a bend, and to slow down.
    const float Leans = 3;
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
        var here = car.Node.Position;
        var speed = car.Speed;
        var gear = spots[Math.Min(on + 1, spots.Count - 1)].Gear;
        var end = on + 1;
        while (end + 1 < spots.Count && spots[end + 1].Gear == gear) end++;
        end = Math.Min(end, spots.Count - 1);
        while (on < end && Away(on + 1) <= Away(on)) on++;

        // where he stops to change the direction, or waits for more of the track
        var ahead = car.Node.Forward.Flat.Normalised * gear;
        var rest = on < end - 1 ? (end - on) * step : Vector3.Dot((spots[end].At - here).Flat, ahead);
        if (on == end || rest < There)
        {
            if (speed < Stands) on = end;
            return (0, 0, true);
        }
        if (IsBlocked(end)) return (0, 0, true);

        var look = Math.Clamp(LooksAhead + LooksFarther * speed, LooksLeast, LooksMost);
        var aim = on + 1;
        while (aim < end && Away(aim) < look) aim++;
        var to = spots[aim].At;
        if (Away(aim) < look) to += Rotations.Euler(0, spots[end].Heading, 0).Forward * (gear * (look - Away(aim)));
        var toward = (to - here).Flat;
        var aside = Angles.Difference(ahead.Heading, toward.Heading) * Angles.ToRadians;
        var steering = MathF.Abs(aside) > MathF.PI / 2 ? MathF.Sign(aside) : 2 * MathF.Sin(aside) / toward.Length() * radius;

        var wanted = MathF.Min(SpeedFor(end), gear < 0 ? Back : Straight);
        wanted = MathF.Max(MathF.Min(wanted, MathF.Sqrt(2 * Brakes * MathF.Max(rest, 0))), Creeps);
        var missing = wanted - speed;
        return (missing < 0 ? 0 : gear * MathF.Min(Rolls + Hastens * missing, Floored), gear * steering, missing < -1);

        float Away(int spot) => (spots[spot].At - here).Flat.Length();
    }

    /// <summary>At which he gets round all bends before that place.</summary>
    float SpeedFor(int end)
    {
        const int beside = 2;
        var most = Straight;
        for (var at = on; at <= end; at++)
        {
            var before = Math.Max(at - beside, 0);
            var after = Math.Min(at + beside, end);
            var turn = MathF.Abs(Angles.Difference(spots[before].Heading, spots[after].Heading)) * Angles.ToRadians;
            var there = Leans * (after - before) * step / MathF.Max(turn, 0.01f);
            most = MathF.Min(most, MathF.Sqrt(there + 2 * Brakes * (at - on) * step));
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
            var count = Around(spots[at]);
            for (var i = 0; i < count; i++) Blocked |= LXCar.Of(around[i]) != null && !touched.Contains(around[i]!);
            Array.Clear(around);
        }
        return Blocked;
    }

    /// <summary>Something pushed him off it.</summary>
    public bool IsOff => spots.Count > 1 && (spots[on].At - car.Node.Position).Flat.Length() > OffTrack + step;
}
