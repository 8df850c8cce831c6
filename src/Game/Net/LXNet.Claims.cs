namespace Lorvex;

public sealed partial class LXBrain
{
    /// <summary>On a host, what a player elsewhere has fired with him; none before the first shot.</summary>
    [NotCopied] internal LXNet.Account? Shots;

    /// <summary>On a host, where he was in the last moments, the oldest first: there players elsewhere see him.</summary>
    [NotCopied] internal readonly List<(double At, Vector3 Place)> Trail = [];

    /// <summary>On a host, what a player elsewhere had before his sight in the last moments, the oldest first.</summary>
    [NotCopied] internal readonly List<(double At, Vector3 Point)> Sight = [];
}

/// <summary>
/// A player shoots at what he sees: soldiers where they were a moment ago. When his machine sees him hit one, it claims the hit.
/// The host believes it if he fired that way, and a shot counts once, whichever of the two saw it strike first.
/// </summary>
public static partial class LXNet
{
    /// <summary>Seconds for which a shot, or a hit, can be set against the other machine's word.</summary>
    internal const double ClaimWindow = 1.5;

    /// <summary>A claim may come before the news of the trigger: it waits so many seconds.</summary>
    const double ClaimWaits = 0.2;

    /// <summary>Of each soldier; no weapon fires more in that time.</summary>
    const int MostShots = 60;

    // Metres: a wound is no farther from the middle of its body part, nor its shooter from it.
    const float PartReach = 0.5f;
    const float ClaimReach = 700;

    internal sealed class Shot(double at, Vector3 from, Vector3 direction)
    {
        public readonly double At = at;
        public readonly Vector3 From = from, Direction = direction;

        /// <summary>It has hit somebody, or was claimed to.</summary>
        public bool Spent;
    }

    /// <summary>How hard a claimed hit is, in the measure of bullets, whatever the weapon.</summary>
    const float ClaimedEnergy = 1500;

    readonly record struct Claim(LXBrain Victim, LXBone Part, Vector3 Point, double Due);

    /// <summary>One soldier's latest shots, and who was hit by them according to one side only.</summary>
    internal sealed class Account
    {
        internal readonly List<Shot> Fired = [];
        internal readonly List<(LXBrain Victim, double At)> Seen = [], Claimed = [];
        readonly Queue<Claim> waiting = [];

        internal void Wait(LXBrain victim, LXBone part, Vector3 point)
        {
            if (waiting.Count < MostShots) waiting.Enqueue(new(victim, part, point, Time.Now + ClaimWaits));
        }

        internal void Settle(LXPlayer player)
        {
            while (waiting.TryPeek(out var claim) && claim.Due <= Time.Now)
            {
                waiting.Dequeue();
                Judge(player, this, claim);
            }
        }

        /// <summary>The oldest shot that hasn't hit anybody yet; true when there was one.</summary>
        internal bool Spend()
        {
            if (Fired.Find(static shot => !shot.Spent && Time.Now - shot.At <= ClaimWindow) is not { } shot) return false;
            return shot.Spent = true;
        }
    }

    static void Note(List<(LXBrain Victim, double At)> hits, LXBrain victim)
    {
        hits.Add((victim, Time.Now));
        if (hits.Count > MostShots) hits.RemoveAt(0);
    }

    /// <summary>Was he hit according to this list? Each entry answers once.</summary>
    static bool Settled(List<(LXBrain Victim, double At)> hits, LXBrain victim)
    {
        hits.RemoveAll(static hit => !hit.Victim || Time.Now - hit.At > ClaimWindow);
        var place = hits.FindIndex(hit => hit.Victim == victim);
        if (place >= 0) hits.RemoveAt(place);
        return place >= 0;
    }

    // ---- the host's own bullets ----

    /// <summary>A soldier fires: whoever plays him elsewhere may claim a hit with this shot.</summary>
    public static void ShotFired(LXBrain soldier, Vector3 muzzle, Vector3 direction)
    {
        if (!IsHost || PlayerOf(soldier)?.Conn == null) return;
        var fired = (soldier.Shots ??= new()).Fired;
        fired.Add(new(Time.Now, muzzle, direction.Normalised));
        if (fired.Count > MostShots) fired.RemoveAt(0);
    }

    /// <summary>A bullet of this machine strikes somebody. False when the shooter's claim for it has wounded him already.</summary>
    public static bool ShotLanded(LXBrain? shooter, LXBrain victim)
    {
        if (shooter?.Shots is not { } shots) return true;
        if (Settled(shots.Claimed, victim)) return false;
        if (shots.Spend()) Note(shots.Seen, victim);
        return true;
    }

    // ---- what players saw ----

    static void ClaimHit(LXBone part, Vector3 point)
    {
        if (part.Owner.Dead || LXCopies.Soldiers.Numbers.Of(part.Owner.Get<LXBrain>()) is not (> 0 and var id)) return;
        Request(LXAsk.ClaimHit, body =>
        {
            body.Write(id);
            body.Write((byte)part.Index);
            body.Millimetres(part.Node.PointToLocal(point));
        });
    }

    [LXRequest(LXAsk.ClaimHit, LXHeard.Alive)]
    static void HearClaim(LXPlayer player, PacketReader body)
    {
        var victim = LXCopies.Soldiers.Numbers.Find(body.ReadUInt16());
        var index = body.ReadByte();
        var place = body.Millimetres();
        if (!victim || victim == player.Soldier || !victim!.Alive) return;
        if (index >= victim.Body.Skeleton.Parts.Count)
        {
            // whoever makes up a part has lost the shot
            player.Soldier!.Shots?.Spend();
            return;
        }
        var part = victim.Body.Skeleton.Parts[index];
        var middle = part.Node.Position;
        var point = part.Node.PointToWorld(place);
        (player.Soldier!.Shots ??= new()).Wait(victim, part, Vector3.Distance(middle, point) > PartReach ? middle : point);
    }

    // Seconds between two steps of a trail, and for which it is kept.
    const double TrailStep = 0.05;
    const double TrailKept = ClaimWindow + ClaimWaits + LXAntiCheat.SeenAgo;

    static void NoteTrails()
    {
        foreach (var soldier in LXBrain.All)
        {
            var trail = soldier.Trail;
            if (!soldier || !soldier.Alive || (trail.Count > 0 && Time.Now - trail[^1].At < TrailStep)) continue;
            if (trail.Count > 0 && Time.Now - trail[0].At > TrailKept) trail.RemoveAt(0);
            trail.Add((Time.Now, soldier.Here));
        }
    }

    /// <summary>More don't come in that time from a game that nobody has altered.</summary>
    const int MostSights = 120;

    /// <summary>A player elsewhere tells where he looks.</summary>
    internal static void NoteSight(LXBrain soldier, Vector3 point)
    {
        var sight = soldier.Sight;
        if (sight.Count == MostSights || (sight.Count > 0 && Time.Now - sight[0].At > TrailKept)) sight.RemoveAt(0);
        sight.Add((Time.Now, point));
    }

    internal static void SettleClaims()
    {
        foreach (var player in Players)
            if (player.Soldier is { Alive: true, Shots: { } shots })
                shots.Settle(player);
    }

    static void Judge(LXPlayer player, Account shots, Claim claim)
    {
        var me = player.Soldier!;
        var victim = claim.Victim;
        var point = claim.Point;
        if (!victim || !victim.Alive || Settled(shots.Seen, victim) || !shots.Spend()) return;
        var way = point - me.Body.Skeleton.Head.Node.Position;
        if (way.Length() > ClaimReach || !LXAntiCheat.ClaimOk(player, me, victim, point, ClaimWindow)) return;

        Note(shots.Claimed, victim);
        LXShotLog.Claimed(player, claim.Part);
        LXCombat.Strike(me.Body, claim.Part, point, -way.Normalised, way.Normalised, ClaimedEnergy, exits: false);
    }
}
