using System.Collections;

namespace Lorvex.Stages;

/// <summary>A tank presses down the grass that it drives over, and nothing else: what lies on a street or a runway stays there.</summary>
public sealed class TracksStage : Stage
{
    // Metres that it drives, and from its middle to where its tracks end.
    const float Way = 55;
    const float Reach = 1.9f;

    /// <summary>Field coordinates between which it drives, and what lies there.</summary>
    readonly record struct Drive(string Name, string Map, string Scene, DetVec2 From, DetVec2 To, params string[] Lies);

    static readonly Drive[] drives =
    [
        new("street", LXScenes.BakhmutMap, LXScenes.EasternScene, new(380, -8), new(620, 8), "LX street edges", "LX litter",
            "LX broken asphalt"),
        new("runway", LXScenes.HostomelMap, LXScenes.BattleScene, new(650, -60), new(1500, -25), "LX concrete hits"),
        new("meadow", LXScenes.HostomelMap, LXScenes.BattleScene, new(700, -95), new(1000, -78), "LX grass", "LX grass cards"),
    ];

    public override string Shows => "a tank drives along Bakhmut's main street, over Hostomel's runway and over a meadow: before and after";

    public override string Size => "960x540";

    public override void Build()
    {
        LXScene.Add();
        LXTrenchField.Boot();
        World.Begin<LXWeather>();
        World.Begin<LXPerfMode>();
        LXOverrides.Now.TestSky = (int)LXWeather.Sky.Clear;
        LXOverrides.Now.TestTime = 0.33f;
    }

    public override IEnumerator Play()
    {
        foreach (var drive in drives)
        {
            if (Scenes.Current.Name != drive.Scene || LXScenes.CurrentMap != drive.Map)
            {
                LXScenes.CurrentMap = drive.Map;
                yield return Scenes.Load(drive.Scene);
            }
            yield return Over(drive);
        }
    }

    /// <summary>Field coordinates of what lies between two places and wasn't taken away.</summary>
    static List<DetVec2> Lying(Drive drive, DetVec2 from, DetVec2 to) =>
        [.. World.All<Scattered>().ToList().Where(things => drive.Lies.Contains(things.Name)).SelectMany(static things => things.Places)
            .Where(static place => place.M22 != 0).Select(static place => LXTrenchField.Now.UV(place.Translation))
            .Where(at => at.X > from.X && at.X < to.X && at.Y > from.Y && at.Y < to.Y)];

    IEnumerator Over(Drive drive)
    {
        var field = LXTrenchField.Now;
        // where most of it comes below the tracks
        var all = Lying(drive, drive.From, drive.To);
        var start = all.Where(at => at.X < drive.To.X - Way).MaxBy(at =>
            all.Count(other => other.X >= at.X && other.X < at.X + Way && MathF.Abs(other.Y - at.Y) < Reach)) - new DetVec2(3, 0);
        int Left() => Lying(drive, start - new DetVec2(0, Reach), start + new DetVec2(Way, Reach)).Count;

        var ahead = Rotations.Look(field.U);
        Camera.Main!.Node.SetPose(field.OnGround(start.X - 2, start.Y) + Vector3.UnitY * 2.6f, ahead * Rotations.Euler(11, 0, 0));
        yield return Wait.Seconds(0.5);
        yield return Picture($"{drive.Name}-1-before");
        var before = Left();

        var shown = false;
        var tank = LXCar.Spawn("T90", field.OnGround(start.X - 8, start.Y) + Vector3.UnitY * 0.5f, ahead, 1)!;
        tank.Testing = true;
        for (var end = Time.Now + 30; Time.Now < end && field.UV(tank.Node.Position).X < start.X + Way;)
        {
            var at = field.UV(tank.Node.Position);
            tank.Drive(1, 0.3f * (start.Y - at.Y) * MathF.Sign(Vector3.Dot(tank.Node.Right, field.V)), false);
            yield return at.X > start.X + 18 && !shown ? Picture($"{drive.Name}-2-drives") : null;
            shown = at.X > start.X + 18;
        }
        Check(field.UV(tank.Node.Position).X >= start.X + Way, $"{drive.Name}: the tank came only to {field.UV(tank.Node.Position)}");
        tank.Node.Destroy();
        yield return Wait.Seconds(4);
        yield return Picture($"{drive.Name}-3-after");
        var after = Left();
        if (drive.Name == "meadow") Check(after < before / 4, $"{after} of {before} tufts still stand where it drove");
        else Check(before > 2 && after == before, $"{drive.Name}: of {before} things that lay there {after} are left");
        Result += $"{drive.Name}: {after} of {before} left; ";
    }
}
