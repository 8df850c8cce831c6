namespace Lorvex.Platform;

/// <summary>
/// A solid shape on its node, scaled with it. Below a <see cref="Body"/> it moves with that body, else it stands still.
/// Everything can be changed while running and holds for the next query.
/// </summary>
public abstract class Collider : Component
{
    bool trigger;
    uint passesThrough;

    /// <summary>Only reports; nothing bumps into it.</summary>
    public bool Trigger
    {
        get => trigger;
        set
        {
            if (trigger == value) return;
            trigger = value;
            Reshape();
        }
    }

    /// <summary>None: <see cref="PhysicsMaterial.Usual"/>.</summary>
    public PhysicsMaterial? Material;

    /// <summary>A bit for each layer that it passes through.</summary>
    public uint PassesThrough
    {
        get => passesThrough;
        set
        {
            if (passesThrough == value) return;
            passesThrough = value;
            if (Slot >= 0) Physics.WakeAround(Bounds);
        }
    }

    /// <summary>Whatever the game made it part of: found from a hit without searching.</summary>
    [NotCopied] public object? Owner;

    /// <summary>The body that carries it; none for what stands still.</summary>
    public Body? Body => carrier;

    [NotCopied] internal Body? carrier;

    /// <summary>Unlike its slot never given to another.</summary>
    [NotCopied] internal readonly ulong Serial = Jitter2.World.RequestId();

    /// <summary>Its place among all colliders, -1 while it is off.</summary>
    [NotCopied] internal int Slot = -1;

    /// <summary>Its shape's place in the world, in the node of its body, and in its own node.</summary>
    [NotCopied] internal Pose Place = Pose.None;

    [NotCopied] internal Pose Inner = Pose.None;
    [NotCopied] internal Pose Offset = Pose.None;
    [NotCopied] internal Bounds Around;
    [NotCopied] internal Vector3 Scale = Vector3.One;

    /// <summary>Its place or size is not a number: nobody meets it.</summary>
    [NotCopied] internal bool Lost;

    /// <summary>Has it told of a change that wasn't looked at yet?</summary>
    [NotCopied] internal bool Stale;

    /// <summary>Its <see cref="Physics.Arrival"/> has measured it at this version of its node's pose and puts it into its tree.</summary>
    [NotCopied] internal int AwaitedAt = -1;

    /// <summary>The box around it in the world.</summary>
    public Bounds Bounds
    {
        get
        {
            Physics.Synchronise();
            return Around;
        }
    }

    protected override void SwitchedOn() => Physics.Add(this);
    protected override void SwitchedOff() => Physics.Remove(this);
    protected override void Destroyed() => Physics.Gone(this);

    /// <summary>Its measures changed: the next query looks at them.</summary>
    protected void Reshape()
    {
        if (Slot >= 0) Physics.Changed(this);
    }

    private protected void Set<T>(ref T measure, T value)
    {
        measure = value;
        Reshape();
    }

    /// <summary>Works out the shape for this scale, and where in the node it stands.</summary>
    internal abstract Pose Measure(Vector3 scale);

    internal abstract Bounds BoxAt(in Pose place);

    // ---- asked alone ----

    /// <summary>A ray against this collider only, whatever its layer, on or off a mask.</summary>
    public bool Ray(Vector3 from, Vector3 direction, float length, out Hit hit, Also also = Also.Nothing)
    {
        Physics.Synchronise();
        return Meet(from, direction.Normalised, length, also, out hit);
    }

    /// <summary>The point of it that is nearest to another; that point itself when it lies inside.</summary>
    public abstract Vector3 NearestPoint(Vector3 point);

    /// <summary>
    /// Its faces in a box of the world, three corners each, front sides out: paths are built from them. Round shapes come
    /// with a few sides. Any thread may ask.
    /// </summary>
    public abstract void AddTriangles(in Bounds box, List<Vector3> into);

    internal abstract bool Meet(Vector3 from, Vector3 direction, float length, Also also, out Hit hit);

    /// <summary>Another shape on its way into this one, and whether it starts in it.</summary>
    internal abstract bool Meet(in Solid moving, in Pose start, Vector3 direction, float length, Also also, out Hit hit, out bool inside);

    internal abstract bool Overlaps(in Solid other, in Pose place);

    /// <summary>The shortest way out of this one for another shape.</summary>
    internal abstract bool WayOut(in Solid other, in Pose place, out Vector3 direction, out float depth);
}
