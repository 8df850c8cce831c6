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

    /// <summary>Of "package".</summary>
    const string Digest = "bc4a71180870f7945155fbb02f4b0a2e3faa2a62d6d31b7039013055ed19869a";

    [Theory]
    [InlineData("package", "", true)]
    [InlineData("changed on its way", Digest, false)]
    [InlineData("package", Digest, true)]
    public void OnlyWhatIsUnchangedIsKept(string fetched, string sha256, bool kept)
    {
        var folder = Directory.CreateTempSubdirectory("lorvex-update").FullName;
        var draft = Path.Combine(folder, "draft");
        var place = Path.Combine(folder, "documents", "update");
        File.WriteAllText(draft, fetched);
        Assert.Equal(kept, LXUpdate.Keep(draft, sha256, place));
        Assert.Equal(kept, File.Exists(place));
        Assert.False(File.Exists(draft));
        Directory.Delete(folder, recursive: true);
    }
}
