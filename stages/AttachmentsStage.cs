using System.Collections;

namespace Lorvex.Stages;

/// <summary>
/// All that can be fixed to rifles and pistols, on each weapon that takes it: from the side, and as the eye sees it through the sight.
/// <c>-lxshow akm,m4a1</c>: those alone, larger. <c>-lxmods ral</c>: all of these letters at once.
/// </summary>
public sealed class AttachmentsStage : Stage
{
    /// <summary>Metres between weapons, so that nobody gets into another's frame.</summary>
    const float Apart = 30;

    // Metres that the eye is behind a sight, that a foot may stand off what it is fixed to, and
    // that must be free around the line of sight.
    const float EyeRelief = 0.09f;
    const float WidestGap = 0.006f;
    const float Free = 0.004f;

    static readonly Color background = new(0.5f, 0.51f, 0.5f);

    readonly List<(LXWeaponDef Weapon, Node Model, Camera Eye)> shown = [];
    float widest;

    public override string Shows =>
        "every sight, silencer, brake, grip and lamp on the weapons that take it, and the view through the sights";

    public override void Build()
    {
        new Node("sun") { Rotation = Rotations.Euler(42, -58, 0) }.Add(new Light
        {
            Kind = LightKind.Sun,
            Color = new Color(1, 0.92f, 0.82f),
            Intensity = 2.2f,
        });
        new Node("paper").Add(new Camera { Clear = CameraClear.Color, Background = background, Layers = 0, Depth = -1 });

        var asked = Switches.Text("-lxshow")?.Split(',');
        foreach (var weapon in LXWeaponList.All.Where(weapon => asked?.Contains(weapon.Id)
            ?? weapon is { Launcher: false, Sight: not LXSight.Scope }))
        {
            var model = new Node(weapon.Id) { Position = new(shown.Count * Apart, 0, 0) };
            LXWeaponModel.Build(model, weapon.Kit);
            model.Child("Receiver")!.Add<MeshCollider>();
            var eye = new Node("eye").Add(new Camera
            {
                Clear = CameraClear.Color,
                Background = background,
                Near = 0.01f,
                Far = 8,
            });
            shown.Add((weapon, model, eye));
        }
        var columns = (int)MathF.Ceiling(MathF.Sqrt(shown.Count * 0.8f));
        var rows = (shown.Count + columns - 1) / columns;
        foreach (var (i, one) in shown.Index())
            one.Eye.Viewport = new Vector4(i % columns / (float)columns, 1 - (i / columns + 1f) / rows, 1f / columns, 1f / rows);
        Sideways();
    }

    public override IEnumerator Play()
    {
        if (Switches.Text("-lxmods") is { } letters)
        {
            yield return Look("all", letters);
            yield break;
        }
        foreach (var sight in LXAttachment.All.Where(static one => one.On == LXAttachment.Spot.Top))
            yield return Look(sight.Node["LX ".Length..], sight.Letter.ToString());
        yield return Look("silencer, grip and lamp", "sgl", through: false);
        yield return Look("brake and shining lamp", "blL", through: false);
        Result = $"{shown.Count} weapons, widest gap below a sight {widest * 1000:0.0} mm";
    }

    IEnumerator Look(string name, string letters, bool through = true)
    {
        foreach (var (weapon, model, _) in shown)
        {
            LXMods.Dress(model, weapon, letters);
            model.Child("Receiver")!.Get<MeshCollider>()!.Mesh = model.Child("Receiver")!.Get<MeshRenderer>()!.Mesh;
        }
        yield return null;
        Sideways();
        yield return Picture(name);
        if (!through) yield break;
        foreach (var (weapon, model, eye) in shown)
        {
            var sight = model.Children.ToArray().FirstOrDefault(part => part && LXAttachment.Of(part) is { On: LXAttachment.Spot.Top });
            eye.Enabled = sight != null;
            if (sight == null) continue;
            eye.Orthographic = false;
            eye.FieldOfView = 34;
            eye.Node.SetPose(sight.Position - EyeRelief * Vector3.UnitZ, Quaternion.Identity);
            Measure(weapon, model, sight);
        }
        yield return Picture(name + ", through it");
        foreach (var one in shown) one.Eye.Enabled = true;
    }

    /// <summary>Rays tell what the eye would: does it float, and is the way free?</summary>
    void Measure(LXWeaponDef weapon, Node model, Node sight)
    {
        foreach (var aside in new[] { new Vector2(0, 0), new(Free, 0), new(-Free, 0), new(0, -Free), new(0, Free) })
            Check(!Physics.Ray(sight.Position + new Vector3(aside, 0), Vector3.UnitZ, 2, out _),
                $"{weapon}: something stands in the line of {sight.Name}");
        // what hangs at the side of the receiver has its foot there
        if (model.Child("LX rail") != null || sight.Name == "LX 1p29") return;
        var body = Bounds.None;
        foreach (var renderer in sight.GetAllBelow<MeshRenderer>()) body.Add(renderer.WorldBounds);
        var nearest = float.MaxValue;
        for (var z = body.Min.Z; z < body.Max.Z; z += 0.002f)
            for (var x = -0.008f; x <= 0.008f; x += 0.004f)
                if (Physics.Ray(new Vector3(model.Position.X + x, body.Min.Y + 0.03f, z), -Vector3.UnitY, 0.2f, out var hit))
                    nearest = MathF.Min(nearest, MathF.Abs(body.Min.Y - hit.Point.Y));
        widest = MathF.Max(widest, nearest);
        Check(nearest < WidestGap, $"{weapon}: {sight.Name} stands {nearest * 1000:0.0} mm off");
    }

    void Sideways()
    {
        foreach (var (_, model, eye) in shown)
        {
            var room = Bounds.None;
            foreach (var renderer in model.GetAllBelow<MeshRenderer>()) room.Add(renderer.WorldBounds);
            eye.Orthographic = true;
            eye.OrthographicSize = MathF.Max(room.Size.Z * 0.52f / (eye.PixelViewport.Z / eye.PixelViewport.W), room.Size.Y * 0.52f);
            eye.Node.SetPose(room.Centre + new Vector3(3, 0, 0), Rotations.Look(-Vector3.UnitX));
        }
    }
}
