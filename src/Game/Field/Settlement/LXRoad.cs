namespace Lorvex;

/// <summary>
/// A piece of a road's surface. It lies on the ground like paint, so that nothing disappears in it; only where the ground itself is drawn
/// with fewer corners does it rise, or it would sink into that.
/// </summary>
public sealed class LXRoad : VisibleComponent
{
    // Metres from the eye where it begins to rise and has risen, and how far.
    const float RisesFrom = 45;
    const float RisenAt = 80;
    const float Rise = 0.07f;

    /// <summary>Metres that the ground may have moved under it before it breaks off there.</summary>
    const float Breaks = 0.02f;

    public Mesh Mesh = null!;

    public override Bounds WorldBounds => Mesh.Bounds.Grown(Rise);

    public override bool Approach(Camera eye) => Mesh.Approach();

    protected override void Draw(View view)
    {
        if (view.ForShadow) return;
        var away = Vector3.Distance(Vector3.Clamp(view.Eye, Mesh.Bounds.Min, Mesh.Bounds.Max), view.Eye) / view.Zoom;
        var rise = Rise * Math.Clamp((away - RisesFrom) / (RisenAt - RisesFrom), 0, 1);
        view.Add(Mesh, 0, Material, Matrix4x4.CreateTranslation(0, rise, 0), Overrides, Extra);
    }

    /// <summary>Somebody dug here: what lay on that ground is gone.</summary>
    internal void Mend(LXField field, in Bounds dug)
    {
        if (!Mesh.Bounds.Touches(dug)) return;
        var places = Mesh.Positions;
        var whole = Mesh.Parts[0];
        int[] left = [.. whole.Chunk(3).Where(triangle => !Moved((places[triangle[0]] + places[triangle[1]] + places[triangle[2]]) / 3)
            && !Array.Exists(triangle, corner => Moved(places[corner]))).SelectMany(static triangle => triangle)];
        if (left.Length == whole.Length) return;
        Mesh.Parts = [left];
        Mesh.Changed();

        bool Moved(Vector3 place) => MathF.Abs(field.SurfaceAt(place) - place.Y) > Breaks;
    }
}
