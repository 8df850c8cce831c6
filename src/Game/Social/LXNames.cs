namespace Lorvex;

/// <summary>Friendly players carry their names over their heads; those of one's own squad stand out.</summary>
[NoLayoutPass]
public sealed class LXNames : Component
{
    // Metres from the eye, and above the middle of the head.
    const float Nearest = 0.5f;
    const float Farthest = 120;
    const float AboveHead = 0.42f;

    /// <summary>Share of the screen's height.</summary>
    const float LetterHigh = 0.021f;

    static readonly Color friend = new(0.55f, 0.85f, 1), mate = new(0.45f, 1, 0.45f);
    static readonly Style style = new() { Font = LXUiSkin.FontBold, Align = Align.MiddleCenter,
        Shadow = Color.Black.WithAlpha(0.8f) };

    static bool Hidden => !LXNet.Active || LXRealism.DeadScreen || LXMap.Open || LXPhone.Open || LXPiloting.Busy || LXGameMaster.On;

    protected override void DrawGui()
    {
        if (Gui.Pass != GuiPass.Repaint || Hidden || LXBattle.Instance is not { OnFoot.Soldier: { } me, View: { } view } || !me) return;
        style.Size = MathF.Round(Window.Height * LetterHigh);
        foreach (var soldier in LXBrain.All)
        {
            if (!soldier || soldier == me || !soldier.Alive || soldier.Team != me.Team || !soldier.Body || !soldier.Body.Skeleton) continue;
            if (LXNet.PlayerOf(soldier) is { } player)
                Draw(view, player, soldier.Body.Skeleton.Head.Node.Position + Vector3.UnitY * AboveHead);
        }
    }

    static void Draw(Camera view, LXPlayer player, Vector3 head)
    {
        var at = LXScope.OnScreen(view, head);
        if (at.Z is <= Nearest or > Farthest) return;
        var ours = player.SquadNo >= 1 && player.SquadNo == LXNet.Me?.SquadNo;
        var name = player.SquadNo >= 1 ? $"({player.SquadNo})  {player.Name}" : player.Name;
        var room = Rect.Around(new Vector2(at.X, Window.Height - at.Y), Gui.Measure(name, style).X + 6, style.Size * 1.25f);
        if (!LXHealth.Mine.Down) room = LXLabels.Place(room);
        // behind what he reads who lies wounded, both would be lost
        else if (!LXLabels.Take(room)) return;
        Gui.Label(room, name, style, (ours ? mate : friend).WithAlpha(Math.Clamp(1.2f - at.Z / Farthest, 0, 1)));
    }
}
