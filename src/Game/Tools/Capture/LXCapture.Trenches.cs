using System.Collections;

namespace Lorvex;

/// <summary>Works that were dug for this battle, one after the other: entrances, walls, corners; from above and from within.</summary>
public sealed partial class LXCapture
{
    const int MostDoors = 24;

    /// <summary>More places than this, and of the corners only every fourth is looked at.</summary>
    const int ManyPlaces = 70;

    /// <summary>Among pictures of everything else.</summary>
    const int FewPlaces = 24;

    /// <summary>Game seconds in which another sky has come up.</summary>
    const double SkyChanges = 7;

    /// <param name="all">Else some places, and some doors, of each sort.</param>
    static IEnumerator TrenchShots(Camera like, bool all, bool doorsOnly = false)
    {
        var eye = Tripod("LX trench audit view", like, 600, like.FieldOfView);
        (string What, Vector3 At)[] places = [.. LXTrenchField.Now.Trenches.Audit];
        Log.Info($"[LX] contrôle des tranchées : {places.Length} points sur {LXScenes.CurrentMap}");
        LXOverrides.Now.TestSky = (int)LXWeather.Sky.Cloudy;
        yield return Wait.Seconds(SkyChanges);

        var doors = LXTrenchField.Now.Trenches.DoorViews.Take(all ? MostDoors : FewPlaces / 4).ToArray();
        foreach (var (i, (from, to)) in doors.Index()) yield return From(eye, from, to, $"door_{i:00}");
        Log.Info($"[LX] entrées d'abris photographiées : {doors.Length}");
        if (doorsOnly) yield break;

        yield return Overviews(eye);
        if (LXScene.Sereb)
        {
            yield return InFog(eye);
            yield return Walls(eye);
        }
        if (places.Length > ManyPlaces) places = [.. places.Where(static (place, i) => place.What != "corner" || i % 4 == 0)];
        if (!all) places = [.. places.Where((_, i) => i % Math.Max(places.Length / FewPlaces, 1) == 0)];
        foreach (var (i, (what, at)) in places.Index())
        {
            yield return From(eye, at + new Vector3(0, 9.5f, -5.5f), at, $"audit_{i:000}_{what}_top");
            eye.Node.SetPose(at - 0.1f * Up, Rotations.Euler(22, i % 4 * 90 + 35, 0));
            yield return CamShot(eye, $"audit_{i:000}_{what}_low");
            Log.Info($"[LX] contrôle {i} {what} {at.Told("0.0")}");
        }
        eye.Node.Destroy();
        Log.Info("[LX] contrôle des tranchées : fin");
    }

    /// <summary>From one side's ground to the other's: the way, what lies to its side, and the middle.</summary>
    static (Vector3 Way, Vector3 Aside, Vector3 Middle, float Half) Axis
    {
        get
        {
            var between = MapPlan.Current.FieldRU - MapPlan.Current.FieldUA;
            var way = between.Normalised;
            return (way, Vector3.Cross(Up, way), (MapPlan.Current.FieldUA + MapPlan.Current.FieldRU) / 2, between.Length() / 2);
        }
    }

    static IEnumerator Overviews(Camera eye)
    {
        var (n, s, m, half) = Axis;
        (Vector3 From, Vector3 To)[] views =
        [
            (m - (half + 40) * n + 140 * Up, m),
            (m + 160 * s + 110 * Up, m),
            (m + 260 * Up - n, m),
            (m - 36 * n + 60 * s + 30 * Up, m + 36 * n - 20 * s),
            (m - 60 * n + 1.7f * Up, m - 20 * n + 1.2f * Up),
            (m - 36 * n + 30 * s + 0.2f * Up, m - 36 * n + 50 * s + 0.1f * Up),
            (m + 1.7f * Up, m + 30 * n + 1.5f * Up),
            (m + 90 * n + 40 * s + 1.7f * Up, m + 40 * n + 10 * s + 1.5f * Up),
        ];
        var air = ClearAir();
        foreach (var (i, (from, to)) in views.Index())
        {
            // the low ones are meant above the ground
            var lift = from.Y < 5 ? Floor(from).Y : 0;
            var place = from + lift * Up;
            eye.Surroundings = place.Y > High ? air : null;
            yield return From(eye, place, place.Y < 30 ? to + lift * Up : to, $"overview_{i}");
        }
        eye.Surroundings = null;
    }

    static IEnumerator InFog(Camera eye)
    {
        var (n, s, m, _) = Axis;
        LXOverrides.Now.TestSky = (int)LXWeather.Sky.Fog;
        yield return Wait.Seconds(SkyChanges);
        foreach (var (i, (back, aside, turned)) in new[] { (60, 0, 0f), (36, 30, -0.4f) }.Index())
        {
            var place = Floor(m - back * n + aside * s) + 1.7f * Up;
            yield return From(eye, place, place + n + turned * s - 0.05f * Up, $"fog_{i}");
            var air = Surroundings.Scene;
            Log.Info($"[LX] brouillard test : {LXWeather.Current} {air.Fog != FogKind.None} {air.Fog} {air.FogDensity:0.0000}");
        }
        LXOverrides.Now.TestSky = (int)LXWeather.Sky.Cloudy;
        yield return Wait.Seconds(SkyChanges);
    }

    static IEnumerator Walls(Camera eye)
    {
        foreach (var (i, (what, at, faces)) in LXTrenchField.Now.Trenches.RevetSpots.Index())
        {
            var along = Vector3.Cross(Up, faces).Normalised;
            yield return From(eye, at + (what == "boards" ? 1.5f * Up + 1.4f * along : 1.5f * faces + 0.6f * along + 0.35f * Up), at,
                $"revet_{i}_{what}");
            Log.Info($"[LX] habillage {what} à {at.Told()} face {faces.Told()}");
        }
    }
}
