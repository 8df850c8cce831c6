namespace Lorvex.Tests;

/// <summary>What soldiers do with their hands besides fighting.</summary>
public class GestureTests : InWorld
{
    static LXBrain Dressed()
    {
        new Node("floor") { Position = new Vector3(0, -0.5f, 0) }.Add<BoxCollider>().Size = new Vector3(100, 1, 100);
        World.Begin<LXEmote>();
        var soldier = Obedient(Vector3.Zero);
        soldier.Body.Steering.PatrolEnabled = false;
        LXSkin.Create(soldier);
        return soldier;
    }

    /// <summary>Fingers that stayed a little bent after each gesture would be fists in the end.</summary>
    [Fact]
    public void NothingOfAGestureStaysInTheHands()
    {
        var soldier = Dressed();
        Seconds(2);
        var skin = LXSkin.Of(soldier.Body.Skeleton)!;
        string[] joints = [.. from side in new[] { "Left", "Right" }
                              from finger in new[] { "Thumb", "Index", "Middle", "Ring", "Pinky" }
                              from joint in new[] { 1, 2, 3 }
                              select $"{side}Hand{finger}{joint}"];
        Quaternion[] Turns() => [.. joints.Select(joint => skin.Bone(joint)!.LocalRotation)];
        var before = Turns();
        for (var i = 0; i < 1000; i++)
        {
            if (i % 37 == 0) LXEmote.Apply(soldier, (LXEmote.Kind)(i / 37 % 10));
            Frames();
        }
        Assert.NotEqual(before, Turns());
        LXEmote.Apply(soldier, LXEmote.Kind.None);
        Seconds(1);
        Assert.Equal(before, Turns());
        foreach (var piece in World.All<MeshRenderer>())
            Assert.False(piece.Node.Name == "LX flag cloth" || piece.Node.Parent?.Name == "LX cigarette");
    }

    [Theory]
    [InlineData(LXEmote.Kind.Peace, "waits", true)]
    [InlineData(LXEmote.Kind.Peace, "walks", true)]
    [InlineData(LXEmote.Kind.Flag, "dies", true)]
    [InlineData(LXEmote.Kind.Dig, "waits", false)]
    [InlineData(LXEmote.Kind.Phone, "walks", false)]
    [InlineData(LXEmote.Kind.Pilot, "dies", true)]
    public void AGestureEnds(LXEmote.Kind kind, string what, bool ends)
    {
        var soldier = Dressed();
        Seconds(1);
        LXEmote.Apply(soldier, kind);
        Seconds(1);
        Assert.Equal(kind, LXEmote.Current(soldier));
        if (what == "waits") Seconds(LXEmote.Duration);
        else if (what == "walks") soldier.Teleport(soldier.Here + new Vector3(2, 0, 0));
        else soldier.Body.Kill();
        Frames(2);
        Assert.Equal(ends ? LXEmote.Kind.None : kind, LXEmote.Current(soldier));
    }

    [Theory]
    [InlineData("shovel"), InlineData("rifle"), InlineData("falls")]
    public void AShovelGoesAway(string why)
    {
        LXScene.MakeCamera("eye", Vector3.UnitY, Quaternion.Identity);
        var battle = new Node("battle").Add<LXBattle>();
        World.Begin<LXEmote>();
        World.Begin<LXDig>();
        Frames(2);
        var soldier = Obedient(Vector3.Zero);
        battle.OnFoot.Take(soldier);
        Press(LXActions.Shovel);
        Assert.True(LXDig.Digger == soldier && LXTouch.BlockFire);

        if (why == "falls") LXHealth.GoDown(soldier);
        Press(why == "rifle" ? LXActions.Primary : LXActions.Shovel);
        Assert.True(LXDig.Digger == null && !LXTouch.BlockFire);

        static void Press(LXKeys.Action action)
        {
            Inject.Tap(action.Code);
            Frames(2);
        }
    }

    /// <summary>Who stands about is never quite still, and his feet never slide.</summary>
    [Fact]
    public void WhoStandsAboutLives()
    {
        var soldier = Dressed();
        Seconds(2);
        var skin = LXSkin.Of(soldier.Body.Skeleton)!;
        var hips = new List<float>();
        var feet = new List<Vector3>();
        for (var i = 0; i < 1000; i++)
        {
            Frames();
            hips.Add(skin.Bone("Hips")!.Position.X);
            feet.Add(skin.Bone("LeftFoot")!.Position);
        }
        Assert.InRange(hips.Max() - hips.Min(), 0.03f, 0.12f);
        Assert.All(hips.Zip(hips.Skip(1)), static pair => Assert.InRange(MathF.Abs(pair.First - pair.Second), 0, 0.004f));
        Assert.All(feet, foot => Assert.InRange(Vector3.Distance(foot, feet[0]), 0, 0.01f));
    }
}
