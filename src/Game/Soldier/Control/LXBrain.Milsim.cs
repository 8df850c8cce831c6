namespace Lorvex;

/// <summary>What only bots of a war against bots do: care for each other, and give up when it is hopeless.</summary>
public sealed partial class LXBrain
{
    /// <summary>What has happened so far, for the log.</summary>
    internal static class Count
    {
        public static int Trench, Path, Ditch, Rescue, Drag, Treat, Saved, Surrender, Recover, Stuck, Moved;
    }

    static double nextRescueScan, nextMilLog;

    public bool MilsimBusy => gaveUp || rescuePatient;

    void MilsimTick()
    {
        if (!Milsim)
        {
            if (gaveUp) Recover("plus hors ligne");
            if (rescuePatient) EndRescue(saved: false);
            return;
        }
        if (Time.Now >= nextRescueScan)
        {
            nextRescueScan = Time.Now + 1;
            ScanRescues();
        }
        if (Time.Now >= nextMilLog)
        {
            if (nextMilLog > 0)
                Log.Info($"[LX] milsim : bonds dans les tranchées {Count.Trench}, bonds le long du chemin {Count.Path}, "
                    + $"sauts dans une tranchée {Count.Ditch}, "
                    + $"secours {Count.Rescue}, blessés traînés {Count.Drag}, soins {Count.Treat}, "
                    + $"relevés {Count.Saved}, redditions {Count.Surrender}, armes reprises {Count.Recover}");
            nextMilLog = Time.Now + 60;
        }
        SurrenderTick();
    }

    /// <summary>Nobody waits for, rescues or looks for somebody of the last battle.</summary>
    internal static void ForgetBattle()
    {
        rescuerOf.Clear();
        foreach (var side in intel) side.Clear();
        (nextRescueScan, nextMilLog) = (0, 0);
    }

    // ---- giving up ----

    /// <summary>Braver than this, he never does.</summary>
    const float Unbroken = 0.7f;

    /// <summary>Metres in which a friend is company, wherever the enemy stands.</summary>
    const float AtHand = 20;

    bool gaveUp;
    double gaveUpAt, nextSurrenderLook, calmSince = -1;

    /// <summary>0..1; -1 until it is needed.</summary>
    float bravery = -1;

    /// <summary>A bot who surrendered: nobody shoots at him.</summary>
    public bool HandsRaised => gaveUp && !PlayerControlled;

    void SurrenderTick()
    {
        if (Time.Now < nextSurrenderLook) return;
        nextSurrenderLook = Time.Now + Range(1.5f, 2.5f);
        if (gaveUp)
        {
            MaybeRecover();
            return;
        }
        if (bravery < 0) bravery = Chance.NextSingle();
        if (bravery > Unbroken || Fallen || rescuePatient || launchAt > 0 || LXHealth.Dragging(this) || DownNow(this)
            || LXSafeZone.InOwnBase(this)) return;

        var (threats, nearest, friend) = (0, float.MaxValue, float.MaxValue);
        foreach (var other in All)
        {
            if (other == this || !other.Alive || other.HandsRaised) continue;
            var away = (other.Here - Here).Flat.Length();
            if (other.Team == Team)
            {
                if (away < friend && !DownNow(other)) friend = away;
            }
            else if (away <= 30 && ((other == enemy && EnemyKnown) || spotting.GetValueOrDefault(other) >= Noticed))
                (threats, nearest) = (threats + 1, MathF.Min(nearest, away));
        }
        // a friend who is farther away than the enemy can't help him
        if (threats == 0 || friend < MathF.Max(nearest, AtHand)) return;
        var hurt = LXHealth.Peek(this) is { } health && (health.Wounded || health.MinBlood < 70 || health.Hits > 1);
        if (!hurt && threats < 2) return;

        var fear = (hurt ? 0.3f : 0.08f) + (threats > 1 ? 0.15f : 0) + (Suppression > 0.5f ? 0.12f : 0)
            + (nearest < 12 ? 0.1f : 0) + (Body.Armed ? 0 : 0.2f);
        if (Chance.NextSingle() < fear * (1 - bravery)) GiveUp(threats, nearest, hurt);
    }

    void GiveUp(int threats, float nearest, bool hurt)
    {
        (gaveUp, gaveUpAt, calmSince) = (true, Time.Now, -1);
        LeaveCover();
        bounding = false;
        Input.Surrender = true;
        if (Body.Rifle is { Held: true, Stowed: false }) Body.Rifle.Stow();
        Count.Surrender++;
        Log.Info($"[LX] reddition : {Name} (camp {Team}) lève les mains : {threats} ennemi(s), "
            + $"le plus proche à {MathF.Round(nearest)} m, blessé {hurt}");
    }

    /// <summary>Friends come, the enemy goes away, or nobody has taken him prisoner for a long time.</summary>
    void MaybeRecover()
    {
        var (nearest, friends) = (999f, false);
        foreach (var other in All)
        {
            if (other == this || !other.Alive || other.HandsRaised) continue;
            var away = (other.Here - Here).Flat.Length();
            if (other.Team != Team) nearest = MathF.Min(nearest, away);
            else friends |= away < 20 && !DownNow(other);
        }
        if (nearest > 40)
        {
            if (calmSince < 0) calmSince = Time.Now;
            if (friends) Recover("des amis arrivent");
            else if (Time.Now - calmSince > 45) Recover("plus d'ennemi autour");
        }
        else calmSince = -1;
        if (gaveUp && nearest > 20 && Time.Now - gaveUpAt > 180) Recover("3 min");
    }

    void Recover(string why)
    {
        (gaveUp, calmSince) = (false, -1);
        if (!PlayerControlled) Input.Surrender = false;
        // once was enough
        bravery = MathF.Max(bravery, Range(0.5f, 0.9f));
        Count.Recover++;
        Log.Info($"[LX] reddition : {Name} reprend son arme ({why})");
    }
}
