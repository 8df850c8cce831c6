using System.Collections;

namespace Lorvex.Stages;

/// <summary>
/// Every weapon in a frame of its own: from the side, all at one scale; over the sights; half from the front.
/// <c>-lxshow akm,m4a1</c>: those alone, larger.
/// </summary>
public sealed class ArmouryStage : Stage
{
    /// <summary>Metres between weapons, so that nobody gets into another's frame.</summary>
    const float Apart = 30;

    // How far the aiming eye is behind the rear sight, and behind a pistol's.
    const float EyeRelief = 0.06f;
    const float ArmsLength = 0.35f;

    static readonly Color background = new(0.5f, 0.51f, 0.5f);

    readonly List<(LXWeaponDef Weapon, LXWeaponKit Kit, Camera Eye, Bounds Room)> shown = [];

    readonly List<Node> labels = [], magazines = [];
    Light sun = null!;

    public override string Shows => "all weapons at one scale, over their sights, and half from the front; -lxshow akm,m4a1: only those";

    public override void Build()
    {
        sun = new Node("sun") { Rotation = Rotations.Euler(42, -58, 0) }.Add(new Light
        {
            Kind = LightKind.Sun,
            Color = new Color(1, 0.92f, 0.82f),
            Intensity = 1.9f,
            Shadows = true,
        });

        // what no frame covers
        new Node("paper").Add(new Camera { Clear = CameraClear.Color, Background = background, Layers = 0, Depth = -1 });

        var asked = Switches.Text("-lxshow")?.Split(',');
        foreach (var weapon in LXWeaponList.All.Where(weapon => asked?.Contains(weapon.Id) ?? true))
        {
            if (Resources.Get<Model>(weapon.KitPath) is not { } model)
            {
                Check(false, $"{weapon.Id} is missing");
                continue;
            }
            var node = model.Spawn();
            if (node.Find("Magazine") is { } magazine) magazines.Add(magazine);
            var room = Bounds.None;
            foreach (var renderer in node.GetAllBelow<MeshRenderer>()) room.Add(renderer.WorldBounds);
            node.Position = new Vector3(shown.Count * Apart, 0, 0);

            var eye = new Node("eye").Add(new Camera
            {
                Clear = CameraClear.Color,
                Background = background,
                Near = 0.01f,
                Far = 8,
            });
            shown.Add((weapon, new LXWeaponKit(model), eye, room));
        }
        FromTheSide();
    }

    /// <summary>The screen in equal frames.</summary>
    void Divide(int columns)
    {
        columns = Math.Min(columns, (int)MathF.Ceiling(MathF.Sqrt(shown.Count)));
        var rows = (shown.Count + columns - 1) / columns;
        for (var i = 0; i < shown.Count; i++)
            shown[i].Eye.Viewport = new Vector4((float)(i % columns) / columns, 1 - (i / columns + 1f) / rows, 1f / columns, 1f / rows);
    }

    void Look(int i, Vector3 from, Vector3 to, float lens)
    {
        var eye = shown[i].Eye;
        var at = new Vector3(i * Apart, 0, 0);
        eye.Orthographic = false;
        eye.FieldOfView = lens;
        eye.Node.SetPose(at + from, Rotations.Look(to - from));
    }

    void FromTheSide()
    {
        Divide(5);
        // the longest fills its frame
        var widest = shown.Max(one => one.Room.Size.Z) * 1.04f;
        for (var i = 0; i < shown.Count; i++)
        {
            var (weapon, _, eye, room) = shown[i];
            Look(i, room.Centre + new Vector3(3, 0, 0), room.Centre, 0);
            eye.Orthographic = true;
            eye.OrthographicSize = widest / 2 / (eye.PixelViewport.Z / eye.PixelViewport.W);
            var words = new Node("words").Add(new TextRenderer
            {
                Text = weapon.Name,
                Size = eye.OrthographicSize * 0.22f,
                Color = new Color(0.93f, 0.9f, 0.82f),
            });
            words.Node.SetPose(eye.Node.Position + new Vector3(-1, eye.OrthographicSize * 0.85f, 0), eye.Node.Rotation);
            labels.Add(words.Node);
        }
    }

    void OverTheSights()
    {
        foreach (var label in labels) label.Active = false;
        Divide(6);
        for (var i = 0; i < shown.Count; i++)
        {
            var (weapon, kit, _, _) = shown[i];
            var rear = kit.RearSight;
            var ahead = Vector3.Normalize(kit.FrontSight - kit.RearSight);
            Look(i, rear - ahead * (weapon.Class == LXWeaponClass.Pistol ? ArmsLength : EyeRelief), rear + ahead,
                weapon.Class == LXWeaponClass.Pistol ? 24 : 40);
        }
    }

    void HalfFromTheFront()
    {
        Divide(6);
        for (var i = 0; i < shown.Count; i++)
        {
            var room = shown[i].Room;
            Look(i, room.Centre + new Vector3(0.75f, 0.32f, 0.6f) * (room.Size.Z * 1.3f + 0.1f), room.Centre, 34);
        }
    }

    public override IEnumerator Play()
    {
        yield return Picture("side");
        OverTheSights();
        yield return Picture("sights");
        HalfFromTheFront();
        yield return Picture("corner");
        if (Switches.Text("-lxshow") != null)
            foreach (var (name, from, to) in new[] { ("close", new Vector3(0.3f, 0.17f, 0.24f), new Vector3(0, 0.04f, 0.07f)),
                ("left", new Vector3(-0.4f, 0.25f, 0.0f), new Vector3(0, 0.04f, 0.12f)),
                ("hip", new Vector3(-0.13f, 0.2f, -0.24f), new Vector3(-0.08f, 0.08f, 0.5f)) })
            {
                // pistols fill their frame too
                for (var i = 0; i < shown.Count; i++) Look(i, from, to, MathF.Min(55, 18 + 60 * shown[i].Room.Size.Z));
                yield return Picture(name);
            }
        if (Switches.Text("-lxshow") != null)
        {
            // turned over, without a magazine
            foreach (var magazine in magazines) magazine.Active = false;
            sun.Node.Rotation = Rotations.Euler(-50, 50, 0);
            for (var i = 0; i < shown.Count; i++) Look(i, new Vector3(-0.13f, -0.30f, 0.04f), new Vector3(0, 0.02f, 0.08f), 38);
            yield return Picture("empty");
        }
        Result =
            $"{shown.Count} weapons, "
            + $"{shown.Sum(one => one.Kit.Pieces.Sum(piece => piece.Mesh.Parts.Sum(part => part.Length))) / 3 / Math.Max(shown.Count, 1)} "
            + "triangles on average";
    }
}
