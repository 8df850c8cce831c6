namespace Lorvex;

/// <summary>
/// What the battle scene already held when the field came: what stands in its way goes, the bases and points find their places.
/// </summary>
public sealed partial class LXField
{
    /// <summary>Metres around a capture point that count as on it.</summary>
    const float PointRadius = 15;

    // ---- the scene's own things ----

    /// <summary>The game's own: points, soldiers, vehicles, cameras, and whatever outlives the scene.</summary>
    static bool Keep(Node node) => node.Scene != Scenes.Current || node.GetAbove<LXBasePoint>() || node.GetAbove<LXBrain>()
        || node.GetAbove<LXSkeleton>()
        || node.GetAbove<Body>() || node.GetAbove<Camera>() || node.GetAbove<LXBattle>();

    /// <summary>Metres: what is as wide lies around the field, and stays.</summary>
    const float Horizon = 1500;

    /// <summary>Nothing else that the scene shows or stands on reaches into the field.</summary>
    internal void Wipe()
    {
        foreach (var seen in Platform.World.All<VisibleComponent>())
            if (seen is not Particles && Inside(seen.WorldBounds.Centre, 0) && !Keep(seen.Node) && seen.WorldBounds.Size.X < Horizon)
                seen.Enabled = false;
        foreach (var solid in Platform.World.All<Collider>())
            if (Inside(solid.Bounds.Centre, 0) && !Keep(solid.Node) && solid.Bounds.Size.X < Horizon)
                solid.Enabled = false;
    }

    /// <summary>The first material of the scene whose name holds one of the words, else a plain one.</summary>
    static Material SceneMat(string[] keys, Color fallback)
    {
        foreach (var seen in Platform.World.All<VisibleComponent>())
            foreach (var material in seen.Materials)
                if (material && Array.Exists(keys, key => material.Name.Contains(key, StringComparison.OrdinalIgnoreCase)))
                    return material;
        var plain = new Material("Standard") { Color = fallback };
        plain.Set("_Glossiness", 0.05f);
        return plain;
    }

    // ---- points and bases ----

    void PlacePoints()
    {
        if (!LXFrontline.Points)
        {
            foreach (var point in LXBasePoint.All.ToArray())
                if (point.HomeBase) LXFrontline.Hide(point);
                else point.Node.Active = false;
            return;
        }

        var spots = Plan.Points(this);
        var known = LXBasePoint.All.FindAll(point => !point.HomeBase);
        foreach (var point in known)
        {
            var spot = Array.Find(spots, spot => spot.Label == point.Label);
            if (spot.Label != null) point.Node.Position = OnGround(spot.At.X, spot.At.Y);
            else if (Inside(point.Node.Position, 0)) point.Node.Active = false;
        }
        var parent = new Node("LX capture points", root);
        foreach (var (label, at) in spots)
            if (!known.Exists(point => point.Label == label))
                LXBasePoint.Build(parent, label, OnGround(at.X, at.Y), -1, false);
        foreach (var point in LXBasePoint.All.ToArray())
        {
            Remember(point.Node.Position, point.Label[0]);
            if (!point.HomeBase) point.Radius = PointRadius;
            // stones and sandbags that lay around it elsewhere would hang in the air here
            foreach (var child in point.Node.Children)
                if (child != point.Flag && child.LocalPosition.Y < 0.3f && child.Get<VisibleComponent>())
                    child.Active = false;
        }
    }

    void Snap()
    {
        foreach (var point in LXBasePoint.All)
            if (point.HomeBase && Inside(point.Node.Position, 0))
                point.Node.Position = point.Node.Position with { Y = HeightAt(point.Node.Position) };
    }
}
