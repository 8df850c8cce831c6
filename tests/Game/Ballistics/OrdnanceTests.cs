namespace Lorvex.Tests;

public class OrdnanceTests : InWorld
{
    readonly List<(Vector3 At, double Time)> blasts = [];

    public OrdnanceTests()
    {
        new Node("Simulation").Add<LXCombat>();
        LXCombat.ShotFired += (at, _) => blasts.Add((at, Time.Now));
    }

    [Theory]
    [InlineData(60, 0)]
    [InlineData(250, 10)]
    [InlineData(400, -25)]
    public void ARocketThatIsAimedArrives(float distance, float height)
    {
        var target = new Vector3(0, height, distance);
        new Node("concrete target") { Position = target + Vector3.UnitZ }.Add<BoxCollider>().Size = new Vector3(60, 60, 2);
        Assert.True(LXRocket.Solve(Vector3.Zero, target, out var way, out var time));
        LXRocket.Fire(null, null, Vector3.Zero, way);
        var fired = Time.Now;
        for (var i = 0; i < 250 && blasts.Count == 0; i++) Frames();
        // its motor pushes it about a little
        Assert.Equal(0, Vector3.Distance(blasts[0].At, target), 1 + distance * 0.012f);
        Assert.Equal(time, blasts[0].Time - fired, 0.1);
        Assert.False(LXRocket.Solve(Vector3.Zero, new Vector3(0, 0, 2000), out _, out _));
    }

    [Fact]
    public void ARocketArmsItselfOnItsWayAndBurstsWhenItMeetsNothing()
    {
        var wall = new Node("brick wall") { Position = new Vector3(0, 0, 3.5f) };
        wall.Add<BoxCollider>().Size = new Vector3(4, 4, 1);
        LXRocket.Fire(null, null, Vector3.Zero, Vector3.UnitZ);
        Seconds(1);
        Assert.Empty(blasts);
        wall.DestroyNow();
        LXRocket.Fire(null, null, Vector3.Zero, new Vector3(0, 1, 1));
        var fired = Time.Now;
        Seconds(5);
        Assert.Equal(4.5, Assert.Single(blasts).Time - fired, 0.1);
        Assert.Empty(LXRocket.All);
    }

    [Fact]
    public void GrenadesGoOffWhenTheirFuseHasBurntDown()
    {
        new Node("ground") { Position = new Vector3(0, -0.5f, 0) }.Add<BoxCollider>().Size = new Vector3(60, 1, 60);
        LXGrenade.Throw(null, smoke: false, Vector3.UnitY, Quaternion.Identity, new Vector3(0, 2, 4));
        LXGrenade.Throw(null, smoke: true, Vector3.UnitY, Quaternion.Identity, new Vector3(0, 2, -4));
        var thrown = Time.Now;
        Seconds(1.7f);
        Assert.Single(LXSmoke.All);
        Seconds(3.5f);
        var blast = Assert.Single(blasts);
        Assert.InRange(blast.Time - thrown, 3.95, 4.85);
        Assert.InRange(blast.At.Z, 3, 20);
    }

    [Fact]
    public void SmokeHidesWhatIsBehindItUntilItThinsOut()
    {
        LXSmoke.Spawn(Vector3.Zero);
        var here = new Vector3(0, 1, -20);
        var there = new Vector3(0, 1, 20);
        Seconds(1);
        Assert.False(LXSmoke.Blocks(here, there));
        Seconds(2);
        Assert.Equal(3, LXSmoke.All[0].Radius, 0.1f);
        Seconds(4);
        Assert.True(LXSmoke.Blocks(here, there));
        Assert.False(LXSmoke.Blocks(here, here + new Vector3(30, 0, 0)));
        // who stands in it sees his own hands
        Assert.False(LXSmoke.Blocks(LXSmoke.All[0].Center, LXSmoke.All[0].Center + Vector3.UnitX * 1.5f));
        Seconds(42);
        Assert.False(LXSmoke.Blocks(here, there));
        Seconds(8);
        Assert.Empty(LXSmoke.All);
    }

    [Fact]
    public void CalledShellsFallAroundTheAim()
    {
        new Node("ground") { Position = new Vector3(0, -0.5f, 0) }.Add<BoxCollider>().Size = new Vector3(600, 1, 600);
        var aim = new Vector3(40, 0, -60);
        LXMortar.Call(aim, 6);
        Seconds(32);
        Assert.Equal(6, blasts.Count);
        Assert.All(blasts, blast => Assert.InRange((blast.At - aim).Flat.Length(), 0, 9.01f));
        Assert.All(blasts, blast => Assert.Equal(0.2f, blast.At.Y, 0.01f));
    }

    /// <summary>Whoever makes a model turns it as he likes.</summary>
    [Theory]
    [InlineData(1, 1, 3)]
    [InlineData(3, 1, 1)]
    [InlineData(1, 3, 1)]
    public void AnyModelOfAGrenadeStandsUprightAndIsAsTallAsOne(float x, float y, float z)
    {
        var holder = new Node("holder");
        var look = new Node("look", holder);
        var ring = new Node("Torus.001", look) { LocalScale = new(x, y, z), LocalPosition = new(4, 5, 6) }.Add<MeshRenderer>();
        ring.Mesh = Shapes.Cube;
        LXGrenade.Fit(look, 0.114f, pin: false);
        var seen = ring.Mesh.Bounds.Transformed(ring.Node.ToWorld);
        Assert.Equal(0.114f, seen.Size.Y, 0.001f);
        Assert.Equal(0, seen.Centre.Length(), 0.001f);
        Assert.False(ring.Enabled);
    }
}
