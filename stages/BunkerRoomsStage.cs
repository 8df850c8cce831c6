using System.Collections;

namespace Lorvex.Stages;

/// <summary>Every room of the bunker as a man sees it who stands in it, by the light of its lamps.</summary>
public sealed class BunkerRoomsStage : Stage
{
    public override string Shows => "the bunker's rooms from a man's eye";

    /// <summary>Where he stands (x, z), and the place at which he looks.</summary>
    static readonly (string Name, float X, float Z, Vector3 At)[] views =
    [
        ("arrival", 1, 17, new(-0.4f, 1, 10)),
        ("hall-north", 1, 16.6f, new(1.4f, 1.4f, 25)), ("hall-east", -2, 12, new(12, 1, 18)),
            ("hall-west", 11.4f, 18.6f, new(-3, 0.9f, 12)),
        ("kettle", -0.2f, 12.3f, new(-1.6f, 0.8f, 10.7f)), ("hall-south", 4, 19.4f, new(2, 1, 9)),
            ("fire", 1.6f, 13.6f, new(-2.4f, 0.8f, 10.6f)), ("table", 3.4f, 13, new(6.6f, 0.7f, 15)),
        ("lobby", 10.4f, 9.4f, new(11.6f, 1.1f, 3)), ("command", -1.8f, 21, new(3.4f, 1, 24.6f)),
            ("command-desk", 4.8f, 21, new(-2.4f, 1, 24)),
        ("barracks", 2.3f, 8.6f, new(2, 0.9f, 2)), ("barracks-west", 6.8f, 5.8f, new(-3, 0.9f, 3.4f)),
            ("barracks-door", 1, 2.6f, new(3, 1.1f, 9)),
        ("armory", 13, 5, new(17, 1.1f, 5.2f)), ("armory-door", 16.6f, 6.6f, new(12.6f, 1.1f, 4)),
            ("armory-rack", 15, 4.6f, new(15, 1.1f, 8)), ("armory-bench", 15.6f, 5, new(17.6f, 0.9f, 5)),
            ("corridor", 10.8f, 20.6f, new(10.9f, 1.1f, 30)),
        ("range", 14.8f, 28.8f, new(14.8f, 1.1f, 10)), ("range-back", 14, 12, new(14.8f, 1.2f, 29)),
            ("exit", -0.6f, 16.4f, new(-7, 1.3f, 15.8f)),
        ("stairs", -4.4f, 17, new(-6.8f, 1.7f, 11)),
    ];

    Camera eye = null!;

    public override void Build()
    {
        LXScenes.CurrentMap = LXScenes.BunkerMap;
        // his racks are full
        foreach (var weapon in LXWeaponList.Primaries) Prefs.Overlay($"lx.own.w:{weapon.Id}", 1);
        eye = LXScene.MakeCamera("eye", Vector3.Zero, Quaternion.Identity);
        eye.FieldOfView = 60;
        eye.Near = 0.05f;
        eye.Far = 100;
        LXBunker.Build();
    }

    public override IEnumerator Play()
    {
        // "-rooms hall" shows those alone; "-weak 2" lets no more lamps shine on each thing
        var only = Switches.Text("-rooms") ?? "";
        if (Switches.Has("-weak")) Quality.LampsPerPixel = Switches.Number("-weak", 2);
        // the kettle steams by then
        yield return Wait.Seconds(2);
        foreach (var (name, x, z, at) in views)
        {
            if (!name.StartsWith(only)) continue;
            var from = new Vector3(x, 1.66f, z);
            eye.Node.SetPose(from, Rotations.Look(at - from));
            yield return null;
            yield return Picture(name);
            var (dark, glaring) = Measure();
            Check(dark < MostDark, $"{name}: {dark:p0} of it lies in the dark");
            Check(glaring < MostGlaring, $"{name}: {glaring:p0} of it glares");
            darkest = MathF.Max(darkest, dark);
            brightest = MathF.Max(brightest, glaring);
        }
        Result = $"at most {darkest:p0} of a view is nearly black, {brightest:p0} nearly white";
    }

    // Shares of what one sees: holes without light, walls that shine by themselves.
    const float MostDark = 0.08f;
    const float MostGlaring = 0.02f;

    float darkest, brightest;

    (float Dark, float Glaring) Measure()
    {
        var seen = BrightnessOf(eye);
        return ((float)seen.Count(static light => light < 14) / seen.Length, (float)seen.Count(static light => light > 245) / seen.Length);
    }
}
