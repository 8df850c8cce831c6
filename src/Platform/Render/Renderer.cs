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
    public Vector4 FogColor, FogReach, Film, LampCells;
    public Sixteen Globals;
}

/// <summary>Draws what the cameras see: shadows, solid things, sky, what is see-through; then light becomes a picture.</summary>
public static unsafe class Renderer
{
    static readonly List<Camera> cameras = [];
    static readonly List<CameraEffect> effects = [];
    static uint frameBuffer;
    static uint noCorners;
    static Material finish = null!;
    static Material copy = null!;
    static Material plainSky = null!;
    static Texture noise = null!;
    static FrameValues values;
    static int frames;
    static int drawing;

    // ---- a frame ----

    /// <summary>All cameras by depth, once a frame: first those that draw into pictures, which others may show.</summary>
    internal static void DrawFrame()
    {
        cameras.Clear();
        foreach (var camera in World.All<Camera>(inactive: true))
            if (camera.On || camera.AskedFrame == Time.FrameCount)
                cameras.Add(camera);
        cameras.Sort(static (a, b) => (!a.Target).CompareTo(!b.Target) is not 0 and var screenLast ? screenLast : a.Depth.CompareTo(b.Depth));
        Visible.NewFrame();
        Skins.BeginFrame();
        Counters.BeginFrame();

        BeginDrawing();
        for (var i = 0; i < cameras.Count; i++)
        {
            if (cameras[i] == null!) continue;
            var target = cameras[i].Target;
            Draw(target, i);
        }
        if (cameras.Count == 0 || cameras[^1] is { } last && last.Target)
        {
            Window.GL.BindFramebuffer(FramebufferTarget.Framebuffer, 0);
            Window.GL.ClearColor(0, 0, 0, 1);
            Window.GL.Clear(ClearBufferMask.ColorBufferBit);
        }
        if (++frames % 120 == 0)
        {
            Look.Sweep();
            Canvas.Sweep();
        }
        EndDrawing();
        Counters.EndFrame();
    }

    /// <summary>The camera at this place, and all behind it that share its target.</summary>
    static void Draw(Picture? target, int first)
    {
        var (width, height) = target ? (target.Width, target.Height) : (Window.Width, Window.Height);
        var scale = target ? 1 : Math.Clamp(Quality.Resolution, 0.25f, 2);
        var canvas = Canvas.Of((int)(width * scale), (int)(height * scale), cameras[first].Samples);
        effects.Clear();
        var begun = false;
        for (var i = first; i < cameras.Count; i++)
        {
            var camera = cameras[i];
            if (camera == null! || camera.Target != target) continue;
            camera.TellDrawing();
            DrawCamera(camera, canvas, begun);
            camera.TellDrawn();
            foreach (var component in camera.Node.Components)
                if (component is CameraEffect { On: true } effect)
                    effects.Add(effect);
            begun = true;
            if (i > first) cameras[i] = null!;
        }
        Finish(canvas, target);
    }

    internal static void DrawNow(Camera camera, Picture into)
    {
        BeginDrawing();
        Skins.BeginFrame();
        // right in the middle of another camera's turn: leave its lists alone
        var canvas = Canvas.Of(into.Width, into.Height, camera.Samples);
        var aspect = camera.Aspect;
        if (aspect == 0) camera.Aspect = camera.Viewport.Z * into.Width / (camera.Viewport.W * into.Height);
        camera.TellDrawing();
        DrawCamera(camera, canvas, false);
        camera.TellDrawn();
        camera.Aspect = aspect;
        effects.Clear();
        foreach (var component in camera.Node.Components)
            if (component is CameraEffect { On: true } effect)
                effects.Add(effect);
        Finish(canvas, into);
        EndDrawing();
    }

    static void BeginDrawing()
    {
        var gl = Window.GL;
        if (frameBuffer == 0) Begin();
        var outermost = drawing++ == 0;
        if (outermost) Gpu.DeleteForgotten();
        Counters.Own(true);
        Visible.Gather();
        Counters.Own(false);
        gl.Enable(EnableCap.DepthTest);
        gl.DepthFunc(DepthFunction.Gequal);
        gl.DepthMask(true);
        gl.ClearDepth(0);
        gl.Enable(EnableCap.CullFace);
        gl.FrontFace(FrontFaceDirection.CW);
        gl.Disable(EnableCap.Blend);
        gl.Disable(EnableCap.ScissorTest);
        gl.BindBufferBase(BufferTargetARB.UniformBuffer, 0, frameBuffer);
        // the first time it is sent to the GPU, through another unit
        var spots = noise.Handle;
        gl.ActiveTexture(TextureUnit.Texture0 + ShaderProgram.NoiseUnit);
        gl.BindTexture(TextureTarget.Texture2D, spots);
        // what a mesh doesn't have: normals up, a picture that lies along x and z, white
        gl.VertexAttrib4(1, 0f, 1f, 0f, 0f);
        gl.VertexAttrib4(2, 1f, 0f, 0f, -1f);
        gl.VertexAttrib4(3, 1f, 1f, 1f, 1f);
        if (outermost) Impostor.TakeWaiting();
    }

    static void Begin()
    {
        var gl = Window.GL;
        Gpu.Begin();
        frameBuffer = gl.GenBuffer();
        noCorners = gl.GenVertexArray();
        finish = (Material)new Material("Hidden/Finish").Keep();
        copy = (Material)new Material("Hidden/Copy").Keep();
        plainSky = (Material)new Material("Lorvex/Sky").Keep();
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

    // ---- one camera ----

    static void DrawCamera(Camera camera, Canvas canvas, bool over)
    {
        var gl = Window.GL;
        var aspect = camera.AspectNow;
        var air = camera.Surroundings ?? Surroundings.Scene;
        var (sun, second) = Suns(camera, air);
        SunShadow.Draw(camera, aspect, sun);

        var (eye, turn) = (camera.Node.Position, camera.Node.Rotation);
        var worldToView = Projection.ToView(eye, turn);
        var viewToClip = camera.Orthographic
            ? Projection.Orthographic(camera.OrthographicSize * 2 * aspect, camera.OrthographicSize * 2, camera.Near, camera.Far)
            : Projection.Perspective(camera.FieldOfView, aspect, camera.Near, camera.Far);
        var worldToClip = worldToView * viewToClip;
        var view = camera.View;
        view.Begin(eye, worldToClip, camera.Layers, forShadow: false, camera.Zoom, camera.Detail * Quality.Detail, camera.Replacement);
        Counters.Own(true);
        Visible.AddTo(view);
        Counters.Own(false);
        view.Finish();
        Lamps.Gather(camera, view, worldToView, viewToClip);

        Matrix4x4.Invert(worldToClip, out var clipToWorld);
        values = new FrameValues
        {
            ViewToClip = viewToClip, WorldToView = worldToView, WorldToClip = worldToClip, ClipToWorld = clipToWorld,
            Shadow0 = SunShadow.WorldToShadow[0], Shadow1 = SunShadow.WorldToShadow[1], Shadow2 = SunShadow.WorldToShadow[2], Shadow3 = SunShadow.WorldToShadow[3],
            ShadowReach = new Vector4(SunShadow.Reach),
            ShadowTexel = new Vector4(SunShadow.Texel, Quality.Shadows == ShadowQuality.Soft ? 1 : 0, SunShadow.Cascades, sun ? sun.ShadowStrength : 1),
            Eye = new Vector4(eye, camera.Near),
            SunDirection = new Vector4(sun ? -sun.Node.Forward : Vector3.UnitY, camera.Far),
            SunLight = LightOf(sun),
            SecondDirection = second ? new Vector4(-second.Node.Forward, 0) : default,
            SecondLight = LightOf(second),
            AmbientSky = air.AmbientSky.ToLinear(), AmbientMiddle = air.AmbientMiddle.ToLinear(), AmbientGround = air.AmbientGround.ToLinear(),
            FogColor = air.FogColor.ToLinear() with { W = (float)air.Fog },
            FogReach = new Vector4(air.FogDensity, air.FogStart, air.FogEnd, canvas.Samples > 1 ? 1 : 0),
            LampCells = new Vector4(Lamps.Across, Lamps.Up, Lamps.Slices, Lamps.Nearest),
        };
        values.Film = new Vector4(Brightness(values), (float)(Time.Now % 3600), Lamps.Count, Lamps.SlicesPerDoubling);
        air.Globals.CopyTo((Span<Vector4>)values.Globals);

        var area = camera.Viewport * new Vector4(canvas.Width, canvas.Height, canvas.Width, canvas.Height);
        var (left, bottom, width, height) = ((int)MathF.Round(area.X), (int)MathF.Round(area.Y), (int)MathF.Round(area.Z), (int)MathF.Round(area.W));
        if (width <= 0 || height <= 0) return;
        values.ScreenSize = new Vector4(width, height, 1f / width, 1f / height);
        SetFrame(values);

        canvas.Bind();
        var whole = width == canvas.Width && height == canvas.Height;
        if (!over && !whole)
        {
            gl.ClearColor(0, 0, 0, 0);
            gl.Clear(ClearBufferMask.ColorBufferBit);
        }
        gl.Viewport(left, bottom, (uint)width, (uint)height);
        gl.Scissor(left, bottom, (uint)width, (uint)height);
        if (!whole) gl.Enable(EnableCap.ScissorTest);
        var clear = camera.Clear;
        if (clear == CameraClear.Color || !over && clear != CameraClear.Sky)
        {
            var color = clear == CameraClear.Color ? camera.Background.ToLinear() : default;
            gl.ClearColor(color.X, color.Y, color.Z, color.W);
            gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit);
        }
        else if (clear != CameraClear.Nothing) gl.Clear(ClearBufferMask.DepthBufferBit);

        view.Draw(Pass.Opaque, Pass.CutOut);
        if (clear == CameraClear.Sky)
        {
            gl.DepthMask(false);
            DrawScreen(air.Sky ? air.Sky : plainSky);
            gl.DepthMask(true);
        }
        gl.Enable(EnableCap.Blend);
        gl.BlendFuncSeparate(BlendingFactor.SrcAlpha, BlendingFactor.OneMinusSrcAlpha, BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha);
        gl.DepthMask(false);
        if (view.AsksDepth) canvas.ShowDepth();
        view.Draw(Pass.Fade, Pass.Fade);
        gl.DepthMask(true);
        gl.Disable(EnableCap.Blend);
        gl.Disable(EnableCap.ScissorTest);
    }

    static Vector4 LightOf(Light? light) => light ? (light.Color.ToLinear() * light.Intensity) with { W = 1 } : default;

    /// <summary>The two brightest that shine on what this camera sees; the first one throws the shadows.</summary>
    static (Light?, Light?) Suns(Camera camera, Surroundings air)
    {
        if (air.Sun) return (air.Sun, null);
        Light? first = null, second = null;
        foreach (var light in World.All<Light>())
        {
            if (light.Kind != LightKind.Sun || light.Intensity <= 0 || (light.Layers & camera.Layers) == 0) continue;
            if (light.Intensity > (first?.Intensity ?? 0)) (first, second) = (light, first);
            else if (light.Intensity > (second?.Intensity ?? 0)) second = light;
        }
        return (first, second);
    }

    /// <summary>Eyes get used to the dark, but night stays night.</summary>
    static float Brightness(in FrameValues values)
    {
        var green = values.AmbientSky.Y * 0.5f + values.AmbientMiddle.Y * 0.5f + values.SunLight.Y * 0.35f;
        return Math.Clamp(MathF.Pow(0.45f / MathF.Max(green, 0.001f), 0.5f), 0.85f, 3.2f);
    }

    // ---- pictures ----

    /// <summary>Light becomes colour, then the camera's effects follow one another.</summary>
    static void Finish(Canvas canvas, Picture? into)
    {
        effects.Sort(static (a, b) => OrderOf(a).CompareTo(OrderOf(b)));
        var (width, height) = into ? (into.Width, into.Height) : (Window.Width, Window.Height);
        if (effects.Count == 0)
        {
            Copy(canvas.Light, into, finish, 0);
            return;
        }
        var (from, to) = (Picture.Borrow(width, height), Picture.Borrow(width, height));
        Copy(canvas.Light, from, finish, 0);
        foreach (var effect in effects)
        {
            try
            {
                effect.Apply(from, to);
                (from, to) = (to, from);
            }
            catch (Exception error)
            {
                Log.Exception(error, effect.ToString());
            }
        }
        Copy(from, into);
        from.Return();
        to.Return();

        static int OrderOf(CameraEffect effect) => effect.GetType().GetCustomAttributes(typeof(OrderAttribute), true) is [OrderAttribute order, ..] ? order.Order : 0;
    }

    /// <summary>
    /// Draws a picture over another one (none: the window), through a shader for whole pictures: it gets the first one as
    /// "_MainTex". The plain copy smooths when sizes differ.
    /// </summary>
    public static void Copy(Texture from, Picture? to, Material? through = null, int pass = 0)
    {
        if (Engine.Headless) return;
        BeginDrawing();
        Copy(from.Handle, to, through ? through : copy, pass);
        EndDrawing();
    }

    /// <summary>Numbers as they were drawn, without the film.</summary>
    internal static void CopyPlain(Canvas from, Picture to) => Copy(from.Light, to, copy, 0);

    static void Copy(uint from, Picture? to, Material through, int pass)
    {
        var gl = Window.GL;
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, to ? to.Frame : 0);
        var (width, height) = to ? (to.Width, to.Height) : (Window.Width, Window.Height);
        gl.Viewport(0, 0, (uint)width, (uint)height);
        gl.Disable(EnableCap.DepthTest);
        values.ScreenSize = new Vector4(width, height, 1f / width, 1f / height);
        SetFrame(values);
        DrawScreen(through, from, pass);
        gl.Enable(EnableCap.DepthTest);
    }

    /// <summary>Each pixel once.</summary>
    static void DrawScreen(Material material, uint mainTexture = 0, int pass = 0)
    {
        var gl = Window.GL;
        var look = material.Look;
        look.Touch();
        var program = look.Shader.Program(mainTexture != 0 ? look.Textures | 1 : look.Textures, Need.None, pass);
        gl.UseProgram(program.Name);
        look.Bind();
        if (mainTexture != 0)
        {
            gl.ActiveTexture(TextureUnit.Texture0);
            gl.BindTexture(TextureTarget.Texture2D, mainTexture);
        }
        gl.Disable(EnableCap.CullFace);
        gl.BindVertexArray(noCorners);
        gl.DrawArrays(PrimitiveType.Triangles, 0, 3);
        gl.Enable(EnableCap.CullFace);
    }
}
