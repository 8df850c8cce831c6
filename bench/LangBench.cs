namespace Lorvex.Bench;

/// <summary>Every text of the game looked up in Russian, and the tables read anew as after a change of language.</summary>
public sealed class LangBench : Bench
{
    public override void Run()
    {
        Prefs.Overlay("lx.lang", "ru");
        LXLang.Reload();
        var keys = LXLang.Rows().Select(row => row.Key).Distinct().ToArray();
        var plain = keys.ToDictionary(key => key, key => LXLang.T(key));
        var letters = 0;
        Compare($"look up {keys.Length} texts, each", () =>
        {
            foreach (var key in keys) letters += LXLang.T(key).Length;
        }, "a plain dictionary", () =>
        {
            foreach (var key in keys) letters += plain[key].Length;
        }, keys.Length);

        var language = 0;
        Compare("change the language", () =>
        {
            Prefs.Overlay("lx.lang", LXLang.Codes[++language % 6]);
            LXLang.Reload();
        }, "reading the lines alone", () => letters += LXLang.Rows().Count());
    }
}
