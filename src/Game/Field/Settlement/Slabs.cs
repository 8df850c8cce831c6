namespace Lorvex;

/// <summary>Level surfaces at a height of their own, put together to one mesh.</summary>
/// <param name="stains">What years of rain, oil and tyres have left at each place, as a colour. None: they are as new.</param>
/// <param name="draped">They follow the ground.</param>
sealed class Slabs(LXField on, string name, Func<DetVec2, Vector4>? stains = null, bool draped = false) : FieldWork(on)
{
    /// <summary>Metres that a picture covers.</summary>
    const float Tile = 7;

    /// <summary>Metres between two corners that know how dirty it is there.</summary>
    const float Stain = 4;

    public static Material Paving(Color color)
    {
        var material = new Material("Standard") { Name = "concrete", Color = color,
            Texture = Resources.Get<Texture>("Lorvex/Ground/slabs") };
        material.Set("_BumpMap", Resources.Get<Texture>("Lorvex/Ground/slabs_n"));
        material.Set("_Glossiness", 0.1f);
        material.Set("_Grain", new Vector4(1, 1, 0, 0));
        material.Set("_Outdoors", 1);
        return material;
    }

    readonly List<(DetVec2[] Outline, float Lift)> pieces = [];

    public void Band(DetVec2 from, DetVec2 to, float wide, float lift)
    {
        var aside = (to - from).Normalised.Side * (wide / 2);
        // one as long as a runway would be cut into splinters
        var count = stains != null ? (int)MathF.Ceiling(DetVec2.Distance(from, to) / (2 * wide)) : 1;
        for (var i = 0; i < count; i++)
        {
            var (a, b) = (from + (to - from) * ((float)i / count), from + (to - from) * ((i + 1f) / count));
            Fan([a - aside, b - aside, b + aside, a + aside], lift);
        }
    }

    /// <summary>About its middle, whichever way round the corners are given.</summary>
    public void Fan(DetVec2[] outline, float lift) => pieces.Add((outline, lift));

    /// <param name="step">Metres between two corners at most.</param>
    Mesh Make(float step)
    {
        var corners = new List<Vector3>();
        var triangles = new List<int>();
        foreach (var (outline, lift) in pieces)
        {
            var middle = outline.Aggregate(DetVec2.Zero, (sum, corner) => sum + corner) / outline.Length;
            // all of its triangles alike, so that their edges meet
            var longest = outline.Max(corner => outline.Append(middle).Max(other => DetVec2.Distance(corner, other)));
            for (var k = 0; k < outline.Length; k++)
                Triangle(middle, outline[k], outline[(k + 1) % outline.Length], (int)MathF.Ceiling(longest / step), lift);
        }
        var mesh = new Mesh
        {
            Name = name, Positions = [.. corners], Normals = [.. corners.Select(_ => Vector3.UnitY)],
            Uv = [.. corners.Select(corner => new Vector2(corner.X, corner.Z) / Tile)], Parts = [[.. triangles]],
        };
        if (stains != null && step < float.MaxValue) mesh.Colors = [.. corners.Select(corner => stains(Field.UV(corner)))];
        mesh.Changed();
        return mesh;

        void Triangle(DetVec2 a, DetVec2 b, DetVec2 c, int rows, float lift)
        {
            var first = corners.Count;
            for (var i = 0; i <= rows; i++)
                for (var j = 0; j <= i; j++)
                {
                    var p = a + (b - a) * ((float)(i - j) / rows) + (c - a) * ((float)j / rows);
                    corners.Add(Field.World(p.X, p.Y, (draped ? Field.HeightAt(p.X, p.Y) : Field.y0) + lift));
                }
            var facesUp = Vector3.Cross(corners[first + 1] - corners[first], corners[first + 2] - corners[first]).Y > 0;
            for (var i = 0; i < rows; i++)
                for (var j = 0; j <= i; j++)
                {
                    var one = first + i * (i + 1) / 2 + j;
                    var next = first + (i + 1) * (i + 2) / 2 + j;
                    Add(one, next, next + 1);
                    if (j < i) Add(one, next + 1, one + 1);
                }

            void Add(int one, int two, int three) =>
                triangles.AddRange((ReadOnlySpan<int>)(facesUp ? [one, two, three] : [one, three, two]));
        }
    }

    public void Emit(Node parent, Material material, bool solid)
    {
        var node = new Node(name, parent) { Static = true };
        if (solid) node.Add(new MeshCollider { Mesh = Make(float.MaxValue) });
        if (LXField.Headless) return;
        node.Add(new MeshRenderer
        {
            Mesh = Make(stains != null ? Stain : float.MaxValue), Material = material, Shadows = ShadowMode.Off,
        });
    }
}
