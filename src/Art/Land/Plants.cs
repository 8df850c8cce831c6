namespace Lorvex.Art;

/// <summary>What all plants have in common.</summary>
static class Plants
{
    /// <summary>
    /// Fits a plant to the measures that the game planted it by, and saves it. Further shapes are what it looks like from further away.
    /// </summary>
    public static void Save(Work work, LXMeasures.Plant plant, params (Shape Shape, Material[] Materials)[] levels)
    {
        var bounds = levels[0].Shape.Bounds;
        var scale = plant.Size / bounds.Size;
        // it stands at its origin, wherever its crown leans to
        var model = new Model();
        foreach (var (shape, materials) in levels)
        {
            shape.Move(0, -bounds.Min.Y, 0).Scale(scale);
            model.Parts.Add(new Model.Part
            {
                Name = model.Parts.Count == 0 ? plant.Name : $"far {model.Parts.Count}", Parent = model.Parts.Count == 0 ? -1 : 0,
                Mesh = shape.ToMesh(plant.Name), Materials = materials,
            });
        }
        if (plant.Solid is { } solid) model.Parts[0].Solids.Add(solid);
        work.Save(model);
    }

    /// <summary>Cut out of a picture, and light shines through.</summary>
    public static Material Leaves(Work work, string picture, float sway)
    {
        var material = new Material("Plant") { Name = "leaves", Texture = work.Texture("Lorvex/Nature/" + picture), Blend = Blend.CutOut, TwoSided = true };
        material.Texture!.Repeats = false;
        material.Set("_Cutoff", 0.4f);
        material.Set("_Sway", sway);
        return material;
    }
}
