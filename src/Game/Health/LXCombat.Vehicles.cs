namespace Lorvex;

/// <summary>Who stands in the way of a vehicle.</summary>
public sealed partial class LXCombat
{
    /// <summary>Metres a second from which it throws somebody down, breaks his bones, and kills him.</summary>
    public const float Throws = 3;

    const float Breaks = 5.5f;
    const float Kills = 10;

    // He is thrown along, a little slower than it drives, and upward by a share of that.
    const float Along = 0.8f;
    const float Up = 0.25f;

    /// <summary>On the host. Comrades come off with bruises: bots drive through their own lines.</summary>
    /// <param name="speed">With which it meets him.</param>
    public static void RunOver(LXBrain victim, LXCar car, Vector3 speed)
    {
        var soldier = victim.Body;
        var driver = car.DriverBrain;
        var hits = speed.Length() < Breaks || victim.Team == car.Team ? 0 : 2;
        if (hits > 0 && driver) Blame(soldier, driver!.Body, car.Kind.Name);
        LXAudio.BodyFall(victim.Here, speed.Length() / Kills);
        LXHitSound.Grunt(victim, victim.Here);
        var thrown = speed * Along + Vector3.UnitY * (speed.Length() * Up);
        soldier.ThrowDown(thrown, "run over by " + car.Kind.Id);
        if (hits > 0 && speed.Length() > Kills) LXHealth.KillNow(soldier, driver ? driver!.Body : null);
        for (var i = 0; i < hits && victim.Alive; i++)
        {
            var part = Nearest(soldier.Skeleton, car.Node.Position);
            LXHealth.Hit(driver ? driver!.Body : null, part, part.Rigid.Position, -speed.Normalised, speed.Normalised, WoundEnergy,
                exits: false, blast: true);
        }
        if (!victim.Alive) soldier.Fling(thrown);
    }
}
