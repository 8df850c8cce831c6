namespace Lorvex.Bench;

/// <summary>The battlefields: how long each takes to build, what a question costs, and a stroke of the shovel.</summary>
public sealed class MapsBench : Bench
{
    public override void Run()
    {
        Open("-headless");
        LXScene.Add();
        LXTrenchField.Boot();
        // with everything that is only seen
        LXOverrides.Now.SeenField = true;
        foreach (var map in (string[])[.. LXScenes.MapNames, "Reviruro"])
        {
            LXScenes.CurrentMap = map;
            var began = Time.Real;
            var busy = Environment.CpuUsage.TotalTime;
            Scenes.Load(LXScenes.BattleScene);
            do Engine.RunFrame();
            while (Scenes.Loading);
            var steps = LXTrenchField.Now.Took;
            var digging = steps.Where(step => Trenches(step.Key)).Sum(step => step.Value);
            var whole = Time.Real - began;
            var ways = steps.Where(step => step.Key is LXField.FloorStep or LXField.WaysStep)
                .Sum(step => step.Value);
            Console.WriteLine(
                $"  {map}: built in {whole:0.00} s ({1000 * digging:0} ms of it trenches), ways on foot, beside the rest, {ways:0.00} s, "
                + $"{(Environment.CpuUsage.TotalTime - busy).TotalSeconds:0.0} s on all cores, {GC.GetTotalMemory(true) >> 20} MB, "
                + $"fingerprint {LXTrenchField.Now.Fingerprint:x16}");
            if (map == "Hostomel") Dugouts();
        }

        const int places = 100_000;
        var random = new Random(1);
        var points = Enumerable.Range(0, places)
            .Select(_ => LXTrenchField.Now.World(random.NextSingle() * 230, random.NextSingle() * 300 - 150, 0)).ToArray();
        var sum = 0f;
        Compare("HeightAt", () =>
        {
            foreach (var point in points) sum += LXTrenchField.Now.HeightAt(point);
        }, "a noise value", () =>
        {
            foreach (var point in points) sum += Perlin.Noise(point.X, point.Z);
        }, places);

        var below = 0;
        Compare("InTrench", () =>
        {
            foreach (var point in points) below += LXTrenchField.Now.InTrench(point, 0.5f) ? 1 : 0;
        }, "a noise value", () =>
        {
            foreach (var point in points) sum += Perlin.Noise(point.X, point.Z);
        }, places);

        var stroke = 0;
        var dug = 0;
        var watch = System.Diagnostics.Stopwatch.StartNew();
        for (; stroke < 1000; stroke++)
            if (LXTrenchField.Now.Dig(LXTrenchField.Now.World(70 + stroke % 40 * 2, stroke / 40 * 9 - 110, 0),
                new Vector3(stroke % 5 - 2, 0, 1)))
                dug++;
        Console.WriteLine($"  1,000 strokes of the shovel, {dug} of them into free ground: {watch.Elapsed.TotalMilliseconds:0} ms");
        watch.Restart();
        Physics.Ray(points[0] + Vector3.UnitY * 50, -Vector3.UnitY, 100, out _);
        Console.WriteLine($"  the first question to physics after them: {watch.Elapsed.TotalMilliseconds:0.0} ms");
    }

    /// <summary>On a field that nobody needs any more: where there is room, until there are a hundred more.</summary>
    static void Dugouts()
    {
        var field = LXTrenchField.Now;
        var random = new Random(1);
        var tries = 0;
        var made = 0;
        var watch = System.Diagnostics.Stopwatch.StartNew();
        for (; made < 100 && tries < 5000; tries++)
        {
            var mouth = new DetVec2(random.NextSingle() * LXTrenchField.Now.D, random.NextSingle() * 300 - 150);
            if (field.Trenches.KitDugoutAt(mouth, TrenchWorks.quarters[tries % 4])) made++;
        }
        field.Fine.RefineDug();
        Console.WriteLine($"  {made} dugouts, {tries} places tried: {watch.Elapsed.TotalMilliseconds:0} ms");
    }

    /// <summary>Does a step of the build belong to them?</summary>
    static bool Trenches(string step) => step.Contains("réseau")
        || step is "tranchées du village" or "caves des maisons" or LXField.DugoutsStep or LXField.FireStepsStep
            or LXField.SpoilStep or LXField.WallsStep;
}
