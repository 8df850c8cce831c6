namespace Lorvex;

/// <summary>
/// Blood as many small drops: they fly, stay where they strike, run down what is steep, dry and fade. Each machine has its own,
/// and servers have none. Phones have less of it, by what they can show.
/// </summary>
public sealed partial class LXPixelBlood : Component
{
    // Room for drops in the air, and for those that struck something; then new ones take the places of others.
    internal const int MostFlying = 450;
    internal const int MostStains = 3500;

    // The same on phones, by tier; and what is left of the stains where more frames a second are wanted.
    static readonly int[] flyingOnPhones = [140, 140, 220, 300];
    static readonly int[] stainsOnPhones = [700, 1500, 2500, MostStains];
    const float BoostedStains = 0.6f;

    static int RoomInAir => Device.Mobile ? flyingOnPhones[LXPerfMode.Tier] : MostFlying;
    static int RoomForStains => (int)MathF.Round(stainsOnPhones[LXPerfLite.Tier] * (LXPerfLite.Boost ? BoostedStains : 1));

    // Metres from the eye up to which a hit, a death, and a bleeding wound are seen to bleed.
    const float SeenHit = 140;
    const float SeenDeath = 90;
    const float SeenWound = 60;

    /// <summary>Drops for each one that is asked for; every third flies back to where the shot came from.</summary>
    const float Burst = 2.5f;

    // Seconds after which a drop in the air is given up, and the share of its speed that the air takes in one.
    const float LongestFlight = 4;
    const float Drag = 0.45f;

    struct Drop
    {
        public Vector3 At, Velocity;
        public float Size, Age;
    }

    readonly Drop[] flying = new Drop[MostFlying];

    /// <summary>Drops in the air, and stains that are still seen.</summary>
    internal int Flying { get; private set; }

    internal int Stains => stains.Count;

    /// <summary>None where nobody looks.</summary>
    internal static LXPixelBlood? Get() =>
        Engine.Headless ? null : World.First<LXPixelBlood>() ?? new Node("LX pixel blood").Add<LXPixelBlood>();

    protected override void Wake()
    {
        wet ??= Wet();
        stains = Node.Add(new StainLook { Material = wet, Shadows = ShadowMode.Off });
        air = Node.Add(new DropLook { Drops = flying, Material = wet, Shadows = ShadowMode.Off });
    }

    StainLook stains = null!;
    DropLook air = null!;

    static float FromEye(Vector3 at) => Camera.Main is { } eye && eye ? Vector3.Distance(eye.Node.Position, at) : 0;

    // ---- what others call ----

    /// <summary>Something struck somebody, or opened a wound.</summary>
    /// <param name="way">Of what struck him; zero: into the surface.</param>
    /// <param name="count">16 for a bullet; more for what is worse.</param>
    public static void Impact(Vector3 at, Vector3 normal, Vector3 way, int count)
    {
        if (Get() is not { } blood || FromEye(at) > SeenHit) return;
        way = way.LengthSquared() > 0.01f ? way.Normalised : -normal;
        var drops = MathF.Round(Burst * count);
        if (Device.Mobile) drops = MathF.Max(MathF.Round(drops * LXPerfMode.FxScale), count);
        for (var i = 0; i < drops; i++)
        {
            var speed = i % 3 == 0 ? -Rand.Range(0.8f, 3f) : Rand.Range(3f, 11f);
            blood.Add(at + Rand.InSphere * 0.05f, way * speed + Rand.InSphere * 2.6f + Vector3.UnitY * Rand.Range(0f, 1.8f),
                Rand.Range(0.005f, 0.016f));
        }
    }

    /// <summary>One drop falls.</summary>
    public static void Drip(Vector3 at) =>
        Get()?.Add(at + Rand.InSphere * 0.05f, Rand.InSphere * 0.25f - Vector3.UnitY * 0.4f, Rand.Range(0.006f, 0.013f));

    void Add(Vector3 at, Vector3 velocity, float size)
    {
        var room = RoomInAir;
        var place = Flying < room ? Flying++ : Rand.Range(0, room);
        flying[place] = new Drop { At = at, Velocity = velocity, Size = size };
    }

    // ---- each frame ----

    protected override void Frame()
    {
        if (Time.Delta <= 0) return;
        Bleed();
        Flow(MathF.Min(Time.Delta, 0.05f));
    }

    internal void Flow(float seconds)
    {
        Fly(seconds);
        stains.Age(seconds, RoomForStains);
    }

    void Fly(float seconds)
    {
        for (var i = 0; i < Flying;)
        {
            ref var drop = ref flying[i];
            drop.Velocity = (drop.Velocity + Physics.Gravity * seconds) * (1 - Drag * seconds);
            drop.Age += seconds;
            var way = drop.Velocity * seconds;
            var struck = Physics.Ray(drop.At, way, way.Length() + drop.Size, out var hit, LXLayers.Ground, fits: static hit =>
                hit.Body is null);
            if (struck) stains.Add(hit.Point, hit.Normal, drop.Size);
            if (struck || drop.Age > LongestFlight) drop = flying[--Flying];
            else
            {
                drop.At += way;
                i++;
            }
        }
        air.Count = Flying;
    }
}
