namespace Lorvex.Tests;

public sealed class UpdateTests
{
    [Theory]
    [InlineData("2.10", "2.9", true)]
    [InlineData("2.9", "2.10", false)]
    [InlineData("2.6", "2.6.0", false)]
    [InlineData("2.6.1", "2.6", true)]
    [InlineData("2.6b", "2.5", false)]
    [InlineData("", "2.5", false)]
    public void VersionsCompareNumberByNumber(string version, string than, bool newer) =>
        Assert.Equal(newer, LXUpdate.Newer(version, than));
}
