using System.Collections.Concurrent;

namespace Lorvex;

/// <summary>Which clips belong to which weapon, and how a shot is heard.</summary>
public static class LXGunSounds
{
    sealed record Voice(SoundBank Shots, SoundBank Silenced, SoundClip? Reload, float Pitch);

    static readonly ConcurrentDictionary<string, Voice> voices = [];

    /// <summary>Weapons of a family share theirs.</summary>
    static readonly ConcurrentDictionary<string, SoundBank> banks = [];

    static readonly ConcurrentDictionary<string, Task> expected = [];

    /// <summary>Somebody comes with such a weapon: his first shot mustn't wait until its sounds are read.</summary>
    public static void Expect(LXWeaponDef weapon)
    {
        if (!Engine.Headless) expected.GetOrAdd(weapon.Id, static (_, weapon) => Task.Run(() => Of(weapon)), weapon);
    }

    static Voice Of(LXWeaponDef weapon) => voices.GetOrAdd(weapon.Id, static (_, weapon) => VoiceOf(weapon), weapon);

    static Voice VoiceOf(LXWeaponDef weapon)
    {
        var voice = weapon.Voice ?? LXGunVoice.Of(weapon.Sound, weapon.Pitch);
        return new Voice(Bank(voice.Shots), Bank(voice.Silenced),
            Resources.Get<SoundClip>($"Lorvex/Sounds/{voice.Reload ?? voice.Shots}_reload"), voice.Pitch);
    }

    static SoundBank Bank(string name) => banks.GetOrAdd(name, static name =>
    {
        SoundClip[] shots =
            [.. Enumerable.Range(1, 9).Select(i => Resources.Get<SoundClip>($"Lorvex/Sounds/{name}_{i}")).OfType<SoundClip>()];
        if (shots.Length == 0) Log.WarnOnce($"[LX] no shots are called {name}");
        return new(shots);
    });

    /// <summary>A silencer was put on; what is built with one has shots of its own.</summary>
    static bool Silenced(LXWeaponDef weapon) => weapon.Suppressed && weapon != LXWeaponList.Get(weapon.Id);

    /// <summary>One of its shots; none where nobody hears it.</summary>
    public static SoundClip? ShotOf(LXWeaponDef weapon) => Engine.Headless ? null : ShotsOf(weapon).Pick();

    internal static SoundBank ShotsOf(LXWeaponDef weapon) => Silenced(weapon) ? Of(weapon).Silenced : Of(weapon).Shots;

    /// <summary>From the magazine's release to the bolt.</summary>
    public static SoundClip? ReloadOf(LXWeaponDef weapon) => Engine.Headless ? null : Of(weapon).Reload;

    /// <summary>A silencer makes them more alike.</summary>
    public static float PitchOf(LXWeaponDef weapon) => 1 + (Of(weapon).Pitch - 1) * (Silenced(weapon) ? 0.6f : 1);

    /// <param name="weapon">As <see cref="LXMods.SoundDef"/> says.</param>
    public static void Shot(Vector3 muzzle, LXWeaponDef weapon)
    {
        if (!Engine.Headless) LXAudio.Gunshot(muzzle, ShotOf(weapon), weapon.Loudness, PitchOf(weapon));
    }
}
