namespace Lorvex.Tests;

/// <summary>A pack of scanned things, made here: builds go without one.</summary>
public sealed class ScansTests : OnField
{
    [Fact]
    public void LinesThatMakeNoSenseArePassedOver()
    {
        var scans = Scans.Read(
            "# name | category | size\r\nplank|wall_wood|2 1.5 0.2|0.1|x|oak\r\nshort|wall_wood|2 1.5|0|x|oak\r\nfew|wall_wood|1 1 "
            + "1|0|x\r\n"
            + "gap|stick|1  1 1|0|x|oak\r\n\r\nrope | stick | 1 0.1 0.1 9 | deep | | \r\n");
        Assert.Equal(["plank", "rope"], scans.Select(scan => scan.Name));
        Assert.Equal((new Vector3(2, 1.5f, 0.2f), 0.1f, "oak"), (scans[0].Size, scans[0].Ground, scans[0].Pictures));
        Assert.Equal((0, ""), (scans[1].Ground, scans[1].Pictures));
    }

    /// <summary>Tools put an empty part above several things.</summary>
    [Fact]
    public void WhatIsSeenMayHangBelowAnEmptyPart()
    {
        var model = new Model
        {
            Parts = [new(), new() { Parent = 0, Position = Vector3.UnitX, Mesh = Shapes.Cube, Materials = [Material.Plain] }],
        };
        var seen = Assert.Single(Scans.Plain(model)!.Parts);
        Assert.Equal(Vector3.UnitX, seen.Mesh!.Bounds.Centre);
        Assert.Equal([Material.Plain], seen.Materials);
        Assert.Null(Scans.Plain(new Model { Parts = [new()] }));
    }

    [Fact]
    public void OnlyTheForestIsDressedWithThem()
    {
        var bare = Build(LXScenes.SerebMap);
        File.WriteAllText(Scan("manifest.txt"),
            "timber|wall_wood|2 1.5 0.2|0|x|\nlost|wall_wood|2 1.5 0.2|0|x|\nroll|barbed_wire|4 1 1|0|x|\n"
            + "beam|stick|1 0.2 0.2|0|x|\nstone|rock_scatter|1 0.3 1|0|x|\nsteps|ladder|2 0.1 0.4|0|x|\n"
            + "wall|sandbag_barrier|2 0.6 0.5|0|x|\n");
        foreach (var name in (string[])["timber", "roll", "beam", "stone", "steps", "wall"])
            ModelFile.Write(Scan(name + ".glb"),
                new Model { Parts = [new() { Position = Vector3.UnitX, Mesh = Shapes.Cube, Materials = [Material.Plain] }] });
        Resources.Forget();
        LXOverrides.Now.SeenField = true;
        Assert.Equal(bare, Build(LXScenes.SerebMap));
        Assert.True(Copies("timber") > 20);
        foreach (var name in (string[])["roll", "beam", "stone", "steps"]) Assert.True(Copies(name) > 3, name);
        // the top of a ladder lies against the earth, not over the middle of the trench
        var field = LXTrenchField.Now;
        foreach (var ladder in Batches("steps").SelectMany(static batch => batch.Places))
            Assert.False(field.Trenches.NearDug(field.UV(Vector3.Transform(Vector3.UnitX, ladder)), 0.3f));
        // walls of earth line every trench that was dug by hand
        for (var side = 0; side < 2; side++)
            ModelFile.Write(OwnResource($"Lorvex/Private/ww1_mesh_{side}.glb"), new Model { Parts = [new() {
                Position = new Vector3(2 * side, 1, 0), Scale = new(0.5f, 2, 4), Mesh = Shapes.Cube,
                Materials = [new Material("Standard") { Name = "mega_earth" }] }] });
        Resources.Forget();
        Build(LXScenes.ReviruroMap);
        Assert.Equal(0, Copies("timber"));
        Assert.True(Copies("earth") > 100);

        static string Scan(string file) => OwnResource("Lorvex/Private/Megascans/" + file);

        static int Copies(string name) => Batches(name).Sum(batch => batch.Count);

        static List<Scattered> Batches(string name) =>
            [.. World.All<Scattered>().ToList().Where(batch => batch.AllMaterials.Any(material => material?.Name == "mega_" + name))];
    }
}
