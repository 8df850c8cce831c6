using static Lorvex.Art.Gear;
using static Lorvex.Art.Plating;

namespace Lorvex.Art;

/// <summary>Belts, and all that they run over.</summary>
static class Treads
{
    // Metres of belt that its picture covers, and the links on it.
    public const float Repeat = 1.2f;
    const int Links = 8;

    /// <param name="Wheels">Places of the road wheels from ahead.</param>
    /// <param name="Sprocket">z, height and radius of what drives the belt; the idler is at the other end.</param>
    public sealed record Gear(float Aside, float Wide, float Radius, float[] Wheels, Vector3 Sprocket, Vector3 Idler, float[] Rollers,
        float Top);

    const float Thick = 52;

    /// <summary>Wheels on both sides, belts around them, arms behind. Sprocket and idler turn, but carry nothing.</summary>
    public static void Running(this Coach car, Gear gear, string paint, int ribs, float tyre)
    {
        for (var i = 0; i < gear.Wheels.Length; i++)
            car.Axle(i + 1, gear.Radius, gear.Aside, gear.Wheels[i],
                () => Art.Wheels.RoadWheel(paint, gear.Radius, gear.Wide * 0.72f, ribs, tyre), Thick);
        foreach (var (name, at, build) in new (string, Vector3, Func<Shape>)[]
        {
            ("Sprocket ", gear.Sprocket, () => Sprocket(gear.Sprocket.Z, gear.Wide * 0.74f, paint)),
            ("Idler ", gear.Idler, () => Art.Wheels.RoadWheel(paint, gear.Idler.Z, gear.Wide * 0.5f, 0, 14)),
        })
            car.Pair(name, new(gear.Aside, at.Y, at.X), build);
        foreach (var z in gear.Rollers) car.Both("rubber", Art.Wheels.Turned(14, (0, -70), (120, -70), (120, 70), (0, 70))
            .Move(gear.Aside, gear.Top - 125, z));
        foreach (var z in gear.Wheels)
            car.Both("iron", Rod(new(gear.Aside - gear.Wide * 0.42f, gear.Radius + Thick, z),
                new(gear.Aside - gear.Wide * 0.42f, gear.Radius + 250, z + 330), 52));
        foreach (var side in new[] { -1, 1 })
            car.Begin(side < 0 ? "Track_L" : "Track_R").Add("track", Belt(gear, side));
        car.Begin("Hull").Number("TrackRepeat", Repeat);
    }

    static Shape Sprocket(float radius, float wide, string paint)
    {
        var teeth = Art.Wheels.Ring(13, Solids.Box(26, 60, 46, 6).Move(0, radius + 8, 0));
        return Of("iron", teeth.Copy().Move(-wide * 0.42f, 0, 0), teeth.Copy().Move(wide * 0.42f, 0, 0))
            .With(paint, Art.Wheels.Turned(22, (0, -wide * 0.45f), (radius, -wide * 0.45f), (radius, -wide * 0.36f),
                (radius * 0.72f, -wide * 0.3f), (radius * 0.72f, wide * 0.3f), (radius, wide * 0.36f), (radius, wide * 0.46f),
                (radius * 0.8f, wide * 0.48f), (radius * 0.6f, wide * 0.36f), (radius * 0.3f, wide * 0.42f), (0, wide * 0.44f)))
            .With("iron", Art.Wheels.Ring(10, Art.Wheels.Turned(6, (11, 0), (0, 10)).Move(-wide * 0.44f, radius * 0.86f, 0)));
    }

    /// <summary>Its middle line from the lowest point below the first wheel, back along the ground, up and forward again: (z, y).</summary>
    static List<Vector2> Way(Gear gear)
    {
        var way = new List<Vector2>();
        void Round(Vector3 hub, float from, float to, int steps)
        {
            for (var i = 0; i <= steps; i++)
            {
                var (sin, cos) = MathF.SinCos(float.Lerp(from, to, i / (float)steps) * Angles.ToRadians);
                way.Add(new(hub.X + cos * (hub.Z + Thick / 2), hub.Y + sin * (hub.Z + Thick / 2)));
            }
        }
        var (ahead, behind) = gear.Sprocket.X > gear.Idler.X ? (gear.Sprocket, gear.Idler) : (gear.Idler, gear.Sprocket);
        // along the ground from ahead to behind
        way.Add(new(gear.Wheels[0], Thick / 2));
        foreach (var z in gear.Wheels[1..^1]) way.Add(new(z, Thick / 2));
        Round(new(gear.Wheels[^1], gear.Radius + Thick, gear.Radius), 270, 236, 3);
        Round(behind, 240, 92, 8);
        // it hangs between the rollers
        var (start, end) = (way[^1], new Vector2(ahead.X, ahead.Y + ahead.Z + Thick / 2));
        for (var i = 1; i < 12; i++)
        {
            var t = i / 12f;
            way.Add(Vector2.Lerp(start, end, t) with { Y = float.Lerp(start.Y, end.Y, t) + (gear.Top - MathF.Max(start.Y, end.Y))
                * MathF.Min(1, MathF.Sin(t * MathF.PI) * 1.8f) - 14 * MathF.Abs(MathF.Sin(t * MathF.PI * 3)) });
        }
        Round(ahead, 88, -60, 8);
        Round(new(gear.Wheels[0], gear.Radius + Thick, gear.Radius), -56, -84, 2);
        return way;
    }

    /// <summary>A band without links of its own: they are on its picture, and run.</summary>
    static Shape Belt(Gear gear, int side)
    {
        var way = Way(gear);
        var shape = new Shape().Use("");
        var gone = 0f;
        way.Add(way[0]);
        var whole = 0f;
        for (var i = 1; i < way.Count; i++) whole += Vector2.Distance(way[i - 1], way[i]);
        // ends meet in a whole number of links
        var scale = MathF.Round(whole / 1000 / Repeat * Links) / Links / whole;
        for (var i = 0; i < way.Count; i++)
        {
            if (i > 0) gone += Vector2.Distance(way[i - 1], way[i]);
            var ahead = Vector2.Normalize(way[i == way.Count - 1 ? 1 : i + 1] - way[i == 0 ? way.Count - 2 : i - 1]);
            // outside is to the left of the way: down on the ground, up above
            var out_ = new Vector2(-ahead.Y, ahead.X) * Thick / 2;
            // on the picture lie side by side: the outside, an edge, the inside
            foreach (var (x, outer, u) in new[] { (-1, 1, 0f), (1, 1, 0.7f), (1, -1, 0.8f), (-1, -1, 1), (-1, -1, 0.8f), (-1, 1, 0.7f) })
            {
                var at = way[i] + out_ * outer;
                shape.Corner(new Vector3(side * gear.Aside + x * gear.Wide / 2, at.Y, at.X), new Vector2(u, gone * scale));
            }
        }
        for (var i = 0; i + 1 < way.Count; i++)
            foreach (var k in new[] { 0, 1, 2, 4 })
            {
                var a = i * 6 + k;
                shape.Quad(a, a + 6, a + 7, a + 1);
            }
        return Outward(shape).Smooth(46);
    }
}
