using Lorvex.Stages;

namespace Lorvex.Tests;

/// <summary>A host in this process, and players who reach it over real sockets.</summary>
public abstract class WithHost : InWorld, IDisposable
{
    protected WithHost()
    {
        Scenes.Add(LXScenes.MenuScene, static () => { });
        Scenes.Add(LXScenes.BattleScene, static () => { });
        Assert.True(LXNet.Host("Host", 0), LXNet.Status);
    }

    protected static ScriptedClient Client(string script = "")
    {
        var client = new ScriptedClient(LXNet.Port);
        client.Do(script);
        return client;
    }

    /// <summary>Frames go on until it is so.</summary>
    protected static void Until(Func<bool> so)
    {
        for (; !so(); Thread.Sleep(1)) Frames();
    }

    protected static ScriptedClient Player(string name)
    {
        var client = Client($"hello {name}");
        Until(() => client.Id >= 0 && client.Last(102) != null);
        return client;
    }

    void IDisposable.Dispose()
    {
        LXNet.Leave("");
        Dispose();
    }
}

public sealed class LinkTests : WithHost
{
    [Fact]
    public void WhoComesIsWelcomedAndToldTheLobby()
    {
        using var anna = Player("Anna");
        Until(() => LXNet.Players.Count == 2);
        Assert.Equal((1, "Anna"), (LXNet.Players[1].Team, LXNet.Players[1].Name));
        using var borys = Player("Borys");
        Assert.Equal(0, LXNet.Players[2].Team);
        Until(() => anna.Texts.Contains("Borys joined"));

        borys.Dispose();
        Until(() => anna.Texts.Contains("Borys left"));
        Assert.Equal(2, LXNet.Players.Count);
    }

    [Theory]
    [InlineData("hello Anna lx-mp-25-old", "Old version: download the latest Lorvex version on Discord to play")]
    public void ARefusalIsReadBeforeTheDoorCloses(string script, string text)
    {
        for (var i = 0; i < 50; i++)
        {
            using var client = Client(script + "; ready; ready; ready");
            Until(() => client.Closed);
            Assert.Equal([text], client.Texts);
        }
        Assert.Single(LXNet.Players);
    }
}
