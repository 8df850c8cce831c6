using System.Collections;

namespace Lorvex.Stages;

/// <summary>
/// What "-lxshots" does for everything, for two weapons, a vehicle and the player's clothes: pictures under the names that they always
/// have, and afterwards the player's profile is as it was.
/// </summary>
public sealed class GalleryStage : Stage
{
    static readonly string[] weapons = ["akm", "colt1911"];

    /// <summary>13 of a rifle with a side rail, 2 of a pistol; the vehicle and 4 from its seats; both sides dressed two ways.</summary>
    const int Expected = 13 + 2 + 1 + 4 + 8;

    Playground ground = null!;

    public override string Shows => "the harness that photographs everything, for two weapons, one vehicle and the soldiers' clothes";

    public override string Size => "960x540";

    public override string[] Provokes => ["can't be written"];

    public override void Build()
    {
        ground = new Playground(80, 2, static (x, z) => (Perlin.Noise(x * 0.05f + 4, z * 0.05f + 9) - 0.5f) * 1.2f);
        ground.Eye.Look(new(0, 4, -14), default, 50);
    }

    public override IEnumerator Play()
    {
        Quality.Samples = 1;
        // a run without anybody at the keys only borrows the profile
        Prefs.SetInt("lx.kills", 7);
        Prefs.SetString("lx.look.0", "helmet=1");
        Prefs.Flush();
        var profile = File.ReadAllText(Path.Combine(Folders.Data, "preferences.txt"));
        Prefs.Borrowed = true;
        Prefs.SetInt("lx.kills", 8);

        var eye = ground.Eye.Camera;
        var folder = Path.Combine(Folder, "gallery");
        if (Directory.Exists(folder)) Directory.Delete(folder, recursive: true);
        LXCapture.Into(folder);
        yield return LXCapture.WeaponShots(weapons.Select(static id => LXWeaponList.Get(id)!));
        yield return LXCapture.VehicleShots(eye, [LXVehKind.Get("M1114")], default);
        yield return LXCapture.SeatShots(eye, ["M1114"], default);
        yield return LXCapture.Wardrobe();

        // one that can't be written is told, and the others come
        var file = Path.Combine(Folder, "a file, no folder");
        File.WriteAllText(file, "");
        LXCapture.Into(file);
        yield return LXCapture.Shot("nowhere");
        LXCapture.Into(folder);
        yield return LXCapture.Shot("after");

        // others write them
        yield return Patiently(() => Directory.GetFiles(folder).Length > Expected);
        var made = Directory.GetFiles(folder);
        Check(made.Length == Expected + 1, $"{made.Length} pictures instead of {Expected + 1}");
        foreach (var name in (string[])["arme_akm_rail_reap", "arme_colt1911_sil", "veh_M1114_ua", "seat_M1114_ua_0_side",
            "seat_M1114_ua_4", "look_ru_custom_back", "after"])
            Check(made.Contains(Path.Combine(folder, name + ".jpg")), $"there is no {name}");

        var held = LXOverrides.Now;
        Check(held is { TestMods: "", ForceAim: false, TestSky: < 0 } && LXLook.Get(0, "helmet") == 1, "an override is left");
        Prefs.Save();
        Prefs.Flush();
        Check(File.ReadAllText(Path.Combine(Folders.Data, "preferences.txt")) == profile, "the player's own profile has changed");
        Prefs.Borrowed = false;
        Result = $"{made.Length} pictures";
    }
}
