namespace Lorvex;

/// <summary>Where one sits, and where one steps out: a model says it by parts named "LX seat 0" and so on.</summary>
public sealed partial class LXCar
{
    /// <summary>From the hips to the eyes of who stands at a gun and sees himself <see cref="BehindOwnEyes"/>.</summary>
    static readonly Vector3 atGun = new(0, 0.72f, -0.13f);

    void PlaceSeats(Node look)
    {
        Seats = new LXSeat[Math.Max(Kind.Seats, 1)];
        for (var i = 0; i < Seats.Length; i++)
        {
            var stands = i == Gunner && Armed && !Kind.Heavy;
            var mark = Marked(i);
            var (hips, turn) = mark != null ? (mark.Position, Rotations.Euler(0, mark.Forward.Heading, 0))
                : (BodyBox.Centre, Quaternion.Identity);
            // his feet on the floor, his hands on the gun
            if (stands) hips = Turret!.Stand with { Y = MathF.Max(Turret.Stand.Y, hips.Y) };
            var eye = stands ? hips + atGun : mark?.Find("eye") is { } seen ? seen.Position : hips + turn * new Vector3(0, 0.66f, 0.05f);
            var side = hips.X > 0 || (i == Gunner && Armed) ? 1 : -1;
            var exit = new Vector3(side * (BodyBox.Size.X / 2 + Kind.StepOut), 0, hips.Z);
            // from the benches of a lorry one climbs down over its tail
            if (!Kind.Heli && mark?.Name.EndsWith("bench") == true) exit.Z = BodyBox.Min.Z - Kind.StepOut;
            var posture = i == Driver ? Sitting.Driving : Sitting.Riding;
            if (mark?.Find("feet") is { } floor) posture = posture.OnFloor(hips.Y - floor.Position.Y);
            Seats[i] = new()
            {
                At = hips, Eye = eye, Turn = stands ? Quaternion.Identity : turn, Exit = exit, Closed = Kind.Heavy, Aboard = Kind.Heli,
                Posture = stands ? Sitting.Gunning : posture,
            };
            var hands = stands ? Turret!.Hands : i == Driver && look.Find("Steering") is { } wheel ? wheel : mark;
            Seats[i].Holds[0] = hands?.Find("Hold L");
            Seats[i].Holds[1] = hands?.Find("Hold R");
        }

        // there may be a word more in its name
        Node? Marked(int number) => look.Find(part => part.Name == $"LX seat {number}" || part.Name.StartsWith($"LX seat {number} "));
    }

    public Vector3 SeatWorld(int seat) => Node.PointToWorld(Seats[seat].At);

    /// <summary>It goes with his trunk, and that with the gun at which he stands.</summary>
    public Vector3 EyeWorld(int seat)
    {
        var eye = Seats[seat].Eye;
        var hips = Seats[seat].At;
        if (Seats[seat].Posture == Sitting.Gunning)
        {
            eye = Turret!.Carried(eye, Quaternion.Identity).At;
            hips = Turret.Carried(hips, Quaternion.Identity).At;
        }
        var waist = hips + new Vector3(0, LXBodyPlan.Waist - LXBodyPlan.PelvisAt.Y, 0);
        return Node.PointToWorld(waist + Sway.Trunk * (eye - waist));
    }
}
