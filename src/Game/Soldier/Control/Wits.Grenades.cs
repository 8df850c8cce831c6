using static Lorvex.LXBrain;

namespace Lorvex;

/// <summary>When a bot throws a grenade.</summary>
public sealed partial class Wits
{
    double nextGrenadeLook;

    /// <summary>Over the cover behind which somebody vanished, if the way there is free and no friend is near.</summary>
    bool TryGrenade(Vector3 foe)
    {
        if (Self.Grenades < 1 || Time.Now < nextGrenadeLook || Body.Throw.On || Self.Reloading || Self.Switching
            || Body.Phase != LXBodyPhase.Walking) return false;
        nextGrenadeLook = Time.Now + Range(2, 4);
        var away = (foe - Here).Flat.Length();
        if (away is < 10 or > 30 || Chance.NextSingle() > 0.35f) return false;
        foreach (var other in All)
            if (other != Self && other.Team == Self.Team && other.Alive && (other.Here - foe).Flat.Length() < 10)
                return false;

        var head = Body.Skeleton.Head.Rigid.Position;
        var apex = (head + foe) / 2 + Vector3.UnitY * (1 + 0.28f * away);
        if (Hits(head, apex) || Hits(apex, foe + Vector3.UnitY * 0.6f)) return false;
        Self.ThrowGrenade(foe, false);
        nextGrenadeLook = Time.Now + Range(15, 25);
        return true;

        static bool Hits(Vector3 from, Vector3 to) =>
            Physics.Ray(from, to - from, Vector3.Distance(from, to), out _, LXLayers.Ground);
    }
}
