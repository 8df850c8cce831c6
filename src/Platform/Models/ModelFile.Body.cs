using System.Buffers.Binary;
using System.Runtime.InteropServices;
using Gltf = SharpGLTF.Schema2;

namespace Lorvex.Platform;

public static partial class ModelFile
{
    /// <summary>Fills the span with what lies there in a model's body.</summary>
    internal delegate void Bytes(int at, Span<byte> into);

    /// <summary>
    /// The large part of a .glb: lists of corners. Houses take a hundred megabytes, and mostly the GPU alone needs them: so
    /// they can be read again from the file.
    /// </summary>
    sealed class Body
    {
        readonly byte[] content;

        /// <summary>While the file is read.</summary>
        public readonly Bytes Now;

        /// <summary>At any time after that; none if it has to be kept.</summary>
        public readonly Bytes? Later;

        public Body(Gltf.ModelRoot root, string? file)
        {
            content = root.LogicalBuffers is [{ Content: { } only }] ? only : [];
            Now = (at, into) => content.AsSpan(at, into.Length).CopyTo(into);
            if (file != null && Path.GetExtension(file) == ".glb" && content.Length > 0) Later = FromFile(file);
        }

        public bool Holds(ArraySegment<byte> part) => part.Array == content;

        public Picture PictureOf(ReadOnlyMemory<byte> file)
        {
            if (Later is { } later && MemoryMarshal.TryGetArray(file, out var part) && Holds(part))
                return new(part.Offset, part.Count, later);
            var kept = file.ToArray();
            return new(0, kept.Length, (_, into) => kept.CopyTo(into));
        }

        static Bytes FromFile(string file)
        {
            var written = File.GetLastWriteTimeUtc(file);
            // the file's head, its description and how long that is; then how long the body is, and its kind
            Span<byte> length = stackalloc byte[4];
            using (var handle = File.OpenHandle(file)) RandomAccess.Read(handle, length, 12);
            var start = 20L + BinaryPrimitives.ReadInt32LittleEndian(length) + 8;
            return (at, into) =>
            {
                try
                {
                    using var handle = File.OpenHandle(file);
                    if (File.GetLastWriteTimeUtc(handle) == written && RandomAccess.Read(handle, into, start + at) == into.Length) return;
                    Log.WarnOnce($"{file} is another one by now: start the game anew to see it");
                }
                catch (Exception error) when (error is IOException or UnauthorizedAccessException)
                {
                    Log.WarnOnce($"{file} can't be read: {error.Message}");
                }
                into.Clear();
            };
        }
    }

    /// <summary>A whole picture file within that of a model: read there whenever somebody asks, or kept if it can't be.</summary>
    internal sealed class Picture(int at, int length, Bytes bytes)
    {
        Action<Span<byte>> read = into => bytes(at, into);

        public int Length => length;

        public void Read(Span<byte> into) => read(into);

        /// <summary>Another model shows the same: its file was seen last.</summary>
        public void StandsIn(Picture other) => read = other.read;
    }
}
