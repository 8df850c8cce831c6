using System.Collections;

namespace Lorvex;

/// <summary>
/// Turns the loaded battle scene into the battlefield of the current map. Nothing is sent between machines: the map's
/// name decides about everything, and all chance comes from one generator that is asked in a fixed order, also for what
/// is then turned down and for what a server without a screen leaves out.
/// </summary>
public static partial class LXTrenchField
{
    /// <summary>A named piece of the work. If it fails, that is logged and the rest of the map is still built.</summary>
    /// <param name="Here">It looks at the scene, so it runs between frames; all else thinks on another thread.</param>
    readonly record struct Step(string Name, Action Do, bool Here = false);

    // ---- what one build works with ----

    static LXBattle battle = null!;
    static Random rng = new(0);

    /// <summary>Where the front and support lines of both sides lie along u.</summary>
    internal static float F0, F1, S0, S1;

    /// <summary>Stretches lists of places across the field where the field is wider.</summary>
    static float X = 1;

    /// <summary>Above everything that a build makes. No part of the scene before <see cref="EnterScene"/>.</summary>
    static Node root = null!;

    static Material mud = null!, wood = null!, mix = null!;
    static List<Model> houses = [], trees = [], grassKinds = [], debris = [];

    /// <summary>Houses and larger buildings that the plans have placed so far.</summary>
    static readonly List<(Model House, Vector3 At)> village = [], town = [];

    static volatile bool working;
    static ulong fingerprint;

    /// <summary>Once, when the program starts.</summary>
    public static void Boot()
    {
        Scenes.Loaded -= Begin;
        Scenes.Loaded += Begin;
    }

    static void Begin(string scene)
    {
        ready = false;
        if (scene is LXScenes.BattleScene or LXScenes.EasternScene) Scenes.Work("field", Build());
        // the menu has no use for 180 MB of ground and grass; a build that was left half-way is forgotten by the next one
        else if (!working) Forget();
    }

    static IEnumerator Build()
    {
        // another scene may have come in the middle of a build, whose last step is still at work
        yield return Wait.Until(() => !working);

        var steps = Steps().GetEnumerator();
        bool more;
        do
        {
            working = true;
            more = false;
            yield return Wait.Work(() =>
            {
                try
                {
                    while ((more = steps.MoveNext()) && !steps.Current.Here) Run(steps.Current);
                }
                catch (Exception error)
                {
                    // between the steps stands what no map can do without
                    more = false;
                    Log.Error($"[LX] champ de tranchées : {error}");
                }
                finally
                {
                    working = false;
                }
            });
            if (more) Run(steps.Current);
        } while (more);
    }

    static void Run(Step step)
    {
        LXHitch.Mark($"carte : {step.Name}");
        try
        {
            step.Do();
        }
        catch (Exception error)
        {
            Log.Error($"[LX] champ de tranchées ({step.Name}) : {error}");
        }
        LXHitch.Mark($"carte : après {step.Name}");
    }

    static IEnumerable<Step> Steps()
    {
        var possible = false;
        yield return new("cadre", () => possible = SetFrame(), Here: true);
        if (!possible) yield break;

        // ---- the bare ground ----
        if (city) yield return new("Bakhmout : horizon au-delà de la carte", () => CityHorizon(), Here: true);
        yield return new("décor d'origine", Wipe, Here: true);
        if (city) yield return new("Bakhmout : quartier d'origine ouvert", () => CityOpenCore(), Here: true);
        LoadPlants();
        if (strip) StripBases();
        Relief();

        // ---- trenches, craters, wire ----
        if (sereb) yield return new("Serebryanka : réseau creusé dans la forêt", () => SerebTrenches());
        else if (marni) yield return new("Reviruro : réseau de tranchées (angles droits)", () => MarniTrenches());
        else if (!strip && !urban) DefaultTrenches();
        if (city) yield return new("Bakhmout : tranchées avancées", () => CityForwardTrenches());
        if (!strip && !urban) Craters();

        // ---- roads, houses and what else people built ----
        if (city)
        {
            yield return new("Bakhmout : relief (rivière, voie ferrée)", () => CityTerrain());
            yield return new("Bakhmout : plan de la ville", () => PlanCity());
        }
        else if (hosto) yield return new("Hostomel : routes, aéroport, ville, tranchées", () => HostoPlan());
        else if (strip) yield return new("Andriïvka : routes, village, tranchées", () => StripPlan());
        else if (urban) yield return new("Bakhmout : quartier (immeubles, secteur privé, rues)", () => PlanUrban());
        else
        {
            if (!marni) yield return new("ville", () => PlanTown());
            yield return new("village", () => PlanVillage());
        }

        // ---- the ground as it is seen and stood on ----
        mix = GroundMaterial(mud);
        BuildGround(mix);
        yield return new("trous d'obus", FillCraters);
        if (strip) yield return new("Andriïvka : routes de terre", () => StripRoadMeshes());
        if (hosto) yield return new("Hostomel : piste, tablier, hangar, hélipads", () => HostoConcrete());
        if (!city && !hosto) yield return new("hameaux des bases", () => BaseHamlets());
        yield return new("maisons", () => PlaceHouses());
        yield return new("immeubles", () => PlaceTown());
        if (city) yield return new("Bakhmout : immeubles, rues, ponts", () => PlaceCity());

        // ---- what grows, stands and lies on it ----
        yield return new("arbres", PlantTrees);
        yield return new("herbes", () => PlantGrass(new Random(city ? 7711 : urban ? 7712 : strip ? 7714 : 7713)));
        yield return new("souches et troncs", PlantDebris);
        if (strip && !hosto) yield return new("Andriïvka : épaves", () => StripWrecks());
        EmitProps();
        if (marni) yield return new("tranchées creusées : parois de terre scannées", () => DugWalls());
        yield return new("barbelés (rouleaux)", () => BarbEmit());
        if (green) yield return new("panneaux routiers", () => RoadSigns());
        yield return new("tranchées du pack", () => KitEmit());
        yield return new("limites de la carte", () => CityBorder());
        if (city) yield return new("Bakhmout : sol autour de la carte", () => CitySkirt());
        else yield return new("Reviruro : campagne autour de la carte", OuterLand);

        // ---- everything enters the scene ----
        yield return new("entrée en scène", EnterScene, Here: true);
        yield return new("points", PlacePoints, Here: true);
        yield return new("objets", Snap, Here: true);
        yield return new("nettoyage", Tidy, Here: true);
        yield return new("caisses fantômes des bases", () => GhostSweep(), Here: true);
        yield return new("cours des maisons (PC)", () => DressYards(), Here: true);
        if (hosto) yield return new("plan éditable (identifiants, fichier du graphiste)", () => HostoRegister(), Here: true);
        else if (strip) yield return new("Andriïvka : plan éditable (identifiants, éditeur de carte)", () => StripRegister(), Here: true);
        yield return new("abris", FindCovers, Here: true);
        // who only follows a host's battle leads no bots
        if (!LXNet.IsClient)
        {
            yield return new("sol praticable", FindSolids, Here: true);
            yield return new("navigation", RebuildNav);
            yield return new("abris hors d'atteinte", ForgetLostCovers, Here: true);
        }
        yield return new("fin", Finish, Here: true);
    }

    /// <summary>Forgets the last field and lays down where the new one lies. False where there is none: in the hub, or without sides.</summary>
    static bool SetFrame()
    {
        Forget();
        if (Platform.World.First<LXBattle>() is not { Teams.Length: >= 2 } found)
        {
            Log.Warn("[LX] champ de tranchées : pas de directeur");
            return false;
        }
        battle = found;

        var map = LXScenes.CurrentMap;
        Recognise(map);
        if (!city && map == LXScenes.BunkerMap)
        {
            try
            {
                BuildBunker();
            }
            catch (Exception error)
            {
                Log.Error($"[LX] bunker : {error}");
            }
            return false;
        }

        BeginLayout(map);
        if (city) Run(new("Bakhmout : bases", () => CityBases()));
        if (!LayRectangle()) return false;

        rng = new Random(city ? 20261106 : urban ? 20261110 : hosto ? 20261114 : strip ? 20261111 : 20261101);
        mud = new Material("Standard") { Name = "LX mud", Color = new Color(0.42f, 0.31f, 0.22f) };
        mud.Set("_Glossiness", 0.32f);
        wood = SceneMat(["Log bark", "Wood", "Plank"], new Color(0.35f, 0.26f, 0.17f));
        root = Node.Apart("LX trench field");
        return true;
    }

    static void Recognise(string map)
    {
        city = Scenes.Current.Name == LXScenes.EasternScene;
        (urban, hosto, sereb) = (!city && map == "Bakhmut", !city && map == LXScenes.HostomelMap, !city && map == LXScenes.SerebMap);
        strip = hosto || !city && map == LXScenes.AndriivkaMap;
        marni = sereb || !city && map == LXScenes.BattleScene;
    }

    /// <summary>The field between the two sides, and where their lines cross it.</summary>
    static bool LayRectangle()
    {
        var (from, to) = city ? (BaseOf(0) ?? Vector3.Zero, BaseOf(1) ?? new Vector3(0, 0, 150)) : (LXScene.FieldUA, LXScene.FieldRU);
        var across = (to - from) with { Y = 0 };
        D = across.Length();
        if (D < 40)
        {
            Log.Warn("[LX] champ de tranchées : bases trop proches");
            return false;
        }

        U = across / D;
        V = new Vector3(U.Z, 0, -U.X);
        (origin, y0) = (from, (from.Y + to.Y) / 2);
        (uMin, uMax) = (-55, D + 55);
        (vMin, vMax) = city ? (-360, 360) : hosto ? (-265, 430) : strip ? (-115, 172) : (-205, 205);
        Cell = city || hosto ? 1 : strip ? 0.8f : 0.7f;
        (nu, nv) = ((int)MathF.Ceiling((uMax - uMin) / Cell), (int)MathF.Ceiling((vMax - vMin) / Cell));
        X = city ? 1.7741935f : 1;
        (F0, S0) = city ? (125, 85) : strip ? (D * 0.12f, D * 0.06f) : sereb ? (D / 2 - 36, D / 2 - 70) : (D * 0.3f, D * 0.13f);
        (F1, S1) = (D - F0, D - S0);
        return true;

        Vector3? BaseOf(int side) => battle.Teams[side].Base is { } node && node ? node.Position : null;
    }

    /// <summary>Nothing of one map may reach the next.</summary>
    static void Forget()
    {
        (ready, H, H0, HRel, kitMask, kitH, kitDist, scars) = (false, null, null, null, null, null, null, null);
        foreach (var list in (System.Collections.IList[])[trenchSegs, roads, roadW, housePads, dugLines, kitSegs, village, town, stripWrecks, ShadowScatter, NearScatter, grasses, solids, craters]) list.Clear();
        propCells.Clear();
        treeCells.Clear();
        chunks.Clear();
        lastStrokes.Clear();
        LXNet.digs.Clear();
        (baseUV0, baseUV1, villageEdge, fingerprint) = (default, default, 0, 0);
        (battle, root) = (null!, null!);
        ForgetWorks();
        ForgetPlans();
    }

    static void Finish()
    {
        ready = true;
        Log.Info($"[LX] champ de tranchées généré : {nu}x{nv} cases, {housePads.Count} maisons, empreinte {Fingerprint:x16}");
        LXNet.RepeatDigs();
    }

    /// <summary>What was built apart becomes part of the scene and wakes, all of it at once.</summary>
    static void EnterScene()
    {
        root.Join();
        root.Active = true;
    }
}
