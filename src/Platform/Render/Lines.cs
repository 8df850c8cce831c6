namespace Lorvex.Platform;

/// <summary>A ribbon that always shows its flat side, and never gets thinner than a pixel: tracers, cables, ropes.</summary>
public sealed class LineRenderer : VisibleComponent
{
    /// <summary>In the world, or in the node's space; may be written every frame.</summary>
    public Vector3[] Points = [];

    public bool Local;
    public float StartWidth = 0.1f, EndWidth = 0.1f;
    public Color StartColor = Color.White, EndColor = Color.White;

    public override Bounds WorldBounds
    {
        get
        {
            if (Points.Length < 2) return Bounds.None;
            var bounds = Bounds.Of(Points).Grown(MathF.Max(StartWidth, EndWidth) + 0.01f);
            return Local ? bounds.Transformed(Node.ToWorld) : bounds;
        }
    }

    protected internal override void Draw(View view)
    {
        if (view.ForShadow) return;
        var ribbon = Ribbon.Begin(Points.Length);
        for (var i = 0; i < Points.Length; i++)
        {
            var share = i / (Points.Length - 1f);
            ribbon[i] = Ribbon.Point(Local ? Node.PointToWorld(Points[i]) : Points[i], float.Lerp(StartWidth, EndWidth, share),
                Color.Mix(StartColor, EndColor, share), i, Points.Length);
        }
        Ribbon.Draw(view, this, Points.Length);
    }
}

/// <summary>One instance for each point; the shader looks at its neighbours and spans the ribbon between them.</summary>
static class Ribbon
{
    static Instance[] points = new Instance[64];
    static Material? plain;

    public static Span<Instance> Begin(int count)
    {
        if (points.Length < count) points = new Instance[count * 2];
        return points.AsSpan(0, count);
    }

    public static Instance Point(Vector3 at, float width, Color color, int place, int count) =>
        new(new Vector4(at, width), color.ToLinear(), new Vector4(place, count, 0, 0), default);

    public static void Draw(View view, VisibleComponent whose, int count)
    {
        if (!plain) plain = (Material)new Material("Line").Keep();
        view.AddMany(Shapes.Quad, 0, whose.Material ? whose.Material : plain, points.AsSpan(0, count), whose.WorldBounds.Centre,
            whose.Overrides);
    }
}
