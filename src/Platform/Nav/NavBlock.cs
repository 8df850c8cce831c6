namespace Lorvex.Platform;

/// <summary>
/// A box that ways lead around while it stands still: a body on the ground, a parked car, a tent. The mesh is not made anew
/// for it.
/// </summary>
public sealed class NavBlock : Component
{
    /// <summary>In its node.</summary>
    public Vector3 Center;

    public Vector3 Size = Vector3.One;

    /// <summary>Metres that it may shift without having moved.</summary>
    public float Slack = 0.2f;

    /// <summary>So long it must stand before it counts.</summary>
    public float StillSeconds = 0.3f;

    [NotCopied] Vector3 restsAt;
    [NotCopied] Quaternion restsTurned;
    [NotCopied] double restsSince;

    /// <summary>Do ways lead around it just now?</summary>
    [field: NotCopied] public bool Standing { get; private set; }

    /// <summary>Where it blocks.</summary>
    internal NavBox Box { get; private set; }

    protected override void SwitchedOn() => Rest();
    protected override void SwitchedOff() => Lift();

    protected override void Step()
    {
        var turned = MathF.Abs(Quaternion.Dot(Node.Rotation, restsTurned)) < 0.996f;
        if (turned || Vector3.DistanceSquared(Node.Position, restsAt) > Slack * Slack) Rest();
        else if (!Standing && Time.Now - restsSince >= StillSeconds) PutDown();
    }

    void Rest()
    {
        Lift();
        restsAt = Node.Position;
        restsTurned = Node.Rotation;
        restsSince = Time.Now;
    }

    void PutDown()
    {
        var scale = Node.Scale;
        Box = new NavBox(Node.PointToWorld(Center), Node.Rotation, Size * scale);
        Standing = true;
        Nav.Add(this);
    }

    void Lift()
    {
        if (!Standing) return;
        Standing = false;
        Nav.Remove(this);
    }
}
