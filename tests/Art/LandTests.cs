using Lorvex.Art;

namespace Lorvex.Tests;

/// <summary>What the field plants must be what its measures say, or people would walk through trees and stop at nothing.</summary>
public sealed class LandTests
{
    static readonly HashSet<string> made = [.. Workshop.Recipes.Select(recipe => recipe.Path)];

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

    [Theory]
    [InlineData("Shots/Squibs/VFX_Squib_{0}_01", "Dirt Mud Wood Rock Concrete Metal Glass Hedge Water Sand Fabric Blood")]
    [InlineData("Shots/Muzzle Flash/Once/VFX_Muzzle_Flash_{0}", "Rifle Shotgun Handgun Rifle_Silenced Shotgun_Silenced Handgun_Silenced")]
    [InlineData("Explosions/Explosions VFX/{0}", "Generic/Particles/VFX_Explosion_Generic_Small Grenade/Particles/VFX_Explosion_Grenade Artillery/Particles/VFX_Explosion_Artillery "
        + "Artillery/Particles/VFX_Explosion_Artillery_Large Generic/Particles/VFX_Explosion_Generic_Small_Aerial Grenade/Particles/VFX_Explosion_Grenade_Aerial "
        + "Generic/Particles/VFX_Explosion_Generic_Large_Aerial")]
    [InlineData("Shots/Decals/Prefabs/VFX_Decal_{0}_01", "Fake_Bullet_Wood Fake_Bullet_Concrete Glass Fake_Bullet_Fabric")]
    public void EveryEffectIsMade(string path, string names) =>
        Assert.All(names.Split(' '), name => Assert.Contains("LXVfx/" + string.Format(path, name), made));

    /// <summary>Smoke screens and burning wrecks take parts of effects by their names.</summary>
    [Theory]
    [InlineData("Shots/Squibs/VFX_Squib_Dirt_01", "Slow Puff Center", "Slow Puff Cone")]
    [InlineData("Shots/Muzzle Flash/Looped/VFX_Muzzle_Flash_Rifle_Looped", "Smoke Front")]
    [InlineData("Explosions/Explosions VFX/Generic/Particles/VFX_Explosion_Generic", "Block Thin", "Block", "Sparks")]
    public void EffectsHaveTheirParts(string path, params string[] parts)
    {
        Assert.True(Workshop.Update("LXVfx/" + path));
        var effect = Resources.Get<Model>("LXVfx/" + path)!;
        Assert.All(parts, name => Assert.NotNull(effect.Parts.Find(part => part.Name == name)?.Particles));
    }
}
