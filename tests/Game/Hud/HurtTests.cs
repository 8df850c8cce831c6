namespace Lorvex.Tests;

public sealed class HurtTests
{
    /// <summary>The bar is drawn above the middle of the screen and turned about it: it must end up on the attacker's side.</summary>
    [Theory]
    [InlineData(0, 10, 0, -1)]
    [InlineData(10, 0, 1, 0)]
    [InlineData(-10, 0, -1, 0)]
    [InlineData(0, -10, 0, 1)]
    public void TheBarPointsToTheAttacker(float right, float ahead, float across, float down)
    {
        // he looks to the east and a little down
        var view = Rotations.Euler(20, 90, 0);
        var way = Rotations.Euler(0, 90, 0) * new Vector3(right, 1, ahead);
        var bar = Vector2.Transform(new Vector2(0, -1), Matrix3x2.CreateRotation(LXBattleHud.TurnTo(way, view.Forward) * MathF.PI / 180));
        Assert.True(Vector2.Distance(bar, new(across, down)) < 0.01f, $"{bar}");
    }
}
