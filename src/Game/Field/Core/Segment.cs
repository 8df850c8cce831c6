namespace Lorvex;

/// <summary>A straight piece of a trench or a road, from (Ua, Va) to (Ub, Vb).</summary>
internal readonly record struct Segment(float Ua, float Va, float Ub, float Vb)
{
    /// <summary>How far a place is from it. A piece without length is a point.</summary>
    public float Distance(float u, float v)
    {
        var du = Ub - Ua;
        var dv = Vb - Va;
        var t = Math.Clamp(((u - Ua) * du + (v - Va) * dv) / MathF.Max(du * du + dv * dv, 0.0001f), 0, 1);
        return new DetVec2(u - Ua - du * t, v - Va - dv * t).Length;
    }
}
