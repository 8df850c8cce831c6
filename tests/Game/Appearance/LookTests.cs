namespace Lorvex.Tests;

/// <summary>Looks as players compose them and others hear of them.</summary>
public class LookTests
{
    [Theory]
    [InlineData("top=1;;x;=3;pants=64;belt=-1;helm=2;helm=5", "helm=5;top=1")]
    [InlineData("cam_top=1;bala=4", "bala=4;cam_top=1")]
    [InlineData("vest=1;v=1;tc= 2", "tc=2;v=1;vest=1")]
    [InlineData("top=1=2;nothing;9", "")]
    [InlineData("", "")]
    public void CodesGoThereAndBack(string code, string read)
    {
        Assert.Equal(read, LXLook.Encode(LXLook.Parse(code)));
        Assert.Equal(read, LXLook.Encode(LXLook.Parse(read)));
    }

    [Fact]
    public void StrangersCantFillTheMemory()
    {
        Assert.Null(LXLook.Cached("top=1;" + new string('x', 2000)));
        Assert.Equal(64, LXLook.Parse(string.Join(';', Enumerable.Range(0, 140).Select(i => $"k{i}=1"))).Count);
    }

    [Fact]
    public void OnlyVariantsBesideTheUsualOneCostAnything()
    {
        Assert.Equal([200, 0, 0], Enumerable.Range(0, 3).Select(LXLook.Find(1, "helmet")!.Cost));
        Assert.Equal([150, 150, 150, 150, 0, 0], Enumerable.Range(0, 6).Select(LXLook.Find(0, "belt")!.Cost));
        Assert.Equal((54, 57), (Priced(0), Priced(1)));

        static int Priced(int side) => LXLook.Slots(side).Sum(slot =>
            Enumerable.Range(0, slot.Pieces.Length).Count(place => slot.Cost(slot.At(place)) > 0));
    }

    /// <summary>Players have stored the numbers of those that were there before.</summary>
    [Fact]
    public void ANewVariantTakesNobodysNumber()
    {
        var slot = new LXLook.Slot("", "", "", [new("Pixel"), new("Brand new") { Number = 4 }, new("Snow") { Number = 3 }]);
        Assert.Equal(("Snow", 4, false), (slot.Get(3).Label, slot.At(1), slot.Has(1)));
    }

    [Theory]
    [InlineData(9, "Left arm + right leg")]
    [InlineData(0, "Both arms + both legs")]
    [InlineData(12, "Both legs")]
    [InlineData(2, "Right arm")]
    public void TapeIsCalledByItsLimbs(int mask, string name) => Assert.Equal(name, LXLook.MaskName(mask));
}
