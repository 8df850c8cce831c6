namespace Lorvex;

/// <summary>The rules that differ between the battle modes.</summary>
public static partial class LXFrontline
{
    /// <summary>Capture points are in play.</summary>
    public static bool Points = true;

    /// <summary>Home bases are there without being seen.</summary>
    public static void Hide(LXBasePoint? point)
    {
        if (!point) return;
        foreach (var seen in point.Node.GetAllBelow<VisibleComponent>(inactive: true)) seen.Enabled = false;
    }
}
