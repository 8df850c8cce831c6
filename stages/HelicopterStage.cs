using System.Collections;

namespace Lorvex.Stages;

/// <summary>
/// Men get into a player's helicopter at Hostomel. He flies them to a point that their side lacks: there some jump, and come down under
/// canopies; the others get out where he lands.
/// </summary>
public sealed class HelicopterStage : Stage
{
    const int Men = 5;
    const int Jumpers = 3;

    public override string Shows => "bots fly in a player's helicopter; some jump and come down under canopies, others where he lands";

    public override string Size => "960x540";

    public override void Build()
    {
        BeginGame();
        // enough of them, also when some have driven off before he is there
        LXNet.HostOffline("Marko", LXScenes.HostomelMap, capture: true, 1, 0, 16);
    }

    public override IEnumerator Play()
    {
        yield return PlayerAtNoon();
        yield return Wait.Seconds(2);
        var me = LXBattle.Instance!.OnFoot.Soldier!;
        var tent = LXCarTent.Of(1)!;
        var heli = LXCar.Spawn("Mi8", tent.Spot, tent.Turned, 1)!;
        heli.GetIn(me, LXCar.Driver);
        // who has far to go comes along
        for (var end = Time.Now + 60; Time.Now < end && heli.Riders < Men + 1;) yield return null;
        Check(heli.Riders > Men, $"only {heli.Riders - 1} men got in");
        yield return Picture("1-aboard");
        for (var press = 0; press < 4; press++)
        {
            Inject.Tap(Key.Space);
            yield return Wait.Seconds(0.3);
        }
        for (var end = Time.Now + 25; Time.Now < end && heli.Rotors!.Height < 38;) yield return null;
        Check(heli.Rotors!.Height >= 38, $"it rose to {heli.Rotors.Height:0} m only");
        yield return Picture("2-up");

        // to the point nearest to them, and still over it
        var goal = LXBasePoint.All.Where(static point => !point.HomeBase && point.Owner != 1)
            .MinBy(point => Vector3.Distance(point.Node.Position, heli.Node.Position))!.Node.Position;
        List<LXBrain> men = [.. heli.Seats.Skip(1).Select(static seat => seat.Rider).OfType<LXBrain>()], jumpers = [];
        for (var end = Time.Now + 90; Time.Now < end && jumpers.Count < Jumpers;)
        {
            Fly(heli, goal);
            yield return null;
            jumpers = men.FindAll(man => man.Alive && !heli.Seats.Any(seat => seat.Rider == man));
        }
        foreach (var key in (Key[])[Key.W, Key.A, Key.D]) Inject.Hold(key, false);
        Check(jumpers.Count >= Jumpers,
            $"only {jumpers.Count} jumped, {(goal - heli.Node.Position).Flat.Length():0} m from where they want to be");
        if (jumpers.Count < Jumpers) yield break;
        // quickly down, so that nobody else jumps
        Inject.Hold(Key.LeftControl, true);
        var eye = new Node("eye").Add<Camera>();
        eye.Depth = 50;
        eye.FieldOfView = 50;
        for (var i = 0; i < 4; i++)
        {
            for (var end = Time.Now + 2.2; Time.Now < end;)
            {
                var at = jumpers[1].Here;
                eye.Node.SetPose(at + new Vector3(9, 2, 12), Rotations.Look(new Vector3(-9, 0, -12)));
                yield return null;
            }
            yield return Picture($"3-down-{i}");
        }
        for (var end = Time.Now + 20; Time.Now < end && heli.Riders > 1;) yield return null;
        Inject.Hold(Key.LeftControl, false);
        eye.Node.SetPose(heli.Node.PointToWorld(new(-13, 3, 12)), Rotations.Look(heli.Node.Rotation * new Vector3(13, -2, -12)));
        yield return Picture("4-landed");
        yield return Wait.Seconds(5);
        Check(jumpers.TrueForAll(static man => man.Alive && man.Here.Y < 3), "they aren't safely on the ground");
        Check(heli.Riders == 1, $"{heli.Riders - 1} men don't get out at {heli.Rotors.Height:0} m");
        eye.Node.Destroy();
        yield return StepsOut(heli, me);
        Result = $"{men.Count} men flew along, {men.Count(static man => man.Alive)} live";
    }

    /// <summary>Low over the ground its pilot steps down from his door.</summary>
    IEnumerator StepsOut(LXCar heli, LXBrain me)
    {
        const float Low = 4;
        var rotors = heli.Rotors!;
        Inject.Hold(Key.LeftControl, true);
        yield return Wait.Seconds(3);
        Inject.Hold(Key.LeftControl, false);
        var stood = heli.Node.Position;
        yield return Wait.Seconds(2);
        Check(Vector3.Distance(stood, heli.Node.Position) < 0.03f, "it doesn't stand still with its pilot");
        Inject.Tap(Key.Space);
        for (var end = Time.Now + 15; Time.Now < end && rotors.Height < 9;) yield return null;
        Inject.Hold(Key.LeftControl, true);
        for (var end = Time.Now + 5; Time.Now < end && rotors.Wanted > Low;) yield return null;
        Inject.Hold(Key.LeftControl, false);
        yield return Wait.Seconds(5);
        var height = rotors.Height;
        Inject.Tap(Key.E);
        yield return Wait.Seconds(0.3);
        var eye = new Node("eye").Add<Camera>();
        eye.Depth = 50;
        eye.Node.SetPose(me.Here + heli.Node.Rotation * new Vector3(-9, 1.5f, 8),
            Rotations.Look(heli.Node.Rotation * new Vector3(9, 0, -8)));
        yield return Picture("5-steps-out");
        var feet = me.Here.Y - LXTrenchField.Now.HeightAt(me.Here);
        Check(!me.Seated && feet < 1.5f, $"from {height:0.0} m he stands {feet:0.0} m over the ground");
        for (var i = 0; i < 3; i++)
        {
            yield return Wait.Seconds(1.2);
            yield return Picture($"5-steps-out-{i}");
        }
        Check(me.Alive, "it came down on him");
        eye.Node.Destroy();
    }

    /// <summary>As somebody flies with three keys: he lets it slow down in time.</summary>
    static void Fly(LXCar heli, Vector3 goal)
    {
        const float slows = 1.3f;
        const float near = 15;
        var way = (goal - heli.Node.Position).Flat;
        var aside = Angles.Difference(heli.Node.Forward.Heading, way.Heading);
        var far = way.Length() > near;
        Inject.Hold(Key.W, far && MathF.Abs(aside) < 40 && way.Length() > heli.Speed * slows + near);
        Inject.Hold(Key.A, far && aside < -4);
        Inject.Hold(Key.D, far && aside > 4);
    }
}
