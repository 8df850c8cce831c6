using System.Text.RegularExpressions;

namespace Lorvex.Tests;

public sealed partial class LangTests : InWorld
{
    static readonly string[] Others = LXLang.Codes[1..];

    static readonly ILookup<string, (string Key, string Word, string Text)> Texts = LXLang.Rows().ToLookup(row => row.Key);

    static IEnumerable<(string Key, string Word, string Text)> Translations => LXLang.Rows()
        .Where(row => Others.Contains(row.Word) && row.Text != "=");

    public LangTests() => Speak("en");

    static void Speak(string code)
    {
        Prefs.Overlay("lx.lang", code);
        LXLang.Reload();
    }

    /// <summary>A translator wants to see all of them at once.</summary>
    static void None<Fault>(IEnumerable<Fault> faults)
    {
        var list = string.Join('\n', faults);
        Assert.True(list.Length == 0, list);
    }

    [Fact]
    public void EveryTextHasEachLanguageOnce()
    {
        var name = new[] { "*" };
        None(Texts.Where(text =>
        {
            var words = text.Select(row => row.Word).Where(word => word != "label").Order().ToArray();
            return !words.SequenceEqual(name) && !words.SequenceEqual(Others.Order());
        }).Select(text => text.Key));
    }

    [Fact]
    public void NothingIsLeftInEnglishByMistake() =>
        None(Translations.Where(row => row.Text == row.Key));

    [Fact]
    public void GapsNumbersAndOuterBlanksSurvive()
    {
        static string[] Fixed(string text) => [.. GapsAndNumbers().Matches(text).Select(match => match.Value).Order()];
        static (int, int) Blanks(string text) => (text.Length - text.TrimStart().Length, text.Length - text.TrimEnd().Length);

        None(Translations.Where(row => !Fixed(row.Key).SequenceEqual(Fixed(row.Text))
            || (Blanks(row.Key) != Blanks(row.Text) && row.Text != "°")));
    }

    [Fact]
    public void LanguagesAreNotMixedUp()
    {
        static bool Any(string text, char from, char to) => text.Any(letter => letter >= from && letter <= to);

        None(Translations.Where(row => row.Text.Any(char.IsLetter) &&
            (Any(row.Text, 'Ѐ', 'ӿ') != (row.Word == "ru") || Any(row.Text, '฀', '๿') != (row.Word == "th"))));
    }

    [Fact]
    public void EveryTextThatTheCodeShowsHasARow()
    {
        var sources = Path.Combine(Path.GetDirectoryName(Folders.Resources)!, "src");
        None(Directory.EnumerateFiles(sources, "*.cs", SearchOption.AllDirectories)
            .SelectMany(file => ShownTexts().Matches(File.ReadAllText(file)))
            .SelectMany(match => match.Groups.Values.Skip(1).Select(text => Regex.Unescape(text.Value)))
            .Concat(LXHealth.ZoneNames).Concat(LXHealth.ItemNames)
            .Where(text => text.Any(char.IsLetter) && !Texts.Contains(text)));
    }

    [Theory]
    [InlineData("es", "FIRE", "FUEGO")]
    [InlineData("es", "FEU", "FUEGO")]
    [InlineData("fr", "FEU ", "FEU ")]
    [InlineData("fr", "FIRE", "FEU")]
    [InlineData("en", "FEU", "FIRE")]
    [InlineData("en", "FIRE", "FIRE")]
    [InlineData("ru", "ends in ", "конец через ")]
    [InlineData("pt", "Brutal", "Brutal")]
    [InlineData("th", "Иван 77", "Иван 77")]
    [InlineData("ru", "", "")]
    [InlineData("ru", null, null)]
    public void ATextIsShownInTheLanguageOfThePlayer(string code, string? text, string? shown)
    {
        Speak(code);
        Assert.Equal(shown, LXLang.T(text));
    }

    [Fact]
    public void GapsAreFilledWhereTheLanguageWantsThem()
    {
        Speak("ru");
        Assert.Equal("УКРАИНА: захвачена точка B", LXLang.T("{0} captured point {1}", LXLang.T("UKRAINE"), "B"));
    }

    [Theory]
    [InlineData(9, 5, "pt")]
    [InlineData(-1, 0, "en")]
    [InlineData(3, 3, "ru")]
    public void TheChosenLanguageIsKept(int chosen, int language, string code)
    {
        LXLang.Changed = false;
        LXLang.Lang = chosen;
        Assert.Equal((language, code, true), (LXLang.Lang, Prefs.GetString("lx.lang"), LXLang.Changed));
    }

    [Fact]
    public void AnUnknownStoredLanguageReadsAsEnglishAndStays()
    {
        Speak("de");
        Assert.Equal((0, "FIRE", "de"), (LXLang.Lang, LXLang.T("FIRE"), Prefs.GetString("lx.lang")));
    }

    [Fact]
    public void LookingUpMakesNoGarbage()
    {
        Speak("th");
        LXLang.T("FIRE");
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 1000; i++) LXLang.T(i % 2 == 0 ? "FIRE" : "nobody knows this");
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
    }

    [GeneratedRegex(@"\{\d\}|\d+")]
    private static partial Regex GapsAndNumbers();

    /// <summary>What goes through the table itself, and the first texts of buttons, rows and settings (which have a second one).</summary>
    [GeneratedRegex(
        """(?:LXLang\.T|Keyed|Listed|LXTap\.Button|LXNotice\.Show|LXUi\.Label|Pressed|Row|Corner|"""
        + """(?:Slider|Choice|Switch)(?=\([^"]*"[^"]*", "([^"]*)")|Choice(?=\("[^"]*", \[))\(\s*\$?"((?:[^"\\]|\\.)*)"[,)]""")]
    private static partial Regex ShownTexts();
}
