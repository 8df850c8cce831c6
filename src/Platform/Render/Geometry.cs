using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;
using Silk.NET.OpenGL;

namespace Lorvex.Platform;

/// <summary>Triangles as they lie in the buffers of a vertex array.</summary>
readonly record struct Piece(uint VertexArray, DrawElementsType NumberType, int FirstNumber, int Numbers, int FirstCorner);

/// <summary>What the GPU knows of a corner: places 0 to 5 in every shader. What a mesh lacks is up, along x, white, nowhere.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 4)]
record struct Corner(Vector3 Position, uint Normal, uint Tangent, ulong Color, Vector2 Uv, Vector2 Uv2)
{
    static readonly ulong white = Geometry.Halves(Vector4.One);

    public static Corner Of(Corners of, int at) => new(of.Positions[at],
        Direction(new Vector4(at < of.Normals.Length ? of.Normals[at] : Vector3.UnitY, 0)),
        Direction(at < of.Tangents.Length ? of.Tangents[at] : new Vector4(1, 0, 0, -1)),
        at < of.Colors.Length ? Geometry.Halves(of.Colors[at]) : white,
        at < of.Uv.Length ? of.Uv[at] : default, at < of.Uv2.Length ? of.Uv2[at] : default);

    /// <summary>Ten bits each way: a tenth of a degree, which nobody sees. Two are left for the side.</summary>
    static uint Direction(Vector4 value)
    {
        var v = Vector4.Clamp(value, -Vector4.One, Vector4.One) * 511;
        const uint ten = (1 << 10) - 1;
        // older drivers read the lowest number as -1, newer ones that and the next
        return (uint)(int)MathF.Round(v.X) & ten | ((uint)(int)MathF.Round(v.Y) & ten) << 10 | ((uint)(int)MathF.Round(v.Z) & ten) << 20
            | (value.W < 0 ? 2u : value.W > 0 ? 1u : 0) << 30;
    }
}

/// <summary>A whole mesh on its way to the GPU. Who takes it gives the lists back.</summary>
/// <param name="Numbers">Of all parts, so wide as their <see cref="Shelf"/> has them.</param>
/// <param name="Parts">How many each part has.</param>
sealed record Freight(Corner[] Corners, int Count, byte[] Numbers, int[] Parts)
{
    [MethodImpl(Code.CalledOnce)]
    public static Freight Of(Mesh mesh)
    {
        using var lists = new Lent();
        var from = mesh.Show(lists);
        var count = from.Count;
        var parts = new int[from.Parts.Length];
        var corners = Spare<Corner>.Take(count);
        for (var i = 0; i < count; i++) corners[i] = Corner.Of(from, i);

        for (var i = 0; i < parts.Length; i++) parts[i] = from.Part(i).Length;
        var wide = Shelf.IsWide(count);
        var numbers = Spare<byte>.Take(parts.Sum() * (wide ? sizeof(uint) : sizeof(ushort)));
        var next = 0;
        for (var i = 0; i < parts.Length; i++)
            foreach (var number in from.Part(i))
            {
                // a number that leads out of the mesh would take the driver down with it
                var safe = (uint)number < count ? number : 0;
                if (wide) Unsafe.WriteUnaligned(ref numbers[next], safe);
                else Unsafe.WriteUnaligned(ref numbers[next], (ushort)safe);
                next += wide ? sizeof(uint) : sizeof(ushort);
            }
        return new(corners, count, numbers, parts);
    }

    public void Give()
    {
        Spare<Corner>.Give(Corners);
        Spare<byte>.Give(Numbers);
    }
}

/// <summary>A mesh as the GPU holds it: on a <see cref="Shelf"/>, beside others.</summary>
sealed unsafe class Geometry
{
    static int made;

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
        var first = mesh.Moved.First;
        var end = mesh.Moved.End;
        Version = mesh.Version;
        mesh.Moved = (Version, mesh.CornerCount, 0);
        if (whole) UploadWhole(mesh);
        else if (first < end) UploadMoved(mesh, first, end);
        mesh.LetGo();
    }

    void UploadWhole(Mesh mesh)
    {
        var freight = mesh.TakeFreight() ?? Freight.Of(mesh);
        var count = freight.Count;
        var numbers = freight.Parts.Sum();
        if (stretch == null || (stretch.Corners, stretch.Numbers) != (count, numbers))
        {
            stretch?.Give();
            stretch = Shelf.Take(count, numbers);
        }
        parts = new (int, int)[freight.Parts.Length];
        var first = stretch.FirstNumber;
        for (var i = 0; i < parts.Length; i++)
        {
            parts[i] = (first, freight.Parts[i]);
            first += freight.Parts[i];
        }
        stretch.Shelf.WriteNumbers(stretch.FirstNumber, freight.Numbers.AsSpan(0, numbers * stretch.Shelf.NumberBytes));
        if (count > 0) stretch.Shelf.Write(stretch.FirstCorner, freight.Corners.AsSpan(0, count));
        freight.Give();
    }

    void UploadMoved(Mesh mesh, int first, int end)
    {
        using var lists = new Lent();
        var from = mesh.Show(lists);
        var corners = lists.Take<Corner>(end - first);
        for (var i = first; i < end; i++) corners[i - first] = Corner.Of(from, i);
        stretch!.Shelf.Write(stretch.FirstCorner + first, corners.AsSpan(0, end - first));
    }

    internal static ulong Shorts(Vector4 value) => Shorts(value, 32767);

    internal static ulong Shorts(Vector4 value, float scale)
    {
        var whole = Vector128.ConvertToInt32(Vector128.Round((Vector4.Clamp(value, -Vector4.One, Vector4.One) * scale).AsVector128()));
        return Vector128.Narrow(whole, whole).AsUInt64().ToScalar();
    }

    /// <summary>The direction that <see cref="Shorts(Vector4)"/> has packed.</summary>
    internal static Vector4 OfShorts(ulong packed) =>
        Vector128.ConvertToSingle(Vector128.WidenLower(Vector128.CreateScalar(packed).AsInt16())).AsVector4() / short.MaxValue;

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
        TakeFreight()?.Give();
        Rougher?.Destroy();
    }
}
