namespace Lorvex.Bench;

/// <summary>A heavy battle: 300 sounds under way, 300 more asked for each second, 64 of them heard.</summary>
public sealed class SoundsBench : Bench
{
    const int Rate = 60;

    public override void Run()
    {
        Open("-offscreen");
        var random = new Random(1);
        var noise = new float[Sound.Rate * 2];
        for (var i = 0; i < noise.Length; i++) noise[i] = (random.NextSingle() - 0.5f) * MathF.Exp(-i / 20_000f);
        var clip = new SoundClip(noise, Sound.Rate);

        new Node("ear").Add<Listener>();
        var sources = Enumerable.Range(0, 300).Select(_ =>
        {
            var place = new Vector3(random.NextSingle() - 0.5f, 0, random.NextSingle() - 0.5f) * 600;
            var source = new Node("sound") { Position = place }.Add(new SoundSource
            {
                Clip = clip,
                Near = 18,
                Far = 800,
                Doppler = 1,
                LowPass = 6000,
                Loop = true,
            });
            source.Play(random.NextDouble());
            return source;
        }).ToArray();

        // one frame of even length, which the calls below repeat
        Time.LockedRate = Rate;
        Engine.RunFrame();
        Time.LockedRate = 0;

        var next = 0;
        var sum = 0f;
        Compare("a frame: 5 new sounds, 300 sorted, 64 given voices", () =>
        {
            for (var i = 0; i < 300 / Rate; i++) sources[next++ % sources.Length].Play();
            Sound.Update();
        }, "reading how far 300 nodes are", () =>
        {
            foreach (var source in sources) sum += source.Node.Position.Length();
        });

        var mix = new float[Sound.Rate / Rate * 2];
        Compare("on the sound thread: the mix of a frame", () => Mixer.Render(mix), "adding up 64 clips as they are", () =>
        {
            for (var voice = 0; voice < 64; voice++)
                for (var i = 0; i < mix.Length; i++)
                    mix[i] += noise[i + voice] * 0.1f;
        });
        Sound.Close();
    }
}
