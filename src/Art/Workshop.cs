using System.Collections.Concurrent;
using System.Diagnostics;
using System.Reflection;

namespace Lorvex.Art;

/// <summary>
/// Brings the resources folder up to date: runs the recipes that are new or changed, several at a time. What changed is
/// found by itself, see <see cref="Fingerprint"/>. A file that a person put in place is never touched.
/// </summary>
public static class Workshop
{
    public static IEnumerable<Recipe> Recipes => typeof(Workshop).Assembly.GetTypes()
        .SelectMany(type => type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic))
        .Where(method => method.IsDefined(typeof(RecipesAttribute)))
        .SelectMany(method => (IEnumerable<Recipe>)method.Invoke(null, null)!);

    /// <summary>
    /// <paramref name="only"/> limits the work to paths that begin so ("Lorvex/Weapons/"); <paramref name="progress"/> hears the
    /// share done (0..1) and the path just finished, on any thread. False when a recipe failed: the log says which.
    /// </summary>
    public static bool Update(string only = "", Action<float, string>? progress = null) =>
        Update(Folders.Resources, [.. Recipes], only, progress);

    /// <summary>Whose recipes share something large: one family follows the other, and behind its last one that is put away.</summary>
    static readonly (string Path, Action PutAway)[] families = [("Lorvex/Vask/", Shared.PutAway), ("Lorvex/Soldier3/", Wardrobe.PutAway)];

    static int FamilyOf(Recipe recipe) =>
        Array.FindIndex(families, family => recipe.Path.StartsWith(family.Path, StringComparison.Ordinal));

    internal static bool Update(string folder, List<Recipe> recipes, string only = "", Action<float, string>? progress = null)
    {
        var time = Stopwatch.StartNew();
        using var ledger = Ledger.Open(folder);
        var fingerprint = new Fingerprint();
        var todo = recipes.Where(recipe => recipe.Path.StartsWith(only, StringComparison.Ordinal) && !ledger.UpToDate(recipe, fingerprint))
            .OrderBy(static recipe => (uint)FamilyOf(recipe)).ThenByDescending(static recipe => recipe.Seconds).ToList();

        // whoever needs a recipe first runs it; the others wait for him
        var (whole, done, failed) = (todo.Sum(recipe => recipe.Seconds), 0f, 0);
        var left = families.Select((_, family) => todo.Count(recipe => FamilyOf(recipe) == family)).ToArray();
        var runs = new Dictionary<string, Lazy<bool>>();
        foreach (var recipe in recipes) runs.Add(recipe.Path, new Lazy<bool>(() => Run(recipe)));
        Parallel.ForEach(Partitioner.Create(todo, EnumerablePartitionerOptions.NoBuffering), recipe =>
        {
            Memory.Enter();
            try
            {
                if (!runs[recipe.Path].Value) Interlocked.Increment(ref failed);
            }
            finally
            {
                Memory.Leave();
            }
            lock (todo)
            {
                done += recipe.Seconds;
                if (FamilyOf(recipe) is >= 0 and var family && --left[family] == 0) families[family].PutAway();
            }
            progress?.Invoke(done / whole, recipe.Path);
        });
        ledger.Sweep(recipes);
        if (todo.Count > 0)
        {
            // some may have been looked for before it was there
            Resources.Forget();
            // gigabytes that the game would keep for nothing
            Wardrobe.PutAway();
            Shared.PutAway();
            GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive);
            Log.Info($"art: {todo.Count - failed} of {todo.Count} made in {time.Elapsed.TotalSeconds:0.0} s");
        }
        return failed == 0;

        bool Run(Recipe recipe)
        {
            if (ledger.UpToDate(recipe, fingerprint)) return true;
            try
            {
                var work = new Work(recipe.Path, ledger, path => runs.TryGetValue(path, out var other) && other.Value);
                Scenes.Apart(() => recipe.Make(work));
                ledger.Made(recipe, fingerprint, work.Files);
                return true;
            }
            catch (Exception error)
            {
                Log.Exception(error, $"art: {recipe.Path}");
                return false;
            }
        }
    }
}
