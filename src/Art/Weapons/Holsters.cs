using static Lorvex.Art.Metalwork;

namespace Lorvex.Art;

/// <summary>What a pistol hangs in. It is built around one: the same origin, the same bore.</summary>
static class Holsters
{
    [Recipes]
    static IEnumerable<Recipe> Recipes() => [Kit.ToMake("Lorvex/Private/holster", Holster)];

    static Kit Holster() => new Kit("body") { Bore = 50 }
        // moulded over slide and trigger guard, open below for long barrels
        .Add("polymer", Plate(Outline((24, -54, 8), (80, -52, 12), (96, -27, 10), (168, -25, 6), (168, 19, 6), (36, 21, 5), (22, -6, 8)),
            38, 5))
        // a tab that holds it to the belt, and the pad between it and the hip
        .Add("polymer", Block(-23, -2, 10, 7, 46, 190, 2.5f), Block(-33, -8, 70, 20, 52, 90, 6));
}
