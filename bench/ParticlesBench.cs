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

        var (bare, sum) = (new Bare[count], 0f);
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
        LXWinter.Snowfall(1, 0);
        var snow = World.All<Particles>().ToList().First(particles => particles.Node.Name == "LX snow");
        Compare($"a frame of heavy snow, {snow.Count} flakes", () => snow.Advance(0.016f), "1,000 noise values", () =>
        {
            for (var i = 0; i < 1000; i++) sum += Perlin.Noise(i * 0.3f, 7);
        }, rounds: 100);
    }

    static Particles New(int many, float life, ParticleLook look, bool sorted)
    {
        var particles = new Node("particles").Add<Particles>();
        (particles.Most, particles.Rate, particles.Life, particles.Look, particles.Sorted) = (many, many / life, life, look, sorted);
        particles.Material = new Material("Particle");
        return particles;
    }
}
