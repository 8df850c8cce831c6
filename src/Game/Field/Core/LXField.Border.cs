namespace Lorvex;

/// <summary>The end of the map: people stop there, shots fly on.</summary>
public sealed partial class LXField
{
    /// <summary>Metres from the ground's edge to the wall.</summary>
    internal const float Edge = 8;

    const float WallTall = 60;
    const float WallDeep = 15;

    internal float WallFrom => Plan.Walls > 0 ? -Plan.Walls : vMin + Edge;
    internal float WallTo => Plan.Walls > 0 ? Plan.Walls : vMax - Edge;

    internal void CityBorder()
    {
        var parent = new Node("LX city border", root);
        var uMid = (uMin + uMax) / 2;
        var vMid = (vMin + vMax) / 2;
        Wall(uMin + Edge, vMid, V, vMax - vMin);
        Wall(uMax - Edge, vMid, V, vMax - vMin);
        Wall(uMid, WallFrom, U, uMax - uMin);
        Wall(uMid, WallTo, U, uMax - uMin);

        void Wall(float u, float v, Vector3 along, float length)
        {
            var node = new Node("LX border", parent) { Static = true, Layer = LXLayers.Passed };
            node.SetLocalPose(World(u, v, y0 + WallTall / 2 - WallDeep), Rotations.Look(along));
            node.Add<BoxCollider>().Size = new Vector3(1, WallTall, length);
        }
    }
}
