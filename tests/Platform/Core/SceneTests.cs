using System.Collections;

namespace Lorvex.Tests;

public sealed class SceneTests : InWorld
{
    sealed class Starter : Component
    {
        public static readonly List<string> Order = [];
        protected override void Start() => Order.Add(Name);
    }

    static void Load(string name)
    {
        Scenes.Load(name);
        Until(static () => !Scenes.Loading);
    }

    [Fact]
    public void NothingOfTheNewSceneStartsBeforeItsLoadWorkIsDone()
    {
        Starter.Order.Clear();
        Scenes.Add("battle", () =>
        {
            new Node("soldier").Add<Starter>();
            Scenes.Work("map", Map());
        });
        Load("battle");
        Frames();
        Assert.Equal(["ground", "soldier", "late comer"], Starter.Order);

        static IEnumerator Map()
        {
            Starter.Order.Add("ground");
            yield return Wait.Frames(3);
            new Node("late comer").Add<Starter>();
        }
    }

    [Fact]
    public void AChangeGivesBackWhatTheSceneMade()
    {
        Mesh? passing = null, kept = null;
        WeakReference? corpse = null;
        Scenes.Add("first", () =>
        {
            passing = new Mesh();
            kept = (Mesh)new Mesh().Keep();
            new Node("survivor").Keep();
            var dead = new Node("lies there for ten minutes");
            dead.DestroyAfter(600);
            corpse = new WeakReference(dead);
        });
        Scenes.Add("second", () => { });
        Load("second");
        var living = Counters.Meshes;
        Load("first");
        Assert.Equal(living + 2, Counters.Meshes);
        Load("second");
        Assert.Equal(living + 1, Counters.Meshes);
        Assert.False(passing);
        Assert.True(kept);
        Assert.Equal("survivor", Assert.Single(Scenes.Kept.Roots).Name);
        Assert.Empty(Scenes.Current.Roots);
        GC.Collect();
        Assert.False(corpse!.IsAlive);
    }

    sealed class Phoenix : Component
    {
        public static int Frames;
        protected override void Frame() => Frames++;
        protected override void Destroyed() => new Node("from the ashes").Add<Phoenix>();
    }

    [Fact]
    public void NothingThatTheOldSceneMakesWhileItGoesReachesTheNewOne()
    {
        Scenes.Add("first", () => new Node("phoenix").Add<Phoenix>());
        Scenes.Add("second", () => { });
        Load("first");
        Load("second");
        Phoenix.Frames = 0;
        Frames(2);
        Assert.Equal((0, 0), (Phoenix.Frames, World.All<Phoenix>(inactive: true).Count));
    }

    [Fact]
    public void TheLastOfSeveralRequestsWins()
    {
        var made = new List<string>();
        foreach (var name in new[] { "a", "b", "c" })
            Scenes.Add(name, () =>
            {
                made.Add(name);
                Scenes.Work(name, Enumerable.Range(0, 3).Select(_ => Wait.Frames(2)).GetEnumerator());
            });
        var first = Scenes.Load("a");
        Frames(2);
        Scenes.Load("b");
        Load("c");
        Assert.True(first.Done);
        Assert.Equal("c", Scenes.Current.Name);
        Assert.Equal(["a", "c"], made);
    }

    sealed class Patient : Component
    {
        public readonly List<int> Frames = [];

        protected override void Frame()
        {
            if (Frames.Count == 0) Run(Wait());
        }

        IEnumerator Wait()
        {
            for (var i = 0; i < 3; i++)
            {
                Frames.Add(Time.FrameCount);
                yield return null;
            }
            yield return Platform.Wait.Until(() => Frames[99] > 0);
        }
    }

    /// <summary>However many there are: these would wait for each other for ever.</summary>
    [Fact]
    public void AllWorkOnOtherThreadsGoesOnAtOnce()
    {
        using var met = new Barrier(12);
        var works = Enumerable.Range(0, 12).Select(_ => Wait.Work(() => met.SignalAndWait())).ToList();
        Until(() => works.TrueForAll(static work => work.Over));
    }

    [Fact]
    public void ATaskThatWaitsForTheNextFrameGetsThatOneAndOneThatCantWaitEndsAlone()
    {
        var patient = new Node().Add<Patient>();
        var other = new Node().Add<Patient>();
        Frames(10);
        Assert.Equal(Enumerable.Range(patient.Frames[0], 3), patient.Frames);
        Assert.Equal(patient.Frames, other.Frames);
    }

    [Theory]
    [InlineData(true), InlineData(false)]
    public void WhatATaskDoesAtItsEndStopsNothingElse(bool atOnce)
    {
        var owner = new Node().Add<Starter>();
        var ended = 0;
        for (var i = 0; i < 3; i++) owner.Run(Story());
        if (atOnce) owner.Node.DestroyNow();
        else owner.Node.Destroy();
        Frames();
        Assert.Equal(3, ended);

        IEnumerator Story()
        {
            try
            {
                while (true) yield return null;
            }
            finally
            {
                ended++;
                Routines.Run(Enumerable.Range(0, 2).GetEnumerator());
                throw new InvalidOperationException("nothing is left to tidy");
            }
        }
    }

    [Theory]
    [InlineData(true), InlineData(false)]
    public void ATaskThatStopsItselfTidiesUpOnceAndLast(bool waitsOnceMore)
    {
        var owner = new Node().Add<Starter>();
        var told = new List<string>();
        owner.Run(Story());
        Frames(3);
        Assert.Equal(["stops", "goes on", "tidies up"], told);

        IEnumerator Story()
        {
            try
            {
                yield return null;
                told.Add("stops");
                owner.StopRoutines();
                told.Add("goes on");
                if (!waitsOnceMore) yield break;
                yield return null;
                told.Add("never");
            }
            finally
            {
                told.Add("tidies up");
            }
        }
    }

    [Fact]
    public void TasksWaitAsToldAndDieWithTheirComponent()
    {
        var owner = new Node().Add<Starter>();
        var told = new List<string>();
        owner.Run(Story());
        Time.Scale = 0;
        Seconds(1);
        Assert.Equal(["begins", "half a second of anyone's time"], told);
        Time.Scale = 1;
        Seconds(0.6f);
        Assert.Equal("half a second of the game", told[^1]);
        owner.Node.Destroy();
        Seconds(1);
        Assert.Equal(3, told.Count);

        IEnumerator Story()
        {
            told.Add("begins");
            yield return Wait.Unscaled(0.5);
            told.Add("half a second of anyone's time");
            yield return Wait.Seconds(0.5);
            told.Add("half a second of the game");
            yield return Inner();
            told.Add("never");
        }

        static IEnumerator Inner()
        {
            yield return Wait.Seconds(0.5);
        }
    }
}
