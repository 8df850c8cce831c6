/*
 * Checks that physics and a HeightGrid agree on where the ground is, for rays, swept spheres and a
 * ball lying on it. Hills builds the grid and its collider; tests then query Physics and compare
 * with the grid's own heights. After heights or covers are written, Changed must be called to pass
 * them on.
 */
namespace Lorvex.Tests;

public class GroundTests : InWorld
{
    /// <summary>Turned and off the origin, as the game's fields lie.</summary>
    static (HeightGrid Grid, GroundCollider Ground) Hills()
    {
        var u = Vector3.Transform(Vector3.UnitX, Rotations.Euler(0, 30, 0));
        // 101 by 81 nodes at 0.7 m make a field of 70 by 56 m; the second axis is level and at
        // right angles to u.
        var grid = new HeightGrid(101, 81, 0.7f, new Vector3(-200, 0, 340), u, Vector3.Cross(u, Vector3.UnitY));
        // The heights stay between about -2.5 and 2.62.
        for (var i = 0; i < grid.Rows; i++)
            for (var j = 0; j < grid.Columns; j++)
                grid[i, j] = MathF.Sin(i * 0.3f) * 1.5f + MathF.Cos(j * 0.2f) + (i * 7 + j * 13) % 5 * 0.03f;
        grid.Changed();
        var ground = new Node("ground").Add(new GroundCollider { Grid = grid });
        return (grid, ground);
    }

    [Fact]
    public void RaysMeetTheSurfaceThatTheGridHas()
    {
        var (grid, ground) = Hills();
        var random = new Random(1);
        // Keeps 2 m inside the edges. From 4 m up to 4 m down a ray begins above all hills and
        // ends below all hollows, so it must hit.
        Vector3 Over(float height) =>
            grid.Origin + (grid.U * (2 + random.NextSingle() * 66) + grid.V * (2 + random.NextSingle() * 52)) with { Y = height };
        for (var i = 0; i < 2000; i++)
        {
            var (from, to) = (Over(4), Over(-4));
            Assert.True(Physics.Ray(from, to - from, 200, out var hit));
            Assert.Same(ground, hit.Collider);
            Assert.Equal(grid.HeightAt(hit.Point), hit.Point.Y, 0.002f);
            // The ray, HeightAt and FloorAt must tell the same height, and the last also the same
            // slope.
            Assert.True(grid.FloorAt(hit.Point, out var height, out var upright));
            Assert.Equal((hit.Point.Y, hit.Normal.Y), (height, upright), (a, b) => MathF.Abs(a.Item1 - b.Item1) < 0.002f
                && MathF.Abs(a.Item2 - b.Item2) < 0.01f);
            // nothing was passed on the way
            for (var part = 0.02f; part < 0.99f; part += 0.05f)
                Assert.True(Vector3.Lerp(from, hit.Point, part) is var at && at.Y > grid.HeightAt(at) - 0.002f,
                    $"ray {i} went through a hill");
        }
    }

    [Fact]
    public void ALookWithoutEndComesBack()
    {
        var (grid, _) = Hills();
        var below = grid.Node(50, 40) with { Y = -9 };
        // The start is under the ground, which is not hit from beneath; with endless reach the
        // search must still end.
        Assert.False(Physics.Ray(below, Vector3.UnitY, float.PositiveInfinity, out _));
        Assert.False(Physics.Sphere(below, 0.3f, Vector3.UnitY, float.PositiveInfinity, out _));
        Assert.True(Physics.Sphere(below with { Y = 9000 }, 0.3f, -Vector3.UnitY, float.PositiveInfinity, out var hit));
        Assert.Equal(grid.HeightAt(hit.Point), hit.Point.Y, 0.01f);
    }

    [Fact]
    public void WhatLiesOnTheGroundFollowsTheSpade()
    {
        var (grid, _) = Hills();
        var place = grid.Node(50, 40);
        var ball = new Node("ball") { Position = place with { Y = 0.5f } };
        ball.Add<SphereCollider>().Radius = 0.2f;
        ball.Add<Body>().SpinDrag = 5;
        // Levels 13 by 13 nodes around the ball, 8.4 m each way; a cover takes only the inner 5 by
        // 5.
        void Level(float height, bool covered = false)
        {
            for (var i = 44; i <= 56; i++)
                for (var j = 34; j <= 46; j++)
                {
                    grid[i, j] = height;
                    grid.Covered[grid.Index(i, j)] = covered && i is > 47 and < 53 && j is > 37 and < 43;
                }
            grid.Changed(44, 34, 56, 46);
        }

        Level(0);
        Seconds(3);
        Assert.Equal(0.2f, ball.Position.Y, 0.02f);
        Level(-1.2f);
        // Looks down 1 m beside the ball, so that it hits the ground and not the ball.
        Assert.True(Physics.Ray(place with { Y = 5 } + grid.U, -Vector3.UnitY, 20, out var hit));
        Assert.Equal(-1.2f, hit.Point.Y, 0.001f);
        Seconds(3);
        Assert.Equal(-1, ball.Position.Y, 0.02f);
        // filled in over it: it comes up again
        Level(-0.8f);
        Seconds(3);
        Assert.Equal(-0.6f, ball.Position.Y, 0.02f);
        // a cellar opens
        Level(-0.8f, covered: true);
        // The height is still -0.8, so only the cover lets the ball through. One second of fall is
        // about 4.9 m.
        Seconds(1);
        Assert.True(ball.Position.Y < -3);
    }
}
