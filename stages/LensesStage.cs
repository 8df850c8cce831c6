using System.Collections;

namespace Lorvex.Stages;

/// <summary>Many eyes in one frame, each with its own light, shaders and sharpness, none disturbing another.</summary>
public sealed partial class LensesStage : Stage
{
    const int Wide = 320;
    const int High = 180;
    const uint StudioLayer = 1 << 20;
    const uint LensLayer = 1 << 22;

    Playground ground = null!;
    Camera main = null!, scope = null!, recorder = null!;
    Picture recording = null!;
    Texture monitor = null!;
    MeshRenderer lens = null!;
    Node tube = null!;
    readonly List<Node> soldiers = [];

    public override string Shows =>
        "one frame with a scope, a scene of its own in the corner and a recording; then warmth, goggles and a helmet's camera; "
        + "all of it as other drivers need it, too";

    public override string[] Provokes => ["Lorvex/Nowhere", "is gone", "there is no model", "there is no texture"];

    public override void Build()
    {
        ground = new Playground(220, 2, (x, z) => (Perlin.Noise(x * 0.02f + 4, z * 0.02f + 9) - 0.5f) * 5);
        Resources.Need<Model>("Lorvex/Models/Village/house_brick_a").Spawn().SetPose(ground.On(9, 58), Rotations.Euler(0, 200, 0));
        var walk = Recruits.Move("walk_forward", onTheSpot: true);
        foreach (var (x, z, heading) in new[] { (-0.9f, 46f, 150f), (0.7f, 49, 205), (-5, 30, 100), (4, 26, 230), (7, 33, 190) })
        {
            var soldier = LXWardrobe.Make(soldiers.Count % 2);
            soldier.SetPose(ground.On(x, z), Rotations.Euler(0, heading, 0));
            new Rig(soldier).Pose(walk, soldiers.Count * 0.31f);
            soldiers.Add(soldier);
            var warm = new Overrides();
            warm.Set("_LXHeat", 1);
            foreach (var piece in soldier.GetAllBelow<SkinnedRenderer>()) piece.Overrides = warm;
        }

        main = ground.Eye.Camera;
        main.Layers &= ~StudioLayer;
        ground.Eye.Look(ground.On(0, 0) + new Vector3(0, 1.7f, 0), ground.On(0, 47) + new Vector3(0, 0.9f, 0), 55);
        BuildScope();
        BuildStudio();
        BuildRecording();
    }

    Camera EyeFor(string name)
    {
        var eye = new Node(name).Add<Camera>();
        eye.CopyFrom(main);
        eye.Layers &= ~(LensLayer | StudioLayer);
        eye.Depth = main.Depth - 1;
        return eye;
    }

    /// <summary>A disc as wide as a thumb, 7 cm from the eye; through it the same men are eight times as large.</summary>
    void BuildScope()
    {
        scope = EyeFor("scope");
        scope.FieldOfView = 4;
        scope.Aspect = 1;
        scope.Near = 0.3f;
        scope.Target = new Picture(384, 384);
        lens = new Node("lens", main.Node) { LocalPosition = new Vector3(-0.034f, 0.006f, 0.14f),
            LocalScale = new Vector3(0.048f) }.Add<MeshRenderer>();
        lens.Mesh = Shapes.Quad;
        lens.Shadows = ShadowMode.Off;
        lens.Held = true;
        lens.Node.Layer = 22;
        lens.Material = new Material("Lorvex/Scope");
        lens.Material.Set("_ScopeTex", scope.Target);
        lens.Material.Set("_Live", 1);
        lens.Material.Set("_Eye", new Vector4(0.02f, -0.03f, 0.1f, 0));

        tube = new Node("tube", main.Node) { LocalPosition = new Vector3(-0.034f, 0.006f, 0.141f), Layer = 22 };
        var steel = Playground.Paint(new Color(0.1f, 0.1f, 0.105f), 0.45f);
        for (var i = 0; i < 36; i++)
        {
            var piece = Playground.Show(new Node("rim", tube) { LocalRotation = Rotations.Euler(0, 0, i * 10) }, Shapes.Cube,
                new Vector3(0.0045f, 0.0026f, 0.05f), steel, new Vector3(0, 0.0245f, 0.024f));
            foreach (var renderer in piece.GetAllBelow<MeshRenderer>())
            {
                renderer.Held = true;
                renderer.Shadows = ShadowMode.Off;
                renderer.Node.Layer = 22;
            }
        }
    }

    /// <summary>Far below the ground, with lamps and air of its own.</summary>
    static void BuildStudio()
    {
        var studio = new Node("studio") { Position = new Vector3(0, -1000, 0) };
        var rifle = Resources.Need<Model>("Lorvex/Weapons/ak74n").Spawn(studio);
        rifle.LocalRotation = Rotations.Euler(0, 62, 0);
        foreach (var piece in rifle.GetAllBelow<MeshRenderer>()) piece.Node.Layer = 20;
        var eye = new Node("studio eye", studio) { LocalPosition = new Vector3(0, 0.12f, -1.25f),
            LocalRotation = Rotations.Euler(4, 0, 0) }.Add<Camera>();
        eye.Depth = 5;
        eye.Layers = StudioLayer;
        eye.FieldOfView = 38;
        eye.Viewport = new Vector4(0.73f, 0.68f, 0.25f, 0.28f);
        eye.Clear = CameraClear.Color;
        eye.Background = new Color(0.16f, 0.18f, 0.16f);
        new Node("studio sun", studio) { Rotation = Rotations.Euler(35, 40, 0) }.Add(new Light
        {
            Kind = LightKind.Sun,
            Intensity = 9,
            Layers = StudioLayer,
        });
        new Node("studio lamp", studio) { LocalPosition = new Vector3(-1, 1.4f, -1.2f) }.Add(new Light
        {
            Intensity = 9,
            Range = 5,
            Color = new Color(1, 0.92f, 0.8f),
            Layers = StudioLayer,
        });
        eye.Surroundings = new Surroundings { AmbientSky = new(0.5f, 0.52f, 0.55f), AmbientMiddle = new(0.36f, 0.36f, 0.37f),
            AmbientGround = new(0.2f, 0.2f, 0.2f) };
    }

    /// <summary>Another eye up a pole, read back without waiting, and shown on a monitor.</summary>
    void BuildRecording()
    {
        recorder = EyeFor("recorder");
        recorder.Target = recording = new Picture(Wide, High);
        recorder.FieldOfView = 96;
        recorder.Multisampled = false;
        recorder.Node.Position = ground.On(-11, 38) + new Vector3(0, 3.4f, 0);
        recorder.Node.Rotation = Rotations.Look(ground.On(1, 40) + Vector3.UnitY - recorder.Node.Position);
        monitor = new Texture(Wide, High) { MipMaps = false };
        Array.Fill(monitor.Pixels, (byte)40);
    }

    int frames;

    void Show(ReadOnlySpan<byte> picture)
    {
        frames++;
        picture.CopyTo(monitor.Pixels);
        monitor.Changed();
    }

    public override IEnumerator Play()
    {
        var elsewhere = Switches.Has(OldDriver) ? null
            : Task.Run(() => AllStages.PlayOne("lenses", Path.Combine(Folder, "old-driver"), OldDriver));
        Pictures.Save(recorder, Path.Combine(Folder, "pole.jpg"), 640, 360);
        // the recording's first frame has arrived when the second is drawn
        recorder.Draw(recording);
        ReadBack.Ask(recording, Show);
        for (var waited = 0; frames == 0 && waited < 500; waited++) yield return null;
        Check(frames == 1, "the recording never arrived");

        var screen = new Node("monitor").Add(new Monitor { Shows = monitor });
        yield return Picture("lenses");

        screen.Enabled = false;
        lens.Enabled = tube.Active = scope.Enabled = recorder.Enabled = false;
        main.Replacement = Shader.Find("Hidden/Lorvex/Thermal");
        yield return Picture("warmth");
        var goggles = main.Node.Add<Goggles>();
        // white is warm at 0; 2 is amplified light
        Surroundings.Scene.Set("_LXPalette", 2);
        yield return Picture("goggles");

        goggles.Destroy();
        main.Replacement = null;
        Surroundings.Scene.Set("_LXPalette", 0);
        var helmet = main.Node.Add<HelmetLens>();
        yield return Picture("bodycam");
        helmet.Destroy();

        CheckLens();
        CheckDepth();
        CheckGlass();
        CheckStandIns();
        yield return CheckReturn();
        Result = $"{frames} frame recorded; the recorder and the scope drew beside the eye";
        if (elsewhere == null) yield break;
        yield return Wait.Until(() => elsewhere.IsCompleted);
        CheckOldDriver(elsewhere.Result);
    }

    sealed class Monitor : Component
    {
        public Texture? Shows;

        protected override void DrawGui()
        {
            var room = new Rect(24, Window.Height - 24 - Window.Height * 0.28f, Window.Height * 0.28f * Wide / High, Window.Height * 0.28f);
            Gui.Draw(room, Shows);
            Gui.Frame(room, new Color(0.1f, 0.1f, 0.1f), 3);
        }
    }

    sealed class Goggles : CameraEffect
    {
        readonly Material tube = new("Hidden/Lorvex/NVG");

        protected override void Apply(Picture from, Picture to)
        {
            tube.Set("_Seed", (float)(Time.Unscaled * 37.1 % 100));
            Renderer.Copy(from, to, tube);
        }
    }

    sealed class HelmetLens : CameraEffect
    {
        readonly Material bend = new("Hidden/Lorvex/Bodycam"), grade = new("Hidden/Lorvex/Post");

        protected override void Apply(Picture from, Picture to)
        {
            var small = Lorvex.Platform.Picture.Borrow(from.Width / 4, from.Height / 4);
            var smaller = Lorvex.Platform.Picture.Borrow(from.Width / 8, from.Height / 8);
            Renderer.Copy(from, small, grade);
            Renderer.Copy(small, smaller, grade, 1);
            Renderer.Copy(smaller, small, grade, 1);
            grade.Set("_Bloom", small);
            var graded = Lorvex.Platform.Picture.Borrow(from.Width, from.Height);
            Renderer.Copy(from, graded, grade, 2);
            Renderer.Copy(graded, to, bend);
            graded.Return();
            small.Return();
            smaller.Return();
        }
    }
}
