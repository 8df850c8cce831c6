namespace Lorvex.Tests;

/// <summary>Bodies that no clip moves.</summary>
public sealed class MuscleTests : InWorld
{
    readonly LXBrain soldier;

    public MuscleTests()
    {
        LXOverrides.Now.Animated = false;
        new Node("floor") { Position = new Vector3(0, -0.5f, 0) }.Add<BoxCollider>().Size = new Vector3(200, 1, 200);
        soldier = Obedient(Vector3.Zero);
        soldier.Body.Steering.PatrolEnabled = false;
        Seconds(0.5f);
    }

    void Push(Vector3 speed)
    {
        foreach (var part in soldier.Body.Skeleton.Parts.Where(part => !part.IsLeg)) part.Rigid.AddForce(speed, Platform.Push.Velocity);
    }

    [Fact]
    public void HeStandsForAMinute()
    {
        for (var second = 0; second < 60; second++)
        {
            Seconds(1);
            Assert.True(soldier.Body.IsBalanced, $"{second} s: {soldier.Body.Phase}, {soldier.Body.FallReason}");
        }
        Assert.True(soldier.Here.Flat.Length() < 0.3f, $"he drifted to {soldier.Here}");
    }

    [Fact]
    public void HeGoesWhereHeIsSentFootBeforeFoot()
    {
        for (var i = 0; i < 250; i++)
        {
            soldier.Body.Orders = new LXOrders { Active = true, Move = true, MoveTo = soldier.Here + Vector3.UnitX * 5, Speed = 1.4f };
            Frames();
        }
        Assert.True(soldier.Body.IsBalanced, soldier.Body.FallReason);
        Assert.InRange(soldier.Here.X, 4, 8);
        Assert.InRange(soldier.Body.StepsTaken, 6, 20);
    }

    [Fact]
    public void APushMakesHimStepAndABlastFallAndGetUpAgain()
    {
        foreach (var way in new[] { Vector3.UnitX, -Vector3.UnitX, Vector3.UnitZ, -Vector3.UnitZ })
        {
            var steps = soldier.Body.StepsTaken;
            Push(way * 1.8f);
            Seconds(3);
            Assert.True(soldier.Body.IsBalanced, $"{way}: {soldier.Body.FallReason}");
            Assert.True(soldier.Body.StepsTaken > steps, "he stood like a post");
        }
        soldier.Body.Blast(soldier.Here - Vector3.UnitX, 0.3f);
        var fell = false;
        for (var i = 0; i < 400; i++)
        {
            Frames();
            fell |= soldier.Body.Phase == LXBodyPhase.OnGround;
        }
        Assert.True(fell, "nothing fells him");
        Assert.True(soldier.Body.IsBalanced, $"he is still {soldier.Body.Phase}");
    }

    [Theory]
    [InlineData(12, false)]
    [InlineData(120, true)]
    public void OnlyAHeavyThingThatIsThrownAtHimFellsHim(float kilograms, bool falls)
    {
        // who has only just appeared feels no knocks
        Seconds(1);
        var crate = new Node("crate") { Position = new Vector3(0, 1.2f, -1.2f) };
        crate.Add<BoxCollider>().Size = Vector3.One * 0.5f;
        crate.Add(new Body { Mass = kilograms }).Velocity = new Vector3(0, 1, 6);
        var fell = false;
        for (var i = 0; i < 50; i++)
        {
            Frames();
            fell |= soldier.Body.Phase == LXBodyPhase.Falling;
        }
        Assert.Equal(falls, fell);
    }

    [Theory]
    [InlineData(0.4f, false, false, Knocks.Knocked.Aside)]
    [InlineData(1, false, false, Knocks.Knocked.Aside)]
    [InlineData(1.3f, false, false, Knocks.Knocked.Down)]
    [InlineData(0.5f, true, false, Knocks.Knocked.No)]
    [InlineData(1.7f, true, false, Knocks.Knocked.Aside)]
    [InlineData(1.9f, true, false, Knocks.Knocked.Down)]
    [InlineData(0.4f, false, true, Knocks.Knocked.No)]
    [InlineData(0.6f, false, true, Knocks.Knocked.Down)]
    [InlineData(0.6f, true, true, Knocks.Knocked.Down)]
    internal void KnocksDoWhatTheyShould(float knock, bool played, bool recovering, Knocks.Knocked expected) =>
        Assert.Equal(expected, Knocks.After(knock, played, recovering));
}
