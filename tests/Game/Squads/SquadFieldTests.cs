namespace Lorvex.Tests;

public sealed class SquadFieldTests : InWorld, IDisposable
{
    readonly LXPlayer leader = new() { Id = 1, Name = "Marko" }, second = new() { Id = 2, Name = "Olena" };

    readonly Node ground;

    public SquadFieldTests()
    {
        new Node("battle").Add<LXBattle>();
        ground = new Node("ground") { Position = -0.5f * Vector3.UnitY };
        ground.Add<BoxCollider>().Size = new(400, 1, 400);
        LXNet.Session = new(LXSessionKind.Lobby) { InBattle = true };
        LXNet.Players.AddRange([leader, second]);
        LXSquads.All.Add(new LXSquad { Num = 1, Leader = 1, Name = "Falcon" });
        leader.SquadNo = 1;
        second.SquadNo = 1;
        leader.Soldier = Obedient(Vector3.Zero, 0, "Marko");
        second.Soldier = Obedient(new(1, 0, 1), 0, "Olena");
        World.Begin<LXSquadField>();
        Frames(2);
    }

    public new void Dispose()
    {
        LXNet.Players.Clear();
        LXNet.Session = new();
        base.Dispose();
    }

    static void Ask(LXPlayer player, LXSquadField.Wish what, int id = 0) =>
        LXSquadField.Serve(player, new LXNet.PacketReader().Take([(byte)what, .. BitConverter.GetBytes(id)]));

    LXSquadField.Fob BeginBase()
    {
        Truck(new(9, 0.2f, -4));
        Ask(leader, LXSquadField.Wish.Fob);
        return LXSquadField.Fobs.Single();
    }

    static void Truck(Vector3 at) => LXCar.Spawn("Ural", at, Quaternion.Identity, 0);

    [Fact]
    public void TwentyFiveStrokesBuildABaseAndNobodyHurriesThem()
    {
        var fob = BeginBase();
        for (var i = 0; i < 10; i++) Ask(second, LXSquadField.Wish.Build, fob.Id);
        Assert.Equal(4, fob.Progress);
        var strokes = 1;
        while (!fob.Built && strokes < 30)
        {
            Seconds(0.42f);
            Ask(second, LXSquadField.Wish.Build, fob.Id);
            strokes++;
        }
        Assert.Equal(25, strokes);
    }

    /// <summary>Nothing of it floats, and its canvas isn't buried.</summary>
    [Theory]
    [InlineData(6)]
    [InlineData(14)]
    public void OnASlopeATentStandsOnAFloor(float degrees)
    {
        ground.Rotation = Rotations.Euler(0, 0, degrees);
        var fob = BeginBase();
        Frames(2);
        var floor = fob.Seen!.GetAllBelow<MeshRenderer>()
            .MaxBy(static piece => piece.Node.LocalScale.X * piece.Node.LocalScale.Z)!.WorldBounds;
        for (var side = -1; side <= 1; side += 2)
        {
            var edge = floor.Centre + side * floor.Size.X / 2 * Vector3.UnitX;
            Assert.True(Physics.Ray(edge + 5 * Vector3.UnitY, -Vector3.UnitY, 20, out var below, LXLayers.Ground));
            Assert.InRange(below.Point.Y, floor.Min.Y, floor.Max.Y);
        }
    }

    [Fact]
    public void TwoDiggersAreTwiceAsQuick()
    {
        var fob = BeginBase();
        Ask(leader, LXSquadField.Wish.Build, fob.Id);
        Ask(second, LXSquadField.Wish.Build, fob.Id);
        Assert.Equal(8, fob.Progress);
    }

    [Fact]
    public void ATruckBringsEnoughForTwoBases()
    {
        Ask(leader, LXSquadField.Wish.Fob);
        Assert.Empty(LXSquadField.Fobs);
        BeginBase();
        var truck = LXCar.Cars.Single();
        Next(130);
        Assert.Equal(2, LXSquadField.Fobs.Count);
        // the enemy takes one down: the side may have another, but the truck is empty
        LXSquadField.Fobs.RemoveAt(0);
        Next(-130);
        Assert.Single(LXSquadField.Fobs);

        void Next(float z)
        {
            truck.Node.Position = new(9, 0.2f, z);
            leader.Soldier!.Teleport(new(0, 0, z));
            Ask(leader, LXSquadField.Wish.Fob);
        }
    }

    /// <summary>Thirteen of an enemy's are enough, whatever he shoots with; comrades can't hurt it.</summary>
    [Fact]
    public void BulletsDestroyARallyPoint()
    {
        new Node("Simulation").Add<LXCombat>();
        Ask(leader, LXSquadField.Wish.Rally);
        Frames(2);
        leader.Soldier!.Teleport(new(0, 0, -40));
        second.Soldier!.Teleport(new(0, 0, -43));
        var enemy = Obedient(new(30, 0, 0), 0);
        enemy.Team = 1;
        var rifle = LXWeaponList.Get("ak74")!;
        Assert.Equal(30, Shots(second.Soldier));
        Assert.Equal(13, Shots(enemy) - 1);

        int Shots(LXBrain by)
        {
            for (var shot = 1; shot <= 30; shot++)
            {
                if (LXSquadField.Rallies.Count == 0) return shot;
                // past it: it lies low, and bullets come in flat
                var from = new Vector3(10, 0.6f, 0.3f);
                LXBullets.Fire(by.Body, from, -Vector3.UnitX, rifle);
                Frames(4);
            }
            return 30;
        }
    }

    /// <summary>Two grenades four metres away; those of comrades do nothing.</summary>
    [Fact]
    public void ExplosionsDestroyARallyPoint()
    {
        Ask(leader, LXSquadField.Wish.Rally);
        var rally = LXSquadField.Rallies[0];
        var beside = rally.At + new Vector3(4, 0.3f, 0);
        Burst(second.Soldier);
        Assert.Equal(100, rally.Health);
        Burst(null);
        Assert.Equal(28, rally.Health, 1);
        Burst(null);
        Frames(2);
        Assert.Empty(LXSquadField.Rallies);

        void Burst(LXBrain? by) => ((IBlastable)World.First<LXSquadField>()!).Blast(beside, 1, 1, by);
    }

    /// <summary>What was chosen may be lost before he appears: then he appears elsewhere, not nowhere.</summary>
    [Fact]
    public void ALostPlaceIsNoPlace()
    {
        Ask(second, LXSquadField.Wish.Rally);
        Assert.Empty(LXSquadField.Rallies);
        Ask(leader, LXSquadField.Wish.Rally);
        second.SpawnChoice = LXSquadField.RallyChoice;
        Assert.InRange((LXSquadField.SpawnAt(second)!.Value - leader.Soldier!.Here).Flat.Length(), 1, 4);

        var enemy = Obedient(new(0, 0, 12), 180);
        enemy.Team = 1;
        Assert.Null(LXSquadField.SpawnAt(second));

        var fob = BeginBase();
        second.SpawnChoice = LXSquadField.FobChoice + fob.Id;
        Assert.Null(LXSquadField.SpawnAt(second));
        fob.Progress = 100;
        Assert.InRange((LXSquadField.SpawnAt(second)!.Value - fob.At).Flat.Length(), 2.3f, 5.7f);
    }

    [Fact]
    public void NobodyWipesHisComradesMarksOffTheMap()
    {
        for (var i = 0; i < 4; i++) Mark(leader);
        for (var i = 0; i < 30; i++) Mark(second);
        Assert.Equal((4, 8), (SetBy("Marko"), SetBy("Olena")));

        static int SetBy(string name) => LXSquadField.Marks.Count(mark => mark.By == name);

        static void Mark(LXPlayer player) =>
            LXSquadField.Serve(player, new LXNet.PacketReader().Take([(byte)LXSquadField.Wish.Mark, .. new byte[13]]));
    }

    /// <summary>The host says all of it every few seconds, also after somebody has dug there.</summary>
    [Fact]
    public void WhatStandsIsntMadeAnewForEachWordOfTheHost()
    {
        Ask(leader, LXSquadField.Wish.Rally);
        BeginBase();
        ground.Position -= Vector3.UnitY;
        Frames(2);
        var rally = LXSquadField.Rallies.Single();
        Assert.Equal(-1, rally.At.Y, 2);
        var tent = LXSquadField.Fobs.Single().Seen;
        var told = new MemoryStream();
        LXSquadField.Write(new BinaryWriter(told));
        LXSquadField.Read(new LXNet.PacketReader().Take(told.ToArray()));
        Frames(2);
        Assert.Same(rally.Seen, LXSquadField.Rallies.Single().Seen);
        Assert.Same(tent, LXSquadField.Fobs.Single().Seen);
    }

    [Fact]
    public void AClientsCopyIsTheHosts()
    {
        Ask(leader, LXSquadField.Wish.Rally);
        LXSquadField.Marks.Add(new(0, 1, 1, new(5, 0, 6), Time.Now + 60, "Marko"));
        LXSquadField.Marks.Add(new(1, 0, 0, new(7, 0, 8), Time.Now + 60, "Ivan"));
        LXBaseCrate.AddDrop(new(9, 0, 9), 1);
        var told = new MemoryStream();
        LXSquadField.Write(new BinaryWriter(told));
        // he was still loading when it was dropped
        Scenes.Clear();
        new Node("battle").Add<LXBattle>();
        for (var i = 0; i < 2; i++) LXSquadField.Read(new LXNet.PacketReader().Take(told.ToArray()));
        Assert.Equal(["Marko", "Ivan"], LXSquadField.Marks.Select(static mark => mark.By));
        Assert.Single(LXSquadField.Rallies);
        Assert.Single(LXBaseCrate.DropsOf(1));
    }
}
