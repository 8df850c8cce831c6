namespace Lorvex.Platform;

/// <summary>
/// A picture laid on whatever solid stands in its box, round corners and over rough ground: bullet holes, blood, soot. It
/// looks along z at the surface; its material's shader is "Decal".
/// </summary>
public sealed class Decal : VisibleComponent
{
    /// <summary>Width, height, and how deep it reaches; the middle lies on the node.</summary>
    public Vector3 Size = new(0.2f);

    public override Bounds WorldBounds => Bounds.Around(Vector3.Zero, Size).Transformed(Node.ToWorld);

    protected internal override void Draw(View view) => view.Add(Shapes.Cube, 0, Material, Matrix4x4.CreateScale(Size) * Node.ToWorld,
        Overrides, Extra);
}
