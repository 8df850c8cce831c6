namespace Lorvex;

/// <summary>In a war against bots, men who wait at their tent with a long way before them are given a vehicle.</summary>
public sealed partial class LXBotDrive
{
    /// <summary>Metres around a tent's place in which they count, and to a goal that is worth an order; for one man, too.</summary>
    const float AtTent = 60, WorthOrder = 110, AloneToo = 300;

    /// <summary>
    /// Seconds between two orders of a side, and after which an abandoned vehicle goes; never one that the player may see go.
    /// </summary>
    const double BetweenCars = 45, Abandoned = 120;

    const float InSight = 80;

    /// <summary>Soldiers of a battle from which on a side has two.</summary>
    const int LargeWar = 40;

    static readonly List<LXCar> botCars = [];
    static readonly double[] spawnedAt = [-BetweenCars, -BetweenCars];

    static void OfflineCars()
    {
        botCars.RemoveAll(static car => !car || car.Wrecked);
        foreach (var car in botCars.FindAll(Forgotten))
        {
            Log.Info($"[LX] bots en véhicule : {car.Kind.Id} abandonné retiré");
            botCars.Remove(car);
            car.Node.Destroy();
        }
        for (var side = 0; side < 2; side++)
            if (Wanted(side) && LXCarTent.BotSpawn(side) is { } car) botCars.Add(car);
    }

    static bool Forgotten(LXCar car) => car.Riders == 0 && TripOf(car) == null && Time.Now - car.LastUsed >= Abandoned
        && !(LXBattle.Instance!.Possessed is { Alive: true } player && Vector3.Distance(player.Here, car.Node.Position) < InSight);

    static bool Wanted(int side)
    {
        if (Time.Now - spawnedAt[side] < BetweenCars || LXCarTent.Of(side) is not { } tent
            || botCars.Count(car => car.Team == side && (car.Riders == 0 || TripOf(car) != null))
            >= (LXNet.PhoneSoldierCap < LargeWar ? 1 : 2)
            || LXCar.Cars.Exists(car => Idle(car, side) && Vector3.Distance(car.Node.Position, tent.Spot) < AtTent)) return false;
        var (waiting, farthest) = (0, 0f);
        foreach (var soldier in LXBrain.All)
        {
            if (soldier.Team != side || Vector3.Distance(soldier.Here, tent.Spot) > AtTent || !Free(soldier)
                || !Goal(soldier, out var goal) || Vector3.Distance(goal, soldier.Here) is var far && far <= WorthOrder) continue;
            (waiting, farthest) = (waiting + 1, MathF.Max(farthest, far));
        }
        if (waiting < (farthest > AloneToo ? 1 : 2)) return false;
        spawnedAt[side] = Time.Now;
        return true;
    }
}
