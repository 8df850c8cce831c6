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

    public float BoreHeight = 0.055f;

    /// <summary>Something else, such as the player's eyes, holds it in its place: the hands follow.</summary>
    public bool Driven;

    public float Reach => Pistol ? 0.05f : SupportLocal.Z;

    /// <summary>It hangs in front of his chest.</summary>
    public bool Slung => !Held && Get<Joint>();

    Vector3 aimPoint, fromPlace;
    Quaternion fromTurn = Quaternion.Identity, aimTurn = Quaternion.Identity;
    double aimedAt = -10;
    float steadiness, weld, blend = 1;

    /// <summary>Puts a weapon into a soldier's hands; none when there is no such model.</summary>
    public static LXGun? Equip(LXSoldierBody body, LXWeaponDef weapon)
    {
        if (Resources.Get<Model>(weapon.KitPath) is not { } model) return null;
        var (gun, kit) = (model.Spawn().Add<LXGun>(), new LXWeaponKit(model));
        if (kit.Measured) (gun.SupportLocal, gun.BoreHeight) = (kit.Support, kit.Muzzle.Y);
        (gun.Pistol, gun.Launcher) = (weapon.Class == LXWeaponClass.Pistol, weapon.Class == LXWeaponClass.Launcher);
        (gun.Owner, body.Rifle) = (body, gun);
        return gun;
    }

    /// <summary>Asked for anew in each step in which he aims.</summary>
    public void Aim(Vector3 point, float steady) => (aimPoint, steadiness, aimedAt) = (point, Math.Clamp(steady, 0, 1), Time.Now);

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
        var axis = support.Position - support.Up * 0.02f - at;
        var chest = Owner.Body.Chest.Node;
        var turn = Rotations.Look(axis.Length() > 0.01f ? axis : chest.Forward, chest.Up) * Rotations.Look(SupportLocal).Inverted;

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

    void PlaceOnBack()
    {
        var chest = Owner.Body.Chest.Node;
        var (axis, up) = ((chest.Up - chest.Right * 0.75f).Normalised, (chest.Right + chest.Up * 0.75f).Normalised);
        Put(chest.PointToWorld(new Vector3(0, -0.06f, -0.2f)) - axis * 0.19f, Rotations.Look(axis, up), 0.4f);
    }

    /// <summary>From where it was, within some seconds.</summary>
    void Put(Vector3 place, Quaternion turn, float seconds)
    {
        blend = MathF.Min(blend + Time.Delta / seconds, 1);
        var share = Smooth.Step(blend);
        Node.SetPose(Vector3.Lerp(fromPlace, place, share), Rotations.Slerp(fromTurn, turn, share));
    }

    void Leave() => (fromPlace, fromTurn, blend) = (Node.Position, Node.Rotation, 0);

    public void Stow()
    {
        Leave();
        (Held, Stowed) = (false, true);
    }

    public void Unstow()
    {
        Leave();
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
        Unstow();
        if (!smooth) blend = 1;
    }
}
