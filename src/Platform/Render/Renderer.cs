using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Lorvex.Platform;

/// <summary>What Shaders/Frame.glsl reads, in the same order.</summary>
[StructLayout(LayoutKind.Sequential)]
struct FrameValues
{
    public Matrix4x4 ViewToClip, WorldToView, WorldToClip, ClipToWorld;
    public Matrix4x4 Shadow0, Shadow1, Shadow2, Shadow3;
    public Vector4 ShadowReach, ShadowTexel, Eye, ScreenSize;
    public Vector4 SunDirection, SunLight, SecondDirection, SecondLight;
    public Vector4 AmbientSky, AmbientMiddle, AmbientGround;
    public Vector4 FogColor, FogReach, Weather;
}

/// <summary>Draws what the cameras see: shadows, solid things, sky, what is see-through; then light becomes a picture.</summary>
public static unsafe class Renderer
{
    static readonly List<Camera> cameras = [];
    static uint frameBuffer;
    static uint noCorners;
    static Material finish = null!;
    static Material plainSky = null!;
    static int frames;

    /// <summary>All cameras by depth, once a frame.</summary>
    internal static void DrawFrame()
    {
        BeginDrawing();
        cameras.Clear();
        foreach (var camera in World.All<Camera>()) cameras.Add(camera);
        cameras.Sort(static (a, b) => a.Depth.CompareTo(b.Depth));

        var screen = false;
        foreach (var camera in cameras)
        {
            var (width, height) = camera.Target ? (camera.Target.Width, camera.Target.Height) : (Window.Width, Window.Height);
            var canvas = Canvas.Of(width, height);
            DrawCamera(camera, canvas);
            screen |= !camera.Target;
            Finish(canvas, camera.Target);
        }
        if (!screen)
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
    }

    internal static void DrawNow(Camera camera, Picture into)
    {
        BeginDrawing();
        var canvas = Canvas.Of(into.Width, into.Height);
        DrawCamera(camera, canvas);
        Finish(canvas, into);
        EndDrawing();
    }

    static void BeginDrawing()
    {
        var gl = Window.GL;
        if (frameBuffer == 0) Begin();
        Gpu.DeleteForgotten();
        Visible.Gather();
        gl.Enable(EnableCap.DepthTest);
        gl.DepthFunc(DepthFunction.Gequal);
        gl.ClearDepth(0);
        gl.Enable(EnableCap.CullFace);
        gl.FrontFace(FrontFaceDirection.CW);
        gl.Disable(EnableCap.Blend);
        gl.Disable(EnableCap.ScissorTest);
        gl.BindBufferBase(BufferTargetARB.UniformBuffer, 0, frameBuffer);
        // what a mesh doesn't have: normals up, white
        gl.VertexAttrib4(1, 0f, 1f, 0f, 0f);
        gl.VertexAttrib4(2, 1f, 0f, 0f, 1f);
        gl.VertexAttrib4(3, 1f, 1f, 1f, 1f);
    }

    static void Begin()
    {
        var gl = Window.GL;
        Gpu.Begin();
        frameBuffer = gl.GenBuffer();
        noCorners = gl.GenVertexArray();
        finish = (Material)new Material("Hidden/Finish").Keep();
        plainSky = (Material)new Material("Lorvex/Sky").Keep();
    }

    /// <summary>The GUI comes next, and draws straight to the window.</summary>
    static void EndDrawing()
    {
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
        gl.BufferData<FrameValues>(BufferTargetARB.UniformBuffer, new ReadOnlySpan<FrameValues>(in values), BufferUsageARB.StreamDraw);
    }

    static void DrawCamera(Camera camera, Canvas canvas)
    {
        var gl = Window.GL;
        var aspect = (float)canvas.Width / canvas.Height;
        var sun = Sun();
        SunShadow.Draw(camera, aspect, sun);

        var (eye, turn) = (camera.Node.Position, camera.Node.Rotation);
        var worldToView = Projection.ToView(eye, turn);
        var viewToClip = camera.Orthographic
            ? Projection.Orthographic(camera.OrthographicSize * 2 * aspect, camera.OrthographicSize * 2, camera.Near, camera.Far)
            : Projection.Perspective(camera.FieldOfView, aspect, camera.Near, camera.Far);
        var worldToClip = worldToView * viewToClip;
        var view = camera.View;
        view.Begin(eye, worldToClip, camera.Layers, forShadow: false, camera.Zoom);
        Visible.AddTo(view);
        view.Finish();

        var air = camera.Surroundings ?? Surroundings.Scene;
        Matrix4x4.Invert(worldToClip, out var clipToWorld);
        var sunLight = sun ? sun.Color.ToLinear() * sun.Intensity : default;
        SetFrame(new FrameValues
        {
            ViewToClip = viewToClip, WorldToView = worldToView, WorldToClip = worldToClip, ClipToWorld = clipToWorld,
            Shadow0 = SunShadow.WorldToShadow[0], Shadow1 = SunShadow.WorldToShadow[1], Shadow2 = SunShadow.WorldToShadow[2], Shadow3 = SunShadow.WorldToShadow[3],
            ShadowReach = new Vector4(SunShadow.Reach),
            ShadowTexel = new Vector4(SunShadow.Texel, Quality.Shadows == ShadowQuality.Soft ? 1 : 0, SunShadow.Cascades, 1),
            Eye = new Vector4(eye, camera.Near),
            ScreenSize = new Vector4(canvas.Width, canvas.Height, 1f / canvas.Width, 1f / canvas.Height),
            SunDirection = new Vector4(sun ? -sun.Node.Forward : Vector3.UnitY, camera.Far),
            SunLight = sunLight,
            AmbientSky = air.AmbientSky.ToLinear(), AmbientMiddle = air.AmbientMiddle.ToLinear(), AmbientGround = air.AmbientGround.ToLinear(),
            FogColor = air.FogColor.ToLinear() with { W = (float)air.Fog },
            FogReach = new Vector4(air.FogDensity, air.FogStart, air.FogEnd, 0),
            Weather = new Vector4(0, 0, 0, (float)Time.Now),
        });

        canvas.Bind();
        gl.Viewport(0, 0, (uint)canvas.Width, (uint)canvas.Height);
        if (camera.Clear == CameraClear.Color)
        {
            var color = camera.Background.ToLinear();
            gl.ClearColor(color.X, color.Y, color.Z, color.W);
            gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit);
        }
        else if (camera.Clear != CameraClear.Nothing) gl.Clear(ClearBufferMask.DepthBufferBit);

        view.Draw(Pass.Opaque, Pass.CutOut);
        if (camera.Clear == CameraClear.Sky)
        {
            gl.DepthMask(false);
            DrawScreen(air.Sky ? air.Sky : plainSky);
            gl.DepthMask(true);
        }
        gl.Enable(EnableCap.Blend);
        gl.BlendFuncSeparate(BlendingFactor.SrcAlpha, BlendingFactor.OneMinusSrcAlpha, BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha);
        gl.DepthMask(false);
        view.Draw(Pass.Fade, Pass.Fade);
        gl.DepthMask(true);
        gl.Disable(EnableCap.Blend);
    }

    static Light? Sun()
    {
        Light? brightest = null;
        foreach (var light in World.All<Light>())
            if (light.Kind == LightKind.Sun && light.Intensity > (brightest?.Intensity ?? 0))
                brightest = light;
        return brightest;
    }

    /// <summary>Light becomes colour.</summary>
    static void Finish(Canvas canvas, Picture? into)
    {
        var gl = Window.GL;
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, into ? into.Frame : 0);
        gl.Viewport(0, 0, (uint)(into ? into.Width : Window.Width), (uint)(into ? into.Height : Window.Height));
        gl.Disable(EnableCap.DepthTest);
        DrawScreen(finish, canvas.Light);
        gl.Enable(EnableCap.DepthTest);
    }

    /// <summary>Each pixel once.</summary>
    static void DrawScreen(Material material, uint mainTexture = 0)
    {
        var gl = Window.GL;
        var look = material.Look;
        look.Touch();
        var program = look.Shader.Program(mainTexture != 0 ? look.Textures | 1 : look.Textures, Need.None);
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
