using System.Collections;

namespace Lorvex.Platform;

/// <summary>What a task can wait for: it yields one of these, or null for the next frame.</summary>
public abstract class Wait
{
    /// <summary>Asked once a frame, at the place in the frame that <see cref="At"/> names.</summary>
    public abstract bool Over { get; }

    internal virtual Moment At => Moment.Tasks;

    public static Wait Frames(int frames) => new UntilFrame(Time.FrameCount + frames);

    /// <summary>Game time: longer when time stands still.</summary>
    public static Wait Seconds(double seconds) => new UntilGame(Time.Now + seconds);

    public static Wait Unscaled(double seconds) => new UntilUnscaled(Time.Unscaled + seconds);
    public static Wait Real(double seconds) => new UntilReal(Time.Real + seconds);
    public static Wait Until(Func<bool> fits) => new UntilTrue(fits);

    /// <summary>After cameras and GUI are drawn: pictures of the finished screen are taken here.</summary>
    public static readonly Wait EndOfFrame = new Passing(Moment.EndOfFrame);

    /// <summary>Work on another thread; what it throws is logged when it is waited for.</summary>
    public static Wait Work(Action work) => new Working(work);

    internal enum Moment { Tasks, EndOfFrame }

    sealed class UntilFrame(int frame) : Wait { public override bool Over => Time.FrameCount >= frame; }
    sealed class UntilGame(double at) : Wait { public override bool Over => Time.Now >= at; }
    sealed class UntilUnscaled(double at) : Wait { public override bool Over => Time.Unscaled >= at; }
    sealed class UntilReal(double at) : Wait { public override bool Over => Time.Real >= at; }
    sealed class UntilTrue(Func<bool> fits) : Wait { public override bool Over => fits(); }

    sealed class Passing(Moment at) : Wait
    {
        public override bool Over => true;
        internal override Moment At => at;
    }

    sealed class Working(Action work) : Wait
    {
        // not on those that all share: they may be reading pictures for half a second
        readonly Task task = Workers.Run(work);

        public override bool Over
        {
            get
            {
                if (Time.Exact) Task.WaitAny(task);
                else if (!task.IsCompleted) return false;
                if (task.Exception != null) Log.Exception(task.Exception.InnerException ?? task.Exception, "background work");
                return true;
            }
        }
    }
}

/// <summary>A task under way; others can wait for it.</summary>
public sealed class Routine : Wait
{
    readonly Stack<IEnumerator> calls = new();
    internal readonly Component? Owner;
    Wait? waiting;
    int wentOn;
    bool running;

    internal Routine(Component? owner, IEnumerator steps)
    {
        Owner = owner;
        calls.Push(steps);
    }

    public bool Done { get; private set; }
    public override bool Over => Done;

    public void Stop()
    {
        if (Done) return;
        Done = true;
        if (!running) Close();
    }

    void Close()
    {
        while (calls.TryPop(out var steps))
            if (steps is IDisposable open)
                Guard.Call(open.Dispose, "end of a task");
    }

    /// <summary>Is there anything to wait for but the next call? What can't even be asked ends the task.</summary>
    internal bool Waits
    {
        get
        {
            try
            {
                return waiting is { Over: false };
            }
            catch (Exception error)
            {
                Log.Exception(error, $"task of {Owner}");
                Stop();
                return false;
            }
        }
    }

    internal Moment Place => waiting?.At ?? Moment.Tasks;

    /// <summary>It waits for the next frame, and this is still the one in which it said so.</summary>
    internal bool Rests => waiting == null && wentOn == Time.FrameCount;

    /// <summary>Goes on to the next wait, if the present one is over. Yielding an enumerator runs it to its end first.</summary>
    internal void Resume()
    {
        if (Waits) return;
        waiting = null;
        wentOn = Time.FrameCount;
        while (!Done)
        {
            var steps = calls.Peek();
            var more = false;
            running = true;
            using var piece = Delays.Of(steps);
            try
            {
                more = steps.MoveNext();
            }
            catch (Exception error)
            {
                Log.Exception(error, $"task of {Owner}");
                Done = true;
            }
            running = false;
            if (Done)
            {
                // one that stops itself tidies up only now: it has come to its next wait
                Close();
                return;
            }
            if (!more)
            {
                calls.Pop();
                (steps as IDisposable)?.Dispose();
                if (calls.Count == 0) Done = true;
                continue;
            }
            switch (steps.Current)
            {
                case IEnumerator inner:
                    calls.Push(inner);
                    continue;
                case Wait wait:
                    waiting = wait;
                    return;
                default:
                    return;
            }
        }
    }
}

/// <summary>All tasks, resumed once a frame in the order they began.</summary>
public static class Routines
{
    static readonly List<Routine> running = [];

    /// <summary>Without a component: lives until it is done.</summary>
    public static Routine Run(IEnumerator steps) => Run(null, steps);

    internal static Routine Run(Component? owner, IEnumerator steps)
    {
        var routine = new Routine(owner, steps);
        running.Add(routine);
        routine.Resume();
        return routine;
    }

    internal static void StopAll(Component owner)
    {
        // what a task does at its end may begin others
        for (var i = 0; i < running.Count; i++)
            if (running[i].Owner == owner)
                running[i].Stop();
    }

    internal static void Resume(Wait.Moment moment)
    {
        // those that begin meanwhile have had their first part already
        var count = running.Count;
        for (var i = 0; i < count; i++)
        {
            var routine = running[i];
            if (routine.Done || routine.Place != moment || routine.Rests) continue;
            if (routine.Owner is { Dead: true }) routine.Stop();
            else routine.Resume();
        }
        if (moment == Wait.Moment.EndOfFrame) running.RemoveAll(static routine => routine.Done);
    }
}
