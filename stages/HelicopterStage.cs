using System.Collections;

namespace Lorvex.Stages;

/// <summary>
/// A player flies at Hostomel: he steps down from his door low over the ground, and from high up he jumps and comes down under a canopy.
/// </summary>
public sealed class HelicopterStage : Stage
{
    /// <summary>Metres over the ground, reached by four presses.</summary>
    const float High = 38;

    public override string Shows => "a player flies a helicopter, steps down from it low over the ground, and jumps from high up";

    public override string Size => "960x540";

    public override void Build()
    {
        BeginGame();
        LXNet.HostOffline("Marko", LXScenes.HostomelMap, capture: true, 1, 0, 4);
    }

    public override IEnumerator Play()
    {
        yield return PlayerAtNoon();
        yield return Wait.Seconds(2);
        var me = LXBattle.Instance!.OnFoot.Soldier!;
        var tent = LXCarTent.Of(1)!;
        var heli = LXCar.Spawn("Mi8", tent.Spot, tent.Turned, 1)!;
        heli.GetIn(me, LXCar.Driver);
        yield return StepsOut(heli, me);

        for (var end = Time.Now + 20; Time.Now < end && heli.Rotors!.Height > 1;) yield return null;
        heli.GetIn(me, LXCar.Driver);
        for (var press = 0; press < 4; press++)
        {
            Inject.Tap(Key.Space);
            yield return Wait.Seconds(0.3);
        }
        for (var end = Time.Now + 25; Time.Now < end && heli.Rotors!.Height < High;) yield return null;
        Check(heli.Rotors!.Height >= High, $"it rose to {heli.Rotors.Height:0} m only");
        Inject.Hold(Key.W, true);
        yield return Wait.Seconds(3);
        Inject.Hold(Key.W, false);
        yield return Picture("1-up");
        yield return Wait.Seconds(4);

        Inject.Tap(Key.E);
        yield return Wait.Seconds(0.3);
        Check(!me.Seated, "he doesn't get out up there");
        var eye = new Node("eye").Add(new Camera { Depth = 50, FieldOfView = 50 });
        for (var i = 0; i < 4; i++)
        {
            for (var end = Time.Now + 2.2; Time.Now < end;)
            {
                eye.Node.SetPose(me.Here + new Vector3(9, 2, 12), Rotations.Look(new Vector3(-9, 0, -12)));
                yield return null;
            }
            yield return Picture($"2-down-{i}");
        }
        eye.Node.Destroy();
        for (var end = Time.Now + 20; Time.Now < end && me.Alive && me.Body.Steering.Chute;) yield return null;
        yield return Wait.Seconds(2);
        Check(me.Alive && me.Here.Y - LXTrenchField.Now.HeightAt(me.Here) < 1.5f, "he isn't safely on the ground");
        Result = "he lives";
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
        var eye = new Node("eye").Add(new Camera { Depth = 50 });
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
}
