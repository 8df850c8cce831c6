using System.Collections;

namespace Lorvex.Stages;

/// <summary>The trenches of three maps, as a soldier sees them who walks from the rear to the front and into a shelter.</summary>
public sealed class TrenchesStage : Stage
{
    public override string Shows => "dug trenches from above and at eye height: the way to the front, a corner, the front line, a shelter";

    public override string Size => "960x540";

    public override void Build()
    {
        LXScene.Add();
        LXTrenchField.Boot();
        World.Begin<LXWeather>();
    }

    // Parts of a day.
    const float Morning = 0.2f;
    const float FirstLight = 0.07f;

    public override IEnumerator Play()
    {
        Quality.Samples = 1;
        LXNet.Session = new(LXSessionKind.Guest) { InBattle = true };
        foreach (var map in new[] { "Reviruro", "Serebryanka", "Andriivka", "Hostomel" })
        {
            if (Switches.Text("-map") is { } wanted && wanted != map) continue;
            LXScenes.CurrentMap = map;
            LXOverrides.Now.TestSky = (int)LXWeather.Sky.Cloudy;
            LXOverrides.Now.TestTime = Morning;
            yield return Scenes.Load(LXScenes.BattleScene);
            var field = LXTrenchField.Now;
            Check(field.Trenches.dugLines.Count > 20, $"{map} has no trenches");

            var most = 0;
            // along the ground the way to the front is open, and deep enough to hide in
            var way = field.Trenches.dugLines.OrderByDescending(LXField.LengthOf).First();
            var length = LXField.LengthOf(way);
            Result += $"{map}: {field.Trenches.dugLines.Count} trenches, {field.Trenches.dugLines.Sum(LXField.LengthOf):0} m; ";
            foreach (var (name, part, pitch) in new[] { ("way", 0.2f, 2f), ("front", 0.7f, 5f) })
            {
                var at = LXField.Along(way, length * part, out var toward);
                Stand(at, toward, pitch);
                yield return Wait.Seconds(0.1);
                // the first one also paints what is seen of far trees
                yield return Picture($"{map}-{name}");
                yield return Picture($"{map}-{name}");
                most = Math.Max(most, Counters.Draws);
            }
            LXOverrides.Now.TestSky = (int)LXWeather.Sky.Rain;
            LXOverrides.Now.TestTime = FirstLight;
            yield return Wait.Seconds(0.6);
            yield return Picture($"{map}-rain");
            LXOverrides.Now.TestSky = (int)LXWeather.Sky.Cloudy;
            LXOverrides.Now.TestTime = Morning;
            yield return Wait.Seconds(0.3);
            Result += $"{most} calls to draw a trench; ";
            if (field.Trenches.dugShelters.Count > 0)
            {
                var (room, exit) = field.Trenches.dugShelters[field.Trenches.dugShelters.Count / 2];
                Stand(room + exit * 6, exit * -1, 8);
                yield return Wait.Seconds(0.1);
                yield return Picture($"{map}-shelter");
                Stand(room - exit * 6 + exit.Side * 2, exit, 12);
                yield return Wait.Seconds(0.1);
                yield return Picture($"{map}-roof");
                Stand(room + exit * 1.3f, exit * -1, 14);
                yield return Wait.Seconds(0.1);
                yield return Picture($"{map}-inside");
            }
            var front = LXTrenchField.Now.World(field.F0 - 34, -50, LXTrenchField.Now.y0 + 16);
            Camera.Main!.Node.SetPose(front, Rotations.Look(LXTrenchField.Now.World(field.F0, 0, LXTrenchField.Now.y0) - front));
            yield return Wait.Seconds(0.1);
            yield return Picture($"{map}-above");
        }
    }

    static void Stand(DetVec2 at, DetVec2 toward, float pitch)
    {
        var ahead = LXTrenchField.Now.World(toward.X, toward.Y, 0) - LXTrenchField.Now.World(0, 0, 0);
        Camera.Main!.Node.SetPose(LXTrenchField.Now.OnGround(at.X, at.Y) + Vector3.UnitY * 1.65f,
            Rotations.Look(ahead) * Rotations.Euler(pitch, 0, 0));
    }
}
