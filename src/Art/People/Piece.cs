namespace Lorvex.Art;

/// <summary>One thing that soldiers wear or show: its form, how fine its mesh is, and how its surface lies on a texture.</summary>
/// <param name="Sheet">The texture that it shares with others.</param>
sealed record Piece(string Name, string Sheet, Unroll Cut)
{
    // ---- sculpted ----

    /// <summary>Distance to the surface.</summary>
    public Func<Vector3, float>? Form { get; init; }

    public Bounds Within { get; init; }

    /// <summary>Size of the smallest thing that is sculpted, in metres.</summary>
    public float Grain { get; init; } = 0.0065f;

    /// <summary>What nobody sees costs nothing.</summary>
    public Predicate<Vector3>? Hidden { get; init; }

    /// <summary>Places where an error counts more than elsewhere (1).</summary>
    public Func<Vector3, float>? Care { get; init; }

    /// <summary>Glass: it mirrors as evenly as this is bent, however few triangles it has.</summary>
    public Func<Vector3, float>? Curve { get; init; }

    /// <summary>Lines of edges are laid where limbs bend, and may come off.</summary>
    public bool Limbs { get; init; }

    public bool Fingers { get; init; }

    // ---- or put together ----

    public Func<Shape>? Solid { get; init; }

    // ---- both ----

    /// <summary>How many are left in the end. 0: as it is.</summary>
    public int Triangles { get; init; }

    /// <summary>Edges sharper than so many degrees stay hard.</summary>
    public float Crease { get; init; } = 180;

    /// <summary>It is the right one of two.</summary>
    public bool Twin { get; init; }

    /// <summary>Its share of the texture, against that of others.</summary>
    public float Room { get; init; } = 1;

    /// <summary>It looks so much like this other piece that it shares its place on the texture.</summary>
    public string? Like { get; init; }

    public Shape Make()
    {
        var shape = Solid?.Invoke() ?? Surface.Of(Form!, Within, Grain);
        if (Hidden != null) shape.Drop(Hidden);
        if (Triangles == 0) return shape;
        shape.Weld();
        if (Limbs) shape.ScoreLimbs();
        if (Fingers) shape.ScoreFingers();
        shape.Simplify(Triangles, Care).Smooth(Crease);
        return Curve == null ? shape : shape.Change(corner =>
        {
            var outward = Fields.Slope(Curve, corner.Position);
            var along = Vector3.Dot(corner.Normal, outward);
            // its rim is cut across
            return MathF.Abs(along) < 0.8f ? corner : corner with { Normal = outward * MathF.Sign(along) };
        });
    }
}
