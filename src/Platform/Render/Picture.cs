/*
 * Gives a texture a framebuffer, so that cameras and effects can draw into it and others can read
 * it. Nothing exists on the GPU until Handle or Frame is first read: both go through Make, which
 * creates texture and framebuffer together. Fill takes the other way and uploads finished levels,
 * after which there is no framebuffer. Borrow and Return pass pictures for short use through a
 * shared list, matched by exact size.
 */
using Silk.NET.OpenGL;

namespace Lorvex.Platform;

/// <summary>A texture that cameras draw into: lenses, monitors, recordings.</summary>
public sealed class Picture : Texture
{
    /// <summary>
    /// 0 until Make has run, and again after Fill: Make stops at the handle that Fill has set.
    /// </summary>
    uint frame;

    public Picture(int width, int height) : base(Math.Max(width, 1), Math.Max(height, 1), [])
    {
        Repeats = false;
        MipMaps = false;
    }

    /// <summary>Instead of drawing into it: it never will be any more. All sizes, packed where the GPU understands that.</summary>
    internal void Fill(List<(byte[] Data, int Width, int Height)> levels)
    {
        var gl = Window.GL;
        Gpu.Forget(Gpu.Kind.Framebuffer, frame);
        Gpu.Forget(Gpu.Kind.Texture, handle);
        frame = 0;
        handle = gl.GenTexture();
        gl.ActiveTexture(Gpu.Scratch);
        gl.BindTexture(TextureTarget.Texture2D, handle);
        // Rows follow each other without padding, whatever their width.
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        for (var i = 0; i < levels.Count; i++)
        {
            var (data, width, height) = levels[i];
            if (Gpu.Packs) gl.CompressedTexImage2D<byte>(TextureTarget.Texture2D, i, Packing.Format, (uint)width, (uint)height, 0,
                (uint)data.Length, data);
            else gl.TexImage2D<byte>(TextureTarget.Texture2D, i, InternalFormat.Srgb8Alpha8, (uint)width, (uint)height, 0, PixelFormat.Rgba,
                PixelType.UnsignedByte, data);
        }
        Hold(levels.Sum(static level => (long)level.Data.Length));
        SetSampling();
    }

    /// <summary>After something was drawn into one that has them.</summary>
    internal void MakeMipMaps()
    {
        Window.GL.ActiveTexture(Gpu.Scratch);
        Window.GL.BindTexture(TextureTarget.Texture2D, Handle);
        Window.GL.GenerateMipmap(TextureTarget.Texture2D);
    }

    /// <summary>
    /// Rehearsal passes over textures that don't wait, so this one never holds up a look.
    /// </summary>
    internal override bool Waits => false;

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

    // ---- for a moment: effects need pictures between the first and the last ----

    static readonly List<Picture> spare = [];

    /// <summary>
    /// What the last borrower drew is still in it: clear it or draw over all of it.
    /// </summary>
    public static Picture Borrow(int width, int height)
    {
        (width, height) = (Math.Max(width, 1), Math.Max(height, 1));
        for (var i = spare.Count - 1; i >= 0; i--)
            if (spare[i].Width == width && spare[i].Height == height)
            {
                var found = spare[i];
                spare.RemoveAt(i);
                if (found) return found;
            }
        return (Picture)new Picture(width, height).Keep();
    }

    public void Return()
    {
        spare.Add(this);
        // sizes that nobody asks for any more
        if (spare.Count <= 16) return;
        // The list is in order of return, so a 17th picture pushes out the one that lay unused
        // longest.
        spare[0].Destroy();
        spare.RemoveAt(0);
    }

    unsafe void Make()
    {
        if (handle != 0) return;
        var gl = Window.GL;
        handle = gl.GenTexture();
        gl.ActiveTexture(Gpu.Scratch);
        gl.BindTexture(TextureTarget.Texture2D, handle);
        gl.TexImage2D(TextureTarget.Texture2D, 0, InternalFormat.Srgb8Alpha8, (uint)Width, (uint)Height, 0, PixelFormat.Rgba,
            PixelType.UnsignedByte, null);
        // All smaller levels together add a third: 256 x 256 counts 262144 bytes without them,
        // 349525 with them.
        Hold((long)Width * Height * 4 * (MipMaps ? 4 : 3) / 3);
        SetSampling();
        frame = gl.GenFramebuffer();
        // It stays bound for reading and drawing, so ask for Frame before binding others, as
        // CopyScreen does.
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, frame);
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, handle, 0);
    }

    protected override void Freed()
    {
        base.Freed();
        Gpu.Forget(Gpu.Kind.Framebuffer, frame);
    }
}
