namespace Lorvex.Tests;

public class CorpseTests : InWorld
{
    static HeightGrid Slope()
    {
        var grid = new HeightGrid(60, 60, 0.8f, new Vector3(-24, 0, -24));
        for (var i = 0; i < 60; i++)
            for (var j = 0; j < 60; j++)
                grid[i, j] = grid.Node(i, j).Z * 0.45f + Perlin.Noise(i * 0.3f, j * 0.3f) * 0.5f;
        grid.Changed();
        new Node("ground").Add<GroundCollider>().Grid = grid;
        return grid;
    }

    [Fact]
    public void TheDeadComeToRestInOnePieceOnTheGround()
    {
        var grid = Slope();
        World.Begin<LXCorpses>();
        var soldiers = Enumerable.Range(0, 16).Select(i =>
        {
            var at = new Vector3(i % 4 * 3 - 6, 0, i / 4 * 3);
            return LXSoldierTemplate.Spawn(at with { Y = grid.HeightAt(at) }, i * 40);
        }).ToList();
        Seconds(1);
        foreach (var (i, soldier) in soldiers.Index())
        {
            LXHealth.Kill(soldier, null);
            soldier.Body.Skeleton.Parts[i % 15].Rigid.AddForce(Rotations.Euler(0, i * 70, 0).Forward * 7, Push.Impulse);
        }
        for (var second = 0; second < 25 && !soldiers.All(Rests); second++) Seconds(1);

        foreach (var soldier in soldiers)
        {
            Assert.True(Rests(soldier), "he doesn't come to rest");
            foreach (var part in soldier.Body.Skeleton.Parts)
            {
                Assert.True(part.Rigid.Position.Y > grid.HeightAt(part.Rigid.Position), $"{part.Node} is under the ground");
                if (part.Joint is { } joint)
                    Assert.True(Vector3.Distance(joint.WorldAnchor, joint.WorldToAnchor) < 0.05f, $"{part.Node} came off");
            }
        }
        // a slope may hold one of them up
        Assert.InRange(soldiers.Count(Sits), 0, 1);
        // no two died the same way: some part of one lies elsewhere, seen from his pelvis
        var lying = soldiers.ConvertAll(soldier =>
            soldier.Body.Skeleton.Parts.ConvertAll(part => soldier.Body.Skeleton.Pelvis.Node.PointToLocal(part.Rigid.Position)));
        foreach (var (i, one) in lying.Index())
            Assert.All(lying.Take(i), other => Assert.Contains(one.Zip(other), part => Vector3.Distance(part.First, part.Second) > 0.03f));

        // somebody digs below one of them
        var lowest = soldiers[0];
        var lay = soldiers[0].Here;
        for (var i = 0; i < 60; i++)
            for (var j = 0; j < 60; j++)
                if (Vector3.Distance(grid.Node(i, j).Flat, lay.Flat) < 2)
                    grid[i, j] -= 1;
        grid.Changed();
        LXCorpses.WakeNear(lay, 3.5f);
        Seconds(2);
        Assert.True(lowest.Here.Y < lay.Y - 0.7f, "he hangs in the air");

        bool Sits(LXBrain soldier) => soldier.Body.Skeleton.Chest.Rigid.Position is var chest && chest.Y - grid.HeightAt(chest) >= 0.5f;

        static bool Rests(LXBrain soldier) => soldier.Body.Skeleton.Parts.All(part => part.Rigid.Asleep);
    }

    /// <summary>On an arm below their hips, or on the edge of them, they would look like dolls.</summary>
    [Fact]
    public void TheDeadLieFlat()
    {
        var ground = new HeightGrid(60, 60, 1, new Vector3(-30, 0, -30));
        ground.Changed();
        new Node("ground").Add<GroundCollider>().Grid = ground;
        var soldiers = Enumerable.Range(0, 30).Select(i => Obedient(new Vector3(i % 6 * 4 - 10, 0, i / 6 * 4 - 8), i * 40)).ToList();
        Seconds(1);
        foreach (var (i, soldier) in soldiers.Index())
        {
            LXHealth.Kill(soldier, null);
            soldier.Body.Skeleton.Parts[i % 15].Rigid.AddForce(Rotations.Euler(0, i * 70, 0).Forward * 7, Push.Impulse);
        }
        Seconds(8);
        var hips = soldiers.ConvertAll(soldier => soldier.Body.Skeleton.Pelvis.Node);
        Assert.All(hips, pelvis => Assert.InRange(pelvis.Position.Y, 0.05f, 0.4f));
        Assert.InRange(hips.Count(static pelvis => MathF.Abs(pelvis.Right.Y) > 0.75f), 0, 12);
    }

    [Fact]
    public void TheWoundedStruggleUntilTheyDie()
    {
        var grid = Slope();
        World.Begin<LXCorpses>();
        var soldier = LXSoldierTemplate.Spawn(Vector3.Zero with { Y = grid.HeightAt(Vector3.Zero) });
        Seconds(0.5f);
        LXHealth.GoDown(soldier);
        Seconds(4);
        Assert.True(Liveliest(5) > 0.4f, "he lies like a log");
        LXHealth.Kill(soldier, null);
        // he may roll down the slope a little
        Seconds(25);
        Assert.True(Liveliest(2) < 0.15f, "he struggles after death");

        float Liveliest(float seconds)
        {
            var most = 0f;
            for (var i = 0; i < seconds * 50; i++)
            {
                Frames();
                most = MathF.Max(most, soldier.Body.Skeleton.Parts.Max(part => part.Rigid.Velocity.Length()));
            }
            return most;
        }
    }

    [Fact]
    public void ALegGoesWithAllThatHangsOnIt()
    {
        var body = LXSoldierTemplate.Spawn(Vector3.Zero).Body.Skeleton;
        Assert.Equal(75.8f, body.TotalMass, 0.01f);
        body.Sever(body.Pelvis);
        body.Sever(body.Chest);
        Assert.Null(body.LostOrder);

        body.Sever(body.Thighs[0]);
        Assert.Equal([body.Thighs[0], body.Shins[0], body.Feet[0]], body.LostOrder);
        Assert.Equal(75.8f - 10.54f, body.TotalMass, 0.01f);
        Assert.True(body.Thighs[0].Severed && body.Shins[0].Detached && body.Feet[0].Detached && !body.Thighs[1].Lost);
        body.Sever(body.Shins[0]);
        Assert.Equal(3, body.LostOrder!.Count);

        var soldier = body.Get<LXSoldierBody>()!;
        Assert.Equal(0, soldier.Skeleton.LegStrength(0));
        Assert.False(soldier.CanStand);
    }
}
