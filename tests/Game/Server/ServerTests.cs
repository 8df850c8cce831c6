using System.Net;
using System.Net.Sockets;

namespace Lorvex.Tests;

public sealed class ServerTests : InWorld
{
    /// <summary>One life beats frontline, which beats capture; bots are two digits.</summary>
    [Theory]
    [InlineData("", 0, true, false, 0)]
    [InlineData("-capture -bots 5", 1, true, false, 5)]
    [InlineData("-capture -frontline -bots 150", 2, false, false, 99)]
    [InlineData("-onelife -capture -bots -3", 2, false, true, 0)]
    public void TheSwitchesSayWhatIsPlayed(string switches, int mode, bool points, bool oneLife, int bots)
    {
        Scenes.Add(LXScenes.MenuScene, static () => { });
        try
        {
            Switches.Set(["-headless", "-lxserver", "-port", $"{Ports.Free()}", .. switches.Split(' ')]);
            LXServer.Boot();
            Assert.True(LXNet.Session.Kind == LXSessionKind.WarServer && LXNet.Players.Count == 0, LXNet.Status);
            Assert.Equal((mode, points, oneLife, bots), (LXRotation.ForcedMode, LXFrontline.Points, LXOneLife.Mode, LXRounds.Plan.Bots));
        }
        finally
        {
            LXNet.Leave("");
            Switches.Set();
            Log.Kept = null;
            LXRotation.ForcedMode = 0;
            Time.FrameCap = 0;
            Time.LongestFrame = 0.1f;
        }
    }

    /// <summary>A server that was started anew goes on where it stopped, whatever became of its note.</summary>
    [Theory]
    [InlineData("3", 3)]
    [InlineData("5", 5)]
    [InlineData("2147483647", int.MaxValue)]
    [InlineData("-7", -1)]
    [InlineData("three", -1)]
    public void TheRotationGoesOn(string noted, int last)
    {
        ForgetOtherServers();
        File.WriteAllText(LXRotation.RotationFile, noted);
        Assert.Equal(LXRotation.Rounds[(int)((last + 1L) % LXRotation.Rounds.Length)], LXRotation.NextRound());
    }

    /// <summary>In the lobby and at the end of a round everybody reads what is really played next, also on an operator's one map.</summary>
    [Theory]
    [InlineData(null), InlineData("Hostomel")]
    public void WhatIsAnnouncedIsPlayed(string? only)
    {
        Directory.CreateDirectory(Folders.Data);
        File.WriteAllText(LXRotation.RotationFile, "3");
        Environment.SetEnvironmentVariable("LX_MAP", only);
        try
        {
            for (var i = 0; i < 3; i++)
            {
                var announced = LXRotation.Upcoming;
                Assert.Equal(only ?? announced.Map, announced.Map);
                Assert.Equal(announced, LXRotation.NextRound());
            }
        }
        finally
        {
            Environment.SetEnvironmentVariable("LX_MAP", null);
        }
    }

    /// <summary>The first that other servers read: they choose another map.</summary>
    [Fact]
    public void ItsStatusNamesTheMapThatItWillPlay()
    {
        Directory.CreateDirectory(Folders.Data);
        Assert.True(LXNet.HostDedicated(0, war: true), LXNet.Status);
        File.WriteAllText(LXRotation.RotationFile, "2");
        LXRotation.Index = -1;
        Assert.NotEqual(LXNet.Session.Map, LXRotation.Upcoming.Map);
        Frames();
        Assert.Contains($"\"map\":\"{LXRotation.Upcoming.Map}\"",
            File.ReadAllText(Path.Combine(Folders.Data, $"status-{LXNet.Port}.json")));
        LXNet.Leave("");
    }

    /// <summary>He waits for his battle in the lobby.</summary>
    [Fact]
    public void WhoPlaysAloneReadsWhichMapHeChose()
    {
        Assert.True(LXNet.HostOffline("Marko", "Hostomel", capture: false, 0, 1, 1), LXNet.Status);
        Assert.Equal(("Hostomel", "FRONTLINE"), (LXNet.Session.Map, LXFrontline.ModeName));
        LXNet.Leave("");
    }

    /// <summary>He reads it before he hosts.</summary>
    [Fact]
    public void FriendsFindAnOfflineWarWhereItsHostWasToldAlsoWhenSomebodyHasTheUsualPort()
    {
        using var other = new TcpListener(IPAddress.Any, LXNet.PortForFriends());
        other.Start();
        var told = LXNet.PortForFriends();
        Assert.True(LXNet.HostOffline("Marko", "Hostomel", capture: false, 0, 1, 1), LXNet.Status);
        Assert.Equal(told, LXNet.Port);
        LXNet.Leave("");
    }
}
