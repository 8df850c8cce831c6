using System.Security.Cryptography;
using System.Text;

namespace Lorvex.Tests;

/// <summary>Who may keep order from above, and what happens to soldiers that he moves.</summary>
public sealed class MasterTests : WithHost
{
    const string Code = "OVER THE FIELD";

    public MasterTests()
    {
        LXNet.Leave("");
        new Node("floor").Add(new BoxCollider { Center = new Vector3(0, -0.5f, 0), Size = new Vector3(400, 1, 400) });
        Environment.SetEnvironmentVariable("LX_ADMIN_SHA256", Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(Code))));
    }

    static float[] Gaps(LXBrain soldier) =>
        [.. soldier.Body.Skeleton.Parts.Select(part => Vector3.Distance(part.Rigid.Position, soldier.Body.Skeleton.Pelvis.Rigid.Position))];

    [Theory]
    [InlineData("runs")]
    [InlineData("sits")]
    [InlineData("lies")]
    public void WhoIsMovedStaysWholeAndStands(string does)
    {
        var soldier = Obedient(new(0, 0, 4));
        Seconds(1);
        if (does == "sits") Assert.True(LXCar.Spawn("M1114", default, Quaternion.Identity, 0)!.GetIn(soldier, 2));
        if (does == "lies") soldier.Body.Enter(LXBodyPhase.Falling);
        for (var i = 0; i < 75; i++)
        {
            if (does == "runs") soldier.Body.Orders = new() { Active = true, Move = true, MoveTo = soldier.Here + Vector3.UnitZ * 9,
                Speed = 5 };
            Frames();
        }
        soldier.Body.Orders = new() { Active = true };
        var there = new Vector3(60, 0, -40);
        var before = Gaps(soldier);
        LXGameMaster.Teleport(soldier, there);
        if (does != "sits") Assert.All(Gaps(soldier).Zip(before), static gap => Assert.Equal(gap.Second, gap.First, 0.001f));
        Seconds(2);
        Assert.InRange(Vector3.Distance(soldier.Here.Flat, there.Flat), 0, 0.6f);
        Assert.True(soldier.Body.IsBalanced, soldier.Body.State);
    }

    [Theory]
    [InlineData("127.0.0.1", 7777, true)]
    [InlineData("::1", 7781, true)]
    [InlineData("localhost", 7777, true)]
    [InlineData("127.0.0.1", 7900, false)]
    [InlineData("192.168.1.20", 7827, false)]
    [InlineData("play.example.org", 7777, false)]
    [InlineData(null, 0, false)]
    public void NoStrangerHearsTheCode(string? address, int port, bool may) => Assert.Equal(may, LXGameMaster.MayHearCode(address, port));

    [Fact]
    public void AfterFiveWrongCodesNobodyIsHeardAndWhoComesAgainWaits()
    {
        Assert.True(LXNet.HostDedicated(0), LXNet.Status);
        for (var visit = 0; visit < 2; visit++)
        {
            using var anna = Player("Anna");
            for (var guess = 0; guess < 3; guess++) anna.Send(LXAsk.AdminCode, static body => body.Write("guess"));
            anna.Do("ready");
            Until(static () => LXNet.Players is [{ Ready: true }]);
            anna.Dispose();
            Until(static () => LXNet.Players.Count == 0);
        }
        using var late = Player("Anna");
        late.Send(LXAsk.AdminCode, static body => body.Write(Code));
        late.Do("ready");
        Until(static () => LXNet.Players is [{ Ready: true }]);
        Assert.False(LXNet.Players[0].Admin);
        LXGameMaster.ForgetGuesses();
        LXNet.Players[0].CodeTries = 5;
        late.Send(LXAsk.AdminCode, static body => body.Write(Code));
        late.Send(LXAsk.Ready, static body => body.Write(false));
        Until(static () => LXNet.Players is [{ Ready: false }]);
        Assert.False(LXNet.Players[0].Admin);
        LXNet.Players[0].CodeTries = 4;
        late.Send(LXAsk.AdminCode, static body => body.Write(Code));
        Until(() => late.Last(LXTell.Admin) != null);
    }

    [Fact]
    public void OnlyWhoHasRightsIsObeyed()
    {
        Assert.True(LXNet.HostDedicated(0), LXNet.Status);
        using var anna = Player("Anna");
        using var borys = Player("Borys");
        var soldier = Obedient(Vector3.Zero);
        var bot = Obedient(Vector3.UnitX * 5);
        LXNet.Players[1].Soldier = soldier;
        LXNet.Session.InBattle = true;
        LXNet.ScanSoldiers();

        void Ask(LXGameMaster.Deed deed, LXBrain about, Vector3 at = default)
        {
            anna.Send(LXAsk.Master, body =>
            {
                body.Write((byte)deed);
                body.Write(LXCopies.Soldiers.Numbers.Of(about));
                body.Vec(at);
            });
            // answers come in the order of the questions
            var answers = anna.Heard.Count(static heard => heard.Type == LXTell.Pong);
            anna.Send(LXAsk.Ping, static body => body.Write(new byte[9]));
            Until(() => anna.Heard.Count(static heard => heard.Type == LXTell.Pong) > answers);
        }

        Ask(LXGameMaster.Deed.Kill, bot);
        Assert.True(bot.Alive);
        LXNet.Players[0].Admin = true;
        // one step beyond what can be meant
        Ask(LXGameMaster.Deed.Bring, bot, new(4000, 10, 3000));
        Assert.InRange(bot.Here.Length(), 0, 10);
        Ask(LXGameMaster.Deed.Bring, bot, new(30, 0, 0));
        Assert.InRange(bot.Here.X, 29, 31);
        Ask(LXGameMaster.Deed.Kill, bot);
        Assert.False(bot.Alive);
        Ask(LXGameMaster.Deed.Kick, bot);
        Ask(LXGameMaster.Deed.Kick, soldier);
        Until(() => borys.Closed);
        Assert.Contains("KICKED by an admin", borys.Texts.Last());
    }
}
