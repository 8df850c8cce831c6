using Silk.NET.OpenGL;

namespace Lorvex.Platform;

/// <summary>A texture that cameras draw into: lenses, monitors, recordings.</summary>
public sealed class Picture : Texture
{
    uint frame;

    public Picture(int width, int height) : base(Math.Max(width, 1), Math.Max(height, 1), false, [])
    {
        Repeats = false;
        MipMaps = false;
    }

    internal override uint Handle
    {
        get
        {
            Make();
            return handle;
        }
    }

    /// <summary>The framebuffer to draw into.</summary>
    internal uint Frame
    {
        get
        {
            Make();
            return frame;
        }
    }

    unsafe void Make()
    {
        if (handle != 0) return;
        var gl = Window.GL;
        handle = gl.GenTexture();
        gl.ActiveTexture(Gpu.Scratch);
        gl.BindTexture(TextureTarget.Texture2D, handle);
        gl.TexImage2D(TextureTarget.Texture2D, 0, InternalFormat.Srgb8Alpha8, (uint)Width, (uint)Height, 0, PixelFormat.Rgba, PixelType.UnsignedByte, null);
        SetSampling();
        frame = gl.GenFramebuffer();
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, frame);
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, handle, 0);
    }

    protected override void Freed()
    {
        base.Freed();
        Gpu.Forget(Gpu.Kind.Framebuffer, frame);
    }
}
