/*
 * Checks how joints hold simulated bodies together: under muscles and limits, when bodies turn
 * kinematic, leave the world or are destroyed. A test builds loose bodies with Part or a whole
 * jointed Mannequin, then lets Frames or Seconds run the world before it measures. Several tests
 * keep the worst speed or gap of a whole run instead of the last one, so that a short jerk counts
 * too. Bodies that must hold still or follow a path are kinematic; the others are left to joints,
 * gravity and pushes.
 */
namespace Lorvex.Tests;

public class JointTests : InWorld
{
    /// <summary>
    /// The node gets no parent, so the position is in world space. The size is that of the whole
    /// box: an arm at height 2 that is 0.3 high ends at 1.85.
    /// </summary>
    static Body Part(string name, Vector3 at, float mass, Vector3 size, bool kinematic = false)
    {
        var node = new Node(name) { Position = at };
        node.Add<BoxCollider>().Size = size;
        var body = node.Add(new Body { Mass = mass, Kinematic = kinematic });
        return body;
    }

    static void Floor() => BodyTests.Floor();

    /// <summary>Torques from outside would explode here: the spring alone turns the hand around a thousand times a second.</summary>
    [Theory]
    [InlineData(50, 9, 20)]
    [InlineData(5000, 90, 500)]
    [InlineData(1e6, 0, 1e6)]
    [InlineData(1e6, 1e4, 1e6)]
    public void AHandOfHalfAKiloNeitherShakesNorExplodesOnAStrongMuscle(float spring, float damper, float strongest)
    {
        var arm = Part("arm", new Vector3(0, 2, 0), 1.4f, new Vector3(0.1f, 0.3f, 0.1f), kinematic: true);
        var hand = Part("hand", new Vector3(0, 1.76f, 0), 0.5f, new Vector3(0.085f, 0.17f, 0.05f));
        var wrist = hand.Node.Add<Joint>();
        wrist.Connect(arm, new Vector3(0, 1.85f, 0));
        wrist.Turning = Freedom.Free;
        wrist.Muscle = new Muscle(spring, damper, strongest);
        var wanted = Rotations.Euler(60, 20, -10);
        wrist.Pose = wanted;

        // Without a damper the muscle itself takes nothing out of the swing, so that row gets four
        // times as long to settle.
        Seconds(damper > 0 ? 1.5f : 6);
        var most = 0f;
        var farthest = 0f;
        // The worst of fifty frames counts, so a hand that just swings through the wanted pose
        // can't pass. MathF.Max hands a NaN on, and a NaN fails both comparisons below.
        for (var i = 0; i < 50; i++)
        {
            Frames();
            most = MathF.Max(most, hand.Spin.Length());
            farthest = MathF.Max(farthest, Rotations.Angle(hand.Rotation, wanted));
        }
        Assert.True(most < 0.05f, $"still turns at {most} radians a second");
        Assert.True(farthest < 2, $"{farthest} degrees off");
        Assert.True(Vector3.Distance(wrist.WorldAnchor, wrist.WorldToAnchor) < 0.001f);
    }

    /// <summary>One bad push must not pull for ever.</summary>
    [Fact]
    public void WhatHangsOnASlingFollowsAgainAfterNonsense()
    {
        var chest = Part("chest", new Vector3(0, 3, 0), 10, new Vector3(0.3f, 0.4f, 0.2f), kinematic: true);
        var rifle = Part("rifle", new Vector3(0, 2, 0.3f), 3, new Vector3(0.06f, 0.14f, 0.9f));
        var sling = rifle.Node.Add<Joint>();
        sling.Connect(chest, rifle.Position);
        // Moves the far anchor from the rifle to the chest's own centre, so the reach counts from
        // centre to centre. The rifle starts about 1.04 m away, beyond the 0.6 m allowed, and is
        // pulled from the beginning.
        sling.ToAnchor = Vector3.Zero;
        sling.LimitReach(0.6f, 900, 90);
        sling.Turning = Freedom.Free;
        Seconds(1);
        rifle.AddForce(new Vector3(float.NaN, 0, 0));
        Frames(5);
        chest.MoveTo(new Vector3(1.5f, 3, 0), Quaternion.Identity);
        Seconds(3);
        // The weight draws the spring out by 3 * 9.81 / 900 = 0.03 m, so a rifle that follows
        // hangs about 0.63 m away. One left behind would be some 1.6 m off, and a NaN position
        // fails the comparison too.
        Assert.True((rifle.Position - chest.Position).Length() < 1, $"it stayed at {rifle.Position}");
    }

    [Fact]
    public void PartsThatChangeBetweenKinematicAndDynamicStayTogether()
    {
        Floor();
        var man = new Mannequin(Vector3.Zero);
        var random = new Random(3);
        var widest = 0f;
        var fastest = 0f;
        for (var change = 0; change < 100; change++)
        {
            // Each part but the first flips with a chance of one in three. The pelvis is then set
            // by the round: kinematic in even rounds, dynamic in odd ones. The fixed seed makes a
            // failure repeatable.
            foreach (var part in man.Parts.AsSpan(1))
                if (random.Next(3) == 0)
                    part.Kinematic = !part.Kinematic;
            man.Pelvis.Kinematic = change % 2 == 0;
            Frames(2);
            widest = MathF.Max(widest, man.WidestGap);
            fastest = MathF.Max(fastest, man.Parts.Max(part => part.Velocity.Length()));
        }
        Assert.True(widest < 0.01f, $"a joint opened {widest} m");
        Assert.True(fastest < 1, $"a part jumped at {fastest} m/s");
        Assert.True(man.Parts[2].Position.Y > 1.5f, "he doesn't stand any more");
    }

    [Fact]
    public void MuscledArmsFollowABodyThatCodeMoves()
    {
        var man = new Mannequin(Vector3.Zero);
        // Targets are counted from these first positions and not from where a part is now, so no
        // error adds up: the last step asks for 100 * 0.06 = 6 m.
        var start = man.Parts.Select(part => part.Position).ToArray();
        // trunk, head and legs walk on rails, the arms hang on muscles
        bool Arm(int part) => part is >= 3 and <= 5 or >= 9 and <= 11;
        for (var i = 0; i < man.Parts.Length; i++) man.Parts[i].Kinematic = !Arm(i);
        var widest = 0f;
        for (var step = 1; step <= 100; step++)
        {
            for (var i = 0; i < man.Parts.Length; i++)
                if (!Arm(i))
                    man.Parts[i].MoveTo(start[i] + new Vector3(0, 0, step * 0.06f), Quaternion.Identity);
            Frames();
            // the first step is a jerk from nothing to three metres a second
            if (step > 10) widest = MathF.Max(widest, man.WidestGap);
        }
        Assert.Equal(6, man.Pelvis.Position.Z, 0.0001f);
        Assert.True(widest < 0.001f, $"a joint opened {widest} m");
        // Only joints and muscles bring the hands along, so they may lag by 0.1 m, while the
        // pelvis on its rails must arrive to a tenth of a millimetre.
        foreach (var hand in new[] { 5, 11 })
            Assert.True(Vector3.Distance(man.Parts[hand].Position, start[hand] + new Vector3(0, 0, 6)) < 0.1f);
    }

    [Theory]
    [InlineData(-140, 0, -1, 140)]
    [InlineData(0, 140, 1, 140)]
    [InlineData(-20, 35, 1, 35)]
    public void AJointTurnsAsFarAsItMay(float low, float high, float push, float stopsAt)
    {
        var upper = Part("upper", new Vector3(0, 2, 0), 5, new Vector3(0.1f, 0.4f, 0.1f), kinematic: true);
        var lower = Part("lower", new Vector3(0, 1.6f, 0), 3, new Vector3(0.1f, 0.4f, 0.1f));
        // Without gravity the torque alone decides which stop is reached.
        lower.Gravity = false;
        var joint = lower.Node.Add<Joint>();
        joint.Connect(upper, new Vector3(0, 1.8f, 0));
        joint.LimitTurn(low, high);
        joint.LimitSwing(0);
        joint.LimitTilt(0);
        for (var i = 0; i < 150; i++)
        {
            // X drives the turn that is allowed, while Y and Z strain the two locked ways of
            // bending. The torque is given anew before each frame, so the part is still pressed
            // against its stop when it is measured.
            lower.AddTorque(new Vector3(push * 10, 3, 3));
            Frames();
        }
        var (swing, twist) = lower.Rotation.Split(Vector3.UnitX);
        // The angle has no sign, so a turn to -140 degrees reads as 140 here. Which way it went is
        // told by the position at the end.
        Assert.Equal(stopsAt, Rotations.Angle(twist, Quaternion.Identity), 1.5f);
        Assert.True(Rotations.Angle(swing, Quaternion.Identity) < 1.5f, "it bends where it is locked");
        // positive pitch takes the lower end of a hanging part back
        Assert.Equal(push < 0, lower.Position.Z > 0);
    }

    [Fact]
    public void ABodyLeavesTheWorldAndComesBackAsItWas()
    {
        Floor();
        var man = new Mannequin(Vector3.Zero);
        Seconds(1);
        man.Root.Active = false;
        Seconds(0.5f);
        // Moved while it is out of the world, so the bodies must take up the new place when they
        // return, not the one they left at X = 0.
        man.Root.Position = new Vector3(30, 0, 0);
        man.Root.Active = true;
        Seconds(2);
        Assert.Equal(30, man.Pelvis.Position.X, 0.05f);
        Assert.Equal(0.99f, man.Pelvis.Position.Y, 0.03f);
        Assert.True(man.WidestGap < 0.001f);
    }

    /// <summary>Five of them: now and then a limp arm is flung far by chance, but not most men's.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void MenWhoAreDraggedAgainstAWallStayWholeAndBeforeIt(bool onRope)
    {
        Floor();
        new Node("wall") { Position = new Vector3(3, 2, 0) }.Add<BoxCollider>().Size = new Vector3(0.4f, 4, 20);
        var men = Array.ConvertAll([-6, -3, 0, 3, 6], static z => new Mannequin(new Vector3(0, 0, z)));
        foreach (var joint in men.SelectMany(static man => man.Joints)) joint.Muscle = Muscle.Limp;
        Seconds(2);
        var hands = Array.ConvertAll(men, man =>
        {
            var hand = Part("hand", man.Chest.Position + new Vector3(0, 0.3f, 0), 1, new Vector3(0.01f), kinematic: true);
            var grip = man.Chest.Node.Add<Joint>();
            grip.Connect(hand, hand.Position);
            grip.Turning = Freedom.Free;
            if (onRope) grip.LimitReach(0.4f);
            return hand;
        });
        var fastest = new float[men.Length];
        // The wall reaches from X = 2.8 to 3.2 and the hands go on to 4. At 0.03 m a frame they
        // need about 130 frames from X = 0, and for the rest they keep pulling at chests that the
        // wall holds back.
        for (var i = 0; i < 300; i++)
        {
            // on and on, a metre beyond the wall
            foreach (var hand in hands) hand.MoveTo(hand.Position with { X = MathF.Min(hand.Position.X + 0.03f, 4) }, Quaternion.Identity);
            Frames();
            for (var man = 0; man < men.Length; man++)
                fastest[man] = MathF.Max(fastest[man], men[man].Parts.Max(static part => part.Velocity.Length()));
        }
        // Takes the middle of the sorted speeds, the third of five, so two men may have a part
        // that flies faster.
        Assert.True(fastest.Order().ElementAt(men.Length / 2) < 30, $"parts fly at {string.Join(", ", fastest)} m/s");
        Assert.All(men, static man => Assert.True(man.Chest.Position.X < 3, $"pulled through the wall to {man.Chest.Position}"));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(0.001f)]
    [InlineData(0.1f)]
    public void ALimbThatIsScaledAwayDoesntTearABodyApart(float scale)
    {
        Floor();
        var man = new Mannequin(Vector3.Zero);
        Frames(5);
        foreach (var joint in man.Joints) joint.Muscle = Muscle.Limp;
        // Parts 4, 7, 10 and so on shrink in the middle of the run while their joints stay
        // connected. Scale 0 leaves them no extent at all.
        for (var i = 4; i < man.Parts.Length; i += 3) man.Parts[i].Node.LocalScale = new Vector3(scale);
        var fastest = 0f;
        for (var i = 0; i < 200; i++)
        {
            Frames();
            fastest = MathF.Max(fastest, man.Parts.Max(part => part.Velocity.Length()));
        }
        Assert.True(fastest < 20, $"a part flies at {fastest} m/s");
        Assert.True(man.WidestGap < 0.01f, $"a joint is open by {man.WidestGap} m");
    }

    /// <summary>A hand lets go of one thing and takes another; what it held last may be destroyed.</summary>
    [Fact]
    public void AJointHoldsToTheLastItWasGivenAndThenToNothing()
    {
        var (first, last) = (Part("first", new Vector3(20, 5, 0), 1, Vector3.One, kinematic: true),
            Part("last", new Vector3(20, 5, 3), 1, Vector3.One, kinematic: true));
        var node = new Node("load") { Position = new Vector3(20, 3, 0) };
        // whichever of the two a node is given first
        var joint = node.Add<Joint>();
        var load = node.Add<Body>();
        joint.Connect(first, new Vector3(20, 4, 0));
        // Both connections use the same anchor, so the load's height can't tell which body holds
        // it. Destroying the first one does.
        joint.Connect(last, new Vector3(20, 4, 0));
        first.Node.Destroy();
        Seconds(0.5f);
        Assert.Equal(3, load.Position.Y, 0.1f);

        last.Node.Destroy();
        Frames();
        // Off and on again, the body enters the world with a joint whose partner is gone. Half a
        // second of free fall is about 1.2 m, from 3 to 1.8, clearly below the 2.5 asked for.
        load.Enabled = false;
        load.Enabled = true;
        Seconds(0.5f);
        Assert.Equal(20, load.Position.X, 0.1f);
        Assert.True(load.Position.Y < 2.5f, $"hangs on {load.Position}");
    }

    [Fact]
    public void ASlingHoldsAtItsLength()
    {
        var chest = Part("chest", new Vector3(0, 3, 0), 20, new Vector3(0.4f), kinematic: true);
        var rifle = Part("rifle", new Vector3(0, 2.9f, 1), 3.5f, new Vector3(0.05f, 0.2f, 0.9f));
        var sling = rifle.Node.Add<Joint>();
        sling.Connect(chest, new Vector3(0, 3, 0));
        sling.Anchor = Vector3.Zero;
        sling.LimitReach(0.6f, 900, 25);
        sling.Turning = Freedom.Free;
        // The rifle starts a metre to the side and must stop swinging before its height means
        // anything. It comes to rest at 3 - 0.6 - 0.038 = 2.362.
        Seconds(12);
        // hangs below, the spring drawn out by the weight
        Assert.Equal(3 - 0.6f - 3.5f * 9.81f / 900, rifle.Position.Y, 0.02f);
    }
}
