namespace Lorvex.Art;

/// <summary>What surfaces are made of: cloth, camouflage, dirt, wear. Colours are sRGB, 0..1; places in any unit you like.</summary>
public static class Paints
{
    public static Vector3 Hex(uint rgb) => new((rgb >> 16 & 255) / 255f, (rgb >> 8 & 255) / 255f, (rgb & 255) / 255f);

    public static float Smooth(float from, float to, float value)
    {
        var t = Math.Clamp((value - from) / (to - from), 0, 1);
        return t * t * (3 - 2 * t);
    }

    public static Vector3 Mix(Vector3 a, Vector3 b, float t) => Vector3.Lerp(a, b, Math.Clamp(t, 0, 1));

    /// <summary>Height of plain-woven threads, 0..1; one thread is one unit wide.</summary>
    public static float Weave(float x, float y)
    {
        var over = ((int)MathF.Floor(x) + (int)MathF.Floor(y) & 1) == 0;
        var (dx, dy) = (x - MathF.Floor(x) - 0.5f, y - MathF.Floor(y) - 0.5f);
        var (along, across) = over ? (dx, dy) : (dy, dx);
        return MathF.Sqrt(MathF.Max(0, 1 - 4 * across * across)) * (0.7f + 0.3f * MathF.Cos(along * MathF.PI));
    }

    /// <summary>Stitches along x, one every unit: 1 on the thread. <paramref name="off"/> is the distance from the seam's line.</summary>
    public static float Stitch(float x, float off, float width = 0.12f)
    {
        var along = x - MathF.Floor(x);
        return Smooth(width, width * 0.6f, MathF.Abs(off)) * Smooth(0.08f, 0.16f, along) * Smooth(0.78f, 0.7f, along);
    }

    /// <summary>Blots in layers, the later ones on top: colour, how much of the ground they cover (0..1), size. The first colour fills the rest.</summary>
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

    /// <summary>The same on a raster of little squares.</summary>
    public static Vector3 Digital(Vector3 at, float square, Vector3 ground, params ReadOnlySpan<(Vector3 Color, float Share, float Size)> layers) =>
        Blots(new Vector3(MathF.Floor(at.X / square), MathF.Floor(at.Y / square), MathF.Floor(at.Z / square)) * square, ground, layers);

    /// <summary>Paint rubbed off and dirt settled: <paramref name="edge"/> 0..1 says how exposed a place is, <paramref name="deep"/> how sheltered.</summary>
    public static Vector3 Worn(Vector3 color, Vector3 bare, Vector3 dirt, float edge, float deep, float grain) =>
        Mix(Mix(color, bare, Smooth(0.45f, 0.6f, edge + grain * 0.35f)), dirt, Smooth(0.35f, 0.8f, deep + grain * 0.3f) * 0.7f);
}
