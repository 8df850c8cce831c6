using System.Collections;

namespace Lorvex;

/// <summary>Every weapon with everything that can be fixed to it, before a plain wall far below the map.</summary>
public sealed partial class LXCapture
{
    /// <summary>What is on a weapon: the letters that <see cref="LXMods"/> knows it by.</summary>
    static readonly (string Name, string Letters)[] fittings =
    [
        ("bare", ""), ("sil", "s"), ("reddot", "r"), ("holo", "h"), ("acog_grip", "cag"), ("1p29", "p"), ("aimpoint", "k"), ("brake", "b"),
        ("rail", "c"), ("rail_reddot", "cr"), ("rail_holo", "ch"), ("rail_acog", "ca"), ("rail_reap", "ci"),
    ];

    /// <summary>Their optics have pictures of their own.</summary>
    static readonly string[] launchers = ["rpg7", "urgi"];

    static bool Takes(LXWeaponDef weapon, string fitting) =>
        (fitting != "1p29" || weapon.Id.StartsWith("ak", StringComparison.Ordinal))
        && (!fitting.StartsWith("rail", StringComparison.Ordinal) || weapon.SideRailed)
        && (!weapon.Pistol || fitting is "bare" or "sil");

    static readonly Vector3 studioPlace = new(0, -960, 0), closeUpPlace = new(0, -980, 0);

    /// <summary>A wall of one colour, one lamp, and a camera that only draws when it is asked.</summary>
    static Camera Stage(string name, Vector3 place, Quaternion light, float strength)
    {
        var stage = new Node(name) { Position = place };
        // its own sun: the one outside goes on shining there
        var sun = new Node("l", stage) { Rotation = light }.Add(new Light { Kind = LightKind.Sun, Intensity = strength, Enabled = false });
        return new Node("cam", stage).Add(new Camera
        {
            Clear = CameraClear.Color,
            Background = new Color(0.55f, 0.6f, 0.65f),
            Enabled = false,
            FieldOfView = 24,
            Near = Nearest,
            Far = 10,
            Layers = 1u << LXLayers.Icons,
            Surroundings = new Surroundings { Sun = sun, AmbientSky = new(0.8f, 0.82f, 0.85f) },
        });
    }

    static Node Dressed(Camera eye, LXWeaponDef weapon, string letters)
    {
        var model = new Node(weapon.Id, eye.Node.Parent);
        var what = $"arme {weapon.Id} {letters}";
        Try(what, () =>
        {
            LXWeaponModel.Build(model, weapon.Kit is { Measured: true } kit ? kit : null);
            LXMods.Dress(model, weapon, letters);
        });
        foreach (var part in model.GetAllBelow<VisibleComponent>()) part.Node.Layer = LXLayers.Icons;
        return model;
    }

    // ---- the whole catalogue ----

    public static IEnumerator WeaponShots() => WeaponShots(LXWeaponList.All);

    internal static IEnumerator WeaponShots(IEnumerable<LXWeaponDef> weapons)
    {
        var eye = Stage("LX weapon stage", studioPlace, Rotations.Euler(30, -95, 0), 1.3f);
        var count = 0;
        eye.Node.Parent!.Keep();
        foreach (var weapon in weapons.Where(static weapon => !launchers.Contains(weapon.Id)))
            foreach (var (name, letters) in fittings)
            {
                if (!Takes(weapon, name)) continue;
                var model = Dressed(eye, weapon, letters);
                var room = Bounds.Around(model.Position, default);
                foreach (var part in model.GetAllBelow<VisibleComponent>()) room.Add(part.WorldBounds);
                var away = MathF.Max(room.Size.Length(), 0.3f);
                yield return From(eye, room.Centre + new Vector3(2.3f, 0.25f, 0) * away, room.Centre, $"arme_{weapon.Id}_{name}");
                count++;
                model.Destroy();
            }
        eye.Node.Parent!.Destroy();
        Log.Info($"[LX] armes : {count} images");
    }

    // ---- two rifles from near, with what is mounted on them ----

    /// <param name="Holder">Metres along the weapon that its second picture looks at; 0: the other side, from as far.</param>
    readonly record struct CloseUp(string Weapon, string Name, string Letters, float Holder);

    static readonly CloseUp[] closeUps = [new("ak12", "ak12_reddot_grip", "rg", 0.42f), new("ak12", "ak12_acog", "a", 0.15f),
        new("ak74p", "ak74p_1p29", "p", 0), new("ak74p", "ak74p_aimpoint", "k", 0)];

    public static IEnumerator Ak12Shots()
    {
        if (LXWeaponList.Get("ak12") == null)
        {
            Log.Info("[LX] capture : AK-12 absente");
            yield break;
        }
        var eye = Stage("LX ak12 stage", closeUpPlace, Rotations.Euler(40, 60, 0), 1.2f);
        foreach (var one in closeUps)
        {
            if (LXWeaponList.Get(one.Weapon) is not { } weapon) break;
            var model = Dressed(eye, weapon, one.Letters);
            var middle = model.Position + new Vector3(0, 0.04f, 0.3f);
            eye.FieldOfView = 26;
            if (one.Holder == 0)
            {
                yield return From(eye, middle + new Vector3(1.6f, 0.2f, 0), middle, one.Name + "_right");
                yield return From(eye, middle + new Vector3(-1.6f, 0.2f, 0), middle, one.Name + "_left");
            }
            else
            {
                yield return From(eye, middle + new Vector3(1.9f, 0, 0), middle, one.Name + "_0");
                eye.FieldOfView = 16;
                yield return From(eye, middle + new Vector3(0.9f, 0.05f, 0), model.Position + new Vector3(0, 0.05f, one.Holder),
                    one.Name + "_1");
            }
            model.Destroy();
        }
        eye.Node.Parent!.Destroy();
    }
}
