using System.Runtime.CompilerServices;

namespace Lorvex.Tests;

/// <summary>The next battle begins without the last one in memory.</summary>
public class ForgettingTests : InWorld
{
    [Fact]
    public void NothingOfABattleStaysWhenItIsOver()
    {
        // services that lived for the whole run died with other tests
        var before = Leftovers.Find();
        var fought = Fight();
        Scenes.Add("peace", () => { });
        Scenes.Load("peace");
        Seconds(2);
        GC.Collect();
        GC.WaitForPendingFinalizers();
        GC.Collect();
        Assert.DoesNotContain(fought, soldier => soldier.IsAlive);
        // one line for each static field that should forget, when its battle ends
        Assert.Equal("", string.Join('\n', Leftovers.Find().Except(before)));
    }

    /// <summary>A server's round lasts long, and it buries hundreds.</summary>
    [Fact]
    public void TheFallenAreForgottenWhileTheirBattleGoesOn()
    {
        World.Begin<LXPerf>();
        World.Begin<LXOffensive>();
        World.Begin<LXPaymaster>();
        new Node("floor") { Position = new Vector3(0, -0.5f, 0) }.Add<BoxCollider>().Size = new Vector3(50, 1, 50);
        new Node("battle").Add<LXBattle>();
        Frames(2);
        var fallen = Fall();
        Seconds(3);
        GC.Collect();
        GC.WaitForPendingFinalizers();
        GC.Collect();
        Assert.True(LXBattle.Instance);
        Assert.DoesNotContain(fallen, soldier => soldier.IsAlive);
    }

    /// <summary>A player, who takes a point before, and a bot.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    static WeakReference[] Fall()
    {
        var point = new Node("A").Add<LXBasePoint>();
        LXBrain[] soldiers = [Obedient(Vector3.Zero), Obedient(Vector3.UnitX)];
        soldiers[0].PlayerControlled = true;
        Seconds(1);
        point.Owner = soldiers[0].Team;
        Seconds(1);
        foreach (var soldier in soldiers) LXHealth.Kill(soldier, null);
        Seconds(1);
        foreach (var soldier in soldiers) soldier.Node.Destroy();
        return [.. soldiers.Select(soldier => new WeakReference(soldier))];
    }

    // locals live as long as their method
    [MethodImpl(MethodImplOptions.NoInlining)]
    static WeakReference[] Fight()
    {
        World.Begin<LXCorpses>();
        new Node("floor") { Position = new Vector3(0, -0.5f, 0) }.Add<BoxCollider>().Size = new Vector3(50, 1, 50);
        LXScene.MakeCamera("eye", Vector3.UnitY, Quaternion.Identity);
        var battle = new Node("battle").Add<LXBattle>();
        battle.Node.Add<LXCombat>();
        Frames(2);
        LXBrain[] soldiers = [.. Enumerable.Range(0, 6).Select(i => Obedient(new Vector3(i * 0.6f, 0, 0)))];
        foreach (var soldier in soldiers) LXGun.Equip(soldier.Body, LXWeaponList.All[1]);
        battle.OnFoot.Take(soldiers[4]);
        Seconds(1);
        LXCombat.Blow(new Vector3(0, 0, -1), soldiers[0].Body, 1);
        soldiers[1].Body.Rifle!.Drop(Vector3.Zero, hang: true);
        LXHealth.GoDown(soldiers[2]);
        LXHealth.Kill(soldiers[3], null);
        for (var i = 0; i < 200; i++)
        {
            soldiers[5].Body.Orders = new LXOrders { Active = true, Move = true, Speed = 2, MoveTo = soldiers[3].Here };
            Frames();
        }
        return [.. soldiers.Select(soldier => new WeakReference(soldier))];
    }
}
