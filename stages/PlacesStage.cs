using System.Collections;

namespace Lorvex.Stages;

/// <summary>
/// What people fight for on each map: as those see it who arrive at the two bases, from the air, and from where one would
/// defend it.
/// </summary>
[Long]
public sealed class PlacesStage : Stage
{
    public override string Shows => "villages, an airfield, a city: from both bases, from the air, and from three spots to defend";

    public override string Size => "960x540";

    /// <summary>
    /// Where to stand, in field coordinates, and where to look: degrees from the Ukrainian side's way to the enemy, to the
    /// right.
    /// </summary>
    sealed record Eye(float U, float V, float Heading, float Up = 1.7f, float Pitch = 2);

    static readonly (string Map, Eye Air, Eye[] Defend)[] maps =
    [
        ("Andriivka", new(15, 55, 40, 26, 17), [new(100, 98, 190), new(62, 73, 20), new(395, 3, 5)]),
        ("Bakhmut", new(20, -95, 35, 38, 17), [new(60, -40, 0), new(150, 0, 90), new(235, 42, 180)]),
        (Town, new(105, 60, 40, 30, 15), [new(115, 135, 0), new(185, 135, 180), new(150, 20, 90)]),
        (City, new(230, -130, 30, 45, 15), [new(320, 3, 5), new(505, 60, 180), new(700, -66, 170)]),
        ("Hostomel", new(520, 10, 65, 26, 10), [new(600, -62, 3), new(640, 40, 135), new(330, 250, 100)]),
        ("Reviruro", new(58, -45, 45, 24, 17), [new(75, 0, 0), new(115, -60, 90), new(150, -34, 160)]),
        ("Serebryanka", new(60, -60, 40, 24, 15), [new(20, 20, 190), new(134, 0, 0), new(250, -30, 170)]),
    ];

    const string City = "City";
    const string Town = "Town";

    public override void Build()
    {
        LXScene.Add();
        LXTrenchField.Boot();
    }

    public override IEnumerator Play()
    {
        Quality.Samples = 1;
        // as for a player who joins a host's battle: he needs no ways for bots
        LXNet.Session = new(LXSessionKind.Guest) { InBattle = true };
        foreach (var (map, air, defend) in maps)
        {
            // the great city and the plain front with its town are no maps that one plays: they are shown on request
            if ((Switches.Text("-map") ?? (map is City or Town ? "" : map)) != map) continue;
            LXScenes.CurrentMap = map;
            var began = Time.Real;
            yield return Scenes.Load(map == City ? LXScenes.EasternScene : LXScenes.BattleScene);
            Result += $"{map} {Time.Real - began:0.0} s, ";
            Check(LXTrenchField.Now.Active, $"{map} has no field");
            for (var side = 0; side < 2; side++)
            {
                var home = LXTrenchField.Now.UV(side == 0 ? MapPlan.Current.BaseUA : MapPlan.Current.BaseRU);
                yield return Look($"{map}-base{side}", new Eye(home.X, home.Y, side * 180));
            }
            yield return Look($"{map}-air", air);
            for (var i = 0; i < defend.Length; i++) yield return Look($"{map}-spot{i + 1}", defend[i]);
            if (map == "Reviruro") yield return VillageWorks();
        }
    }

    /// <summary>Whoever holds a village has a cellar behind most houses, and a trench on each flank, on both sides of the road.</summary>
    IEnumerator VillageWorks()
    {
        var field = LXTrenchField.Now;
        var edge = field.Settlement.villageEdge;
        foreach (var side in new[] { -1, 1 })
        {
            foreach (var half in new[] { -1, 1 })
                Check(field.Trenches.NearDug(new(field.Mid + 18 * half, edge * side), 1),
                    $"a half of the village trench at {edge * side:0} is missing");
            yield return Look($"Reviruro-trench{(side < 0 ? 0 : 1)}", new Eye(field.Mid - 38, edge * side, 0, 9, 22));
        }
        var houses = field.Settlement.village.FindAll(plot => !field.Settlement.AtBase(plot));
        // one comes out of it toward the house
        var cellars = houses.FindAll(plot => field.Trenches.dugShelters.Exists(room => plot.At - room.At is var way && way.Length < 24
            && DetVec2.Dot(way.Normalised, room.Out) > 0.95f));
        Result += $"{cellars.Count} of {houses.Count} houses have a cellar, ";
        Check(2 * cellars.Count > houses.Count, "most houses have no cellar");
        var (_, at, _) = cellars[0];
        var (cellar, exit) = field.Trenches.dugShelters.MinBy(room => DetVec2.Distance(room.At, at));
        var from = cellar + exit * 15 + exit.Side * 5;
        var way = cellar - from;
        yield return Look("Reviruro-cellar", new Eye(from.X, from.Y, (float)(DetMath.Atan2(way.Y, way.X) * DetMath.ToDegrees), 3.5f, 14));
    }

    IEnumerator Look(string name, Eye eye)
    {
        var ahead = LXTrenchField.Now.World(1, 0, 0) - LXTrenchField.Now.World(0, 0, 0);
        Camera.Main!.Node.SetPose(LXTrenchField.Now.OnGround(eye.U, eye.V) + Vector3.UnitY * eye.Up,
            Rotations.Look(ahead) * Rotations.Euler(0, eye.Heading, 0) * Rotations.Euler(eye.Pitch, 0, 0));
        yield return Wait.Seconds(0.1);
        yield return Picture(name);
    }
}
