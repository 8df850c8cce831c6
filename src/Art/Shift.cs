using System.Diagnostics;

namespace Lorvex.Art;

/// <summary>
/// One run of the <see cref="Workshop"/>: many threads take the recipes in turn. Whoever needs a file that is still to be made, a recipe
/// or the game, makes it himself, or waits for who is at it.
/// </summary>
sealed class Shift
{
    /// <summary>Whose recipes share something large: one family follows the other, and behind its last one that is put away.</summary>
    static readonly (string Path, Action PutAway)[] families = [("Lorvex/Vask/", Shared.PutAway), ("Lorvex/Soldier3/", Wardrobe.PutAway)];

    static int FamilyOf(Recipe recipe) =>
        Array.FindIndex(families, family => recipe.Path.StartsWith(family.Path, StringComparison.Ordinal));

    /// <summary>Cores that are left to a game that has begun.</summary>
    const int CoresToPlay = 3;

    /// <summary>Seconds. Whoever has to wait so long for a file should find it among those of the <see cref="FirstRoom"/>.</summary>
    const double Felt = 0.3;

    readonly Ledger ledger;
    readonly List<Recipe> recipes, todo;
    readonly bool all;
    readonly Action<float, string>? progress;
    readonly Workshop.Opening? opening;

    readonly Fingerprint fingerprint = new();
    readonly Stopwatch time = Stopwatch.StartNew();

    /// <summary>By path; each runs once, whoever asks first.</summary>
    readonly Dictionary<string, Lazy<bool>> runs = [];

    /// <summary>So many of the first wait for nobody; and the seconds that they take.</summary>
    readonly int urgent;

    readonly float whole;

    /// <summary>Of each family.</summary>
    readonly int[] left;

    float done;
    int failed, next = -1, waiting;

    public Shift(Ledger ledger, List<Recipe> recipes, string only, Action<float, string>? progress, Workshop.Opening? opening)
    {
        this.ledger = ledger;
        this.recipes = recipes;
        all = only.Length == 0;
        this.progress = progress;
        this.opening = opening;
        todo = recipes.Where(recipe => recipe.Path.StartsWith(only, StringComparison.Ordinal)
                && (!all || recipe.Wanted?.Invoke() != false) && !ledger.UpToDate(recipe, fingerprint))
            // while somebody waits the longest ones decide, whatever family they are of
            .OrderBy(recipe => opening?.Needs(recipe) == true ? 0 : (uint)FamilyOf(recipe) + 1ul)
            .ThenByDescending(static recipe => recipe.Seconds).ToList();
        waiting = urgent = opening == null ? todo.Count : todo.Count(opening.Needs);
        whole = todo.Take(urgent).Sum(static recipe => recipe.Seconds) + 0.001f;
        left = [.. families.Select((_, family) => todo.Count(recipe => FamilyOf(recipe) == family))];
        foreach (var recipe in recipes) runs.Add(recipe.Path, new Lazy<bool>(() => Run(recipe)));
    }

    /// <summary>False when a recipe failed.</summary>
    public bool Finish()
    {
        if (urgent < todo.Count) Resources.Maker = new(Bring, runs.ContainsKey);
        if (urgent == 0) opening?.Ready();
        if (todo.Count > 0) Log.Info($"art: {todo.Count} models, pictures and sounds to make; the first time this takes minutes");
        // threads of their own: a game that has begun needs the usual ones
        var hands = Enumerable.Range(0, Math.Min(Environment.ProcessorCount, todo.Count)).Select(hand => new Thread(() => TakePart(hand))
        {
            Name = "art", IsBackground = true, Priority = ThreadPriority.BelowNormal,
        }).ToList();
        hands.ForEach(static hand => hand.Start());
        hands.ForEach(static hand => hand.Join());

        // what another recipe makes now may still have to be made
        if (all) ledger.Sweep(recipes);
        if (todo.Count > 0) TidyUp();
        return failed == 0;
    }

    void TidyUp()
    {
        // some may have been looked for before it was there
        if (opening == null) Resources.Forget();
        else Resources.ForgetMissing();
        Resources.Maker = null;
        Memory.Quietly = false;
        // gigabytes that the game would keep for nothing
        foreach (var (_, putAway) in families) putAway();
        if (opening == null) GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive);
        Log.Info($"art: {todo.Count - failed} of {todo.Count} made in {time.Elapsed.TotalSeconds:0.0} s");
    }

    // ---- in turn ----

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
            if (place < urgent && Interlocked.Decrement(ref waiting) == 0 && opening != null) Open(opening);
        }
    }

    void Open(Workshop.Opening opening)
    {
        Log.Info($"art: enough to begin after {time.Elapsed.TotalSeconds:0.0} s");
        // the last chance to tidy up thoroughly: nobody plays yet
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive);
        Memory.Quietly = true;
        opening.Ready();
    }

    // ---- out of turn ----

    /// <summary>Makes what the game looks for: a file, or with a slash at its end a folder.</summary>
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

    /// <summary>A recipe's files begin with its own path: the longest one that fits wrote it.</summary>
    (string Path, Lazy<bool> Run)? WriterOf(string path)
    {
        var places = runs.GetAlternateLookup<ReadOnlySpan<char>>();
        for (var length = path.Length; length > 0; length--)
            if (places.TryGetValue(path.AsSpan(0, length), out var name, out var run))
                return (name, run);
        return null;
    }

    // ---- one recipe ----

    /// <summary>Which recipe a thread is at, and for whose sake.</summary>
    sealed record AtWork(Recipe Recipe, AtWork? For);

    static readonly AsyncLocal<AtWork?> atWork = new();

    /// <summary>It reads what it has written.</summary>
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
