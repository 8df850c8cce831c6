using System.Diagnostics;

namespace Lorvex;

/// <summary>What a battle costs its host: a line in the log now and then, for whoever runs a server.</summary>
public static partial class LXNet
{
    const double CostSeconds = 30;

    /// <summary>Of the line to come; 0 when a battle has just begun.</summary>
    static double nextCosts;

    static double sendMs, inputMs, stepsSince;
    static float worstFrame;
    static int framesCounted;

    static void Timed(ref double sum, Action work)
    {
        var began = Stopwatch.GetTimestamp();
        work();
        sum += Stopwatch.GetElapsedTime(began).TotalMilliseconds;
    }

    static void CountCosts()
    {
        framesCounted++;
        worstFrame = MathF.Max(worstFrame, Time.UnscaledDelta);
        if (Time.Unscaled < nextCosts) return;

        var steps = (Time.StepNow - stepsSince) / Time.StepDelta;
        var stepMs = Counters.Take(Counters.Phase.Steps);
        var physics = Counters.Take(Counters.Phase.Physics);
        var update = Counters.Take(Counters.Phase.Frames);
        var late = Counters.Take(Counters.Phase.Lates);
        if (nextCosts > 0)
        {
            var queued = Players.Max(static player => player.Conn?.QBytes) ?? 0;
            Log.Info($"[LX] perf fps={framesCounted / CostSeconds:0} pire={worstFrame * 1000:0}ms "
                + $"joueurs={Players.Count} file={queued / 1024}Ko soldats={LXBrain.All.Count} | par image : "
                + $"envois={Each(sendMs)}ms commandes={Each(inputMs)}ms pas_physique={Each(steps)} corps={LXCorpses.Dead} | "
                + $"fixed={Each(stepMs)}ms physique={Each(physics)}ms update={Each(update)}ms late={Each(late)}ms");
        }
        nextCosts = Time.Unscaled + CostSeconds;
        sendMs = 0;
        inputMs = 0;
        stepsSince = Time.StepNow;
        worstFrame = 0;
        framesCounted = 0;

        string Each(double sum) => $"{sum / framesCounted:0.0}";
    }
}
