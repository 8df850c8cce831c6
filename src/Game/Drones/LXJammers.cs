using System.Runtime.CompilerServices;

namespace Lorvex;

/// <summary>What some soldiers carry on their backs: switched on, it blinds the enemy's drones around them.</summary>
public static partial class LXJammers
{
    public const double OnSeconds = 20;
    public const double AgainSeconds = 45;

    // Metres: up to the first nothing flies, beyond the second it isn't felt.
    const float Inner = 35;
    const float Outer = 90;

    /// <summary>From this on nothing comes through.</summary>
    const float Total = 0.92f;

    /// <summary>Goes with its soldier.</summary>
    sealed class Jammer
    {
        public double Until = double.MinValue, ReadyAt = double.MinValue;
        public Node? Pack;

        public void SwitchOn()
        {
            Until = Time.Now + OnSeconds;
            ReadyAt = Time.Now + AgainSeconds;
        }
    }

    sealed class Memory
    {
        public readonly Dictionary<LXBrain, Jammer> Carried = [];

        /// <summary>Also of those who have laid theirs down: another one is no readier.</summary>
        public readonly ConditionalWeakTable<LXBrain, Jammer> Known = [];
    }

    static Memory Now => Scenes.Own<Memory>();

    public static void SetJammer(LXBrain? soldier, bool has)
    {
        if (!soldier) return;
        if (!has)
        {
            if (Now.Carried.Remove(soldier!, out var lost)) RemovePack(lost);
        }
        else Now.Carried.TryAdd(soldier!, Now.Known.GetOrCreateValue(soldier!));
    }

    public static bool HasJammer(LXBrain? soldier) => soldier is not null && Now.Carried.ContainsKey(soldier);

    /// <summary>0..1, for a drone of this side.</summary>
    public static float JamStrength(Vector3 at, int side)
    {
        var most = 0f;
        foreach (var (soldier, jammer) in Now.Carried)
            if (Time.Now <= jammer.Until && soldier && soldier.Alive && soldier.Team != side)
                most = MathF.Max(most, Math.Clamp((Outer - Vector3.Distance(soldier.Here, at)) / (Outer - Inner), 0, 1));
        return most;
    }

    internal static float Jam(float quality, Vector3 at, int side) => JamStrength(at, side) is var strength && strength >= Total ? 0
        : quality * (1 - strength);

    /// <summary>Now and then: forgets those of soldiers who are gone.</summary>
    internal static void Clean()
    {
        foreach (var (soldier, _) in Now.Carried)
            if (!soldier)
                Now.Carried.Remove(soldier);
        if (!Engine.Headless) ShowPacks();
    }

    // ---- switching it on ----

    /// <summary>On the host. False when it recharges still.</summary>
    public static bool ActivateJammer(LXBrain? soldier)
    {
        if (soldier is not { Alive: true } || !Now.Carried.TryGetValue(soldier, out var jammer) || Time.Now < jammer.ReadyAt) return false;
        jammer.SwitchOn();
        if (LXCopies.Soldiers.Numbers.Of(soldier) is > 0 and var id)
            LXNet.Broadcast(LXTell.Jammer, body =>
            {
                body.Write(id);
                body.Write((float)OnSeconds);
            });
        return true;
    }

    [LXRequest(LXAsk.Jammer, LXHeard.Alive)]
    static void Asked(LXPlayer player, LXNet.PacketReader body) => ActivateJammer(player.Soldier);

    [LXMessage(LXTell.Jammer, OfSoldier = true)]
    static void Hear(LXNet.PacketReader body)
    {
        if (LXCopies.Soldiers.Numbers.Find(body.ReadUInt16()) is not { } soldier) return;
        SetJammer(soldier, true);
        Now.Carried[soldier].Until = Time.Now + Math.Clamp(body.ReadSingle(), 0, OnSeconds);
    }

    // ---- the player's own ----

    static Jammer? Own => LXBattle.Instance?.OnFoot.Soldier is { Alive: true } me
        && !LXScene.Bunker ? Now.Carried.GetValueOrDefault(me) : null;

    /// <summary>He can switch one on.</summary>
    public static bool LocalJammerShown => Own != null;

    /// <summary>Does it jam? And for how many seconds still, or until it can again.</summary>
    public static (bool Jams, double Seconds) MineNow => Own is not { } own ? default
        : Time.Now < own.Until ? (true, own.Until - Time.Now) : (false, own.ReadyAt - Time.Now);

    public static void UseJammer()
    {
        if (Own is not { } own) return;
        if (own.ReadyAt > Time.Now)
        {
            LXNotice.Show(LXLang.T("Jammer recharging ({0} s)", Math.Ceiling(own.ReadyAt - Time.Now)));
            return;
        }
        LXNet.Request(LXAsk.Jammer);
        // a guest's host does the same
        own.SwitchOn();
        LXNotice.Show("Drone jammer ON");
    }
}
