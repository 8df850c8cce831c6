namespace Lorvex.Tests;

/// <summary>Anna plays elsewhere and claims to have hit somebody.</summary>
public sealed class ClaimTests : WithHost
{
    static int annas;
    readonly ScriptedClient anna;
    readonly LXBrain me, victim;

    public ClaimTests()
    {
        // what one of them is suspected of stays with her name
        anna = Player($"Anna{++annas}");
        me = Obedient(Vector3.Zero);
        victim = Obedient(new(0, 0, 40), heading: 180);
        LXNet.Session.InBattle = true;
        LXNet.Players[1].Soldier = me;
        new Node("floor") { Position = new(0, -0.5f, 0) }.Add<BoxCollider>().Size = new(300, 1, 300);
        victim.Team = 1;
        LXNet.ScanSoldiers();
        Frames(5);
    }

    static Vector3 ChestOf(LXBrain soldier) => soldier.Body.Skeleton.Chest.Node.Position;

    void Shoot(Vector3 at)
    {
        var muzzle = ChestOf(me) + 0.6f * Vector3.UnitZ;
        LXNet.ShotFired(me, muzzle, at - muzzle);
    }

    /// <summary>The host's own bullet, or a splinter.</summary>
    void Strike(bool fired = true) =>
        LXCombat.Strike(me.Body, victim.Body.Skeleton.Chest, ChestOf(victim), -Vector3.UnitZ, Vector3.UnitZ, 2, exits: false, fired: fired);

    void Claim(int part = -1)
    {
        anna.Send(LXAsk.ClaimHit, body =>
        {
            body.Write(LXCopies.Soldiers.Numbers.Of(victim));
            body.Write((byte)(part < 0 ? victim.Body.Skeleton.Chest.Index : part));
            body.Write(new byte[6]);
        });
        // her shot grows no older meanwhile
        Time.Scale = 0;
        Serve(anna);
        Time.Scale = 1;
        for (var i = 0; i < 15; i++)
        {
            Run();
            LXNet.SettleClaims();
        }
    }

    /// <summary>Metres a second, to the right.</summary>
    float pace;

    void Run()
    {
        if (pace > 0)
            foreach (var part in victim.Body.Skeleton.Parts) part.Rigid.Velocity = pace * Vector3.UnitX;
        Frames();
    }

    int Hits => LXHealth.Of(victim).Hits;

    [Fact]
    public void SplintersTakeNoneOfHisBullets()
    {
        Shoot(ChestOf(victim));
        Strike(fired: false);
        Claim();
        Assert.Equal(2, Hits);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void OneShotHurtsOnceWhoeverSawItFirst(bool hostFirst)
    {
        for (var shot = 1; shot <= 2; shot++)
        {
            Shoot(ChestOf(victim));
            if (hostFirst) Strike();
            Claim();
            Assert.Equal(shot, Hits);
            if (!hostFirst) Strike();
            Assert.Equal(shot, Hits);
        }
        // what the host alone sees counts as ever
        Shoot(ChestOf(victim));
        Strike();
        Assert.Equal(3, Hits);
    }

    /// <summary>The muzzle is behind his back then.</summary>
    [Fact]
    public void WhoIsTouchedByTheWeaponIsHit()
    {
        victim.Teleport(new(0, 0, 0.45f));
        Seconds(1.3f);
        var muzzle = ChestOf(victim) + 0.35f * Vector3.UnitZ;
        LXNet.ShotFired(me, muzzle, Vector3.UnitZ);
        Claim();
        Assert.Equal(1, Hits);
    }

    [Fact]
    public void WhatCannotHaveHitDoesNot()
    {
        Claim();
        Assert.Equal(0, Hits);
        Shoot(ChestOf(victim) + 8 * Vector3.UnitX);
        Claim();
        Assert.Equal(0, Hits);
        Shoot(ChestOf(victim));
        Seconds((float)LXNet.ClaimWindow);
        Claim();
        Assert.Equal(0, Hits);
        Shoot(ChestOf(victim));
        Claim(part: 200);
        Assert.Equal(0, Hits);

        Assert.Equal(2, LXNet.Players.Count);
        var wall = new Node("wall") { Position = new(0, 1, 20) }.Add(new BoxCollider { Size = new(6, 4, 0.3f) });
        Shoot(ChestOf(victim));
        Claim();
        Assert.Equal(0, Hits);
        wall.Node.Destroy();
        Shoot(ChestOf(victim));
        Claim();
        Assert.Equal(1, Hits);
    }

    /// <summary>She aims where she sees him run, which is where he was so many seconds ago; a ping of 300 ms makes it 0.7.</summary>
    [Theory]
    [InlineData(15, 0.2f)]
    [InlineData(60, 0.2f)]
    [InlineData(150, 0.2f)]
    [InlineData(7, 0.7f)]
    [InlineData(60, 0.7f)]
    public void AnHonestPlayerOnASlowLinkIsBelieved(float away, float ago)
    {
        victim.Teleport(new(0, 0, away));
        pace = 5;
        for (var i = 0; i < 5; i++) Run();
        var seen = ChestOf(victim);
        for (var i = 0; i < ago * 50; i++) Run();
        Shoot(seen);
        Claim();
        Assert.Equal(1, Hits);
    }

    /// <summary>
    /// She pulls the trigger as her sight goes over a runner, whom she sees where he was 0.7 s ago. When the host hears of it, she looks
    /// 12 m further.
    /// </summary>
    [Theory]
    [InlineData(0, 1)]
    [InlineData(3, 0)]
    public void WhoSweepsHerSightOverARunnerHitsHim(float above, int hits)
    {
        pace = 5;
        for (var i = 0; i < 5; i++) Run();
        var seen = ChestOf(victim) + above * Vector3.UnitY;
        for (var i = 0; i < 35; i++) Run();
        LXNet.NoteSight(me, seen - 2 * Vector3.UnitX);
        Run();
        LXNet.NoteSight(me, seen + 12 * Vector3.UnitX);
        Shoot(seen + 12 * Vector3.UnitX);
        Claim();
        Assert.Equal(hits, Hits);
    }

    /// <summary>Between two machines a shot may be off by as much as a man's length, or by three degrees from afar; not by more.</summary>
    [Theory]
    [InlineData(10, 1, 1.6f)]
    [InlineData(100, 4.6f, 6)]
    public void AMissIsNoHit(float away, float just, float above)
    {
        victim.Teleport(new(0, 0, away));
        Seconds(1.3f);
        var head = victim.Body.Skeleton.Head;
        Shoot(head.Node.Position + above * Vector3.UnitY);
        Claim(head.Index);
        Assert.True(victim.Alive);
        Shoot(head.Node.Position + just * Vector3.UnitY);
        Claim(head.Index);
        Assert.False(victim.Alive);
    }

    [Fact]
    public void WhoClaimsWhatCannotBeHasToGo()
    {
        for (var i = 0; i < 7; i++)
        {
            Assert.Equal(2, LXNet.Players.Count);
            Shoot(ChestOf(victim) + 8 * Vector3.UnitX);
            Claim();
        }
        Until(() => anna.Closed);
        Assert.Single(LXNet.Players);
        Assert.StartsWith("KICKED for 30 minutes", anna.Texts.Last());
    }
}
