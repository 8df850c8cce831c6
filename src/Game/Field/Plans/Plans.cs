namespace Lorvex;

/// <summary>
/// What the build asks of the maps' plans, in its order. Each is written in a file of its own beside this one; a call to a
/// partial method that isn't there yet does nothing.
/// </summary>
public static partial class LXTrenchField
{
    static partial void BeginLayout(string map);
    static partial void ForgetPlans();
    static partial void BuildBunker();

    // ---- plans: they fill roads, housePads, village and town, and may dig ----

    static partial void CityBases();
    static partial void CityHorizon();
    static partial void CityOpenCore();
    static partial void CityForwardTrenches();
    static partial void CityTerrain();
    static partial void PlanCity();
    static partial void HostoPlan();
    static partial void StripPlan();
    static partial void PlanUrban();
    static partial void PlanTown();
    static partial void PlanVillage();
    static partial void BaseHamlets();

    /// <summary>Adds where hamlets and supply crates stand near the bases.</summary>
    static partial void FindHamlets(List<Vector3> places);

    /// <summary>Hostomel's own woods, belts and gardens.</summary>
    static partial void HostoTreeSpots(List<DetVec2> spots);

    // ---- what is seen of them: made under the root ----

    static partial void StripRoadMeshes();
    static partial void HostoConcrete();
    static partial void PlaceHouses();
    static partial void PlaceTown();
    static partial void PlaceCity();
    static partial void StripWrecks();
    static partial void RoadSigns();
    static partial void CityBorder();
    static partial void CitySkirt();

    // ---- when everything stands in the scene ----

    static partial void DressYards();
    static partial void HostoRegister();
    static partial void StripRegister();
}
