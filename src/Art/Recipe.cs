namespace Lorvex.Art;

/// <summary>
/// Makes one file, or a few that belong together. <paramref name="Path"/> is where the game looks for it, without ending:
/// "Lorvex/Weapons/akm". Estimate how long it takes on one core: the long ones are begun first.
/// </summary>
public sealed record Recipe(string Path, Action<Work> Make, float Seconds = 0.2f)
{
    /// <summary>Most players never see it: it is made only when this says so, or for who names its path.</summary>
    public Func<bool>? Wanted { get; init; }
}

/// <summary>
/// On a static method without arguments that gives recipes: that is all it takes to be found. Keep the list cheap, it is
/// asked for at every start; the work belongs into <see cref="Recipe.Make"/>.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class RecipesAttribute : Attribute;
