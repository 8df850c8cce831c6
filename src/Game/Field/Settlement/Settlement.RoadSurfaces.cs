namespace Lorvex;

/// <summary>What is seen of roads: ruts in the mud with some grass between them, or old asphalt with mud on it.</summary>
sealed partial class Settlement
{
    /// <summary>A column of a road's surface.</summary>
    /// <param name="Across">Its place, from -1 to 1 over the road's width.</param>
    /// <param name="Lift">Metres above the ground.</param>
    /// <param name="Soil">Mud, earth and stones, and how dry they are.</param>
    /// <param name="Growth">Green, and straw.</param>
    readonly record struct Column(float Across, float Lift, Vector4 Soil, Vector2 Growth = default)
    {
        public bool Edge => MathF.Abs(Across) > 0.99f;
    }

    static readonly Column[]
        dirtRoad =
        [
            new(-1, 0.03f, default), new(-0.74f, 0.05f, new(0.8f, 0.4f, 0.3f, 0.9f), new(0.1f, 0.2f)),
            new(-0.56f, 0.03f, new(0.6f, 0.1f, 0.75f, 0.6f)), new(-0.36f, 0.055f, new(0.85f, 0.45f, 0.35f, 0.85f), new(0, 0.08f)),
            new(0, 0.075f, new(0.7f, 0.5f, 0.2f, 0.95f), new(0.16f, 0.3f)),
            new(0.36f, 0.055f, new(0.85f, 0.45f, 0.35f, 0.85f), new(0, 0.08f)),
            new(0.56f, 0.03f, new(0.6f, 0.1f, 0.75f, 0.6f)), new(0.74f, 0.05f, new(0.8f, 0.4f, 0.3f, 0.9f), new(0.1f, 0.2f)),
            new(1, 0.03f, default),
        ],
        // here the first kind of soil is asphalt, the second mud
        street =
        [
            new(-1, 0.02f, default), new(-0.8f, 0.04f, new(0.5f, 0.5f, 0.3f, 0.85f)), new(-0.5f, 0.06f, new(1, 0, 0, 0.9f)),
            new(0, 0.075f, new(1, 0, 0, 0.95f)), new(0.5f, 0.06f, new(1, 0, 0, 0.9f)), new(0.8f, 0.04f, new(0.5f, 0.5f, 0.3f, 0.85f)),
            new(1, 0.02f, default),
        ];

    /// <summary>The soil where dirt roads meet: wheels have left no ruts there.</summary>
    static readonly Vector4 crossing = new(0.85f, 0.4f, 0.3f, 0.78f);

    /// <summary>How much wetter ruts are here and there. With more, water would stand in them as straight as painted lines.</summary>
    const float RutWet = 0.12f;

    internal void StripRoadMeshes()
    {
        if (Headless) return;
        var surface = Field.mix;
        if (Plan.Asphalt)
        {
            surface = Field.mix.Copy();
            surface.Name = "LX street";
            foreach (var (layer, picture) in new[] { ("A", "asphalt"), ("B", "ground_a") })
            {
                surface.Set("_Tex" + layer, Resources.Get<Texture>("Lorvex/Ground/" + picture));
                surface.Set("_Nor" + layer, Resources.Get<Texture>($"Lorvex/Ground/{picture}_n"));
            }
        }
        var number = 0;
        var section = Plan.Asphalt ? street : dirtRoad;
        foreach (var (width, line) in Plan.Roads()) Field.MeshObject(RoadMesh(number++, line, width, section), surface);
    }

    Mesh RoadMesh(int number, DetVec2[] line, float width, Column[] section)
    {
        const float step = 1.6f;
        var (length, half, columns) = (LengthOf(line), width / 2 + 0.5f, section.Length);
        var rows = Math.Max(1, (int)MathF.Ceiling(length / step)) + 1;
        var mesh = new Mesh
        {
            Name = "LX roads", Positions = new Vector3[rows * columns], Colors = new Vector4[rows * columns],
            Uv = new Vector2[rows * columns], Uv2 = new Vector2[rows * columns],
        };
        var others = Plan.Roads().Where((_, other) => other != number).ToList();
        for (var row = 0; row < rows; row++)
        {
            var s = length * row / (rows - 1);
            var middle = Along(line, s, out var dir);
            // here and there the ruts are wet, and mud lies on the asphalt
            var wet = Clamp01((Perlin.Noise(7.3f * number + 0.11f * s, 0.5f) - 0.55f) / 0.12f);
            var bend = (Perlin.Noise(number + 0.05f * s, 2.1f) - 0.5f) * 0.6f;
            for (var k = 0; k < columns; k++)
            {
                var (column, at) = (section[k], row * columns + k);
                var p = middle + dir.Side * (column.Across * half + (column.Edge ? 0 : bend));
                var ground = HeightAt(p.X, p.Y);
                // where two roads meet, one lies on the other
                mesh.Positions[at] = World(p.X, p.Y, ground + column.Lift + 0.004f * number);
                mesh.Uv[at] = new Vector2(mesh.Positions[at].X, mesh.Positions[at].Z) / 4;
                (mesh.Colors[at], mesh.Uv2[at]) = (column.Soil, column.Growth);
                if (column.Edge)
                {
                    // it runs out into the land beside it
                    var soil = Field.GroundMix(p.X, p.Y, ground);
                    if (Plan.Cover != null) soil = Field.StripTint(soil, p.X, p.Y, ground, out mesh.Uv2[at]);
                    mesh.Colors[at] = Plan.Asphalt ? new(0, MathF.Max(soil.X, soil.Y), soil.Z, soil.W) : soil;
                }
                else if (Plan.Asphalt)
                {
                    var mud = Clamp01(4 * (Perlin.Noise(0.14f * p.X + 3, 0.14f * p.Y + number) - 0.55f));
                    mesh.Colors[at] = Vector4.Lerp(column.Soil, new(0.35f, 0.9f, 0.5f, 0.8f), mud);
                }
                else if (column.Soil.W < 0.7f) mesh.Colors[at].W -= RutWet * wet;

                // where two meet they are one trodden place, whichever lies on the other
                var shared = others.Count == 0 ? 0 : others.Max(road => Clamp01((road.Width / 2 + 0.9f - DistanceTo(road.Line, p)) / 1.2f));
                (mesh.Colors[at], mesh.Uv2[at]) = (Vector4.Lerp(mesh.Colors[at], Plan.Asphalt ? street[3].Soil : crossing, shared),
                    mesh.Uv2[at] * (1 - shared));
            }
        }
        var corners = new List<int>();
        for (var row = 0; row + 1 < rows; row++)
        {
            // a trench was dug across it, or it leads over a river
            var middle = Along(line, length * (row + 0.5f) / (rows - 1), out _);
            if (Trenches.NearDug(middle, TrenchRim + 1) || HeightAt(middle.X, middle.Y) < y0 - 0.8f) continue;
            for (var k = 0; k + 1 < columns; k++)
            {
                var (a, b) = (row * columns + k, (row + 1) * columns + k);
                corners.AddRange([a, b, a + 1, a + 1, b, b + 1]);
            }
        }
        mesh.Parts = [[.. corners]];
        mesh.RecalculateNormals();
        mesh.Changed();
        return mesh;
    }
}
