namespace Lorvex;

/// <summary>A place in a vehicle, and who has it.</summary>
public sealed class LXSeat
{
    /// <summary>The middle of the rider's hips in the vehicle.</summary>
    public Vector3 At;

    /// <summary>Where he looks.</summary>
    public Quaternion Turn = Quaternion.Identity;

    /// <summary>Where his feet are when he has got out.</summary>
    public Vector3 Exit;

    public Sitting Posture = Sitting.Riding;

    /// <summary>Where his eyes are, in the vehicle.</summary>
    public Vector3 Eye;

    /// <summary>
    /// What his left and right hand hold: a wheel, a stick, the grips of a gun. Thumbs lie along its up, fingers point ahead before they
    /// close. None: his hands lie as his posture has them.
    /// </summary>
    public readonly Node?[] Holds = new Node?[2];

    /// <summary>Behind armour: nobody sees him from outside.</summary>
    public bool Closed;

    /// <summary>In a helicopter: only the player himself sees his body there.</summary>
    public bool Aboard;

    public LXBrain? Rider { get; private set; }

    // What was switched off while he sits. Nothing else is switched on again, nor a limb that he has lost there.
    readonly List<Collider> passable = [];
    readonly List<VisibleComponent> hidden = [];

    internal void Take(LXBrain soldier)
    {
        Rider = soldier;
        soldier.Body.Gripping = Holds[0] != null;
        foreach (var solid in All<Collider>(soldier))
            if (solid.Enabled)
            {
                solid.Enabled = false;
                passable.Add(solid);
            }
        Hide();
    }

    /// <summary>
    /// His weapons, what they hang in and his shovel would stick out of the seat. What he puts on later is found when it is looked for
    /// again.
    /// </summary>
    internal void Hide()
    {
        if (Engine.Headless || Rider is not { } soldier || !soldier) return;
        foreach (var gun in (ReadOnlySpan<LXGun?>)[soldier.Primary, soldier.Sidearm, soldier.Launcher])
            if (gun)
                gun!.Node.GetAllBelow(seen, inactive: true);
        soldier.Body.Skeleton.Chest.Node.Child(LXDig.Shovel)?.GetAllBelow(seen, inactive: true);
        soldier.Body.Skeleton.Pelvis.Node.Child(LXGun.Holster)?.GetAllBelow(seen, inactive: true);
        // one for each weapon on his back
        foreach (var hung in soldier.Body.Skeleton.Chest.Node.Children)
            if (hung.Name == LXGun.Sling) hung.GetAllBelow(seen, inactive: true);
        if (Closed || (Aboard && soldier != LXBattle.Instance?.OnFoot.Soldier))
        {
            soldier.Node.GetAllBelow(seen, inactive: true);
            soldier.Body.Skeleton.Node.GetAllBelow(seen, inactive: true);
            if (LXSkin.Of(soldier.Body.Skeleton) is { } skin) seen.AddRange(skin.Pieces);
        }
        foreach (var part in seen)
            if (!part.ForcedOff)
            {
                part.ForceOff(this);
                hidden.Add(part);
            }
        seen.Clear();
    }

    /// <summary>Room for those that are looked at: every seat asks three times a second.</summary>
    static readonly List<VisibleComponent> seen = [];

    internal void Free()
    {
        if (Rider) Rider!.Body.Gripping = false;
        Rider = null;
        foreach (var part in hidden) part.LetGo(this);
        foreach (var solid in passable)
            if (solid && LXShotQuery.ZoneOf(solid) is not { Lost: true })
                solid.Enabled = true;
        hidden.Clear();
        passable.Clear();
    }

    static IEnumerable<T> All<T>(LXBrain soldier) where T : class =>
        Weapons(soldier).Append(soldier.Node).Append(soldier.Body.Skeleton.Node)
            .SelectMany(static node => node.GetAllBelow<T>(inactive: true));

    static IEnumerable<Node> Weapons(LXBrain soldier) =>
        from weapon in (LXGun?[])[soldier.Primary, soldier.Sidearm, soldier.Launcher]
        where weapon
        select weapon.Node;
}
