namespace Lorvex;

/// <summary>What a director does on the map itself: he points at somebody, or at a place where something shall be.</summary>
public sealed class Staging(LXCine set)
{
    /// <summary>What the next tap on the map does.</summary>
    public enum Pick { None, PlaceBot, Path, Face, PlaceCar, MoveCar, CarPath, Strike }

    // Of the screen's height: so near a tap still finds a soldier or a vehicle, the latter a little sooner.
    const float NearBot = 0.07f;
    const float NearCar = 0.1f;
    const float CarsFirst = 0.8f;

    // Metres above their middle at which one points at them.
    const float OverBot = 0.4f;
    const float OverCar = 1;

    // Metres between two of a group, in rows of three, and how far ahead they look.
    const float Aside = 1.6f;
    const float Back = 1.8f;
    const float LooksAt = 40;

    const int InRow = 3;

    public Pick Mode { get; private set; }

    /// <summary>Pointed at since this mode began.</summary>
    public readonly List<Vector3> Points = [];

    // ---- who and what comes next ----

    public int Side, Unit, Class, Stance;
    public int Count = 1;
    public int CarSide, CarKind;
    public FilmStrikes.Kind StrikeKind;
    public float Delay = 10;

    /// <summary>The next way is run.</summary>
    public bool Runs;

    /// <summary>A tap adds to those who are chosen, or takes away.</summary>
    public bool Group;

    /// <summary>From now on taps do this. The panel makes room for the map.</summary>
    public void Begin(Pick mode)
    {
        Mode = mode;
        set.Panel.Open = false;
        Points.Clear();
    }

    /// <summary>Back to the panel.</summary>
    public void End()
    {
        Mode = Pick.None;
        set.Panel.Open = true;
        Points.Clear();
    }

    // ---- a tap, in pixels from the top left ----

    public void Tap(Vector2 at)
    {
        if (Mode == Pick.None)
        {
            if (set.Panel.Open) SelectAt(at);
        }
        else if (FilmCamera.WorldPoint(at) is { } point) Tap(point);
    }

    void Tap(Vector3 point)
    {
        switch (Mode)
        {
            case Pick.PlaceBot:
                PlaceBots(point);
                break;
            case Pick.PlaceCar:
                PlaceCar(point);
                break;
            case Pick.Face:
                foreach (var soldier in set.Bots.Chosen) set.Bots.Ctl(soldier).LookAt(BotCtl.Over(point));
                End();
                break;
            case Pick.MoveCar:
                if (set.Cars.Chosen is { } car) FilmCars.MoveCar(car, point);
                End();
                break;
            default:
                Points.Add(point);
                break;
        }
    }

    /// <summary>Whoever is nearest to it on the screen.</summary>
    public void SelectAt(Vector2 at)
    {
        if (Camera.Main is not { } lens || !lens) return;
        var chosen = set.Bots.Chosen;
        var (bot, toBot) = Nearest(LXBrain.All.Where(static one => one && one.Alive && one != LXNet.MySoldier), NearBot,
            static one => one.Here + new Vector3(0, OverBot, 0));
        var (car, toCar) = Nearest(LXCar.Cars.Where(static one => one), NearCar,
            static one => one.Node.Position + new Vector3(0, OverCar, 0));
        if (bot != null && (car == null || toBot < CarsFirst * toCar))
        {
            if (!Group) chosen.Clear();
            if (!chosen.Remove(bot)) chosen.Add(bot);
            set.Panel.Tab = FilmPanel.Tabs.Selection;
        }
        else if (car != null)
        {
            set.Cars.Chosen = car;
            set.Panel.Tab = FilmPanel.Tabs.Vehicles;
        }
        else if (!Group)
        {
            chosen.Clear();
            set.Cars.Chosen = null;
        }

        (T? One, float Away) Nearest<T>(IEnumerable<T> all, float reach, Func<T, Vector3> middle) where T : class
        {
            var found = (T?)null;
            var nearest = reach * Window.Height;
            foreach (var one in all)
            {
                var seen = lens.WorldToScreen(middle(one));
                var away = Vector2.Distance(new(seen.X, Window.Height - seen.Y), at);
                if (seen.Z > 0 && away < nearest)
                {
                    found = one;
                    nearest = away;
                }
            }
            return (found, nearest);
        }
    }

    // ---- placing ----

    /// <summary>In rows across the director's view, the first around the point.</summary>
    public void PlaceBots(Vector3 at)
    {
        var view = Camera.Main is { } lens && lens ? lens.Node : null;
        var right = view?.Right.Flat.Normalised ?? Vector3.UnitX;
        var ahead = view?.Forward.Flat.Normalised ?? Vector3.UnitZ;
        var (_, stance, aims) = FilmCast.Stances[Stance];
        for (var i = 0; i < Count; i++)
        {
            var aside = Count < 2 ? 0 : Aside * (i % InRow - 1);
            if (HeldBots.SpawnBot(at + right * aside - ahead * (Back * (i / InRow)), Side, Unit, Class) is not { } soldier) continue;
            var told = Stance == 0 ? set.Bots.Ctl(soldier) : set.Bots.Hold(soldier);
            told.Stance = stance;
            told.Aim = aims;
            told.Face = BotCtl.Over(soldier.Here + ahead * LooksAt);
        }
    }

    /// <summary>Facing where the director looks.</summary>
    public void PlaceCar(Vector3 at)
    {
        var kind = LXVehKind.All[Math.Clamp(CarKind, 0, LXVehKind.All.Length - 1)];
        var heading = Camera.Main is { } lens && lens ? lens.Node.Forward.Heading : 0;
        LXCar? car = null;
        try
        {
            car = LXCar.Spawn(kind.Id, at + new Vector3(0, kind.Heli ? 0.5f : 0.3f, 0), Rotations.Euler(0, heading, 0), CarSide);
        }
        catch (Exception error)
        {
            Log.Warn($"[LX] CINÉ véhicule : {error.Message}");
        }
        if (car == null)
        {
            set.Panel.Note("Véhicule indisponible : " + kind.Name, 3);
            return;
        }
        set.Cars.Ctl(car);
        set.Cars.Chosen = car;
        set.Panel.Tab = FilmPanel.Tabs.Vehicles;
        End();
    }

    /// <summary>The points are right: whoever they are for goes there.</summary>
    public void Validate()
    {
        if (Mode == Pick.CarPath && set.Cars.Chosen is { } car && car)
        {
            set.Cars.CarCrew(car, LXCar.Driver);
            set.Cars.Ctl(car).Follow(Points);
        }
        else if (Mode == Pick.Path) set.Bots.OrderPath(Points, Runs);
        else if (Mode == Pick.Strike)
        {
            set.Strikes.Order(StrikeKind, Points, Delay);
            set.Panel.Note($"{Points.Count} frappe(s) dans {Delay:0} s", 2.5f);
        }
        End();
    }
}
