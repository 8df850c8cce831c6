using Lorvex.Art;

namespace Lorvex.Tests;

/// <summary>What the field plants must be what its measures say, or people would walk through trees and stop at nothing.</summary>
public sealed class LandTests : InWorld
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
    public void NamesAreInOrder()
    {
        Assert.Equal(LXMeasures.Nature.OrderBy(plant => plant.Name, StringComparer.Ordinal), LXMeasures.Nature);
        Assert.Equal(LXMeasures.Village.OrderBy(house => house.Name, StringComparer.Ordinal), LXMeasures.Village);
    }

    public static TheoryData<string> Houses => [.. LXMeasures.Village.Select(house => house.Name)];

    [Theory, MemberData(nameof(Houses))]
    public void HousesStandDeepAndCanBeEntered(string name)
    {
        Assert.True(Workshop.Update("Lorvex/Models/Village/" + name));
        var house = LXMeasures.Village.First(house => house.Name == name);
        var model = Resources.Get<Model>("Lorvex/Models/Village/" + name)!;
        Assert.Equal(-LXMeasures.Foundation, model.Parts.Where(part => part.Mesh != null).Min(part => part.Mesh!.Bounds.Min.Y), 2);
        var walls = Walls(model);
        Assert.InRange(new Vector2(walls.Size.X, walls.Size.Z).Length() / 2, 3, house.Radius + 1.5f);

        var (rooms, entered) = Enter(model, walls, 0.1f, 0.15f);
        Assert.True(rooms > 20 && entered >= rooms * 0.9f, $"{entered} of {rooms} places can be reached");

        model.Spawn();
        var foot = new Vector3(0, -0.3f, -house.Walls.Y / 2 - house.LadderFoot);
        var leans = new Vector3(0, 1, LXMeasures.LadderLean);
        Assert.False(Physics.Ray(foot, leans, 3, out var roof), $"a ladder behind it goes through {roof.Collider}");
    }

    /// <summary>Windows let them through, and holes that shells have torn, but not the boards and bricks beside those.</summary>
    /// <param name="wall">Metres: in front of the house's middle it stands there, and is shot at from one place to another.</param>
    [Theory]
    [InlineData("house_wood_b", -3.2f, -5.4f, 5.4f)]
    [InlineData("house_brick_b", -4.1f, -2, 2.8f)]
    [InlineData("house_brick_b", 4.1f, 0.9f, 5.1f)]
    public void WallsStopBulletsWhereTheyAreSeen(string house, float wall, float left, float right)
    {
        Assert.True(Workshop.Update("Lorvex/Models/Village/" + house));
        var model = Resources.Get<Model>("Lorvex/Models/Village/" + house)!;
        model.Spawn();
        const uint drawn = 1u << LXLayers.Icons;
        new Node("seen") { Layer = LXLayers.Icons }.Add(new MeshCollider { Mesh = model.Parts.First(part => part.Name == "look").Mesh });
        var (seen, open, gaps, shut) = (0, 0, 0, 0);
        var inward = -MathF.Sign(wall) * Vector3.UnitZ;
        for (var x = left; x < right + 0.1f; x += 0.1f)
            for (var y = 0.25f; y < 2.2f; y += 0.1f)
            {
                var from = new Vector3(x, y, wall) - 0.1f * inward;
                var stops = Physics.Ray(from, inward, 0.6f, out _, ~drawn);
                if (Physics.Ray(from, inward, 0.6f, out _, drawn))
                {
                    seen++;
                    if (!stops) open++;
                }
                else
                {
                    gaps++;
                    if (stops) shut++;
                }
            }
        Assert.True(open < 0.03f * seen, $"{open} of {seen} bullets pass through it");
        Assert.True(shut < 0.03f * gaps, $"{shut} of {gaps} bullets hit nothing that is seen");
    }

    /// <summary>Who jumps doesn't look into the attic, except where a shell came through.</summary>
    [Fact]
    public void AShelledHouseHasTheRestOfItsCeiling()
    {
        Assert.True(Workshop.Update("Lorvex/Models/Village/house_plaster_a"));
        var house = Resources.Get<Model>("Lorvex/Models/Village/house_plaster_a")!.Spawn();
        var (spots, below) = (0, 0);
        for (var x = -4.5f; x <= 4.5f; x += 0.5f)
            for (var z = -3.5f; z <= 3.5f; z += 0.5f)
            {
                spots++;
                if (Physics.Ray(new(x, 2.3f, z), Vector3.UnitY, 0.8f, out _)) below++;
            }
        house.Destroy();
        Assert.InRange((float)below / spots, 0.7f, 0.98f);
    }

    /// <summary>Stairs lead up, and every flat has a door.</summary>
    [Theory]
    [InlineData("City/Building01", 0.6f, 300), InlineData("City/Building01", 0.6f + 4 * 2.75f, 300),
        InlineData("City/Building03", 0.6f + 3 * 3, 300)]
    [InlineData("City/Culture01", 0.6f, 250), InlineData("City/Shop01", 0.6f, 250),
        InlineData("City/Building01RuinedV01", 0.6f + 2 * 2.75f, 100)]
    public void BuildingsCanBeEnteredUpToTheTop(string name, float floor, int least)
    {
        Assert.True(Workshop.Update("Lorvex/Models/" + name));
        var model = Resources.Get<Model>("Lorvex/Models/" + name)!;
        var (rooms, entered) = Enter(model, Walls(model), floor, 0.3f);
        Assert.True(rooms > least && entered >= rooms * 0.85f, $"{entered} of {rooms} places can be reached");
    }

    /// <summary>Whole planes went through it.</summary>
    [Fact]
    public void TheGateOfTheGreatHangarIsOpen()
    {
        Assert.True(Workshop.Update("Lorvex/Models/Airfield/hangar"));
        var hangar = Resources.Get<Model>("Lorvex/Models/Airfield/hangar")!.Spawn();
        Assert.All(Enumerable.Range(-17, 35), x => Assert.False(Physics.Sphere(new(x, 2, 40), 0.5f, -Vector3.UnitZ, 55, out _)));
        Assert.True(Physics.Sphere(new(19, 2, 40), 0.5f, -Vector3.UnitZ, 55, out _));
        hangar.Destroy();
    }

    /// <summary>The plans leave as much room as a building says it needs; some bricks lie beyond.</summary>
    [Fact]
    public void BuildingsKeepToTheirMeasures() => Assert.All(LXMeasures.City, row =>
    {
        Assert.True(Workshop.Update("Lorvex/Models/City/" + row.Name));
        var model = Resources.Get<Model>("Lorvex/Models/City/" + row.Name)!;
        var walls = Walls(model);
        // steps, and what fell out of the ruined ones
        var beyond = row.Name.Contains("Ruined") ? 6 : 4.2f;
        Assert.True(MathF.Abs(walls.Size.X - row.Size.X) < beyond && MathF.Abs(walls.Size.Z - row.Size.Z) < beyond,
            $"{row.Name} {walls.Size}");
        Assert.Equal(-LXMeasures.Foundation, model.Parts.First(part => part.Name == "look").Mesh!.Bounds.Min.Y, 0.05f);
    });

    /// <summary>What a bullet meets is told by names.</summary>
    [Theory]
    [InlineData("Street/car_burnt", LXVfx.Surface.Metal)]
    [InlineData("City/Building01", LXVfx.Surface.Concrete), InlineData("Village/house_clay_a", LXVfx.Surface.Rock),
        InlineData("Village/house_wood_a", LXVfx.Surface.Wood)]
    public void WallsAreWhatTheyLookLike(string name, LXVfx.Surface surface)
    {
        Assert.True(Workshop.Update("Lorvex/Models/" + name));
        var thing = Resources.Get<Model>("Lorvex/Models/" + name)!.Spawn();
        Assert.Equal(surface, LXVfx.SurfaceOf(thing.GetAllBelow<Collider>().First()));
    }

    static Bounds Walls(Model model)
    {
        var walls = Bounds.None;
        foreach (var wall in model.Parts.First(part => part.Solids.Count > 0).Solids) walls.Add(Bounds.Around(wall.Centre, wall.Size));
        return walls;
    }

    /// <summary>How many places there are to stand on at a height, and to how many of them soldiers find from the street.</summary>
    static (int Rooms, int Entered) Enter(Model model, Bounds walls, float height, float within)
    {
        var ground = new Node("ground") { Position = new Vector3(0, -0.8f, 0) }.Add(new BoxCollider { Size = new Vector3(60, 1, 60) });
        var house = model.Spawn();
        var reach = MathF.Max(walls.Size.X, walls.Size.Z) / 2 + 9;
        var standing = new List<Collider>();
        var box = new Bounds(new Vector3(-reach, -1, -reach), new Vector3(reach, walls.Max.Y + 2, reach));
        Physics.FindStanding(box, standing);
        Assert.True(Nav.Build(box, new Walker(), standing));
        var rooms = 0;
        var entered = 0;
        for (var x = walls.Min.X + 1; x < walls.Max.X - 1; x += 0.5f)
            for (var z = walls.Min.Z + 1; z < walls.Max.Z - 1; z += 0.5f)
                if (Nav.Nearest(new Vector3(x, height, z), 0.3f, out var floor) && MathF.Abs(floor.Y - height) < within)
                {
                    rooms++;
                    if (Nav.Path(new Vector3(0, -0.3f, walls.Max.Z + 7), floor, new Vector3[128], out _) == PathKind.Complete) entered++;
                }
        house.Destroy();
        ground.Node.Destroy();
        return (rooms, entered);
    }

    [Theory]
    [InlineData("Shots/Squibs/VFX_Squib_{0}_01", "Dirt Mud Wood Rock Concrete Metal Glass Hedge Water Sand Fabric Blood")]
    [InlineData("Shots/Muzzle Flash/Once/VFX_Muzzle_Flash_{0}", "Rifle Shotgun Handgun Rifle_Silenced Shotgun_Silenced Handgun_Silenced")]
    [InlineData("Explosions/Explosions VFX/{0}",
        "Generic/Particles/VFX_Explosion_Generic_Small Grenade/Particles/VFX_Explosion_Grenade Artillery/Particles/VFX_Explosion_Artillery "
        + "Artillery/Particles/VFX_Explosion_Artillery_Large Generic/Particles/VFX_Explosion_Generic_Small_Aerial "
        + "Grenade/Particles/VFX_Explosion_Grenade_Aerial "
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
