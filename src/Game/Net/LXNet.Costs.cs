using System.Diagnostics;

namespace Lorvex;

/// <summary>What a battle costs its host: a line in the log now and then, for whoever runs a server.</summary>
public static partial class LXNet
{
    const double CostSeconds = 30;

    /// <summary>Of the line to come.</summary>
    sealed class Costs
    {
        /// <summary>0 when a battle has just begun.</summary>
        public double Next;

        public double SendMs;
        public double InputMs;
        public double StepsSince;
        public float WorstFrame;
        public int FramesCounted;
    }

    static Costs Spent => Session.Battle.Own<Costs>();

    static void Timed(ref double sum, Action work)
    {
        var began = Stopwatch.GetTimestamp();
        work();
        sum += Stopwatch.GetElapsedTime(began).TotalMilliseconds;
    }

    static void CountCosts()
    {
        Spent.FramesCounted++;
        Spent.WorstFrame = MathF.Max(Spent.WorstFrame, Time.UnscaledDelta);
        if (Time.Unscaled < Spent.Next) return;

        var steps = (Time.StepNow - Spent.StepsSince) / Time.StepDelta;
        var stepMs = Counters.Take(Counters.Phase.Steps);
        var physics = Counters.Take(Counters.Phase.Physics);
        var update = Counters.Take(Counters.Phase.Frames);
        var late = Counters.Take(Counters.Phase.Lates);
        if (Spent.Next > 0)
        {
            var queued = Players.Max(static player => player.Conn?.QBytes) ?? 0;
            Log.Info($"[LX] perf fps={Spent.FramesCounted / CostSeconds:0} pire={Spent.WorstFrame * 1000:0}ms "
                + $"joueurs={Players.Count} file={queued / 1024}Ko soldats={LXBrain.All.Count} | par image : "
                + $"envois={Each(Spent.SendMs)}ms commandes={Each(Spent.InputMs)}ms pas_physique={Each(steps)} corps={LXCorpses.Dead} | "
                + $"fixed={Each(stepMs)}ms physique={Each(physics)}ms update={Each(update)}ms late={Each(late)}ms");
        }
        Spent.Next = Time.Unscaled + CostSeconds;
        Spent.SendMs = 0;
        Spent.InputMs = 0;
        Spent.StepsSince = Time.StepNow;
        Spent.WorstFrame = 0;
        Spent.FramesCounted = 0;

        string Each(double sum) => $"{sum / Spent.FramesCounted:0.0}";
    }
}
