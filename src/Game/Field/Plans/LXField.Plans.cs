namespace Lorvex;

/// <summary>
/// What the build asks of the maps' plans, in its order. Each is written in a file of its own beside this one; a call to a
/// partial method that isn't there yet does nothing.
/// </summary>
public sealed partial class LXField
{
    partial void BuildBunker();

    // ---- plans: they fill roads, housePads, village and town, and may dig ----

    partial void CityBases();
    partial void CityHorizon();
    partial void CityOpenCore();
    partial void CityForwardTrenches();
    partial void CityTerrain();
    partial void PlanCity();

    // ---- what is seen of them: made under the root ----

    partial void PlaceCity();
    partial void CitySkirt();
}
