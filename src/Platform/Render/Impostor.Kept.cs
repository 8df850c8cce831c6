using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Security.Cryptography;

namespace Lorvex.Platform;

/// <summary>
/// Taking a thousand pictures costs a slow GPU ten seconds before the first battle: they are kept beside the models, under a name
/// that changes with the mesh, its textures and the shaders.
/// </summary>
sealed partial class Impostor
{
    /// <summary>One folder for each edition of the shaders: those of earlier ones fit nothing any more.</summary>
    static string Folder => Path.Combine(Folders.Resources, "Far", Convert.ToHexStringLower(Shader.Edition.AsSpan(0, 6)));

    /// <summary>With all smaller sizes, packed where the GPU understands that.</summary>
    Task<(List<(byte[], int, int)> Colors, List<(byte[], int, int)> Shapes)?>? kept;
    string name = "";

    /// <summary>As this GPU wants them: nobody else looks at them.</summary>
    string PlaceOf(string kind) => Path.Combine(Folder, $"{name}-{kind}{(Gpu.Packs ? Packing.Ending : ".png")}");

    static readonly Lock clearing = new();

    static void MakeFolder()
    {
        lock (clearing)
        {
            if (Directory.Exists(Folder)) return;
            Directory.CreateDirectory(Folder);
            foreach (var old in Directory.GetDirectories(Path.GetDirectoryName(Folder)!))
                if (Path.GetFileName(old) != Path.GetFileName(Folder))
                    Forget(old);
        }
    }

    /// <summary>What an earlier version has kept. Another copy of the game may be at it too.</summary>
    static void Forget(string folder)
    {
        try
        {
            Directory.Delete(folder, recursive: true);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Info($"pictures of far trees: {error.Message}");
        }
    }

    bool IsKept()
    {
        name = Convert.ToHexStringLower(Fingerprint().AsSpan(0, 12));
        return File.Exists(PlaceOf("shape")) && File.Exists(PlaceOf("color"));
    }

    (List<(byte[], int, int)>, List<(byte[], int, int)>)? FindKept()
    {
        if (!IsKept()) return null;
        try
        {
            return Read("color") is { } color && Read("shape") is { } shape ? (color, shape) : null;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or InvalidDataException)
        {
            // then they are taken anew
            return null;
        }

        List<(byte[], int, int)>? Read(string kind)
        {
            if (Gpu.Packs) return Packing.Read(PlaceOf(kind), colors.Width, colors.Height);
            var picture = TextureFile.Read(PlaceOf(kind));
            var levels = (picture.Width, picture.Height) != (colors.Width, colors.Height) ? null : picture.Levels().ToList();
            picture.Destroy();
            return levels;
        }
    }

    byte[] Fingerprint()
    {
        using var sum = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        sum.AppendData(Shader.Edition);
        sum.AppendData(MemoryMarshal.AsBytes(mesh.Positions.AsSpan()));
        sum.AppendData(MemoryMarshal.AsBytes(mesh.Uv.AsSpan()));
        foreach (var material in materials)
        {
            if (!material) continue;
            foreach (var (_, value) in material!.Values.OrderBy(static one => one.Key,
                StringComparer.Ordinal)) sum.AppendData(MemoryMarshal.AsBytes([value]));
            foreach (var (_, texture) in material.Textures.OrderBy(static one => one.Key, StringComparer.Ordinal))
            {
                if (!texture) continue;
                sum.AppendData(sums.GetValue(texture!, SumOf));
            }
        }
        return sum.GetHashAndReset();
    }

    /// <summary>Twenty trees share a bark.</summary>
    static readonly ConditionalWeakTable<Texture, byte[]> sums = [];

    /// <summary>A file says what is in it without being unpacked.</summary>
    static byte[] SumOf(Texture texture)
    {
        if (texture is not { Read: true, Version: 0 }) return SHA256.HashData(texture.Pixels);
        if (texture.Embedded is not { } embedded)
            return SHA256.HashData(File.Exists(texture.File) ? File.ReadAllBytes(texture.File) : texture.Pixels);
        var bytes = new byte[embedded.Length];
        embedded.Read(bytes);
        return SHA256.HashData(bytes);
    }

    /// <summary>False: they must be taken.</summary>
    bool ShowKept()
    {
        if (kept?.Result is not { } found || !colors) return false;
        colors.Fill(found.Colors);
        shapes.Fill(found.Shapes);
        kept = null;
        return true;
    }

    void Keep()
    {
        kept = null;
        ReadBack.Ask(colors, pixels => Write("color", colors, pixels));
        ReadBack.Ask(shapes, pixels => Write("shape", shapes, pixels));
    }

    /// <summary>What has just been taken and packed: so it takes a quarter of the memory, as from the next start on.</summary>
    static readonly ConcurrentQueue<(Picture Picture, List<(byte[], int, int)> Levels)> packed = [];

    /// <summary>One of them takes the place of what was drawn.</summary>
    public static void ShowPacked()
    {
        if (packed.TryDequeue(out var next) && next.Picture) next.Picture.Fill(next.Levels);
    }

    void Write(string kind, Picture from, ReadOnlySpan<byte> pixels)
    {
        var all = pixels.ToArray();
        var place = PlaceOf(kind);
        var (width, height) = (from.Width, from.Height);
        Task.Run(() =>
        {
            try
            {
                MakeFolder();
                var picture = new Texture(width, height, all);
                Replace(place, Gpu.Packs ? Packing.FileOf(picture, fileLength: 0)! : TextureFile.Encode(picture));
                picture.Destroy();
                if (Gpu.Packs) packed.Enqueue((from, Packing.Read(place, width, height)));
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                // a full or foreign disk: next time they are taken again
                Log.WarnOnce($"pictures of far trees can't be kept: {error.Message}");
            }
        });

        static void Replace(string place, byte[] content)
        {
            // another copy of the game may be doing the same
            var draft = $"{place}.{Environment.ProcessId}";
            File.WriteAllBytes(draft, content);
            File.Move(draft, place, overwrite: true);
        }
    }
}
