namespace Lorvex;

/// <summary>Holes in the ground.</summary>
sealed partial class TrenchWorks
{
    /// <summary>Sinks each node within a circle to the height that its distance from the middle asks for, where that is lower.</summary>
    public void Carve(DetVec2 p, float radius, Func<float, float> heightOf) => Field.Fine.Sink(p, radius, from => heightOf(from.Length));

    public float Bowl(float r, float depth, float away) => Field.y0 - depth * (1 - away / r * (away / r)) + 0.02f;

    /// <summary>A bowl with the earth that flew out of it around its rim.</summary>
    public void Crater(DetVec2 p, float r, float depth)
    {
        if (KitNear(p, 1.5f * r + 1.5f) || Field.NearProps(p.X, p.Y, 1.5f * r + 1)) return;
        craters.Add((p, r, depth));
        Field.Fine.Reshape(p, 1.5f * r, (int _, ref float height, float away) =>
        {
            if (away <= r) height = MathF.Min(height, Bowl(r, depth, away));
            else if (away <= 1.5f * r && height > Field.y0 - 0.5f) height += 0.168f * DetMath.Sin(MathF.PI * (away - r) / (0.5f * r));
        });

        // what flew out lies around it, further on one side than on the other
        scars ??= new float[Field.H!.Heights.Length];
        Field.EachNode(p, 2.6f * r, (int node, ref float _, float away) =>
        {
            var reach = r * (1.5f + Perlin.Noise(0.9f * node, p.X));
            scars[node] = MathF.Max(scars[node], Clamp01((reach - away) / (0.5f * r)));
        });
    }

    /// <summary>How much of what grew at each node was torn out or buried, 0..1.</summary>
    public float[]? scars;

    /// <summary>Who digs a room doesn't begin it in a shell hole: those along its way are filled.</summary>
    void FillHoles(Segment way)
    {
        foreach (var hole in craters.FindAll(hole => way.Distance(hole.At.X, hole.At.Y) < 1.5f * hole.Radius + RoomHalf))
        {
            craters.Remove(hole);
            Field.Fine.Reshape(hole.At, 1.5f * hole.Radius, (int node, ref float height, float away) =>
            {
                if (away > 1.5f * hole.Radius) return;
                // another one may reach into it, if nobody has levelled that
                var bottom = float.MaxValue;
                foreach (var (at, radius, depth) in craters)
                    if (DetVec2.Distance(at, Field.NodePlace(node)) is var other && other <= radius)
                        bottom = MathF.Min(bottom, Bowl(radius, depth, other));
                height = MathF.Min(kitH![node], MathF.Max(height, bottom));
            });
        }
    }
}
