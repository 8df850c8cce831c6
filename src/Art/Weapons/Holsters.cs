using static Lorvex.Art.Metalwork;

namespace Lorvex.Art;

/// <summary>What weapons hang in while they aren't in the hands.</summary>
static class Holsters
{
    [Recipes]
    static IEnumerable<Recipe> Recipes() =>
        [Workpiece.ToMake("Lorvex/Private/holster", Holster), Workpiece.ToMake("Lorvex/Private/sling", Sling)];

    /// <summary>Built around a pistol: the same origin, the same bore.</summary>
    static Workpiece Holster() => new Workpiece("body") { Bore = 50 }
        // moulded over slide and trigger guard, open below for long barrels
        .Add("polymer", Plate(Outline((24, -54, 8), (80, -52, 12), (96, -27, 10), (168, -25, 6), (168, 19, 6), (36, 21, 5), (22, -6, 8)),
            38, 5))
        // a tab that holds it to the belt, and the pad between it and the hip
        .Add("polymer", Block(-23, -2, 10, 7, 46, 190, 2.5f), Block(-33, -8, 70, 20, 52, 90, 6));

    // Millimetres from the middle of a chest to the shoulder it lies on, to the belt, and as deep as a chest is half: the game makes
    // it as deep as its soldier.
    const float OverShoulder = 205;
    const float AtBelt = -300;
    public const float HalfDeep = 100;

    /// <summary>A band over one shoulder and under the other arm. It stands upright, and is leant by its wearer.</summary>
    static Workpiece Sling()
    {
        var middle = (OverShoulder + AtBelt) / 2;
        var half = (OverShoulder - AtBelt) / 2;
        // flat on chest and back, round over the shoulder
        static float Squarer(float share) => MathF.Sign(share) * MathF.Pow(MathF.Abs(share), 0.6f);
        Vector3[] around = [.. Enumerable.Range(0, 33).Select(i => i * MathF.Tau / 32)
            .Select(angle => new Vector3(0, middle + half * Squarer(MathF.Cos(angle)), HalfDeep * Squarer(MathF.Sin(angle))))];
        return new Workpiece("body").Add("webbing", Solids.Strap(around, 3, 42, Vector3.UnitX));
    }
}
