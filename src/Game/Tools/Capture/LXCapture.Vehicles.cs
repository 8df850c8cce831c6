using System.Collections;

namespace Lorvex;

/// <summary>Every kind of vehicle, from outside and as those see it who sit in it. Only one stands there at a time.</summary>
public sealed partial class LXCapture
{
    static readonly string[] sideNames = ["ua", "ru"];

    /// <summary>One to look at: nobody drives it. None if this side has no such kind, or it can't be made.</summary>
    static LXCar? Display(LXVehKind kind, int side, Vector3 at)
    {
        if ((side == 0 ? kind.ModelUA : kind.ModelRU) is not { } model || LXModels.Get(model) == null) return null;
        LXCar? car = null;
        Try($"capture véhicule {kind.Id}", () => car = LXCar.Spawn(kind.Id, at, Rotations.Euler(0, 30, 0), side, puppet: true));
        return car;
    }

    // ---- from outside ----

    /// <summary>Where they stand one after the other.</summary>
    static readonly Vector3 display = new(330, 0, -150);

    // Metres to the camera: of a helicopter, of what weighs more than this, and of all others.
    const float FromHeli = 26;
    const float FromHeavy = 12;
    const float FromOthers = 9;
    const float Heavy = 20_000;

    internal static IEnumerator VehicleShots(Camera eye, IEnumerable<LXVehKind> kinds, Vector3 place)
    {
        eye.FieldOfView = 32;
        foreach (var kind in kinds)
            for (var side = 0; side < 2; side++)
            {
                if (Display(kind, side, Floor(place)) is not { } car) continue;
                car.Turret?.SetTurret(35, 8);
                yield return null;
                var away = kind.Heli ? FromHeli : kind.Mass > Heavy ? FromHeavy : FromOthers;
                var at = car.Node.Position;
                yield return From(eye, at + away * Turned(new(0.75f, 0.32f, 0.9f), -20), at + (kind.Heli ? 2.5f : 1.2f) * Up,
                    $"veh_{kind.Id}_{sideNames[side]}");
                var gun = car.Turret is not { } turret ? "" : $", bouche {car.Node.PointToLocal(turret.MuzzleWorld).Told()}"
                    + $", pivot {car.Node.PointToLocal(turret.TurretPivotWorld).Told()}";
                Log.Info($"[LX] capture véhicule {kind.Id} {sideNames[side].ToUpperInvariant()} : places {car.Seats.Length}"
                    + $", arme {car.Armed}{gun}");
                car.Node.Destroy();
                yield return null;
            }
    }

    // ---- from its seats ----

    /// <summary>Degrees to the side and up, and what the picture is called.</summary>
    static readonly (float Yaw, float Pitch, string Name)[] glances = [(0, -12, ""), (-70, -20, "_side")];

    /// <summary>For which each view is held before its picture.</summary>
    const double SeatSeconds = 0.5;

    /// <summary>A dead player's says that he is dead, over whatever is photographed.</summary>
    static bool ScreenIsFree => !LXBattle.Instance || Stands;

    /// <param name="ids">These kinds, for both sides; none: all of them, once.</param>
    public static IEnumerator SeatShots(Camera like, string[]? ids, Vector3 place)
    {
        var eye = Tripod("LX seat view", like, 1500);
        // over what the player sees: the pictures are of the screen
        eye.Depth = like.Depth + 11;
        eye.Enabled = true;
        var rider = new LXVehView();
        foreach (var kind in LXVehKind.All.Where(kind => ids?.Contains(kind.Id) ?? true))
            for (var side = 0; side < 2; side++)
            {
                if (ids == null && side != (kind.ModelUA != null ? 0 : 1)) continue;
                if (Display(kind, side, Floor(place)) is not { } car) continue;
                car.Turret?.SetTurret(20, 4);
                yield return null;
                var name = $"seat_{kind.Id}{(ids == null ? "" : "_" + sideNames[side])}";
                var last = car.Seats.Length - 1;
                foreach (var seat in new[] { 0, 1, last }.Distinct().Where(seat => seat <= last))
                    foreach (var (yaw, pitch, aside) in glances)
                    {
                        if (seat > 0 && yaw != 0) continue;
                        yield return Until(Returns, static () => ScreenIsFree);
                        rider.Open(car);
                        for (var until = Time.Real + SeatSeconds; Time.Real < until;)
                        {
                            LXVehView.Look(eye, car, seat, yaw, pitch);
                            yield return null;
                        }
                        LXVehView.Look(eye, car, seat, yaw, pitch);
                        if (ScreenIsFree) yield return Shot($"{name}_{seat}{aside}");
                        else Miss($"{name}_{seat}{aside}");
                    }
                Log.Info($"[LX] capture à bord {kind.Id} : places {car.Seats.Length}, conducteur {car.Seats[0].At.Told()}, œil "
                    + $"{car.Seats[0].Eye.Told()}, caisse {car.BodyBox.Centre.Told()} "
                    + (car.BodyBox.Size / 2).Told());
                rider.Leave();
                car.Node.Destroy();
                yield return null;
            }
        eye.Node.Destroy();
    }
}
