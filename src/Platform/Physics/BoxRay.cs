using System.Runtime.CompilerServices;

namespace Lorvex.Platform;

/// <summary>A ray as boxes like it.</summary>
readonly struct BoxRay(Vector3 from, Vector3 direction)
{
    readonly Vector3 from = from;

    // a zero would make "nothing times infinity" where the ray runs along a side
    readonly Vector3 inverse = Vector3.One / new Vector3(Full(direction.X), Full(direction.Y), Full(direction.Z));

    static float Full(float value) => MathF.Abs(value) < 1e-20f ? 1e-20f : value;

    /// <summary>How far along the ray the box begins; more than the length = missed.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public float Enter(Vector3 min, Vector3 max, float length)
    {
        var one = (min - from) * inverse;
        var two = (max - from) * inverse;
        var near = Vector3.MinNative(one, two);
        var far = Vector3.MaxNative(one, two);
        var enter = MathF.Max(MathF.Max(near.X, near.Y), MathF.Max(near.Z, 0));
        var leave = MathF.Min(MathF.Min(far.X, far.Y), MathF.Min(far.Z, length));
        return enter <= leave * 1.000001f ? enter : float.MaxValue;
    }
}
