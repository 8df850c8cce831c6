namespace Lorvex;

/// <summary>Where one sits, and where one steps out: a model says it by parts named "LX seat 0", "LX exit 0" and so on.</summary>
public sealed partial class LXCar
{
    /// <summary>Metres from the side of a vehicle to who has got out.</summary>
    const float StepOut = 0.6f;

    void PlaceSeats(Node look)
    {
        Seats = new LXSeat[Math.Max(Kind.Seats, 1)];
        for (var i = 0; i < Seats.Length; i++)
        {
            var stands = i == Gunner && Armed && !Kind.Heavy;
            var (hips, turn) = Marked("LX seat", i) is { } seat ? (seat.Position, Rotations.Euler(0, seat.Forward.Heading, 0))
                : (BodyBox.Centre, Quaternion.Identity);
            // his feet on the floor, his hands on the gun
            if (stands) hips = Turret!.Stand with { Y = MathF.Max(Turret.Stand.Y, hips.Y) };
            var exit = Marked("LX exit", i)?.Position ?? new((BodyBox.Size.X / 2 + StepOut) * (hips.X > 0 ? 1 : -1), 0, hips.Z);
            Seats[i] = new()
            {
                At = hips, Turn = stands ? Quaternion.Identity : turn, Exit = exit, Closed = Kind.Heavy,
                Posture = i == Driver ? LXPosture.Driving : stands ? LXPosture.Gunning : LXPosture.Riding,
            };
        }

        // there may be a word more in its name
        Node? Marked(string what, int number) =>
            look.Find(part => part.Name == $"{what} {number}" || part.Name.StartsWith($"{what} {number} "));
    }

    public Vector3 SeatWorld(int seat) => Node.PointToWorld(Seats[seat].At);
}
