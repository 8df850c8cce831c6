namespace Lorvex;

/// <summary>Road signs. Only seen, so a server has none.</summary>
sealed partial class Settlement
{
    static readonly string[] signs = ["50", "60", "40", "Give_Way", "the_main_road", "brick", "90"];

    /// <summary>The models are small, and their boards in proportion.</summary>
    const float SignScale = 1.7f;

    // Metres of a road before its first sign, from one to the next, and from its edge.
    const float SignFirst = 25;
    const float SignApart = 85;
    const float SignAside = 1.1f;

    static readonly Dictionary<string, Material> signFaces = [];

    internal void RoadSigns()
    {
        // nobody put them up in a town
        if (LXField.Headless || Field.Plan.Asphalt || Field.Plan.Roads.Length == 0) return;
        var parent = new Node("LX road signs", Field.root);
        var random = new Random(321);
        var count = 0;
        var s = SignFirst;
        for (var i = 0; i < roads.Count; i++)
        {
            var (from, to) = (new DetVec2(roads[i].Ua, roads[i].Va), new DetVec2(roads[i].Ub, roads[i].Vb));
            var length = DetVec2.Distance(from, to);
            var way = (to - from).Normalised;
            if (s >= length) continue;
            for (; s < length; s += SignApart + 30 * LXField.Draw(random))
            {
                var side = LXField.Draw(random) < 0.5f ? 1 : -1;
                var at = from + way * s + way.Side * (side * (roadW[i] / 2 + SignAside));
                // not in the middle of a crossing either
                if (NearHouse(at.X, at.Y, 1.5f) || !InsideField(at, 2) || OnRoad(at.X, at.Y, 0.3f)
                    || Field.InTrench(Field.World(at.X, at.Y, 0), 1.2f))
                    continue;
                if (Sign(parent, signs[random.Next(signs.Length)], at, way * -side)) count++;
            }
            s = 0;
        }
        Log.Info($"[LX] panneaux routiers : {count}");
    }

    /// <summary>One sign that looks that way; false where its model is missing.</summary>
    bool Sign(Node parent, string kind, DetVec2 at, DetVec2 toward)
    {
        if (Resources.Get<Model>("Lorvex/Private/sign_" + kind) is not { } model || Scans.Whole(model) is not { } board) return false;
        var sign = model.Spawn(parent);
        sign.Name = "LX sign " + kind;
        sign.Static = true;
        sign.LocalScale = new Vector3(SignScale);
        // months of tracked vehicles have left none of them upright
        var lean = new DetVec2(at.Y, at.X).Turned(at.X * 7) / MathF.Max(1, at.Length) * 5;
        sign.SetLocalPose(Field.OnGround(at.X, at.Y) - Vector3.UnitY * 0.05f,
            Rotations.Look(Field.Toward(toward)) * Rotations.Euler(lean.X, 0, lean.Y));

        var size = board.Bounds.Size.X;
        var triangle = kind == "Give_Way";
        var face = new Node("face", sign);
        face.SetLocalPose(new Vector3(0, board.Bounds.Max.Y - size * (triangle ? 0.55f : 0.5f), 0.008f), Rotations.Look(-Vector3.UnitZ));
        face.LocalScale = new Vector3(size * (triangle ? 1.15f : 1), size * (triangle ? 1.15f : 1), 1);
        face.Add(new MeshRenderer { Mesh = Shapes.Quad, Material = SignFace(kind), Shadows = ShadowMode.Off });

        if (!int.TryParse(kind, out _)) return true;
        var number = new Node("number", sign);
        number.SetLocalPose(face.LocalPosition + Vector3.UnitZ * 0.002f, face.LocalRotation);
        number.Add(new TextRenderer { Text = kind, Bold = true, Size = size * 0.62f, Color = Color.Black, Material = numberPaint });
        return true;
    }

    static readonly Material numberPaint = (Material)new Material("Standard") { Name = "LX sign number", Blend = Blend.Fade }.Keep();

    /// <summary>Its picture, painted the first time.</summary>
    static Material SignFace(string kind)
    {
        if (signFaces.TryGetValue(kind, out var known)) return known;
        const int size = 128;
        var picture = new Texture(size, size) { Name = "sign face " + kind, Repeats = false };
        for (var i = 0; i < size * size; i++)
        {
            var color = SignColor(kind, (i % size + 0.5f) / (size / 2) - 1, (i / size + 0.5f) / (size / 2) - 1);
            for (var channel = 0; channel < 4; channel++)
                picture.Pixels[i * 4 + channel] = (byte)(255 * (channel switch { 0 => color.R, 1 => color.G, 2 => color.B, _ => color.A }));
        }
        picture.Changed();
        var material = new Material("Standard") { Name = "LX sign " + kind, Texture = (Texture)picture.Keep(), Blend = Blend.CutOut };
        material.Set("_Glossiness", 0.3f);
        return signFaces[kind] = (Material)material.Keep();
    }

    /// <summary>At a place of the board, -1 to 1 from left to right and from below to the top.</summary>
    static Color SignColor(string kind, float x, float y)
    {
        var white = new Color(0.97f, 0.97f, 0.95f);
        var red = new Color(0.78f, 0.08f, 0.1f);
        var yellow = new Color(0.98f, 0.78f, 0.1f);
        var grey = new Color(0.2f, 0.2f, 0.2f);
        var round = new Vector2(x, y).Length();
        var diamond = MathF.Abs(x) + MathF.Abs(y);
        return kind switch
        {
            "Give_Way" => y is >= -0.54f and <= 0.62f && MathF.Abs(x) <= 0.66f * Clamp01((y + 0.54f) / 1.16f) ? white
                : y is >= -0.92f and <= 0.82f && MathF.Abs(x) <= 0.98f * Clamp01((y + 0.92f) / 1.74f) ? red : Color.Clear,
            "the_main_road" => diamond < 0.62f ? yellow : diamond < 0.92f ? white : diamond < 0.97f ? grey : Color.Clear,
            _ when round > 0.97f => Color.Clear,
            "brick" => MathF.Abs(x) < 0.66f && MathF.Abs(y) < 0.16f ? white : red,
            _ => round > 0.76f ? red : white,
        };
    }
}
