namespace Lorvex.Bench;

/// <summary>A rainstorm, two smoke screens and a dozen smaller effects: everything lives, moves and is listed for one view.</summary>
public sealed class ParticlesBench : Bench
{
    struct Bare
    {
        public Vector3 Position, Velocity;
        public float Age, Life;
    }

    public override void Run()
    {
        Open("-offscreen");
        var all = new List<Particles> { New(2700, 1.1f, ParticleLook.Stretched, sorted: false) };
        for (var i = 0; i < 4; i++) all.Add(New(220, 11, ParticleLook.Facing, sorted: true));
        for (var i = 0; i < 12; i++) all.Add(New(60, 2, ParticleLook.Facing, sorted: true));
        foreach (var particles in all)
        {
            particles.SizeOverLife = new((0, 0.5f), (1, 2));
            particles.ColorOverLife = new((0, Color.Clear), (0.1f, Color.White), (1, Color.Clear));
            particles.Warm = true;
            particles.Play();
        }
        var count = all.Sum(particles => particles.Count);

        var bare = new Bare[count];
        var sum = 0f;
        var view = new View();
        void Fall()
        {
            for (var i = 0; i < bare.Length; i++)
            {
                ref var one = ref bare[i];
                one.Age += 0.016f;
                one.Velocity.Y -= 9.81f * 0.016f;
                one.Position += one.Velocity * 0.016f;
                if (one.Age > one.Life) one.Age = 0;
            }
        }

        Compare("move one of them", () =>
        {
            foreach (var particles in all) particles.Advance(0.016f);
        }, "fall and age in a plain loop", Fall, count);
        Compare("list one of them for a view", () =>
        {
            view.Begin(new Vector3(0, 2, -10), Matrix4x4.Identity, uint.MaxValue, forShadow: false, 1, 1);
            foreach (var particles in all) particles.Draw(view);
        }, "fall and age in a plain loop", Fall, count);
        Console.WriteLine($"  {count} particles in {all.Count} systems");

        new Node("eye").Add<Camera>();
        Cases(view);
        LXWinter.Snowfall(1, 0);
        var snow = World.All<Particles>().ToList().First(particles => particles.Node.Name == "LX snow");
        Compare($"a frame of heavy snow, {snow.Count} flakes", () => snow.Advance(0.016f), "1,000 noise values", () =>
        {
            for (var i = 0; i < 1000; i++) sum += Perlin.Noise(i * 0.3f, 7);
        }, rounds: 100);
    }

    /// <summary>What a machine gun leaves: drawn with one call for each of the case's materials.</summary>
    void Cases(View view)
    {
        const int Many = 3000;
        new Node("floor") { Position = new Vector3(0, -0.5f, 0) }.Add<BoxCollider>().Size = new Vector3(300, 1, 300);
        var weapon = new Node("weapon");
        var rifle = LXWeaponList.Get("ak74")!;
        World.First<Camera>()!.Node.Position = new Vector3(0, 100, 0);
        for (var i = 0; i < Many; i++) LXCasings.Eject(new Vector3(i % 60 * 0.2f, 1, i / 60 * 0.2f), weapon, Vector3.Zero, rifle);
        var heap = World.All<VisibleComponent>().ToList().First(seen => seen.Node.Name == "LX cases");
        var matrices = new Matrix4x4[Many];
        var sum = 0f;
        Compare($"list {LXCasings.Count} cases for a view", () =>
        {
            view.Begin(new Vector3(5, 2, 5), Matrix4x4.Identity, uint.MaxValue, forShadow: false, 1, 1);
            heap.Draw(view);
        }, "adding up as many matrices", () =>
        {
            foreach (ref readonly var matrix in matrices.AsSpan()) sum += matrix.M41 + matrix.M42;
        });
    }

    static Particles New(int many, float life, ParticleLook look, bool sorted)
    {
        var particles = new Node("particles").Add(new Particles
        {
            Most = many,
            Rate = many / life,
            Life = life,
            Look = look,
            Sorted = sorted,
            Material = new Material("Particle"),
        });
        return particles;
    }
}
