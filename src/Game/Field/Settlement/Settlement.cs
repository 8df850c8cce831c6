namespace Lorvex;

/// <summary>
/// What people built and left on a field: roads, houses, yards, wrecks. A map's plan places it; all of it stands once the ground is done.
/// </summary>
sealed partial class Settlement(LXField on) : FieldWork(on)
{
    /// <summary>A house and its place.</summary>
    /// <param name="Front">Where its door looks.</param>
    public readonly record struct Plot(Model House, DetVec2 At, DetVec2 Front)
    {
        /// <summary>Of a town: it stands on the ground, not on the field's level.</summary>
        public bool OnGround { get; init; }
    }

    /// <summary>Houses and larger buildings that the plans have placed so far.</summary>
    public readonly List<Plot> village = [], town = [];

    /// <summary>The models of houses in a village.</summary>
    public List<Model> houses = [];

    public readonly List<(float U, float V, float Radius)> housePads = [];

    readonly List<Segment> roads = [];

    /// <summary>The full width of each road.</summary>
    readonly List<float> roadW = [];

    public bool OnRoad(float u, float v, float margin)
    {
        for (var i = 0; i < roads.Count; i++)
            if (roads[i].Distance(u, v) < roadW[i] * 0.5f + margin)
                return true;
        return false;
    }

    public bool NearHouse(float u, float v, float margin)
    {
        foreach (var (pu, pv, radius) in housePads)
            if ((u - pu) * (u - pu) + (v - pv) * (v - pv) < (radius + margin) * (radius + margin))
                return true;
        return false;
    }

    /// <summary>Into the ground, level and with soft banks.</summary>
    public void LayRoads()
    {
        foreach (var (width, line) in Field.Plan.Roads)
            for (var i = 1; i < line.Length; i++)
            {
                roads.Add(new(line[i - 1].X, line[i - 1].Y, line[i].X, line[i].Y));
                roadW.Add(width);
                Level([line[i - 1], line[i]], width / 2 + 0.4f, 2.4f);
            }
    }

    /// <summary>So many metres along a line, and so many from it, toward its <see cref="LXField.North"/>.</summary>
    public static DetVec2 Beside(DetVec2[] line, float s, float aside)
    {
        var at = LXField.Along(line, s, out var dir);
        return at + LXField.North(dir) * aside;
    }

    /// <summary>Free ground, so far from everything that people made and so far from where they arrive.</summary>
    public bool IsOpen(DetVec2 p, float margin, float fromBase) => !OnRoad(p.X, p.Y, margin) && !NearHouse(p.X, p.Y, margin)
        && !Field.NearBase(p, fromBase)
        && !Field.InTrench(Field.World(p.X, p.Y, 0), margin) && Field.Plan.Bare?.Invoke(p, margin) != true;

    public bool NearPoint(DetVec2 p, float margin) =>
        Array.Exists(Field.Plan.Points(Field), point => DetVec2.Distance(point.At, p) < margin);

    /// <summary>So many shell holes on open ground, as far as there is room.</summary>
    /// <param name="fromBase">Metres that stay whole around a base.</param>
    /// <param name="least">Metres of the smallest radius, and how much larger the largest is.</param>
    /// <param name="deep">Metres of depth that all of them have, and how much more for each metre of radius.</param>
    public void Shells(Random random, int count, int tries, float fromBase, Func<DetVec2> where, float least, float more, float deep,
        float deeper)
    {
        for (; tries > 0 && count > 0; tries--)
        {
            var at = where();
            var radius = least + more * LXField.Draw(random);
            if (!IsOpen(at, radius + 1.5f, fromBase) || NearHouse(at.X, at.Y, radius + 2)) continue;
            Trenches.Crater(at, radius, deep + deeper * radius);
            count--;
        }
    }

    /// <summary>Behind every so many houses, as seen from the street, is a cellar; one leaves it toward the house.</summary>
    public void Cellars(List<Plot> houses, int every)
    {
        for (var i = every - 1; i < houses.Count; i += every)
        {
            var at = houses[i].At - houses[i].Front * (RadiusOf(houses[i].House) + 3.4f);
            if (!NearHouse(at.X, at.Y, 2.2f) && !OnRoad(at.X, at.Y, 2.5f) && !Trenches.NearDug(at, 3))
                Trenches.Cellar(at, houses[i].Front);
        }
    }
}
