namespace Lorvex.Tests;

public sealed class RoundTests : InWorld
{
    readonly LXFrontGame game;
    readonly LXBasePoint point, other;

    public RoundTests()
    {
        LXFrontline.Points = true;
        var node = new Node("battle", active: false);
        var battle = node.Add<LXBattle>();
        battle.Teams =
        [
            new() { Name = "UKRAINE", Base = new Node("a") { Position = new Vector3(0, 0, -100) } },
            new() { Name = "RUSSIA", Base = new Node("b") { Position = new Vector3(0, 0, 100) } },
        ];
        node.Active = true;
        point = LXBasePoint.Build(null, "A", Vector3.Zero, -1, home: false);
        other = LXBasePoint.Build(null, "B", new Vector3(60, 0, 0), 1, home: false);
        Frames(2);
        game = LXFrontGame.Begin(battle);
        game.StartRound();
    }

    /// <summary>Quarters of a second with so many soldiers of each side on the point.</summary>
    int Stand(int ours, int theirs, int most = 400)
    {
        var before = point.Owner;
        for (var tick = 1; tick <= most; tick++)
        {
            (point.Present[0], point.Present[1]) = (ours, theirs);
            LXFrontline.Capture(game, 0.25f);
            if (point.Owner != before) return tick;
        }
        return most;
    }

    [Fact]
    public void APointIsTakenInItsTimeAndGoesNeutralFirst()
    {
        Assert.Equal((24 * 4, 0), (Stand(1, 0), point.Owner));
        Assert.Equal((400, 0), (Stand(2, 1), point.Owner));
        // three of them take it three times as fast; a fourth doesn't help
        Assert.Equal((8 * 4 + 1, -1), (Stand(0, 4), point.Owner));
        Assert.Equal(1, Stand(0, 4) > 0 ? point.Owner : -1);
        Assert.Equal(["UKRAINE captured point A", "UKRAINE lost point A", "RUSSIA captured point A"],
            game.Director.Kills.Select(static kill => kill.Text).TakeLast(3));
    }

    [Fact]
    public void TwoHomesAreAddedAndASideHoldsAllForTwoMinutesToWin()
    {
        Assert.Equal(["RUSSIA base", "UKRAINE base", "A", "B"], game.Points.Select(static place => place.Label));
        Seconds(2);
        point.SetOwner(other.Owner);
        Seconds(LXFrontGame.CaptureHold - 2);
        Assert.Equal(-1, game.Winner);
        Seconds(3);
        Assert.Equal((1, "holds every point"), (game.Winner, game.EndReason));
    }

    [Theory]
    [InlineData(0, "B")]
    [InlineData(1, "C")]
    public void FewMenMeetAtTheMiddlePointAndLookAfterTheirOwnHalf(int team, string near)
    {
        (other.Node.Position, other.Owner) = (new Vector3(40, 0, -60), -1);
        LXBasePoint.Build(null, "C", new Vector3(-40, 0, 60), -1, home: false);
        LXFrontGame.Begin(game.Director);
        List<LXBrain> men = [.. Enumerable.Range(0, 12).Select(i => Obedient(new Vector3(3 * i, 0, 0)))];
        LXFrontline.Assign(team, men);
        Assert.Contains(men, static man => man.CaptureGoal == LXBasePoint.All.Find(static place => place.Label == "A"));
        Assert.All(men, man => Assert.True(man.Attack && (man.CaptureGoal!.Label == "A" || man.CaptureGoal.Label == near)));
        // what he holds is defended, and the others go on toward the enemy
        foreach (var place in LXBasePoint.All.Where(place => place.Label == "A" || place.Label == near)) place.SetOwner(team);
        LXFrontline.Assign(team, men);
        Assert.All(men.Where(static man => man.Attack), man => Assert.Equal(near == "B" ? "C" : "B", man.CaptureGoal!.Label));
    }

    [Fact]
    public void HoweverManyAttackersFallOthersTakeTheirPlaces()
    {
        (other.Node.Position, point.Owner) = (new Vector3(0, 0, 60), 0);
        LXFrontGame.Begin(game.Director);
        List<LXBrain> men = [];
        for (var wave = 0; wave < 6; wave++)
        {
            while (men.Count < 10) men.Add(Obedient(new Vector3(3 * men.Count, 0, -80)));
            LXFrontline.Assign(0, men);
            Assert.Equal((wave, 7), (wave, men.RemoveAll(static man => man.Attack)));
        }
    }

    [Fact]
    public void TwoWhoRunSideBySideDontTakeTurnsWithAPost()
    {
        (other.Node.Position, point.Owner) = (new Vector3(0, 0, 60), 0);
        LXFrontGame.Begin(game.Director);
        List<LXBrain> men = [.. Enumerable.Range(0, 4).Select(static i => Obedient(new Vector3(50 + 3 * i, 0, 0)))];
        LXFrontline.Assign(0, men);
        var guard = men.Single(static man => !man.Attack);
        men.Find(static man => man.Attack)!.Teleport(guard.Here - 2 * Vector3.UnitX);
        Seconds(0.1f);
        LXFrontline.Assign(0, men);
        Assert.Same(guard, men.Single(static man => !man.Attack));
    }

    [Theory]
    [InlineData(2, 0, 0)]
    [InlineData(4, 1, 0)]
    [InlineData(10, 2, 1)]
    [InlineData(30, 6, 3)]
    public void OfFewMenMostFight(int men, int medics, int operators)
    {
        List<LXBrain> side = [];
        while (side.Count < men)
        {
            var role = LXSpawning.RoleOfNext(side, men);
            side.Add(Obedient(new Vector3(3 * side.Count, 0, -80)));
            side[^1].Duty = role;
        }
        Assert.Equal((medics, operators, men - medics - operators),
            (Of(LXBrain.Role.Medic), Of(LXBrain.Role.Operator), side.Count(static man => man.Fighter)));

        int Of(LXBrain.Role role) => side.Count(man => man.Duty == role);
    }

    [Fact]
    public void FewMenWhoAttackStillTakeWhatNobodyHasBehindThem()
    {
        (other.Node.Position, other.Owner) = (new Vector3(0, 0, 60), 1);
        var behind = LXBasePoint.Build(null, "C", new Vector3(0, 0, -60), -1, home: false);
        LXFrontGame.Begin(game.Director);
        List<LXBrain> men = [Obedient(Vector3.Zero), Obedient(new Vector3(3, 0, 0))];
        LXFrontline.Assign(0, men);
        Stand(3, 0);
        LXFrontline.Assign(0, men);
        Assert.Equal(["B", "C"], men.Select(static man => man.CaptureGoal!.Label).Order());
        behind.SetOwner(0);
        LXFrontline.Assign(0, men);
        Assert.All(men, static man => Assert.Equal("B", man.CaptureGoal!.Label));
    }

    [Fact]
    public void WhoTookAPointGoesOnUntilItIsTheOthersTurn()
    {
        (other.Node.Position, other.Owner) = (new Vector3(40, 0, -60), -1);
        var beyond = LXBasePoint.Build(null, "C", new Vector3(-40, 0, 60), -1, home: false);
        LXFrontGame.Begin(game.Director);
        List<LXBrain> men = [.. Enumerable.Range(0, 12).Select(static i => Obedient(new Vector3(200 + 3 * i, 0, 0)))];
        int Attack(int team, LXBasePoint what)
        {
            LXFrontline.Assign(team, men);
            return men.Count(man => man.CaptureGoal == what);
        }
        Assert.Equal((8, 8), (Attack(0, point), Attack(1, point)));
        Stand(3, 0);
        Assert.Equal((10, 5), (Attack(0, beyond), Attack(1, point)));
        Seconds(200);
        Assert.Equal((5, 10), (Attack(0, beyond), Attack(1, point)));
    }

    [Fact]
    public void TheStateOfTheWarTravelsAndNonsenseChangesNothing()
    {
        (point.Control, point.Owner, game.Tickets[1]) = (0.375f, 0, 42);
        using var written = new MemoryStream();
        using (var writer = new BinaryWriter(written)) LXWar.Write(writer, game);
        var body = written.ToArray();
        (point.Control, point.Owner) = (0, -1);
        for (var length = 0; length < body.Length; length++)
            Assert.ThrowsAny<IOException>(() => LXWar.Read(new LXNet.PacketReader().Take(body.AsSpan(0, length))));
        Assert.Equal((0, -1), (point.Control, point.Owner));
        LXWar.Read(new LXNet.PacketReader().Take(body));
        Assert.Equal((0.38f, 0, 42), (point.Control, point.Owner, LXWar.Tickets[1]));
    }

    [Theory]
    [InlineData(37, true)]
    [InlineData(39, false)]
    public void NobodyIsHurtInHisOwnBase(float metres, bool spared)
    {
        var victim = LXSoldierTemplate.Spawn(new Vector3(metres, 0, -100));
        var enemy = LXSoldierTemplate.Spawn(Vector3.Zero);
        enemy.Team = 1;
        Assert.Equal(spared, LXSafeZone.Blocks(enemy, victim, bullet: true));
        Assert.False(LXSafeZone.Blocks(victim, victim, bullet: false));
    }

    [Fact]
    public void FromHisOwnBaseOneShootsOnlyAtWhoHasComeIntoIt()
    {
        var player = LXSoldierTemplate.Spawn(new Vector3(37, 0, -100));
        LXSoldierTemplate.Spawn(new Vector3(39, 0, -100)).Team = 1;
        Assert.False(LXSafeZone.MayShoot(player));
        LXSoldierTemplate.Spawn(new Vector3(30, 0, -100)).Team = 1;
        Assert.True(LXSafeZone.MayShoot(player));
    }
}
