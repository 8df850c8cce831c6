namespace Lorvex.Tests;

public class NightVisionTests : InWorld
{
    /// <summary>Whoever leaves a battle with goggles on must not begin the next one in their colours.</summary>
    [Fact]
    public void GogglesMustBeBoughtAndTheirColoursGoWithTheBattle()
    {
        const string Goggles = "lx.own.g:nvg";
        LXScene.MakeCamera("eye", Vector3.UnitY, Quaternion.Identity);
        var battle = new Node("battle").Add<LXBattle>();
        Frames(2);
        battle.OnFoot.Take(Obedient(Vector3.Zero));
        World.Begin<LXNvg>();
        Prefs.Delete(Goggles);
        Press();
        Assert.False(LXNvg.Lowered);

        LXCatalog.Own("g:nvg");
        Press();
        Assert.True(LXNvg.Lowered);
        Assert.NotNull(Camera.Main!.Replacement);
        Press();
        Assert.Equal((false, null), (LXNvg.Lowered, Camera.Main.Replacement));

        Press();
        battle.Node.Destroy();
        Frames(2);
        Assert.Equal((false, 0), (LXNvg.Lowered, Surroundings.Scene.Get("_LXPalette")));
        Prefs.Delete(Goggles);

        static void Press()
        {
            Inject.Tap(LXActions.NightVision.Code);
            Frames(2);
        }
    }
}
