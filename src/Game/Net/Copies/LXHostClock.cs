namespace Lorvex;

/// <summary>
/// The host's clock. On the other machines everything is shown a little behind it, so that what comes late isn't missed.
/// </summary>
public static class LXHostClock
{
    sealed class Memory
    {
        /// <summary>On the host.</summary>
        public double Began;

        /// <summary>On the others: the host's clock minus this machine's, and how late snapshots come.</summary>
        public double Offset = double.NaN;

        /// <summary>What the last corrections of it still lack on screen: nobody jumps because the clock was set.</summary>
        public double Unseen;

        /// <summary>Real time since which only old snapshots come; -1: not so.</summary>
        public double BehindSince = -1;

        public float Lateness;
        public float Delay = FirstDelay;
    }

    static Memory Clock => LXNet.Session.Battle.Own<Memory>();

    // ---- on the host ----

    /// <summary>A battle begins. Its time counts from here, so that it stays exact on a server that runs for weeks.</summary>
    public static void Begin() => Clock.Began = Time.StepNow;

    /// <summary>Seconds of the battle at its last physics step: as of then its soldiers stand.</summary>
    public static float Now => (float)(Time.StepNow - Clock.Began);

    // ---- on the others ----

    // Seconds behind the host: at first, at least and at most; it grows with a bad link faster than it shrinks.
    const float FirstDelay = 0.14f;
    const float ShortestDelay = 0.12f;
    const float LongestDelay = 0.3f;
    const float DelayRise = 0.06f;
    const float DelayFall = 0.015f;

    // On a perfect link, and what each percent of lost snapshots adds.
    const float PlainDelay = 0.11f;
    const float DelayPerLoss = 0.003f;

    /// <summary>Of a correction, in each second: so fast it comes to be seen.</summary>
    const float Spread = 4;

    /// <summary>Seconds; a clock that differs more was set anew.</summary>
    const float Jump = 0.6f;

    /// <summary>Real seconds: what a line held up comes all at once, but a host that halted stays behind.</summary>
    const double HeldUp = 0.5;

    /// <summary>How long ago the host had this time; 0 while his clock isn't known.</summary>
    internal static float Since(float at) => double.IsNaN(Clock.Offset) ? 0 : MathF.Max((float)(Time.Now + Clock.Offset - at), 0);

    /// <summary>Seconds after which nobody is shown any more what happened: a lost line brings all of it at once.</summary>
    const float Moment = 1;

    internal static bool Over(float at) => Since(at) > Moment;

    /// <summary>How far behind the host everything is shown, in seconds.</summary>
    public static float Delay => Clock.Delay;

    /// <summary>On the host's clock, the moment that is shown now.</summary>
    public static float Shown => (float)(Time.Now + Clock.Offset + Clock.Unseen - Clock.Delay);

    /// <summary>A snapshot came from this time. Those that come soonest tell the time best.</summary>
    internal static void Hear(float at)
    {
        var clock = Clock;
        var heard = at - Time.Now;
        if (!(heard < clock.Offset - Jump)) clock.BehindSince = -1;
        else if (clock.BehindSince < 0) clock.BehindSince = Time.Real;
        if (clock.BehindSince >= 0 && Time.Real - clock.BehindSince < HeldUp) return;
        if (!(Math.Abs(heard - clock.Offset) < Jump))
        {
            clock.Offset = heard;
            clock.Unseen = 0;
        }
        else
        {
            var correction = (heard - clock.Offset) * (heard > clock.Offset ? 0.06 : 0.02);
            clock.Offset += correction;
            clock.Unseen -= correction;
        }
        var late = (float)(clock.Offset - heard);
        clock.Lateness += (late - clock.Lateness) * (late > clock.Lateness ? 0.25f : 0.02f);
    }

    /// <summary>Each frame.</summary>
    internal static void Follow()
    {
        var clock = Clock;
        clock.Unseen -= clock.Unseen * Smooth.Share(Spread, Time.Delta);
        var wanted = Math.Clamp(PlainDelay + Math.Clamp(clock.Lateness, 0, 0.2f) + Math.Clamp(LXNet.LossPct, 0, 25) * DelayPerLoss,
            ShortestDelay, LongestDelay);
        clock.Delay = Smooth.Toward(clock.Delay, wanted,
            MathF.Min(Time.UnscaledDelta, 0.1f) * (wanted > clock.Delay ? DelayRise : DelayFall));
    }
}
