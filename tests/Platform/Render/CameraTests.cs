/*
 * Checks how positions travel between the world and the picture, and what a view lets through. The
 * camera tests send a place forwards and back and compare the ends, so they need no table of
 * expected pixels. The lens test does the same with a bend and its inverse. The last two deal with
 * bounds: one follows them through a copy, the other holds small boxes against the sides of a
 * view.
 */
namespace Lorvex.Tests;

public class CameraTests : InWorld
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhatIsSeenAtAPixelLiesOnItsRay(bool orthographic)
    {
        var camera = new Node("eye").Add(new Camera
        {
            Orthographic = orthographic,
            Target = new Picture(800, 600),
            Viewport = new Vector4(0.5f, 0.25f, 0.5f, 0.5f),
        });
        camera.Node.SetPose(new Vector3(3, 2, -1), Rotations.Euler(12, 130, 5));

        // The viewport covers pixels 400 to 800 across and 150 to 450 up. A place to the right of
        // the eye's middle and below it must land in the right half, from 600, and in the lower
        // half, up to 300, so Y grows upwards.
        var place = camera.Node.PointToWorld(new Vector3(1.5f, -0.8f, 7));
        var seen = camera.WorldToScreen(place);
        Assert.InRange(seen.X, 600, 800);
        Assert.InRange(seen.Y, 150, 300);
        Assert.Equal(7, seen.Z, 3);
        var (from, way) = camera.ScreenToRay(new Vector2(seen.X, seen.Y));
        // This measures from the place to the nearest point of the ray. It works because the way
        // has length one; otherwise the dot product would overshoot.
        Assert.True(Vector3.Distance(from + way * Vector3.Dot(place - from, way), place) < 0.001f);

        // Z is the signed depth before the eye, so its sign tells what lies behind.
        Assert.True(camera.WorldToScreen(camera.Node.PointToWorld(new Vector3(0, 0, -3))).Z < 0);
    }

    [Theory]
    [InlineData(0.5f, 0.5f, 1)]
    [InlineData(0, 0.5f, 1)]
    [InlineData(0.31f, 0.87f, 1)]
    [InlineData(0.9f, 0.2f, 0.32f)]
    public void SignsFindTheirPlaceOnTheBentPicture(float x, float y, float strength)
    {
        var bent = LensBend.Bent(new Vector2(x, y), 16 / 9f, strength);
        Assert.True(Vector2.Distance(LensBend.Straight(bent, 16 / 9f, strength), new Vector2(x, y)) < 0.001f);
    }

    [Fact]
    public void ACopyIsSeenWhereItStands()
    {
        var thing = new Node("thing") { Position = new Vector3(3, 0, 0) }.Add(new MeshRenderer { Mesh = Shapes.Cube });
        Assert.Equal(3, thing.WorldBounds.Centre.X, 3);

        var copy = thing.Node.Copy();
        // The bounds were already asked for at 3 before the copy was made. A copy that took over
        // that result would still answer 3 here.
        copy.Position = new Vector3(-40, 0, 0);
        Assert.Equal(-40, copy.Get<MeshRenderer>()!.WorldBounds.Centre.X, 3);
    }

    /// <summary>A box of 0.4 m at the place given, and an eye that sees 1 m to each side.</summary>
    [Theory]
    [InlineData(0, 0, 0, true)]
    [InlineData(1.1f, 1.1f, 1.1f, true)]
    [InlineData(1.3f, 0, 0, false)]
    [InlineData(-1.3f, 0, 0, false)]
    [InlineData(0, 1.3f, 0, false)]
    [InlineData(0, -1.3f, 0, false)]
    [InlineData(0, 0, 1.3f, false)]
    [InlineData(0, 0, -1.3f, false)]
    public void WhatLiesBeyondOneSideOfAViewIsNotSeen(float x, float y, float z, bool seen)
    {
        var view = new View();
        view.Begin(default, Matrix4x4.Identity, uint.MaxValue, forShadow: false, zoom: 1, detail: 1);
        // The box reaches 0.2 m each way. At 1.1 it spans 0.9 to 1.3 and still touches the view,
        // at 1.3 it begins at 1.1 and lies outside.
        Assert.Equal(seen, view.Sees(new(new Vector3(x, y, z) - new Vector3(0.2f), new Vector3(x, y, z) + new Vector3(0.2f))));
    }
}
