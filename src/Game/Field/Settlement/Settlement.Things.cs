namespace Lorvex;

/// <summary>What stands beside roads: poles with their wires, lamps, burnt cars.</summary>
sealed partial class Settlement
{
    /// <param name="Ahead">Where its front looks.</param>
    readonly record struct Thing(LXMeasures.Building Kind, DetVec2 At, DetVec2 Ahead);

    readonly List<Thing> things = [];

    public int Things => things.Count;

    /// <summary>Wires hang between two poles that follow one another.</summary>
    readonly List<(DetVec2 From, DetVec2 To)> poleWires = [];

    /// <summary>Metres that stay free around the flag of a point.</summary>
    const float FlagClear = 3;

    /// <summary>False where it would stand in something.</summary>
    bool AddThing(string name, DetVec2 at, DetVec2 ahead)
    {
        var kind = Array.Find(LXMeasures.Street, kind => kind.Name == name)!;
        var radius = MathF.Max(kind.Size.X, kind.Size.Z) / 2;
        if (!InsideField(at, radius + 1) || NearPoint(at, radius + FlagClear) || Trenches.NearDug(at, radius + ClearOfTrench)
            || Field.NearProps(at.X, at.Y, radius + 0.4f) || NearWalls(at, radius + 0.5f)
            || Field.NearBase(at, 12)) return false;
        for (var u = -radius; u <= radius; u += LXField.PropCell / 2)
            for (var v = -radius; v <= radius; v += LXField.PropCell / 2)
                Field.propCells.Add(LXField.CellAt(at.X + u, at.Y + v, LXField.PropCell));
        things.Add(new Thing(kind, at, ahead));
        return true;
    }

    /// <summary>Is a place within so many metres of the walls of a house?</summary>
    bool NearWalls(DetVec2 p, float margin)
    {
        foreach (var plan in (ReadOnlySpan<List<Plot>>)[village, town])
            foreach (var (house, at, front) in plan)
            {
                var away = p - at;
                if (MathF.Abs(DetVec2.Dot(away, front)) < WallsOf(house).Y + margin
                    && MathF.Abs(DetVec2.Dot(away, front.Side)) < WallsOf(house).X + margin) return true;
            }
        return false;
    }

    /// <summary>Half the width and depth of what is built.</summary>
    static DetVec2 WallsOf(Model house) => house.Numbers.TryGetValue("Wide", out var wide) ? new(wide / 2, house.Numbers["Deep"] / 2)
        : HalfOf(house);

    /// <summary>Burnt cars, one every so many metres along a line, here on its left and there on its right.</summary>
    void LeaveCars(DetVec2[] line, float every, float wide)
    {
        for (var s = every * Draw(); s < LXField.LengthOf(line); s += every * (0.6f + 0.8f * Draw()))
        {
            var at = Beside(line, s, wide * (Draw() - 0.5f));
            LXField.Along(line, s, out var way);
            // most stand across the way, as somebody pushed them there
            AddThing("car_burnt", at, (Draw() < 0.5f ? way : -way).Turned(50 * (Draw() - 0.5f)));
        }
    }

    /// <summary>Poles beside a road, with wires as far as they still hang.</summary>
    public void PlacePoles(DetVec2[] line, float aside, string kind = "pole")
    {
        const float apart = 32;
        DetVec2? last = null;
        for (var s = 4f; s < LXField.LengthOf(line); s += apart)
        {
            var at = Beside(line, s, aside);
            LXField.Along(line, s, out var way);
            var leans = kind == "pole" && Draw() < 0.15f;
            if (OnRoad(at.X, at.Y, 0.3f) || !AddThing(leans ? "pole_leaning" : kind, at, kind == "pole" ? way
                : LXField.North(way) * -MathF.Sign(aside)) || leans)
            {
                last = null;
                continue;
            }
            if (kind == "pole" && last is { } before) poleWires.Add((before, at));
            last = at;
        }
    }

    public void PlaceThings()
    {
        var parent = new Node("LX things", Field.root);
        foreach (var (kind, at, ahead) in things)
        {
            if (LXModels.Get("Street/" + kind.Name) is not { } model) continue;
            var node = model.Spawn(parent);
            node.SetLocalPose(Field.World(at.X, at.Y, Field.Around(at.X, at.Y, 0.3f * kind.Size.X).Low),
                Rotations.Look(Field.Toward(ahead)));
            node.Static = true;
            Field.Remember(node.LocalPosition, ahead.X);
        }
        if (LXField.Headless) return;
        var black = new Material("Line") { Color = new Color(0.07f, 0.07f, 0.07f, 0.8f) };
        black.Set("_Fine", 1);
        foreach (var (from, to) in poleWires)
            new Node("LX wires", parent).Add(new LineRenderer
            {
                Points = Wires(from, to), StartWidth = 0.012f, EndWidth = 0.012f, Material = black, Shadows = ShadowMode.Off,
            });
    }

    /// <summary>Three wires in one line: there, back and there again, from insulator to insulator.</summary>
    Vector3[] Wires(DetVec2 from, DetVec2 to)
    {
        const int steps = 10;
        const float sag = 0.75f;
        var (a, b) = (Field.OnGround(from.X, from.Y), Field.OnGround(to.X, to.Y));
        var across = Vector3.Cross(Vector3.UnitY, b - a).Normalised;
        var points = new List<Vector3>();
        foreach (var (aside, height, back) in new[] { (-0.65f, -0.22f, false), (0, 0.13f, true), (0.65f, -0.22f, false) })
            for (var i = 0; i <= steps; i++)
            {
                var share = (back ? steps - i : i) / (float)steps;
                points.Add(Vector3.Lerp(a, b, share) + across * aside
                    + Vector3.UnitY * (LXMeasures.PoleTall + height - 4 * sag * share * (1 - share)));
            }
        return [.. points];
    }
}
