using System.Collections.Concurrent;
using System.Net;
using System.Text;

namespace Lorvex.Tests;

/// <summary>What a dedicated server wants to know of who comes.</summary>
public sealed class NewcomerTests : WithHost
{
    public NewcomerTests()
    {
        LXNet.Leave("");
        Assert.True(LXNet.HostDedicated(0), LXNet.Status);
        LXAdmin.ResetAll("test");
    }

    [Theory]
    [InlineData("Bob", true)]
    [InlineData("Al1", true)]
    [InlineData("Тарас", true)]
    [InlineData("  ab ", false)]
    [InlineData("123", false)]
    [InlineData(" Player 1", false)]
    [InlineData("s-o-l-d-i-e-r", false)]
    [InlineData("GUEST", false)]
    // who tells nothing of his machine comes in as well
    [InlineData("Olena", true, "")]
    public void AmongStrangersEverybodyHasANameOfHisOwn(string name, bool valid, string machine = "0123456789abcdef")
    {
        Assert.Equal(valid, LXNameRules.ValidName(name, out var why));
        Assert.Equal(valid, why == "");
        using var client = new ScriptedClient(LXNet.Port);
        client.Send(LXAsk.Hello, body =>
        {
            body.Write(LXNet.Version);
            body.Write(name);
            if (machine != "") body.Write(machine);
        });
        Until(() => client.Closed || client.Id >= 0);
        Assert.Equal(valid ? [] : [why], client.Texts.Where(static text => text.StartsWith("Choose")));
        Assert.Equal(valid, !client.Closed);
    }

    /// <summary>All that the service was asked.</summary>
    readonly ConcurrentQueue<string?> questions = [];

    /// <summary>Answers by the path that is asked for; any other isn't found.</summary>
    HttpListener Service(params (string Path, string Answer)[] answers)
    {
        var service = new HttpListener();
        var address = $"http://127.0.0.1:{Ports.Free()}/";
        service.Prefixes.Add(address);
        service.Start();
        _ = Task.Run(async () =>
        {
            while (service.IsListening)
            {
                var asked = await service.GetContextAsync();
                questions.Enqueue(asked.Request.RawUrl);
                var answer = Array.Find(answers, answer => answer.Path == asked.Request.RawUrl).Answer;
                asked.Response.StatusCode = answer != null ? 200 : 404;
                asked.Response.Close(Encoding.UTF8.GetBytes(answer ?? ""), willBlock: true);
            }
        });
        LXConfig.SocialSite = address.TrimEnd('/');
        return service;
    }

    [Fact]
    public void TheWebServiceTellsWhoHeIsAndWhoIsBannedOnAnyMachine()
    {
        using var service = Service(("/api/social/who?tag=0123456789abcdef", """{ "name": "x", "pid" : "4711" }"""));
        using var anna = Player("Anna");
        Until(static () => LXNet.Players is [{ Pid: "4711" }]);
        File.WriteAllText(Path.Combine(Folders.Data, "bans.txt"), "|ffffffffffffffff|Anna|rude||0|4711\n");
        using var again = Client("hello Anna");
        Until(() => again.Closed);
        Assert.StartsWith("BANNED", again.Texts.Last());
    }

    [Theory]
    [InlineData("""{ "ok" : true, "team" : "Alpha" }""", null)]
    [InlineData("""{ "ok" : false, "why" : "nolink" }""", "KICKED - PRIVATE SERVER (teams only)\nLink your Discord account")]
    [InlineData("""{ "other" : { "ok" : true } }""", "KICKED - PRIVATE SERVER (teams only)\nOnly players of an approved team")]
    public void APrivateServerAsksWhoMayEnter(string answer, string? refusal)
    {
        using var service = Service(("/api/onelife_access?device=0123456789abcdef", answer),
            ("/api/game_admin?device=0123456789abcdef", """{ "admin" : true }"""));
        LXNet.PrivateTeams = true;
        try
        {
            using var anna = Player("Anna");
            if (refusal == null) Until(() => anna.Last(LXTell.Admin) != null);
            else Until(() => anna.Closed);
            Assert.Equal(refusal != null, anna.Closed);
            Assert.StartsWith(refusal ?? "", anna.Texts.Last());
            // strangers would hold their places for as long as all questions about them take
            Assert.Equal(refusal == null, questions.Count > 1);
        }
        finally
        {
            LXNet.PrivateTeams = false;
        }
    }

    sealed record Answer(string Pid = "", bool Ok = false, string Why = "");

    [Theory]
    [InlineData("""{"ok":true,"why":"clan \"Wolf\" only"}""", "", true, "clan \"Wolf\" only")]
    [InlineData("""{"clan":{"pid":"9"}, "PID":4711, "why":null}""", "4711", false, "")]
    [InlineData("{}", "", false, "")]
    public void AnAnswerIsRead(string answer, string pid, bool ok, string why) =>
        Assert.Equal(new Answer(pid, ok, why), LXSite.Read<Answer>(answer));

    [Theory]
    [InlineData("<html>")]
    [InlineData("")]
    [InlineData("""{"ok":"maybe"}""")]
    public void WhatMakesNoSenseIsNoAnswer(string answer) => Assert.Null(LXSite.Read<Answer>(answer));
}
