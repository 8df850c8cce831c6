namespace Lorvex;

/// <summary>
/// Where it is, anew each frame: between the two hands, shaped by what the soldier aims at, by the pose that his eyes or his stance
/// order, by the cover it rests on, by a reload, by breath and by recoil; or on his back.
/// </summary>
public sealed partial class LXGun
{
    /// <summary>Where its barrel should point. Two hands close together, as on a pistol, don't say it.</summary>
    public Vector3 Along = Vector3.UnitZ;

    Vector3 along = Vector3.UnitZ;

    // ---- aiming: asked for anew in each step ----

    Vector3 aimPoint;
    Quaternion aimTurn = Quaternion.Identity;
    double aimedAt = -10;
    float steadiness, weld;

    /// <summary>How steadily somebody aims who stands still.</summary>
    public const float Steadiest = 0.95f;

    public bool Aiming => Time.Now - aimedAt < 0.12;

    public void Aim(Vector3 point, float steady)
    {
        aimPoint = point;
        steadiness = Math.Clamp(steady, 0, 1);
        aimedAt = Time.Now;
    }

    /// <summary>Different for each weapon, so that they don't breathe together.</summary>
    readonly float swaySeed = Rand.Range(0f, 100);

    /// <summary>Between the two hands; the better he aims, the more exactly toward the target.</summary>
    public void Place()
    {
        if (!Owner || !Owner.Skeleton) return;
        var reload = ReloadProgress;
        var grip = Owner.Skeleton.Hands[1].Node;
        var chest = Owner.Skeleton.Chest.Node;
        var at = grip.Position - grip.Up * 0.03f;
        var turn = BetweenHands(at, chest);

        weld = Smooth.Toward(weld, Aiming && reload == 0 ? steadiness : 0, 3.5f * Time.Delta);
        var toTarget = aimPoint - (at + turn * new Vector3(0, BoreHeight, 0));
        if (weld > 0 && toTarget.Length() > 0.5f)
        {
            var wanted = Rotations.Look(toTarget, Vectors.Slerp(chest.Up, Vector3.UnitY, 0.7f));
            aimTurn = Rotations.Slerp(aimTurn, wanted, Smooth.Share(16, Time.Delta));
            // his hands are never quite even: left to them, a part of each shot would go to the same side
            turn = Rotations.Slerp(turn, aimTurn, MathF.Min(weld / Steadiest, 1));
        }
        else aimTurn = turn;

        FollowDrive(ref at, ref turn, reload);
        RestOnCover(ref at, turn, reload);

        reloadBlend = Smooth.Toward(reloadBlend, reload is > 0 and < 0.95f ? 1 : 0, 4.5f * Time.Delta);
        if (reloadBlend > 0) turn = Rotations.Slerp(turn, ReloadPose(chest), Smooth.Step(reloadBlend));

        // breath and steps move the muzzle, recoil throws it up
        var (pitch, yaw) = Sway();
        at -= turn.Forward * (kick.Z * (1 - 0.8f * drive));
        turn *= Rotations.Euler(-(pitch + kick.X), yaw + kick.Y, 0);
        Put(at, turn, 0.35f);
    }

    Quaternion BetweenHands(Vector3 at, Node chest)
    {
        along = Vectors.Slerp(along, chest.DirectionToLocal(Along), Smooth.Share(12, Time.Delta));
        var turn = Rotations.Look(chest.DirectionToWorld(along), chest.Up);
        if (Def.Pistol || Def.Launcher) return turn;
        var support = Owner.Skeleton.Hands[0].Node;
        var axis = support.Position - support.Up * 0.02f - at;
        var between = Rotations.Look(axis.Length() > 0.01f ? axis : chest.Forward, chest.Up) * Rotations.Look(SupportLocal).Inverted;
        // a hand that was knocked off, or is busy with the magazine, doesn't turn it
        return Rotations.Slerp(turn, between, Owner.Pain.Support * (1 - Smooth.Step(reloadBlend)));
    }

    float reloadBlend;

    /// <summary>The magazine well turned to the left hand; a launcher's tube up, so that the grenade goes in from the front.</summary>
    Quaternion ReloadPose(Node chest)
    {
        if (!Def.Launcher) return Rotations.Look(Vectors.Slerp(chest.Forward, -Vector3.UnitY, 0.08f), chest.Up) * Rotations.Euler(0, 0, 24);
        var tube = (chest.Forward + 1.1f * chest.Up).Normalised;
        return Rotations.Look(tube, Vector3.Cross(tube, chest.Right));
    }

    /// <summary>Degrees, up and to the right.</summary>
    (float Pitch, float Yaw) Sway()
    {
        var speed = Owner.Skeleton.PelvisVelocity.Flat.Length();
        var most = (MathF.Min(speed / 2.5f, 1) * 1.1f + 0.12f + (1 - steadiness) * 0.5f) * (1 - 0.8f * restBlend);
        if (Owner.Brain == LXHealth.Me) most *= LXBreath.SwayK;
        var now = (float)(Time.Now % 10000);
        var breath = 0.12f * MathF.Sin(1.6f * now);
        return (most * (breath + 2 * Perlin.Noise(swaySeed + 7, 0.38f * now) - 1), most * (2 * Perlin.Noise(swaySeed, 0.45f * now) - 1));
    }

    // ---- on cover ----

    /// <summary>0..1: how far it lies on what he found.</summary>
    public float RestBlend => restBlend;

    Vector3 restSupport;
    double restAt = -10;
    float restBlend;

    public bool Rested => !Def.Pistol && Time.Now - restAt < 0.15;

    /// <summary>It lies on this: asked for anew in each step.</summary>
    public void Rest(Vector3 support)
    {
        restSupport = support;
        restAt = Time.Now;
    }

    void RestOnCover(ref Vector3 at, Quaternion turn, float reload)
    {
        restBlend = Smooth.Toward(restBlend, reload == 0 && Rested ? 1 : 0, 4 * Time.Delta);
        if (restBlend == 0) return;
        var under = at + turn * new Vector3(0, SupportLocal.Y - 0.03f, MathF.Max(SupportLocal.Z, 0.2f));
        var height = Physics.Ray(under + 0.3f * Vector3.UnitY, -Vector3.UnitY, 0.65f, out var hit, LXLayers.Ground)
            && hit.Normal.Y > 0.7f ? hit.Point.Y : restSupport.Y;
        at.Y += Math.Clamp(height - under.Y, -0.3f, 0.15f) * Smooth.Step(restBlend);
    }

    /// <summary>Is there something before him, low enough to lay a weapon on and free to shoot over?</summary>
    public static bool FindRest(Vector3 shoulder, Vector3 direction, float ground, out Vector3 support)
    {
        const float LowestRest = 0.75f;
        const float OverShoulder = 0.18f;
        support = default;
        direction = direction.Flat;
        if (direction.LengthSquared() < 1e-4f || shoulder.Y + 0.03f <= ground + LowestRest) return false;
        direction = direction.Normalised;
        var down = shoulder.Y + OverShoulder - ground - LowestRest;
        for (var ahead = 3; ahead <= 7; ahead++)
        {
            var away = ahead * 0.1f;
            var above = shoulder + direction * away + OverShoulder * Vector3.UnitY;
            if (!Physics.Ray(above, -Vector3.UnitY, down, out var hit, LXLayers.Ground) || hit.Normal.Y < 0.8f) continue;
            if (Physics.Ray(hit.Point + 0.07f * Vector3.UnitY - direction * (away - 0.1f), direction, away + 0.5f, out _,
                LXLayers.Ground)) continue;
            support = hit.Point;
            return true;
        }
        return false;
    }

    // ---- on the back ----

    // Metres from what it lies on to its middle, and from the middle of a chest down to a belt.
    const float HalfRifle = 0.025f;
    const float HalfTube = 0.065f;
    const float ToBelt = 0.32f;

    // How a pistol hangs at the hip, as the pelvis sees it: muzzle down, its grip to the rear.
    static readonly Vector3 atHip = new(0.19f, -0.02f, 0.01f);
    static readonly Quaternion muzzleDown = Rotations.Look(new Vector3(0, -1, 0.15f), Vector3.UnitZ);

    // The nodes at his pelvis and at his chest.
    public const string Holster = "holster";
    public const string Sling = "sling";

    // A launcher's tube, and a rifle the other way, lean so far to the right for each metre up.
    const float TubeLeans = 0.55f;
    const float RifleLeans = -0.75f;

    /// <summary>Metres that the model of a sling is deep from its middle.</summary>
    const float SlingDeep = 0.1f;

    /// <summary>A pistol's holster at his hip, or the band over his shoulder.</summary>
    Node? hanger;

    /// <summary>The holster stays on his belt while the pistol is in his hand; a sling goes with its weapon.</summary>
    void WearHanger()
    {
        if (hanger) hanger!.Destroy();
        hanger = null;
        if (!Owner || Engine.Headless) return;
        hanger = Def.Pistol
            ? new Node(Holster, Owner.Skeleton.Pelvis.Node) { LocalPosition = atHip, LocalRotation = muzzleDown }
            : new Node(Sling, Owner.Skeleton.Chest.Node) { Active = false };
        Resources.Get<Model>(Def.Pistol ? "Lorvex/Private/holster" : "Lorvex/Private/sling")?.Spawn(hanger);
    }

    /// <summary>Pistols go into the holster; what is long hangs across the back, clear of the vest.</summary>
    void PlaceOnBack()
    {
        var chest = Owner.Skeleton.Chest.Node;
        var hips = Owner.Skeleton.Pelvis.Node;
        if (Def.Pistol)
        {
            Put(hips.PointToWorld(atHip), hips.Rotation * muzzleDown, 0.4f);
            return;
        }
        var worn = LXSkin.DepthOf(Owner.Skeleton);
        var depth = worn.Back + (Def.Launcher ? HalfTube : HalfRifle);
        // over the pouches on his belt
        var lean = MathF.Max(worn.Hips - worn.Back, 0) / ToBelt;
        // a tube reaches as far behind the hands as before them: it hangs by its middle, further out because it is thick
        var (slant, back, behind) = Def.Launcher
            ? (TubeLeans, new Vector3(0, -0.04f, -depth), Kit?.Receiver?.Bounds.Centre.Z ?? 0)
            : (RifleLeans, new Vector3(0, -0.06f, -depth), MuzzleLocal.Z / 2 - 0.13f);
        var axis = (chest.Up + slant * chest.Right + lean * chest.Forward).Normalised;
        var up = MathF.Abs(slant) * chest.Up - MathF.Sign(slant) * chest.Right;
        Put(chest.PointToWorld(back) - axis * behind, Rotations.Look(axis, up.Normalised), 0.4f);

        if (!hanger) return;
        hanger!.LocalPosition = new(0, 0, (worn.Front - worn.Back) / 2);
        hanger.LocalRotation = Rotations.Look(Vector3.UnitZ, new Vector3(slant, 1, 0));
        hanger.LocalScale = new(1, 1, (worn.Front + worn.Back) / 2 / SlingDeep);
    }

    // ---- where one sees it ----

    sealed class Memory
    {
        public readonly List<(LXGun Gun, Vector3 At, Quaternion Turn)> ShownElsewhere = [];
        public int ShownIn;
    }

    static Memory Now => Scenes.Own<Memory>();

    /// <summary>It looks so in this frame only: what it does comes from where his body holds it.</summary>
    internal void ShowAt(Vector3 at, Quaternion turn)
    {
        var now = Now;
        if (now.ShownIn != Time.FrameCount) now.ShownElsewhere.Clear();
        now.ShownIn = Time.FrameCount;
        now.ShownElsewhere.Add((this, Node.Position, Node.Rotation));
        Node.SetPose(at, turn);
    }

    [Order(LXOrder.WeaponsBack)]
    public sealed class Keeper : Component
    {
        protected override void Step() => PutBack();
        protected override void Frame() => PutBack();
    }

    static void PutBack()
    {
        var now = Now;
        // the first one says where it was
        for (var i = now.ShownElsewhere.Count - 1; i >= 0; i--)
            if (now.ShownElsewhere[i] is { Gun: { } gun } was && gun)
                gun.Node.SetPose(was.At, was.Turn);
        now.ShownElsewhere.Clear();
    }

    // ---- from one place to another ----

    // where it was, as the chest saw it, and how much of the way is done
    Vector3 fromPlace;
    Quaternion fromTurn = Quaternion.Identity;
    float blend = 1;
    bool roundShoulder;

    /// <summary>0..1: how much of its way into the hands it has gone.</summary>
    public float InHands => Held ? Smooth.Step(blend) : 0;

    // What its way between hands and back is drawn to: far out beside the right shoulder, muzzle up, as the chest sees it.
    static readonly Vector3 beside = new(0.7f, 0.2f, 0);
    static readonly Quaternion upright = Rotations.Look(Vector3.UnitY, new Vector3(1, 0, -1));

    /// <summary>From where it was, within some seconds. It moves along with him meanwhile.</summary>
    void Put(Vector3 place, Quaternion turn, float seconds)
    {
        if (blend < 1)
        {
            blend = MathF.Min(blend + Time.Delta / seconds, 1);
            var chest = Owner.Skeleton.Chest.Node;
            var share = Smooth.Step(blend);
            var from = chest.PointToWorld(fromPlace);
            var turned = chest.Rotation * fromTurn;
            if (roundShoulder)
            {
                var corner = chest.PointToWorld(beside);
                var up = chest.Rotation * upright;
                from = Vector3.Lerp(from, corner, share);
                turned = Rotations.Slerp(turned, up, share);
                place = Vector3.Lerp(corner, place, share);
                turn = Rotations.Slerp(up, turn, share);
            }
            place = Vector3.Lerp(from, place, share);
            turn = Rotations.Slerp(turned, turn, share);
        }
        Node.SetPose(place, turn);
    }

    void Leave(bool round)
    {
        var chest = Owner.Skeleton.Chest.Node;
        fromPlace = chest.PointToLocal(Node.Position);
        fromTurn = chest.Rotation.Inverted * Node.Rotation;
        blend = 0;
        roundShoulder = round && !Def.Pistol;
    }

    /// <summary>Onto his back, out of his hands or from its sling.</summary>
    public void Stow()
    {
        if (Slung) Restore(smooth: false);
        if (!Held) return;
        Held = HangsElsewhere = false;
        Stowed = true;
        blend = 1;
    }

    static readonly SoundKind drawn = new(LXAudio.Steps, 0.9f) { Clips = "Handling/draw_", Far = 20, Pitch = (0.95f, 1.05f) };

    public void Unstow()
    {
        if (!Stowed) return;
        Leave(round: true);
        Held = true;
        Stowed = false;
        LXAudio.Play(drawn, Node.Position);
    }
}
