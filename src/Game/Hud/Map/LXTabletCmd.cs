namespace Lorvex;

/// <summary>
/// What is ordered from the tablet: marks for the own side, which bots obey when a leader sets them; the squad's rally point
/// and forward base; and help from far away. Most of it wants a place: then the next tap on the map is that place.
/// </summary>
public static class LXTabletCmd
{
    /// <param name="Leader">Only who leads a squad sees it.</param>
    /// <param name="At">Done where he taps; none: at once, where he stands.</param>
    /// <param name="Alone">Only for who fights against bots.</param>
    sealed record Command(string Name, Color Color, bool Leader, Action<Vector3>? At, Action? Now = null, bool Alone = false)
    {
        public Action? Pressed;
    }

    static readonly Color squad = LXMap.SquadMate, support = LXUiSkin.Sand;

    static readonly Command[] marks =
    [
        .. LXSquadField.MarkKinds.Select(static (mark, kind) =>
            new Command(mark.Name, mark.Color, kind >= LXSquadField.FirstOrder, at => LXSquadField.AskMark(kind, at))),
    ];

    static readonly Command[] others =
    [
        new("RALLY POINT", squad, true, null, LXSquadField.AskRally),
        new("FORWARD BASE", squad, true, null, LXSquadField.AskFob),
        new("SUPPLY DROP", support, false, static at => LXSupport.Ask(LXSupport.Kind.Crate, at)),
        new("ARTILLERY", support, false, static at => LXSupport.Ask(LXSupport.Kind.Artillery, at)),
        new("REINFORCEMENTS", support, false, static at => LXSupport.Ask(LXSupport.Kind.Reinforcements, at), Alone: true),
    ];

    const float Wide = 250;
    const float Tall = 64;
    const float Gap = 12;
    const float Stripe = 6;

    static Command? chosen;

    /// <summary>The next tap on the map is the place of an order.</summary>
    public static bool Waits => chosen != null;

    internal static void Forget() => chosen = null;

    internal static void Place(Vector3 at)
    {
        chosen?.At!(at);
        chosen = null;
    }

    /// <summary>Marks left of the map, the rest at its right.</summary>
    internal static void Draw(Vector2 left, Vector2 right)
    {
        var leads = LXSquads.IsLeader(LXNet.Me);
        if (chosen is { Leader: true } && !leads) chosen = null;
        Column(marks, left - Wide * Vector2.UnitX, leads);
        Column(others, right, leads);
    }

    static void Column(Command[] commands, Vector2 at, bool leads)
    {
        foreach (var command in commands)
        {
            if (command.Leader && !leads || command.Alone && !LXNet.Session.Offline) continue;
            var room = new Rect(at.X, at.Y, Wide, Tall);
            LXTap.Button(room, command == chosen ? $"{LXLang.T(command.Name)}  ✓" : command.Name,
                command == chosen ? LXMap.SideButtonOn : LXMap.SideButton,
                command.Pressed ??= Pressing(command));
            Gui.Fill(room with { Width = Stripe }, command.Color);
            at.Y += Tall + Gap;
        }
    }

    /// <summary>Once for each: the map is drawn with each picture.</summary>
    static Action Pressing(Command command) => () => Press(command);

    static void Press(Command command)
    {
        command.Now?.Invoke();
        chosen = command.At == null || command == chosen ? null : command;
    }

    /// <summary>What the player is to do now; none when nothing is chosen.</summary>
    internal static string? Hint => chosen == null ? null : $"{LXLang.T(chosen.Name)}: {LXLang.T("tap the map to place the marker")}";
}
