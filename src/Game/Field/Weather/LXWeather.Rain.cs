namespace Lorvex;

public sealed partial class LXWeather
{
    const int MostDrops = 3000;

    static readonly float[] dropsByLevel = [0.35f, 0.65f, 1];

    static readonly Falling drops = new("LX rain", 14, 6, MostDrops, [600, 1200, 2000, 3000], 300, static rain =>
    {
        rain.ShapeSize = new(36, 1, 36);
        rain.Size = 0.025f;
        rain.Drift = new(-1.2f, -17, 0.6f);
        rain.Life = 1.1f;
        rain.Duration = 1.1f;
        rain.Look = ParticleLook.Stretched;
        rain.LengthBySpeed = 0.035f;
        rain.Material!.Set("_Glow", 2.8f);
    });

    static SoundSource? patter;

    void Rain(float amount, float night)
    {
        var share = Device.Mobile ? (float)drops.Budget() / MostDrops : dropsByLevel[LXPerfMode.Level];
        var color = Color.Of(new Vector4(0.75f, 0.78f, 0.85f, 0.32f) - new Vector4(0.4f, 0.4f, 0.4f, 0.07f) * Clamp01(night));
        if (amount < 0.02f || !drops.Fall(amount * 2400 * share, color))
        {
            StopRain();
            return;
        }
        if (!patter) patter = drops.Node!.Add(new SoundSource { Clip = RainClip(), Loop = true, Spatial = 0, Group = LXAudio.Battle });
        patter.Volume = amount * 0.32f * (drops.UnderRoof ? 0.45f : 1);
        if (!patter.Playing) patter.Play();
    }

    static void StopRain()
    {
        drops.Stop();
        if (patter) patter.Stop();
    }

    /// <summary>Three seconds of rain on earth and leaves: a soft hiss with single drops in it.</summary>
    static SoundClip RainClip()
    {
        const int rate = 22050;
        const int fade = 2205;
        // what comes after the end runs into the beginning
        var samples = new float[rate * 3 + fade];
        var random = new Random(11);
        float slow = 0, middle = 0, fast = 0, soft = 0;
        foreach (ref var sample in samples.AsSpan())
        {
            var white = 2 * random.NextSingle() - 1;
            var drop = random.NextSingle() < 0.0015f ? 0.18f * random.NextSingle() : 0;
            // three slow followers of the noise take the sharpness out of it
            slow = 0.99765f * slow + 0.099046f * white;
            middle = 0.963f * middle + 0.2965164f * white;
            fast = 0.57f * fast + 1.0526913f * white;
            soft += (0.2f * (slow + middle + fast + 0.1848f * white) - soft) * 0.35f;
            sample = 0.55f * soft + drop;
        }
        for (var i = 0; i < fade; i++)
        {
            var into = (float)i / fade;
            samples[i] = samples[i] * MathF.Sqrt(into) + samples[rate * 3 + i] * MathF.Sqrt(1 - into);
        }
        var clip = new SoundClip(samples.AsSpan(0, rate * 3), rate) { Name = "LX rain" };
        clip.Keep();
        return clip;
    }
}
