namespace Lorvex;

/// <summary>The host's battle, once a frame: players appear, their input reaches their soldiers, and everybody hears of it.</summary>
public static partial class LXNet
{
    /// <summary>Seconds in which a new battle comes to rest before anybody appears in it.</summary>
    const double SettleSeconds = 1.5;

    const double ScanSeconds = 0.25;

    /// <summary>So often the others' input and news wait a frame for somebody who appears: some come and go all the time.</summary>
    const double WaitSeconds = 0.3;

    const double SnapshotSeconds = 0.05;

    /// <summary>Seconds after which a server without players goes back to its lobby.</summary>
    const double EmptySeconds = 15;

    /// <summary>How the battle goes on.</summary>
    sealed class Course
    {
        /// <summary>-1 while it is being loaded.</summary>
        public double StartedAt = -1;

        public double EmptySince = -1;
        /// <summary>When the others last waited for somebody who appeared.</summary>
        public double WaitedAt = -1;

        public double NextScan;
        public double NextSnapshot;
    }

    static Course Going => Session.Battle.Own<Course>();

    /// <summary>The battle controller begins: in a network game all soldiers come from here.</summary>
    public static void PrepareBattle(LXBattle battle)
    {
        if (!Active) return;
        Going.StartedAt = Time.Unscaled;
        LXHostClock.Begin();
        battle.OnFoot.Eyes.First = true;
        battle.StartingSquad = 0;
        // whom a client sees, the host has counted already
        battle.MaxSoldiers = IsClient ? int.MaxValue : Math.Max(battle.MaxSoldiers, Players.Count + 4);
        if (Session.Dedicated) battle.MaxSoldiers = Math.Min(battle.MaxSoldiers, LXRounds.Plan.Soldiers);
    }

    static void HostBattle(LXBattle battle)
    {
        if (Session.HasRounds) LXRounds.Play(battle);
        if (Session.Kind == LXSessionKind.LobbyServer) LeaveEmptyBattle();
        var going = Going;
        if (!InBattle || going.StartedAt < 0 || Time.Unscaled - going.StartedAt < SettleSeconds) return;

        var appeared = LXBrain.All.Count;
        foreach (var player in Players) LXSpawning.Check(battle, player);
        // he is seen and followed from the next frame on: all at once would hold up this one
        if (LXBrain.All.Count > appeared && Time.Unscaled - going.WaitedAt > WaitSeconds)
        {
            going.WaitedAt = Time.Unscaled;
            return;
        }
        if (MySoldier is { Alive: true } mine && battle.OnFoot.Soldier != mine
            && LXGameState.Current == LXGameState.State.Playing) battle.OnFoot.Take(mine);
        Timed(ref Spent.InputMs, static () => Players.ForEach(ApplyInput));
        SettleClaims();
        LXSpawning.ManageBots(battle);

        if (Time.Unscaled >= going.NextScan)
        {
            going.NextScan = Time.Unscaled + ScanSeconds;
            foreach (var kind in LXCopies.All) kind.Scan();
        }
        CountCosts();
        if (Time.Unscaled < going.NextSnapshot) return;
        // after a long frame it goes on from here, and doesn't make up for what was missed
        going.NextSnapshot = Math.Max(going.NextSnapshot + SnapshotSeconds, Time.Unscaled - 0.02);
        Timed(ref Spent.SendMs, SendSnapshots);
    }

    internal static void SendSnapshots() => LXSnapshots.Send(Session.Link!.Conns);

    static void LeaveEmptyBattle()
    {
        var going = Going;
        if (Players.Count > 0) going.EmptySince = -1;
        else if (going.EmptySince < 0) going.EmptySince = Time.Unscaled;
        else if (Time.Unscaled - going.EmptySince > EmptySeconds) ReturnToLobby();
    }

    /// <summary>Seconds for which keys count as held while nothing comes: longer than lines stutter, too short to run far alone.</summary>
    const double InputLasts = 1.5;

    /// <summary>What a player who isn't on this machine does with his soldier. What he holds down lasts until he tells otherwise.</summary>
    internal static void ApplyInput(LXPlayer player)
    {
        if (player.Conn == null || player.Soldier is not { } soldier || !soldier) return;
        soldier.PlayerControlled = true;
        soldier.SemiAuto = player.SemiAuto;
        for (var i = 0; i < Presses; i++) soldier.PressedAt[i] = Math.Max(soldier.PressedAt[i], player.ActStamp[i]);
        if (!player.HasInput) return;
        if (Time.Real - player.InputAt > InputLasts) player.Pending = player.Pending.AtRest();
        soldier.Input = player.Pending;
        LXHealth.FilterInput(soldier, ref soldier.Input);
        // his own machine holds the weapon to his eye, this one does it for everybody else
        if (player.Pending.Aim || player.Pending.Fire) soldier.Body.Rifle?.Aim(player.Pending.AimPoint, 1);
        player.Pending.Taken();
        FlyDrone(player);
    }
}
