using static Lorvex.Art.Gear;
using static Lorvex.Art.Plating;

namespace Lorvex.Art;

/// <summary>Where people sit behind glass.</summary>
static class Cabins
{
    /// <summary>A wall with panes that one looks through, each in a frame.</summary>
    /// <param name="both">The same on the left side.</param>
    /// <param name="frame">How wide the frames are; 0: rubber alone.</param>
    public static void Glazed(this Coach car, Facet wall, string paint, string inside, bool both, float frame, params Vector2[][] panes)
    {
        Action<string, Shape> add = both ? (finish, shape) => car.Both(finish, shape) : (finish, shape) => car.Add(finish, shape);
        add(paint, wall.Sheet(Wound(wall.Outline), -22, 0, 5, panes));
        add(inside, wall.Sheet(Wound(wall.Outline), -30, -24, 0, panes));
        foreach (var pane in panes)
        {
            if (frame > 0) add("black", wall.Sheet(Wider(pane, frame), -1, frame * 0.8f, 6, pane));
            else add("rubber", wall.Sheet(Wider(pane, 14), -2, 7, 3, pane));
            add("glass", wall.Sheet(pane, -4, 2, 0));
        }
    }

    /// <summary>A wall or roof without panes, lined inside.</summary>
    public static void Closed(this Coach car, Facet wall, string paint, string inside, params Vector2[][] holes)
    {
        car.Add(paint, wall.Sheet(Wound(wall.Outline), -30, 0, 8, holes));
        car.Add(inside, wall.Sheet(Wound(wall.Outline), -38, -32, 0, holes));
    }

    /// <summary>The lower part of a door, on both sides: a plate that stands out, hinges at its front edge, a bar to pull.</summary>
    public static void Door(this Coach car, string paint, float half, float low, float high, float front, float back, float thick = 40)
    {
        car.Both(paint, Plate(Rect(back, low, front, high, 26), half, thick, 7));
        car.PutBoth(Hinge(110, 17), half + thick / 2, high - 90, front - 14)
            .PutBoth(Hinge(110, 17), half + thick / 2, low + 100, front - 14);
        car.PutBoth(Handle(170, 42, 10), half + thick / 2, high - 90, back + 160, Rotations.Euler(0, 90, 0));
        car.PutBoth(Of("iron", Solids.Box(18, 64, 84, 5)), half + thick / 2, high - 190, back + 80);
    }

    /// <summary>A seat for somebody, where he sits and where his eye is.</summary>
    /// <param name="floor">What his feet stand on; 0: as high as chairs are.</param>
    public static Coach SeatFor(this Coach car, int number, float x, float y, float z, Shape? seat = null, float yaw = 0,
        string bench = "", float floor = 0)
    {
        var turn = Rotations.Euler(0, yaw, 0);
        var name = $"LX seat {number}{bench}";
        if (seat != null) car.Put(seat, x, y, z, turn);
        car.Mark(name, new(x, y, z), yaw).Mark("eye", new Vector3(x, y + 660, z) + turn * new Vector3(0, 0, 85), yaw, name);
        if (floor > 0) car.Mark("feet", new(x, floor, z), on: name);
        return car;
    }

    /// <summary>Its wheel turns, and is held a little above its middle.</summary>
    public static void Steering(this Coach car, Vector3 at, float lean, Shape wheel, float column = 330)
    {
        const float Above = 22;
        const float Rim = 15;
        var turn = Rotations.Euler(lean, 0, 0);
        var radius = wheel.Corners.Max(static corner => corner.Position.X) - Rim;
        car.Begin("Steering", at, turn: turn).Put(wheel, at.X, at.Y, at.Z, turn).Begin("Hull");
        foreach (var side in new[] { -1, 1 })
        {
            var around = turn * Rotations.Euler(0, 0, side * Above);
            car.Hold(side, at + around * new Vector3(side * radius, 0, 0), around, "Steering");
        }
        car.Add("plastic", Rod(at + turn * new Vector3(0, 0, 20), at + turn * new Vector3(0, 0, column), 26));
    }

    /// <summary>A round lid with a hinge and a grip; it lies on a roof.</summary>
    public static Shape Lid(float radius, string paint, float thick = 36) =>
        Of(paint, Solids.Lathe(22, (radius, 0), (radius, thick), (radius - 14, thick + 12), (0, thick + 16)).Smooth(40).Turn(-90, 0, 0),
            Solids.Lathe(22, (radius + 26, -6), (radius + 26, 14), (radius, 16)).Smooth(40).Turn(-90, 0, 0))
        .With("iron", Box(-70, 6, -radius - 60, 70, thick + 22, -radius + 40, 6))
        .Add(Handle(150, 36, 8).Turn(-90, 0, 0), new Vector3(0, thick + 12, radius * 0.55f));

    /// <summary>Dark hollows above the wheels: what one sees past a tyre.</summary>
    public static void Wells(this Coach car, float half, float wide, float top, float long_, float low, params float[] axles)
    {
        foreach (var z in axles)
            car.Both("black", Plate(Outline((z - long_ / 2, low, 0), (z - long_ / 2, top, 120), (z + long_ / 2, top, 120),
                (z + long_ / 2, low, 0), (z + long_ / 2 - 30, low, 0), (z + long_ / 2 - 30, top - 30, 100),
                (z - long_ / 2 + 30, top - 30, 100), (z - long_ / 2 + 30, low, 0)), half - wide / 2, wide, 0),
                Plate(Rect(z - long_ / 2, low, z + long_ / 2, top), half - wide, 20, 0));
    }
}
