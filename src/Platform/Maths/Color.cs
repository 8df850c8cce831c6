namespace Lorvex.Platform;

/// <summary>A colour as a designer types it (sRGB, 0..1); more than 1 is brighter than white.</summary>
public record struct Color(float R, float G, float B, float A = 1)
{
    public static readonly Color White = new(1, 1, 1);
    public static readonly Color Black = new(0, 0, 0);
    public static readonly Color Clear = new(0, 0, 0, 0);

    /// <summary>0xRRGGBB, as in a style sheet.</summary>
    public static Color Hex(uint rgb, float alpha = 1) => new((rgb >> 16 & 255) / 255f, (rgb >> 8 & 255) / 255f, (rgb & 255) / 255f, alpha);

    public readonly Color WithAlpha(float alpha) => new(R, G, B, alpha);
    public readonly Vector4 ToVector() => new(R, G, B, A);

    /// <summary>The light it stands for; alpha stays.</summary>
    public readonly Vector4 ToLinear() => new(Linear(R), Linear(G), Linear(B), A);

    public static Color OfLinear(Vector4 light) => new(Typed(light.X), Typed(light.Y), Typed(light.Z), light.W);

    public static Color Mix(Color from, Color to, float t) => Of(Vector4.Lerp(from.ToVector(), to.ToVector(), Math.Clamp(t, 0, 1)));
    public static Color Of(Vector4 v) => new(v.X, v.Y, v.Z, v.W);
    public static Color operator *(Color a, Color b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);

    /// <summary>Brighter or darker; alpha stays.</summary>
    public static Color operator *(Color color, float by) => new(color.R * by, color.G * by, color.B * by, color.A);

    static float Typed(float light) => light <= 0.0031308f ? light * 12.92f : 1.055f * MathF.Pow(light, 1 / 2.4f) - 0.055f;
    static float Linear(float value) => value <= 0.04045f ? value / 12.92f : MathF.Pow((value + 0.055f) / 1.055f, 2.4f);
}
