namespace Lorvex;

/// <summary>His hands as he throws: the left pulls the pin, the right swings back beside his head and lets go ahead of him.</summary>
public sealed class ThrowingHands(LXVaskView view)
{
    /// <summary>A wrist at a share of the throw, as the eye sees it: metres, and degrees by which the hand is turned.</summary>
    readonly record struct Grasp(float At, Vector3 Place, Vector3 Turn);

    static readonly Grasp[][] throwing =
    [
        [
            new(0, new(-0.16f, -0.34f, 0.26f), default), new(0.12f, new(0.00f, -0.12f, 0.32f), new(0, 20, 0)),
            new(0.24f, new(0.00f, -0.12f, 0.32f), new(0, 20, 0)),
            new(0.32f, new(-0.17f, -0.18f, 0.28f), default), new(0.6f, new(-0.13f, -0.14f, 0.36f), new(-10, 0, 0)),
            new(0.9f, new(-0.2f, -0.42f, 0.2f), default),
        ],
        [
            new(0, new(0.16f, -0.34f, 0.24f), default), new(0.12f, new(0.09f, -0.14f, 0.30f), new(-15, -25, 0)),
            new(0.3f, new(0.10f, -0.13f, 0.30f), new(-15, -25, 0)),
            new(0.55f, new(0.27f, -0.02f, 0.06f), new(-75, 0, 0)), new(Throwing.ReleaseAt, new(0.12f, 0.0f, 0.40f), new(-10, -5, 0)),
            new(0.84f, new(0.00f, -0.15f, 0.38f), new(45, -20, 0)), new(0.93f, new(0.05f, -0.17f, 0.37f), new(40, -10, 0)),
            new(1, new(0.14f, -0.46f, 0.24f), new(30, 0, 0)),
        ],
    ];

    /// <summary>What he sees in them in place of a weapon.</summary>
    internal Node? InHand;

    double threwAt = -10;

    /// <summary>The one in his soldier's own hand, which passes close before his eye. It is seen again when it flies.</summary>
    Node? conceals;

    /// <summary>Seconds after a throw in which he may stand there without a weapon.</summary>
    const double TakesWeapon = 0.15;

    /// <summary>His hands are down, and about to take the weapon again.</summary>
    internal bool Threw => Time.Now - threwAt < TakesWeapon;

    /// <summary>In place of <see cref="LXVaskView.Drive"/>, for as long as he throws.</summary>
    public void Throw(LXBrain me, LXGun? rifle, Vector3 eye, Quaternion look, Node cam)
    {
        view.See(cam);
        threwAt = Time.Now;
        if (!LXOverrides.Now.SeenArms || !rifle || rifle!.Kit == null || !view.Arms.Ready()) return;
        view.Show(me, rifle, eye, look, armed: false);
        view.Empty.Dropped = 1;
        for (var side = 0; side < 2; side++)
        {
            var (place, turn) = Along(throwing[side], me.Body.Throw.Progress);
            view.Weapon.Wrists[side]!.SetPose(view.Arms.Root!.PointToWorld(place), look * turn * view.Weapon.Wrists[side]!.LocalRotation);
        }
        view.Arms.Pose();
        Show(me.HeldGrenade);
    }

    static (Vector3, Quaternion) Along(Grasp[] keys, float share)
    {
        var next = Math.Max(Array.FindIndex(keys, key => key.At > share), 0);
        if (next == 0) return (keys[^1].Place, Rotations.Euler(keys[^1].Turn));
        var (from, to) = (keys[next - 1], keys[next]);
        var t = Smooth.Step((share - from.At) / (to.At - from.At));
        return (Vector3.Lerp(from.Place, to.Place, t), Rotations.Slerp(Rotations.Euler(from.Turn), Rotations.Euler(to.Turn), t));
    }

    /// <summary>What the soldier holds, until he lets go of it.</summary>
    internal void Show(Node? held)
    {
        if (held != conceals) Conceal(false);
        conceals = held;
        Conceal(true);
        if (!held)
        {
            if (InHand) InHand!.Destroy();
            InHand = null;
            return;
        }
        if (!InHand)
        {
            InHand = held!.Copy();
            InHand.SetParent(view.Arms.Limbs[1][2], keepWorldPose: false);
            InHand.SetLocalPose(held.LocalPosition, held.LocalRotation);
            foreach (var piece in InHand.GetAllBelow<VisibleComponent>(inactive: true)) SeenWeapon.Hold(piece);
        }
        if (InHand!.Find(static part => part.Name.Contains("Ring")) is { } pin)
            pin.Active = held!.Find(static part => part.Name.Contains("Ring")) is { Active: true };
    }

    void Conceal(bool conceal)
    {
        if (!conceals) return;
        foreach (var piece in conceals!.GetAllBelow<VisibleComponent>(inactive: true))
            piece.Shadows = conceal ? ShadowMode.Only : ShadowMode.On;
    }
}
