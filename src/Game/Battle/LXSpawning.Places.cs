namespace Lorvex;

/// <summary>Where somebody appears: at his base, or at a point that his side holds.</summary>
public static partial class LXSpawning
{
    /// <summary>Deploy choice "main base".</summary>
    public const string AtBase = "#base";

    /// <summary>The player on this machine wants to appear there next: the base, or a point by its label.</summary>
    public static void AskDeploy(string choice) => LXNet.Request(LXAsk.DeployAt, body => body.Write(choice));

    /// <summary>The player on this machine, alive but stuck or tired of his place, wants to begin anew.</summary>
    public static void AskRespawn()
    {
        const float Late = 0.4f;
        if (LXNet.IsClient)
        {
            LXNet.Request(LXAsk.Respawn, static _ => { });
            LXSuicide.LocalUntil = Time.Now + LXSuicide.Total + Late;
        }
        else LXSuicide.Begin(LXBattle.Instance?.Possessed);
    }

    [LXRequest(LXAsk.Respawn)]
    static void Respawn(LXPlayer player, LXNet.PacketReader body)
    {
        if (player.Soldier is not { Alive: true } soldier) return;
        Log.Info($"[LX] {player.Name} : réapparition demandée");
        LXSuicide.Begin(soldier);
    }

    [LXRequest(LXAsk.DeployAt)]
    static void ChooseDeploy(LXPlayer player, LXNet.PacketReader body) => player.SpawnChoice = body.Text();

    /// <summary>
    /// The place that a player chose, if his side still holds it and nobody contests it; without a choice, or when it was lost
    /// meanwhile, the next best.
    /// </summary>
    public static Vector3 Place(LXBattle battle, int side, string? choice)
    {
        var points = LXFrontGame.Active ? LXFrontGame.Instance!.Points : LXBasePoint.All;
        var home = points.Find(point => point.HomeBase && (point.HomeTeam == side || (point.HomeTeam < 0 && point.Owner == side)));
        if (choice is null or "" or AtBase) return home ? FreeSpot(home.Spawn()) : battle.BasePoint(side);

        var chosen = points.Find(point => point.Label == choice && point.Owner == side && point.Present[1 - side] == 0);
        if (!chosen && LXFrontGame.Active) chosen = points.Find(point => LXFrontGame.CanSpawnAt(point, side));
        return chosen ? FreeSpot(chosen.Spawn()) : battle.BasePoint(side);
    }

    /// <summary>On the ground, where nobody stands yet; a little farther out each time.</summary>
    internal static Vector3 FreeSpot(Vector3 centre)
    {
        const int tries = 16;
        const float farther = 0.8f;
        var at = centre;
        for (var i = 0; i < tries; i++)
        {
            var way = Rand.InDisc * (farther * i);
            at = centre + new Vector3(way.X, 0, way.Y);
            if (LXTrenchField.Active) at.Y = LXTrenchField.HeightAt(at);
            if (LXBattle.Free(at)) break;
        }
        return at;
    }
}
