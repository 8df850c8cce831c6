using static Lorvex.Art.Stay;

namespace Lorvex.Art;

/// <summary>Where a hand can be.</summary>
enum Stay { Support, Trigger, Magazine, Bolt, Release, Pouch }

/// <summary>
/// What both hands and the loose pieces do, in shares of the time it takes; the sounds stand at the same marks. Pieces and weapon
/// move in millimetres and degrees from where they rest.
/// </summary>
sealed record Script(string Name)
{
    /// <summary>From this time on the hand is on its way to the next place, and there when that one's time begins.</summary>
    public (float At, Stay Where)[] Left { get; init; } = [(0, Support)];

    public (float At, Stay Where)[] Right { get; init; } = [(0, Trigger)];
    public Timeline Weapon { get; init; } = Timeline.Still;
    public Timeline Magazine { get; init; } = Timeline.Still;

    /// <summary>Shares of its whole way that the bolt is open, as x; degrees that its handle is up, as roll.</summary>
    public Timeline Bolt { get; init; } = Timeline.Still;
}

/// <summary>One kind of weapon: how it is held and what is done with it.</summary>
/// <param name="Partial">Reloading with a round in the chamber, <paramref name="Empty"/> without.</param>
/// <param name="Cycle">What is done by hand between two shots.</param>
sealed record Handling(Script Partial, Script Empty, Script? Cycle = null)
{
    /// <summary>Out of its well it tips over its front edge.</summary>
    public bool Rocks { get; init; }

    /// <summary>The magazine lies along the weapon, and is taken by its rear end.</summary>
    public bool Lies { get; init; }

    /// <summary>What the left hand strikes or presses, in millimetres from the grip.</summary>
    public Vector3 Release { get; init; } = new(-19, 42, 96);

    /// <summary>The left hand holds a grip that moves with the bolt.</summary>
    public bool Pump { get; init; }

    public bool Pistol { get; init; }
}

static class Scripts
{
    static Vector3 V(float x, float y, float z) => new(x, y, z);
    static readonly Vector3 none = default;

    // ---- the weapon in the hands ----

    /// <summary>Up and over, so that the well can be seen; a tug when the magazine leaves, a knock when it comes.</summary>
    static Timeline Shown(bool racked) => new(
        (0, none, none), (0.13f, V(-34, 66, 34), V(-17, 8, -20)), (0.165f, V(-34, 60, 34), V(-15, 8, -21)),
        (0.2f, V(-32, 74, 32), V(-20, 8, -19)),
        (0.45f, V(-30, 78, 30), V(-19, 4, -25)), (0.66f, V(-34, 74, 34), V(-18, 8, -21)), (0.765f, V(-34, 70, 34), V(-16, 8, -20)),
        (0.79f, V(-34, 90, 32), V(-21, 8, -18)),
        racked ? (0.84f, V(-34, 62, 24), V(-11, 4, 12)) : (0.86f, V(-18, 36, 14), V(-8, 3, -8)), racked
            ? (0.89f, V(-32, 56, 4), V(-13, 5, 14)) : (0.93f, V(-6, 10, 4), V(-2, 1, -2)),
        racked ? (0.925f, V(-26, 44, 28), V(-6, 3, 9)) : (0.96f, V(-2, 3, 1), none), (1, none, none));

    // ---- magazines ----

    static readonly Vector3 pouch = V(-150, -420, -170);

    static readonly Timeline rocked = new((0, none, none), (0.15f, none, none), (0.19f, V(0, -8, 6), V(-16, 0, 0)),
        (0.235f, V(-14, -60, 40), V(-26, 0, 6)), (0.31f, V(-80, -230, -20), V(-20, 10, 20)),
        (0.38f, pouch, V(0, 20, 30)), (0.5f, pouch, V(0, 20, 30)), (0.585f, V(-70, -210, 10), V(-22, 8, 14)),
        (0.665f, V(-4, -34, 32), V(-27, 0, 0)), (0.7f, V(0, -10, 8), V(-20, 0, 0)),
        (0.745f, V(0, -9, 7), V(-18, 0, 0)), (0.785f, none, none), (1, none, none));

    static readonly Timeline straight = new((0, none, none), (0.15f, none, none), (0.19f, V(0, -34, 0), none),
        (0.235f, V(-12, -90, 4), V(-6, 0, 6)), (0.31f, V(-80, -240, -50), V(-10, 10, 20)),
        (0.38f, pouch, V(0, 20, 30)), (0.5f, pouch, V(0, 20, 30)), (0.585f, V(-66, -230, -20), V(-12, 8, 14)),
        (0.67f, V(-2, -70, 2), V(-3, 0, 0)), (0.71f, V(0, -44, 0), none),
        (0.745f, V(0, -36, 0), none), (0.785f, none, none), (1, none, none));

    static readonly (float, Stay)[] changes = [(0, Support), (0.02f, Support), (0.125f, Magazine), (0.805f, Magazine), (0.96f, Support)];

    static readonly Timeline pulled = new((0, none, none), (0.85f, none, none), (0.89f, V(1, 0, 0), none),
        (0.905f, V(1, 0, 0), none), (0.925f, none, none));
    static readonly Timeline caught = new((0, V(1, 0, 0), none), (0.905f, V(1, 0, 0), none), (0.925f, none, none));

    static readonly Script partial = new("partial") { Left = changes, Magazine = straight, Weapon = Shown(false) };
    static readonly Script partialRocked = partial with { Magazine = rocked };

    /// <summary>The right hand pulls the handle.</summary>
    static readonly Script racked = new("empty")
    {
        Left = changes, Right = [(0, Trigger), (0.785f, Trigger), (0.845f, Bolt), (0.925f, Bolt), (1, Trigger)], Magazine = rocked,
        Bolt = pulled, Weapon = Shown(true),
    };

    /// <summary>The left hand strikes what holds the bolt open.</summary>
    static readonly Script released = new("empty")
    {
        Left = [(0, Support), (0.02f, Support), (0.125f, Magazine), (0.80f, Magazine), (0.895f, Release), (0.915f, Release), (1, Support)],
        Magazine = straight, Bolt = caught, Weapon = Shown(false),
    };

    public static readonly Handling Rocking = new(partialRocked, racked) { Rocks = true };
    public static readonly Handling Straight = new(partial, released);
    public static readonly Handling Slapped = new(partial, released with { Bolt = caught }) { Release = new(-24, 92, 262) };

    // ---- bolt action ----

    /// <summary>Up, back, forward, down.</summary>
    static Timeline Worked(float from, float to)
    {
        float At(float share) => from + (to - from) * share;
        return new((from, none, none), (At(0.18f), none, V(0, 0, 62)), (At(0.48f), V(1, 0, 0), V(0, 0, 62)),
            (At(0.54f), V(1, 0, 0), V(0, 0, 62)), (At(0.82f), none, V(0, 0, 62)), (to, none, none));
    }

    static readonly Script cycled = new("cycle")
    {
        Right = [(0, Trigger), (0.12f, Trigger), (0.32f, Bolt), (0.8f, Bolt), (1, Trigger)], Bolt = Worked(0.34f, 0.8f),
        Weapon = new((0, none, none), (0.3f, V(-6, 4, 4), V(-1, 1, 5)), (0.52f, V(-8, 2, -10), V(-3, 2, 8)),
            (0.72f, V(-6, 3, 6), V(0, 1, 6)), (1, none, none)),
    };

    public static readonly Handling BoltAction = new(partial, partial with { Name = "empty",
        Right = [(0, Trigger), (0.79f, Trigger), (0.85f, Bolt), (0.93f, Bolt), (1, Trigger)], Bolt = Worked(0.85f, 0.93f) }, cycled);

    static readonly Timeline opened = new((0, none, none), (0.07f, none, none), (0.095f, none, V(0, 0, 62)),
        (0.135f, V(1, 0, 0), V(0, 0, 62)), (0.86f, V(1, 0, 0), V(0, 0, 62)), (0.895f, none, V(0, 0, 62)), (0.93f, none, none));

    /// <summary>Rounds from a clip, pressed in from above with the thumb.</summary>
    static readonly Script clipped = new("partial")
    {
        Left = [(0, Support)], Bolt = opened,
        Right = [(0, Trigger), (0.01f, Trigger), (0.065f, Bolt), (0.14f, Bolt), (0.3f, Pouch), (0.4f, Pouch), (0.5f, Magazine),
            (0.76f, Magazine), (0.845f, Bolt), (0.935f, Bolt), (1, Trigger)],
        Magazine = new((0, none, none), (0.13f, none, none), (0.14f, V(120, -420, -200), none), (0.4f, V(120, -420, -200), none),
            (0.5f, V(4, 62, 0), none), (0.55f, V(0, 40, 0), none), (0.73f, none, none)),
        Weapon = new((0, none, none), (0.1f, V(-20, 26, 10), V(-6, 3, 9)), (0.45f, V(-30, 34, 20), V(4, 6, 12)),
            (0.75f, V(-30, 26, 20), V(6, 6, 12)), (0.9f, V(-18, 22, 6), V(-3, 3, 9)), (1, none, none)),
    };

    public static readonly Handling StripperClip = new(clipped, clipped with { Name = "empty" }, cycled);

    // ---- shells ----

    static readonly Timeline pumped = new((0, none, none), (0.845f, none, none), (0.875f, V(1, 0, 0), none),
        (0.89f, V(1, 0, 0), none), (0.925f, none, none));

    /// <summary>One by one from below. The pouch is visited twice for three each.</summary>
    static Timeline Shells()
    {
        var keys = new List<(float, Vector3, Vector3)> { (0, V(-150, -380, -120), none), (0.12f, V(-150, -380, -120), none) };
        foreach (var at in (ReadOnlySpan<float>)[0.2f, 0.31f, 0.42f, 0.58f, 0.69f, 0.78f])
            keys.AddRange([(at - 0.012f, V(-6, -34, -16), V(-14, 0, 0)), (at + 0.024f, V(0, 2, 26), none),
                (at + 0.027f, V(-20, -120, -40), none), (at + 0.055f, at == 0.42f ? V(-150, -380, -120) : V(-40, -130, -60), none)]);
        return new([.. keys]);
    }

    static readonly Timeline turnedUp = new((0, none, none), (0.14f, V(-20, 44, 16), V(-16, -8, -30)),
        (0.8f, V(-20, 44, 16), V(-16, -8, -30)), (0.87f, V(-6, 20, -6), V(-4, 0, -4)),
        (0.91f, V(-4, 14, 8), V(-2, 0, -3)), (1, none, none));

    static readonly Script loaded = new("partial") { Left = [(0, Support), (0.02f, Support), (0.14f, Magazine), (0.8f, Magazine),
        (0.94f, Support)], Magazine = Shells(), Weapon = turnedUp };

    public static readonly Handling PumpAction = new(loaded, loaded with { Name = "empty",
        Left = [(0, Support), (0.02f, Support), (0.14f, Magazine), (0.8f, Magazine), (0.85f, Support)], Bolt = pumped }, new Script("cycle")
    {
        Bolt = new((0, none, none), (0.22f, none, none), (0.48f, V(1, 0, 0), none), (0.54f, V(1, 0, 0), none), (0.82f, none, none)),
        Weapon = new((0, none, none), (0.3f, V(0, 2, 2), V(-1, 0, 1)), (0.5f, V(0, -2, -16), V(-4, 1, 2)),
            (0.78f, V(0, 4, 10), V(1, 0, 1)), (1, none, none)),
    }) { Pump = true };

    // ---- belts, launchers, pistols ----

    static readonly Timeline lain = new((0, none, none), (0.08f, V(-8, 26, 10), V(-6, -5, -14)), (0.5f, V(-8, 34, 10), V(-8, -6, -18)),
        (0.62f, V(-8, 26, 10), V(-6, -5, -14)), (0.64f, V(-8, 38, 8), V(-9, -5, -13)), (0.8f, V(-8, 26, 8), V(-4, 3, 4)),
        (0.88f, V(-8, 22, -8), V(-6, 4, 8)), (1, none, none));

    static readonly Script belted = new("partial")
    {
        Left = [(0, Support), (0.02f, Support), (0.12f, Magazine), (0.7f, Magazine), (0.82f, Support)], Weapon = lain,
        Magazine = new((0, none, none), (0.16f, none, none), (0.2f, V(-30, -40, 0), V(0, 0, 8)), (0.3f, V(-170, -430, -120), V(0, 20, 30)),
            (0.44f, V(-170, -430, -120), V(0, 20, 30)), (0.57f, V(-26, -70, 0), V(0, 0, 8)), (0.62f, none, none)),
    };

    public static readonly Handling BeltFed = new(belted, belted with { Name = "empty",
        Right = [(0, Trigger), (0.76f, Trigger), (0.85f, Bolt), (0.925f, Bolt), (1, Trigger)], Bolt = pulled });

    static readonly Script screwed = new("partial")
    {
        Left = [(0, Support), (0.02f, Support), (0.2f, Pouch), (0.3f, Magazine), (0.84f, Magazine), (1, Support)],
        Magazine = new((0, V(-160, -420, -330), V(20, 30, 0)), (0.36f, V(-160, -420, -330), V(20, 30, 0)),
            (0.56f, V(-30, -30, 150), V(4, 8, 0)), (0.66f, V(0, 0, 110), none), (0.7f, V(0, 0, 70), none),
            (0.78f, none, V(0, 0, -40)), (0.84f, none, none)),
        Weapon = new((0, none, none), (0.3f, V(-30, -70, -20), V(-4, -22, 0)), (0.8f, V(-30, -70, -20), V(-2, -24, 0)), (1, none, none)),
    };

    public static readonly Handling Launcher = new(screwed, screwed with { Name = "empty" });

    static readonly Script dropped = new("partial")
    {
        Left = [(0, Support), (0.06f, Support), (0.3f, Pouch), (0.42f, Magazine), (0.8f, Magazine), (0.95f, Support)],
        Magazine = new((0, none, none), (0.15f, none, none), (0.2f, V(0, -90, -26), none), (0.28f, V(-20, -420, -120), V(20, 0, 10)),
            (0.42f, V(-150, -330, -260), none), (0.5f, V(-150, -330, -260), none), (0.66f, V(-4, -110, -34), V(-4, 0, 0)),
            (0.72f, V(0, -62, -20), none), (0.785f, none, none)),
        // high enough that the well can be seen
        Weapon = new((0, none, none), (0.13f, V(-26, 82, -22), V(-20, -10, -24)), (0.5f, V(-30, 92, -26), V(-22, -14, -28)),
            (0.76f, V(-28, 84, -24), V(-20, -10, -24)), (0.79f, V(-26, 102, -24), V(-26, -10, -22)), (0.9f, V(-8, 30, -10), V(-8, -3, -6)),
            (0.925f, V(-6, 22, -4), V(-3, -2, -4)), (1, none, none)),
    };

    public static readonly Handling Pistol = new(dropped, dropped with { Name = "empty", Bolt = caught }) { Pistol = true };

    /// <summary>It lies on top, below the sights: drawn out to the left by its rear end.</summary>
    static readonly Timeline slid = new((0, none, none), (0.15f, none, none), (0.19f, V(0, 5, -14), V(3, 0, 0)),
        (0.24f, V(-60, 8, -40), V(3, 8, 6)), (0.3f, V(-150, -60, -70), V(0, 20, 30)), (0.38f, V(-190, -400, -120), V(0, 20, 40)),
        (0.5f, V(-190, -400, -120), V(0, 20, 40)), (0.6f, V(-140, -40, -60), V(0, 16, 24)), (0.68f, V(-50, 8, -36), V(3, 8, 4)),
        (0.74f, V(0, 5, -12), V(3, 0, 0)), (0.785f, none, none));

    /// <summary>Away from the eye, to which that end is near.</summary>
    static readonly Timeline heldOut = new((0, none, none),
        (0.13f, V(-20, 10, 120), V(-7, 8, -20)), (0.165f, V(-20, 4, 120), V(-5, 8, -21)), (0.24f, V(-16, 14, 118), V(-8, 8, -19)),
        (0.45f, V(-14, 16, 116), V(-8, 4, -24)), (0.72f, V(-20, 10, 120), V(-7, 8, -21)),
        (0.79f, V(-20, -4, 118), V(-3, 8, -18)), (0.9f, V(-8, 6, 40), V(-3, 3, -6)), (1, none, none));

    public static readonly Handling OnTop = new(partial with { Magazine = slid, Weapon = heldOut },
        released with { Magazine = slid, Weapon = heldOut }) { Release = new(-26, 62, 150), Lies = true };
}
