namespace Lorvex;

/// <summary>
/// Whoever shapes a field while it is built: he asks it for its measures, its ground and who else works there. What he digs, builds or
/// plants is his own.
/// </summary>
abstract class FieldWork(LXField field)
{
    protected readonly LXField Field = field;

    protected TrenchWorks Trenches => Field.Trenches;
    protected Settlement Settlement => Field.Settlement;
    protected Planting Planting => Field.Planting;

    /// <summary>The build's next chance, 0 to 1.</summary>
    protected float Draw() => Field.Draw();

    protected static float Clamp01(float t) => Math.Clamp(t, 0, 1);
}
