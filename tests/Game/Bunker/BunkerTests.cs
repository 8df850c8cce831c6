namespace Lorvex.Tests;

public sealed class BunkerTests : InWorld
{
    static readonly string[] needed = ["LX_spawn", "LX_flag", "LX_flag_use", "LX_loadout", "LX_armory", "LX_range", "LX_range_far",
        "LX_exit",
        "LX_out", "LX_loadout_icon", "LX_armory_icon", "LX_flag_icon", "LX_range_icon", "LX_exit_icon", "LX_bench", "LX_bench_end",
        .. Enumerable.Range(0, 8).Select(static i => $"LX_friend_{i}"), .. Enumerable.Range(0, 12).Select(static i => $"LX_rack_{i}")];

    static readonly List<string> warnings = [];

    public BunkerTests()
    {
        Lorvex.Art.Workshop.Update("Lorvex/Bunker/");
        LXScenes.CurrentMap = LXScenes.BunkerMap;
        World.Begin<LXBunker>();
    }

    static void Build()
    {
        Log.Written += Hear;
        warnings.Clear();
        LXBunker.Build();
        Frames();
        Log.Written -= Hear;
        Assert.Empty(warnings);

        static void Hear(LogLevel level, string line, string? _)
        {
            if (level != LogLevel.Information) warnings.Add(line);
        }
    }

    static Vector3 Eye(string mark) => LXBunker.Mark(mark) + 1.66f * Vector3.UnitY;

    [Fact]
    public void EveryPlaceIsMarkedAndOneCanStandThere()
    {
        Build();
        Assert.All(needed, static name => Assert.True(LXBunker.Has(name), name));
        // the armory is the room opposite the range, with its bench at the far wall
        Assert.True(Vector3.Distance(LXBunker.Mark("LX_armory"), new(15, 0, 5)) < 1.5f);
        foreach (var mark in needed)
        {
            if (mark.Contains("icon") || mark.Contains("rack") || mark.Contains("bench")
                || mark is "LX_flag" or "LX_out" or "LX_range_far") continue;
            var at = LXBunker.Mark(mark);
            Assert.True(Physics.Ray(at + Vector3.UnitY, -Vector3.UnitY, 2, out var floor) && MathF.Abs(floor.Point.Y - at.Y) < 0.05f,
                $"{mark} has no floor");
            Assert.True(LXBattle.Free(at), $"{mark} lies in something");
        }
    }

    [Fact]
    public void TheFiveSignsAreReadFromTheHall()
    {
        Build();
        Assert.Equal(5, LXBunker.Signs.Count);
        string[] hall = ["LX_spawn", .. Enumerable.Range(0, 8).Select(static i => $"LX_friend_{i}")];
        foreach (var (at, facing) in LXBunker.Signs)
            Assert.True(hall.Any(from =>
            {
                var way = at - Eye(from);
                return Vector3.Dot(way.Normalised, facing) > 0.35f
                    && !Physics.Ray(Eye(from), way, way.Length() - 0.1f, out _);
            }), $"nobody in the hall can read the sign at {at}");
    }

    [Fact]
    public void OneShootsOnlyAtTheRange()
    {
        Assert.True(LXSafeZone.CanFire(Vector3.Zero));
        Build();
        var line = LXBunker.Mark("LX_range");
        var way = (LXBunker.Mark("LX_range_far") - LXBunker.Mark("LX_range")).Normalised;
        var aside = Vector3.Cross(Vector3.UnitY, way);
        (Vector3 At, bool May)[] places = [(line, true), (line - 1.69f * way, true), (line - 1.71f * way, false),
            (line + 2.6f * aside, true),
            (line - 2.8f * aside, false), (line + 3.1f * Vector3.UnitY, false), (LXBunker.Mark("LX_range_far") + 0.1f * way, false),
            (LXBunker.Mark("LX_spawn"), false)];
        foreach (var (at, may) in places) Assert.Equal((at, may), (at, LXSafeZone.CanFire(at)));
    }

    [Fact]
    public void ATargetFallsAndRisesAgain()
    {
        Build();
        List<LXBunker.Target> targets = [];
        foreach (var one in World.All<LXBunker.Target>()) targets.Add(one);
        Assert.Equal(3, targets.Count);
        var target = targets.MinBy(static one => one.Metres)!;
        var shooter = Eye("LX_range");
        var plate = target.Node.Position + 1.3f * Vector3.UnitY;
        Assert.True(Physics.Ray(shooter, plate - shooter, 30, out var hit));
        hit.Node.GetAbove<IStrikable>()!.Struck(hit, Vector3.UnitZ, 2, null);
        Seconds(0.3f);
        Assert.Equal(82, target.Angle);
        // the plate tips away from the shooter
        Assert.True(Vector3.Dot(target.Hinge.Up, plate - shooter) > 0);
        Seconds(1);
        target.Fall();
        Seconds(1.4f);
        Assert.Equal(82, target.Angle);
        Seconds(1);
        Assert.Equal(0, target.Angle);
    }

    [Fact]
    public void AnotherSideKeepsTheSpotAndChangesTheRacks()
    {
        LXScene.Add();
        LXTrenchField.Boot();
        Scenes.Add(LXScenes.MenuScene, static () => { });
        LXBunker.Side = 0;
        Assert.True(LXNet.HostBunker("Marko", 0));
        Until(static () => !Scenes.Loading && LXNet.MySoldier is { Alive: true });
        Seconds(0.5f);
        var before = LXNet.MySoldier!;
        var weapons = Weapons();
        Assert.True((before.Here - LXBunker.Mark("LX_spawn")).Flat.Length() < 0.3f);
        before.Teleport(LXBunker.Mark("LX_friend_4"));
        Seconds(0.5f);
        var at = before.Here;

        LXBunker.Refit(1);
        Seconds(0.5f);
        var after = LXNet.MySoldier!;
        Assert.NotSame(before, after);
        Assert.Equal((1, 1), (after.Team, LXBunker.Side));
        Assert.True(Vector3.Distance(after.Here, at) < 0.3f, $"he was moved from {at} to {after.Here}");
        Assert.NotEmpty(weapons);
        Assert.NotEqual(weapons, Weapons());
        LXNet.Leave("");

        static string[] Weapons() => [.. World.First<LXBunker.Target>()!.Node.Parent!.Children.ToArray()
            .Where(static node => !node.Dead && node.Name.StartsWith("Bunker weapon")).Select(static node => node.Name)];
    }

    /// <summary>Without a window there is no home: that is also how it is where a port can't be opened.</summary>
    [Theory]
    [InlineData(LXBunker.Page.None)]
    [InlineData(LXBunker.Page.Online)]
    [InlineData(LXBunker.Page.Offline)]
    [InlineData(LXBunker.Page.Menu)]
    [InlineData(LXBunker.Page.Visit)]
    public void EveryWayThroughTheMenuEndsAtSomethingToSee(LXBunker.Page page)
    {
        Scenes.Add(LXScenes.MenuScene, static () => { });
        Scenes.Load(LXScenes.MenuScene);
        Until(static () => !Scenes.Loading);
        var menu = LXBunker.HiddenMenu = new Node("menu", active: false);
        LXBunker.MenuPage = page;
        World.First<LXBunker>(inactive: true)!.Run(LXBunker.Route());
        Frames(5);
        Assert.True(menu.Active);
        Assert.Equal(LXBunker.Page.None, LXBunker.MenuPage);
        LXMultiplayer.Close();
        LXNet.Leave("");
    }
}
