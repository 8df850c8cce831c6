namespace Lorvex;

/// <summary>The player takes a soldier, and gives him back.</summary>
public sealed partial class LXBattle
{
    /// <summary>Nearest thing that is drawn, in metres: from his eyes, and from anywhere else.</summary>
    const float FarNear = 0.08f, EyesNear = 0.025f;

    /// <summary>Seconds between two looks for what he wears on his head now.</summary>
    const float HeadScan = 0.25f;

    /// <summary>What of himself his own eyes must not see; it throws its shadow still.</summary>
    readonly List<(VisibleComponent What, ShadowMode Shadows)> hiddenHead = [];

    double nextHeadScan;

    public void Possess(LXBrain soldier)
    {
        if (!soldier || !soldier.Alive || !LXNet.MayPossess(soldier)) return;
        if (Possessed && Possessed != soldier) Possessed!.PlayerControlled = false;
        ShowOwnHead(true);
        (Possessed, Mode, soldier.PlayerControlled) = (soldier, ViewMode.Possessed, true);
        LXFrontGame.Instance?.Took(soldier);
        RestartView(soldier);
        LXCursor.Hold(true);
    }

    /// <summary>Leaves the soldier to himself and looks at him from behind.</summary>
    public void Release()
    {
        var soldier = Possessed;
        (Possessed, Mode) = (null, ViewMode.Spectator);
        (aimBlend, shake) = (0, 0);
        ShowOwnHead(true);
        LXSoldierBody.FastTurn = null;
        if (soldier) (soldier.PlayerControlled, soldier.Input) = (false, default);
        if (view)
        {
            (view.FieldOfView, view.Near) = (LXPrefs.FieldOfView, FarNear);
            if (soldier && soldier.Body && soldier.Body.Body)
                view.Node.Position = soldier.Body.Body.Chest.Node.Position + Rotations.Euler(0, camYaw, 0) * new Vector3(0, 3, -5);
        }
        LXCursor.Hold(false);
    }

    /// <summary>Head, neck and upper arms would hang in front of his eyes, and what he has on his back when he lies.</summary>
    public void ShowOwnHead(bool show)
    {
        if (show)
        {
            foreach (var (what, shadows) in hiddenHead)
                if (what)
                    what.Shadows = shadows;
            hiddenHead.Clear();
            return;
        }
        if (!Possessed || (hiddenHead.Count > 0 && Time.Unscaled < nextHeadScan)) return;
        nextHeadScan = Time.Unscaled + HeadScan;
        var body = Possessed.Body.Body;
        foreach (var part in (ReadOnlySpan<Node>)[body.Head.Node, .. body.Chest.Node.Children,
            body.UpperArms[0].Node, body.UpperArms[1].Node])
            Hide(part.GetAllBelow<VisibleComponent>(inactive: true));

        void Hide(IEnumerable<VisibleComponent> seen)
        {
            foreach (var what in seen)
            {
                if (what.Shadows == ShadowMode.Only) continue;
                hiddenHead.Add((what, what.Shadows));
                what.Shadows = ShadowMode.Only;
            }
        }
    }
}
