using Silk.NET.OpenGL;

namespace Lorvex.Platform;

/// <summary>
/// Walls stop the light of lamps: what each one sees in six directions lies in a picture that all lamps share. It is taken
/// when a lamp is first seen or moves; besides, one lamp a frame looks again, for doors and cars. Men throw no such shadows.
/// </summary>
static unsafe class LampShadow
{
    const int Face = 192, Columns = 4, Rows = 10;
    const float Near = 0.05f;

    sealed class Place
    {
        public Light? Lamp;
        public int PoseVersion, SeenFrame = -1;
        public float Range;
    }

    static readonly Place[] places = [.. Enumerable.Range(0, Columns * Rows).Select(static _ => new Place())];
    static readonly View view = new();

    // the shader finds its way by the same table: right, left, up, down, ahead, back
    static readonly Quaternion[] ways =
    [
        Rotations.Look(Vector3.UnitX), Rotations.Look(-Vector3.UnitX), Rotations.Look(Vector3.UnitY, -Vector3.UnitZ), Rotations.Look(-Vector3.UnitY, Vector3.UnitZ),
        Rotations.Look(Vector3.UnitZ), Rotations.Look(-Vector3.UnitZ),
    ];

    static uint texture, frame;

    /// <summary>Where a lamp's six pictures lie, up to date; -1: it shines through everything.</summary>
    public static int PlaceOf(Light lamp)
    {
        if (!lamp.Shadows || Quality.Shadows == ShadowQuality.Off || Quality.LampShadows <= 0) return -1;
        var most = Math.Min(Quality.LampShadows, places.Length);
        var (found, oldest) = (-1, -1);
        for (var i = 0; i < most && found < 0; i++)
            if (places[i].Lamp == lamp) found = i;
            else if (places[i].SeenFrame < Time.FrameCount && (oldest < 0 || places[i].SeenFrame < places[oldest].SeenFrame)) oldest = i;
        if (found < 0 && oldest < 0) return -1;

        var place = places[found >= 0 ? found : oldest];
        var now = lamp.Node.PoseVersion;
        var looks = found < 0 || place.PoseVersion != now || place.Range != lamp.Range;
        looks |= place.SeenFrame < Time.FrameCount && found == Time.FrameCount % most;
        (place.Lamp, place.PoseVersion, place.Range, place.SeenFrame) = (lamp, now, lamp.Range, Time.FrameCount);
        if (looks) Look(lamp, found >= 0 ? found : oldest);
        return found >= 0 ? found : oldest;
    }

    static void Look(Light lamp, int place)
    {
        var gl = Window.GL;
        if (texture == 0) Make();
        var eye = lamp.Node.Position;
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, frame);
        gl.Enable(EnableCap.ScissorTest);
        gl.Enable(EnableCap.PolygonOffsetFill);
        gl.PolygonOffset(-2.5f, -4);
        var cone = lamp.Kind == LightKind.Spot ? MathF.Cos(MathF.Min(lamp.SpotAngle / 2 + 55, 180) * Angles.ToRadians) : -1;
        for (var way = 0; way < ways.Length; way++)
        {
            if (Vector3.Dot(lamp.Node.Forward, Vector3.Transform(Vector3.UnitZ, ways[way])) < cone) continue;
            var (left, bottom) = ((place % Columns * 3 + way % 3) * Face, (place / Columns * 2 + way / 3) * Face);
            gl.Viewport(left, bottom, Face, Face);
            gl.Scissor(left, bottom, Face, Face);
            gl.Clear(ClearBufferMask.DepthBufferBit);
            var worldToClip = Projection.ToView(eye, ways[way]) * Projection.Perspective(90, 1, Near, lamp.Range);
            view.Begin(eye, worldToClip, lamp.Layers, forShadow: true, 0.5f, Quality.Detail);
            Visible.AddTo(view, standing: true);
            view.Finish();
            Renderer.SetFrame(new FrameValues { WorldToClip = worldToClip, Eye = new Vector4(eye, Near), SunDirection = new Vector4(0, 1, 0, lamp.Range) });
            view.Draw(Pass.Opaque, Pass.CutOut);
        }
        gl.Disable(EnableCap.PolygonOffsetFill);
        gl.Disable(EnableCap.ScissorTest);
    }

    static void Make()
    {
        var gl = Window.GL;
        texture = gl.GenTexture();
        gl.ActiveTexture(TextureUnit.Texture0 + ShaderProgram.LampShadowUnit);
        gl.BindTexture(TextureTarget.Texture2D, texture);
        gl.TexImage2D(TextureTarget.Texture2D, 0, InternalFormat.DepthComponent32f, Columns * 3 * Face, Rows * 2 * Face, 0, PixelFormat.DepthComponent, PixelType.Float, null);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)TextureMinFilter.Linear);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMagFilter, (int)TextureMagFilter.Linear);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureCompareMode, (int)TextureCompareMode.CompareRefToTexture);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureCompareFunc, (int)DepthFunction.Gequal);
        frame = gl.GenFramebuffer();
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, frame);
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthAttachment, TextureTarget.Texture2D, texture, 0);
        gl.DrawBuffer(DrawBufferMode.None);
        gl.ReadBuffer(ReadBufferMode.None);
    }
}
