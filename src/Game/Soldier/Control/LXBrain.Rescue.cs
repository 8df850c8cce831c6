/*
 * Pairs soldiers who are down with a comrade who fetches them, and steers that comrade through the
 * rescue. ScanRescues drops stale pairs from the shared rescuerOf table, picks someone through
 * RescuerFor and starts him with BeginRescue. From then on RescueWanted decides whether the rescue
 * goes on, waits or ends, and RescueStep turns the current stage into orders: approach, drag to
 * the spot that PickSafe chose, then treat. A lost grip leads back to the approach, and EndRescue
 * clears both the table entry and the rescuer's own state.
 */
namespace Lorvex;

/// <summary>Runs to a wounded comrade, drags him out of the fire and bandages him.</summary>
public sealed partial class LXBrain
{
    /// <summary>Metres from which a medic comes, and from which anybody else does.</summary>
    const float MedicRange = 90, RescueRange = 45;

    /// <summary>
    /// Seconds for the whole rescue, counted from BeginRescue and not restarted by a new stage.
    /// </summary>
    const double LongestRescue = 120;

    /// <summary>One rescuer for each who lies.</summary>
    static readonly Dictionary<LXBrain, LXBrain> rescuerOf = [];

    /// <summary>
    /// Scratch list, filled and used up within one ScanRescues, so that rescuerOf isn't changed
    /// while it is being enumerated.
    /// </summary>
    static readonly List<LXBrain> rescueGone = [];

    enum RescueStage { Approach, Drag, Treat }

    LXBrain? rescuePatient;
    RescueStage rescueStage;
    double rescueSince, rescueStageAt, nextTreatTry;
    int regrabs, treatFails;
    /// <summary>
    /// Only means something while hasSafe is true: a failed search can still write to it.
    /// </summary>
    Vector3 safeSpot;
    bool hasSafe;

    public LXBrain? RescuePatient => rescuePatient;

    public static bool DownNow(LXBrain? soldier) => LXHealth.Peek(soldier) is { Down: true };

    // ---- who goes ----

    static void ScanRescues()
    {
        rescueGone.Clear();
        foreach (var (patient, rescuer) in rescuerOf)
            if (!patient || !patient.Alive || !DownNow(patient) || !rescuer || !rescuer.Alive || rescuer.rescuePatient != patient)
                rescueGone.Add(patient);
        foreach (var patient in rescueGone) rescuerOf.Remove(patient);

        // Runs after the clean-up, so a patient whose rescuer has just died can get a new one in
        // the same scan.
        foreach (var patient in All)
            if (patient.Alive && DownNow(patient) && !rescuerOf.ContainsKey(patient) && !patient.Seated
                && RescuerFor(patient) is { } rescuer)
            {
                rescuerOf[patient] = rescuer;
                rescuer.BeginRescue(patient);
            }
    }

    /// <summary>The nearest who can; a medic counts as half as far, and who is busy with an enemy as farther.</summary>
    internal static LXBrain? RescuerFor(LXBrain patient)
    {
        var (best, lowest) = ((LXBrain?)null, float.MaxValue);
        foreach (var other in All)
        {
            if (other == patient || other.Team != patient.Team || !other.Alive || other.PlayerControlled) continue;
            var (away, medic) = ((other.Here - patient.Here).Flat.Length(), other.Duty == Role.Medic);
            if (away > (medic ? MedicRange : RescueRange)) continue;
            // A medic 60 m away costs 30 and beats a rifleman at 35 m; with a visible enemy closer
            // than 20 m the medic would cost 60 and lose.
            var cost = away * (medic ? 0.5f : 1) + (other.EnemyVisible && other.EnemyRange < 20 ? 30 : 0);
            if (cost < lowest && other.CanRescue) (best, lowest) = (other, cost);
        }
        return best;
    }

    /// <summary>
    /// A soldier for whom Peek returns null passes the health test. Having a patient already rules
    /// him out, so one scan can't give him two.
    /// </summary>
    bool CanRescue => Alive && !PlayerControlled && !gaveUp && !rescuePatient && !Fallen && launchAt <= 0
        && (Bandages > 0 || Tourniquets > 0)
        && LXHealth.Peek(this) is null or { Down: false, Treating: false, MinBlood: >= 45 }
        && !LXHealth.Dragging(this) && !LXHealth.Caring(this) && !LXNet.IsPlayerSoldier(this) && !Seated;

    void BeginRescue(LXBrain patient)
    {
        (rescuePatient, treatFails, regrabs, hasSafe) = (patient, 0, 0, false);
        rescueSince = Time.Now;
        SetRescue(RescueStage.Approach);
        Count.Rescue++;
        Log.Info($"[LX] secours : {Name} ({Duty}) va chercher {patient.Name} à {MathF.Round((patient.Here - Here).Flat.Length())} m");
    }

    void EndRescue(bool saved)
    {
        if (LXHealth.Dragging(this)) LXHealth.BotRelease(this);
        // The entry goes only if it still names him; otherwise he would wipe out another rescuer's
        // claim.
        if (rescuePatient is { } patient && rescuerOf.GetValueOrDefault(patient) == this) rescuerOf.Remove(patient);
        if (saved)
        {
            Count.Saved++;
            Log.Info($"[LX] secours : {(rescuePatient ? rescuePatient!.Name : "?")} "
                + $"relevé par {Name} en {Math.Round(Time.Now - rescueSince)} s");
        }
        (rescuePatient, rescueStage, hasSafe) = (null, RescueStage.Approach, false);
    }

    /// <summary>He stays with it until his comrade is up; but an enemy right before him comes first.</summary>
    bool RescueWanted(out Mode mode)
    {
        mode = rescueStage == RescueStage.Treat ? Mode.Treat : Mode.Rescue;
        // Tests for a real null: a patient who was destroyed gets past it and reaches EndRescue
        // below, which clears him.
        if (rescuePatient is null) return false;
        var there = rescuePatient && rescuePatient.Alive;
        // With an armed rescuer and a visible enemy nearer than 15 m this gives false without
        // ending the rescue: he fights and may resume, but the time limit runs on. While he drags,
        // no enemy interrupts him.
        if (Milsim && there && DownNow(rescuePatient) && Time.Now - rescueSince <= LongestRescue)
            return LXHealth.Dragging(this) || !EnemyVisible || EnemyRange >= 15 || !Body.Armed;
        // Counts as saved only if the patient lives and is up again, even when that happens after
        // the time limit.
        EndRescue(saved: Milsim && there && !DownNow(rescuePatient));
        return false;
    }

    // ---- what he does ----

    void SetRescue(RescueStage stage) => (rescueStage, rescueStageAt) = (stage, Time.Now);

    void RescueStep(ref LXOrders orders)
    {
        if (!rescuePatient) return;
        var place = rescuePatient!.Here;
        var away = (place - Here).Flat.Length();
        orders.Carry = LXCarry.LowReady;
        switch (rescueStage)
        {
            case RescueStage.Drag when LXHealth.Dragging(this):
                // backwards, with his hands on him
                (orders.Face, orders.FaceTo, orders.Strafe) = (true, place + Vector3.UnitY * 0.3f, true);
                (orders.Crouch, orders.Hunch, orders.Speed) = (0.25f, 0.5f, Body.WalkSpeed * 0.45f);
                // Within 1 m of the spot, or after 30 s of this drag, he lets go and treats the
                // patient wherever they have got to.
                if ((safeSpot - Here).Flat.Length() >= 1 && Time.Now - rescueStageAt <= 30) Steer(safeSpot, ref orders);
                else
                {
                    LXHealth.BotRelease(this);
                    SetRescue(RescueStage.Treat);
                }
                break;
            case RescueStage.Drag:
                // The first three lost grips send him back to take hold again; at the fourth he
                // treats the patient where he lies.
                SetRescue(++regrabs > 3 ? RescueStage.Treat : RescueStage.Approach);
                break;
            case RescueStage.Approach:
                (orders.Speed, orders.Hunch) = (Body.RunSpeed * (UnderFire ? 0.95f : 0.8f), 0.45f);
                if (away > 1.6f) Steer(place, ref orders);
                else SetRescue(StartDrag(rescuePatient) ? RescueStage.Drag : RescueStage.Treat);
                break;
            case RescueStage.Treat:
                Treat(rescuePatient, place, away, ref orders);
                break;
        }
    }

    bool StartDrag(LXBrain patient)
    {
        // A spot once found is kept for later grips in the same rescue; if none was found, each
        // new attempt searches again.
        if (!hasSafe) PickSafe(patient);
        var way = (safeSpot - patient.Here).Flat.Length();
        // False means treatment on the spot: no place to go, one only 1.5 m away or less, or no
        // grip. BotDrag must stay last, since it takes hold of him.
        if (!hasSafe || way <= 1.5f || !LXHealth.BotDrag(this, patient)) return false;
        Count.Drag++;
        Log.Info($"[LX] secours : {Name} traîne {patient.Name} sur {MathF.Round(way)} m"
            + (InDitch(safeSpot + Vector3.UnitY * 0.9f) ? " (tranchée)" : ""));
        return true;
    }

    void Treat(LXBrain patient, Vector3 place, float away, ref LXOrders orders)
    {
        // A little more than the 1.6 m at which the approach ends, so a small shift of the patient
        // doesn't make him get up and walk again.
        if (away > 1.9f)
        {
            orders.Hunch = 0.4f;
            Steer(place, ref orders);
            return;
        }
        (orders.Face, orders.FaceTo, orders.Crouch) = (true, place, 0.9f);
        if (LXHealth.IsTreating(this) || Time.Now < nextTreatTry) return;
        nextTreatTry = Time.Now + 0.6;
        if (LXHealth.BotTreat(this, patient))
        {
            // Only failures in a row count: the fifth ends the rescue, which frees the patient for
            // the next scan.
            treatFails = 0;
            Count.Treat++;
        }
        else if (++treatFails >= 5) EndRescue(saved: false);
    }

    /// <summary>A trench, cover, or just away from the enemy; none for who lies well where he is.</summary>
    void PickSafe(LXBrain patient)
    {
        const float slack = 6;
        hasSafe = false;
        var place = patient.Here;
        if (InDitch(place)) return;
        // An enemy known to his side near the patient comes first, then the one the rescuer
        // himself last saw; with neither there is nothing to drag him away from.
        if (!KnownEnemyNear(Team, place, 150, out var threat))
        {
            if (!EnemyKnown) return;
            threat = enemyLastSeen;
        }
        // A spot may be up to 6 m closer to the enemy than the patient is: if he lies 40 m from
        // the threat, cover must be at least 34 m from it.
        var least = (place - threat).Flat.Length() - slack;
        var shelter = Best(spot =>
        {
            var away = (spot.Position - place).Flat.Length();
            // The score is the distance from the patient; float.MaxValue rules a spot out.
            return away > 18 || !spot.Protects(threat) || (spot.Position - threat).Flat.Length() < least ? float.MaxValue : away;
        });
        var toShelter = shelter != null ? (shelter.Position - place).Flat.Length() : float.MaxValue;
        // A trench wins if it is at most 4 m farther than the cover: one at 12 m beats cover at 8
        // m. Without cover that limit falls away.
        if (Nav.Nearest(place, 16, out var trench, TrenchMask) && (trench - threat).Flat.Length() > least
            && (trench - place).Flat.Length() <= toShelter + 4) safeSpot = trench;
        else if (shelter != null) safeSpot = shelter.Position;
        else
        {
            // Last resort: 10 m straight away from the threat, or behind the rescuer's back if
            // threat and patient are less than 1 m apart and give no usable direction.
            var back = (place - threat).Flat;
            if (!Nav.Nearest(place + (back.Length() < 1 ? -Node.Forward : back.Normalised) * 10, 4, out safeSpot)) return;
        }
        hasSafe = true;
    }
}
