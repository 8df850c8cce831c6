using System.Runtime.CompilerServices;

namespace Lorvex;

/// <summary>
/// The tracks that a vehicle will leave along its <see cref="DriveWay"/>: bends that it can drive, ahead and back, with room for its
/// hull and no trench below its wheels. They are laid a stretch ahead of it, a few looks each frame.
/// </summary>
sealed partial class WheelTrack
{
    /// <summary>
    /// A place on the track, which the middle of its turns comes to; how the vehicle stands there, and how it came: backward (-1) or ahead,
    /// its wheels turned.
    /// </summary>
    readonly record struct Spot(Vector3 At, float Heading, int Gear, float Bend);

    /// <summary>Something that the search came to: where on the way that is, how long it took, and after what.</summary>
    readonly record struct Reached(Spot Spot, int Along, float Length, int Before);

    // Squares of the way that are laid at once, and metres that are always to lie before it.
    const int Stretch = 8;
    const float Laid = 55;

    // What it costs in metres to change the direction, each metre backward, and to turn the wheels over.
    const float ChangeCosts = 8;
    const float BackCosts = 2;
    const float BendCosts = 0.4f;

    // The search rather goes on than back to look for something shorter; and a turn takes so much of a circle's radius.
    const float Hurries = 1.2f;
    const float TurnCosts = 0.7f;

    /// <summary>Degrees within which two ways to stand on a square metre are the same.</summary>
    const float SameHeading = 12;

    // Metres that it may leave the way for a turn, and within which it is on it again; degrees as well.
    const float Strays = 16;
    const float OnWay = 3.5f;
    const float AlongWay = 45;

    /// <summary>It takes as long as so many looks at a square of the way.</summary>
    const int Looks = 2;

    /// <summary>After so many places there is no getting through.</summary>
    const int MostLooks = 1200;

    static readonly float[] bends = [0, 0.5f, -0.5f, 1, -1];

    readonly LXCar car;
    readonly DriveWay way;
    readonly List<Spot> spots = [];
    readonly List<Reached> reached = [];
    readonly PriorityQueue<int, float> open = new();
    readonly HashSet<(int, int, int, int)> seen = [];

    /// <summary>Share of its lock that he plans with: with the rest he keeps to the track.</summary>
    const float InHand = 0.85f;

    /// <summary>Metres from one place to the next, far enough for a bend to show; and of the narrowest bend.</summary>
    readonly float step, radius;

    /// <summary>Where it is on the track, how far that leads along the way, and where the search shall end.</summary>
    int on, laid, goal, best;

    readonly Vector3 start;
    readonly bool onSlope;

    /// <summary>As <see cref="Beside"/>, where it began. There it may rub along something: then its hull counts as smaller.</summary>
    readonly float tight = Beside;

    /// <summary>It gets no farther than this place of the way.</summary>
    public Vector3? Lost { get; private set; }

    /// <param name="way">The way that it follows.</param>
    public WheelTrack(LXCar car, DriveWay way)
    {
        this.car = car;
        this.way = way;
        start = Here;
        radius = car.Drivetrain.TurnRadius / InHand;
        step = MathF.Max(1.5f, 0.22f * radius);
        spots.Add(new(start, car.Node.Forward.Heading, 0, 0));
        onSlope = !IsLevel(spots[0]);
        while (tight > Beside - car.BodyBox.Size.X && !IsFree(spots[0], tight)) tight -= Beside / 2;
        goal = laid = way.Places.IndexOf(way.Places.MinBy(place => (place - start).Flat.LengthSquared()));
    }

    /// <summary>Of the vehicle, what goes where its hull points: the rest swings out in a bend.</summary>
    Vector3 Here => car.Node.PointToWorld(new(0, 0, car.Drivetrain.TurnsAbout));

    /// <summary>It stands and has to wait for more of it.</summary>
    public bool Waits => on == spots.Count - 1 && Lost == null;

    /// <summary>He is at its end, and it leads no farther.</summary>
    public bool Done => Waits && laid >= way.Places.Count - 1;

    /// <summary>Each frame: so that enough of it lies before the vehicle.</summary>
    /// <param name="looks">What is left of the frame's looks.</param>
    public void Lay(ref int looks)
    {
        if (goal <= laid && laid < way.Places.Count - 1 && Left < Laid) Aim();
        for (; looks > 0 && goal > laid && Lost == null; looks -= Looks) Look();
    }

    /// <summary>Metres of it before the vehicle.</summary>
    float Left => (spots.Count - 1 - on) * step;

    // ---- the search ----

    void Aim()
    {
        goal = Math.Min(laid + Stretch, way.Places.Count - 1);
        reached.Clear();
        open.Clear();
        seen.Clear();
        best = 0;
        reached.Add(new(spots[^1], laid, 0, -1));
        open.Enqueue(0, 0);
    }

    [MethodImpl(Code.CalledOnce)]
    void Look()
    {
        if (seen.Count > MostLooks || !open.TryDequeue(out var number, out _))
        {
            // where the men can walk on, that is far enough
            var farthest = reached[best].Along;
            if (way.EndAt(farthest)) Lay(best);
            else Lost = way.Places[Math.Min(farthest + 1, way.Places.Count - 1)];
            return;
        }
        var place = reached[number];
        var spot = place.Spot;
        if (number > 0 && (!seen.Add(Rounded(spot)) || !HasRoom(spot) || !SwingsFree(reached[place.Before].Spot, spot))) return;
        if (place.Along > reached[best].Along) best = number;
        if (Fits(place))
        {
            Lay(number);
            return;
        }
        for (var gear = 1; gear >= -1; gear -= 2)
            foreach (var bend in bends)
            {
                var turned = step / radius * bend * gear * Angles.ToDegrees;
                var at = spot.At + Rotations.Euler(0, spot.Heading + turned / 2, 0).Forward * (step * gear);
                var next = new Spot(at, spot.Heading + turned, gear, bend);
                var along = way.Nearest(at, place.Along);
                var away = (way.Places[along] - at).Flat.Length();
                if (away > Strays) continue;
                var length = place.Length + step * (gear > 0 ? 1 : BackCosts) + BendCosts * MathF.Abs(bend - spot.Bend)
                    + (spot.Gear == -gear ? ChangeCosts : 0);
                reached.Add(new(next, along, length, number));
                var turn = MathF.Abs(Angles.Difference(next.Heading, way.HeadingAt(along))) * Angles.ToRadians;
                var left = Math.Max(goal - along, 0) * DriveGround.Square + away + TurnCosts * radius * turn;
                open.Enqueue(reached.Count - 1, length + Hurries * left);
            }
    }

    static (int, int, int, int) Rounded(Spot spot) => ((int)MathF.Floor(spot.At.X), (int)MathF.Floor(spot.At.Z),
        (int)MathF.Floor(spot.Heading / SameHeading), spot.Gear);

    /// <summary>It is on the way again, as far as it shall come or farther, and can go on along it.</summary>
    bool Fits(Reached place)
    {
        var (spot, along) = (place.Spot, place.Along);
        return along >= goal && spot.Gear > 0 && (way.Places[along] - spot.At).Flat.Length() < OnWay
            && (along == way.Places.Count - 1 || MathF.Abs(Angles.Difference(spot.Heading, way.HeadingAt(along))) < AlongWay);
    }

    void Lay(int last)
    {
        var at = spots.Count;
        for (var number = last; number > 0; number = reached[number].Before) spots.Insert(at, reached[number].Spot);
        goal = laid = reached[last].Along;
    }

    // ---- room ----

    // Metres beside it that a driver leaves, both sides together, and above the ground what wheels climb.
    const float Beside = 0.5f;
    const float Climbs = 0.5f;

    // Metres of height below its wheels, and from where it began: there it may be in a hole or against a wall.
    const float Uneven = 0.85f;
    const float Beginning = 4;

    static readonly Collider?[] around = new Collider?[16];

    bool HasRoom(Spot spot) => ((Begins(spot) && onSlope) || IsLevel(spot)) && IsFree(spot, RoomAt(spot));

    /// <summary>In a bend its corners come out between two places.</summary>
    bool SwingsFree(Spot from, Spot to) => to.Bend == 0 || IsFree(to with
    {
        At = (from.At + to.At) / 2,
        Heading = from.Heading + Angles.Difference(from.Heading, to.Heading) / 2,
    }, RoomAt(to));

    bool Begins(Spot spot) => (spot.At - start).Flat.Length() < Beginning;

    float RoomAt(Spot spot) => Begins(spot) ? tight : Beside;

    bool IsFree(Spot spot, float room)
    {
        var count = Around(spot, room);
        Array.Clear(around);
        return count == 0;
    }

    /// <summary>What stands where its hull would be.</summary>
    int Around(Spot spot, float room)
    {
        var turn = Rotations.Euler(0, spot.Heading, 0);
        var tall = car.BodyBox.Max.Y - Climbs;
        var middle = spot.At with { Y = LXTrenchField.Now.HeightAt(spot.At) + Climbs + tall / 2 }
            + turn * new Vector3(car.BodyBox.Centre.X, 0, car.BodyBox.Centre.Z - car.Drivetrain.TurnsAbout);
        var all = Physics.InBox(middle, car.BodyBox.Size with { Y = tall } + new Vector3(room, 0, room), turn, around!,
            LXLayers.Ground);
        var count = 0;
        for (var i = 0; i < all; i++)
            if (around[i] is { } solid and not GroundCollider && LXCar.Of(solid) != car) around[count++] = solid;
        return count;
    }

    /// <summary>Neither a trench nor a deep hole below it.</summary>
    bool IsLevel(Spot spot)
    {
        var turn = Rotations.Euler(0, spot.Heading, 0);
        var half = car.BodyBox.Size.X / 2;
        var (low, high) = (float.MaxValue, float.MinValue);
        for (var side = -1; side <= 1; side++)
            for (var part = 0; part <= 2; part++)
            {
                var wheel = new Vector3(side * half, 0,
                    float.Lerp(car.Drivetrain.Rear, car.Drivetrain.Front, part / 2f) - car.Drivetrain.TurnsAbout);
                var y = LXTrenchField.Now.HeightAt(spot.At + turn * wheel);
                (low, high) = (MathF.Min(low, y), MathF.Max(high, y));
            }
        return high - low < Uneven;
    }
}
