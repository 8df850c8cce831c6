using System.Collections;

namespace Lorvex.Stages;

/// <summary>
/// What a guest reads and sees on a server whose players start their battles themselves, from the lobby to its last word.
/// </summary>
[Long]
public sealed class GuestStage : PlayersStage
{
    public override string Shows =>
        "a guest on a server: who leads, what his soldier tells him, who killed whom, a round, the way back, a lost server";

    public override void Build()
    {
        Prefs.SetString("lx.name", "Marko");
        base.Build();
    }

    static bool Reads(string text) => LXNet.Status.Contains(text);

    public override IEnumerator Play()
    {
        Quality.Samples = 1;
        LiveInRealTime();
        using var server = Begin("server");
        server.Do("gather");
        yield return Wait.Until(() => server.Port > 0 && InMenu);
        var port = server.Port;

        LXConfig.ServerPorts = [port];
        LXMultiplayer.Open();
        yield return Wait.Real(0.3);
        yield return Press("PLAY ONLINE", static () => LXMultiplayer.Found);
        yield return Picture("1-servers");

        using var olena = new ScriptedClient(port);
        olena.Do("hello Olena");
        yield return Wait.Until(() => olena.Id >= 0);
        LXNet.Join("Marko", "127.0.0.1", port);
        yield return Wait.Until(static () => LXNet.Me != null && LXNet.Players.Count == 2);
        yield return Wait.Real(5);
        yield return Picture("2-who-leads");
        olena.Send(LXAsk.Match, static body =>
        {
            body.Write(LXScenes.AndriivkaMap);
            body.Write((byte)33);
        });
        olena.Send(LXAsk.Start);
        yield return Wait.Until(static () => LXNet.MySoldier is { Alive: true } && !LXLoader.Busy);
        var me = LXNet.MySoldier!;
        yield return Wait.Until(static () => LXWar.Persistent);
        yield return Wait.Real(2);

        Inject.Tap(LXActions.Rest.Code);
        yield return Patiently(static () => Reads("Nothing to rest"));
        Check(Reads("Nothing to rest"), $"his own soldier doesn't tell him: {LXNet.Status}");
        var balance = LXBravo.Balance;
        server.Do("slay Marko");
        yield return Wait.Until(() => server.Answer("slain") != null);
        yield return Patiently(() => LXBravo.Balance > balance);
        Check(LXBravo.Balance > balance, "a kill isn't paid");
        yield return Patiently(static () => LXBattle.Instance!.Kills.Exists(static kill => kill.Killer == "Marko"));
        Check(LXBattle.Instance!.Kills.Exists(static kill => kill.Killer == "Marko"), "nobody says who killed him");
        yield return Picture("3-killed");

        server.Do("take Marko");
        for (var until = Time.Real + 60; !LXBattle.Instance.Kills.Exists(static kill => kill.Text.Contains("captured point"))
            && Time.Real < until;) yield return null;
        Check(LXBattle.Instance.Kills.Exists(static kill => kill.Text.Contains("captured point")), "no flag can be taken");
        yield return Patiently(() => LXBravo.Balance >= balance + LXDeedKind.Kill.Money + LXDeedKind.Point.Money);
        Check(LXBravo.Balance >= balance + LXDeedKind.Kill.Money + LXDeedKind.Point.Money, "a flag isn't paid");
        yield return Picture("4-captured");

        server.Do("wound Marko");
        yield return Patiently(() => LXHealth.IsDown(me) && !me.Body.Armed);
        Check(LXHealth.IsDown(me) && !me.Body.Armed, "he lies there with his rifle at the ready");
        yield return Wait.Real(1);
        yield return Picture("5-down");
        server.Do("slay Marko Marko");
        yield return Wait.Until(() => !me.Alive);
        LXSupport.Ask(LXSupport.Kind.Crate, me.Here);
        yield return Wait.Real(1);
        Check(!Reads("supply crate"), "the dead call for supplies");

        server.Do("win 0");
        yield return Wait.Until(static () => LXEndScreen.Open);
        yield return Wait.Real(1);
        yield return Picture("6-won");
        using (var petro = new ScriptedClient(port))
        {
            petro.Do("hello Petro");
            yield return Wait.Until(() => petro.Id >= 0);
            petro.Do("squad Late; deploy");
            yield return Patiently(() => petro.Last(LXTell.RoundOver) != null);
            Check(petro.Last(LXTell.RoundOver) != null, "who comes into a battle that is over isn't told so");
        }
        yield return Wait.Until(static () => !LXNet.InBattle);
        yield return Wait.Until(static () => Scenes.Current.Name == LXScenes.MenuScene && !LXLoader.Busy);
        yield return Wait.Real(6);
        yield return Picture("7-lobby-again");

        // she has gone without a word, and he leads
        yield return Wait.Until(static () => LXNet.IsLeader);
        LXNet.StartMatch();
        yield return Wait.Until(static () => LXNet.MySoldier is { Alive: true } && !LXLoader.Busy);
        server.Kill();
        yield return Wait.Until(static () => !LXNet.Active && Scenes.Current.Name == LXScenes.MenuScene && !LXLoader.Busy);
        yield return Patiently(static () => LXMultiplayer.Showing != "" && Reads("Disconnected"));
        Check(LXMultiplayer.Showing != "" && Reads("Disconnected"), "the lost server goes without a word");
        yield return Wait.Real(0.5);
        yield return Picture("8-lost");
    }
}
