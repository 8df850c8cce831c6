namespace Lorvex.Tests;

public sealed class CaptureTests
{
    [Theory]
    [InlineData("1,2|3,4;5,6", "1,2|3,4 5,6|5,6")]
    [InlineData("7", "7|7")]
    public void WaysToHoldAWeaponAreReadInPairs(string asked, string expected) =>
        Assert.Equal(expected, string.Join(' ', LXCapture.HoldsOf(asked).Select(static way => $"{way.Hold}|{way.Ready}")));

    [Fact]
    public void OnlyWholePairsTuneTheLead()
    {
        var yaw = LXBodycam.LeadYaw;
        var from = LXVaskView.StockFromGrip;
        LXCapture.Tune("yaw,pivz=0.1,yaw=1=2,yaw=much,other=3");
        Assert.Equal((yaw, new Vector3(0, 0, 0.1f)), (LXBodycam.LeadYaw, LXVaskView.StockFromGrip));
        LXVaskView.StockFromGrip = from;
    }

    [Fact]
    public void EveryRifleIsTriedOnceAndTheGrenadeLast()
    {
        var stages = LXShotTest.Stages();
        Assert.Equal(stages.Count, stages.Distinct().Count());
        Assert.Equal("GRENADE", stages[^1]);
        Assert.Contains("ak74", stages);
    }
}
