using System.Buffers;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Lorvex.Platform;

/// <summary>Triangles as they lie in the buffers of a vertex array.</summary>
readonly record struct Piece(uint VertexArray, DrawElementsType NumberType, int FirstNumber, int Numbers, int FirstCorner);

/// <summary>What the GPU knows of a corner: places 0 to 5 in every shader. What a mesh lacks is up, along x, white, nowhere.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 4)]
record struct Corner(Vector3 Position, ulong Normal, ulong Tangent, ulong Color, Vector2 Uv, Vector2 Uv2)
{
    static readonly ulong white = Geometry.Halves(Vector4.One);

    public static Corner Of(Mesh mesh, int at) => new(mesh.Positions[at],
        Geometry.Shorts(new Vector4(at < mesh.Normals.Length ? mesh.Normals[at] : Vector3.UnitY, 0)),
        Geometry.Shorts(at < mesh.Tangents.Length ? mesh.Tangents[at] : new Vector4(1, 0, 0, -1)),
        at < mesh.Colors.Length ? Geometry.Halves(mesh.Colors[at]) : white,
        at < mesh.Uv.Length ? mesh.Uv[at] : default, at < mesh.Uv2.Length ? mesh.Uv2[at] : default);
}

/// <summary>A mesh as the GPU holds it: on a <see cref="Shelf"/>, beside others.</summary>
sealed unsafe class Geometry
{
    static int made;

    /// <summary>For corners on their way: the runtime's own pool would keep eighty megabytes of them.</summary>
    static readonly ArrayPool<Corner> room = ArrayPool<Corner>.Create(maxArrayLength: 1 << 16, maxArraysPerBucket: 2);

    Shelf.Stretch? stretch;

    /// <summary>Where each part's corner numbers begin, and how many there are.</summary>
    (int First, int Count)[] parts = [];

    /// <summary>Small and unique: the draw list sorts by it.</summary>
    public readonly int Id = ++made;

    public int Version = -1;

    public uint VertexArray => stretch!.Shelf.VertexArray;

    /// <param name="part">Its number; so many of the first ones at once if it is below 0: they follow one another.</param>
    public Piece Piece(int part)
    {
        var (first, count) = part < 0 ? (parts[0].First, 0) : part < parts.Length ? parts[part] : default;
        for (var i = 0; i < -part; i++) count += parts[i].Count;
        return new Piece(VertexArray, stretch!.Shelf.NumberType, first, count, stretch.FirstCorner);
    }

    /// <summary>Only what changed, where the mesh knows it: a stroke of the shovel moves a few corners of thousands.</summary>
    [MethodImpl(Code.CalledOnce)]
    public void Upload(Mesh mesh)
    {
        using var piece = Delays.Of(mesh);
        var whole = Version < mesh.Moved.Since;
        var made = whole ? mesh.TakeCorners() : null;
        var count = made?.Count ?? mesh.Positions.Length;
        var (first, end) = whole ? (0, count) : (mesh.Moved.First, mesh.Moved.End);
        Version = mesh.Version;
        mesh.Moved = (Version, count, 0);
        if (whole)
        {
            var numbers = mesh.Parts.Sum(static part => part.Length);
            if (stretch == null || (stretch.Corners, stretch.Numbers) != (count, numbers))
            {
                stretch?.Give();
                stretch = Shelf.Take(count, numbers);
            }
            UploadNumbers(mesh.Parts, count);
        }
        if (end <= first) return;

        var corners = made ?? CornersOf(mesh, first, end);
        stretch!.Shelf.Write(stretch.FirstCorner + first, corners);
        room.Return(corners.Array!);
        mesh.LetGo();
    }

    /// <summary>From one to before another, in an array of the pool.</summary>
    [MethodImpl(Code.CalledOnce)]
    public static ArraySegment<Corner> CornersOf(Mesh mesh, int first, int end)
    {
        var corners = new ArraySegment<Corner>(room.Rent(end - first), 0, end - first);
        for (var i = first; i < end; i++) corners[i - first] = Corner.Of(mesh, i);
        return corners;
    }

    [MethodImpl(Code.CalledOnce)]
    void UploadNumbers(int[][] lists, int corners)
    {
        parts = new (int, int)[lists.Length];
        var (first, bytes) = (stretch!.FirstNumber, stretch.Shelf.NumberBytes);
        var length = stretch.Numbers * bytes;
        var all = ArrayPool<byte>.Shared.Rent(length);
        var next = 0;
        for (var i = 0; i < lists.Length; i++)
        {
            parts[i] = (first + next / bytes, lists[i].Length);
            foreach (var number in lists[i])
            {
                // a number that leads out of the mesh would take the driver down with it
                var safe = (uint)number < corners ? number : 0;
                if (bytes == sizeof(uint)) Unsafe.WriteUnaligned(ref all[next], safe);
                else Unsafe.WriteUnaligned(ref all[next], (ushort)safe);
                next += bytes;
            }
        }
        stretch.Shelf.WriteNumbers(first, all.AsSpan(0, length));
        ArrayPool<byte>.Shared.Return(all);
    }

    internal static ulong Shorts(Vector4 value) => Shorts(value, 32767);

    internal static ulong Shorts(Vector4 value, float scale)
    {
        var v = Vector4.Clamp(value, -Vector4.One, Vector4.One) * scale;
        return (ushort)(int)MathF.Round(v.X) | (ulong)(ushort)(int)MathF.Round(v.Y) << 16 | (ulong)(ushort)(int)MathF.Round(v.Z) << 32
            | (ulong)(ushort)(int)MathF.Round(v.W) << 48;
    }

    internal static ulong Halves(Vector4 value) =>
        BitConverter.HalfToUInt16Bits((Half)value.X) | (ulong)BitConverter.HalfToUInt16Bits((Half)value.Y) << 16
        | (ulong)BitConverter.HalfToUInt16Bits((Half)value.Z) << 32 | (ulong)BitConverter.HalfToUInt16Bits((Half)value.W) << 48;

    public void Free() => stretch?.Give();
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
