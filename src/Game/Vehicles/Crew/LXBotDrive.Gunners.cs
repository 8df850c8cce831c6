using System.Runtime.CompilerServices;

namespace Lorvex;

public sealed partial class LXBotDrive
{
    /// <summary>What a bot at a gun aims at.</summary>
    sealed class Aim
    {
        public Node? Who, Last;
        public Vector3 At;
        public double Seen, Burst, Pause;

        /// <summary>How far off his bursts lie, in degrees, and to which side this one does.</summary>
        public float Wide;

        public Vector3 Beside;

        /// <summary>His first burst at somebody strays like his rifle would, the next ones less and less.</summary>
        public void Begin(LXBrain gunner) => Wide = gunner.Skill.AimError / Corrects;
    }

    /// <summary>He sees where they strike: what is left of his error in the next burst.</summary>
    const float Corrects = 0.5f;

    // Metres, and degrees.
    const float FarthestShot = 300;
    const float OnTarget = 3;

    // Seconds: for which he remembers whom he saw, and for which a comrade's call counts.
    const double Remembers = 1.2;
    const double CallLasts = 3;

    sealed partial class Memory
    {
        public readonly ConditionalWeakTable<LXCar, Aim> Aims = [];
    }

    internal static void Gunners()
    {
        var memory = Now;
        foreach (var car in LXCar.Cars)
        {
            if (!car || car.Puppet) continue;
            if (car.Wrecked || car.Turret is not { } gun || !IsBot(car.SeatBrain(LXCar.Gunner))) memory.Aims.Remove(car);
            else Serve(car, gun, memory.Aims.GetOrCreateValue(car));
        }
    }

    static void Serve(LXCar car, LXTurret gun, Aim aim)
    {
        if (!aim.Who || Time.Now - aim.Seen > Remembers) Search(car, gun.TurretPivotWorld, aim);
        else if (PointOf(aim.Who!) is { } point && Clear(car, gun.TurretPivotWorld, point, aim.Who!))
        {
            aim.At = point;
            aim.Seen = Time.Now;
        }
        else aim.Who = null;
        if (!aim.Who) return;

        var way = aim.At - gun.TurretPivotWorld;
        var gunner = car.SeatBrain(LXCar.Gunner)!;
        var far = way.Length();
        if (Time.Now > aim.Burst && Time.Now > aim.Pause)
        {
            aim.Burst = Time.Now + Rand.Range(1, 2.5f);
            aim.Pause = aim.Burst + Rand.Range(0.6f, 1.5f) * gunner.Skill.Rest;
            aim.Wide = aim.Wide * Corrects;
            aim.Beside = Rand.InSphere;
        }
        var seen = MadeOut(gunner, aim.Who!);
        if (!seen) aim.Begin(gunner);
        // he walks his fire onto the target: who sees it coming has a moment to get away
        var wide = MathF.Tan(aim.Wide * Angles.ToRadians) * far;
        gun.GunnerInput(aim.At + aim.Beside * wide + Rand.InSphere * MathF.Min(1.2f, 0.006f * far),
            seen && Time.Now < aim.Burst && Vectors.Angle(gun.GunDirWorld, way) < OnTarget + aim.Wide);
    }

    static void Search(LXCar car, Vector3 from, Aim aim)
    {
        aim.Who = null;
        var nearest = FarthestShot;
        var gunner = car.SeatBrain(LXCar.Gunner)!;
        foreach (var soldier in LXBrain.All)
        {
            if (!soldier || soldier.Team == car.Team || !soldier.Alive
                || !(gunner.Eyes.HasNoticed(soldier) || CalledOut(gunner.Side, soldier))) continue;
            var who = LXCar.CarOf(soldier) is { } ride ? ride.Node : soldier.Node;
            if (PointOf(who) is not { } point || Vector3.Distance(from, point) is var far && far >= nearest
                || !Clear(car, from, point, who)) continue;
            aim.Who = who;
            aim.At = point;
            nearest = far;
        }
        if (!aim.Who) return;
        if (aim.Who != aim.Last || Time.Now - aim.Seen > Remembers) aim.Begin(gunner);
        aim.Last = aim.Who;
        aim.Seen = Time.Now;
    }

    /// <summary>A comrade sees him and says where: the gun turns there.</summary>
    static bool CalledOut(int side, LXBrain enemy) => Eyes.Known(side).TryGetValue(enemy, out var told) && Time.Now - told.When < CallLasts;

    /// <summary>The gunner sees himself what he shoots at: nobody falls the moment he comes into view.</summary>
    static bool MadeOut(LXBrain gunner, Node who) => who.Get<LXBrain>() is { } soldier ? gunner.Eyes.HasNoticed(soldier)
        : who.Get<LXCar>()!.Seats.Any(seat => seat.Rider && gunner.Eyes.HasNoticed(seat.Rider!));

    /// <summary>A man's head, or the middle of a vehicle with somebody in it. None: there is nobody to shoot at any more.</summary>
    static Vector3? PointOf(Node who) => who.Get<LXBrain>() is not { } soldier
        ? who.Get<LXCar>() is { Wrecked: false, Riders: > 0 } ? who.Position + 1.2f * Vector3.UnitY : null
        : soldier.Alive && !soldier.HandsRaised && !LXHealth.IsDown(soldier) ? soldier.Here + 0.9f * Vector3.UnitY : null;

    /// <summary>Nothing stands between them, nor smoke: neither his own roof nor the armour that he shoots at counts.</summary>
    static bool Clear(LXCar car, Vector3 from, Vector3 to, Node who)
    {
        if (LXSmoke.Blocks(from, to)) return false;
        const float own = 3;
        const float shortOf = 1;
        var way = to - from;
        var length = way.Length() - own - shortOf;
        return length <= 0 || !Physics.Ray(from + way.Normalised * own, way, length, out _, LXLayers.Ground,
            fits: hit => car.NotOwn(hit) && !(LXCar.Of(hit.Collider) is { } other && other.Node == who));
    }
}
