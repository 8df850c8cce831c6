namespace Lorvex;

/// <summary>
/// A rocket from a shoulder launcher. It leaves the tube, its motor ignites some metres ahead, and it goes off where it strikes.
/// Where it will fly is asked in LXRocket.Aiming.cs.
/// </summary>
public sealed partial class LXRocket : Component
{
    /// <summary>Metres a second out of the tube.</summary>
    const float LaunchSpeed = 115;

    // Metres of its way after which the motor ignites, and after which it can go off.
    const float Ignition = 11;
    const float Arming = 4;

    // Seconds that it burns, and metres a second it gains in each of them.
    const float BurnTime = 1;
    const float Thrust = 225;

    /// <summary>Seconds after which it bursts in the air.</summary>
    const float Life = 4.5f;

    /// <summary>How large its explosion is; a hand grenade is 1.</summary>
    const float Power = 1.7f;

    const float StepSeconds = 1 / 240f;

    /// <summary>Its smoke hangs in the air for so long.</summary>
    const float TrailSeconds = 2.2f;

    // Seconds and metres within which two launches are one, told twice.
    const float SameSeconds = 0.4f;
    const float SameMetres = 5;

    // While it burns it is pushed aside: how hard, and for how many seconds each way.
    const float Stray = 3.5f;
    const float StraySeconds = 0.08f;

    public static readonly List<LXRocket> All = [];

    public LXSoldierBody? Shooter { get; private set; }

    /// <summary>A client's copy: it flies, and harms nobody.</summary>
    public bool Visual { get; private set; }

    public Vector3 Velocity { get; private set; }
    public bool Burning => ignitedAt >= 0 && age - ignitedAt < BurnTime;

    sealed class Memory
    {
        public readonly Hit[] Met = new Hit[16];
    }

    static Memory Now => Scenes.Own<Memory>();

    Vector3 stray;
    float age, travelled, nextStray, roll;
    float ignitedAt = -1;
    bool done;

    Light? fire;
    Particles? trail;

    public static LXRocket Fire(LXSoldierBody? shooter, LXWeaponKit? kit, Vector3 at, Vector3 direction, Vector3 inherit = default)
    {
        var rocket = Make(shooter, kit, at, direction, inherit);
        rocket.Tell();
        return rocket;
    }

    static LXRocket Make(LXSoldierBody? shooter, LXWeaponKit? kit, Vector3 at, Vector3 direction, Vector3 inherit)
    {
        var node = new Node("PG-7V rocket") { Layer = LXLayers.Passed };
        node.SetPose(at, Rotations.Look(direction));
        var rocket = node.Add(new LXRocket { Shooter = shooter, Velocity = inherit + direction.Normalised * LaunchSpeed });
        if (!Engine.Headless) rocket.Dress(kit);
        return rocket;
    }

    /// <summary>Everybody sees it fly.</summary>
    void Tell() => LXNet.Broadcast(LXTell.Rocket, body =>
    {
        body.Vec(Node.Position);
        body.Vec(Velocity);
    });

    [LXMessage(LXTell.Rocket)]
    static void Hear(LXNet.PacketReader body) => FireVisual(LXWeaponList.Get("rpg7")?.Kit, body.Vec(), body.Vec());

    /// <summary>None when it is shown already: the same man's launch is told in two ways.</summary>
    public static LXRocket? FireVisual(LXWeaponKit? kit, Vector3 at, Vector3 direction)
    {
        foreach (var other in All)
            if (other.age < SameSeconds && Vector3.Distance(other.start, at) < SameMetres)
                return null;
        var rocket = Make(null, kit, at, direction, default);
        rocket.Visual = true;
        return rocket;
    }

    Vector3 start;

    protected override void Wake()
    {
        start = Node.Position;
        All.Add(this);
    }

    protected override void Destroyed() => All.Remove(this);

    void Dress(LXWeaponKit? kit)
    {
        if (kit?.Round is { } round)
            new Node("Warhead", Node) { LocalPosition = -round.Bounds.Centre }
                .Add(new MeshRenderer { Mesh = round, Materials = kit.RoundMaterials });
        fire = new Node("Motor light", Node) { LocalPosition = new(0, 0, -0.6f) }
            .Add(new Light { Color = new Color(1, 0.62f, 0.3f), Range = 7, Intensity = 0 });
        trail = LXVfx.Smoke(Node, new(0, 0, -0.5f), new Color(0.8f, 0.78f, 0.74f, 0.5f), new Color(0.6f, 0.6f, 0.58f, 0.35f));
        trail.Rate = 0;
        trail.RatePerMetre = 1.4f;
        trail.Most = 600;
        trail.Life = (1.4f, TrailSeconds);
        trail.Size = (0.2f, 0.4f);
        trail.Speed = (0, 0.5f);
        trail.Drift = new(0.3f, 0.15f, 0.1f);
        trail.Stop();
    }

    protected override void Frame()
    {
        if (done) return;
        for (var left = Time.Delta; left > 1e-6f && !done; left -= StepSeconds) Fly(MathF.Min(left, StepSeconds));
        if (done || fire == null) return;
        roll += 2400 * Time.Delta;
        Node.Rotation = Rotations.Look(Velocity) * Rotations.Euler(0, 0, roll % 360);
        fire.Intensity = Burning ? Rand.Range(2.4f, 3.4f) : Smooth.Toward(fire.Intensity, 0, 20 * Time.Delta);
        if (ignitedAt >= 0 && !trail!.Playing) trail.Play();
    }

    void Fly(float seconds)
    {
        age += seconds;
        var push = Accel(Velocity, age, ignitedAt);
        if (Burning)
        {
            if (age >= nextStray)
            {
                nextStray = age + StraySeconds;
                stray = (Rand.InSphere * Stray).OnPlane(Velocity);
            }
            push += stray;
        }
        Velocity += push * seconds;
        var from = Node.Position;
        var way = Velocity * seconds;

        var now = Now;
        var count = Physics.RayAll(from, way, way.Length(), now.Met, LXLayers.Solid);
        for (var i = 0; i < count; i++)
        {
            if (LXShotQuery.ZoneOf(now.Met[i].Collider) is { } part && Shooter && part.Owner == Shooter.Skeleton) continue;
            Node.Position = now.Met[i].Point;
            Strike(now.Met[i]);
            return;
        }
        Node.Position = from + way;
        travelled += way.Length();
        if (travelled >= Ignition && ignitedAt < 0) ignitedAt = age;
        if (age >= Life) Burst(Node.Position);
    }

    void Strike(in Hit hit)
    {
        var way = Velocity.Normalised;
        if (travelled < Arming)
        {
            Finish();
            return;
        }
        Burst(hit.Point + hit.Normal * 0.06f);
        // whom it strikes gets the warhead itself
        if (!Visual && LXShotQuery.ZoneOf(hit.Collider)) LXBullets.Fragment(Shooter, hit.Point - way * 0.08f, way, 2000, 0.012f, "RPG");
    }

    void Burst(Vector3 centre)
    {
        if (!Visual) LXCombat.Detonate(centre, Shooter, Power);
        Finish();
    }

    void Finish()
    {
        done = true;
        foreach (var seen in Node.GetAllBelow<MeshRenderer>()) seen.Enabled = false;
        if (fire != null) fire.Enabled = false;
        trail?.Stop();
        Node.DestroyAfter(trail != null ? TrailSeconds : 0);
    }

    /// <summary>Fire in front, a cloud of dust behind, and the bang, seen and heard from outside.</summary>
    public static void LaunchEffects(LXGun? tube, Vector3 muzzle, Vector3 direction, LXWeaponDef weapon)
    {
        var (fire, way) = LXVaskView.Now.Weapon.FlashPoint(tube, muzzle, direction);
        LXVfx.Muzzle(fire, way, weapon);
        LXAudio.Launch(muzzle - direction.Normalised * 1.15f);
        // whoever stands behind the tube is sorry
        LXVfx.Explosion(muzzle - direction.Normalised * 1.75f, 0.35f);
    }
}
