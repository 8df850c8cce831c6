namespace Lorvex.Tests;

/// <summary>Grey cloth that is dyed when somebody wears it.</summary>
public class DyeTests : InWorld
{
    [Theory]
    [InlineData(0, 0, 0, 0)]
    [InlineData(1, 0, 0, 0.44468f)]
    [InlineData(0, 1, 0, 0.64120f)]
    public void ChanceIsTheSameEverywhere(int x, int y, int seed, float value) => Assert.Equal(value, Camo.Hash(x, y, seed), 5);

    /// <summary>The first value of 256 that each colour has; blots have a fifth one.</summary>
    [Theory]
    [InlineData(false, "0 102 133 159")]
    [InlineData(true, "0 92 120 143 169")]
    public void ColoursBeginWhereTheyShould(bool blots, string first)
    {
        var colors = blots ? Camo.Multi : Camo.MM14;
        var bands = Camo.Bands(colors, blots ? Camo.Blots : Camo.Squares);
        Assert.Equal(first, string.Join(' ', colors.Select(color => Array.IndexOf(bands, color))));
    }

    [Theory]
    [InlineData(0, 0, 1024, 6)]
    [InlineData(1, 1, 512, 3)]
    [InlineData(0, 2, 256, 2)]
    [InlineData(0, 1, 1024, 2)]
    public void SquaresAreAsLargeOnEveryPicture(int side, int squad, int width, int block) =>
        Assert.Equal(block, new Camo(side, squad).Block(width));
}
