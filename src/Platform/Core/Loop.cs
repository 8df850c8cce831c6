using System.Collections.Concurrent;

namespace Lorvex.Platform;

/// <summary>One frame, from input to picture.</summary>
public static class Loop
{
    static readonly ConcurrentQueue<Action> posted = new();

    /// <summary>Work from other threads, run at the beginning of the next frame.</summary>
    public static void Post(Action action) => posted.Enqueue(action);

    internal static void RunFrame()
    {
        Time.BeginFrame();
        Input.Update();
        for (var left = posted.Count; left > 0 && posted.TryDequeue(out var action); left--) Guard.Call(action, "posted work");
        using (Delays.Of("scene")) Scenes.Advance();
        World.CondemnDue();

        while (Time.BeginStep())
        {
            Physics.BeginStep();
            World.Starts.StartAll();
            Counters.Timed(Counters.Phase.Steps, static () => World.Steps.CallAll(static component => component.CallStep()));
            using (Delays.Of("physics")) Counters.Timed(Counters.Phase.Physics, static () => Physics.Simulate(Time.StepDelta));
            Time.EndStep();
        }
        Physics.ShowPoses(Time.BetweenSteps);

        World.Starts.StartAll();
        Counters.Timed(Counters.Phase.Frames, static () => World.Frames.CallAll(static component => component.CallFrame()));
        Routines.Resume(Wait.Moment.Tasks);
        World.Starts.StartAll();
        Counters.Timed(Counters.Phase.Lates, static () => World.Lates.CallAll(static component => component.CallLate()));
        Guard.Call(Sound.Update, "sound");

        // nobody sees a window that was put away
        var drawn = !Engine.Headless && Pictures.DrawThisFrame && !Window.Minimised;
        if (!drawn) Rehearsal.End();
        if (drawn) Guard.Call(Renderer.DrawFrame, "drawing");
        if (!Engine.Headless) Guard.Call(Gui.DrawFrame, "screens");
        if (drawn) Guard.Call(Pictures.TakeAsked, "pictures");
        Routines.Resume(Wait.Moment.EndOfFrame);
        if (!Engine.Headless) Guard.Call(ReadBack.Deliver, "pictures");
        using (Delays.Of("burial")) World.BuryDead();
        if (!Engine.Headless) Scenes.Tidy();
        Counters.Await(begins: true);
        using (Delays.Of("driver"))
            if (drawn) Window.Show();
        Time.AwaitCap();
        Counters.Await(begins: false);
        Delays.EndFrame();
    }
}
