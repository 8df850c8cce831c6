namespace Lorvex;

/// <summary>What other rooms decide about a shared battle, for who looks for it here.</summary>
public static partial class LXNet
{
    // ---- rounds: Battle/Rounds/LXRounds.cs, Server/LXRotation.cs ----

    public static LXRotation.Round[] Rotation => LXRotation.Rounds;
    public static int RotationIndex => LXRotation.Index;
    public static int ForcedMode => LXRotation.ForcedMode;
    public static int WarBots => LXRounds.Bots;
    public static int ServerSoldierCap => LXRounds.Soldiers;
    public static int PhoneSoldierCap => LXRounds.MostSoldiersHere;
    public static string OfflineMap => LXRounds.Own.Map;
    public static bool OfflineCapture => LXRounds.Own.Capture;
    public static int[] OffBots => LXRounds.OwnBots;

    // ---- who appears, and where: Battle/LXSpawning.cs ----

    public const float RespawnDelay = LXSpawning.Delay;
    public const float AutoRespawn = LXSpawning.WithoutChoice;

    public static void SpawnPlayer(LXBattle battle, LXPlayer player) => LXSpawning.Spawn(battle, player);
    public static Vector3 DeployPoint(LXBattle battle, int side, string? choice) => LXSpawning.Place(battle, side, choice);
    public static void RequestRespawn() => LXSpawning.AskRespawn();

    // ---- what soldiers have and call for: Kit/LXKit.cs, Battle/LXSupport.cs, Field/Core/LXDigs.cs ----

    public static void Reequip(LXBrain soldier, LXPlayer player) => LXKit.Equip(soldier, player);
    public static int[] SupportCooldown => LXSupport.Cooldown;
    public static void SupportRequest(LXSupport.Kind kind, Vector3 point) => LXSupport.Ask(kind, point);
    public static void ServerDig(Vector3 at, Vector3 ahead) => LXDigs.Dig(at, ahead);
}
