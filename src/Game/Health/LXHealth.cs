namespace Lorvex;

/// <summary>What wounds do to a soldier, zone by zone.</summary>
public static class LXHealth
{
    public const int Head = 0, Chest = 1, Abdomen = 2, LeftArm = 3, RightArm = 4, LeftLeg = 5, RightLeg = 6, Zones = 7;

    public sealed class State
    {
        /// <summary>Percent left in each zone.</summary>
        public readonly float[] Blood = [100, 100, 100, 100, 100, 100, 100];

        /// <summary>He lies and can't get up by himself.</summary>
        public bool Down;
    }

    // forgotten with the soldier
    static readonly System.Runtime.CompilerServices.ConditionalWeakTable<LXBrain, State> states = [];

    public static State Of(LXBrain soldier) => states.GetOrCreateValue(soldier);

    /// <summary>None for whom was never hit.</summary>
    public static State? Peek(LXBrain? soldier) => soldier != null && states.TryGetValue(soldier, out var state) ? state : null;

    /// <summary>0..1: how much a zone hurts.</summary>
    public static float Hurt(LXBrain? soldier, int zone) => Peek(soldier) is { } state ? Math.Clamp((100 - state.Blood[zone]) / 40, 0, 1) : 0;

    /// <summary>Tickets of each side at the start of a round.</summary>
    public const int StartTickets = 100;

    /// <summary>Somebody died, and by whose hand; last: by a shot in the head.</summary>
    public static event Action<LXBrain, LXBrain?, bool>? Died;

    /// <summary>At once, unless the rules protect him.</summary>
    public static void KillNow(LXSoldierBody? victim, LXSoldierBody? killer) => Kill(victim?.Brain, killer?.Brain);

    public static bool IsTreating(LXBrain? soldier) => false;
    public static bool Dragging(LXBrain? soldier) => false;
    public static bool Caring(LXBrain soldier) => false;
    public static bool BotTreat(LXBrain? treater, LXBrain? target) => false;
    public static bool BotDrag(LXBrain? dragger, LXBrain? target) => false;

    public static void BotRelease(LXBrain dragger)
    {
    }

    public static void StartBandage(LXBrain? soldier)
    {
    }

    public static bool IsDown(LXBrain? soldier) => Peek(soldier) is { Down: true };

    public static void GoDown(LXBrain soldier) => soldier.Body.Downed = Of(soldier).Down = true;

    public static void Revive(LXBrain soldier) => soldier.Body.Downed = Of(soldier).Down = false;

    public static void Kill(LXBrain? victim, LXBrain? killer)
    {
        if (victim is not { Alive: true }) return;
        Revive(victim);
        victim.Body.Kill();
        Died?.Invoke(victim, killer, false);
    }
}
