namespace Lorvex;

/// <summary>Lamps hum, the stove crackles, air comes through the pipes; and far above, dull through the earth, there is the war.</summary>
public sealed partial class LXBunker
{
    const string Heard = "Lorvex/Sounds/Bunker/";

    static void Sounds()
    {
        foreach (var (name, at) in Now.Marks)
            if (name.StartsWith("LX_lamp_")) Goes("lamp", at - LampBelow * Vector3.UnitY, 0.16f, 0.3f, 4.5f);
        if (Has("LX_fire")) Goes("fire", Mark("LX_fire"), 0.9f, 0.8f, 11);
        foreach (var (name, at) in Now.Marks)
            if (name.StartsWith("LX_air")) Goes("air", at, 0.4f, 1, 12);

        if (Resources.Get<SoundClip>(LXFrontAmbience.Sound) is not { } war) return;
        var above = Source(war, Mark("LX_spawn") + 12 * Vector3.UnitY, 0.3f);
        above.Spatial = 0.4f;
        above.Spread = 120;
        above.LowPass = 190;
        above.Falloff = Falloff.Linear;
        above.Near = 60;
        above.Far = 200;
        above.Play();
    }

    static void Goes(string clip, Vector3 at, float volume, float near, float far)
    {
        if (Resources.Get<SoundClip>(Heard + clip) is not { } sound) return;
        var source = Source(sound, at, volume);
        source.Near = near;
        source.Far = far;
        source.Pitch = Rand.Range(0.985f, 1.015f);
        source.Play(Rand.Value * sound.Length);
    }

    static SoundSource Source(SoundClip clip, Vector3 at, float volume) =>
        new Node("Bunker sound", Now.Root) { Position = at }.Add(new SoundSource
        {
            Clip = clip, Loop = true, Volume = volume, Group = LXAudio.Battle, Priority = 210,
        });
}
