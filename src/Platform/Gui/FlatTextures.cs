using Silk.NET.OpenGL;

namespace Lorvex.Platform;

/// <summary>Pictures as the screens need them: their colours as they are typed, not as light.</summary>
static unsafe class FlatTextures
{
    sealed class Uploaded
    {
        public uint Name;
        public int Version = -1;
    }

    static readonly Dictionary<Texture, Uploaded> all = [];
    static readonly List<Texture> dead = [];

    public static uint Upload(GL gl, Texture texture)
    {
        if (!all.TryGetValue(texture, out var uploaded)) all[texture] = uploaded = new Uploaded { Name = gl.GenTexture() };
        if (uploaded.Version == texture.Version) return uploaded.Name;
        uploaded.Version = texture.Version;

        gl.BindTexture(TextureTarget.Texture2D, uploaded.Name);
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        fixed (byte* pixels = texture.Pixels)
            gl.TexImage2D(TextureTarget.Texture2D, 0, texture.Single ? InternalFormat.R8 : InternalFormat.Rgba8, (uint)texture.Width, (uint)texture.Height, 0,
                texture.Single ? PixelFormat.Red : PixelFormat.Rgba, PixelType.UnsignedByte, pixels);
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 4);
        var smooth = texture.Filter == TextureFilter.Smooth;
        if (texture.MipMaps) gl.GenerateMipmap(TextureTarget.Texture2D);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter,
            (int)(texture.MipMaps ? TextureMinFilter.LinearMipmapLinear : smooth ? TextureMinFilter.Linear : TextureMinFilter.Nearest));
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMagFilter, (int)(smooth ? TextureMagFilter.Linear : TextureMagFilter.Nearest));
        var wrap = (int)(texture.Repeats ? TextureWrapMode.Repeat : TextureWrapMode.ClampToEdge);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapS, wrap);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapT, wrap);
        return uploaded.Name;
    }

    /// <summary>Now and then: gives back what belonged to textures that are gone.</summary>
    public static void Tidy()
    {
        foreach (var texture in all.Keys)
            if (!texture)
                dead.Add(texture);
        foreach (var texture in dead)
        {
            Window.GL.DeleteTexture(all[texture].Name);
            all.Remove(texture);
        }
        dead.Clear();
    }
}
