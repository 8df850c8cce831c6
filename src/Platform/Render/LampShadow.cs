using Silk.NET.OpenGL;

namespace Lorvex.Platform;

/// <summary>
/// Walls stop the light of lamps: what each one sees in six directions lies in a picture that all lamps share. It is taken
/// when a lamp is first seen or moves; besides, one lamp a frame looks again, for doors that were opened. What moves just now is
/// laid over a copy of that picture, for the few lamps that shine brightest on people near the eye.
/// </summary>
static unsafe class LampShadow
{
    const int Face = 192;
    const int Columns = 4;
    const int Rows = 10;
    const int MovingRows = 2;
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
        Rotations.Look(Vector3.UnitX), Rotations.Look(-Vector3.UnitX), Rotations.Look(Vector3.UnitY, -Vector3.UnitZ),
            Rotations.Look(-Vector3.UnitY, Vector3.UnitZ),
        Rotations.Look(Vector3.UnitZ), Rotations.Look(-Vector3.UnitZ),
    ];

    static uint texture, frame;
    static (int Width, int Height) size;
    static int withMoving;

    public static void BeginView() => withMoving = 0;

    /// <summary>Where a lamp's six pictures lie, up to date; -1: it shines through everything.</summary>
    public static int PlaceOf(Light lamp, Camera camera)
    {
        if (!lamp.Shadows || Quality.Shadows == ShadowQuality.Off || Quality.LampShadows <= 0) return -1;
        var most = Math.Min(Quality.LampShadows, places.Length);
        var found = -1;
        var oldest = -1;
        for (var i = 0; i < most && found < 0; i++)
            if (places[i].Lamp == lamp) found = i;
            else if (places[i].SeenFrame < Time.FrameCount && (oldest < 0 || places[i].SeenFrame < places[oldest].SeenFrame)) oldest = i;
        if (found < 0 && oldest < 0) return -1;

        var at = found >= 0 ? found : oldest;
        var place = places[at];
        var now = lamp.Node.PoseVersion;
        var looks = found < 0 || place.PoseVersion != now || place.Range != lamp.Range;
        looks |= place.SeenFrame < Time.FrameCount && found == Time.FrameCount % most;
        place.Lamp = lamp;
        place.PoseVersion = now;
        place.Range = lamp.Range;
        place.SeenFrame = Time.FrameCount;
        if (looks) Look(lamp, at);
        return withMoving < Columns * MovingRows && Visible.AnyMoves(lamp) ? AddMoving(lamp, at, camera) : at;
    }

    static int AddMoving(Light lamp, int place, Camera camera)
    {
        var copy = Columns * Rows + withMoving++;
        var ((left, bottom), (toLeft, toBottom)) = (CornerOf(place), CornerOf(copy));
        Window.GL.BindFramebuffer(FramebufferTarget.Framebuffer, frame);
        Window.GL.BlitFramebuffer(left, bottom, left + 3 * Face, bottom + 2 * Face, toLeft, toBottom, toLeft + 3 * Face, toBottom
            + 2 * Face, ClearBufferMask.DepthBufferBit, BlitFramebufferFilter.Nearest);
        Look(lamp, copy, camera);
        return copy;
    }

    static (int Left, int Bottom) CornerOf(int place) => (place % Columns * 3 * Face, place / Columns * 2 * Face);

    /// <param name="over">Adds what moves, rougher than this camera sees it: all lamps draw the same.</param>
    static void Look(Light lamp, int place, Camera? over = null)
    {
        var gl = Window.GL;
        Make(Columns * 3 * Face, (Rows + MovingRows) * 2 * Face);
        var eye = lamp.Node.Position;
        var corner = CornerOf(place);
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, frame);
        gl.Enable(EnableCap.ScissorTest);
        gl.Enable(EnableCap.PolygonOffsetFill);
        gl.PolygonOffset(-2.5f, -4);
        var cone = lamp.Kind == LightKind.Spot ? MathF.Cos(MathF.Min(lamp.SpotAngle / 2 + 55, 180) * Angles.ToRadians) : -1;
        for (var way = 0; way < ways.Length; way++)
        {
            if (Vector3.Dot(lamp.Node.Forward, Vector3.Transform(Vector3.UnitZ, ways[way])) < cone) continue;
            var (left, bottom) = (corner.Left + way % 3 * Face, corner.Bottom + way / 3 * Face);
            gl.Viewport(left, bottom, Face, Face);
            gl.Scissor(left, bottom, Face, Face);
            var worldToClip = Projection.ToView(eye, ways[way]) * Projection.Perspective(90, 1, Near, lamp.Range);
            if (over) view.Begin(over.Node.Position, worldToClip, lamp.Layers, forShadow: true, over.Zoom,
                over.Detail * Quality.Detail * 0.2f);
            else
            {
                gl.Clear(ClearBufferMask.DepthBufferBit);
                view.Begin(eye, worldToClip, lamp.Layers, forShadow: true, 0.5f, Quality.Detail);
            }
            Visible.AddTo(view, moves: over != null);
            if (view.Empty) continue;
            view.Finish();
            Renderer.SetFrame(new FrameValues { WorldToClip = worldToClip, Eye = new Vector4(eye, Near),
                SunDirection = new Vector4(0, 1, 0, lamp.Range) });
            view.Draw(Pass.Opaque, Pass.CutOut);
        }
        gl.Disable(EnableCap.PolygonOffsetFill);
        gl.Disable(EnableCap.ScissorTest);
    }

    /// <summary>Shaders read such a picture from the first frame on: a software driver would compile them anew when one comes.</summary>
    public static void StandIn()
    {
        if (texture == 0) Make(3, 3);
    }

    static void Make(int width, int height)
    {
        if (size == (width, height)) return;
        size = (width, height);
        var gl = Window.GL;
        if (texture == 0) texture = gl.GenTexture();
        gl.ActiveTexture(TextureUnit.Texture0 + ShaderProgram.LampShadowUnit);
        gl.BindTexture(TextureTarget.Texture2D, texture);
        gl.TexImage2D(TextureTarget.Texture2D, 0, InternalFormat.DepthComponent32f, (uint)width, (uint)height, 0,
            PixelFormat.DepthComponent, PixelType.Float, null);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)TextureMinFilter.Linear);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMagFilter, (int)TextureMagFilter.Linear);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureCompareMode, (int)TextureCompareMode.CompareRefToTexture);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureCompareFunc, (int)DepthFunction.Gequal);
        if (frame == 0) frame = gl.GenFramebuffer();
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, frame);
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthAttachment, TextureTarget.Texture2D, texture, 0);
        gl.DrawBuffer(DrawBufferMode.None);
        gl.ReadBuffer(ReadBufferMode.None);
    }
}
