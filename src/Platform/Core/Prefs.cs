using System.Collections.Concurrent;
using System.Globalization;
using System.Text;

namespace Lorvex.Platform;

/// <summary>
/// Small values by key that outlive the program. Reading costs a look-up, so it may happen every frame; saving marks
/// them for a worker that writes shortly after, whole and at once, so that a killed program leaves a readable file.
/// </summary>
public static class Prefs
{
    static readonly ConcurrentDictionary<string, object> values = new();
    static readonly ConcurrentDictionary<string, object> overlay = new();
    static readonly object writing = new();
    static string? file;
    static bool unreadable;
    static int changes;
    static int saved;
    static int asked;
    static Task writer = Task.CompletedTask;

    public static int GetInt(string key, int fallback = 0) => Find(key) is int value ? value : fallback;
    public static float GetFloat(string key, float fallback = 0) => Find(key) is float value ? value : fallback;
    public static string GetString(string key, string fallback = "") => Find(key) as string ?? fallback;
    public static bool Has(string key) => Find(key) != null;

    public static void SetInt(string key, int value)
    {
        if (Find(key) is not int old || old != value) Set(key, value);
    }

    public static void SetFloat(string key, float value)
    {
        if (Find(key) is not float old || !old.Equals(value)) Set(key, value);
    }

    public static void SetString(string key, string value)
    {
        if (Find(key) as string != value) Set(key, value);
    }

    public static void Delete(string key)
    {
        Read();
        overlay.TryRemove(key, out _);
        if (values.TryRemove(key, out _)) Interlocked.Increment(ref changes);
    }

    /// <summary>Holds a value for this process only: tests, filming, screens that change a setting for a moment.</summary>
    public static void Overlay(string key, object? value)
    {
        if (value == null) overlay.TryRemove(key, out _);
        else overlay[key] = value;
    }

    /// <summary>Cheap to call often: what didn't change isn't written.</summary>
    public static void Save()
    {
        Read();
        if (changes == saved || Interlocked.Exchange(ref asked, 1) == 1) return;
        writer = Task.Run(async () =>
        {
            // changes come in bursts; those that come while it writes ask anew
            await Task.Delay(50);
            Interlocked.Exchange(ref asked, 0);
            Write();
        });
    }

    /// <summary>Writes what is unwritten before it returns.</summary>
    public static void Flush()
    {
        if (file == null) return;
        writer.Wait();
        Write();
    }

    static void Set(string key, object value)
    {
        if (overlay.ContainsKey(key))
        {
            overlay[key] = value;
            return;
        }
        values[key] = value;
        Interlocked.Increment(ref changes);
    }

    static object? Find(string key)
    {
        if (file == null) Read();
        return overlay.TryGetValue(key, out var held) || values.TryGetValue(key, out held) ? held : null;
    }

    // ---- the file: a line each, "i key value", key and value with \ before what would end them ----

    static void Read()
    {
        if (file != null) return;
        lock (writing)
        {
            if (file != null) return;
            var path = Path.Combine(Folders.Data, "preferences.txt");
            try
            {
                foreach (var line in File.Exists(path) ? File.ReadLines(path) : [])
                {
                    var parts = line.Split('\t');
                    if (parts.Length != 3) continue;
                    var (key, text) = (Unescape(parts[1]), Unescape(parts[2]));
                    if (parts[0] == "i" && int.TryParse(text, CultureInfo.InvariantCulture, out var whole)) values[key] = whole;
                    else if (parts[0] == "f" && float.TryParse(text, CultureInfo.InvariantCulture, out var number)) values[key] = number;
                    else if (parts[0] == "s") values[key] = text;
                }
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                Log.Warn($"preferences can't be read, so none are saved either: {error.Message}");
                unreadable = true;
            }
            file = path;
        }
    }

    static void Write()
    {
        lock (writing)
        {
            var upTo = changes;
            if (upTo == saved || unreadable) return;
            var text = new StringBuilder();
            foreach (var (key, value) in values.ToArray().OrderBy(pair => pair.Key, StringComparer.Ordinal))
                text.Append(value switch { int => 'i', float => 'f', _ => 's' }).Append('\t').Append(Escape(key)).Append('\t')
                    .Append(Escape(Convert.ToString(value, CultureInfo.InvariantCulture)!)).Append('\n');
            try
            {
                File.WriteAllText(file + ".new", text.ToString());
                File.Move(file + ".new", file!, overwrite: true);
                saved = upTo;
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                Log.WarnOnce($"preferences can't be saved: {error.Message}");
            }
        }
    }

    static string Escape(string text) => text.Replace("\\", "\\\\").Replace("\t", "\\t").Replace("\n", "\\n").Replace("\r", "\\r");

    static string Unescape(string text)
    {
        if (!text.Contains('\\')) return text;
        var plain = new StringBuilder();
        for (var i = 0; i < text.Length; i++)
        {
            if (text[i] != '\\' || i + 1 == text.Length) plain.Append(text[i]);
            else plain.Append(text[++i] switch { 't' => '\t', 'n' => '\n', 'r' => '\r', var other => other });
        }
        return plain.ToString();
    }
}
