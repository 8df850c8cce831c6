namespace Lorvex;

/// <summary>What the rest of the game asks about the shared battle.</summary>
public static partial class LXNet
{
    /// <summary>The battle's own scene is there: until then the last one still stands.</summary>
    internal static bool BattleStands => InBattle && Going.StartedAt >= 0;

    /// <summary>The soldier that the player on this machine plays.</summary>
    public static LXBrain? MySoldier => IsHost ? Me?.Soldier : LXCopies.Soldiers.Numbers.Find(Mine.Id);

    /// <summary>The vehicle his soldier rides, and in which seat: 0 drives, -1 none.</summary>
    public static LXCar? MyVehicle => LXCar.CarOf(MySoldier);

    public static int MySeat => MyVehicle?.SeatOf(MySoldier) ?? -1;
    public static bool MeSeated => MyVehicle;
    public static bool MyDriving => MySeat == 0;

    /// <summary>May the player on this machine take over this soldier? Who makes a film plays nobody.</summary>
    public static bool MayPossess(LXBrain soldier) => Session.Kind != LXSessionKind.FilmSet && (!InBattle || soldier == MySoldier);

    /// <summary>Ends a soldier at once, whatever his wounds.</summary>
    public static void Kill(LXBrain? soldier)
    {
        if (soldier is { Alive: true }) soldier.Body.Kill();
    }
}
