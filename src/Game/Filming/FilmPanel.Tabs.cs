namespace Lorvex;

/// <summary>The tabs. They keep nothing: each row shows what is, and a press changes it.</summary>
public sealed partial class FilmPanel
{
    static readonly string[] sides = ["UKRAINE", "RUSSIE"];
    static readonly string[] classes = [.. FilmCast.Classes.Select(static one => one.Name)];
    static readonly string[] stances = [.. FilmCast.Stances.Select(static one => one.Name)];
    static readonly string[][] units = [.. FilmCast.Units.Select(static side => side.Select(static unit => unit.Name).ToArray())];
    static readonly string[] vehicles = [.. LXVehKind.All.Select(static kind => kind.Name != "" ? kind.Name : kind.Id)];

    static readonly int[] counts = [1, 3, 5], rates = [60, 90, 120];

    /// <summary>Seconds until the first strike.</summary>
    static readonly float[] delays = [0, 5, 10, 30, 60];

    static readonly string[] delayNames = [.. delays.Select(static delay => $"{delay:0} s")];

    static readonly (string Name, float Time)[] hours =
        [("AUBE", 0.02f), ("MATIN", 0.15f), ("MIDI", 0.4f), ("SOIR", 0.74f), ("NUIT", 0.9f)];

    static readonly string[] hourNames = [.. hours.Select(static hour => hour.Name)];

    void Draw(Tabs tab)
    {
        switch (tab)
        {
            case Tabs.Bots: TabBots(); break;
            case Tabs.Selection: TabSel(); break;
            case Tabs.Vehicles: TabCars(); break;
            case Tabs.Strikes: TabStrikes(); break;
            case Tabs.Sky: TabSky(); break;
            case Tabs.Camera: TabCam(); break;
            default: TabMap(); break;
        }
    }

    void TabBots()
    {
        var staging = set.Staging;
        Label("CAMP");
        Choice(sides, staging.Side, side =>
        {
            staging.Side = side;
            staging.Unit = 0;
        });
        Label("UNITÉ");
        Choice(units[staging.Side], staging.Unit, unit => staging.Unit = unit);
        Label("CLASSE");
        Choice(classes, staging.Class, part => staging.Class = part, perRow: 3);
        Label("À LA POSE");
        Choice(stances, staging.Stance, stance => staging.Stance = stance);
        Choice(["x1", "x3", "x5"], staging.Count switch { 1 => 0, 3 => 1, _ => 2 }, number => staging.Count = counts[number]);
        Buttons(("POSER (toucher la carte)", () => staging.Begin(Staging.Pick.PlaceBot)),
            ("SUPPRIMER CE CAMP", () => Remove(LXBrain.All.Where(soldier => soldier && soldier.Team == staging.Side))));
    }

    static void Remove(IEnumerable<LXBrain> soldiers)
    {
        foreach (var soldier in soldiers.ToArray()) LXNet.CineRemove(soldier);
    }

    void TabSel()
    {
        var staging = set.Staging;
        var chosen = set.Bots.Chosen;
        chosen.RemoveAll(static soldier => !soldier || !soldier.Alive);
        Label(chosen.Count == 0 ? "Touche un bot (menu ouvert) pour le choisir" : $"{chosen.Count} bot(s) choisi(s)");
        Toggles(("GROUPE (plusieurs)", staging.Group, () => staging.Group = !staging.Group), ("TOUT DÉSÉLECT.", false, chosen.Clear));
        if (chosen.Count == 0) return;

        // what the first one does is lit, and a press makes all alike
        var first = set.Bots.Ctl(chosen[0]);
        var aims = !first.Aim;
        var fires = !first.Fire;
        Choice(["IA LIBRE", "PILOTÉ"], first.Free ? 0 : 1, held => Tell(told => told.Free = held == 0));
        Choice(["DEBOUT", "ACCROUPI", "À GENOUX"], (int)first.Stance, stance =>
            Tell(told =>
            {
                told.Stance = (BotCtl.Posture)stance;
                told.Free = false;
            }));
        Toggles(("EN VISÉE", first.Aim, () => Tell(told =>
        {
            told.Aim = aims;
            told.Free = false;
        })),
            ("TIRER", first.Fire, () => Tell(told =>
            {
                told.Fire = fires;
                told.Free = false;
            })),
            ("REGARDER…", false, () => staging.Begin(Staging.Pick.Face)));
        Toggles(("MARCHE", !staging.Runs, () => staging.Runs = false), ("COURSE", staging.Runs, () => staging.Runs = true),
            ("CHEMIN…", false, () => staging.Begin(Staging.Pick.Path)), ("STOP", false, () => Tell(static told => told.Stop())));
        Toggles(("SUIVRE (caméra)", set.Eye.Follows == chosen[0], () => set.Eye.Follows = set.Eye.Follows == chosen[0] ? null : chosen[0]),
            ("TUER", false, () => chosen.ToList().ForEach(LXNet.Kill)), ("SUPPRIMER", false, () =>
            {
                Remove(chosen);
                chosen.Clear();
            }));
        if (set.Cars.Chosen is { } car && car)
            Buttons(("MONTER DANS LE VÉHICULE", () => chosen.ForEach(soldier => car.GetIn(soldier))));

        void Tell(Action<BotCtl> order) => chosen.ForEach(soldier => order(set.Bots.Ctl(soldier)));
    }

    void TabCars()
    {
        var staging = set.Staging;
        Label("CAMP");
        Choice(sides, staging.CarSide, side => staging.CarSide = side);
        Label("VÉHICULE");
        Choice(vehicles, staging.CarKind, kind => staging.CarKind = kind, perRow: 4);
        Buttons(("POSER (toucher la carte)", () => staging.Begin(Staging.Pick.PlaceCar)));
        if (set.Cars.Chosen is not { } car || !car)
        {
            Label("Touche un véhicule (menu ouvert) pour le choisir");
            return;
        }

        Label($"VÉHICULE CHOISI : {car.Kind.Name}{(car.Wrecked ? " (détruit)" : "")}");
        Buttons(("↺ 30°", () => FilmCars.TurnCar(car, -30)), ("↻ 30°", () => FilmCars.TurnCar(car, 30)),
            ("DÉPLACER…", () => staging.Begin(Staging.Pick.MoveCar)));
        Buttons(("CONDUCTEUR", () => set.Cars.CarCrew(car, LXCar.Driver)), ("TIREUR", () => set.Cars.CarCrew(car, LXCar.Gunner)),
            ("TRAJET…", () => staging.Begin(Staging.Pick.CarPath)));
        if (set.Cars.Told(car) is { } told)
            Stepper("Vitesse", $"{MathF.Round(told.Speed * 3.6f)} km/h", () => told.Speed = MathF.Max(told.Speed - 2, 2),
                () => told.Speed = MathF.Min(told.Speed + 2, 30));
        Buttons(("STOP", () => set.Cars.Stop(car)), ("DÉTRUIRE", () => car.Harm.Wreck()), ("SUPPRIMER", () => set.Cars.Remove(car)));
    }

    void TabStrikes()
    {
        var staging = set.Staging;
        Label("TYPE");
        Choice(FilmStrikes.StrikeNames, (int)staging.StrikeKind, kind => staging.StrikeKind = (FilmStrikes.Kind)kind, perRow: 2);
        Label("DÉLAI");
        Choice(delayNames, Array.IndexOf(delays, staging.Delay), delay => staging.Delay = delays[delay]);
        Buttons(("CHOISIR LES POINTS…", () => staging.Begin(Staging.Pick.Strike)));
        var waiting = set.Strikes.Waiting;
        Label(waiting == 0 ? "Aucune frappe en attente" : $"{waiting} frappe(s) en attente");
        if (waiting > 0) Buttons(("ANNULER LES FRAPPES", set.Strikes.Cancel));
    }

    void TabSky()
    {
        var sky = set.Sky;
        Label("HEURE");
        Choice(hourNames, -1, hour => sky.TimeOfDay = hours[hour].Time);
        Stepper("Heure", $"{MathF.Round(100 * sky.TimeOfDay)} %", () => sky.TimeOfDay -= 0.02f, () => sky.TimeOfDay += 0.02f);
        Label("LE TEMPS");
        Choice(["FIGÉ", "x1", "x10", "x60"], sky.TimeSpeed, speed => sky.TimeSpeed = speed);
        Label("MÉTÉO");
        Choice(["CLAIR", "NUAGEUX", "BROUILLARD", "PLUIE"], (int)sky.Sky, wanted => sky.Sky = (LXWeather.Sky)wanted);
    }

    void TabCam()
    {
        var eye = set.Eye;
        Stepper("Vitesse", $"{eye.Speed:0.0} m/s", () => eye.Speed = MathF.Max(eye.Speed / 1.3f, 0.5f),
            () => eye.Speed = MathF.Min(eye.Speed * 1.3f, 80));
        Stepper("Sensibilité", $"{eye.Sensitivity:0.00}", () => eye.Sensitivity = MathF.Max(eye.Sensitivity / 1.2f, 0.1f),
            () => eye.Sensitivity = MathF.Min(eye.Sensitivity * 1.2f, 4));
        Stepper("Lissage (fluide)", $"{MathF.Round(100 * eye.Smoothing)} %", () => eye.Smoothing = MathF.Max(eye.Smoothing - 0.1f, 0),
            () => eye.Smoothing = MathF.Min(eye.Smoothing + 0.1f, 1.5f));
        Stepper("Champ (zoom)", $"{MathF.Round(eye.FieldOfView)}°", () => eye.FieldOfView = MathF.Max(eye.FieldOfView - 5, 15),
            () => eye.FieldOfView = MathF.Min(eye.FieldOfView + 5, 100));
        Choice(["VOL À PLAT", "VOL LIBRE"], eye.FreeFly ? 1 : 0, way => eye.FreeFly = way == 1);
        Label("IMAGE");
        Choice(["ULTRA", "HAUTE", "MOYENNE"], Math.Clamp(LXPerfMode.Gfx - 1, 0, 2), quality => LXPerfMode.Gfx = quality + 1);
        Choice(["60 i/s", "90 i/s", "120 i/s"], LXCine.Fps switch { <= 60 => 0, <= 90 => 1, _ => 2 }, rate => LXCine.Fps = rates[rate]);
        Buttons(("CACHER LA BULLE (bouton RETOUR ou 3 doigts pour la revoir)", () =>
        {
            BubbleHidden = true;
            Open = false;
        }));
        Gui.Label(new Rect(area.X, y, area.Width, 1.6f * row), Help, small);
        y += 1.6f * row;
    }

    static string Help => Device.TouchControls ? "Gauche : avancer · Droite : regarder · Bord droit : monter / descendre"
        : "ZQSD / WASD : avancer · Clic droit : regarder · E / Ctrl : monter / descendre · F10 : filmer";

    void TabMap()
    {
        Label("CHANGER DE CARTE");
        foreach (var map in LXScenes.MapNames) Buttons((map.ToUpperInvariant(), () => set.Pick(map)));
        Toggles(("OBUS D'AMBIANCE", LXCine.AmbientShells, static () => LXCine.AmbientShells = !LXCine.AmbientShells));
        Label("APPLI");
        Buttons(("QUITTER LORVEX CINÉ", static () => Engine.Quit()));
    }
}
