namespace Lorvex;

/// <summary>Where one sits, and where one steps out.</summary>
public sealed partial class LXCar
{
    /// <summary>Metres: from row to row, from the floor to a rider's hips, and from the side of the vehicle to who has got out.</summary>
    const float RowDepth = 0.95f, SeatHeight = 0.35f, StepOut = 0.6f;

    /// <summary>
    /// A model says it by parts named "LX seat 0", "LX exit 0" and so on. Without them people sit in rows of two, the driver on the left,
    /// and a fifth in the middle at the back.
    /// </summary>
    void PlaceSeats(Node look, float floor)
    {
        var (middle, half) = (BodyBox.Centre, BodyBox.Size / 2);
        var (aside, front) = (0.42f * half.X, middle.Z + (Kind.Seats < 6 ? 0.05f : 0.45f) * half.Z);
        var places = 0;
        Seats = new LXSeat[Math.Max(Kind.Seats, 1)];
        for (var i = 0; i < Seats.Length; i++)
        {
            var stands = i == Gunner && Armed && !Kind.Heavy;
            var (row, side) = (places / 2, places % 2 == 0 ? -1 : 1);
            var alone = i == Seats.Length - 1 && side < 0 && row > 0;
            var seat = Seats[i] = new()
            {
                At = new(alone ? 0 : side * aside, floor + SeatHeight, front - row * RowDepth), Closed = Kind.Heavy,
                Posture = i == Driver ? LXPosture.Driving : stands ? LXPosture.Gunning : LXPosture.Riding,
            };
            var hips = Marked("LX seat", i);
            // his feet on the floor, his hands on the gun
            if (stands) seat.At = Turret!.Stand is var stand && hips != null ? stand with { Y = MathF.Max(stand.Y, hips.Position.Y) } : stand;
            else if (hips != null) (seat.At, seat.Turn) = (hips.Position, Rotations.Euler(0, hips.Forward.Heading, 0));
            else places++;
            seat.Exit = Marked("LX exit", i)?.Position
                ?? new((half.X + StepOut) * (seat.At.X > 0 ? 1 : -1) + middle.X, 0, seat.At.Z);
        }

        // there may be a word more in its name
        Node? Marked(string what, int number) => look.Find(part => part.Name == $"{what} {number}" || part.Name.StartsWith($"{what} {number} "));
    }

    public Vector3 SeatWorld(int seat) => Node.PointToWorld(Seats[seat].At);
}
