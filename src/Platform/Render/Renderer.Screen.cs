using Silk.NET.OpenGL;

namespace Lorvex.Platform;

/// <summary>What works on whole pictures: the film, effects, shade in corners.</summary>
public static unsafe partial class Renderer
{
    static readonly Stack<List<CameraEffect>> spareLists = [];

    static List<CameraEffect> BorrowEffects() => spareLists.TryPop(out var list) ? list : [];

    /// <summary>Light becomes colour, the cameras' effects follow one another, and the result takes its place in the target.</summary>
    static void Finish(Canvas canvas, float brightness, List<CameraEffect> effects, Picture? into,
        (int Left, int Bottom, int Width, int Height) area, bool over)
    {
        values.Film.X = brightness;
        var enlarged = canvas.Width < area.Width;
        if (effects.Count == 0 && !enlarged) Copy(canvas.Light, into, finish, 0, area, over);
        else
        {
            effects.Sort(static (a, b) => World.OrderOf(a.GetType()).CompareTo(World.OrderOf(b.GetType())));
            var (width, height) = enlarged ? (canvas.Width, canvas.Height) : (area.Width, area.Height);
            var (from, to) = (Picture.Borrow(width, height), Picture.Borrow(width, height));
            Copy(canvas.Light, from, finish, 0, (0, 0, width, height));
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
            if (enlarged) Enlarge(from, into, area, over);
            else Copy(from.Handle, into, copy, 0, area, over);
            from.Return();
            to.Return();
            effects.Clear();
        }
        spareLists.Push(effects);
        canvas.Return();
    }

    /// <summary>Colours are mixed and sharpened as they are seen: they need not become light and colour again for that.</summary>
    static void Enlarge(Picture from, Picture? to, (int Left, int Bottom, int Width, int Height) area, bool over)
    {
        const TextureParameterName decode = (TextureParameterName)0x8A48;
        const int decoded = 0x8A49;
        const int asStored = 0x8A4A;
        var gl = Window.GL;
        gl.ActiveTexture(Gpu.Scratch);
        gl.BindTexture(TextureTarget.Texture2D, from.Handle);
        gl.TexParameter(TextureTarget.Texture2D, decode, asStored);
        Copy(from.Handle, to, enlarge, 0, area, over);
        gl.ActiveTexture(Gpu.Scratch);
        gl.BindTexture(TextureTarget.Texture2D, from.Handle);
        gl.TexParameter(TextureTarget.Texture2D, decode, decoded);
    }

    /// <summary>
    /// Draws a picture over another one (none: the window), through a shader for whole pictures: it gets the first one as
    /// "_MainTex". The plain copy smooths when sizes differ.
    /// </summary>
    public static void Copy(Texture from, Picture? to, Material? through = null, int pass = 0)
    {
        if (Engine.Headless) return;
        BeginDrawing(gathers: false);
        var (width, height) = to ? (to.Width, to.Height) : (Window.Width, Window.Height);
        Copy(from.Handle, to, through ? through : copy, pass, (0, 0, width, height));
        if (to is { MipMaps: true }) to.MakeMipMaps();
        EndDrawing();
    }

    /// <summary>Takes one of the pictures that stand for far trees. False: none is missing.</summary>
    public static bool Prepare() => Take(static () => Impostor.TakeNext(patient: true));

    /// <summary>One of those that <see cref="Scattered.Foresee"/> wants. False: there is none to take just now.</summary>
    public static bool PrepareAhead() => Impostor.Foresees && Take(Impostor.TakeAhead);

    static bool Take(Func<bool> picture)
    {
        if (Engine.Headless) return false;
        BeginDrawing(gathers: false);
        var did = picture();
        EndDrawing();
        return did;
    }

    /// <inheritdoc cref="Material.Prepare"/>
    internal static bool Prepare(Look look)
    {
        foreach (var texture in look.TextureList)
            if (texture && texture.Waits)
            {
                texture.SendPart();
                return true;
            }
        foreach (var forShadow in (ReadOnlySpan<bool>)[false, true])
        {
            var made = ShaderProgram.Made;
            _ = look.Program(forShadow);
            if (made != ShaderProgram.Made) return true;
        }
        return false;
    }

    /// <summary>Numbers as they were drawn, without the film.</summary>
    internal static void CopyPlain(Canvas from, Picture to, (int Left, int Bottom, int Width, int Height) area) =>
        Copy(from.Light, to, copy, 0, area);

    static void Copy(uint from, Picture? to, Material through, int pass, (int Left, int Bottom, int Width, int Height) area,
        bool over = false)
    {
        var gl = Window.GL;
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, to ? to.Frame : 0);
        gl.Viewport(area.Left, area.Bottom, (uint)area.Width, (uint)area.Height);
        gl.Disable(EnableCap.DepthTest);
        if (over)
        {
            gl.Enable(EnableCap.Blend);
            gl.BlendFuncSeparate(BlendingFactor.SrcAlpha, BlendingFactor.OneMinusSrcAlpha, BlendingFactor.One,
                BlendingFactor.OneMinusSrcAlpha);
        }
        values.ScreenSize = new Vector4(area.Width, area.Height, 1f / area.Width, 1f / area.Height);
        SetFrame(values);
        DrawScreen(through.Look, from, pass);
        if (over) gl.Disable(EnableCap.Blend);
        gl.Enable(EnableCap.DepthTest);
    }

    /// <summary>Each pixel once.</summary>
    static void DrawScreen(Look look, uint mainTexture = 0, int pass = 0)
    {
        var gl = Window.GL;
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

    /// <summary>The light that becomes just this colour on the film (see Shaders/Film.glsl).</summary>
    static Vector4 Unfilmed(Vector4 color, float brightness)
    {
        var most = MathF.Min(MathF.Max(color.X, MathF.Max(color.Y, color.Z)), 0.98f);
        var light = most > 0.6f ? 0.2f + 0.16f / (1 - most) : most;
        var alpha = color.W;
        color *= light / MathF.Max(most, 0.001f);
        return new Vector4(Channel(color.X), Channel(color.Y), Channel(color.Z), alpha);

        float Channel(float value) => MathF.Pow(value / 0.2f, 1 / 1.12f) * 0.2f / brightness;
    }

    static void DarkenCorners(Canvas canvas)
    {
        var gl = Window.GL;
        var (width, height) = ((canvas.Width + 1) / 2, (canvas.Height + 1) / 2);
        var found = Canvas.Borrow(width, height);
        gl.Disable(EnableCap.DepthTest);
        canvas.ShowDepth();
        found.Bind();
        gl.Viewport(0, 0, (uint)width, (uint)height);
        DrawScreen(corners.Look);

        canvas.Bind();
        gl.Viewport(0, 0, (uint)canvas.Width, (uint)canvas.Height);
        gl.Enable(EnableCap.Blend);
        gl.BlendFuncSeparate(BlendingFactor.Zero, BlendingFactor.SrcColor, BlendingFactor.Zero, BlendingFactor.One);
        DrawScreen(corners.Look, found.Light, 1);
        gl.Disable(EnableCap.Blend);
        gl.Enable(EnableCap.DepthTest);
        found.Return();
    }
}
