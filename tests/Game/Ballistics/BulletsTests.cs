namespace Lorvex.Tests;

public class BulletsTests : InWorld
{
    /// <summary>A bullet of 5.45 mm, 880 m/s.</summary>
    static readonly LXWeaponDef rifle = new() { Id = "rifle", MuzzleVelocity = 880, BulletMass = 0.0034f, Drag = 0.0006f };

    (Vector3 At, string In)? end;

    public BulletsTests()
    {
        new Node("Simulation").Add<LXCombat>();
        LXBullets.Ended += Note;
        end = null;
    }

    void Note(Vector3 from, Vector3 to, string what) => end = (to, what);

    static Node Wall(string name, float z, float thick, float turn = 0)
    {
        var wall = new Node(name) { Position = new Vector3(0, 0, z + thick / 2), Rotation = Rotations.Euler(0, turn, 0) };
        wall.Add<BoxCollider>().Size = new Vector3(40, 40, thick);
        return wall;
    }

    (Vector3 At, string In) Fire(Vector3 way, LXWeaponDef? weapon = null, int rate = 50)
    {
        Time.LockedRate = rate;
        end = null;
        LXBullets.Fire(null, Vector3.Zero, way, weapon ?? rifle);
        for (var i = 0; i < rate * 5 && end == null; i++) Frames();
        return end!.Value;
    }

    [Theory]
    [InlineData(0, 100)]
    [InlineData(3, 5)]
    [InlineData(250, 250)]
    [InlineData(2000, 900)]
    public void ABulletCrossesTheLineOfSightAtTheDistanceThatWasSet(float zero, float distance)
    {
        Wall("concrete wall", distance, 2);
        LXBullets.NextZero = zero;
        var (at, what) = Fire(Vector3.UnitZ);
        Assert.Equal("on concrete wall", what);
        Assert.InRange(at.Y, -0.012f * distance / 5, 0.012f * distance / 5);
        Assert.Equal(0, LXBullets.NextZero);
    }

    [Fact]
    public void ItFallsAsTheWeaponsTableSays()
    {
        Wall("concrete wall", 400, 2);
        var (at, _) = Fire(Vector3.UnitZ);
        // on the way down from a barrel that points up for 100 m
        Assert.Equal(4 * rifle.Drop(100) - rifle.Drop(400), at.Y, 0.12f);
    }

    [Theory]
    [InlineData(30)]
    [InlineData(144)]
    public void TheFrameRateChangesNothing(int rate)
    {
        Wall("concrete wall", 300, 2);
        var usual = Fire(new Vector3(0, 0.05f, 1)).At;
        Assert.Equal(0, Vector3.Distance(usual, Fire(new Vector3(0, 0.05f, 1), rate: rate).At), 0.02f);
    }

    [Theory]
    [InlineData("wooden plank", 0.05f, true)]
    [InlineData("wooden plank", 0.2f, false)]
    [InlineData("brick wall", 0.04f, true)]
    [InlineData("brick wall", 0.07f, false)]
    [InlineData("concrete slab", 0.015f, true)]
    [InlineData("concrete slab", 0.03f, false)]
    [InlineData("trench wall", 0.01f, false)]
    public void WhatIsThinEnoughForItsStuffIsPierced(string name, float thick, bool pierced)
    {
        var wall = Wall(name, 2, thick);
        Wall("ground", 10, 1);
        Assert.Equal(pierced ? "on ground" : "on " + name, Fire(Vector3.UnitZ).In);
        if (name == "wooden plank" && pierced)
        {
            Assert.True(LXBullets.Pierce(wall.Get<Collider>()!, new Vector3(0, 0, 2), Vector3.UnitZ, 880, 0.0034f, LXBullets.Stuff.Wood,
                out var exit, out var speed));
            Assert.Equal(2.05f, exit.Point.Z, 0.001f);
            Assert.Equal(675, speed, 3f);
        }
    }

    /// <summary>What it went through counts again once it has flown on freely for a step: some metres.</summary>
    [Theory]
    [InlineData(7, false)]
    [InlineData(17, true)]
    public void WhatItWentThroughStopsItAgainOnlyFartherOn(float behind, bool stops)
    {
        // one mesh, as houses are: a thin wall and a thick one
        var near = Box(new Vector3(0, 0, 5), 0.03f);
        var far = Box(new Vector3(0, 0, behind), 0.5f);
        var house = new Node("village house").Add<MeshCollider>();
        house.Mesh = new Mesh { Positions = [.. near.Positions, .. far.Positions],
            Parts = [[.. near.Parts[0], .. far.Parts[0].Select(corner => corner + near.Positions.Length)]] };
        var (at, what) = Fire(Vector3.UnitZ);
        Assert.Equal(stops, what == "on village house");
        if (stops) Assert.Equal(behind - 0.25f, at.Z, 0.01f);

        static Mesh Box(Vector3 centre, float thick)
        {
            var cube = Shapes.Cube;
            return new Mesh { Positions = [.. cube.Positions.Select(corner => corner * new Vector3(4, 4, thick) + centre)],
                Parts = [cube.Parts[0]] };
        }
    }

    [Fact]
    public void FlatShotsGlanceOffStoneAndNeverOffWood()
    {
        const int shots = 400;
        int Glanced(string name)
        {
            // 6 degrees above the surface
            var wall = new Node(name) { Position = new Vector3(0, -1.05f, 10), Rotation = Rotations.Euler(-6, 0, 0) };
            wall.Add<BoxCollider>().Size = new Vector3(4, 2, 100);
            var count = 0;
            void Count(Vector3 from, Vector3 to, string what) => count += what == "on " + name ? 0 : 1;
            LXBullets.Ended += Count;
            for (var i = 0; i < shots; i++) LXBullets.Fire(null, new Vector3(0, 1, 0), Vector3.UnitZ, rifle);
            Seconds(4.5f);
            LXBullets.Ended -= Count;
            wall.DestroyNow();
            return count;
        }

        Assert.Equal(0, Glanced("wooden floor"));
        // three in ten
        Assert.InRange(Glanced("concrete floor"), shots * 0.2f, shots * 0.4f);
    }

    /// <summary>Screens are less exact than rifles.</summary>
    [Theory]
    [InlineData(0.14f, "in Soldier Head (large)")]
    [InlineData(0.2f, "spent")]
    public void APlayersBulletCountsWhenItPassesCloseBeside(float aside, string wanted)
    {
        var player = Obedient(new(30, 0, 0));
        player.PlayerControlled = true;
        var head = Obedient(Vector3.Zero).Body.Skeleton.Head.Node;
        Frames(10);
        LXBullets.NextZero = 8;
        LXBullets.Fire(player.Body, head.Position + new Vector3(aside, 0, -8), Vector3.UnitZ, rifle);
        for (var i = 0; i < 250 && end == null; i++) Frames();
        Assert.Equal(wanted, end!.Value.In);
    }

    /// <summary>He leans on a wall: a bullet that strikes it before him, or flies along it, isn't for him.</summary>
    [Theory]
    [InlineData(0, 0, true)]
    [InlineData(0, 0.15f, false)]
    [InlineData(90, 0.15f, false)]
    [InlineData(90, -0.15f, true)]
    public void NoBulletCountsThroughAWall(float from, float wall, bool hit)
    {
        new Node("ground") { Position = -0.5f * Vector3.UnitY }.Add(new BoxCollider { Size = new(80, 1, 80) });
        var player = Obedient(new(19, 0, 0));
        player.PlayerControlled = true;
        var man = Obedient(Vector3.Zero, 180);
        var chest = man.Body.Skeleton.Chest.Node;
        Frames(10);
        // 4 cm thick, seen from the muzzle before his chest, or along its side that is turned away from him
        var way = Rotations.Euler(0, from, 0);
        if (wall != 0)
            new Node("concrete wall") { Position = chest.Position - Vector3.UnitZ * wall }.Add(new BoxCollider { Size = new(6, 6, 0.04f) });
        LXBullets.NextZero = 8;
        var aside = from == 0 ? 0 : -0.2f;
        LXBullets.Fire(player.Body, chest.Position + way * new Vector3(0, 0, -8) + Vector3.UnitZ * aside, way.Forward, rifle);
        Frames(10);
        Assert.Equal(hit, !man.Alive || LXHealth.Peek(man) is { Wounded: true });
    }

    [Theory]
    [InlineData("akm", 0.5f, true)]
    [InlineData("akm", 0.62f, false)]
    [InlineData("m890", 0.95f, true)]
    [InlineData("m890", 1.25f, false)]
    public void DronesFallToWhatPassesThemAndToPelletsSooner(string weapon, float aside, bool falls)
    {
        var drone = LXDrone.Launch(Obedient(new(30, 0, 0)), LXDroneKind.Get(0), new(0, 60, 0), 0, player: true, default);
        Frames(5);
        Assert.True(drone.Flying);
        LXBullets.NextZero = 10;
        LXBullets.Fire(null, drone.Node.Position + new Vector3(aside, 0, -10), Vector3.UnitZ, LXWeaponList.Get(weapon)!);
        Frames(10);
        Assert.Equal(falls, !drone || !drone.Flying);
    }
}
