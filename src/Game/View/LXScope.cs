namespace Lorvex;

/// <summary>
/// The eyepiece of a magnifying sight: while its owner looks into it, it shows what a camera before its front lens sees. The
/// magnification lies in the glass; beside it he sees with his own eye.
/// </summary>
[Order(LXOrder.Lenses)]
public sealed class LXScope : Component
{
    /// <summary>The nearest that a lens is looked into, in metres.</summary>
    const float ShortestRelief = 0.03f;

    /// <summary>Metres: what one looks at lies so far behind the rear lens, or both would be one plane.</summary>
    internal const float Behind = 0.004f;

    /// <summary>Its camera stands so far before the front lens and the muzzle.</summary>
    const float Ahead = 0.03f;

    // Pixels along a side: on phones from the weakest on; on desktops, and where players want the best.
    static readonly int[] phoneSides = [320, 384, 512, 512];
    const int Side = 512;
    const int BestSide = 1024;

    static int PhoneTier => LXPerfMode.Boost ? 0 : LXPerfMode.Tier;

    static int ImageSide => Device.Mobile ? phoneSides[PhoneTier] : LXPerfMode.Tier >= 3 ? BestSide : Side;

    sealed class Memory
    {
        public Camera? ActiveView;
        public LXScope? LookedThrough;
    }

    static Memory Now => Scenes.Own<Memory>();

    /// <summary>The lens camera that draws in this frame, if there is one.</summary>
    public static Camera? ActiveView
    {
        get => Now.ActiveView;
        set => Now.ActiveView = value;
    }

    /// <summary>How many times nearer the player sees soldiers now: they must move as smoothly as that.</summary>
    internal static float Nearer => Now.LookedThrough is { Live: true, Zoom: > 1 } lens && lens ? lens.Zoom : 1;

    public LXGun Rifle = null!;

    /// <summary>What it sits on; the lenses are told in its space.</summary>
    public Node Weapon = null!;

    public Vector3 LensRear, LensFront;
    public float Radius, EyeRelief, Zoom = 1;

    /// <summary>It shows warmth.</summary>
    public bool Thermal;

    public bool Live { get; private set; }

    Material glass = null!;
    MeshRenderer disc = null!;
    Camera? view;

    /// <summary>A lens for an optic that is fixed to a weapon, sized by its model.</summary>
    public static LXScope? Fit(Node? root, LXGun rifle, Node frame, float zoom, bool thermal)
    {
        if (!root) return null;
        var size = root!.GetBelow<MeshRenderer>(inactive: true)?.Mesh?.Bounds.Size ?? new(0.04f, 0.04f, 0.14f);
        var length = Math.Clamp(size.Z, 0.08f, 0.2f);
        var radius = Math.Clamp(0.32f * MathF.Min(size.X, size.Y), 0.012f, 0.026f);
        var rear = root.LocalPosition;
        return Make(root, new(0, 0, -Behind), rifle, frame, rear, rear + new Vector3(0, 0, length), radius, 0.075f, zoom, thermal);
    }

    public static LXScope Make(Node parent, Vector3 at, LXGun rifle, Node frame, Vector3 rear, Vector3 front, float radius, float relief,
        float zoom, bool thermal)
    {
        // its square is a little wider than the glass
        var lens = new Node("Scope lens", parent) { LocalPosition = at, LocalScale = new(2.04f * radius) }.Add(new LXScope
        {
            Rifle = rifle,
            Weapon = frame,
            LensRear = rear,
            LensFront = front,
            Radius = radius,
            EyeRelief = relief,
            Zoom = zoom,
            Thermal = thermal,
            glass = new Material("Lorvex/Scope"),
        });
        lens.disc = lens.Node.Add(new MeshRenderer { Mesh = Shapes.Quad, Material = lens.glass, Held = true, Shadows = ShadowMode.Off });
        return lens;
    }

    protected override void Late()
    {
        var live = LXVaskView.Now.Looking && LXVaskView.Now.Owns(Rifle);
        disc.Enabled = live;
        glass.Set("_Style", Thermal ? 1 : 0);
        if (live != Live)
        {
            Live = live;
            glass.Set("_Live", live ? 1 : 0);
            if (!live) Rest();
        }
        if (!live) return;
        Now.LookedThrough = this;
        if (LXVaskView.Now.Eye is { } eye) See(eye);
    }

    void See(Camera eye)
    {
        if (!view) view = new Node("LX scope camera").Add(new Camera { Enabled = false });
        var image = view!.Target;
        var side = ImageSide;
        if (!image || image!.Width != side)
        {
            image?.Destroy();
            glass.Set("_ScopeTex", image = new Picture(side, side));
        }
        view.CopyFrom(eye);
        view.Target = image;
        view.Viewport = new(0, 0, 1, 1);
        view.Aspect = 1;
        view.Depth = eye.Depth - 1;
        view.Near = 0.02f;
        view.HeldFieldOfView = 0;
        view.FieldOfView = FieldOfView;
        view.Replacement = Thermal || LXNvg.Lowered ? Shader.Find("Hidden/Lorvex/Thermal") : null;
        if (Thermal)
        {
            view.Clear = CameraClear.Color;
            view.Background = new Color(0.02f, 0.02f, 0.02f);
        }
        if (Device.Mobile) Lighten(view, eye);
        view.Enabled = true;
        Now.ActiveView = view;

        // before the muzzle, but not behind a wall that stands there
        var from = eye.Node.Position;
        var at = Weapon.PointToWorld(LensFront with { Z = MathF.Max(LensFront.Z, Rifle.MuzzleLocal.Z) + Ahead });
        const uint unsolid = 1u << 2 | 1u << 8;
        var way = at - from;
        if (Physics.Ray(from, way, way.Length(), out var wall, ~unsolid)) at = wall.Point - way.Normalised * 0.04f;
        view.Node.SetPose(at, LXVaskView.Now.Carrying.Pointing);

        var seen = Weapon.PointToLocal(from) - LensRear;
        var wide = 2 * MathF.Max(Radius, 0.002f);
        glass.Set("_Eye", new Vector4(seen.X / wide, seen.Y / wide, (-seen.Z - EyeRelief) / MathF.Max(EyeRelief, ShortestRelief), 0));
    }

    /// <summary>
    /// Degrees that the glass shows: as many times fewer than it fills as it magnifies. On the screen it is larger, for weapons are seen in
    /// a narrower view than the world.
    /// </summary>
    float FieldOfView
    {
        get
        {
            var relief = MathF.Max(EyeRelief, ShortestRelief);
            var shown = MathF.Tan(MathF.Atan(Radius / relief) / MathF.Max(Zoom, 1));
            var larger = relief / (relief - Behind) / LXVaskView.Now.Near.Narrower;
            return 2 * MathF.Atan(larger * shown) * Angles.ToDegrees;
        }
    }

    /// <summary>
    /// Where on his screen a player sees a place, and how far away: on the magnified picture, if it is there. What the glass hides counts
    /// as behind him.
    /// </summary>
    public static Vector3 OnScreen(Camera eye, Vector3 place)
    {
        var plain = eye.WorldToScreen(place);
        if (LXVaskView.Now.Weapon.Glass is not { view: { } inside } glass || LXVaskView.Now.Eye != eye) return LXBodycam.OnScreen(plain);
        var at = eye.Node.PointToLocal(glass.Node.Position);
        var area = eye.PixelViewport;
        var perMetre = area.W / (2 * MathF.Tan(eye.HeldFieldOfView / 2 * Angles.ToRadians) * at.Z);
        var middle = new Vector2(area.X + area.Z / 2, area.Y + area.W / 2) + perMetre * new Vector2(at.X, at.Y);
        var reach = perMetre * glass.Radius;
        var seen = inside.WorldToScreen(place);
        var off = (new Vector2(seen.X, seen.Y) / inside.PixelViewport.W * 2 - Vector2.One) * reach;
        // a name stands over its man's head, and he may fill the glass
        var rim = 0.88f * MathF.Sqrt(MathF.Max(reach * reach - off.X * off.X, 0));
        if (off.Y > rim && off.Y < rim + reach) off.Y = rim;
        if (seen.Z > 0 && off.Length() < reach) return LXBodycam.OnScreen(new(middle + off, seen.Z));
        return Vector2.Distance(new(plain.X, plain.Y), middle) < reach ? plain with { Z = -1 } : LXBodycam.OnScreen(plain);
    }

    /// <summary>Weak phones draw the world twice while one aims: the second time without shadows, as far as men are seen.</summary>
    static void Lighten(Camera view, Camera eye)
    {
        const float Man = 1.8f;
        const float Pixels = 1.5f;
        const float Least = 450;
        view.Multisampled = PhoneTier > 2;
        if (PhoneTier > 1) return;
        view.ShadowDistance = 0;
        var seen = Window.Height * Man / (2 * Pixels * MathF.Tan(eye.FieldOfView / 2 * Angles.ToRadians));
        view.Far = MathF.Min(eye.Far, MathF.Max(Least, seen));
    }

    void Rest()
    {
        if (!view) return;
        view.Enabled = false;
        var now = Now;
        if (now.ActiveView == view) now.ActiveView = null;
    }

    protected override void SwitchedOff()
    {
        Live = false;
        Rest();
    }

    protected override void Destroyed()
    {
        if (!view) return;
        var image = view.Target;
        view.Node.Destroy();
        image?.Destroy();
    }
}

/// <summary>The scope that a weapon was built with: its magnification can be turned.</summary>
[Order(LXOrder.Telescopes)]
public sealed class LXBuiltinScope : Component
{
    /// <summary>One notch of the wheel.</summary>
    const float Notch = 1.2f;

    /// <summary>How many times larger he sees things just now.</summary>
    public static float Magnifying
    {
        get => Now.Magnifying;
        set => Now.Magnifying = value;
    }

    sealed class Memory
    {
        public float Magnifying = 1;

        public LXBuiltinScope? Looking;
    }

    static Memory Now => Scenes.Own<Memory>();

    public LXGun Rifle = null!;
    public LXScope Lens = null!;

    /// <summary>Of the weapon that the player sees, if it has one.</summary>
    public static LXBuiltinScope? Of(LXGun? gun) => LXVaskView.Now.Frame(gun)?.GetBelow<LXBuiltinScope>();

    public bool Live => Lens && Lens.Live;
    public float Zoom => Lens ? Lens.Zoom : 1;

    public static LXBuiltinScope? Fit(LXGun rifle, Node frame)
    {
        if (rifle.Kit is not { HasOptic: true } kit) return null;
        var weapon = rifle.Def;
        var lens = LXScope.Make(frame, kit.LensRear - LXScope.Behind * Vector3.UnitZ, rifle, frame, kit.LensRear, kit.LensFront,
            kit.LensRadius,
            weapon.EyeRelief > 0.01f ? weapon.EyeRelief : 0.075f, MathF.Max(weapon.MinZoom, 1), false);
        return lens.Node.Add(new LXBuiltinScope { Rifle = rifle, Lens = lens });
    }

    public void ChangeZoom(float steps)
    {
        var least = MathF.Max(Rifle.Def.MinZoom, 1);
        Lens.Zoom = Math.Clamp(Lens.Zoom * MathF.Pow(Notch, steps), least, MathF.Max(Rifle.Def.MaxZoom, least));
    }

    protected override void Late()
    {
        var now = Now;
        if (Live)
        {
            now.Magnifying = MathF.Max(Zoom, 1);
            now.Looking = this;
        }
        else LookUp();
    }

    protected override void SwitchedOff() => LookUp();

    void LookUp()
    {
        var now = Now;
        if (now.Looking == this)
        {
            now.Magnifying = 1;
            now.Looking = null;
        }
    }
}
