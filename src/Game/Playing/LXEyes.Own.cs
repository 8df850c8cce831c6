namespace Lorvex;

/// <summary>What of himself his own eyes must not see; and how they close.</summary>
public sealed partial class LXEyes
{
    // Nearest thing that is drawn, in metres: from his eyes, and from anywhere else.
    internal const float FarNear = 0.08f;
    internal const float EyesNear = 0.025f;

    /// <summary>Seconds between two looks for what he wears on his head now.</summary>
    const float HeadScan = 0.25f;

    /// <summary>It throws its shadow still.</summary>
    readonly List<(VisibleComponent What, ShadowMode Shadows)> hiddenHead = [];

    double nextHeadScan;
    bool hidesAll;

    void HideHead(LXBrain soldier)
    {
        if (hidesAll != Lying) ShowHead();
        hidesAll = Lying;
        if (hiddenHead.Count > 0 && Time.Unscaled < nextHeadScan) return;
        nextHeadScan = Time.Unscaled + HeadScan;
        foreach (var part in hidesAll ? All(soldier) : InTheWay(soldier.Body.Skeleton))
            foreach (var what in part.GetAllBelow<VisibleComponent>(inactive: true))
            {
                if (what.Shadows == ShadowMode.Only) continue;
                hiddenHead.Add((what, what.Shadows));
                what.Shadows = ShadowMode.Only;
            }
    }

    /// <summary>Head, neck and upper arms would hang in front of his eyes, and what he has on his back when he lies.</summary>
    static IEnumerable<Node> InTheWay(LXSkeleton body) =>
        [body.Head.Node, .. body.Chest.Node.Children, body.UpperArms[0].Node, body.UpperArms[1].Node];

    /// <summary>What he wears, and the weapons that he doesn't hold.</summary>
    static IEnumerable<Node> All(LXBrain soldier) =>
    [
        .. soldier.Body.Skeleton.Parts.Select(static part => part.Node),
        .. ((LXGun?[])[soldier.Primary, soldier.Sidearm, soldier.Launcher])
            .Where(static gun => gun && (gun!.Stowed || gun.Slung)).Select(static gun => gun!.Node),
    ];

    public void ShowHead()
    {
        foreach (var (what, shadows) in hiddenHead)
            if (what)
                what.Shadows = shadows;
        hiddenHead.Clear();
    }

    /// <summary>Metres from the middle of his head to before his eyes.</summary>
    const float BeforeHim = 0.22f;

    /// <summary>Where he looks from while his player sees him from outside, head and all.</summary>
    internal (Vector3 At, Quaternion Turn) BeforeHisFace(LXBrain soldier)
    {
        var way = Rotations.Euler(Pitch, Yaw, 0);
        return (soldier.Body.Skeleton.Head.Node.Position + BeforeHim * way.Forward, way);
    }

    // ---- he dies ----

    /// <summary>Seconds of falling before he is released.</summary>
    const float DyingSeconds = 1.1f;

    double dyingSince = -1;

    // The camera's pose as the head sees it.
    Vector3 deathOffset;
    Quaternion deathTurn;

    /// <summary>They fall with him; false when that is over.</summary>
    internal bool Fall(LXBrain? soldier)
    {
        var skeleton = soldier && soldier!.Body ? soldier.Body.Skeleton : null;
        if (!skeleton || battle.View is not { } view || !view || (dyingSince >= 0 && Time.Unscaled - dyingSince > DyingSeconds))
        {
            dyingSince = -1;
            return false;
        }
        var head = skeleton!.Head.Node;
        var eye = view.Node;
        if (dyingSince < 0)
        {
            dyingSince = Time.Unscaled;
            deathOffset = head.Rotation.Inverted * (eye.Position - head.Position);
            deathTurn = head.Rotation.Inverted * eye.Rotation;
        }
        var dt = Time.UnscaledDelta;
        shake = Smooth.Toward(shake, 0, 4 * dt);
        if (First)
            eye.SetPose(AboveGround(head.Position, head.Position + head.Rotation * deathOffset),
                Rotations.Slerp(eye.Rotation, head.Rotation * deathTurn, Smooth.Share(12, dt)));
        else eye.Rotation = Rotations.Slerp(eye.Rotation, Rotations.Look(skeleton.Chest.Rigid.Position - eye.Position),
            Smooth.Share(3, dt));
        // what killed him shakes him still
        var now = (float)(25 * Time.Unscaled % 4096);
        eye.Rotation *= Rotations.Euler((2 * Perlin.Noise(now, 1) - 1) * shake, (2 * Perlin.Noise(now, 7) - 1) * shake, 0);
        return true;
    }

    /// <summary>Who falls on his face doesn't look into the earth.</summary>
    static Vector3 AboveGround(Vector3 head, Vector3 eye)
    {
        const float Over = 0.16f;
        var from = head + Over * Vector3.UnitY;
        var way = eye - from;
        return Physics.Sphere(from, EyeRoom, way, way.Length(), out var ground, LXLayers.Ground)
            ? from + way.Normalised * ground.Distance : eye;
    }
}
