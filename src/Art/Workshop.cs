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

    /// <summary>
    /// The <see cref="FirstRoom"/> comes first; then <paramref name="ready"/> is called, and the game may begin while the rest is made.
    /// Whatever it looks for is made at once.
    /// </summary>
    public static bool Update(Action ready, Action<float, string> progress) =>
        Update(Folders.Resources, [.. Recipes], "", progress, new Opening(FirstRoom.Paths, ready));

    internal sealed record Opening(string[] First, Action Ready)
    {
        public bool Needs(Recipe recipe) => First.Any(path => recipe.Path.StartsWith(path, StringComparison.Ordinal));
    }

    /// <summary>Whose recipes share something large: one family follows the other, and behind its last one that is put away.</summary>
    static readonly (string Path, Action PutAway)[] families = [("Lorvex/Vask/", Shared.PutAway), ("Lorvex/Soldier3/", Wardrobe.PutAway)];

    static int FamilyOf(Recipe recipe) =>
        Array.FindIndex(families, family => recipe.Path.StartsWith(family.Path, StringComparison.Ordinal));

    /// <summary>Cores that are left to a game that has begun.</summary>
    const int CoresToPlay = 3;

    /// <summary>Seconds. Whoever has to wait so long for a file should find it among those of the <see cref="FirstRoom"/>.</summary>
    const double Felt = 0.3;

    /// <summary>Which recipe a thread is at, and for whose sake.</summary>
    sealed record AtWork(Recipe Recipe, AtWork? For);

    static readonly AsyncLocal<AtWork?> atWork = new();

    internal static bool Update(string folder, List<Recipe> recipes, string only = "", Action<float, string>? progress = null,
        Opening? opening = null)
    {
        var time = Stopwatch.StartNew();
        using var ledger = Ledger.Open(folder);
        var fingerprint = new Fingerprint();
        var todo = recipes.Where(recipe => recipe.Path.StartsWith(only, StringComparison.Ordinal) && !ledger.UpToDate(recipe, fingerprint))
            // while somebody waits the longest ones decide, whatever family they are of
            .OrderBy(recipe => opening?.Needs(recipe) == true ? 0 : (uint)FamilyOf(recipe) + 1ul)
            .ThenByDescending(static recipe => recipe.Seconds).ToList();

        // whoever needs a recipe first runs it; the others wait for him
        var (done, failed, next) = (0f, 0, -1);
        var urgent = opening == null ? todo.Count : todo.Count(opening.Needs);
        var (whole, waiting) = (todo.Take(urgent).Sum(recipe => recipe.Seconds) + 0.001f, urgent);
        var left = families.Select((_, family) => todo.Count(recipe => FamilyOf(recipe) == family)).ToArray();
        var runs = new Dictionary<string, Lazy<bool>>();
        foreach (var recipe in recipes) runs.Add(recipe.Path, new Lazy<bool>(() => Run(recipe)));
        var places = runs.GetAlternateLookup<ReadOnlySpan<char>>();

        if (urgent < todo.Count) Resources.Maker = new(Bring, runs.ContainsKey);
        if (urgent == 0) opening?.Ready();
        // threads of their own: a game that has begun needs the usual ones
        var hands = Enumerable.Range(0, Math.Min(Environment.ProcessorCount, todo.Count)).Select(hand => new Thread(() => TakePart(hand))
        {
            Name = "art", IsBackground = true, Priority = ThreadPriority.BelowNormal,
        }).ToList();
        hands.ForEach(static hand => hand.Start());
        hands.ForEach(static hand => hand.Join());

        // what another recipe makes now may still have to be made
        if (only.Length == 0) ledger.Sweep(recipes);
        if (todo.Count > 0)
        {
            // some may have been looked for before it was there
            if (opening == null) Resources.Forget();
            else Resources.ForgetMissing();
            (Resources.Maker, Memory.Quietly) = (null, false);
            // gigabytes that the game would keep for nothing
            Wardrobe.PutAway();
            Shared.PutAway();
            if (opening == null) GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive);
            Log.Info($"art: {todo.Count - failed} of {todo.Count} made in {time.Elapsed.TotalSeconds:0.0} s");
        }
        return failed == 0;

        void TakePart(int hand)
        {
            while (true)
            {
                var playing = opening != null && Volatile.Read(ref waiting) == 0;
                if (playing && hand >= Math.Max(Environment.ProcessorCount - CoresToPlay, 1)) return;
                var place = Interlocked.Increment(ref next);
                if (place >= todo.Count) return;
                var recipe = todo[place];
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
                    if (place < urgent) done += recipe.Seconds;
                    if (FamilyOf(recipe) is >= 0 and var family && --left[family] == 0) families[family].PutAway();
                }
                progress?.Invoke(done / whole, recipe.Path);
                if (place < urgent && Interlocked.Decrement(ref waiting) == 0 && opening != null)
                {
                    Log.Info($"art: enough to begin after {time.Elapsed.TotalSeconds:0.0} s");
                    // the last chance to tidy up thoroughly: nobody plays yet
                    GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive);
                    Memory.Quietly = true;
                    opening.Ready();
                }
            }
        }

        void Bring(string path)
        {
            if (path.EndsWith('/'))
            {
                foreach (var recipe in todo)
                    if (recipe.Path.StartsWith(path, StringComparison.Ordinal))
                        Bring(recipe.Path);
                return;
            }
            if (WriterOf(path) is not var (name, run) || run.IsValueCreated || IsAtWork(name)) return;
            var asked = time.Elapsed.TotalSeconds;
            _ = run.Value;
            if (atWork.Value == null && time.Elapsed.TotalSeconds - asked is > Felt and var waited)
                Log.Info($"art: the game waited {waited:0.0} s for {name}");
        }

        // a recipe's files begin with its own path: the longest one that fits wrote it
        (string Path, Lazy<bool> Run)? WriterOf(string path)
        {
            for (var length = path.Length; length > 0; length--)
                if (places.TryGetValue(path.AsSpan(0, length), out var name, out var run))
                    return (name, run);
            return null;
        }

        // it reads what it has written
        static bool IsAtWork(string path)
        {
            for (var one = atWork.Value; one != null; one = one.For)
                if (one.Recipe.Path == path)
                    return true;
            return false;
        }

        bool Run(Recipe recipe)
        {
            if (ledger.UpToDate(recipe, fingerprint)) return true;
            var before = atWork.Value;
            atWork.Value = new AtWork(recipe, before);
            try
            {
                var work = new Work(recipe.Path, ledger, path => WriterOf(path) is (_, { Value: true }));
                Scenes.Apart(() => recipe.Make(work));
                ledger.Made(recipe, fingerprint, work.Files);
                return true;
            }
            catch (Exception error)
            {
                Log.Exception(error, $"art: {recipe.Path}");
                return false;
            }
            finally
            {
                atWork.Value = before;
            }
        }
    }
}
