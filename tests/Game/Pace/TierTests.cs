namespace Lorvex.Tests;

public sealed class TierTests : InWorld
{
    public TierTests() => Begin();

    static void Begin()
    {
        foreach (var key in (string[])["lx.gfx2", "lx.gfx.auto", "lx.boost", "lx.perf", "lx.adv"]) Prefs.Delete(key);
        LXPerfMode.Forget();
    }

    [Theory]
    [InlineData(LXPerfMode.Ultra, false, 3, 140, 4, 1, 0, 0)]
    [InlineData(LXPerfMode.Low, false, 0, 25, 1, 0.6f, 600, 35)]
    [InlineData(LXPerfMode.Ultra, true, 3, 40, 2, 0.6f, 0, 40)]
    [InlineData(LXPerfMode.Low, true, 0, 25, 1, 0.36f, 600, 35)]
    public void ChoiceAndBoostGiveTheRow(int gfx, bool boost, int tier, float shadows, int cascades, float effects, float far, float grass)
    {
        LXPerfMode.Gfx = gfx;
        LXPerfMode.Boost = boost;
        var row = LXPerfMode.Effective();
        Assert.Equal((tier, shadows, cascades), (LXPerfMode.Tier, row.ShadowDist, row.Cascades));
        Assert.Equal((far, grass), (row.Far, row.Grass));
        Assert.Equal(effects, LXPerfMode.FxScale, 0.001f);
        Begin();
    }

    [Fact]
    public void CustomBeginsWithWhatThePlayerHad()
    {
        LXPerfMode.Gfx = LXPerfMode.Ultra;
        var before = LXPerfMode.Effective();
        LXPerfMode.Gfx = 9;
        Assert.True(LXPerfMode.Custom);
        Assert.Equal(before with { Lines = -1, Bodies = LXPrefs.BodiesKept }, LXPerfMode.Effective());
        LXPerfMode.SetAdv("grass", 0);
        LXPerfMode.SetAdv("shadow", 0);
        Assert.Equal((LXPerfMode.NoGrass, 0), (LXPerfMode.Effective().Grass, LXPerfMode.Effective().Shadows));
        Begin();
    }

    [Fact]
    public void ChoicesOfOlderVersionsAreKept()
    {
        Prefs.SetInt("lx.perf", 1);
        Assert.Equal(LXPerfMode.Low, LXPerfMode.Gfx);
        Begin();
        Prefs.SetInt("lx.adv", 1);
        Assert.Equal(LXPerfMode.CustomGfx, LXPerfMode.Gfx);
        Begin();
    }

    [Theory]
    [InlineData("Adreno (TM) 740", 8000, 8, 3200, 34, true, 3)]
    [InlineData("Adreno (TM) 740", 8000, 8, 3200, 27, true, 1)]
    [InlineData("Adreno (TM) 740", 8000, 8, 3200, 34, false, 0)]
    [InlineData("Adreno (TM) 740", 3600, 8, 3200, 34, true, 0)]
    [InlineData("Mali-G57 MC2", 12000, 8, 3200, 34, true, 0)]
    [InlineData("", 12000, 8, 3200, 34, true, 3)]
    public void APhoneIsNoBetterThanItsWeakestPart(string gpu, int memory, int cores, int clock, int api, bool modern, int tier) =>
        Assert.Equal(tier, LXPerfMode.Detect(new(memory, cores, clock, gpu, api, modern)));

    [Fact]
    public void AGpuIsKnownByItsName()
    {
        foreach (var (name, score) in (ReadOnlySpan<(string, int)>)
            [("Mali-G57 MC2", 0), ("Mali-G610 MC6", 2), ("Mali-G610 MC4", 1), ("Mali-T880", 0), ("Mali-G78", 2), ("Adreno (TM) 619", 1),
                ("Adreno 650", 2), ("Xclipse 940", 4), ("Something", -1)])
            Assert.Equal((name, score), (name, LXPerfMode.GpuScore(name)));
        Assert.True(LXPerfMode.StrongPc("GeForce RTX 3060", 12288));
        Assert.False(LXPerfMode.StrongPc("Intel(R) UHD Graphics 630", 8192));
    }

    /// <summary>Read every ten seconds: hot at once, cool again a step a minute.</summary>
    [Fact]
    public void APhoneGetsHotAtOnceAndCoolsStepByStep()
    {
        var service = new Node().Add<LXPerfMode>();
        var cool = new Warmth(0, -1, -1);
        var warm = new Warmth(2, -1, -1);
        var hot = new Warmth(3, -1, -1);
        (Warmth Read, int Times, int Level)[] readings =
        [
            (Warmth.Unknown, 1, 0), (hot, 2, 2), (cool, 5, 2), (hot, 1, 2), (cool, 5, 2), (cool, 1, 1), (cool, 6, 0), (warm, 1, 1),
            (new(4, -1, -1), 1, 3), (cool, 18, 0),
            (new(1, 0.9f, -1), 1, 1), (new(-1, 1.1f, 20), 1, 2), (cool, 12, 0), (new(-1, -1, 45), 1, 1), (new(-1, -1, 47), 1, 2),
            (new(-1, -1, 30), 12, 0),
        ];
        for (var row = 0; row < readings.Length; row++)
        {
            for (var i = 0; i < readings[row].Times; i++) service.Heat(readings[row].Read);
            Assert.Equal((row, readings[row].Level), (row, LXPerfMode.HeatLevel));
        }
        service.Node.Destroy();
        Begin();
    }

    [Fact]
    public void ASlowMachineGivesUpOneTierAfterTheOtherAndTakesNoneBackTooSoon()
    {
        var service = new Node().Add<LXPerfMode>();
        LXNet.Session = new(LXSessionKind.Guest) { InBattle = true };
        var tiers = new List<int>();
        LXOverrides.Now.TestFrame = 1 / 25f;
        Watch(80);
        LXOverrides.Now.TestFrame = 1 / 60f;
        Watch(100);
        LXNet.Session = new();
        Assert.Equal([2, 1, 0], tiers);
        service.Node.Destroy();
        Begin();

        void Watch(int seconds)
        {
            for (var i = 0; i < seconds; i++)
            {
                Seconds(1);
                if (tiers.Count == 0 || tiers[^1] != LXPerfMode.Tier) tiers.Add(LXPerfMode.Tier);
            }
        }
    }
}
