using System.Text.Json.Nodes;
using SharpGLTF.Memory;
using Gltf = SharpGLTF.Schema2;

namespace Lorvex.Platform;

/// <summary>
/// Models and clips as glTF (.glb, .gltf), the way any artist's tool opens them. What glTF has no words for (solid shapes,
/// measured points and numbers, shader names) travels in the "extras" of its nodes and materials.
/// </summary>
public static partial class ModelFile
{
    /// <summary>Between the name of a part and the number of its rougher level: "jacket~1" hangs on "jacket".</summary>
    const string LevelMark = "~";

    // ---- glTF is right-handed, we are left-handed: x turns round, and with it the winding; texture rows count from the top ----

    static Vector3 Mirror(Vector3 v) => new(-v.X, v.Y, v.Z);
    static Quaternion Mirror(Quaternion q) => new(q.X, -q.Y, -q.Z, q.W);

    // a mirrored surface has its bitangent on the other side
    static Vector4 MirrorTangent(Vector4 t) => new(-t.X, t.Y, t.Z, -t.W);

    static Vector2 Turn(Vector2 uv) => new(uv.X, 1 - uv.Y);

    static Matrix4x4 Mirror(Matrix4x4 m)
    {
        (m.M12, m.M13, m.M21) = (-m.M12, -m.M13, -m.M21);
        (m.M31, m.M41) = (-m.M31, -m.M41);
        return m;
    }

    static int[] OtherWinding(int[] corners)
    {
        var turned = (int[])corners.Clone();
        for (var i = 0; i + 2 < turned.Length; i += 3)
        {
            (turned[i + 1], turned[i + 2]) = (turned[i + 2], turned[i + 1]);
        }
        return turned;
    }

    // ---- four shorts: corner colours, which bones pull at a corner, and how strongly ----

    const float WhitestCorner = ushort.MaxValue;

    static readonly AttributeFormat fourShares = new(Gltf.DimensionType.VEC4, Gltf.EncodingType.UNSIGNED_SHORT, true);
    static readonly AttributeFormat fourNumbers = new(Gltf.DimensionType.VEC4, Gltf.EncodingType.UNSIGNED_SHORT);

    static ulong Shorts(Vector4 value)
    {
        var v = Vector4.Clamp(value, Vector4.Zero, new Vector4(WhitestCorner));
        return (ulong)MathF.Round(v.X) | (ulong)MathF.Round(v.Y) << 16 | (ulong)MathF.Round(v.Z) << 32 | (ulong)MathF.Round(v.W) << 48;
    }

    static Vector4 OfShorts(ulong four) =>
        new((ushort)four, (ushort)(four >> 16), (ushort)(four >> 32), (ushort)(four >> 48));

    /// <summary>glTF wants their sum to the last bit: the strongest takes what rounding leaves.</summary>
    static ulong ShortPulls(Vector4 pulls)
    {
        var strongest = 0;
        var left = (int)ushort.MaxValue;
        for (var i = 0; i < 4; i++)
        {
            if (pulls[i] > pulls[strongest]) strongest = i;
            pulls[i] = MathF.Round(pulls[i] * ushort.MaxValue);
            left -= (int)pulls[i];
        }
        pulls[strongest] += left;
        return Shorts(pulls);
    }

    // ---- normals: three shorts, and two bytes that fill them up ----

    static readonly AttributeFormat shortNormals = new(Gltf.DimensionType.VEC3, Gltf.EncodingType.SHORT, true);

    static ulong ShortNormal(Vector3 normal) => Geometry.Shorts(new Vector4(normal, 0));

    static Vector3 OfShortNormal(ulong three) => new Vector3((short)three, (short)(three >> 16), (short)(three >> 32)) / short.MaxValue;

    // ---- the second sheet is a map of the thing's own, which doesn't repeat: two shorts will do ----

    static readonly AttributeFormat shortUv = new(Gltf.DimensionType.VEC2, Gltf.EncodingType.UNSIGNED_SHORT, true);

    static uint Short(Vector2 uv) => (uint)MathF.Round(uv.X * ushort.MaxValue) | (uint)MathF.Round(uv.Y * ushort.MaxValue) << 16;

    static Vector2 OfShort(uint two) => new Vector2((ushort)two, two >> 16) / ushort.MaxValue;

    // ---- numbers in extras ----

    static JsonArray Json(Vector3 v) => [v.X, v.Y, v.Z];
    static JsonArray Json(Vector4 v) => [v.X, v.Y, v.Z, v.W];
    static JsonArray Json(Quaternion q) => [q.X, q.Y, q.Z, q.W];

    static float[] Floats(JsonNode? node) => node switch
    {
        JsonArray array => [.. array.Select(number => (float)number!.AsValue().GetValue<double>())],
        JsonValue one when one.TryGetValue<double>(out var number) => [(float)number],
        _ => [],
    };

    static Vector4 Vector(JsonNode? node)
    {
        var n = Floats(node);
        return new Vector4(n.ElementAtOrDefault(0), n.ElementAtOrDefault(1), n.ElementAtOrDefault(2), n.ElementAtOrDefault(3));
    }
}
