namespace Lorvex;

/// <summary>What the player has learned: his level opens things for sale, and deeds win trophies.</summary>
public static class LXXp
{
    public const int MaxLevel = 50;

    const string Total = "lx.xp";
    const string Counter = "lx.st.";

    // Who played before there was experience begins with so much for each kill, up to that level.
    const int XpPerOldKill = 100;
    const int OldLevel = 20;

    // BRV of its price that a thing costs a level, and the levels between which all is unlocked.
    const float PricePerLevel = 55;
    const int FirstLocked = 2;
    const int LastLocked = 30;

    static readonly (string Name, Func<bool> Won)[] trophies =
    [
        ("First blood", static () => Stat("kills") > 0),
        ("Rifleman (50 kills)", static () => Stat("kills") >= 50),
        ("Veteran (250 kills)", static () => Stat("kills") >= 250),
        ("Hero (1000 kills)", static () => Stat("kills") >= 1000),
        ("Tank hunter (10 vehicles)", static () => Stat("vehicles") >= 10),
        ("Sharpshooter (50 headshots)", static () => Stat("heads") >= 50),
        ("Flag bearer (25 points)", static () => Stat("points") >= 25),
        ("Sergeant (level 10)", static () => Level >= 10),
        ("Officer (level 25)", static () => Level >= 25),
        ("Legend (level 50)", static () => Level >= MaxLevel),
    ];

    public static string[] TrophyNames { get; } = [.. trophies.Select(static trophy => trophy.Name)];

    public static int Xp
    {
        get
        {
            if (!Prefs.Has(Total)) Begin();
            return Prefs.GetInt(Total);
        }
    }

    static void Begin()
    {
        var kills = Prefs.GetInt("lx.kills");
        Prefs.SetInt(Total, (int)Math.Min((long)kills * XpPerOldKill, XpFor(OldLevel)));
        Prefs.SetInt(Counter + "kills", Math.Max(kills, Prefs.GetInt(Counter + "kills")));
        Prefs.Save();
    }

    /// <summary>In all, from the beginning.</summary>
    public static int XpFor(int level) => level <= 1 ? 0 : (125 * Math.Min(level, MaxLevel) + 750) * (Math.Min(level, MaxLevel) - 1);

    public static int Level
    {
        get
        {
            var xp = Xp;
            var level = 1;
            while (level < MaxLevel && xp >= XpFor(level + 1)) level++;
            return level;
        }
    }

    static int Within => Xp - XpFor(Level);
    static int Span => XpFor(Level + 1) - XpFor(Level);

    public static float Progress => Level == MaxLevel ? 1 : Math.Clamp((float)Within / Span, 0, 1);

    public static string ProgressText => Level == MaxLevel ? $"{Xp:N0} XP" : $"{Within:N0} / {Span:N0} XP";

    /// <summary>The level from which it can be bought.</summary>
    public static int Required(LXCatalog.Item? item) => item is not { Price: > 0 } ? 1
        : Math.Clamp((int)MathF.Round(item.Price / PricePerLevel) + 1, FirstLocked, LastLocked);

    public static bool Unlocked(LXCatalog.Item? item) => Level >= Required(item);

    public static int Stat(string counter)
    {
        _ = Xp;
        return Prefs.GetInt(Counter + counter);
    }

    public static void Bump(string counter, int by) => Prefs.SetInt(Counter + counter, LXBravo.Sum(Stat(counter), by));

    public static bool Trophy(int number) => trophies[number].Won();

    public static int Trophies => trophies.Count(static trophy => trophy.Won());

    /// <summary>Every reward also teaches; gifts don't.</summary>
    /// <param name="offline">Alone against bots one learns half as much.</param>
    public static void Gain(LXDeed deed, bool offline)
    {
        if (deed.Money <= 0 || deed.Kind.Teaches == 0) return;
        var level = Level;
        var won = Trophies;
        var xp = (long)deed.Money * deed.Kind.Teaches / (offline ? 2 : 1);
        foreach (var counter in deed.Kind.Counts) Bump(counter, counter == "kills" ? deed.Times : 1);
        Prefs.SetInt(Total, LXBravo.Sum(Xp, xp));
        Bump("xp", (int)Math.Min(xp, int.MaxValue));
        LXSaveLater.Mark();

        LXBravo.Popup($"+{xp} XP");
        if (Level > level) LXBravo.Popup($"{LXLang.T("LEVEL UP!")}  {LXLang.T("Level")} {Level}{NewUnlocks(level, Level)}");
        if (Trophies > won) LXBravo.Popup("🏆 " + LXLang.T("New war trophy!"));
    }

    public static string NewUnlocks(int from, int to)
    {
        var count = LXCatalog.All.Count(item => Required(item) > from && Required(item) <= to);
        return count == 0 ? "" : $"  ·  {LXLang.Count(count, "new items in the Armory")}";
    }

    /// <summary>What opens next.</summary>
    public static List<LXCatalog.Item> Next(int count) => [.. LXCatalog.All
        .Where(static item => item.Cat != "MODS" && !Unlocked(item)).OrderBy(Required).Take(count)];

    /// <summary>Preferences that go along with the profile.</summary>
    public static IEnumerable<string> SaveKeys() =>
        [Total, .. LXDeedKind.Counters.Append("xp").Select(static counter => Counter + counter)];
}
