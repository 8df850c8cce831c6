namespace Lorvex.Art;

/// <summary>What people in villages have behind their houses.</summary>
static class Outbuildings
{
    public static readonly Dictionary<string, Action<House>> All = new() { ["ladder"] = Ladder };

    /// <summary>It leans on the eave ahead of it: somebody mended his roof.</summary>
    static void Ladder(House yard)
    {
        const float tall = 3;
        const float lean = LXMeasures.LadderLean;
        foreach (var x in new[] { -0.22f, 0.22f }) yard.Rod("wood post|timber", new(x, -0.05f, 0), new(x, tall, tall * lean), 0.032f);
        for (var height = 0.3f; height < tall - 0.1f; height += 0.32f)
            yard.Rod("wood post|timber", new(-0.23f, height, height * lean), new(0.23f, height, height * lean), 0.018f);
    }
}
