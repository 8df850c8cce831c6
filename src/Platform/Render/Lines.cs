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

/// <summary>What a thing leaves hanging in the air behind it for a moment.</summary>
[Order(31000)]
public sealed class TrailRenderer : VisibleComponent
{
    /// <summary>How long it hangs there, in seconds.</summary>
    public float Life = 0.5f;

    public float StartWidth = 0.1f, EndWidth;
    public Color StartColor = Color.White, EndColor = Color.White.WithAlpha(0);

    /// <summary>Metres between two points; the newest one always sits on the node.</summary>
    public float Spacing = 0.1f;

    [NotCopied] (Vector3 At, double Born)[] points = new (Vector3, double)[16];
    [NotCopied] int first, count;

    public void Clear() => count = 0;

    protected override void SwitchedOn() => Clear();

    protected override void Late()
    {
        while (count > 0 && Time.Now - points[first].Born > Life)
        {
            first = (first + 1) % points.Length;
            count--;
        }
        var here = Node.Position;
        if (count > 0 && Vector3.DistanceSquared(At(count - 1).At, here) < Spacing * Spacing) return;
        if (count == points.Length)
        {
            var larger = new (Vector3, double)[count * 2];
            for (var i = 0; i < count; i++) larger[i] = At(i);
            (points, first) = (larger, 0);
        }
        points[(first + count++) % points.Length] = (here, Time.Now);
    }

    (Vector3 At, double Born) At(int i) => points[(first + i) % points.Length];

    public override Bounds WorldBounds
    {
        get
        {
            if (count == 0) return Bounds.None;
            var bounds = new Bounds(Node.Position, Node.Position);
            for (var i = 0; i < count; i++) bounds.Add(At(i).At);
            return bounds.Grown(MathF.Max(StartWidth, EndWidth) + 0.01f);
        }
    }

    protected internal override void Draw(View view)
    {
        if (view.ForShadow) return;
        var ribbon = Ribbon.Begin(count + 1);
        ribbon[0] = Ribbon.Point(Node.Position, StartWidth, StartColor, 0, count + 1);
        for (var i = 1; i <= count; i++)
        {
            var (at, born) = At(count - i);
            var age = (float)((Time.Now - born) / Life);
            ribbon[i] = Ribbon.Point(at, float.Lerp(StartWidth, EndWidth, age), Color.Mix(StartColor, EndColor, age), i, count + 1);
        }
        Ribbon.Draw(view, this, count + 1);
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
