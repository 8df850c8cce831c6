namespace Lorvex;

/// <summary>What one looks at in the armory, on a small stage of its own: it turns slowly, or by one's hand.</summary>
static class LXShowcase
{
    const int Wide = 960;
    const int High = 600;

    // Metres that anything is shown long, and high, at most; degrees a second; degrees that it can be tilted.
    const float Size = 1.3f;
    const float Tall = 0.72f;
    const float Pace = 18;
    const float Lowest = -40;
    const float Highest = 50;

    // Degrees: a weapon shows its side first, its muzzle a little toward the buyer.
    const float Sideways = 90;

    static readonly Vector3 place = new(0, -960, 0);

    static readonly (Vector3 At, float Strength)[] lamps =
        [(new(1.2f, 1.4f, -1.4f), 2.6f), (new(-1.5f, 0.4f, -0.8f), 1.8f), (new(0, 1, 1.5f), 2)];

    static Node? stage, model;
    static Camera? eye;
    static Picture? picture;
    static string shown = "";
    static float yaw = 30, pitch = 8;
    static int drawn;

    /// <param name="side">Whose cloth it is made of.</param>
    public static void Draw(Rect room, LXCatalog.Item item, int side)
    {
        if (Engine.Headless || Gui.Pass != GuiPass.Repaint) return;
        if (drawn != Time.FrameCount)
        {
            drawn = Time.FrameCount;
            Put(item, side);
            Turn(room);
            eye!.Draw(picture!);
        }
        Gui.DrawFitted(room, picture!, Color.White);
    }

    static void Turn(Rect room)
    {
        var holds = LXTouch.GetMouseButton(0) && room.Contains(Gui.Pointer);
        yaw += holds ? -6 * LXTouch.GetAxis("Mouse X") : Pace * MathF.Min(Time.UnscaledDelta, 0.1f);
        if (holds) pitch = Math.Clamp(pitch + 3 * LXTouch.GetAxis("Mouse Y"), Lowest, Highest);
        stage!.Rotation = Rotations.Euler(pitch, yaw, 0);
    }

    static void Put(LXCatalog.Item item, int side)
    {
        if (!stage) Build();
        var weapon = LXWeaponList.Get(item.Weapon);
        var key = weapon == null ? item.Id + side : weapon.Id + LXMods.Mounted(weapon.Id);
        if (key == shown && model) return;
        shown = key;
        if (model) model!.DestroyNow();
        stage!.Rotation = Quaternion.Identity;
        stage.LocalScale = Vector3.One;
        model = new Node("model", stage);
        if (weapon != null)
        {
            model.LocalRotation = Rotations.Euler(0, Sideways, 0);
            LXWeaponModel.Build(model, weapon.Kit);
            LXMods.Dress(model, weapon, LXMods.Mounted(weapon.Id));
        }
        else item.Show?.Invoke(model, side);

        var seen = Bounds.None;
        foreach (var part in model.GetAllBelow<VisibleComponent>(inactive: true))
        {
            part.Node.Layer = LXLayers.Portraits;
            seen.Add(part.WorldBounds);
        }
        if (seen.Empty) return;
        model.Position += place - seen.Centre;
        stage.LocalScale = new(MathF.Min(Size / MathF.Max(seen.Size.X, seen.Size.Z), Tall / seen.Size.Y));
    }

    static void Build()
    {
        stage = new Node("LX showcase") { Position = place }.Keep();
        if (!picture) picture = (Picture)new Picture(Wide, High).Keep();
        eye = new Node("LX showcase eye") { Position = place + new Vector3(0, 0.05f, -1.6f) }.Keep().Add<Camera>();
        eye.Layers = 1u << LXLayers.Portraits;
        eye.Clear = CameraClear.Color;
        eye.Background = new(0.1f, 0.11f, 0.1f, 0);
        eye.Enabled = false;
        eye.FieldOfView = 36;
        eye.Near = 0.05f;
        eye.Far = 8;
        eye.Surroundings = new Surroundings { AmbientSky = new(0.55f, 0.57f, 0.6f), AmbientMiddle = new(0.42f, 0.42f, 0.42f),
            AmbientGround = new(0.25f, 0.24f, 0.22f) };
        foreach (var (at, strength) in lamps)
        {
            var lamp = new Node("lamp", eye.Node) { Position = place + at }.Add<Light>();
            lamp.Layers = 1u << LXLayers.Portraits;
            lamp.Intensity = strength;
            lamp.Range = 6;
        }
    }
}
