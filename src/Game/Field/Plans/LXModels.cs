namespace Lorvex;

/// <summary>Models by family and name: buildings, plants, wrecks.</summary>
public static partial class LXModels
{
    static readonly Dictionary<string, List<Model>> families = [];

    public static List<Model> Village() => Family("Village");

    /// <summary>Plants of one kind: "grass", "tree", "log", "stump" or "branch". As many on every machine, whatever files it has.</summary>
    public static List<Model> NatureOf(string kind) =>
        [.. LXMeasures.Nature.Where(plant => plant.Name.StartsWith($"lx_{kind}_", StringComparison.Ordinal)).Select(LXMeasures.ModelOf)];

    static List<Model> Family(string name)
    {
        lock (families)
        {
            if (families.TryGetValue(name, out var family)) return family;
            family = [.. Resources.All<Model>($"Lorvex/Models/{name}").Where(model => model.Parts is [{ Mesh: not null }, ..])];
            Log.Info($"[LX] {name} : {family.Count} modèles disponibles");
            return families[name] = family;
        }
    }
}
