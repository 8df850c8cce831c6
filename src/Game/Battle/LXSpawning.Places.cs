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
            LXSuicide.Await(LXSuicide.Total + Late);
        }
        else LXSuicide.Begin(LXBattle.Instance?.OnFoot.Soldier);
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
        // whoever asks for his own base by name wants no other place, also while enemies are in it
        if (choice is null or "" or AtBase || home && choice == home!.Label) return home ? ClearSpot(home.Spawn()) : battle.BasePoint(side);

        var chosen = points.Find(point => point.Label == choice && point.Owner == side && point.Present[1 - side] == 0);
        // no one place that all of them run to
        if (!chosen && LXFrontGame.Active && points.FindAll(point => LXFrontGame.CanSpawnAt(point, side)) is { Count: > 0 } others)
            chosen = others[Rand.Range(0, others.Count)];
        return chosen ? ClearSpot(chosen.Node.Position, hiddenFor: side) : battle.BasePoint(side);
    }

    // Metres that a vehicle keeps free around itself, and from which its gun reaches a man.
    const float FromVehicles = 7;
    const float GunReach = 300;

    /// <summary>
    /// A few steps from a place on the ground, farther out each time, where nobody stands yet and no vehicle runs him over; and for a
    /// side's soldier, if there is such a spot, where no enemy sees him come.
    /// </summary>
    internal static Vector3 ClearSpot(Vector3 centre, int hiddenFor = -1, float farthest = 5)
    {
        const int tries = 16;
        const float nearest = 1.5f;
        const float farther = 0.8f;
        // degrees from one try to the next: so they lie all around, and none beside another
        const float turn = 137.5f;
        var best = centre;
        var least = int.MaxValue;
        var first = Rand.Range(0f, 360);
        for (var i = 0; i < tries && least > 0; i++)
        {
            var at = centre + Rotations.Euler(0, first + turn * i, 0).Forward * Rand.Range(nearest, farthest + farther * i);
            if (LXTrenchField.Now.Active) at.Y = LXTrenchField.Now.HeightAt(at);
            var lacks = !LXBattle.Free(at) || !WalksTo(centre, at) ? 3 : BesideVehicle(at) ? 2 : hiddenFor >= 0 && Watched(at, hiddenFor)
                ? 1 : 0;
            if (lacks < least)
            {
                best = at;
                least = lacks;
            }
        }
        return best;
    }

    /// <summary>Nobody begins in a room without a door.</summary>
    static bool WalksTo(Vector3 from, Vector3 to)
    {
        const float near = 3;
        return !Nav.Nearest(from, near, out var start) || (Nav.Nearest(to, near, out var end)
            && Nav.Path(start, end, stackalloc Vector3[32], out _) == PathKind.Complete);
    }

    static bool BesideVehicle(Vector3 at) =>
        LXCar.Cars.Exists(car => car && !car.Wrecked && (car.Node.Position - at).Flat.Length() < FromVehicles);

    static bool Watched(Vector3 at, int side)
    {
        var chest = at + 1.2f * Vector3.UnitY;
        return LXBrain.All.Exists(enemy => enemy && enemy.Alive && enemy.Team != side && enemy.Body && !enemy.HandsRaised
            && Vector3.Distance(enemy.Here, at) < GunReach && Eyes.Visible(enemy.Body.Skeleton.Head.Rigid.Position, chest));
    }
}
