namespace Lorvex;

/// <summary>
/// How much this machine is asked to show. What the player chose, or else the machine's own class, gives one of four tiers;
/// a tier is a row of values (<see cref="G"/>), which the player's switches and a hot phone lower further.
/// </summary>
public sealed partial class LXPerfMode : Component
{
    public const int Auto = 0;
    public const int Ultra = 1;
    public const int Low = 4;
    public const int CustomGfx = 5;

    public static readonly string[] GfxNames = ["Auto", "Ultra", "High", "Medium", "Low", "Custom"];
    public static readonly string[] TierNames = ["LOW", "MEDIUM", "HIGH", "ULTRA"];

    /// <summary>What chance and heat decided in this run.</summary>
    static int gfx = -1, autoTier = -1, tier = -1;

    // ---- what the player chose ----

    /// <summary>One of <see cref="GfxNames"/>. Whoever goes to Custom begins with what he had.</summary>
    public static int Gfx
    {
        get
        {
            if (gfx < 0)
            {
                gfx = Prefs.GetInt("lx.gfx2", -1);
                if (gfx < 0) Prefs.SetInt("lx.gfx2", gfx = OfOlderKeys());
                gfx = Math.Min(gfx, CustomGfx);
            }
            return gfx;
        }
        set
        {
            value = Math.Clamp(value, Auto, CustomGfx);
            if (value == CustomGfx && Gfx != CustomGfx) CopyToCustom();
            gfx = value;
            dynK = 1;
            Prefs.SetInt("lx.gfx2", value);
            Prefs.Save();
            Reapply();
        }
    }

    /// <summary>Versions before this one kept a mode and a flag.</summary>
    static int OfOlderKeys() => Prefs.GetInt("lx.adv") == 1 ? CustomGfx : Math.Clamp(Prefs.GetInt("lx.perf"), 0, 3) switch
    {
        1 => Low,
        2 => 3,
        3 => Device.Mobile ? Ultra : 2,
        _ => Auto,
    };

    public static bool Custom => Gfx == CustomGfx;

    /// <summary>More frames now: fewer pixels, shadows, plants and effects. What matters in a fight stays.</summary>
    public static bool Boost
    {
        get => boost ??= Prefs.GetInt("lx.boost") == 1;
        set
        {
            if (value == Boost) return;
            boost = value;
            SetB("lx.boost", value);
            Log.Info($"[LX] performance : FPS BOOST {(value ? "ON" : "OFF")}");
        }
    }

    static bool? boost;

    public static bool Potato
    {
        get => LXPotato.On;
        set => LXPotato.On = value;
    }

    public static bool DynamicRes
    {
        get => Device.Mobile && Prefs.GetInt("lx.dynres", 1) == 1;
        set
        {
            dynK = 1;
            SetB("lx.dynres", value);
        }
    }

    public static bool BatterySaver
    {
        get => Device.Mobile && Prefs.GetInt("lx.battery") == 1;
        set => SetB("lx.battery", value);
    }

    public static bool ThermalGuard
    {
        get => Device.Mobile && Prefs.GetInt("lx.thermal", 1) == 1;
        set
        {
            SetB("lx.thermal", value);
            if (value || HeatLevel == 0) return;
            HeatLevel = 0;
            Changed("protection thermique coupée");
        }
    }

    /// <summary>0 off, 1 frames a second, 2 everything.</summary>
    public static int Monitor
    {
        get => Math.Clamp(Prefs.GetInt("lx.perfhud"), 0, 2);
        set
        {
            Prefs.SetInt("lx.perfhud", Math.Clamp(value, 0, 2));
            Prefs.Save();
        }
    }

    static void SetB(string key, bool value)
    {
        Prefs.SetInt(key, value ? 1 : 0);
        Prefs.Save();
        Reapply();
    }

    /// <summary>One of the player's own values, see <see cref="CustomProfile"/>.</summary>
    public static float Adv(string key, float usual) => Prefs.GetFloat("lx.adv." + key, usual) is var value && float.IsFinite(value)
        ? value : usual;

    public static void SetAdv(string key, float value)
    {
        Prefs.SetFloat("lx.adv." + key, value);
        Reapply();
    }

    // ---- what follows from it ----

    /// <summary>The machine's class, or what it proved to be able to hold.</summary>
    public static int AutoTier
    {
        get
        {
            // pictures show what it can, not what it could hold in some battle
            if (LXOverrides.Now.ForPictures) return DetectCached;
            if (autoTier >= 0) return autoTier;
            var held = Prefs.GetInt("lx.gfx.auto", -1);
            return autoTier = held >= 0 && held < DetectCached ? held : DetectCached;
        }
    }

    /// <summary>Before heat.</summary>
    public static int BaseTier()
    {
        if (Gfx != CustomGfx) return Gfx == Auto ? AutoTier : Low - Gfx;
        var pixels = Device.Mobile ? Adv("res", 0.75f) : 1;
        var shadows = Adv("shadow", 15);
        var detail = Adv("lod", 0.7f);
        return pixels < 0.62f && shadows < 1 ? 0 : pixels < 0.8f || detail < 0.7f ? 1 : pixels < 0.95f || detail < 1.4f ? 2 : 3;
    }

    /// <summary>0 low, 1 medium, 2 high, 3 ultra. Effects ask many times a frame: it is worked out once for each change.</summary>
    public static int Tier => tier >= 0 ? tier : tier = Math.Clamp(BaseTier() - (HeatLevel >= 2 ? 1 : 0), 0, 3);

    /// <summary>For those who know three levels.</summary>
    public static int Level => Math.Min(Tier, 2);

    /// <summary>0.2..1: the share of effects that the player himself set.</summary>
    internal static float CustomFx => Math.Clamp(Adv("fx", 0.7f), 0.2f, 1);

    /// <summary>0.2..1: share of smoke, sparks and rain.</summary>
    public static float FxScale
    {
        get
        {
            if (fxScale > 0) return fxScale;
            var scale = Custom ? CustomFx : Profile(Tier).Fx;
            return fxScale = Math.Clamp(scale * (Boost ? 0.6f : 1) * (LXPotato.On ? 0.55f : 1), 0.2f, 1);
        }
    }

    static float fxScale;

    /// <summary>How many effects may play at once, where <paramref name="usual"/> would.</summary>
    public static int FxBudget(int usual)
    {
        var less = Boost ? 0.6f : 1;
        if (!Custom) return Boost ? Math.Max((int)MathF.Round(usual * less), 4) : usual;
        var share = Adv("fx", 0.7f);
        return Math.Max((int)MathF.Round((share < 0.1f ? 2.8f : MathF.Min(share, 1) * 28) * less), 3);
    }

    /// <summary>Something was changed: from the next frame on it acts.</summary>
    public static void Reapply()
    {
        tier = -1;
        fxScale = 0;
        LXPerfLite.Version++;
        if (!inst) return;
        inst.applied = -1;
        inst.changedAt = Time.Unscaled;
    }

    /// <summary>A restored profile has written other values into the store.</summary>
    internal static void Forget()
    {
        gfx = -1;
        autoTier = -1;
        boost = null;
        Reapply();
    }
}
