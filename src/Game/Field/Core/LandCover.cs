namespace Lorvex;

/// <summary>Each 0..1.</summary>
/// <param name="Rows">0 between the rows of a sown field, 1 on a row.</param>
internal readonly record struct LandCover(float Grass, float Straw = 0, float Plow = 0, float Rows = 0, float Scorch = 0);
