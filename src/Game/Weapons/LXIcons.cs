namespace Lorvex;

/// <summary>Small pictures for the screens: drawn ones by name, and each weapon as it looks from the side.</summary>
public static class LXIcons
{
    const int Width = 320;
    const int Height = 160;

    static readonly Dictionary<string, Texture?> weapons = [];

    public static Texture? Get(string name) => name == "" ? null : Resources.Get<Texture>("Lorvex/Icons/" + name);

    /// <summary>Made when it is first asked for.</summary>
    public static Texture? Weapon(string id)
    {
        if (weapons.TryGetValue(id, out var known)) return known;
        if (Engine.Headless || LXWeaponList.Get(id) is not { } weapon) return weapons[id] = null;
        try
        {
            return weapons[id] = Photograph(weapon);
        }
        catch (Exception error)
        {
            Log.Warn($"[LX] icône {id} : {error.Message}");
            return weapons[id] = null;
        }
    }

    static Picture Photograph(LXWeaponDef weapon)
    {
        // far below the battlefield, each in a place of its own
        var studio = new Node("LX icon " + weapon.Id) { Position = new(weapons.Count * 10, -800, 0), Layer = LXLayers.Icons };
        LXWeaponModel.Build(studio, weapon.Kit);
        var room = Bounds.None;
        foreach (var piece in studio.GetAllBelow<MeshRenderer>()) room.Add(piece.WorldBounds);

        var eye = new Node("eye", studio).Add(new Camera
        {
            Layers = 1u << LXLayers.Icons,
            Clear = CameraClear.Color,
            Background = Color.Clear,
            Orthographic = true,
            OrthographicSize = MathF.Max(room.Size.Y / 2 * 1.15f, room.Size.Z / 2 * 0.55f),
            Near = 0.1f,
            Far = 10,
            Depth = -100,
            Enabled = false,
        });
        eye.Node.SetPose(room.Centre + 3 * Vector3.UnitX, Rotations.Look(-Vector3.UnitX));
        new Node("lamp", studio) { Position = room.Centre + new Vector3(2, 1.5f, 0.5f) }
            .Add(new Light { Layers = 1u << LXLayers.Icons, Intensity = 3 });

        var picture = (Picture)new Picture(Width, Height).Keep();
        eye.Draw(picture);
        studio.Destroy();
        return picture;
    }
}
