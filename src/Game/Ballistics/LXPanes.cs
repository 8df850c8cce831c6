using System.Runtime.CompilerServices;

namespace Lorvex;

/// <summary>Panes of glass. They stop nobody and nothing; what flies through leaves a hole with cracks around it.</summary>
public static class LXPanes
{
    const string Glass = "glass pane";

    /// <summary>Houses of a kind have the same windows.</summary>
    static readonly ConditionalWeakTable<Mesh, Mesh> panes = [];

    /// <summary>The windows of all that stands below a node can be shot at from now on.</summary>
    public static void Glaze(Node town)
    {
        foreach (var house in town.GetAllBelow<MeshRenderer>(inactive: true))
        {
            var part = Array.FindIndex(house.Materials, static material => material?.Name == Glass);
            if (part < 0 || !house.Mesh) continue;
            var pane = panes.GetValue(house.Mesh, mesh => PaneOf(mesh, part));
            new Node(Glass, house.Node) { Layer = LXLayers.Passed }.Add(new MeshCollider { Trigger = true, Mesh = pane });
            // here, where nobody waits, and not when it enters the scene
            pane.Cook();
        }
    }

    /// <summary>The house has the corners.</summary>
    static Mesh PaneOf(Mesh house, int part)
    {
        var pane = new Mesh
        {
            Name = Glass, Source = _ => new Corners { Positions = house.Positions, Parts = [house.Parts[part]] },
        };
        pane.Changed(house.Bounds, 0, house.CornerCount);
        return pane;
    }

    /// <summary>A bullet or a splinter went this way. Was there a pane?</summary>
    public static bool Crossed(Vector3 from, Vector3 to, bool sound = true)
    {
        var way = to - from;
        if (!Physics.Ray(from, way, way.Length(), out var hit, 1u << LXLayers.Passed, Also.Triggers | Also.BackFaces,
            static hit => hit.Node.Name == Glass)) return false;
        var toShooter = Vector3.Dot(hit.Normal, way) > 0 ? -hit.Normal : hit.Normal;
        LXCombat.SurfaceHit(hit with { Normal = toShooter }, way, sound);
        return true;
    }
}
