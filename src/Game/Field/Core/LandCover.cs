namespace Lorvex;

/// <summary>Each 0..1.</summary>
/// <param name="Rows">0 between the rows of a sown field, 1 on a row.</param>
internal readonly record struct LandCover(float Grass, float Straw = 0, float Plow = 0, float Rows = 0, float Scorch = 0)
{
    /// <summary>So much of the way to another.</summary>
    public LandCover Toward(LandCover other, float share) => share <= 0 ? this : new(float.Lerp(Grass, other.Grass, share),
        float.Lerp(Straw, other.Straw, share), float.Lerp(Plow, other.Plow, share), float.Lerp(Rows, other.Rows, share),
        float.Lerp(Scorch, other.Scorch, share));
}
