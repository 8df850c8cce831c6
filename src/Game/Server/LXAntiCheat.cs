namespace Lorvex;

/// <summary>
/// A host doesn't trust what players send. What can't be is left out and costs points; who has too many of them within two
/// minutes has to go. Honest players on bad links make mistakes too: the limits leave room for them.
/// </summary>
public static class LXAntiCheat
{
    // Points, the seconds for which each counts, and the minutes for which nobody comes back.
    const int KickScore = 14;
    const int KickMinutes = 30;

    const double Window = 120;

    /// <summary>
    /// Farther away nobody aims, in metres; giant numbers would become infinite ones as soon as somebody multiplies them.
    /// </summary>
    const float AimReach = 10_000;

    // Longer steps nobody's keys ask for; both diagonals of a stick are 1.42.
    const float LongestMove = 1.5f;
    const float FullMove = 1.42f;

    /// <summary>So far a target may be beside the line of fire in metres, or the shot off in degrees.</summary>
    readonly record struct Leeway(float Metres, float Degrees);

    // Degrees, metres for who stands, and so much more for each metre a second that he moves.
    const float LeastAngle = 3;
    const float Beside = 1.2f;
    const float BesideRunning = 0.4f;

    /// <summary>Players see others so many seconds ago.</summary>
    const float Behind = 0.3f;

    /// <summary>
    /// Who plays on a slow line sees them even longer ago. Where somebody was then is known: only he bends down, or lifts an arm, on one
    /// machine before he does on the other.
    /// </summary>
    static readonly Leeway known = new(0.6f, 0.6f);

    /// <summary>Metres: nearer to the muzzle no direction counts.</summary>
    const float Touching = 0.05f;

    /// <summary>Metres from a shooter's shoulder to his muzzle.</summary>
    const float Weapon = 0.9f;

    // Seconds: so long ago, at most, was what a player on the slowest line saw when he fired; and what his clock may be off.
    internal const double SeenAgo = 1;
    internal const double SeenAfter = 0.15;

    /// <summary>
    /// Seconds: so much earlier or later than here he fired on his own machine. Who sweeps his sight over somebody looks elsewhere by then.
    /// </summary>
    const double FiredOff = 0.15;

    /// <summary>Kilograms: what is lighter and loose may have been elsewhere on the player's machine.</summary>
    const float LightThing = 60;

    internal sealed class Memory
    {
        public readonly Dictionary<string, List<(double At, int Points)>> Scores = [];
    }

    static readonly Hit[] hits = new Hit[24];

    /// <summary>Follows a player through all his lives and connections.</summary>
    public static string Key(LXPlayer player) =>
        player.Pid != "" ? "p:" + player.Pid : player.Device != "" ? "d:" + player.Device : "n:" + player.Name;

    /// <summary>Is a hit that his machine claims possible? He fired toward that point lately, and nothing solid is between.</summary>
    public static bool ClaimOk(LXPlayer player, LXBrain shooter, LXBrain victim, Vector3 point, double window)
    {
        if (shooter.Shots is not { Fired: { Count: > 0 } fired })
        {
            Flag(player, "touche sans tir", 2);
            return false;
        }
        var run = victim.Body.Skeleton.PelvisVelocity;
        var leeway = new Leeway(Beside + BesideRunning * run.Length(), LeastAngle);
        var blocked = false;
        for (var i = fired.Count - 1; i >= 0 && Time.Now - fired[i].At <= window; i--)
        {
            var shot = fired[i];
            if (Vector3.Distance(shot.From, point) < Touching) return true;
            if (Toward(shot.From, shot.Direction, point, leeway))
            {
                if (Clear(shot.From, point) || Clear(shot.From, point - Behind * run)) return true;
                blocked = true;
            }
            // the same part of him, wherever he was in the moments that the player may have seen
            foreach (var (at, place) in victim.Trail)
            {
                if (at < shot.At - SeenAgo || at > shot.At + SeenAfter) continue;
                var seen = point + place - victim.Here;
                // his muzzle may be beyond him whom he has pushed it into
                if (!Toward(shot.From - Weapon * shot.Direction, shot.Direction, seen, known) && !Swept(shooter, shot, seen)) continue;
                if (Clear(shot.From, seen)) return true;
                blocked = true;
            }
        }
        if (blocked) Flag(player, $"touche à travers un mur sur {victim.Name}", 1);
        else Flag(player, $"touche hors de la ligne de tir sur {victim.Name}", 2);
        return false;
    }

    static bool Toward(Vector3 from, Vector3 direction, Vector3 point, Leeway leeway)
    {
        var way = point - from;
        return Vectors.Angle(way, direction) <= MathF.Max(leeway.Degrees, MathF.Atan2(leeway.Metres, way.Length()) * Angles.ToDegrees);
    }

    /// <summary>His sight went over that point about when he fired.</summary>
    static bool Swept(LXBrain shooter, LXNet.Shot shot, Vector3 point)
    {
        var sight = shooter.Sight;
        var toPoint = (point - shot.From).Normalised;
        for (var i = 1; i < sight.Count; i++)
        {
            if (sight[i].At < shot.At - FiredOff || sight[i - 1].At > shot.At + FiredOff) continue;
            var before = (sight[i - 1].Point - shot.From).Normalised;
            var turn = (sight[i].Point - shot.From).Normalised - before;
            var part = Math.Clamp(Vector3.Dot(toPoint - before, turn) / MathF.Max(turn.LengthSquared(), 1e-9f), 0, 1);
            var direction = (before + part * turn).Normalised;
            if (Toward(shot.From - Weapon * direction, direction, point, known)) return true;
        }
        return false;
    }

    /// <summary>Neither soldiers nor light loose things stop a claim, and what is right before the point doesn't.</summary>
    public static bool Clear(Vector3 from, Vector3 to)
    {
        const float before = 0.25f;
        var way = to - from;
        if (way.Length() < 0.3f) return true;
        var count = Physics.RayAll(from, way, way.Length() - before, hits, LXLayers.Solid);
        for (var i = 0; i < count; i++)
            if (!LXShotQuery.ZoneOf(hits[i].Collider) && hits[i].Body is not { Kinematic: false, Mass: < LightThing })
                return false;
        return true;
    }

    /// <summary>What he wants of his soldier, within what a soldier can do.</summary>
    public static void Sanitize(LXPlayer player, LXBrain? soldier, ref LXInput input)
    {
        if (!Finite(input.Move))
        {
            input.Move = default;
            Flag(player, "commande invalide", 1);
        }
        else if (input.Move.Length() > LongestMove)
        {
            input.Move = input.Move.Clamped(FullMove);
            Flag(player, "déplacement trop rapide demandé", 1);
        }
        if (!Finite(input.AimPoint))
        {
            input.AimPoint = default;
            Flag(player, "visée invalide", 1);
        }
        if (!float.IsFinite(input.Throttle) || !float.IsFinite(input.Steer))
        {
            input.Throttle = 0;
            input.Steer = 0;
            Flag(player, "commande invalide", 1);
        }
        var here = soldier ? soldier!.Here : default;
        input.AimPoint = here + (input.AimPoint - here).Clamped(AimReach);
        input.Throttle = Math.Clamp(input.Throttle, -1, 1);
        input.Steer = Math.Clamp(input.Steer, -1, 1);
    }

    static bool Finite(Vector3 vector) => float.IsFinite(vector.X) && float.IsFinite(vector.Y) && float.IsFinite(vector.Z);

    public static void Flag(LXPlayer player, string fault, int points)
    {
        // who has no soldier has nothing to cheat with, and could be banned as fast as he comes
        if (!player.Soldier) return;
        var scores = LXNet.Session.Own<Memory>().Scores;
        if (!scores.TryGetValue(Key(player), out var his)) scores[Key(player)] = his = [];
        his.RemoveAll(static one => Time.Now - one.At > Window);
        his.Add((Time.Now, points));
        var sum = his.Sum(static one => one.Points);
        Log.Info($"[LX] anti-triche : {player.Name} ({(player.Pid == "" ? "?" : player.Pid)}) : {fault} ({sum}/{KickScore})");
        if (sum < KickScore) return;
        scores.Remove(Key(player));
        LXAdmin.CheatKick(player, "Anti-cheat: " + fault, KickMinutes);
    }
}
