namespace Lorvex;

/// <summary>Dirt roads: ruts, a crown between them where some grass is left, and puddles.</summary>
public sealed partial class LXField
{
    /// <summary>Into the ground, level and with soft banks.</summary>
    void LayRoads()
    {
        foreach (var (width, line) in Plan.Roads())
        {
            for (var i = 1; i < line.Length; i++)
            {
                roads.Add(new(line[i - 1].X, line[i - 1].Y, line[i].X, line[i].Y));
                roadW.Add(width);
            }
            Level(line, width / 2 + 0.4f, 2.4f);
        }
    }

    // ---- what else a plan asks of a place ----

    /// <summary>So many metres along a line, and so many from it, toward its <see cref="North"/>.</summary>
    static DetVec2 Beside(DetVec2[] line, float s, float aside)
    {
        var at = Along(line, s, out var dir);
        return at + North(dir) * aside;
    }

    /// <summary>Free ground, so far from everything that people made and so far from where they arrive.</summary>
    bool IsOpen(DetVec2 p, float margin, float fromBase) => !OnRoad(p.X, p.Y, margin) && !NearHouse(p.X, p.Y, margin) && !NearBase(p, fromBase)
        && !InTrench(World(p.X, p.Y, 0), margin) && Plan.Paved?.Invoke(this, p, margin) != true;

    bool NearPoint(DetVec2 p, float margin) => Array.Exists(Plan.Points(this), point => DetVec2.Distance(point.At, p) < margin);

    /// <summary>So many shell holes on open ground, as far as there is room.</summary>
    /// <param name="least">Metres of the smallest radius, and how much larger the largest is.</param>
    void Shells(int count, Func<DetVec2> where, float least, float more)
    {
        for (var tries = 2 * count; tries > 0 && count > 0; tries--)
        {
            var (at, radius) = (where(), least + more * Draw());
            if (!IsOpen(at, radius + 1.5f, 32)) continue;
            Crater(at, radius, 0.6f + 0.32f * radius);
            count--;
        }
    }

    /// <summary>Behind every so many houses, as seen from the street, a way leads down.</summary>
    void Cellars(List<Plot> houses, int every)
    {
        for (var i = every - 1; i < houses.Count; i += every)
        {
            var at = houses[i].At - houses[i].Front * (RadiusOf(houses[i].House) + 3.4f);
            if (!NearHouse(at.X, at.Y, 2.2f) && !OnRoad(at.X, at.Y, 2.5f) && !NearDug(at, 3)) Cellar(at, houses[i].Front);
        }
    }

    // ---- what is seen of them ----

    /// <summary>A column of a road's surface: its place across the half width, its height, its mixture of soils, and what grows on it.</summary>
    readonly record struct Column(float Across, float Lift, Vector4 Soil, Vector2 Growth = default, bool Rut = false, bool Edge = false);

    static readonly Column[] Section =
    [
        new(-1, 0.035f, default, Edge: true),
        new(-0.62f, 0.03f, new(0.25f, 0.35f, 1, 0), Rut: true),
        new(-0.38f, 0.055f, new(0.75f, 0.45f, 0.35f, 0.85f), new(0.12f, 0.25f)),
        new(-0.12f, 0.07f, new(0.6f, 0.4f, 0.2f, 0.92f), new(0.32f, 0.45f)),
        new(0.12f, 0.07f, new(0.6f, 0.4f, 0.2f, 0.92f), new(0.32f, 0.45f)),
        new(0.38f, 0.055f, new(0.75f, 0.45f, 0.35f, 0.85f), new(0.12f, 0.25f)),
        new(0.62f, 0.03f, new(0.25f, 0.35f, 1, 0), Rut: true),
        new(1, 0.035f, default, Edge: true),
    ];

    internal void StripRoadMeshes()
    {
        if (Headless) return;
        var number = 0;
        foreach (var (width, line) in Plan.Roads()) MeshObject(RoadMesh(number++, line, width), mix);
    }

    Mesh RoadMesh(int number, DetVec2[] line, float width)
    {
        const float step = 1.6f;
        var (length, half, columns) = (LengthOf(line), width / 2 + 0.5f, Section.Length);
        var rows = Math.Max(1, (int)MathF.Ceiling(length / step)) + 1;
        var mesh = new Mesh
        {
            Name = "LX dirt roads", Positions = new Vector3[rows * columns], Colors = new Vector4[rows * columns], Uv = new Vector2[rows * columns], Uv2 = new Vector2[rows * columns],
        };
        for (var row = 0; row < rows; row++)
        {
            var s = length * row / (rows - 1);
            var middle = Along(line, s, out var dir);
            var puddle = Clamp01((Perlin.Noise(7.3f * number + 0.11f * s, 0.5f) - 0.55f) / 0.12f);
            var bend = (Perlin.Noise(number + 0.05f * s, 2.1f) - 0.5f) * 0.6f;
            for (var k = 0; k < columns; k++)
            {
                var (column, at) = (Section[k], row * columns + k);
                var p = middle + dir.Side * (column.Across * half + (column.Edge ? 0 : bend));
                var ground = HeightAt(p.X, p.Y);
                // where two roads meet, one lies on the other
                mesh.Positions[at] = World(p.X, p.Y, ground + column.Lift + 0.004f * number);
                mesh.Uv[at] = new Vector2(mesh.Positions[at].X, mesh.Positions[at].Z) / 4;
                (mesh.Colors[at], mesh.Uv2[at]) = (column.Soil, column.Growth);
                if (column.Edge)
                {
                    mesh.Colors[at] = GroundMix(p.X, p.Y, ground);
                    if (Plan.Cover != null) mesh.Colors[at] = StripTint(mesh.Colors[at], p.X, p.Y, ground, out mesh.Uv2[at]);
                }
                else if (column.Rut) mesh.Colors[at].W = 0.55f - 0.47f * puddle;
            }
        }
        var corners = new List<int>();
        for (var row = 0; row + 1 < rows; row++)
            for (var k = 0; k + 1 < columns; k++)
            {
                var (a, b) = (row * columns + k, (row + 1) * columns + k);
                corners.AddRange([a, b, a + 1, a + 1, b, b + 1]);
            }
        mesh.Parts = [[.. corners]];
        mesh.RecalculateNormals();
        mesh.Changed();
        return mesh;
    }
}
