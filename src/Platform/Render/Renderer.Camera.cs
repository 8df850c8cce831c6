using Silk.NET.OpenGL;

namespace Lorvex.Platform;

/// <summary>One camera's part of the picture, from what it sees to the last smoke before it.</summary>
public static unsafe partial class Renderer
{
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
        var air = camera.Surroundings ?? Surroundings.Scene;
        var (sun, second) = Suns(camera, air);
        Shader.Prepare(air);
        // for a processor a corner costs as much as many pixels: small pictures get less detail
        var zoom = camera.Zoom * (Quality.Plain ? MathF.Min(canvas.Height / FullLines, 1) : 1);
        using (Delays.Of("shadow")) SunShadow.Draw(camera, camera.AspectNow, zoom, sun);
        if (HadEnough(Rehearsal.Late)) return 1;

        var seen = LookFrom(camera, canvas);
        var view = camera.View;
        Choose(camera, canvas, air, zoom, seen);
        AddLight(ref seen, camera, air, sun, second);
        AddAir(ref seen, camera, canvas, air);
        values = seen;
        SetFrame(values);
        heldToClip = HeldToClip(camera);
        var brightness = seen.Film.X;

        Wipe(camera, canvas, over, brightness);
        using (Delays.Of("solid things")) view.Draw(Pass.Opaque, Pass.CutOut);
        if (HadEnough(Rehearsal.Busy)) return 1;
        if (Quality.DarkCorners && view.Solid && !camera.Orthographic && camera.Replacement == null
            && (!Rehearsal.Runs || camera.Target || Rehearsal.Shades))
        {
            using (Delays.Of("dark corners")) DarkenCorners(canvas);
            if (HadEnough(true)) return 1;
        }
        if (camera.Clear == CameraClear.Sky) DrawSky(camera, air);
        DrawSeeThrough(view, canvas);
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

    /// <summary>From where, and how the world comes onto the picture.</summary>
    static FrameValues LookFrom(Camera camera, Canvas canvas)
    {
        var aspect = camera.AspectNow;
        var height = camera.OrthographicSize * 2;
        var worldToView = Projection.ToView(camera.Node.Position, camera.Node.Rotation);
        var viewToClip = camera.Orthographic ? Projection.Orthographic(height * aspect, height, camera.Near, camera.FarNow)
            : Projection.Perspective(camera.FieldOfView, aspect, camera.Near, camera.FarNow);
        var worldToClip = worldToView * viewToClip;
        Matrix4x4.Invert(worldToClip, out var clipToWorld);
        return new FrameValues
        {
            ViewToClip = viewToClip, WorldToView = worldToView, WorldToClip = worldToClip, ClipToWorld = clipToWorld,
            Eye = new Vector4(camera.Node.Position, camera.Near),
            ScreenSize = new Vector4(canvas.Width, canvas.Height, 1f / canvas.Width, 1f / canvas.Height),
        };
    }

    /// <summary>Hands and weapons may have a lens of their own.</summary>
    static Matrix4x4? HeldToClip(Camera camera) => camera.HeldFieldOfView > 0 && !camera.Orthographic
        ? Matrix4x4.CreateTranslation(new(camera.HeldAside, 0))
            * Projection.Perspective(camera.HeldFieldOfView, camera.AspectNow, camera.Near, camera.FarNow)
        : null;

    /// <summary>Lists the lamps and things that this camera sees, in such detail as its picture can show.</summary>
    static void Choose(Camera camera, Canvas canvas, Surroundings air, float zoom, in FrameValues seen)
    {
        var view = camera.View;
        var eye = camera.Node.Position;
        view.Rehearses = Rehearsal.Runs && !camera.Target;
        view.Least = camera.Orthographic ? 0 : LeastSeen;
        view.Pixel = camera.Orthographic ? 0 : 1 / (camera.Zoom * Quality.Detail * canvas.Height);
        view.Farthest = camera.Orthographic || camera.Replacement != null ? 0 : HiddenFrom(air, air.DensityFrom(eye.Y));
        view.Begin(eye, seen.WorldToClip, camera.Layers, forShadow: false, zoom, camera.Detail * Quality.Detail, camera.Replacement);
        Lamps.Gather(camera, view, seen.WorldToView, seen.ViewToClip);
        Counters.Own(true);
        using (Delays.Of("choice")) Visible.AddTo(view);
        Counters.Own(false);
        using (Delays.Of("places")) view.Finish();
    }

    /// <summary>Earth and dry grass in the sun light what stands on them, or the sides away from it were black: this share.</summary>
    static readonly Vector4 ground = new(0.17f, 0.15f, 0.12f, 0);

    // Of that, what reaches surfaces that look sideways and up.
    const float GroundSideways = 0.5f;
    const float GroundUp = 0.3f;

    static void AddLight(ref FrameValues seen, Camera camera, Surroundings air, Light? sun, Light? second)
    {
        seen.SunDirection = new Vector4(sun ? -sun.Node.Forward : Vector3.UnitY, camera.FarNow);
        seen.SunLight = LightOf(sun);
        seen.SecondDirection = second ? new Vector4(-second.Node.Forward, 0) : default;
        seen.SecondLight = LightOf(second);

        var thrownBack = ground * seen.SunLight * MathF.Max(seen.SunDirection.Y, 0);
        seen.AmbientSky = air.AmbientSky.ToLinear() + thrownBack * GroundUp;
        seen.AmbientMiddle = air.AmbientMiddle.ToLinear() + thrownBack * GroundSideways;
        seen.AmbientGround = air.AmbientGround.ToLinear() + thrownBack;

        seen.Shadow0 = SunShadow.WorldToShadow[0];
        seen.Shadow1 = SunShadow.WorldToShadow[1];
        seen.Shadow2 = SunShadow.WorldToShadow[2];
        seen.Shadow3 = SunShadow.WorldToShadow[3];
        seen.ShadowReach = new Vector4(SunShadow.Reach);
        seen.ShadowTexel = new Vector4(SunShadow.Texel, Quality.Shadows == ShadowQuality.Soft ? 1 : 0, SunShadow.Cascades,
            sun ? sun.ShadowStrength : 1);
        seen.LampCells = new Vector4(Lamps.Across, Lamps.Up, Lamps.Slices, Lamps.Nearest);
    }

    // Heights of the clouds by which they drift in a second.
    const double CloudsDriftX = 0.011;
    const double CloudsDriftZ = 0.005;

    /// <summary>Fog, clouds before the sun and wind, and a film as bright as the light asks for.</summary>
    static void AddAir(ref FrameValues seen, Camera camera, Canvas canvas, Surroundings air)
    {
        seen.FogColor = air.FogColor.ToLinear() with { W = (float)air.Fog };
        seen.FogReach = new Vector4(air.DensityFrom(seen.Eye.Y), air.FogStart, air.FogEnd, canvas.Covered);
        if (camera.FarNow < camera.Far) HideEdge(ref seen, camera.FarNow);
        seen.Clouds = new Vector4((float)(Time.Now * CloudsDriftX % CloudsRepeat), (float)(Time.Now * CloudsDriftZ % CloudsRepeat), 0, 0);
        seen.Clouds.Z = NoisePicture.SunThrough(noise, seen);
        seen.Film = new Vector4(Brightness(seen), (float)(Time.Now % SwayRepeats), Lamps.Count, Lamps.SlicesPerDoubling);
        air.Globals.CopyTo((Span<Vector4>)seen.Globals);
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

    /// <summary>The first one takes all of the picture, those over it only what they ask for.</summary>
    static void Wipe(Camera camera, Canvas canvas, bool over, float brightness)
    {
        var gl = Window.GL;
        canvas.Bind();
        gl.Viewport(0, 0, (uint)canvas.Width, (uint)canvas.Height);
        if (!over || camera.Clear is CameraClear.Sky or CameraClear.Color)
        {
            var color = camera.Clear == CameraClear.Color ? Unfilmed(camera.Background.ToLinear(), brightness) : default;
            gl.ClearColor(color.X, color.Y, color.Z, color.W);
            gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit);
        }
        else if (camera.Clear != CameraClear.Nothing) gl.Clear(ClearBufferMask.DepthBufferBit);
    }

    static void DrawSky(Camera camera, Surroundings air)
    {
        Window.GL.DepthMask(false);
        DrawScreen((air.Sky ? air.Sky : plainSky).LookThrough(camera.Replacement));
        Window.GL.DepthMask(true);
    }

    static void DrawSeeThrough(View view, Canvas canvas)
    {
        var gl = Window.GL;
        gl.Enable(EnableCap.Blend);
        gl.BlendFuncSeparate(BlendingFactor.SrcAlpha, BlendingFactor.OneMinusSrcAlpha, BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha);
        gl.DepthMask(false);
        if (view.AsksDepth) canvas.ShowDepth();
        view.Draw(Pass.Fade, Pass.Fade);
        gl.DepthMask(true);
        gl.Disable(EnableCap.Blend);
    }
}
