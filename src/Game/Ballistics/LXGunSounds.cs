using System.Collections.Concurrent;

namespace Lorvex;

/// <summary>Which clips belong to which weapon, and how a shot is heard.</summary>
public static class LXGunSounds
{
    /// <summary>Weapons that share their shots and their reload; each has a pitch of its own.</summary>
    static readonly (string Shots, string Reload, (string Id, float Pitch)[] Weapons)[] families =
    [
        ("ak", "vask_ak", [("akm", 1), ("ak74", 1), ("ak74m", 1.01f), ("ak74l", 0.97f), ("ak74b", 1.02f), ("ak74n", 0.99f),
            ("ak74p", 1.04f), ("ak74z", 0.95f), ("ak74t", 1.06f), ("rpk", 0.97f)]),
        ("ak12", "vask_ak", [("ak12", 1)]),
        ("m4", "vask_mx16a4", [("acr", 0.93f), ("m4a1", 1), ("m4b2", 0.96f), ("mk18", 1.08f), ("hk416", 1.04f)]),
        ("acwi", "vask_mx16a4", [("acwi", 1)]),
        ("sniper", "vask_svd", [("svd", 1)]),
        ("sniper50", "vask_l96x", [("cm2000", 1), ("scb750", 0.94f)]),
        ("shotgun", "vask_kxg12", [("m890", 1)]),
        ("rpg", "rpg", [("rpg7", 1)]),
        ("vask_mgx5", "vask_mgx5", [("pkm", 0.9f), ("mg5", 0.96f)]),
        ("vask_x18", "vask_x18", [("g17", 1.04f), ("g18", 1)]),
        ("vask_m1911", "vask_m1911", [("m1911", 0.97f), ("colt1911", 1)]),
        ("vask_ak", "vask_ak", [("ak200", 0.97f)]),
        ("vask_mx16a4", "vask_mx16a4", [("m16a4", 0.97f)]),
        ("vask_asval", "vask_asval", [("asval", 1)]),
        ("vask_g3", "vask_g3", [("g3", 0.98f)]),
        ("vask_mk14ebr", "vask_mk14ebr", [("mk14", 1.02f)]),
        ("vask_svd", "vask_svd", [("svdm", 1.02f)]),
        ("vask_l96x", "vask_l96x", [("l96", 1)]),
        ("vask_kar98k", "vask_kar98k", [("kar98k", 1)]),
        ("vask_mps5", "vask_mps5", [("mp5", 1.05f)]),
        ("vask_pdw90", "vask_pdw90", [("p90", 1.08f)]),
        ("vask_strikerv", "vask_strikerv", [("vector", 1.03f)]),
        ("vask_kxg12", "vask_kxg12", [("ksg12", 0.97f)]),
        ("vask_drake12", "vask_drake12", [("drake12", 1.03f)]),
        ("vask_viper357", "vask_viper357", [("python", 1)]),
        ("vask_dgl50", "vask_dgl50", [("deagle", 0.95f)]),
    ];

    /// <summary>With a silencer on it: the first row that has the weapon, or the beginning of its name.</summary>
    static readonly (string Shots, string[] Ids)[] silenced =
    [
        ("silp", ["mp5", "p90", "vector"]),
        ("silbig", ["g3", "mk14", "svd", "cm2000", "scb750", "l96", "kar98k", "mg5", "pkm", "asval"]),
        ("silru", ["ak", "rpk"]),
        ("socom", [""]),
    ];

    sealed record Voice(SoundClip[] Shots, SoundClip[] Silenced, SoundClip? Reload, float Pitch);

    static readonly ConcurrentDictionary<string, Voice> voices = [];

    static readonly ConcurrentDictionary<string, Task> expected = [];

    /// <summary>Somebody comes with such a weapon: his first shot mustn't wait until its sounds are read.</summary>
    public static void Expect(LXWeaponDef weapon)
    {
        if (!Engine.Headless) expected.GetOrAdd(weapon.Id, static (_, weapon) => Task.Run(() => Of(weapon)), weapon);
    }

    static Voice Of(LXWeaponDef weapon) => voices.GetOrAdd(weapon.Id, static (_, weapon) => VoiceOf(weapon), weapon);

    static Voice VoiceOf(LXWeaponDef weapon)
    {
        var family = families.FirstOrDefault(family => family.Weapons.Any(one => one.Id == weapon.Id));
        var quiet = Bank(weapon.Pistol ? "silp" : silenced.First(row => row.Ids.Any(weapon.Id.StartsWith)).Shots);
        var shots = family.Shots == null ? quiet : Bank(family.Shots);
        var reload = family.Reload == null ? null : Resources.Get<SoundClip>($"Lorvex/Sounds/{family.Reload}_reload");
        var pitch = family.Weapons?.First(one => one.Id == weapon.Id).Pitch ?? 1;
        return new Voice(shots, quiet, reload, pitch);
    }

    static SoundClip[] Bank(string name) =>
        [.. Enumerable.Range(1, 9).Select(i => Resources.Get<SoundClip>($"Lorvex/Sounds/{name}_{i}")).OfType<SoundClip>()];

    /// <summary>A silencer was put on; what is built with one has shots of its own.</summary>
    static bool Silenced(LXWeaponDef weapon) => weapon.Suppressed && weapon != LXWeaponList.Get(weapon.Id);

    /// <summary>One of its shots; none where nobody hears it.</summary>
    public static SoundClip? ShotOf(LXWeaponDef weapon)
    {
        if (Engine.Headless) return null;
        var shots = ShotsOf(weapon);
        return shots.Length > 0 ? shots[Rand.Range(0, shots.Length)] : null;
    }

    internal static SoundClip[] ShotsOf(LXWeaponDef weapon) => Silenced(weapon) ? Of(weapon).Silenced : Of(weapon).Shots;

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
