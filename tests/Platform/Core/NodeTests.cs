using System.Collections;
using System.Runtime.CompilerServices;

namespace Lorvex.Tests;

public sealed class NodeTests : InWorld
{
    sealed class Part : Component
    {
        public Node? Target;
        public Part? Partner;
        public List<Part> Friends = [];
        public Dictionary<Part, int> Wounds = [];
        public readonly Random Chance = new();
        public int Wakes;
        public int Ends;
        protected override void Wake() => Wakes++;
        protected override void Destroyed() => Ends++;
    }

    [Fact]
    public void WorldAndLocalPosesAgreeWhateverIsWrittenAndInWhateverOrder()
    {
        var random = new Random(7);
        Vector3 Point() => new Vector3(random.NextSingle(), random.NextSingle(), random.NextSingle()) * 4;
        Quaternion Turn() => Quaternion.Normalize(new Quaternion(Point() - Vector3.One, 1));

        var nodes = new List<Node> { new() };
        for (var i = 0; i < 40; i++) nodes.Add(new Node("", nodes[random.Next(nodes.Count)]));
        for (var i = 0; i < 2000; i++)
        {
            var node = nodes[random.Next(nodes.Count)];
            var (position, rotation) = (Point(), Turn());
            switch (random.Next(4))
            {
                case 0: node.SetLocalPose(position, rotation); break;
                case 1: node.SetPose(position, rotation); break;
                case 2: node.Position = position; break;
                default: node.Rotation = rotation; break;
            }
            var other = nodes[random.Next(nodes.Count)];
            var expected = Vector3.Zero;
            for (var above = other; above != null; above = above.Parent)
                expected = Vector3.Transform(expected, above.LocalRotation) + above.LocalPosition;
            Assert.True(Vector3.Distance(expected, other.Position) < 0.001f);
        }
    }

    [Fact]
    public void TurningOnForHoursDoesNotChangeTheSize()
    {
        var wheel = new Node();
        var turn = Rotations.Euler(0, 1, 0.3f);
        var held = new Node("", new Node { Rotation = Rotations.Euler(13, 57, 21) });
        for (var i = 0; i < 1_000_000; i++)
        {
            wheel.LocalRotation *= turn;
            held.Rotation = held.Rotation;
        }
        Assert.Equal(1, Vector3.Distance(wheel.PointToWorld(Vector3.UnitX), wheel.Position), 4);
        Assert.Equal(1, Vector3.Distance(held.PointToWorld(Vector3.UnitX), held.Position), 4);
    }

    sealed class Leaver : Component
    {
        protected override void Wake() => Node.Parent = null;
    }

    [Fact]
    public void WhoLeavesWhileHeWakesLeavesNobodyAsleep()
    {
        var parent = new Node("", active: false);
        var parts = new List<Part>();
        for (var i = 0; i < 3; i++)
        {
            new Node("", parent).Add<Leaver>();
            parts.Add(new Node("", parent).Add<Part>());
        }
        parent.Active = true;
        Assert.All(parts, part => Assert.Equal((1, true), (part.Wakes, part.On)));
    }

    [Fact]
    public void HangingElsewhereKeepsTheWorldPose()
    {
        var scaled = new Node { LocalScale = new Vector3(2), Position = Vector3.One };
        var child = new Node { Position = new Vector3(5, 0, 1), Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, 1) };
        child.Parent = scaled;
        Assert.True(Vector3.Distance(new Vector3(5, 0, 1), child.Position) < 1e-5f);
        Assert.Equal(0.5f, child.LocalScale.X, 5);
        child.Parent = null;
        Assert.Equal(1, child.LocalScale.X, 5);
        Assert.Throws<InvalidOperationException>(() => child.Parent = new Node("", child));
    }

    [Fact]
    public void DestroyedReadsAsNoneAtOnceAndIsFreedAtTheEndOfTheFrame()
    {
        var parent = new Node("parent");
        var below = new Node("below", parent).Add<Part>();
        parent.Destroy();
        Assert.False(below || below.On);
        Assert.Null(parent.Child("below"));
        Assert.Equal(0, World.All<Part>().Count);
        Assert.Equal(0, below.Ends);
        Frames();
        Assert.Equal(1, below.Ends);
        parent.DestroyNow();
        Assert.Equal(1, below.Ends);
    }

    sealed class LastWill : Component
    {
        public Action? Says;
        protected override void Destroyed() => Says?.Invoke();
    }

    [Fact]
    public void TheDyingCanNeitherSaveTheirOwnNorKeepNewcomers()
    {
        var soldier = new Node("soldier");
        var things = Enumerable.Range(0, 5).Select(i => new Node($"{i}", soldier)).ToList();
        Node? late = null;
        things[4].Add<LastWill>().Says = () =>
        {
            foreach (var thing in things) thing.Parent = null;
            late = new Node("late", soldier);
        };
        soldier.Destroy();
        var hung = new Node("hung on a dead one", soldier);
        var laidDown = new Node("laid down") { Parent = soldier };
        Frames(2);
        Assert.False(late || hung || laidDown);
        Assert.Empty(Scenes.Current.Roots);
    }

    sealed class Busy : Component
    {
        protected override void Step() { }
        protected override void Frame() { }
        protected override void Late() { }
        protected override void DrawGui() { }
    }

    /// <summary>A battle lasts for hours.</summary>
    [Fact]
    public void ThoseWhoCameAndWentAreForgotten()
    {
        World.All<Busy>();
        var gone = Enumerable.Range(0, 300).Select(_ => Passing()).ToList();
        GC.Collect();
        Assert.InRange(gone.Count(part => part.IsAlive), 0, 50);

        [MethodImpl(MethodImplOptions.NoInlining)]
        static WeakReference Passing()
        {
            var part = new Node().Add<Busy>();
            part.Node.Destroy();
            Frames();
            return new WeakReference(part);
        }
    }

    sealed class Sleeper : Component
    {
        protected override void Start() { }
    }

    [Fact]
    public void FramesInWhichNothingHappensMakeNoGarbage()
    {
        for (var i = 0; i < 10; i++) new Node().Add<Sleeper>().Enabled = i % 2 == 0;
        Routines.Run(Waiting());
        Frames(200);
        var before = GC.GetAllocatedBytesForCurrentThread();
        Frames(100);
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());

        static IEnumerator Waiting()
        {
            while (true) yield return null;
        }
    }

    [Fact]
    public void CopiesPointIntoThemselvesAndShareTheRest()
    {
        var outside = new Node("outside");
        var original = new Node("gun", active: false);
        var bolt = new Node("bolt", original).Add<Part>();
        var body = original.Add(new Part { Partner = bolt, Target = outside });
        bolt.Target = original;
        body.Friends.Add(bolt);
        body.Wounds[bolt] = 3;

        var copy = original.Copy(active: true);
        var newBody = copy.Get<Part>()!;
        var newBolt = copy.Child("bolt")!.Get<Part>()!;
        Assert.Same(newBolt, newBody.Partner);
        // what a component made for itself is no one else's
        Assert.NotSame(body.Chance, newBody.Chance);
        Assert.Same(newBolt, newBody.Friends[0]);
        newBody.Wounds[newBolt]++;
        Assert.Equal((3, 4), (body.Wounds[bolt], newBody.Wounds[newBolt]));
        Assert.Same(copy, newBolt.Target);
        Assert.Same(outside, newBody.Target);
        Assert.Same(bolt, body.Friends[0]);
        Assert.Equal((0, 1), (body.Wakes, newBody.Wakes));
    }

    [Fact]
    public void NumbersAreUniqueAndMixedInTheirLowBits()
    {
        var ids = Enumerable.Range(0, 4096).Select(_ => new Node().Id).ToList();
        Assert.Equal(ids.Count, ids.Distinct().Count());
        // eight even drawers: none is left nearly empty or overfull
        Assert.All(ids.GroupBy(id => id & 7), drawer => Assert.InRange(drawer.Count(), 400, 620));
    }
}
