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
}
