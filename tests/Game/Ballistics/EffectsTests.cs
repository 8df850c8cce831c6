namespace Lorvex.Tests;

/// <summary>What a shot sounds and looks like depends on what it strikes, and on whether anybody is there to notice.</summary>
public sealed class EffectsTests : InWorld
{
    [Theory]
    [InlineData("LX plank", "", LXVfx.Surface.Wood)]
    [InlineData("crate", "rusty steel", LXVfx.Surface.Metal)]
    [InlineData("sandbag wall", "", LXVfx.Surface.Fabric)]
    [InlineData("Wall_03", "window glass", LXVfx.Surface.Glass)]
    [InlineData("trench wall", "", LXVfx.Surface.Mud)]
    [InlineData("CityBlock", "", LXVfx.Surface.Concrete)]
    [InlineData("house", "brick", LXVfx.Surface.Rock)]
    [InlineData("AND_WRECK_003 (veh_btr80 burnt)", "", LXVfx.Surface.Metal)]
    [InlineData("something", "", LXVfx.Surface.Dirt)]
    public void NamesTellWhatThingsAreMadeOf(string name, string material, LXVfx.Surface surface)
    {
        var node = new Node(name);
        if (material != "") node.Add<MeshRenderer>().Material = new Material("Standard") { Name = material };
        Assert.Equal(surface, LXVfx.SurfaceOf(node.Add<BoxCollider>()));
        Assert.NotNull(Resources.Get<Model>($"LXVfx/Shots/Squibs/VFX_Squib_{surface}_01"));
    }

    [Fact]
    public void NoEarthFliesOffAVehicle() => Assert.All(LXVehKind.All, static kind =>
    {
        var car = LXCar.Spawn(kind.Id, Vector3.Zero, Quaternion.Identity, kind.ModelUA != null ? 0 : 1)!;
        Assert.All(car.Node.GetAllBelow<Collider>(), static solid => Assert.Equal(LXVfx.Surface.Metal, LXVfx.SurfaceOf(solid)));
    });

    /// <summary>Anybody may put a case there, also a broken one.</summary>
    [Fact]
    public void CasesAreReadFromFilesOfTheirOwn()
    {
        var file = new byte[8 + 3 * 32 + 3 * 4];
        file[0] = file[4] = 3;
        file[^8] = 1;
        file[^4] = 2;
        Assert.Equal([0, 1, 2], LXArsenal.Read(file).Parts[0]);
        Assert.Throws<EndOfStreamException>(() => LXArsenal.Read(file[..^1]));
        file[^4] = 3;
        Assert.Throws<EndOfStreamException>(() => LXArsenal.Read(file));
    }

    [Fact]
    public void ServersMakeNoneOfIt()
    {
        var rifle = LXWeaponList.Get("ak74")!;
        LXVfx.Muzzle(Vector3.Zero, Vector3.UnitZ, rifle);
        LXMountedFx.Shot(Vector3.Zero, Vector3.UnitZ, LXGunMount.M2);
        LXVfx.Explosion(Vector3.Zero, 1);
        LXGunSounds.Shot(Vector3.Zero, rifle);
        LXCasings.Eject(Vector3.Zero, new Node("weapon"), Vector3.Zero, rifle);
        Assert.Null(LXAudio.Instance);
        Assert.Equal(0, LXCasings.Count);
        Assert.Empty(World.All<Particles>(inactive: true).ToList());
        Assert.Empty(World.All<SoundSource>(inactive: true).ToList());
    }

    [Fact]
    public void BulletsFlyThroughWindowsAndLeaveAHole()
    {
        var house = new Node("house").Add<MeshRenderer>();
        house.Mesh = Shapes.Cube.Copy();
        // walls, and a pane in the side that looks to -z
        var front = house.Mesh.Parts[0].Chunk(3).Where(corners => corners.All(corner => house.Mesh.Positions[corner].Z < -0.4f)).ToList();
        house.Mesh.Parts = [[.. house.Mesh.Parts[0].Chunk(3).Except(front).SelectMany(corners => corners)],
            [.. front.SelectMany(corners => corners)]];
        house.Mesh.Changed();
        house.Materials = [new Material("Standard") { Name = "brick" }, new Material("Standard") { Name = "glass pane" }];
        LXPanes.Glaze(house.Node);

        var outside = new Vector3(0.1f, 0.1f, -2);
        var inside = new Vector3(0.1f, 0.1f, 0);
        Assert.False(Physics.Ray(outside, Vector3.UnitZ, 4, out _, LXLayers.Solid));
        Assert.True(LXPanes.Crossed(outside, inside));
        Assert.True(LXPanes.Crossed(inside, outside));
        Assert.False(LXPanes.Crossed(inside, inside + Vector3.UnitZ * 2));
    }
}
