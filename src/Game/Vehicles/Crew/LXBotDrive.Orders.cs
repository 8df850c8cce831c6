namespace Lorvex;

/// <summary>In a war against bots, men who wait at their tent with a long way before them are given a vehicle.</summary>
public sealed partial class LXBotDrive
{
    // Metres around a tent's place in which they count, and to a goal that is worth an order; and so many men have it.
    const float AtTent = 40;
    const float WorthOrder = 110;
    const int Together = 2;

    // Seconds between two orders of a side, and after which an abandoned vehicle goes; never one that the player may see go.
    const double BetweenCars = 45;
    const double Abandoned = 120;

    const float InSight = 80;

    /// <summary>Soldiers of a battle from which on a side has two.</summary>
    const int LargeWar = 40;

    sealed partial class Memory
    {
        public readonly List<LXCar> BotCars = [];
        public readonly double[] SpawnedAt = [-BetweenCars, -BetweenCars];
    }

    static void OfflineCars()
    {
        var memory = Now;
        memory.BotCars.RemoveAll(static car => !car || car.Wrecked);
        foreach (var car in memory.BotCars.FindAll(Forgotten))
        {
            Log.Info($"[LX] bots en véhicule : {car.Kind.Id} abandonné retiré");
            memory.BotCars.Remove(car);
            car.Node.Destroy();
        }
        for (var side = 0; side < 2; side++)
            if (Wanted(side) && LXCarTent.BotSpawn(side) is { } car) memory.BotCars.Add(car);
    }

    static bool Forgotten(LXCar car) => car.Riders == 0 && TripOf(car) == null && Time.Now - car.LastUsed >= Abandoned
        && !(LXBattle.Instance!.OnFoot.Soldier is { Alive: true } player && Vector3.Distance(player.Here, car.Node.Position) < InSight);

    static bool Wanted(int side)
    {
        var memory = Now;
        if (Time.Now - memory.SpawnedAt[side] < BetweenCars || LXCarTent.Of(side) is not { } tent
            || memory.BotCars.Count(car => car.Team == side && (car.Riders == 0 || TripOf(car) != null))
            >= (LXRounds.MostSoldiersHere < LargeWar ? 1 : 2)
            || LXCar.Cars.Exists(car => Idle(car, side) && Vector3.Distance(car.Node.Position, tent.Spot) < AtTent)) return false;
        if (!Waiting(tent)) return false;
        memory.SpawnedAt[side] = Time.Now;
        return true;
    }

    /// <summary>Are there enough men who have so far to go?</summary>
    internal static bool Waiting(LXCarTent tent) => Together <= LXBrain.All.Count(soldier =>
        soldier.Team == tent.Team && Vector3.Distance(soldier.Here, tent.Spot) <= AtTent
        && Free(soldier) && Goal(soldier, out var goal) && Vector3.Distance(goal, soldier.Here) > WorthOrder);
}
