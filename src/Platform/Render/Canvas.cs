using Silk.NET.OpenGL;

namespace Lorvex.Platform;

/// <summary>Where cameras draw first: light without an upper limit, and depth. Then it becomes a picture.</summary>
sealed unsafe class Canvas
{
    static readonly List<Canvas> all = [];

    readonly uint frame;
    double lastUsed;

    public readonly int Width, Height;
    public readonly uint Light, Depth;

    Canvas(int width, int height)
    {
        (Width, Height) = (width, height);
        var gl = Window.GL;
        Light = Attachment(InternalFormat.Rgba16f, PixelFormat.Rgba, PixelType.HalfFloat, TextureMagFilter.Linear);
        Depth = Attachment(InternalFormat.DepthComponent32f, PixelFormat.DepthComponent, PixelType.Float, TextureMagFilter.Nearest);
        frame = gl.GenFramebuffer();
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, frame);
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, Light, 0);
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthAttachment, TextureTarget.Texture2D, Depth, 0);
        if (gl.CheckFramebufferStatus(FramebufferTarget.Framebuffer) != GLEnum.FramebufferComplete) Log.WarnOnce($"the driver can't draw into {width} x {height}");
    }

    /// <summary>One of this size that nobody else uses just now.</summary>
    public static Canvas Of(int width, int height)
    {
        foreach (var canvas in all)
        {
            if (canvas.Width != width || canvas.Height != height) continue;
            canvas.lastUsed = Time.Unscaled;
            return canvas;
        }
        var made = new Canvas(width, height) { lastUsed = Time.Unscaled };
        all.Add(made);
        return made;
    }

    uint shownDepth, shownFrame;

    /// <summary>A copy of the depth so far, for shaders: the real one is still in use.</summary>
    public void ShowDepth()
    {
        var gl = Window.GL;
        if (shownDepth == 0)
        {
            shownDepth = Attachment(InternalFormat.DepthComponent32f, PixelFormat.DepthComponent, PixelType.Float, TextureMagFilter.Nearest);
            shownFrame = gl.GenFramebuffer();
            gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, shownFrame);
            gl.FramebufferTexture2D(FramebufferTarget.DrawFramebuffer, FramebufferAttachment.DepthAttachment, TextureTarget.Texture2D, shownDepth, 0);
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

    /// <summary>Now and then: sizes that are no longer drawn go.</summary>
    public static void Sweep() => all.RemoveAll(canvas =>
    {
        if (Time.Unscaled - canvas.lastUsed < 5) return false;
        Gpu.Forget(Gpu.Kind.Texture, canvas.Light);
        Gpu.Forget(Gpu.Kind.Texture, canvas.Depth);
        Gpu.Forget(Gpu.Kind.Framebuffer, canvas.frame);
        Gpu.Forget(Gpu.Kind.Texture, canvas.shownDepth);
        Gpu.Forget(Gpu.Kind.Framebuffer, canvas.shownFrame);
        return true;
    });
}
