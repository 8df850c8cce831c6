using System.Collections;

namespace Lorvex;

/// <summary>The battle itself: what the player sees of it, its map from all sides, who fights in it, and how it ends.</summary>
public sealed partial class LXCapture
{
    static readonly (Vector3 From, Vector3 To)[] andriivka =
        [
            (new(-14, 1.8f, 38), new(-70, 1, 100)), (new(-168, 3.2f, -32), new(-222, 0.5f, -14)),
            (new(118, 1.8f, 1.5f), new(60, 0.3f, 2.5f)),
            (new(-128, 7, -44), new(-165, 0, -66)), (new(-150, 2, 128), new(-60, 1, 150)), (new(60, 60, -170), default),
            (new(290, 45, -40), new(360, 0, 80)), (new(-35, 28, -70), new(-35, 0, 10)), (new(250, 9, -16), new(120, 2, 4)),
            (new(-330, 30, -60), new(-400, 0, 20)), (new(-5, 140, -260), new(0, 0, 30)),
        ],
        hostomel =
        [
            (new(285, 28, 0), new(377, 6, 150)), (new(365, 3, -65), new(-720, 0, -15)), (new(865, 2.2f, 20), new(725, 1, -40)),
            (new(625, 22, 200), new(650, 0, 300)), (new(-835, 25, -20), new(-847, 0, -85)), (new(125, 3, -90), new(25, 0, -112)),
            (new(480, 160, -320), new(330, 0, 60)),
        ],
        others = [(new(0, 120, -260), new(0, 0, -40)), (new(-220, 90, 0), default), (new(0, 35, -175), default)];

    /// <summary>Straight down; the first is of every map.</summary>
    static readonly (string? Map, Vector3 From, string Name)[] downward =
    [
        (null, new(0, 520, 0), "topdown"),
        (LXScenes.HostomelMap, new(0, 1750, 80), "topdown_hostomel"),
        (LXScenes.HostomelMap, new(475, 820, 80), "topdown_hostomel_ua"),
        (LXScenes.HostomelMap, new(-475, 820, 80), "topdown_hostomel_ru"),
        (LXScenes.AndriivkaMap, new(-210, 270, 28), "topdown_west"),
        (LXScenes.AndriivkaMap, new(210, 270, 28), "topdown_east"),
        (LXScenes.AndriivkaMap, new(340, 150, 70), "topdown_village"),
    ];

    static IEnumerator MapShots(Camera eye)
    {
        eye.FieldOfView = 60;
        eye.Far = LXScene.Hosto ? 2600 : 2000;
        var air = ClearAir();
        var (views, name) = LXScene.Strip ? (andriivka, "andriivka_") : LXScene.Hosto ? (hostomel, "hostomel_") : (others, "");
        foreach (var (i, (from, to)) in views.Index())
        {
            eye.Surroundings = from.Y > High ? air : null;
            yield return From(eye, from, to, name != "" ? name + i : $"overview_{from.X:0}_{from.Z:0}");
        }
        eye.Surroundings = air;
        foreach (var (map, from, called) in downward)
            if (map == null || map == LXScenes.CurrentMap)
                yield return Down(eye, from, called);
        eye.Surroundings = null;
    }

    /// <summary>Metres: from farther up one would only see haze.</summary>
    const float High = 25;

    static Surroundings ClearAir()
    {
        var air = Surroundings.Scene.Copy();
        air.Fog = FogKind.None;
        return air;
    }

    static IEnumerator Down(Camera eye, Vector3 from, string name)
    {
        if (eye) eye.Node.SetPose(from, Rotations.Euler(90, 0, 0));
        return CamShot(eye, name);
    }

    // ---- who fights ----

    static IEnumerator PlayerFromOutside(Camera eye, Camera view)
    {
        yield return Standing();
        if (Poser is not { Alive: true } soldier)
        {
            Miss("self");
            yield break;
        }
        var body = soldier.Body.Skeleton;
        var ahead = view.Node.Forward.Flat.Normalised;
        Log.Info($"[LX] capture : vue {view.Node.Rotation.ToEuler().Told("0")} tête "
            + $"{body.Head.Node.Position.Told()} bassin {soldier.Here.Told()} oeil "
            + view.Node.Position.Told());
        SeenByOthers(true);
        // his rifle comes down from his eyes
        yield return Wait.Seconds(1.2);
        foreach (var (i, yaw) in new[] { 90, 35, 160 }.Index())
            yield return Near(eye, soldier.Here + 2.4f * Turned(ahead, yaw) + 0.55f * Up, soldier.Here + 0.35f * Up, $"self_{i}");
        SeenByOthers(false);
    }

    static IEnumerator OthersFromNear(Camera eye)
    {
        var number = 0;
        foreach (var soldier in LXBrain.All.Where(static soldier => soldier.Alive && soldier != Poser && !soldier.Fallen && !soldier.Seated
            && !LXHealth.IsDown(soldier)).Take(2).ToArray())
        {
            number++;
            for (var i = 0; i < 5 && soldier && soldier.Body.Skeleton; i++)
            {
                yield return Near(eye, soldier.Here + 3.2f * Turned(Faces(soldier), 60) + 0.5f * Up, soldier.Here + 0.1f * Up,
                    $"soldier{number}_{i}");
                yield return Wait.Seconds(0.35);
            }
            foreach (var (i, (yaw, away, lower)) in new[] { (20, 0.9f, 0.02f), (180, 0.9f, 0.02f), (90, 1.6f, 0.35f) }.Index())
            {
                if (!soldier || !soldier.Body.Skeleton) break;
                var head = soldier.Body.Skeleton.Head.Node.Position;
                yield return Near(eye, head + away * Turned(Faces(soldier), yaw) + 0.1f * Up, head - lower * Up, $"close{number}_{i}");
            }
        }
        if (number == 0 && !Switches.Has("-lxnobots")) Miss("soldier1");

        static Vector3 Faces(LXBrain soldier) => soldier.Body.Skeleton.Chest.Node.Forward.Flat.Normalised;
    }

    static IEnumerator CarsInBattle(Camera eye)
    {
        for (var i = 0; i < 3; i++)
        {
            if (LXCar.Cars.Find(static car => car) is not { } car)
            {
                Log.Info("[LX] capture : pas de véhicule");
                yield break;
            }
            var at = car.Node.Position;
            Log.Info($"[LX] capture : véhicule {car.Kind.Name} {at.Told("0.0")}");
            yield return From(eye, at - 6 * car.Node.Forward + 4 * car.Node.Right + 2.5f * Up, at + 0.8f * Up, $"car_{i}");
            yield return Wait.Seconds(1.5);
        }
    }

    // ---- what the player sees ----

    static IEnumerator AsHeSeesIt()
    {
        for (var i = 0; i < 6; i++)
        {
            yield return Shot($"battle_{i}");
            yield return Wait.Seconds(9);
        }
        LXOverrides.Now.ForceAim = true;
        for (var i = 0; i < 3; i++) yield return Holding(static () => true, $"aim_{i}", 2.5);
        LXOverrides.Now.ForceAim = false;
    }

    // ---- how it ends ----

    static Wait Until(double seconds, Func<bool> fits)
    {
        var patience = Time.Now + seconds;
        return Wait.Until(() => fits() || Time.Now > patience);
    }

    static IEnumerator TheEnd()
    {
        var ending = LXBattle.Instance;
        // nobody waits for the end of a battle that plays itself; the next one lasts
        if (LXTestClient.On)
        {
            LXOverrides.Now.CaptureLimit = 1;
            LXOverrides.Now.EndOnTie = true;
        }
        yield return Until(120, static () => LXEndScreen.Open);
        LXOverrides.Now.CaptureLimit = LXFrontGame.CaptureLimit;
        LXOverrides.Now.EndOnTie = false;
        if (LXEndScreen.Open)
        {
            yield return Wait.Seconds(2);
            yield return Shot("endscreen");
        }
        // game time runs while a map loads: the clock on the wall tells when that takes too long
        var late = Time.Real + 120;
        yield return Wait.Until(() => (LXBattle.Instance != ending && !LXEndScreen.Open && InBattle) || Time.Real > late);
        yield return Wait.Seconds(8);
        yield return Shot("round2");
        if (BattleView is not { } view) yield break;
        var eye = Tripod("LX overview 2", view, 2000);
        eye.Surroundings = ClearAir();
        yield return Down(eye, new(0, 520, 0), "topdown2");
        yield return From(eye, new(120, 45, -200), default, "overview2");
        eye.Node.Destroy();
    }
}
