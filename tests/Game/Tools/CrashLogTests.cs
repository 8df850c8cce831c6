namespace Lorvex.Tests;

public sealed class CrashLogTests : WithHost
{
    [Theory]
    [InlineData("start\n1s Error: x\n#CLEAN\n\n \n", false)]
    [InlineData("start\n#CLEAN\nresume 12s\n", true)]
    [InlineData("start\n1s Error: cut sho", true)]
    public void OnlyARunThatEndedWithoutAWordIsReported(string log, bool reported) =>
        Assert.Equal(reported, LXCrashLog.ReportOf(log) != null);

    [Fact]
    public void AReportIsShortAndTellsNoSecrets()
    {
        var log = string.Concat(Enumerable.Range(0, 1000).Select(static line => $"{line}s Error: GET /who?device=0123abcd&tag=ffff&x=1\n"));
        var report = LXCrashLog.ReportOf(log)!;
        Assert.InRange(report.Length, 1000, 14_000);
        Assert.DoesNotContain("0123abcd", report);
        Assert.DoesNotContain("ffff", report);
        Assert.Contains("999s Error: GET /who?device=?&tag=?&x=1", report);
        Assert.DoesNotContain("850s", report);
    }

    /// <summary>A host can make his guest's program complain as often as he likes.</summary>
    [Fact]
    public void AFloodOfWarningsNeitherFillsTheDiskNorHidesTheEnd()
    {
        var written = Enumerable.Range(0, 20_000).Count(static i => LXCrashLog.LineOf(LogLevel.Warning, $"{i} refused", "") != null);
        Assert.InRange(written, 100, 1000);
        Assert.EndsWith("s Exception: out of luck @ here", LXCrashLog.LineOf(LogLevel.Exception, "out of luck", "here"));
    }

    [Fact]
    public void AServerHearsOneReportOfEveryPlayer()
    {
        var heard = new List<string>();
        void Note(LogLevel level, string line, string stack)
        {
            if (line.StartsWith("[LX-CRASH]")) heard.Add(line);
        }
        Log.Written += Note;
        using var anna = Player("Anna");
        for (var i = 0; i < 3; i++) anna.Send(LXAsk.CrashReport, static body => body.Write("first\n\n\u001b[31msecond\n"));
        anna.Do("ready");
        Until(static () => LXNet.Players[1].Ready);
        using var borys = Player("Borys");
        borys.Send(LXAsk.CrashReport, static body => body.Write("his"));
        borys.Do("ready");
        Until(static () => LXNet.Players[2].Ready);
        Log.Written -= Note;
        Assert.Equal(["[LX-CRASH] Anna | first", "[LX-CRASH] Anna | [31msecond", "[LX-CRASH] Borys | his"], heard);
    }
}
