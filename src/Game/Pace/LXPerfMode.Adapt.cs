namespace Lorvex;

/// <summary>Measures what the machine really holds, and gives it what it can hold. Phones also tell how hot they are.</summary>
public sealed partial class LXPerfMode
{
    /// <summary>Frames of the last seconds.</summary>
    readonly float[] ring = new float[240], sorted = new float[240];

    int ringN, ringI, ftN;
    double cpuAcc, gpuAcc;

    /// <summary>Frames a second, and those of the slowest hundredth.</summary>
    public static float FpsAvg { get; private set; } = 60;

    public static float Fps1Low { get; private set; } = 60;

    /// <summary>Milliseconds of a frame on either side, -1 where nobody measures them.</summary>
    public static float CpuMs { get; private set; } = -1;

    public static float GpuMs { get; private set; } = -1;

    void Sample(float seconds)
    {
        if (seconds is <= 0 or >= 1) return;
        ring[ringI] = seconds;
        ringI = (ringI + 1) % ring.Length;
        ringN = Math.Min(ringN + 1, ring.Length);
        if (Engine.Headless || Counters.FrameMilliseconds <= 0) return;
        cpuAcc += Counters.FrameMilliseconds;
        gpuAcc += Counters.GpuMilliseconds;
        ftN++;
    }

    void Stats()
    {
        if (ringN == 0) return;
        var frames = sorted.AsSpan(0, ringN);
        ring.AsSpan(0, ringN).CopyTo(frames);
        frames.Sort();
        var slowest = frames[^Math.Max(1, ringN / 100)..];
        FpsAvg = ringN / MathF.Max(Sum(frames), 0.001f);
        Fps1Low = slowest.Length / MathF.Max(Sum(slowest), 0.001f);
        if (ftN > 0)
        {
            CpuMs = (float)(cpuAcc / ftN);
            GpuMs = gpuAcc > 0 ? (float)(gpuAcc / ftN) : -1;
        }
        cpuAcc = 0;
        gpuAcc = 0;
        ftN = 0;

        static float Sum(ReadOnlySpan<float> values)
        {
            var sum = 0f;
            foreach (var value in values) sum += value;
            return sum;
        }
    }

    // ---- heat ----

    /// <summary>0 cool, 3 so hot that the phone would slow itself down.</summary>
    public static int HeatLevel { get; private set; }

    public static Warmth Warmth { get; private set; } = Warmth.Unknown;

    const float HeatSeconds = 10;
    const float CoolSeconds = 60;

    float coolFor;

    /// <summary>Others cool themselves.</summary>
    void WatchHeat()
    {
        if (!Device.Mobile) return;
        Warmth = Device.Warmth;
        if (ThermalGuard) Heat(Warmth);
    }

    /// <summary>It gets hot at once, and cool again step by step.</summary>
    internal void Heat(Warmth read)
    {
        var level = read switch
        {
            { Status: < 0, Headroom: < 0, Battery: > 0 } => read.Battery >= 47 ? 2 : read.Battery >= 43.5f ? 1 : 0,
            { Status: >= 4 } => 3,
            { Status: 3 } or { Headroom: >= 1 } => 2,
            { Status: 2 } or { Headroom: >= 0.85f } => 1,
            _ => 0,
        };
        if (level >= HeatLevel) coolFor = 0;
        if (level > HeatLevel)
        {
            HeatLevel = level;
            Changed($"téléphone chaud (niveau {level}, état {read.Status}, marge {read.Headroom:0.00}, batterie {read.Battery:0.0} °C)");
        }
        else if (level < HeatLevel && (coolFor += HeatSeconds) >= CoolSeconds)
        {
            coolFor = 0;
            HeatLevel--;
            Changed($"téléphone refroidi (niveau {HeatLevel})");
        }
    }

    // ---- frame rate ----

    /// <summary>Seconds after a change in which nothing is judged.</summary>
    const double Grace = 8;

    // Seconds for which frames must be slow before a tier is given up, and quick before one is taken back.
    const int SlowSeconds = 15;
    const int FastSeconds = 180;

    const float LeastPixels = 0.7f;

    /// <summary>Share of the pixels that a phone draws for a while.</summary>
    static float dynK = 1;

    /// <summary>Frames a second that a phone at its end holds evenly; 0: no such end.</summary>
    static int capFps;

    /// <summary>The phone's quick display was too quick for it.</summary>
    static bool highHzFailed;

    int slowFor, fastFor, gpuSlowFor, gpuFastFor, lowFpsFor, hzFailFor, cpuOkFor;

    /// <summary>Up only once in a run: it never goes back and forth.</summary>
    bool raised;

    /// <summary>A battle is played, and its frames last as long as they do: nobody stops for pictures.</summary>
    static bool Judged => (LXNet.InBattle || LXBattle.Instance is { OnFoot.Soldier: not null })
        && ((Time.LockedRate == 0 && !LXOverrides.Now.ForPictures) || LXOverrides.Now.TestFrame > 0);

    /// <summary>Once a second.</summary>
    internal void Adapt()
    {
        if (!Judged)
        {
            slowFor = fastFor = gpuSlowFor = 0;
            gpuFastFor = lowFpsFor = 0;
            return;
        }
        if (Time.Unscaled - changedAt < Grace) return;
        var target = TargetFps();
        var free = LXPrefs.FrameLimit <= 0;
        var rate = Device.Mobile && !free ? target : Math.Min(target, 60);
        var budget = 1000f / rate;
        var gpuBound = GpuMs <= 0 || GpuMs >= 0.9f * CpuMs;
        if (Device.Mobile && DynamicRes && FewerPixels(rate, budget, gpuBound)) return;
        if (Device.Mobile && free && target > 60)
        {
            hzFailFor = FpsAvg < 0.85f * target ? hzFailFor + 1 : 0;
            if (hzFailFor >= 20)
            {
                highHzFailed = true;
                hzFailFor = 0;
                Changed($"{target} images/s non tenues : 60 pour cette session");
                return;
            }
            if (FpsAvg >= 55) return;
        }
        if (Gfx != Auto) return;

        // slowness counts where fewer pixels wouldn't help
        var pixelsSpent = !DynamicRes || dynK <= LeastPixels + 0.01f;
        slowFor = (pixelsSpent || !gpuBound) && FpsAvg < (Device.Mobile ? 0.8f : 0.62f) * rate ? slowFor + 1 : 0;
        var now = BaseTier();
        if (slowFor >= SlowSeconds && now >= 1)
        {
            slowFor = 0;
            dynK = 1;
            Move(now - 1, $"{FpsAvg:0} images/s");
            return;
        }

        var margin = FpsAvg >= 0.97f * rate && (GpuMs <= 0 || MathF.Max(GpuMs, CpuMs) < 0.7f * budget) && (!DynamicRes || dynK >= 0.99f);
        fastFor = margin && !raised && now < DetectCached && HeatLevel == 0 ? fastFor + 1 : 0;
        if (fastFor >= FastSeconds)
        {
            fastFor = 0;
            raised = true;
            Move(now + 1, "large marge depuis 3 min");
            return;
        }
        if (Device.Mobile && free) Steady(now, pixelsSpent);
    }

    void Move(int to, string why)
    {
        autoTier = to;
        Prefs.SetInt("lx.gfx.auto", to);
        Prefs.Save();
        Changed($"{why} : palier {TierNames[to]}");
    }

    /// <summary>True when the picture got smaller or larger.</summary>
    bool FewerPixels(int rate, float budget, bool gpuBound)
    {
        gpuSlowFor = FpsAvg < 0.9f * rate && gpuBound ? gpuSlowFor + 1 : 0;
        gpuFastFor = GpuMs > 0 ? GpuMs < 0.7f * budget && FpsAvg >= 0.97f * rate ? gpuFastFor + 1 : 0 : FpsAvg >= 0.98f * rate
            ? gpuFastFor + 1 : 0;
        var why = "";
        if (gpuSlowFor >= 6 && dynK > LeastPixels)
        {
            dynK = MathF.Max(dynK - 0.08f, LeastPixels);
            why = $" ({FpsAvg:0} images/s)";
        }
        else if (gpuFastFor >= 20 && dynK < 1) dynK = MathF.Min(dynK + 0.05f, 1);
        else return false;
        Changed($"résolution dynamique {MathF.Round(dynK * 100)} %{why}");
        return true;
    }

    /// <summary>A phone that can't do more runs evenly rather than in leaps.</summary>
    void Steady(int now, bool pixelsSpent)
    {
        const float easyFrame = 13;
        lowFpsFor = now == 0 && pixelsSpent && capFps == 0 && FpsAvg < 45 ? lowFpsFor + 1 : 0;
        if (lowFpsFor >= 30)
        {
            capFps = ScreenHz >= 90 ? 45 : 30;
            lowFpsFor = 0;
            Changed($"téléphone au maximum : cadence stable {capFps} images/s");
        }
        else if (capFps > 0)
        {
            cpuOkFor = CpuMs > 0 && GpuMs > 0 && MathF.Max(CpuMs, GpuMs) < easyFrame ? cpuOkFor + 1 : 0;
            if (cpuOkFor < 60) return;
            capFps = 0;
            cpuOkFor = 0;
            Changed("marge retrouvée : cadence 60");
        }
    }

    static void Changed(string why)
    {
        Reapply();
        Log.Info($"[LX] performance : {why}");
    }
}
