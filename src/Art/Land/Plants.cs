namespace Lorvex.Art;

/// <summary>What all plants have in common.</summary>
static class Plants
{
    /// <summary>
    /// Fits a plant to the measures that the game planted it by, and saves it;
    /// <paramref name="far"/> is what it looks like from further away.
    /// </summary>
    public static void Save(Work work, LXMeasures.Plant plant, Material[] materials, Shape near, Shape? far = null)
    {
        // it stands at its origin, wherever its crown leans to
        var bounds = near.Bounds;
        Mesh Fitted(Shape shape) => shape.Move(0, -bounds.Min.Y, 0).Scale(plant.Size / bounds.Size).ToMesh(plant.Name);
        var mesh = Fitted(near);
        if (far != null) mesh.Rougher = Fitted(far);
        work.Save(new Model { Parts = [new() { Name = plant.Name, Mesh = mesh, Materials = materials,
            Solids = plant.Solid is { } solid ? [solid] : [] }] });
    }

    /// <summary>Cut out of a picture, and light shines through.</summary>
    public static Material Leaves(Work work, string picture, float sway)
    {
        var material = new Material("Plant") { Name = "leaves", Texture = work.Texture("Lorvex/Nature/" + picture),
            Blend = Blend.CutOut, TwoSided = true };
        material.Texture!.Repeats = false;
        material.Set("_Cutoff", 0.4f);
        material.Set("_Sway", sway);
        return material;
    }
}
