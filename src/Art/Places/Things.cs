namespace Lorvex.Art;

/// <summary>Everything else that stands on the maps: one file for each entry of these tables.</summary>
static class Things
{
    /// <param name="Map">Pixels of the picture of its own wear.</param>
    sealed record Family(string Folder, Dictionary<string, Action<House>> All, int Map);

    static readonly Family[] families = [new("Play/", Playground.All, 128), new("City/", PublicHouses.All, 1024),
        new("Airfield/", Airfield.All, 1024), new("Street/", Street.All, 256),
        new("Yard/", Outbuildings.All, 256)];

    [Recipes]
    static IEnumerable<Recipe> All() => families.SelectMany(family => family.All.Select(thing =>
        new Recipe($"Lorvex/Models/{family.Folder}{thing.Key}", work =>
    {
        var made = new House(thing.Key.Length);
        thing.Value(made);
        HouseFile.Save(work, made, thing.Key, family.Map, burnt: made.Soot != null);
    }, 2)));
}
