using Silk.NET.OpenGL;

namespace Lorvex.Platform;

/// <summary>
/// A list that shaders read for each corner. Its room is always a power of two: a software driver makes it a part of a shader whether it
/// is one, and would compile anew when that changes.
/// </summary>
sealed unsafe class GpuList(int unit, SizedInternalFormat format)
{
    const uint LeastBytes = 1 << 16;

    uint buffer, texture, room;

    public void Send<T>(ReadOnlySpan<T> data) where T : unmanaged
    {
        var gl = Window.GL;
        if (buffer == 0)
        {
            buffer = gl.GenBuffer();
            texture = gl.GenTexture();
        }
        room = Math.Max(room, BitOperations.RoundUpToPowerOf2(Math.Max((uint)(data.Length * sizeof(T)), LeastBytes)));
        gl.BindBuffer(BufferTargetARB.TextureBuffer, buffer);
        // new room each time: what was sent before may still be read
        gl.BufferData(BufferTargetARB.TextureBuffer, room, null, BufferUsageARB.StreamDraw);
        gl.BufferSubData(BufferTargetARB.TextureBuffer, 0, data);
        gl.ActiveTexture(TextureUnit.Texture0 + unit);
        gl.BindTexture(TextureTarget.TextureBuffer, texture);
        gl.TexBuffer(TextureTarget.TextureBuffer, format, buffer);
    }
}
