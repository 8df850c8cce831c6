namespace Lorvex.Tests;

public sealed class SkinTests : InWorld
{
    /// <summary>Column and row from the lower left, and how much of the pixel is covered.</summary>
    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(0, 63, 0)]
    [InlineData(5, 6, 0)]
    [InlineData(6, 6, 180)]
    [InlineData(32, 32, 255)]
    public void PanelsHaveTheirCornersCut(int column, int row, int alpha) =>
        Assert.Equal(alpha, LXUiSkin.Chamfer().Texture.Pixels[(row * 64 + column) * 4 + 3]);
}
