namespace Lorvex.Tests;

public sealed class CodeTests
{
    /// <summary>It happens on a thread of its own while the game starts: what can't be compiled ahead would end the program.</summary>
    [Fact]
    public void AllOfTheGameCanBeCompiledAhead()
    {
        Code.MakeReady(typeof(LXStartUp).Assembly.GetTypes());
        Code.MakeReady(typeof(Code).Assembly.GetTypes());
    }
}
