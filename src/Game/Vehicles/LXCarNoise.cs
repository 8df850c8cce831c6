namespace Lorvex;

/// <summary>What one hears of a vehicle: its engine by revolutions and load, its wheels by the ground, its doors and its bumps.</summary>
sealed class LXCarNoise
{
    /// <summary>Kilograms from which a vehicle has a truck's engine.</summary>
    const float Truck = 8000;

    /// <summary>Shares of its top speed at which a driver changes up.</summary>
    static readonly float[] gears = [0.16f, 0.34f, 0.6f, 1.1f];

    /// <summary>Of its highest revolutions, standing.</summary>
    const float Idle = 0.28f;

    /// <summary>Metres a second in one frame: more than brakes and springs do.</summary>
    const float Bump = 1.3f, Crash = 2.5f;

    static readonly SoundKind
        running = new(LXAudio.Battle) { Near = 5, Loops = true, Priority = 90 },
        rolling = running with { Clips = "Vehicles/tyres_earth", Far = 70 },
        onStone = rolling with { Clips = "Vehicles/tyres_hard" },
        inMud = rolling with { Clips = "Vehicles/tyres_mud" },
        squeaking = rolling with { Clips = "Vehicles/tracks", Far = 260 },
        skidding = rolling with { Clips = "Vehicles/skid", Far = 90 },
        door = new(LXAudio.Battle, 0.8f) { Clips = "Vehicles/door_", Far = 45, Pitch = (0.94f, 1.06f) },
        hatch = door with { Clips = "Vehicles/hatch_" },
        bump = door with { Clips = "Vehicles/bump_", Far = 60 },
        crash = door with { Clips = "Vehicles/crash_", Far = 120 };

    readonly LXCar car;
    readonly LXLoop idling, pulling, skid = new(skidding);
    readonly SoundKind starting;
    /// <summary>Pitch at its highest revolutions: large engines turn slowly.</summary>
    readonly float highest;

    /// <summary>Earth, stone, mud; or tracks on whatever it is.</summary>
    readonly LXLoop[] grounds;

    /// <summary>0..1: how fast the engine turns, and how hard it works.</summary>
    float revolutions = Idle, load;

    bool runs;
    int ground;
    double nextGround, nextBump;
    Vector3 lastAt, lastSpeed;

    public LXCarNoise(LXCar car)
    {
        this.car = car;
        (var engine, var far, highest) = car.Kind.Tracked ? ("tank", 450, 1.4f) : car.Kind.Mass > Truck ? ("truck", 220, 1.4f)
            : ("light", 160, 1.9f);
        idling = new(running with { Clips = "Vehicles/engine_" + engine, Far = far });
        pulling = new(running with { Clips = $"Vehicles/engine_{engine}_load", Far = far });
        starting = door with { Clips = "Vehicles/start_" + engine, Far = far / 2 };
        grounds = car.Kind.Tracked ? [new(squeaking)] : [new(rolling), new(onStone), new(inMud)];
    }

    public void Door(int seat) => LXAudio.Play(car.Kind.Heavy ? hatch : door, car.SeatWorld(seat));

    public void Frame(float seconds)
    {
        if (car.Kind.Heli || seconds <= 0) return;
        var (drive, at) = (car.Drivetrain, car.Node.PointToWorld(car.BodyBox.Centre));
        var speed = MathF.Abs(drive.SeenSpeed);

        var now = (car.DriverBrain || car.Testing) && !car.Wrecked;
        if (now && !runs) LXAudio.Play(starting, at);
        runs = now;
        var share = speed / car.Kind.Top;
        var gear = Array.Find(gears, top => share < top) is > 0 and var found ? found : gears[^1];
        var effort = MathF.Abs(drive.Throttle);
        // it turns up at once when there is nothing to pull
        var turns = MathF.Max(share / gear, Idle + (speed < 1 ? 0.25f * effort : 0));
        revolutions += (turns - revolutions) * Smooth.Share(5, seconds);
        load += (effort - load) * Smooth.Share(6, seconds);
        var high = float.Lerp(0.25f, highest, revolutions);
        idling.Keep(at, runs ? (0.3f + 0.7f * revolutions) * (1 - 0.5f * load) : 0, high);
        pulling.Keep(at, runs ? load * (0.6f + 0.4f * revolutions) : 0, high);

        Roll(at, speed);
        skid.Keep(at, Math.Clamp((drive.Slip - 3) / 6, 0, 1));
        Jolt(at, seconds);
    }

    void Roll(Vector3 at, float speed)
    {
        if (Time.Now > nextGround && speed > 0.5f)
        {
            nextGround = Time.Now + 0.4;
            ground = grounds.Length == 1 ? 0 : GroundBelow();
        }
        for (var i = 0; i < grounds.Length; i++)
            grounds[i].Keep(at, i == ground ? Math.Clamp(speed / 9, 0, 1) : 0, Math.Clamp(0.65f + speed / 15, 0.6f, 1.8f));
    }

    int GroundBelow() =>
        !Physics.Ray(car.Node.Position + new Vector3(0, 0.5f, 0), -Vector3.UnitY, 1.5f, out var hit, LXLayers.Ground, fits: car.NotOwn) ? 0
            : LXVfx.SurfaceOf(hit.Collider) switch
            {
                LXVfx.Surface.Concrete or LXVfx.Surface.Rock or LXVfx.Surface.Metal => 1,
                LXVfx.Surface.Mud or LXVfx.Surface.Water => 2,
                _ => LXWeather.RainAmount > 0.3f ? 2 : 0,
            };

    /// <summary>Springs that hit their end, and what it drives into.</summary>
    void Jolt(Vector3 at, float seconds)
    {
        var speed = (car.Node.Position - lastAt) / seconds;
        var jolt = speed - lastSpeed;
        (lastAt, lastSpeed) = (car.Node.Position, speed);
        if (speed.Length() > 40 || Time.Now < nextBump) return;
        var (hit, shaken) = (jolt.Flat.Length() / Crash, MathF.Abs(jolt.Y) / Bump);
        if (hit < 1 && shaken < 1) return;
        nextBump = Time.Now + 0.25;
        LXAudio.Play(hit >= 1 ? crash : bump, at, Math.Clamp(MathF.Max(hit, shaken) / 3, 0.3f, 1));
    }

    public void Stop()
    {
        idling.Stop();
        pulling.Stop();
        skid.Stop();
        foreach (var loop in grounds) loop.Stop();
    }
}
