using Silk.NET.OpenGL;

namespace Lorvex.Platform;

/// <summary>
/// Numbers that shaders read for each pixel, in rows. They lie in a picture, not in a <see cref="GpuList"/>: a software driver takes
/// whatever picture was read there before for a part of the shader, and compiles it anew for each such pair in the middle of a fight.
/// </summary>
sealed unsafe class GpuTable(int unit, int width, InternalFormat inside, PixelFormat format, PixelType type)
{
    uint texture;
    int rows;

    /// <summary>There is one, if an empty one.</summary>
    public bool Made => texture != 0;

    /// <summary>All of it anew: what was sent before may still be read.</summary>
    public void Send<T>(ReadOnlySpan<T> data) where T : unmanaged
    {
        var whole = data.Length / width;
        Make(Math.Max(rows, (int)BitOperations.RoundUpToPowerOf2((uint)whole + 1)));
        fixed (T* first = data)
        {
            if (whole > 0) Set(0, width, whole, first);
            if (data.Length > whole * width) Set(whole, data.Length - whole * width, 1, first + whole * width);
        }
    }

    public void Make(int wanted)
    {
        var gl = Window.GL;
        if (!Made) texture = gl.GenTexture();
        rows = wanted;
        Bind();
        gl.TexImage2D(TextureTarget.Texture2D, 0, inside, (uint)width, (uint)rows, 0, format, type, null);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)TextureMinFilter.Nearest);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMagFilter, (int)TextureMagFilter.Nearest);
    }

    /// <summary>Copies a row that lies in a buffer.</summary>
    public void SetRow(int row, uint buffer, int offset)
    {
        Window.GL.BindBuffer(BufferTargetARB.PixelUnpackBuffer, buffer);
        Bind();
        Set(row, width, 1, (void*)offset);
        Window.GL.BindBuffer(BufferTargetARB.PixelUnpackBuffer, 0);
    }

    void Set(int row, int across, int high, void* data) =>
        Window.GL.TexSubImage2D(TextureTarget.Texture2D, 0, 0, row, (uint)across, (uint)high, format, type, data);

    public void Bind()
    {
        Window.GL.ActiveTexture(TextureUnit.Texture0 + unit);
        Window.GL.BindTexture(TextureTarget.Texture2D, texture);
    }
}
