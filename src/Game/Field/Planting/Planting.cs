namespace Lorvex;

/// <summary>What grows on a field, and what has fallen. Here the trees, each on a spot that fits it.</summary>
sealed partial class Planting(LXField on) : FieldWork(on)
{
    List<Model> trees = [], grassKinds = [], debris = [];

    /// <summary>Where they and logs are, in squares of so many metres: nobody digs there.</summary>
    readonly HashSet<long> treeCells = [];

    const float TreeCell = 1.5f;

    /// <summary>On phones the quality service switches the shadows of these.</summary>
    internal readonly List<VisibleComponent> ShadowScatter = [];

    /// <summary>What the mode for weak machines shows only near the eye.</summary>
    internal readonly List<Scattered> NearScatter = [];

    /// <summary>What vehicles press down, and a shovel takes away; and what lies loose on the earth, which only a shovel does.</summary>
    internal readonly List<Scattered> grasses = [], loose = [];

    /// <summary>They stop nobody: vehicles run them down, and no shovel leaves one over a hole.</summary>
    internal readonly List<Scattered> fences = [];

    readonly List<Node> branchSolids = [];

    /// <summary>What a tree's trunk is called.</summary>
    internal const string Trunk = "LX tree trunk";

    internal static bool SplitTrees => PhoneScatter || Switches.Has("-lxpotato");

    internal static bool PhoneScatter => Device.Mobile && !LXField.Headless && !Exported;

    /// <summary>For other tools: with every blade of a large map its files would be too large for them.</summary>
    static bool Exported => Switches.Has("-exportmap");

    const float BaseClearing = 24;

    /// <summary>What looks like one when it is small.</summary>
    const string FruitTree = "lx_tree_willow_pk1";

    /// <summary>The models of this map; a tree that stands in the list more often is planted more often.</summary>
    public void LoadPlants()
    {
        LXModels.NatureAll();
        Settlement.houses = LXModels.Village();
        grassKinds = LXModels.NatureOf("grass");
        debris = [.. LXModels.NatureOf("log"), .. LXModels.NatureOf("stump"), .. LXModels.NatureOf("branch")];
        trees = [];
        var known = LXModels.NatureOf("tree");
        var park = known.FindAll(tree => Ends(tree, "_pk1", "_pk3", "_pk4", "_pk10"));
        var woods = Field.Plan.Plants;
        foreach (var tree in park) trees.AddRange(Enumerable.Repeat(tree, Ends(tree, "_pk4", "_pk10") ? woods.Large : woods.Small));
        if (park.Count == 0) trees = known.FindAll(tree => Ends(tree, "_01", "_08"));
        // months of shelling have left some of them as snags
        if (woods.Burnt > 0)
        {
            var pine = known.Find(static tree => tree.Name.StartsWith("lx_tree_pine", StringComparison.Ordinal));
            foreach (var snag in SnagTemplates(8, pine))
                trees.AddRange(Enumerable.Repeat(snag, woods.Burnt));
        }
        Log.Info(
            $"[LX] champ de tranchées : nature Lorvex : {trees.Count} arbres, {debris.Count} souches / troncs / branches, "
            + $"{grassKinds.Count} herbes");

        static bool Ends(Model tree, params string[] endings) =>
            Array.Exists(endings, ending => tree.Name.EndsWith(ending, StringComparison.Ordinal));
    }

    /// <summary>Metres around a flag in which no tree stands.</summary>
    const float TreeFromFlag = 3;

    public void PlantTrees()
    {
        var node = new Node("LX trees", Field.root);
        var scatter = new Scatter(Field);
        var extra = new Scatter(Field);
        var drawn = 0;
        var woods = Field.Plan.Plants;
        var planted = 0;
        var spots = 0;
        var living = 0;
        var snags = 0;
        foreach (var (u, v) in TreeSpots())
        {
            if (v < Field.vMin + 14 || v > Field.vMax - 14) continue;
            if (!woods.Spots.Takes(spots++) || Settlement.NearHouse(u, v, woods.MetresFromHouses)
                || Settlement.OnRoad(u, v, 1)) continue;
            var w = Field.World(u, v, 0);
            var f = Field.HeightAt(u, v);
            if (NearMainBase(w)) continue;
            // chance is asked first: where somebody digs or fills a trench, all other trees stay
            var yaw = 360 * Draw();
            var large = Draw();
            var tree = trees.Count == 0 ? null : trees[Field.rng.Next(trees.Count)];
            // burnt woods are thin
            var snag = tree?.Name.StartsWith(SnagName, StringComparison.Ordinal) == true;
            if (tree != null && (snag ? !woods.Snags.Takes(snags++) : !woods.Living.Takes(living++))) continue;
            if (f < Field.y0 - 0.25f || Field.InTrench(w, 1.4f) || Field.InTrench(w, 2.6f) || Field.NearProps(u, v, 1.5f)
                || Settlement.NearPoint(new(u, v), TreeFromFlag) || Settlement.PavingAt(new(u, v)).X > Settlement.PaintedKerb) continue;
            if (tree == null)
            {
                DeadTree(node, w with { Y = f - 0.15f }, yaw);
                Stands(w with { Y = f }, yaw);
                continue;
            }
            var scale = (0.85f + 0.35f * large) * (tree.Name.Contains("_pk", StringComparison.Ordinal) ? 1 : 0.68f);
            var half = SizeOf(tree) / 2;
            var (low, _) = Field.Around(u, v, scale * MathF.Min(MathF.Max(half.X, half.Z), 6) * 0.7f);
            if (Settlement.NearHouse(u, v, 3)) continue;
            var place = w with { Y = MathF.Max(low, f - 0.6f) - 0.12f };
            if (!LXField.Headless) (SplitTrees && drawn++ % 10 >= 3 ? extra : scatter).Add(tree, Placed(place, yaw, scale));
            AddSolid(tree, Trunk, node, place, yaw, scale);
            Stands(place, yaw);
        }
        PlantOrchards();
        scatter.Emit(node, "LX trees", shadows: true);
        extra.Emit(node, "LX trees extra", shadows: true);
        Log.Info($"[LX] champ de tranchées : {planted} arbres ({trees.Count} modèles de la carte)"
            + (SplitTrees ? $", dont {extra.Count} seulement de près en POTATO" : ""));

        void PlantOrchards()
        {
            var random = new Random(Field.Plan.GrassSeed);
            if (trees.Find(static tree => tree.Name == FruitTree) is not { } kind) return;
            foreach (var (u, v) in Settlement.FruitTrees(random))
            {
                var place = Field.World(u, v, Field.HeightAt(u, v) - 0.05f);
                var yaw = 360 * LXField.Draw(random);
                var scale = 0.5f + 0.14f * LXField.Draw(random);
                if (Field.InTrench(place, 1.4f) || Field.NearProps(u, v, 1) || NearMainBase(place) || NearTree(u, v)) continue;
                if (!LXField.Headless) scatter.Add(kind, Placed(place, yaw, scale));
                AddSolid(kind, Trunk, node, place, yaw, scale);
                Stands(place, yaw);
            }
        }

        void Stands(Vector3 place, float yaw)
        {
            Field.ToUV(place, out var u, out var v);
            treeCells.Add(LXField.CellAt(u, v, TreeCell));
            Field.Remember(place, yaw);
            planted++;
        }

        bool NearMainBase(Vector3 w) => DetVec3.Distance(w, Field.Plan.BaseUA with { Y = 0 }) < BaseClearing
            || DetVec3.Distance(w, Field.Plan.BaseRU with { Y = 0 }) < BaseClearing;
    }

    public bool NearTree(float u, float v)
    {
        var (a, b) = ((int)MathF.Floor(u / TreeCell), (int)MathF.Floor(v / TreeCell));
        for (var i = a - 1; i <= a + 1; i++)
            for (var j = b - 1; j <= b + 1; j++)
                if (treeCells.Contains(LXField.CellKey(i, j)))
                    return true;
        return false;
    }
}
