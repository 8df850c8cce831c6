using System.Collections;

namespace Lorvex.Stages;

/// <summary>A guest sees the host's player fly a drone, and flies his own over a bad line.</summary>
[Long]
public sealed class UplinkStage() : OnlineStage(bots: 0, delay: 40, loss: 0.05)
{
    public override string Shows =>
        "a guest watches the host's player send up a drone, and flies his own over a line with 40 ms delay, jitter and loss";

    private protected override IEnumerator Play(CommandedPlayer host, LXBrain me)
    {
        var his = LXBrain.All.Single(static soldier => soldier.Name == "Serhiy");
        host.Do("meet 3");
        yield return Wait.Until(() => Vector3.Distance(me.Here, his.Here) < 4.5f);
        yield return Press(host, "X");
        yield return LookAt(his, 3);
        yield return LookAt(his, () => his.Pilot.Drone);
        yield return Picture("1-his-drone-waits");
        Check(his.Pilot.Drone, "his drone isn't seen");
        yield return Press(host, "Semicolon");
        host.Do("hold Space");
        yield return LookAt(his, 1.2);
        host.Do("release Space");
        yield return Picture("2-he-flies");
        LXOverrides.Now.TestLookAt = null;

        Inject.Tap(Key.X);
        yield return Patiently(() => me.Pilot.Drone);
        Check(me.Pilot.Drone, "no drone rises");
        if (me.Pilot.Drone is not { } drone) yield break;
        yield return Wait.Real(1.5);
        Inject.Tap(Key.Semicolon);
        yield return Patiently(static () => LXPlaying.Is<LXPiloting>());
        yield return Hold(Key.Space, 2);
        var from = drone.Node.Position;
        var heading = drone.Node.Forward.Heading;
        for (var i = 0; i < 30; i++)
        {
            Inject.Look(new Vector2(40, 0));
            yield return null;
        }
        var before = Films();
        // a film of the screen needs one
        Pictures.DrawOnlyAsked = false;
        Inject.Tap(Key.F10);
        Inject.Hold(Key.W, true);
        yield return Wait.Real(2);
        yield return Picture("3-flies");
        float Flown() => (drone.Node.Position - from).Flat.Length();
        yield return Patiently(() => Flown() > 20);
        Inject.Hold(Key.W, false);
        Inject.Tap(Key.F10);
        Pictures.DrawOnlyAsked = true;
        yield return Wait.Real(1);
        var flown = Flown();
        var turned = Angles.Difference(heading, drone.Node.Forward.Heading);
        Check(flown > 20, $"it flew only {flown:0} m");
        Check(turned > 20, $"the mouse doesn't turn it: {turned:0}°");

        // in acro his own machine says how it lies, and the host flies it so
        var pad = Gamepads.Injected = new Gamepad();
        var plain = 0f;
        yield return Rises(drone, pad, boost: false, speed => plain = speed);
        yield return Wait.Real(1);
        var boosted = 0f;
        yield return Rises(drone, pad, boost: true, speed => boosted = speed);
        Check(boosted > 1.2f * plain, $"with RB his drone rises at {boosted:0} m/s, without at {plain:0}");
        pad.LeftStick = new(0, 0.4f);
        from = drone.Node.Position;
        yield return Wait.Real(0.5);
        pad.RightStick = new(0, 0.6f);
        yield return Wait.Real(0.25);
        pad.RightStick = default;
        yield return Wait.Real(1.5);
        yield return Picture("3-flies-in-acro");
        yield return Patiently(() => Flown() > 8);
        var acro = Flown();
        Check(acro > 8, $"a gamepad flies it only {acro:0} m");
        Gamepads.Injected = null;
        Inject.Tap(Key.Mouse0);
        yield return Wait.Real(0.7);
        yield return Picture("4-lost");
        yield return Patiently(() => LXPlaying.Is<LXOnFoot>() && !drone);
        yield return Wait.Real(0.5);
        Check(LXPlaying.Is<LXOnFoot>() && !drone, "he didn't come back from his flight");
        Check(drone.EndReason == LXDrone.End.Detonated, $"his drone burst, and he reads: {drone.EndReason}");
        yield return Picture("5-back");
        yield return Patiently(() => Films().Except(before).Any(FilmReader.IsWhole));
        Result = $"{flown:0} m, turned by {turned:0}°, {acro:0} m in acro, up at {plain:0} m/s and with boost at {boosted:0}, "
            + $"{FilmedPictures(before)} pictures of it filmed";
    }

    /// <summary>Straight up with full throttle: its speed over the second second, for on a bad line it stands still at times.</summary>
    static IEnumerator Rises(LXDrone drone, Gamepad pad, bool boost, Action<float> then)
    {
        pad.Set(PadButton.RightShoulder, boost);
        pad.LeftStick = new(0, 1);
        yield return Wait.Real(1);
        var at = Time.Real;
        var from = drone.Node.Position.Y;
        yield return Wait.Real(1);
        then((drone.Node.Position.Y - from) / (float)(Time.Real - at));
        pad.LeftStick = default;
        pad.Set(PadButton.RightShoulder, false);
    }

    /// <summary>How many of his flight the tablet's own film has; one of them is shown again.</summary>
    int FilmedPictures(string[] before)
    {
        var film = Films().Except(before).Where(FilmReader.IsWhole).Min();
        var pictures = film == null ? [] : FilmReader.Pictures(film);
        Check(pictures.Count > 10, $"F10 filmed {pictures.Count} pictures of his flight");
        if (pictures.Count > 0) File.WriteAllBytes(Path.Combine(Folder, "3-filmed.jpg"), pictures[pictures.Count / 2]);
        return pictures.Count;
    }

    static string[] Films() => Directory.GetFiles(Folders.Videos, "Lorvex_drone_*");

    static IEnumerator Press(CommandedPlayer host, string key)
    {
        host.Do("hold " + key);
        yield return Wait.Real(0.1);
        host.Do("release " + key);
    }
}
