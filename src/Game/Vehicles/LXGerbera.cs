namespace Lorvex;

/// <summary>
/// Vehicles that nobody uses are hunted: a drone comes from far away, heard long before, and dives. Who gets in before it arrives has
/// nothing to fear: it pulls up and flies on. The host says where it comes from and when it arrives; every machine flies the same.
/// </summary>
public sealed partial class LXGerbera : Component
{
    // Metres a second; where it comes from: metres away and up; and how much longer its way is than a straight one.
    const float Speed = 52;
    const float From = 420;
    const float Height = 160;
    const float Longer = 1.08f;

    // Of its way: from there on it dives. It has sunk by so many metres until then.
    const float Dives = 0.65f;
    const float Sinks = 20;

    // Metres a second that it climbs when it has pulled up, how hard it does, a second, and seconds until nobody hears it any more.
    const float Climbs = 20;
    const float PullsUp = 80;
    const float Leaves = 14;

    const float Power = 1.6f;
    const float LeastSeconds = 2;

    // No host has as many under way, nor one that takes so long: what a stranger's tells beyond it costs no memory.
    const int Most = 50;
    const float MostSeconds = 30;

    static readonly SoundKind engine =
        new(LXAudio.Battle, 0.9f) { Clips = "Drones/strike", Near = 30, Far = 700, Loops = true, Doppler = 0.6f, Priority = 40 };

    sealed class Memory
    {
        /// <summary>One is on its way to these.</summary>
        public readonly HashSet<LXCar> Targeted = [];
    }

    static Memory Now => Scenes.Own<Memory>();

    readonly LXLoop hum = new(engine);
    Vector3 start, target, velocity;
    float seconds;
    double began;
    LXCar? car;
    bool real, spares;

    internal static bool Hunts(LXCar car) => Now.Targeted.Contains(car);

    /// <summary>On the host. False if there is nothing to hunt, or one is on its way already.</summary>
    public static bool Strike(LXCar? car)
    {
        Now.Targeted.RemoveWhere(static hunted => !hunted);
        if (!car || car!.Wrecked || car.Puppet || !Now.Targeted.Add(car)) return false;
        var (from, to, time) = Way(car.Node.Position + Vector3.UnitY);
        Spawn(from, to, time, car, real: true);
        LXNet.Broadcast(LXTell.StrikeDrone, body =>
        {
            body.Vec(from);
            body.Vec(to);
            body.Write(time);
        });
        Log.Info($"[LX] Gerbera : véhicule {car.Kind.Id} abandonné : drone en route ({time:0.0} s)");
        return true;
    }

    public static void StrikeAt(Vector3 place)
    {
        var (from, to, time) = Way(place);
        Spawn(from, to, time, null, real: true);
    }

    static (Vector3 From, Vector3 To, float Seconds) Way(Vector3 to)
    {
        var from = to + Rotations.Euler(0, Rand.Range(0f, 360), 0).Forward * From + new Vector3(0, Height, 0);
        return (from, to, Longer * Vector3.Distance(from, to) / Speed);
    }

    [LXMessage(LXTell.StrikeDrone)]
    internal static void Hear(LXNet.PacketReader body)
    {
        if (!LXNet.InBattle || World.All<LXGerbera>().Count >= Most) return;
        var from = body.Place();
        var to = body.Place();
        Spawn(from, to, MathF.Min(body.ReadSingle(), MostSeconds), LXCar.Cars.Find(car => car && car.Away(to) == 0), real: false);
    }

    static void Spawn(Vector3 from, Vector3 to, float time, LXCar? car, bool real)
    {
        var node = new Node("LX Gerbera") { Position = from, Layer = LXLayers.Passed };
        node.Add(new LXGerbera
        {
            start = from,
            target = to,
            seconds = MathF.Max(time, LeastSeconds),
            began = Time.Now,
            car = car,
            real = real,
        });
        if (!Engine.Headless && Resources.Get<Model>("Lorvex/Private/gerbera") is { } model)
            model.Spawn(node).LocalRotation = Rotations.Euler(0, 180, 0);
    }

    /// <summary>Level and slowly sinking, then down.</summary>
    internal static Vector3 At(Vector3 from, Vector3 to, float share)
    {
        var at = Vector3.Lerp(from, to, share);
        var low = from.Y - Sinks;
        if (share < Dives) return at with { Y = float.Lerp(from.Y, low, share / Dives) };
        var dive = (share - Dives) / (1 - Dives);
        return at with { Y = float.Lerp(low, to.Y, 0.4f * dive + 0.6f * Smooth.Step(dive)) };
    }

    /// <summary>Of its way, 0..1.</summary>
    internal float Share => Math.Clamp((float)(Time.Now - began) / seconds, 0, 1);

    protected override void Frame()
    {
        if (!spares && car is not null && (!car || car.Riders > 0)) Spare();
        var share = Share;
        var before = Node.Position;
        var now = spares ? PullUp() : Dive(share);
        var way = now - before;
        if (Time.Delta > 0) velocity = way / Time.Delta;
        if (way.Length() > 0.01f) Node.Rotation = Rotations.Slerp(Node.Rotation, Rotations.Look(way), MathF.Min(6 * Time.Delta, 1));
        Node.Position = now;
        if (!Engine.Headless) hum.Keep(now, 1, 1 + (spares ? 0 : 0.25f * Math.Clamp((share - Dives) / (1 - Dives), 0, 1)));
        if (spares || share < 1) return;

        if (real)
        {
            if (car) car!.Harm.Hunted();
            LXCombat.Detonate(now, null, Power);
            if (car is not null) Now.Targeted.Remove(car);
        }
        Node.Destroy();
    }

    Vector3 Dive(float share)
    {
        if (real && car is { Wrecked: false } && car) target = car.Node.Position + Vector3.UnitY;
        return At(start, target, share);
    }

    Vector3 PullUp()
    {
        velocity = Vectors.Toward(velocity, velocity.Flat.Normalised * Speed + Vector3.UnitY * Climbs, PullsUp * Time.Delta);
        return Node.Position + velocity * Time.Delta;
    }

    /// <summary>Somebody has got in, or it is gone: another may stand in its place.</summary>
    void Spare()
    {
        spares = true;
        Now.Targeted.Remove(car!);
        Node.DestroyAfter(Leaves);
        if (real) Log.Info("[LX] Gerbera : véhicule repris ou retiré, le drone passe son chemin");
    }

    protected override void SwitchedOff() => hum.Stop();

    // ---- whom it hunts ----

    // Seconds without anybody aboard until it comes; and until a vehicle that it can't reach is simply gone.
    const double Idle = 120;
    const double Gone = 200;

    /// <summary>On the host, now and then.</summary>
    public static void Tidy()
    {
        foreach (var car in LXCar.Cars.ToArray())
        {
            var idle = Time.Now - car.LastUsed;
            if (car.Puppet || car.Riders > 0 || idle < Idle || car.Wrecked || Strike(car)) continue;
            if (idle > Gone) car.Node.Destroy();
        }
    }
}
