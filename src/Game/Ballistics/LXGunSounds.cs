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

    /// <summary>Whose shots are heard where those of a family are missing; after these come silenced ones.</summary>
    static readonly Dictionary<string, string> standIns = new()
    {
        ["ak"] = "vask_ak", ["ak12"] = "vask_ak", ["m4"] = "vask_mx16a4", ["acwi"] = "vask_mx16a4", ["sniper"] = "vask_svd",
        ["sniper50"] = "vask_l96x", ["shotgun"] = "vask_kxg12", ["rpg"] = "vask_rpg",
        ["vask_ak"] = "ak", ["vask_mgx5"] = "ak", ["vask_mx16a4"] = "m4", ["vask_g3"] = "sniper", ["vask_mk14ebr"] = "sniper",
        ["vask_svd"] = "sniper", ["vask_kar98k"] = "sniper", ["vask_l96x"] = "sniper50", ["vask_kxg12"] = "shotgun",
        ["vask_drake12"] = "shotgun", ["vask_rpg"] = "rpg",
    };

    /// <summary>Of weapons whose family has no reloading of its own.</summary>
    static string? PlainReload(string weapon) => weapon switch
    {
        "rpg7" => "rpg_reload",
        "ak12" or "ak74" or "ak74m" => "ak_reload",
        "m4a1" or "m4b2" or "acr" or "mk18" => "m4_reload",
        _ => null,
    };

    const string Muffled = "socom";

    /// <summary>On any thread, before the first shot: silenced ones, which stand in for all others.</summary>
    public static void Read() => Log.Info($"[LX] sons des armes : {Bank(Muffled).Clips.Length} tirs Lorvex (silencieux) chargés");

    /// <summary>Somebody comes with such a weapon: his first shot mustn't wait until its sounds are read.</summary>
    public static void Expect(LXWeaponDef weapon)
    {
        if (!Engine.Headless) expected.GetOrAdd(weapon.Id, static (_, weapon) => Task.Run(() => Of(weapon)), weapon);
    }

    static Voice Of(LXWeaponDef weapon) => voices.GetOrAdd(weapon.Id, static (_, weapon) => VoiceOf(weapon), weapon);

    static Voice VoiceOf(LXWeaponDef weapon)
    {
        var voice = weapon.Voice ?? LXGunVoice.Of(weapon.Sound, weapon.Pitch);
        var reload = Resources.Get<SoundClip>($"Lorvex/Sounds/{voice.Reload ?? voice.Shots}_reload");
        if (reload == null && PlainReload(weapon.Id) is { } plain) reload = Resources.Get<SoundClip>("Lorvex/Sounds/" + plain);
        return new Voice(Bank(voice.Shots), Bank(voice.Silenced), reload, voice.Pitch);
    }

    static SoundBank Bank(string name) => banks.GetOrAdd(name, static name =>
    {
        var shots = Shots(name);
        if (shots.Length == 0 && standIns.TryGetValue(name, out var other)) shots = Shots(other);
        return new(shots.Length > 0 ? shots : Shots(Muffled));

        static SoundClip[] Shots(string name) =>
            [.. Enumerable.Range(1, 9).Select(i => Resources.Get<SoundClip>($"Lorvex/Sounds/{name}_{i}")).OfType<SoundClip>()];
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
