namespace Lorvex.Tests;

public sealed class CodeTests
{
    [Fact]
    public void AllOfTheGameCanBeCompiledAhead()
    {
        Code.MakeReady(typeof(LXStartUp).Assembly.GetTypes());
        Code.MakeReady(typeof(Code).Assembly.GetTypes());
    }
}
