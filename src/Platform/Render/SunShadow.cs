using Silk.NET.OpenGL;

namespace Lorvex.Platform;

/// <summary>
/// What the sun doesn't reach, as it sees it: one picture of depth for each of up to four stretches of the view, the near
/// ones finer.
/// </summary>
static unsafe class SunShadow
{
    const int Most = 4;

    static readonly View view = new();
    static readonly uint[] frames = new uint[Most];
    static uint texture;
    static int size, layers;

    public static readonly Matrix4x4[] WorldToShadow = new Matrix4x4[Most];
    public static readonly float[] Reach = new float[Most];

    // How much of a thing's detail its shadow needs, near the eye and further away.
    const float NearDetail = 0.5f;
    const float FarDetail = 0.12f;

    /// <summary>How many there are for the camera that draws now; 0 = no shadows.</summary>
    public static int Cascades { get; private set; }

    public static float Texel => 1f / size;

    public static void Draw(Camera camera, float aspect, float zoom, Light? sun)
    {
        Cascades = 0;
        if (!sun || !sun.Shadows || Quality.Shadows == ShadowQuality.Off) return;
        var gl = Window.GL;
        var far = MathF.Min(camera.Far, camera.ShadowDistance >= 0 ? camera.ShadowDistance : Quality.ShadowDistance);
        if (far <= camera.Near) return;
        var near = camera.Near;
        var tall = camera.Orthographic ? 0 : MathF.Tan(camera.FieldOfView * Angles.ToRadians / 2);
        var eye = camera.Node.Position;
        var forward = camera.Node.Forward;
        var sunTurn = sun.Node.Rotation;
        var cascades = Quality.Cascades;
        Span<Vector4> shows = stackalloc Vector4[3];
        // a software driver compiles every shader anew when it becomes a power of two, or is none any more: that would take seconds
        var wanted = Pictures.Rough ? Quality.ShadowSize / 2 : Quality.ShadowSize;
        Make(wanted - (int.IsPow2(wanted) ? 16 : 0), cascades);

        gl.Viewport(0, 0, (uint)size, (uint)size);
        gl.Enable(EnableCap.PolygonOffsetFill);
        gl.PolygonOffset(-2, -2);
        for (var i = 0; i < cascades; i++)
        {
            // a mix of even and growing stretches
            var share = (i + 1f) / cascades;
            var end = float.Lerp(near + (far - near) * share, near * MathF.Pow(far / near, share), 0.75f);
            if (i == cascades - 1) end = far;
            var start = i == 0 ? near : Reach[i - 1];
            Reach[i] = end;

            // the smallest ball around this stretch of the view: it keeps its size while the head turns
            var corner = tall * MathF.Sqrt(1 + aspect * aspect);
            var middle = MathF.Min((start + end) / 2 * (1 + corner * corner), end);
            var radius = MathF.Sqrt((end - middle) * (end - middle) + end * end * corner * corner);
            if (camera.Orthographic)
            {
                middle = (start + end) / 2;
                radius = MathF.Sqrt((end - start) * (end - start) / 4
                    + camera.OrthographicSize * camera.OrthographicSize * (1 + aspect * aspect));
            }
            radius = MathF.Ceiling(radius * 16) / 16;

            // whole texels only, or edges crawl as the player walks
            var centre = Vector3.Transform(eye + forward * middle, Quaternion.Conjugate(sunTurn));
            var texel = radius * 2 / size;
            centre = new Vector3(MathF.Floor(centre.X / texel) * texel, MathF.Floor(centre.Y / texel) * texel, centre.Z);
            centre = Vector3.Transform(centre, sunTurn);

            var depth = MathF.Max(radius, 50) + 150;
            var toView = Projection.ToView(centre, sunTurn);
            var viewToClip = Projection.Orthographic(radius * 2, radius * 2, -depth, radius * 2);
            var worldToClip = toView * viewToClip;
            WorldToShadow[i] = worldToClip * Projection.ClipToTexture;

            gl.BindFramebuffer(FramebufferTarget.Framebuffer, frames[i]);
            gl.Clear(ClearBufferMask.DepthBufferBit);
            view.Rehearses = Rehearsal.Runs && !camera.Target;
            // behind the first stretch a shadow's edge is too coarse to tell the shapes of leaves
            var detail = i == 0 ? NearDetail : FarDetail;
            view.Least = camera.Orthographic ? 0 : Renderer.LeastShadow * detail / NearDetail;
            view.Pixel = texel;
            if (camera.Orthographic) shows.Fill(Everywhere);
            else Enclose(shows, camera, tall * aspect, start / MathF.Sqrt(1 + corner * corner), end, sun.Node.Forward);
            view.Begin(eye, worldToClip, camera.Layers, forShadow: true, zoom, camera.Detail * Quality.Detail * detail, shows: shows);
            Counters.Own(true);
            Visible.AddTo(view);
            Counters.Own(false);
            view.Finish();
            // cards turn to the sun here, and thin trunks ask how wide a pixel is
            var values = new FrameValues { ViewToClip = viewToClip, WorldToClip = worldToClip,
                Eye = new Vector4(centre - sun.Node.Forward * 10_000, 0), SunDirection = new Vector4(-sun.Node.Forward, camera.Far),
                ScreenSize = new Vector4(size, size, 1f / size, 1f / size) };
            // snow hides the feet of things, and so it does here
            (camera.Surroundings ?? Surroundings.Scene).Globals.CopyTo((Span<Vector4>)values.Globals);
            Renderer.SetFrame(values);
            view.Draw(Pass.Opaque, Pass.CutOut);
            if (view.Late) break;
        }
        gl.Disable(EnableCap.PolygonOffsetFill);
        Cascades = cascades;
        gl.ActiveTexture(TextureUnit.Texture0 + ShaderProgram.ShadowUnit);
        gl.BindTexture(TextureTarget.Texture2DArray, texture);
    }

    /// <summary>No plane: all lies before it.</summary>
    static readonly Vector4 Everywhere = new(0, 0, 0, 1);

    /// <summary>Metres beside the picture: smoke reaches into it from there, and has the light of its middle.</summary>
    const float Beside = 8;

    /// <summary>
    /// The ball reaches far beyond what is seen of a stretch. Whatever is behind one of its sides throws no shadow into it, unless light
    /// leads there.
    /// </summary>
    static void Enclose(Span<Vector4> planes, Camera camera, float wide, float start, float end, Vector3 light)
    {
        var eye = camera.Node.Position;
        var (right, forward) = (camera.Node.Right, camera.Node.Forward);
        planes[0] = Before((forward * wide + right).Normalised, 0);
        planes[1] = Before((forward * wide - right).Normalised, 0);
        planes[2] = Vector3.Dot(forward, light) <= 0 ? Before(forward, start) : Before(-forward, -end);

        Vector4 Before(Vector3 inward, float from) => Vector3.Dot(inward, light) > 0 ? Everywhere
            : new Vector4(inward, Beside - from - Vector3.Dot(inward, eye));
    }

    static void Make(int wanted, int cascades)
    {
        if ((size, layers) == (wanted, cascades)) return;
        var began = Time.Real;
        size = wanted;
        layers = cascades;
        var gl = Window.GL;
        if (texture != 0) gl.DeleteTexture(texture);
        texture = gl.GenTexture();
        gl.ActiveTexture(TextureUnit.Texture0 + ShaderProgram.ShadowUnit);
        gl.BindTexture(TextureTarget.Texture2DArray, texture);
        gl.TexImage3D(TextureTarget.Texture2DArray, 0, InternalFormat.DepthComponent16, (uint)size, (uint)size, (uint)layers, 0,
            PixelFormat.DepthComponent, PixelType.UnsignedShort, null);
        gl.TexParameter(TextureTarget.Texture2DArray, TextureParameterName.TextureMinFilter, (int)TextureMinFilter.Linear);
        gl.TexParameter(TextureTarget.Texture2DArray, TextureParameterName.TextureMagFilter, (int)TextureMagFilter.Linear);
        gl.TexParameter(TextureTarget.Texture2DArray, TextureParameterName.TextureWrapS, (int)TextureWrapMode.ClampToEdge);
        gl.TexParameter(TextureTarget.Texture2DArray, TextureParameterName.TextureWrapT, (int)TextureWrapMode.ClampToEdge);
        gl.TexParameter(TextureTarget.Texture2DArray, TextureParameterName.TextureCompareMode, (int)TextureCompareMode.CompareRefToTexture);
        // nearer to the sun is more
        gl.TexParameter(TextureTarget.Texture2DArray, TextureParameterName.TextureCompareFunc, (int)DepthFunction.Gequal);
        for (var i = 0; i < layers; i++)
        {
            if (frames[i] == 0) frames[i] = gl.GenFramebuffer();
            gl.BindFramebuffer(FramebufferTarget.Framebuffer, frames[i]);
            gl.FramebufferTextureLayer(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthAttachment, texture, 0, i);
            gl.DrawBuffer(DrawBufferMode.None);
            gl.ReadBuffer(ReadBufferMode.None);
        }
        Rehearsal.Spend(began);
    }
}
