namespace Lorvex;

/// <summary>Who sits where, getting in and getting out.</summary>
public sealed partial class LXCar
{
    public int Riders => Seats.Count(static seat => seat.Rider);

    public LXBrain? Rider(int seat) => (uint)seat < (uint)Seats.Length ? Seats[seat].Rider : null;

    /// <summary>-1: he isn't aboard.</summary>
    public int SeatOf(LXBrain? soldier) => soldier ? Array.FindIndex(Seats, seat => seat.Rider == soldier) : -1;

    /// <summary>The vehicle he sits in, on every machine.</summary>
    public static LXCar? CarOf(LXBrain? soldier) => Cars.Find(car => car && car.SeatOf(soldier) >= 0);

    /// <summary>Seats a soldier: where he wants to if that is free, else where there is room. The host alone does it.</summary>
    public bool GetIn(LXBrain soldier, int wanted = -1) => false;

    /// <summary>Puts who sits there beside the vehicle.</summary>
    public void GetOut(int seat) { }

    public void GetOut(LXBrain soldier) => GetOut(SeatOf(soldier));

    public void EmptyAll()
    {
        for (var i = 0; i < Seats.Length; i++) GetOut(i);
    }

    void HoldRiders() { }
}
