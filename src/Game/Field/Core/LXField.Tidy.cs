namespace Lorvex;

/// <summary>Finds what went wrong in the scene around the field: walls that nobody sees, blocks that were never painted.</summary>
public sealed partial class LXField
{
    const float GhostReach = 48;

    /// <summary>Made by the field or moved by the game, whatever it looks like: a server may have left its mesh out.</summary>
    bool Ours(Component part) => part.Node.Layer == LXLayers.Icons || part.Node.IsWithin(root) || part is GroundCollider || Keep(part.Node)
        || part.Name.StartsWith("LX ", StringComparison.Ordinal) || part.Name.StartsWith("Ground", StringComparison.Ordinal);

    void Tidy()
    {
        var names = new SortedSet<string>(StringComparer.Ordinal);
        var walls = 0;
        var blocks = 0;
        foreach (var solid in Platform.World.All<Collider>())
        {
            if (solid.Trigger || Ours(solid) || Shows(solid.Node) || solid.Node.Parent is { } parent && Shows(parent)) continue;
            if (solid.Name.Contains("Trunk", StringComparison.Ordinal) || solid.Name.Contains("Tree", StringComparison.Ordinal)) continue;
            var bounds = solid.Bounds;
            if (bounds.Size.Y < 1.2f || MathF.Max(bounds.Size.X, bounds.Size.Z) < 3 || !Inside(bounds.Centre, 80)) continue;
            solid.Enabled = false;
            walls++;
            if (names.Count < 12) names.Add($"mur:{solid.Name}");
        }
        foreach (var seen in Platform.World.All<MeshRenderer>())
        {
            if (Ours(seen) || !Inside(seen.WorldBounds.Centre, 20) || !seen.Materials.Any(material => material)
                || seen.Materials.Any(Genuine)) continue;
            seen.Enabled = false;
            foreach (var part in seen.Node.Components)
                if (part is Collider)
                    part.Enabled = false;
            blocks++;
            if (names.Count < 24) names.Add($"blanc:{seen.Name}");
        }
        Log.Info($"[LX] nettoyage de la carte : {walls} murs invisibles, {blocks} blocs blancs retirés ({string.Join(", ", names)})");

        static bool Shows(Node node) => node.GetBelow<VisibleComponent>() != null;

        // painted, or not meant to be white
        static bool Genuine(Material? material) => material
            && (material.Texture || material.GetTexture("_BumpMap") || material.Shader is not "Standard"
            || 0.3f * material.Color.R + 0.59f * material.Color.G + 0.11f * material.Color.B < 0.8f);
    }

    /// <summary>Small solid things near the bases that nobody can see are switched off; tells how many.</summary>
    public int GhostSweep()
    {
        var anchors = new List<Vector3>();
        for (var side = 0; side < 2; side++)
            if (LXSafeZone.BaseOf(side, out var centre))
                anchors.Add(centre);
        Settlement.FindHamlets(anchors);
        if (anchors.Count == 0) return 0;

        var count = 0;
        var names = new List<string>();
        foreach (var solid in Platform.World.All<Collider>())
        {
            if (solid.Trigger || Ours(solid)) continue;
            var size = solid.Bounds.Size;
            var centre = solid.Bounds.Centre;
            if (size.Y is < 0.25f or > 4 || size.X > 6 || size.Z > 6 || Seen(solid.Node) || solid.Node.Parent is { } parent && Seen(parent))
                continue;
            if (!anchors.Exists(anchor => new Vector2(anchor.X - centre.X, anchor.Z - centre.Z).Length() < GhostReach)) continue;
            solid.Enabled = false;
            count++;
            if (names.Count < 16) names.Add($"{solid.Name}@({centre.X:0}, {centre.Y:0}, {centre.Z:0})");
        }
        Log.Info($"[LX] bases : {count} collisions invisibles retirées ({string.Join(", ", names)})");
        return count;

        static bool Seen(Node node) => node.GetAllBelow<VisibleComponent>().Exists(seen => seen is { On: true } and not Particles);
    }
}
