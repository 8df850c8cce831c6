using Lorvex.Art;

namespace Lorvex.Tests.Art;

public sealed class WorkshopTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("workshop").FullName;

    public void Dispose() => Directory.Delete(folder, true);

    static int runs;

    static Recipe Hut(string size) => new("huts/" + size, work =>
    {
        Interlocked.Increment(ref runs);
        work.Save($"a {size} hut with {Roofs.Tiles} tiles");
    });

    static class Roofs
    {
        public static readonly int Tiles = 40;
    }

    string Read(string name) => File.ReadAllText(Path.Combine(folder, name));

    [Fact]
    public void OnlyWhatChangedIsMadeAgain()
    {
        runs = 0;
        Assert.True(Workshop.Update(folder, [Hut("small"), Hut("large")]));
        Assert.Equal((2, "a small hut with 40 tiles"), (runs, Read("huts/small.txt")));

        Assert.True(Workshop.Update(folder, [Hut("small"), Hut("large")]));
        Assert.Equal(2, runs);

        // a missing file comes back, one that no recipe makes any more goes
        File.Delete(Path.Combine(folder, "huts/small.txt"));
        Workshop.Update(folder, [Hut("small")]);
        Assert.Equal((3, false), (runs, File.Exists(Path.Combine(folder, "huts/large.txt"))));
    }

    /// <summary>A game begins when its first room is there; what it looks for then is made before it gets an answer.</summary>
    [Fact]
    public void TheRestIsMadeWhileTheGameRuns()
    {
        string[] names = ["one", "two", "three", "four"];
        var begun = 0;
        var found = false;
        var recipes = names.Select(name => new Recipe("barns/" + name, work => work.Save(name), Seconds: 9)).Append(Hut("small")).ToList();
        Workshop.Update(folder, recipes, opening: new(["huts/"], () =>
        {
            begun++;
            found = File.Exists(Path.Combine(folder, "huts/small.txt")) && names.All(name => Resources.Has<string>("barns/" + name));
            foreach (var name in names.Reverse())
            {
                Resources.Get<string>("barns/" + name);
                found &= File.Exists(Path.Combine(folder, $"barns/{name}.txt"));
            }
        }));
        Assert.Equal((1, true, true), (begun, found, Resources.Complete));
        // what was promised isn't believed for ever
        Assert.False(Resources.Has<string>("barns/one"));
    }

    /// <summary>Most players never see it: whoever doesn't ask for it waits no second for it, and who asked once keeps it.</summary>
    [Fact]
    public void SomeThingsAreMadeOnlyForWhoWantsThem()
    {
        var wanted = false;
        List<Recipe> recipes = [Hut("small") with { Wanted = () => wanted }];
        Assert.False(Made());
        wanted = true;
        Assert.True(Made());
        wanted = false;
        Assert.True(Made());
        File.Delete(Path.Combine(folder, "huts/small.txt"));
        Assert.True(Made(only: "huts/"));

        bool Made(string only = "")
        {
            Assert.True(Workshop.Update(folder, recipes, only));
            return File.Exists(Path.Combine(folder, "huts/small.txt"));
        }
    }

    [Fact]
    public void APersonsFileStays()
    {
        Workshop.Update(folder, [Hut("small")]);
        File.WriteAllText(Path.Combine(folder, "huts/small.txt"), "my own hut");

        Workshop.Update(folder, [new Recipe("huts/new", work => work.Save("a new kind of hut", at: "huts/small"))]);
        Workshop.Update(folder, []);
        Assert.Equal("my own hut", Read("huts/small.txt"));
    }

    [Fact]
    public void WhatACrashLeftIsMadeAgain()
    {
        Workshop.Update(folder, [Hut("small")]);
        // the power went: a name without content, and the rest of an older ledger behind the new one
        File.WriteAllText(Path.Combine(folder, "huts/small.txt"), "");
        File.AppendAllText(Path.Combine(folder, "made.txt"), "uts/small.txt\t0123\nfile\thu");
        Assert.True(Workshop.Update(folder, [Hut("small")]));
        Assert.Equal("a small hut with 40 tiles", Read("huts/small.txt"));
    }

    [Theory]
    [InlineData("steel.png"), InlineData("crate.glb")]
    public void HalfAFileIsMadeAgain(string name)
    {
        List<Recipe> recipes =
        [
            new("steel", work => work.Save(Painting.Paint(32, (u, v) => u * v))),
            new("crate", work =>
                work.Save(new Model { Name = "crate", Parts = [new() { Mesh = Shapes.Cube, Materials = [new Material("Standard")] }] })),
        ];
        Workshop.Update(folder, recipes);
        var place = Path.Combine(folder, name);
        var whole = File.ReadAllBytes(place);
        File.WriteAllBytes(place, whole[..(whole.Length / 2)]);
        Assert.True(Workshop.Update(folder, recipes));
        Assert.Equal(whole, File.ReadAllBytes(place));
    }

    [Fact]
    public void AFailureIsToldAndStopsNobodyElse()
    {
        Assert.False(Workshop.Update(folder,
            [new Recipe("huts/broken", _ => throw new InvalidOperationException("no nails")), Hut("small")]));
        Assert.True(File.Exists(Path.Combine(folder, "huts/small.txt")));
        Assert.True(Workshop.Update(folder, [Hut("small")]));
    }

    [Fact]
    public void FingerprintsFollowCodeAndValues()
    {
        string Of(Recipe recipe) => new Fingerprint().Of(recipe);
        Assert.Equal(Of(Hut("small")), Of(Hut("small")));
        Assert.NotEqual(Of(Hut("small")), Of(Hut("large")));
        Assert.NotEqual(Of(new("a", work => work.Save("1"))), Of(new("a", work => work.Save("2"))));
        Assert.NotEqual(Of(new("a", work => work.Save(Ending(1)))), Of(new("a", work => work.Save(Ending(2)))));
    }

    [Fact]
    public void MakingAThingChangesNothingAboutItsRecipe()
    {
        static Recipe Fence(string plank) => new("fence", work => work.Save(string.Concat(Enumerable.Range(0, 3).Select(_ => plank))));
        var fence = Fence("|");
        var before = new Fingerprint().Of(fence);
        Workshop.Update(folder, [fence]);
        Assert.Equal(before, new Fingerprint().Of(fence));
    }

    static string Ending(int doors) => doors + " doors";

    [Fact]
    public void ARecipeMayNeedAnothersTexture()
    {
        Recipe steel = new("steel", work => work.Save(Painting.Paint(4, (u, _) => u)));
        Recipe pot = new("pot", work => work.Save($"{work.Texture("steel").Width} wide"), Seconds: 9);
        Assert.True(Workshop.Update(folder, [pot, steel]));
        Assert.Equal("4 wide", Read("pot.txt"));
        Assert.False(Workshop.Update(folder, [new("lid", work => work.Texture("brass"))]));
    }
}
