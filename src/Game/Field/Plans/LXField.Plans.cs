namespace Lorvex;

/// <summary>
/// What the build asks of the maps' plans, in its order. Each is written in a file of its own beside this one; a call to a
/// partial method that isn't there yet does nothing.
/// </summary>
public sealed partial class LXField
{
    partial void BeginLayout(string map);
    partial void BuildBunker();

    // ---- plans: they fill roads, housePads, village and town, and may dig ----

    partial void CityBases();
    partial void CityHorizon();
    partial void CityOpenCore();
    partial void CityForwardTrenches();
    partial void CityTerrain();
    partial void PlanCity();
    partial void HostoPlan();
    partial void StripPlan();
    partial void PlanUrban();
    partial void PlanTown();
    partial void PlanVillage();
    partial void BaseHamlets();

    /// <summary>Adds where hamlets and supply crates stand near the bases.</summary>
    partial void FindHamlets(List<Vector3> places);

    // ---- what is seen of them: made under the root ----

    partial void StripRoadMeshes();
    partial void HostoConcrete();
    partial void PlaceHouses();
    partial void PlaceTown();
    partial void PlaceCity();
    partial void StripWrecks();
    partial void RoadSigns();
    partial void CityBorder();
    partial void CitySkirt();

    // ---- when everything stands in the scene ----

    partial void DressYards();
    partial void HostoRegister();
    partial void StripRegister();
}
