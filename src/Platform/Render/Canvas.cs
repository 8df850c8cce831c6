using Silk.NET.OpenGL;

namespace Lorvex.Platform;

/// <summary>
/// Where cameras draw first: light without an upper limit, and depth, several samples for each pixel where edges are to
/// be smooth. Then it becomes a picture.
/// </summary>
sealed unsafe class Canvas
{
    static readonly List<Canvas> all = [];

    readonly uint frame, finished;
    readonly uint light, depth;
    readonly uint[] samples = new uint[2];
    int lastUsed;

    public readonly int Width, Height, Samples;

    /// <summary>
    /// Samples of which shaders say one by one whether a leaf covers them; 0 where a pixel has only one. Some drivers give 4 to whoever
    /// asks for 2.
    /// </summary>
    public readonly int Covered;

    Canvas(int width, int height, int samples)
    {
        Width = width;
        Height = height;
        Samples = samples;
        var gl = Window.GL;
        light = Attachment(InternalFormat.Rgba16f, PixelFormat.Rgba, PixelType.HalfFloat, TextureMagFilter.Linear);
        if (samples == 1) depth = Attachment(InternalFormat.DepthComponent32f, PixelFormat.DepthComponent, PixelType.Float,
            TextureMagFilter.Nearest);
        finished = gl.GenFramebuffer();
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, finished);
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, light, 0);
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthAttachment, TextureTarget.Texture2D, depth, 0);
        frame = finished;
        if (samples > 1)
        {
            frame = gl.GenFramebuffer();
            gl.BindFramebuffer(FramebufferTarget.Framebuffer, frame);
            for (var i = 0; i < 2; i++)
            {
                this.samples[i] = gl.GenRenderbuffer();
                gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, this.samples[i]);
                gl.RenderbufferStorageMultisample(RenderbufferTarget.Renderbuffer, (uint)samples, i == 0 ? InternalFormat.Rgba16f
                    : InternalFormat.DepthComponent32f, (uint)width, (uint)height);
                gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, i == 0 ? FramebufferAttachment.ColorAttachment0
                    : FramebufferAttachment.DepthAttachment, RenderbufferTarget.Renderbuffer, this.samples[i]);
            }
            Covered = gl.GetRenderbufferParameter(RenderbufferTarget.Renderbuffer, (RenderbufferParameterName)GLEnum.RenderbufferSamples);
        }
        if (gl.CheckFramebufferStatus(FramebufferTarget.Framebuffer) != GLEnum.FramebufferComplete)
            Log.WarnOnce($"the driver can't draw into {width} x {height}");
    }

    /// <summary>All samples of a pixel together.</summary>
    public uint Light
    {
        get
        {
            if (Samples == 1) return light;
            var gl = Window.GL;
            gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, frame);
            gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, finished);
            gl.BlitFramebuffer(0, 0, Width, Height, 0, 0, Width, Height, ClearBufferMask.ColorBufferBit, BlitFramebufferFilter.Nearest);
            return light;
        }
    }

    bool lent;

    /// <summary>One of this size that nobody else uses just now: a camera may draw in the middle of another one's turn.</summary>
    public static Canvas Borrow(int width, int height, int samples = 1)
    {
        samples = Math.Clamp(samples, 1, Gpu.MostSamples);
        Canvas? found = null;
        foreach (var canvas in all)
            if (!canvas.lent && canvas.Width == width && canvas.Height == height && canvas.Samples == samples)
                found = canvas;
        if (found == null)
        {
            // while somebody pulls at the window's edge, each frame has another size
            Sweep(3);
            all.Add(found = new Canvas(width, height, samples));
        }
        found.lent = true;
        found.lastUsed = Time.FrameCount;
        return found;
    }

    public void Return() => lent = false;

    /// <summary>Somebody failed with one in his hands.</summary>
    public static void ReturnAll()
    {
        foreach (var canvas in all) canvas.lent = false;
    }

    uint shownDepth, shownFrame;

    /// <summary>A copy of the depth so far, for shaders: the real one is still in use.</summary>
    public void ShowDepth()
    {
        var gl = Window.GL;
        if (shownDepth == 0)
        {
            shownDepth = Attachment(InternalFormat.DepthComponent32f, PixelFormat.DepthComponent, PixelType.Float,
                TextureMagFilter.Nearest);
            shownFrame = gl.GenFramebuffer();
            gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, shownFrame);
            gl.FramebufferTexture2D(FramebufferTarget.DrawFramebuffer, FramebufferAttachment.DepthAttachment, TextureTarget.Texture2D,
                shownDepth, 0);
            gl.DrawBuffer(DrawBufferMode.None);
        }
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, frame);
        gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, shownFrame);
        gl.BlitFramebuffer(0, 0, Width, Height, 0, 0, Width, Height, ClearBufferMask.DepthBufferBit, BlitFramebufferFilter.Nearest);
        Bind();
        gl.ActiveTexture(TextureUnit.Texture0 + ShaderProgram.DepthUnit);
        gl.BindTexture(TextureTarget.Texture2D, shownDepth);
    }

    public void Bind() => Window.GL.BindFramebuffer(FramebufferTarget.Framebuffer, frame);

    uint Attachment(InternalFormat inside, PixelFormat format, PixelType type, TextureMagFilter filter)
    {
        var gl = Window.GL;
        var name = gl.GenTexture();
        gl.ActiveTexture(Gpu.Scratch);
        gl.BindTexture(TextureTarget.Texture2D, name);
        gl.TexImage2D(TextureTarget.Texture2D, 0, inside, (uint)Width, (uint)Height, 0, format, type, null);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)filter);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMagFilter, (int)filter);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapS, (int)TextureWrapMode.ClampToEdge);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapT, (int)TextureWrapMode.ClampToEdge);
        return name;
    }

    /// <summary>Sizes that were not drawn for so many frames go.</summary>
    public static void Sweep(int frames) => all.RemoveAll(canvas =>
    {
        if (canvas.lent || Time.FrameCount - canvas.lastUsed <= frames) return false;
        Gpu.Forget(Gpu.Kind.Texture, canvas.light);
        Gpu.Forget(Gpu.Kind.Texture, canvas.depth);
        Gpu.Forget(Gpu.Kind.Framebuffer, canvas.finished);
        if (canvas.Samples > 1) Gpu.Forget(Gpu.Kind.Framebuffer, canvas.frame);
        foreach (var buffer in canvas.samples) Gpu.Forget(Gpu.Kind.Renderbuffer, buffer);
        Gpu.Forget(Gpu.Kind.Texture, canvas.shownDepth);
        Gpu.Forget(Gpu.Kind.Framebuffer, canvas.shownFrame);
        return true;
    });
}
