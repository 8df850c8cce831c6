namespace Lorvex.Art;

/// <summary>What surfaces are made of: cloth, camouflage, dirt, wear. Colours are sRGB, 0..1; places in any unit you like.</summary>
public static class Paints
{
    public static Vector3 Hex(uint rgb) => Color.Hex(rgb).ToVector().AsVector3();

    public static float Smooth(float from, float to, float value)
    {
        var t = Math.Clamp((value - from) / (to - from), 0, 1);
        return t * t * (3 - 2 * t);
    }

    public static Vector3 Mix(Vector3 a, Vector3 b, float t) => Vector3.Lerp(a, b, Math.Clamp(t, 0, 1));

    /// <summary>
    /// Blots in layers, the later ones on top: colour, how much of the ground they cover
    /// (0..1), size. The first colour fills the rest.
    /// </summary>
    public static Vector3 Blots(Vector3 at, Vector3 ground, params ReadOnlySpan<(Vector3 Color, float Share, float Size)> layers)
    {
        var color = ground;
        var layer = 0;
        foreach (var (blot, share, size) in layers)
        {
            var value = Noise.Rough(at / size + new Vector3(layer * 31.7f, 0, layer * 7.3f), 4);
            // rough noise is bell shaped: this threshold gives about the wanted share
            if (value > (0.5f - share) * 0.62f) color = blot;
            layer++;
        }
        return color;
    }
}
