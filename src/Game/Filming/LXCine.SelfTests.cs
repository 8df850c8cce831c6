using System.Collections;
using System.Globalization;

namespace Lorvex;

/// <summary>
/// The set tries itself: "-lxcinetest folder" stages a scene, "-lxcinetap folder" goes the way of fingers. Both leave pictures and quit.
/// </summary>
public sealed partial class LXCine
{
    const string TestSwitch = "-lxcinetest";
    const string TapSwitch = "-lxcinetap";

    // Seconds for a map to come, for which the set tells how it is, and between two such lines.
    const double MapSeconds = 120;
    const double WatchSeconds = 180;
    const double WatchEvery = 5;

    protected override void Start()
    {
        if (LXUnattended.Folder(TestSwitch) is { } scene) Run(Test(scene));
        if (LXUnattended.Folder(TapSwitch) is { } taps) Run(TapTest(taps));
        Run(Watch());
    }

    static Wait Shot(string folder, string name)
    {
        Pictures.SaveScreen(Path.Combine(folder, name + ".png"));
        return Wait.Real(1);
    }

    Wait MapThere()
    {
        var latest = Time.Real + MapSeconds;
        return Wait.Until(() => LXBattle.Instance && Eye.Ready && !LXLoader.Busy || Time.Real > latest);
    }

    IEnumerator Test(string folder)
    {
        yield return null;
        Pick(LXScenes.MapNames[0]);
        yield return MapThere();
        yield return Wait.Real(6);
        yield return Shot(folder, "cine_0_vide");

        var ahead = Eye.Rotation.Forward.Flat.Normalised;
        var right = Eye.Rotation.Right.Flat.Normalised;
        var middle = FilmCamera.Ground(Eye.Position + 14 * ahead);
        var placed = 0;
        for (var unit = 0; unit < 3; unit++)
        {
            Place(0, unit, 0, 2 * unit - 3, 0, BotCtl.Posture.Standing);
            Place(0, unit, 1, 2 * unit - 3, 2, BotCtl.Posture.Crouched);
        }
        for (var unit = 0; unit < 2; unit++)
        {
            Place(1, unit, 0, 2 * unit + 3, 4, BotCtl.Posture.Standing);
            Place(1, unit, 3, 2 * unit + 3, 6, BotCtl.Posture.Standing);
        }
        Staging.CarSide = 0;
        Staging.CarKind = 0;
        Staging.PlaceCar(FilmCamera.Ground(middle + 10 * ahead - 8 * right));
        Panel.Open = false;
        Log.Info($"[LX] CINÉ test : {placed} bots, véhicule {Cars.Chosen?.Kind.Id ?? "aucun"}");
        yield return Wait.Real(4);
        yield return Shot(folder, "cine_1_bots");

        Panel.Tab = FilmPanel.Tabs.Bots;
        Panel.Open = true;
        yield return Wait.Real(1);
        yield return Shot(folder, "cine_2_menu");

        Panel.Open = false;
        Sky.Sky = LXWeather.Sky.Rain;
        Sky.TimeOfDay = 0.74f;
        Strikes.Fire(FilmStrikes.Kind.Explosion, middle + 25 * ahead);
        Strikes.Fire(FilmStrikes.Kind.DroneFpv, middle + 30 * ahead + 6 * right);
        Strikes.Fire(FilmStrikes.Kind.Gerbera, middle + 40 * ahead - 10 * right);
        // drones fly in game time, which a slow machine stretches
        yield return Wait.Seconds(3);
        yield return Shot(folder, "cine_3_pluie_soir");
        yield return Wait.Seconds(9);
        yield return Shot(folder, "cine_4_frappes");
        Log.Info("[LX] CINÉ test fini");
        Engine.Quit();

        void Place(int side, int unit, int part, float aside, float away, BotCtl.Posture stance)
        {
            if (HeldBots.SpawnBot(middle + aside * right + away * ahead, side, unit, part) is not { } soldier) return;
            placed++;
            var told = Bots.Hold(soldier);
            told.Stance = stance;
            told.Aim = side == 0 && unit == 1;
        }
    }

    /// <summary>Shares of the screen from the top left, and what falls there.</summary>
    static readonly (Vector2 At, FilmStrikes.Kind Kind)[] taps =
    [
        (new(0.5f, 0.75f), FilmStrikes.Kind.Explosion), (new(0.35f, 0.65f), FilmStrikes.Kind.Mortar),
        (new(0.65f, 0.62f), FilmStrikes.Kind.Gerbera), (new(0.5f, 0.6f), FilmStrikes.Kind.DroneFpv),
    ];

    IEnumerator TapTest(string folder)
    {
        yield return Wait.Real(3);
        yield return Shot(folder, "tap_0_choix");
        var screen = new Vector2(Window.Width, Window.Height);
        Log.Info($"[LX] CINÉ tap : {LXTap.ClickAt(new Vector2(0.5f, 0.33f) * screen, 0)}");
        yield return MapThere();
        yield return Wait.Real(4);
        Pictures.SaveScreen(Path.Combine(folder, "tap_1.png"));

        foreach (var (i, (at, kind)) in taps.Index())
        {
            Staging.Begin(Staging.Pick.Strike);
            Staging.Tap(at * screen);
            foreach (var point in Staging.Points)
                Log.Info($"[LX] CINÉ frappe {FilmStrikes.StrikeNames[(int)kind]} visée {Text(point)} (caméra {Text(Eye.Position)}, "
                    + $"{MathF.Round(Vector3.Distance(Eye.Position, point))} m)");
            Strikes.Order(kind, Staging.Points, 0);
            Staging.End();
            Panel.Open = false;
            yield return Wait.Real(i == 0 ? 2 : 1);
        }
        yield return Shot(folder, "tap_2_frappes");
        for (var i = 3; i <= 6; i++)
        {
            yield return Wait.Real(8);
            yield return Shot(folder, $"tap_{i}");
        }
        Panel.Tab = FilmPanel.Tabs.Map;
        Panel.Open = true;
        yield return Wait.Real(1);
        yield return Shot(folder, "tap_7_carte");
        Engine.Quit();
    }

    /// <summary>What the set waits for, should a map not come.</summary>
    IEnumerator Watch()
    {
        for (var began = Time.Real; Time.Real - began < WatchSeconds;)
        {
            yield return Wait.Real(WatchEvery);
            var lens = Camera.Main is { } eye && eye ? $"{eye.Node.Name} {Text(eye.Node.Position)}" : "aucune";
            Log.Info($"[LX] CINÉ état : choix {Picking}, chargement {LXLoader.Busy}, bataille {(bool)LXBattle.Instance}, "
                + $"soldat {(bool)LXNet.MySoldier}, caméra prête {Eye.Ready}, image {lens}, scène {Scenes.Current.Name}, "
                + $"état réseau {LXNet.Session}");
        }
    }

    static string Text(Vector3 at) => string.Create(CultureInfo.InvariantCulture, $"({at.X:0.00}, {at.Y:0.00}, {at.Z:0.00})");
}
