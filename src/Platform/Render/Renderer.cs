using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Lorvex.Platform;

[InlineArray(16)]
struct Sixteen
{
    Vector4 first;
}

/// <summary>What Shaders/Frame.glsl reads, in the same order.</summary>
[StructLayout(LayoutKind.Sequential)]
struct FrameValues
{
    public Matrix4x4 ViewToClip, WorldToView, WorldToClip, ClipToWorld;
    public Matrix4x4 Shadow0, Shadow1, Shadow2, Shadow3;
    public Vector4 ShadowReach, ShadowTexel, Eye, ScreenSize;
    public Vector4 SunDirection, SunLight, SecondDirection, SecondLight;
    public Vector4 AmbientSky, AmbientMiddle, AmbientGround;
    public Vector4 FogColor, FogReach, Film, LampCells, Clouds;
    public Sixteen Globals;
}

/// <summary>Draws what the cameras see: shadows, solid things, sky, what is see-through; then light becomes a picture.</summary>
public static unsafe partial class Renderer
{
    static readonly List<Camera> cameras = [];
    static readonly List<Picture?> painted = [];
    static uint frameBuffer;
    static uint noCorners;
    static Material finish = null!;
    static Material copy = null!;
    static Material plainSky = null!;
    static Material corners = null!;
    static Material enlarge = null!;
    static Texture noise = null!;

    // Seconds after which wind begins anew, and heights of the clouds after which they do: nobody sees the seam.
    const double SwayRepeats = 1000 * Math.PI;
    const double CloudsRepeat = 1000;

    static FrameValues values;
    static int frames;
    static int drawing;

    /// <summary>Share of the pixels along each side with which people and signs can still be told apart.</summary>
    const float MostEnlarged = 0.5f;

    // ---- a frame ----

    /// <summary>A screen hides everything: cameras draw into pictures only, and whoever loads a scene has the machine to himself.</summary>
    public static bool Covered { get; set; }

    /// <summary>
    /// Behind a cover that the GUI draws: the first picture is got ready in slices, as long as <see cref="Rehearses"/>. The
    /// <paramref name="whole"/> picture, when it is about to be seen.
    /// </summary>
    public static void Rehearse(bool whole)
    {
        if (!Engine.Headless) Rehearsal.Begin(whole);
    }

    public static bool Rehearses => Rehearsal.Runs;

    /// <summary>All cameras by depth, once a frame: first those that draw into pictures, which others may show.</summary>
    internal static void DrawFrame()
    {
        cameras.Clear();
        foreach (var camera in World.All<Camera>(inactive: true))
            if ((camera.On || camera.AskedFrame == Time.FrameCount) && !camera.LostTarget() && !(Covered && !camera.Target))
                cameras.Add(camera);
        // those that are photographed draw by themselves
        if (Pictures.OfCamerasOnly) cameras.Clear();
        cameras.Sort(static (a, b) => (!a.Target).CompareTo(!b.Target) is not 0 and var screenLast ? screenLast
            : a.Depth.CompareTo(b.Depth));
        // behind a cover shaders are made for what comes
        Shader.Prepare(Surroundings.Scene);
        Visible.NewFrame();
        Skins.BeginFrame();
        Counters.BeginFrame();
        Rehearsal.BeginFrame();

        BeginDrawing();
        painted.Clear();
        for (var i = 0; i < cameras.Count; i++)
        {
            if (cameras[i] is not { } camera) continue;
            try
            {
                DrawLayer(i);
            }
            catch (Exception error)
            {
                // the others see all the same
                Log.Exception(error, camera.ToString());
                Canvas.ReturnAll();
                drawing = 1;
                SetState();
            }
        }
        if (!painted.Contains(null)) BlackenWindow();
        if (++frames % 120 == 0)
        {
            Look.Sweep();
            Canvas.Sweep(300);
        }
        EndDrawing();
        Rehearsal.EndFrame();
        Counters.EndFrame();
    }

    /// <summary>
    /// The camera at this place, and those behind it that only add to what it sees, as hands do. Together they are one picture
    /// with its own brightness and effects; then it takes its part of the target.
    /// </summary>
    static void DrawLayer(int first)
    {
        var bottom = cameras[first];
        var target = bottom.Target;
        var (width, height) = target ? (target.Width, target.Height) : (Window.Width, Window.Height);
        var area = AreaOf(bottom, width, height);
        var clears = bottom.Clear is CameraClear.Sky or CameraClear.Color;
        if (!painted.Contains(target))
        {
            painted.Add(target);
            if (!target && !(clears && area == (0, 0, width, height))) BlackenWindow();
        }
        if (area.Width <= 0 || area.Height <= 0) return;

        var scale = target ? 1 : Math.Clamp(Quality.Resolution, 0.25f, 2) * (Pictures.Rough ? 0.5f : 1);
        if (!target && Quality.MostPixels > 0)
            scale = MathF.Min(scale, MathF.Max(MathF.Sqrt((float)Quality.MostPixels / (area.Width * area.Height)), MostEnlarged));
        var canvas = Canvas.Borrow((int)MathF.Max(area.Width * scale, 1), (int)MathF.Max(area.Height * scale, 1), bottom.Samples);
        var effects = BorrowEffects();
        var brightness = DrawCamera(bottom, canvas, over: false, effects);
        for (var i = first + 1; i < cameras.Count; i++)
        {
            var camera = cameras[i];
            if (camera == null! || camera.Target != target) continue;
            if (camera.Clear is CameraClear.Sky or CameraClear.Color || camera.Viewport != bottom.Viewport) break;
            DrawCamera(camera, canvas, over: true, effects);
            cameras[i] = null!;
        }
        using (Delays.Of("film")) Finish(canvas, brightness, effects, target, area, over: !clears);
    }

    internal static void DrawNow(Camera camera, Picture into)
    {
        BeginDrawing();
        var aspect = camera.Aspect;
        var target = camera.Target;
        var canvas = (Canvas?)null;
        try
        {
            // who asks for a picture now wants all that is in it
            camera.Target = into;
            Skins.BeginFrame();
            var area = AreaOf(camera, into.Width, into.Height);
            if (area.Width <= 0 || area.Height <= 0) return;
            if (aspect == 0) camera.Aspect = (float)area.Width / area.Height;
            var effects = BorrowEffects();
            canvas = Canvas.Borrow(area.Width, area.Height, camera.Samples);
            var brightness = DrawCamera(camera, canvas, over: false, effects);
            Finish(canvas, brightness, effects, into, area, over: camera.Clear is CameraClear.Depth or CameraClear.Nothing);
        }
        finally
        {
            camera.Aspect = aspect;
            camera.Target = target;
            canvas?.Return();
            EndDrawing();
        }
    }

    static (int Left, int Bottom, int Width, int Height) AreaOf(Camera camera, int width, int height)
    {
        var part = camera.Viewport;
        var (left, bottom) = ((int)MathF.Round(part.X * width), (int)MathF.Round(part.Y * height));
        return (left, bottom, (int)MathF.Round((part.X + part.Z) * width) - left, (int)MathF.Round((part.Y + part.W) * height) - bottom);
    }

    static void BlackenWindow()
    {
        Window.GL.BindFramebuffer(FramebufferTarget.Framebuffer, 0);
        Window.GL.ClearColor(0, 0, 0, 1);
        Window.GL.Clear(ClearBufferMask.ColorBufferBit);
    }

    static void BeginDrawing(bool gathers = true)
    {
        var gl = Window.GL;
        if (frameBuffer == 0) Begin();
        if (drawing++ == 0) Gpu.DeleteForgotten();
        if (gathers)
        {
            Counters.Own(true);
            Visible.Gather();
            Counters.Own(false);
        }
        SetState();
        gl.BindBufferBase(BufferTargetARB.UniformBuffer, 0, frameBuffer);
        // the first time it is sent to the GPU, through another unit
        var spots = noise.Handle;
        gl.ActiveTexture(TextureUnit.Texture0 + ShaderProgram.NoiseUnit);
        gl.BindTexture(TextureTarget.Texture2D, spots);
    }

    /// <summary>What drawing begins with, whatever the GUI or somebody who failed has left behind.</summary>
    static void SetState()
    {
        var gl = Window.GL;
        gl.Enable(EnableCap.DepthTest);
        gl.DepthFunc(DepthFunction.Gequal);
        gl.DepthMask(true);
        gl.DepthRange(0, 1);
        gl.ClearDepth(0);
        gl.Enable(EnableCap.CullFace);
        gl.FrontFace(FrontFaceDirection.CW);
        foreach (var unwanted in (ReadOnlySpan<EnableCap>)[EnableCap.Blend, EnableCap.ScissorTest, EnableCap.PolygonOffsetFill,
            EnableCap.RasterizerDiscard])
            gl.Disable(unwanted);
    }

    static void Begin()
    {
        var gl = Window.GL;
        frameBuffer = gl.GenBuffer();
        noCorners = gl.GenVertexArray();
        finish = (Material)new Material("Hidden/Finish").Keep();
        copy = (Material)new Material("Hidden/Copy").Keep();
        plainSky = (Material)new Material("Lorvex/Sky").Keep();
        corners = (Material)new Material("Hidden/Corners").Keep();
        enlarge = (Material)new Material("Hidden/Enlarge").Keep();
        noise = NoisePicture.Make();
    }

    /// <summary>The GUI comes next, and draws straight to the window.</summary>
    static void EndDrawing()
    {
        if (--drawing > 0) return;
        var gl = Window.GL;
        gl.BindVertexArray(0);
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, 0);
        gl.Viewport(0, 0, (uint)Window.Width, (uint)Window.Height);
        gl.Disable(EnableCap.DepthTest);
        gl.Disable(EnableCap.CullFace);
        gl.ActiveTexture(TextureUnit.Texture0);
    }

    internal static void SetFrame(in FrameValues values)
    {
        var gl = Window.GL;
        gl.BindBuffer(BufferTargetARB.UniformBuffer, frameBuffer);
        gl.BufferData(BufferTargetARB.UniformBuffer, new ReadOnlySpan<FrameValues>(in values), BufferUsageARB.StreamDraw);
    }

    /// <summary>How this camera sees what is held, if otherwise than the world.</summary>
    static Matrix4x4? heldToClip;

    /// <summary>What is drawn next is held in the hands, or no longer.</summary>
    internal static void SetHeld(bool held)
    {
        // hands and weapons have the nearest tenth of the depth to themselves: no wall cuts into them
        Window.GL.DepthRange(held ? 0.9 : 0, 1);
        if (heldToClip is { } toClip) SetFrame(held ? values with { ViewToClip = toClip, WorldToClip = values.WorldToView * toClip }
            : values);
    }

    // ---- one camera ----

    /// <summary>Height in pixels from which on a picture deserves all detail.</summary>
    const float FullLines = 760;

    // Of the picture's height: little more than a pixel, and as much as a shadow needs before anybody misses it.
    internal const float LeastSeen = 0.0012f;
    internal const float LeastShadow = 0.004f;

    /// <summary>Adds the camera's effects, and tells how bright its film is.</summary>
    static float DrawCamera(Camera camera, Canvas canvas, bool over, List<CameraEffect> effects)
    {
        camera.TellDrawing();
        using (Delays.Of("far trees"))
        {
            while (Impostor.TakeNext()) { }
            Impostor.ShowPacked();
        }
        Arrivals.Begin(camera);
        var gl = Window.GL;
        var aspect = camera.AspectNow;
        var air = camera.Surroundings ?? Surroundings.Scene;
        var (sun, second) = Suns(camera, air);
        Shader.Prepare(air);
        // for a processor a corner costs as much as many pixels: small pictures get less detail
        var zoom = camera.Zoom * (Quality.Plain ? MathF.Min(canvas.Height / FullLines, 1) : 1);
        using (Delays.Of("shadow")) SunShadow.Draw(camera, aspect, zoom, sun);
        if (HadEnough(Rehearsal.Late)) return 1;

        var eye = camera.Node.Position;
        var turn = camera.Node.Rotation;
        var worldToView = Projection.ToView(eye, turn);
        var far = camera.FarNow;
        var thick = air.DensityFrom(eye.Y);
        var sunlight = LightOf(sun);
        var thrownBack = ground * sunlight * (sun ? MathF.Max(-sun!.Node.Forward.Y, 0) : 0);
        var viewToClip = camera.Orthographic
            ? Projection.Orthographic(camera.OrthographicSize * 2 * aspect, camera.OrthographicSize * 2, camera.Near, far)
            : Projection.Perspective(camera.FieldOfView, aspect, camera.Near, far);
        var worldToClip = worldToView * viewToClip;
        var view = camera.View;
        view.Rehearses = Rehearsal.Runs && !camera.Target;
        view.Least = camera.Orthographic ? 0 : LeastSeen;
        view.Pixel = camera.Orthographic ? 0 : 1 / (camera.Zoom * Quality.Detail * canvas.Height);
        view.Farthest = camera.Orthographic || camera.Replacement != null ? 0 : HiddenFrom(air, thick);
        view.Begin(eye, worldToClip, camera.Layers, forShadow: false, zoom, camera.Detail * Quality.Detail, camera.Replacement);
        Lamps.Gather(camera, view, worldToView, viewToClip);
        Counters.Own(true);
        using (Delays.Of("choice")) Visible.AddTo(view);
        Counters.Own(false);
        using (Delays.Of("places")) view.Finish();

        Matrix4x4.Invert(worldToClip, out var clipToWorld);
        values = new FrameValues
        {
            ViewToClip = viewToClip, WorldToView = worldToView, WorldToClip = worldToClip, ClipToWorld = clipToWorld,
            Shadow0 = SunShadow.WorldToShadow[0], Shadow1 = SunShadow.WorldToShadow[1], Shadow2 = SunShadow.WorldToShadow[2], Shadow3 =
                SunShadow.WorldToShadow[3],
            ShadowReach = new Vector4(SunShadow.Reach),
            ShadowTexel = new Vector4(SunShadow.Texel, Quality.Shadows == ShadowQuality.Soft ? 1 : 0, SunShadow.Cascades, sun
                ? sun.ShadowStrength : 1),
            Eye = new Vector4(eye, camera.Near),
            SunDirection = new Vector4(sun ? -sun.Node.Forward : Vector3.UnitY, far),
            SunLight = sunlight,
            SecondDirection = second ? new Vector4(-second.Node.Forward, 0) : default,
            SecondLight = LightOf(second),
            AmbientSky = air.AmbientSky.ToLinear() + thrownBack * 0.3f, AmbientMiddle = air.AmbientMiddle.ToLinear() + thrownBack * 0.5f,
            AmbientGround = air.AmbientGround.ToLinear() + thrownBack,
            FogColor = air.FogColor.ToLinear() with { W = (float)air.Fog },
            FogReach = new Vector4(thick, air.FogStart, air.FogEnd, canvas.Covered),
            LampCells = new Vector4(Lamps.Across, Lamps.Up, Lamps.Slices, Lamps.Nearest),
            Clouds = new Vector4((float)(Time.Now * 0.011 % CloudsRepeat), (float)(Time.Now * 0.005 % CloudsRepeat), 0, 0),
        };
        values.Clouds.Z = NoisePicture.SunThrough(noise, values);
        values.Film = new Vector4(Brightness(values), (float)(Time.Now % SwayRepeats), Lamps.Count, Lamps.SlicesPerDoubling);
        if (far < camera.Far) HideEdge(ref values, far);
        air.Globals.CopyTo((Span<Vector4>)values.Globals);

        values.ScreenSize = new Vector4(canvas.Width, canvas.Height, 1f / canvas.Width, 1f / canvas.Height);
        SetFrame(values);
        if (camera.HeldFieldOfView > 0 && !camera.Orthographic) heldToClip = Matrix4x4.CreateTranslation(new(camera.HeldAside, 0)) *
            Projection.Perspective(camera.HeldFieldOfView, aspect, camera.Near, far);
        var brightness = values.Film.X;

        canvas.Bind();
        gl.Viewport(0, 0, (uint)canvas.Width, (uint)canvas.Height);
        var clear = camera.Clear;
        if (!over || clear is CameraClear.Sky or CameraClear.Color)
        {
            var color = clear == CameraClear.Color ? Unfilmed(camera.Background.ToLinear(), brightness) : default;
            gl.ClearColor(color.X, color.Y, color.Z, color.W);
            gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit);
        }
        else if (clear != CameraClear.Nothing) gl.Clear(ClearBufferMask.DepthBufferBit);

        using (Delays.Of("solid things")) view.Draw(Pass.Opaque, Pass.CutOut);
        if (HadEnough(Rehearsal.Busy)) return 1;
        if (Quality.DarkCorners && view.Solid && !camera.Orthographic && camera.Replacement == null
            && (!Rehearsal.Runs || camera.Target || Rehearsal.Shades))
        {
            using (Delays.Of("dark corners")) DarkenCorners(canvas);
            if (HadEnough(true)) return 1;
        }
        if (clear == CameraClear.Sky)
        {
            gl.DepthMask(false);
            DrawScreen((air.Sky ? air.Sky : plainSky).LookThrough(camera.Replacement));
            gl.DepthMask(true);
        }
        gl.Enable(EnableCap.Blend);
        gl.BlendFuncSeparate(BlendingFactor.SrcAlpha, BlendingFactor.OneMinusSrcAlpha, BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha);
        gl.DepthMask(false);
        if (view.AsksDepth) canvas.ShowDepth();
        view.Draw(Pass.Fade, Pass.Fade);
        gl.DepthMask(true);
        gl.Disable(EnableCap.Blend);
        heldToClip = null;
        camera.TellDrawn();

        foreach (var component in camera.Node.Components)
            if (component is CameraEffect { On: true } effect)
                effects.Add(effect);
        return brightness;

        // behind a cover nobody misses the rest: the next frame has time for it
        bool HadEnough(bool enough)
        {
            if (!enough || !Rehearsal.Runs || camera.Target) return false;
            heldToClip = null;
            camera.TellDrawn();
            return true;
        }
    }

    /// <summary>
    /// Where a player sees less far than the scene reaches, its fog is thick enough there. The scene's own stays as it is.
    /// </summary>
    internal static void HideEdge(ref FrameValues values, float far)
    {
        const float hidesAll = 2.2f;
        ref var reach = ref values.FogReach;
        switch ((FogKind)values.FogColor.W)
        {
            case FogKind.Linear:
                reach.Z = MathF.Min(reach.Z, far);
                reach.Y = MathF.Min(reach.Y, reach.Z / 2);
                break;
            case FogKind.None:
                (reach.X, values.FogColor.W) = (hidesAll / far, (float)FogKind.Squared);
                break;
            default:
                reach.X = MathF.Max(reach.X, hidesAll / far);
                break;
        }
    }

    /// <summary>Metres from which on the air shows nothing but itself; 0: it is clear.</summary>
    static float HiddenFrom(Surroundings air, float thick) => air.Fog switch
    {
        FogKind.Linear => air.FogEnd,
        FogKind.Exponential => 7.3f / MathF.Max(thick, 1e-5f),
        FogKind.Squared => 2.7f / MathF.Max(thick, 1e-5f),
        _ => 0,
    };

    /// <summary>Earth and dry grass in the sun light what stands on them, or the sides away from it were black: this share.</summary>
    static readonly Vector4 ground = new(0.17f, 0.15f, 0.12f, 0);

    static Vector4 LightOf(Light? light) => light ? (light.Color.ToLinear() * light.Intensity) with { W = 1 } : default;

    /// <summary>The two brightest that shine on what this camera sees; the first one throws the shadows.</summary>
    static (Light?, Light?) Suns(Camera camera, Surroundings air)
    {
        if (air.Sun) return (air.Sun, null);
        Light? first = null, second = null;
        foreach (var light in World.All<Light>())
        {
            if (light.Kind != LightKind.Sun || light.Intensity <= 0) continue;
            // one that shines in a small studio only is not the sun of those who see the whole world
            if (BitOperations.PopCount(light.Layers & camera.Layers) * 2 <= BitOperations.PopCount(camera.Layers)) continue;
            if (light.Intensity > (first?.Intensity ?? 0))
            {
                second = first;
                first = light;
            }
            else if (light.Intensity > (second?.Intensity ?? 0)) second = light;
        }
        return (first, second);
    }

    /// <summary>Eyes get used to the dark, but night stays night.</summary>
    static float Brightness(in FrameValues values)
    {
        var green = values.AmbientSky.Y * 0.5f + values.AmbientMiddle.Y * 0.5f + values.SunLight.Y * 0.35f;
        return Math.Clamp(MathF.Pow(0.62f / MathF.Max(green, 0.001f), 0.5f), 0.95f, 3.5f);
    }
}
