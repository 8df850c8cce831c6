namespace Lorvex.Tests;

public sealed class WelcomeTests
{
    [Theory]
    [InlineData("", true)]
    [InlineData("-lxaddr 10.0.0.5 -lxsite http://10.0.0.5:8080", true)]
    [InlineData("-lxshots pictures", false)]
    [InlineData("-lxaddr 10.0.0.5 -testclient", false)]
    public void WhoPlaysIsGreeted(string switches, bool greeted) => Assert.Equal(greeted, LXWelcome.Greets(switches.Split(' ')));
}
