namespace Lorvex;

/// <summary>
/// What changes about a vehicle for the eyes of who sits in it: its panes, thick from outside, are clear. Whoever leaves gives it back as
/// it was.
/// </summary>
sealed class Cabin
{
    static readonly Material clear = (Material)new Material("Standard")
    {
        Name = "clear glass", Color = new(0.55f, 0.62f, 0.62f, 0.12f), Blend = Blend.Fade, TwoSided = true,
    }.Keep();

    readonly List<(VisibleComponent Part, Material?[] Before)> panes = [];
    LXCar? open;

    public void Open(LXCar car)
    {
        if (open == car) return;
        Close();
        open = car;
        foreach (var part in car.Node.GetAllBelow<VisibleComponent>(inactive: true))
        {
            if (!Array.Exists(part.Materials, IsGlass)) continue;
            panes.Add((part, part.Materials));
            part.Materials = Array.ConvertAll(part.Materials, static material => IsGlass(material) ? clear : material);
        }
    }

    static bool IsGlass(Material? material) => material?.Name is { } name
        && (name.Contains("glass", StringComparison.OrdinalIgnoreCase) || name.Contains("window", StringComparison.OrdinalIgnoreCase));

    public void Close()
    {
        foreach (var (part, before) in panes)
            if (part)
                part.Materials = before;
        panes.Clear();
        open = null;
    }
}
