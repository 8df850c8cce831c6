namespace Lorvex.Tests;

/// <summary>What stands on the maps: in nobody's way, and wherever people fight one can walk to.</summary>
public sealed class PlacesTests : OnField
{
    [Theory]
    [InlineData("Reviruro")]
    [InlineData("Serebryanka")]
    [InlineData("Andriivka")]
    [InlineData("Hostomel")]
    [InlineData("Bakhmut")]
    public void BothSidesFindTheirWayAndNothingStandsInIt(string map)
    {
        Build(map);
        var field = LXTrenchField.Now;
        Assert.True(field.Village.Count > 3);

        var corners = new Vector3[1024];
        var points = LXBasePoint.All.FindAll(point => !point.HomeBase);
        Assert.Equal(5, points.Count);
        foreach (var (side, home) in new[] { (0, LXScene.BaseUA), (1, LXScene.BaseRU) })
            foreach (var point in points)
                if (Nav.Path(LXTrenchField.HamletSpawn(side) ?? Grounded(home), point.Node.Position, corners, out _) != PathKind.Complete)
                    Assert.Fail($"side {side} finds no way to {point.Label}");

        foreach (var point in points) Assert.True(Free(point.Node.Position + new Vector3(1, 0, 1)), $"something stands on {point.Label}");
        // cars and barriers were left on roads on purpose
        foreach (var left in LXMapLayout.Entries.Where(entry => entry.Kind is "THING" or "WRECK")) left.Node!.DestroyNow();
        var blocked = new List<DetVec2>();
        foreach (var (_, road) in field.Plan.Roads())
            for (var s = 1f; s < LXField.LengthOf(road) - 1; s += 1.5f)
                if (LXField.Along(road, s, out _) is var at && !points.Exists(point => DetVec2.Distance(LXTrenchField.UV(point.Node.Position), at) < 1) && !Free(At(at.X, at.Y)))
                    blocked.Add(at);
        Assert.Empty(blocked);
    }

    static Vector3 Grounded(Vector3 at) => at with { Y = LXTrenchField.HeightAt(at) };

    static bool Free(Vector3 at) => !Physics.AnyInCapsule(at + Vector3.UnitY, at + Vector3.UnitY * 1.5f, 0.4f, LXSoldierBody.GroundMask);

    [Fact]
    public void SoldiersAppearInTheYardOfTheirHamlet()
    {
        Build("Andriivka");
        for (var side = 0; side < 2; side++)
            for (var i = 0; i < 60; i++)
            {
                var at = LXTrenchField.HamletSpawn(side)!.Value;
                Assert.InRange(at.Y - LXTrenchField.HeightAt(at), 0, 0.3f);
                Assert.True(Free(at));
                Assert.False(Physics.Ray(at + Vector3.UnitY, Vector3.UnitY, 30, out _));
            }
        Assert.Null(LXTrenchField.HamletSpawn(2));
        Assert.Null(LXTrenchField.HamletSpawn(-1));
    }

    /// <summary>People stop at the end of the map, shots fly on.</summary>
    [Fact]
    public void NobodyWalksOffTheMap()
    {
        Build("Reviruro");
        foreach (var (from, way) in new[] { (At(-40, 60), new DetVec2(-1, 0)), (At(200, 160), new DetVec2(0, 1)) })
        {
            var ahead = LXTrenchField.World(way.X, way.Y, 0) - LXTrenchField.World(0, 0, 0);
            Assert.True(LXAnimMove.Capsule(from + Vector3.UnitY * 0.6f, from + Vector3.UnitY * 1.5f, 0.3f, ahead, 12, out _));
            Assert.False(Physics.Ray(from + Vector3.UnitY * 30, ahead, 12, out _, LXBullets.ShotMask));
        }
    }
}
