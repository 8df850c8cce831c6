using System.Collections;

namespace Lorvex.Stages;

/// <summary>
/// Bots order a vehicle, gather, drive to the front, get out and go on by foot. Once it has driven off, the player rides along; the eye
/// goes with them. -map chooses where, -lxplay how many seconds it is watched.
/// </summary>
public sealed class CrewsStage : Stage
{
    public override string Shows => "bots take a vehicle, a player rides along, they drive to where they are needed and get out";

    public override string Size => "960x540";

    public override void Build()
    {
        BeginGame();
        LXNet.HostOffline("Marko", Switches.Text("-map") ?? LXScenes.AndriivkaMap, capture: true, 0,
            Switches.Number("-lxbots", 10), Switches.Number("-lxbots", 10));
    }

    public override IEnumerator Play()
    {
        yield return PlayerAtNoon();
        var until = Time.Now + 200;
        var me = Me!;
        LXCar? car = null;
        while (Time.Now < until && car == null)
        {
            car = LXCar.Cars.Find(car => car.Team == me.Team && LXBotDrive.IsBot(car.DriverBrain) && car.SpeedKmh > 5);
            yield return null;
        }
        Check(car != null, "nobody drives");
        if (car == null) yield break;
        Check(car.GetIn(me), "there is no seat for the player");

        until = Time.Now + Switches.Number("-lxplay", 30);
        var eye = new Node("eye").Add(new Camera { Depth = 50, FieldOfView = 50 });
        var from = car.Node.Position;
        var riders = car.Riders;
        var picture = 0;
        var last = from;
        var driven = 0f;
        var next = Time.Now;
        while (Time.Now < until && car && !car.Wrecked && car.DriverBrain)
        {
            var at = car.Node.Position;
            driven += Vector3.Distance(at, last);
            last = at;
            var stands = at + car.Node.Rotation * new Vector3(6, 3.5f, -9);
            eye.Node.SetPose(stands, Rotations.Look(at + Vector3.UnitY - stands));
            if (Time.Now >= next)
            {
                yield return Picture($"{picture++:00}");
                next = Time.Now + 6;
            }
            yield return null;
        }
        for (var end = Time.Now + 3; Time.Now < end;) yield return null;
        yield return Picture("out");
        Check(driven > 30, $"it drove {driven:0} m");
        Result = $"{car.Kind.Name} with {riders} men drove {driven:0} m, {Vector3.Distance(from, last):0} m from where it began; "
            + (car.Wrecked ? "destroyed" : car.DriverBrain ? "still on its way" : "all got out");
    }
}
