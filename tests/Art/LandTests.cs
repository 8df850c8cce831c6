using Lorvex.Art;

namespace Lorvex.Tests;

/// <summary>What the field plants must be what its measures say, or people would walk through trees and stop at nothing.</summary>
public sealed class LandTests
{
    static LandTests() => Assert.True(Workshop.Update("Lorvex/Models/Nature/"));

    public static TheoryData<string> Plants => [.. LXMeasures.Nature.Select(plant => plant.Name)];

    [Theory, MemberData(nameof(Plants))]
    public void PlantsKeepToTheirMeasures(string name)
    {
        var plant = LXMeasures.Nature.First(plant => plant.Name == name);
        var root = Resources.Get<Model>("Lorvex/Models/Nature/" + name)!.Parts[0];
        Assert.Equal(0, root.Mesh!.Bounds.Min.Y, 2);
        Assert.True((root.Mesh.Bounds.Size - plant.Size).Length() < 0.01f, $"{root.Mesh.Bounds.Size}");
        Assert.InRange(root.Materials.Length, 1, 2);
        Assert.Equal(plant.Solid != null, root.Solids.Count == 1);
        // tens of thousands of them stand on a field
        if (name.StartsWith("lx_grass_")) Assert.InRange(root.Mesh.Positions.Length, 1, 20);
    }

    [Fact]
    public void NamesAreInOrder() => Assert.Equal(LXMeasures.Nature.OrderBy(plant => plant.Name, StringComparer.Ordinal), LXMeasures.Nature);
}
