namespace Lorvex;

/// <summary>The player's soldier before a mirror: he turns slowly in a small studio, far below everything else.</summary>
public static class LXPreview
{
    const int Width = 560, Height = 960;

    static readonly Vector3 place = new(0, -900, 0);

    /// <summary>Degrees a second, and how far to each side.</summary>
    const float Pace = 28, Swing = 60;

    /// <summary>Degrees; NaN: he turns by himself.</summary>
    public static float Yaw = float.NaN;

    static Node? man;
    static Rig? rig;
    static Camera? eye;
    static Picture? picture;
    static (int Side, int Version, string? TryKey, int TryVal) shown;
    static int drawn;

    /// <summary>In the look that he has put together for this side, with whatever he tries on.</summary>
    /// <param name="weapon">What he holds; else his hands hang.</param>
    public static void Draw(Rect room, int side, LXWeaponDef? weapon = null)
    {
        if (Engine.Headless || !LXWardrobe.Open()) return;
        if (drawn != Time.FrameCount)
        {
            drawn = Time.FrameCount;
            Dress(side);
            Stand(180 + (float.IsNaN(Yaw) ? Swing * MathF.Sin((float)(Time.Unscaled * Pace % 360) * Angles.ToRadians) : Yaw));
            Arm(weapon);
            eye!.Draw(picture!);
        }
        var wide = MathF.Min(room.Width, room.Height * Width / Height);
        Gui.Fill(room, new Color(0.06f, 0.07f, 0.06f, 0.85f));
        Gui.Draw(new Rect(room.X + (room.Width - wide) / 2, room.Y + (room.Height - wide * Height / Width) / 2, wide,
            wide * Height / Width), picture!);
    }

    /// <summary>
    /// For unattended runs: his picture at the end of this frame; at 180 degrees he looks at who looks at him. False if there
    /// are no clothes.
    /// </summary>
    public static bool TestShot(int side, float yaw, string file)
    {
        if (Engine.Headless || !LXWardrobe.Open()) return false;
        Dress(side);
        Stand(yaw);
        Arm(null);
        Pictures.Save(eye!, file, Width, Height, quality: 88);
        return true;
    }

    static void Stand(float yaw)
    {
        man!.Rotation = Rotations.Euler(0, yaw, 0);
        rig!.Pose(Resources.Get<Clip>("Lorvex/Anims/idle_straight") ?? new Clip(), Time.Unscaled);
    }

    static void Dress(int side)
    {
        var look = LXLook.PreviewLook(side);
        var now = (side, LXLook.Version, LXLook.TryKey, LXLook.TryVal);
        if (man && shown == now) return;
        if (!man) Build();
        LXWardrobe.Wear(man!, new Attire(side, look, Tape.Of(side, look)));
        foreach (var piece in man!.GetAllBelow<SkinnedRenderer>()) piece.Node.Layer = LXLayers.Portraits;
        shown = now;
    }

    // ---- what he holds ----

    static readonly string[] armBones = ["Arm", "ForeArm", "Hand"], fingerNames = ["Index", "Middle", "Ring", "Pinky"];

    /// <summary>Across the chest, the muzzle low: metres from between his feet, and degrees.</summary>
    static readonly Vector3 gripAt = new(0.13f, 1.1f, 0.27f);

    static readonly Quaternion carried = Rotations.Euler(54, -56, 0);

    static Node? rifle;
    static LXWeaponDef? armed;

    static void Arm(LXWeaponDef? weapon)
    {
        if (armed != weapon || !rifle)
        {
            if (rifle) rifle!.Destroy();
            (rifle, armed) = (new Node("rifle", man), weapon);
            rifle.SetLocalPose(gripAt, carried);
            if (weapon != null) LXWeaponModel.Build(rifle, weapon.Kit);
            foreach (var piece in rifle.GetAllBelow<MeshRenderer>()) piece.Node.Layer = LXLayers.Portraits;
        }
        if (weapon == null) return;
        // it breathes with him
        rifle!.LocalPosition = gripAt + Vector3.UnitY * (rig!["Spine2"]!.Position.Y - man!.Position.Y - chestHeight);
        for (var side = 0; side < 2; side++)
        {
            var name = side == 0 ? "Left" : "Right";
            Node[] arm = [.. armBones.Select(bone => rig[name + bone]!)];
            var (wrist, turn) = LXSkin.Holding(arm, side, rifle, weapon.Kit?.Support ?? default, small: false);
            LXSkin.Reach(arm, wrist, turn);
            foreach (var finger in fingerNames)
                for (var joint = 1; joint <= 3; joint++)
                    rig[$"{name}Hand{finger}{joint}"]!.LocalRotation = LXSkin.Finger(side, LXSkin.Fist);
        }
    }

    static float chestHeight;

    static void Build()
    {
        man = LXWardrobe.Nobody("Lorvex preview soldier");
        man.Position = place;
        rig = new Rig(man);
        chestHeight = rig["Spine2"]!.Position.Y - place.Y;
        if (!picture) picture = (Picture)new Picture(Width, Height).Keep();

        eye = new Node("LX mirror").Add<Camera>();
        (eye.Layers, eye.Clear, eye.Background, eye.Enabled) =
            (1u << LXLayers.Portraits, CameraClear.Color, new Color(0.075f, 0.085f, 0.07f), false);
        (eye.FieldOfView, eye.Near, eye.Far, eye.Depth) = (24, 0.1f, 20, -100);
        var from = place + new Vector3(0, 1.15f, -4.7f);
        eye.Node.SetPose(from, Rotations.Look(place + new Vector3(0, 0.93f, 0) - from));
        eye.Surroundings = new Surroundings { AmbientSky = new(0.50f, 0.52f, 0.55f), AmbientMiddle = new(0.40f, 0.40f, 0.40f),
            AmbientGround = new(0.22f, 0.21f, 0.19f) };
        foreach (var (at, strength) in new[] { (new Vector3(1.8f, 2.6f, -2.4f), 5f), (new Vector3(-2.4f, 1.8f, 1.6f), 3.5f) })
        {
            var lamp = new Node("lamp", eye.Node).Add<Light>();
            (lamp.Kind, lamp.Layers, lamp.Intensity, lamp.Range) = (LightKind.Point, 1u << LXLayers.Portraits, strength, 8);
            lamp.Node.Position = place + at;
        }
    }
}
