namespace Lorvex;

/// <summary>Becoming a host.</summary>
public static partial class LXNet
{
    /// <summary>The host is this device: an offline battle, the bunker or the filming mode.</summary>
    public static bool OfflineWar { get; internal set; }

    public static string OfflineMap { get; internal set; } = LXScenes.AndriivkaMap;
    public static bool OfflineCapture { get; internal set; } = true;

    /// <summary>One battle after the other, without end.</summary>
    public static bool Persistent { get; internal set; }

    public static bool WarHost => IsHost && Persistent;

    /// <summary>Bots by side of the offline war, -1 where the bot code decides.</summary>
    public static readonly int[] OffBots = [-1, -1];

    public static int ServerSoldierCap { get; internal set; } = 20;

    /// <summary>Opens an offline war on this device, which friends on the local network may join.</summary>
    public static bool HostOffline(string name, string map, bool capture, int team, int botsUa, int botsRu)
    {
        (State, IsHost, MyId) = (LXState.Lobby, true, 0);
        LeaderId = 0;
        Players.Clear();
        Players.Add(new LXPlayer { Name = name, Team = Math.Clamp(team, 0, 1) });
        Persistent = OfflineWar = true;
        OfflineMap = Map = LXScenes.IsMap(map) ? map : LXScenes.AndriivkaMap;
        OfflineCapture = capture;
        (OffBots[0], OffBots[1]) = (Math.Clamp(botsUa, 0, MaxOfflineBotsPerTeam), Math.Clamp(botsRu, 0, MaxOfflineBotsPerTeam));
        BeginBattle();
        return true;
    }

    public static int BotsFor(int side) => OfflineWar && OffBots[side] >= 0 ? OffBots[side] : side == 0 ? BotCode / 10 : BotCode % 10;

    /// <summary>Ends the network game; the player reads why.</summary>
    public static void Leave(string? why = null)
    {
        var battle = InBattle;
        State = LXState.Off;
        IsHost = OfflineWar = Persistent = false;
        (MyId, LeaderId) = (-1, -1);
        Players.Clear();
        Status = why ?? Status;
        if (battle && Scenes.Current.Name != LXScenes.MenuScene) LXScenes.ToMenu();
    }
}
