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

    public Mesh Mesh = null!;

    /// <summary>Which of the map's roads it is: where two cross, one lies on the other.</summary>
    public int Number;

    public override Bounds WorldBounds => Mesh.Bounds.Grown(Rise);

    public override bool Approach(Camera eye) => Mesh.Approach();

    protected override void Draw(View view)
    {
        if (view.ForShadow) return;
        var away = Vector3.Distance(Vector3.Clamp(view.Eye, Mesh.Bounds.Min, Mesh.Bounds.Max), view.Eye) / view.Zoom;
        var rise = Rise * Math.Clamp((away - RisesFrom) / (RisenAt - RisesFrom), 0, 1);
        view.Add(Mesh, 0, Material, Matrix4x4.CreateTranslation(0, rise, 0), Overrides, Extra);
    }
}
