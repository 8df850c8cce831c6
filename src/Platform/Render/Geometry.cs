using System.Buffers;
using System.Runtime.CompilerServices;
using Silk.NET.OpenGL;

namespace Lorvex.Platform;

/// <summary>
/// A mesh as the GPU holds it: one buffer of corners, one of corner numbers. Places of the values in every shader:
/// 0 position, 1 normal, 2 tangent, 3 colour, 4 to 6 uv, 7 bone numbers, 8 bone weights.
/// </summary>
sealed unsafe class Geometry
{
    static int made;

    readonly uint corners = Window.GL.GenBuffer();
    readonly uint numbers = Window.GL.GenBuffer();

    /// <summary>Small and unique: the draw list sorts by it.</summary>
    public readonly int Id = ++made;

    public readonly uint VertexArray = Window.GL.GenVertexArray();
    public int Version = -1;
    public DrawElementsType NumberType { get; private set; }

    /// <summary>Where each part's corner numbers begin, in bytes, and how many there are.</summary>
    public (nint Start, int Count)[] Parts { get; private set; } = [];

    /// <summary>One part, or as many of the first ones as the number lies below 0: they follow one another.</summary>
    public (nint Start, int Count) Range(int part)
    {
        if (part >= 0) return Parts[part];
        var count = 0;
        for (var i = 0; i < -part; i++) count += Parts[i].Count;
        return (0, count);
    }

    /// <summary>Only what changed, where the mesh knows it: a stroke of the shovel moves a few corners of thousands.</summary>
    public void Upload(Mesh mesh)
    {
        var count = mesh.Positions.Length;
        var whole = Version < mesh.Moved.Since;
        var (first, end) = whole ? (0, count) : (mesh.Moved.First, mesh.Moved.End);
        Version = mesh.Version;
        mesh.Moved = (Version, count, 0);
        var gl = Window.GL;
        gl.BindVertexArray(VertexArray);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, corners);

        // lists that are missing or too short are left out; the shader then sees what Renderer set for all
        var hasNormals = mesh.Normals.Length == count;
        var hasTangents = mesh.Tangents.Length == count;
        var hasColors = mesh.Colors.Length == count;
        var hasWeights = mesh.Weights.Length == count;
        var size = 12 + (hasNormals ? 8 : 0) + (hasTangents ? 8 : 0) + (hasColors ? 8 : 0) + (hasWeights ? 16 : 0);
        Vector2[][] uvs = [mesh.Uv, mesh.Uv2, mesh.Uv3];
        foreach (var uv in uvs) size += uv.Length == count ? 8 : 0;

        var length = Math.Max(end - first, 0) * size;
        var data = ArrayPool<byte>.Shared.Rent(length);
        var offset = 0;
        Place(0, 3, VertexAttribPointerType.Float, false, mesh.Positions, static at => at);
        if (hasNormals) Place(1, 4, VertexAttribPointerType.Short, true, mesh.Normals, static normal => Shorts(new Vector4(normal, 0)));
        if (hasTangents) Place(2, 4, VertexAttribPointerType.Short, true, mesh.Tangents, Shorts);
        if (hasColors) Place(3, 4, VertexAttribPointerType.HalfFloat, false, mesh.Colors, Halves);
        for (var i = 0u; i < 3; i++)
            if (uvs[i].Length == count)
                Place(4 + i, 2, VertexAttribPointerType.Float, false, uvs[i], static uv => uv);
        if (hasWeights)
        {
            Place(7, 4, VertexAttribPointerType.UnsignedShort, false, mesh.Weights,
                static w => (ulong)(ushort)w.Bone0 | (ulong)(ushort)w.Bone1 << 16 | (ulong)(ushort)w.Bone2 << 32 | (ulong)(ushort)w.Bone3 << 48);
            Place(8, 4, VertexAttribPointerType.UnsignedShort, true, mesh.Weights, static w => Shorts(w.Weights, 65535));
        }
        if (whole)
        {
            gl.BufferData<byte>(BufferTargetARB.ArrayBuffer, data.AsSpan(0, length), BufferUsageARB.StaticDraw);
            UploadNumbers(mesh.Parts, count);
            Hold(length + mesh.Parts.Sum(static part => part.Length) * (NumberType == DrawElementsType.UnsignedInt ? 4L : 2));
        }
        else if (length > 0) gl.BufferSubData<byte>(BufferTargetARB.ArrayBuffer, (nint)first * size, data.AsSpan(0, length));
        ArrayPool<byte>.Shared.Return(data);

        void Place<T, TPacked>(uint at, int values, VertexAttribPointerType type, bool normalized, T[] list,
            Func<T, TPacked> pack) where TPacked : unmanaged
        {
            for (var i = first; i < end; i++) Unsafe.WriteUnaligned(ref data[(i - first) * size + offset], pack(list[i]));
            if (whole)
            {
                gl.EnableVertexAttribArray(at);
                gl.VertexAttribPointer(at, values, type, normalized, (uint)size, (void*)offset);
            }
            offset += sizeof(TPacked);
        }
    }

    void UploadNumbers(int[][] parts, int corners)
    {
        var wide = corners > 65536;
        NumberType = wide ? DrawElementsType.UnsignedInt : DrawElementsType.UnsignedShort;
        Parts = new (nint, int)[parts.Length];
        var bytes = wide ? 4 : 2;
        var length = parts.Sum(static part => part.Length) * bytes;
        var all = ArrayPool<byte>.Shared.Rent(length);
        var next = 0;
        for (var i = 0; i < parts.Length; i++)
        {
            Parts[i] = (next, parts[i].Length);
            foreach (var number in parts[i])
            {
                // a number that leads out of the mesh would take the driver down with it
                var safe = (uint)number < corners ? number : 0;
                if (wide) Unsafe.WriteUnaligned(ref all[next], safe);
                else Unsafe.WriteUnaligned(ref all[next], (ushort)safe);
                next += bytes;
            }
        }
        var gl = Window.GL;
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, numbers);
        gl.BufferData<byte>(BufferTargetARB.ElementArrayBuffer, all.AsSpan(0, length), BufferUsageARB.StaticDraw);
        ArrayPool<byte>.Shared.Return(all);
    }

    internal static ulong Shorts(Vector4 value) => Shorts(value, 32767);

    internal static ulong Shorts(Vector4 value, float scale)
    {
        var v = Vector4.Clamp(value, -Vector4.One, Vector4.One) * scale;
        return (ushort)(int)MathF.Round(v.X) | (ulong)(ushort)(int)MathF.Round(v.Y) << 16 | (ulong)(ushort)(int)MathF.Round(v.Z) << 32 | (ulong)(ushort)(int)MathF.Round(v.W) << 48;
    }

    internal static ulong Halves(Vector4 value) =>
        BitConverter.HalfToUInt16Bits((Half)value.X) | (ulong)BitConverter.HalfToUInt16Bits((Half)value.Y) << 16
        | (ulong)BitConverter.HalfToUInt16Bits((Half)value.Z) << 32 | (ulong)BitConverter.HalfToUInt16Bits((Half)value.W) << 48;

    long bytes;

    void Hold(long now)
    {
        Counters.Hold(meshes: now - bytes);
        bytes = now;
    }

    public void Free()
    {
        Hold(0);
        Gpu.Forget(Gpu.Kind.VertexArray, VertexArray);
        Gpu.Forget(Gpu.Kind.Buffer, corners);
        Gpu.Forget(Gpu.Kind.Buffer, numbers);
    }
}

public sealed partial class Mesh
{
    Geometry? geometry;

    /// <summary>The GPU doesn't have it yet, or not as it is now.</summary>
    internal bool Waits => geometry?.Version != Version;

    /// <summary>On the GPU, brought up to date.</summary>
    internal Geometry Geometry
    {
        get
        {
            geometry ??= new Geometry();
            if (geometry.Version == Version) return geometry;
            var began = Time.Real;
            geometry.Upload(this);
            Rehearsal.Spend(began);
            return geometry;
        }
    }

    protected override void Freed()
    {
        geometry?.Free();
        Rougher?.Destroy();
    }
}
