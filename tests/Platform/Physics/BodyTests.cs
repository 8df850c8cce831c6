/*
 * Checks how bodies fall, rest, sleep, wake, collide, lose speed and vanish with their scene.
 * Tests set up a Floor and some Box bodies, change something, let the world run with Seconds or
 * Frames, and only then look, since the effect of a change shows once the world has been stepped.
 * Expected values come from plain mechanics, with tolerances for the finite steps.
 */
namespace Lorvex.Tests;

public class BodyTests : InWorld
{
    /// <summary>
    /// Has a collider but no Body, so it stays put and is not counted as a body. Its top is at y =
    /// 0.
    /// </summary>
    internal static BoxCollider Floor(float friction = 0.6f)
    {
        var floor = new Node("floor") { Position = new Vector3(0, -0.5f, 0) }.Add(new BoxCollider
        {
            Size = new Vector3(100, 1, 100),
            Material = new PhysicsMaterial { Friction = friction, StaticFriction = friction },
        });
        return floor;
    }

    /// <summary>
    /// The collider keeps its default size, a cube of 1 m, which is why a box at rest on the floor
    /// has its centre at 0.5.
    /// </summary>
    static Body Box(Vector3 at, float mass = 10)
    {
        var node = new Node("box") { Position = at };
        node.Add<BoxCollider>();
        var body = node.Add(new Body { Mass = mass });
        return body;
    }

    [Fact]
    public void ABoxFallsLandsAndSleeps()
    {
        Floor();
        var box = Box(new Vector3(0, 3, 0));
        Seconds(0.5f);
        // Half a second of free fall is 9.81 * 0.5 * 0.5 / 2 = 1.23 m, so the box is still in the
        // air at 1.77.
        Assert.Equal(3 - 9.81f * 0.125f, box.Position.Y, 0.08f);
        Seconds(3);
        Assert.Equal(0.5f, box.Position.Y, 0.02f);
        Assert.True(box.Asleep);
        Assert.Equal(box.Node.Position, box.Position);
    }

    /// <summary>Whatever is done to a sleeper or to what he lies on, he must feel it.</summary>
    [Fact]
    public void ASleeperWakesWhenAnythingChangesForHim()
    {
        // far below, for whoever falls
        Floor().Node.Position = new Vector3(0, -12, 0);
        var lift = Box(new Vector3(0, -0.5f, 0));
        // Kinematic, so that the lift carries the box without falling itself; its top starts at 0.
        lift.Kinematic = true;
        var surface = lift.Node.Get<BoxCollider>()!;
        surface.Size = new Vector3(5, 1, 5);
        var box = Box(new Vector3(0, 0.6f, 0));
        // The rows run in order on the same two bodies, each starting where the last one ended.
        // The rising lift has its top at 0.1 and the box at 0.6; thinned to 0.6 m the top is at
        // -0.1 and the box at 0.4; with the lift at -3 the box rests at -2.2, and at -5 it rests
        // at -4.2. Moving or inserting a row changes the limits of those after it.
        foreach (var (what, change, feels) in new (string, Action, Func<bool>)[]
        {
            ("a speed", () => box.Velocity = new Vector3(0, 3, 0), () => box.Position.Y > 0.6f),
            ("a push", () => box.AddForce(new Vector3(0, 30, 0), Push.Impulse), () => box.Position.Y > 0.6f),
            ("a move by code", () => box.Node.Position += new Vector3(0, 2, 0), () => box.Position.Y < 2.4f),
            ("a teleport", () => box.Teleport(new Vector3(0, 2, 0), Quaternion.Identity), () => box.Position.Y < 1.9f),
            ("a floor that rises", () => lift.MoveTo(new Vector3(0, -0.4f, 0), Quaternion.Identity), () => box.Position.Y > 0.55f),
            ("a floor that grows thinner", () => surface.Size = new Vector3(5, 0.6f, 5), () => box.Position.Y < 0.45f),
            ("a floor that code takes away", () => lift.Node.Position = new Vector3(0, -3, 0), () => box.Position.Y < 0.2f),
            ("a floor that goes while he is put to sleep", () =>
            {
                box.Sleep();
                // Comes with no step after the Sleep call, so falling asleep must not hide the
                // loss of the floor.
                lift.Teleport(new Vector3(0, -5, 0), Quaternion.Identity);
            }, () => box.Position.Y < -2.3f),
            ("a floor that lets him through", () => surface.PassesThrough = 1, () => box.Position.Y < -4.3f),
            ("a floor that comes back", () =>
            {
                surface.PassesThrough = 0;
                // The box has dropped towards the far floor by now. It is set at -4, slightly
                // above its rest at -4.2, and must be held there.
                box.Teleport(lift.Position + Vector3.UnitY, Quaternion.Identity);
            }, () => box.Position.Y > -4.3f),
            ("a floor without a collider", () => surface.Enabled = false, () => box.Position.Y < -4.3f),
            ("a floor that is there again", () =>
            {
                surface.Enabled = true;
                box.Teleport(lift.Position + Vector3.UnitY, Quaternion.Identity);
            }, () => box.Position.Y > -4.3f),
            ("a floor that is switched off", () => lift.Node.Active = false, () => box.Position.Y < -4.3f),
        })
        {
            Seconds(3);
            // A box still awake would react anyway and prove nothing.
            Assert.True(box.Asleep, $"still awake before {what}");
            change();
            // Free fall covers about 0.44 m in this time, enough to pass each limit for a fall.
            Seconds(0.3f);
            Assert.True(feels(), $"slept through {what}: {box.Position}");
        }
    }

    /// <summary>Living legs touch the dead, and so does half of the battle.</summary>
    [Fact]
    public void WhoMovesOnAKinematicBodyKeepsNobodyElseAwake()
    {
        var deck = Box(new Vector3(0, -0.5f, 0));
        deck.Kinematic = true;
        deck.Node.Get<BoxCollider>()!.Size = new Vector3(10, 1, 10);
        var restless = Box(new Vector3(-3, 0.5f, 0));
        var sleeper = Box(new Vector3(3, 0.5f, 0));
        for (var i = 0; i < 100; i++)
        {
            // The sign alternates between -1 and 1, so the kicks cancel out and the box stays
            // restless on the spot.
            restless.AddTorque(new Vector3(0, i % 2 * 2 - 1, 0) * 3, Push.Impulse);
            Frames();
        }
        Assert.False(restless.Asleep);
        Assert.True(sleeper.Asleep);
        // and on a deck that sails away they all come along
        for (var i = 1; i <= 100; i++)
        {
            deck.MoveTo(new Vector3(0, -0.5f, i * 0.04f), Quaternion.Identity);
            Frames();
        }
        // but for the slip until they are as fast
        Assert.Equal(4 - 2 * 2 / (2 * 0.6f * 9.81f), sleeper.Position.Z, 0.05f);
    }

    [Theory]
    [InlineData(40, 0.02f)]
    [InlineData(40, 0.3f)]
    [InlineData(250, 0.1f)]
    public void TheFastAndTheSmallStopAtAThinWall(float speed, float size)
    {
        new Node("wall") { Position = new Vector3(0, 0, 10) }.Add(new BoxCollider { Size = new Vector3(10, 10, 0.05f) });
        for (var i = 0; i < 10; i++)
        {
            // The starts differ in z so that the steps meet the wall at different distances, and
            // in x so that they strike it in different places. At 250 m/s a hundredth of a second
            // covers 2.5 m, fifty times the wall's thickness.
            var ball = new Node("ball") { Position = new Vector3(i * 0.9f - 4, 0, i * 0.37f) };
            ball.Add<SphereCollider>().Radius = size;
            var body = ball.Add(new Body { Continuous = true, Gravity = false });
            body.Velocity = new Vector3(0, 0, speed);
            // At 40 m/s this is 24 m of flight, far more than the way to the wall.
            Seconds(0.6f);
            Assert.True(body.Position.Z < 10, $"came through from {i * 0.37f}");
            // Gone at once, so that the next ball cannot meet this one.
            ball.DestroyNow();
        }
    }

    [Fact]
    public void WhatMayNotTouchPassesThrough()
    {
        var floor = Floor();
        var box = Box(new Vector3(0, 0.6f, 0));
        var own = box.Node.Get<BoxCollider>()!;
        // Three separate ways to switch off the same contact. Each is tested in both directions,
        // as the next round needs the floor to hold again.
        foreach (var (what, pass) in new (string, Action<bool>)[]
        {
            ("a pair", yes => Physics.Ignore(own, floor, yes)),
            ("one collider's layers", yes => own.PassesThrough = yes ? 1u : 0),
            ("a trigger", yes => own.Trigger = yes),
        })
        {
            // The round before left the box falling inside the floor, so both place and speed are
            // reset.
            box.Teleport(new Vector3(0, 0.6f, 0), Quaternion.Identity);
            box.Velocity = Vector3.Zero;
            Seconds(2);
            Assert.Equal(0.5f, box.Position.Y, 0.02f);
            pass(true);
            // A fall of 0.78 m takes the centre from 0.5 to about -0.28.
            Seconds(0.4f);
            Assert.True(box.Position.Y < 0, $"{what}: still held");
            pass(false);
        }
    }

    [Fact]
    public void ContactsTellWhoHowHardAndSinceWhen()
    {
        var floor = Floor();
        var box = Box(new Vector3(0, 3, 0));
        // Lands on the same floor 5 m away; its contacts must not be reported to the first box.
        var other = Box(new Vector3(5, 3, 0));
        var began = 0;
        var still = 0;
        var sum = Vector3.Zero;
        var speed = 0f;
        var up = 0f;
        box.Touching += (in Contact contact) =>
        {
            Assert.Same(floor, contact.Other);
            Assert.Same(box, contact.Own.Body);
            if (contact.Began)
            {
                began++;
                // The speed at the moment of touching, before the floor has stopped the box: the
                // root of 2 * 9.81 * 2.5 is 7 m/s, downwards.
                speed = contact.Velocity.Y;
                up = contact.Points[0].Normal.Y;
            }
            else still++;
            sum += contact.Impulse;
        };
        // The fall takes about 0.71 s, which leaves nearly half a second of lasting contact.
        Seconds(1.2f);
        Assert.Equal(1, began);
        Assert.True(still > 10);
        Assert.Equal(-MathF.Sqrt(2 * 9.81f * 2.5f), speed, 0.4f);
        Assert.True(up > 0.99f);
        // all the weight of that time, as it stands still again
        Assert.Equal(10 * 9.81f * 1.2f, sum.Y, 4f);
    }

    [Fact]
    public void DragTakesItsShareOfTheSpeed()
    {
        var box = Box(Vector3.Zero);
        box.Gravity = false;
        box.Drag = 0.5f;
        box.SpinDrag = 1;
        box.Velocity = new Vector3(10, 0, 0);
        box.Spin = new Vector3(0, 5, 0);
        Seconds(2);
        // Speed decays as exp(-drag * time): 10 becomes 3.68 here, and the spin of 5 becomes 0.68.
        Assert.Equal(10 * MathF.Exp(-1), box.Velocity.X, 0.1f);
        Assert.Equal(5 * MathF.Exp(-2), box.Spin.Y, 0.1f);
    }

    /// <summary>One bad number in one body must not spread to all that touch it.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ABodyPushedByNonsenseStaysWhereItWas(bool kinematic)
    {
        Floor();
        var sick = Box(new Vector3(0, 0.5f, 0));
        // Rests on the sick one, so a NaN that spread through their contact would show in its
        // height.
        var healthy = Box(new Vector3(0, 1.5f, 0));
        sick.Kinematic = kinematic;
        Seconds(1);
        if (kinematic) sick.MoveTo(new Vector3(float.NaN, 0, 0), Quaternion.Identity);
        else sick.AddForce(new Vector3(float.NaN, 0, 0));
        Seconds(1);
        Assert.Equal(0.5f, sick.Position.Y, 0.05f);
        Assert.Equal(1.5f, healthy.Position.Y, 0.05f);
    }

    [Fact]
    public void ASceneLeavesNothingBehind()
    {
        Floor();
        for (var i = 0; i < 20; i++) _ = new Mannequin(new Vector3(i, 0, 0));
        Seconds(0.2f);
        // Each mannequin has 15 bodies and 16 colliders; the floor adds one collider and no body.
        Assert.Equal((300, 321), (Physics.BodyCount, Physics.ColliderCount));
        Scenes.Clear();
        Frames();
        Assert.Equal((0, 0), (Physics.BodyCount, Physics.ColliderCount));
        // the library keeps one body for the world itself
        Assert.Equal((1, 0), (Physics.Solver.RigidBodies.Count, Physics.Solver.RawData.SmallConstraints.Length));
        Assert.False(Physics.Ray(new Vector3(0, 5, 0), -Vector3.UnitY, 20, out _));
    }
}
