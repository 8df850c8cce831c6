namespace Lorvex;

/// <summary>Models by family and name: buildings, plants, wrecks.</summary>
public static partial class LXModels
{
    /// <summary>Like plants, as many on every machine.</summary>
    public static List<Model> Village() => [.. LXMeasures.Village.Select(LXMeasures.ModelOf)];

    /// <summary>Plants of one kind: "grass", "tree", "log", "stump" or "branch". As many on every machine, whatever files it has.</summary>
    public static List<Model> NatureOf(string kind) =>
        [.. LXMeasures.Nature.Where(plant => plant.Name.StartsWith($"lx_{kind}_", StringComparison.Ordinal)).Select(LXMeasures.ModelOf)];
}
