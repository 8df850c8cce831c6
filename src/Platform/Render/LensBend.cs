namespace Lorvex.Platform;

/// <summary>
/// The curve of the body camera's lens (Bodycam.glsl, the game's), for what is drawn over its picture. Places are 0..1 from one
/// corner, <c>wide</c> is width by height.
/// </summary>
public static class LensBend
{
    const float Depth = 0.18f;

    /// <summary>Which place of the straight picture is seen here.</summary>
    public static Vector2 Straight(Vector2 bent, float wide, float strength)
    {
        var off = bent - new Vector2(0.5f);
        return new Vector2(0.5f) + off * Shrinks(off, wide, strength);
    }

    /// <summary>Where a place of the straight picture is seen. Close to a thousandth of the picture after six steps.</summary>
    public static Vector2 Bent(Vector2 straight, float wide, float strength)
    {
        var off = straight - new Vector2(0.5f);
        var found = off;
        for (var i = 0; i < 6; i++) found = off / Shrinks(found, wide, strength);
        return new Vector2(0.5f) + found;
    }

    static float Shrinks(Vector2 off, float wide, float strength) =>
        1 - Depth * strength * (1 - (wide * wide * off.X * off.X + off.Y * off.Y) / (0.25f * wide * wide));
}
