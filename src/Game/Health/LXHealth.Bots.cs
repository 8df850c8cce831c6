namespace Lorvex;

/// <summary>Bots bandage themselves, and the nearest of them goes to a comrade who lies there or to a player who bleeds.</summary>
public sealed partial class LXHealth
{
    // Metres from which a medic comes, and from which anybody else does.
    const float MedicComes = 80;
    const float OthersCome = 30;

    /// <summary>Seconds without a hit before somebody thinks of his wounds.</summary>
    const float QuietSeconds = 3.5f;

    /// <summary>Who goes to whom.</summary>
    static readonly Dictionary<LXBrain, LXBrain> careOf = [];

    static readonly List<LXBrain> needy = [], relieved = [];

    double nextBots;

    public static bool Caring(LXBrain soldier) => careOf.ContainsKey(soldier);

    /// <summary>Whom this bot was sent to.</summary>
    internal static LXBrain? PatientOf(LXBrain carer) => careOf.GetValueOrDefault(carer);

    public static bool BotTreat(LXBrain? treater, LXBrain? target) => !LXNet.IsClient && AutoTreat(treater, target);

    void BotsCare()
    {
        if (Time.Now < nextBots) return;
        nextBots = Time.Now + 0.5;
        needy.Clear();
        foreach (var soldier in LXBrain.All)
        {
            if (!soldier.Alive || soldier.Wounds is not { } state) continue;
            // in a war of one's own the bots have their own way of rescuing
            if (!soldier.Seated && (state.Down ? !LXNet.Session.Offline : state.Wounded && IsPlayer(soldier))) needy.Add(soldier);
            if (!IsPlayer(soldier) && state is { Down: false, Treating: false, Wounded: true } && Time.Now - state.LastHit > QuietSeconds
                && !Dragging(soldier)) AutoTreat(soldier, soldier);
        }

        relieved.Clear();
        foreach (var (carer, patient) in careOf)
            if (!carer.Alive || IsDown(carer) || carer.Seated || !needy.Contains(patient)
                || !(IsTreating(carer) || CanHelp(carer, patient))) relieved.Add(carer);
        foreach (var carer in relieved) careOf.Remove(carer);

        foreach (var patient in needy)
            if (!careOf.ContainsValue(patient) && CarerFor(patient) is { } carer)
                careOf[carer] = patient;
    }

    static LXBrain? CarerFor(LXBrain patient)
    {
        var best = (LXBrain?)null;
        var least = float.MaxValue;
        foreach (var soldier in LXBrain.All)
        {
            if (!soldier.Alive || soldier == patient || soldier.Team != patient.Team || IsPlayer(soldier)) continue;
            if (soldier.Wounds is { } state && (state.Down || state.Treating)) continue;
            if (careOf.ContainsKey(soldier) || needy.Contains(soldier)) continue;
            if (soldier.MilsimBusy || soldier.Seated || soldier.Piloting) continue;
            var medic = soldier.Duty == LXBrain.Role.Medic;
            var distance = Vector3.Distance(soldier.Here, patient.Here);
            if (distance > (medic ? MedicComes : OthersCome)) continue;
            var score = distance * distance * (medic ? 0.4f : 1);
            if (score < least && CanHelp(soldier, patient))
            {
                best = soldier;
                least = score;
            }
        }
        return best;
    }
}
