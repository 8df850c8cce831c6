namespace Lorvex;

/// <summary>Out of the hands: a thing of its own that falls free, or hangs from the chest by its sling.</summary>
public sealed partial class LXGun
{
    double droppedAt;
    Vector3 droppedFrom;

    /// <summary>It hangs in front of his chest.</summary>
    public bool Slung => !Held && (HangsElsewhere || Get<Joint>());

    /// <summary>On a guest's machine: the host's weapon does.</summary>
    internal bool HangsElsewhere;

    /// <summary>It lies still and can be taken up.</summary>
    public bool Settled => !Held && !Slung && Get<Body>() is { } body && body.Velocity.Length() < 0.2f && Time.Now - droppedAt > 0.6;

    public void Drop(Vector3 toss, bool hang = false)
    {
        if (!Held && !Stowed) return;
        Held = Stowed = false;
        droppedAt = Time.Now;
        droppedFrom = Node.Position;
        clattered = false;
        // a magazine that was just being changed stays in
        ReloadDuration = 0;
        var velocity = Owner.Skeleton.Led ? Owner.Skeleton.AnimVelocity : Owner.Skeleton.Hands[1].Rigid.Velocity;
        Node.Layer = LXLayers.Passed;
        // a little smaller than it looks, so that it lies on the ground and not above it
        var receiver = Kit?.Receiver?.Bounds ?? Bounds.Around(new(0, 0.03f, 0.18f), new(0.06f, 0.14f, 0.9f));
        var shape = Box(receiver.Centre, receiver.Size * new Vector3(0.8f, 0.75f, 1));
        var below = magazine?.Get<MeshRenderer>()?.Mesh?.Bounds ?? Bounds.Around(new(0, -0.09f, 0.14f), new(0.03f, 0.17f, 0.075f));
        var magazineShape = Box(magazineHome + below.Centre, below.Size * 0.9f);
        foreach (var part in Owner.Skeleton.Parts)
        {
            // hanging, it still knocks against hips and legs
            if (hang && (part.IsLeg || part.Region == LXBodyPart.Pelvis)) continue;
            Physics.Ignore(shape, part.Shape);
            Physics.Ignore(magazineShape, part.Shape);
        }
        var body = Node.Add(new Body
        {
            Mass = Def.Mass,
            Drag = 0.05f,
            SpinDrag = 0.3f,
            CenterOfMass = new(0, 0.01f, Math.Clamp(MuzzleLocal.Z * 0.2f, -0.1f, 0.2f)),
            Interpolated = true,
            Continuous = true,
        });
        body.Velocity = velocity + toss;
        body.Spin = Rand.InSphere * (3 * toss.Length() + 2);
        body.Touching += Clatter;
        if (!hang) return;

        // cloth and arms brake it: it shouldn't whirl around him
        body.Drag = 4;
        body.SpinDrag = 4;
        var sling = Node.Add<Joint>();
        sling.Connect(Owner.Skeleton.Chest.Rigid, Node.PointToWorld(new(0, 0.05f, -0.06f)));
        sling.ToAnchor = new(0.09f, -0.04f, 0.14f);
        sling.LimitReach(0.34f, 900, 90);
        sling.Turning = Freedom.Free;
    }

    /// <summary>Metres from the chest in which a weapon on its sling is at hand; no sling lets it go farther.</summary>
    internal const float SlingReach = 1.4f;

    static readonly Vector3 beforeChest = new(0.09f, -0.1f, 0.3f);

    /// <summary>
    /// A car or somebody who fell on it may press it through the ground: then it comes back to where he lost it, or to its sling.
    /// </summary>
    void StayInTheWorld()
    {
        const float FallsFast = 12;
        const float Deepest = 200;
        if (Get<Body>() is not { } body) return;
        if (Slung && Vector3.Distance(body.Position, Owner.Skeleton.Chest.Rigid.Position) > SlingReach)
        {
            body.Position = Owner.Skeleton.Chest.Node.PointToWorld(beforeChest);
            body.Velocity = Vector3.Zero;
            body.Spin = Vector3.Zero;
            return;
        }
        if (body.Velocity.Y > -FallsFast || Physics.Ray(body.Position, -Vector3.UnitY, Deepest, out _, LXLayers.Ground)) return;
        body.Position = droppedFrom;
        body.Velocity = Vector3.Zero;
        body.Spin = Vector3.Zero;
    }

    double nextClatter;
    bool clattered;

    void Clatter(in Contact touch)
    {
        const float Heard = 1.2f;
        const float Falls = 2;
        var speed = touch.Velocity.Length();
        if (Time.Now < nextClatter || speed < Heard) return;
        nextClatter = Time.Now + 0.15;
        if (!clattered && !Def.Pistol && speed > Falls) LXAudio.LongGunDown(Node.Position, speed);
        else LXAudio.RifleDrop(Node.Position, Def.Pistol ? speed / 2 : speed);
        clattered = true;
    }

    BoxCollider Box(Vector3 centre, Vector3 size) => Node.Add(new BoxCollider { Center = centre, Size = size });

    /// <summary>Back into the hands.</summary>
    public void Restore(bool smooth)
    {
        if (Held) return;
        Get<Joint>()?.Destroy();
        Get<Body>()?.Destroy();
        while (Get<BoxCollider>() is { } box) box.Destroy();
        Leave(round: false);
        Held = true;
        Stowed = false;
        if (!smooth) blend = 1;
    }
}
