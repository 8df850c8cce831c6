namespace Lorvex;

/// <summary>
/// How large the things are that are planted by the thousand. That decides where they stand and what stops a bullet, so it is
/// written here, for every machine alike: art makes its models to these measures, and a model that somebody puts in place of ours
/// changes the look, never the map. So does one that is missing.
/// </summary>
public static class LXMeasures
{
    /// <param name="Size">Width, height and depth of what is seen. It stands at its origin.</param>
    /// <param name="Solid">What people and bullets run into.</param>
    public sealed record Plant(string Name, Vector3 Size, Model.Solid? Solid = null);

    /// <summary>Everything in "Lorvex/Models/Nature", in the order of the names: the planters draw lots by it.</summary>
    public static readonly Plant[] Nature =
    [
        .. Grass(),
    ];

    static IEnumerable<Plant> Grass() =>
    [
        new("lx_grass_bush_a", new(1.3f, 0.95f, 1.3f)),
        new("lx_grass_dry_a", new(0.9f, 0.55f, 0.9f)),
        new("lx_grass_dry_b", new(1.1f, 0.5f, 1.1f)),
        new("lx_grass_dry_c", new(0.75f, 0.62f, 0.75f)),
        new("lx_grass_reeds_a", new(0.9f, 1.25f, 0.9f)),
        new("lx_grass_short_a", new(0.8f, 0.26f, 0.8f)),
        new("lx_grass_short_b", new(0.95f, 0.3f, 0.95f)),
        new("lx_grass_short_c", new(0.7f, 0.22f, 0.7f)),
        new("lx_grass_tall_a", new(1, 0.85f, 1)),
        new("lx_grass_tall_b", new(1.15f, 0.78f, 1.15f)),
        new("lx_grass_weeds_a", new(0.8f, 1.05f, 0.8f)),
        new("lx_grass_weeds_b", new(0.65f, 0.8f, 0.65f)),
    ];

    /// <summary>
    /// The model of a plant, solid where its row says so, whatever its file holds. Without a file there is nothing to see, but
    /// what is solid still is.
    /// </summary>
    public static Model ModelOf(Plant plant)
    {
        var model = Resources.Get<Model>("Lorvex/Models/Nature/" + plant.Name) ?? new Model { Name = plant.Name, Parts = [new()] };
        model.Parts[0].Solids = plant.Solid is { } solid ? [solid] : [];
        (model.Numbers["SizeX"], model.Numbers["SizeY"], model.Numbers["SizeZ"]) = (plant.Size.X, plant.Size.Y, plant.Size.Z);
        return model;
    }
}
