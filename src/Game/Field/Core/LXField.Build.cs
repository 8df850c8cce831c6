using System.Collections;
using System.Collections.Concurrent;

namespace Lorvex;

/// <summary>
/// Turns the loaded battle scene into the battlefield of the current map. Nothing is sent between machines: the map's
/// name decides about everything, and all chance comes from one generator that is asked in a fixed order, also for what
/// is then turned down and for what a server without a screen leaves out.
/// </summary>
public sealed partial class LXField
{
    // ---- what the build works with ----

    internal Random rng = null!;

    /// <summary>Where the front and support lines of both sides lie along u.</summary>
    internal float F0, F1, S0, S1;

    /// <summary>Above everything that a build makes. No part of the scene before <see cref="EnterScene"/>.</summary>
    internal Node root = null!;

    /// <summary>The same for what grows beside it: one thread at a time may work below a node.</summary>
    internal Node land = null!, meadow = null!;

    internal Material mix = null!;

    /// <summary>Threads at work on a field. Those of a build that was left half-way come to an end before the next begins.</summary>
    static int working;

    /// <summary>Work for another thread, counted from now on.</summary>
    static Action Counted(Action work)
    {
        Interlocked.Increment(ref working);
        return () =>
        {
            try
            {
                work();
            }
            finally
            {
                Interlocked.Decrement(ref working);
            }
        };
    }

    /// <summary>The load work of a battle scene.</summary>
    internal static IEnumerator Build()
    {
        yield return Wait.Until(static () => Volatile.Read(ref working) == 0);

        var field = LXTrenchField.Renew();
        if (Platform.World.First<LXBattle>() is not { Teams.Length: >= 2 })
        {
            Log.Warn("[LX] champ de tranchées : pas de directeur");
            yield break;
        }
        if (field.Plan.Flats) _ = Task.Run(LXModels.ReadFlats);
        var steps = field.Steps().GetEnumerator();
        var more = steps.MoveNext();
        while (more)
        {
            if (steps.Current.Here)
            {
                field.Run(steps.Current);
                more = steps.MoveNext();
                // several fit into a frame
                yield return null;
                continue;
            }
            yield return Wait.Work(Counted(() =>
            {
                try
                {
                    do field.Run(steps.Current);
                    while ((more = steps.MoveNext()) && !steps.Current.Here);
                }
                catch (Exception error)
                {
                    more = false;
                    Log.Error($"[LX] champ de tranchées : {error}");
                }
            }));
        }
    }

    /// <summary>Steps that are done beside the others.</summary>
    readonly List<Task> sideWork = [];

    /// <summary>All that is done beside the others must be there now.</summary>
    internal static readonly MapPlan.Step Together = new("attente", static field => Task.WaitAll(field.sideWork));

    internal void Run(MapPlan.Step step)
    {
        if (step.Beside)
        {
            sideWork.Add(Aside(step));
            return;
        }
        LXHitch.Mark($"carte : {step.Name}");
        Do(step);
        LXHitch.Mark($"carte : après {step.Name}");
    }

    Task Aside(MapPlan.Step step) => Task.Run(Counted(() => Do(step)));

    void Do(MapPlan.Step step)
    {
        var began = Time.Real;
        try
        {
            step.Do(this);
        }
        catch (Exception error)
        {
            Log.Error($"[LX] champ de tranchées ({step.Name}) : {error}");
        }
        var took = Time.Real - began;
        Took.AddOrUpdate(step.Name, took, (_, before) => before + took);
    }

    /// <summary>Seconds that each step of the build needed.</summary>
    internal readonly ConcurrentDictionary<string, double> Took = [];

    // The ways on foot, without which bots stand still.
    internal const string FloorStep = "sol praticable";
    internal const string WaysStep = "navigation";

    // What trenches need after a map's own plan has dug them.
    internal const string DugoutsStep = "abris autour des points";
    internal const string FireStepsStep = "banquettes de tir";
    internal const string SpoilStep = "terre retournée";
    internal const string WallsStep = "tranchées creusées : parois de terre scannées";

    IEnumerable<MapPlan.Step> Steps()
    {
        foreach (var step in Plan.Instead) yield return step;
        if (Plan.Instead.Length > 0) yield break;
        var possible = false;
        yield return new("cadre", _ => possible = SetFrame(), Here: true);
        if (!possible) yield break;

        // ---- the bare ground, and who digs in it ----
        yield return new("décor d'origine", _ => Wipe(), Here: true);
        yield return new("plantes", _ => Planting.LoadPlants());
        yield return new("relief", _ => Relief());
        foreach (var step in Plan.Trenches) yield return step;
        if (Plan.Craters > 0) yield return new("cratères et barbelés", _ => Trenches.Craters());
        foreach (var step in Plan.Settling) yield return step;
        if (Plan.Dugouts.Each > 0) yield return new(DugoutsStep, _ => Trenches.PointDugouts());
        yield return new("jardins", _ => Settlement.PlanGardens());

        // ---- the ground as it is seen and stood on ----
        if (Plan.Dug) yield return new(FireStepsStep, _ => Trenches.DigFireSteps());
        yield return new(SpoilStep, _ => Trenches.ThrowUpBanks());
        yield return new("sol", _ => BuildGround());
        if (!Headless) yield return new("sol vu", _ => ShowGround(), Beside: true);
        yield return new("trous d'obus", _ => Trenches.FillCraters());
        yield return new("routes", _ => Settlement.RoadMeshes());
        yield return new("bordures", _ => Settlement.EdgeStreets());
        foreach (var step in Plan.Building) yield return step;
        yield return new("maisons", _ => Settlement.PlaceHouses());
        yield return new("immeubles", _ => Settlement.PlaceTown());
        yield return new("rues", _ => Settlement.PlaceThings());
        yield return new("cours des maisons", _ => Settlement.DressYards());

        // ---- what grows, stands and lies on it ----
        yield return new("arbres", _ => Planting.PlantTrees());
        Task? grass = null;
        if (!Headless)
        {
            HashSet<long> taken = [.. propCells];
            grass = Aside(new("herbes", _ => Planting.PlantGrass(new Random(Plan.GrassSeed), taken)));
        }
        yield return new("souches et troncs", _ => Planting.PlantDebris());
        yield return new("sous-bois", _ => Planting.GrowThickets());
        yield return new("épaves", _ => Settlement.PlaceWrecks());
        yield return new("panneaux routiers", _ => Settlement.RoadSigns());
        if (!Headless) yield return new("vitres", _ => LXPanes.Glaze(root));
        if (Plan.Dug) yield return new(WallsStep, _ => Trenches.DugWalls());
        yield return new("barbelés (rouleaux)", _ => Trenches.BarbEmit());
        if (Plan.Dug) yield return new("tranchées du pack", _ => new Furnishing(this).Emit());
        yield return new("limites de la carte", _ => CityBorder());
        yield return new("campagne autour de la carte", _ => OuterLand());

        yield return new("abris", _ => Covers.MarkRises(), Beside: true);
        yield return new("solides", _ => arrival = new(root));
        yield return Together;
        yield return new("rassemblement", _ => GetReady());

        // ---- everything enters the scene, while few things are there that may be in its way ----
        yield return new("nettoyage", _ => Tidy(), Here: true);
        yield return new("caisses fantômes des bases", _ => GhostSweep(), Here: true);
        yield return new("entrée en scène", _ => EnterScene(), Here: true);
        yield return new("points", _ => PlacePoints(), Here: true);
        yield return new("objets", _ => Snap(), Here: true);
        if (Plan.Editable) yield return new("plan éditable", _ => Register(), Here: true);
        var ways = !LXNet.IsClient || LXOverrides.Now.GuestIsBot;
        if (ways) yield return new("zone praticable", _ => FitWalkArea(), Here: true);
        yield return new("instant", _ => settled!.Note(), Here: true);

        // ---- what bots must know of it ----
        if (ways)
        {
            yield return new(FloorStep, _ => FindSolids());
            yield return new(WaysStep, _ => RebuildNav(), Beside: true);
        }
        if (Plan.Dug)
            yield return new("contrôle des tranchées", _ =>
            {
                using var then = settled!.Ask();
                Trenches.KitSelfTest(spot: true);
            });
        yield return new("abris", _ => Covers.MarkSolids());
        yield return new("abris", _ => Covers.TryCovers());
        if (grass != null)
        {
            yield return new("attente", _ => grass.Wait());
            yield return new("prairie", _ => EnterScene(meadow), Here: true);
        }
        yield return new("abris", _ => Covers.ChooseCovers());
        yield return new("abris", _ => Covers.PlaceCovers());
        yield return Together;
        while (ways && Covers.untried.Count > 0) yield return new("abris hors d'atteinte", _ => Covers.ForgetLostCovers(), Here: true);
        yield return new("abris", _ => EnterScene(Covers.coverPlaces), Here: true);
        yield return new("fin", _ => Finish(), Here: true);
    }

    /// <summary>Lays down where the field lies. False where there is no room for one.</summary>
    bool SetFrame()
    {
        if (!LayRectangle()) return false;

        rng = new Random(Plan.Seed);
        Planting.Wood = SceneMat(["Log bark", "Wood", "Plank"], new Color(0.35f, 0.26f, 0.17f));
        root = Platform.Node.Apart("LX trench field");
        land = Platform.Node.Apart("LX land");
        meadow = Platform.Node.Apart("LX grass");
        return true;
    }

    /// <summary>The field between the two sides, and where their lines cross it.</summary>
    bool LayRectangle()
    {
        var (from, to) = (Plan.FieldUA, Plan.FieldRU);
        var across = (to - from) with { Y = 0 };
        D = across.Length();
        if (D < 40)
        {
            Log.Warn("[LX] champ de tranchées : bases trop proches");
            return false;
        }

        U = across / D;
        V = new Vector3(U.Z, 0, -U.X);
        origin = from;
        y0 = (from.Y + to.Y) / 2;
        uMin = -55;
        uMax = D + 55;
        (vMin, vMax) = Plan.Across;
        nu = (int)MathF.Ceiling((uMax - uMin) / Cell);
        nv = (int)MathF.Ceiling((vMax - vMin) / Cell);
        F0 = Plan.Front;
        F1 = D - Plan.Front;
        S0 = Plan.Support;
        S1 = D - Plan.Support;
        baseUV0 = UV(Plan.BaseUA);
        baseUV1 = UV(Plan.BaseRU);
        return true;
    }

    void Finish()
    {
        settled = null;
        ready = true;
        Log.Info($"[LX] champ de tranchées généré : {nu}x{nv} cases, {Trenches.kitInst.Count + Settlement.Things} éléments de décor, "
            + $"{Settlement.housePads.Count} maisons");
        Log.Info($"[LX] empreinte {Fingerprint:x16}");
        LXDigs.Repeat();
    }

    /// <summary>Puts together what was built apart, and works out what others would have to wait for once it is in the scene.</summary>
    void GetReady()
    {
        settled = new(arrival!.Count + 1000);
        land.SetParent(root, keepWorldPose: false);
        land.Active = true;
        foreach (var seen in root.GetAllBelow<MeshRenderer>(inactive: true)) _ = seen.WorldBounds;
    }

    /// <summary>All of it becomes part of the scene and wakes.</summary>
    void EnterScene()
    {
        root.Join();
        root.Active = true;
        arrival!.Enter();
        arrival = null;
    }

    /// <summary>What nobody had to wait for comes later.</summary>
    void EnterScene(Node part)
    {
        part.Join();
        part.SetParent(root, keepWorldPose: false);
        part.Active = true;
    }

    /// <summary>All that is solid below <see cref="root"/>.</summary>
    Physics.Arrival? arrival;

    /// <summary>When everything was in its place: frames go on, and soldiers may step onto the field, while others look at it.</summary>
    internal Physics.Moment? settled;
}
