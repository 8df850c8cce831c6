using System.Net.Sockets;

namespace Lorvex.Tests;

/// <summary>Mallory plays with a program of his own. Whatever he asks, the battle of the others stays theirs.</summary>
public sealed class HostileTests : WithHost
{
    static LXPlayer Mallory => LXNet.Players[1];

    static LXBrain Soldier => Mallory.Soldier!;

    /// <summary>What he asks, and what stays as it is.</summary>
    static readonly Dictionary<string, (Action<ScriptedClient> Asks, Func<object?> Stays)> cases = new()
    {
        ["leads the lobby that another leads"] = (static his => his.Do("match Bakhmut 99; start"),
            static () => (LXNet.Session.Map, LXNet.Session.BotCode)),
        ["orders the other side"] = (static his =>
        {
            his.Do("side 1 0; squad Moles");
            Order(his);
        }, static () => LXOffensive.OrderActive(1)),
        ["calls guns for a side that he has left"] = (static his =>
        {
            his.Do("side 1 0");
            his.Send(LXAsk.Support, static body =>
            {
                body.Write((byte)LXSupport.Kind.Crate);
                body.Vec(Vector3.UnitX);
            });
        }, static () => (LXBaseCrate.Near(0, Vector3.UnitX, 3), LXBaseCrate.Near(1, Vector3.UnitX, 3))),
        ["points beyond all maps"] = (static his => his.Send(LXAsk.Order, static body =>
        {
            body.Write((byte)1);
            body.Vec(new Vector3(1e30f, 0, 0));
        }), static () => LXOffensive.OrderActive(Soldier.Team)),
        ["takes what nobody has"] = (static his =>
        {
            his.Do("kit ak-of-death akm");
            his.Send(LXAsk.NewKit, static body =>
            {
                body.Write("m4a1");
                body.Write("g17");
                body.Write(new byte[4]);
            });
        }, static () => (Mallory.Primary, Mallory.Pistol, Soldier.Primary!.Def.Id)),
        ["kills with words"] = (static his => his.Send(LXAsk.ClaimHit, static body =>
        {
            body.Write(LXCopies.Soldiers.Numbers.Of(LXNet.Me!.Soldier));
            body.Write(new byte[7]);
        }), static () => (LXHealth.Of(LXNet.Me!.Soldier!).Hits, LXNet.Me.Soldier!.Alive)),
        ["fills everybody's line with what is on his weapons"] = (static his =>
            his.Send(LXAsk.Mods, static body => body.Write(new string('漢', 4000))), static () => Mallory.Silenced),
        ["drags somebody from afar"] = (static his =>
        {
            LXHealth.GoDown(LXNet.Me!.Soldier!);
            his.Send(LXAsk.Treat, static body =>
            {
                body.Write((byte)LXHealth.Wish.Drag);
                body.Write(LXCopies.Soldiers.Numbers.Of(LXNet.Me!.Soldier));
            });
        }, static () => LXHealth.IsDragged(LXNet.Me!.Soldier)),
    };

    public static TheoryData<string> Cases => [.. cases.Keys];

    static void Order(ScriptedClient his) => his.Send(LXAsk.Order, static body =>
    {
        body.Write((byte)LXOffensive.Order.Attack);
        body.Vec(Vector3.UnitX);
    });

    [Theory]
    [MemberData(nameof(Cases))]
    public void WhatHeMayNotDoChangesNothing(string name)
    {
        using var mallory = Player("Mallory");
        new Node("battle").Add<LXBattle>();
        new Node("floor") { Position = new(0, -0.5f, 0) }.Add<BoxCollider>().Size = new(300, 1, 300);
        LXNet.Me!.Soldier = Obedient(new(0, 0, 60));
        Mallory.Soldier = Obedient(Vector3.Zero);
        Soldier.Equip("akm", "colt1911", 2);
        Mallory.Team = 0;
        LXNet.Session.InBattle = true;
        LXNet.ScanSoldiers();
        Frames(20);
        var (asks, stays) = cases[name];
        var before = stays();
        asks(mallory);
        mallory.Do("ready");
        Until(static () => Mallory.Ready);
        Seconds(0.5f);
        Assert.Equal(before, stays());
        Assert.Equal(2, LXNet.Players.Count);
    }

    [Fact]
    public void WhoseLinkIsLostStopsAndHoldsHisFire()
    {
        using var mallory = Player("Mallory");
        var player = Mallory;
        player.Soldier = Obedient(Vector3.Zero);
        player.HasInput = true;
        player.InputAt = Time.Real;
        player.Pending = new() { Move = Vector3.UnitX, AimPoint = Vector3.UnitZ, Fire = true, Run = true, Crouch = true };
        LXNet.ApplyInput(player);
        Assert.True(player.Soldier.Input.Fire);
        player.InputAt -= 2;
        LXNet.ApplyInput(player);
        Assert.Equal(new LXInput { AimPoint = Vector3.UnitZ, Crouch = true, Brake = true }, player.Soldier.Input);
    }

    [Theory]
    [InlineData("  Taras  ", "Taras 2")]
    [InlineData("Ta\u200bra\u2060s\u3164", "Taras 2")]
    [InlineData("\u202Esaras", "saras")]
    [InlineData("Taras\u2003\u2003Bulba\n", "Taras Bulba")]
    [InlineData("漢字王", "漢字王")]
    [InlineData("न्दि", "न्दि")]
    [InlineData("a\u0301\u0301\u0301\u0301\u0301b", "a\u0301\u0301\u0301b")]
    [InlineData("12345678901234567😀", "12345678901234567")]
    [InlineData("\u200b", "Player")]
    public void NobodyPassesForSomebodyElse(string name, string seen)
    {
        LXNet.Players.Add(new() { Name = "Taras" });
        Assert.Equal(seen, LXNameRules.Distinct(LXNameRules.Clean(name)));
    }

    /// <summary>They would lock out everybody else, and systems end who takes too many threads.</summary>
    [Fact]
    public void WhoSaysNothingMakesWayForWhoDoes()
    {
        var silent = Enumerable.Range(0, 600).Select(static _ => new TcpClient("127.0.0.1", LXNet.Port)).ToArray();
        Until(static () => LXNet.Session.Link!.Living > 300, frames: false);
        Assert.InRange(LXNet.Session.Link!.Living, 300, 400);
        Until(static () => LXNet.Session.Link!.Living < 70);
        using var anna = Player("Anna");
        Assert.InRange(LXNet.Conns, 2, 66);
        foreach (var one in silent) one.Dispose();
    }
}
