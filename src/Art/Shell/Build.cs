namespace Lorvex.Art;

/// <summary>Only equal builds play together: raise it when games of before wouldn't understand this one any more.</summary>
static class Build
{
    const string Number = "3";

    [Recipes]
    static IEnumerable<Recipe> All() => [new("lorvex_build", static work => work.Save(Number))];
}
