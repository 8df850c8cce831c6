namespace Lorvex;

/// <summary>
/// The weapon of a soldier: in his hands, on his back, hanging from its sling or lying about. The space of a weapon has its
/// origin in the grip, z along the bore and y up.
/// </summary>
[Order(1000)]
public sealed class LXGun : Component
{
    public LXSoldierBody Owner = null!;
    public bool Held = true;
    public bool Stowed;
    public bool Pistol, Launcher;
    public float Mass = 3.6f;

    /// <summary>Where the other hand holds it.</summary>
    public Vector3 SupportLocal = new(0, 0, 0.28f);

    public Vector3 MuzzleLocal = new(0, 0.055f, 0.65f);

    public float BoreHeight => MuzzleLocal.Y;

    /// <summary>Something else, such as the player's eyes, holds it in its place: the hands follow.</summary>
    public bool Driven;

    /// <summary>Where its barrel should point. Two hands close together, as on a pistol, don't say it.</summary>
    public Vector3 Along = Vector3.UnitZ;

    public float Reach => Pistol ? 0.05f : SupportLocal.Z;

    /// <summary>0..1: how much of its way into the hands it has gone.</summary>
    public float InHands => Held ? Smooth.Step(blend) : 0;

    /// <summary>It hangs in front of his chest.</summary>
    public bool Slung => !Held && Get<Joint>();

    Vector3 aimPoint, along = Vector3.UnitZ;
    Quaternion aimTurn = Quaternion.Identity;
    double aimedAt = -10;
    float steadiness, weld;

    // on its way from one place to another: where it was, as the chest saw it, and how much of the way is done
    Vector3 fromPlace;
    Quaternion fromTurn = Quaternion.Identity;
    float blend = 1;
    bool roundShoulder;

    /// <summary>Puts a weapon into a soldier's hands, in the place of the one he has; none when there is no such model.</summary>
    public static LXGun? Equip(LXSoldierBody body, LXWeaponDef weapon)
    {
        if (Resources.Get<Model>(weapon.KitPath) is not { } model) return null;
        if (body.Rifle) body.Rifle.Node.Destroy();
        var (gun, kit) = (model.Spawn(body.Node).Add<LXGun>(), new LXWeaponKit(model));
        if (kit.Measured) (gun.SupportLocal, gun.MuzzleLocal) = (kit.Support, kit.Muzzle);
        (gun.Pistol, gun.Launcher) = (weapon.Class == LXWeaponClass.Pistol, weapon.Class == LXWeaponClass.Launcher);
        (gun.Owner, body.Rifle) = (body, gun);
        return gun;
    }

    /// <summary>Asked for anew in each step in which he aims.</summary>
    public void Aim(Vector3 point, float steady) => (aimPoint, steadiness, aimedAt) = (point, Math.Clamp(steady, 0, 1), Time.Now);

    protected override void Destroyed()
    {
        if (Owner && Owner.Rifle == this) Owner.Rifle = null;
    }

    protected override void Late()
    {
        if (!Owner || !Owner.Body) return;
        if (Held) Place();
        else if (Stowed) PlaceOnBack();
    }

    /// <summary>Between the two hands; the better he aims, the more exactly toward the target.</summary>
    void Place()
    {
        var (grip, support) = (Owner.Body.Hands[1].Node, Owner.Body.Hands[0].Node);
        var at = grip.Position - grip.Up * 0.03f;
        var chest = Owner.Body.Chest.Node;
        along = Vectors.Slerp(along, chest.DirectionToLocal(Along), Smooth.Share(12, Time.Delta));
        var turn = Rotations.Look(chest.DirectionToWorld(along), chest.Up);
        if (!Pistol && !Launcher)
        {
            var axis = support.Position - support.Up * 0.02f - at;
            var between = Rotations.Look(axis.Length() > 0.01f ? axis : chest.Forward, chest.Up) * Rotations.Look(SupportLocal).Inverted;
            // a hand that was knocked off doesn't turn it
            turn = Rotations.Slerp(turn, between, Owner.Support);
        }

        weld = Smooth.Toward(weld, Time.Now - aimedAt < 0.12 ? steadiness : 0, 3.5f * Time.Delta);
        var toTarget = aimPoint - (at + turn * new Vector3(0, BoreHeight, 0));
        if (weld > 0 && toTarget.Length() > 0.5f)
        {
            var wanted = Rotations.Look(toTarget, Vectors.Slerp(chest.Up, Vector3.UnitY, 0.7f));
            aimTurn = Rotations.Slerp(aimTurn, wanted, Smooth.Share(16, Time.Delta));
            turn = Rotations.Slerp(turn, aimTurn, weld);
        }
        else aimTurn = turn;
        Put(at, turn, 0.35f);
    }

    /// <summary>Pistols go into the holster; what is long hangs across the back, clear of the vest.</summary>
    void PlaceOnBack()
    {
        var (chest, hips) = (Owner.Body.Chest.Node, Owner.Body.Pelvis.Node);
        if (Pistol)
        {
            Put(hips.PointToWorld(new Vector3(0.19f, -0.02f, 0.01f)), Rotations.Look(0.15f * hips.Forward - hips.Up, -hips.Forward), 0.4f);
            return;
        }
        var (slant, back, behind) = Launcher ? (0.55f, new Vector3(0, -0.04f, -0.33f), MuzzleLocal.Z / 2 + 0.06f) : (-0.75f, new Vector3(0, -0.06f, -0.235f), MuzzleLocal.Z / 2 - 0.13f);
        var axis = (chest.Up + slant * chest.Right).Normalised;
        Put(chest.PointToWorld(back) - axis * behind, Rotations.Look(axis, (MathF.Abs(slant) * chest.Up - MathF.Sign(slant) * chest.Right).Normalised), 0.4f);
    }

    /// <summary>What its way between hands and back is drawn to: far out beside the right shoulder, muzzle up, as the chest sees it.</summary>
    static readonly Vector3 beside = new(0.7f, 0.2f, 0);

    static readonly Quaternion upright = Rotations.Look(Vector3.UnitY, new Vector3(1, 0, -1));

    /// <summary>From where it was, within some seconds. It moves along with him meanwhile.</summary>
    void Put(Vector3 place, Quaternion turn, float seconds)
    {
        if (blend < 1)
        {
            blend = MathF.Min(blend + Time.Delta / seconds, 1);
            var (chest, share) = (Owner.Body.Chest.Node, Smooth.Step(blend));
            var (from, turned) = (chest.PointToWorld(fromPlace), chest.Rotation * fromTurn);
            if (roundShoulder)
            {
                var (corner, up) = (chest.PointToWorld(beside), chest.Rotation * upright);
                (from, turned) = (Vector3.Lerp(from, corner, share), Rotations.Slerp(turned, up, share));
                (place, turn) = (Vector3.Lerp(corner, place, share), Rotations.Slerp(up, turn, share));
            }
            (place, turn) = (Vector3.Lerp(from, place, share), Rotations.Slerp(turned, turn, share));
        }
        Node.SetPose(place, turn);
    }

    void Leave(bool round)
    {
        var chest = Owner.Body.Chest.Node;
        (fromPlace, fromTurn, blend, roundShoulder) = (chest.PointToLocal(Node.Position), chest.Rotation.Inverted * Node.Rotation, 0, round && !Pistol);
    }

    public void Stow()
    {
        if (!Held) return;
        Leave(round: true);
        (Held, Stowed) = (false, true);
    }

    public void Unstow()
    {
        if (!Stowed) return;
        Leave(round: true);
        (Held, Stowed) = (true, false);
    }

    /// <summary>Becomes a thing of its own: falls free, or hangs from the chest by its sling.</summary>
    public void Drop(Vector3 toss, bool hang)
    {
        if (!Held && !Stowed) return;
        Held = Stowed = false;
        var velocity = Owner.Body.Animated ? Owner.Body.AnimVelocity : Owner.Body.Hands[1].Body.Velocity;
        Node.Layer = 2;
        var shape = Node.Add<BoxCollider>();
        (shape.Center, shape.Size) = (new(0, 0.03f, 0.18f), new(0.05f, 0.1f, 0.85f));
        var magazine = Node.Add<BoxCollider>();
        (magazine.Center, magazine.Size) = (new(0, -0.09f, 0.14f), new(0.03f, 0.17f, 0.075f));
        foreach (var part in Owner.Body.Parts)
        {
            // hanging, it still knocks against hips and legs
            if (hang && (part.IsLeg || part.Region == LXBodyPart.Pelvis)) continue;
            Physics.Ignore(shape, part.Shape);
            Physics.Ignore(magazine, part.Shape);
        }
        var body = Node.Add<Body>();
        (body.Mass, body.Drag, body.SpinDrag, body.Interpolated, body.Continuous) = (Mass, 0.05f, 0.3f, true, true);
        (body.Velocity, body.Spin) = (velocity + toss, Rand.InSphere * (3 * toss.Length() + 2));
        if (!hang) return;

        // cloth and arms brake it: it shouldn't whirl around him
        (body.Drag, body.SpinDrag) = (4, 4);
        var sling = Node.Add<Joint>();
        sling.Connect(Owner.Body.Chest.Body, Node.PointToWorld(new(0, 0.05f, -0.06f)));
        sling.ToAnchor = new(0.09f, -0.04f, 0.14f);
        sling.LimitReach(0.34f, 900, 90);
        sling.Turning = Freedom.Free;
    }

    /// <summary>Back into the hands.</summary>
    public void Restore(bool smooth)
    {
        if (Held) return;
        Get<Joint>()?.Destroy();
        Get<Body>()?.Destroy();
        foreach (var collider in Node.GetAllBelow<BoxCollider>()) collider.Destroy();
        Leave(round: false);
        (Held, Stowed) = (true, false);
        if (!smooth) blend = 1;
    }
}
